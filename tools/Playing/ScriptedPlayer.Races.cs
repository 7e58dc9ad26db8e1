using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Tools;

public sealed partial class ScriptedPlayer
{
    const float RaceStartPatience = 90f;

    /// <summary>Starts a race as the menus do, and waits until its loading cover has gone.</summary>
    /// <param name="ghost">A recorded run to race against.</param>
    public ScriptedPlayer StartRace(DriveSetup setup, byte[] ghost = null)
    {
        BeginRace(setup, RunTicket.ToMainMenu(RunKind.Debug), ghost);
        return WaitUntil(() => !Navigator.IsRaceLoading() && GameManager.Instance is { SpawnInProgress: false }, "the race", RaceStartPatience);
    }

    /// <summary>As <see cref="StartRace"/>, but it returns as the cover begins to close.</summary>
    public void BeginRace(DriveSetup setup, RunTicket ticket, byte[] ghost = null)
    {
        RaceConfig race = setup.ToRace();
        race.IsRanked = race.UsesGhost = ghost != null;
        (SelectionState.SelectedTrack, SelectionState.SelectedStage) = (setup.Track, setup.Stage);
        StoryRaceContext.Begin(race);
        StoryRaceContext.DebugConditions = setup.Conditions;
        if (ghost != null) GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), ghost, "EARLIER");
        if (!Navigator.StartRace(ticket)) throw Failure("No race can start");
    }
}
