/*
 * Measures the player's distance, time and drifts while a run is under way and hands them to
 * DailyMissions. StartRun opens a run, OnFrame adds to it, and FinishRun closes it but only notes
 * that it ended. CountFinished books the finish in a later frame, or sooner if a new run, a pause,
 * a quit or a disable comes first. Progress is saved at intervals and on those last three.
 */
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Race;

/// <summary>Feeds the day's missions with what the player drives.</summary>
public sealed class DailyMissionRuntime : Component
{
    /// <summary>
    /// A frame longer than 0.1 s counts as 0.1 s: after a hitch of half a second at 30 m/s, 3 m are
    /// added and not 15.
    /// </summary>
    const float SaveInterval = 5f, LongestFrame = 0.1f;

    SlideMeter drift;
    float secondsSinceSave;
    bool runActive, isUnsaved;

    /// <summary>The run that has ended but does not count yet: the frame of its finish has enough else to do.</summary>
    (DailyMissionMode Mode, bool IsDriftBattle, int Frame)? finished;

    public static bool IsToolRun =>
        Scenes.ActiveName == DriveSetup.SceneName || MenuNavigator.Instance?.ActiveTicket.Kind is RunKind.Debug or RunKind.Benchmark;

    protected override void OnEnable()
    {
        FinishLineTrigger.RunStarted += StartRun;
        FinishLineTrigger.RunFinished += FinishRun;
        DriftBattlePrototypeController.MatchRetried += StartRun;
        DriftBattlePrototypeController.MatchDecided += FinishMatch;
    }

    protected override void OnDisable()
    {
        FinishLineTrigger.RunStarted -= StartRun;
        FinishLineTrigger.RunFinished -= FinishRun;
        DriftBattlePrototypeController.MatchRetried -= StartRun;
        DriftBattlePrototypeController.MatchDecided -= FinishMatch;
        SaveAll();
    }

    protected override void OnPause(bool paused)
    {
        if (paused) SaveAll();
    }

    protected override void OnQuit() => SaveAll();

    protected override void OnFrame()
    {
        if (finished is { } run && run.Frame != Time.FrameCount) CountFinished();
        DailyMissions.EnsureToday();
        float seconds = MathF.Min(Time.Frame, LongestFrame);
        if (!runActive || seconds <= 0f || !FinishLineTrigger.IsRunUnderWay) return;
        // While a drift battle's rival is watched, the player's car is held.
        if (GameManager.Instance is not { CurrentState: GameState.Racing, PlayerCar: { ControlsFrozen: false, ScriptedPoseActive: false } car }) return;

        float distance = seconds * car.ActualSpeed;
        bool drifting = SlideMeter.IsSliding(car);
        // The |= operator calls the method even when isUnsaved is already true; with || the
        // progress would be lost. The drift count is 0 here because FinishDrift adds the drift
        // when it ends.
        isUnsaved |= DailyMissions.AddContinuousProgress(distance, seconds, drifting ? distance : 0f, 0);
        if (drifting) drift.Add(seconds, distance);
        else FinishDrift();
        secondsSinceSave += seconds;
        if (secondsSinceSave >= SaveInterval) SaveProgress();
    }

    void StartRun()
    {
        // A run still waiting is booked first, so that its session ends before the next one
        // begins.
        CountFinished();
        (runActive, drift) = (!IsToolRun && StoryRaceContext.Active is not { IsWorkshopJob: true }, default);
        if (runActive) DailyMissionSession.Begin();
    }

    void FinishRun()
    {
        // A match can report its end in two ways; the second call finds no active run and stops
        // here.
        if (!runActive) return;
        FinishDrift();
        (runActive, isUnsaved) = (false, false);
        // The mode is noted now, since the race context may have changed by the time the run is
        // counted.
        finished = (DailyMissions.CurrentRaceMode(), StoryRaceContext.Active is { IsDriftBattle: true }, Time.FrameCount);
    }

    void FinishMatch(bool won) => FinishRun();

    void CountFinished()
    {
        if (finished is not { } run) return;
        // Emptied first, so a run is counted once.
        finished = null;
        DailyMissions.RecordRaceCompleted(run.Mode, run.IsDriftBattle);
        DailyMissionSession.End();
    }

    void FinishDrift()
    {
        if (drift.CountsAsDrift) isUnsaved |= DailyMissions.AddContinuousProgress(0f, 0f, 0f, 1);
        drift = default;
    }

    void SaveAll()
    {
        // The frame that would have counted the run may not come any more.
        CountFinished();
        SaveProgress();
    }

    void SaveProgress()
    {
        if (isUnsaved) DailyMissions.SaveProgress();
        (isUnsaved, secondsSinceSave) = (false, 0f);
    }
}
