/*
 * Checks the effects that a car leaves on or near the ground: shadow, rear glow, tyre smoke,
 * spray, headlight mirror and tyre marks. Most tests place a car or a bare node, hand the effect a
 * fake source of speed and slip, let time run with Drive, and then read the particles, strips or
 * mesh vertices that result. Slide gives each contact point one velocity, while Remote reports
 * ready-made slip values for a car that is not simulated here. A source is set before time runs,
 * so the first frame already uses it.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Tests.Vehicle;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public class GroundEffectTests : DrivingTest
{
    sealed class Slide(Vector3 velocity) : ISlideSmokeSource
    {
        public bool SlideEffectsActive { get; set; } = true;
        public float Speed => velocity.Length();
        public float WheelRadius => 0.3f;

        public Vector3 GetContactPointVelocity(Vector3 worldPoint) => velocity;
    }

    /// <summary>
    /// Has at most one wheel and no contact velocity, so marks can come only from the slip and
    /// flags it reports. The other three wheels are null, which the effects must bear.
    /// </summary>
    sealed record Remote(WheelController FrontLeftWheel, float Speed, float Slip, bool IsScraping, bool IsDriftBraking)
        : ITyreEffectSource, ISlideSmokeSource
    {
        /// <summary>
        /// The empty accessors drop each handler, since this source has no wall hits to tell of.
        /// </summary>
        public event Action<float, float> WallHit { add { } remove { } }

        public float WheelRadius => 0.3f;
        public DrivetrainLayout DriveLayout => DrivetrainLayout.FWD;
        public float BurnoutIntensity01 { get; init; }
        public bool SlideEffectsActive => true;
        public float SmoothedSteer => 0f;
        public float WallContactSide => 0f;
        public WheelController FrontRightWheel => null;
        public WheelController RearLeftWheel => null;
        public WheelController RearRightWheel => null;

        public float GetWheelLateralSlip01(WheelController wheel) => Slip;

        public float GetWheelDriveSpin01(WheelController wheel) => 0f;

        public float GetWheelSlip01(WheelController wheel) => Slip;

        public Vector3 GetContactPointVelocity(Vector3 worldPoint) => Vector3.Zero;
    }

    /// <summary>
    /// Single throws unless exactly one renderer has the name, so a doubled or missing host fails
    /// the test too.
    /// </summary>
    static GroundVertex[] VerticesOf(string host) =>
        [.. Scenes.FindAll<MeshRenderer>().Single(renderer => renderer.Node.Name == host).Mesh.Vertices<GroundVertex>()];

    /// <summary>
    /// The car is disabled and kinematic, so neither its own driving nor physics moves it and the
    /// sliding comes from the given source alone.
    /// </summary>
    static SimpleTyreSmoke Sliding(ISlideSmokeSource slide)
    {
        var car = CarRig.SpawnBare();
        (car.Enabled, car.Rigidbody.IsKinematic) = (false, true);
        var smoke = car.Node.Add<SimpleTyreSmoke>();
        smoke.SetSource(slide);
        return smoke;
    }

    [Fact]
    public void ShadowAndGlowLieOnTheRoadAndGoWithTheirCar()
    {
        var car = Place(Straight(), lateral: 2f);
        var shadow = car.Node.Add<CarGroundShadowController>();
        car.Node.Add<RearLightGroundGlowController>();
        Drive(0.2f);

        car.Road.GetRenderSurfaceHeightAtDistance(car.RoadDistance, out float road);
        Assert.Equal(46, VerticesOf("CarGroundShadow").Length);
        Assert.All(VerticesOf("CarGroundShadow"), vertex => Assert.InRange(vertex.Position.Y - road, 0.005f, 0.011f));
        Assert.All(VerticesOf("RearLightGroundGlow"), vertex => Assert.Equal(road + GroundFx.GlowLift, vertex.Position.Y, 1e-3f));
        Assert.All(VerticesOf("RearLightGroundGlow"), vertex => Assert.True(car.Node.PointToLocal(vertex.Position).Z < -1f));

        shadow.SetOpacityScale(0.005f);
        Drive(0.02f);
        // At so low an opacity the renderer is switched off instead of drawing an invisible
        // shadow.
        Assert.False(shadow.Host.Get<Renderer>().Enabled);
        car.Node.DestroyNow();
        Drive(0.02f);
        Assert.Empty(Scenes.FindAll<MeshRenderer>(Search.All));
    }

    [Fact]
    public void WithoutARoadTheShadowFindsTheFloorOrThePlaneOfTheWheels()
    {
        var car = CarRig.SpawnBare().Node;
        // The box is 1 high around -1, so its top is at -0.5. The shadow is expected 0.005 to
        // 0.011 above that.
        new Node("Floor") { Position = new(0, -1, 0) }.Add(new BoxCollider { Size = new(20, 1, 20) });
        var shadow = car.Add<CarGroundShadowController>();
        shadow.Redraw();
        Assert.All(VerticesOf("CarGroundShadow"), vertex => Assert.InRange(vertex.Position.Y, -0.495f, -0.489f));

        car.Rotation = Turn.Euler(20, 40, 10);
        shadow.SetWheelAttachedMode();
        shadow.Redraw();
        // Measured in the car's own space: the height stays the same although the car is tilted,
        // so the shadow follows the wheels' plane and not the floor.
        Assert.All(VerticesOf("CarGroundShadow"), vertex => Assert.InRange(car.PointToLocal(vertex.Position).Y, 0.09f, 0.096f));
    }

    [Theory]
    [InlineData(3f, 1f)]
    [InlineData(3.95f, 0.5f)]
    [InlineData(-5f, 0f)]
    public void EffectsFadeBeyondTheEdge(float lateral, float fade)
    {
        Straight().GetPointAtDistance(100f, out Vector3 center, out _, out Vector3 right);
        var link = new GroundFx.RoadLink();
        // Asking first for a point 400 away leaves the link with another place in mind. The next
        // call must still come back to distance 100.
        Assert.True(link.TryGetFrame(center + Vector3.Forward * 400f, out _));

        Assert.True(link.TryGetFrame(center, out var frame));
        Assert.Equal(100f, frame.distance, 0.1f);
        GroundFx.SampleHeight(link.Road, frame, center + right * lateral, out float pastEdge);
        Assert.Equal(fade, GroundFx.EdgeFade(pastEdge), 0.01f);
    }

    [Fact]
    public void AReplayedStartSmokesAtTheDrivenWheels()
    {
        var smoke = Sliding(new Remote(null, Speed: 0f, Slip: 0f, IsScraping: false, IsDriftBraking: false) { BurnoutIntensity01 = 0.8f });
        GameLoop.Advance();
        // The source reports front-wheel drive, so the burnout goes to the first two wheels,
        // although the car stands still and no wheel slips.
        Assert.Equal([0.8f, 0.8f, 0f, 0f], CarWheels.Of(smoke.Node.Get<CarController_V2>()).Select(smoke.GetWheelSlideIntensity));
    }

    [Theory]
    [InlineData(6f, 20f, 0.5f)]
    [InlineData(-12f, 20f, 1f)]
    [InlineData(3f, 20f, 0f)]
    [InlineData(3.9f, 0f, 0f)]
    public void TyresSmokeByTheirSpeedSideways(float sideways, float forwards, float intensity)
    {
        var slide = new Slide(new Vector3(sideways, 0, forwards));
        var smoke = Sliding(slide);
        Drive(0.5f);
        // The sign of the sideways speed does not matter, as -12 gives full smoke. At 3 there is
        // none, even with 20 forwards.
        Assert.Equal(intensity, smoke.GetWheelSlideIntensity(smoke.Node.FindInChildren<WheelController>()), 1e-3f);
        Assert.All(smoke.Node.FindAllInChildren<ParticleSystem>(), puffs => Assert.Equal(60f * intensity, puffs.Count, 3f));

        slide.SlideEffectsActive = false;
        Drive(1.2f);
        Assert.All(smoke.Node.FindAllInChildren<ParticleSystem>(), puffs => Assert.False(puffs.IsPlaying));
    }

    [Fact]
    public void RollingTyresSprayOnlyWhileItRains()
    {
        // With no sideways part there is no slide, so what appears is spray. The first 0.1 seconds
        // run dry, which means the spray has to begin when the rain arrives.
        var smoke = Sliding(new Slide(Vector3.Forward * 34f));
        Drive(0.1f);
        var rain = Assets.Load<Template>(TrackConditionApplier.RainPath).Instantiate();
        Drive(0.2f);
        var spray = smoke.Node.Find("RainSpray").Get<ParticleSystem>();
        Assert.InRange(spray.Count, 22, 27);

        rain.Active = false;
        Drive(0.5f);
        Assert.Equal(0, spray.Count);
    }

    [Fact]
    public void WhereTheRoadTurnsDryTheMistInTheAirStaysMist()
    {
        // What is seen is the puff's own alpha times the fade for its age. The name filter keeps
        // other particle systems, such as the spray, out of the list.
        float[] Opacities(SimpleTyreSmoke smoke) => [.. smoke.Node.FindAllInChildren<ParticleSystem>()
            .Where(puffs => puffs.Node.Name == "SimpleTyreSmoke")
            .SelectMany(puffs => puffs.Particles.ToArray().Select(puff => puff.Color.A * puffs.colorOverLife.Evaluate(puff.LifeShare).A))];

        var rain = Assets.Load<Template>(TrackConditionApplier.RainPath).Instantiate();
        var smoke = Sliding(new Slide(new Vector3(12, 0, 5)));
        Drive(0.3f);
        float[] wet = Opacities(smoke);
        Assert.All(wet, opacity => Assert.InRange(opacity, 0f, smoke.rainMistTint.A));

        rain.Active = false;
        Drive(0.02f);
        // Puffs born after the rain may be denser than mist. At least half as many as before must
        // still lie within the mist's limit, which fails if the old ones were recoloured.
        Assert.InRange(Opacities(smoke).Count(opacity => opacity > 0.1f && opacity <= smoke.rainMistTint.A), wet.Length / 2, wet.Length);
    }

    [Fact]
    public void AWetRoadMirrorsHeadlightsThatLookAtTheCamera()
    {
        var car = Place(Straight()).Node;
        var lamps = new Node("HeadLightAnchors", car);
        foreach (float x in (float[])[-0.6f, 0.6f]) new Node("Lamp", lamps) { LocalPosition = new(x, 0.6f, 2f) };
        new Node("Beam", car).Add(new Light { kind = LightKind.Spot, intensity = 1f, range = 50f }).Node.Add<VantorHeadlightEmitter>();
        var eye = new Node("Eye").Add(new Camera { isMain = true }).Node;
        car.Add<HeadlightMirrorController>();
        // A negative distance puts the eye behind the car. The short drive lets the mirror react
        // to the new view, and Single needs its renderer to exist even while it is switched off.
        bool IsSeenFrom(float ahead)
        {
            eye.Position = car.Position + car.Forward * ahead + Vector3.Up * 2f;
            eye.Rotation = Turn.Look(car.Position - eye.Position);
            Drive(0.05f);
            return Scenes.FindAll<MeshRenderer>(Search.All).Single(renderer => renderer.Node.Name == "HeadlightMirror").Enabled;
        }

        // The road is still dry, so the mirror stays off although the camera faces the lamps.
        Assert.False(IsSeenFrom(12f));
        Assets.Load<Template>(TrackConditionApplier.RainPath).Instantiate();
        Assert.True(IsSeenFrom(12f));
        Assert.All(VerticesOf("HeadlightMirror"), vertex => Assert.True(car.PointToLocal(vertex.Position).Z > 2f));
        Assert.False(IsSeenFrom(-12f));

        // They fade with their car.
        var dissolve = new CarDissolve(car);
        byte Opacity(float fade)
        {
            dissolve.Show(fade);
            // A hidden mirror counts as 0 without reading its vertices, which may be left from an
            // earlier frame.
            return IsSeenFrom(12f) ? VerticesOf("HeadlightMirror").Max(vertex => vertex.Color.A) : (byte)0;
        }
        Assert.Equal((76, 38, 0), (Opacity(0f), Opacity(0.5f), Opacity(1f)));
    }

    [Fact]
    public void MarksBreakWhereTheSlideOrTheWayDidAndFadeAway()
    {
        var slide = new Slide(new Vector3(12, 0, 5));
        var car = Sliding(slide).Node;
        var marks = car.Add<TyreMarkController>();
        // The move is spread over five steps, so 2 metres become steps of 0.4.
        void Move(float metres) => Drive(0.1f, () => car.Position += Vector3.Forward * (metres / 5));

        Move(2f);
        slide.SlideEffectsActive = false;
        Move(2f);
        slide.SlideEffectsActive = true;
        Move(2f);
        // A jump of 20 in one go must start a new segment, not draw a mark across the gap.
        car.Position += Vector3.Forward * 20f;
        Move(2f);
        slide.SlideEffectsActive = false;
        Drive(3.3f);

        var camera = new Node("Camera") { Position = new(0, 2, -10) }.Add<Camera>();
        var quads = marks.Marks.BuildMesh(camera).Vertices<GroundVertex>().ToArray().Chunk(4).ToArray();
        // Four wheels each mark four steps of 0.4 in the first and third moves, 1.6 each, and
        // three steps after the jump, 1.2. The move without a slide and the jump add no length.
        Assert.Equal(4 * (1.6f + 1.6f + 1.2f), quads.Sum(quad => quad[2].Position.Z - quad[0].Position.Z), 0.01f);
        Assert.All(quads, quad => Assert.InRange(quad[0].Color.A, 115, 140));
        Drive(3.8f);
        Assert.Equal(0, marks.Marks.BuildMesh(camera).VertexCount);
    }

    [Theory]
    [InlineData(20f, 0.69f, false, false, 0.35f)]
    [InlineData(20f, 0f, false, true, 0.35f)]
    [InlineData(5.9f, 1f, false, true, 0f)]
    [InlineData(20f, 1f, true, true, 0f)]
    public void ARemoteCarMarksTheRoadByWhatItReports(float speed, float slip, bool scraping, bool braking, float strength)
    {
        var marks = new Node("Remote").Add<TyreMarkController>();
        marks.SetSource(new Remote(new Node("Wheel", marks.Node).Add<WheelController>(), speed, slip, scraping, braking));
        Drive(0.1f);
        var strip = marks.Marks.Strips[0];
        // An empty strip counts as strength 0, because the rows without marks have no first entry
        // to read.
        Assert.Equal(strength, strip.Count > 0 ? strip[0].Strength : 0f, 1e-3f);
    }

    [Theory]
    [InlineData(-0.03f, 0.01f)]
    [InlineData(0.02f, 0.03f)]
    public void NoMarkSinksBelowTheDrawnRoad(float tyre, float mark)
    {
        var road = Straight();
        road.GetPointAtDistance(100f, out Vector3 center, out _, out _);
        road.GetRenderSurfaceHeightAtDistance(100f, out float drawn);
        var marks = new Node("Remote").Add<TyreMarkController>();
        var wheel = new Node("Wheel", marks.Node).Add<WheelController>();
        // Puts the wheel's lowest point at the given offset from the drawn road. At -0.03 the mark
        // is held 0.01 above the road, and at 0.02 it lies 0.01 above the tyre's foot, at 0.03.
        wheel.Node.Position = center.WithY(drawn + tyre + wheel.Radius);
        marks.SetSource(new Remote(wheel, Speed: 20f, Slip: 1f, IsScraping: false, IsDriftBraking: false));
        Drive(0.1f);
        Assert.Equal(mark, marks.Marks.Strips[0][0].Position.Y - drawn, 1e-3f);
    }

    [Fact]
    public void ALongSlideKeepsItsNewestMarksAndAStandingWheelAddsNone()
    {
        var (strip, car) = (new WheelMark(), new Node("Car"));
        // The whole-number division gives each place twice, and the repeat adds nothing. That
        // leaves places 0 to 499, of which the newest 420 stay, from 80 on. The oldest one kept
        // must start a segment, as the mark before it is gone.
        for (int i = 0; i < 1000; i++) strip.DriveMark(Vector3.Forward * (i / 2), 1f, car, now: 0f);
        Assert.Equal((420, 80f, true, 499f), (strip.Count, strip[0].Position.Z, strip[0].StartsSegment, strip[419].Position.Z));
    }

    [Fact]
    public void EffectsAllocateNothing()
    {
        Straight();
        var car = Sliding(new Slide(new Vector3(12, 0, 5))).Node;
        car.Add<TyreMarkController>();
        car.Add<CarGroundShadowController>();
        car.Add<RearLightGroundGlowController>();
        // Two seconds of warm-up let buffers and pools reach their size, so that only steady
        // frames are measured. The static lambda captures nothing and adds no allocation of its
        // own.
        Drive(2f);
        Assert.Equal(0, AllocatedBy(static () => GameLoop.Advance()));
    }
}
