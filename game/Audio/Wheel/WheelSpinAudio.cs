using Vantor.Economy;

namespace Vantor.Audio;

/// <summary>The whole sound of one spin of the prize wheel, from the few things that its screen reports.</summary>
public static partial class WheelSpinAudio
{
    const int VoiceCount = 8;
    const float EarliestLeadIn = 0.2f;    // a brake sooner than this would run into the start

    static readonly List<(AudioClip Clip, float Volume, float At)> scheduled = [];
    static WheelSpinAudioLibrary library;
    static AudioSource[] voices;
    static Loop prize, motor, bearing;
    static int nextVoice;
    static bool initialized, spinning, skipNextFastDetent;
    static float spinStartedAt, landingAt, reelSpeed;

    static WheelSpinAudio() => GameLoop.Resetting += ResetStatics;

    static float Gain => library.masterVolume * GameAudioSettings.EffectsVolume;
    static float Now => Time.UnscaledNow;

    public static void SpinStarted(float durationSeconds)
    {
        if (!EnsureInitialized()) return;
        Silence();
        float duration = Math.Max(durationSeconds, 0f);
        spinning = true;
        reelSpeed = 1f;
        spinStartedAt = Now;
        skipNextFastDetent = false;
        PlayOneShot(library.spinStart, library.spinStartVolume);
        motor.Start(library.motorLoop, library.mechanismFadeIn);
        bearing.Start(library.bearingLoop, library.mechanismFadeIn);
        ScheduleLanding(duration);
    }

    public static void Hurried(float secondsLeft)
    {
        if (!spinning) return;
        scheduled.Clear();
        ScheduleLanding(secondsLeft);
    }

    /// <param name="speed">Of the reel, 0 to 1.</param>
    public static void SpinProgressed(float speed)
    {
        if (spinning) reelSpeed = Maths.Clamp01(speed);
    }

    public static void FaceCrossed(float spinProgress)
    {
        if (!spinning) return;
        bool fast = reelSpeed > library.fastAbove;
        if (fast && library.thinFastDetents)
        {
            skipNextFastDetent = !skipNextFastDetent;
            if (!skipNextFastDetent) return;
        }
        (AudioClip tick, float volume) = fast ? (library.tickFast, library.tickFastVolume)
            : reelSpeed > library.midAbove ? (library.tickMid, library.tickMidVolume) : (library.tickSlow, library.tickSlowVolume);
        PlayOneShot(tick, volume * (library.tickRamp?.Evaluate(Maths.Clamp01(spinProgress), fallback: 1f) ?? 1f));
    }

    public static void Landed(PrizeRarity rarity)
    {
        if (!spinning) return;
        EndSpin();
        foreach (Loop loop in new[] { prize, motor, bearing }) loop.FadeTo(0f, library.mechanismFadeOut);
        PlayOneShot(library.lockClip, library.lockVolume);
        if ((Array.Find(library.Rarities, voice => voice.rarity == rarity) ?? library.Rarities.FirstOrDefault()) is { } reveal)
            Schedule(reveal.reveal, reveal.volume, library.revealDelay);
    }

    public static void Silence()
    {
        EndSpin();
        foreach (Loop loop in new[] { prize, motor, bearing }) loop?.Stop();
    }

    public static void ResetStatics()
    {
        EndSpin();
        library = null;
        voices = null;
        prize = null;
        motor = null;
        bearing = null;
        nextVoice = 0;
        initialized = false;
    }

    static void ScheduleLanding(float duration)
    {
        landingAt = Now + duration;
        if (duration - library.brakeLead >= EarliestLeadIn) Schedule(library.brake, library.brakeVolume, duration - library.brakeLead);
        if (duration - library.tensionLead >= EarliestLeadIn)
            Schedule(library.tension, library.tensionVolume, duration - library.tensionLead);
    }

    static void EndSpin()
    {
        (spinning, reelSpeed) = (false, 0f);
        scheduled.Clear();
    }

    static bool EnsureInitialized()
    {
        if (initialized) return library != null;
        initialized = true;
        library = Assets.Load<WheelSpinAudioLibrary>(WheelSpinAudioLibrary.ResourcePath);
        if (library == null)
        {
            Log.Warning("[WheelSpinAudio] No WheelSpinAudioLibrary asset: the wheel is silent.");
            return false;
        }
        Node host = SoundHost.Create("WheelSpinAudio");
        host.Add<Driver>();
        voices = SoundHost.AddPool(host, VoiceCount, AudioRouting.Sfx);
        AudioSource[] loops = SoundHost.AddPool(host, 3, AudioRouting.Sfx);
        (prize, motor, bearing) = (new Loop(loops[0]), new Loop(loops[1]), new Loop(loops[2]));
        return true;
    }

    static void PlayOneShot(AudioClip clip, float volume)
    {
        voices[nextVoice].PlayOneShot(clip, Maths.Clamp01(volume) * Gain);
        nextVoice = (nextVoice + 1) % VoiceCount;
    }

    static void Schedule(AudioClip clip, float volume, float delay)
    {
        if (delay <= 0f) PlayOneShot(clip, volume);
        else scheduled.Add((clip, volume, Now + delay));
    }

    static void Tick()
    {
        if (spinning) TimePrizeLoop();
        for (int i = scheduled.Count - 1; i >= 0; i--)
        {
            if (scheduled[i].At > Now) continue;
            PlayOneShot(scheduled[i].Clip, scheduled[i].Volume);
            scheduled.RemoveAt(i);
        }
        prize.Tick(library.prizeLoopVolume, 1f);
        motor.Tick(library.motorVolume * reelSpeed, Maths.Lerp(library.motorPitch.X, library.motorPitch.Y, reelSpeed));
        bearing.Tick(library.bearingVolume * reelSpeed, Maths.Lerp(library.bearingPitch.X, library.bearingPitch.Y, reelSpeed));
    }

    static void TimePrizeLoop()
    {
        bool over = Now >= landingAt - library.prizeLoopEndsBeforeLanding - library.prizeLoopFadeOut;
        if (over && prize.IsWanted) prize.FadeTo(0f, library.prizeLoopFadeOut);
        else if (!over && !prize.IsWanted && Now >= spinStartedAt + library.prizeLoopDelay)
            prize.Start(library.prizeLoop, library.prizeLoopFadeIn);
    }

    sealed class Driver : Component
    {
        protected override void OnFrame() => Tick();
    }
}
