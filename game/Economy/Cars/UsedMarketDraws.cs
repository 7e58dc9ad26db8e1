/*
 * Makes one day's used listings from a single generator seeded by the constructor.
 * GenerateRotation chooses the models and rolls a listing for each. EnsureCheapListing may then
 * rewrite one of those listings in place, with further draws from the same generator. Both
 * therefore depend on the number and order of draws before them, and on lists sorted by ordinal
 * id, so that an index means the same car or wheel each time. DerivedPresentationSeed makes no
 * draw: it hashes the finished listing and has to be worked out again whenever a hashed field
 * changes.
 */
using System.Globalization;

namespace Vantor.Economy;

/// <summary>Makes a day's used cars from one sequence of draws: moving a draw changes every market.</summary>
internal sealed class UsedMarketDraws(int seed)
{
    /// <summary>
    /// The weights add up to 100, so each is a percentage. RollUsedFinish walks them in this order,
    /// so reordering them changes which finish a roll gives.
    /// </summary>
    static readonly (string Id, int Weight)[] UsedFinishWeights =
        [("pearl", 26), ("gloss", 26), ("metallic", 26), ("satin", 10), ("matte", 7), ("candy", 4), ("chrome", 1)];

    /// <summary>
    /// Must stay below the weights: static fields are initialised in the order in which they are
    /// written.
    /// </summary>
    static readonly int UsedFinishTotal = UsedFinishWeights.Sum(finish => finish.Weight);

    readonly Random random = new(seed);

    static EconomySpec.Market Rules => StoryMarket.Rules;
    static IEnumerable<CarDefinition> Models => ContentRegistry.Cars.OrderBy(car => car.Id, StringComparer.Ordinal);

    /// <summary>Picks the place where a listing's photos are taken; never 0.</summary>
    public static int DerivedPresentationSeed(UsedCarListing listing)
    {
        // The invariant culture keeps a decimal comma out of the text, which would give another
        // hash for the same listing.
        string wear = listing.wearSeed.ToString("R", CultureInfo.InvariantCulture);
        // A hash of 0 becomes 1. Condition, price and finish are not hashed.
        return (int)Math.Max(Fnv.Hash32($"{listing.carId}|{wear}|{listing.mileageKm}|{listing.paintColorId}|{listing.wheelId}"), 1);
    }

    /// <summary>Models that have been away for too long come first; wished-for ones are likelier than the rest.</summary>
    public List<UsedCarListing> GenerateRotation(long day, List<string> wishlist, Func<CarDefinition, long> lastListed)
    {
        List<CarDefinition> pool = [.. Models];
        // Never more slots than models, so the loop below always has an unchosen model left to
        // pick.
        int slots = Math.Min(Rules.UsedSlots, pool.Count);
        if (slots <= 0) return [];

        var overdue = pool.Where(car => day - lastListed(car) >= Rules.MaxDaysUnlisted);
        // The longest unlisted come first, and ties keep their id order. If the limit were 5 days,
        // a model last listed on day 3 would be overdue from day 8.
        List<CarDefinition> chosen = [.. overdue.OrderBy(lastListed).Take(slots)];
        while (chosen.Count < slots)
        {
            // Taking the chosen models out before each pick keeps a model from being listed twice.
            pool.RemoveAll(chosen.Contains);
            chosen.Add(Weighted.Pick(pool, car => wishlist.Contains(car.Id) ? Rules.WishlistWeight : 1, random) ?? pool[^1]);
        }

        int find = random.Next(chosen.Count);
        WheelDefinition[] wheels = [.. ContentRegistry.Wheels.OrderBy(wheel => wheel.Id, StringComparer.Ordinal)];
        // The cars are rolled in the order of choice, after the draw for the daily deal.
        List<UsedCarListing> listings = [.. chosen.Select(car => RollListing(car, wheels))];
        listings[find].dailyDeal = true;
        return listings;
    }

    /// <summary>A new player's first market always holds a car that can be saved up for soon.</summary>
    public void EnsureCheapListing(List<UsedCarListing> listings)
    {
        int cap = Rules.FirstMarketMaxCheapestSilver;
        // A cap of zero or less turns the guarantee off, and one listing within the cap already
        // meets it.
        if (cap <= 0 || listings.Exists(listing => StoryMarket.UsedPrice(listing) <= cap)) return;
        if (Models.Where(car => !CarInventory.OwnsModel(car.Id)).MinBy(StoryPricing.DealerPrice) is not { } cheapest) return;
        // The daily deal is never replaced, so a market without another listing stays as it is.
        if (listings.FindAll(listing => !listing.dailyDeal) is not { Count: > 0 } ordinary) return;

        bool FitsUnderCap(UsedCondition state) => StoryMarket.ListingPrice(cheapest, StoryMarket.LowestSharePermille(state)) <= cap;
        // An ordinary listing of the same model is reused before another is overwritten; only the
        // second case makes a draw.
        var target = ordinary.Find(listing => listing.carId == cheapest.Id) ?? ordinary[random.Next(ordinary.Count)];
        target.carId = cheapest.Id;
        // Takes the best condition whose lowest price fits: Clean, then Fair, and Rough if neither
        // does.
        target.condition = new[] { UsedCondition.Clean, UsedCondition.Fair }.FirstOrDefault(FitsUnderCap, UsedCondition.Rough);
        target.priceSharePermille = StoryMarket.LowestSharePermille(target.condition);
        target.mileageKm = RollMileageKm(target.condition);
        // The model and mileage have changed, so the seed is derived again; wear, paint and wheel
        // are kept.
        target.presentationSeed = DerivedPresentationSeed(target);
    }

    static (int Low, int High) MileageRangeKm(UsedCondition condition) => condition switch
    {
        UsedCondition.Rough => (120, 220),    // thousands
        UsedCondition.Fair => (60, 120),
        _ => (15, 60),
    };

    UsedCarListing RollListing(CarDefinition car, WheelDefinition[] wheels)
    {
        // Rolls 0 to 29 give Rough (30%), 30 to 74 Fair (45%) and 75 to 99 Clean (25%).
        var condition = random.Next(100) switch { < 30 => UsedCondition.Rough, < 75 => UsedCondition.Fair, _ => UsedCondition.Clean };
        // The initialisers run in written order, so moving a line that draws changes the results.
        var listing = new UsedCarListing
        {
            carId = car.Id,
            condition = condition,
            wheelId = wheels.Length > 0 ? wheels[random.Next(wheels.Length)].Id : null,
            paintPresetId = RollUsedFinish(car),
            priceSharePermille = StoryMarket.SharePermille(condition, (float)random.NextDouble()),
            mileageKm = RollMileageKm(condition),
            wearSeed = random.Range(0, 1000f),
        };
        // The palette depends on the finish, so the colour can only be drawn once the finish is
        // known.
        var palette = PaintColorCatalog.PaletteFor(listing.paintPresetId);
        listing.paintColorId = palette.Count > 0 ? palette[random.Next(palette.Count)].Id : null;
        listing.presentationSeed = DerivedPresentationSeed(listing);
        return listing;
    }

    string RollUsedFinish(CarDefinition car)
    {
        int roll = random.Next(UsedFinishTotal);
        foreach (var (id, weight) in UsedFinishWeights)
        {
            // A roll of 60 goes to 34 after pearl, 8 after gloss and -18 after metallic, so it
            // gives metallic.
            if ((roll -= weight) < 0) return id;
        }
        return car.StockPaint.Id;
    }

    int RollMileageKm(UsedCondition condition)
    {
        var (low, high) = MileageRangeKm(condition);
        // The upper bound of Next is exclusive, hence the + 1: Rough gives whole thousands from
        // 120,000 to 220,000 km.
        return random.Next(low, high + 1) * 1000;
    }
}
