namespace Vantor.Audio;

/// <summary>The clips of the interface's cues. It is built with them, from "Sounds/cues.sounds".</summary>
public sealed class UIAudioLibrary : Asset
{
    public const string ResourcePath = "UIAudioLibrary";

    public float masterVolume = 1f;
    public CueEntry[] entries = [];

    public CueEntry[] Entries => entries ?? [];

    public sealed class CueEntry
    {
        public UICue cue;
        public AudioClip[] clips;
        public float volume = 1f;
        public float pitchJitter;
        public float cooldown = 0.05f;    // seconds
    }
}
