/*
 * Turns a paint preset into the look, second colour and pattern that PaintSampleGraphic draws. The
 * methods go by the preset's type, and only Metallic is split further, by smoothness. A type
 * without a case gets the plain ramp, a clear second colour or no pattern.
 */
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

public enum PaintSampleLook { Ramp, Streak, Sparkle, SoftBand, Pearl, Glow, Split, Mirror, Flat, Unlit }

/// <summary>How the small sample of a paint finish is drawn.</summary>
public static class PaintSampleLooks
{
    public const int NoPattern = -1;
    public const float SatinSmoothness = 0.7f;

    /// <summary>
    /// Metallic turns from SoftBand to Sparkle at exactly 0.7.
    /// </summary>
    public static PaintSampleLook LookOf(PaintPreset preset) => preset.Type switch
    {
        AnimeCarPaintType.Gloss => PaintSampleLook.Streak,
        AnimeCarPaintType.Metallic => preset.Smoothness < SatinSmoothness ? PaintSampleLook.SoftBand : PaintSampleLook.Sparkle,
        AnimeCarPaintType.Matte => PaintSampleLook.Flat,
        AnimeCarPaintType.Pearl => PaintSampleLook.Pearl,
        AnimeCarPaintType.Candy => PaintSampleLook.Glow,
        AnimeCarPaintType.ColorShift => PaintSampleLook.Split,
        AnimeCarPaintType.Chrome => PaintSampleLook.Mirror,
        _ => PaintSampleLook.Ramp,
    };

    /// <summary>
    /// Only the Pearl and Split looks read this colour, so the other types can leave it clear.
    /// </summary>
    public static Color SecondOf(PaintPreset preset) => preset.Type switch
    {
        AnimeCarPaintType.Pearl => preset.PearlTint,
        AnimeCarPaintType.ColorShift => preset.ColorShiftColor,
        _ => Color.Clear,
    };

    public static int PatternOf(PaintPreset preset) => preset.Type == AnimeCarPaintType.Pattern ? preset.PatternLayer : NoPattern;
}
