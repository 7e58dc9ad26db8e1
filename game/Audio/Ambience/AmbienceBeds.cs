/*
 * Plays the looping sounds that the current profile, hour and weather call for, each on a voice of
 * its own. Rebuild runs when one of these changes: it works out the wanted loops, matches them by
 * clip to voices already in use, and gives the rest a free voice. Update then runs each frame,
 * starting voices, steering their gain towards the present level and fading out those no longer
 * wanted. A voice goes back to the pool once its clip is cleared in Release.
 */
namespace Vantor.Audio;

/// <summary>The loops of the ambience. One that is wanted before and after a change keeps its voice; the others fade in and out.</summary>
sealed class AmbienceBeds(Node host, AmbienceScene scene)
{
    /// <summary>
    /// There are more voices than loops, so old loops can still fade out while new ones come in: a
    /// full set of 8 leaves 6 voices for the fading.
    /// </summary>
    const int MaxLoops = 8, MaxVoices = 14, Priority = 200;
    const float FollowFadeSeconds = 0.1f, Silent = 0.0001f;

    readonly List<Voice> voices = [];
    float crossfadeEnds;
    bool overflowWarned;

    float CrossfadeSeconds => Math.Max(0.01f, scene.Settings.bedCrossfadeSeconds);

    public void Rebuild()
    {
        // Until this moment gains move at the slow crossfade. Afterwards they use the short fade,
        // which lets them follow speed and zones closely.
        crossfadeEnds = Time.UnscaledNow + CrossfadeSeconds + FollowFadeSeconds;
        List<Loop> unbound = scene.IsAudible ? [.. WantedLoops(scene.Profile).Where(loop => loop.Clip != null)] : [];
        if (unbound.Count > MaxLoops)
        {
            WarnOnce($"More than {MaxLoops} loops are audible in '{scene.Profile.Name}': the rest stay silent.");
            unbound.RemoveRange(MaxLoops, unbound.Count - MaxLoops);
        }
        foreach (Voice voice in voices)
        {
            // A voice whose clip is still wanted takes over the new loop and plays on. The others,
            // free ones included, find nothing and get null, which Update treats as a fade-out if
            // they have a clip.
            Bind(voice, unbound.Find(loop => loop.Clip == voice.Source.Clip));
            // A bound loop is taken off the list, so two loops with the same clip can't land on
            // one voice.
            unbound.Remove(voice.Wanted);
        }
        unbound.ForEach(Acquire);
    }

    public void Update()
    {
        float fade = Time.UnscaledNow < crossfadeEnds ? CrossfadeSeconds : FollowFadeSeconds;

        // Each opens a file, so they begin one after another, a frame apart.
        bool hasStarted = false;
        foreach (Voice voice in voices)
        {
            if (voice.Source.Clip is not { } clip) continue;
            if (voice.Wanted == null) FadeOut(voice, fade);
            else if (voice.Source.IsPlaying || (!hasStarted && (hasStarted = TryStart(voice, clip))))
                voice.Gain.SetTarget(scene.Settings.Master * voice.Wanted.Level(), fade);
        }
    }

    public IEnumerable<AudioClip> ClipsFor(AmbienceProfile profile) => WantedLoops(profile).Select(loop => loop.Clip).OfType<AudioClip>();

    IEnumerable<Loop> WantedLoops(AmbienceProfile profile)
    {
        foreach (AmbienceBed bed in profile.beds)
        {
            float gain = bed.GainAt(scene.Time, scene.Raining);
            AmbienceCategoryRule rule = scene.Settings.RuleOrFallback(bed.category);
            // The bed's own gain is fixed until the next Rebuild, while the factor inside the
            // lambda is worked out anew on each Update.
            if (gain > 0f) yield return new(bed.label, bed.clip, AudioRouting.Outside, () => gain * FactorOf(rule));
        }
        if (scene.Raining && profile.rainBed is { gain: > 0f } rain)
            yield return new("rain", rain.clip, AudioRouting.Outside,
                () => rain.gain * (1f + scene.Settings.rainSpeedSlope * scene.SpeedFactor));
        if (profile.tunnelKind != AmbienceTunnelKind.None && profile.humBed?.GainAt(scene.Time, raining: false) is float hum and > 0f)
            yield return new("tunnel hum", profile.humBed.clip, AudioRouting.Inside, () => hum * AudioAreaTracker.TunnelWeight);
    }

    float FactorOf(AmbienceCategoryRule rule)
    {
        float slowest = scene.Settings.speedMinKmh;
        // A rule with its own top speed gets its own scale, and others share the scene's factor.
        // With a minimum of 20 and a top of 120 km/h, 70 km/h gives 0.5, and a curve of 2 lowers
        // that to 0.25.
        float speed = rule.bedSpeedTopKmh > slowest ? Maths.InverseLerp(slowest, rule.bedSpeedTopKmh, scene.Kmh) : scene.SpeedFactor;
        if (rule.bedSpeedCurve > 0f) speed = MathF.Pow(speed, rule.bedSpeedCurve);
        return (rule.bedBase + rule.bedSpeedSlope * speed) * scene.ZoneOf(rule.zoneChannel);
    }

    static void Bind(Voice voice, Loop? loop)
    {
        voice.Wanted = loop;
        // An unwanted voice keeps its mixer group, so it fades out where it was playing.
        if (loop != null) (voice.Source.Group, voice.Source.Node.Name) = (loop.Group, "Ambience " + loop.Label);
    }

    void Acquire(Loop loop)
    {
        if ((voices.Find(voice => voice.Source.Clip == null) ?? AddVoice()) is not { } free)
        {
            WarnOnce($"All {MaxVoices} voices are busy: a bed stays silent until one frees up.");
            return;
        }
        free.Source.Clip = loop.Clip;
        Bind(free, loop);
    }

    Voice? AddVoice()
    {
        if (voices.Count == MaxVoices) return null;
        AudioSource source = SoundHost.AddVoice(host, "Ambience voice", AudioRouting.Outside, Priority);
        source.Loop = true;
        voices.Add(new Voice(source, source.Node.Add<AmbienceVoiceGain>()));
        return voices[^1];
    }

    bool TryStart(Voice voice, AudioClip clip)
    {
        clip.LoadAudioData(forLong: true);
        if (clip.LoadState == AudioLoadState.Failed)
        {
            Log.Warning($"[Ambience] Clip '{clip.Name}' failed to load: it stays silent.");
            // Clears the clip, so Update passes this voice over and doesn't retry or warn each
            // frame.
            Release(voice);
        }
        if (clip.LoadState != AudioLoadState.Loaded) return false;
        // Starts at a random place in the first 95% of the clip, so a bed doesn't open with the
        // same sound each time. Clips of a second or less start at the beginning.
        voice.Source.TimeSeconds = clip.Length > 1f ? Chance.Source.Range(0f, 0.95f * clip.Length) : 0f;
        voice.Source.Play();
        return true;
    }

    void FadeOut(Voice voice, float seconds)
    {
        voice.Gain.SetTarget(0f, seconds);
        // While the sound is held there is nothing to hear fading, so the voice is released at
        // once.
        if (voice.Gain.Current <= Silent || !voice.Source.IsPlaying || scene.Held) Release(voice);
    }

    void Release(Voice voice)
    {
        AudioClip clip = voice.Source.Clip!;
        (voice.Source.Clip, voice.Wanted) = (null, null);
        voice.Gain.SnapTo(0f);
        // Another voice may hold the same clip, so the data is unloaded only when the last one
        // lets go.
        if (!voices.Exists(other => other.Source.Clip == clip)) clip.UnloadAudioData();
    }

    void WarnOnce(string text)
    {
        // Both overflow warnings share this flag, so whichever comes first silences the other.
        if (!overflowWarned) Log.Warning("[Ambience] " + text);
        overflowWarned = true;
    }

    sealed record Loop(string Label, AudioClip Clip, AudioMixerGroup? Group, Func<float> Level);

    /// <summary>Free while its source has no clip.</summary>
    sealed record Voice(AudioSource Source, AmbienceVoiceGain Gain)
    {
        [AllowNull] public Loop Wanted { get; set; }
    }
}
