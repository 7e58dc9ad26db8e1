/*
 * Schedules short one-shot sounds, with one Caller for each family of the profile and two audio
 * sources shared between them. Rebuild follows a change of place, hour, weather or settings: it
 * starts the schedule afresh for a new profile, otherwise keeps it, and loads just the clips that
 * can play now. Update ticks four times a second, first refreshing each caller's rate and level
 * and then letting those that are due try to call. Call either plays a clip or puts the caller
 * off, and in both cases returns the time of its next try.
 */
namespace Vantor.Audio;

/// <summary>
/// The calls of birds, thunder and tools: each family by chance at its own rate, never two close together, none in a tunnel.
/// </summary>
sealed class AmbienceSpots(Node host, AmbienceScene scene)
{
    const int MaxSpotFamilies = 24, SpotSourceCount = 2, Priority = 190;
    const float SpotTickSeconds = 0.25f, SpotIdleRecheckSeconds = 15f, SpotBusyRetrySeconds = 1f;
    const float SpotMinRate = 0.005f, SpotMinLevel = 0.0001f, TunnelSpotGate = 0.3f;
    const float SpotRepeatDeferMinSeconds = 3f, SpotRepeatDeferSpreadSeconds = 3f;

    readonly AudioSource[] sources =
        [.. Enumerable.Range(0, SpotSourceCount).Select(_ => AddSource(host))];

    List<Caller> callers = [];
    HashSet<AudioClip> loaded = [];
    [AllowNull] AmbienceProfile profile;
    Caller? lastCaller;
    /// <summary>
    /// Negative infinity lets the first call pass the check on the gap between calls.
    /// </summary>
    float nextTick, lastCallAt = float.NegativeInfinity;
    bool overflowWarned;

    static float Now => Time.UnscaledNow;

    static AudioSource AddSource(Node host)
    {
        AudioSource source = SoundHost.AddVoice(host, "Ambience spot", AudioRouting.Outside, Priority);
        source.Node.Add<AmbienceVoiceGain>();
        return source;
    }

    static VoiceGain GainOf(AudioSource source) => source.Node.Get<AmbienceVoiceGain>()!;

    public void Rebuild()
    {
        AmbienceProfile? wanted = scene.IsAudible ? scene.Profile : null;
        // With the same profile the callers and their due times survive, so a change of hour or
        // weather doesn't reset the waits. The count is capped as in CallersOf, or a long list
        // would restart on each Rebuild.
        if (wanted != profile || callers.Count != Math.Min(wanted?.spotFamilies.Count ?? 0, MaxSpotFamilies)) Restart(wanted);
        foreach (Caller caller in callers) caller.Rule = RuleOf(caller.Family);

        HashSet<AudioClip> needed = [.. ClipsOf(callers)];
        foreach (AudioClip clip in loaded.Except(needed)) clip.UnloadAudioData();
        // The old set has to be compared with the new one before it is replaced here, as it is the
        // record of what to unload.
        foreach (AudioClip clip in loaded = needed) clip.LoadAudioData(forLong: true);
    }

    /// <summary>
    /// Works on temporary callers, so reading ahead leaves the running schedule alone. The result
    /// depends on the hour and rain set in the scene at that moment.
    /// </summary>
    public IEnumerable<AudioClip> ClipsFor(AmbienceProfile profile) => ClipsOf(CallersOf(profile));

    public void Update()
    {
        if (Now < nextTick) return;
        nextTick = Now + SpotTickSeconds;
        int active = 0;
        foreach (Caller caller in callers)
        {
            Evaluate(caller);
            // Counted over all callers before any of them calls, because Call needs to know
            // whether another family could take the turn.
            if (caller.Rate > SpotMinRate) active++;
        }
        foreach (Caller caller in callers)
            if (Now >= caller.Due) caller.Due = Call(caller, hasCompany: active > 1);
    }

    void Restart(AmbienceProfile? next)
    {
        // What still calls belongs to the last place, and fades with its beds.
        foreach (AudioSource source in sources)
        {
            // A held source is stopped outright, or the rest of its sound would come back after
            // the pause.
            if (scene.Held) source.Stop();
            else GainOf(source).SetTarget(0f, scene.Settings.bedCrossfadeSeconds);
        }
        (profile, lastCaller) = (next, null);
        List<AmbienceSpotFamily> families = profile?.spotFamilies ?? [];
        if (families.Count > MaxSpotFamilies && !overflowWarned)
        {
            Log.Warning($"[Ambience] '{profile!.Name}' lists {families.Count} spot families: only the first {MaxSpotFamilies} play.");
            overflowWarned = true;
        }
        callers = CallersOf(profile);
        foreach (Caller caller in callers)
        {
            Evaluate(caller);
            // Evaluate has to come first, since the wait is drawn from the rate. Each family
            // begins with a wait, so a new place doesn't open with all of them at once.
            caller.Due = Now + WaitOf(caller);
        }
    }

    List<Caller> CallersOf(AmbienceProfile? heard) =>
        [.. (heard?.spotFamilies ?? []).Take(MaxSpotFamilies).Select(family => new Caller(family) { Rule = RuleOf(family) })];

    IEnumerable<AudioClip> ClipsOf(IEnumerable<Caller> some) =>
        some.Where(CanPlay).SelectMany(caller => caller.Family.variants).OfType<AudioClip>();

    AmbienceCategoryRule RuleOf(AmbienceSpotFamily family) => scene.Settings.RuleOrFallback(family.category);

    bool CanPlay(Caller caller)
    {
        AmbienceSpotFamily family = caller.Family;
        // In rain a family needs a rain multiplier above zero. When it is dry, only the rule's
        // rain-only flag can exclude it.
        bool weatherFits = scene.Raining ? family.rainMultiplier > 0f : !caller.Rule.spotsOnlyInRain;
        // A list too short for the current hour yields 0, which makes the family silent at that
        // hour.
        return weatherFits && family.gain.ElementAtOrDefault(scene.Time) > 0f && family.callsPerMinute.ElementAtOrDefault(scene.Time) > 0f;
    }

    void Evaluate(Caller caller)
    {
        (caller.Rate, caller.Level) = (0f, 0f);
        // CanPlay also proves that both lists reach the current hour, which the plain indexing
        // below relies on.
        if (AudioAreaTracker.TunnelWeight > TunnelSpotGate || !CanPlay(caller)) return;
        (AmbienceSpotFamily family, AmbienceCategoryRule rule) = (caller.Family, caller.Rule);
        float bySpeed = Math.Max(0f, rule.spotBase + rule.spotSpeedSlope * scene.SpeedFactor);
        float factor = (scene.Raining ? family.rainMultiplier : 1f) * scene.ZoneOf(rule.zoneChannel) * bySpeed;
        caller.Level = factor * family.gain[scene.Time];
        // The factor scales loudness and frequency alike. With both rate scales at 1 and 4 calls a
        // minute, a factor of 0.5 gives 2 a minute, an average draw of 30 seconds, at half the
        // level.
        caller.Rate = factor * rule.spotRateScale * family.callsPerMinute[scene.Time] * profile.callRateScale;
    }

    /// <summary>
    /// Near-zero rates get a fixed recheck, which avoids dividing by zero and waits without end.
    /// Other waits are random but no shorter than the profile's minimum.
    /// </summary>
    float WaitOf(Caller caller) => caller.Rate <= SpotMinRate
        ? SpotIdleRecheckSeconds
        : Math.Max(profile.familyMinSeconds, AmbienceScene.RandomWait(60f / caller.Rate));

    /// <summary>Calls if it may, and answers when to try next.</summary>
    float Call(Caller caller, bool hasCompany)
    {
        // What is called in a pause would wait, and sound in the very moment that it ends.
        if (scene.Held) return Now + WaitOf(caller);
        if (caller.Rate <= SpotMinRate || caller.Level <= SpotMinLevel) return Now + SpotIdleRecheckSeconds;
        // Too soon after the last call of any family: the next try comes when the gap is over,
        // plus up to a second by chance so that waiting callers spread out.
        if (Now - lastCallAt < profile.betweenCallsSeconds) return lastCallAt + profile.betweenCallsSeconds + Chance.Source.NextSingle();
        // A family that would follow itself steps back once, for 3 to 6 seconds, to let another go
        // first. The Deferred mark lets it through the next time.
        if (hasCompany && caller == lastCaller && !caller.Deferred)
        {
            caller.Deferred = true;
            return Now + SpotRepeatDeferMinSeconds + SpotRepeatDeferSpreadSeconds * Chance.Source.NextSingle();
        }
        AudioSource? source = Array.Find(sources, static source => !source.IsPlaying);
        int variant = AmbienceScene.PickVariant(caller.Family.variants, caller.LastVariant);
        // Both sources are busy or no variant is loaded yet. The caller tries again in a second
        // and keeps its Deferred mark.
        if (source == null || variant < 0) return Now + SpotBusyRetrySeconds;

        AmbienceSettings? settings = scene.Settings;
        source.Clip = caller.Family.variants[variant];
        source.Volume = settings.Master * caller.Level * AmbienceScene.Jitter(settings.spotGainJitterDb);
        // The range sets how far off centre the call lies, and the coin toss picks the side.
        source.Pan = Chance.Source.Range(settings.spotPanMin, settings.spotPanMax) * (Chance.Source.Next(2) == 0 ? -1f : 1f);
        // Restart may have left this gain fading to zero, which would swallow the new call.
        GainOf(source).SnapTo(1f);
        source.Play();
        caller.LastVariant = variant;
        caller.Deferred = false;
        lastCaller = caller;
        lastCallAt = Now;
        return Now + WaitOf(caller);
    }

    sealed class Caller(AmbienceSpotFamily family)
    {
        public readonly AmbienceSpotFamily Family = family;
        public AmbienceCategoryRule Rule;
        public float Due, Level;
        public float Rate;    // calls a minute
        public int LastVariant = -1;
        public bool Deferred;
    }
}
