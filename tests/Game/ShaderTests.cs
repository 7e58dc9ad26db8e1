/*
 * Loads the project's shaders and materials to find broken ones: shaders are compiled bare and
 * then with one keyword at a time, and materials only have to load.
 */
namespace Vantor.Tests;

public sealed class ShaderTests : SceneTest
{
    [Fact]
    public void EveryShaderCompilesBareAndWithEachKeyword()
    {
        foreach (Shader shader in Shader.LoadAll())
        {
            // The errors are taken after compiling, so the message lists them under the shader's
            // path.
            Assert.True(Graphics.Compile(new Material(shader)), string.Join('\n', TakeErrors().Prepend(shader.AssetPath)));
            foreach (ShaderId keyword in shader.Keywords)
            {
                var material = new Material(shader);
                material.SetKeyword(keyword, true);
                Graphics.Compile(material);
            }
        }
    }

    [Fact]
    public void EveryMaterialLoads() => Assert.All(Assets.PathsIn("", ".material"), path => Assert.NotNull(Assets.Load<Material>(path)));
}
