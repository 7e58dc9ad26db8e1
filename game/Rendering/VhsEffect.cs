/*
 * Switches a full-screen tape filter on and off by setting the screen effect to the tape material
 * or to null. Enabled stores the player's choice and applies it, while ApplyLaunchState puts the
 * stored choice into effect. Both depend on device support and on the material being present.
 * VhsLens loads that material and adjusts its curvature.
 */
using Vantor.App;

namespace Vantor.Rendering;

/// <summary>The player's switch for the filter that makes the 3D picture look like worn video tape.</summary>
public static class VhsEffect
{
    public const string EnabledKey = "Vantor.Rendering.VhsEnabled";

    public static bool RendererPresent => Assets.Exists(VhsLens.MaterialPath);
    public static bool IsAvailable => DeviceCapabilityService.Supports(DeviceFeature.Vhs) && RendererPresent;
    public static bool IsActive => Graphics.ScreenEffect != null;

    public static bool Enabled
    {
        get => IsAvailable && Preferences.GetInt(EnabledKey) != 0;
        set
        {
            // Turning it on where it isn't available stores 0, the same as turning it off.
            Preferences.SetInt(EnabledKey, value && IsAvailable ? 1 : 0);
            Preferences.Save();
            Apply(value);
        }
    }

    public static void Apply(bool on) => Graphics.ScreenEffect = on && IsAvailable ? VhsLens.Material : null;

    public static void ApplyLaunchState()
    {
        if (DeviceCapabilityService.Supports(DeviceFeature.Vhs))
        {
            Apply(Enabled);
            return;
        }
        // Goes through the setter, so a choice stored earlier is overwritten with 0. If only the
        // material is missing, the branch above leaves the stored choice alone.
        Enabled = false;
        Log.Info("[VHS] Unsupported: " + DeviceCapabilityService.ReasonFor(DeviceFeature.Vhs));
    }
}

/// <summary>How far the tape filter's glass bulges.</summary>
public static class VhsLens
{
    public const float DefaultCurvature = 0.08f, MinCurvature = -0.16f, MaxCurvature = 0.16f;

    internal const string MaterialPath = "Materials/Tape";

    public static float Curvature
    {
        // The value lives in the material itself. Without one, reading gives the default and
        // writing does nothing.
        get => Material?.Properties.GetFloat("_Curvature") ?? DefaultCurvature;
        set => Material?.Properties.Set("_Curvature", Math.Clamp(value, MinCurvature, MaxCurvature));
    }

    internal static Material? Material => Assets.Load<Material>(MaterialPath);

    public static void ResetToDefault() => Curvature = DefaultCurvature;
}
