using Vantor.Cutscenes;
using Vantor.Race;

namespace Vantor.Story;

/// <summary>The scene between a won story race and its results, played where the player's car has stopped.</summary>
static class WinScene
{
    public static bool Play(Action showResults)
    {
        if (StoryRaceContext.Active?.WinCutscene is not { } scene || StoryRaceContext.LastOutcome != RaceOutcome.Win) return false;
        if (GameManager.Instance is not { Track: { } track, PlayerCar: { } car } game) return false;
        var world = RaceCutsceneWorld.AtCar(track, car, scene);
        if (CutsceneRunner.Play(scene, showResults, world))
        {
            game.FinishMomentSkipped = false;    // whoever hurried on to the scene has yet to see the results unfold
            return true;
        }
        world.End();
        return false;
    }
}
