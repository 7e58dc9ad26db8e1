/*
 * Follows one run at a time, from the events of GameManager and PartsRunDirector to a level_start
 * and then a level_end or level_quit. OnStart opens the run and freezes its description; OnEnd and
 * OnJobResult only mark the end, which FlushPendingEnd writes later; CloseWhatIsOpen notes a run
 * that was left as level_quit. Bind must come first, since it attaches the handlers, and Tick must
 * run every frame to sample the pace and let go of a waiting end. The handlers share the fields of
 * the run in hand, so that run has to be closed before the next one overwrites them.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

/// <summary>Notes each run as it is prepared, started, and ended or left, with the attempt's number and how smoothly it ran.</summary>
public sealed class RunTelemetry(VantorAnalytics gateway)
{
    /// <summary>What makes two runs attempts at the same thing.</summary>
    readonly record struct RunKey(RunKind? Kind, string? Track, string? Stage, string? Mission, bool Reversed);

    /// <summary>
    /// Counts starts per key for as long as this object lives. The car is not in the key, so
    /// changing cars goes on with the same count.
    /// </summary>
    readonly Dictionary<RunKey, int> attempts = [];
    GameManager? boundGameManager;
    RunKey? lastKey;
    (string, object?)[] described = [];
    bool endPending, isRetry;
    double startedAt, endedAt;
    float progress01, raceClockAtEnd;
    FramePaceSampler pace;
    /// <summary>
    /// Null unless a parts job has reported its result. They outrank the race's own outcome and are
    /// cleared once written, so the next race does not inherit them.
    /// </summary>
    string? jobSuccess, jobCause;

    public int RacesStarted { get; private set; }
    public bool InRace { get; private set; }

    static RunKind? TicketKind => MenuNavigator.Instance?.ActiveTicket is { Issued: true } ticket ? ticket.Kind : null;

    static RunKey CurrentKey => new(TicketKind, SelectionState.SelectedTrack?.Id, SelectionState.SelectedStageId,
        StoryRaceContext.Active?.MissionId, SelectionState.RaceReversed);

    (string, object?)[] Smoothness =>
    [
        ("progress_percent", Math.Clamp((int)Math.Round(progress01 * 100f), 0, 100)),
        ("avg_fps", pace.AverageFps), ("hitch_count", pace.HitchCount), ("worst_frame_ms", pace.WorstFrameMs),
    ];

    public void Bind(GameManager? manager)
    {
        // Letting go of the old manager first keeps a second Bind from doubling the handlers.
        // Bind(null) only detaches, which the service does when it is destroyed.
        if (boundGameManager is { } old)
        {
            old.RacePreparationStarted -= OnPreparation;
            old.RaceStarted -= OnStart;
            old.RunEnded -= OnEnd;
            old.StateChanged -= OnStateChanged;
            PartsRunDirector.AttemptRestaged -= OnStart;
            PartsRunDirector.ResultCaptured -= OnJobResult;
        }
        boundGameManager = manager;
        if (manager == null) return;
        manager.RacePreparationStarted += OnPreparation;
        manager.RaceStarted += OnStart;
        manager.RunEnded += OnEnd;
        manager.StateChanged += OnStateChanged;
        // A restaged attempt counts as a new start: OnStart closes the open one as left and raises
        // the attempt number.
        PartsRunDirector.AttemptRestaged += OnStart;
        PartsRunDirector.ResultCaptured += OnJobResult;
    }

    public void Tick()
    {
        FlushPendingEnd();
        if (!InRace) return;
        // A run that started with a ticket is over once the menus hold none. One that started
        // without a ticket has a null Kind and is not closed here.
        if (lastKey?.Kind != null && MenuNavigator.Instance != null && TicketKind == null) CloseWhatIsOpen();
        else if (boundGameManager?.CurrentState == GameState.Racing)
        {
            pace.Tick(Time.UnscaledFrame);
            // Without a finish line the last known progress stands, so a level_quit can still tell
            // how far the run came.
            progress01 = FinishLineTrigger.Instance?.Progress01 ?? progress01;
        }
    }

    /// <summary>An end is noted a frame late, when its results have been settled.</summary>
    public void FlushPendingEnd()
    {
        if (!endPending) return;
        endPending = false;
        RaceOutcome outcome = StoryRaceContext.LastOutcome;
        // The place is used only when the story gave no outcome and more than one car took part;
        // alone on the track it stays null.
        int? position = outcome == RaceOutcome.None && RaceSession.Instance is { } session
            && session.TryGetPlayerPosition(out int place, out int field) && field > 1 ? place : null;
        // No outcome and place 2 of 4 gives "false", place 1 gives "true". With a null place both
        // comparisons fail and the answer is "none".
        string success = outcome == RaceOutcome.Win || position == 1 ? "true" : outcome == RaceOutcome.Loss || position > 1 ? "false" : "none";
        VantorAnalytics.Track("level_end",
        [
            .. described, ("duration_seconds", Math.Round(endedAt - startedAt, 2)),
            ("race_time_seconds", Math.Round(StoryRaceContext.LastTime > 0f ? StoryRaceContext.LastTime : raceClockAtEnd, 2)),
            ("score", StoryRaceContext.LastScore), ("success", jobSuccess ?? success), ("position", position),
            ("end_cause", jobCause ?? (RaceEndReport.Skipped ? "skipped" : ToSnakeCase($"{RaceEndReport.Cause}"))), .. Smoothness,
        ]);
        jobSuccess = jobCause = null;
    }

    static (string, object?)[] Describe(RunKey key, int attempt) =>
    [
        ("run_kind", ToSnakeCase($"{key.Kind}")), ("race_mode", (object?)StoryRaceContext.Active?.Mode ?? SelectionState.SelectedGameMode),
        ("track_id", Safe(key.Track)), ("stage_id", Safe(key.Stage)), ("car_id", Safe(SelectionState.SelectedCar?.Id)),
        ("mission_id", Safe(key.Mission)), ("direction", key.Reversed ? "reverse" : "forward"), ("session_attempt", attempt),
    ];

    void OnPreparation()
    {
        // Only foretells the number and stores nothing: after two starts of this key it says 3,
        // and so will the level_start that follows.
        RunKey key = CurrentKey;
        VantorAnalytics.Track("race_prepare", [.. Describe(key, attempts.GetValueOrDefault(key) + 1), ("is_retry", key == lastKey)]);
    }

    void OnStart()
    {
        // Must come before anything is overwritten, because the former run's last event still
        // reads described, startedAt, pace and isRetry.
        CloseWhatIsOpen();
        RunKey key = CurrentKey;
        described = Describe(key, attempts[key] = attempts.GetValueOrDefault(key) + 1);
        // Compared before lastKey moves on. In the order A, B, A the last run is attempt 2 of A
        // but no retry, since B came between.
        isRetry = key == lastKey;
        lastKey = key;
        progress01 = 0f;
        startedAt = Time.Real;
        pace = default;
        InRace = true;
        RacesStarted++;
        VantorAnalytics.Track("level_start", [.. described, ("is_retry", isRetry)]);
        VantorAnalytics.SetUserProperty("preferred_mode", VantorAnalytics.ModeName);
    }

    void OnEnd()
    {
        if (!InRace) return;
        (InRace, endPending, endedAt) = (false, true, Time.Real);
        (progress01, raceClockAtEnd) = FinishLineTrigger.Instance is { } line ? (line.Progress01, line.RunElapsed) : (progress01, 0f);
    }

    void OnJobResult(PartsRunResult job)
    {
        if (!InRace) return;
        // OnEnd goes first because it sets raceClockAtEnd, which the job's two legs then replace:
        // 40 s out and 35 s back give 75. It also clears InRace, so a later RunEnded for the same
        // run is ignored.
        OnEnd();
        (raceClockAtEnd, jobSuccess) = (job.OutboundSeconds + job.ReturnSeconds, job.Delivered ? "true" : "false");
        jobCause = job.Delivered ? "finish_line" : job.OutOfTime ? "time_limit_expired" : "cargo_lost";
    }

    void OnStateChanged(GameState state)
    {
        if (state == GameState.Loading) CloseWhatIsOpen();
        if (state != GameState.Finished) return;
        // Writes the waiting end now, so that level_end stands before the wallet snapshot in the
        // journal.
        FlushPendingEnd();
        gateway.TrackWalletSnapshot("race_finished");
    }

    void CloseWhatIsOpen()
    {
        // A run that has ended but is not yet written gets its level_end here; InRace is already
        // false then, so no level_quit follows.
        FlushPendingEnd();
        if (!InRace) return;
        InRace = false;
        VantorAnalytics.Track("level_quit",
            [.. described, ("is_retry", isRetry), ("duration_seconds", Math.Round(Time.Real - startedAt, 2)), .. Smoothness]);
    }
}
