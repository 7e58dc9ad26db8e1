/*
 * Works out how a price is split and takes each part from its own store. TryExecute opens a
 * transaction, in which it revalidates, pays through TryPay and delivers. TryPay is TryPaySplit
 * without workshop points, and both must run inside a transaction that is already open.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Pays a garage price: coupons first, then workshop points, then Silver, then as much Gold as was approved.</summary>
public static class CouponPurchase
{
    public static bool TryPay(
        CouponCategory category, int requested, int currentPrice, CurrencyFlow flow, string? detail, int approvedGold = 0) =>
        TryPaySplit(category, requested, currentPrice, workshopPoints: 0, flow, detail, approvedGold);

    /// <summary>Only inside the transaction that also hands the goods over.</summary>
    public static bool TryPaySplit(
        CouponCategory category, int requested, int currentPrice, int workshopPoints, CurrencyFlow flow, string? detail,
        int approvedGold = 0)
    {
        if (SaveCoordinator.Current is not { InMutation: true, WritesBlocked: false }) return false;
        // Coupons on a price of zero are refused, as they would be used up for nothing.
        if (requested is < 0 or > EconomyFormulas.MaxCoupons || currentPrice < 0 || (requested > 0 && currentPrice == 0)) return false;
        // Workshop points pay for performance parts only.
        if (workshopPoints < 0 || (workshopPoints > 0 && category != CouponCategory.Performance)) return false;

        int discounted = EconomyFormulas.PriceAfterCoupons(currentPrice, requested);
        int points = EconomyFormulas.DefaultWorkshopPoints(discounted, workshopPoints);
        int silver = EconomyFormulas.SilverAfterWorkshopPoints(discounted, points);
        // Points and Silver are checked before the first coupon is taken. A later step can still
        // fail after that, so on false the caller must not hand over the goods.
        bool paid = WorkshopPoints.CanSpend(points)
            && SilverCover.CanSpend(silver, flow, approvedGold)
            && CouponWallet.TrySpend(category, requested)
            && WorkshopPoints.TrySpendInMutation(points, flow, detail)
            && SilverCover.TrySpend(silver, flow, detail, approvedGold);
        if (!paid) return false;

        // Reported only once the purchase has reached the disk.
        if (requested > 0)
            CouponEvents.AfterCommit(() => EconomyTelemetry.CouponRedeemed(category, requested, currentPrice, silver, detail));
        StorySave.Save();
        return true;
    }

    /// <summary>Checks, pays and delivers in one transaction.</summary>
    public static bool TryExecute(
        CouponCategory category, int requested, int currentPrice, CurrencyFlow flow, string detail,
        Func<bool> revalidate, Func<bool> grantOrInstall)
    {
        if (grantOrInstall == null || SaveCoordinator.Current.WritesBlocked) return false;
        // A missing revalidate counts as a yes. Delivery comes last, so it runs only when payment
        // has succeeded.
        return SaveCoordinator.Transact(SaveReason.PartPurchase, () =>
            (revalidate?.Invoke() ?? true) && TryPay(category, requested, currentPrice, flow, detail) && grantOrInstall());
    }
}
