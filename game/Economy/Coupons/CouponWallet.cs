/*
 * Reads and changes the coupon counts in the story save. Grant saves by itself and may run outside
 * a transaction. TrySpend needs an open one and leaves saving to its caller, as CouponPurchase
 * does. Listeners hear of changes through the story save's own event.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Which coupons a purchase takes, if any.</summary>
public readonly record struct CouponEligibility(bool Eligible, CouponCategory Category)
{
    public static CouponEligibility None => default;

    /// <summary>
    /// An undefined category is kept in the result but marked as not eligible.
    /// </summary>
    public static CouponEligibility For(CouponCategory category) => new(CouponWallet.IsValid(category), category);
}

/// <summary>The player's coupons. Each takes a quarter off one purchase of its category.</summary>
public static class CouponWallet
{
    public static readonly IReadOnlyList<CouponCategory> Categories = Enum.GetValues<CouponCategory>();

    /// <summary>
    /// Raised for each category without comparing counts, so a listener may be called when its own
    /// count is unchanged.
    /// </summary>
    static CouponWallet() => StorySave.Changed += () =>
    {
        for (int index = 0; index < Categories.Count; index++) Changed.Raise(Categories[index]);
    };

    public static event Action<CouponCategory>? Changed;

    /// <summary>
    /// Missing coupon data is created in the save itself, so that later changes are kept.
    /// </summary>
    static CouponSaveData Data => StorySave.Data.coupons ??= new();

    public static bool IsValid(CouponCategory category) => Enum.IsDefined(category);

    public static int GetCount(CouponCategory category) => Math.Max(0, Data.Get(category));

    /// <summary>
    /// Zero is allowed, which lets a purchase without coupons pass through TrySpend.
    /// </summary>
    public static bool CanSpend(CouponCategory category, int quantity) =>
        IsValid(category) && quantity >= 0 && GetCount(category) >= quantity;

    public static void Grant(CouponCategory category, int quantity, string source)
    {
        if (quantity <= 0 || !IsValid(category) || SaveCoordinator.Current.WritesBlocked) return;
        int before = GetCount(category);
        Data.Set(category, Amounts.Sum(before, quantity));
        // Measured from the stored counts, so the report tells what was really added rather than
        // what was asked for.
        int granted = GetCount(category) - before;
        if (granted > 0) CouponEvents.AfterCommit(() => EconomyTelemetry.CouponGranted(category, granted, source));
        StorySave.Save();
    }

    /// <summary>Refused outside a transaction: coupons leave only together with the rest of a purchase.</summary>
    public static bool TrySpend(CouponCategory category, int quantity)
    {
        if (!SaveCoordinator.Current.InMutation || !CanSpend(category, quantity)) return false;
        Data.Set(category, GetCount(category) - quantity);
        return true;
    }

    /// <summary>The id under which such a coupon is a prize.</summary>
    public static string DefinitionId(CouponCategory category) => "coupon." + category.ToString().ToLowerInvariant();

    public static bool TryResolve(string? id, out CouponCategory category)
    {
        // No match gives the value 0, which is not a defined category, so the result is false.
        // Case matters: SteeringWheel is found only as "coupon.steeringwheel".
        category = Categories.FirstOrDefault(candidate => DefinitionId(candidate) == id);
        return IsValid(category);
    }
}
