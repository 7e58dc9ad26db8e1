namespace Vantor.Data;

/// <summary>Rims take the same finishes as bodies, with a default of their own.</summary>
public static class RimFinishCatalog
{
    public const string DefaultId = "metallic";

    public static IReadOnlyList<PaintPreset> All => PaintPresetCatalog.All;
    public static PaintPreset Default => PaintPresetCatalog.GetById(DefaultId);

    public static PaintPreset GetById(string? id) => PaintPresetCatalog.TryGetById(id, out var finish) ? finish : Default;
}

/// <summary>Rims take the same colours as bodies, with a default of their own.</summary>
public static class RimColorCatalog
{
    public static PaintColor Default => Resolve(RimFinishCatalog.DefaultId, "pc-0-3");

    public static IReadOnlyList<PaintColor> PaletteFor(string finishId) => PaintColorCatalog.PaletteFor(finishId);

    public static PaintColor Resolve(string? finishId, string? colorId) => PaintColorCatalog.Resolve(finishId, colorId);
}
