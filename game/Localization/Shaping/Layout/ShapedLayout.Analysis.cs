/*
 * Works out what shaping and line breaking need to know about the text before any size is chosen.
 * Refuse throws for labels that cannot be shaped here, and Analyse fills arrays that share one
 * index per code point. In breaks and graphemes, index i means the place before character i, and
 * the line breaker also reads the place after the last one. The results feed Measure and
 * BreakLines, so they must be renewed when the text, fonts or direction change.
 */
using System.Text.RegularExpressions;

namespace Vantor.Localization.Shaping;

// What holds for the characters at any size: their faces, scripts and directions, and where the text may be cut.
public sealed partial class ShapedLayout
{
    /// <summary>
    /// The limit counts UTF-16 units. U+FFFC stands in for a sprite, so that the Unicode algorithms
    /// still see one character at its index.
    /// </summary>
    const int MostCharacters = 4096, ObjectReplacement = 0xFFFC;

    TextCharacter[] characters = [];
    int[] codepoints = [];
    ShapingFont.Face[] faces = [];
    UnicodeScript[] scripts = [];
    byte[] levels = [];
    LineBreakType[] breaks = [];
    bool[] graphemes = [];

    /// <summary>
    /// Matches opening and closing tags that move or space the text, such as "&lt;pos=10&gt;" and
    /// "&lt;/width&gt;". Tags such as "&lt;b&gt;" pass. The character after the name keeps
    /// "&lt;position&gt;" from counting as pos.
    /// </summary>
    [GeneratedRegex("</?(?:pos|space|cspace|mspace|indent|line-indent|line-height|margin(?:-left|-right)?|voffset|rotate|width|noparse)[=> ]",
        RegexOptions.IgnoreCase)]
    private static partial Regex LayoutTag { get; }

    byte ParagraphLevel => RightToLeft ? (byte)1 : (byte)0;

    static bool IsFormatting(int code) => UnicodeData.IsMandatoryBreakChar(code) || IsDirectionControl(code);

    static bool IsDirectionControl(int code) => code is 0x061C or 0x200E or 0x200F or (>= 0x202A and <= 0x202E) or (>= 0x2066 and <= 0x2069);

    /// <summary>
    /// Joiners, zero-width spaces and variation selectors draw nothing by themselves, so a font
    /// without them is no reason to refuse a label.
    /// </summary>
    static bool MayLackAGlyph(int code) => code is (>= 0x200B and <= 0x200D) or 0x2060 or (>= 0xFE00 and <= 0xFE0F) or 0xFEFF;

    static bool IsThai(int code) => code is >= 0x0E00 and <= 0x0E7F;

    void Refuse(Text source, ReadOnlySpan<TextCharacter> info)
    {
        if (source.Value.Length > MostCharacters) throw new InvalidOperationException("Shaped label exceeds 4096 UTF-16 units.");
        if (source.VerticalAlign == TextVerticalAlign.Baseline)
            throw new NotSupportedException("Complex labels currently support top, middle, bottom and geometry alignment.");
        if (source.RichText && LayoutTag.IsMatch(source.Value))
            throw new NotSupportedException("This layout-changing rich-text tag is outside the verified complex-label contract.");
        foreach (ref readonly TextCharacter character in info)
        {
            // Tested before sprites are skipped, so a struck-out sprite is refused as well.
            if (character.Has(CharacterStyle.Strike))
                throw new NotSupportedException("Decorated or raised complex text requires a separately verified presenter.");
            if (character.Sprite != null || IsFormatting(character.Code)) continue;
            if (source.Font != primary.Font && source.Font != fallback?.Font)
                throw new InvalidOperationException("Styled font lacks an approved shaping representation: " + source.Font?.Name);
            if (!FaceOf(character.Code).Has(character.Code) && !MayLackAGlyph(character.Code))
                throw new InvalidOperationException($"Scalar is outside the generated shaping corpus: U+{character.Code:X}");
        }
    }

    /// <summary>
    /// The fallback is taken only if it has the character and the primary face lacks it. If neither
    /// has it, the primary is returned, and the check in Refuse then fails on it.
    /// </summary>
    ShapingFont.Face FaceOf(int code) => primary.Has(code) || fallback?.Has(code) != true ? primary : fallback;

    void Analyse(ReadOnlySpan<TextCharacter> info)
    {
        characters = info.ToArray();
        // Comes first because the steps below all read codepoints.
        codepoints = Array.ConvertAll(characters, character => character.Sprite != null ? ObjectReplacement : character.Code);
        faces = Array.ConvertAll(codepoints, FaceOf);
        graphemes = new GraphemeBreaker(data).GetBreakOpportunities(codepoints);
        breaks = new LineBreakAlgorithm(data).GetBreakOpportunities(codepoints);
        if (codepoints.Any(IsThai)) AddThaiBreaks();
        new ScriptAnalyzer(data).Analyze(codepoints, scripts = new UnicodeScript[codepoints.Length]);
        // The paragraph level depends on RightToLeft, which must be settled before this call. The
        // result is cut to one level per character.
        levels = new BidiEngine(data).Process(codepoints, (int)ParagraphLevel).levels[..codepoints.Length];
    }

    void AddThaiBreaks()
    {
        // The word breaker gets a string, so its answers are indexed by UTF-16 unit and not by
        // code point. The loop keeps offset in step: after one emoji, i is 1 but offset is 2.
        bool[] wordEnds = ThaiLineBreaker.GetBoundaries(string.Concat(codepoints.Select(char.ConvertFromUtf32)));
        for (int i = 1, offset = 0; i < codepoints.Length; i++)
        {
            offset += codepoints[i - 1] > UnicodeData.MaxBmp ? 2 : 1;
            // Thai puts no spaces between words, hence the extra breaks. Both neighbours must be
            // Thai, and a grapheme must not be split.
            if (IsThai(codepoints[i - 1]) && IsThai(codepoints[i]) && wordEnds[offset] && graphemes[i]) breaks[i] = LineBreakType.Optional;
        }
    }
}
