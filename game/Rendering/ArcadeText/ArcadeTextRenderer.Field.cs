/*
 * Turns a line of baked glyphs into a signed distance field. BuildField measures the line, sizes a
 * canvas around it, adds the glyphs' coverage, slants the result and converts it to distances. The
 * distances come from two squared distance transforms, one to the ink and one to the void, each
 * run over columns and then rows. Canvas rows count downward from the top, and work is spread over
 * cores by row or column, each worker writing only its own cells.
 */
namespace Vantor.Rendering;

public static partial class ArcadeTextRenderer
{
    const float MarginX = 80f, MarginY = 54f;    // design pixels around the line
    const float BaselineBelowMiddle = 0.34f;     // ems
    /// <summary>
    /// One float canvas of this size takes 160 MB, and SignedDistance holds four at once.
    /// </summary>
    const long MostPixels = 40_000_000;
    /// <summary>
    /// Stands for "no target found yet". It is finite because infinities would subtract to NaN in
    /// Crossing.
    /// </summary>
    const float Far = 1e12f;

    /// <summary>The signed distance to a line's ink in canvas pixels, positive inside, and where the line stands in it.</summary>
    public readonly record struct TextField(
        int Width, int Height, float[] Distance, float Scale, float FontSize, float Baseline, float Skew, float TextWidth, float XOrigin)
    {
        public float Sample(float x, float y) => SampleField(Distance, Width, Height, x, y);
    }

    /// <summary>Runs on any thread.</summary>
    public static TextField BuildField(ArcadeTextStyle style, GlyphSet glyphs)
    {
        string text = style.Text ?? "";
        float scale = RenderScale(style), spacing = style.LetterSpacing * scale, fontSize = DesignSize * scale;
        float textWidth = MeasureSpacedText(text, glyphs, spacing);
        int width = Maths.CeilToInt(textWidth + 2f * MarginX * scale), height = Maths.CeilToInt(fontSize + 2f * MarginY * scale);
        // Widened to long because the product can overflow an int; checked before any canvas is
        // allocated.
        if ((long)width * height > MostPixels)
            throw new InvalidOperationException(
                $"Arcade text target too large ({width}x{height}); shorten the text or reduce the font size.");

        float skew = MathF.Tan(style.SlantDegrees * Maths.Deg2Rad);
        // Centres the line across the canvas. With a font size of 72 and scale 1, the height is
        // 180 and the baseline falls on 24.48 + 90 = 114.48.
        float origin = (width - textWidth) / 2f, baseline = BaselineBelowMiddle * fontSize + height / 2f;
        // The slant comes before the distance transform, so that distances are measured from the
        // slanted edges and not themselves sheared.
        float[] coverage = Shear(ComposeLine(text, glyphs, width, height, origin, baseline, spacing), width, height, skew, baseline);
        return new TextField(width, height, SignedDistance(coverage, width, height), scale, fontSize, baseline, skew, textWidth, origin);
    }

    public static float MeasureSpacedText(string text, GlyphSet glyphs, float spacing)
    {
        // Skips letters without a glyph just as ComposeLine does; the two must agree or the line
        // is no longer centred.
        var known = text.Where(glyphs.Glyphs.ContainsKey).ToList();

        // Without letters there is no last spacing to take back; a negative one would give an empty line a width.
        return known.Count == 0 ? 0f : Math.Max(0f, known.Sum(letter => glyphs.Glyphs[letter].Advance + spacing) - spacing);
    }

    public static float[] ComposeLine(string text, GlyphSet glyphs, int width, int height, float pen, float baseline, float spacing)
    {
        var canvas = new float[width * height];
        foreach (char letter in text)
        {
            if (!glyphs.Glyphs.TryGetValue(letter, out var glyph)) continue;
            // A glyph without coverage draws nothing but still moves the pen.
            if (glyph.Coverage != null) BlitGlyph(canvas, width, height, glyph, pen + glyph.BearingX, baseline - glyph.BearingY);
            pen += glyph.Advance + spacing;
        }
        return canvas;
    }

    /// <summary>Adds a letter with its top left corner on a whole row, and between columns where it falls.</summary>
    public static void BlitGlyph(float[] canvas, int width, int height, in BakedGlyph glyph, float x, float y)
    {
        int left = Maths.FloorToInt(x), top = Maths.RoundToInt(y);
        // At x = 10.25, column 10 takes 75% of the first source column and column left + Width
        // takes the remaining 25% of the last, which is why the loop below includes that extra
        // column.
        float share = x - left;
        for (int row = Math.Max(0, -top); row < Math.Min(glyph.Height, height - top); row++)
        {
            var source = glyph.Coverage.AsSpan(row * glyph.Width, glyph.Width);
            var target = canvas.AsSpan((top + row) * width, width);
            for (int column = Math.Max(0, left); column <= Math.Min(width - 1, left + glyph.Width); column++)
                target[column] = Math.Min(1f, target[column] + SampleRow(source, column - left - share));
        }
    }

    /// <summary>
    /// Each row is shifted in proportion to its distance from the baseline, which itself stays put.
    /// With a skew of 0.2, a row 50 above it reads 10 pixels further right, so its ink moves 10 to
    /// the left.
    /// </summary>
    public static float[] Shear(float[] source, int width, int height, float skew, float baseline)
    {
        var sheared = new float[source.Length];
        Parallel.For(0, height, y =>
        {
            for (int x = 0; x < width; x++)
                sheared[y * width + x] = SampleRow(source.AsSpan(y * width, width), x - skew * (y - baseline));
        });
        return sheared;
    }

    public static float[] SignedDistance(float[] coverage, int width, int height)
    {
        // Half coverage decides what counts as ink. If there is none, Far remains everywhere and
        // the distances come out near minus one million.
        float[] toInk = Array.ConvertAll(coverage, covered => covered >= 0.5f ? 0f : Far);
        float[] toVoid = Array.ConvertAll(coverage, covered => covered >= 0.5f ? Far : 0f);
        SquaredDistanceTransform(toInk, width, height);
        SquaredDistanceTransform(toVoid, width, height);

        var distance = new float[coverage.Length];
        Parallel.For(0, height, y =>
        {
            for (int i = y * width; i < (y + 1) * width; i++)
            {
                // A partly covered pixel lies on the edge, so its coverage gives the distance
                // below pixel precision. Elsewhere the transform measures between pixel centres,
                // and half a pixel is taken off to reach the edge: a full pixel beside an empty
                // one gets 0.5, the empty one -0.5.
                distance[i] = coverage[i] switch
                {
                    > 0.02f and < 0.98f => coverage[i] - 0.5f,
                    >= 0.5f => MathF.Sqrt(toVoid[i]) - 0.5f,
                    _ => 0.5f - MathF.Sqrt(toInk[i]),
                };
            }
        });
        return distance;
    }

    /// <summary>The exact Euclidean transform of Felzenszwalb and Huttenlocher, in place: columns first, then rows.</summary>
    public static void SquaredDistanceTransform(float[] grid, int width, int height)
    {
        TransformLines(lines: width, lineStep: 1, length: height, step: width);
        // Must wait for the columns: their squared distances are the heights to which this pass
        // adds the squared horizontal offset.
        TransformLines(lines: height, lineStep: width, length: width, step: 1);

        void TransformLines(int lines, int lineStep, int length, int step) => Parallel.For(0, lines, () => new DtScratch(length),
            (line, _, scratch) =>
            {
                // Copied out first, since the results overwrite the same cells.
                for (int i = 0; i < length; i++)
                    scratch.F[i] = grid[line * lineStep + i * step];
                Transform1D(scratch, length);
                for (int i = 0; i < length; i++)
                    grid[line * lineStep + i * step] = scratch.D[i];
                return scratch;
            },
            static _ => { });
    }

    /// <summary>The lower envelope of the parabolas that stand on F, into D.</summary>
    public static void Transform1D(DtScratch scratch, int length)
    {
        var (f, apexes, bounds) = (scratch.F, scratch.V, scratch.Z);
        int last = 0;
        (apexes[0], bounds[0], bounds[1]) = (0, float.NegativeInfinity, float.PositiveInfinity);
        for (int q = 1; q < length; q++)
        {
            float crossing;
            // Drops parabolas that the new one hides. It stops at the first at the latest, whose
            // bound is negative infinity while crossings are finite.
            while ((crossing = Crossing(q, apexes[last])) <= bounds[last])
                last--;
            last++;
            (apexes[last], bounds[last], bounds[last + 1]) = (q, crossing, float.PositiveInfinity);
        }
        for (int q = 0, k = 0; q < length; q++)
        {
            // k only moves forward, which keeps the pass linear; the last bound is infinite and
            // ends the search. Heights of Far, 0, Far give 1, 0, 1.
            while (bounds[k + 1] < q)
                k++;
            scratch.D[q] = Maths.Square(q - apexes[k]) + f[apexes[k]];
        }

        // In doubles because floats near Far are 65536 apart and would swallow q * q.
        float Crossing(int q, int v) => (float)((f[q] + (double)q * q - (f[v] + (double)v * v)) / (2 * q - 2 * v));
    }

    public static float SampleField(float[] field, int width, int height, float x, float y)
    {
        // Points outside take the border's value; SampleRow's 0 would read as a letter's edge.
        // With a height of 180, y stops at 178.999, so row + 1 still exists.
        x = Maths.Clamp(x, 0f, width - 1.001f);
        y = Maths.Clamp(y, 0f, height - 1.001f);
        int row = (int)y;
        return Maths.Lerp(SampleRow(field.AsSpan(row * width, width), x), SampleRow(field.AsSpan((row + 1) * width, width), x), y - row);
    }

    /// <summary>Blends the two nearest samples; beyond the row they are 0.</summary>
    static float SampleRow(ReadOnlySpan<float> row, float x)
    {
        // Floors rather than truncates, so that -0.25 blends from column -1. As uint, a negative
        // index becomes huge, and one comparison covers both ends.
        int i = Maths.FloorToInt(x);
        return Maths.Lerp((uint)i < row.Length ? row[i] : 0f, (uint)(i + 1) < row.Length ? row[i + 1] : 0f, x - i);
    }

    /// <summary>The working arrays of one worker of the distance transform.</summary>
    public sealed class DtScratch(int length)
    {
        /// <summary>
        /// Z has one more entry because every parabola needs a right bound as well.
        /// </summary>
        public readonly float[] F = new float[length], D = new float[length], Z = new float[length + 1];
        public readonly int[] V = new int[length];
    }
}
