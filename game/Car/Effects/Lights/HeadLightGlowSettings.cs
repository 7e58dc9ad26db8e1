/*
 * Holds the headlight tints and turns one into the two shell colours by multiplying it with the
 * core or edge intensity.
 */
namespace Vantor.Car.Effects;

/// <summary>The colour of each kind of headlight bulb, and the strength of the glow over the lamps.</summary>
public sealed class HeadLightGlowSettings : Asset
{
    public float ExpandDistance = 0.12f, ShellOffsetNear = 0.01f, ShellOffsetFar = 0.045f;
    public float IslandBridgeDistance = 0.1f, SurfaceBendPenalty = 6;
    public Color NeutralTint = new(1, 0.96f, 0.85f), HalogenTint = new(1, 0.78f, 0.48f), XenonTint = new(0.7f, 0.85f, 1);
    public float CoreIntensity = 6, EdgeIntensity = 1.8f, GlowOpacity = 1;

    /// <summary>
    /// Can be null, as there are no built-in defaults to fall back on.
    /// </summary>
    public static HeadLightGlowSettings? Load() => Assets.Load<HeadLightGlowSettings>("HeadLightGlowSettings");

    /// <summary>
    /// The result may exceed 1: the neutral tint (1, 0.96, 0.85) at core intensity 6 becomes (6,
    /// 5.76, 5.1).
    /// </summary>
    public static Color Tinted(Color tint, float intensity) => new(tint.Rgb * intensity);

    public Color TintFor(HeadlightBulb bulb) => bulb switch
    {
        HeadlightBulb.Xenon => XenonTint.WithAlpha(1),
        HeadlightBulb.Halogen => HalogenTint.WithAlpha(1),
        _ => NeutralTint.WithAlpha(1),
    };

    public Color ShellCoreColor(Color tint) => Tinted(tint, CoreIntensity);

    public Color ShellEdgeColor(Color tint) => Tinted(tint, EdgeIntensity);
}
