/*
 * Holds the light-stepping and surroundings settings and copies them into the shader globals,
 * where all shaders read them. Publish loads the authored asset, or builds a default instance, and
 * hands over to ValidateAndApply, which clamps the fields and then sets every global.
 * EnsurePublished does this only while the globals are still missing. Editing a field changes
 * nothing on screen until ValidateAndApply or Publish runs.
 */
namespace Vantor.Rendering;

/// <summary>How the drawn look cuts light into steps and lets the surroundings tint it, for all shaders at once.</summary>
public sealed class AnimeLightingGlobalSettings : Asset
{
    public const float DefaultEnvAmbientModulation = 0.8f;

    /// <summary>
    /// Also the marker that EnsurePublished looks for, so ValidateAndApply has to go on setting it.
    /// </summary>
    internal static readonly ShaderId AmbientModulationId = "_VantorAnimeEnvAmbientModulation";
    internal static readonly ShaderId ReflectionStrengthId = "_VantorAnimeEnvReflectionStrength";
    internal static readonly ShaderId WorldShadeHueId = "_VantorWorldShadeHue";

    public float lightingStepStrength = 0.5f;
    public int lightingSteps = 12;
    public float lightingStepSoftness = 0.001f, lightingStepMinimum = 0.1f, lightingStepMaximum = 1.25f;
    public float vehicleFormStrength = 0.35f;
    public bool environmentOverride;
    public float environmentLightingStrength = 1f, environmentLightingSaturation = 1f;
    public Color environmentLightingTint = Color.White;
    public float environmentReflectionStrength = 1f, environmentReflectionSaturation = 1f;
    public float environmentGrayValue = 1f, environmentGrayBrightness = 1f;
    public float environmentAmbientModulation = DefaultEnvAmbientModulation;
    public float worldShadeHue = 1f;

    /// <summary>
    /// These getters read the raw fields, so a value out of range shows through until Validate has
    /// run.
    /// </summary>
    public float LightingStepStrength => lightingStepStrength;
    public int LightingSteps => lightingSteps;
    public float LightingStepSoftness => lightingStepSoftness;
    public float LightingStepMinimum => lightingStepMinimum;
    public float LightingStepMaximum => lightingStepMaximum;
    public float VehicleFormStrength => vehicleFormStrength;
    public bool IsOverridingMaterials => environmentOverride;

    /// <summary>Publishes the authored settings, or the defaults when there are none.</summary>
    public static void Publish() => (Assets.Load<AnimeLightingGlobalSettings>("AnimeLightingGlobalSettings") ?? new()).ValidateAndApply();

    /// <summary>
    /// Cheap to call repeatedly: one global stands for the whole set, because ValidateAndApply sets
    /// them together. Later edits to the asset are not picked up here, since the global then
    /// exists.
    /// </summary>
    public static void EnsurePublished()
    {
        if (!Shader.Globals.Has(AmbientModulationId)) Publish();
    }

    public void ValidateAndApply()
    {
        // Must come first: it writes the clamped values back into this instance, and the divisions
        // below rely on them.
        Validate();
        // Validate keeps the maximum 0.001 above the minimum, but rounding in the subtraction can
        // land just under that; the floor bounds the reciprocal below.
        float range = Math.Max(lightingStepMaximum - lightingStepMinimum, 0.001f);
        Shader.Globals.Set("_VantorAnimeLightingStepStrength", lightingStepStrength);
        Shader.Globals.Set("_VantorAnimeLightingSteps", (float)lightingSteps);
        Shader.Globals.Set("_VantorAnimeLightingStepSoftness", lightingStepSoftness);
        Shader.Globals.Set("_VantorAnimeLightingStepMin", lightingStepMinimum);
        Shader.Globals.Set("_VantorAnimeLightingStepMax", lightingStepMaximum);
        // Packs minimum, reciprocal of the range, range, and a width per step interval. The
        // defaults give 0.1, about 0.87, 1.15 and 0.052 / 11, about 0.0047. The last division
        // needs at least two steps, which Validate ensures.
        Shader.Globals.Set("_VantorAnimeStepParams", new Vector4(lightingStepMinimum, 1f / range, range, 0.052f / (lightingSteps - 1)));
        Shader.Globals.Set("_VantorVehAnimeFormStrength", vehicleFormStrength);
        Shader.Globals.Set("_VantorAnimeEnvOverride", environmentOverride ? 1f : 0f);
        Shader.Globals.Set(AmbientModulationId, environmentAmbientModulation);
        Shader.Globals.Set("_VantorAnimeEnvLightingStrength", environmentLightingStrength);
        Shader.Globals.Set("_VantorAnimeEnvLightingSaturation", environmentLightingSaturation);
        Shader.Globals.Set("_VantorAnimeEnvLightingTint", environmentLightingTint);
        Shader.Globals.Set(ReflectionStrengthId, environmentReflectionStrength);
        Shader.Globals.Set("_VantorAnimeEnvReflectionSaturation", environmentReflectionSaturation);
        Shader.Globals.Set("_VantorAnimeEnvGrayValue", environmentGrayValue);
        Shader.Globals.Set("_VantorAnimeEnvGrayBrightness", environmentGrayBrightness);
        Shader.Globals.Set(WorldShadeHueId, worldShadeHue);
    }

    public void ResetToDefaults()
    {
        var defaults = new AnimeLightingGlobalSettings();
        // Copies field by field from a fresh instance, so a new setting that Authoring.FieldsOf
        // yields is reset without a change here.
        foreach (var field in Authoring.FieldsOf(GetType())) field.SetValue(this, field.GetValue(defaults));
        ValidateAndApply();
    }

    void Validate()
    {
        vehicleFormStrength = Maths.Clamp01(vehicleFormStrength);
        lightingStepStrength = Maths.Clamp01(lightingStepStrength);
        // The lower limit of 2 keeps lightingSteps - 1 from being zero in the packed step
        // parameters.
        lightingSteps = Math.Clamp(lightingSteps, 2, 64);
        lightingStepSoftness = Math.Clamp(lightingStepSoftness, 0.001f, 0.35f);
        lightingStepMinimum = Maths.Clamp01(lightingStepMinimum);
        // Needs the minimum already clamped. A minimum of 1 with a maximum of 0.25 ends as 1.001,
        // so the range stays positive.
        lightingStepMaximum = Math.Max(Math.Clamp(lightingStepMaximum, 0.25f, 4f), lightingStepMinimum + 0.001f);
        environmentLightingStrength = Math.Clamp(environmentLightingStrength, 0f, 4f);
        environmentLightingSaturation = Math.Clamp(environmentLightingSaturation, 0f, 2f);
        environmentReflectionStrength = Math.Clamp(environmentReflectionStrength, 0f, 4f);
        environmentReflectionSaturation = Math.Clamp(environmentReflectionSaturation, 0f, 2f);
        environmentGrayValue = Math.Clamp(environmentGrayValue, 0f, 2f);
        environmentGrayBrightness = Math.Clamp(environmentGrayBrightness, 0f, 3f);
        environmentAmbientModulation = Maths.Clamp01(environmentAmbientModulation);
        worldShadeHue = Maths.Clamp01(worldShadeHue);
    }
}
