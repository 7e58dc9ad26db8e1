using Vantor.Online;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

/// <summary>Finds a rival of the player's rating, fetches the recorded run, takes the stake and starts the race.</summary>
public static class RankedEntryFlow
{
    const float PlayerLane = -1.6f;

    static bool starting, wanted;
    static Type? waitingOn;
    static Action? failed;

    static RankedEntryFlow() => GameLoop.Resetting += () => (starting, failed) = (false, null);

    /// <summary>A rival is sought, and the player still waits for him.</summary>
    public static bool IsSearching => starting && wanted;

    public static void ShowComingSoon() => PopupService.Instance.ShowMessage(
        LocalizationService.Get("ui.ranked.coming_soon.title", "Coming Soon"),
        LocalizationService.Get("ui.ranked.coming_soon.body", "Ranked is on its way. Race Records and Daily Race for now!"));

    /// <summary>From the ranked screen or the results of a ranked race. The callback hears when no race comes of it.</summary>
    public static void Start(Action? onFailed = null)
    {
        if (ComingSoonNotice.Ranked)
        {
            ShowComingSoon();
            onFailed?.Invoke();
            return;
        }
        // A search that is under way goes on for whoever asked last.
        (wanted, waitingOn, failed) = (true, MenuNavigator.Instance?.CurrentScreen, onFailed);
        if (starting) return;
        if (SupabaseBootstrap.Instance is not { } backend || MenuNavigator.Instance is not { } navigator) onFailed?.Invoke();
        else
        {
            starting = true;
            backend.StartRoutine(StartRoutine(backend, navigator));
        }
    }

    /// <summary>The player goes somewhere else. Until the stake is taken that ends the search.</summary>
    public static void GiveUp() => wanted = false;

    static IEnumerator StartRoutine(SupabaseBootstrap backend, MenuNavigator navigator)
    {
        (RankedContext.Match? match, string? trouble, byte[]? ghost, bool answered) = (null, null, null, false);
        backend.CreateRankedMatch(created => match = created, error => trouble = error);
        while (match == null && trouble == null) yield return null;
        if (match != null)
        {
            backend.DownloadLeaderboardGhost(match.ghost_path, bytes => (ghost, answered) = (bytes, true));
            while (!answered) yield return null;
            if (ghost is not { Length: > 0 }) trouble = "Your rival's run could not be downloaded. Try again.";
            else if (ContentRegistry.GetTrackById(match.route_id) == null) trouble = "That course is not included in this build.";
        }

        // A friend's invite may have come meanwhile. It would lie over the race.
        while (PopupService.Instance is { IsOpen: true }) yield return null;

        // The stake is taken only from a player who is still there, and who then cannot leave before the race.
        bool begun = false;
        if (trouble == null && wanted && navigator is { TransitionRunning: false } && navigator.CurrentScreen == waitingOn)
        {
            navigator.PushNavigationLock();
            backend.StartRankedMatch(match, _ => begun = true, error => trouble = error);
            while (!begun && trouble == null) yield return null;
            navigator.PopNavigationLock();
            if (begun) yield return BeginRace(navigator, match!, ghost);
        }
        starting = false;
        if (begun || !wanted || navigator.CurrentScreen != waitingOn) yield break;
        if (trouble != null) PopupService.Instance.ShowMessage("Ranked Unavailable", trouble);
        failed?.Invoke();
    }

    static IEnumerator BeginRace(MenuNavigator navigator, RankedContext.Match match, byte[]? ghost)
    {
        while (!navigator.CanStartRun) yield return null;
        VersusContext.Clear();
        DailyRaceContext.Clear();
        RecordsRaceContext.Clear();
        TrackDefinition track = ContentRegistry.GetTrackById(match.route_id)!;
        (SelectionState.SelectedGameMode, SelectionState.SelectedTrack) = (GameMode.Timed, track);
        StoryRaceContext.Begin(new RaceConfig
        {
            Track = track,
            Mode = StoryRaceMode.Sprint,
            StartLayout = RaceStartLayout.SideBySide,
            PlayerLateralOffset = PlayerLane,
            IsRanked = true,
            UseFullLoop = true,
            UsesGhost = true,
            Title = "RANKED",
        });
        RankedContext.Begin(match);
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), ghost, match.opponent_name ?? "");
        navigator.StartRace(RunTicket.ToOrigin(RunKind.Ranked));
    }
}
