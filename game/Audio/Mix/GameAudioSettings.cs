namespace Vantor.Audio;

/// <summary>The player's volume for the sounds of menus, races and the wheel.</summary>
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
            Changed.Raise();
        }
    }
}
