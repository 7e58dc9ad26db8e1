namespace Vantor.Engine.UI;

public enum TextAlign { Left, Center, Right }

/// <summary><see cref="Middle"/> centres the capitals, which is what the eye takes for the middle of a caption.</summary>
public enum TextVerticalAlign { Top, Middle, Bottom, Baseline }

public enum TextOverflow { Overflow, Ellipsis, Truncate }

/// <summary>Everything but the words that decides where the characters of a text stand.</summary>
public record struct TextFormat(Font Font, float Size)
{
    public bool AutoSize;
    public float MinimumSize, MaximumSize;
    public bool Wrap;
    public TextOverflow Overflow;
    public TextAlign Align;
    public TextVerticalAlign VerticalAlign;
    public float LineSpacing, CharacterSpacing;    // hundredths of an em
    public bool Bold, Italic, UpperCase, FixedFigures, RichText;
    public SpriteSheet? Sprites;
}
