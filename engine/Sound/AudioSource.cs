namespace Vantor.Engine;

/// <summary>
/// Plays clips through the filters on its node into a mixer group. Without a clip it plays silence, which a filter can fill.
/// Changes are heard from the end of the frame.
/// </summary>
public sealed partial class AudioSource : Component
{
    const float LowestPitch = 0.1f, HighestPitch = 3f;

    [Authored] AudioClip? clip;
    [Authored] bool loop, playOnEnable, mute, ignoreListenerPause;
    [Authored] float volume = 1f, pitch = 1f, pan;
    [Authored] int priority = 128;

    readonly Voice voice = new();
    readonly List<Playhead> oneShots = [];
    Playhead? head;
    int startFrame;
    bool paused;

    /// <summary>Another clip stops what plays.</summary>
    public AudioClip? Clip
    {
        get => clip;
        set
        {
            if (clip == value) return;
            StopHead();
            (clip, startFrame) = (value, 0);
        }
    }

    /// <summary>Null is the default output, past all groups.</summary>
    public AudioMixerGroup? Group { get; set; }

    public bool Loop { get => loop; set => loop = value; }
    public bool PlayOnEnable { get => playOnEnable; set => playOnEnable = value; }
    public bool Mute { get => mute; set => mute = value; }
    public bool IgnoreListenerPause { get => ignoreListenerPause; set => ignoreListenerPause = value; }
    public float Volume { get => volume; set => volume = value > 0f ? Math.Min(value, 1f) : 0f; }
    public float Pitch { get => pitch; set => pitch = float.IsNaN(value) ? 1f : Math.Clamp(value, LowestPitch, HighestPitch); }

    /// <summary>A balance from -1 (left) to 1; in the middle both sides are full.</summary>
    public float Pan { get => pan; set => pan = float.IsNaN(value) ? 0f : Maths.ClampSigned(value); }

    /// <summary>When too many sources sound at once, the one with the highest number gives way.</summary>
    public int Priority { get => priority; set => priority = value; }

    /// <summary>How long it takes to fall silent once it is stopped, also by its node's end.</summary>
    public float FadeOutSeconds { set => voice.StopStep = 1f / (value * AudioSystem.SampleRate); }

    /// <summary>Also while waiting for a scheduled start, but not while paused.</summary>
    public bool IsPlaying => !paused && IsBusy;

    /// <summary>The place in the clip, in frames. Set while it is stopped, it is where the next play begins.</summary>
    public int TimeSamples
    {
        get => head is { HasEnded: false } ? head.Frame : startFrame;
        set
        {
            startFrame = Math.Clamp(value, 0, Math.Max(0, (clip?.Samples ?? 0) - 1));
            if (head is { HasEnded: false }) Begin(head.StartsAt);
        }
    }

    public float TimeSeconds
    {
        get => clip == null ? 0f : TimeSamples / (float)clip.Frequency;
        set => TimeSamples = (int)(value * (clip?.Frequency ?? 0));
    }

    bool IsBusy => head is { HasEnded: false } || oneShots.Exists(static shot => !shot.HasEnded);

    /// <summary>Starts the clip afresh. A source that is not running stays silent.</summary>
    public void Play() => PlayScheduled(0);

    /// <summary>Starts at the exact sample of a time on <see cref="AudioSystem.Clock"/>.</summary>
    public void PlayScheduled(double time)
    {
        if (!IsRunning) return;
        paused = false;
        Begin((long)Math.Round(time * AudioSystem.SampleRate));
    }

    /// <summary>Plays a clip once over whatever else this source plays, at the pitch that the source has now.</summary>
    public void PlayOneShot(AudioClip? shot, float gain = 1f)
    {
        if (!IsRunning || shot == null || !(gain > 0f)) return;
        Playhead? started = oneShots.Find(static old => old.IsFree);
        if (started == null) oneShots.Add(started = new Playhead());
        started.Begin(shot.OpenReader(0, loops: false), shot, firstFrame: 0, startsAt: 0);
        (started.Gain, started.OneShotPitch) = (gain, pitch);
        Launch(started);
        AudioSystem.Announce(this, shot);
    }

    public void Stop()
    {
        StopHead();
        foreach (Playhead shot in oneShots) AudioSystem.Send(null, shot);
        oneShots.Clear();
        (paused, startFrame) = (false, 0);
    }

    public void Pause() => paused = IsBusy;

    public void Resume() => paused = false;

    protected override void OnEnable()
    {
        if (playOnEnable) Play();
    }

    protected override void OnDisable() => Stop();

    void Begin(long startsAt)
    {
        Playhead next = head is { IsFree: true } ? head : new Playhead();
        StopHead();
        head = next;
        head.Begin(clip?.OpenReader(startFrame, loop), clip, startFrame, startsAt);
        startFrame = 0;
        Launch(head);
        if (clip != null) AudioSystem.Announce(this, clip);
    }

    void Launch(Playhead started)
    {
        AudioSystem.Follow(this);
        AudioSystem.Send(voice, started);
    }

    void StopHead()
    {
        if (head is { HasEnded: false }) AudioSystem.Send(null, head);
        head = null;
    }
}
