/*
 * Keeps the effects volume in the preferences and sets it on the mixer; Changed is raised last,
 * when the new value is already saved and applied.
 */
namespace Vantor.Audio;

/// <summary>The player's volume for all that is not music.</summary>
public static class GameAudioSettings
{
    public const string EffectsVolumeKey = "settings_effects_volume_v1";

    public static event Action Changed;

    public static float EffectsVolume
    {
        get => Maths.Clamp01(Preferences.GetFloat(EffectsVolumeKey, 1f));
        set
        {
            value = Maths.Clamp01(value);
            if (Maths.Approximately(value, EffectsVolume)) return;
            Preferences.SetFloat(EffectsVolumeKey, value);
            Preferences.Save();
            Apply();
            Changed.Raise();
        }
    }

    /// <summary>
    /// Converts to decibels: 1 gives 0 and 0.5 about -6, while the floor turns 0 into -80 instead
    /// of minus infinity.
    /// </summary>
    public static void Apply() => AudioRouting.Mixer?.SetFloat("EffectsVol", 20f * MathF.Log10(Math.Max(EffectsVolume, 0.0001f)));
}
