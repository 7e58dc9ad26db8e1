namespace Vantor.Rendering;

/// <summary>
/// Every colour, width and light of the arcade lettering. Lengths are design pixels: pixels of a text that is set at size 72.
/// Widths are half widths of bands that are centred on a letter's edge.
/// </summary>
public sealed partial class ArcadeTextPalette : Asset
{
    public const string ResourcePath = "ArcadeTextPalette";
    public const int LutSize = 256;

    public Color glowColor = Rgb(138, 247, 239);
    public float glowWidth = 5.5f, glowBlur = 5.5f, glowStrength = 0.9f;

    public Color darkOutlineColor = Rgb(7, 7, 7), lightOutlineColor = Rgb(244, 255, 255);
    public float outerOutlineWidth = 7.5f, lightOutlineWidth = 4.5f, innerOutlineWidth = 3.5f;

    public Color shadowColor = Rgb(0, 0, 0);
    public Vector2 shadowOffset = new(5f, 6f);    // to the right and down
    public float shadowWidth = 8.5f, shadowOpacity = 0.931f;

    public Gradient fillGradient = DefaultFillGradient(), shineGradient = DefaultShineGradient();
    public float shineStrength = 1f;
    public float fineEdgeOffset = 1.8f, fineEdgeWidth = 0.8f, fineEdgeOpacity = 0.6175f;

    public float chromeBevelWidth = 13f, chromeRoundness = 1f, chromeBevelHeight = 1.45f, chromeSmoothing = 2.6f;
    public Gradient chromeEnvironment = DefaultChromeEnvironment();
    public float chromeEnvTilt = 0.3f;
    public Color chromeSpecularColor = Color.White;
    public float chromeLightAngle = 115f, chromeLightElevation = 0.35f, chromeSpecularPower = 24f, chromeSpecularStrength = 0.85f;
    public Color chromeRimColor = Color.White;
    public float chromeRimStrength = 0.45f;
    public Color chromeContourColor = Rgb(5, 8, 12);
    public float chromeContourWidth = 2.6f;

    static ArcadeTextPalette _current;

    public static ArcadeTextPalette Current => _current ??= Assets.Load<ArcadeTextPalette>(ResourcePath) ?? new ArcadeTextPalette();

    /// <summary>What was made from the palette is stale once this differs.</summary>
    public static int PaletteRevision => Current.Revision;

    public int Revision { get; private set; }

    /// <summary>The distance from the edge that the glow row of the lookup texture spans.</summary>
    public float GlowLutRange => Math.Max(0.001f, glowWidth + Math.Max(0f, glowBlur) * 2.9f);

    public static Color Rgb(byte red, byte green, byte blue) => new Color32(red, green, blue);

    public static Gradient DefaultFillGradient() => new(
    [
        new(Color.White, 0f), new(Rgb(216, 246, 244), 56 / 255f), new(Rgb(29, 47, 49), 138 / 255f),
        new(Rgb(250, 255, 255), 158 / 255f), new(Rgb(216, 246, 244), 186 / 255f), new(Rgb(27, 89, 93), 1f),
    ], []);

    public static Gradient DefaultShineGradient() => new(
        [new(Color.White, 0f), new(Color.White, 0.48f), new(Color.Black, 0.58f), new(Color.White, 0.74f), new(Color.White, 1f)],
        [new(0f, 0f), new(0.92f, 0.3f), new(0.25f, 0.48f), new(0.26f, 0.58f), new(0.76f, 0.74f), new(0f, 1f)]);

    public static Gradient DefaultChromeEnvironment() => new(
    [
        new(Rgb(90, 99, 112), 0f), new(Rgb(168, 180, 194), 0.2f), new(Rgb(27, 34, 44), 0.38f), new(Rgb(242, 248, 255), 0.48f),
        new(Rgb(169, 194, 216), 0.6f), new(Color.White, 0.78f), new(Rgb(230, 242, 255), 1f),
    ], []);

    public static Color[] SampleGradient(Gradient gradient) =>
        [.. Enumerable.Range(0, LutSize).Select(i => gradient.Evaluate(i / (LutSize - 1f)))];

    /// <summary>The error function to about seven places, by the rational approximation of Abramowitz and Stegun.</summary>
    public static float ErfApprox(float x)
    {
        float t = 1f / (1f + 0.3275911f * Math.Abs(x));
        float series = t * (0.2548296f + t * (-0.28449672f + t * (1.4214138f + t * (-1.4531521f + t * 1.0614054f))));
        return Maths.Sign(x) * (1f - series * MathF.Exp(-x * x));
    }

    /// <summary>The opacity of the blurred glow band at a distance from a letter's edge.</summary>
    public float EvaluateBlurredGlow(float distance)
    {
        float width = Math.Max(0f, glowWidth), strength = Maths.Clamp01(glowStrength);
        if (glowBlur <= 0.0001f) return distance <= width ? strength : 0f;
        float sharpness = 1f / (glowBlur * MathF.Sqrt(2f));
        return Maths.Clamp01(0.5f * strength * (ErfApprox((width - distance) * sharpness) + ErfApprox((width + distance) * sharpness)));
    }

    public Snapshot Capture() => new(this);

    /// <summary>Halfway between the chrome's light and the viewer.</summary>
    internal static Vector3 ChromeHalfVector(float angle, float elevation) =>
        (new Vector3(Vector2.FromAngle(angle), Maths.Lerp(0.15f, 3f, elevation)).Normalized() + Vector3.UnitZ).Normalized();
}
