/*
 * Checks what a car shows and sounds like when it strikes or rubs a wall or another car, and how
 * its tyres smoke. Some tests call the effect components directly or feed them a scripted source;
 * others drive a real car into the wall. Results are read as live particle counts, found by the
 * name of the effect's node, or as the loudness of recorded audio.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Engine.Signal;
using Vantor.Tests.Vehicle;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public class ImpactTests : DrivingTest
{
    /// <summary>
    /// A source whose values the test sets by hand. Only the rear left wheel can be given, and Spin
    /// answers for both slip and drive spin whichever wheel is asked.
    /// </summary>
    sealed class Replayed : ITyreEffectSource
    {
        public event Action<float, float> WallHit;

        public float Speed { get; set; } = 20f;
        public float WheelRadius => 0.3f;
        public DrivetrainLayout DriveLayout => DrivetrainLayout.RWD;
        public bool IsScraping { get; set; }
        public bool IsDriftBraking => false;
        public float BurnoutIntensity01 => 0f;
        public float SmoothedSteer => 0f;
        public float WallContactSide => IsScraping ? 1f : 0f;
        public float Spin { get; set; }
        public WheelController FrontLeftWheel => null;
        public WheelController FrontRightWheel => null;
        public WheelController RearLeftWheel { get; init; }
        public WheelController RearRightWheel => null;

        public float GetWheelLateralSlip01(WheelController wheel) => 0f;

        public float GetWheelDriveSpin01(WheelController wheel) => Spin;

        public float GetWheelSlip01(WheelController wheel) => Spin;

        public void Strike(float side, float severity) => WallHit.Raise(side, severity);
    }

    static int CountOf(CarController_V2 car, string system) => car.Node.FindDescendant(system).Get<ParticleSystem>().Count;

    [Fact]
    public void TheHardestStrikeOfAFrameShows()
    {
        var car = CarRig.SpawnBare();
        var impacts = car.Node.Add<CarImpactFeedback>();
        GameLoop.Advance();
        // The hardest strike comes second of three, so neither the first nor the last can win by
        // its order. It is also the only one on the left, which the debris then shows by a
        // negative X.
        impacts.OnImpact(1f, 0f);
        impacts.OnImpact(-1f, 1f);
        impacts.OnImpact(1f, 0.3f);
        // A very short frame, so that the burst is counted before its particles age.
        GameLoop.Advance(0.001f);
        Assert.Equal((130, 26, 16, 2),
            (CountOf(car, "Impact_Sparks"), CountOf(car, "Impact_Debris"), CountOf(car, "Impact_Dust"), CountOf(car, "Impact_Flash")));
        Assert.True(car.Node.FindDescendant("Impact_Debris").Get<ParticleSystem>().Particles[0].Position.X < 0f);
    }

    [Fact]
    public void ADrivenCarThrowsSparksOffAWallAndGrindsAlongIt()
    {
        var car = Place(Straight(), lateral: 2f);
        car.Node.Add<WallSparksController_V2>();
        Drive(0.1f);
        Assert.Equal(0, CountOf(car, "WallSparks"));
        for (int i = 0; i < 100 && !car.IsWallScraping; i++)
        {
            // Contact takes speed from the car, so it is pushed towards the wall anew each round
            // until it scrapes, for at most 100 rounds.
            car.Rigidbody.Velocity = car.Node.Forward * 20f + car.Node.Right * 6f;
            Drive(0.02f);
        }
        Assert.True(car.IsWallScraping);
        Assert.InRange(CountOf(car, "WallSparks"), 55, 600);
        Assert.True(CountOf(car, "WallEmbers") > 10);
    }

    [Fact]
    public void ALightTouchShowsAlsoWhenItIsOverWithinASlowFrame() => Assert.All(Enumerable.Range(0, 10), place =>
    {
        // Ten starts, from 1.5 to 1.86 across the road, make the touch fall at different moments
        // within a frame.
        var car = Place(Straight(), speed: 20f, lateral: 1.5f + place * 0.04f);
        car.Node.Add<WallSparksController_V2>();
        Drive(0.1f);
        int burst = 0;
        for (int frame = 0; frame < 20; frame++)
        {
            // Pushes only while the multiplier shows no contact; pushing during the touch would
            // turn it into a scrape.
            if (car.WallContactPenaltyMultiplier == 1f) car.Rigidbody.Velocity = car.Node.Forward * 20f + car.Node.Right * 1.5f;
            int before = CountOf(car, "WallSparks");
            GameLoop.Advance(3 * Time.Step);
            // Old sparks die meanwhile, so the largest gain within one frame is measured, not the
            // total.
            burst = Math.Max(burst, CountOf(car, "WallSparks") - before);
        }
        Assert.InRange(burst, 40, 200);
    });

    [Fact]
    public void BodyworkIsHeardFromItsSideForAsLongAsItRubsAWallAndWhenCarsTouch()
    {
        using var recording = new AudioRecording();
        var road = Straight();
        // The rear car starts 20 behind and 15 faster, so they meet after at most 20 / 15 = 1.3 s:
        // not in the silent first 0.2 s, but within the next 1.5 s.
        var (car, other) = (Place(road, 20f, 25f), Place(road, 40f, 10f));
        new Node("Ears", car.Node).Add<AudioListener>();
        // Cars in the same peer group can hit each other.
        car.CollisionPeerGroup = other.CollisionPeerGroup = 1;
        car.Node.Add<CarImpactFeedback>();
        other.Node.Add<CarImpactFeedback>();
        List<string> hits = [];
        void Note(AudioSource source, AudioClip clip)
        {
            if (source.Node.Name == "Impact_Sound") hits.Add(clip.Name);
        }
        float Heard(float seconds)
        {
            recording.Clear();
            Drive(seconds);
            return Loudness.Burst(recording.Channels());
        }
        Assert.InRange(Heard(0.2f), -999f, -90f);
        AudioSystem.Started += Note;
        Assert.InRange(Heard(1.5f), -24f, -10f);
        AudioSystem.Started -= Note;
        // Two impacts in a row must not play the same clip.
        Assert.Equal(2, hits.Take(2).Distinct().Count());

        // With the other car gone, what is heard next comes from the wall alone.
        other.Node.Destroy();
        car.SetSteeringInput(0.6f);
        Drive(2f);
        Assert.True(car.IsWallScraping);
        Assert.InRange(Heard(1f), -22f, -11f);
        float[][] sides = recording.Channels();
        // Steering was to the right, so channel 1, the right ear, must be the louder.
        Assert.True(Loudness.Burst(sides[1]) > Loudness.Burst(sides[0]) + 2f);
        car.SetSteeringInput(0f);
        car.TeleportToDistance(300f, 20f);
        Drive(1f);
        Assert.InRange(Heard(0.3f), -999f, -90f);
    }

    [Fact]
    public void AReportedCarSmokesAlongItsWayButNotAcrossAJump()
    {
        var car = CarRig.SpawnBare();
        // The controller is off, so the car moves only where the test puts it.
        car.Enabled = false;
        var source = new Replayed { RearLeftWheel = car.RearLeftWheel };
        var smoke = car.Node.Add<TyreSmokeController>();
        smoke.SetSource(source);
        GameLoop.Advance();
        source.Strike(1f, 1f);
        source.Strike(-1f, 0f);
        // Strikes show at once, without a frame between, and even severity 0 gives 10 puffs.
        Assert.Equal((40, 10), (CountOf(car, "WallSmoke_R"), CountOf(car, "WallSmoke_L")));

        source.Spin = 1f;
        GameLoop.Advance();
        Assert.True(CountOf(car, "WheelspinSmoke_RL") > 13);
        float first = car.Node.Position.Z;
        car.Node.Position += Vector3.Forward * 50f;
        GameLoop.Advance();
        // Smoke may hang at both ends of the 50 jump, but none may be strewn between them.
        Assert.DoesNotContain(car.Node.FindDescendant("WheelspinSmoke_RL").Get<ParticleSystem>().Particles.ToArray(),
            puff => puff.Position.Z > first + 5f && puff.Position.Z < first + 40f);
    }

    [Fact]
    public void WithoutASourceItSwitchesItselfOff()
    {
        var smoke = new Node("Car").Add<TyreSmokeController>();
        GameLoop.Advance();
        Assert.False(smoke.Enabled);
        Assert.Contains(Warnings, warning => warning.Contains("No ITyreEffectSource"));
    }
}
