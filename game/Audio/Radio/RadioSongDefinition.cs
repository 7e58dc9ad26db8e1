namespace Vantor.Audio;

/// <summary>One song of the radio, which story content can ask for.</summary>
public sealed class RadioSongDefinition : Asset
{
    public const string UnknownArtist = "UNKNOWN ARTIST";

    public string id = "";
    public string title = "";
    public string artist = "";
    public AudioClip clip;
    public float relativeVolume = 1f;
    public float fadeInOverride, fadeOutOverride;    // seconds; 0 leaves it to the radio
    public float raceSelectionWeight = 1f;
    public bool reactToVehicleSpeed = true;
    public int cutsceneIntensity;
    public bool confirmed;

    /// <summary>By how much the interface's cues, which are in D major, are raised to be in tune with it.</summary>
    public int cueSemitones;

    public new string Id => id.OrIfBlank(Name);
    public string Title => title.OrIfBlank(Name);
    public string Artist => artist.OrIfBlank(UnknownArtist);
    public AudioClip Clip => clip;
    public float RelativeVolume => Math.Max(relativeVolume, 0f);
    public float RaceSelectionWeight => Math.Max(raceSelectionWeight, 0f);
    public int CutsceneIntensity => Math.Clamp(cutsceneIntensity, 0, 5);
    public bool IsPlayable => confirmed && clip is { Length: > 0.01f };

    public float FadeInOr(float seconds) => fadeInOverride > 0f ? fadeInOverride : seconds;

    public float FadeOutOr(float seconds) => fadeOutOverride > 0f ? fadeOutOverride : seconds;
}
