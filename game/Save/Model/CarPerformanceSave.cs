namespace Vantor.Save;

/// <summary>The upgrades bought for every car.</summary>
public sealed class CarPerformanceSave
{
    public List<CarPerformanceEntry> cars = [];

    internal void Normalize()
    {
        foreach (var entry in cars ??= []) entry?.purchasedIds ??= [];
    }
}

/// <summary>The build kept under one loadout key.</summary>
public sealed class CarPerformanceEntry
{
    public string carId;    // a loadout key, so not always a car's id
    public List<string> purchasedIds = [];
    public string inductionPath;    // by name; anything else means the factory's
}
