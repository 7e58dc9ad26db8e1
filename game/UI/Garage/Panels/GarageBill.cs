using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>What a pay button says, and whether it can be pressed.</summary>
/// <param name="IsPrice">False for a word that stands alone, since there is nothing to buy.</param>
public readonly record struct GarageBill(string Label, bool Enabled, bool IsPrice = true)
{
    public static GarageBill Word(string word) => new(word, Enabled: true, IsPrice: false);

    /// <summary>The Gold that buys a thing before its level is reached.</summary>
    public static GarageBill Skip(int silverPrice)
    {
        int gold = ContentLocks.SkipGold(silverPrice);
        return new(CurrencyIcons.Gold(gold), ClubEconomy.CanAfford(gold));
    }

    /// <summary>A coupon may bring the price within reach, so holding one opens the offer.</summary>
    public static GarageBill Silver(int price, CurrencyFlow flow, CouponCategory? coupon = null)
    {
        SilverCoverQuote quote = SilverCover.Quote(price, flow);
        return new(SilverCover.Label(quote), quote.Affordable || (coupon is { } category && CouponWallet.GetCount(category) > 0));
    }

    public void ShowOn(PayButton button) => button?.Set(Label, Enabled, IsPrice);
}
