namespace Vantor.Audio;

/// <summary>One of the radio's two players, between which every change of song is a cross-fade.</summary>
sealed class RadioVoice
{
    public const float SilentThreshold = 0.0001f;

    const int Priority = 32;
    const float OpenHz = 22000f, NitroHz = 1850f, ClosingResponse = 10f;

    readonly AudioLowPassFilter lowPass;

    public RadioVoice(Node host, string name)
    {
        Source = SoundHost.AddVoice(host, name, AudioRouting.Music, Priority);
        lowPass = Source.Node.Add(new AudioLowPassFilter { Enabled = false });
        Gain = Source.Node.Add<RadioVoiceGain>();
    }

    public AudioSource Source { get; }
    public RadioVoiceGain Gain { get; }
    [AllowNull] public RadioSongDefinition Song { get; private set; }

    /// <summary>1 while the song should sound, 0 while it fades out.</summary>
    public float EnvelopeTarget { get; private set; }

    /// <summary>How long a change of gain from 0 to 1 takes, whatever its cause.</summary>
    public float FadeSeconds { get; set; }

    /// <summary>The song fades towards its own end and is left to finish.</summary>
    public bool WaitForNaturalEnd { get; private set; }

    public int LastKnownTimeSamples { get; private set; }
    public bool IsSilent => Gain.Current <= SilentThreshold;
    public bool HasPlayedOut => !Source.IsPlaying && LastKnownTimeSamples > 0;
    public float RemainingSeconds => HasPlayedOut ? 0f : Math.Max(Song.Clip.Length - Source.TimeSeconds, 0f);

    public void Start(RadioSongDefinition song, float fadeIn, int position)
    {
        StopAndClear();
        Song = song;
        EnvelopeTarget = 1f;
        FadeSeconds = Math.Max(fadeIn, 0f);
        LastKnownTimeSamples = Math.Max(position, 0);
        (Source.Clip, Source.TimeSamples) = (song.Clip, position);
        Source.Play();
    }

    /// <summary>A song that the game's pause holds has fallen silent already, and would come back to fade with the next scene.</summary>
    public void FadeOut(float seconds)
    {
        if (AudioListener.Paused && Song != null) StopAndClear();
        else (EnvelopeTarget, WaitForNaturalEnd, FadeSeconds) = (0f, false, Math.Max(seconds, 0f));
    }

    public void FadeToNaturalEnd()
    {
        (EnvelopeTarget, WaitForNaturalEnd) = (0f, true);
        // A quiet song would otherwise be silent long before its end.
        FadeSeconds = Math.Max(RemainingSeconds, 0.01f) / Math.Max(Gain.Current, SilentThreshold);
    }

    public void StopAndClear()
    {
        Source.Stop();
        (Source.Clip, Song, LastKnownTimeSamples) = (null, null, 0);
        FadeOut(0f);
        Gain.SnapTo(0f);
    }

    public void Follow(float level)
    {
        if (Source.IsPlaying) LastKnownTimeSamples = Source.TimeSamples;
        Gain.SetTarget(Maths.Clamp01(EnvelopeTarget * level * Song.RelativeVolume), FadeSeconds);
    }

    /// <summary>Nitro closes a filter over the music; it is left out altogether while it stands open.</summary>
    public void Muffle(float focus, float openingResponse)
    {
        float wanted = Maths.Lerp(OpenHz, NitroHz, focus * focus);
        lowPass.Cutoff =
            Smooth.Towards(lowPass.Cutoff, wanted, wanted < lowPass.Cutoff ? ClosingResponse : openingResponse, Time.UnscaledFrame);
        lowPass.Enabled = focus > 0.001f || lowPass.Cutoff < OpenHz - 10f;
        if (!lowPass.Enabled) lowPass.Cutoff = OpenHz;
    }
}
