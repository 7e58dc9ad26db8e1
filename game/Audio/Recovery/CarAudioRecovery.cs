/*
 * Watches the registered voices for filters that have stopped, and the sound clock for standing
 * still. OnFrame calls Check every quarter of a second, or Rest while the game is unfocused or its
 * sound is paused. A stall first leads to RestartWedgedVoices, which arms the escalation; a stall
 * that outlasts the following grace leads to ResetDevice. Grant sets the grace, during which Check
 * measures but does not act.
 */
namespace Vantor.Audio;

/// <summary>Restarts the voices of cars whose filters have stopped running and, if that does not help, resets the sound device.</summary>
public sealed class CarAudioRecovery : Component
{
    const double WedgeThresholdSeconds = 0.35, EscalationGraceSeconds = 0.9, ResumeGraceSeconds = 0.75, CheckIntervalSeconds = 0.25;
    const double FullResetMinIntervalSeconds = 8, RefusedResetGraceSeconds = 2, LongFrameSeconds = 0.15;
    const int SourceRestoreDelayFrames = 2;

    static CarAudioRecovery instance;

    double graceUntil, nextCheckAt, lastUpdateAt, lastFullResetAt = double.NegativeInfinity, lastDspTime = -1;
    bool escalationArmed;
    int restoreAtFrame = -1, dspFrozenChecks;

    static double Now => AudioSystem.WatchTime;
    static IReadOnlyList<IProceduralAudioVoice> Voices => ProceduralAudioVoices.All;

    public static void Install()
    {
        // Repeated calls do nothing while the first component is alive.
        if (!instance.IsAlive()) instance = SoundHost.Create("[Car Audio Recovery]").Add<CarAudioRecovery>();
    }

    protected override void OnEnable() => AudioSystem.ConfigurationChanged += OnConfigurationChanged;

    protected override void OnDisable() => AudioSystem.ConfigurationChanged -= OnConfigurationChanged;

    protected override void OnFocus(bool focused)
    {
        if (focused) Grant(ResumeGraceSeconds);
    }

    protected override void OnPause(bool paused)
    {
        if (!paused) Grant(ResumeGraceSeconds);
    }

    protected override void OnFrame()
    {
        // Over a long frame the mixer renders ahead and then rests, which would pass for a stall.
        if (lastUpdateAt > 0 && Now - lastUpdateAt > LongFrameSeconds) Grant(ResumeGraceSeconds);
        lastUpdateAt = Now;
        if (restoreAtFrame >= 0 && Time.FrameCount >= restoreAtFrame) RestoreVoices();
        if (Now < nextCheckAt) return;
        nextCheckAt = Now + CheckIntervalSeconds;
        if (Application.IsFocused && !AudioListener.Paused) Check();
        else Rest();
    }

    void OnConfigurationChanged()
    {
        Grant(ResumeGraceSeconds);
        // A further change before the restore pushes it back, so that a burst of changes restores
        // the voices once.
        restoreAtFrame = Math.Max(restoreAtFrame, Time.FrameCount + SourceRestoreDelayFrames);
    }

    /// <summary>
    /// A short grant cannot cut a longer one short.
    /// </summary>
    void Grant(double seconds) => graceUntil = Math.Max(graceUntil, Now + seconds);

    void RestoreVoices()
    {
        restoreAtFrame = -1;
        // A voice must not change the registry while it recovers, because that would break this
        // enumeration.
        foreach (IProceduralAudioVoice voice in Voices)
        {
            voice.RecoverAfterAudioReset();
            voice.PrimeHeartbeat();
        }
    }

    void Rest()
    {
        // Without this, the silent time would count as a stall at the first check afterwards.
        for (int i = 0; i < Voices.Count; i++) Voices[i].PrimeHeartbeat();
        (dspFrozenChecks, lastDspTime) = (0, -1);
    }

    void Check()
    {
        bool inGrace = Now < graceUntil;
        // Only a second unmoved reading in a row brings the reset. Grace, or a negative
        // lastDspTime, starts the count again at 0.
        dspFrozenChecks = !inGrace && lastDspTime >= 0 && AudioSystem.Clock <= lastDspTime ? dspFrozenChecks + 1 : 0;
        lastDspTime = AudioSystem.Clock;
        // Measured even in grace, because it also primes the voices that are not expected to run.
        double stall = LongestStall();
        if (inGrace) return;

        if (dspFrozenChecks > 1) ResetDevice("Audio DSP clock is frozen");
        else if (stall <= WedgeThresholdSeconds) escalationArmed = false;
        else if (escalationArmed) ResetDevice("Voice recreation did not revive the DSP graph");
        else RestartWedgedVoices(stall);
    }

    static double LongestStall()
    {
        double stall = 0;
        for (int i = 0; i < Voices.Count; i++)
        {
            if (Voices[i].IsFilterExpectedToRun) stall = Math.Max(stall, Voices[i].SecondsSinceFilterCallback);
            else Voices[i].PrimeHeartbeat();
        }
        return stall;
    }

    void RestartWedgedVoices(double stall)
    {
        Log.Warning($"[CarAudio] Procedural voices stalled ({stall:0.00}s without a DSP callback): recreating native voices.");
        foreach (IProceduralAudioVoice voice in Voices)
        {
            if (voice is { IsFilterExpectedToRun: true, SecondsSinceFilterCallback: > WedgeThresholdSeconds }) voice.RestartPlayback();
            voice.PrimeHeartbeat();
        }
        escalationArmed = true;
        // The grace is longer than the stall threshold, so a voice that stays dead after its
        // restart is already over 0.35 seconds when checks act again.
        Grant(EscalationGraceSeconds);
    }

    void ResetDevice(string why)
    {
        if (Now - lastFullResetAt < FullResetMinIntervalSeconds)
        {
            // The escalation stays armed, so a stall that persists asks again after this grace,
            // until 8 seconds have passed since the last reset.
            Grant(RefusedResetGraceSeconds);
            return;
        }
        Log.Warning($"[CarAudio] {why}: resetting the audio device.");
        lastFullResetAt = Now;
        // A clock that starts lower after the reset must not be compared with the old reading, or
        // it would pass for frozen.
        lastDspTime = -1;
        escalationArmed = false;
        dspFrozenChecks = 0;
        AudioSystem.ResetDevice();
    }
}
