using Vantor.Economy;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>What a pay button says, and whether it can be pressed.</summary>
public readonly record struct GarageBill(string Label, bool Enabled)
{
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
}
