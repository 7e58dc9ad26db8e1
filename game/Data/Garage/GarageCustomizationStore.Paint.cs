/*
 * Reads and writes the paint of the body, the rims, the rim lips and the single panels, and the
 * car's wear. A colour is looked up within a finish, so the getters work out the finish first and
 * pass its id to the colour catalogue. Where nothing is stored, the body falls back to the car's
 * stock paint and the rims to the defaults of the selected wheel. The methods ending in ForKey
 * work on a loadout key instead of a car.
 */
using Slots = Vantor.Data.GarageSlots;

namespace Vantor.Data;

// A stored colour always belongs to the palette of the stored finish, so a change of finish resolves it again.
public static partial class GarageCustomizationStore
{
    public static PaintPreset GetPaintPreset(CarDefinition? car) =>
        PaintPresetCatalog.Resolve(Text(car, Slots.Paint) ?? car?.stockPaintPresetId, Text(car, Slots.PaintShiftColor));

    public static void SetPaintPreset(CarDefinition? car, string finishId)
    {
        // The id is replaced by the one the catalogue returns, so that the colour is resolved
        // against the same finish that is stored.
        finishId = PaintPresetCatalog.GetById(finishId).Id;
        Revise(car, Slots.PaintColor, colorId => PaintColorCatalog.Resolve(finishId, colorId).Id);
        Store(car, Slots.Paint, finishId);
    }

    public static void SetPaintShiftColor(CarDefinition? car, string? colorId)
    {
        string shiftId = PaintColorCatalog.ResolveShift(colorId).Id ?? "";
        // An empty shift is written only over a slot that exists, so clearing a shift that was
        // never set adds no slot.
        if (shiftId.Length > 0 || Text(car, Slots.PaintShiftColor) != null) Store(car, Slots.PaintShiftColor, shiftId);
    }

    public static PaintColor GetPaintColor(CarDefinition? car) =>
        PaintColorCatalog.Resolve(GetPaintPreset(car).Id, Text(car, Slots.PaintColor) ?? car?.StockPaintColor.Id);

    /// <summary>
    /// The colour is matched to the finish stored at this moment. To change both, call
    /// SetPaintPreset first, or the new colour is resolved in the old finish's palette.
    /// </summary>
    public static void SetPaintColor(CarDefinition? car, string? colorId) =>
        Store(car, Slots.PaintColor, PaintColorCatalog.Resolve(GetPaintPreset(car).Id, colorId).Id);

    /// <summary>
    /// Without a stored finish the answer comes from the selected wheel, so it can change when
    /// another wheel is fitted.
    /// </summary>
    public static PaintPreset GetRimFinish(CarDefinition? car) => car == null
        ? RimFinishCatalog.Default
        : RimFinishCatalog.GetById(Text(car, Slots.RimFinish) ?? GetSelectedWheel(car)?.defaultRimFinishId);

    public static void SetRimFinish(CarDefinition? car, string finishId)
    {
        finishId = RimFinishCatalog.GetById(finishId).Id;
        Revise(car, Slots.RimColor, colorId => RimColorCatalog.Resolve(finishId, colorId).Id);
        Store(car, Slots.RimFinish, finishId);
    }

    public static PaintColor GetRimColor(CarDefinition? car) => car == null
        ? RimColorCatalog.Default
        : RimColorCatalog.Resolve(GetRimFinish(car).Id, Text(car, Slots.RimColor) ?? GetSelectedWheel(car)?.DefaultRimColor.Id);

    public static void SetRimColor(CarDefinition? car, string colorId) =>
        Store(car, Slots.RimColor, RimColorCatalog.Resolve(GetRimFinish(car).Id, colorId).Id);

    public static string GetRimFinishIdForKey(string key) => TextForKey(key, Slots.RimFinish);

    public static string GetRimColorIdForKey(string key) => TextForKey(key, Slots.RimColor);

    /// <summary>
    /// Resolves the colour against the finish passed in, not the one stored under the key, so both
    /// slots agree whatever was there before.
    /// </summary>
    public static void SetRimAppearanceForKey(string key, string finishId, string colorId)
    {
        finishId = RimFinishCatalog.GetById(finishId).Id;
        SetOptionIdForKey(key, Slots.RimFinish, finishId);
        SetOptionIdForKey(key, Slots.RimColor, RimColorCatalog.Resolve(finishId, colorId).Id);
    }

    public static RimLip GetRimLip(CarDefinition? car) =>
        RimLip.FromIds(Text(car, Slots.RimLipColor), Text(car, Slots.RimLipFinish), GetRimFinish(car));

    public static string GetRimLipColorIdForKey(string key) => TextForKey(key, Slots.RimLipColor);

    public static string GetRimLipFinishIdForKey(string key) => TextForKey(key, Slots.RimLipFinish);

    /// <summary>
    /// Stores both ids as given, unlike SetRimAppearanceForKey, which resolves them; for a car,
    /// GetRimLip turns them into a lip on reading.
    /// </summary>
    public static void SetRimLipForKey(string key, string? colorId, string finishId)
    {
        SetOptionIdForKey(key, Slots.RimLipColor, colorId);
        SetOptionIdForKey(key, Slots.RimLipFinish, finishId);
    }

    public static PaintElementSet GetPaintElements(CarDefinition? car)
    {
        List<PanelPaint> panels = [];
        foreach (var element in PaintElementSet.Elements)
        {
            // The slot arrays start at 0 and the painted elements at 1, hence the minus one. A
            // missing or empty colour means that the panel has no paint of its own.
            if (Text(car, Slots.PanelColors[(int)element - 1]) is not { Length: > 0 } colorId) continue;
            // An empty finish takes the body's current one. SetPaintElement leaves it empty for a
            // panel that follows the body, so such a panel picks up later changes of the body's
            // finish.
            string finishId = Text(car, Slots.PanelFinishes[(int)element - 1]).OrIfEmpty(GetPaintPreset(car).Id);
            panels.Add(new() { element = element, finishId = finishId, colorId = colorId, followsBody = colorId == Slots.FollowBody });
        }
        return PanelPaintList.Resolve(panels);
    }

    /// <summary>An empty colour id clears the panel; "body" makes it follow the body's paint.</summary>
    public static void SetPaintElement(CarDefinition car, PaintElement element, string? finishId, string colorId)
    {
        var (colorSlot, finishSlot) = (Slots.PanelColors[(int)element - 1], Slots.PanelFinishes[(int)element - 1]);
        // Clearing a panel that is already clear writes nothing.
        if (string.IsNullOrEmpty(colorId) && string.IsNullOrEmpty(Text(car, colorSlot))) return;
        if (colorId is null or "" or Slots.FollowBody)
        {
            // Both clearing and following empty the finish, so that an earlier finish of the panel
            // cannot outlive its colour.
            Revise(car, finishSlot, _ => "");
            Store(car, colorSlot, colorId ?? "");
            return;
        }
        finishId = PaintPresetCatalog.GetById(finishId).Id;
        Put(car, finishSlot, finishId);
        Store(car, colorSlot, PaintColorCatalog.Resolve(finishId, colorId).Id);
    }

    /// <summary>
    /// A missing or unreadable text gives a clean car. The values are sanitized here as well as on
    /// writing, so a save with values out of bounds is still put right.
    /// </summary>
    public static VehicleWearSettings GetVehicleWear(CarDefinition? car) =>
        StoredText.TryReadJson(Text(car, Slots.Wear), out VehicleWearSettings wear) ? wear.Sanitized() : VehicleWearSettings.Clean;

    public static void SetVehicleWear(CarDefinition car, VehicleWearSettings wear) =>
        Store(car, Slots.Wear, StoredText.ToJson(wear.Sanitized()));
}
