using Vantor.Car.Effects;
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Tests.Environment;

public class RainTests : SceneTest
{
    readonly Node eye;
    readonly LevelPath path = new TestRoad().Straight(1000f).BuildPath();
    readonly LevelTrack road;

    public RainTests()
    {
        path.coveredSpans = path.coveredSpansSurface = [100f, 200f];
        eye = new Node("Eye") { Position = new Vector3(0f, 2f, 20f) }.Add(new Camera { isMain = true }).Node;
        road = LevelTrack.SpawnBare(path);
    }

    WorldRainController Apply(TrackWeather weather)
    {
        TrackConditionApplier.Apply(road, new TrackConditions(TrackTimeOfDay.Day, weather));
        Assert.Equal([$"[TrackConditions] LevelTrack has no look for Day / {weather}."], TakeErrors());
        return road.Node.FindInChildren<WorldRainController>(Search.ActiveOnly);
    }

    [Fact]
    public void ConditionsStartAndStopOneRain()
    {
        List<bool> changes = [];
        WorldRainController.RainChanged += changes.Add;
        TrackConditionApplier.Applied += () => Assert.Equal(TrackConditionApplier.Current.IsRaining, WorldRainController.IsRaining);

        Apply(TrackWeather.Rain);
        Apply(TrackWeather.Rain);
        GameLoop.Advance();
        Assert.Single(Scenes.FindAll<WorldRainController>(Search.All));
        Assert.Equal(1f, Shader.Globals.GetVector("_VantorRainWet").W);

        Assert.Null(Apply(TrackWeather.Clear));
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal([true, false, true, false], changes);
        Assert.Equal(Vector4.Zero, Shader.Globals.GetVector("_VantorRainWet"));
        Assert.Empty(Scenes.FindAll<Renderer>(Search.All));
        TrackConditionApplier.Forget(road);
        Assert.Null(TrackConditionApplier.CurrentTrack);
    }

    [Theory]
    [InlineData(false, 50f, 1f)]
    [InlineData(false, 102.5f, 0.5f)]
    [InlineData(false, 150f, 0f)]
    [InlineData(true, 150f, 1f)]
    [InlineData(true, 850f, 0f)]
    public void TheRoadDriesUnderCover(bool reversed, float distance, float wetness)
    {
        Apply(TrackWeather.Rain);
        road.DriveReversed = reversed;

        Assert.Equal(wetness, WorldRainController.RoadWetAt(distance), 0.001f);

        // A car that only mirrors a drive is found by where it is.
        GroundFx.RoadLink link = default;
        road.GetPointAtDistance(distance, out Vector3 place, out _, out _);
        Assert.Equal(wetness, WorldRainController.WetUnder(null, place, ref link), 0.01f);
    }

    [Theory]
    [InlineData(0f, 2f, 150f, 0f)]
    [InlineData(0f, 12f, 150f, 1f)]
    [InlineData(10f, 2f, 150f, 1f)]
    [InlineData(0f, 2f, 600f, 1f)]
    public void RainFadesOnlyForACameraUnderTheRoof(float x, float y, float z, float shown)
    {
        var rain = Apply(TrackWeather.Rain);
        GameLoop.Advance();
        eye.Position = new Vector3(x, y, z);

        GameLoop.AdvanceFor(0.7f);

        Assert.Equal((shown, shown), (rain.EffectiveIntensity, Shader.Globals.GetVector("_VantorRainBoxCenter").W));
        Assert.Equal(Vector4.Zero, Shader.Globals.GetVector("_VantorRainCameraVelocity"));
    }

    [Fact]
    public void NoRainIsSeenInATunnelThatTheCameraCutsTo()
    {
        var rain = Apply(TrackWeather.Rain);
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal(1f, rain.EffectiveIntensity);

        eye.Position = new Vector3(0f, 2f, 150f);
        GameLoop.Advance();
        Assert.Equal(0f, rain.EffectiveIntensity);

        eye.Position = new Vector3(0f, 2f, 20f);
        GameLoop.Advance();
        Assert.Equal(1f, rain.EffectiveIntensity);
    }

    [Fact]
    public void AfterACutTheRainFallsAsTheNewShotMoves()
    {
        Apply(TrackWeather.Rain);
        float SpeedAfter(Vector3 move)
        {
            eye.Position += move;
            GameLoop.Advance();
            return Shader.Globals.GetVector("_VantorRainCameraVelocity").Z;
        }

        GameLoop.Advance();
        for (int i = 0; i < 50; i++) SpeedAfter(Vector3.Forward * 0.5f);
        Assert.Equal(25f, SpeedAfter(Vector3.Forward * 0.5f), 0.1f);
        Assert.Equal(0f, SpeedAfter(Vector3.Right * 20f));
        Assert.Equal(-5f, SpeedAfter(Vector3.Back * 0.1f), 0.01f);
    }

    [Fact]
    public void ASlowFrameSplashesNoMoreThanItsBudgetAndOnlyOnTheRoad()
    {
        Apply(TrackWeather.Rain);
        eye.Get<Camera>().fieldOfView = 10f;

        GameLoop.Advance(0.2f);

        var splashes = Scenes.FindAll<ParticleSystem>().Single(system => system.Node.Name == "Rain_Splashes").Particles.ToArray();
        Assert.Equal(4, splashes.Length);
        Assert.All(splashes, splash => Assert.True(splash.Position is { Y: > 0f and < 0.3f, Z: > 22f and < 35f }));
    }

    [Fact]
    public void TheShadersKeepEightSpansDryAndTheNinthIsReported()
    {
        path.coveredSpansSurface = [.. Enumerable.Range(0, 18).Select(end => 10f * end)];

        Apply(TrackWeather.Rain);

        Assert.Equal(["[Rain] 9 covered spans, the road shaders keep only the first 8 dry."], Warnings);
        Assert.Equal(new Vector4(120f, 130f, 140f, 150f), Shader.Globals.GetVectors("_VantorDrySpans")[3]);
    }
}
