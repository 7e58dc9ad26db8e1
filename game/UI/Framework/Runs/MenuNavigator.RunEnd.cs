using Vantor.Audio;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Popups;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    // The story decides where such a run leads, so its ticket stays.
    bool RunIsStoryBeat => ActiveTicket.Return == RunReturn.StoryBeat && StoryRaceContext.Active is { IsMissionRace: true };

    /// <summary>The results, after a winning scene if the race has one. A driving lesson leaves by itself.</summary>
    public void FinishRace()
    {
        RaceConfig? config = StoryRaceContext.Active;
        if (config is { IsDrivingTutorial: true }) return;
        if (config?.WinCutscene != null) StartRoutine(PresentFinishedRace());
        else ShowFinishedRace();
    }

    public void ShowFinishedRace() => Request(PostRace, SlideDirection.Up, NavHistory.None, NavSource.System, () =>
        uiManager.SetPostRaceTime(FinishLineTrigger.Instance?.RunElapsed ?? 0f));

    /// <summary>Those of a job or a drift match, which are no end of the race itself: a retry goes on with it.</summary>
    public void ShowRunResults()
    {
        RadioController.Instance?.EnterMenuMode();
        ShowFinishedRace();
    }

    public void ReturnToDriving()
    {
        RadioController.Instance?.ReturnToRace();
        ShowRacingHud();
    }

    public void OpenRunAnalysis() => Open(RunAnalysis);

    public void OpenReplay()
    {
        if (LastRaceReplayManager.HasReplay) Request(Replay, SlideDirection.Up, NavHistory.Push, NavSource.User);
    }

    /// <summary>Back to the results, or out of the world that was spawned for the replay alone.</summary>
    public void CloseReplay()
    {
        if (ActiveTicket.Issued) Back();
        else LeaveRunUnderWipe(() =>
        {
            ReleaseRun();
            Back();
        });
    }

    void ShowRacingHud() => Request(RacingHud, SlideDirection.Down, NavHistory.None, NavSource.System, immediate: true);

    /// <summary>Leaves the run, under a wipe, for where its ticket says.</summary>
    public void EndRun()
    {
        if (RunIsStoryBeat)
        {
            EndStoryBeat(StoryRaceContext.Active!);
            return;
        }
        (RunTicket ticket, ActiveTicket) = (ActiveTicket, default);
        LeaveRunUnderWipe(() =>
        {
            ticket.Cleanup.Raise();
            ReleaseRun();
            if (ticket.Landing != null) ticket.Landing();
            else if (ticket.Return == RunReturn.PrologueMap) ReturnToPrologueMap();
            else ReturnToOrigin(ticket.Return == RunReturn.Origin ? ticket.Origin : null);
        });
    }

    /// <summary>Leaves a run that is still on. A story's race waits for another try.</summary>
    public void GiveUpRun()
    {
        if (RunIsStoryBeat) LeaveStoryRun(StoryMissionFlow.GiveUpRace);
        else EndRun();
    }

    /// <summary>
    /// Without an origin that can be shown, the player lands on the main menu. Who drove before his career began has none yet, and gets the title.
    /// </summary>
    public void ReturnToOrigin(Type? origin)
    {
        bool returned = origin != null && origin != MainMenu
            && Request(origin, SlideDirection.Down, NavHistory.None, NavSource.System, ClearRunContexts, HistoryOp.RunOrigin, origin);
        if (returned || ResetTo(null, MainMenu, SlideDirection.Down, ClearRunContexts)) return;
        ResetTo(null, Splash, SlideDirection.Down, ClearRunContexts);
    }

    void HandleGameStateChanged(GameState state)
    {
        if (state == GameState.Finished) FinishRace();
    }

    IEnumerator PresentFinishedRace()
    {
        yield return null;
        if (StoryStates.CutsceneActive) yield break;
        if (StoryMissionFlow.PlayVictoryBeforeResults(ShowFinishedRace) || MapCareerEvents.PlayWinCutscene(ShowFinishedRace)) yield break;
        ShowFinishedRace();
    }

    void EndStoryBeat(RaceConfig config)
    {
        RaceOutcome outcome = StoryRaceContext.LastOutcome;
        if (!config.IsDrivingTutorial && outcome == RaceOutcome.None) return;

        // A retry brings its own cover, and could not start under another.
        if (outcome != RaceOutcome.Win && config.ForceRetryOnLoss && !config.IsDrivingTutorial) StoryMissionFlow.RetryRaceStage();
        else LeaveStoryRun(outcome == RaceOutcome.Win ? StoryMissionFlow.ContinueAfterRace : StoryMissionFlow.AbandonRaceStage);
    }

    void LeaveStoryRun(Action goOn) => LeaveRunUnderWipe(() =>
    {
        ReleaseRun();
        goOn();
    });

    // One that is left on the way still has its own music.
    void ReleaseRun()
    {
        gameManager?.AbandonRun();
        gameManager?.ReleaseWorld();
        RadioController.Instance?.EnterMenuMode();
    }

    void LeaveFailedRun()
    {
        raceStartFailed = false;
        if (gameManager?.StartFailure is { } reason) PopupService.Instance?.ShowMessage("The race could not start", reason);
        if (!RunIsStoryBeat) EndRun();
        else LeaveStoryRun(StoryMissionFlow.AbandonRaceStage);
    }
}
