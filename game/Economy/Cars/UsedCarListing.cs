namespace Vantor.Economy;

public enum UsedCondition { Rough, Fair, Clean }

/// <summary>A car on today's used market.</summary>
public sealed class UsedCarListing
{
    public string carId;
    public UsedCondition condition;
    public int priceSharePermille;    // of the dealer's price
    public int mileageKm;
    public float wearSeed;
    public bool dailyDeal;
    public string? paintColorId;
    public string paintPresetId;
    public string? wheelId;
    public int presentationSeed;
}

/// <summary>The story day on which a model was last on the used market.</summary>
public sealed class MarketListedDay
{
    public string carId;
    public long day;
}
