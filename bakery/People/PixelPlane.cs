/*
 * Holds a grid of numbers that is addressed in full-size pixels even when it is stored smaller.
 * The indexer maps a pixel to cells and blends the four round it. Blurred sums squares of pixels
 * into a smaller plane, then smooths that in place, along rows and columns by turns.
 */
using System.Runtime.CompilerServices;

namespace Vantor.Bakery.People;

/// <summary>One number a pixel, read smoothly between pixels. A blurred plane is kept "shrink" times smaller.</summary>
sealed class PixelPlane(int width, int height, int shrink = 1)
{
    public readonly float[] Values = new float[width * height];

    /// <summary>
    /// The limit leaves room for the cell to the right and below; the offset lines up centres: with
    /// shrink 4, pixel 1.5 falls on cell 0.
    /// </summary>
    readonly Vector2 last = new(width - 1.001f, height - 1.001f), offset = new(.5f / shrink - .5f);
    readonly float scale = 1f / shrink;

    public float Nearest(int x, int y) => Values[(int)(y * scale) * width + (int)(x * scale)];

    public float this[Vector2 pixel]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            Vector2 p = Vector2.ClampNative(pixel * scale + offset, Vector2.Zero, last);
            int x = float.ConvertToIntegerNative<int>(p.X), y = float.ConvertToIntegerNative<int>(p.Y), i = y * width + x;
            float above = float.Lerp(Values[i], Values[i + 1], p.X - x);
            return float.Lerp(above, float.Lerp(Values[i + width], Values[i + width + 1], p.X - x), p.Y - y);
        }
    }

    /// <summary>Shrunk by "by", then two box blurs each way.</summary>
    public PixelPlane Blurred(float radiusInPixels, int by)
    {
        int w = (width + by - 1) / by, h = (height + by - 1) / by, radius = Math.Max(1, (int)MathF.Round(radiusInPixels / by));
        var blurred = new PixelPlane(w, h, by);
        float[] small = blurred.Values, line = new float[Math.Max(w, h)];
        // Past the edge the last row and column repeat, so that every cell sums by * by values.
        for (int y = 0; y < h * by; y++)
            for (int cell = 0, from = Math.Min(y, height - 1) * width, to = y / by * w; cell < w; cell++)
                for (int x = cell * by; x < cell * by + by; x++) small[to + cell] += Values[from + Math.Min(x, width - 1)];
        for (int pass = 0; pass < 4; pass++)
        {
            var (count, length, gap, step) = pass % 2 == 0 ? (h, w, w, 1) : (w, h, 1, w);
            // The first pass also turns those sums into means: radius 2 and by 4 give 1 / 80.
            float share = 1f / (2 * radius + 1) / (pass == 0 ? by * by : 1);
            for (int n = 0; n < count; n++)
            {
                // A copy, because the window below still needs values already overwritten.
                for (int i = 0; i < length; i++) line[i] = small[n * gap + i * step];
                float sum = 0;
                for (int i = -radius; i <= radius; i++) sum += line[Math.Clamp(i, 0, length - 1)];
                for (int i = 0; i < length; i++)
                {
                    small[n * gap + i * step] = sum * share;
                    // The window slides by one cell, so the cost of a pass hardly grows with the
                    // radius.
                    sum += line[Math.Min(i + radius + 1, length - 1)] - line[Math.Max(i - radius, 0)];
                }
            }
        }
        return blurred;
    }
}
