namespace Vantor.Data;

/// <summary>One car's balance when stock and when fully built.</summary>
public sealed class CarBalanceOverlayEntry
{
    public string carId;
    public CarBalanceMultipliers stock = new();
    public CarBalanceMultipliers fullSpec = new();
}

/// <summary>Per-car balance that moves from its stock values to its full ones as the build grows.</summary>
public sealed class CarBalanceOverlaySettings : Asset
{
    static readonly KeptAsset<CarBalanceOverlaySettings> Kept = new("CarBalanceOverlaySettings");

    public bool enabled = true;
    public List<CarBalanceOverlayEntry> cars = [];

    public bool Enabled => enabled;
    public IReadOnlyList<CarBalanceOverlayEntry> Cars => cars;

    public static CarBalanceOverlaySettings? LoadDefault() => Kept.Load();

    /// <summary>The share of the car's full build that is installed, on whichever path its engine is.</summary>
    public static float BuildProgress(CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed)
    {
        if (car == null || installed is not { Count: > 0 }) return 0;
        var plan = CarUpgradePlan.For(car);
        var fullBuild = plan.FullBuild(plan.PathOf(installed));
        var installedIds = VehicleUpgradeResolver.IdsOf(installed);
        return fullBuild.Count == 0 ? 0 : fullBuild.Count(part => installedIds.Contains(part.Id)) / (float)fullBuild.Count;
    }

    public CarBalanceMultipliers Resolve(string? carId, float buildProgress)
    {
        bool applies = enabled && !string.IsNullOrWhiteSpace(carId);
        var entry = applies ? cars?.Find(car => Ids.SameIgnoringCase(car?.carId, carId)) : null;
        return CarBalanceMultipliers.Lerp(entry?.stock, entry?.fullSpec, buildProgress);
    }
}
