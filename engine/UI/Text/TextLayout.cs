using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>Places the characters of a text in a box without drawing them. Once its lists have grown it allocates nothing.</summary>
public sealed partial class TextLayout
{
    /// <summary>Inline pictures are this high, in ems, and stand centred on the capitals.</summary>
    public const float PictureHeight = 1.05f;

    const float PictureMargin = 0.06f;

    // What is written directly behind a picture, as an amount behind its coin, keeps this much more from it.
    const float PictureGap = 0.13f;
    const float FakeBoldSpacing = 0.04f;
    const int SpacesPerTab = 4;

    [ThreadStatic] static RichTextReader? reader;

    readonly List<TextCharacter> characters = [];
    readonly List<TextLine> lines = [];
    readonly List<Range> links = [];
    TextFormat format;

    public Span<TextCharacter> Characters => CollectionsMarshal.AsSpan(characters);
    public Span<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>Where each link's id stands in the source text.</summary>
    public IReadOnlyList<Range> Links => links;

    /// <summary>The font size in use: the format's, or the one that automatic sizing found.</summary>
    public float FontSize { get; private set; }

    /// <summary>The room that the lines take.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Whether characters were left out to make the text fit.</summary>
    public bool IsCut { get; private set; }

    public void Build(ReadOnlySpan<char> text, in TextFormat format, Rect box)
    {
        Read(text, format);
        if (format.AutoSize) BreakAtLargestFit(box.Size);
        else Break(format.Size, box.Width);
        if (format.Wrap) Balance(box.Width);
        IsCut = format.Overflow != TextOverflow.Overflow && Cut(box.Size);
        Place(box);
    }

    /// <summary>The room that a text asks for when it may be <paramref name="width"/> wide and as high as it likes.</summary>
    public Vector2 Measure(ReadOnlySpan<char> text, in TextFormat format, float width = float.PositiveInfinity)
    {
        Read(text, format);
        if (format.AutoSize) BreakAtLargestFit(new Vector2(width, float.PositiveInfinity));
        else Break(format.Size, width);
        return Size;
    }

    /// <summary>Takes over glyphs that were placed elsewhere.</summary>
    public void Replace(ReadOnlySpan<TextCharacter> glyphs, ReadOnlySpan<TextLine> theirLines, float fontSize, Vector2 size)
    {
        characters.Clear();
        characters.AddRange(glyphs);
        lines.Clear();
        lines.AddRange(theirLines);
        (FontSize, Size) = (fontSize, size);
    }

    /// <summary>The box of a character: its advance wide, its line high. Empty for one that was cut off.</summary>
    public Rect BoxOf(int index)
    {
        ref var character = ref Characters[index];
        if (character.Line < 0) return default;
        ref var line = ref Lines[character.Line];
        return new Rect(character.Origin.X, line.Baseline + line.Descent, character.Advance, line.Ascent - line.Descent);
    }

    /// <summary>The index of the link under a point, or -1.</summary>
    public int LinkAt(Vector2 point)
    {
        for (int i = 0; i < characters.Count; i++)
        {
            if (Characters[i].Link >= 0 && BoxOf(i).Contains(point)) return Characters[i].Link;
        }
        return -1;
    }

    void Read(ReadOnlySpan<char> text, in TextFormat format)
    {
        this.format = format;
        (reader ??= new RichTextReader()).Read(text, format, characters, links);
        var all = Characters;
        for (int i = 0; i < all.Length; i++)
        {
            FindGlyph(ref all[i]);
            if (i > 0) all[i].KerningEm = Kerning(all[i - 1], all[i]);
        }
    }

    void FindGlyph(ref TextCharacter character)
    {
        var font = character.Has(CharacterStyle.Bold) ? format.Font.Bold ?? format.Font : format.Font;
        character.Font = font;
        if (character.Sprite is { } sprite)
        {
            character.InsetEm = PictureMargin;
            character.AdvanceEm = PictureHeight * sprite.Aspect + 2f * PictureMargin;
            return;
        }
        if (character.Code is '\n' or '\u200B') return;

        bool fixedFigure = IsFixedFigure(character);
        int code = character.Code is '\t' or '\u00A0' ? ' ' : character.Code;
        if (fixedFigure && font.Has(Typeface.FixedFigureCode(code))) code = Typeface.FixedFigureCode(code);
        if (font.Resolve(code) is not { } glyph) return;

        character.Glyph = glyph;
        character.Font = glyph.Font;
        float advance = glyph.Advance / glyph.Font.PointSize;
        character.AdvanceEm = fixedFigure ? glyph.Font.Typeface.FixedFigure : advance;
        character.InsetEm = (character.AdvanceEm - advance) / 2f;
        if (character.Code == '\t') character.AdvanceEm *= SpacesPerTab;

        // A face with a bold cut of its own needs no thickening; the style stays only where the mesh must fake it.
        if (font != format.Font) character.Style &= ~CharacterStyle.Bold;
        if (character.Has(CharacterStyle.Bold)) character.AdvanceEm += FakeBoldSpacing;
    }

    bool IsFixedFigure(in TextCharacter character) => format.FixedFigures && character.Code is >= '0' and <= '9';

    float Kerning(in TextCharacter left, in TextCharacter right)
    {
        if (left.Sprite != null && right.Glyph != null && right.Code is not (' ' or '\u00A0' or '\t')) return PictureGap;
        if (left.Glyph == null || right.Glyph == null || left.Font != right.Font) return 0f;
        return IsFixedFigure(left) || IsFixedFigure(right) ? 0f : left.Font!.Typeface.Kerning(left.Glyph.Code, right.Glyph.Code);
    }

    void Place(Rect box)
    {
        if (lines.Count == 0) return;
        var first = lines[0];
        float lastBaseline = lines[^1].Baseline;
        float top = format.VerticalAlign switch
        {
            TextVerticalAlign.Top => box.YMax,
            TextVerticalAlign.Middle => box.Center.Y - (first.Baseline + first.CapHeight + lastBaseline) / 2f,
            TextVerticalAlign.Bottom => box.YMin + Size.Y,
            _ => box.YMin - lastBaseline,
        };
        foreach (ref var line in Lines)
        {
            line.Baseline += top;
            var align = line.End > line.Start ? Characters[line.Start].Align ?? format.Align : format.Align;
            var start = new Vector2(box.XMin + (box.Width - line.Width) * (int)align / 2f, line.Baseline);
            foreach (ref var character in Characters[line.Start..line.End])
                character.Origin += start;
        }
    }
}
