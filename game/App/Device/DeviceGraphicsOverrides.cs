/*
 * Checks rules sent by the server and lays them over the device's limits in two steps, one launch
 * apart. CacheForNextLaunch tests the server's text against the current limits and stores the
 * outcome as a single rule in the preferences; at the next start ApplyCached reads that rule back
 * and tightens the built-in result with it. Both go through TryApply, so the stored text has to
 * pass the same checks as the server's.
 */
using System.Text.Json;

namespace Vantor.App;

/// <summary>Limits that the server sends for devices that turned out weaker than thought. They only lower, and from the next launch.</summary>
public static class DeviceGraphicsOverrides
{
    public const string RemoteKey = "device_graphics_overrides_v1", CacheKey = "settings_device_graphics_overrides_v1";

    const int LongestText = 32_768, MostRules = 64;

    public static DeviceCapabilityResult ApplyCached(DeviceFacts facts, DeviceCapabilityResult baseline)
    {
        if (!TryApply(Preferences.GetString(CacheKey), facts, baseline, out DeviceCapabilityResult result, out string? error))
            Log.Warning("[DeviceCaps] Cached override rejected: " + error);
        return result;
    }

    /// <summary>All of the text's rules apply, or none.</summary>
    public static bool TryApply(string json, DeviceFacts facts, DeviceCapabilityResult baseline, out DeviceCapabilityResult result,
        out string? error)
    {
        error = Read(json, out DeviceCompatibilityRule[] rules);
        DeviceCompatibilityRule[] matching = error == null ? Array.FindAll(rules, rule => rule.Matches(facts)) : [];
        // Each rule is measured against the baseline, not against what earlier rules made of it,
        // so the order of the rules cannot cause a refusal.
        if (matching.Any(rule => Raises(rule, baseline))) error = "Rule attempts to raise bundled or cached ceilings";
        result = error != null ? baseline : matching.Aggregate(baseline, (so, rule) => DeviceCapabilityClassifier.Tighten(so, rule, remote: true));
        return error == null;
    }

    /// <summary>Takes the server's values, once they have come.</summary>
    public static void CacheForNextLaunch(IReadOnlyDictionary<string, string> remoteValues)
    {
        if (remoteValues.GetValueOrDefault(RemoteKey) is not { Length: > 0 } json) return;
        // Current comes first: asking for it fills Facts, if that has not happened yet.
        DeviceCapabilityResult baseline = DeviceCapabilityService.Current;
        DeviceFacts facts = DeviceCapabilityService.Facts;
        if (!TryApply(json, facts, baseline, out DeviceCapabilityResult result, out string? error))
        {
            Log.Warning("[DeviceCaps] Remote downgrade rejected: " + error);
            return;
        }
        // Off a phone nothing is stored: a rule for such a platform would fail IsAcceptable when
        // read back.
        if (!facts.IsPhone) return;

        var rule = new DeviceCompatibilityRule
        {
            id = "cached_remote", reason = "Validated cached remote downgrade",
            platform = facts.Platform, modelContains = facts.Model, gpuContains = facts.Gpu,
            forceTier = true, tier = result.Tier, maxFps = result.MaxFps, maxResolutionScale = result.MaxResolutionScale,
            minMipLimit = result.MinMipLimit,

            // A lower frame rate implies it; spelt out, it would turn 45 into 30.
            disabledFeatures = result.DisabledFeatures & ~DeviceFeature.SixtyFps,
        };
        Preferences.SetString(CacheKey, JsonSerializer.Serialize(new { version = 1, rules = new[] { rule } }, DeviceCompatibilityDatabase.Json));
        Preferences.Save();
        Log.Info("[DeviceCaps] Validated remote ceiling cached for next launch.");
    }

    /// <summary>
    /// Mip limits and disabled features need no check, as Tighten can only add to them. A default
    /// maxFps of 60 counts as raising a baseline of 30, and the whole text is refused.
    /// </summary>
    static bool Raises(DeviceCompatibilityRule rule, DeviceCapabilityResult baseline) =>
        rule.forceTier && rule.tier > baseline.Tier || rule.maxFps > baseline.MaxFps || rule.maxResolutionScale > baseline.MaxResolutionScale;

    /// <summary>Returns what is wrong with the text.</summary>
    static string? Read(string json, out DeviceCompatibilityRule[] rules)
    {
        rules = [];
        // No text, as before anything was cached, is no error and yields no rules.
        if (string.IsNullOrEmpty(json)) return null;
        if (json.Length > LongestText) return "Payload exceeds 32 KB";
        if (DeviceCompatibilityDatabase.Parse(json, out string? error) is not { version: 1, rules.Length: <= MostRules } payload)
            return error ?? "Unsupported schema or rule count";
        rules = payload.rules;
        return rules.All(IsAcceptable) ? null : "Invalid rule";
    }

    /// <summary>
    /// A null entry in the list fails the pattern as well.
    /// </summary>
    static bool IsAcceptable(DeviceCompatibilityRule rule) =>
        rule is { IsValid: true, id.Length: <= 80, reason.Length: > 0 and <= 256, platform: DeviceFacts.Android or DeviceFacts.Ios };
}
