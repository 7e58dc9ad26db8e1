/*
 * Carries one looping source through its life. Start gets the source and filters and picks the
 * baked loop or a generated one; from then on OnFrame reads the tyres and the road before it sets
 * volume, pitch and effects. The mixer calls Filter, which wets and fades the samples and pulses
 * the heartbeat that IProceduralAudioVoice reports. Play and Stop are the common way in and out,
 * so both keep the pause flag in order.
 */
namespace Vantor.Audio;

/// <summary>The voice of a car's tyres: one loop of squeal, whose loudness, pitch and colour follow how much they slide and spin.</summary>
public sealed partial class ProceduralTyreAudio : Component, IProceduralAudioVoice, IAudioFilter
{
    readonly MainThreadAudioWatchdog mainThreadWatchdog = new();
    readonly AudioFilterHeartbeat filterHeartbeat = new();
    CarVoiceFade fade = new();
    AudioSource audioSource;
    AudioLowPassFilter? lowPassFilter;
    AudioHighPassFilter? highPassFilter;
    AudioDistortionFilter? distortionFilter;
    /// <summary>
    /// started holds OnEnable back until Start has had its chance to choose a loop; silencePaused
    /// marks a pause made by PauseWhileSilent.
    /// </summary>
    bool started, silencePaused;

    bool IProceduralAudioVoice.IsFilterExpectedToRun => audioSource is { Enabled: true, IsPlaying: true };
    double IProceduralAudioVoice.SecondsSinceFilterCallback => filterHeartbeat.SecondsSincePulse;

    protected override int Order => HookOrder.Presentation;

    /// <summary>Call it after giving a copy of a car its <see cref="replaySource"/>.</summary>
    public void BeginReplayControl() => EnsurePlacementApplied();

    public void EnsurePlacementApplied()
    {
        audioSource ??= Node.Get<AudioSource>()!;
        if (audioSource == null) return;
        audioSource.Group ??= AudioRouting.Car;
        (audioSource.Loop, audioSource.PlayOnEnable, audioSource.FadeOutSeconds) = (true, false, CarVoiceFade.LeaveSeconds);
        // A source already playing keeps its volume, so a repeated call does not mute a squeal
        // midway.
        if (!audioSource.IsPlaying) audioSource.Volume = 0f;
        CarVoiceDistance.ApplyTo(audioSource);
    }

    /// <summary>Makes a loop from <see cref="timbre"/> here and now, which takes about a second.</summary>
    public void Generate()
    {
        if (audioSource == null) return;
        var synth = new TyreSquealSynth(timbre);
        // Asked before the clip is replaced, so a loop that was playing goes on with the new clip
        // even when autoPlay is off.
        bool plays = autoPlay || audioSource.IsPlaying;
        audioSource.Clip = AudioClip.Create("ProceduralTyreSquealLoop", synth.SampleRate, synth.GenerateTyreSquealSamples());
        if (plays) Play();
    }

    public void Stop()
    {
        // A flag left over from a silent pause would make PauseWhileSilent pause or resume the
        // next playback wrongly.
        silencePaused = false;
        audioSource?.Stop();
    }

    void IProceduralAudioVoice.PrimeHeartbeat() => filterHeartbeat.Pulse();

    void IProceduralAudioVoice.RestartPlayback() => Play();

    void IProceduralAudioVoice.RecoverAfterAudioReset() => Start();

    void IAudioFilter.Filter(Span<float> samples, int channels)
    {
        filterHeartbeat.Pulse();
        // The hiss goes in before the fade, so that it fades together with the squeal.
        Moisten(samples, channels);
        fade.Apply(samples, channels, mainThreadWatchdog);
    }

    protected override void OnCreate() => EnsurePlacementApplied();

    protected override void OnEnable()
    {
        filterHeartbeat.Pulse();
        ProceduralAudioVoices.Register(this);
        if (started && autoPlay) Play();
    }

    protected override void OnFirstFrame() => Start();

    protected override void OnDisable()
    {
        ProceduralAudioVoices.Unregister(this);
        Stop();
    }

    protected override void OnFrame()
    {
        mainThreadWatchdog.Pulse();
        ReadTyres();
        ReadRoad();
        if (audioSource == null) return;
        UpdateVolume(Time.Frame);
        UpdatePitch(Time.Frame);
        UpdateReactiveEffects(Time.Frame);
    }

    /// <summary>
    /// This runs on the first frame and again after an audio reset, so it stops the old playback
    /// first and lets the volume climb from 0.
    /// </summary>
    void Start()
    {
        started = true;
        mainThreadWatchdog.Arm();
        Stop();
        EnsurePlacementApplied();
        if (audioSource == null) return;
        (lowPassFilter, highPassFilter, distortionFilter) =
            (FindFilter<AudioLowPassFilter>(), FindFilter<AudioHighPassFilter>(), FindFilter<AudioDistortionFilter>());
        smoothedVolume = 0f;
        ChooseLoop();
    }

    /// <summary>
    /// With either switch off a filter is used only if the node already has one; otherwise the
    /// field stays null and the effects pass over it.
    /// </summary>
    T? FindFilter<T>() where T : Component, new() =>
        autoCreateFiltersAtRuntime && enableReactiveEffects ? Node.GetOrAdd<T>() : Node.Get<T>();

    void ChooseLoop()
    {
        if (useBakedClipAtRuntime && bakedClip != null)
        {
            audioSource.Clip = bakedClip;
            if (autoPlay) Play();
            return;
        }
        // A missing baked loop is not fatal: after the warning a loop is generated, provided
        // generateOnStart is set.
        if (useBakedClipAtRuntime) Log.Warning("[ProceduralTyreAudio] No baked tyre loop assigned.");
        if (generateOnStart) Generate();
    }

    // All cars share one loop: each begins somewhere else in it, or two sliding side by side would sound as one.
    void Play()
    {
        if (audioSource?.Clip == null) return;
        Stop();
        // Next gives 0 up to one less than the number of samples, so the start lies within the
        // clip. It is set after Stop and before Play.
        audioSource.TimeSamples = Chance.Source.Next(audioSource.Clip.Samples);
        audioSource.Play();
        filterHeartbeat.Pulse();
    }
}
