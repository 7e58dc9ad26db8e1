using Vantor.Car.Decals;
using Vantor.Car.Effects;
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

public class CarLampTests : SceneTest
{
    const float Step = 1f / 64;

    readonly CarLightIsland island = new() { id = "lamp", zones = [new() { signal = CarLightSignal.Brake, color = Color.Red }] };
    readonly Node car;
    readonly MeshRenderer lens;
    readonly CarLightGlowView view;
    readonly CarLightController lights;

    public CarLampTests()
    {
        car = new Node("Car");
        lens = new Node("Lamp", car).Add<MeshRenderer>();
        lens.Node.Add<CarLightPart>().Configure("lamp", lens, null);
        view = lens.Node.Add<CarLightGlowView>();
        view.Configure("lamp", 0, null, .05f);
        lights = car.Add(CarLightController.For(new CarLightProfile { islands = [island], headlightBulb = HeadlightBulb.Xenon }));
    }

    Vector4 Sent(string list, int slot) => lens.SlotBlock(0).GetVectors(list)[slot];

    [Fact]
    public void OnlyRealChangesRedrawTheLamps()
    {
        int redraws = 0;
        lights.SignalsChanged += () => redraws++;
        lights.SetSignal(CarLightSignal.Brake, .4f);
        lights.SetSignal(CarLightSignal.Brake, .4f);
        lights.SetSignal(CarLightSignal.Turn, -1);
        lights.SetSignal((CarLightSignal)9, 1);

        Assert.Equal(1, redraws);
        Assert.Equal(new Vector4(1, 0, 0, .4f), Sent("_ZoneEmissions", 1));
        Assert.Equal(Vector4.Zero, Sent("_ZoneColors", 2));
        Assert.Equal(0, AllocatedBy(() => lights.SetBrake(true)));
    }

    [Fact]
    public void GlowShapesTakeOverFromZonesAndFollowBulbAndScale()
    {
        island.glowShapes.Add(new CarLightGlowShape());
        lights.SetBrake(true);
        lights.SetHeadlightIntensityScale(.5f);
        Assert.Equal(new Vector4(0, 0, 0, 1), Sent("_ZoneEmissions", 1));
        Assert.Equal(0, view.FlareIntensity);

        lights.SetHeadlights(true);
        var xenon = new HeadLightGlowSettings().XenonTint;
        Assert.Equal(new Vector4(xenon.Rgb * 4, 1), Sent("_GlowShapeEmissions", 0));
        Assert.Equal((xenon, 4), (view.FlareColor, view.FlareIntensity));
    }

    [Fact]
    public void ATapOfTheBrakeIsHeldAndThenFades()
    {
        var visuals = car.Add(new CarVisuals { Enabled = false });
        float After(float seconds)
        {
            for (float passed = 0; passed < seconds; passed += Step) visuals.UpdateBrakeLights(Step, 0f);
            return lights.GetSignal(CarLightSignal.Brake);
        }
        visuals.UpdateBrakeLights(Step, .01f);
        Assert.Equal(0, After(.1f));

        visuals.UpdateBrakeLights(Step, .5f);
        Assert.Equal(.5f, After(.17f));
        Assert.Equal(0, After(.12f));
    }

    [Fact]
    public void ABrakeThatComesAndGoesInABendDoesNotFlicker()
    {
        var visuals = car.Add(new CarVisuals { Enabled = false });
        float dimmest = 1;
        for (float passed = 0; passed < 1; passed += Step)
        {
            visuals.UpdateBrakeLights(Step, .9f * Math.Min(1, 2 * MathF.Sin(20 * passed)));
            if (passed > .2f) dimmest = Math.Min(dimmest, lights.GetSignal(CarLightSignal.Brake));
        }
        Assert.Equal(.9f, dimmest);
    }

    [Fact]
    public void HazardsFlashSixTimesAndEndDark()
    {
        var visuals = car.Add(new CarVisuals { Enabled = false });
        int toggles = 0;
        lights.SignalsChanged += () => toggles++;
        visuals.FlashHazards();
        for (int i = 0; i < 4 / Step; i++) visuals.UpdateBlinkers(Step);
        Assert.Equal((12, 0), (toggles, lights.GetSignal(CarLightSignal.Turn)));
    }

    [Fact]
    public void HeadlightsRaisePodsAndLightOnlyTheirOwnCarsNose()
    {
        var template = Assets.Load<Template>("CarModels/TR86");
        var (lit, dark) = (template.Instantiate<CarVisuals>(), template.Instantiate<CarVisuals>());
        CarDecalApplicator.Apply(dark.Node, [new() { AnchorDirection = Vector3.Left, SizeFraction = .1f, StickerId = "crew_tyre_fund" }]);
        dark.SetHeadlightsOn(false);
        GameLoop.Advance();

        static float Bounce(CarVisuals of, string part = "Shell") =>
            of.Node.FindDescendant(part).Get<Renderer>().Material.Properties.GetFloat("_FakeHeadlightBounceStrength");
        static float Raised(CarVisuals of) => Turn.Angle(Quaternion.Identity, of.Node.FindDescendant("PopUps").LocalRotation);
        Assert.Equal((0, 0, 0), (Bounce(dark), Bounce(dark, "Decal"), Raised(dark)));
        Assert.True(Bounce(lit) > 0 && Raised(lit) > 30);
        Assert.True(lit.TryGetHeadlightMidpoint(out var midpoint) && Math.Abs(midpoint.X) < .01f && midpoint.Z > 1.5f);
    }

    [Fact]
    public void AFadeTouchesOnlyRenderersThatCanFade()
    {
        lens.Material = Assets.Load<Material>("Materials/Vehicle/Trim");
        var plain = car.Add(new MeshRenderer { Material = Assets.Load<Material>("Materials/Basic/Plain") });
        CarDitherFade.Set([null, plain, lens], .5f);
        Assert.True(plain.Block.IsEmpty);
        Assert.Equal((.5f, 0), (lens.Block.GetFloat("_GhostFade"), lens.Material.Properties.GetFloat("_GhostFade")));
    }
}
