using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The points that racing earns and that pay for performance parts in place of Silver.</summary>
public static class WorkshopPoints
{
    public static event Action? Changed;

    public static int Balance => Math.Max(0, StorySave.Data.workshopPoints);

    /// <summary>How a Silver price would be paid with the points in hand.</summary>
    public readonly struct PartQuote
    {
        public PartQuote(int silverPrice)
        {
            Points = EconomyFormulas.WorkshopPointsToCover(silverPrice);
            int spent = EconomyFormulas.DefaultWorkshopPoints(silverPrice, Balance);
            SilverTopUp = EconomyFormulas.SilverAfterWorkshopPoints(silverPrice, spent);
            EnoughPoints = Balance >= Points;
            Affordable = StoryEconomy.CanAfford(SilverTopUp);
            TopsUp = spent > 0 && !EnoughPoints;
        }

        public int Points { get; }    // that would cover the whole price
        public int SilverTopUp { get; }
        public bool EnoughPoints { get; }
        public bool Affordable { get; }
        public bool TopsUp { get; }    // the Silver comes on top of the points in hand
    }

    public static bool CanSpend(int points) => points < 1 || Balance >= points;

    public static bool CanAffordPart(int silverPrice) => new PartQuote(silverPrice).Affordable;

    public static void Add(int points, CurrencyFlow flow, string? detail = null)
    {
        if (points < 1) return;
        Change(points, flow, detail);
        Changed.Raise();
    }

    /// <summary>Refused outside a transaction: points leave only together with the rest of a purchase.</summary>
    public static bool TrySpendInMutation(int points, CurrencyFlow flow, string? detail = null)
    {
        if (points <= 0) return true;
        if (!SaveCoordinator.Current.InMutation || Balance < points) return false;
        Change(-points, flow, detail);
        SaveCoordinator.AfterCommit(NotifyReplaced);
        return true;
    }

    public static void NotifyReplaced() => Changed.Raise();

    static void Change(int points, CurrencyFlow flow, string? detail)
    {
        StorySave.Data.workshopPoints = Amounts.Sum(Balance, points);
        StorySave.Save();
        EconomyLedger.Record(Currency.WorkshopPoints, points, Balance, flow, detail);
    }
}
