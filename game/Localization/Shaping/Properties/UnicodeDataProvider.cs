/*
 * Answers property questions about a code point from tables read once out of the blob. The
 * constructor takes the tables from a UnicodeBlob, unpacks their words into enums and gives some
 * of them a direct array for the Basic Multilingual Plane. The getters look up by index where
 * there is such an array and by binary search elsewhere. A code point in no range gets the table's
 * unlisted value, which some getters replace by the code point itself or by its script.
 */
using static Vantor.Localization.Shaping.UnicodeScript;

namespace Vantor.Localization.Shaping;

/// <summary>Answers the Unicode properties of any int, code point or not. It never changes, so any thread may ask.</summary>
public sealed class UnicodeDataProvider
{
    /// <summary>
    /// UnicodeBlob compares this with the first four bytes, read as a little-endian number, before
    /// it reads on.
    /// </summary>
    public const uint Magic = 0x554C5452;
    public const int BmpSize = 65536;

    readonly PropertyTable<BidiClass> bidiClasses;
    readonly PropertyTable<JoiningType> joiningTypes;
    readonly PropertyTable<JoiningGroup> joiningGroups;
    readonly PropertyTable<int> mirrors;
    readonly PropertyTable<(int Paired, BidiPairedBracketType Type)> brackets;
    readonly PropertyTable<UnicodeScript> scriptRanges;
    /// <summary>
    /// An unlisted code point yields null here, which tells the getters to fall back on
    /// scriptRanges.
    /// </summary>
    readonly PropertyTable<UnicodeScript[]> scriptExtensionRanges;
    readonly PropertyTable<LineBreakClass> lineBreakRanges;
    readonly PropertyTable<GeneralCategory> generalCategoryRanges;
    readonly PropertyTable<EastAsianWidth> eastAsianWidthRanges;
    readonly PropertyTable<GraphemeClusterBreak> graphemeBreakRanges;
    readonly PropertyTable<IndicConjunctBreak> indicConjunctBreakRanges;
    readonly PropertyTable<bool> extendedPictographicRanges, defaultIgnorableRanges, emojiPresentationRanges, emojiModifierBaseRanges;

    /// <exception cref="InvalidDataException">The bytes are no property blob.</exception>
    /// <exception cref="EndOfStreamException">They end too early.</exception>
    public UnicodeDataProvider(byte[] bytes)
    {
        var blob = new UnicodeBlob(bytes);
        UnicodeVersionRaw = blob.Version;
        // One word packs three properties, a byte each: 0x020501 gives bidi class 1, joining type
        // 5 (DualJoining) and joining group 2 (AfricanNoon).
        var ranges = blob.Values(UnicodeTable.Ranges, word => word);
        // Select passes on no unlisted value, so gaps take the zero member of the enum, in the
        // plane and above it.
        bidiClasses = ranges.Select(word => (BidiClass)(byte)word).WithDirectTable();
        joiningTypes = ranges.Select(word => (JoiningType)(byte)(word >> 8)).WithDirectTable();
        joiningGroups = ranges.Select(word => (JoiningGroup)(byte)(word >> 16));
        (mirrors, brackets, scriptExtensionRanges) = (blob.Mirrors(), blob.Brackets(), blob.ScriptExtensions());
        scriptRanges = blob.Values(UnicodeTable.Script, word => (UnicodeScript)(byte)word).WithDirectTable();
        lineBreakRanges = blob.Values(UnicodeTable.LineBreak, word => (LineBreakClass)(byte)word, LineBreakClass.XX).WithDirectTable();
        // Gaps inside the plane are filled from the argument of WithDirectTable and gaps above it
        // from the table's unlisted value, so Cn is given in both places.
        generalCategoryRanges = blob.Values(UnicodeTable.GeneralCategory, word => (GeneralCategory)(byte)word, GeneralCategory.Cn)
            .WithDirectTable(GeneralCategory.Cn);
        eastAsianWidthRanges = blob.Values(UnicodeTable.EastAsianWidth, word => (EastAsianWidth)(byte)word).WithDirectTable();
        graphemeBreakRanges = blob.Values(UnicodeTable.GraphemeBreak, word => (GraphemeClusterBreak)(byte)word).WithDirectTable();
        indicConjunctBreakRanges = blob.Values(UnicodeTable.IndicConjunctBreak, word => (IndicConjunctBreak)(byte)word).WithDirectTable();
        // Members stores true for what is listed, so a gap reads as the default, false.
        extendedPictographicRanges = blob.Members(UnicodeTable.ExtendedPictographic);
        defaultIgnorableRanges = blob.Members(UnicodeTable.DefaultIgnorable).WithDirectTable();
        emojiPresentationRanges = blob.Members(UnicodeTable.EmojiPresentation);
        emojiModifierBaseRanges = blob.Members(UnicodeTable.EmojiModifierBase);
    }

    public int UnicodeVersionRaw { get; }

    public BidiClass GetBidiClass(int code) => bidiClasses[code];
    public bool IsBidiMirrored(int code) => mirrors.FindInRange(code, out _);
    public int GetBidiMirroringGlyph(int code) => mirrors.FindInRange(code, out int mirrored) ? mirrored : code;
    public BidiPairedBracketType GetBidiPairedBracketType(int code) => brackets[code].Type;
    /// <summary>
    /// The plain indexer would give 0 for an unlisted code point, and 0 is itself a code point, so
    /// the search result decides.
    /// </summary>
    public int GetBidiPairedBracket(int code) => brackets.FindInRange(code, out var bracket) ? bracket.Paired : code;
    public JoiningType GetJoiningType(int code) => joiningTypes[code];
    public JoiningGroup GetJoiningGroup(int code) => joiningGroups[code];
    public GeneralCategory GetGeneralCategory(int code) => generalCategoryRanges[code];
    public LineBreakClass GetLineBreakClass(int code) => lineBreakRanges[code];
    public bool IsUnambiguousHyphen(int code) => lineBreakRanges[code] == LineBreakClass.HH;
    public EastAsianWidth GetEastAsianWidth(int code) => eastAsianWidthRanges[code];
    public UnicodeScript GetScript(int code) => scriptRanges[code];

    /// <summary>The array may be shared; only read it.</summary>
    public UnicodeScript[] GetScriptExtensions(int code) => scriptExtensionRanges[code] ?? [scriptRanges[code]];

    /// <summary>
    /// A list takes the place of the script instead of adding to it: where it leaves out the code
    /// point's own script, the answer for that script is false. Unlike GetScriptExtensions, this
    /// makes no array for an unlisted code point.
    /// </summary>
    public bool HasScriptExtension(int code, UnicodeScript script) =>
        scriptExtensionRanges[code] is { } listed ? Array.IndexOf(listed, script) >= 0 : scriptRanges[code] == script;

    public GraphemeClusterBreak GetGraphemeClusterBreak(int code) => graphemeBreakRanges[code];
    public IndicConjunctBreak GetIndicConjunctBreak(int code) => indicConjunctBreakRanges[code];
    public bool IsExtendedPictographic(int code) => extendedPictographicRanges[code];
    public bool IsEmojiPresentation(int code) => emojiPresentationRanges[code];
    public bool IsEmojiModifierBase(int code) => emojiModifierBaseRanges[code];
    public bool IsDefaultIgnorable(int code) => defaultIgnorableRanges[code];
    public bool IsDottedCircle(int code) => code == UnicodeData.DottedCircle;

    /// <summary>
    /// Goes by the script property alone; script extensions play no part.
    /// </summary>
    public bool IsBrahmicForLB28a(int code) => scriptRanges[code] is Tibetan or TaiLe or Buginese or NewTaiLue or Balinese or Sundanese
        or KayahLi or Javanese or Batak or Mandaic or Takri or Modi or Makasar or Nandinagari;
}
