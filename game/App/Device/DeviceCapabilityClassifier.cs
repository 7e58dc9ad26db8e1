/*
 * Turns facts about a device into a tier and a set of ceilings. Classify scores the risk of a
 * phone, lets the first matching database rule force the tier and add limits, then takes away the
 * features that need modern graphics if the hardware falls short. Tighten also serves the server's
 * rules, which pass remote as true and are laid over a finished result one after another.
 */
namespace Vantor.App;

/// <summary>Works out a device's limits from its facts and the rules.</summary>
public static class DeviceCapabilityClassifier
{
    public const string Heuristic = "heuristic";

    const DeviceFeature NeedsModernGraphics = DeviceFeature.Vhs | DeviceFeature.QualityMode;

    /// <summary>
    /// Prefixes in the database must be written in this form, since Family compares exactly: "Chip
    /// (TM) 6-10" becomes "chip610".
    /// </summary>
    public static string NormalizeGpu(string name) =>
        string.Concat((name ?? "").Replace("(TM)", "").Replace("(tm)", "").Where(char.IsLetterOrDigit)).ToLowerInvariant();

    public static bool Family(string gpu, string[] prefixes) =>
        prefixes?.Any(prefix => !string.IsNullOrEmpty(prefix) && gpu.StartsWith(prefix, StringComparison.Ordinal)) == true;

    public static DeviceCapabilityResult ForTier(DevicePerformanceTier tier, string id, string reason, int risk) =>
        tier == DevicePerformanceTier.SuperLow
            ? new(tier, 30, 0.75f, 1, NeedsModernGraphics | DeviceFeature.SixtyFps, id, reason, risk)
            : new(tier, 60, 1f, 0, DeviceFeature.None, id, reason, risk);

    public static DeviceCapabilityResult Classify(DeviceFacts facts, DeviceCompatibilityDatabase database)
    {
        int risk = facts.IsPhone ? RiskOf(facts, database) : 0;
        var tier = risk switch { >= 4 => DevicePerformanceTier.SuperLow, >= 2 => DevicePerformanceTier.Low, _ => DevicePerformanceTier.Normal };
        // The first match wins and later ones are ignored, so the order of the rules in the
        // database matters.
        DeviceCompatibilityRule? rule = Array.Find(database.rules, rule => rule?.Matches(facts) == true);
        DeviceCapabilityResult result =
            ForTier(rule is { forceTier: true } ? rule.tier : tier, rule?.id ?? Heuristic, rule?.reason ?? $"Conservative risk score {risk}", risk);
        // A forced tier is already in the result by now, so this adds just the rule's own numbers
        // and features.
        if (rule != null) result = Tighten(result, rule, remote: false);

        if (facts is { RenderTextures: true, ShaderLevel: >= 30, Api: not null, MaxTextureSize: >= 2048 }) return result;
        return result with
        {
            DisabledFeatures = result.DisabledFeatures | NeedsModernGraphics,
            Reason = result.Reason + "; required graphics capability unavailable",
        };
    }

    /// <summary>Lays a rule's limits over a result; it never loosens one.</summary>
    public static DeviceCapabilityResult Tighten(DeviceCapabilityResult current, DeviceCompatibilityRule rule, bool remote)
    {
        DeviceCapabilityResult ofTier = ForTier(remote && rule.forceTier && rule.tier < current.Tier ? rule.tier : current.Tier, "", "", 0);
        DeviceFeature disabled = current.DisabledFeatures | rule.disabledFeatures | ofTier.DisabledFeatures;
        // With no SixtyFps flag, 60 under a rule of 45 gives 45, and the flag is added below. If
        // the flag is already set here, the cap is 30.
        int fps = Math.Min(Math.Min(current.MaxFps, rule.maxFps), disabled.HasFlag(DeviceFeature.SixtyFps) ? 30 : ofTier.MaxFps);
        return current with
        {
            Tier = ofTier.Tier,
            MaxFps = fps,
            DisabledFeatures = fps < 60 ? disabled | DeviceFeature.SixtyFps : disabled,
            MaxResolutionScale = Math.Min(Math.Min(current.MaxResolutionScale, ofTier.MaxResolutionScale), rule.maxResolutionScale),
            MinMipLimit = Math.Max(Math.Max(current.MinMipLimit, ofTier.MinMipLimit), rule.minMipLimit),
            RuleId = remote ? $"{current.RuleId}+{rule.id}" : current.RuleId,
            Reason = remote ? $"{current.Reason}; {rule.reason}" : current.Reason,
        };
    }

    static int RiskOf(DeviceFacts facts, DeviceCompatibilityDatabase database)
    {
        string gpu = NormalizeGpu(facts.Gpu);
        // A phone with 3000 MB, a chip in the low list and 4 cores scores 2 + 1 + 1 = 4, which is
        // SuperLow. Unknown memory or core counts of 0 add nothing.
        return (facts is { Platform: DeviceFacts.Android, AndroidLowRam: true } ? 4 : 0)
            + facts.MemoryMb switch { <= 0 => 0, <= 2300 => 4, <= 3300 => 2, _ => 0 }
            + (Family(gpu, database.veryLowGpuPrefixes) ? 3 : Family(gpu, database.lowGpuPrefixes) ? 1 : 0)
            + (facts.CpuCount is >= 1 and <= 4 ? 1 : 0);
    }
}
