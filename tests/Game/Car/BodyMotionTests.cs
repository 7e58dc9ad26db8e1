/*
 * Checks how a real car's looks answer to motion: lean, dive, wall hits, wheel roll, spinning rims
 * and replays. The constructor switches off the controller and joystick driver and makes the
 * rigidbody kinematic, so that Drive can place the car by its pose alone. Drive turns and moves
 * the node, then advances the game loop one frame; CarVisuals is handed no speed. The tests then
 * read the resulting body, wheels and rims.
 */
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public sealed class BodyMotionTests : SceneTest
{
    const float Frame = 1 / 60f;

    readonly CarController_V2 car;
    readonly CarVisuals visuals;

    public BodyMotionTests()
    {
        car = Assets.Load<CarDefinition>("Cars/TR86").Model.Instantiate<CarController_V2>();
        (car.Enabled, car.Rigidbody.IsKinematic, car.Rigidbody.Interpolate) = (false, true, false);
        car.Node.Get<CarJoystickDriver_V2>().Enabled = false;
        visuals = car.Node.Get<CarVisuals>();
    }

    Node Body => visuals.BodyTransform;
    MeshRenderer Rim => car.RearRightWheel.Anchor.Find("Rim").Get<MeshRenderer>();

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void The_body_leans_out_of_a_corner_and_settles_after_it(float side)
    {
        // Cornering load is speed times turn rate in radians: 20 * 30 * Deg2Rad is about 10.5,
        // with the sign of the turn.
        Drive(seconds: 2, speed: 20, turnRate: side * 30);
        Assert.Equal(side * 20 * 30 * Maths.Deg2Rad, visuals.CorneringLoad, 0.1f);
        // The Y of the body's right axis is the sine of its roll, so the range means about 1.7 to
        // 2.9 degrees.
        Assert.InRange(Body.LocalRotation.Right.Y * side, 0.03f, 0.05f);

        Drive(seconds: 2, speed: 0);
        Assert.Equal(0, Turn.Angle(Quaternion.Identity, Body.LocalRotation), 0.05f);
    }

    [Theory]
    [InlineData(0, 1.2f)]
    [InlineData(0.05f, 0.5f)]
    public void Hard_braking_dips_the_nose_and_less_so_on_a_lowered_car(float drop, float travel)
    {
        visuals.SetStanceRideHeight(drop, maxDropMetres: 0.05f);
        Drive(seconds: 2, speed: 40, acceleration: -12);
        // Dip and drop both scale with travel: 1.2 gives about 1.58 degrees and 7.7 mm, 0.5 gives
        // 0.66 degrees and 3.2 mm.
        Assert.Equal(3.1f * travel * 0.425f, Turn.ToEuler(Body.LocalRotation).X, 0.02f);
        Assert.Equal(-0.015f * travel * 0.425f, Body.LocalPosition.Y, 0.0005f);
    }

    [Theory, InlineData(300, false), InlineData(30, true)]
    public void A_teleport_is_not_felt(float metres, bool announced)
    {
        // The turn builds up a load first, or the zero below would prove nothing.
        Drive(seconds: 1, speed: 20, turnRate: 30);
        // The jump of 300 metres must be recognised by itself; the one of 30 is announced through
        // RecoverToRoad.
        if (announced) car.RecoverToRoad();
        car.Node.Position += Vector3.Right * metres;
        GameLoop.Advance(Frame);
        Assert.Equal(0, visuals.CorneringLoad);
    }

    [Fact]
    public void A_wall_throws_the_body_away_but_never_through_its_tyres()
    {
        float farthest = 0;
        for (int frame = 0; frame < 30; frame++)
        {
            for (int strike = 0; strike < 3; strike++) visuals.ReplayImpact(side: 1, severity: 1);
            GameLoop.Advance(Frame);
            // A hit on side 1 pushes the body towards negative X, so the farthest point is the
            // minimum.
            farthest = Math.Min(farthest, Body.LocalPosition.X);
            Assert.True(visuals.IsWheelArchPoseSafe(Body.LocalPosition, Body.LocalRotation));
        }
        Assert.True(farthest < -0.02f);
        Assert.True(Body.LocalPosition.Y > 0.04f);
        Assert.True(visuals.TryGetBodyPoseDelta(out var delta));
        Assert.True(Vector3.Transform(Vector3.One, delta).Approximately(Body.PointToWorld(Vector3.One)));
    }

    [Fact]
    public void Wheels_roll_forwards_at_the_speed_of_the_road_and_their_calipers_stand_still()
    {
        Node anchor = car.FrontLeftWheel.Anchor, brake = anchor.Find("Brake");
        Quaternion caliper = brake.Rotation;
        Drive(seconds: 0.2f, speed: 1);
        Quaternion before = anchor.LocalRotation;
        Drive(seconds: 0.5f, speed: 1);

        float radius = CarWheelFitment.ModelledRadius(car, car.FrontLeftWheel);
        // Half a metre of road turns a wheel by 0.5 / radius radians, about 95 degrees for a
        // radius of 0.3. Signed angles wrap at 180 degrees, so a much longer drive could not be
        // measured this way.
        Assert.Equal(0.5f / radius * Maths.Rad2Deg, before.Up.SignedAngle(anchor.LocalRotation.Up, Vector3.Right), 0.1f);
        Assert.Equal(0, Turn.Angle(caliper, brake.Rotation), 0.1f);
    }

    [Fact]
    public void A_rotor_under_a_mirrored_caliper_turns_with_the_wheel()
    {
        var wheel = new Node("Wheel").Add<WheelController>();
        var rotor = new Node("Rotor_disc", new Node("caliper_L", wheel.Node) { LocalScale = new Vector3(1, 1, -1) });
        // Mirroring along Z reverses a turn about the right axis, so a counter-turn that ignored
        // the caliper's scale would push the rotor the wrong way.
        wheel.ApplyBrakeCounterRoll(wheel.Node.LocalRotation = Turn.AboutRight(90));
        Assert.True(rotor.PointToWorld(Vector3.Up).Approximately(Vector3.Forward));
    }

    [Fact]
    public void Fast_rims_become_discs_and_have_spokes_again_at_rest()
    {
        Mesh sharp = Rim.Mesh;
        Drive(seconds: 0.2f, speed: 30);
        Assert.Same(SpunRim.Of(sharp).Disc, Rim.Mesh);
        Assert.True(Rim.Mesh.TriangleCount < sharp.TriangleCount);

        Drive(seconds: 0.2f, speed: 0);
        Assert.Same(sharp, Rim.Mesh);
    }

    [Fact]
    public void A_replay_steers_the_wheels_but_for_small_wobbles()
    {
        visuals.BeginReplayControl(new Burnout());
        foreach (float angle in (float[])[10, 10.2f])
        {
            visuals.SetReplayVisualState(brake: false, angle, driftAngle: 0);
            Drive(seconds: 1, speed: 0);
        }
        // An unsteered wheel's right axis has heading 90, so 100 means ten degrees of steering:
        // the later 10.2 was ignored as a wobble.
        Assert.Equal(100, Turn.Heading(car.FrontRightWheel.Anchor.LocalRotation.Right), 0.02f);
        Assert.Equal((0, 2400), (visuals.FrontSpinRate, visuals.RearSpinRate));
    }

    [Fact]
    public void The_handbrake_is_pulled_again_when_a_drift_changes_sides()
    {
        var spin = new DriftWheelSpin();
        float Lock(float angle, float seconds) => spin.StepHandbrake(engagement: 1, angle, DrivetrainCharacter.Fwd, seconds);
        // Steps of zero seconds read the lock without giving it time to fade. Two degrees to the
        // other side do not renew it, ten do.
        Assert.Equal(1, Lock(-10, 0));
        Assert.Equal(0.22f, Lock(-10, 9), 0.001f);
        Assert.Equal(0.22f, Lock(2, 0), 0.001f);
        Assert.Equal(1, Lock(10, 0));
    }

    [Fact]
    public void A_frame_allocates_nothing()
    {
        // A first drive gets one-time allocations out of the way before counting starts.
        Drive(seconds: 1, speed: 30, turnRate: 40);
        Assert.Equal(0, AllocatedBy(() => Drive(seconds: 1, speed: 30, turnRate: -40)));
    }

    void Drive(float seconds, float speed, float turnRate = 0, float acceleration = 0)
    {
        // Rounded because the division can land just below a whole number; 0.2 seconds must give
        // 12 frames.
        for (int frame = 0; frame < Maths.RoundToInt(seconds / Frame); frame++)
        {
            car.Node.Rotation *= Turn.AboutUp(turnRate * Frame);
            // Speed comes from the frame number, so each call starts at its own speed, whatever
            // the last one ended with.
            car.Node.Position += car.Node.Forward * ((speed + acceleration * frame * Frame) * Frame);
            GameLoop.Advance(Frame);
        }
    }

    sealed class Burnout : ITyreEffectSource
    {
        public float Speed => 0;
        public float WheelRadius => 0.3f;
        public DrivetrainLayout DriveLayout => DrivetrainLayout.RWD;
        public bool IsScraping => false;
        public bool IsDriftBraking => false;
        public float BurnoutIntensity01 => 1;
        public float SmoothedSteer => 0;
        public float WallContactSide => 0;
        public WheelController FrontLeftWheel => null;
        public WheelController FrontRightWheel => null;
        public WheelController RearLeftWheel => null;
        public WheelController RearRightWheel => null;

        public event Action<float, float> WallHit { add { } remove { } }

        public float GetWheelLateralSlip01(WheelController wheel) => 0;

        public float GetWheelDriveSpin01(WheelController wheel) => 0;

        public float GetWheelSlip01(WheelController wheel) => 0;
    }
}
