/*
 * Chooses the day's rims and writes them into the given RimShopState. Generate carries over some
 * rims, may force a favourite, fills the remaining places in ever looser passes, then shelves the
 * result and updates the history. Select moves a rim from candidates to selected, so none is
 * chosen twice. The random numbers come from one generator seeded by the day, and the order of the
 * steps decides which numbers each step gets. An instance is good for one call of Generate, since
 * its lists are used up.
 */
using static Vantor.Economy.RimShopService;

namespace Vantor.Economy;

/// <summary>Stocks the rim shop for one day: a few of yesterday's new rims, then a varied choice of those not seen lately.</summary>
internal sealed class RimStockBuilder(int day, RimShopState state)
{
    const int ShelfSize = 6;
    const int PatternSalt = 0x51F15E;
    const float FavoriteWeight = 3;

    // The six of a shelf's nine places that are used.
    static readonly int[][] SlotPatterns = [[0, 1, 3, 4, 6, 8], [0, 2, 3, 5, 6, 8], [1, 2, 4, 5, 7, 8]];

    readonly Random random = new(StableSeed(day));
    readonly List<WheelDefinition> selected = [];
    readonly List<WheelDefinition> candidates = [.. ContentRegistry.Wheels.Where(IsEligibleNow)];

    /// <summary>
    /// CarryOver must read the old stock before Shelve clears it. The carried rims are selected
    /// first, so everything after the first carried.Count entries is fresh, a forced favourite
    /// included.
    /// </summary>
    public void Generate()
    {
        var carried = CarryOver();
        carried.ForEach(Select);
        if (state.daysSinceFavoriteAppeared >= FavoriteDroughtDays) ForceFavorite();

        // Each pass gives up one rule when places are still empty: first the cooldown, then the
        // cap of two for each category, then the cap of three.
        Fill(NormalCategoryCap, OffCooldown);
        Fill(NormalCategoryCap, Oldest);
        Fill(RelaxedCategoryCap, Oldest);
        Fill(int.MaxValue, Oldest);
        Shelve(carried, fresh: selected[carried.Count..]);

        bool showsFavorite = state.currentStock.Exists(entry => IsFavoriteIn(state, entry.rimId));
        // Counts stocks built without a favourite; Amounts.Sum does the adding here, as it does
        // for timesShown.
        state.daysSinceFavoriteAppeared = showsFavorite ? 0 : Amounts.Sum(state.daysSinceFavoriteAppeared, 1);
        state.shopDay = day;
        foreach (var entry in state.currentStock) RecordShown(entry.rimId);
    }

    static int StableSeed(int day) => day * 31 + 16339;

    static int CategoriesOf(IEnumerable<WheelDefinition> rims) => rims.DistinctBy(rim => rim.Category).Count();

    List<WheelDefinition> CarryOver()
    {
        // Only rims that were new in the last stock qualify. A carried rim gets age 1 and so
        // cannot be carried a second time.
        var arrivals = state.currentStock.Where(entry => entry.ageDays == 0).Select(entry => ContentRegistry.GetWheelById(entry.rimId));
        List<WheelDefinition> rims = [.. arrivals.OfType<WheelDefinition>().Where(IsEligibleNow).Distinct()];
        // A Fisher-Yates shuffle, so that the first four are a random choice and not the first
        // four places of the shelf.
        for (int index = rims.Count - 1; index > 0; index--)
        {
            int other = random.Next(index + 1);
            (rims[index], rims[other]) = (rims[other], rims[index]);
        }
        return [.. rims.Take(CarryoverCount)];
    }

    void ForceFavorite()
    {
        var favorites = candidates.Where(rim => IsFavoriteIn(state, rim.Id));
        // A favourite that has never been shown sorts first, with int.MinValue as its day; ids
        // settle ties. Neither the cooldown nor a category cap applies here.
        if (favorites.OrderBy(LastShown).ThenBy(rim => rim.Id).FirstOrDefault() is { } longestMissed) Select(longestMissed);
    }

    void Fill(int categoryCap, Func<List<WheelDefinition>, List<WheelDefinition>> narrow)
    {
        if (selected.Count >= DisplayCount) return;
        // The category limits hold only if the rims with imported metadata span at least six
        // categories; otherwise HasRoom is not asked at all.
        bool categoriesKnown = CategoriesOf(candidates.Concat(selected).Where(rim => rim.V9MetadataImported)) >= MinimumCategories;
        // Steelies stay at one rim, even in the last pass, where the other categories have no cap.
        bool HasRoom(WheelDefinition rim) => SelectedLike(rim) < (rim.Category == RimCategory.Steelies ? 1 : categoryCap);

        while (selected.Count < DisplayCount)
        {
            if (narrow(candidates.FindAll(rim => !categoriesKnown || HasRoom(rim))) is not { Count: > 0 } pool) return;
            Select(Weighted.Pick(pool, WeightOf, random) ?? pool[^1]);
        }
        if (categoriesKnown && CategoriesOf(selected) < MinimumCategories)
            Log.Warning("[Rim Shop] Catalog metadata cannot satisfy the six-category stock target.");
    }

    /// <summary>
    /// A rim last shown on day 12 is free again on day 20, as 8 &gt; 7, but not on day 19. The cast
    /// to long matters for rims never shown, where subtracting int.MinValue would overflow an int.
    /// </summary>
    List<WheelDefinition> OffCooldown(List<WheelDefinition> pool) => pool.FindAll(rim => (long)day - LastShown(rim) > CooldownDays);

    /// <summary>
    /// Keeps only the rims that share the earliest last day, with those never shown ahead of all
    /// others. An empty pool gives an empty list, which ends the pass.
    /// </summary>
    List<WheelDefinition> Oldest(List<WheelDefinition> pool) => pool.GroupBy(LastShown).MinBy(group => group.Key)?.ToList() ?? [];

    float WeightOf(WheelDefinition rim)
    {
        // Gives 1.25 for a category not yet selected, 1.125 with one such rim and 1 from two on.
        // An unseen favourite of a new category thus weighs 3 * 1.25 = 3.75.
        float novelty = 1.25f - 0.25f * Maths.Clamp01(0.5f * SelectedLike(rim));
        float familiarity = 1 + 0.04f * (HistoryOf(rim.Id)?.timesShown ?? 0);
        return (IsFavoriteIn(state, rim.Id) ? FavoriteWeight : 1) * novelty / familiarity;
    }

    void Select(WheelDefinition rim)
    {
        selected.Add(rim);
        candidates.Remove(rim);
    }

    void Shelve(List<WheelDefinition> carried, List<WheelDefinition> fresh)
    {
        // Clearing the sign bit keeps the remainder from being negative, which would be no valid
        // index.
        int first = (StableSeed(day ^ PatternSalt) & int.MaxValue) % SlotPatterns.Length;
        // Steps on by 1 or 2 among three patterns, so the two shelves never share one.
        int second = (first + 1 + random.Next(SlotPatterns.Length - 1)) % SlotPatterns.Length;
        state.currentStock.Clear();
        AddShelf(shelf: 0, SlotPatterns[first], fresh, carriedCount: 0);
        // With 4 carried and 8 fresh rims, the first shelf takes 6 fresh ones and this one the 4
        // carried and the last 2. The carried must lead, because AddShelf tells their age by
        // position.
        AddShelf(shelf: 1, SlotPatterns[second], [.. carried, .. fresh.Skip(ShelfSize)], carried.Count);
    }

    void AddShelf(int shelf, int[] pattern, List<WheelDefinition> rims, int carriedCount)
    {
        for (int index = 0; index < Math.Min(rims.Count, pattern.Length); index++)
        {
            int ageDays = index < carriedCount ? 1 : 0;
            state.currentStock.Add(new() { rimId = rims[index].Id, ageDays = ageDays, shelfIndex = shelf, slotIndex = pattern[index] });
        }
    }

    void RecordShown(string rimId)
    {
        var entry = HistoryOf(rimId);
        if (entry == null) state.history.Add(entry = new() { rimId = rimId });
        // Carried rims are recorded as well, so their cooldown runs from the last day on the
        // shelf.
        entry.lastShownDay = day;
        entry.timesShown = Amounts.Sum(entry.timesShown, 1);
    }

    int SelectedLike(WheelDefinition rim) => selected.Count(other => other.Category == rim.Category);

    int LastShown(WheelDefinition rim) => HistoryOf(rim.Id)?.lastShownDay ?? int.MinValue;

    RimShopHistoryEntry? HistoryOf(string rimId) => state.history.Find(entry => Ids.SameIgnoringCase(entry?.rimId, rimId));
}
