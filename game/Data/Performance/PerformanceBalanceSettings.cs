/*
 * Scales the strength, grip and steering of all cars, and the effect of their upgrades, from one
 * shared asset. The lower-case fields hold raw values, and callers should read the capitalised
 * properties, which limit them on each read. The two stock shares have no such property: ShareAt
 * limits them while it blends them towards full by build progress.
 */
namespace Vantor.Data;

/// <summary>The knobs that tune all cars at once: how strong they are stock, and how much upgrades do.</summary>
public sealed class PerformanceBalanceSettings : Asset
{
    const string ResourcePath = "PerformanceBalanceSettings";

    static PerformanceBalanceSettings? cached;

    /// <summary>
    /// A static constructor runs once, so the handler is added once. Without it, the cached
    /// settings would outlive a reset.
    /// </summary>
    static PerformanceBalanceSettings() => GameLoop.Resetting += () => cached = null;

    public float baseStrength = 1;
    public float baseGrip = 1;
    public float stockPower = 1;    // shares that a car has before any upgrade
    public float stockTopSpeed = 1;
    public float upgradeEffect = 1;
    public float baseSteering = 1;
    public float upgradeSteeringEffect = 1;
    public float upgradeSteeringGripEffect = 1;
    public float upgradeCornerGripEffect = 1;
    public float upgradeDriftEffect = 1;
    public float upgradeYawResponseEffect = 1;
    public float upgradeSteeringLossEffect = 1;

    public float BaseStrength => Maths.Clamp(baseStrength, 0.1f, 2);
    public float BaseGrip => Maths.Clamp(baseGrip, 0.1f, 2);
    public float UpgradeEffect => Maths.Clamp(upgradeEffect, 0, 4);
    public float BaseSteering => Maths.Clamp(baseSteering, 0.25f, 2);
    public float UpgradeSteeringEffect => Effect(upgradeSteeringEffect);
    public float UpgradeSteeringGripEffect => Effect(upgradeSteeringGripEffect);
    public float UpgradeCornerGripEffect => Effect(upgradeCornerGripEffect);
    public float UpgradeDriftEffect => Effect(upgradeDriftEffect);
    public float UpgradeYawResponseEffect => Effect(upgradeYawResponseEffect);
    public float UpgradeSteeringLossEffect => Effect(upgradeSteeringLossEffect);

    /// <summary>
    /// When the asset is absent, the defaults above are used and cached as well, so no new load is
    /// tried before the next reset.
    /// </summary>
    public static PerformanceBalanceSettings LoadDefault() => cached ??= Assets.Load<PerformanceBalanceSettings>(ResourcePath) ?? new();

    public float StockPowerAt(float buildProgress) => ShareAt(stockPower, buildProgress);

    /// <summary>
    /// A car's own share goes first. Zero or less counts as not set, and the shared stockTopSpeed
    /// is used.
    /// </summary>
    public float StockTopSpeedAt(float buildProgress, float carStockShare) =>
        ShareAt(carStockShare > 0 ? carStockShare : stockTopSpeed, buildProgress);

    static float Effect(float scale) => Maths.Clamp(scale, 0, 3);

    /// <summary>
    /// A stock share of 0.6 at half progress gives 0.8. The ceiling of 1 means that progress never
    /// lowers the result.
    /// </summary>
    static float ShareAt(float stockShare, float buildProgress) => Maths.Lerp(Maths.Clamp(stockShare, 0.1f, 1), 1, buildProgress);
}
