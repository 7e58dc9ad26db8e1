namespace Vantor.Bakery.Painting;

/// <summary>What a painted spot tells the light. It has no colour, so one picture is right at any hour.</summary>
/// <param name="Side">Which way it faces, from -1 (left) to 1.</param>
/// <param name="Open">How open it lies to the sky: 0 under a bough, 1 on top.</param>
/// <param name="Mark">1 for the second material: bark, stone or blossom.</param>
public readonly record struct Dab(float Side, float Open, float Mark = 0f)
{
    public Color32 Texel => new Color(Side * 0.5f + 0.5f, Open, Mark);
}

/// <summary>
/// A sheet that polygons of <see cref="Dab"/>s are painted on, in texels from the lower left, with 4 x 4 samples a texel.
/// </summary>
public sealed class LightCanvas(int width, int height, bool wraps = false)
{
    const int Samples = 4, MostCorners = 64;

    readonly Color32[] samples = new Color32[width * Samples * height * Samples];

    public int Width => width;
    public int Height => height;

    public void Fill(ReadOnlySpan<Vector2> polygon, Dab dab) => Scan(polygon, dab.Texel, onlyShades: false);

    /// <summary>Throws a shadow on what is already painted inside the polygon.</summary>
    public void Shade(ReadOnlySpan<Vector2> polygon, float open) => Scan(polygon, new Dab(0f, open).Texel, onlyShades: true);

    public void Oval(Vector2 centre, Vector2 radii, Dab dab)
    {
        Span<Vector2> outline = stackalloc Vector2[Math.Clamp((int)radii.X + 8, 10, MostCorners)];
        for (int i = 0; i < outline.Length; i++) outline[i] = centre + Vector2.FromAngle(360f * i / outline.Length) * radii;
        Fill(outline, dab);
    }

    /// <summary>A pointed leaf; its width is a share of its length.</summary>
    public void Leaf(Vector2 root, Vector2 tip, float slimness, Dab dab)
    {
        Vector2 across = (tip - root).Perpendicular * slimness / 2f, low = Vector2.Lerp(root, tip, 0.25f);
        Vector2 high = Vector2.Lerp(root, tip, 0.6f);
        Fill([root, low + across, high + across * 0.9f, tip, high - across * 0.9f, low - across], dab);
    }

    /// <summary>A straight piece of a trunk or stalk, given by its half widths.</summary>
    public void Limb(Vector2 from, Vector2 to, float fromHalf, float toHalf, Dab dab)
    {
        Vector2 across = (to - from).Normalized().Perpendicular;
        Fill([from - across * fromHalf, to - across * toHalf, to + across * toHalf, from + across * fromHalf], dab);
    }

    /// <summary>See <see cref="CloudTones"/>. Areas of fewer texels go into those round them.</summary>
    public void SettleTones(int smallest = 0) => CloudTones.Settle(samples, width * Samples, smallest * Samples * Samples);

    /// <summary>The finished picture, rows from the bottom: the mean of the painted samples, and their share as alpha.</summary>
    public Color32[] Resolve()
    {
        var texels = new Color32[width * height];
        Span<Color32> block = stackalloc Color32[Samples * Samples];
        for (int i = 0; i < texels.Length; i++)
        {
            var (y, x) = Math.DivRem(i, width);
            for (int row = 0; row < Samples; row++)
                samples.AsSpan(((y * Samples + row) * width + x) * Samples, Samples).CopyTo(block[(row * Samples)..]);
            texels[i] = MeanByCoverage(block);
        }
        return texels;
    }

    public static Color32 MeanByCoverage(ReadOnlySpan<Color32> texels)
    {
        int red = 0, green = 0, blue = 0, cover = 0;
        foreach (var texel in texels)
        {
            red += texel.R * texel.A;
            green += texel.G * texel.A;
            blue += texel.B * texel.A;
            cover += texel.A;
        }
        return cover == 0
            ? default
            : new Color32((byte)(red / cover), (byte)(green / cover), (byte)(blue / cover), (byte)(cover / texels.Length));
    }

    void Scan(ReadOnlySpan<Vector2> polygon, Color32 texel, bool onlyShades)
    {
        float lowest = float.MaxValue, highest = float.MinValue;
        foreach (var corner in polygon) (lowest, highest) = (Math.Min(lowest, corner.Y), Math.Max(highest, corner.Y));

        Span<float> crossings = stackalloc float[polygon.Length];
        for (int row = Math.Max(0, (int)(lowest * Samples)); row < Math.Min(height * Samples, highest * Samples); row++)
        {
            int count = Cross(polygon, (row + 0.5f) / Samples, crossings);
            for (int i = 0; i + 1 < count; i += 2) PaintRun(row, crossings[i], crossings[i + 1], texel, onlyShades);
        }
    }

    static int Cross(ReadOnlySpan<Vector2> polygon, float y, Span<float> crossings)
    {
        int count = 0;
        Vector2 from = polygon[^1];
        foreach (var to in polygon)
        {
            if (from.Y <= y != to.Y <= y) crossings[count++] = from.X + (to.X - from.X) * (y - from.Y) / (to.Y - from.Y);
            from = to;
        }
        crossings[..count].Sort();
        return count;
    }

    void PaintRun(int row, float left, float right, Color32 texel, bool onlyShades)
    {
        var line = samples.AsSpan(row * width * Samples, width * Samples);
        int first = Maths.RoundToInt(left * Samples), end = Maths.RoundToInt(right * Samples);
        if (!wraps) (first, end) = (Math.Max(first, 0), Math.Min(end, line.Length));
        for (int x = first; x < end; x++)
        {
            ref var sample = ref line[wraps ? Maths.Wrap(x, line.Length) : x];
            if (!onlyShades) sample = texel;
            else if (sample.A > 0) sample.G = Math.Min(sample.G, texel.G);
        }
    }
}
