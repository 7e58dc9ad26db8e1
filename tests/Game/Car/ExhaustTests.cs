/*
 * Drives an ExhaustController from a fake engine and checks its smoke, backfire, flame and
 * shaking. Tests set revs, gear or limiter pulse on the shared Engine, advance the game loop, and
 * read the effect from the nodes that the controller has made. Start must run before Flame or
 * Embers is read, as it connects the engine and the port and runs the first frame. The last test
 * does the same with an exhaust fitted to a whole car.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public class ExhaustTests : SceneTest
{
    sealed class Engine : IVehiclePresentationSource
    {
        public float Speed { get; set; }
        public float SpeedKmh => Speed * 3.6f;
        public float Rpm { get; set; } = 1000f;
        public float IdleRpm => 1000f;
        public float RedlineRpm => 8000f;
        public float DriftFactor { get; set; }
        public float RevLimiterPulse { get; set; }
        public float Brake => 0f;
        public int Gear { get; set; } = 3;
    }

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so revs and gears set by one do not
    /// reach the next.
    /// </summary>
    readonly Engine engine = new();
    readonly ExhaustController exhaust;

    public ExhaustTests() => exhaust = new Node("Car").Add<ExhaustController>();

    /// <summary>
    /// Looked up anew at each use, so it turns null once the ports are removed.
    /// </summary>
    ParticleSystem Smoke => exhaust.Node.FindDescendant("ExhaustSmoke_0")?.Get<ParticleSystem>();
    ExhaustFlameVfx Flame => exhaust.Node.FindInChildren<ExhaustFlameVfx>();
    int Embers => Flame.Node.Find("Backfire Ember Flecks").Get<ParticleSystem>().Count;

    ExhaustController Start(float pipe = 1f)
    {
        exhaust.SetSource(engine);
        exhaust.SetPorts([new Node("Port", exhaust.Node) { LocalScale = new Vector3(pipe) }]);
        GameLoop.Advance();
        return exhaust;
    }

    [Fact]
    public void ItSmokesMoreWithTheRevsAndOnShow()
    {
        Start();
        Assert.Equal(4.2f, Smoke.rate, 0.01f);
        exhaust.IdleSmokeShowcase = 1f;
        GameLoop.Advance();
        // The show raises the idle rate 2.5 times. It stays on for the next check, where the
        // redline brings the rate to three times idle.
        Assert.Equal(10.5f, Smoke.rate, 0.01f);
        engine.Rpm = engine.RedlineRpm;
        GameLoop.Advance();
        Assert.Equal(12.6f, Smoke.rate, 0.01f);

        exhaust.SetPorts(null);
        GameLoop.Advance();
        Assert.Null(Smoke);
        Assert.Null(Flame);
    }

    [Fact]
    public void ItPopsOnEachDropInGearAndOnceForEachCutOfTheLimiter()
    {
        Start();
        int Pops(Action change)
        {
            // The wait lets the embers of the last pop die, so the count holds only those that
            // this change sets off.
            GameLoop.AdvanceFor(0.6f);
            change();
            GameLoop.Advance();
            return Embers;
        }

        Assert.Equal(7, Pops(() => engine.Gear = 2));           // 14 x 0.52, rounded
        Assert.Equal(0, Pops(() => engine.Gear = 4));
        Assert.Equal(4, Pops(() => engine.RevLimiterPulse = 0.8f));
        // The pulse rises from 0.8 to 0.9 without falling back, so it is still the same cut and
        // gives no second pop.
        Assert.Equal(0, Pops(() => engine.RevLimiterPulse = 0.9f));
        Assert.Equal(0, Pops(() =>
        {
            engine.Gear = 1;
            // Takes the new gear as already known, so the drop from 4 to 1 passes without a pop.
            exhaust.ResyncPopTriggers();
        }));
    }

    [Fact]
    public void AFlameKeepsItsSizeOnAnyPipeAndHidesWhenNothingBurns()
    {
        Start(pipe: 2f);
        Renderer[] layers = [.. Flame.Node.FindAllInChildren<MeshRenderer>()];
        Assert.All(layers, layer => Assert.True(layer.ForcedOff));
        // The port is scaled by 2, yet the flame must end up at an overall scale of one.
        Assert.Equal(Vector3.One, Flame.Node.Scale);

        engine.RevLimiterPulse = 1f;
        GameLoop.AdvanceFor(0.8f);
        Assert.Equal([false, false, false, false, true], layers.Select(layer => layer.ForcedOff));
        Assert.Equal("FireBall04_8x8", Flame.GetSelectedFlipbookName(0));
        Assert.Equal("None", Flame.GetSelectedFlipbookName(5));
        // The limiter pulse is still 1 here, so it is the dissolve alone that hides the layers.
        new CarDissolve(exhaust.Node).Show(1f);
        GameLoop.Advance();
        Assert.All(layers, layer => Assert.True(layer.ForcedOff));
    }

    [Fact]
    public void AFlameGoesOutInAFewFrames()
    {
        Start();
        engine.RevLimiterPulse = 1f;
        GameLoop.AdvanceFor(0.8f);
        float full = Flame.Energy;
        engine.RevLimiterPulse = 0f;
        GameLoop.AdvanceFor(0.06f);
        // After 0.06 seconds the flame must be partly down, neither full nor cut off at once.
        // After 0.16 it is exactly zero.
        Assert.InRange(Flame.Energy, 0.3f * full, 0.8f * full);
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal(0f, Flame.Energy);
    }

    [Theory]
    [InlineData(0f, 1f, 0.0008f), InlineData(0.55f, 5f, 0.004f), InlineData(0.775f, 1f, 0.00324f), InlineData(1f, 1f, 0.012f)]
    public void ItTremblesWithTheRevs(float revs, float boost, float amplitude)
    {
        engine.Rpm = Maths.Lerp(engine.IdleRpm, engine.RedlineRpm, revs);
        var shake = new Node("ExhaustVisual", Start().Node).Add(new ExhaustShakeController { IdleShakeBoost = boost });
        shake.Configure(exhaust.Node);
        GameLoop.Advance();
        Assert.Equal(amplitude, shake.Amplitude, 1e-5f);
    }

    [Fact]
    public void AFittedExhaustTremblesWithItsCar()
    {
        var definition = Assets.Load<CarDefinition>("Cars/TR86");
        var car = definition.Model.Instantiate<CarController_V2>();
        ExhaustVisualApplicator.ApplyToCar(car, ExhaustVisualApplicator.ResolveStock(definition));
        // Replaces the car's own source, so the fake engine's redline sets the shaking to the same
        // 0.012 as at full revs above.
        ExhaustController.Of(car).SetSource(engine);
        engine.Rpm = engine.RedlineRpm;
        GameLoop.Advance();
        Assert.Equal(0.012f, car.Node.FindInChildren<ExhaustShakeController>().Amplitude, 1e-5f);
    }
}
