/*
 * Publishes ambient light to global shader values, taken from the scene's probe or from an
 * override colour. Startup creates a node that outlives scene changes, and its Driver calls
 * Refresh four times a second. The setters change the shared static state and call Refresh
 * themselves, so their effect doesn't wait for the Driver.
 */
namespace Vantor.Rendering;

/// <summary>What the car shaders know of their surroundings: the ambient light sideways, above and below.</summary>
public static class VehicleEnvironmentGlobals
{
    /// <summary>Keeps the globals up to date for as long as the game runs.</summary>
    public sealed class Driver : Component
    {
        const float RefreshInterval = 0.25f;

        float nextRefresh;

        protected override int Order => HookOrder.AfterCameras + 1;

        protected override void OnLateFrame()
        {
            // Unscaled time keeps this running while game time is slowed or stopped. A change in
            // the scene's light can take up to a quarter of a second to reach the cars.
            if (Time.UnscaledNow < nextRefresh) return;
            nextRefresh = Time.UnscaledNow + RefreshInterval;
            Refresh();
        }
    }

    static readonly ShaderId TintId = "_VantorVehReflectTint", UpId = "_VantorVehReflectUp", DownId = "_VantorVehReflectDown";
    static readonly ShaderId DimmingId = "_VantorVehAmbientDimming";

    static readonly ShaderId HeatRampId = "_VantorVehHeatRamp";

    static readonly KeptAsset<Texture> HeatRamp = new("VehicleLite/VehicleHeatRamp");

    /// <summary>
    /// Null means that the scene's probe is used. Being static, a colour set here stays through
    /// scene changes until ReleaseAmbient.
    /// </summary>
    static Color? ambientOverride;

    public static float AmbientExposure { get; private set; } = 1f;

    public static void Startup()
    {
        ClearLocalLight();
        Refresh();
        new Node(nameof(VehicleEnvironmentGlobals)).Add<Driver>().Node.KeepAcrossScenes();
    }

    public static void SetAmbientExposure(float exposure)
    {
        AmbientExposure = Math.Clamp(exposure, 0.1f, 6f);
        Refresh();
    }

    /// <summary>Lights the cars with one colour from all round, whatever the scene's light, until it is released.</summary>
    public static void OverrideAmbient(Color colour)
    {
        ambientOverride = colour;
        Refresh();
    }

    public static void ReleaseAmbient()
    {
        ambientOverride = null;
        Refresh();
    }

    public static void ClearLocalLight() => Shader.Globals.Set(VehicleLightBinder.LocalColorId, Color.Black);

    public static void Refresh()
    {
        BindTextures();
        PublishReflectionTint();
    }

    /// <summary>What the car shaders look up instead of working it out.</summary>
    static void BindTextures()
    {
        // If the ramp doesn't load, the global stays as it was and the next refresh tries again.
        if (HeatRamp.Load() is { } ramp) Shader.Globals.Set(HeatRampId, ramp);
    }

    static void PublishReflectionTint()
    {
        var probe = ambientOverride is { } colour ? AmbientProbe.Flat(colour) : SceneLighting.Probe;
        // The mean of the four level directions, so turning the car doesn't change its tint.
        var sideways = (probe.Towards(Vector3.Forward) + probe.Towards(Vector3.Back) + probe.Towards(Vector3.Left)
            + probe.Towards(Vector3.Right)) / 4f;
        float reflection = Shader.Globals.GetFloat(AnimeLightingGlobalSettings.ReflectionStrengthId);
        // Zero at normal exposure, 0.9 at the lowest of 0.1, and negative above 1, down to -5 at
        // 6.
        Shader.Globals.Set(DimmingId, 1f - AmbientExposure);
        // The alpha of this tint carries the reflection strength. A strength of zero or less is
        // sent as 1.
        Shader.Globals.Set(TintId, Tint(sideways, reflection > 0f ? reflection : 1f));
        Shader.Globals.Set(UpId, Tint(probe.Towards(Vector3.Up), 1f));
        Shader.Globals.Set(DownId, Tint(probe.Towards(Vector3.Down), 1f));
    }

    static Color Tint(Vector3 ambient, float alpha)
    {
        float modulation = Shader.Globals.GetFloat(AnimeLightingGlobalSettings.AmbientModulationId);
        // Modulation blends from plain white at 0 to the full ambient at 1. An ambient of 0.4 with
        // exposure 2 and modulation 0.5 gives 0.9.
        return new Color(Vector3.LerpClamped(Vector3.One, ambient * AmbientExposure, modulation), alpha);
    }
}
