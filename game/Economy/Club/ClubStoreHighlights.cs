namespace Vantor.Economy;

/// <summary>An offer that a teaser shows.</summary>
public readonly record struct ClubStoreHighlight(ClubOffer Offer)
{
    public string? Id => Offer?.Id;
    public bool IsValid => Offer != null;

    public static ClubStoreHighlight For(ClubOffer offer) => new(offer);
}

/// <summary>Picks the offers for the menus' teasers: large ones, bundles, and those that the player could buy now.</summary>
public static class ClubStoreHighlights
{
    const int BaseScore = 40;
    const int BundleScore = 20;
    const int AffordableScore = 15;
    const int TileScore = 12;
    const int MostTilesCounted = 8;

    public static List<ClubStoreHighlight> MostInteresting(int max) =>
    [
        .. ClubStoreCatalog.GoldOffers
            .Where(offer => offer is { Visible: true, Kind: not ClubOfferKind.FreeClaim })
            .OrderByDescending(Score)
            .Take(max)
            .Select(ClubStoreHighlight.For),
    ];

    public static int Score(ClubOffer offer) => BaseScore
        + RewardWeight(offer.Rewards.Length)
        + (offer.Kind == ClubOfferKind.Bundle ? BundleScore : 0)
        + (ClubEconomy.CanAfford(offer.GoldPrice) ? AffordableScore : 0);

    public static int RewardWeight(int rewardCount) => Math.Min(rewardCount, MostTilesCounted) * TileScore;
}
