using Vantor.Data;

namespace Vantor.Story;

// Stages that are only watched. One that cannot play is passed over, and comes again when the mission is resumed.
public static partial class StoryMissionFlow
{
    static void BeginDialogueStage()
    {
        ShowUpcomingRace();
        // Awaits DialoguePlayer: Play(Stage.Dialogue, not scene-lit) and return; its end calls OnStageComplete while this stage still runs.
        SkipForThisRun();
    }

    static void BeginCutsceneStage()
    {
        // Awaits CutsceneRunner: PlayWithOutcome and return; block on Failed, or on a refused scene that has a stagingResourcePath.
        SkipForThisRun();
    }

    // Outside the opening, the talk before a race plays over that race's own screen.
    static void ShowUpcomingRace()
    {
        if (RacesFromTheMap || ActiveMission.Id == PrologueProgress.FirstDayMissionId) return;
        int next = NextStageFrom(StageIndex + 1);
        if (StageAt(next)?.Type == MissionStageType.Race && TryConfigureRace(next, out _)) Navigator?.GoToPreRace();
    }

    static void SkipForThisRun()
    {
        Log.Warning($"[Mission] {Stage.Type} stage {StageIndex} of '{ActiveMission.Id}' could not play; "
            + "skipping for this run (not saved).");
        OnStageComplete();
    }
}
