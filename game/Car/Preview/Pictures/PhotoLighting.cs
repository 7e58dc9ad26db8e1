using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Car.Preview;

/// <summary>Shuts the scene's lamps, air and reflections out of one picture, and puts them all back when disposed.</summary>
sealed class PhotoLighting : IDisposable
{
    readonly StageReflections.State reflections = StageReflections.Capture();
    readonly EnvironmentAtmosphereSettings atmosphere = EnvironmentAtmosphereSettings.Active;
    readonly SceneFog fog = SceneLighting.Fog;
    readonly SceneAmbient ambient = SceneLighting.Ambient;
    readonly float exposure = VehicleEnvironmentGlobals.AmbientExposure;
    readonly Light[] mutedLights = [.. Light.Running];
    readonly PropertyBlock globals = new();
    readonly bool hadBeams = Shader.IsGlobalKeywordOn(VantorHeadlightManager.CustomKeywordName);

    /// <param name="flatLight">Lights a picture that has no atmosphere.</param>
    public PhotoLighting(EnvironmentAtmosphereSettings look, Color flatLight)
    {
        globals.Merge(Shader.Globals);
        foreach (var light in mutedLights) light.Enabled = false;
        Shader.Globals.Set(LightingGlobals.AboveMapId, Texture.Black);
        (look ?? new() { ambientMode = AmbientMode.Flat, ambientSkyColor = flatLight }).Apply();
        SceneLighting.Fog = SceneLighting.Fog with { Enabled = false };
        Shader.SetGlobalKeyword(VantorHeadlightManager.CustomKeywordName, false);
        StageReflections.Clear();
    }

    public void Dispose()
    {
        foreach (var light in mutedLights) light.OrNull()?.Enabled = true;
        SceneLighting.Ambient = ambient;
        if (atmosphere != null) atmosphere.Apply();
        else EnvironmentAtmosphereSettings.ClearFogGradientGlobals();
        SceneLighting.Fog = fog;
        VehicleEnvironmentGlobals.SetAmbientExposure(exposure);

        // Themes and fog zones write over their atmosphere.
        Shader.Globals.Merge(globals);
        AboveMap.SwitchShaders();
        Shader.SetGlobalKeyword(VantorHeadlightManager.CustomKeywordName, hadBeams);
        StageReflections.Restore(reflections);
    }
}
