/*
 * Keeps a car's bodywork in its save slots: how much of each body change is paid for, which kits
 * are fitted, the body and fabrication states as text, and the stickers as JSON. Shares are
 * clamped to 0 to 1 on both reading and writing. Stickers can be stored in two forms;
 * SerializeDecals picks one for the whole list, and DeserializeDecals tells them apart by the
 * schema version before it reads the items.
 */
using Slots = Vantor.Data.GarageSlots;

namespace Vantor.Data;

/// <summary>The body changes that are paid for by how far they go.</summary>
public enum PaidLedger { FrontOffset, RearOffset, BodyWork }

public static partial class GarageCustomizationStore
{
    /// <summary>The share, 0 to 1, of a body change that is already paid for.</summary>
    public static float GetPaidProgress(CarDefinition? car, PaidLedger ledger) =>
        Maths.Clamp01(GetFloatSlotValue(car, Slots.PaidLedgers[(int)ledger]));

    /// <summary>
    /// Overwrites the stored share even with a lower one; AdvancePaidProgress is the way to keep
    /// what was paid before.
    /// </summary>
    public static void SetPaidProgress(CarDefinition? car, PaidLedger ledger, float share) =>
        Store(car, Slots.PaidLedgers[(int)ledger], Maths.Clamp01(share));

    /// <summary>
    /// Keeps the higher of the old and new shares: with 0.6 stored, 0.4 leaves 0.6, while 1.3 is
    /// clamped to 1.
    /// </summary>
    public static void AdvancePaidProgress(CarDefinition? car, PaidLedger ledger, float share) =>
        SetPaidProgress(car, ledger, Math.Max(GetPaidProgress(car, ledger), share));

    public static int GetBodyWorkMeasureVersion(CarDefinition? car) => Maths.RoundToInt(GetFloatSlotValue(car, Slots.BodyWorkMeasure));

    public static void SetBodyWorkMeasureVersion(CarDefinition? car, int version) => Store(car, Slots.BodyWorkMeasure, version);

    /// <summary>
    /// The flag is stored as the number 1 or 0, so half is the dividing line.
    /// </summary>
    public static bool GetKitInstalled(CarDefinition car, string kitSlot) => GetFloatSlotValue(car, kitSlot) > 0.5f;

    public static void SetKitInstalled(CarDefinition car, string kitSlot, bool installed)
    {
        if (!string.IsNullOrWhiteSpace(kitSlot)) Store(car, kitSlot, installed ? 1 : 0);
    }

    public static string GetBodyState(CarDefinition car) => Text(car, Slots.Body).OrIfBlank("");

    public static void SetBodyState(CarDefinition? car, string state) => Store(car, Slots.Body, state.OrIfBlank(""));

    public static string GetFabricationState(CarDefinition car) => Text(car, Slots.Fabrication).OrIfBlank("");

    public static void SetFabricationState(CarDefinition? car, string state) => Store(car, Slots.Fabrication, state.OrIfBlank(""));

    /// <summary>A new list, which changes nothing until it is set.</summary>
    public static List<DecalPlacement> GetDecals(CarDefinition car) => DeserializeDecals(Text(car, Slots.Decals));

    public static void SetDecals(CarDefinition? car, IEnumerable<DecalPlacement> decals) =>
        Store(car, Slots.Decals, SerializeDecals(decals));

    public static string SerializeDecals(IEnumerable<DecalPlacement> decals)
    {
        List<DecalPlacement> all = [.. decals ?? []];
        // A unit direction has a squared length of 1 and an unset one 0, so 0.5 separates them. A
        // null entry compares as false and does not count as lacking a direction.
        bool lacksDirection = all.Exists(decal => decal?.AnchorDirection.LengthSquared() < 0.5f);
        // One sticker without a direction sends the whole list to the older form: of three
        // stickers with one unset, all three are written that way. Null entries stay in this form
        // and are dropped on reading.
        if (lacksDirection) return StoredText.ToJson(new DecalPlacementList { items = all });

        var portable = all.Where(decal => decal != null).Select(decal => new PortableDecalPlacement(decal));
        return StoredText.ToJson(new PortableDecalPlacementList { items = [.. portable] });
    }

    /// <summary>Reads either stored form. A text that cannot be read shows no stickers.</summary>
    public static List<DecalPlacement> DeserializeDecals(string? text)
    {
        // Only the version is read here, because it decides which type the same text is parsed as
        // next.
        if (!StoredText.TryReadJson(text, out DecalSchemaMarker? marker)) return [];
        IEnumerable<DecalPlacement?>? decals = null;
        if (marker.schemaVersion <= 1 && StoredText.TryReadJson(text, out DecalPlacementList? older)) decals = older.items;
        if (marker.schemaVersion > 1 && StoredText.TryReadJson(text, out PortableDecalPlacementList? portable))
            decals = portable.items?.Select(item => item?.ToRuntime());
        // If the second parse fails or holds no items, decals is still null and the result is an
        // empty list.
        return [.. decals?.OfType<DecalPlacement>() ?? []];
    }
}
