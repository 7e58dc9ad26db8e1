/*
 * Checks how a race ends: cars roll out and park, the camera frames them, speakers and lanterns
 * stay out of the way, and the gates show the right state. Some tests drive over the line and let
 * the ending run. Others call FilmField, which places the finish camera for a set of marks at any
 * distance, and then project points of the scene into the picture. Viewport values run from 0 to 1
 * across the picture. Where a jolt is looked for, the change between neighbouring frames is
 * compared, not the position itself.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class FinishStagingTests : RaceTest
{
    static RaceGateDirector Gates => RaceGateDirector.Instance;

    [Theory]
    [InlineData(0), InlineData(1), InlineData(4)]
    public void TheFieldParksApartOnTheRoadAndInThePicture(int rivals)
    {
        Move(Road.RaceLength - 60f, Player);
        // The rivals follow at 20 m intervals, so they reach the line one after another.
        for (int i = 1; i <= rivals; i++) AddRival($"{i}", -20f * i);
        Player.Node.Add<SimpleDriver>();
        Until(() => Game.CurrentState == GameState.Finished);
        GameLoop.AdvanceFor(3f);    // the results must not stand over an empty road

        List<CarController_V2> parked = Scenes.FindAll<CarController_V2>();
        // At most four cars are kept: four rivals and the player make five, and one is taken away.
        Assert.Equal(Math.Min(rivals + 1, 4), parked.Count);
        foreach (CarController_V2 car in parked)
        {
            Assert.Equal(0f, RaceEndingDirector.Instance.SpeedOf(car), 0.01f);
            // Three metres between the cars' origins, checked for every pair.
            Assert.All(parked.Except([car]), other => Assert.True(Vector3.Distance(car.Node.Position, other.Node.Position) > 3f));
            Vector3 seen = Camera.Main.WorldToViewport(car.Node.Position);
            Assert.InRange(seen.X, 0.05f, 0.95f);
            // The lower and upper edges of the picture are left free, so the height range is
            // narrower than the width range.
            Assert.InRange(seen.Y, 0.44f, 0.85f);
        }
        FinishSpotlight light = Scenes.Find<FinishSpotlight>();
        Assert.Equal(1f, light.Level);
        // Flat leaves out the height, since the light need only stand over the player's car.
        Assert.InRange((light.Node.Position - Player.Node.Position).Flat.Length(), 0f, 0.3f);
    }

    /// <summary>
    /// At 25 m/s the car is still rolling after one second; the longer waits let it slow down or
    /// stop first. Compose must find a mark in each case.
    /// </summary>
    [Theory]
    [InlineData(1f), InlineData(5f), InlineData(10f)]
    public void WhetherTheCarStillRollsOrStandsItIsSoonOnItsMark(float secondsRolled)
    {
        Player.TeleportToDistance(Road.RaceLength / 2f, 25f);
        RaceEndingDirector ending = RaceEndingDirector.Instance;
        ending.Coast(Player, Road, RaceEndingDirector.CoastDeceleration);
        GameLoop.AdvanceFor(secondsRolled);
        Assert.True(ending.Compose([new StagedCar { Car = Player }], [], out _, out _, out Vector3 mark, out _));
        GameLoop.AdvanceFor(2f);
        // Two seconds after Compose the car must be within 0.3 m of the mark it was given.
        Assert.InRange((Player.Node.Position - mark).Flat.Length(), 0f, 0.3f);
    }

    [Fact]
    public void NoLanternsHangBetweenTheLensAndAFullField()
    {
        Node arch = Road.FindSite("Ozuvi arch");
        // Tries each whole metre of the road, takes the one nearest to the arch and goes 14 m back
        // from it.
        float before = Enumerable.Range(0, (int)Road.SplineLength).MinBy(DistanceToArch) - 14f;
        FilmFullField(before);
        Assert.InRange(Camera.Main.Node.Position.Y - arch.Position.Y, 1f, 5f);

        float DistanceToArch(int metres) =>
            Road.GetPointAtDistance(metres, out Vector3 point, out _, out _) ? Vector3.Distance(point, arch.Position) : float.MaxValue;
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void UphillAndDownhillAFullFieldInAGalleryIsSeenFromUnderItsRoof(bool reversed)
    {
        // The list holds start and end of each covered span in turn, so the mean of the first two
        // entries is the middle of the first gallery.
        List<float> roofs = [];
        Road.AppendCoveredSpans(roofs, []);
        Road.DriveReversed = reversed;
        FilmFullField(Road.RawDistance((roofs[0] + roofs[1]) / 2f));
        Vector3 lens = Camera.Main.Node.Position;
        Assert.True(Road.GetNearestSplinePoint(lens, out Vector3 under, out _, out _));
        // The height is taken from the road under the lens, not under the cars, because the road
        // climbs or falls between them.
        Assert.InRange(lens.Y - under.Y, 1f, 4.5f);
    }

    [Fact]
    public void InsideABendNoWallStandsBetweenALowLensAndEitherOfTwoCars()
    {
        TestDrive.Open(DriveSetup.From("akebi-s3", new Arguments()));
        for (float distance = 0f; distance < Road.SplineLength; distance += 15f)
        {
            FilmField(distance, FinishStage.Duel);
            Vector3 lens = Camera.Main.Node.Position;
            Assert.True(Road.GetPointAtDistance(distance, out Vector3 focus, out Vector3 tangent, out Vector3 right));
            // Above 6 m the camera looks down from a crane and over the walls, so only low lenses
            // are tested.
            if (lens.Y - focus.Y > 6f) continue;
            foreach (Vector2 mark in FinishStage.Duel)
            {
                // A point 30 percent of the way from the car to the lens. If it lies outside the
                // road, a wall at the edge would cut the view.
                Vector3 between = Vector3.Lerp(focus + tangent * mark.X + right * mark.Y, lens, 0.3f);
                Assert.True(Road.GetNearestSplinePoint(between, out Vector3 middle, out _, out float there));
                // The half width is asked for on the side where the point lies, given by its
                // signed offset, as the road need not be equally wide on both.
                float halfWidth = Road.GetHalfWidthAtDistance(there, Vector3.Dot(between - middle, right));
                Assert.InRange((between - middle).Flat.Length(), 0f, halfWidth + 0.1f);
            }
        }
    }

    [Fact]
    public void OfThreeCarsTheFirstHidesNoneAndNoneIsADot()
    {
        for (float distance = 20f; distance < Road.SplineLength; distance += 15f)
        {
            FilmField(distance, FinishStage.Pack[..3]);
            Assert.True(Road.GetPointAtDistance(distance, out Vector3 focus, out Vector3 tangent, out Vector3 right));
            // Beyond 32 m the cars would be too small in the picture.
            Assert.InRange((Camera.Main.Node.Position - focus).Flat.Length(), 0f, 32f);
            if (Camera.Main.Node.Position.Y - focus.Y > 6f) continue;
            float[] seen = [.. FinishStage.Pack[..3].Select(mark => Camera.Main.WorldToViewport(focus + tangent * mark.X + right * mark.Y).X)];
            // Half a car's width as seen on the screen, measured from the first car to a point 0.9
            // m right of the focus. It shrinks with distance, so the gap asked for fits each shot.
            float halfCar = MathF.Abs(Camera.Main.WorldToViewport(focus + right * 0.9f).X - seen[0]);
            Assert.All(seen[1..], other => Assert.True(MathF.Abs(other - seen[0]) > halfCar, $"at {distance} m"));
        }
    }

    [Fact]
    public void FromACraneOverABendTheFiguresCoverNeitherOfTwoCars()
    {
        // The height in the picture above which the figures stand. A point on a car must stay
        // below it.
        const float Figures = 0.72f;
        TestDrive.Open(DriveSetup.From("akebi-s1", new Arguments()));
        foreach (float distance in new[] { 1010f, 3630f, 4510f })
        {
            FilmField(distance, FinishStage.Duel);
            Assert.True(Road.GetPointAtDistance(distance, out Vector3 focus, out Vector3 tangent, out Vector3 right));
            // Makes sure these places really give a crane shot; with a low lens the test would
            // prove nothing.
            Assert.True(Camera.Main.Node.Position.Y - focus.Y > 6f);
            // 1.35 m above the road stands for the top of a car, the part that would reach the
            // figures first.
            foreach (Vector2 mark in FinishStage.Duel)
                Assert.InRange(Camera.Main.WorldToViewport(focus + tangent * mark.X + right * mark.Y + Vector3.Up * 1.35f).Y, 0f, Figures);
        }
    }

    [Fact]
    public void NoLampHangsAcrossThePictureOfFourCars()
    {
        for (float distance = 20f; distance < Road.SplineLength; distance += 15f)
        {
            FilmFullField(distance);
            // Z is the depth in front of the lens. A lamp counts only if it is inside the frame
            // and nearer than 11 m, where it would look large.
            Assert.DoesNotContain(Road.Lamps.Select(lamp => Camera.Main.WorldToViewport(lamp)),
                seen => seen is { X: > 0f and < 1f, Y: > 0f and < 1f, Z: > 0f and < 11f });
        }
    }

    [Theory]
    [InlineData(728f), InlineData(892f)]
    public void InAHairpinNoTreeHidesACar(float distance)
    {
        TestDrive.Open(DriveSetup.From("akebi-s3", new Arguments()) with { Rivals = 3 });
        StagedCar[] cast = [.. RaceSession.Instance.Standings.Select(entrant => new StagedCar { Car = entrant.Car })];
        // Pose sets out the cast at this distance and returns the focus that the camera needs
        // next, so it must come before BeginFinishStage.
        Assert.True(FinishStage.Pose(Road, cast, distance, out Vector3 focus, out float focusDistance, out _, out _, out _));
        GameManager.GameplayCamera.BeginFinishStage(focus, focusDistance, cast.Select(car => car.Root));
        (Vector3 lens, Vector3 ahead) = (Camera.Main.Node.Position, Camera.Main.Node.Forward.Flat.Normalized());
        foreach (Vector3 sight in cast.Select(car => car.Root.Position - lens))
        {
            Assert.DoesNotContain(Road.Crowns, crown =>
            {
                // Depth is measured along the level view direction. The sight line is then
                // followed to that same depth: with a car 20 m ahead and a crown at 5 m, a quarter
                // of the way. If that point lies within the crown's reach, sideways and in height,
                // the tree hides the car. Crowns 7 m or more away are not checked.
                float depth = Vector3.Dot(crown.Middle - lens, ahead);
                Vector3 apart = lens + sight * depth / Vector3.Dot(sight, ahead) - crown.Middle;
                return depth is > 0f and < 7f && apart.Flat.Length() < crown.Reach.X && MathF.Abs(apart.Y) < crown.Reach.Y;
            });
        }
    }

    static void FilmFullField(float distance) => FilmField(distance, FinishStage.Pack);

    /// <summary>
    /// Films cars that need not exist. A mark's X runs along the road and its Y to the right, both
    /// from the focus, and all poses face along the road.
    /// </summary>
    static void FilmField(float distance, Vector2[] marks)
    {
        Assert.True(Road.GetPointAtDistance(distance, out Vector3 focus, out Vector3 tangent, out Vector3 right));
        GameManager.GameplayCamera.BeginFinishStage(focus, distance,
            marks.Select(mark => new StagePose(focus + tangent * mark.X + right * mark.Y, Turn.Look(tangent))));
    }

    /// <summary>
    /// The rival starts behind but is faster: 2 m at a difference of 7 m/s are made up in about 0.3
    /// s, 7.4 m at 15 m/s in about 0.5 s. They are then level, only 2.4 m or 2.6 m apart sideways.
    /// </summary>
    [Theory]
    [InlineData("vuzezad-s1", 30f, 37f, -2f, 1.2f)]
    [InlineData("akebi-s2", 20f, 35f, -7.4f, 1.3f)]    // the road is a third wider where the faster one stops
    public void CarsThatCrossTheLineSideBySideRollOutSideBySide(string stage, float speed, float rivalSpeed, float ahead, float lateral)
    {
        TestDrive.Open(DriveSetup.From(stage, new Arguments()));
        Game.StartAtOnce();
        GameLoop.Advance(Time.Step);
        Player.TeleportToDistance(Road.RaceEndDistance, speed, -lateral);
        CarController_V2 rival = AddRival("1", ahead);
        // Teleporting to its own distance keeps the rival's place along the road and sets only
        // speed and lateral offset.
        rival.TeleportToDistance(rival.RoadDistance, rivalSpeed, lateral);
        RaceEndingDirector.Instance.Begin(Player, Road);
        // Sixty steps of 0.1 s follow the cars for six seconds, so a touch on the way is found as
        // well as one at the end.
        for (int step = 0; step < 60; step++)
        {
            GameLoop.AdvanceFor(0.1f);
            Assert.True(Vector3.Distance(Player.Node.Position, rival.Node.Position) > 2.2f);
        }
    }

    [Fact]
    public void OfThreeCarsThatRollOutTheFastOnesPassBesideTheSlowOne()
    {
        Move(Road.RaceLength - 60f, Player);
        CarController_V2 near = AddRival("1", -14f), far = AddRival("2", -25f);
        // Both rivals are faster and start only 1.4 m and 0.8 m to the side of the player. That is
        // less than the 1.9 m demanded, so they have to move over before they draw level.
        Player.TeleportToDistance(Player.RoadDistance, 40f, 0.3f);
        near.TeleportToDistance(near.RoadDistance, 46f, 1.7f);
        far.TeleportToDistance(far.RoadDistance, 45f, -0.5f);
        RaceEndingDirector.Instance.Begin(Player, Road);
        for (int step = 0; step < 60; step++)
        {
            GameLoop.AdvanceFor(0.1f);
            foreach ((CarController_V2 one, CarController_V2 other) in new[] { (Player, near), (Player, far), (near, far) })
                Assert.True(Vector3.Distance(one.Node.Position, other.Node.Position) > 1.9f);
        }
    }

    [Theory]
    [InlineData(60f), InlineData(15f)]
    public void AtTheLineNeitherTheCarNorTheLensJumps(float framesASecond)
    {
        Move(Road.RaceLength - 100f, Player);
        Player.TeleportToDistance(Player.RoadDistance, 30f);
        Player.Node.Add<SimpleDriver>();
        GameLoop.AdvanceFor(1f);
        // The count rises only once the finish presentation is active, so the checks cover the
        // approach, the line itself and the first frames beyond it.
        for (int framesBeyond = 0; framesBeyond < 5; framesBeyond += Game.FinishPresentationActive ? 1 : 0)
        {
            Vector3 car = Player.Node.Position, lens = Camera.Main.Node.Position;
            float shade = Graphics.Vignette;
            GameLoop.Advance(1f / framesASecond);
            // Multiplying by the frame rate turns a step into metres a second, so the same limits
            // hold at 15 and at 60 frames a second.
            Assert.InRange(Vector3.Distance(Player.Node.Position, car) * framesASecond, 25f, 45f);
            Assert.InRange(Vector3.Distance(Camera.Main.Node.Position, lens) * framesASecond, 15f, 45f);
            Assert.InRange((Graphics.Vignette - shade) * framesASecond, -3f, 3f);
        }
    }

    [Fact]
    public void WhoeverSlidesOverTheLineStaysInThePictureWithoutAJolt()
    {
        const float Frame = 1f / 60f;
        Drive.StartAutopilot(cornerBias: 1f);
        while (MathF.Abs(Player.BodyDriftAngle) < 25f) GameLoop.Advance(Frame);
        (Vector2 seen, Vector2 way, float heading, float turn) = (default, default, 0f, 0f);
        for (int frame = 0; frame < 100; frame++)
        {
            // Five frames of the ordinary chase view come first, so the change to the finish view
            // falls within the frames compared.
            if (frame == 5) Drive.ChaseCamera.BeginFinishEaseOut();
            GameLoop.Advance(Frame);
            (Vector2 seenBefore, Vector2 wayBefore, float headingBefore, float turnBefore) = (seen, way, heading, turn);
            (seen, heading) = (Camera.Main.WorldToViewport(Player.Node.Position).XY, Turn.Heading(Camera.Main.Node.Forward));
            (way, turn) = (seen - seenBefore, Maths.DeltaAngle(headingBefore, heading));
            // The first values are measured from zeros and not from a real frame, so they would
            // look like a jolt.
            if (frame <= 2) continue;
            // Compares two successive steps and not two positions: steady movement across the
            // picture is allowed, a sudden change of it is not.
            Assert.InRange(Vector2.Distance(way, wayBefore), 0f, 0.0025f);
            Assert.InRange(seen.X, 0.4f, 0.6f);
            Assert.InRange(turn - turnBefore, -0.3f, 0.3f);
        }
    }

    [Fact]
    public void FromTheBonnetNoFinishLeadsThroughTheCabin()
    {
        Press(Key.V);
        Drive.ChaseCamera.BeginFinishEaseOut();
        for (int frame = 0; frame < 60; frame++)
        {
            GameLoop.Advance();
            // Z is the place along the car's own axis. From the first frame on the lens must be at
            // least 4 m behind, so it may not glide back from the bonnet through the car.
            Assert.InRange(Player.Node.PointToLocal(Camera.Main.Node.Position).Z, -20f, -4f);
        }
    }

    [Fact]
    public void TheLookBackStandsAheadOfTheCarUntilItIsEnded()
    {
        Drive.ChaseCamera.BeginFinishLookBack();
        // The view key must not change the camera while the look back is on.
        Press(Key.V);
        Assert.InRange(Player.Node.PointToLocal(Camera.Main.Node.Position).Z, 3f, 9f);
        Drive.ChaseCamera.EndFinishLookBack();
        // Read without advancing a frame: ending the look back must restore view and field of view
        // at once.
        Assert.Equal((CameraView.Chase, 90f), (Drive.ChaseCamera.CurrentView, Camera.Main.fieldOfView));
        Assert.True(Player.Node.PointToLocal(Camera.Main.Node.Position).Z < -5f);
    }

    [Fact]
    public void TheCarMovesAsideForWhoeverSpeaks()
    {
        Drive.ChaseCamera.BeginFinishEaseOut();
        GameLoop.AdvanceFor(2f);
        Assert.InRange(Seen(), 0.4f, 0.6f);
        Assert.True(DialoguePlayer.Play("s1.cup.drift_qf.win"));
        GameLoop.AdvanceFor(3f);
        // The car goes to the side opposite the speaker: for one on the left it stands right of
        // the middle, between 0.65 and 0.85.
        if (DialoguePlayer.SpeakerSide == DialogueSide.Left) Assert.InRange(Seen(), 0.65f, 0.85f);
        else Assert.InRange(Seen(), 0.15f, 0.35f);

        // A function and not a value, since the car's place must be projected afresh after each
        // wait.
        float Seen() => Camera.Main.WorldToViewport(Player.Node.Position).X;
    }

    [Fact]
    public void AsSpeakersTakeTurnsTheLensBehindTheResultsSwingsWithoutAJolt()
    {
        const float Frame = 1f / 60f;
        FilmField(Player.RoadDistance, FinishStage.Duel);
        Assert.True(DialoguePlayer.Play("s1.rival.ren_battle.win"));
        GameLoop.AdvanceFor(1f);
        (float heading, float turn) = (Turn.Heading(Camera.Main.Node.Forward), 0f);
        for (int frame = 0; DialoguePlayer.IsPlaying; frame++)
        {
            // Enter goes down on frames 0, 20, 40 and so on and up one frame later, which moves
            // the dialogue on about three times a second.
            if (frame % 20 == 0) Input.SendKey(Key.Enter, down: true);
            if (frame % 20 == 1) Input.SendKey(Key.Enter, down: false);
            GameLoop.Advance(Frame);
            (float headingBefore, float turnBefore) = (heading, turn);
            heading = Turn.Heading(Camera.Main.Node.Forward);
            turn = Maths.DeltaAngle(headingBefore, heading);
            // The lens may swing, but its turn may change by no more than 0.3 degrees from one
            // frame to the next.
            Assert.InRange(turn - turnBefore, -0.3f, 0.3f);
        }
    }

    [Fact]
    public void AStagesGatesFlashForACarButNotForAJump()
    {
        Assert.Equal((HologramGateState.Start, HologramGateState.Finish), (Gates.StartGate.State, Gates.FinishGate.State));
        float before = Gates.StartGate.PulseStart;
        // Move counts from where the car stands, so 80 m forward and 80 m back cross the gate
        // twice and end at the start. Steps that long are taken as jumps, while the 10 m below
        // pass for driving.
        Move(80f, Player);
        Move(-80f, Player);
        Assert.Equal(before, Gates.StartGate.PulseStart);
        Move(10f, Player);
        Assert.True(Gates.StartGate.PulseStart > before);

        Race(race => race.IsPartsRunPrototype = true);
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal((HologramGateState.Hidden, HologramGateState.Hidden), (Gates.StartGate.State, Gates.FinishGate.State));
        // Taking the errors here also shows that the change of race caused exactly one.
        Assert.Contains("not this job's truck", Assert.Single(TakeErrors()));
    }

    /// <summary>
    /// The state is read with the car 100 m before the line, when the gate already announces what
    /// comes next: Lap at the end of the first lap, FinalLap at the end of the second, Finish at
    /// the end of the third. The 200 m after it carry the car over the line.
    /// </summary>
    [Fact]
    public void OneGateCountsTheLaps()
    {
        Race(race => (race.Mode, race.BattleLapCount) = (StoryRaceMode.Battle, 3));
        Move(100f, Player);
        List<HologramGateState> met = [Gates.StartGate.State];
        for (int lap = 0; lap < 3; lap++)
        {
            Move(Road.RaceLength - 200f, Player);
            met.Add(Gates.StartGate.State);
            Move(200f, Player);
        }
        Assert.Null(Gates.FinishGate);
        Assert.Equal("Start Lap FinalLap Finish", string.Join(' ', met));
        Assert.Equal(RaceEndCause.FinishLine, RaceEndReport.Cause);
        // The label for lap 3 of 5 is a quarter wide and 1/32 high. It begins two widths across
        // (0.5 / 0.25) and 21 heights along (0.65625 / 0.03125).
        Assert.Equal(new Vector4(0.5f, 0.65625f, 0.25f, 0.03125f), HologramLabelAtlas.GetRect(HologramGateState.Lap, 3, 5));
    }
}
