/*
 * Works out the device's limits on first use and keeps them until the game loop resets. Current
 * collects the facts if nobody has supplied them, the classifier applies the bundled rules, and
 * the cached server limits are laid over that. Tier, MaxFps, Supports and ReasonFor go through
 * Current, so asking them starts the work if needed, whereas Facts is just what the last
 * initialization stored.
 */
using Vantor.Rendering;

namespace Vantor.App;

/// <summary>The one place to ask what this device may do. The answer holds for the whole launch.</summary>
public static class DeviceCapabilityService
{
    static DeviceCapabilityResult? current;

    static DeviceCapabilityService() => GameLoop.Resetting += () => current = null;

    /// <summary>
    /// Reading it does not initialize anything; before that it holds the struct's default, with
    /// zeros and null texts.
    /// </summary>
    public static DeviceFacts Facts { get; private set; }
    public static DevicePerformanceTier Tier => Current.Tier;
    public static int MaxFps => Current.MaxFps;

    public static DeviceCapabilityResult Current
    {
        get
        {
            Initialize();
            return current!;
        }
    }

    public static bool Supports(DeviceFeature feature) => Current.Supports(feature);

    public static string ReasonFor(DeviceFeature feature) => Supports(feature) ? "Supported" : Current.Reason;

    public static void Initialize()
    {
        if (current == null) Initialize(DeviceFacts.Collect());
    }

    public static void Initialize(DeviceFacts facts)
    {
        Facts = facts;
        // Facts must be stored first, because BuiltInLimits reads them. The log line below must
        // come after current is set, or Tier would start the initialization again.
        current = DeviceGraphicsOverrides.ApplyCached(facts, BuiltInLimits());
        Log.Info($"[DeviceCaps] {facts.Model} / {facts.Gpu} / {facts.Api} -> {Tier}; {MaxFps}fps; x{current.MaxResolutionScale:0.00}; "
            + $"VHS={Supports(DeviceFeature.Vhs)}; rule={current.RuleId}");
    }

    public static string Describe()
    {
        EffectiveGraphicsProfile profile = GraphicsProfileController.Current;
        return $"[DeviceGfx] Model={Facts.Model}; OS={Facts.OperatingSystem}; GPU={Facts.Gpu}; API={Facts.Api} ({Facts.ApiVersion}); "
            + $"RAM={Facts.MemoryMb}MB; CPU={Facts.CpuCount}; shader={Facts.ShaderLevel}; texture={Facts.MaxTextureSize}\n"
            + $"Tier={Tier}; risk={Current.Risk}; requested={GraphicsProfileController.RequestedMode}; effective={profile.Mode}; "
            + $"FPS={PerformanceController.EffectiveFrameRate}/{MaxFps}; resolution=x{profile.ResolutionScale:0.00}; mip={profile.MipLimit}; "
            + $"effects={profile.EffectDensity:0.00}; disabled={Current.DisabledFeatures}; rule={Current.RuleId}; reason={Current.Reason}; "
            + $"VHS renderer={VhsEffect.RendererPresent}";
    }

    static DeviceCapabilityResult BuiltInLimits()
    {
        try
        {
            return DeviceCapabilityClassifier.Classify(Facts, DeviceCompatibilityDatabase.Load());
        }
        catch (InvalidOperationException exception)
        {
            Log.Error($"[DeviceCaps] {exception.Message} Using conservative safety fallback.");
            // Without a usable database the weakest tier is assumed, even on a strong device;
            // cached limits are still laid over it.
            return DeviceCapabilityClassifier.ForTier(DevicePerformanceTier.SuperLow, "database_unavailable", "Bundled database unavailable", 0);
        }
    }
}
