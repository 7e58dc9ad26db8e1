using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Tests.Rendering;

public class FakeLightTests : SceneTest
{
    readonly Node basis;
    readonly FakeLightManager lights;

    public FakeLightTests()
    {
        basis = new Node("Car");
        lights = new Node("Lights").Add(new FakeLightManager { searchTransform = basis });
    }

    void Place(params Vector3[] places)
    {
        FakeLightManager.SetLevelLights(this, [.. places.Select(place => new FakeLightManager.StaticLight(place, Color.White, 20f, 1f))]);
        GameLoop.Advance();
    }

    static float[] PublishedAlong() => [.. Shader.Globals.GetVectors("_FakeLightPosRange").ToArray().Select(light => light.Z)];

    static Vector3[] Along(params float[] distances) => [.. distances.Select(z => new Vector3(0f, 0f, z))];

    [Fact]
    public void TheFiveNearestArePublishedAndThoseAheadAreFavoured()
    {
        Place(Along(90f, -20f, 21f, 5f, 60f, 40f, -51f));

        Assert.Equal([5f, 21f, -20f, 40f, 60f], PublishedAlong());
        Assert.Equal(3f, Shader.Globals.GetFloat("_FakeLightStrength"));
    }

    [Fact]
    public void SpareSlotsRepeatTheLastLightAndNoLightMeansNoStrength()
    {
        Place([.. Along(200f, 200.01f, 10f), new(51f, 0f, 0f), new(0f, -41f, 0f)]);
        Assert.Equal([10f, 200f, 200f, 200f, 200f], PublishedAlong());

        FakeLightManager.ClearLevelLights(new object());
        Assert.Equal(5, lights.CachedLightCount);
        FakeLightManager.ClearLevelLights(this);
        GameLoop.Advance();
        Assert.Equal(0f, Shader.Globals.GetFloat("_FakeLightStrength"));
        Assert.False(lights.TryGetSelectedLight(0, out _, out _, out _, out _));
    }

    [Fact]
    public void TheNextLampsStreakGrowsOnAWetRoad()
    {
        static float[] Shown() => [.. Shader.Globals.GetVectors("_VantorMirroredLamps").ToArray().Where(lamp => lamp.W > 0f).Select(lamp => lamp.W)];
        Place(Along(10f, 200.5f));
        GameLoop.AdvanceFor(1f);
        Assert.Equal([1f], Shown());

        basis.Position = Vector3.Forward;
        GameLoop.AdvanceFor(0.2f);
        Assert.True(Shown() is [1f, > 0f and < 0.5f]);
        GameLoop.AdvanceFor(1f);
        Assert.Equal([1f, 1f], Shown());

        basis.Position = new Vector3(0f, 0f, 230f);
        GameLoop.Advance();
        Assert.Equal([1f], Shown());
    }

    [Fact]
    public void ALampThatIsNotTheRoadsLeavesTheStreaksOnItAsTheyAre()
    {
        static Vector4[] Shown() =>
            [.. Shader.Globals.GetVectors("_VantorMirroredLamps"), Shader.Globals.GetVector("_VantorMirroredColour")];
        Place(Along(10f, 20f));
        GameLoop.AdvanceFor(1f);
        Vector4[] before = Shown();

        new Node("Loose").Add<FakeLightPoint>().Configure(Color.Red, 50f, 4f);
        lights.RebuildCache();
        GameLoop.AdvanceFor(1f);
        Assert.Equal([0f, 10f, 20f, 20f, 20f], PublishedAlong());
        Assert.Equal(before, Shown());
    }

    [Fact]
    public void ALampThatComesOnFadesInWithItsPoolsInPlace()
    {
        var lamp = new Node("Loose").Add<FakeLightPoint>();
        Vector4 At(float lit)
        {
            lamp.Configure(Color.White.WithAlpha(lit), 20f, 4f);
            lights.RebuildCache();
            GameLoop.Advance();
            return Shader.Globals.GetVectors("_VantorLooseLight")[1];
        }

        Assert.Equal((new Vector4(4f, 4f, 4f, 0.25f), new Vector4(4f, 4f, 4f, 1f)), (At(0.25f), At(1f)));
    }

    [Fact]
    public void ASelectedLightKeepsItsSlotAgainstASlightlyBetterOne()
    {
        Place([.. Along(1f, 2f, 3f, 4f), new(-30f, 0f, 10f), new(30.5f, 0f, 10f)]);
        float FifthFrom(float x)
        {
            basis.Position = new Vector3(x, 0f, 0f);
            GameLoop.AdvanceFor(0.2f);
            lights.TryGetSelectedLight(4, out var place, out _, out _, out _);
            return place.X;
        }

        Assert.Equal((-30f, 30.5f), (FifthFrom(0.5f), FifthFrom(2f)));
    }

    [Fact]
    public void EachCarIsGivenTheStrongestLampOfItsOwnLightLayer()
    {
        var car = CarRig.SpawnBare();
        car.SetFrozen(true);
        var body = new Node("Body", car.Node).Add(new MeshRenderer { Material = Assets.Load<Material>("Materials/Vehicle/BodyColor") });
        Place(Along(12f, -6f, 30f));

        VehicleLightBinder.Tick();
        Assert.Equal(new Vector4(0f, 0f, -6f, 1f / 400f), body.Block.GetVector("_VantorVehLocalPos"));
        Assert.Equal(3f, body.Block.GetColor("_VantorVehLocalColor").R, 0.001f);

        body.LightLayers = 1 << 9;
        VehicleLightBinder.Tick();
        Assert.Equal(Color.Black, body.Block.GetColor("_VantorVehLocalColor"));
        car.Node.DestroyNow();
        VehicleLightBinder.Tick();
        Assert.Equal(0, VehicleLightBinder.TrackedCars);
    }

    [Fact]
    public void IsolatingTwiceStillRestoresTheFirstLayers()
    {
        var body = new Node("Body", basis).Add(new MeshRenderer { LightLayers = 5 });
        var isolation = basis.Add<GarageCarFakeLightIsolation>();

        isolation.SetIsolated(true);
        isolation.SetIsolated(true);
        Assert.Equal(2u, body.LightLayers);
        isolation.DestroyNow();
        Assert.Equal(5u, body.LightLayers);
    }

    [Fact]
    public void APaintCarriesOneKindAtATime()
    {
        var paint = new Material(null);

        AnimeCarPaintTypeUtility.Apply(paint, AnimeCarPaintType.Pattern);
        AnimeCarPaintTypeUtility.ApplyMixed(paint);
        Assert.Throws<ArgumentOutOfRangeException>(() => AnimeCarPaintTypeUtility.Apply(paint, (AnimeCarPaintType)8));

        Assert.Equal((false, true, 7f),
            (paint.IsKeywordOn("_PAINT_PATTERN"), paint.IsKeywordOn("_PAINT_MIXED"), paint.Properties.GetFloat("_PaintType")));
    }
}
