/*
 * Holds the shared provider and answers simple range questions without it. The first read of
 * Provider loads the asset and builds the tables, and later reads return what the field holds. The
 * predicates compare against constants, so they work before anything is loaded.
 */
namespace Vantor.Localization.Shaping;

/// <summary>The one shared set of character properties, loaded when it is first asked for.</summary>
public static partial class UnicodeData
{
    public const string AssetPath = "Localization/Shaping/Unicode17";

    static UnicodeDataProvider provider;

    public static bool IsInitialized => provider != null;

    public static UnicodeDataProvider Provider
    {
        get
        {
            EnsureInitialized();
            return provider;
        }
    }

    public static void EnsureInitialized()
    {
        if (provider != null) return;
        var blob = Assets.Load<DataAsset>(AssetPath) ?? throw new InvalidOperationException("Canonical Unicode property data is missing.");
        // The field is set last, so a missing asset or a blob that fails to parse leaves it null
        // and the next call tries again.
        provider = new UnicodeDataProvider(blob.Bytes.ToArray());
    }

    public static bool IsLineBreak(int code) => code is LineFeed or LineSeparator or ParagraphSeparator;

    /// <summary>
    /// Wider than IsLineBreak: vertical tab, form feed, carriage return and next line count too.
    /// </summary>
    public static bool IsMandatoryBreakChar(int code) =>
        code is (>= LineFeed and <= CarriageReturn) or NextLine or LineSeparator or ParagraphSeparator;

    public static bool IsRegionalIndicator(int code) => code is >= RegionalIndicatorStart and <= RegionalIndicatorEnd;
    public static bool IsKeycapBase(int code) => code is NumberSign or Asterisk or (>= DigitZero and <= DigitNine);
    public static bool IsEmojiModifier(int code) => code is >= EmojiModifierStart and <= EmojiModifierEnd;
    public static bool IsTagSequenceCodepoint(int code) => code is >= TagSequenceStart and <= TagSequenceEnd;
    /// <summary>
    /// One unsigned compare checks both ends: a code below the start wraps round to a huge number,
    /// as 0x1EFFF gives 0xFFFFFFFF.
    /// </summary>
    public static bool IsInCommonEmojiRange(int code) => (uint)(code - CommonEmojiRangeStart) < CommonEmojiRangeSize;
}
