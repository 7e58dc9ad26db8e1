/*
 * Wires the rows for sound, corner notes, vibration and the community link. The sliders run from 0
 * to 100 while the volumes are fractions, so values are multiplied on the way in and divided on
 * the way out. Each handler changes the setting first and then writes the rows again.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.UI.Hud;

namespace Vantor.UI.FrontEnd;

public sealed partial class SettingsMenuContentView
{
    const int FullVolume = 100;

    [Authored] SettingsRow musicRow, effectsRow, cornerNotesRow, hapticsRow, discordRow;

    static string DiscordInviteUrl => WebLinks.Current.community;
    static bool CornerNotesOn => CornerNoteSettings.Visibility != CornerNoteVisibility.Off;

    void BindGeneral()
    {
        // A volume of 0.35 puts the slider at 35. Without a radio it stands at full.
        musicRow.OnSlide(0, FullVolume, (RadioController.Instance?.MasterVolume ?? 1f) * FullVolume, SetMusicVolume);
        effectsRow.OnSlide(0, FullVolume, GameAudioSettings.EffectsVolume * FullVolume, SetEffectsVolume);
        cornerNotesRow.OnTap(ToggleCornerNotes);
        hapticsRow.OnTap(ToggleHaptics);
        discordRow.OnTap(() => WebLinks.Open(DiscordInviteUrl));
        discordRow.Show("DISCORD");
        // OnSlide places the sliders without calling the handlers, so the first percentages have
        // to be written here.
        RefreshAudio();
        RefreshDriving();
    }

    void SetMusicVolume(float percent)
    {
        RadioController.Instance?.SetMasterVolume(percent / FullVolume);
        RefreshAudio();
    }

    void SetEffectsVolume(float percent)
    {
        GameAudioSettings.EffectsVolume = percent / FullVolume;
        RefreshAudio();
    }

    void ToggleCornerNotes()
    {
        // Any visibility but Off counts as on, so switching off and on again ends at Standard,
        // whatever it was before.
        CornerNoteSettings.Visibility = CornerNotesOn ? CornerNoteVisibility.Off : CornerNoteVisibility.Standard;
        UIAudio.Toggled(CornerNotesOn);
        RefreshDriving();
    }

    void ToggleHaptics()
    {
        Haptics.Enabled = !Haptics.Enabled;
        UIAudio.Toggled(Haptics.Enabled);
        RefreshDriving();
    }

    void RefreshAudio()
    {
        musicRow.ShowValue(Text(LocKey.UiSettingsRowMusic, "MUSIC"), Percent(musicRow.Slider.Value));
        effectsRow.ShowValue(Text(LocKey.UiSettingsRowEffects, "SOUND EFFECTS"), Percent(effectsRow.Slider.Value));
    }

    void RefreshDriving()
    {
        cornerNotesRow.ShowValue(Text(LocKey.UiSettingsRowCornerNotes, "CORNER NOTES"), OnOff(CornerNotesOn));
        hapticsRow.ShowValue(Text("ui.settings.row_haptics", "VIBRATION"), OnOff(Haptics.Enabled));
    }
}
