/*
 * Drives car engine and tyre voices through the game loop and checks what can be heard or read of
 * them. Most tests set a state, advance the loop so that fades and smoothing can settle, and then
 * read a property or measure a recording. The recording keeps growing until it is cleared, so each
 * loudness helper clears it after the settling time and before the stretch it measures. The two
 * private classes at the end stand in for a camera rig and for a voice whose audio callback has
 * stopped.
 */
using Vantor.Audio;
using Vantor.Bakery.Sound;
using Vantor.Car.Look;
using Vantor.Engine.Signal;
using Vantor.Vehicle;

namespace Vantor.Tests;

public class CarVoiceTests : SceneTest
{
    static ProceduralEngineAudio EngineAt(float x, float z = 0f) =>
        new Node("Engine") { Position = new Vector3(x, 0f, z) }.Add<ProceduralEngineAudio>();

    [Fact]
    public void TheNearestEnginesAreMadeBestAndKeepTheirTierAtTheBorders()
    {
        ProceduralEngineAudio[] voices = [.. Enumerable.Range(0, 9).Select(_ => EngineAt(0f))];
        float now = 0f;
        // Sets all distances, ticks the budget one second on and reads the tiers. The voices live
        // on between calls, so a result depends on the tiers that the call before left behind.
        int[] TiersAt(params float[] distances)
        {
            foreach ((ProceduralEngineAudio voice, float distance) in voices.Zip(distances))
                (voice.BudgetDistance, voice.BudgetAudible) = (distance, distance < 230f);
            CarSoundBudget.Tick(++now);
            return [.. voices.Select(voice => voice.BudgetTier)];
        }
        // The first voice gets tier 1 at 38, keeps it at 44 and loses it at 47. The third stands
        // at 45 throughout and stays in tier 2, even when tier 1 is empty in the last row.
        // Entering a tier thus takes a shorter distance than staying in it. A voice at 300 is
        // inaudible and reads 2, while audible ones at 64 and 65 read -1.
        Assert.Equal([1, 0, 2, 2, 2, 2, 2, -1, -1], TiersAt(38, 10, 45, 60, 61, 62, 63, 64, 65));
        Assert.Equal([1, 0, 2, 2, 2, 2, -1, -1, 2], TiersAt(44, 10, 45, 60, 61, 62, 65, 64, 300));
        Assert.Equal([2, 0, 2, 2, 2, 2, -1, -1, 2], TiersAt(47, 10, 45, 60, 61, 300, 70, 64, 63));
    }

    [Fact]
    public void TheNearestEngineIsMadeInFullFromItsFirstSound()
    {
        using var recording = new AudioRecording();
        new Node("Ears").Add<AudioListener>();
        ProceduralEngineAudio engine = EngineAt(0f);
        // Stops at the first frame in which the core makes the sound, so the tier is read at that
        // moment and not after a later correction. If 600 frames pass without it, the first half
        // of the pair fails.
        for (int frame = 0; frame < 600 && !engine.UsesSoundCore; frame++) GameLoop.Advance();
        Assert.Equal((true, 0), (engine.UsesSoundCore, engine.BudgetTier));
    }

    [Fact]
    public void AnEngineIsHeardFromItsPlaceUnderTheDuckAndFadesWithItsCar()
    {
        using var recording = new AudioRecording();
        new Node("Ears").Add<AudioListener>();
        ProceduralEngineAudio engine = EngineAt(0f);
        // Lets the engine settle for 1.5 seconds, then returns exactly one second of sound by
        // channel. The recording is left uncleared, so what follows a call is appended after that
        // second.
        float[][] Heard()
        {
            engine.SetReplayState(4600f, 8200f, 1f, 3, false, 0f, 0f);
            GameLoop.AdvanceFor(1.5f);
            recording.Clear();
            GameLoop.AdvanceFor(1f);
            return recording.Channels();
        }
        float near = Loudness.Mean(Heard()[1]);
        Assert.InRange(near, -26f, -16f);

        (engine.Node.Position, CarAudioDuck.Target) = (new Vector3(100f, 0f, 0f), 0.5f);
        float[][] far = Heard();
        // Halving the amplitude through the duck takes 6 dB; the other 11.2 dB come from the
        // distance of 100.
        Assert.Equal(near - 11.2f - 6f, Loudness.Mean(far[1]), 1f);
        Assert.Equal(-3f, Loudness.Mean(far[0]) - Loudness.Mean(far[1]), 0.3f);

        (engine.Node.Position, CarAudioDuck.Target) = (new Vector3(float.NaN), 1f);
        // Position, revs and throttle are all NaN for a tenth of a second. The steady level
        // checked below shows that none of it stays behind in filters or gains.
        engine.SetReplayState(float.NaN, 0f, float.NaN, 0, false, 0f, 0f);
        GameLoop.AdvanceFor(0.1f);
        engine.Node.Position = Vector3.Zero;
        float[] steady = Heard()[0];
        engine.Node.Destroy();
        GameLoop.AdvanceFor(0.4f);
        // The recording holds one steady second and then 0.4 seconds after the car is destroyed.
        // The first tenth of these must still sound, and from 1.3 seconds on there must be
        // silence: a fade, not a cut.
        Assert.Equal(near - 3f, Loudness.Mean(recording.Channels(1f, 1.1f)), 3f);
        Assert.InRange(Loudness.Mean(recording.Channels(1.3f)), float.NegativeInfinity, -70f);
        float[] high = Measure.HighPassed(recording.Channels()[0], 12000f);
        Assert.Equal(near, Loudness.Mean(steady), 1.5f);
        // A cut would show as a peak above 12 kHz, so the fade may have no higher one than the
        // steady part. The first 500 samples are left out because the filter itself starts with a
        // jump there.
        Assert.True(Measure.PeakDb(high[steady.Length..]) <= Measure.PeakDb(high[500..steady.Length]));
    }

    [Fact]
    public void ACarThatMovesInACutIsHeardFromWhereTheEarsAreThen()
    {
        ProceduralEngineAudio engine = EngineAt(0f);
        new Node("Ears").Add(new Follower { Target = engine.Node }).Node.Add<AudioListener>();
        GameLoop.Advance();
        // Car and ears move 300 within the same frame, the ears only in the late step. A distance
        // taken before that step would read 300 instead of 0.
        engine.Node.Position = new Vector3(300f, 0f, 0f);
        GameLoop.Advance();
        Assert.Equal(0f, engine.BudgetDistance);
    }

    [Fact]
    public void ACarWithoutAPackIsSilentWithOneWarning()
    {
        using var recording = new AudioRecording();
        EngineAt(0f).ApplyPreset(new() { engineVariant = ProceduralEngineAudio.EngineVariant.V12 });
        GameLoop.AdvanceFor(0.2f);
        Assert.Equal(["[SoundCore] Engine: silent (no engine pack for this car)"], Warnings);
    }

    [Fact]
    public void BoostBuildsUnderLoadAndIsDumpedByAShift()
    {
        ProceduralEngineAudio engine = EngineAt(0f);
        engine.SetForcedInductionState(CarInductionType.Turbocharged);
        // Pressure carries over from call to call, so the order of the checks counts: the shift
        // can only dump what the three seconds of full throttle before it have built up. Throttle
        // stays at 1 during the shift, which leaves the shift as the only cause of the drop.
        float After(float seconds, float throttle, bool shifting = false)
        {
            engine.SetReplayState(8000f, 8000f, throttle, 5, shifting, 0f, 50f);
            GameLoop.AdvanceFor(seconds);
            return engine.TurboChargePressure01;
        }
        Assert.Equal(0f, After(1f, 0.17f));
        Assert.InRange(After(3f, 1f), 0.95f, 1f);
        Assert.InRange(After(0.16f, 1f, shifting: true), 0f, 0.05f);
        engine.SetForcedInductionState(CarInductionType.Supercharged);
        Assert.InRange(After(1f, 1f), 0f, 0.001f);
    }

    [Fact]
    public void AFullBuildReachesTheVoice()
    {
        var definition = Assets.Load<CarDefinition>("Cars/Citizen");
        var car = definition.Model.Instantiate<CarController_V2>();
        car.ApplyDefinition(definition);
        ProceduralEngineAudio engine = car.Node.FindInChildren<ProceduralEngineAudio>();
        Assert.Equal(SoundCoreNative.FactoryParts, engine.Parts);

        // Upgrades, muffler and exhaust tip reach the engine by three separate calls, and the text
        // below shows that none of them wipes out what another has set.
        car.ApplyUpgrades(CarUpgradePlan.For(definition).FullBuild(InductionPath.Natural));
        engine.SetMuffler(ProceduralEngineAudio.MufflerVariant.StraightPipe);
        ExhaustVisualApplicator.ApplyToCar(car, Assets.Load<ExhaustDefinition>("Exhausts/exhaust_organ"));
        Assert.Equal(
            "natural (layout auto), stage 4, muffler straight, afterfire mild, gearbox straight-cut, intake ITB, tip 52 mm x3 slash 748 mm",
            engine.Parts.ToString());
    }

    [Fact]
    public void TyresSquealInASlideAndRestOtherwise()
    {
        using var recording = new AudioRecording();
        AudioSource source = new Node("Tyres").Add<AudioSource>();
        var tyres = source.Node.Add(new ProceduralTyreAudio { bakedClip = Assets.Load<AudioClip>("Sounds/TyreSqueal") });
        float LoudnessAt(float drift, float speed)
        {
            tyres.SetTyreState(drift, speed, 0f, scraping: false);
            GameLoop.AdvanceFor(1f);
            recording.Clear();
            GameLoop.AdvanceFor(0.5f);
            return Loudness.Mean(recording.Channels());
        }
        Assert.InRange(LoudnessAt(1f, 56f), -20f, -12f);
        // A drift of NaN must land in the same range as a full slide, not in silence or in a
        // broken signal.
        Assert.InRange(LoudnessAt(float.NaN, 30f), -20f, -12f);
        Assert.InRange(LoudnessAt(1f, 2f), -999f, -100f);
        // Below the speed limit the source is stopped, not just turned down. The next line then
        // shows that a stopped source starts again.
        Assert.False(source.IsPlaying);
        Assert.InRange(LoudnessAt(0.5f, 25f), -36f, -24f);
    }

    [Fact]
    public void AStalledVoiceIsRestartedAndThenTheDeviceResetButNotTwiceInEightSeconds()
    {
        var voice = new DeafVoice();
        CarAudioRecovery.Install();
        ProceduralAudioVoices.Register(voice);
        GameLoop.AdvanceFor(7f);
        ProceduralAudioVoices.Unregister(voice);
        // The voice never recovers, so the remedies escalate: its own restart, then a device
        // reset, then a restart again. The single warning confirms that seven seconds hold no
        // second reset.
        Assert.Equal(["restart", "recover", "restart"], voice.Calls);
        Assert.Single(Warnings, warning => warning.Contains("resetting the audio device"));
    }

    sealed class Follower : Component
    {
        public Node Target { get; init; }

        /// <summary>
        /// Runs the copy at the point where a camera rig has already moved, which is as late as
        /// ears can change place in a frame.
        /// </summary>
        protected override int Order => HookOrder.AfterCameras;

        protected override void OnLateFrame() => Node.Position = Target.Position;
    }

    sealed class DeafVoice : IProceduralAudioVoice
    {
        /// <summary>
        /// Only PrimeHeartbeat pulses it, so the time since the last callback keeps growing as it
        /// would for a stalled filter.
        /// </summary>
        readonly AudioFilterHeartbeat heartbeat = new();

        public List<string> Calls { get; } = [];
        public bool IsFilterExpectedToRun => true;
        public double SecondsSinceFilterCallback => heartbeat.SecondsSincePulse;

        public void PrimeHeartbeat() => heartbeat.Pulse();
        public void RestartPlayback() => Calls.Add("restart");
        public void RecoverAfterAudioReset() => Calls.Add("recover");
    }
}
