namespace Vantor.Economy;

/// <summary>Tells the Silver shops which content is the club's, and what it costs in Gold.</summary>
public static class ClubContentAccess
{
    /// <summary>The first offer that holds the content; if asked for alone, one that holds nothing else.</summary>
    public static ClubOffer? FindOffer(string contentId, bool alone) => string.IsNullOrWhiteSpace(contentId)
        ? null
        : ClubStoreCatalog.GoldOffers.FirstWhere((contentId, alone), static (offer, wanted) =>
            Contains(offer.ContentIds, wanted.contentId) && (!wanted.alone || offer.ContentIds.Length == 1));

    public static ClubOffer? SingleOffer(string contentId) => FindOffer(contentId, alone: true);

    public static bool IsClubItem(string contentId) => FindOffer(contentId, alone: false) != null;

    public static int GoldPrice(string contentId) => SingleOffer(contentId)?.GoldPrice ?? 0;

    /// <summary>False for content that only comes in a bundle.</summary>
    public static bool Listed(string contentId) => !IsClubItem(contentId) || SingleOffer(contentId) != null;

    public static bool Contains(string[] values, string value) => values != null && values.Contains(value);
}
