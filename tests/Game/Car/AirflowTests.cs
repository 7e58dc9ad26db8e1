/*
 * Runs the effects that air and speed give a car, frame by frame, and checks what they leave
 * behind: ribbons, light trails, the points where wind lines start and the distance at which
 * effects are judged. The ribbon tests move a trail's head by hand through Tick, which also
 * advances one frame. The light trail test moves a whole car, with a replayed source that reports
 * a steady speed.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

public class AirflowTests : SceneTest
{
    /// <summary>
    /// A car at a constant 40 m/s, which is 144 km/h. Only the switch for slide effects can change,
    /// which lets a test imitate a paused replay.
    /// </summary>
    sealed class Replayed : IVehiclePresentationSource, ISlideSmokeSource
    {
        public bool SlideEffectsActive { get; set; } = true;
        public float Speed => 40f;
        public float SpeedKmh => 144f;
        public float WheelRadius => 0.3f;
        public float Rpm => 6000f;
        public float IdleRpm => 1000f;
        public float RedlineRpm => 8000f;
        public float DriftFactor => 0f;
        public float RevLimiterPulse => 0f;
        public float Brake => 1f;
        public int Gear => 3;
        public Vector3 GetContactPointVelocity(Vector3 worldPoint) => Vector3.Zero;
    }

    static readonly RibbonTrail.Settings Line = new() { headWidth = 0.1f, minVertexDistance = 0.1f, maxSamples = 50, tint = Color.White };

    static void Tick(RibbonTrail trail, Vector3 head, float strength = 1f)
    {
        trail.Tick(head, strength, 10f, Vector3.Down, Vector3.Right);
        GameLoop.Advance();
    }

    [Fact]
    public void ARibbonMovesWithItsFrameUntilItIsLetGo()
    {
        var car = new Node("Car");
        var trail = new RibbonTrail("Line", 0, null, Line, car);
        for (int i = 0; i < 3; i++) Tick(trail, Vector3.Back * i);
        // Three heads make two pieces, since a piece joins a head to the one before.
        Assert.Equal(2, trail.PieceCount);

        trail.LockToWorld();
        // The trail is in world space by now, so moving the car 100 m must shift none of its
        // samples.
        car.Position = Vector3.Forward * 100f;
        Tick(trail, Vector3.Back * 3f);
        Assert.Equal(Vector3.Zero, trail[0].Position);
        Assert.Equal(3f, -trail[trail.Count - 1].Position.Z, 1e-4f);
        trail.Destroy();
    }

    [Fact]
    public void APauseLeavesAGapAndTheOldestEndIsDropped()
    {
        var trail = new RibbonTrail("Line", 0, null, Line, null);
        Tick(trail, Vector3.Zero);
        Assert.Equal(0, trail.PieceCount);
        Tick(trail, Vector3.Forward);
        // The metre between the heads is filled at the minimum distance of 0.1: ten new samples
        // and the first.
        Assert.Equal(11, trail.Count);
        Tick(trail, Vector3.Forward * 2f, strength: 0f);
        Tick(trail, Vector3.Forward * 3f);
        // The tick without strength broke the ribbon, so the next sample opens a segment and
        // nothing is drawn across the gap.
        Assert.True(trail[trail.Count - 1].StartsSegment);
        // 87 m at 0.1 m a sample would take 870 samples, far over the limit of 50.
        Tick(trail, Vector3.Forward * 90f);
        Assert.Equal(Line.maxSamples, trail.Count);
        trail.Destroy();
    }

    [Fact]
    public void LightTrailsEndWhereACarIsMovedElsewhereAndHangInTheAirOfAPausedReplay()
    {
        var source = new Replayed();
        var trails = new Node("Car").Add(new PositionLightTrailController { debugForceIntensity = 1f });
        trails.SetSource(source);
        void Drive(float metres)
        {
            trails.Node.Position += Vector3.Forward * metres;
            GameLoop.Advance();
        }
        for (int i = 0; i < 5; i++) Drive(0.6f);
        var trail = Scenes.FindAll<MeshRenderer>(Search.All).Single(art => art.Node.Name == "PositionLightTrail_PosLightAnchor_L");
        Assert.False(trail.ForcedOff);
        // Such a distance in one frame is no driving, so the trail is dropped instead of being
        // stretched across it. The next short move brings it back.
        Drive(100f);
        Assert.True(trail.ForcedOff);
        Drive(0.6f);
        Assert.False(trail.ForcedOff);

        // With slide effects inactive, switching the controller off leaves the trail hanging. With
        // them active, the same switch hides it.
        source.SlideEffectsActive = false;
        trails.Enabled = false;
        Assert.False(trail.ForcedOff);
        (source.SlideEffectsActive, trails.Enabled) = (true, true);
        trails.Enabled = false;
        Assert.True(trail.ForcedOff);

        // A car that dissolves takes them along.
        trails.Enabled = true;
        new CarDissolve(trails.Node).Show(1f);
        // Three metres of driving would show the trail again if the dissolve did not hold it back.
        for (int i = 0; i < 5; i++) Drive(0.6f);
        Assert.True(trail.ForcedOff);
    }

    [Fact]
    public void OnlyAWornSpoilerGivesTheWindPoints()
    {
        static void AddPoints(Node node, Vector3 size) =>
            node.Add(new WindLineBakeData { pointPositions = [Vector3.Up], pointNormals = [Vector3.Up], bodySize = size });

        var car = new Node("Car");
        // Without any baked data the answer is false and the bounds are left at their default.
        Assert.False(WindLineBakeData.CollectBody(car, out Bounds body));
        Assert.Equal(default, body);

        AddPoints(car, new(2f, 1f, 4f));
        var mount = new Node("SpoilerPoint", car) { LocalPosition = Vector3.Back * 2f };
        // Both children of the mount carry points, but only the one named SpoilerVisual may
        // contribute. The result is one sample from the body and one from the attachment.
        AddPoints(new Node("wing_gt", mount), Vector3.One);
        AddPoints(new Node("SpoilerVisual", mount), Vector3.One);
        List<WindLineBakeData.Sample> samples = [];
        Assert.True(WindLineBakeData.Collect(car, samples, out body));
        Assert.Equal([false, true], samples.Select(sample => sample.FromAttachment));
        // The sample is given in the car's space: one up from the spoiler, which sits two behind.
        Assert.Equal(new(0f, 1f, -2f), samples[1].LocalPosition);
        // The spoiler widens the body: the car itself ends at -2, and a spoiler of length 1
        // centred there reaches -2.5.
        Assert.Equal(-2.5f, body.Min.Z);
    }

    [Fact]
    public void ALongLensBringsACarNear()
    {
        var camera = new Node("Camera").Add(new Camera { fieldOfView = 90f });
        // The distance is scaled by the tangent of half the field of view. At 90 degrees that is
        // 1, so 40 m stay 40; at 20 degrees it is 0.176, which makes 7.05.
        Assert.Equal(40f, GroundFx.ViewMetres(Vector3.Forward * 40f), 0.01f);
        camera.fieldOfView = 20f;
        GameLoop.Advance();
        Assert.Equal(7.05f, GroundFx.ViewMetres(Vector3.Forward * 40f), 0.01f);
    }
}
