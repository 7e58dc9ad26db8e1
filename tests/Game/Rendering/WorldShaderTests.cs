/*
 * Compiles the world's materials under two sets of global shader keywords, and renders a sheet of
 * water to see that its pattern still shows at a late shader time. Both tests use the real shader
 * assets and judge by the log or by the captured pixels.
 */
using Vantor.Rendering;

namespace Vantor.Tests.Rendering;

public class WorldShaderTests : SceneTest
{
    [Theory]
    [InlineData("VANTOR_TREE_SHADE VANTOR_SUNSET")]
    [InlineData("VANTOR_HEADLIGHT_CUSTOM VANTOR_STREET_LAMPS VANTOR_WET")]
    public void EveryMaterialOfTheWorldCompilesAtSunsetAndOnARainyNight(string keywords)
    {
        using var log = new LogCapture();
        foreach (string keyword in keywords.Split(' ')) Shader.SetGlobalKeyword(keyword, true);
        // A bare material per shader also covers a shader that no material in the folder uses.
        var ofShaders = Assets.LoadAll<Shader>("Shaders/World").Select(shader => new Material(shader));

        Assert.All([.. Assets.LoadAll<Material>("Materials/World"), .. ofShaders], material =>
            Assert.True(Graphics.Compile(material), material.Name));
        Assert.DoesNotContain(log.Entries, entry => entry.Text.Contains("no room"));
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(4f)]
    public void WaterFallsInStrandsForAsLongAsTheGameIsOpen(float hours)
    {
        Screen.Size = new Int2(90, 180);
        LightingGlobals.Install();
        var sheet = new MeshBuilder();
        foreach (Vector2 corner in (Vector2[])[new(-4f, -8f), new(-4f, 8f), new(4f, 8f), new(4f, -8f)])
            sheet.AddVertex(new Vector3(corner, 0f), -Vector3.UnitZ, color: new Color32(180, 200, 220, 9));    // the pattern's number
        sheet.AddQuad(0, 1, 2, 3);
        var water = new Node("Water").Add(new MeshRenderer { Mesh = sheet.ToMesh(), Material = new Material(Assets.Load<Shader>("Shaders/World/Building")) });
        // Four hours are 14400 s, where neighbouring floats lie about 0.001 apart, so a pattern
        // that loses detail as time grows would show it here.
        water.Block.Set("uTime", new Vector2(hours * 3600f, 0f));
        new Node("Camera") { Position = new Vector3(0f, 0f, -8f) }.Add<Camera>();

        // A sheet without strands would come out in fewer shades than these eight.
        Assert.InRange(Pictures.Capture().Pixels<Color32>().ToArray().Distinct().Count(), 8, int.MaxValue);
    }
}
