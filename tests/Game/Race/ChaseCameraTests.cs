/*
 * Moves a car by autopilot, by key or along a scripted path, steps the game loop and measures what
 * the chase camera makes of it: distance, heading, field of view and where the car lands in the
 * picture. The smoothness tests keep the last frame's values and bound the change, or the change
 * of the change, so that a jolt shows even where each single pose looks right. Most work on the
 * drive that the base class holds; two open a drive of their own on another stage. Several first
 * settle the camera, by SnapNow or some seconds of running, because a camera still catching up
 * would blur the measurement.
 */
using Vantor.Environment;
using Vantor.Race;
using Vantor.Story.Dialogue;

namespace Vantor.Tests;

public sealed class ChaseCameraTests : DriveTest
{
    /// <summary>
    /// An area with nothing of its own, for the backdrop test to hang a camera on.
    /// </summary>
    sealed class Stage : MenuArea;

    ChaseCameraController Chase => Drive.ChaseCamera;
    Camera Lens => Chase.Node.Get<Camera>();
    float Distance => Vector3.Distance(Chase.Node.Position, Drive.Car.Node.Position);

    /// <summary>
    /// A scale of 2 comes out as 1 and not as some upper limit, so a scale that is too large is
    /// dropped rather than clamped. 0.5 comes out as 1 too.
    /// </summary>
    [Theory]
    [InlineData(1f, 1f), InlineData(1.5f, 1.5f), InlineData(2f, 1f), InlineData(0.5f, 1f)]
    public void BehindAStandingCarItKeepsItsBaseOffset(float contextScale, float applied)
    {
        Chase.ContextDistanceScale = contextScale;
        Chase.SnapNow();
        Assert.Equal(ChaseCameraController.BaseOffset.Length() * applied, Distance, 0.01f);
        Assert.Equal(90f, Lens.fieldOfView);
    }

    [Fact]
    public void ThroughAStageOfSlidesTheCarStaysInTheMiddleAndTheViewMovesSmoothly()
    {
        Drive.StartAutopilot(cornerBias: 1f);
        float widest = 0f;
        // 60 * 40 frames of 1/60 s are 40 seconds of driving.
        for (int frame = 0; frame < 60 * 40; frame++)
        {
            Quaternion before = Chase.Node.Rotation;
            GameLoop.Advance(1f / 60f);
            // The viewport runs from 0 to 1, so 0.5 is its middle and the car may stray from there
            // by 12 % of the picture.
            Assert.InRange(Vector2.Distance(Lens.WorldToViewport(Drive.Car.Node.Position).XY, new Vector2(0.5f)), 0f, 0.12f);
            Assert.InRange(Turn.Angle(before, Chase.Node.Rotation), 0f, 3f);
            Assert.InRange(Lens.fieldOfView, 81f, 128f);
            widest = MathF.Max(widest, Lens.fieldOfView);
        }
        // A lens that stayed at its standing 90 degrees would pass the range check in the loop, so
        // this proves that the slides do widen it.
        Assert.True(widest > 96f);
    }

    [Theory]
    [InlineData(45f), InlineData(90f), InlineData(-90f)]
    public void BehindASlowCarThatSwingsRoundTheLensFollowsSlowlyAndStaysOverTheRoad(float degrees)
    {
        Drive.Road.GetPointAtDistance(Drive.Car.RoadDistance + 60f, out Vector3 place, out Vector3 ahead, out Vector3 right);
        // Standing 2 m right of the middle makes the two swings of 90 degrees unequal: one of them
        // carries the lens nearer to the road's edge.
        place += 2f * right;
        Drive.Car.DriveScripted(place, ahead, 0f, 0f);
        Chase.SnapNow();
        for (int frame = 0; frame < 180; frame++)
        {
            Quaternion before = Chase.Node.Rotation;
            // The car has its full new heading from the first frame on. As the view may turn by 4
            // degrees a frame at most, it needs 23 frames or more to make up 90.
            Drive.Car.DriveScripted(place, Turn.AboutUp(degrees) * ahead, 0f, 0f);
            GameLoop.Advance(1f / 60f);
            Assert.InRange(Turn.Angle(before, Chase.Node.Rotation), 0f, 4f);
            Drive.Road.GetNearestSplinePoint(Chase.Node.Position, out Vector3 middle, out _, out float under);
            // The width is taken at the road distance nearest to the lens, not at the car's, since
            // the two can differ where the road widens or narrows.
            Assert.InRange((Chase.Node.Position - middle).Flat.Length(), 0f, Drive.Road.GetHalfWidthAtDistance(under, 1f));
            Assert.InRange((Chase.Node.Position - place).Flat.Length(), 4f, 7f);
        }
    }

    [Fact]
    public void WhereASlideSwingsTheLensOutToTheRailsTheViewNeitherStopsNorStartsWithAJolt()
    {
        const float Speed = 25f, Frame = 1f / 60f;
        (float start, float heading, float turn) = (Drive.Car.RoadDistance + 20f, 0f, 0f);
        for (int frame = 0; frame < 180; frame++)
        {
            Drive.Road.GetPointAtDistance(start + frame * Frame * Speed, out Vector3 place, out Vector3 ahead, out Vector3 right);
            Drive.Car.DriveScripted(place + right, Turn.AboutUp(40f * MathF.Sin(5f * frame * Frame)) * ahead, Speed, 1f);
            GameLoop.Advance(Frame);
            (float headingBefore, float turnBefore) = (heading, turn);
            heading = Turn.Heading(Chase.Node.Forward);
            turn = Maths.DeltaAngle(headingBefore, heading);
            // The bound is on the change of the turn, so a steady turn passes at whatever rate and
            // a sudden start or stop fails. The first four frames are left out because heading and
            // turn begin at 0 and not at the camera's own values.
            if (frame > 3) Assert.InRange(turn - turnBefore, -0.8f, 0.8f);
        }
    }

    [Fact]
    public void TheViewRidesOutATailThatEachTapOfAKeySwings()
    {
        const float Speed = 30f, Frame = 1f / 60f, Swing = 10f;
        float start = Drive.Car.RoadDistance + 20f, widest = 0f;
        for (int frame = 0; frame < 120; frame++)
        {
            Drive.Road.GetPointAtDistance(start + frame * Frame * Speed, out Vector3 place, out Vector3 ahead, out _);
            Drive.Car.DriveScripted(place, Turn.AboutUp(Swing * MathF.Sin(16f * frame * Frame)) * ahead, Speed, 1f);
            GameLoop.Advance(Frame);
            // Measured against the road and not the car, and flattened so that slopes don't count.
            // The first half second is left for settling. With a swing of 10 degrees the view may
            // turn aside by 7, so a camera fixed to the tail would fail.
            if (frame > 30) widest = MathF.Max(widest, Turn.Angle(Turn.Look(Chase.Node.Forward.Flat), Turn.Look(ahead.Flat)));
        }
        Assert.InRange(widest, 0f, 0.7f * Swing);
    }

    [Fact]
    public void ThroughHairpinsTheViewTurnsEvenly()
    {
        TestDrive drive = TestDrive.Open(DriveSetup.From("akebi-s1", new Arguments()));
        drive.StartAutopilot(cornerBias: 0f);
        Node lens = drive.ChaseCamera.Node;
        (float heading, float turn, float change, int jolts) = (0f, 0f, 0f, 0);
        for (int frame = 0; frame < 60 * 40; frame++)
        {
            GameLoop.Advance(1f / 60f);
            (float headingBefore, float turnBefore, float changeBefore) = (heading, turn, change);
            heading = Turn.Heading(lens.Forward);
            turn = Maths.DeltaAngle(headingBefore, heading);
            change = turn - turnBefore;
            // Counts where the turn's change flips its sign with some weight: 0.2 followed by -0.2
            // gives -0.04 and counts, 0.1 followed by -0.1 gives -0.01 and doesn't. A smooth bend
            // keeps its sign over many frames.
            if (change * changeBefore < -0.02f) jolts++;
        }
        Assert.InRange(jolts, 0, 5);
    }

    [Fact]
    public void TheViewTurnsAsideForWhoeverSpeaksWithoutAJolt()
    {
        Assert.True(DialoguePlayer.Play("s1.cup.drift_qf.win"));
        float first = Turn.Heading(Chase.Node.Forward), heading = first, turn = 0f;
        for (int frame = 0; frame < 60; frame++)
        {
            GameLoop.Advance(1f / 60f);
            (float headingBefore, float turnBefore) = (heading, turn);
            heading = Turn.Heading(Chase.Node.Forward);
            turn = Maths.DeltaAngle(headingBefore, heading);
            Assert.InRange(turn - turnBefore, -0.4f, 0.4f);
        }
        // A camera that never moved would pass the loop, so the whole turn is checked as well.
        // DeltaAngle takes the short way round: from 350 to 5 degrees is 15, not -345.
        Assert.InRange(MathF.Abs(Maths.DeltaAngle(first, heading)), 5f, 20f);
    }

    [Fact]
    public void BehindACarThatIsSetDownAnotherWayRoundTheLensIsAtOnce()
    {
        Vector3 back = -Drive.Car.Node.Forward;
        Drive.Car.SetPose(Drive.Car.Node.Position, Turn.Look(back), back);
        // Three seconds let the view come to rest behind the car as it now faces. After the
        // recovery the lens gets a single frame, too little for a gradual swing.
        GameLoop.AdvanceFor(3f);
        Drive.Car.RecoverToRoad();
        GameLoop.Advance();
        Assert.InRange(Turn.Angle(Turn.Look(Chase.Node.Forward.Flat), Turn.Look(Drive.Car.Node.Forward.Flat)), 0f, 10f);
    }

    [Fact]
    public void AsTheCarRollsInTheLensNeverHopsAndKeepsItAboveItsDriversName()
    {
        // About 0.199 of the picture's height. Viewport heights grow upwards, so a corner of the
        // car must lie at this value or higher to clear the name.
        const float NameTop = (250f + 180f) / 2160f;
        Drive.Manager.SpawnAndBeginRace();
        AwaitSpawn();
        GameLoop.Advance();
        // The step stands in the loop's header, after the body, so each round but the first
        // compares two neighbouring frames; the first compares a position with itself.
        for (Vector3 before = Chase.Node.Position; Drive.Manager.IntroCinematicActive; GameLoop.Advance())
        {
            Assert.InRange(Vector3.Distance(before, Chase.Node.Position), 0f, 0.05f);
            before = Chase.Node.Position;
            foreach (float side in (float[])[-1f, 1f])
            {
                Vector3 corner = Drive.Car.Node.PointToWorld(new Vector3(side * Drive.Car.BodyHalfWidth, 0f, Drive.Car.BodyHalfLength));
                Assert.InRange(Lens.WorldToViewport(corner).Y, NameTop, 0.5f);
            }
        }
    }

    [Fact]
    public void ALongCarRollsInWithoutLeavingThePicture()
    {
        TestDrive drive = TestDrive.Open(DriveSetup.From("vuzezad-s1", new Arguments(["--car", "2500G"])));
        Camera lens = drive.ChaseCamera.Node.Get<Camera>();
        // Without this an intro that had already ended would leave the loop below with nothing to
        // check.
        Assert.True(drive.Manager.IntroCinematicActive);
        for (; drive.Manager.IntroCinematicActive; GameLoop.Advance())
        {
            foreach (var (side, end) in ((float, float)[])[(-1f, -1f), (-1f, 1f), (1f, -1f), (1f, 1f)])
            {
                Vector3 corner = drive.Car.Node.PointToWorld(new Vector3(side * drive.Car.BodyHalfWidth, 0f, end * drive.Car.BodyHalfLength));
                Assert.InRange(lens.WorldToViewport(corner).X, -0.02f, 1.02f);
            }
        }
    }

    [Fact]
    public void APictureThatLiesLowerIsDrawnWhereTheLensSaysThatItIs()
    {
        Assert.Equal(ChaseCameraController.PictureDrop, Lens.drop);
        Vector3 point = Drive.Car.Node.Position + Vector3.One, seen = Lens.WorldToViewport(point);
        // Projects the point by hand: dividing by W and mapping -1..1 to 0..1 must give the height
        // that the lens reports, its drop included. The way back through ViewportToWorld must then
        // meet the same point to within 1 cm.
        Vector4 clip = Vector4.Transform(new Vector4(point, 1f), Lens.WorldToClip);
        Assert.Equal(clip.Y / clip.W / 2f + 0.5f, seen.Y, 0.001f);
        Assert.Equal(0f, Vector3.Distance(point, Lens.ViewportToWorld(seen)), 0.01f);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void ABodyThatBreaksForAFrameLeavesTheCameraAndTheDrawnCarWhole(bool placeIsLost)
    {
        Drive.StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(3f);
        if (placeIsLost) Drive.Car.Rigidbody.Position = new(float.NaN);
        else Drive.Car.Rigidbody.Velocity = new(float.NaN);

        // A frame too short for a physics step sees the body before it is recovered.
        GameLoop.Advance(Time.Step / 100f);
        // NaN in either value spreads to the sum, so one check serves both cases. It proves that
        // the body is still broken after the frame just run, without which the test would show
        // nothing about such a frame.
        Assert.False((Drive.Car.Rigidbody.Position + Drive.Car.Rigidbody.Velocity).IsFinite());
        GameLoop.AdvanceFor(1f);
        Assert.All(Drive.Car.Node.FindAllInChildren<MeshRenderer>(), part => Assert.True(part.Node.Position.IsFinite(), part.Node.Name));
        Assert.InRange(Distance, 4f, 8f);
        Assert.InRange(Lens.fieldOfView, 81f, 128f);
    }

    [Fact]
    public void NitroWidensTheViewAtOnceAndLiftingNarrowsIt()
    {
        Input.SendKey(Key.W, down: true);
        GameLoop.AdvanceFor(0.5f);
        // The car stays at the road distance that it has; the call is there to give it its speed.
        Drive.Car.TeleportToDistance(Drive.Car.RoadDistance, 25f);
        GameLoop.AdvanceFor(0.3f);
        float pulling = Lens.fieldOfView;
        Input.SendKey(Key.W, down: false);
        GameLoop.AdvanceFor(1f);
        float lifted = Lens.fieldOfView;
        // Both values are taken with the nitro off, so this difference comes from the throttle
        // alone. The lifted value is then the base for the nitro's widening.
        Assert.InRange(pulling - lifted, 3f, 20f);

        Assert.True(Drive.Car.TryActivateNitro());
        // One frame only: a widening that was eased in over many would still be short of the 2
        // degrees asked for.
        GameLoop.Advance();
        Assert.InRange(Lens.fieldOfView - lifted, 2f, 8.5f);
    }

    [Theory]
    [InlineData(0f), InlineData(0.1f)]
    public void AShotThatIsHeldBackDoesNotJoltTheView(float burningFor)
    {
        Drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(6f);
        // With 0 the nitro is already held when it is activated; with 0.1 it burns for a tenth of
        // a second first. Both cases end in the HoldNitro below, and the five frames after it are
        // measured.
        if (burningFor == 0f) Drive.Car.HoldNitro();
        Assert.True(Drive.Car.TryActivateNitro());
        GameLoop.AdvanceFor(burningFor);
        Drive.Car.HoldNitro();
        for (int frame = 0; frame < 5; frame++)
        {
            float before = Lens.fieldOfView;
            GameLoop.Advance(1f / 60f);
            Assert.InRange(Lens.fieldOfView - before, -0.8f, 0.8f);
        }
    }

    [Fact]
    public void FromTheBonnetAnIgnitionDoesNotMakeTheBonnetHop()
    {
        Press(Key.V);
        Drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(6f);
        float before = Lens.fieldOfView;
        Assert.True(Drive.Car.TryActivateNitro());
        GameLoop.Advance(1f / 60f);
        Assert.InRange(Lens.fieldOfView - before, 2f, 8.5f);
        // The point is fixed to the lens, 0.65 below it and 1 ahead, where the bonnet would be. A
        // wider field of view alone would draw it towards the middle of the picture, so the camera
        // has to make up for the widening to keep it at 0.2.
        Assert.Equal(0.2f, Lens.WorldToViewport(Chase.Node.PointToWorld(new Vector3(0f, -0.65f, 1f))).Y, 0.001f);
    }

    [Fact]
    public void AWeakShakeDoesNotCutAStrongOneShort()
    {
        // With the car frozen and the view at rest, what moves the camera from here on is the
        // shake.
        Drive.Car.SetFrozen(true);
        Chase.SnapNow();
        GameLoop.AdvanceFor(2f);
        Vector3 rest = Chase.Node.Position;
        Chase.TriggerShake(1f, 1f);
        // The weak shake comes second on purpose: if it replaced the strong one, the camera would
        // hardly stir and farthest would stay below 0.1.
        Chase.TriggerShake(0.01f, 0.01f);
        float farthest = 0f;
        for (int frame = 0; frame < 60; frame++)
        {
            GameLoop.Advance();
            farthest = MathF.Max(farthest, Vector3.Distance(rest, Chase.Node.Position));
        }
        Assert.True(farthest > 0.1f);
        Assert.InRange(Vector3.Distance(rest, Chase.Node.Position), 0f, 0.02f);
    }

    [Fact]
    public void TheBonnetViewIsRememberedAndAnExternalShotGivesTheCameraBack()
    {
        Press(Key.V);
        // A controller on a fresh node has seen no key, so it can know the view only from what the
        // first one stored.
        Assert.Equal("FRONT", new Node("Next start").Add<ChaseCameraController>().CurrentViewName);
        Assert.InRange(Drive.Car.Node.PointToLocal(Chase.Node.Position).Z, 0.5f, 2.5f);

        bool supplies = true;
        // The return value decides who has the camera: on true the shot's pose and field of view
        // are used, on false they are ignored although they are still filled in.
        Chase.ExternalShot = (out position, out rotation, out fov) =>
        {
            (position, rotation, fov) = (Vector3.Zero, Quaternion.Identity, 30f);
            return supplies;
        };
        GameLoop.Advance();
        Assert.Equal((30f, 0.3f, true), (Lens.fieldOfView, Lens.near, Chase.ListenAtLens));
        supplies = false;
        GameLoop.Advance();
        Assert.Equal(90f, Lens.fieldOfView, 0.5f);
        Assert.False(Chase.ListenAtLens);
    }

    [Fact]
    public void ABackdropFollowsTheCameraOfItsAreaAndNoOther()
    {
        Stage area = new Node("Area").Add<Stage>();
        // Starts disabled, so that the first check shows the backdrop staying put for a camera
        // that is off, and the second shows it moving once the camera is on.
        area.areaCamera = new Node("Area camera") { Position = new Vector3(1, 2, 3) }.Add(new Camera { Enabled = false });
        Node backdrop = new Node("Backdrop", area.Node).Add<BackdropFollower>().Node;
        GameLoop.Advance();
        Assert.Equal(Vector3.Zero, backdrop.Position);
        area.areaCamera.Enabled = true;
        GameLoop.Advance();
        Assert.Equal(new Vector3(1, 2, 3), backdrop.Position);
    }
}
