namespace Vantor.Economy;

/// <summary>What a bundle saves. It claims a saving only when each of its items can really be bought by itself.</summary>
public static class ClubBundleValue
{
    public static int ItemsTotal(ClubOffer bundle)
    {
        if (bundle is not { ContentIds.Length: > 1 }) return 0;
        long total = 0;
        foreach (string contentId in bundle.ContentIds)
        {
            int price = ClubContentAccess.GoldPrice(contentId);
            if (price < 1) return 0;
            total += price;
        }
        return Amounts.Clamp(total);
    }

    public static int SavingPercent(ClubOffer bundle) =>
        ItemsTotal(bundle) is > 0 and var total && bundle.GoldPrice < total ? (int)(((long)total - bundle.GoldPrice) * 100 / total) : 0;
}
