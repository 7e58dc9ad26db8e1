/*
 * Plays six layers over the engine while the watched car's nitro burns. Each frame binds the
 * current controller, follows the pause, and compares the nitro with the frame before to begin or
 * end a burn. Then the update for the phase sets the volumes. A burn goes from Idle to Burning to
 * Ending and back, though a new one may begin during Ending. Begin, End and Interrupt choose which
 * sources start or stop, and BeginFade sets up the fade that UpdateEnding carries out.
 */
using Vantor.App;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Audio;

/// <summary>The sound of the watched car's nitro over its engine: an ignition, a rise, a jet and its air while it burns, a shutdown.</summary>
public sealed class NitroAudioOverlay : Component
{
    public enum Phase : byte { Idle, Burning, Ending }

    const int Priority = 16;
    const float JetResonance = 0.8f, RanOutSeconds = 0.001f;

    static NitroAudioOverlay instance;

    NitroAudioSettings settings;
    AudioSource ignition, rise, jet, air, whine, shutdown;
    AudioSource[] sources;
    AudioLowPassFilter jetFilter;
    NitroController? nitro;
    bool wasActive, paused;
    /// <summary>
    /// The presence falls towards 0 while the nitro is suspended, endFade is the share of the
    /// closing fade still left, and startStage is the stage at ignition.
    /// </summary>
    float elapsed, presence, endFade, endFadeSeconds, startStage;

    public Phase CurrentPhase { get; private set; }

    /// <summary>The colour of the boost: 1 blue, 2 purple, 3 red.</summary>
    float Stage => Math.Max(nitro?.StagePosition ?? 1f, 1f);

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow()
    {
        // Made only when the settings load, which OnCreate then takes for granted.
        if (!instance.IsAlive() && NitroAudioSettings.Load() != null) instance = SoundHost.Create("[NitroAudio]").Add<NitroAudioOverlay>();
    }

    /// <summary>
    /// The fade starts at 1 as a share of whatever volume each source has now, not as a level.
    /// </summary>
    public void BeginFade(float seconds) => (CurrentPhase, endFade, endFadeSeconds) = (Phase.Ending, 1f, seconds);

    protected override void OnCreate()
    {
        settings = NitroAudioSettings.Load()!;
        ProceduralEngineAudio.NativeNitroMix = settings.engineCoreNitroMix;
        sources =
        [
            ignition = AddSource("Ignition", settings.ignition), rise = AddSource("Rise", settings.turbineRise),
            jet = AddSource("Jet", settings.jetLoop), air = AddSource("Air", settings.airLoop),
            whine = AddSource("Whine", settings.whineRelease), shutdown = AddSource("Shutdown", settings.shutdown),
        ];
        jet.Loop = air.Loop = true;
        jetFilter = jet.Node.Add(new AudioLowPassFilter { Resonance = JetResonance });
    }

    protected override void OnFrame()
    {
        // Must come before Active is read, so that the comparison with wasActive concerns one and
        // the same controller.
        Bind(WatchedCar.Nitro);
        bool active = nitro?.Active == true;
        if (HoldWhilePaused()) return;

        if (active && !wasActive) Begin();
        else if (!active && wasActive && CurrentPhase == Phase.Burning) End();
        wasActive = active;
        elapsed += Time.Frame;
        if (CurrentPhase == Phase.Burning) UpdateBurn();
        else if (CurrentPhase == Phase.Ending) UpdateEnding();
    }

    AudioSource AddSource(string name, AudioClip clip)
    {
        AudioSource source = SoundHost.AddVoice(Node, name, AudioRouting.Car, Priority);
        (source.Clip, source.Volume) = (clip, 0f);
        clip?.LoadAudioData();
        return source;
    }

    // A burn that is already running on a new car does not start the overlay.
    void Bind(NitroController? burning)
    {
        if (burning == nitro) return;
        // A burn that has just run out is still heard.
        if (CurrentPhase != Phase.Idle || paused) Interrupt();
        (nitro, wasActive) = (burning, burning?.Active == true);
    }

    bool HoldWhilePaused()
    {
        // Compares the flag with whether time stands still, so the sources are touched only when
        // that changes. While paused, OnFrame stops here and elapsed does not advance.
        if (paused == Time.Scale <= 0f) return paused;
        paused = !paused;
        foreach (AudioSource source in sources)
        {
            if (paused) source.Pause();
            else source.Resume();
        }
        return paused;
    }

    void Begin()
    {
        CurrentPhase = Phase.Burning;
        elapsed = 0f;
        presence = 1f;
        startStage = Stage;
        // One reading of the clock serves all the layers, which keeps their delays exact relative
        // to each other.
        double now = AudioSystem.Clock;
        shutdown.Stop();
        Schedule(ignition, now + settings.ignitionDelay, settings.ignitionGain.At(Stage), 1f);
        Schedule(rise, now + settings.riseDelay, settings.riseGain.At(Stage), settings.risePitch.At(Stage));
        // Jet and air start silent, and UpdateBurn brings them up.
        Schedule(jet, now + settings.jetDelay, 0f, settings.jetPitch.At(Stage));
        Schedule(air, now + settings.airDelay, 0f, 1f);
        Schedule(whine, now + settings.whineDelay, settings.whineGain.At(Stage), settings.whinePitch.At(Stage));
    }

    void Schedule(AudioSource source, double time, float gain, float pitch)
    {
        if (source.Clip == null) return;
        source.Stop();
        // A loop starts at a random place, so that burns do not all open with the same stretch of
        // sound.
        if (source.Loop) source.TimeSamples = Chance.Source.Next(source.Clip.Samples);
        (source.Volume, source.Pitch) = (settings.overlayGain * gain, pitch);
        source.PlayScheduled(time);
    }

    void UpdateBurn()
    {
        // A controller is bound here, because Bind leaves Burning whenever the controller changes.
        presence = Maths.MoveTowards(presence, nitro!.IsSuspended ? 0f : 1f, ShareOf(Time.Frame, settings.suspendFade));
        float gain = settings.overlayGain * presence;
        // Before the delay has passed the share is clamped to 0. With a delay of 0.1 s and a fade
        // of 0.2 s, an elapsed time of 0.2 s gives half.
        jet.Volume = gain * settings.jetGain.At(Stage) * ShareOf(elapsed - settings.jetDelay, settings.loopFadeIn);
        air.Volume = gain * settings.airGain.At(Stage) * ShareOf(elapsed - settings.airDelay, settings.loopFadeIn);
        jet.Pitch = settings.jetPitch.At(Stage) * (1f + settings.jetWaver * MathF.Sin(Maths.Tau * settings.jetWaverHz * elapsed));

        float cutoff = settings.jetCutoffHz.At(Stage);
        // Changes of the cutoff within one per cent are passed over.
        if (Math.Abs(cutoff - jetFilter.Cutoff) > 0.01f * jetFilter.Cutoff) jetFilter.Cutoff = cutoff;

        float handedOver = ShareOf(elapsed - settings.riseHandoverStart, settings.riseHandoverSeconds);
        // Uses the stage at ignition, so the rise does not change level when the stage moves on
        // during the burn.
        rise.Volume = (1f - handedOver) * gain * settings.riseGain.At(startStage);
        if (handedOver >= 1f) rise.Stop();
    }

    // Only a burn that ran out has a shutdown; one that was taken away just stops.
    void End()
    {
        if (!nitro!.IsRacing || nitro.ActiveRemainingSeconds > RanOutSeconds)
        {
            Interrupt();
            return;
        }
        BeginFade(settings.endFade);
        Schedule(shutdown, 0, settings.shutdownGain.At(Stage), 1f);
    }

    void Interrupt()
    {
        BeginFade(settings.interruptFade);
        // What a pause holds is silent already, and would come back to fade.
        foreach (AudioSource source in paused ? sources : [shutdown, ignition, whine]) source.Stop();
    }

    void UpdateEnding()
    {
        float before = endFade;
        endFade = Maths.MoveTowards(endFade, 0f, ShareOf(Time.Frame, endFadeSeconds));
        // The shutdown is not in this list and plays at its own level over the fade. After End,
        // ignition and whine play out as well.
        foreach (AudioSource source in (ReadOnlySpan<AudioSource>)[jet, air, rise])
        {
            // The ratio makes the steps add up to a straight fade: from 0.75 to 0.5 it is two
            // thirds, which leaves half of the starting volume. The divisor is above 0, because
            // reaching 0 ends the phase.
            source.Volume *= endFade / before;
            if (endFade == 0f) source.Stop();
        }
        if (endFade == 0f) CurrentPhase = Phase.Idle;
    }

    /// <summary>
    /// The floor lets a duration of 0 act as an instant change instead of a division by zero.
    /// </summary>
    static float ShareOf(float seconds, float whole) => Maths.Clamp01(seconds / Math.Max(whole, 1e-4f));
}
