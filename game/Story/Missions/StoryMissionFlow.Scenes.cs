using Vantor.Cutscenes;
using Vantor.Story.Dialogue;

namespace Vantor.Story;

// Stages that are only watched. One that cannot play is passed over, and comes again when the mission is resumed.
public static partial class StoryMissionFlow
{
    static bool victoryCutscenePlayed;

    /// <summary>Plays the won race's scene, once. When it answers false, the caller shows the results itself.</summary>
    public static bool PlayVictoryBeforeResults(Action showResults)
    {
        if (!AwaitingRace || victoryCutscenePlayed || StoryRaceContext.Active?.MissionId != ActiveMission.Id) return false;
        victoryCutscenePlayed = true;
        if (WinScene.Play(showResults)) return true;
        return victoryCutscenePlayed = false;
    }

    static void BeginDialogueStage()
    {
        ShowUpcomingRace();
        if (!DialoguePlayer.Play(Stage.Dialogue, WhileThisStageRuns(OnStageComplete))) SkipForThisRun();
    }

    static void BeginCutsceneStage()
    {
        var scene = Stage.Cutscene;
        Action goOn = WhileThisStageRuns(OnStageComplete);
        Action block = WhileThisStageRuns(() => BlockStage("cutscene destination was not reached"));
        if (CutsceneRunner.PlayWithOutcome(scene, outcome => (outcome == CutsceneOutcome.Failed ? block : goOn)())) return;
        if (string.IsNullOrEmpty(scene.StagingResourcePath)) SkipForThisRun();
        else BlockStage("arrival set could not be loaded");
    }

    static Action WhileThisStageRuns(Action action)
    {
        var (mission, index) = (ActiveMission, StageIndex);
        return () =>
        {
            if (ActiveMission == mission && StageIndex == index) action();
        };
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
