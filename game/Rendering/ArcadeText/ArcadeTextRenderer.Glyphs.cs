namespace Vantor.Rendering;

/// <summary>
/// Paints arcade lettering without the graphics card, by way of the distance field of the whole line.
/// Its canvas is twice as fine as the finished picture, with rows from the top.
/// </summary>
public static partial class ArcadeTextRenderer
{
    public const string FontResourcePath = "Fonts/Oxanium-ExtraBold";
    public const float DesignSize = 72f;
    public const int SuperSample = 2;

    /// <summary>A letter in canvas pixels; the bearings lead from the pen to its top left corner. A space has no coverage.</summary>
    public readonly record struct BakedGlyph(float Advance, float BearingX, float BearingY, int Width, int Height, float[]? Coverage);

    /// <summary>The letters of one text. Nothing writes to it once it is made, so any thread may read it.</summary>
    public sealed class GlyphSet
    {
        public readonly Dictionary<char, BakedGlyph> Glyphs = [];
    }

    /// <summary>Canvas pixels for each design pixel.</summary>
    public static float RenderScale(ArcadeTextStyle style) => style.FontPixelSize * SuperSample / DesignSize;

    /// <summary>
    /// Bakes the text's letters from the title face, which keeps them for later texts, or once from another. Main thread
    /// only.
    /// </summary>
    public static GlyphSet RasterizeGlyphs(ArcadeTextStyle style, Typeface? fontOverride = null)
    {
        if (fontOverride == null) return SharedGlyphRasterizer.Rasterize(style);
        if (style.Text?.All(letter => fontOverride.Has(letter)) == false)
            Log.Warning("[ArcadeText] Some characters could not be rasterized and will be skipped.");
        return new SizeCache(fontOverride, RasterSize(style)).GlyphsOf(style.Text);
    }

    static int RasterSize(ArcadeTextStyle style) => Maths.RoundToInt(style.FontPixelSize * SuperSample);

    /// <summary>The title face's baked letters at every size that has been asked for.</summary>
    public static class SharedGlyphRasterizer
    {
        static readonly Dictionary<int, SizeCache> Sizes = [];

        public static GlyphSet Rasterize(ArcadeTextStyle style)
        {
            int size = RasterSize(style);
            if (!Sizes.TryGetValue(size, out var cache))
            {
                var face = Assets.Load<Typeface>(FontResourcePath)
                    ?? throw new InvalidOperationException($"Could not load font resource '{FontResourcePath}'.");
                Sizes[size] = cache = new SizeCache(face, size);
            }
            return cache.GlyphsOf(style.Text);
        }
    }

    sealed class SizeCache(Typeface face, int size)
    {
        readonly Dictionary<char, BakedGlyph> glyphs = [];
        readonly HashSet<char> missingGlyphs = [];

        public GlyphSet GlyphsOf(string? text)
        {
            var set = new GlyphSet();
            foreach (char letter in text ?? "")
            {
                if (face.Has(letter))
                    set.Glyphs[letter] = glyphs.TryGetValue(letter, out var known) ? known : glyphs[letter] = Bake(letter);
                else if (missingGlyphs.Add(letter)) Log.Warning($"[ArcadeText] Font has no glyph for '{letter}', skipping it.");
            }
            return set;
        }

        BakedGlyph Bake(char letter)
        {
            var outline = face.OutlineOf(letter).Transformed(Matrix3x2.CreateScale(size, -size));
            var corner = Int2.Floor(outline.Min);
            int width = Maths.CeilToInt(outline.Max.X) - corner.X, height = Maths.CeilToInt(outline.Max.Y) - corner.Y;
            var inCorner = outline.Transformed(Matrix3x2.CreateTranslation(-corner.X, -corner.Y));
            float[]? coverage = outline.IsEmpty ? null : inCorner.Coverage(width, height);
            return new BakedGlyph(face.AdvanceOf(letter) * size, corner.X, -corner.Y, width, height, coverage);
        }
    }
}
