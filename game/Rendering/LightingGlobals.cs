using Vantor.Environment;

namespace Vantor.Rendering;

/// <summary>Gives everything that <c>Lighting.glsl</c> reads its first value: clear air, white light, no shade and no lamps.</summary>
public static class LightingGlobals
{
    public static readonly ShaderId AboveMapId = "_VantorAboveMap", AboveRectId = "_VantorAboveRect";

    public static void Install()
    {
        AnimeLightingGlobalSettings.Publish();
        BakedNoiseRuntime.Install();
        RoadGrit.Install();
        SceneLighting.Reset();
        EnvironmentAtmosphereSettings.ClearFogGradientGlobals();
        Shader.Globals.Set(AboveMapId, Texture.Black);
        VehicleEnvironmentGlobals.Startup();
    }
}
