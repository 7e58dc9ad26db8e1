using Vantor.Online;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

/// <summary>The way into the day's shared race.</summary>
public static partial class DailyRaceEntryFlow
{
    const string Unavailable = "Daily Race Unavailable";
    const float StartingTimeoutSeconds = 60f;

    static bool starting;
    static float startingUntil;

    static DailyRaceEntryFlow() => GameLoop.Resetting += () => starting = false;

    /// <summary>An entry is being asked for. One that is never answered blocks the next for a minute.</summary>
    public static bool Starting => starting && Time.UnscaledNow < startingUntil;

    static bool BriefingIsOn => MenuNavigator.Instance.CurrentScreen == typeof(DailyRaceScreenView);

    public static void Open()
    {
        if (ComingSoonNotice.DailyRace) ComingSoonNotice.Show();
        else MenuNavigator.Instance.OpenDailyRace();
    }

    public static void Start()
    {
        if (Starting || SupabaseBootstrap.Instance is not { } backend) return;
        if (!OnlineAccess.TryEnter("Daily Race", requiresConnection: true, OnlineFeature.DailyRace)) return;
        (starting, startingUntil) = (true, Time.UnscaledNow + StartingTimeoutSeconds);
        backend.PrepareDailyAttempt(OnPrepared, error => Answer(() => Explain(error)));
    }

    /// <summary>Forgets every other mode, and sets up a time trial over the whole course.</summary>
    internal static void BeginCourse(
        TrackDefinition track, string? stageId, bool reversed, string title, string? subtitle = null, bool isDailyRace = false)
    {
        SelectionState.SelectedGameMode = GameMode.Timed;
        SelectionState.SelectedTrack = track;
        // Also without a stage, or the loop would begin wherever the player last raced for the records.
        SelectionState.SelectedStage = track.GetStage(stageId);
        StoryRaceContext.Begin(new RaceConfig
        {
            Track = track,
            Mode = StoryRaceMode.TimeTrial,
            IsDailyRace = isDailyRace,
            TrackStageId = string.IsNullOrEmpty(stageId) ? SelectionState.SelectedStageId : stageId,
            ReverseDirection = reversed,
            UseFullLoop = track.IsClosedLoop,
            Title = title,
            Subtitle = subtitle,
        });
        GhostCar.ArmNoGhost(GhostRecorder.CurrentTrackKey());
    }

    static void Explain(string reason) => PopupService.Instance.ShowMessage(Unavailable, reason);

    /// <summary>An answer counts only while the player still waits for it on the daily race's screen.</summary>
    static void Answer(Action act)
    {
        starting = false;
        if (BriefingIsOn) act();
    }

    static void OnPrepared(DailyPrepared prepared) => Answer(() =>
    {
        if (ContentRegistry.GetTrackById(prepared.track_id) is not { } track) Explain("Today's course is unavailable.");
        else if (prepared.state == "invalid") Explain("Your entry was not accepted.");
        else
        {
            StoryRaceContext.Clear();
            VersusContext.Clear();
            RankedContext.Clear();
            RecordsRaceContext.Clear();
            DailyRaceContext.Begin(prepared);
            BeginCourse(track, prepared.track_stage_id, prepared.reverse_direction, "DAILY RACE",
                "BEST TIME COUNTS · STANDARDIZED STREET TUNE", isDailyRace: true);
            MenuNavigator.Instance.GoToPreRace();
        }
    });
}
