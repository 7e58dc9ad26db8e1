namespace Vantor.Engine.UI;

[Flags]
public enum CharacterStyle : byte
{
    None = 0,
    Bold = 1,
    Italic = 2,
    Strike = 4,
    NoBreak = 8,
    Tinted = 16,
    Underline = 32,
}

/// <summary>A length in a tag: a part that grows with a reference (the font size, the line's width) and a fixed part.</summary>
public readonly record struct TagLength(float Factor, float Units)
{
    public float Of(float reference) => Factor * reference + Units;
}

/// <summary>One character or inline picture of a laid-out text: what the tags made of it, and where it stands.</summary>
public struct TextCharacter
{
    public int Code;
    public int SourceIndex;
    public CharacterStyle Style;
    public Color? Color, Mark;
    public Sprite? Sprite;
    public Font? Font;
    public Glyph? Glyph;

    /// <summary>Index into the layout's links, or -1.</summary>
    public int Link;

    /// <summary>The line that shows it, or -1 when it was cut off.</summary>
    public int Line;

    /// <summary>The pen on the baseline, in the label's space.</summary>
    public Vector2 Origin;
    public float Size, Advance;

    /// <summary>The first of its four vertices in the label's mesh (lower left, upper left, upper right, lower right), or -1.</summary>
    public int Vertex;

    internal TagLength SizeTag, Raise, Lead;
    internal TagLength? Jump;
    internal TextAlign? Align;
    internal float AdvanceEm, KerningEm, InsetEm;

    public readonly bool IsVisible => Line >= 0 && (Sprite != null || Glyph is { Width: > 0 });
    public readonly bool IsSpace => Code is ' ' or '\t' or '\n' or '\u200B';

    /// <summary>Also true of a space that keeps its line together.</summary>
    public readonly bool IsBlank => IsSpace || Code == '\u00A0';

    /// <summary>A tag gave its size in units, so it does not follow the label's.</summary>
    public readonly bool HasFixedSize => SizeTag.Factor == 0f;

    public readonly float SizeAt(float fontSize) => SizeTag.Of(fontSize);
    public readonly float AdvanceAt(float size) => AdvanceEm * size;
    public readonly bool Has(CharacterStyle style) => (Style & style) != 0;
}

/// <summary>One line of a laid-out text: its characters, and its measures in the label's space.</summary>
public struct TextLine
{
    public int Start, End;
    public float Width, Ascent, Descent, Gap, CapHeight, Baseline;
}
