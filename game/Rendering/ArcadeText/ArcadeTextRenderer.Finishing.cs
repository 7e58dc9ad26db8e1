/*
 * Turns the painted canvas into a finished picture. Finalize halves the premultiplied pixels,
 * crops them, keeps halving down to a single pixel, and only then divides the alpha out, so every
 * average is taken on premultiplied values. CreateTexture copies the largest level into a texture.
 * GaussianBlur stands apart from this path and serves the layers that need softening.
 */
namespace Vantor.Rendering;

public static partial class ArcadeTextRenderer
{
    const int BlurBoxes = 3;
    const int CropMargin = 4;
    /// <summary>
    /// Half of one step of an 8-bit alpha; a pixel this faint counts as unpainted when cropping.
    /// </summary>
    const float FaintestAlpha = 0.5f / 255f;

    /// <summary>A finished picture and its ever smaller levels, with straight alpha and rows from the top.</summary>
    public readonly record struct Result(int Width, int Height, Color32[][] Mips);

    /// <summary>
    /// Blurs in place, with sigma in pixels. Each box runs along the rows into scratch and down the
    /// columns back into data, so the result always ends in data.
    /// </summary>
    public static void GaussianBlur(float[] data, int width, int height, float sigma)
    {
        var scratch = new float[data.Length];
        foreach (int box in BoxesForGauss(sigma, BlurBoxes))
        {
            Parallel.For(0, height, y => BoxBlur.Line(data.AsSpan(y * width), scratch.AsSpan(y * width), width, 1, (box - 1) / 2));
            Parallel.For(0, width, x => BoxBlur.Line(scratch.AsSpan(x), data.AsSpan(x), height, width, (box - 1) / 2));
        }
    }

    /// <summary>The odd widths of the box blurs that, one after another, come nearest to a Gaussian.</summary>
    public static int[] BoxesForGauss(float sigma, int count)
    {
        float variance = 12f * sigma * sigma;
        int narrow = (int)MathF.Sqrt(variance / count + 1f);
        narrow = Math.Max(1, narrow % 2 == 0 ? narrow - 1 : narrow);
        // Solves for how many boxes must be the narrow ones to match the variance. Sigma 2.2 with
        // three boxes gives a variance of 58.08, a narrow width of 3 and 0.87, rounded to 1, hence
        // 3, 5, 5.
        int narrowBoxes = Maths.RoundToInt((variance - count * (narrow * narrow + 4 * narrow + 3)) / (-4 * narrow - 4));
        return [.. Enumerable.Range(0, count).Select(i => i < narrowBoxes ? narrow : narrow + 2)];
    }

    /// <summary>Halves the premultiplied canvas, crops it to what was painted, and makes the smaller levels.</summary>
    public static Result Finalize(Vector4[] image, int width, int height)
    {
        var levels = new List<Level> { new Level(image, width, height).Halved().Cropped() };
        while (levels[^1] is not { Width: 1, Height: 1 })
            levels.Add(levels[^1].Halved());
        return new Result(levels[0].Width, levels[0].Height, [.. levels.Select(level => Array.ConvertAll(level.Pixels, Unpremultiply))]);
    }

    /// <summary>
    /// The test on alpha keeps an empty pixel from being divided by zero.
    /// </summary>
    public static Color32 Unpremultiply(Vector4 pixel) => pixel.W > 0f ? new Color(pixel.AsVector3() / pixel.W, pixel.W) : Color.Clear;

    public static Texture CreateTexture(Result result)
    {
        var texture = new Texture(result.Width, result.Height) { Name = "ArcadeText" };
        var texels = texture.Edit<Color32>();
        // The rows are turned over: in a picture three rows high, row 0 lands in texel row 2.
        for (int row = 0; row < result.Height; row++)
            result.Mips[0].AsSpan(row * result.Width, result.Width).CopyTo(texels[((result.Height - 1 - row) * result.Width)..]);
        return texture;
    }

    sealed record Level(Vector4[] Pixels, int Width, int Height)
    {
        /// <summary>
        /// An odd last row or column is dropped, so a width of 5 becomes 2. A side of 1 stays 1,
        /// and At then reads the same pixel twice.
        /// </summary>
        public Level Halved() => Make(Math.Max(1, Width / 2), Math.Max(1, Height / 2),
            (x, y) => (At(2 * x, 2 * y) + At(2 * x + 1, 2 * y) + At(2 * x, 2 * y + 1) + At(2 * x + 1, 2 * y + 1)) * 0.25f);

        public Level Cropped()
        {
            Rect? painted = null;
            for (int i = 0; i < Pixels.Length; i++)
            {
                var pixel = new Rect(i % Width, i / Width, 1f, 1f);
                if (Pixels[i].W > FaintestAlpha) painted = painted?.Union(pixel) ?? pixel;
            }
            // If nothing was painted, the top left pixel stands in, so the level never shrinks to
            // nothing.
            var crop = (painted ?? new Rect(0f, 0f, 1f, 1f)).Grown(CropMargin).Intersection(new Rect(0f, 0f, Width, Height));
            return Make((int)crop.Width, (int)crop.Height, (x, y) => At((int)crop.X + x, (int)crop.Y + y));
        }

        static Level Make(int width, int height, Func<int, int, Vector4> pixelAt)
        {
            var pixels = new Vector4[width * height];
            Parallel.For(0, height, y =>
            {
                for (int x = 0; x < width; x++)
                    pixels[y * width + x] = pixelAt(x, y);
            });
            return new Level(pixels, width, height);
        }

        Vector4 At(int x, int y) => Pixels[Math.Min(y, Height - 1) * Width + Math.Min(x, Width - 1)];
    }
}
