/*
 * Deals the used cars of each day and stores them in the save. EnsureUsedRotation runs on every
 * read of UsedListings and deals only for a new day, an empty list or a damaged one; RefreshUsed
 * deals again on request. Both take their seed from the day and the refresh count, and finish in
 * PutOnSale, which saves and then raises MarketRotated.
 */
using Vantor.Story;

namespace Vantor.Economy;

public static partial class StoryMarket
{
    const int RefreshSeedStep = 40503;

    public static bool CanRefreshUsed => AdRewards.Offered(AdPlacement.MarketRefresh);

    /// <summary>Deals the day's listings, unless they are there already.</summary>
    public static void EnsureUsedRotation()
    {
        long today = StoryClock.DayIndex;
        // One listing that is null or has no price share is enough to have the whole day dealt
        // again.
        var listings = Data.usedMarket;
        if (Data.usedMarketDay == today && listings.Count > 0 && listings.TrueForAll(static listing => listing?.priceSharePermille > 0))
            return;

        if (Data.marketStartDay < 0) Data.marketStartDay = today;
        // Whoever has bought them all finds others, and no second find of the day.
        bool soldOut = Data.usedMarketDay == today && listings.Count == 0;
        // Has to come after soldOut, which compares the day stored before.
        Data.usedMarketDay = today;
        // Counting up changes the seed, so a sold-out market does not get the same cars again. A
        // new day starts at 0.
        Data.usedMarketRefreshes = soldOut ? Data.usedMarketRefreshes + 1 : 0;
        var draws = new UsedMarketDraws(RotationSeed(today));
        var dealt = draws.GenerateRotation(today, Data.marketWishlist, LastListedDay);
        foreach (var listing in dealt) listing.dailyDeal &= !soldOut;
        if (StorySave.HasProfile && !Data.firstMarketCheapCarChecked)
        {
            Data.firstMarketCheapCarChecked = true;
            draws.EnsureCheapListing(dealt);
        }
        PutOnSale(dealt, today);
    }

    /// <summary>Deals the day again around today's find.</summary>
    public static void RefreshUsed()
    {
        // Reading the find also deals today's listings if that is still to be done, so the count
        // below rises from today's value.
        var find = DailyDealListing;
        long today = StoryClock.DayIndex;
        Data.usedMarketRefreshes++;
        var draws = new UsedMarketDraws(RotationSeed(today));
        var dealt = draws.GenerateRotation(today, Data.marketWishlist, LastListedDay);
        // The find goes back in at the front, so another car of its model would show twice.
        dealt.RemoveAll(listing => listing.carId == find?.carId);
        foreach (var listing in dealt) listing.dailyDeal = false;
        if (find != null) dealt.Insert(0, find);
        // Cut after the insert: with 4 slots, the find and 4 dealt cars leave the find and the
        // first 3.
        PutOnSale(dealt.Take(Rules.UsedSlots), today);
    }

    /// <summary>
    /// At 0 refreshes the second term is 0 and the day alone decides the seed.
    /// </summary>
    static int RotationSeed(long day) =>
        (int)(((uint)day * 0x9E3779B1) ^ 0x5F3759DF) ^ (Data.usedMarketRefreshes * RefreshSeedStep);

    static void PutOnSale(IEnumerable<UsedCarListing> listings, long today)
    {
        Data.usedMarket.Clear();
        Data.usedMarket.AddRange(listings);
        // Recorded only after dealing, so the draw still saw when each model was last listed
        // before.
        foreach (var listing in Data.usedMarket) RecordListed(listing.carId, today);
        StorySave.Save();
        MarketRotated.Raise();
    }

    static MarketListedDay? ListedEntry(string carId) => Data.marketLastListed.Find(entry => entry?.carId == carId);

    /// <summary>
    /// A model never listed counts from the day the market opened for this player.
    /// </summary>
    static long LastListedDay(CarDefinition car) => ListedEntry(car.Id)?.day ?? Data.marketStartDay;

    static void RecordListed(string carId, long day)
    {
        if (ListedEntry(carId) is { } entry) entry.day = day;
        else Data.marketLastListed.Add(new() { carId = carId, day = day });
    }
}
