using System.Buffers;

namespace Vantor.Bakery.People;

/// <summary>
/// The picture while it is drawn. A pixel keeps both its lit and its shadow colour, and a tone that chooses between them
/// (0 lit, 1 shadow, 2 deep). So shadows never darken one another, and a stripe painted later lies under the same folds.
/// </summary>
sealed class CelSheet(int width, int height) : IDisposable
{
    public struct Pixel { public Vector3 Lit, Dark; public float Alpha, Tone, Ink; }

    public readonly int Width = width, Height = height;
    public readonly Pixel[] Pixels = Blank(width * height);

    public void Dispose() => ArrayPool<Pixel>.Shared.Return(Pixels);

    /// <summary>Even a new array from the pool may hold anything.</summary>
    static Pixel[] Blank(int count)
    {
        var pixels = ArrayPool<Pixel>.Shared.Rent(count);
        Array.Clear(pixels, 0, count);
        return pixels;
    }

    interface IBrush { void Touch(ref Pixel p, float cover, int x, int y); }

    void Apply<T>(Mask mask, Mask clip, T brush) where T : struct, IBrush
    {
        Mask box = clip ?? mask;
        for (int y = Math.Max(mask.Top, box.Top); y < Math.Min(mask.Bottom, box.Bottom); y++)
            for (int x = Math.Max(mask.Left, box.Left), end = Math.Min(mask.Right, box.Right); x < end; x++)
            {
                float cover = mask[x, y];
                if (cover > 0 && (clip == null || (cover *= clip[x, y]) > 0)) brush.Touch(ref Pixels[y * Width + x], cover, x, y);
            }
    }

    /// <summary>Covers what was there, tone and all.</summary>
    public void Fill(Mask mask, Mask clip, Vector3 lit, Vector3 dark, float tone, float ink, float alpha) =>
        Apply(mask, clip, new Opaque(lit, dark, tone, ink, alpha));

    /// <summary>Changes the colours, keeps the tone. With "fade" (pixels to a unit disc) it thins outwards and spares ink.</summary>
    public void Dye(Mask mask, Mask clip, Vector3 lit, Vector3 dark, float alpha, Matrix3x2? fade = null) =>
        Apply(mask, clip, new Stain(lit, dark, alpha, fade));

    /// <summary>Raises the tone to at least the level, or clears it with level 0, except inside "spare".</summary>
    public void Shade(Mask mask, Mask clip, float level, Mask spare = null) => Apply(mask, clip, new Shadow(level, spare));

    /// <summary>Changes the lit colour alone, except inside "spare".</summary>
    public void Brighten(Mask mask, Mask spare, Vector3 colour, float alpha) => Apply(mask, null, new Light(colour, alpha, spare));

    readonly struct Light(Vector3 colour, float alpha, Mask spare) : IBrush
    {
        public void Touch(ref Pixel p, float cover, int x, int y) =>
            p.Lit = Vector3.Lerp(p.Lit, colour, Math.Max(0, cover - spare[x, y]) * alpha);
    }

    readonly struct Opaque(Vector3 lit, Vector3 dark, float tone, float ink, float alpha) : IBrush
    {
        public void Touch(ref Pixel p, float cover, int x, int y)
        {
            cover *= alpha;
            p.Alpha += (1 - p.Alpha) * cover;
            float share = cover / p.Alpha;
            p.Lit = Vector3.Lerp(p.Lit, lit, share);
            p.Dark = Vector3.Lerp(p.Dark, dark, share);
            p.Ink += (ink - p.Ink) * share;
            if (ink == 0) p.Tone += (tone - p.Tone) * share;
        }
    }

    readonly struct Stain(Vector3 lit, Vector3 dark, float alpha, Matrix3x2? fade) : IBrush
    {
        public void Touch(ref Pixel p, float cover, int x, int y)
        {
            if (fade is { } toDisc)
            {
                float near = Math.Max(0, 1 - Vector2.Transform(new(x, y), toDisc).LengthSquared());
                cover *= near * near * (1 - p.Ink);
            }
            p.Lit = Vector3.Lerp(p.Lit, lit, cover * alpha);
            p.Dark = Vector3.Lerp(p.Dark, dark, cover * alpha);
        }
    }

    readonly struct Shadow(float level, Mask spare) : IBrush
    {
        public void Touch(ref Pixel p, float cover, int x, int y)
        {
            if (spare != null) cover *= 1 - spare[x, y];
            p.Tone += ((level == 0 ? 0 : Math.Max(p.Tone, level)) - p.Tone) * cover;
        }
    }
}
