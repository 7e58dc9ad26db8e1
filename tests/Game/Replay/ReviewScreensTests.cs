/*
 * Drives the replay and the run analysis from the results screen of a short race, with taps, keys
 * and touches as a player would give them. Race boots the game, drives for some seconds, ends the
 * run at once and hands back a ScriptedPlayer standing on the results. The tests then read the
 * live singletons and views, so their steps build on one another: a playback time or a watched car
 * is right only after the taps before it. Both screens must lead back to the results, and the
 * replay must also leave the car and camera as they were.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.UI.Race;

namespace Vantor.Tests;

/// <summary>The two ways to look back on a race, from its results.</summary>
public sealed class ReviewScreensTests : SceneTest
{
    static LastRaceReplayManager Replay => LastRaceReplayManager.Instance;
    static Vector3 Parked => GameManager.Instance.PlayerCar.Node.Position;

    [Fact]
    public void The_replay_is_steered_by_its_controls_and_gives_the_results_back()
    {
        // Two rivals and the player make three cars, which is the 3 that the watched car's index
        // wraps round in below.
        ScriptedPlayer player = Race("--open-held --rivals 2", seconds: 14f).Wait(2f);
        (Vector3 parked, float drop) = (Parked, Camera.Main.drop);
        player.Tap("REPLAY").WaitFor<ReplayScreenView>().CheckScreen();
        player.Tap("playPauseButton").Tap("backTenButton").Tap("forwardTenButton");
        // Back ten stops at zero because less than ten seconds have played, so forward ten lands
        // on exactly 10.
        Assert.Equal((false, 10f, true), (Replay.Playing, Replay.PlaybackTime, player.Sees("0:10.00")));
        // Frame 500 at 10 s means 50 recorded frames a second; another recording rate would break
        // this index.
        Assert.Equal(Replay.Recording.Cars[Replay.TargetCarIndex].GhostFrames[500].Position.X, Replay.TargetActor.Node.Position.X, 0.01f);

        int watched = Replay.TargetCarIndex;
        player.Tap("targetPreviousButton").Tap("BONNET").WaitForText("BONNET CAM").Tap("timeline").Tap("speedButton").CheckScreen();
        // Wrapping matters when the first car was watched: 0 - 1 becomes 2, the last of three.
        Assert.Equal(Maths.Wrap(watched - 1, 3), Replay.TargetCarIndex);
        // A tap lands in the middle of the timeline, hence half the duration.
        Assert.Equal(Replay.Recording.Duration / 2f, Replay.PlaybackTime, 0.1f);

        // Held in hand, the film stands, also at its end, and its controls stay.
        player.Press(Key.Space).Hold("timeline").Wait(4.5f);
        Assert.Equal(Replay.Recording.Duration / 2f, Replay.PlaybackTime, 0.1f);
        Assert.Equal(0f, Vantor.Environment.WatchedCar.Speed);
        // The finger goes to the far right, past the end of the film, and back to the middle
        // before it lifts. Playback must go on after that, so touching the end while dragging may
        // not stop it.
        player.Touch(PointerAction.Move, new Vector2(Screen.Width, 0f)).Wait(0.1f).Touch(PointerAction.Move, player.Locate("timeline"));
        player.Touch(PointerAction.Up, player.Locate("timeline")).Wait(0.5f);
        Assert.True(Replay.Playing);

        player.Press(Key.Space).Tap("SPEED 2×").Press(Key.Space).Wait(4.5f);
        Assert.False(player.Sees("SPEED 0.25×"));
        // The label was gone after 4.5 s of playing; the key presses bring it back.
        player.Press(Key.Right).Press(Key.Right).WaitForText("SPEED 0.25×");
        Assert.False(Replay.Playing);

        player.Press(Key.Escape).Wait(0.1f);
        Assert.True(Replay.PlaybackActive);    // still behind the controls that fade
        player.WaitFor<PostRaceScreenView>();
        Assert.Empty(Scenes.FindAll<ReplayActor>(Search.All));
        Assert.True(GameManager.Instance.PlayerCar.Node.IsActiveInTree);
        player.Wait(2f);
        // The wait comes first so that a car set down wrongly has time to roll or fall away from
        // where it was parked.
        Assert.InRange(Vector3.Distance(parked, Parked), 0f, 0.1f);
        Assert.Equal(drop, Camera.Main.drop, 0.001f);
    }

    [Fact]
    public void The_analysis_flies_to_corners_and_incidents_and_back_leaves_them_first()
    {
        ScriptedPlayer player = Race("--open-held", seconds: 20f);
        RunAnalysisData run = RunAnalysisRecorder.LastRun;
        run.Events.Clear();
        // Three hits on neighbouring samples 5, 6 and 7 share one place on the map, so one is
        // listed and the other two stand behind "+2 MORE".
        run.Events.AddRange(Enumerable.Range(5, 3).Select(sample => new RunEvent(RunEventKind.WallContact, 0.5f, 0f, 0.33f, -1, sample)));

        player.Tap("DETAILS").WaitFor<RunAnalysisScreenView>().CheckScreen().Tap("+2 MORE").Tap("WALL HIT").WaitForText("START");
        player.Tap("nextButton").WaitForText("CORNER 1").Tap("speedTab").Wait(1f).CheckScreen();
        RunMapFlight flight = player.View<RunAnalysisScreenView>().Flight;
        Assert.InRange(flight.Zoom, 1.7f, 4f);
        Vector2 grip = (Vector2)Screen.Size * new Vector2(0.1f, 0.78f);
        player.Touch(PointerAction.Down, grip);
        // Six moves of 50 pixels make a drag of 300. The grip is changed within the argument, so
        // each move sends the new position and the release happens where the last one ended.
        for (int step = 0; step < 6; step++) player.Touch(PointerAction.Move, grip += new Vector2(0f, -50f));
        player.Touch(PointerAction.Up, grip);
        Assert.Equal(62f, flight.Tilt, 0.1f);

        player.Back().WaitForText("WORST CORNER").Tap("WORST CORNER");
        // Corner indices count from zero and the labels from one, so index 0 reads "CORNER 1".
        Assert.True(player.Sees($"CORNER {run.Corners.MaxBy(corner => corner.TimeLost).CornerIndex + 1}"));
        // The first step back leaves the corner, and only the second leaves the analysis.
        player.Back().Back().WaitFor<PostRaceScreenView>();
    }

    /// <summary>
    /// Each case lacks one of the two conditions: the first has the career but not the option, the
    /// second the option but a new save.
    /// </summary>
    [Theory]
    [InlineData("", "mid")]
    [InlineData("--open-held", "new")]
    public void Both_are_held_back_in_the_plain_game_and_before_the_menus_are_open(string options, string save)
    {
        ScriptedPlayer player = Race(options, seconds: 1f, save);
        Assert.Equal((false, false), (player.Sees("REPLAY"), player.Sees("DETAILS")));
    }

    /// <summary>
    /// Ends the run wherever the car happens to be, so the seconds driven set the length of the
    /// recording. The options are added last to the boot line.
    /// </summary>
    static ScriptedPlayer Race(string options, float seconds, string save = "mid")
    {
        ScriptedPlayer player = ScriptedPlayer.Boot($"--screen RacingHud --save {save} {options}").Drive(seconds);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);
        return player.WaitFor<PostRaceScreenView>().TapAnywhere();
    }
}
