using System.Text.RegularExpressions;
using Vantor.Rendering;

namespace Vantor.Tests.Rendering;

public sealed class ShaderGlobalsTests : SceneTest
{
    const string SpareNoise = "one fetch from the four-channel tile gives a shader all the noise that it needs";

    static readonly Dictionary<string, string> ReadByNoShader = new()
    {
        ["_FakeLightColorStrength"] = "each car is given its strongest lamp, and the wet road the colour of the level's",
        ["_FakeLightPosRange"] = "each car is given its strongest lamp, and the wet road those that come and go slowly",
        ["_FakeLightRenderingLayerMask"] = "the one loose lamp that the road works out tells whether it falls on the world",
        ["_VantorAnimeEnvAmbientModulation"] = "read back for the cars' reflection tints",
        ["_VantorAnimeEnvReflectionStrength"] = "read back for the cars' reflection tints",
        ["_VantorAnimeLightingStepMax"] = "the packed range holds it",
        ["_VantorAnimeLightingStepMin"] = "the packed range holds it",
        ["_VantorGradientNoise"] = SpareNoise,
        ["_VantorSimplexFbm"] = SpareNoise,
        ["_VantorValueNoise"] = SpareNoise,
        ["_VantorVehAmbientDimming"] = "the exposure is in the reflection tints already",
        ["_VantorWorldShadeHue"] = "read back for the shaded tone",
    };

    public ShaderGlobalsTests()
    {
        Screen.Size = new Int2(90, 180);
        LightingGlobals.Install();
    }

    static RoadView Road(TrackTimeOfDay time, TrackWeather weather)
    {
        var road = new RoadView("vuzezad-s1");
        road.Show(new TrackConditions(time, weather));
        road.MoveTo(250f, Viewpoint.Chase);
        GameLoop.Advance();
        return road;
    }

    // A missing one would be replaced without a word.
    [Fact]
    public void EveryShaderOfTheCatalogueIsThere()
    {
        var shaders = typeof(RuntimeShaderCatalog).GetFields().Select(field => (Shader)field.GetValue(RuntimeShaderCatalog.Instance));
        Assert.All(shaders, Assert.NotNull);
    }

    [Fact]
    public void EveryPublishedValueIsReadBySomeShader()
    {
        Road(TrackTimeOfDay.Night, TrackWeather.Rain);
        string code = string.Concat(Directory.EnumerateFiles(Folders.Content, "*", SearchOption.AllDirectories)
            .Where(file => Path.GetExtension(file) is ".shader" or ".glsl").Select(File.ReadAllText));
        code = Regex.Replace(code, "uniform [^;]*;|//.*", "");

        var unread = Shader.Globals.Ids.Select(id => id.Name).Where(name => name[0] == '_' && !Regex.IsMatch(code, $@"\b{name}\b"));
        Assert.Equal(ReadByNoShader.Keys.ToHashSet(), unread.ToHashSet());
    }

    [Theory]
    [InlineData(TrackTimeOfDay.Sunset, TrackWeather.Clear)]
    [InlineData(TrackTimeOfDay.Night, TrackWeather.Rain)]
    public void ALevelTakesItsLightWithIt(TrackTimeOfDay time, TrackWeather weather)
    {
        string[] values = ["_VantorLookKind", "_VantorMood", "_FogParams", "_VantorKey", "_VantorRainWet", "_VantorVehReflectTint"];
        var before = Array.ConvertAll(values, name => Shader.Globals.GetVector(name));

        Road(time, weather).Destroy();
        GameLoop.Advance();

        Assert.Equal(before, Array.ConvertAll(values, name => Shader.Globals.GetVector(name)));
        Assert.DoesNotContain(Shader.LoadAll().SelectMany(shader => shader.Keywords),
            keyword => Shader.IsGlobalKeywordOn(keyword) && keyword.Name.StartsWith("VANTOR_") && !keyword.Name.Contains("HEADLIGHT"));
    }

    [Fact]
    public void ALooseLampLightsTheDryRoadAndOnlyThenIsPaidFor()
    {
        var road = Road(TrackTimeOfDay.Sunset, TrackWeather.Clear);
        Color32 before = Pictures.Capture(0.2f).At(0.5f, 0.3f);
        Assert.False(Shader.IsGlobalKeywordOn("VANTOR_POINT_LIGHTS"));

        var eye = road.Camera.Node;
        new Node("Lamp") { Position = eye.Position + eye.Forward * 6f }.Add<FakeLightPoint>().Configure(new Color(0f, 0f, 1f), 20f, 1f);
        FakeLightManager.Active.RebuildCache();
        Assert.InRange(Pictures.Capture(0.2f).At(0.5f, 0.3f).B - before.B, 20, 255);
    }
}
