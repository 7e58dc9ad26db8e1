/*
 * Follows a race from spawn through roll-in, countdown, driving and finish to the parked car, and
 * checks the timing, the events and the camera at the joints between these phases. Tests spawn or
 * start a race with an optional change to its configuration, then advance frames, tap, or move
 * cars along the road. Waiting for a condition yields the seconds it took, which is how phase
 * lengths are asserted. A shared helper brings a player and a rival over the line with a chosen
 * gap. Several tests interrupt a phase, by lost focus, a retry or quitting, and check that nothing
 * of it lingers.
 */
using Vantor.Cutscenes;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class RaceFlowTests : RaceTest
{
    [Fact]
    public void ARunTellsItsEventsInOrderAndEndsParked()
    {
        // The handlers share one list, so its order shows how events of different sources
        // interleave. They are attached before the spawn because the loading state is the first
        // entry expected.
        List<string> heard = [];
        Game.StateChanged += state => heard.Add($"{state}");
        Game.RacePreparationStarted += () => heard.Add("prepare");
        Game.ContentSpawned += () => heard.Add("spawned");
        Game.CountdownTick += count => heard.Add($"{count}");
        Game.RaceStarted += () => heard.Add("race");
        Game.RunEnded += () => heard.Add("ended");
        FinishLineTrigger.RunStarted += () => heard.Add("clock");
        FinishLineTrigger.RunFinished += () => heard.Add("line");
        RaceEndReport.Ended += _ => heard.Add(RaceEndReport.Headline);

        Spawn();
        // The delta runs from the start line to the car, so a negative value means the car stands
        // 3.4 m behind the line.
        Assert.Equal(-3.4f, Road.SignedDistanceDelta(Road.RaceStartDistance, NearestDistance(Player)), 0.3f);
        // The three parts add up to 3.8 s between spawn and countdown.
        Assert.Equal(0.3f + 1.7f + 1.8f, Until(() => Game.CountdownActive), 0.15f);
        Assert.Equal(3f, Until(() => Game.CurrentState == GameState.Racing), 0.1f);
        // The car has rolled the missing 3.4 m during the intro and countdown, and is on the line
        // as racing begins.
        Assert.Equal(0f, Road.SignedDistanceDelta(Road.RaceStartDistance, NearestDistance(Player)), 0.1f);
        Player.Node.Add<SimpleDriver>();
        // The move stops 100 m short, which leaves the driver component to cross the line under
        // way.
        Move(Road.RaceLength - 100f, Player);
        Until(() => Game.FinishPresentationActive);
        // The finish has already begun, so these two further requests must neither repeat an event
        // nor replace the reported cause. The single FINISH, line and ended in the expected text
        // prove it.
        Game.FinishRace();
        Run.FinishEarly(RaceEndCause.SessionEnded);
        Assert.Equal(1.3f, Until(() => Game.CurrentState == GameState.Finished), 0.05f);
        // The racing state comes first, then the clock, then the race event, and the zero tick
        // last; at the end, the report precedes the line and the end of the run. Code that listens
        // to these events can depend on that order.
        Assert.Equal("Loading prepare spawned 3 2 1 Racing clock race 0 FINISH line ended Finished", string.Join(' ', heard));
        Until(() => RaceEndingDirector.Instance.SpeedOf(Player) < 0.01f);
    }

    [Fact]
    public void ALoopBeginsAtTheTracksOwnLineWhateverStageWasLastPicked()
    {
        float line = Road.RaceStartDistance;
        // Another stage is selected after the line was read, so a start taken from the selection
        // would differ from it.
        SelectionState.SelectedStage = SelectionState.SelectedTrack.Stages[2];
        Spawn(race => (race.TrackStageId, race.UseFullLoop) = (null, true));
        Assert.Equal((line, true), (Road.RaceStartDistance, Road.RaceIsFullLoop));
    }

    [Theory]
    [InlineData(CameraView.Chase, 0.2f, 2f), InlineData(CameraView.Front, 0.8f, 6f)]
    public void TheCountdownsOrbitEndsInTheViewOfTheRaceWithoutAJump(CameraView view, float metres, float degrees)
    {
        Spawn();
        // The view is changed before the tap starts the countdown, so the orbit has to end in the
        // bonnet view.
        if (view == CameraView.Front) Drive.ChaseCamera.CycleView();
        TapAnywhere();
        Assert.True(Game.CountdownActive);
        Node lens = Drive.ChaseCamera.Node;
        Camera picture = lens.Get<Camera>();
        // The loop runs from the countdown until 0.1 s into the race, so it spans the handover
        // from orbit to race camera. Limits apply to a single frame: 0.2 m in 1/60 s allows 12
        // m/s, and 0.8 m allows 48 m/s.
        while (Run.RunElapsed < 0.1f)
        {
            (Vector3 place, Quaternion turn, float drop, float shade) = (lens.Position, lens.Rotation, picture.drop, Graphics.Vignette);
            GameLoop.Advance(1f / 60f);
            Assert.InRange(Vector3.Distance(place, lens.Position), 0f, metres);
            Assert.InRange(Turn.Angle(turn, lens.Rotation), 0f, degrees);
            // Picture drop and vignette are checked as well, since a sudden change there shows as
            // a jump even when the lens moves smoothly.
            Assert.InRange(picture.drop - drop, -0.01f, 0.01f);
            Assert.InRange(Graphics.Vignette - shade, -0.02f, 0.02f);
        }
        Assert.False(Drive.ChaseCamera.ListenAtLens);
    }

    [Fact]
    public void TheWayToTheBonnetLeadsAlongTheSideWithoutANeighbour()
    {
        // The opponent list is borrowed from a free drive with one rival, converted to a race.
        Spawn(race => (race.Mode, race.Opponents) = (StoryRaceMode.Sprint, (Drive.Setup with { Rivals = 1 }).ToRace().Opponents));
        Drive.ChaseCamera.CycleView();
        TapAnywhere();
        CarController_V2 neighbour = Assert.Single(Session.Entrants, entrant => !entrant.IsPlayer).Car;
        while (Run.RunElapsed < 0.1f)
        {
            GameLoop.Advance();
            // In the neighbour's own space the test is independent of the road's direction. While
            // the lens is level with that car's body, it must be on the negative X side, clear of
            // the bodywork and no more than 10 m off.
            Vector3 lens = neighbour.Node.PointToLocal(Drive.ChaseCamera.Node.Position);
            if (MathF.Abs(lens.Z) < neighbour.BodyHalfLength) Assert.InRange(lens.X, -10f, -neighbour.BodyHalfWidth);
        }
    }

    [Fact]
    public void WhoeverChangesTheViewAsTheOrbitEndsSeesTheNewOneAtOnce()
    {
        Spawn();
        TapAnywhere();
        int last = 0;
        Game.CountdownTick += remaining => last = remaining;
        // Half a second after the tick of one lies midway through the last second of the
        // countdown.
        Until(() => last == 1);
        GameLoop.AdvanceFor(0.5f);
        foreach (CameraView view in (CameraView[])[CameraView.Front, CameraView.Chase])
        {
            Drive.ChaseCamera.CycleView();
            GameLoop.Advance();
            // In the player's space, positive Z is ahead of the car's origin. A sideways offset of
            // at most 0.2 after one frame shows that the lens is already in the new view and not
            // still swinging towards it.
            Vector3 place = Player.Node.PointToLocal(Drive.ChaseCamera.Node.Position);
            Assert.Equal((view, view == CameraView.Front), (Drive.ChaseCamera.CurrentView, place.Z > 0f));
            Assert.Equal(0f, place.X, 0.2f);
        }
    }

    [Fact]
    public void TheStartWaitsWhileTheScreenIsCoveredAndAReplaysWorldNeverStarts()
    {
        // While this callback returns true, the race stays in the loading state.
        Game.PreRaceRevealHold = () => true;
        Spawn(race => race.IsChase = true);
        GameLoop.AdvanceFor(1f);
        Assert.Equal(GameState.Loading, Game.CurrentState);
        Assert.Equal(16f, Player.ActualSpeed, 0.5f);    // the cover opens on a hunter who rolls
        Game.PreRaceRevealHold = null;
        // The chase goes straight to racing once the hold is gone; an ordinary intro and countdown
        // would take several seconds.
        Assert.InRange(Until(() => Game.CurrentState == GameState.Racing), 0f, 0.1f);

        // With no hold left, only the replay spawn itself can keep the game loading, the controls
        // frozen and the intro off.
        Game.SpawnReplayWorld();
        GameLoop.AdvanceFor(1f);
        Assert.Equal((GameState.Loading, true, false), (Game.CurrentState, Player.ControlsFrozen, Game.IntroCinematicActive));
    }

    [Theory]
    [InlineData(4f, true), InlineData(40f, false)]
    public void OnlyACloseFinishIsSlowAndATapEndsItAfterHalfASecond(float behind, bool photo)
    {
        FinishAhead(behind);
        // The tap comes 0.3 s after the finish, too early to end it, so the state must still be
        // racing. Another 0.25 s brings the total to 0.55 s, past the half second, and the next
        // press counts.
        GameLoop.AdvanceFor(0.3f);
        TapAnywhere();
        Assert.Equal((photo, GameState.Racing), (Game.PhotoFinish, Game.CurrentState));
        // A rival 4 m behind slows time to 0.35; one 40 m behind leaves it at normal speed.
        Assert.Equal(photo ? 0.35f : 1f, Time.Scale, 0.001f);
        GameLoop.AdvanceFor(0.25f);
        Press(Key.Space);
        Assert.Equal((GameState.Finished, true, 1f), (Game.CurrentState, Game.FinishMomentSkipped, Time.Scale));
    }

    [Theory]
    [InlineData(20f, 6f), InlineData(8f, 0f)]
    public void AtTheEndTheLensMakesRoomOnlyForARivalWhoKeepsUp(float rivalSpeed, float room)
    {
        Race(race => race.Mode = StoryRaceMode.Sprint);
        Move(60f, Player);
        CarController_V2 rival = AddRival("Kit", -6f);
        // The rival is released first so that the speed given below can carry it along.
        rival.SetFrozen(false);
        Player.TeleportToDistance(Player.RoadDistance, 20f);
        rival.TeleportToDistance(rival.RoadDistance, rivalSpeed, rival.LateralOffset);
        Move(10f, Player, rival);
        Run.FinishEarly(RaceEndCause.ChaseGoalReached);
        GameLoop.AdvanceFor(1.2f);
        // The negated local Z is the lens's distance behind the car. A rival matching the player's
        // 20 widens the expected band from 9–14 m to 15–20 m; one at 8 does not.
        Assert.InRange(-Player.Node.PointToLocal(Camera.Main.Node.Position).Z, 9f + room, 14f + room);
    }

    [Fact]
    public void ThePressThatBringsThePlayerBackSkipsNothing()
    {
        Spawn();
        ComeBack();
        Assert.True(Game.IntroCinematicActive);
        TapAnywhere();
        Assert.True(Game.CountdownActive);

        FinishAhead(40f);
        // At 0.7 s a tap would already end the finish, so a state that is still racing shows that
        // the returning tap was used up and not merely too early.
        GameLoop.AdvanceFor(0.7f);
        ComeBack();
        Assert.Equal(GameState.Racing, Game.CurrentState);
        TapAnywhere();
        Assert.Equal(GameState.Finished, Game.CurrentState);

        // Leaves for a second, returns and taps once. Time must run again afterwards, so the
        // caller's next tap is an ordinary one.
        static void ComeBack()
        {
            Application.SetFocused(false);
            GameLoop.AdvanceFor(1f);
            Application.SetFocused(true);
            TapAnywhere();
            GameLoop.Advance();
            Assert.False(Time.Held);
        }
    }

    [Fact]
    public void ARaceWaitsForWhoeverLosesTheGamepad()
    {
        Race();
        Input.HasGamepad = true;
        // A press on the pad makes it the device in use, so unplugging it takes the player's
        // controls away.
        Input.SendButton(PadButton.South, down: true);
        GameLoop.Advance();
        Input.HasGamepad = false;
        GameLoop.Advance();
        Assert.True(Time.Held);
    }

    // No frame runs while the window is away, nor between its return and that of the focus.
    [Fact]
    public void ARaceWaitsForWhoeverMinimisedIt()
    {
        Race();
        GameLoop.AdvanceFor(0.5f);
        float driven = Run.RunElapsed;
        Application.SetPaused(true);
        Application.SetFocused(false);
        Application.SetPaused(false);
        Application.SetFocused(true);
        // The clock must match exactly after half a second of frames, so the return alone does not
        // resume the race.
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(driven, Run.RunElapsed);
    }

    [Fact]
    public void ASceneBeforeTheRaceWaitsForAPlayerWhoIsAway()
    {
        // The scene is a single wait of 2 s, which makes the time still to run easy to predict.
        var scene = new CutsceneDefinition { id = "wait", steps = [new() { kind = CutsceneStepKind.Wait, seconds = 2f }] };
        Spawn(race => race.PreRaceCutscene = scene);
        GameLoop.AdvanceFor(0.5f);
        Application.SetFocused(false);
        GameLoop.AdvanceFor(5f);
        Application.SetFocused(true);
        Assert.True(CutsceneRunner.IsActive);
        TapAnywhere();
        // Half a second had played before the player left. The 5 s away do not count, so 1.5 s
        // remain, and the tap that brings the player back does not skip them.
        Assert.Equal(1.5f, Until(() => !CutsceneRunner.IsActive), 0.1f);
    }

    [Theory, InlineData(0, true), InlineData(100_000, false)]
    public void TheFinishCelebratesOnlyAWin(int score, bool celebrates)
    {
        // A target of zero is met by any run that scores nothing, while 100,000 is out of reach
        // for a car that is simply moved to the line. Both end at the line, so only winning
        // separates them.
        Race(race => (race.Mode, race.TargetScore) = (StoryRaceMode.DriftTrial, score));
        Move(Road.RaceLength, Player);
        Assert.Equal((RaceEndCause.FinishLine, celebrates), (RaceEndReport.Cause, Scenes.Find<FinishFountains>(Search.All).Enabled));
    }

    [Fact]
    public void SlowFramesMakeNoFasterRuns()
    {
        // About 60 m at a speed of 30 take 2 s, so a frame of 0.32 s usually has the crossing
        // somewhere inside it. Stopping the clock at the frame's end could add up to 0.32 s; the
        // tolerance allows just over one short frame.
        float[] seconds = [.. new[] { 0.02f, 0.32f }.Select(frame =>
        {
            Race();
            Player.TeleportToDistance(Road.AdvanceRaceDistance(Road.RaceEndDistance, -60f), 30f);
            while (FinishLineTrigger.IsRunUnderWay) GameLoop.Advance(frame);
            return Run.RunElapsed;
        })];
        Assert.Equal(seconds[0], seconds[1], 0.021f);
    }

    [Theory]
    [InlineData("spawn"), InlineData("roll-in"), InlineData("countdown"), InlineData("slow motion"), InlineData("result")]
    public void ARetryInAnyPhaseGivesAnOrdinaryRun(string phase)
    {
        if (phase == "spawn") Game.SpawnAndBeginRace();
        if (phase is "roll-in" or "countdown") Spawn();
        if (phase == "countdown") TapAnywhere();
        if (phase is "slow motion" or "result") FinishAhead(4f);
        // The waits land inside the named phase: 2.2 s is short of the 3.8 s before the countdown
        // and of the 3 s countdown itself, but beyond the 1.3 s the finish takes to reach the
        // result.
        GameLoop.AdvanceFor(phase switch { "spawn" => 0.04f, "slow motion" => 0.3f, _ => 2.2f });

        Race();
        Input.SendKey(Key.W, down: true);
        GameLoop.AdvanceFor(3f);
        // Slow motion and the finish camera change these values, so leftovers from the interrupted
        // phase would show here.
        Assert.Equal((1f, GameState.Racing, false), (Time.Scale, Game.CurrentState, Drive.ChaseCamera.ListenAtLens));
        Assert.Equal(3f, Run.RunElapsed, 0.05f);
        Assert.InRange(Run.RaceProgress, 10f, 80f);
        // One car means that the earlier player car is gone, and so is the rival added for the
        // finish phases.
        Assert.Single(Scenes.FindAll<CarController_V2>(Search.All));
    }

    [Fact]
    public void QuittingInTheSlowMotionLeavesTimeAndCameraAsTheyWere()
    {
        FinishAhead(4f);
        GameLoop.AdvanceFor(0.3f);
        // Quitting happens while time is slowed, so abandoning the run has to undo both the time
        // scale and the finish shot.
        Game.AbandonRun();
        GameLoop.AdvanceFor(2f);
        Assert.Equal((1f, GameState.Loading, false), (Time.Scale, Game.CurrentState, Drive.ChaseCamera.FinishShotActive));
    }

    [Fact]
    public void AHeldOrEndlessRunGoesOnPastTheLine()
    {
        Run.HoldDistanceFinish(300f);
        Move(400f, Player);
        // The held run reports itself finished once past its 300 m, yet its clock keeps going.
        Assert.Equal((true, true), (Run.IsFinished, FinishLineTrigger.IsRunUnderWay));
        Race(race => race.IsEndless = true);
        Move(Road.RaceLength + 50f, Player);
        // One race length plus 50 m counts as one completed lap, and progress towards an end stays
        // at zero because an endless run has none.
        Assert.Equal((1, 0f, true), (Run.CompletedLaps, Run.Progress01, FinishLineTrigger.IsRunUnderWay));
    }

    [Fact]
    public void TheStarterIsSlowedAndACarWithoutAModelFailsTheStartInPlainWords()
    {
        Race(race => race.TutorialCarOffer = new StarterCarOffer(DriveSetup.Cars[^1]));
        Assert.Equal((DriveSetup.Cars[^1], 0.7f), (Player.AppliedDefinition, Player.ExternalPaceMultiplier));
        // An empty definition has no model to build, so the start must fail with a readable
        // sentence as well as an error.
        Spawn(race => race.LoanerCar = new CarDefinition());
        Assert.Equal("This car could not be loaded.", Game.StartFailure);
        Assert.NotEmpty(TakeErrors());
    }

    /// <summary>
    /// Finds a car's distance along the road from its position, or -1 when no nearest point is
    /// found.
    /// </summary>
    static float NearestDistance(CarController_V2 car) =>
        Road.GetNearestSplinePoint(car.Node.Position, out _, out _, out float at) ? at : -1f;

    /// <summary>
    /// Brings the player over the line in a sprint with a rival the given metres behind. The first
    /// 60 m make room, so that even a rival 40 m back stands beyond the start. Both cars then go to
    /// 10 m before the end and cross in a separate short move, which leaves the finish presentation
    /// just begun.
    /// </summary>
    void FinishAhead(float metres)
    {
        Race(race => race.Mode = StoryRaceMode.Sprint);
        Move(60f, Player);
        CarController_V2 rival = AddRival("Kit", -metres);
        Player.TeleportToDistance(Player.RoadDistance, 20f);
        Move(Run.RemainingDistance - 10f, Player, rival);
        Move(10f, Player, rival);
        Assert.True(Game.FinishPresentationActive);
    }
}
