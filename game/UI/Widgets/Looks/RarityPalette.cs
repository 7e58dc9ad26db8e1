/*
 * Maps a prize's rarity to a fixed colour and an upper-case word; a value the enum does not define
 * gets the grey fallback colour and the word of Common.
 */
namespace Vantor.UI.Widgets;

/// <summary>The colour and the word of each rarity of prize.</summary>
public static class RarityPalette
{
    public static Color Of(PrizeRarity rarity) => rarity switch
    {
        PrizeRarity.Uncommon => new(0.31f, 0.84f, 0.66f),
        PrizeRarity.Rare => new(0.31f, 0.66f, 1f),
        PrizeRarity.Epic => new(0.7f, 0.42f, 1f),
        PrizeRarity.Legendary => new(1f, 0.69f, 0.13f),
        _ => new(0.6f, 0.65f, 0.7f),
    };

    public static string NameOf(PrizeRarity rarity) => (Enum.IsDefined(rarity) ? rarity : PrizeRarity.Common).ToString().ToUpperInvariant();
}
