/*
 * Works out and takes mixed payments of Silver and Gold. Quote splits a price by the Silver in
 * hand, Label words that split for the player, and CanSpend checks it against the Gold that the
 * caller has approved. TrySpend repeats the check on the current balances before it pays, so a
 * label shown earlier does not bind it.
 */
namespace Vantor.Economy;

/// <summary>How a Silver price would be paid: with the Silver in hand, and Gold for the gap.</summary>
public readonly record struct SilverCoverQuote(int Price, int Silver, int Gold, bool Affordable)
{
    public int Gap => Price - Silver;
    public bool NeedsGold => Gold > 0;
}

/// <summary>Lets Gold make up for missing Silver on cars and looks, never on performance, and never beyond what was approved.</summary>
public static class SilverCover
{
    public static readonly IReadOnlySet<CurrencyFlow> EligibleFlows = new HashSet<CurrencyFlow>
    {
        CurrencyFlow.UsedCar, CurrencyFlow.CarBuyback, CurrencyFlow.Rims, CurrencyFlow.Tyres,
        CurrencyFlow.Stickers, CurrencyFlow.Paint, CurrencyFlow.BodyWork, CurrencyFlow.Hangers,
        CurrencyFlow.SteeringWheel, CurrencyFlow.Spoiler, CurrencyFlow.Exhaust, CurrencyFlow.RimRefinish,
        CurrencyFlow.Underglow, CurrencyFlow.GaugeFace, CurrencyFlow.LightWeave, CurrencyFlow.TuningKit,
    };

    public static bool Eligible(CurrencyFlow flow) => EligibleFlows.Contains(flow);

    public static SilverCoverQuote Quote(int silverPrice, CurrencyFlow flow)
    {
        int price = Math.Max(0, silverPrice);
        int silver = Math.Clamp(StoryEconomy.Cash, 0, price);
        // When Silver covers the price, or the flow may not use Gold, the quote holds no Gold. In
        // the second case a gap remains and the quote is not affordable.
        if (silver == price || !Eligible(flow)) return new(price, silver, Gold: 0, Affordable: silver == price);
        int gold = EconomyFormulas.GoldFor(price - silver);
        return new(price, silver, gold, ClubEconomy.CanAfford(gold));
    }

    public static string Label(int silverPrice, CurrencyFlow flow) => Label(Quote(silverPrice, flow));

    /// <summary>
    /// A price that cannot be met is shown whole in Silver, without a split. The order matters: the
    /// later arms are reached only when Gold is needed and at hand.
    /// </summary>
    public static string Label(SilverCoverQuote quote) => quote switch
    {
        { Affordable: false } or { NeedsGold: false } => CurrencyIcons.Silver(quote.Price),
        { Silver: 0 } => CurrencyIcons.Gold(quote.Gold),
        _ => $"{CurrencyIcons.Silver(quote.Silver)} + {CurrencyIcons.Gold(quote.Gold)}",
    };

    /// <summary>
    /// The approval defaults to 0, so a purchase that needs Gold fails unless the caller passes
    /// enough. If Silver has dropped since the player agreed and the Gold share has grown past the
    /// approval, the purchase is refused.
    /// </summary>
    public static bool CanSpend(int silverPrice, CurrencyFlow flow, int approvedGold = 0) =>
        Quote(silverPrice, flow) is { Affordable: true } quote && Math.Max(0, approvedGold) >= quote.Gold;

    public static bool TrySpend(int silverPrice, CurrencyFlow flow, string? detail, int approvedGold = 0)
    {
        if (!CanSpend(silverPrice, flow, approvedGold)) return false;
        var quote = Quote(silverPrice, flow);
        if (!quote.NeedsGold) return StoryEconomy.TrySpend(quote.Price, flow, detail);

        // The Gold is booked under SilverCover, so its detail carries the real flow, as in "Paint"
        // followed by the caller's detail.
        string covered = string.IsNullOrEmpty(detail) ? flow.ToString() : $"{flow} {detail}";
        return SaveCoordinator.Transact(SaveReason.Economy, () =>
            StoryEconomy.TrySpend(quote.Silver, flow, detail) && ClubEconomy.TrySpendGold(quote.Gold, CurrencyFlow.SilverCover, covered));
    }
}
