/*
 * Keeps the rim shop's daily stock and the player's favourites in the save. Public questions about
 * stock and favourites go through State, which cleans a newly loaded section once, restocks it
 * when the shop day has moved on, and only then hands it out. The choice of rims is left to
 * RimStockBuilder, which writes into the same state object. Reading the stock can therefore change
 * the save and request a commit.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The rim shop's twelve rims of the day. The first question after four in the morning restocks the shelves.</summary>
public static class RimShopService
{
    public const int DisplayCount = 12;
    public const int CarryoverCount = 4;
    public const int CooldownDays = 7;
    public const int MinimumCategories = 6;
    public const int NormalCategoryCap = 2;
    public const int RelaxedCategoryCap = 3;
    public const int FavoriteDroughtDays = 3;

    static readonly TimeSpan OpeningTime = TimeSpan.FromHours(4);

    static readonly HashSet<string> DeletedIds = new(StringComparer.OrdinalIgnoreCase)
    {
        "wheel9", "wheel13", "wheel16", "wheel24", "wheel26", "wheel27", "wheel29", "wheel34",
        "wheel35", "wheel36", "wheel40", "wheel63", "wheel80", "wheel87", "wheel94", "wheel100",
    };

    /// <summary>
    /// The state object that was cleaned last, compared by reference. When the save data holds
    /// another object, EnsureLoaded sees the difference and cleans that one too.
    /// </summary>
    static RimShopState? sanitized;

    /// <summary>Every rim that can be looked at, by category and name.</summary>
    public static WheelDefinition[] Catalog => [.. ContentRegistry.Wheels.Where(IsSurvivingCatalogRim).OrderBy(wheel => wheel.Category)];

    /// <summary>
    /// Cleaning comes before the refresh, so that entries it removes leave the stock short and
    /// bring on a new one in the same read.
    /// </summary>
    public static RimShopState State
    {
        get
        {
            var state = EnsureLoaded();
            RefreshIfNeeded(state, StoryClock.LocalNow);
            return state;
        }
    }

    public static IReadOnlyList<RimShopStockEntry> CurrentStock => State.currentStock;

    /// <summary>
    /// Ids that the registry does not know give null, and OfType drops them, so this list can be
    /// shorter than CurrentStock.
    /// </summary>
    public static List<WheelDefinition> CurrentStockDefinitions =>
        [.. CurrentStock.Select(entry => ContentRegistry.GetWheelById(entry.rimId)).OfType<WheelDefinition>()];

    public static DateTime NextRefreshLocal => CurrentShopDayStart(StoryClock.LocalNow).AddDays(1);
    public static TimeSpan TimeUntilRefresh => NextRefreshLocal - StoryClock.LocalNow;

    public static bool IsInStock(string rimId) => EntryOf(rimId) != null;

    /// <summary>On the shelf today, and not left over from the last stock.</summary>
    public static bool IsNewStock(string rimId) => EntryOf(rimId) is { ageDays: 0 };

    public static bool IsFavorite(string rimId) => IsFavoriteIn(State, rimId);

    /// <summary>True when the rim is a favourite afterwards.</summary>
    public static bool ToggleFavorite(string rimId)
    {
        if (string.IsNullOrWhiteSpace(rimId)) return false;
        var favorites = State.favoriteRimIds;
        // Toggles the spelling already stored, if there is one. With "wheel5" saved, "WHEEL5"
        // removes it instead of adding a second favourite.
        bool favorite = favorites.Toggle(favorites.FirstWhere(rimId, Ids.SameIgnoringCase) ?? rimId);
        Save();
        return favorite;
    }

    public static bool IsDeletedId(string id) => id != null && DeletedIds.Contains(id);

    public static void Save() => SaveCoordinator.RequestCommit(SaveReason.RimShop);

    /// <summary>
    /// Takes the state as an argument because RimStockBuilder calls it during a restock. Going
    /// through State there would start the refresh again, as shopDay is not yet set.
    /// </summary>
    internal static bool IsFavoriteIn(RimShopState state, string id) => state.favoriteRimIds.FirstWhere(id, Ids.SameIgnoringCase) != null;

    /// <summary>
    /// Decides what may enter the daily stock, which is stricter than the catalog: a rim also needs
    /// a model, the rotation flag, no unlock requirement, and must not be a club item.
    /// </summary>
    internal static bool IsEligibleNow(WheelDefinition wheel) => IsSurvivingCatalogRim(wheel)
        && wheel is { HasTemplate: true, RotatingStockEligible: true, UnlockRequirement: <= 0 }
        && !ClubContentAccess.IsClubItem(wheel.Id);

    static bool IsSurvivingCatalogRim(WheelDefinition wheel) =>
        wheel != null && !IsDeletedId(wheel.Id) && !ContentRegistry.IsDefaultWheel(wheel);

    static RimShopStockEntry? EntryOf(string rimId) =>
        CurrentStock.FirstWhere(rimId, static (entry, id) => Ids.SameIgnoringCase(entry.rimId, id));

    /// <summary>
    /// Shifting by four hours puts the small hours into the day before: 03:30 on the 10th gives
    /// 04:00 on the 9th, while 04:00 on the 10th gives itself.
    /// </summary>
    static DateTime CurrentShopDayStart(DateTime localNow) => (localNow - OpeningTime).Date + OpeningTime;

    static int DayNumber(DateTime shopDayStart) => (shopDayStart.Date - DateTime.UnixEpoch).Days;

    static RimShopState EnsureLoaded()
    {
        var state = SaveCoordinator.Data.rimShop;
        if (state != sanitized) Sanitize(sanitized = state);
        return state;
    }

    // A stock of a later day stays: setting the clock back restocks nothing.
    static void RefreshIfNeeded(RimShopState state, DateTime localNow)
    {
        int day = DayNumber(CurrentShopDayStart(localNow));
        // A new save starts at int.MinValue, below any real day, so its first read builds a stock.
        if (state.shopDay >= day && state.currentStock.Count == DisplayCount) return;
        new RimStockBuilder(day, state).Generate();
        Save();
    }

    static void Sanitize(RimShopState state)
    {
        static bool IsGone(string? id) => string.IsNullOrWhiteSpace(id) || IsDeletedId(id);

        state.favoriteRimIds.RemoveAll(IsGone);
        state.currentStock.RemoveAll(entry => entry == null || IsGone(entry.rimId) || ClubContentAccess.IsClubItem(entry.rimId));
        // Stock from another config version is thrown away and rebuilt by the refresh that
        // follows. Favourites and history stay.
        if (state.shopConfigVersion != RimShopState.CurrentConfigVersion) state.currentStock.Clear();
        state.shopConfigVersion = RimShopState.CurrentConfigVersion;
    }
}
