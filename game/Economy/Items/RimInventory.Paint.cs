/*
 * Works out how a set of rims looks and writes that look down. The read side takes a stored
 * setting first and falls back to the wheel's factory default; the write side goes through
 * WriteFace and WriteLip. Repaint changes a live set and commits it, while InitializeAppearance
 * and AdoptLook fill in a new set and leave the commit to their caller. SyncCar copies the result
 * from the fitted set into the car's saved look, so the set leads and the saved look follows.
 */
namespace Vantor.Economy;

public static partial class RimInventory
{
    public const string FinishSetting = "rim_finish";
    public const string ColorSetting = "rim_color";
    public const string LipColorSetting = "rim_lip_color";
    public const string LipFinishSetting = "rim_lip_finish";

    public static PaintPreset FinishOf(OwnedItemData? rim) =>
        RimFinishCatalog.GetById(rim?.GetSetting(FinishSetting) ?? DefinitionOf(rim)?.defaultRimFinishId);

    /// <summary>
    /// The colour is resolved against the finish in use, so the finish has to be known first, here
    /// as in each method that writes paint.
    /// </summary>
    public static PaintColor ColorOf(OwnedItemData? rim) =>
        RimColorCatalog.Resolve(FinishOf(rim).Id, rim?.GetSetting(ColorSetting) ?? DefinitionOf(rim)?.defaultRimColorId);

    /// <summary>
    /// A stored lip colour decides: without one the lip finish is not read and the wheel's factory
    /// lip applies. A null rim ends up there too and gets MatchFace.
    /// </summary>
    public static RimLip LipOf(OwnedItemData rim) => rim?.GetSetting(LipColorSetting) is { } colorId
        ? RimLip.FromIds(colorId, rim.GetSetting(LipFinishSetting), FinishOf(rim))
        : FactoryLip(DefinitionOf(rim));

    public static RimLip FactoryLip(WheelDefinition? wheel) => wheel is { TwoTonePaint: true, DefaultRimLipColorId.Length: > 0 }
        ? RimLip.Custom(wheel.FactoryLipFinishOrRim, wheel.DefaultRimLipColorId)
        : RimLip.MatchFace;

    public static (PaintPreset Finish, PaintColor Color, RimLip Lip) NewSetLook(WheelDefinition? wheel) =>
        (wheel?.DefaultRimFinish ?? RimFinishCatalog.Default, wheel?.DefaultRimColor ?? RimColorCatalog.Default, FactoryLip(wheel));

    /// <summary>In the set's own paint.</summary>
    public static Sprite? PictureOf(OwnedItemData? rim) => DefinitionOf(rim)?.PictureIn(FinishOf(rim), ColorOf(rim), LipOf(rim!));

    /// <summary>True when the set changed. Without a lip, it keeps the one it has.</summary>
    public static bool Repaint(OwnedItemData? rim, string finishId, string colorId, RimLip lip = default)
    {
        // Live has to return the set before anything is written, and a set whose finish is locked
        // is refused.
        if (ItemInventory.Live(rim, ItemKind.Rim) is not { } set || IsFinishLocked(set)) return false;
        var finish = RimFinishCatalog.GetById(finishId);
        var color = RimColorCatalog.Resolve(finish.Id, colorId);
        // A lip in Factory mode, as when the caller leaves it out, stands for the present lip,
        // read before any paint changes.
        if (lip.Mode == RimLipMode.Factory) lip = LipOf(set);

        // Compares what is stored, not what is shown. A set that only displays its wheel's
        // defaults has null here, so choosing those same defaults still counts as a change and
        // writes them.
        bool sameFace = set.GetSetting(FinishSetting) == finish.Id && set.GetSetting(ColorSetting) == color.Id;
        if (sameFace && set.GetSetting(LipColorSetting) != null && LipOf(set).SameAs(lip)) return false;
        WriteFace(set, finish, color);
        WriteLip(set, lip);
        Moves.Commit(set.fittedCarInstanceId);
        return true;
    }

    /// <summary>Writes a car's rims, their paint and their tyres into its look.</summary>
    public static void SyncCar(string carInstanceId)
    {
        if (string.IsNullOrEmpty(carInstanceId)) return;
        var set = FittedItem(carInstanceId);
        // The stock wheel is needed for a car without a set; an unknown car or model falls back to
        // the registry's default wheel.
        var stockWheel = CarInventory.DefinitionOf(CarInventory.GetByInstanceId(carInstanceId))?.StockWheel ?? ContentRegistry.DefaultWheel;
        var (finish, color, lip) = set == null
            ? NewSetLook(stockWheel) with { Lip = RimLip.Factory }
            : (FinishOf(set), ColorOf(set), LipOf(set));

        string key = CarLoadoutKey.ForInstance(carInstanceId);
        // An empty wheel id stands for stock wheels, and IsStockFor reads it back that way.
        GarageCustomizationStore.SetWheelIdForKey(key, set?.definitionId ?? "");
        GarageCustomizationStore.SetRimAppearanceForKey(key, finish.Id, color.Id);
        GarageCustomizationStore.SetRimLipForKey(key, lip.ColorId, lip.FinishId);
        GarageCustomizationStore.SetTireSettingsForKey(key, TireInventory.SettingsOn(set));
    }

    static void InitializeAppearance(OwnedItemData rim, WheelDefinition wheel, string? finishId, string? colorId)
    {
        // A null or empty id means the wheel's own default. The finish comes first because the
        // colour is resolved with its id.
        var finish = RimFinishCatalog.GetById(finishId.OrIfEmpty(wheel.defaultRimFinishId));
        WriteFace(rim, finish, RimColorCatalog.Resolve(finish.Id, colorId.OrIfEmpty(wheel.defaultRimColorId)));
        WriteLip(rim, FactoryLip(wheel));
    }

    static void AdoptLook(OwnedItemData rim, WheelDefinition wheel, string key)
    {
        string finishId = GarageCustomizationStore.GetRimFinishIdForKey(key);
        // Writes the saved face and the factory lip. A saved lip then replaces the latter, and
        // this must come first because FromIds is given the finish just written to the rim.
        InitializeAppearance(rim, wheel, finishId, GarageCustomizationStore.GetRimColorIdForKey(key));
        if (GarageCustomizationStore.GetRimLipColorIdForKey(key) is { Length: > 0 } lipColorId)
            WriteLip(rim, RimLip.FromIds(lipColorId, GarageCustomizationStore.GetRimLipFinishIdForKey(key), FinishOf(rim)));
        TireInventory.AdoptInternal(rim, GarageCustomizationStore.GetTireSettingsForKey(key));
    }

    static void WriteFace(OwnedItemData rim, PaintPreset finish, PaintColor color)
    {
        rim.SetSetting(FinishSetting, finish.Id);
        rim.SetSetting(ColorSetting, color.Id);
    }

    static void WriteLip(OwnedItemData rim, RimLip lip)
    {
        rim.SetSetting(LipColorSetting, lip.ColorId);
        rim.SetSetting(LipFinishSetting, lip.FinishId);
    }
}
