namespace Vantor.Economy;

/// <summary>One item over the counter: it is paid for and handed over together, or neither happens.</summary>
internal readonly record struct ItemSale(CouponCategory Category, CurrencyFlow Flow, string DefinitionId, int Price)
{
    /// <summary>Nothing when the payment is refused, and for club content, which Silver never buys.</summary>
    public OwnedItemData? Close(int coupons, int approvedGold, Func<OwnedItemData?> handOver)
    {
        if (ClubContentAccess.IsClubItem(DefinitionId)) return null;
        using var scope = SaveCoordinator.BeginMutation(SaveReason.PartPurchase);
        if (!CouponPurchase.TryPay(Category, coupons, Price, Flow, DefinitionId, approvedGold) || handOver() is not { } item) return null;
        scope.Complete();
        return item;
    }
}
