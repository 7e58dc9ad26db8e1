/*
 * Holds the radio's song lists, volumes and fade times in one asset, which LoadDefault finds by
 * path and may return as null. OnLoaded then pulls a few values into usable ranges; the others
 * stay as authored.
 */
namespace Vantor.Audio;

/// <summary>What the radio plays, how loud, and how it fades.</summary>
public sealed class RadioSettings : Asset
{
    public const string ResourcePath = "Radio/RadioSettings";

    /// <summary>A new player's first song, and the menu's last resort.</summary>
    public RadioSongDefinition defaultMenuSong;
    /// <summary>
    /// RadioSongPicker keeps these list objects from its construction on, so a song added later is
    /// seen at the next pick, but a new list assigned here is not. Null or unplayable entries are
    /// passed over when it picks.
    /// </summary>
    public List<RadioSongDefinition> menuSongs = [], raceSongs = [];
    public List<RadioSongDefinition> cutsceneSongs = [];    // for authors: cutscenes name their own

    public float masterVolume = 1f, menuVolume = 0.72f, raceVolume = 0.82f;
    public bool muted;
    public float garageMusicMultiplier = 0.2f, garageDuckSeconds = 0.8f;

    public float initialMenuFadeInSeconds = 2.8f, menuSongFadeInSeconds = 2.4f, menuSongEndFadeSeconds = 2.8f;
    public float enterRaceFadeOutSeconds = 2.4f, raceStartFadeInSeconds = 6f, raceSongCrossfadeSeconds = 3.5f;
    public float raceFinishFadeOutSeconds = 2.8f, returnToMenuFadeInSeconds = 3.2f;
    public float dialogueFadeOutSeconds = 1.2f, dialogueFadeInSeconds = 1.8f;
    public float screenMusicFadeOutSeconds = 1.2f, screenMusicFadeInSeconds = 1.6f;
    public float dialogueVolume = 0.38f;
    public float dialogueLowPassResponse = 5f;    // how fast the filter opens again, a second

    public float speedBoostStartsKmh = 70f, speedBoostFullKmh = 190f, fullSpeedMusicMultiplier = 0.75f, speedVolumeResponse = 1.6f;
    public float nowPlayingFadeInSeconds = 0.55f, nowPlayingHoldSeconds = 4.5f, nowPlayingFadeOutSeconds = 0.9f;
    public bool allowManualSkipInMenu;

    public static RadioSettings? LoadDefault() => Assets.Load<RadioSettings>(ResourcePath);

    protected override void OnLoaded()
    {
        garageDuckSeconds = Math.Max(garageDuckSeconds, 0.05f);
        dialogueVolume = Maths.Clamp01(dialogueVolume);
        dialogueLowPassResponse = Math.Max(dialogueLowPassResponse, 0.01f);
        speedVolumeResponse = Math.Max(speedVolumeResponse, 0.01f);
        // The end of the range is held at least 1 km/h above its start, so that the span between
        // them stays positive: a start of 70 with an end of 60 gives 71.
        speedBoostFullKmh = Math.Max(speedBoostFullKmh, speedBoostStartsKmh + 1f);
        fullSpeedMusicMultiplier = Maths.Clamp(fullSpeedMusicMultiplier, 0.3f, 1f);
    }
}
