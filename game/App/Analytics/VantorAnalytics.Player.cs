/*
 * Keeps the last noted value of each user property and writes a journal line only when one
 * differs. RefreshUserProperties gathers account, language and build, and adds progress while the
 * main scene is active; it can be called after any event, since unchanged values cost no line.
 * Some values also go to CrashReporting, so that crash reports can be matched with the journal.
 */
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.Story;
using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

// What is known of the player. Each change is one line of the journal.
public sealed partial class VantorAnalytics
{
    /// <summary>
    /// Compared with the names of loaded scenes, so it must match the name BootLoader loads.
    /// Otherwise runs are never bound and progress is never noted.
    /// </summary>
    const string MainScene = "Main";

    readonly Dictionary<string, string> userProperties = [];

    /// <summary>
    /// The order decides: a mission race is "story" even if a multiplayer race is active, and the
    /// selected mode counts only when neither applies.
    /// </summary>
    public static string ModeName => StoryRaceContext.Active is { IsMissionRace: true } ? "story"
        : MultiplayerRaceController.HasActiveRace ? "online_multiplayer"
        : SelectionState.SelectedGameMode.ToString().ToLowerInvariant();

    public static void SetUserProperty(string name, string? value)
    {
        // Compares the cleaned value, because that is what is stored; comparing the raw one could
        // write the same line again and again.
        if (Collecting is not { } service || service.userProperties.GetValueOrDefault(name) == Safe(value)) return;
        service.userProperties[name] = Safe(value);
        service.journal.Add("user_property", new() { [name] = Safe(value) });
    }

    internal void RefreshUserProperties()
    {
        if (!collectionAllowed) return;
        string? userId = SupabaseSessionStore.HasAccountAnchor ? SupabaseSessionStore.AccountAnchorUserId : null;
        SetUserProperty("user_id", userId);
        // Being signed out outranks a known account, so user_id may be filled in while the state
        // says "signed_out".
        SetUserProperty("account_state", SupabaseSessionStore.IsSignedOut ? "signed_out" : userId != null ? "account_known" : "guest");
        SetUserProperty("language", LocalizationService.CurrentLocale);
        CrashReporting.SetUserId(userId);
        CrashReporting.SetKey("build_number", $"{ClientBuild.Number}");
        CrashReporting.SetKey("launch_id", launchId);
        Share("tuning_id", RemoteTuning.TuningId);
        Share("build_type", BuildType);
        Share("device_tier", $"{DeviceCapabilityService.Tier}");
        if (Scenes.ActiveName == MainScene) RefreshProgress();
    }

    /// <summary>
    /// For values wanted in both places. The crash key is set even when the property is unchanged.
    /// </summary>
    static void Share(string key, string value)
    {
        SetUserProperty(key, value);
        CrashReporting.SetKey(key, value);
    }

    static void RefreshProgress()
    {
        static string YesOrNo(bool flag) => flag ? "yes" : "no";
        SetUserProperty("story_chapter", StoryMissions.CurrentChapter?.id);
        SetUserProperty("intro_complete", YesOrNo(StoryMissions.IntroComplete));
        SetUserProperty("campaign_complete", YesOrNo(StoryMissions.CampaignComplete));
        SetUserProperty("cash_band", BalanceBand(StoryEconomy.Cash));
        SetUserProperty("gold_band", BalanceBand(ClubEconomy.Gold));
        SetUserProperty("reputation_band", BalanceBand(StoryEconomy.Xp));
        SetUserProperty("preferred_mode", ModeName);
        SetUserProperty("has_selected_car", YesOrNo(SelectionState.HasSavedCarSelection));
    }
}
