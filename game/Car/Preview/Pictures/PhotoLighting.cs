using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Car.Preview;

/// <summary>Shuts the scene's lamps, air and reflections out of one picture, and puts them all back when disposed. It may begin again.</summary>
sealed class PhotoLighting : IDisposable
{
    /// <summary>How the last road shines, and how far the garage's lamps are out: all zero by themselves.</summary>
    static readonly ShaderId[] SceneMoods = ["_VantorLookKind", "_PlaceDark"];

    readonly List<Light> mutedLights = [];
    readonly PropertyBlock globals = new();
    StageReflections.State reflections;
    EnvironmentAtmosphereSettings? atmosphere;
    SceneFog fog;
    SceneAmbient ambient;
    float exposure;
    bool hadBeams;

    /// <param name="flatLight">Lights a picture that has no atmosphere.</param>
    public PhotoLighting Begin(EnvironmentAtmosphereSettings? look, Color flatLight)
    {
        (reflections, atmosphere) = (StageReflections.Capture(), EnvironmentAtmosphereSettings.Active);
        (fog, ambient, exposure) = (SceneLighting.Fog, SceneLighting.Ambient, VehicleEnvironmentGlobals.AmbientExposure);
        hadBeams = Shader.IsGlobalKeywordOn(VantorHeadlightManager.CustomKeywordName);
        mutedLights.AddRange(Light.Running);
        globals.Merge(Shader.Globals);

        foreach (var light in mutedLights) light.Enabled = false;
        foreach (var mood in SceneMoods) Shader.Globals.Set(mood, Vector4.Zero);
        Shader.Globals.Set(LightingGlobals.AboveMapId, Texture.Black);
        (look ?? new() { ambientMode = AmbientMode.Flat, ambientSkyColor = flatLight }).Apply();
        SceneLighting.Fog = SceneLighting.Fog with { Enabled = false };
        Shader.SetGlobalKeyword(VantorHeadlightManager.CustomKeywordName, false);
        StageReflections.Clear();
        return this;
    }

    public void Dispose()
    {
        foreach (var light in mutedLights) light.OrNull()?.Enabled = true;
        mutedLights.Clear();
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
