using Vantor.AI;

namespace Vantor.Data;

/// <summary>One opponent of an authored race.</summary>
public class OpponentEntry
{
    public BotDriverDefinition driver;
    public CarDefinition carOverride;    // none: the driver's own

    public BotDriverDefinition Driver => driver;
    public CarDefinition CarOverride => carOverride;

    public CarDefinition? ResolveCar() => carOverride ?? driver?.PreferredCar;
}

/// <summary>Decides what is under an opponent's bonnet.</summary>
public static class BotCarSetup
{
    /// <summary>A driver's own look and build apply only to their own car.</summary>
    public static bool UsesAuthoredLoadout([NotNullWhen(true)] BotDriverDefinition? driver, CarDefinition? car) =>
        car != null && car.Id == driver?.PreferredCar?.Id;

    public static IReadOnlyList<VehicleUpgradeDefinition> ResolveBuild(
        BotDriverDefinition? driver, CarDefinition car, RaceDifficultyProfile? difficulty)
    {
        if (difficulty != null && car != null) return CarUpgradePlan.For(car).InstalledAt(difficulty.rivalStage);
        if (!UsesAuthoredLoadout(driver, car)) return [];
        if (driver.GeneratedBuild != null) return driver.GeneratedBuild;
        using var scope = BotLoadoutDebug.OpenStore(driver);
        return CarPerformanceStore.GetInstalled(car);
    }
}
