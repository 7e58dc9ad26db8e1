/*
 * Walks once through a text and writes one entry per visible character, styled by the tags before
 * it. The pen holds the current style: Open and Close change it, and Add copies it into each
 * character. Tags that nest keep the earlier values on stacks. Begin resets all this for each
 * text, so a reader can be used again, but for one text at a time. TryTag moves the position on
 * only if it accepts a tag; otherwise the "<" is read as a plain character.
 */
using System.Buffers;
using System.Globalization;
using System.Text;

namespace Vantor.Engine.UI;

/// <summary>Turns a text with tags into styled characters. What is no known, well-formed tag stays in the text as written.</summary>
sealed class RichTextReader
{
    /// <summary>
    /// Counts both brackets. It also bounds the stack memory that TryTag takes for the name.
    /// </summary>
    const int LongestTag = 128;
    const int PictureCode = 0xFFFC;
    const string EndOfPlainText = "</noparse>";

    static readonly Color DefaultMark = new(1f, 1f, 0f, 0.25f);

    /// <summary>
    /// The stacks hold the values to return to, not the current one, which is in the pen. A null
    /// colour means that no tag is open, and Text then draws with its own.
    /// </summary>
    readonly Stack<Color?> colors = new(), marks = new();
    readonly Stack<TagLength> sizes = new();
    readonly Stack<TextAlign?> aligns = new();

    List<TextCharacter> characters = [];
    List<Range> links = [];
    SpriteSheet? sprites;
    TextCharacter pen;
    /// <summary>
    /// Kept apart from the pen's style, so that a closing tag cannot take away the bold or italic
    /// of the format.
    /// </summary>
    CharacterStyle labelStyle;
    bool plain;

    /// <summary>Fills the characters, and the links with the place of each link's id in the text.</summary>
    public void Read(ReadOnlySpan<char> text, in TextFormat format, List<TextCharacter> characters, List<Range> links)
    {
        (this.characters, this.links) = (characters, links);
        Begin(format);
        for (int at = 0; at < text.Length;)
        {
            if (format.RichText && text[at] == '<' && TryTag(text, ref at)) continue;
            // A broken surrogate becomes '?' and still has a length, so the loop moves on.
            if (Rune.DecodeFromUtf16(text[at..], out var rune, out int length) != OperationStatus.Done) rune = new Rune('?');
            // Dropping '\r' leaves one '\n' of a Windows line end. The index given is the place in
            // the source, which tags and surrogate pairs move ahead of the character count.
            if (rune.Value != '\r') Add((format.UpperCase ? Rune.ToUpperInvariant(rune) : rune).Value, at);
            at += length;
        }
    }

    void Begin(in TextFormat format)
    {
        characters.Clear();
        links.Clear();
        colors.Clear();
        marks.Clear();
        sizes.Clear();
        aligns.Clear();
        plain = false;
        sprites = format.Sprites;
        labelStyle = (format.Bold ? CharacterStyle.Bold : 0) | (format.Italic ? CharacterStyle.Italic : 0);
        pen = new TextCharacter { Link = -1, Vertex = -1, SizeTag = new TagLength(1f, 0f) };
    }

    void Add(int code, int sourceIndex, Sprite? sprite = null, CharacterStyle style = CharacterStyle.None)
    {
        characters.Add(pen with { Code = code, SourceIndex = sourceIndex, Sprite = sprite, Style = pen.Style | labelStyle | style });
        // Lead and Jump belong to one character only; the rest of the pen stays until a tag
        // changes it.
        pen.Lead = default;
        pen.Jump = null;
    }

    bool TryTag(ReadOnlySpan<char> text, ref int at)
    {
        var rest = text[at..];
        if (plain)
        {
            // After a noparse tag, only its end is a tag; all else stays text.
            if (!rest.StartsWith(EndOfPlainText, StringComparison.OrdinalIgnoreCase)) return false;
            plain = false;
            at += EndOfPlainText.Length;
            return true;
        }

        int end = rest[..Math.Min(rest.Length, LongestTag)].IndexOf('>');
        // Less than 2 means no '>' within reach, or "<>" with nothing inside.
        if (end < 2) return false;
        var tag = rest[1..end];
        // "color=red" splits into the name "color" and the value "red"; without a separator the
        // whole tag is the name.
        int split = tag.IndexOfAny('=', ' ');
        Span<char> name = stackalloc char[split < 0 ? tag.Length : split];
        tag[..name.Length].ToLowerInvariant(name);
        var value = split < 0 ? default : tag[(split + 1)..].Trim('"');

        if (name is "link")
        {
            // The value is a slice of the text, so Overlaps yields its place without copying: in
            // "go <link=ab>" the range is 9..11. An empty id gives 0..0.
            text.Overlaps(value, out int start);
            pen.Link = links.Count;
            links.Add(start..(start + value.Length));
        }
        else if (name is "sprite") AddSprite(tag, at);
        else if (!(name.StartsWith('/') ? Close(name[1..]) : Open(name, value))) return false;
        at += end + 1;
        return true;
    }

    /// <summary>
    /// Returns false for an unknown name or a value that does not parse, which leaves the tag in
    /// the text. Only mark makes do with a default.
    /// </summary>
    bool Open(ReadOnlySpan<char> name, ReadOnlySpan<char> value)
    {
        switch (name)
        {
            case "color" when Color.TryParse(value, out var color):
                Push(colors, ref pen.Color, color);
                return true;
            case "mark":
                Push(marks, ref pen.Mark, Color.TryParse(value, out var mark) ? mark : DefaultMark);
                return true;
            case "size" when TryLength(value, out var size):
                // A sign makes the size relative to the label's, not to an enclosing tag's: "+20%"
                // becomes factor 1.2, and "+4" factor 1 plus 4 units. An empty value fails
                // TryLength, so value[0] exists.
                Push(sizes, ref pen.SizeTag, value[0] is '+' or '-' ? size with { Factor = size.Factor + 1f } : size);
                return true;
            case "align" when Enum.TryParse(value, ignoreCase: true, out TextAlign align):
                Push(aligns, ref pen.Align, align);
                return true;
            case "voffset" when TryLength(value, out var raise):
                pen.Raise = raise;
                return true;
            case "space" when TryLength(value, out var space):
                // Several in a row add up until the next character takes them, whereas a later pos
                // replaces an earlier one.
                pen.Lead = new TagLength(pen.Lead.Factor + space.Factor, pen.Lead.Units + space.Units);
                return true;
            case "pos" when TryLength(value, out var position):
                pen.Jump = position;
                return true;
            case "noparse":
                plain = true;
                return true;
            default:
                // Flags are not stacked, so one closing tag ends a style however often it was
                // opened.
                pen.Style |= StyleOf(name);
                return StyleOf(name) != CharacterStyle.None;
        }
    }

    bool Close(ReadOnlySpan<char> name)
    {
        switch (name)
        {
            case "color":
                return Pop(colors, ref pen.Color);
            case "mark":
                return Pop(marks, ref pen.Mark);
            case "size":
                return Pop(sizes, ref pen.SizeTag);
            case "align":
                return Pop(aligns, ref pen.Align);
            case "voffset":
                pen.Raise = default;
                return true;
            case "link":
                pen.Link = -1;
                return true;
            default:
                pen.Style &= ~StyleOf(name);
                // There is nothing to undo for pos, but its closing tag must still vanish from the
                // text.
                return StyleOf(name) != CharacterStyle.None || name is "pos";
        }
    }

    static CharacterStyle StyleOf(ReadOnlySpan<char> name) => name switch
    {
        "b" => CharacterStyle.Bold,
        "i" => CharacterStyle.Italic,
        "s" => CharacterStyle.Strike,
        "u" => CharacterStyle.Underline,
        "nobr" => CharacterStyle.NoBreak,
        _ => CharacterStyle.None,
    };

    void AddSprite(ReadOnlySpan<char> tag, int at)
    {
        var name = Attribute(tag, "name=");
        // The format's own sheet comes before the default one. If neither has the name, a '?'
        // takes the picture's place.
        var sprite = sprites?.Find(name) ?? TextDefaults.Current.sprites?.Find(name);
        Add(sprite == null ? '?' : PictureCode, at, sprite, Attribute(tag, "tint=") is "1" ? CharacterStyle.Tinted : 0);
    }

    static ReadOnlySpan<char> Attribute(ReadOnlySpan<char> tag, string name)
    {
        int start = tag.IndexOf(name);
        if (start < 0) return default;
        var value = tag[(start + name.Length)..];
        bool quoted = value.StartsWith('"');
        if (quoted) value = value[1..];
        // A quoted value runs to the next quote and may hold spaces, an unquoted one to the next
        // space; without an end it takes the rest.
        int end = value.IndexOf(quoted ? '"' : ' ');
        return end < 0 ? value : value[..end];
    }

    static void Push<T>(Stack<T> stack, ref T current, T value)
    {
        stack.Push(current);
        current = value;
    }

    /// <summary>
    /// True even on an empty stack, so a surplus closing tag disappears without effect.
    /// </summary>
    static bool Pop<T>(Stack<T> stack, ref T current)
    {
        if (stack.Count > 0) current = stack.Pop();
        return true;
    }

    /// <summary>
    /// Percent and em both give a factor, anything else units: "150%" and "1.5em" are factor 1.5,
    /// "12px" is 12 units. The length is set even on failure, so only the result tells whether it
    /// counts.
    /// </summary>
    static bool TryLength(ReadOnlySpan<char> value, out TagLength length)
    {
        bool percent = value.EndsWith('%'), em = value.EndsWith("em");
        bool valid = float.TryParse(value.TrimEnd("%empx"), NumberStyles.Float, CultureInfo.InvariantCulture, out float number);
        length = percent ? new TagLength(number / 100f, 0f) : em ? new TagLength(number, 0f) : new TagLength(0f, number);
        // The parser also accepts NaN and infinity, which are no lengths.
        return valid && float.IsFinite(number);
    }
}
