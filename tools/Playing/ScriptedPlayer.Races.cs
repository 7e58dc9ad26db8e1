using Vantor.Data;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Tools;

public sealed partial class ScriptedPlayer
{
    const float RaceStartPatience = 90f;

    /// <summary>Starts a race as the menus do, and waits until its loading cover has gone.</summary>
    public ScriptedPlayer StartRace(DriveSetup setup)
    {
        (SelectionState.SelectedTrack, SelectionState.SelectedStage) = (setup.Track, setup.Stage);
        StoryRaceContext.Begin(setup.ToRace());
        StoryRaceContext.DebugConditions = setup.Conditions;
        if (!Navigator.StartRace(RunTicket.ToMainMenu(RunKind.Debug))) throw Failure("No race can start");
        return WaitUntil(() => !Navigator.IsRaceLoading() && GameManager.Instance is { SpawnInProgress: false }, "the race", RaceStartPatience);
    }
}
