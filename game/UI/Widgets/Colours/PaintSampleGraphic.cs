/*
 * Draws a paint finish as a small mesh of coloured quads. SetSample stores the colour and the
 * finish's values and marks the mesh dirty, and BuildMesh later reads only those fields. It lays a
 * base chosen by look, then the pattern, the overlay and the glints, each over the one before.
 * Most of the shading comes from one vertical ramp of four colours, all derived from the paint,
 * that RampAt reads at a height.
 */
namespace Vantor.UI.Widgets;

/// <summary>A small picture of a paint finish in a colour, by which gloss, pearl, chrome and the rest are told apart at a glance.</summary>
public sealed partial class PaintSampleGraphic : Graphic
{
    const int NoPattern = PaintSampleLooks.NoPattern, GridColumns = 12, GridRows = 6;
    const float Horizon = 0.55f;
    static readonly Color Cream = new(1f, 0.93f, 0.86f), SkyLow = new(0.72f, 0.84f, 0.96f);

    [Authored] float highlightGain = 0.62f, shadeFloor = 0.25f;

    Color paint = Color.Grey, second;
    float metallic, smoothness = 0.5f, flake, candyDepth;
    int seed, pattern = NoPattern;
    PaintSampleLook look;

    /// <summary>
    /// The joints of the ramp rise with smoothness, from 0.3 and 0.55 to 0.5 and 0.8. They never
    /// meet or reach 0, so RampAt can divide by their distance and by RampLow.
    /// </summary>
    float RampLow => 0.3f + 0.2f * smoothness;
    float RampHigh => 0.55f + 0.25f * smoothness;
    Color RampTop => Color.Lerp(paint, Color.White, 0.25f + smoothness * highlightGain);
    Color RampUpper => Color.Lerp(paint, Color.White, 0.1f * smoothness);
    Color RampLower => Color.Lerp(paint, Color.Black, 0.1f + 0.35f * metallic + 0.45f * candyDepth);
    /// <summary>
    /// Smooth metal has the deepest foot: with both at 1 and a floor of 0.25 the paint goes 0.8 of
    /// the way to black.
    /// </summary>
    Color RampBottom => Color.Lerp(paint, Color.Black, shadeFloor + 0.3f * metallic + 0.25f * smoothness);

    /// <summary>The same finish always scatters its glints alike.</summary>
    public static int SeedOf(string finishId) => (finishId ?? "").Aggregate(0, (hash, letter) => hash * 31 + letter);

    public void SetSample(Color color, PaintPreset preset) => SetSample(color, ColorPicker.FinishOptionFor(preset));

    public void SetSample(Color color, ColorPicker.FinishOption finish) => SetSample(
        color, finish.Metallic, finish.Smoothness, finish.Flake, finish.Depth, SeedOf(finish.Id), finish.Pattern,
        finish.Look, finish.Second);

    /// <summary>
    /// The other overloads end here, so the limits on the values are kept in one place. Flake may
    /// go up to 2, though glints count it only up to 1.
    /// </summary>
    public void SetSample(
        Color color, float metallic, float smoothness, float flake, float depth, int seed, int pattern,
        PaintSampleLook look, Color secondColor)
    {
        (this.metallic, this.smoothness) = (Math.Max(metallic, 0f), Maths.Clamp01(smoothness));
        (this.flake, candyDepth) = (Maths.Clamp(flake, 0f, 2f), Maths.Clamp01(depth));
        paint = color;
        second = secondColor;
        this.seed = seed;
        this.pattern = pattern;
        this.look = look;
        MarkMeshDirty();
    }

    public void SetColor(Color color) => Change(ref paint, color);

    protected override void BuildMesh(UiMesh mesh)
    {
        // An empty rect has nothing to show, and the mesh divides by its size to find a corner's
        // share.
        if (Rect.Width <= 0f || Rect.Height <= 0f) return;
        var sample = new PaintSampleMesh(mesh, Rect.Local);
        // The look goes before the pattern: only looks without a base of their own reach the ramp.
        // Plastic skips the ramp because AddPlastic covers the whole sample itself.
        if (look is PaintSampleLook.Pearl or PaintSampleLook.Glow or PaintSampleLook.Split) AddShadedGrid(sample);
        else if (look == PaintSampleLook.Flat) AddFlatBand(sample, paint);
        else if (look == PaintSampleLook.Unlit) AddFlatBand(sample, paint.Brightened(0.14f));
        else if (look == PaintSampleLook.Mirror) AddChrome(sample);
        else if (pattern != PlasticLayer) AddRampBands(sample);
        AddPattern(sample);
        AddOverlay(sample);
        AddGlints(sample);
    }

    static Color Brighten(Color color, float factor) => new(Vector3.Min(color.Rgb * factor, Vector3.One), color.A);

    static void AddFlatBand(PaintSampleMesh sample, Color color) => sample.AddBand(0f, 1f, color.Brightened(0.95f), Brighten(color, 1.05f));

    /// <summary>
    /// With a smoothness of 0.5 the joints lie at 0.4 and 0.675, so a height of 0.2 is halfway from
    /// RampBottom to RampLower. Neighbouring parts share the colour at their joint, so no edge
    /// shows.
    /// </summary>
    Color RampAt(float height) =>
        height >= RampHigh ? Color.Lerp(RampUpper, RampTop, Maths.InverseLerp(RampHigh, 1f, height))
        : height >= RampLow ? Color.Lerp(RampLower, RampUpper, Maths.InverseLerp(RampLow, RampHigh, height))
        : Color.Lerp(RampBottom, RampLower, height / RampLow);

    void AddRampBands(PaintSampleMesh sample)
    {
        // Under a pattern the ramp is only the ground seen between the pieces, so it is toned
        // down, less for forged than for the others.
        float light = pattern == NoPattern ? 1f : pattern == ForgedLayer ? PatternDim : PatternShade;
        foreach (var (from, to) in (ReadOnlySpan<(float, float)>)[(RampHigh, 1f), (RampLow, RampHigh), (0f, RampLow)])
            sample.AddBand(from, to, RampAt(from).Brightened(light), RampAt(to).Brightened(light));
    }

    void AddChrome(PaintSampleMesh sample)
    {
        var tint = Color.Lerp(Color.White, Brighten(paint, 1.25f), 0.45f).WithAlpha(1f);
        // The two bands do not share a colour at the horizon, and this hard edge is what reads as
        // a mirror.
        sample.AddBand(Horizon, 1f, SkyLow * tint, tint);
        sample.AddBand(0f, Horizon, tint.Brightened(0.42f), tint.Brightened(0.04f));
    }

    /// <summary>
    /// These looks change sideways as well as upwards, which bands cannot show. Each cell takes
    /// GridColor at its corners, and cell 13 is column 1 of row 1.
    /// </summary>
    void AddShadedGrid(PaintSampleMesh sample)
    {
        var cell = sample.Bounds.Size / new Vector2(GridColumns, GridRows);
        for (int i = 0; i < GridColumns * GridRows; i++)
            sample.AddRect(new Rect(sample.Bounds.Min + new Vector2(i % GridColumns, i / GridColumns) * cell, cell), GridColor);
    }

    Color GridColor(Vector2 at)
    {
        var lit = RampAt(at.Y);
        if (look == PaintSampleLook.Glow)
        {
            // Measures the distance from a bright spot at (0.5, 0.62). At the side edges of that
            // height it is 0.8, which squared gives 0.64 of the deep colour.
            float depth = Maths.Clamp01(0.8f * float.Hypot(2f * (at.X - 0.5f), 2.2f * (at.Y - 0.62f)));
            return Color.Lerp(Brighten(paint, 1.45f), new Color(0.55f * paint.Rgb * paint.Rgb, paint.A), depth * depth);
        }

        if (look == PaintSampleLook.Split)
        {
            // Gives the second colour the ramp's light and shade, as the ratio of lit to plain
            // paint. The floor of 0.05 keeps black paint from dividing by zero.
            var shifted = second.Brightened(Maths.Clamp01(lit.Luminance / Math.Max(paint.Luminance, 0.05f)));
            // The border slants: at mid height it runs from 0.44 to 0.56 across, and at the top
            // 0.175 further left.
            return Color.Lerp(lit, shifted, Maths.SmoothRamp(0.44f, 0.56f, at.X + 0.35f * (at.Y - 0.5f)));
        }

        // Runs from 0 at the top left to 2 at the bottom right. The middle gives 1.1, just past
        // the cream sheen and on the way to the second colour.
        float flip = 2f * Maths.Clamp01(0.65f * at.X + 0.45f * (1f - at.Y));
        Color sheen = Color.Lerp(lit, Cream, 0.5f), far = Color.Lerp(lit, second * Brighten(lit, 1.4f), 0.75f);
        return flip < 1f ? Color.Lerp(lit, sheen, flip) : Color.Lerp(sheen, far, flip - 1f);
    }
}
