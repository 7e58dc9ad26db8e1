using Vantor.App;
using Vantor.Audio;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    GameManager gameManager;
    Action? pendingWorldReady;
    bool worldOnlyLaunch, retryLaunch, raceLoadRunning, raceStartFailed;

    /// <summary>The default ticket while no run is on.</summary>
    public RunTicket ActiveTicket { get; private set; }

    public bool CanStartRun => !TransitionRunning && Phase == NavPhase.Idle && externalLocks == 0;

    public bool IsRaceLoading() => transitionStyle.Kind == TransitionKind.RaceLoad;

    /// <summary>A star that was just won flies on the map, which then leads on.</summary>
    public bool CelebratesStar => ScreenStates.MapCelebratesStar;

    /// <summary>From the cover before a run until its results are told, and while something lies over the menus. News that come meanwhile wait.</summary>
    public bool HoldsNews => IsRaceLoading() || IsGameplayScreen(CurrentScreen) || CelebratesStar
        || ScreenStates.ResultsUnfold || ScreenStates.OverlayGoesOn;

    /// <summary>Covers the menu, runs the preparation, shows the HUD and has the race spawned.</summary>
    /// <returns>False, with nothing changed, when no run can start now.</returns>
    public bool StartRace(in RunTicket ticket, Func<IEnumerator>? prepareUnderBlack = null) => LaunchRun(ticket, prepareUnderBlack, isRetry: false);

    /// <summary>Starts the same run over, with a countdown and no more.</summary>
    public bool RetryRun(Func<IEnumerator>? prepareUnderBlack = null) => LaunchRun(ActiveTicket, prepareUnderBlack, isRetry: true);

    bool LaunchRun(in RunTicket ticket, Func<IEnumerator>? prepareUnderBlack, bool isRetry)
    {
        bool outOfTurn = StoryRaceContext.Active is { IsMissionRace: true } && StoryStates.MissionActive
            && !StoryStates.Awaits(MissionStageType.Race);
        if (outOfTurn || !TryClaimRun()) return false;
        IssueTicket(ticket);
        retryLaunch = isRetry;
        if (uiManager == null) StartRoutine(PrepareAndSpawnRaceHeadless(prepareUnderBlack));
        else LoadRace(PrepareAndSpawnRace(prepareUnderBlack));
        return true;
    }

    /// <summary>Spawns the race's world without beginning a race.</summary>
    public bool StartStagedWorld(in RunTicket ticket, Action onReady)
    {
        if (uiManager == null || !TryClaimRun()) return false;
        IssueTicket(ticket);
        (worldOnlyLaunch, pendingWorldReady) = (true, onReady);
        LoadRace(PrepareAndSpawnRace(null));
        return true;
    }

    public void ClearStagedWorldLaunch() => (worldOnlyLaunch, pendingWorldReady) = (false, null);

    /// <summary>Shows a recording in a world of its own. No ticket is issued.</summary>
    public bool StartReplay(ReplayRecording replay)
    {
        if (replay is not { IsValid: true } || uiManager == null || !TryClaimRun()) return false;
        LoadRace(SpawnReplayWorld(replay));
        return true;
    }

    /// <summary>Both players wait for the slower one under no more than the usual cover. False while another switch is on its way.</summary>
    public bool EnterMultiplayerRace(in RunTicket ticket) => StartRace(ticket);

    public void IssueTicket(in RunTicket ticket)
    {
        if (!ticket.Issued) Log.Warning("[MenuNavigator] A run started without a ticket; it will end on the Main Menu.");
        RunTicket issued = ticket.Issued ? ticket : RunTicket.ToMainMenu(RunKind.Debug);
        if (issued is { Return: RunReturn.Origin, Origin: null })
        {
            Type? origin = CurrentScreen == PreRace ? PendingBackDestination() : CurrentScreen;
            issued = issued.WithOrigin(origin == null || IsRunScreen(origin) ? ActiveTicket.Origin : origin);
        }
        ActiveTicket = issued;
    }

    void FollowGameManager()
    {
        if (gameManager.IsAlive() || (gameManager = Scenes.Find<GameManager>()!) == null) return;
        gameManager.StateChanged += HandleGameStateChanged;
        gameManager.RaceStartFailed += HandleRaceStartFailed;
    }

    void ForgetGameManager()
    {
        gameManager?.StateChanged -= HandleGameStateChanged;
        gameManager?.RaceStartFailed -= HandleRaceStartFailed;
        gameManager = null!;
    }

    bool TryClaimRun()
    {
        FollowGameManager();
        if (!CanStartRun || gameManager == null) return false;
        pending = null;
        ClearStagedWorldLaunch();
        return true;
    }

    void LoadRace(IEnumerator work) => RunTransition(RaceLoadStyle, StartRaceUnderLoadingFade(work), afterwards: FinishLoading);

    IEnumerator StartRaceUnderLoadingFade(IEnumerator work)
    {
        gameManager.PreRaceRevealHold = IsRaceLoading;
        (raceLoadRunning, raceStartFailed) = (true, false);
        yield return uiManager.RunLoadingFade(
            () => GuardedRoutine.Run(work, HandleRacePreparationFault), () => !raceStartFailed && gameManager is { SpawnInProgress: true });
        raceLoadRunning = false;
    }

    void FinishLoading()
    {
        Action? worldReady = pendingWorldReady;
        ClearStagedWorldLaunch();
        gameManager?.PreRaceRevealHold = null;
        if (raceStartFailed) LeaveFailedRun();
        else worldReady?.Invoke();
    }

    IEnumerator PrepareAndSpawnRace(Func<IEnumerator>? preparation)
    {
        if (preparation != null) yield return preparation();
        // The other player of a race for two may have left while the card came in, and the run with them.
        if (!ActiveTicket.Issued) yield break;
        ShowRacingHud();
        if (worldOnlyLaunch) gameManager.SpawnReplayWorld();
        else
        {
            // Its results are built here too, and not at the finish, as is what may follow them: the tune-up of a story race, and the missions.
            uiManager.EnsureView(PostRace);
            if (StoryRaceContext.IsActive) uiManager.EnsureView(TuneUp);
            if (FeatureAccess.Resolve(FeatureId.DailyMissions).CanOpen) uiManager.EnsureView(DailyMissionsScreen);
            if (!ComingSoonNotice.Replays) uiManager.EnsureView(Replay);
            gameManager.SpawnAndBeginRace(retryLaunch);
        }
    }

    IEnumerator SpawnReplayWorld(ReplayRecording replay)
    {
        gameManager.SpawnReplayWorld();
        while (gameManager.SpawnInProgress) yield return null;
        if (raceStartFailed) yield break;
        LastRaceReplayManager.SetLoadedReplay(replay);
        RadioController.Instance?.EnterMenuMode();    // the world's loading has silenced it, and no race follows
        Request(Replay, SlideDirection.Up, NavHistory.Push, NavSource.System, immediate: true);
    }

    IEnumerator PrepareAndSpawnRaceHeadless(Func<IEnumerator>? preparation)
    {
        if (preparation != null) yield return preparation();
        gameManager.SpawnAndBeginRace(retryLaunch);
        ActivateArea(RacingHud);
    }

    void HandleRacePreparationFault(Exception fault)
    {
        Log.Exception(fault, "preparing a race");
        raceStartFailed = true;
    }

    void HandleRaceStartFailed()
    {
        raceStartFailed = true;
        if (!raceLoadRunning) LeaveFailedRun();
    }
}
