/*
 * Checks the cameras that circle a car in the garage and the paint booth: where they may go, how
 * they glide between shots, and how a glide goes on when it is cut short. Furnish opens an area
 * and puts a car in it; a test then gives the camera an order and passes frames, since the
 * movement happens there. CameraSway is tested by itself, with ticks instead of frames.
 */
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Places;

namespace Vantor.Tests.Places;

public sealed class StageCameraTests : StageTest
{
    [Theory]
    [InlineData("Garage", "Falcon")]
    [InlineData("Garage", "Akira")]
    [InlineData("PaintBooth", "Falcon")]
    public void NoGestureTakesTheCameraIntoTheCarAWallOrTheFloor(string name, string carId)
    {
        var (area, box) = Furnish<MenuArea>(name, carId);
        var (eye, orbit) = (area.AreaCamera, area.AreaCamera.Node.Get<ICarOrbitCamera>());
        // The fixed seed repeats the same gestures in each run, so a failure can be reproduced.
        var random = new Random(5);
        Vector2 Any(float most) => new(random.Range(-most, most), random.Range(-most, most));
        orbit.SetOrbitEnabled(true);

        for (int gesture = 0; gesture < 300; gesture++)
        {
            orbit.Orbit(Any(400f));
            orbit.ZoomAt(Any(100f), random.Range(-900f, 900f), Any(150f), eye);
            if (gesture % 17 == 0) orbit.FocusOn(box.Corner(random.Next(8)));
            (orbit as PaintBoothCamera)?.SetPickerLift(gesture % 20 < 10);
            // The camera is checked in each frame on its way, because a glide can cut through the
            // car even if both its ends are clear.
            for (int frame = 0; frame < 8; frame++)
            {
                GameLoop.Advance();
                Vector3 at = eye.Node.Position;
                // The box grows by the near plane's distance, since a camera closer than that
                // would cut into the car while still outside it.
                Assert.False(box.Grown(eye.near).Contains(at), $"in the car at {at}");
                Assert.True(at.Y > eye.near, $"in the floor at {at}");
                // The ray goes from the car to the camera and ends there, so a hit on the
                // CameraBlock layer means a wall stands between them.
                bool hidden = Physics.Raycast(box.Center, at - box.Center, out _, (at - box.Center).Length(), 1 << Layers.CameraBlock);
                Assert.False(hidden, $"beyond a wall at {at}");
            }
        }
    }

    [Fact]
    public void TheGarageEasesToAShotThatRidesOnTheCarAndFallsBackToItsDefault()
    {
        var (garage, _) = Furnish<GarageArea>("Garage", "Falcon");
        var (camera, shots) = (garage.StorageCamera, garage.Node.Get<CameraPositionSet>());
        Vector3 start = camera.Node.Position;
        float wheelZ = CarsIn(garage)[0].FrontRightWheel.Anchor.Position.Z;

        camera.SetViewAngle("Wheels", immediate: false);
        GameLoop.AdvanceFor(camera.TransitionDuration / 2f);
        Assert.InRange(Vector3.Distance(start, camera.Node.Position) / Vector3.Distance(start, shots.rimsPoint.Position), 0.35f, 0.65f);
        GameLoop.AdvanceFor(camera.TransitionDuration);
        // The shot is tied to the wheel, 1.4 units ahead of its anchor, so a car with another
        // wheelbase moves it along.
        Assert.Equal(wheelZ + 1.4f, camera.Node.Position.Z, 0.05f);

        // Names are matched by case. "wheels" is therefore unknown and leads back to the default
        // shot.
        camera.SetViewAngle("wheels", immediate: true);
        Assert.Equal(start, camera.Node.Position);
    }

    [Fact]
    public void TheGaragesCameraDoesNotStopDeadAsAGlideIsCutShort()
    {
        var (garage, _) = Furnish<GarageArea>("Garage", "Falcon");
        GarageCameraController camera = garage.StorageCamera;
        camera.SetViewAngle("Spoiler", immediate: true);
        camera.SetViewAngle("SideMenu", immediate: false);
        GameLoop.AdvanceFor(camera.TransitionDuration / 2f);

        Vector3 last = camera.Node.Position;
        GameLoop.Advance();
        // Arguments are evaluated from left to right: the old position is passed first, and then
        // last takes the new one. The result is the distance covered in this one frame.
        float pace = Vector3.Distance(last, last = camera.Node.Position);
        camera.SetViewAngle("CarList", immediate: false);
        GameLoop.Advance();
        // The new order may change the step of the next frame by no more than a fifth, where a
        // glide started from rest would nearly stand still.
        Assert.InRange(Vector3.Distance(last, camera.Node.Position), 0.8f * pace, 1.2f * pace);

        // A glide that was redirected must still end exactly where a direct cut to the same shot
        // would.
        GameLoop.AdvanceFor(camera.TransitionDuration);
        Vector3 end = camera.Node.Position;
        camera.SetViewAngle("CarList", immediate: true);
        Assert.Equal(end, camera.Node.Position);
    }

    [Fact]
    public void TheGaragesPictureWidensInStepWithALongerCar()
    {
        var (garage, box) = Furnish<GarageArea>("Garage", "Citizen");
        GarageCameraController camera = garage.StorageCamera;
        camera.SetViewAngle("CarList", immediate: true);
        float before = garage.AreaCamera.fieldOfView;
        // The same box grown by half a unit on its sides stands in for a longer car. The first
        // frame may hardly change the field of view, which has to widen over the whole transition.
        camera.SetOrbitTarget(garage.PreviewCarSpawnPoint.Position, box.Grown(0.5f));
        GameLoop.Advance();
        Assert.Equal(before, garage.AreaCamera.fieldOfView, 0.3f);
        GameLoop.AdvanceFor(camera.TransitionDuration - 0.1f);
        float wide = garage.AreaCamera.fieldOfView;
        Assert.True(wide > before + 1f);

        // Whoever goes back at once sees it narrow from there.
        camera.SetOrbitTarget(garage.PreviewCarSpawnPoint.Position, box);
        GameLoop.Advance();
        Assert.Equal(wide, garage.AreaCamera.fieldOfView, 0.3f);
        GameLoop.AdvanceFor(camera.TransitionDuration);
        Assert.Equal(before, garage.AreaCamera.fieldOfView, 0.01f);
    }

    [Theory]
    [InlineData("Pacifico")]
    [InlineData("2500G")]
    public void TheBoothShowsTheWholeOfALongCarFromTheSide(string carId)
    {
        var (booth, box) = Furnish<PaintBoothArea>("PaintBooth", carId);
        booth.OrbitCamera.SetOrbitEnabled(true);
        booth.OrbitCamera.AimFrom(Vector3.Right, 5f);
        GameLoop.AdvanceFor(2f);
        // Front and rear end are checked separately, as a car out of the middle could lose one of
        // them.
        foreach (float end in new[] { box.Min.Z, box.Max.Z })
            Assert.InRange(booth.AreaCamera.WorldToViewport(box.Center.WithZ(end)).X, 0.03f, 0.97f);
    }

    [Fact]
    public void TheBoothTakesOverFromTheGaragesShotWithoutAJump()
    {
        var (garage, _) = Furnish<GarageArea>("Garage", "Citizen");
        Assert.True(garage.StorageCamera.TryGetRelativeViewPose(
            "RearMenu", garage.PreviewCarSpawnPoint, out var at, out var turn, out float field));
        // The garage is left before the booth opens, so the pose read from it has to be all that
        // carries over.
        garage.Deactivate();
        var (booth, _) = Furnish<PaintBoothArea>("PaintBooth", "Citizen");

        booth.OrbitCamera.SetRelativePose(at, turn, field, booth.PreviewCarSpawnPoint);
        booth.OrbitCamera.SetOrbitEnabled(true);
        GameLoop.AdvanceFor(0.5f);
        // The pose relative to the spawn point is compared with the camera's place in the world,
        // which relies on the booth's spawn point lying at the origin, unturned.
        Assert.True(Vector3.Distance(at, booth.AreaCamera.Node.Position) < 0.01f && booth.AreaCamera.fieldOfView == field);

        booth.OrbitCamera.LockOrbitToSide(Vector3.Right);
        booth.OrbitCamera.Orbit(Vector2.Right * 300f);
        GameLoop.AdvanceFor(1f);
        // Locked to the right side, the camera can't be dragged past the car's end: the heading
        // from car to camera stops at 172 degrees, 8 short of 180.
        Assert.Equal(172f, Turn.Heading(-booth.AreaCamera.Node.Forward), 0.1f);
    }

    [Fact]
    public void TheBoothsCameraGathersSpeedAndKeepsItAsASwingIsCutShort()
    {
        var (booth, _) = Furnish<PaintBoothArea>("PaintBooth", "Citizen");
        PaintBoothCamera camera = booth.OrbitCamera;
        camera.SetOrbitEnabled(true);
        Vector3 last = camera.Node.Position;
        float Pace()
        {
            GameLoop.Advance();
            return Vector3.Distance(last, last = camera.Node.Position);
        }

        camera.AimFrom(Vector3.Right, pitch: 10f);
        float first = Pace();
        // Eight more frames bring the swing up to speed, so that the first step can be compared
        // with the tenth.
        for (int frame = 0; frame < 8; frame++) Pace();
        float pace = Pace();
        Assert.True(first < 0.5f * pace);
        camera.AimFrom(Vector3.Right + Vector3.Back, pitch: 10f);
        // The new aim has to take over the present speed; a swing begun from rest would fall below
        // the lower bound.
        Assert.InRange(Pace(), 0.7f * pace, 1.5f * pace);
    }

    [Fact]
    public void ASwayGivesWaySoftlyAndPartlyStays()
    {
        var sway = new CameraSway();
        sway.Drag(new Vector2(0.5f, 0f));
        for (int i = 0; i < 100; i++) sway.Tick(Time.Step);
        // A drag of 0.5 settles at 12.5 degrees. After the release 8.4 of them remain, about two
        // thirds.
        Assert.Equal(12.5f, sway.Yaw, 0.05f);

        sway.Release();
        for (int i = 0; i < 300; i++) sway.Tick(Time.Step);
        Assert.Equal(8.4f, sway.Yaw, 0.001f);
        // Tick tells whether the sway still moves, so it must say no once at rest.
        Assert.False(sway.Tick(Time.Step));
    }

    [Fact]
    public void ASwayThatIsLetGoInMidSwingComesToRestAndDoesNotStopDead()
    {
        var sway = new CameraSway();
        float before = 0f, step = 0f;
        // The right side is worked out in full before either variable is set, so step is the yaw
        // gained since the last tick. If Tick reports no movement the step is 0, which fails the
        // range below.
        void Tick() => (step, before) = ((sway.Tick(Time.Step) ? sway.Yaw : before) - before, sway.Yaw);
        for (int i = 0; i < 5; i++)
        {
            sway.Drag(new Vector2(0.02f, 0f));
            Tick();
        }
        float swing = step;
        sway.Release();
        Tick();
        Assert.InRange(step, 0.5f * swing, swing);
    }

    static (T Area, Bounds Car) Furnish<T>(string name, string carId) where T : MenuArea
    {
        var area = Open<T>(name);
        var stage = (ICarStage)area;
        var car = stage.CreatePreviewCar(Stock(carId).Car.Template);
        PreviewCarStaging.MakeStaticDisplay(car);
        PreviewCarStaging.RestOnGround(car, stage.PreviewCarGroundY);
        // Anchors and orbit target are taken from the car's position, so both must come after it
        // has been set on the ground. The area has to be an ICarStage, or the cast above throws.
        stage.CarAnchors.Resolve(car, car.Node.Position, car.Node.Rotation, Vector3.One);
        area.AreaCamera.Node.Get<ICarOrbitCamera>().SetOrbitTarget(car.Node.Position, BoxOf(car));
        return (area, BoxOf(car));
    }
}
