/*
 * Paints the lettering layer by layer from one distance field, in which distances are canvas
 * pixels, positive inside the letters and negative outside. Compose builds the field, starts from
 * a transparent premultiplied canvas and paints from back to front: shadow, glow, then either the
 * layered outlines and fill or the chrome. Each layer turns distance into coverage and blends
 * through Over, except the shine, which tints what is there. The order of the calls is therefore
 * the stacking order, and Finalize must come last.
 */
using Palette = Vantor.Rendering.ArcadeTextPalette.Snapshot;

namespace Vantor.Rendering;

public static partial class ArcadeTextRenderer
{
    // Where the gradients begin above the baseline and how far they run, in ems.
    const float FillTop = 0.82f, FillHeight = 1.02f, ShineTop = 0.62f, ShineHeight = 0.68f;
    /// <summary>
    /// Design pixels by which the shine reaches past both ends of the text.
    /// </summary>
    const float ShineMargin = 30f;

    /// <summary>Paints every layer that the style asks for. It reads only its arguments, so it runs on any thread.</summary>
    public static Result Compose(ArcadeTextStyle style, GlyphSet glyphs, Palette palette)
    {
        var field = BuildField(style, glyphs);
        var image = new Vector4[field.Distance.Length];
        if (style.DropShadow) StrokeBand(image, field, palette.ShadowOffset, palette.ShadowWidth, palette.Shadow, palette.ShadowOpacity);
        if (style.Glow) GlowLayer(image, field, palette);
        if (style.Effect == ArcadeTextEffect.LayeredArcade) ComposeLayered(image, field, style, palette);
        else ComposeChrome(image, field, style, palette);
        return Finalize(image, field.Width, field.Height);
    }

    /// <summary>Lays a straight colour over a premultiplied pixel.</summary>
    public static void Over(ref Vector4 pixel, Color color, float opacity)
    {
        // Blending towards the opaque colour also moves alpha towards 1, which keeps the pixel
        // premultiplied: white at 0.25 over an empty pixel gives 0.25 in all four channels. The
        // colour's own alpha is ignored.
        if (opacity > 0f) pixel = Vector4.Lerp(pixel, color.WithAlpha(1f), opacity);
    }

    static void ComposeLayered(Vector4[] image, TextField field, ArcadeTextStyle style, Palette palette)
    {
        // All three bands are centred on the same edge, so a later one shows the earlier only
        // where it is narrower. The fill then covers their inner halves.
        if (style.OuterOutline) StrokeBand(image, field, Vector2.Zero, palette.OuterOutlineWidth, palette.DarkOutline, 1f);
        if (style.LightOutline) StrokeBand(image, field, Vector2.Zero, palette.LightOutlineWidth, palette.LightOutline, 1f);
        if (style.InnerOutline) StrokeBand(image, field, Vector2.Zero, palette.InnerOutlineWidth, palette.DarkOutline, 1f);
        FillLayer(image, field, style.GradientFill ? palette.SampleFill : _ => Color.White);
        if (style.Shine) ShineLayer(image, field, palette);
        var lowered = Vector2.UnitY * palette.FineEdgeOffset;
        if (style.FineEdge) StrokeBand(image, field, lowered, palette.FineEdgeWidth, palette.Shadow, palette.FineEdgeOpacity);
    }

    static void ComposeChrome(Vector4[] image, TextField field, ArcadeTextStyle style, Palette palette)
    {
        // The width is tested because a band of zero width would still leave a line of half
        // coverage along the edge.
        if (style.OuterOutline && palette.ChromeContourWidth > 0f)
            StrokeBand(image, field, Vector2.Zero, palette.ChromeContourWidth, palette.ChromeContour, 1f);
        ChromeBevelLayer(image, field, palette);
    }

    /// <summary>A band centred on the edge. Offset and half width are design pixels, and the offset follows the slant.</summary>
    static void StrokeBand(Vector4[] image, TextField field, Vector2 offset, float halfWidth, Color color, float opacity)
    {
        var shift = new Vector2(offset.X + field.Skew * offset.Y, offset.Y) * field.Scale;
        EachPixel(field, (x, y, i) =>
        {
            // To move the band by the shift, each pixel looks back by the same amount. Without a
            // shift the stored distance serves as it is.
            float distance = shift == Vector2.Zero ? field.Distance[i] : field.Sample(x - shift.X, y - shift.Y);
            Over(ref image[i], color, BandCoverage(distance, halfWidth * field.Scale) * opacity);
        });
    }

    /// <summary>
    /// Fades over one pixel around the band's border: with a half width of 3, a distance of 2 gives
    /// 1, 3 gives 0.5 and 3.5 gives 0.
    /// </summary>
    static float BandCoverage(float distance, float halfWidth) => Maths.Clamp01(halfWidth - Math.Abs(distance) + 0.5f);

    static void GlowLayer(Vector4[] image, TextField field, Palette palette)
    {
        float[] stroke = Array.ConvertAll(field.Distance, d => BandCoverage(d, palette.GlowWidth * field.Scale) * palette.GlowStrength);
        // The blur works in place, so it gets a copy; the sharp stroke is painted over its own
        // halo afterwards.
        float[] blurred = [.. stroke];
        GaussianBlur(blurred, field.Width, field.Height, palette.GlowBlur * field.Scale);
        EachPixel(field, (_, _, i) =>
        {
            if (blurred[i] > 0.001f) Over(ref image[i], palette.Glow, blurred[i]);
            Over(ref image[i], palette.Glow, stroke[i]);
        });
    }

    static void FillLayer(Vector4[] image, TextField field, Func<float, Color> colorAt) => EachPixel(field, (_, y, i) =>
    {
        if (field.Distance[i] <= -0.5f) return;
        // Runs from 0 at 0.82 em above the baseline to 1 at 0.2 em below it; the baseline itself
        // gives about 0.8. It is not clamped here.
        float t = ((y - field.Baseline) / field.FontSize + FillTop) / FillHeight;
        Over(ref image[i], colorAt(t), Math.Min(1f, field.Distance[i] + 0.5f));
    });

    /// <summary>Tints what is painted already and never adds to it.</summary>
    static void ShineLayer(Vector4[] image, TextField field, Palette palette) => EachPixel(field, (x, y, i) =>
    {
        // Taking the slant out measures along the line as if the letters stood upright, so the
        // shine's ends lean with them.
        float below = y - field.Baseline, along = x - below * field.Skew - field.XOrigin, margin = ShineMargin * field.Scale;
        if (below < -field.FontSize || below >= 0.5f * field.FontSize || along < -margin || along > field.TextWidth + margin) return;
        var shine = palette.SampleShine((below / field.FontSize + ShineTop) / ShineHeight);
        float strength = shine.A * palette.ShineStrength;
        // The shine is scaled by the pixel's alpha, so the blend leaves alpha as it was and empty
        // pixels stay empty.
        if (strength > 0f) image[i] = Vector4.Lerp(image[i], shine.WithAlpha(1f) * image[i].W, strength);
    });

    static void ChromeBevelLayer(Vector4[] image, TextField field, Palette palette)
    {
        // The lower limit keeps the division by the bevel below from reaching zero. The slope
        // turns heights of 0 to 1 into canvas pixels.
        float bevel = Math.Max(0.5f, palette.ChromeBevelWidth * field.Scale), slope = palette.ChromeBevelHeight * bevel;
        float[] heights = Array.ConvertAll(field.Distance, distance => BevelHeight((distance + 0.5f) / bevel, palette.ChromeRoundness));
        if (palette.ChromeSmoothing * field.Scale > 0.01f)
            GaussianBlur(heights, field.Width, field.Height, palette.ChromeSmoothing * field.Scale);

        var halfVector = ArcadeTextPalette.ChromeHalfVector(palette.ChromeLightAngle, palette.ChromeLightElevation);
        EachPixel(field, (x, y, i) =>
        {
            if (field.Distance[i] <= -0.5f) return;
            // The difference between the two neighbours; at the canvas border the pixel stands in
            // for the one that is absent.
            float acrossX = heights[x + 1 < field.Width ? i + 1 : i] - heights[x > 0 ? i - 1 : i];
            float acrossY = heights[y + 1 < field.Height ? i + field.Width : i] - heights[y > 0 ? i - field.Width : i];
            // Rows run downwards, so the sign of Y is turned to make a positive Y face up. Level
            // ground gives (0, 0, 1).
            var normal = new Vector3(-slope * acrossX / 2f, slope * acrossY / 2f, 1f).Normalized();
            float height = (field.Baseline - y) / Math.Max(1f, field.FontSize);
            Over(ref image[i], ChromeColor(normal, height, halfVector, palette), Math.Min(1f, field.Distance[i] + 0.5f));
        });
    }

    /// <summary>
    /// Roundness blends a smooth step into a quarter circle: at depth 0.5 they give 0.5 and about
    /// 0.87. The clamp keeps the root's argument from going negative.
    /// </summary>
    static float BevelHeight(float depth, float roundness) =>
        Maths.Lerp(Maths.SmoothStep(depth), MathF.Sqrt(1f - Maths.Square(1f - Maths.Clamp01(depth))), roundness);

    static Color ChromeColor(Vector3 normal, float height, Vector3 halfVector, in Palette palette)
    {
        // Y times Z is half the upward part of the view reflected in the surface, so it spans -0.5
        // to 0.5. Without tilt, a flat face reads the middle of the environment and one tilted up
        // by 45 degrees reads 1.
        var environment = palette.SampleChromeEnvironment(palette.ChromeEnvTilt * height + normal.Y * normal.Z + 0.5f);
        float specular = MathF.Pow(Math.Max(0f, Vector3.Dot(normal, halfVector)), Math.Max(1f, palette.ChromeSpecularPower));
        // Nothing on a flat face, and strongest where the surface turns side-on.
        float rim = palette.ChromeRimStrength * MathF.Pow(1f - Maths.Clamp01(normal.Z), 4f);
        var color = environment + palette.ChromeSpecular * (palette.ChromeSpecularStrength * specular) + palette.ChromeRim * rim;
        return Vector4.Clamp(color, Vector4.Zero, Vector4.One);
    }

    /// <summary>
    /// Rows run in parallel, so paint may write only to its own pixel i and must not read what
    /// other rows are writing.
    /// </summary>
    static void EachPixel(TextField field, Action<int, int, int> paint) => Parallel.For(0, field.Height, y =>
    {
        for (int x = 0; x < field.Width; x++)
            paint(x, y, y * field.Width + x);
    });
}
