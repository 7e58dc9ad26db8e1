namespace Vantor.Tests.Rendering;

public class WorldShaderTests : SceneTest
{
    [Theory]
    [InlineData("VANTOR_TREE_SHADE VANTOR_SUNSET")]
    [InlineData("VANTOR_HEADLIGHT_CUSTOM VANTOR_STREET_LAMPS VANTOR_WET")]
    public void EveryMaterialOfTheWorldCompilesAtSunsetAndOnARainyNight(string keywords)
    {
        foreach (string keyword in keywords.Split(' ')) Shader.SetGlobalKeyword(keyword, true);
        var ofShaders = Assets.LoadAll<Shader>("Shaders/World").Select(shader => new Material(shader));

        Assert.All([.. Assets.LoadAll<Material>("Materials/World"), .. ofShaders], material =>
            Assert.True(Graphics.Compile(material), material.Name));
    }
}
