/*
 * Plays the sounds of a prize wheel's spin as its screen reports events. SpinStarted loads the
 * library if needed, silences the last spin, starts the motor and bearing loops and schedules the
 * brake and tension sounds; Hurried reschedules them, and Landed fades the loops and schedules the
 * reveal. Between those calls Driver runs Tick, which plays what is due and moves the loops. All
 * state sits in one Fields object behind Now, and reports that arrive outside a spin are ignored.
 */
namespace Vantor.Audio;

/// <summary>The whole sound of one spin of the prize wheel, from the few things that its screen reports.</summary>
public static partial class WheelSpinAudio
{
    const int VoiceCount = 8;
    const float EarliestLeadIn = 0.2f;    // a brake sooner than this would run into the start

    static Fields Now => SinceReset<Fields>.State;
    static WheelSpinAudioLibrary Library => Now.library;

    public static void SpinStarted(float durationSeconds)
    {
        if (!EnsureInitialized()) return;
        // This has to come before the new state is set, because it clears spinning and the
        // schedule.
        Silence();
        float duration = Math.Max(durationSeconds, 0f);
        Now.spinning = true;
        Now.reelSpeed = 1f;
        Now.spinStartedAt = Time.UnscaledNow;
        Now.skipNextFastDetent = false;
        PlayOneShot(Library.spinStart, Library.spinStartVolume);
        Now.motor.Start(Library.motorLoop, Library.mechanismFadeIn);
        Now.bearing.Start(Library.bearingLoop, Library.mechanismFadeIn);
        ScheduleLanding(duration);
    }

    public static void Hurried(float secondsLeft)
    {
        if (!Now.spinning) return;
        // The waiting sounds were timed for the old landing and would come too late.
        Now.scheduled.Clear();
        ScheduleLanding(secondsLeft);
    }

    /// <param name="speed">Of the reel, 0 to 1.</param>
    public static void SpinProgressed(float speed)
    {
        if (Now.spinning) Now.reelSpeed = Maths.Clamp01(speed);
    }

    public static void FaceCrossed(float spinProgress)
    {
        if (!Now.spinning) return;
        bool fast = Now.reelSpeed > Library.fastAbove;
        if (fast && Library.thinFastDetents)
        {
            // The flag flips at each fast crossing and the sound plays when it becomes true, so
            // the first crossing after a start is heard, the second dropped, the third heard.
            Now.skipNextFastDetent = !Now.skipNextFastDetent;
            if (!Now.skipNextFastDetent) return;
        }
        (AudioClip tick, float volume) = fast ? (Library.tickFast, Library.tickFastVolume)
            : Now.reelSpeed > Library.midAbove ? (Library.tickMid, Library.tickMidVolume) : (Library.tickSlow, Library.tickSlowVolume);
        PlayOneShot(tick, volume * (Library.tickRamp?.Evaluate(Maths.Clamp01(spinProgress), fallback: 1f) ?? 1f));
    }

    public static void Landed(PrizeRarity rarity)
    {
        if (!Now.spinning) return;
        // Ending the spin empties the schedule, so it must happen before the reveal is scheduled
        // or the reveal would be lost.
        EndSpin();
        foreach (Loop loop in new[] { Now.prize, Now.motor, Now.bearing }) loop.FadeTo(0f, Library.mechanismFadeOut);
        PlayOneShot(Library.lockClip, Library.lockVolume);
        // A rarity without a voice of its own takes the first in the list; an empty list gives no
        // reveal.
        if ((Array.Find(Library.Rarities, voice => voice.rarity == rarity) ?? Library.Rarities.FirstOrDefault()) is { } reveal)
            Schedule(reveal.reveal, reveal.volume, Library.revealDelay);
    }

    public static void Silence()
    {
        EndSpin();
        // The loops are null until the sounds have been loaded, and Silence may be called before
        // that.
        foreach (Loop loop in new[] { Now.prize, Now.motor, Now.bearing }) loop?.Stop();
    }

    /// <summary>
    /// Sounds whose lead leaves less than EarliestLeadIn are dropped. With the default leads and
    /// 0.8 s to go, the brake would come after 0.1 s and is left out, while the tension comes after
    /// 0.31 s and is kept.
    /// </summary>
    static void ScheduleLanding(float duration)
    {
        Now.landingAt = Time.UnscaledNow + duration;
        if (duration - Library.brakeLead >= EarliestLeadIn)
            Schedule(Library.brake, Library.brakeVolume, duration - Library.brakeLead);
        if (duration - Library.tensionLead >= EarliestLeadIn)
            Schedule(Library.tension, Library.tensionVolume, duration - Library.tensionLead);
    }

    static void EndSpin()
    {
        (Now.spinning, Now.reelSpeed) = (false, 0f);
        Now.scheduled.Clear();
    }

    /// <summary>Reads the sounds, which a slow disk takes long for. Call it while a cover hides the wheel.</summary>
    public static bool EnsureInitialized()
    {
        if (Now.initialized) return Library != null;
        // Set before loading, so a missing library is looked for and logged once, and later calls
        // just return false.
        Now.initialized = true;
        Now.library = Assets.Load<WheelSpinAudioLibrary>(WheelSpinAudioLibrary.ResourcePath);
        if (Library == null)
        {
            Log.Warning("[WheelSpinAudio] No WheelSpinAudioLibrary asset: the wheel is silent.");
            return false;
        }
        Node host = SoundHost.Create("WheelSpinAudio");
        // The driver is added only after the library was found, so Tick can use Library without a
        // check.
        host.Add<Driver>();
        Now.voices = SoundHost.AddPool(host, VoiceCount, AudioRouting.Sfx);
        AudioSource[] loops = SoundHost.AddPool(host, 3, AudioRouting.Sfx);
        (Now.prize, Now.motor, Now.bearing) = (new Loop(loops[0]), new Loop(loops[1]), new Loop(loops[2]));
        return true;
    }

    static void PlayOneShot(AudioClip clip, float volume)
    {
        // Voices are taken in turn, so a sound shares its source with the one eight plays earlier.
        Now.voices[Now.nextVoice].PlayOneShot(clip, Maths.Clamp01(volume) * Library.masterVolume);
        Now.nextVoice = (Now.nextVoice + 1) % VoiceCount;
    }

    static void Schedule(AudioClip clip, float volume, float delay)
    {
        if (delay <= 0f) PlayOneShot(clip, volume);
        else Now.scheduled.Add((clip, volume, Time.UnscaledNow + delay));
    }

    static void Tick()
    {
        if (Now.spinning) TimePrizeLoop();
        // Runs backwards so that removing an entry does not shift those still to be checked.
        for (int i = Now.scheduled.Count - 1; i >= 0; i--)
        {
            if (Now.scheduled[i].At > Time.UnscaledNow) continue;
            PlayOneShot(Now.scheduled[i].Clip, Now.scheduled[i].Volume);
            Now.scheduled.RemoveAt(i);
        }
        Now.prize.Tick(Library.prizeLoopVolume, 1f);
        Now.motor.Tick(Library.motorVolume * Now.reelSpeed, Maths.Lerp(Library.motorPitch.X, Library.motorPitch.Y, Now.reelSpeed));
        Now.bearing.Tick(Library.bearingVolume * Now.reelSpeed, Maths.Lerp(Library.bearingPitch.X, Library.bearingPitch.Y, Now.reelSpeed));
    }

    static void TimePrizeLoop()
    {
        // The fade starts early enough to be finished by the set time before landing. By default a
        // 5 s spin fades from 3.83 s to 4.17 s, and a spin of 1.27 s or less gets no prize loop.
        bool over = Time.UnscaledNow >= Now.landingAt - Library.prizeLoopEndsBeforeLanding - Library.prizeLoopFadeOut;
        // IsWanted turns false with the first FadeTo, so the fade is not restarted on later ticks.
        if (over && Now.prize.IsWanted) Now.prize.FadeTo(0f, Library.prizeLoopFadeOut);
        else if (!over && !Now.prize.IsWanted && Time.UnscaledNow >= Now.spinStartedAt + Library.prizeLoopDelay)
            Now.prize.Start(Library.prizeLoop, Library.prizeLoopFadeIn);
    }

    sealed class Driver : Component
    {
        protected override void OnFrame() => Tick();
    }

    sealed class Fields
    {
        /// <summary>
        /// At is a moment on the Time.UnscaledNow clock, not a delay.
        /// </summary>
        public readonly List<(AudioClip Clip, float Volume, float At)> scheduled = [];
        [AllowNull] public WheelSpinAudioLibrary library;
        public AudioSource[] voices;
        public Loop prize, motor, bearing;
        public int nextVoice;
        public bool initialized, spinning, skipNextFastDetent;
        public float spinStartedAt, landingAt, reelSpeed;
    }
}
