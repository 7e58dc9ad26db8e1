/*
 * Builds rich-text strings that put a sprite tag before a formatted number. The plain methods use
 * a fixed tag for each currency, while the tiered ones choose a sprite by amount through Tier.
 * CurrencyArtwork uses the same sprite names through SpriteFor, so a renamed sprite must change
 * here and in the sheet.
 */
namespace Vantor.Economy;

/// <summary>Writes amounts with their currency's picture in front, and picks the heap of coins that suits an amount.</summary>
public static class CurrencyIcons
{
    /// <summary>
    /// Each threshold is the first amount that gets its picture, so 1000 Silver already shows a
    /// stack.
    /// </summary>
    public const long SilverStackFrom = 1000, SilverPileFrom = 5000, SilverStacksFrom = 20000;
    public const long GoldStackFrom = 25, GoldPileFrom = 100, GoldStacksFrom = 500;

    const string Grouped = "N0";

    public static string SilverTag { get; } = Tag("silver");
    public static string GoldTag { get; } = Tag("gold");
    public static string XpTag { get; } = Tag("xp");
    public static string WorkshopTag { get; } = Tag("wp");

    public static string Tag(string spriteName) => $"<sprite name=\"{spriteName}\">";

    public static string Silver(long amount, string format = Grouped) => SilverTag + Written(amount, format);
    public static string Gold(long amount, string format = Grouped) => GoldTag + Written(amount, format);
    public static string WorkshopPoints(long amount, string format = Grouped) => WorkshopTag + Written(amount, format);
    public static string Xp(long amount, string format = Grouped) => XpTag + Written(amount, format);
    public static string SilverTiered(long amount, string format = Grouped) => Tag(SilverSprite(amount)) + Written(amount, format);
    public static string GoldTiered(long amount, string format = Grouped) => Tag(GoldSprite(amount)) + Written(amount, format);

    public static string SilverSprite(long amount) => Tier("silver", amount, SilverStackFrom, SilverPileFrom, SilverStacksFrom);
    public static string GoldSprite(long amount) => Tier("gold", amount, GoldStackFrom, GoldPileFrom, GoldStacksFrom);

    /// <summary>
    /// Kinds other than Gold get a Silver picture.
    /// </summary>
    public static string SpriteFor(WheelSpinPrizeKind kind, long amount) =>
        kind == WheelSpinPrizeKind.Gold ? GoldSprite(amount) : SilverSprite(amount);

    /// <summary>
    /// Grouping and decimal marks follow the game's locale, not a fixed culture.
    /// </summary>
    static string Written(long amount, string format) => amount.ToString(format, LocaleFormatting.Provider);

    /// <summary>
    /// Tests the highest threshold first, since a large amount passes the lower ones too. For
    /// Silver, 999 gives "silver", 6000 "silver_pile" and 20000 "silver_stacks"; zero and negative
    /// amounts get the plain coin.
    /// </summary>
    static string Tier(string coin, long amount, long stackFrom, long pileFrom, long stacksFrom) =>
        coin + (amount >= stacksFrom ? "_stacks" : amount >= pileFrom ? "_pile" : amount >= stackFrom ? "_stack" : "");
}
