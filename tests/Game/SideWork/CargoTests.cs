/*
 * Tests the boxes and the strapped car by shoving, pausing and breaking them on a frozen truck.
 * Load puts the chosen cargo on a new truck, fills the feed and truck fields and lets the load
 * settle for a second. ShoveUntilLost then kicks it step by step, and the tests read what is left
 * from the cargo's counts, labels and cues. The last test needs no truck and checks how a faulty
 * proxy rig is refused.
 */
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tests.Jobs;

/// <summary>The game's two loads on a truck that stands still.</summary>
public sealed class CargoTests : SceneTest
{
    const string Boxes = "Boxes", StrappedCar = "StrappedCar";

    PartsRunVehicleFeed feed;
    CarController_V2 truck;

    T Load<T>(string name) where T : WorkshopPayload
    {
        truck = CarRig.SpawnBare();
        truck.SetFrozen(true);
        var cargo = Assets.Load<Template>("PartsRun/Cargo/" + name).Instantiate<T>(truck.Node);
        feed = cargo.Node.Get<PartsRunVehicleFeed>();
        // Bound first, then loaded; a second LoadOnce must do nothing and say so.
        Assert.True(feed.Bind(truck, truck.Rigidbody, cargo) && cargo.LoadOnce());
        Assert.False(cargo.LoadOnce());
        feed.SetMode(CargoFeedMode.Driving);
        GameLoop.AdvanceFor(1f);
        return cargo;
    }

    static Vector3[] Places(WorkshopPayload cargo) => [.. Enumerable.Range(0, cargo.BarCount).Select(cargo.BarAnchorWorld)];

    static void ShoveUntilLost(WorkshopPayload cargo, Vector3 shove)
    {
        // Gives up after 2000 steps, so callers must check Lost themselves; the strap test relies
        // on it staying false.
        for (int step = 0; step < 2000 && !cargo.Lost; step++)
        {
            cargo.DebugKick(shove);
            GameLoop.Advance(Time.Step);
        }
    }

    [Theory]
    [InlineData(Boxes, 1f / 240f)]
    [InlineData(Boxes, 0.25f)]
    [InlineData(StrappedCar, 0.25f)]
    public void CargoAtRestStaysPutAndWholeAtAnyFrameRateAndThroughPauses(string name, float frameSeconds)
    {
        var cargo = Load<WorkshopPayload>(name);
        Vector3[] before = Places(cargo);
        for (int frame = 0; frame < 1200; frame++)
        {
            // Pauses for 9 frames in each hundred, 91 to 99, so the load has to stand being
            // stopped and released. The 1200 frames last 5 s at the high rate and 300 s at the low
            // one.
            feed.SetPaused(frame % 100 > 90);
            GameLoop.Advance(frameSeconds);
        }
        Assert.All(before.Zip(Places(cargo)), pair => Assert.InRange(Vector3.Distance(pair.First, pair.Second), 0f, 0.02f));
        // Full bars, with neither flag raised: standing still must not wear the load.
        Assert.All(Enumerable.Range(0, cargo.BarCount), i => Assert.Equal(new CargoBarState(1f, false, false), cargo.BarState(i)));
        Assert.Null(cargo.RiskCue);
    }

    [Fact]
    public void APausedBoxGoesOnWithTheMotionThatItHad()
    {
        var cargo = Load<CargoRig>(Boxes);
        cargo.DebugKick(Vector3.Up * 3f);
        GameLoop.AdvanceFor(0.1f);
        cargo.TryBoxState(0, out Vector3 place, out float speed, out _);
        feed.SetPaused(true);
        GameLoop.AdvanceFor(1f);
        feed.SetPaused(false);
        cargo.TryBoxState(0, out Vector3 placeAfter, out float speedAfter, out _);
        // Compared exactly, and before another frame passes: the pause has to hand back the same
        // place and speed, not a box at rest.
        Assert.Equal((place, speed, CargoRig.CueShifting), (placeAfter, speedAfter, cargo.RiskCue));
    }

    [Fact]
    public void AWallHurtsTheNearestBoxMostAndABrokenBoxThatFallsCountsOnce()
    {
        var cargo = Load<CargoRig>(Boxes);
        while (cargo.Retained == 4) cargo.TruckWallHit(-1f, 1f);
        // Hits go on until the first of four boxes breaks, and that must be box 0, the nearest.
        Assert.Equal((3, true, CargoRig.CueBroken), (cargo.Retained, cargo.BoxOut(0), cargo.RiskCue));

        ShoveUntilLost(cargo, new(-0.3f, 0.17f, 0f));
        // Box 0 falls with the others but keeps its label as broken, and Retained ends at 0, not
        // below.
        Assert.Equal((true, 0, CargoRig.GoneBroken), (cargo.Lost, cargo.Retained, cargo.GoneLabel(0)));
    }

    [Fact]
    public void BoxesTumbleOverTheSideAndANewAttemptHasThemBack()
    {
        var cargo = Load<CargoRig>(Boxes);
        Vector3[] before = Places(cargo);
        ShoveUntilLost(cargo, new(0.3f, 0.17f, 0f));
        Assert.Equal((0, "ALL BOXES LOST", CargoRig.GoneLost), (cargo.Retained, cargo.LossReason, cargo.GoneLabel(1)));
        // The boxes lie on the ground, but their signs must stay within 0.7 m of the middle of the
        // load.
        Assert.All(Places(cargo), sign => Assert.InRange(cargo.Node.PointToLocal(sign).X, -0.7f, 0.7f));

        // After the reset LoadOnce works again, and the boxes must come to rest within 2 cm of
        // their first places.
        Assert.True(cargo.ResetForAttempt() && cargo.LoadOnce());
        GameLoop.AdvanceFor(2f);
        Assert.Equal((4, false, true), (cargo.Retained, cargo.Lost, cargo.IsSettled(0.08f)));
        Assert.All(before.Zip(Places(cargo)), pair => Assert.InRange(Vector3.Distance(pair.First, pair.Second), 0f, 0.02f));
    }

    [Fact]
    public void StrapsHoldThenFraySnapAndLetTheCarGo()
    {
        var cargo = Load<FlatbedPayload>(StrappedCar);
        float loadedTopSpeed = truck.MaxSpeed;
        List<int> snapped = [];
        cargo.StrapBroke += snapped.Add;

        // Without wear the straps hold through all 2000 shoves: they strain, but none breaks and
        // the car stays on.
        cargo.WearEnabled = false;
        ShoveUntilLost(cargo, Vector3.Right * 0.2f);
        Assert.Equal((false, 4, "STRAP STRAIN"), (cargo.Lost, cargo.IntactCount, cargo.RiskCue));
        bool[] straining = Straining();
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal(straining, Straining());    // or the bars would flicker with each jerk

        cargo.WearEnabled = true;
        ShoveUntilLost(cargo, Vector3.Right * 0.2f);
        Assert.Equal("THE CAR SLID OFF THE BED", cargo.LossReason);
        Assert.Equal(4 - cargo.IntactCount, snapped.Distinct().Count());
        // The load had cut the top speed to 85 percent, and losing it must give the rest back: 85
        // with the car is 100 without.
        Assert.Equal(0.85f, loadedTopSpeed / truck.MaxSpeed, 0.001f);

        bool[] Straining() => [.. Enumerable.Range(0, cargo.BarCount).Select(strap => cargo.BarState(strap).Straining)];
    }

    [Fact]
    public void NotTheSameCarBreaksDownEachTime()
    {
        HashSet<string> cars = [];
        for (int offer = 0; offer < 10; offer++)
        {
            // Begun before Load, so that the car is chosen under this offer's id. Ten ids must
            // bring out five different cars.
            StoryRaceContext.Begin(new() { SideOfferId = $"side.{offer:00000}" });
            cars.Add(Load<FlatbedPayload>(StrappedCar).Node.FindInChildren<CarController_V2>().Node.Name);
        }
        Assert.Equal(5, cars.Count);
    }

    [Fact]
    public void ARigThatCouldTouchTheWorldOrBeSeenIsRefused()
    {
        var rig = Assets.Load<Template>("PartsRun/Cargo/BoxesProxy").Instantiate<CargoProxyRig>();
        string Fault() => rig.Validate(out string why) ? null : why;
        Assert.Null(Fault());
        // Inactive, and still to be found. The faults are left in place as the next is added, so
        // the messages also fix the order of the checks: layers, then bodies, then renderers.
        new Node("Stray", rig.Node) { Active = false }.Add<MeshRenderer>();
        Assert.Equal("renderer Stray in a hidden proxy", Fault());
        rig.Bodies[1] = rig.Bodies[0];
        Assert.Equal("duplicate body", Fault());
        Physics.SetLayersCollide(Layers.CargoProxy, Layers.Default, true);
        Assert.Equal("CargoProxy must collide only with itself (layer 0)", Fault());
    }
}
