/*
 * Carries a mission's race stage from its start to whatever follows it. BeginRaceStage either
 * leaves the race to a map pin, which starts it through LaunchMapRace, or configures it and opens
 * the race or its pre-race screen. While the race is awaited, a win is stored by
 * NotifyRaceStageWon, and the player then continues, retries, abandons or gives up. Those calls do
 * nothing once the awaited state is cleared, which ExitRaceStage does together with the race
 * context.
 */
using Vantor.App;
using Vantor.Replay;
using Vantor.UI.Framework;
using Vantor.UI.Online;

namespace Vantor.Story;

// A mission's races: how each is started, and what follows a win, a loss or leaving.
public static partial class StoryMissionFlow
{
    /// <summary>The race waits for its pin on the city map to be started.</summary>
    public static bool AwaitingMapLaunch { get; set; }

    static bool AwaitingRace => IsAwaiting(MissionStageType.Race);
    static bool RacesFromTheMap => ActiveMission.Id is PrologueProgress.FirstRunMissionId or PrologueProgress.VurovMissionId;

    public static bool LaunchMapRace(string missionId)
    {
        // A missing Navigator fails this pattern just as a busy one does.
        if (!AwaitingMapLaunch || ActiveMission?.Id != missionId || Navigator is not { IsBusy: false }) return false;
        if (missionId == PrologueProgress.VurovMissionId && !PrologueProgress.VurovReady) return false;
        if (!ConfigureRaceStage() || !StartRace(RunKind.StoryMission)) return false;
        // Cleared only after the race has started, so a refused start leaves the pin waiting for
        // another try.
        AwaitingMapLaunch = false;
        return true;
    }

    /// <summary>Stores the win at once, so that it survives closing the game on the results.</summary>
    public static void NotifyRaceStageWon(RaceConfig config)
    {
        // A replay, or a race of another mission, must not move this mission's progress.
        if (!AwaitingRace || config?.MissionId != ActiveMission.Id || IsReplay) return;
        if (config.IsDrivingTutorial) StorySave.Data.drivingCornersPassed = 0;
        StoryMissions.SaveStageProgress(ActiveMission, StageIndex + 1);
    }

    public static void ContinueAfterRace()
    {
        if (!AwaitingRace) return;
        // Has to be read before ExitRaceStage, which clears StoryRaceContext.
        bool firstRun = StoryRaceContext.Active?.MissionId == PrologueProgress.FirstRunMissionId
            && StoryRaceContext.LastOutcome == RaceOutcome.Win;
        ExitRaceStage();
        OnboardingStateMachine.NotifyFirstDriveCompleted();
        TutorialEventBus.Publish(TutorialSignals.FirstDriveCompleted);
        if (!firstRun) LeaveTheRoad();
        OnStageComplete();
        // After a won first run the map is opened last, once the stage is completed; other races
        // leave the road before that.
        if (firstRun) Navigator?.ReturnToPrologueMap();
    }

    public static void RetryRaceStage()
    {
        // The stage stays awaited, and the same config is begun again.
        if (!AwaitingRace || StoryRaceContext.Active is not { } config) return;
        StoryRaceContext.Begin(config);
        Navigator?.RetryRun();
    }

    /// <summary>Nothing was stored for the loss, so the mission resumes at its race.</summary>
    public static void AbandonRaceStage()
    {
        if (!AwaitingRace) return;
        ExitRaceStage();
        // Starts from the pending mission, whereas GiveUpRace stays in the active one and only
        // begins its current stage again.
        Start(PrologueProgress.PendingMission);
    }

    /// <summary>The race waits again where it is started from.</summary>
    public static void GiveUpRace()
    {
        if (!AwaitingRace) return;
        ExitRaceStage();
        BeginRaceStage();
    }

    public static void NotifyRaceStageExited()
    {
        if (AwaitingRace) ExitRaceStage();
    }

    static void BeginRaceStage()
    {
        if (RacesFromTheMap)
        {
            (awaited, AwaitingMapLaunch) = (MissionStageType.Race, true);
            if (Navigator?.CurrentScreen == MenuNavigator.CareerMap) Navigator.ReturnToPrologueMap();
            else Navigator?.MoveUnderWipe(Navigator.ReturnToPrologueMap);
            return;
        }
        bool startsAtOnce = ActiveMission.Id == PrologueProgress.FirstDayMissionId && Stage.DrivingTutorial;
        // Goes to the pre-race screen also when the tutorial could not start at once. If
        // configuring failed, the stage is blocked and no screen is opened.
        if (ConfigureRaceStage() && !(startsAtOnce && StartRace(RunKind.DrivingTutorial))) Navigator?.GoToPreRace();
    }

    static bool ConfigureRaceStage()
    {
        if (TryConfigureRace(StageIndex, out string? fault)) awaited = MissionStageType.Race;
        else BlockStage(fault);
        return fault == null;
    }

    /// <summary>
    /// Finds faults before it writes anything, so a refused stage leaves the selection and race
    /// context as they were. It does not set the awaited stage, because ShowUpcomingRace also calls
    /// it for a race that is still ahead.
    /// </summary>
    static bool TryConfigureRace(int stageIndex, out string? fault)
    {
        var stage = StageAt(stageIndex);
        var car = stage!.LoanerCar ?? CarInventory.ActiveCarDefinition;
        // The car is tested first: a stage with neither car nor track reports "no drivable car",
        // but a driving tutorial may lack a car and reports "no track".
        fault = stage switch
        {
            { DrivingTutorial: false } when car == null => "no drivable car",
            { Track: null } => "no track",
            _ => null,
        };
        if (fault != null) return false;

        if (!stage.DrivingTutorial) SelectionState.SelectedCar = car!;
        var config = RaceConfigFactory.FromMissionStage(ActiveMission, stage, stageIndex);
        if (config!.IsDrivingTutorial) DrivingTutorialRace.Dress(config);
        SelectionState.SelectedTrack = config.Track;
        StoryRaceContext.Begin(config);
        return true;
    }

    static bool StartRace(RunKind kind)
    {
        RecordsRaceContext.Clear();
        GhostCar.UseLocalBestGhost();
        // Comparing with true turns a missing Navigator into a failed start.
        return Navigator?.StartRace(RunTicket.ToStoryBeat(kind)) == true;
    }

    // A cutscene that follows takes over where the race ended.
    static void LeaveTheRoad()
    {
        if (StageAt(StageIndex + 1) is { Type: MissionStageType.Cutscene, Cutscene: not null }) return;
        if (IsIntro(ActiveMission)) Navigator?.ReturnToIntroGarage(immediate: false);
        else Navigator?.ReturnToPrologueMap();
    }

    /// <summary>
    /// Selects the active car again because TryConfigureRace may have put a loaner in its place.
    /// </summary>
    static void ExitRaceStage()
    {
        (awaited, victoryCutscenePlayed) = (null, false);
        CarInventory.SelectActiveCar();
        StoryRaceContext.Clear();
    }
}
