/*
 * Gives names to code point values, as int constants because those above 0xFFFF don't fit a char.
 * The predicates of this class build their tests from them, and the bidi resolver and the data
 * provider compare against a few. Names ending in Start and End bound a stretch with both ends
 * included, whereas CommonEmojiRangeSize is a length.
 */
namespace Vantor.Localization.Shaping;

// The code points that text code knows by name.
public static partial class UnicodeData
{
    /// <summary>
    /// LineFeed to CarriageReturn are four numbers in a row, 0x0A to 0x0D, which
    /// IsMandatoryBreakChar tests as one range.
    /// </summary>
    public const int Tab = 0x0009, LineFeed = 0x000A, VerticalTab = 0x000B, FormFeed = 0x000C, CarriageReturn = 0x000D;
    public const int Space = 0x0020, Hyphen = 0x002D, NextLine = 0x0085, NoBreakSpace = 0x00A0, SoftHyphen = 0x00AD;
    public const int NonBreakingHyphen = 0x2011, ZeroWidthSpace = 0x200B, ZeroWidthNonJoiner = 0x200C, ZeroWidthJoiner = 0x200D;
    public const int WordJoiner = 0x2060, LeftToRightMark = 0x200E, RightToLeftMark = 0x200F, ArabicLetterMark = 0x061C;
    public const int LineSeparator = 0x2028, ParagraphSeparator = 0x2029, LatinCapitalA = 0x0041, HebrewAlef = 0x05D0;
    public const int PlusSign = 0x002B, DollarSign = 0x0024, ArabicIndicDigitZero = 0x0660, Comma = 0x002C;
    public const int CombiningGraveAccent = 0x0300, ExclamationMark = 0x0021, LeftToRightEmbedding = 0x202A;
    public const int RightToLeftEmbedding = 0x202B, PopDirectionalFormat = 0x202C, LeftToRightOverride = 0x202D;
    public const int RightToLeftOverride = 0x202E, LeftToRightIsolate = 0x2066, RightToLeftIsolate = 0x2067;
    public const int FirstStrongIsolate = 0x2068, PopDirectionalIsolate = 0x2069, LeftParenthesis = 0x0028, RightParenthesis = 0x0029;
    /// <summary>
    /// BracketsMatch treats these two pairs as one, so an opener at 0x2329 may be closed by 0x3009.
    /// </summary>
    public const int LeftPointingAngleBracket = 0x2329, RightPointingAngleBracket = 0x232A, LeftAngleBracket = 0x3008;
    public const int RightAngleBracket = 0x3009, ArabicLam = 0x0644, ArabicAlefMaddaAbove = 0x0622, ArabicAlefHamzaAbove = 0x0623;
    /// <summary>
    /// In the lam-alef ligatures the final form is the isolated one plus one, as with 0xFEF5 and
    /// 0xFEF6.
    /// </summary>
    public const int ArabicAlefHamzaBelow = 0x0625, ArabicAlef = 0x0627, ArabicLigatureLamAlefMaddaIsolated = 0xFEF5;
    public const int ArabicLigatureLamAlefMaddaFinal = 0xFEF6, ArabicLigatureLamAlefHamzaAboveIsolated = 0xFEF7;
    public const int ArabicLigatureLamAlefHamzaAboveFinal = 0xFEF8, ArabicLigatureLamAlefHamzaBelowIsolated = 0xFEF9;
    public const int ArabicLigatureLamAlefHamzaBelowFinal = 0xFEFA, ArabicLigatureLamAlefIsolated = 0xFEFB;
    public const int ArabicLigatureLamAlefFinal = 0xFEFC, ReplacementCharacter = 0xFFFD, DottedCircle = 0x25CC;
    public const int ArabicBlockStart = 0x0600, ArabicBlockEnd = 0x06FF, ArabicSupplementStart = 0x0750, ArabicSupplementEnd = 0x077F;
    public const int ArabicExtendedAStart = 0x08A0, ArabicExtendedAEnd = 0x08FF, ArabicPresentationFormsAStart = 0xFB50;
    public const int ArabicPresentationFormsAEnd = 0xFDFF, ArabicPresentationFormsBStart = 0xFE70;
    /// <summary>
    /// MaxBmp is the last code point of the plane; UnicodeDataProvider.BmpSize is one more, because
    /// it counts them.
    /// </summary>
    public const int ArabicPresentationFormsBEnd = 0xFEFF, MaxBmp = 0xFFFF, VariationSelector15 = 0xFE0E;
    public const int VariationSelector16 = 0xFE0F, CombiningEnclosingKeycap = 0x20E3, CombiningEnclosingCircleBackslash = 0x20E0;
    public const int RegionalIndicatorStart = 0x1F1E6, RegionalIndicatorEnd = 0x1F1FF, EmojiModifierStart = 0x1F3FB;
    /// <summary>
    /// CancelTag comes right after TagSequenceEnd, so IsTagSequenceCodepoint is false for it.
    /// </summary>
    public const int EmojiModifierEnd = 0x1F3FF, TagSequenceStart = 0xE0020, TagSequenceEnd = 0xE007E, CancelTag = 0xE007F;
    public const int BlackFlagEmoji = 0x1F3F4, NumberSign = 0x0023, Asterisk = 0x002A, DigitZero = 0x0030, DigitNine = 0x0039;
    /// <summary>
    /// Start plus size is the first value outside: 0x1F000 + 0x1000 = 0x20000, so the range ends at
    /// 0x1FFFF.
    /// </summary>
    public const int EmojiRangeThreshold = 0x2000, CommonEmojiRangeStart = 0x1F000, CommonEmojiRangeSize = 0x1000;
}
