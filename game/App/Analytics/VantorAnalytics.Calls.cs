/*
 * Gives the rest of the game static calls for the boot, screens, chosen modes and update notices,
 * so callers need no reference to the service. Each call shapes its fields and hands them to
 * Track, which drops them while collection is not allowed. The current screen is kept here as
 * well, and other events attach it through OnScreen.
 */
using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

// What other parts of the game report by calling.
public sealed partial class VantorAnalytics
{
    string currentScreen = "none";
    int screensViewed;
    /// <summary>
    /// Set only while collecting, so a report that was held back for want of consent can still be
    /// made by a later call.
    /// </summary>
    bool graphicsEnvironmentTracked, onlineBlockedOutdatedTracked;

    static (string, object) Elapsed => ("elapsed_ms", MillisecondsSinceLaunch);
    /// <summary>
    /// Without a service the value is null, and Track leaves out fields that are null.
    /// </summary>
    static (string, object?) OnScreen => ("screen_name", instance?.currentScreen);

    public static void TrackBootSceneReached()
    {
        Track("boot_scene_reached", Elapsed);
        // Leaves when there is no collecting service and also when the flag is already set, so the
        // graphics facts are noted once per service while boot_scene_reached is noted on every
        // call.
        if (Collecting is not { graphicsEnvironmentTracked: false } service) return;
        service.graphicsEnvironmentTracked = true;
        var (device, facts) = (DeviceCapabilityService.Current, DeviceCapabilityService.Facts);
        string gpu = DeviceCapabilityClassifier.NormalizeGpu(facts.Gpu);
        // Memory bounds are inclusive: 2300 MB is "2gb", 2301 is "3gb", and anything below 1 is
        // "unknown".
        Track("graphics_environment", ("tier", device.Tier), ("graphics_mode", GraphicsProfileController.Current.Mode),
            ("graphics_api", facts.Api), ("gpu_family", Array.Find(["adreno", "mali", "apple"], (string name) => gpu.StartsWith(name)) ?? "other"),
            ("ram_bucket", facts.MemoryMb switch { < 1 => "unknown", <= 2300 => "2gb", <= 3300 => "3gb", _ => "4gb_plus" }),
            ("fps_ceiling", device.MaxFps), ("disabled_features", (int)device.DisabledFeatures),
            ("compatibility_override", device.RuleId != DeviceCapabilityClassifier.Heuristic));
    }

    public static void TrackSplashContinue(string inputKind) => Track("splash_continue", ("input_kind", Safe(inputKind)), Elapsed);

    public static void TrackScreenView(Type screen, string source, Type? previous)
    {
        // Asks only that the service is alive, not that it collects, so the current screen stays
        // right if consent comes later.
        if (!instance.IsAlive()) return;
        Track("screen_view", ("screen_name", ScreenName(screen)), ("screen_class", screen?.Name ?? "Unknown"),
            ("previous_screen", previous == null ? instance.currentScreen : ScreenName(previous)), ("navigation_source", Safe(source)), Elapsed);
        // Moves on only after Track has read the old value as previous_screen.
        instance.currentScreen = ScreenName(screen);
        instance.screensViewed++;
    }

    public static void TrackGameModeSelected(string mode, string source)
    {
        Track("game_mode_selected", ("game_mode", Safe(mode)), ("selection_source", Safe(source)), OnScreen);
        SetUserProperty("preferred_mode", mode);
    }

    /// <summary>
    /// Any action other than "shown" or "tapped" counts as dismissed, so there are just three event
    /// names: "later" gives update_notice_dismissed.
    /// </summary>
    public static void TrackUpdateNotice(string action, string tier, int fromBuild, int toBuild) =>
        Track("update_notice_" + (action is "shown" or "tapped" ? action : "dismissed"),
            ("tier", Safe(tier)), ("from_build", fromBuild), ("to_build", toBuild));

    public static void TrackOnlineBlockedOutdated(int fromBuild, int floorBuild)
    {
        if (Collecting is not { onlineBlockedOutdatedTracked: false } service) return;
        service.onlineBlockedOutdatedTracked = true;
        Track("online_blocked_outdated", ("from_build", fromBuild), ("to_build", floorBuild));
    }
}
