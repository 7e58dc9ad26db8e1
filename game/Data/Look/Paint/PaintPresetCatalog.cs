/*
 * Holds the finishes as one fixed table, looked up by id or by place. The order counts: the first
 * entry, pearl, is the fallback, and PaintElementSet keeps a finish as its index in All. Resolve
 * joins a finish id and a shift colour id into one preset, drawing the colour from
 * PaintColorCatalog.
 */
using Model = Vantor.Rendering.AnimeCarPaintType;

namespace Vantor.Data;

/// <summary>The twelve paint finishes. An unknown id gives the default one.</summary>
public static class PaintPresetCatalog
{
    static readonly PaintPreset[] Presets =
    [
        new("pearl", "Pearl", 0.96f, 0.12f, Type: Model.Pearl, PearlTint: new(0.95f, 0.88f, 1), PearlStrength: 1, FlakeStrength: 0.5f),
        new("gloss", "Gloss", 0.92f, 0.04f, Type: Model.Gloss),
        new("satin", "Satin", 0.35f, 0.45f, Type: Model.Metallic),
        new("metallic", "Metallic", 0.86f, 0.68f, Type: Model.Metallic, FlakeStrength: 0.85f),
        new("candy", "Candy", 0.94f, 0.3f, Type: Model.Candy,
            FlakeStrength: 0.8f, FlakeDensity: 0.22f, FlakeTiles: 1.4f, CandyDepth: 0.8f),
        new("colorshift", "Color Shift", 0.9f, 0.36f, Type: Model.ColorShift),
        new("matte", "Matte", 0.26f, 0.03f, Type: Model.Matte, MatteReflection: 0.3f),
        new("chrome", "Chrome", 0.985f, 1, Type: Model.Chrome),
        Patterned(new("plastic", "Plastic", 0.04f, 0), layer: 4, shadow: 0.6f, flip: 0, tiles: 1, lift: 0),
        Patterned(new("carbon", "Carbon", 0.9f, 0.1f), layer: 0, shadow: 0.3f, flip: 0.85f, tiles: 8, lift: 0.04f),
        Patterned(new("forged", "Forged Carbon", 0.9f, 0.1f), layer: 1, shadow: 0.55f, flip: 0.9f, tiles: 3, lift: 0.04f),
        Patterned(new("brushed", "Brushed Metal", 0.72f, 0.7f), layer: 2, shadow: 0.5f, flip: 0, tiles: 4, lift: 0.03f),
    ];

    public static IReadOnlyList<PaintPreset> All => Presets;
    public static PaintPreset Default => Presets[0];

    /// <summary>
    /// Tells an unknown id from a known one, where GetById would give pearl; RimFinishCatalog needs
    /// this to fall back to metallic instead.
    /// </summary>
    public static bool TryGetById(string? id, out PaintPreset preset)
    {
        preset = Ids.Find(Presets, id);
        // A preset left at its default has a null Id, which no entry has.
        return preset.Id != null;
    }

    public static PaintPreset GetById(string? id) => Ids.Find(Presets, id, Default);

    /// <summary>
    /// A blank shift id gives an empty colour, and WithShiftColor then leaves the finish its own
    /// second colour.
    /// </summary>
    public static PaintPreset Resolve(string? id, string? shiftColorId) =>
        GetById(id).WithShiftColor(PaintColorCatalog.ResolveShift(shiftColorId));

    /// <summary>
    /// An unknown id gives 0, pearl, and not a negative number, so the result can index All
    /// directly.
    /// </summary>
    public static int IndexOf(string id) => Math.Max(Ids.IndexOf(Presets, id), 0);

    static PaintPreset Patterned(PaintPreset preset, int layer, float shadow, float flip, float tiles, float lift) => preset with
    {
        Type = Model.Pattern,
        PatternLayer = layer,
        PatternShadow = shadow,
        PatternFlip = flip,
        PatternTiles = tiles,
        PatternLift = lift,
    };
}
