/*
 * Renders engine voices offline from text packs and measures loudness, peaks, spectra and
 * periodicity, mostly without the game loop. A test picks a pack and parts, makes a voice and lets
 * Render ask a function of time for the car's state. Slices such as [Rate..] drop the first
 * seconds, where the voice is still settling, unless the start itself is under test. Tests that
 * alter a sound append lines to the pack's text and open a pack of their own. The last test covers
 * the store that shares packs between cars.
 */
using System.Collections.Concurrent;
using System.Text;
using Vantor.Audio;
using Vantor.Audio.Synth;
using Vantor.Bakery.Sound;
using Vantor.Engine.Signal;
using static Vantor.Bakery.Sound.TestStand;

namespace Vantor.Tests;

public class EngineSynthTests : SceneTest
{
    const int Rate = AudioSystem.SampleRate;

    static readonly CarParts Wild =
        new(Induction.TurboFlutter, TurboLayout.TwinSequential, 4, Muffler.Straight, Afterfire.Bangs, GearCut.Straight, IntakeKind.Itb);

    /// <summary>
    /// Packs opened once and shared by the theories through Pack. The dictionary is static, so
    /// nothing may change a pack taken from it.
    /// </summary>
    static readonly ConcurrentDictionary<string, EnginePack> opened = [];

    public static TheoryData<string> Packs => [.. PackNames];

    /// <summary>One of each way to build an engine.</summary>
    public static TheoryData<string> Kinds => ["b16b", "13b_rew", "v8", "diesel_4jj1"];

    static EnginePack Pack(string name) => opened.GetOrAdd(name, _ => new EnginePack(PackText(name)));

    [Fact]
    public void EveryCarHasAPack() => Assert.All(
        Assets.LoadAll<CarDefinition>("Cars").Concat(Assets.LoadAll<CarDefinition>("Trucks")),
        car => Assert.Contains(SoundCorePacks.ForCar(car.Id), PackNames));

    [Theory, MemberData(nameof(Packs))]
    public void APackHasItsLevelsAndIsNeitherBuzzerNorNoise(string name)
    {
        EnginePack pack = Pack(name);
        // The local function hides the imported method of the same name, so the inner call has to
        // name TestStand or it would call itself.
        float[] Held(float rev, float load) => Render(Voice(pack, Factory(name)), 2f, _ => TestStand.Held(RpmAt(pack, rev), load))[Rate..];
        Assert.InRange(Loudness.Mean(Held(0f, 0.08f)), -36f, -28f);
        Assert.InRange(Loudness.Mean(Held(0.95f, 1f)), -21f, -14f);
        // An engine turns rpm x 6 degrees a second, so one cycle lasts CycleDegrees / 6 / rpm
        // seconds: 720 degrees at 6000 rpm take 0.02. Cycles that are nearly identical make a
        // buzzer and unrelated ones make noise, hence a limit on both sides.
        Assert.InRange(Measure.Sameness(Held(0.6f, 1f)[..(Rate / 2)], pack.CycleDegrees / 6f / RpmAt(pack, 0.6f)), 0.3f, 0.92f);
    }

    // Through an open exhaust each pulse would be a tick, louder than all that an engine says at full load.
    [Theory, MemberData(nameof(Kinds))]
    public void AnEngineThatIsTunedToTheLastIdlesWithoutTicking(string name)
    {
        var pack = new EnginePack(PackText(name));
        Assert.InRange(Measure.PeakDb(Render(Voice(pack, Wild), 3f, _ => TestStand.Held(pack.IdleRpm, 0.08f))), -30f, -7f);
    }

    [Fact]
    public void AGridThatIsHeardFromOneMomentOnBeginsWithoutABang()
    {
        var pack = new EnginePack(PackText("b16b"));
        float[][] cars = [.. Enumerable.Range(0, 8).Select(_ => Render(Voice(pack, new CarParts()), 1f, _ => Held(pack.IdleRpm, 0.08f)))];
        // Adds the cars sample by sample. Eight that start in step would add up by amplitude, 18
        // dB over one car, while unrelated ones reach only about 9 dB.
        float[] grid = [.. cars[0].Select((_, i) => cars.Sum(car => car[i]))];
        // Compares the first twentieth of a second with all that follows the first tenth. At most
        // 3 dB more is allowed, and the lower limit rules out a start from near silence.
        Assert.InRange(Dsp.PowerDb(Dsp.Power(grid[..(Rate / 20)]) / Dsp.Power(grid[(Rate / 10)..])), -12f, 3f);
    }

    [Theory, MemberData(nameof(Kinds))]
    public void AThrottleOpenedNearIdleIsNoBlow(string name)
    {
        EnginePack pack = Pack(name);
        // The throttle opens at one second, which is just where the slice begins, so the peak is
        // that of the opening itself.
        float[] opened = Render(Voice(pack, Wild), 1.3f, time => TestStand.Held(RpmAt(pack, 0.1f), time < 1f ? 0.08f : 1f))[Rate..];
        Assert.InRange(Measure.PeakDb(opened), -30f, -3.5f);
    }

    [Theory]
    [InlineData("b16b", -22f, -7f)]
    [InlineData("rb26dett", -22f, -8f)]
    [InlineData("vq35de", -10f, -1f)]
    [InlineData("v8", -2f, 7f)]
    [InlineData("ej_boxer", -2f, 7f)]
    public void UnequalPipesPutLinesBetweenTheFiringOrders(string name, float leastDb, float mostDb) =>
        Assert.InRange(new OrderTracks(Pack(name), Factory(name)).BetweenDb, leastDb, mostDb);

    // With all chance taken out an engine is periodic, and whatever lies between its lines is aliasing.
    [Theory, MemberData(nameof(Kinds))]
    public void NothingAliases(string name)
    {
        var pack = new EnginePack(PackText(name) + "variation 0\nbreath 0\nblock 1000 -120 0\nfan 9 -120");
        // Cycle is the spacing of the engine's lines in Hz: at 6000 rpm and 720 degrees, 36000 /
        // 720 = 50.
        float rpm = 0.987f * pack.TopRpm, cycle = rpm * 6f / pack.CycleDegrees;
        // The turbo is taken out because its tone does not follow the engine's cycle and would
        // count as aliasing.
        var spectrum = new Spectrum(Steady(Voice(pack, Wild with { Induction = Induction.Natural }), rpm, 1f)[(2 * Rate)..], 32768);
        // Measures the middle of each gap, clear of the lines: with a spacing of 50 Hz the first
        // band is 65 to 85 Hz. That is 0.4 of a gap, so dividing by 0.4 estimates the power of the
        // whole gaps.
        double between = Enumerable.Range(1, (int)(20000f / cycle)).Sum(n => spectrum.Band((n + 0.3f) * cycle, (n + 0.7f) * cycle)) / 0.4;
        Assert.InRange(Dsp.PowerDb(between / spectrum.Band(20f, 20000f)), -200f, -60f);
    }

    // A step in the samples reaches up to where a soft engine has nothing.
    [Theory, MemberData(nameof(Kinds))]
    public void NoJumpOfAnyInputClicks(string name)
    {
        var pack = new EnginePack(PackText(name) + "rasp 0\nbreath 0\npulse .4 2\nintake Airbox .3 300 -120\nblock 1000 -120 0");
        EngineVoice voice = Voice(pack, new CarParts());
        // The fixed seed makes a failure repeatable. Adding, removing or reordering a draw below
        // changes all later ones.
        var (random, state) = (new Random(5), Held(3000f, 1f));
        float[] samples = Render(voice, 6f, _ =>
        {
            // Five times out of six the last state is held, so the jumps come at irregular moments
            // with steady sound between them.
            if (random.Next(6) > 0) return state;
            voice.SetDetail((Detail)random.Next(3));
            voice.SetParts(new CarParts(
                random.Next(2) == 0 ? Induction.Natural : Induction.Supercharger, Stage: random.Next(5), Muffler: (Muffler)random.Next(3),
                Afterfire: Afterfire.Off, Gearbox: (GearCut)random.Next(2), TipMm: 60 * random.Next(3), TipCount: random.Next(1, 5)));
            float rpm = random.Next(8) == 0 ? float.NaN : RpmAt(pack, random.NextSingle());
            return state = new CarState(rpm, random.Next(2), random.Next(2), random.Next(2), random.Next(60), random.Next(1, 6),
                random.Next(4) == 0, false);
        });
        Assert.InRange(Measure.PeakDb(Measure.HighPassed(samples, 16000f)), -200f, -60f);
    }

    // Whoever pays for one wants to hear it, and a race's song leaves little of what does not stand out here.
    [Theory]
    [InlineData(Induction.Supercharger, 1200f, 2400f, 2.7f)]
    [InlineData(Induction.TurboBlowOff, 4000f, 6500f, 7f)]
    public void AChargerIsHeardOverItsEngine(Induction induction, float fromHz, float toHz, float leastDb)
    {
        double Pulling(Induction kind)
        {
            var pack = new EnginePack(PackText("b16b"));
            return new Spectrum(Render(Voice(pack, new CarParts(kind)), 11f, Lap(pack))[(4 * Rate)..]).Band(fromHz, toHz);
        }
        // Both voices drive the same lap, so the ratio is what the charger adds in its band. A
        // least value of 7 dB asks for five times the power.
        Assert.InRange(Dsp.PowerDb(Pulling(induction) / Pulling(Induction.Natural)), leastDb, 20f);
    }

    // A thumb holds the throttle open all the time, so only the car's speed tells the ear how hard the engine works.
    [Fact]
    public void AnEngineThatGainsNoSpeedEasesOffUnderAnOpenThrottle()
    {
        EnginePack pack = Pack("b16b");
        float LoudnessAt(Func<float, float> speed) => Loudness.Mean(Render(
            Voice(pack, new CarParts()), 4f, time => Held(RpmAt(pack, 0.7f), 1f) with { Speed = speed(time) })[(2 * Rate)..]);
        // Between two and four seconds the gaining car goes from 32 to 44, close to the steady 35.
        // The difference in loudness thus comes from the gain in speed rather than from the speed.
        Assert.InRange(LoudnessAt(time => 20f + 6f * time) - LoudnessAt(_ => 35f), 1.8f, 6f);
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    [InlineData(-1e9f)]
    public void AVoiceComesBackFromSenselessStates(float bad)
    {
        float[] samples =
            Render(Voice(Pack("v8"), Wild), 2f, time => time < 0.5f ? new(bad, bad, bad, bad, bad, -7, false, true) : Held(4000f, 1f));
        // Covers the bad half second too: senseless input must not reach the samples. The peak is
        // then taken half a second after the input is sound again, and its lower limit catches a
        // voice that stays mute.
        Assert.True(samples.All(float.IsFinite));
        Assert.InRange(Measure.PeakDb(samples[Rate..]), -40f, -0.9f);
    }

    [Theory]
    [InlineData(22050)]
    [InlineData(192000)]
    public void AVoiceIsAsLoudAtAnyRate(int rate)
    {
        EnginePack pack = Pack("v8");
        float LevelAt(int hz) => Dsp.PowerDb(Dsp.Power(Render(EngineVoice.Create(pack, Wild, 21, hz), 8f, Lap(pack), hz)));
        Assert.Equal(LevelAt(Rate), LevelAt(rate), 1f);
    }

    [Theory]
    [InlineData("engine 2")]
    [InlineData("headers 1 1")]
    [InlineData("pulse NaN 1")]
    [InlineData("turbo 7 5000")]
    [InlineData("intake Factory .3 300 -10")]
    public void ADamagedPackDoesNotOpenAndItsLineIsNamed(string line)
    {
        string sound = PackText("v8"), damaged = sound + line;
        Assert.Null(EnginePack.Open(Encoding.UTF8.GetBytes(damaged)));
        Assert.Equal(sound.Count('\n') + 1, Assert.Throws<LineFault>(() => new EnginePack(damaged)).Line);
    }

    [Fact]
    public void CarsShareAPackUntilTheLastLetsGo()
    {
        WriteContent("EngineSound/old.bytes", "engine 2");
        SoundCorePackStore.Pack[] packs = [.. new[] { "k6a", "k6a", "old", "absent" }.Select(SoundCorePackStore.Acquire)];
        for (int i = 0; i < 3; i++) SoundCorePackStore.Pump();
        Assert.Same(packs[0], packs[1]);
        Assert.Equal(["engine pack old is format 2, the core reads 3", "engine pack absent not found"],
            packs[2..].Select(pack => pack.Reason));
        List<string> lines = [];
        SoundCorePackStore.Describe(lines);
        Assert.Contains("pack k6a: ready, 2 car(s), 0.0 MB", lines);
        Assert.InRange(packs[0].MemoryKb, 2, 20);

        // One of two holders lets go, and the pack must still be able to feed a new voice.
        SoundCorePackStore.Release(packs[0]);
        using CoreEngineVoice voice = CoreEngineVoice.TryCreate(packs[1], SoundCoreNative.FactoryParts, 21, Rate, out _);
        Assert.True(voice.Render(new float[100]));
        // Failed packs are released like the others, one release for each Acquire. Only after the
        // second k6a is released does its handle go.
        Array.ForEach(packs[1..], SoundCorePackStore.Release);
        Assert.Null(packs[1].Handle);
    }
}
