using Vantor.Rendering;

namespace Vantor.Data;

/// <summary>A paint finish: everything about a painted surface but its colour.</summary>
public readonly record struct PaintPreset(
    string Id, string DisplayName, float Smoothness, float Metallic,
    Color PearlTint = default, float PearlStrength = 0.35f,
    float FlakeStrength = 0, float FlakeDensity = 0.3f, float FlakeTiles = 2,
    AnimeCarPaintType Type = AnimeCarPaintType.Gloss, float MatteReflection = 0.24f,
    float CandyDepth = 0.65f, float CandyCoatStrength = 0.55f,
    Color ColorShiftColor = default, float ColorShiftStrength = 0.85f,
    float ChromeStrength = 1, float ChromeLowLightFloor = 0.72f, float ChromeLightResponse = 2,
    int PatternLayer = 0, float PatternShadow = 0.3f, float PatternFlip = 0.8f, float PatternTiles = 5, float PatternLift = 0.12f)
    : IIdentified
{
    public Color PearlTint { get; init; } = PearlTint.Approximately(Color.Clear) ? Color.White : PearlTint;
    public Color ColorShiftColor { get; init; } = ColorShiftColor.Approximately(Color.Clear) ? new(0.14f, 0.72f, 1) : ColorShiftColor;

    /// <summary>The second colour that the player picked for a shifting paint; null for the finish's own.</summary>
    public string? ShiftColorId { get; init; }

    public bool ShowsShift => Type == AnimeCarPaintType.ColorShift;

    /// <summary>The empty colour gives the finish its own second colour back.</summary>
    public PaintPreset WithShiftColor(PaintColor color)
    {
        if (!string.IsNullOrEmpty(color.Id)) return WithShift(color.Color, color.Id);
        return string.IsNullOrEmpty(ShiftColorId) ? this : WithShift(PaintPresetCatalog.GetById(Id).ColorShiftColor, null);
    }

    public PaintPreset WithShiftOf(PaintPreset other) =>
        string.IsNullOrEmpty(other.ShiftColorId) ? this : WithShift(other.ColorShiftColor, other.ShiftColorId);

    PaintPreset WithShift(Color color, string? colorId) => this with { ColorShiftColor = color, ShiftColorId = colorId };
}
