/*
 * Copies the placed characters of a label into a reusable buffer. Capture first offers the label
 * to TextEngine and, if that declines, copies the label's ordinary layout; SetShaped takes a
 * ShapedLayout instead. Both convert to Character and end in Fill, which replaces the contents and
 * raises Generation, so a reader can tell that its copy is out of date.
 */
namespace Vantor.Localization.Shaping;

/// <summary>A snapshot, to be filled again and again, of where each character of a label was drawn.</summary>
public sealed class PositionedTextRun
{
    public readonly record struct Character(Font? Font, uint GlyphId, int Cluster, int Length, int Line, float Origin, float Baseline,
        float Advance, float Scale, bool Visible);

    /// <summary>
    /// May be longer than Count. Entries from Count onwards are left over from earlier fills and
    /// must not be read.
    /// </summary>
    public Character[] Characters { get; private set; } = [];
    public int Count { get; private set; }
    public int Lines { get; private set; }
    public string Locale { get; private set; }
    public bool RightToLeft { get; private set; }
    public string Text { get; private set; }

    /// <summary>Rises with every fill.</summary>
    public int Generation { get; private set; }

    public void Capture(Text source, string locale, bool backendReady)
    {
        ArgumentNullException.ThrowIfNull(source);
        if (!backendReady) throw new InvalidOperationException("The canonical shaping/bidi backend is not ready for this text.");
        if (TextEngine.Capture(source, this, locale)) return;

        TextCharacter[] plain = source.Layout.Characters.ToArray();
        // Checked before Fill, so a refused label leaves the buffer and Generation as they were.
        if (plain.Any(character => character.Sprite != null))
            throw new InvalidOperationException("Sprite runs need the label's ordinary presentation.");
        Fill(Array.ConvertAll(plain, Copy), source.LineCount, rightToLeft: false, source, locale);
    }

    public void SetShaped(ShapedLayout layout, Text source, string locale)
    {
        if (layout.Glyphs.Exists(glyph => glyph.Sprite))
            throw new InvalidOperationException("Sprite-containing text uses the canonical ordinary presenter.");
        Fill([.. layout.Glyphs.Select(Copy)], layout.Lines, layout.RightToLeft, source, locale);
    }

    static Character Copy(ShapedLayout.Glyph glyph) =>
        new(glyph.Font, glyph.Id, glyph.Cluster, glyph.Length, glyph.Line, glyph.X, glyph.Y, glyph.Advance, glyph.Scale, glyph.Visible);

    /// <summary>
    /// Length counts UTF-16 units, so a character beyond the BMP takes 2. Scale is the drawn size
    /// over the font's own point size: 18 over 36 gives 0.5.
    /// </summary>
    static Character Copy(TextCharacter character) => new(character.Font, (uint)(character.Glyph?.Code ?? 0), character.SourceIndex,
        character.Code > UnicodeData.MaxBmp ? 2 : 1, character.Line, character.Origin.X, character.Origin.Y, character.Advance,
        character.Size / character.Font!.PointSize, character.IsVisible);

    void Fill(Character[] characters, int lines, bool rightToLeft, Text source, string locale)
    {
        // Grows to a power of two and at least 16, and never shrinks, so refilling with texts of
        // similar length allocates no new buffer. 20 characters get room for 32.
        if (Characters.Length < characters.Length)
            Characters = new Character[BitOperations.RoundUpToPowerOf2((uint)Math.Max(characters.Length, 16))];
        characters.CopyTo(Characters, 0);
        Count = characters.Length;
        Lines = lines;
        RightToLeft = rightToLeft;
        Text = source.Value;
        Locale = locale;
        Generation++;
    }
}
