/*
 * Drives a story mission through its stages. Start picks a playable mission, works out where to
 * resume and calls RunStage, which skips stages that don't apply and hands the next to its Begin
 * method. A stage that ends comes back through OnStageComplete, which advances, stores progress
 * and calls RunStage again, until no stage is left and FinishMission completes the mission and
 * looks for a follow-up. ActiveMission, StageIndex and awaited are shared state, which Leave
 * resets.
 */
using Vantor.App;
using Vantor.Cutscenes;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.Story;

/// <summary>Runs one mission at a time, stage by stage. Its progress is stored after every stage that changes the game.</summary>
public static partial class StoryMissionFlow
{
    static MissionStageType? awaited;

    static StoryMissionFlow() => GameLoop.Resetting += Leave;

    public static StoryMissionDefinition ActiveMission { get; private set; }
    public static bool IsActive => ActiveMission != null;
    public static int StageIndex { get; private set; }

    static MenuNavigator? Navigator => MenuNavigator.Instance.OrNull();
    /// <summary>
    /// Null past the last stage in spite of the "!", which RunStage takes as the end of the
    /// mission.
    /// </summary>
    static MissionStage Stage => StageAt(StageIndex)!;
    static bool IsReplay => StoryMissions.IsCompleted(ActiveMission);

    public static bool IsAwaiting(MissionStageType type) => awaited == type;

    /// <param name="garageLocationEntry">The player came by the garage's place on the map.</param>
    public static void Start(StoryMissionDefinition? mission, bool garageLocationEntry = false)
    {
        if (Playable(mission) is not { } playable) return;
        if (EarlyCareerReceipts.GarageRevealPending || (EarlyCareerReceipts.MaintenanceLocationPending && !garageLocationEntry))
        {
            Cancel();
            Navigator?.ReturnToPrologueMap();
            return;
        }
        ClearWaits();
        // Must be set before ResumeIndex, since IsReplay and StageAt read it.
        ActiveMission = playable;
        StageIndex = ResumeIndex(playable);
        MenuNavigator.RefreshBackState();
        RunStage();
    }

    /// <summary>The stored progress stays.</summary>
    public static void Cancel()
    {
        // Leaving first means that an OnStageComplete call set off by the abort would find no
        // active mission and do nothing.
        Leave();
        CutsceneRunner.Abort();
        MenuNavigator.RefreshBackState();
    }

    static MissionStage? StageAt(int index) => ActiveMission?.Stages.ElementAtOrDefault(index);

    static bool IsIntro(StoryMissionDefinition mission) => mission?.Chapter is { IsPrologue: true };

    // The game may have been closed between a mission's last stage and its completion.
    static StoryMissionDefinition? Playable(StoryMissionDefinition? mission)
    {
        if (mission is not { Stages.Count: > 0 }) return null;
        if (StoryMissions.IsCompleted(mission) || StoryMissions.SavedStageIndex(mission) < mission.Stages.Count) return mission;
        StoryMissions.Complete(mission);
        // The pending mission may itself have all its stages done, so it goes through the same
        // check.
        return PrologueProgress.PendingMission is { } pending && pending != mission ? Playable(pending) : mission;
    }

    static int ResumeIndex(StoryMissionDefinition mission)
    {
        // Whoever has passed a corner of the first drive has heard what leads to it.
        if (DrivingTutorialRace.IsHalfDriven(mission)) return mission.stages.FindIndex(DrivingTutorialRace.IsTutorial);
        int index = IsReplay ? 0 : StoryMissions.SavedStageIndex(mission);
        // The game may have been closed before the story heard of the first car.
        if (!IsReplay && StorySave.HasProfile)
            index = Math.Max(index, mission.stages.FindIndex(stage => stage?.Type == MissionStageType.SelectStarterCar) + 1);
        // At least the race stage, and returned as it is, without the step back over dialogue
        // below.
        if (mission.Id == PrologueProgress.VurovMissionId) return Math.Max(index, mission.IndexOfStage(PrologueProgress.VurovRaceStageId));
        int care = mission.IndexOfStage(PrologueProgress.FirstRunCareStageId);
        if (mission.Id == PrologueProgress.FirstRunMissionId && care >= 0)
        {
            // With the care stage at 4, a first run resumes at 3 once it has reached 3 or gone
            // beyond; a replay does so only while there are no career stars.
            int beforeCare = Math.Max(care - 1, 0);
            if (IsReplay ? CareerStars.Total == 0 : index >= beforeCare) index = beforeCare;
        }

        // The talk that led into a stage is heard again.
        while (index < mission.Stages.Count && StageAt(index - 1)?.Type == MissionStageType.Dialogue) index--;
        // With dialogue at 0 and 1, a resume at 2 ends at 0, where StageAt(-1) gives null and
        // stops the loop. An index past the last stage is left alone.
        return index;
    }

    static void RunStage()
    {
        if (!IsActive) return;
        StageIndex = NextStageFrom(StageIndex);
        switch (Stage?.Type)
        {
            case null: FinishMission(); break;
            case MissionStageType.Dialogue: BeginDialogueStage(); break;
            case MissionStageType.Cutscene: BeginCutsceneStage(); break;
            case MissionStageType.Race: BeginRaceStage(); break;
            case MissionStageType.Payout: BeginPayoutStage(); break;
            default: BeginTaskStage(); break;
        }
    }

    static int NextStageFrom(int index)
    {
        while (index < ActiveMission.Stages.Count && ShouldSkip(StageAt(index))) index++;
        return index;
    }

    /// <summary>
    /// Judged anew whenever RunStage looks for the next stage, so a condition that has changed
    /// during the mission, such as HasProfile, counts at once.
    /// </summary>
    static bool ShouldSkip(MissionStage? stage) => stage?.Type switch
    {
        null => true,
        MissionStageType.Cutscene => stage.Cutscene == null,
        MissionStageType.Race => ActiveMission.Id == PrologueProgress.FirstRunMissionId && !IsReplay && CareerStars.Total > 0,
        MissionStageType.SelectStarterCar => StorySave.HasProfile,
        MissionStageType.CarCare or MissionStageType.Payout => IsReplay,
        _ => false,
    };

    static void OnStageComplete()
    {
        if (!IsActive) return;
        // Read before StageIndex moves on. A missing stage counts as gameplay, too.
        bool changedTheGame = Stage is not { IsGameplay: false };
        StageIndex++;
        if (changedTheGame && !IsReplay) StoryMissions.SaveStageProgress(ActiveMission, StageIndex);
        RunStage();
    }

    static void FinishMission()
    {
        // Both are read now: Leave clears ActiveMission, and Complete would turn a first run into
        // a replay.
        var (mission, replay) = (ActiveMission, IsReplay);
        Leave();
        MenuNavigator.RefreshBackState();
        if (!replay) StoryMissions.Complete(mission);
        // An intro mission leads straight into the next of its chapter; since Complete has run,
        // NextMission no longer returns this one.
        if (!replay && IsIntro(mission) && StoryMissions.NextMission is { } next && next.Chapter == mission.Chapter) Start(next);
        else if (PrologueProgress.PendingMission is { } pending && pending != mission) Start(pending);
        else Navigator?.ReturnToPrologueMap();
    }

    static void BlockStage(string? reason)
    {
        Log.Error($"[Mission] Stage {StageIndex} of '{ActiveMission?.Id}' is required but broken ({reason}). "
            + "The mission is stopped without progress, rewards or unlocks.");
        CarInventory.SelectActiveCar();
        Cancel();
        Navigator?.ReturnToPrologueMap();
        PopupService.Instance.OrNull()?.ShowMessage(
            LocalizationService.Get("ui.mission.blocked.title", "Mission unavailable"),
            LocalizationService.Get("ui.mission.blocked.message", "This mission can't start right now. Your progress is safe."));
    }

    static void Leave()
    {
        ClearWaits();
        ActiveMission = null!;
        StageIndex = 0;
    }

    static void ClearWaits()
    {
        awaited = null;
        AwaitingMapLaunch = false;
        FitRimsGift = null;
        victoryCutscenePlayed = false;
        StopListening();
    }
}
