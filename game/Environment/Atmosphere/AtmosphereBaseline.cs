using Vantor.Rendering;

namespace Vantor.Environment;

/// <summary>Lends the scene's fog and light to one owner at a time, and puts the first ones back when the last owner lets go.</summary>
public static class AtmosphereBaseline
{
    static (SceneFog Fog, SceneAmbient Ambient, float Reflection)? baseline;
    static object? activeOwner;

    static AtmosphereBaseline() => GameLoop.Resetting += ResetStatics;

    public static void Apply(object owner, EnvironmentAtmosphereSettings? settings)
    {
        if (settings == null) return;
        baseline ??= (SceneLighting.Fog, SceneLighting.Ambient, SceneLighting.ReflectionIntensity);
        activeOwner = owner;
        settings.Apply();
    }

    /// <summary>Does nothing for an owner that another has applied over.</summary>
    public static void Release(object owner)
    {
        if (owner != activeOwner || baseline == null) return;
        activeOwner = null;
        (SceneLighting.Fog, SceneLighting.Ambient, SceneLighting.ReflectionIntensity) = baseline.Value;
        VehicleEnvironmentGlobals.SetAmbientExposure(1f);
        EnvironmentAtmosphereSettings.ClearFogGradientGlobals();
    }

    public static void ResetStatics() => (baseline, activeOwner) = (null, null);
}
