/*
 * Loads each noise tile and publishes it as a global shader texture, named with a leading
 * underscore.
 */
namespace Vantor.Rendering;

/// <summary>Gives the shaders their tiles of noise.</summary>
public static class BakedNoiseRuntime
{
    static readonly string[] Names = ["VantorGradientFbm", "VantorGradientNoise", "VantorSimplexFbm", "VantorValueNoise"];

    public static void Install()
    {
        foreach (string name in Names)
        {
            // A missing tile is logged and the others still load.
            if (Assets.Load<Texture>($"Rendering/{name}") is { } tile) Shader.Globals.Set($"_{name}", tile);
            else Log.Error($"Missing baked shader noise texture at Rendering/{name}.");
        }
    }
}
