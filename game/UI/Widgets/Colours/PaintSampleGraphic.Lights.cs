/*
 * Adds the light that lies over a sample's base: fixed reflections by look, then glints scattered
 * by seed. BuildMesh calls AddOverlay before AddGlints, so the glints come on top. Both place
 * their shapes by shares of the bounds, but glint sizes are absolute and do not grow with the
 * sample.
 */
namespace Vantor.UI.Widgets;

public sealed partial class PaintSampleGraphic
{
    const int SparkleStars = 4;

    [Authored] int flakeCount = 44;
    [Authored] float flakeSize = 4f;

    Color GlintColor => look switch
    {
        PaintSampleLook.Pearl => Color.Lerp(second, Color.White, 0.5f).Faded(0.6f),
        PaintSampleLook.Glow => Brighten(paint, 1.9f),
        PaintSampleLook.SoftBand => RampTop.Faded(0.6f),
        PaintSampleLook.Sparkle => Color.Lerp(RampTop, Color.White, 0.5f),
        _ => RampTop,
    };

    static Color Light(float alpha) => Color.White.WithAlpha(alpha);

    /// <summary>
    /// Two panes lean to the right by 0.12 on their way up. The narrow one has 0.7 of the light, so
    /// 0.85 gives it 0.595.
    /// </summary>
    static void AddStreak(PaintSampleMesh sample, float alpha)
    {
        AddPane(0.06f, 0.12f, alpha);
        AddPane(0.22f, 0.03f, 0.7f * alpha);

        void AddPane(float u, float width, float light) => sample.AddSmoothQuad(
            sample.At(u, 0.42f), sample.At(u + width, 0.42f), sample.At(u + width + 0.12f, 0.97f), sample.At(u + 0.12f, 0.97f), Light(light));
    }

    void AddOverlay(PaintSampleMesh sample)
    {
        switch (look)
        {
            case PaintSampleLook.Streak: AddStreak(sample, 0.85f); break;
            case PaintSampleLook.Sparkle: AddStreak(sample, 0.6f); break;
            case PaintSampleLook.Split: AddStreak(sample, 0.55f); break;
            case PaintSampleLook.SoftBand:
                // The two bands meet at 0.7 with the same light, which makes one soft stripe that
                // fades out both ways.
                sample.AddBand(0.48f, 0.7f, Light(0f), Light(0.55f));
                sample.AddBand(0.7f, 0.93f, Light(0.55f), Light(0f));
                break;
            case PaintSampleLook.Glow:
                sample.AddQuad(sample.At(0.12f, 0.86f), sample.At(0.18f, 0.93f), sample.At(0.82f, 0.93f), sample.At(0.88f, 0.86f),
                    at => Light(at.Y > 0.9f ? 0.75f : 0f));
                break;
        }
    }

    void AddGlints(PaintSampleMesh sample)
    {
        // Patterned finishes bring their own texture and get no glints.
        if (flake <= 0.01f || pattern != NoPattern) return;
        // A new generator from the same seed repeats the scatter on each rebuild. Adding or moving
        // a draw below shifts all glints after it.
        var random = new Random(seed);
        bool sparkles = look == PaintSampleLook.Sparkle;
        float strength = Math.Min(flake, 1f), usualSize = look == PaintSampleLook.Ramp ? flakeSize : 2f + 2.5f * strength;
        // A flake of 0.5 gives 22 glints from 44, or 57 for Sparkle after the next step.
        int count = Maths.RoundToInt(strength * flakeCount * (look == PaintSampleLook.SoftBand ? 1.4f : 1f));
        if (sparkles) count = Maths.RoundToInt(count * 2.6f);

        for (int i = 0; i < count; i++)
        {
            float up = random.NextSingle(), across = random.NextSingle();
            // Sparkles lean along the streak and crowd towards it, since their sideways spread is
            // a product of two draws.
            var centre = sparkles
                ? sample.At(0.12f + 0.15f * up + (across - 0.5f) * 0.42f * random.NextSingle(), 0.42f + 0.55f * up)
                : sample.At(across, 0.3f + 0.67f * up);
            var color = GlintColor.Faded(random.Range(0.65f, 1f));
            float size = usualSize * random.Range(0.7f, 1.3f);
            if (sparkles && i < SparkleStars) sample.AddStar(centre, 2.4f * size, color);
            else if (look == PaintSampleLook.Ramp) sample.AddRect(Engine.Rect.FromCenter(centre, new Vector2(size)), _ => color);
            else sample.AddDiamond(centre, new Vector2(size), color);
        }
    }
}
