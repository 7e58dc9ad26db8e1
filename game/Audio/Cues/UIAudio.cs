using Vantor.UI.Framework;

namespace Vantor.Audio;

/// <summary>
/// Every sound of the interface. A cue has a cooldown; a fallback sounds at the end of its frame, and only if nothing more
/// specific was played in it.
/// </summary>
public static partial class UIAudio
{
    public const int VoiceCount = 10, SfxVoiceCount = 3;

    static Fields Now => SinceReset<Fields>.State;

    /// <summary>A cue has sounded.</summary>
    public static event Action<UICue> Played;

    /// <summary>The pitch at which the cues are in tune with the song that plays.</summary>
    public static float InTune => RadioController.Instance?.CurrentSong is { } song ? MathF.Pow(2f, song.cueSemitones / 12f) : 1f;

    /// <summary>A specific sound: it silences this frame's fallback.</summary>
    public static void Play(UICue cue)
    {
        Now.specificFrame = Time.FrameCount;
        PlayNow(cue, 1f);
    }

    /// <summary>An incidental sound, beside which a fallback is still heard.</summary>
    public static void PlayDetail(UICue cue, float pitch = 1f) => PlayNow(cue, Maths.Clamp(pitch, 0.1f, 3f));

    /// <summary>Offers a widget's generic sound. The highest priority of a frame wins, and among equals the last.</summary>
    public static void PlayFallback(UICue cue, int priority = 0)
    {
        if (!EnsureInitialized() || (Now.fallbackFrame == Time.FrameCount && Now.fallbackPriority > priority)) return;
        (Now.fallbackFrame, Now.fallbackCue, Now.fallbackPriority) = (Time.FrameCount, cue, priority);
    }

    /// <summary>Reads the sounds of some cues beforehand, where the first of each would else hold up its frame.</summary>
    public static void Prepare(UICue first, UICue last)
    {
        if (!EnsureInitialized()) return;
        for (UICue cue = first; cue <= last; cue++)
            foreach (AudioClip clip in Now.cueMap.GetValueOrDefault(cue)?.clips ?? []) clip?.LoadAudioData();
    }

    public static void PlayDelayed(UICue cue, float delay)
    {
        if (delay <= 0f) Play(cue);
        else if (EnsureInitialized()) Now.delayed.Add((cue, Time.UnscaledNow + delay));
    }

    public static void CancelDelayed() => Now.delayed.Clear();

    /// <param name="pitch">Music has to be <see cref="InTune"/>; all else sounds as it is.</param>
    public static void PlaySfxClip(AudioClip? clip, float volume = 1f, float pitch = 1f)
    {
        if (clip == null || !EnsureInitialized()) return;
        AudioSource voice = Next(Now.sfxVoices, ref Now.nextSfxVoice);
        voice.Pitch = pitch;
        voice.PlayOneShot(clip, Maths.Clamp01(volume) * Now.library.masterVolume);
    }

    static bool EnsureInitialized()
    {
        if (Now.initialized) return Now.library != null;
        Now.initialized = true;
        Now.library = Assets.Load<UIAudioLibrary>(UIAudioLibrary.ResourcePath);
        if (Now.library == null)
        {
            Log.Warning("[UIAudio] No UIAudioLibrary asset: UI sounds are muted.");
            return false;
        }
        foreach (UIAudioLibrary.CueEntry entry in Now.library.Entries) Now.cueMap[entry.cue] = entry;
        Node host = SoundHost.Create("UIAudio");
        host.Add<Driver>();
        Now.voices = SoundHost.AddPool(host, VoiceCount, AudioRouting.Ui);
        Now.sfxVoices = SoundHost.AddPool(host, SfxVoiceCount, AudioRouting.Sfx);
        return true;
    }

    static void PlayNow(UICue cue, float pitch)
    {
        if (!EnsureInitialized() || Now.cueMap.GetValueOrDefault(cue) is not { clips.Length: > 0 } entry) return;
        if (Now.lastPlayTime.TryGetValue(cue, out float last) && Time.UnscaledNow - last < entry.cooldown) return;
        Now.lastPlayTime[cue] = Time.UnscaledNow;
        if (PickClip(entry) is not { } clip) return;

        bool isOfRace = cue is >= UICue.RaceCount3 and <= UICue.RaceFinish;
        AudioSource voice = isOfRace ? Next(Now.sfxVoices, ref Now.nextSfxVoice) : Next(Now.voices, ref Now.nextVoice);
        voice.Pitch = (1f + Chance.Source.Range(-entry.pitchJitter, entry.pitchJitter)) * pitch * InTune;
        voice.PlayOneShot(clip, entry.volume * Now.library.masterVolume);
        Played.Raise(cue);
    }

    static AudioClip PickClip(UIAudioLibrary.CueEntry entry)
    {
        int count = entry.clips.Length, index = Chance.Source.Next(count);
        if (index == Now.lastClipIndex.GetValueOrDefault(entry.cue, -1)) index = (index + 1) % count;
        Now.lastClipIndex[entry.cue] = index;
        return entry.clips[index];
    }

    static AudioSource Next(AudioSource[] pool, ref int next)
    {
        AudioSource voice = pool[next];
        next = (next + 1) % pool.Length;
        return voice;
    }

    static void LateTick()
    {
        if (Now.fallbackFrame == Time.FrameCount && Now.specificFrame != Time.FrameCount)
        {
            // What opens behind a closed wipe is heard as it comes into sight.
            if (MenuNavigator.Instance is { Host.HidesAll: true }) Now.fallbackFrame++;
            else PlayNow(Now.fallbackCue, 1f);
        }
        for (int i = 0; i < Now.delayed.Count; i++)
        {
            (UICue cue, float due) = Now.delayed[i];
            if (due > Time.UnscaledNow) continue;
            Now.delayed.RemoveAt(i--);
            PlayNow(cue, 1f);
        }
    }

    sealed class Driver : Component
    {
        protected override int Order => HookOrder.Last;

        protected override void OnLateFrame() => LateTick();
    }

    sealed class Fields
    {
        public readonly Dictionary<UICue, UIAudioLibrary.CueEntry> cueMap = [];
        public readonly Dictionary<UICue, float> lastPlayTime = [];
        public readonly Dictionary<UICue, int> lastClipIndex = [];
        public readonly List<(UICue Cue, float Due)> delayed = [];
        public readonly Dictionary<Slider, (int Step, float Time)> sliderState = [];
        public readonly Dictionary<Slider, Action<float>> sliderListeners = [];
        [AllowNull] public UIAudioLibrary library;
        public bool initialized;
        public AudioSource[] voices, sfxVoices;
        public int nextVoice, nextSfxVoice;
        public int specificFrame = -1, fallbackFrame = -1, fallbackPriority;
        public UICue fallbackCue;
    }
}
