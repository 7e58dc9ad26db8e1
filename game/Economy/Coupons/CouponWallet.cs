namespace Vantor.Economy;

/// <summary>The coupons that the player can hold.</summary>
public static class CouponWallet
{
    public static readonly IReadOnlyList<CouponCategory> Categories = Enum.GetValues<CouponCategory>();
}
