/*
 * Turns the wallets' current figures into the records that the storage screen shows, keeping
 * nothing between calls.
 */
namespace Vantor.UI.Storage;

public static class StorageBoosterProvider
{
    public static StorageBoosterState Read() => new(BoosterWallet.Count(BoosterType.Silver), BoosterService.RemainingSilverSeconds);
}

public static class StorageCouponProvider
{
    /// <summary>
    /// Progress is capped, so categories at or above the cap tie and fall back to category order.
    /// Categories with none owned are left out.
    /// </summary>
    public static List<StorageCouponGroup> Read() =>
    [
        .. CouponWallet.Categories.Select(category => new StorageCouponGroup(category, CouponWallet.GetCount(category)))
            .Where(group => group.Owned > 0).OrderByDescending(group => group.Progress).ThenBy(group => group.Category),
    ];
}
