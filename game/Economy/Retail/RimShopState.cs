namespace Vantor.Economy;

/// <summary>The rim shop's section of the save: today's shelves and what stood on them before.</summary>
public sealed class RimShopState
{
    public const int CurrentConfigVersion = 2;

    public int shopDay = int.MinValue;    // until a first stock is built
    public List<RimShopStockEntry> currentStock = [];
    public List<RimShopHistoryEntry> history = [];
    public List<string> favoriteRimIds = [];
    public int daysSinceFavoriteAppeared;
    public int shopConfigVersion = CurrentConfigVersion;

    internal void Normalize()
    {
        currentStock ??= [];
        history ??= [];
        favoriteRimIds ??= [];
    }
}

/// <summary>A rim on a shelf.</summary>
public sealed class RimShopStockEntry
{
    public string rimId;
    public int ageDays;
    public int shelfIndex;
    public int slotIndex;
}

/// <summary>When, and how often, a rim has been in stock.</summary>
public sealed class RimShopHistoryEntry
{
    public string rimId;
    public int lastShownDay;
    public int timesShown;
}
