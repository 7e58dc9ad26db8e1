/*
 * Defines the tiers, features and modes in which device limits are stated, and the record that
 * carries a device's limits and answers whether a feature or mode is allowed.
 */
namespace Vantor.App;

/// <summary>
/// Ordered from weakest to strongest, because rules compare tiers with &lt; and &gt;.
/// </summary>
public enum DevicePerformanceTier { SuperLow, Low, Normal }

[Flags]
public enum DeviceFeature { None = 0, Vhs = 1, QualityMode = 2, SixtyFps = 4, HighEffectDensity = 8, All = 15 }

public enum GraphicsMode { Performance, Quality, SuperPerformance }

/// <summary>The most that this device may be asked for, and why.</summary>
public sealed record DeviceCapabilityResult(DevicePerformanceTier Tier, int MaxFps, float MaxResolutionScale, int MinMipLimit,
    DeviceFeature DisabledFeatures, string RuleId, string Reason, int Risk)
{
    /// <summary>
    /// For several flags at once, one disabled flag is enough to answer false.
    /// </summary>
    public bool Supports(DeviceFeature feature) => (DisabledFeatures & feature) == 0;

    public bool Allows(GraphicsMode mode) => mode switch
    {
        GraphicsMode.Performance => true,
        GraphicsMode.Quality => Tier != DevicePerformanceTier.SuperLow && Supports(DeviceFeature.QualityMode),
        GraphicsMode.SuperPerformance => Tier == DevicePerformanceTier.SuperLow,
        _ => false,
    };
}
