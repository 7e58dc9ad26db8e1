/*
 * Loads the store's catalogue on first use, keeps it, and serves its lists to the rest of the club
 * code. A missing asset or a null list is read as an empty list, so callers can loop without a
 * check.
 */
namespace Vantor.Economy;

/// <summary>The authored offers and gifts of the club store.</summary>
public sealed class ClubStoreCatalogAsset : Asset
{
    public List<ClubOffer> goldOffers = [];
    public List<ClubGift> gifts = [];

    public IReadOnlyList<ClubOffer> GoldOffers => goldOffers ??= [];
    public IReadOnlyList<ClubGift> Gifts => gifts ??= [];
}

/// <summary>Finds the club store's offers and gifts. Without its catalogue the store is empty.</summary>
public static class ClubStoreCatalog
{
    const string ResourcePath = "Monetization/ClubStoreCatalog";

    static ClubStoreCatalogAsset? cached;
    static bool reportedMissing;

    /// <summary>
    /// Forgets the asset and the reported error on a reset, so the next access loads afresh and may
    /// report again.
    /// </summary>
    static ClubStoreCatalog() => GameLoop.Resetting += static () => (cached, reportedMissing) = (null, false);

    public static ClubStoreCatalogAsset? Asset
    {
        get
        {
            // While nothing is cached, each access tries to load again; the flag only limits the
            // error to one report.
            if ((cached ??= Assets.Load<ClubStoreCatalogAsset>(ResourcePath)) != null || reportedMissing) return cached;
            reportedMissing = true;
            Log.Error($"Club Store catalog is missing at {ResourcePath}. The store is disabled.");
            return null;
        }
    }

    public static IReadOnlyList<ClubOffer> GoldOffers => Asset?.GoldOffers ?? [];
    public static IReadOnlyList<ClubGift> Gifts => Asset?.Gifts ?? [];

    public static ClubOffer? FindOffer(string id) => GoldOffers.FirstWhere(id, static (offer, wanted) => offer.Id == wanted);
}
