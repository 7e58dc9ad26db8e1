using static Vantor.Localization.Shaping.UnicodeScript;

namespace Vantor.Localization.Shaping;

/// <summary>Answers the Unicode properties of any int, code point or not. It never changes, so any thread may ask.</summary>
public sealed class UnicodeDataProvider
{
    public const uint Magic = 0x554C5452;
    public const int BmpSize = 65536;

    readonly PropertyTable<BidiClass> bidiClasses;
    readonly PropertyTable<JoiningType> joiningTypes;
    readonly PropertyTable<JoiningGroup> joiningGroups;
    readonly PropertyTable<int> mirrors;
    readonly PropertyTable<(int Paired, BidiPairedBracketType Type)> brackets;
    readonly PropertyTable<UnicodeScript> scripts;
    readonly PropertyTable<UnicodeScript[]> scriptExtensions;
    readonly PropertyTable<LineBreakClass> lineBreaks;
    readonly PropertyTable<GeneralCategory> categories;
    readonly PropertyTable<EastAsianWidth> widths;
    readonly PropertyTable<GraphemeClusterBreak> graphemeBreaks;
    readonly PropertyTable<IndicConjunctBreak> conjunctBreaks;
    readonly PropertyTable<bool> pictographic, ignorable, emojiPresentation, emojiModifierBases;

    /// <exception cref="InvalidDataException">The bytes are no property blob.</exception>
    /// <exception cref="EndOfStreamException">They end too early.</exception>
    public UnicodeDataProvider(byte[] bytes)
    {
        var blob = new UnicodeBlob(bytes);
        UnicodeVersionRaw = blob.Version;
        var ranges = blob.Values(UnicodeTable.Ranges, word => word);
        bidiClasses = ranges.Select(word => (BidiClass)(byte)word).WithDirectTable();
        joiningTypes = ranges.Select(word => (JoiningType)(byte)(word >> 8)).WithDirectTable();
        joiningGroups = ranges.Select(word => (JoiningGroup)(byte)(word >> 16));
        (mirrors, brackets, scriptExtensions) = (blob.Mirrors(), blob.Brackets(), blob.ScriptExtensions());
        scripts = blob.Values(UnicodeTable.Script, word => (UnicodeScript)(byte)word).WithDirectTable();
        lineBreaks = blob.Values(UnicodeTable.LineBreak, word => (LineBreakClass)(byte)word, LineBreakClass.XX).WithDirectTable();
        categories = blob.Values(UnicodeTable.GeneralCategory, word => (GeneralCategory)(byte)word, GeneralCategory.Cn)
            .WithDirectTable(GeneralCategory.Cn);
        widths = blob.Values(UnicodeTable.EastAsianWidth, word => (EastAsianWidth)(byte)word).WithDirectTable();
        graphemeBreaks = blob.Values(UnicodeTable.GraphemeBreak, word => (GraphemeClusterBreak)(byte)word).WithDirectTable();
        conjunctBreaks = blob.Values(UnicodeTable.IndicConjunctBreak, word => (IndicConjunctBreak)(byte)word).WithDirectTable();
        pictographic = blob.Members(UnicodeTable.ExtendedPictographic);
        ignorable = blob.Members(UnicodeTable.DefaultIgnorable).WithDirectTable();
        emojiPresentation = blob.Members(UnicodeTable.EmojiPresentation);
        emojiModifierBases = blob.Members(UnicodeTable.EmojiModifierBase);
    }

    public int UnicodeVersionRaw { get; }

    public BidiClass GetBidiClass(int code) => bidiClasses[code];
    public bool IsBidiMirrored(int code) => mirrors.FindInRange(code, out _);
    public int GetBidiMirroringGlyph(int code) => mirrors.FindInRange(code, out int mirrored) ? mirrored : code;
    public BidiPairedBracketType GetBidiPairedBracketType(int code) => brackets[code].Type;
    public int GetBidiPairedBracket(int code) => brackets.FindInRange(code, out var bracket) ? bracket.Paired : code;
    public JoiningType GetJoiningType(int code) => joiningTypes[code];
    public JoiningGroup GetJoiningGroup(int code) => joiningGroups[code];
    public GeneralCategory GetGeneralCategory(int code) => categories[code];
    public LineBreakClass GetLineBreakClass(int code) => lineBreaks[code];
    public bool IsUnambiguousHyphen(int code) => lineBreaks[code] == LineBreakClass.HH;
    public EastAsianWidth GetEastAsianWidth(int code) => widths[code];
    public UnicodeScript GetScript(int code) => scripts[code];

    /// <summary>The array may be shared; only read it.</summary>
    public UnicodeScript[] GetScriptExtensions(int code) => scriptExtensions[code] ?? [scripts[code]];

    public bool HasScriptExtension(int code, UnicodeScript script) =>
        scriptExtensions[code] is { } listed ? Array.IndexOf(listed, script) >= 0 : scripts[code] == script;

    public GraphemeClusterBreak GetGraphemeClusterBreak(int code) => graphemeBreaks[code];
    public IndicConjunctBreak GetIndicConjunctBreak(int code) => conjunctBreaks[code];
    public bool IsExtendedPictographic(int code) => pictographic[code];
    public bool IsEmojiPresentation(int code) => emojiPresentation[code];
    public bool IsEmojiModifierBase(int code) => emojiModifierBases[code];
    public bool IsDefaultIgnorable(int code) => ignorable[code];
    public bool IsDottedCircle(int code) => code == UnicodeData.DottedCircle;

    public bool IsBrahmicForLB28a(int code) => scripts[code] is Tibetan or TaiLe or Buginese or NewTaiLue or Balinese or Sundanese
        or KayahLi or Javanese or Batak or Mandaic or Takri or Modi or Makasar or Nandinagari;
}
