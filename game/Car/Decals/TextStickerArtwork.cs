/*
 * Filters typed text to the printable characters that the sticker's font has, measures it in font
 * units, and paints it from the font's atlas as white texels whose alpha is the ink. Aspect and
 * Create both sanitize, trim and then call Bounds, so that the width over height given to a caller
 * fits the texture made later. Bounds and Create move a pen over the glyphs by the same advances;
 * a change to one walk has to be made in the other, or letters leave their box. Nothing is kept
 * between calls.
 */
using System.Text;

namespace Vantor.Car.Decals;

/// <summary>Turns what a player typed into the white artwork of a text sticker.</summary>
public static class TextStickerArtwork
{
    public const int CharacterLimit = 24;

    const int Margin = 4, MostTexels = 2048;    // the margin is in font units
    /// <summary>
    /// Ink starts where the field is 0.44 and is full at 0.56, so a texel right on a letter's edge
    /// gets about half alpha.
    /// </summary>
    const float MostTexelsPerUnit = 2, FirstInk = 0.44f, InkRamp = 0.12f;    // the field is 0.5 on a letter's edge

    public static bool Supports(StickerDefinition sticker, char character) =>
        character is >= ' ' and <= '~' && sticker?.IsText == true && sticker.TextFont?.Find(character) != null;

    /// <summary>What of a text can be shown. White space stays.</summary>
    public static string Sanitize(StickerDefinition sticker, string? text)
    {
        var kept = new StringBuilder(CharacterLimit);
        foreach (char character in text ?? "")
        {
            // The limit counts kept characters, so unsupported ones among the typed text use up no
            // room.
            if (kept.Length == CharacterLimit) break;
            if (Supports(sticker, character)) kept.Append(character);
        }
        return kept.ToString();
    }

    /// <summary>What is wrong with a text, for the player.</summary>
    public static string? Validate(StickerDefinition sticker, string text) =>
        string.IsNullOrWhiteSpace(text) ? "Type at least one visible character."
        : text.Length > CharacterLimit ? $"Use up to {CharacterLimit} characters."
        : Sanitize(sticker, text) != text ? "Use supported letters, numbers and punctuation only."
        : null;

    /// <summary>The text's box round the pen, in font units, with a margin.</summary>
    public static Rect Bounds(Font font, string text)
    {
        // The box starts at the pen's origin and one unit high, so even an empty text has a size:
        // with the margin, 8 by 9 units.
        Vector2 min = Vector2.Zero, max = Vector2.UnitY;
        float pen = 0;
        foreach (char character in text)
        {
            if (font.Find(character) is not { } glyph) continue;
            // The lower left corner of the glyph: BearingY is its top, measured upwards from the
            // pen's line.
            var corner = new Vector2(pen + glyph.BearingX, glyph.BearingY - glyph.Height);
            min = Vector2.Min(min, corner);
            max = Vector2.Max(max, corner + new Vector2(glyph.Width, glyph.Height));
            pen += glyph.Advance;
        }
        // Rounded outwards to whole units before the margin is added, so a left edge at -0.3
        // becomes -1 and then -5.
        Vector2 low = new(MathF.Floor(min.X) - Margin, MathF.Floor(min.Y) - Margin);
        return new Rect(low, new Vector2(MathF.Ceiling(max.X) + Margin, MathF.Ceiling(max.Y) + Margin) - low);
    }

    /// <summary>Width over height.</summary>
    public static float Aspect(StickerDefinition sticker, string? text)
    {
        string shown = Sanitize(sticker, text).Trim();
        // With nothing to show there is no box to measure, and the artwork counts as square.
        if (shown.Length == 0) return 1;
        Vector2 size = Bounds(sticker.TextFont!, shown).Size;
        return size.X / size.Y;
    }

    /// <summary>The caller destroys it.</summary>
    public static Texture Create(StickerDefinition sticker, string? text)
    {
        string shown = Sanitize(sticker, text).Trim();
        if (shown.Length == 0) return Texture.Solid(new Color32(0, 0, 0, 0));

        Rect box = Bounds(sticker.TextFont!, shown);
        // Two texels per unit up to a width of 1024 units. A wider text shrinks to fit: 1600 units
        // give a scale of 1.28.
        float scale = Math.Min(MostTexels / box.Size.X, MostTexelsPerUnit);
        var texture = new Texture(Side(box.Size.X * scale), Side(box.Size.Y * scale), mips: Mips.Automatic) { Name = "Text sticker" };
        var texels = texture.Edit<Color32>();
        texels.Fill(Color32.White.WithAlpha(0));
        float pen = 0;
        foreach (char character in shown)
        {
            Glyph glyph = sticker.TextFont!.Find(character)!;
            // A blank glyph paints nothing but still moves the pen, and so does one whose atlas
            // cannot be read. Subtracting the box's corner moves the pen from font units round the
            // origin into the texture.
            if (glyph.Width > 0 && ReadAtlas(glyph.Atlas)) Draw(glyph, texture, texels, new Vector2(pen, 0) - box.Min, scale);
            pen += glyph.Advance;
        }
        return texture;
    }

    static int Side(float texels) => Math.Clamp(Maths.CeilToInt(texels), 1, MostTexels);

    static bool ReadAtlas(Texture atlas)
    {
        if (atlas.Pixels<byte>().Length > 0) return true;
        Log.Error($"Text sticker font atlas '{atlas.Name}' is not CPU-readable. Make the sticker font static and readable.");
        return false;
    }

    /// <summary>
    /// Goes over the texels that the glyph's padded box touches, clipped to the texture, and looks
    /// up each one's centre in the atlas, where one font unit is one texel.
    /// </summary>
    static void Draw(Glyph glyph, Texture texture, Span<Color32> texels, Vector2 pen, float scale)
    {
        Rect box = glyph.Box(1);
        Vector2 from = scale * (pen + box.Min), to = scale * (pen + box.Min + box.Size);
        for (int y = Math.Max(Maths.FloorToInt(from.Y), 0); y < Math.Min(Maths.CeilToInt(to.Y), texture.Height); y++)
        {
            for (int x = Math.Max(Maths.FloorToInt(from.X), 0); x < Math.Min(Maths.CeilToInt(to.X), texture.Width); x++)
            {
                // The 1.5 is the one unit of padding asked of Box plus half a texel, because Field
                // has texel centres at whole numbers.
                Vector2 place = (new Vector2(x + 0.5f, y + 0.5f) - from) / scale + new Vector2(glyph.X - 1.5f, glyph.Y - 1.5f);
                byte ink = (byte)(255 * Maths.SmoothStep((Field(glyph.Atlas, place) - FirstInk) / InkRamp));
                ref Color32 texel = ref texels[y * texture.Width + x];
                // Boxes of neighbouring letters can overlap. The stronger ink stays, so that one
                // letter's empty padding does not rub out the next.
                if (ink > texel.A) texel = Color32.White.WithAlpha(ink);
            }
        }
    }

    /// <summary>
    /// Blends the four texels round a place, first along two rows and then between them.
    /// </summary>
    static float Field(Texture atlas, Vector2 place)
    {
        int x = Maths.FloorToInt(place.X), y = Maths.FloorToInt(place.Y);
        float Row(int row) => Maths.Lerp(Texel(atlas, x, row), Texel(atlas, x + 1, row), place.X - x);
        return Maths.Lerp(Row(y), Row(y + 1), place.Y - y);
    }

    /// <summary>
    /// Places beyond the atlas take its nearest edge texel, which Field relies on when it asks for
    /// the next column or row.
    /// </summary>
    static float Texel(Texture atlas, int x, int y)
    {
        int index = Math.Clamp(y, 0, atlas.Height - 1) * atlas.Width + Math.Clamp(x, 0, atlas.Width - 1);
        return atlas.Format == TextureFormat.R16 ? atlas.Pixels<ushort>()[index] / 65535f : atlas.Pixels<byte>()[index] / 255f;
    }
}
