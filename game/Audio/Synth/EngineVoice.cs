using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

public enum Detail { Full, Near, Far }
public enum Layer { Exhaust, Intake, Block, Charger, Gearbox, Afterfire, Nitro }

/// <summary>One car's engine. The setters may be called from the game's thread while Render runs on the audio thread.</summary>
public sealed class EngineVoice
{
    public const int BlockSize = 512;

    /// <summary>A stock exhaust at full load and top revs, played on both speakers.</summary>
    public const float FullLufs = -18f;

    const float ShortestLag = 0.012f, LongestLag = 0.04f, LagShare = 0.7f;

    readonly EnginePack pack;
    readonly float rate;
    readonly Crank crank;
    readonly Backfire backfire;
    readonly Intake intake;
    readonly Block block;
    readonly Charger charger;
    readonly Gearbox gearbox;
    readonly Whine fan;
    readonly Hiss spray, burn;
    readonly Air air;
    readonly Roadside roadside;
    readonly Tread tread;
    readonly float[] mix = [1, 1, 1, 1, 1, 1, 1];
    Exhaust exhaust, retired;
    Running engine;
    Effort effort = new();
    float easedRpm, steadyRpm, oldLoad, wornIn, nitroShare, intakeDb, shuffle, shufflePhase, ringingOut;
    float nearShare = 1f, fullShare = 1f, lastVolume;
    int lastGear;
    bool wasClutched = true;

    volatile CarParts wantedParts;
    volatile float[] ratios = [3.4f, 2.1f, 1.45f, 1.1f, 0.85f];
    volatile Detail detail;
    volatile float wetness, frameLag = ShortestLag;

    /// <summary>The seed is always the same, so the pack's count of voices keeps twins apart.</summary>
    public static EngineVoice? Create(EnginePack pack, CarParts parts, ulong seed, int rate) =>
        rate is >= 16000 and <= 192000 ? new EngineVoice(pack, parts, (uint)seed + 100 * pack.VoicesMade++, rate) : null;

    EngineVoice(EnginePack pack, CarParts parts, uint seed, float rate)
    {
        (this.pack, this.rate, wantedParts) = (pack, rate, parts);
        (crank, backfire) = (new Crank(pack, rate, seed), new Backfire(rate, seed));
        (air, roadside, tread) = (new Air(pack, rate), new Roadside(rate, seed), new Tread(rate, seed));
        (exhaust, retired) = (new Exhaust(pack, rate, seed), new Exhaust(pack, rate, seed + 20));
        (intake, block) = (new Intake(pack, rate, seed), new Block(pack, rate, seed));
        (charger, gearbox) = (new Charger(pack, rate, seed), new Gearbox(rate, seed));
        (fan, spray, burn) = (new Whine(rate, seed + 14, 0.35f, 0.1f, 0.002f), new Hiss(rate, seed + 15), new Hiss(rate, seed + 16));
        exhaust.Fit(parts);
        engine.Tuning = Sat(parts.Stage / 4f);
    }

    public void SetParts(CarParts parts) => wantedParts = parts;
    public void SetGears(ReadOnlySpan<float> gears) => ratios = gears.ToArray();
    public void SetMix(Layer layer, float level) => mix[(int)layer] = level > 0f ? Min(level, 8f) : 0f;
    public void SetDetail(Detail level) => detail = level;

    /// <summary>How wet the road under the tyres is, from 0 to 1.</summary>
    public void SetWetness(float wet) => wetness = Sat(wet);

    /// <summary>How long the game's frames are. Each is a step in the revs, which would be heard as a flutter.</summary>
    public void SetFrame(float seconds) => frameLag = Math.Clamp(LagShare * seconds, ShortestLag, LongestLag);

    public void Render(in CarState state, Span<float> output)
    {
        // The old exhaust gets no more pulses and rings out while the new one takes over: a refit needs no cross-fade.
        CarParts parts = wantedParts;
        if (!ReferenceEquals(parts, exhaust.Parts) && ringingOut <= 0f)
        {
            (exhaust, retired, ringingOut) = (retired, exhaust, 0.2f);
            exhaust.Fit(parts);
        }
        NoticeShifts(state);

        output[..BlockSize].Clear();
        for (int start = 0; start < BlockSize; start += Running.Step)
        {
            Span<float> step = output.Slice(start, Running.Step);
            Ease(state);
            RenderLayers(state, step);
            air.Apply(step);
            if (fullShare > 0f) roadside.Apply(state.Speed, fullShare * Min(1f, 2f * pack.Variation), step);

            // The nearest car, as a rule the player's, is the only one at full detail. The others step back for it.
            float volume = Gain(-3f * (1f - fullShare));
            for (int i = 0; i < step.Length; i++) step[i] = RoundOff(step[i] * Lerp(lastVolume, volume, i / (float)Running.Step));
            lastVolume = volume;
        }
    }

    void NoticeShifts(in CarState state)
    {
        bool clutched = state.Clutch > 0.5f;
        if (state.Gear < lastGear) backfire.Downshift();
        if (state.Gear != lastGear && lastGear != 0 && fullShare > 0f) gearbox.Shift();
        if (clutched && !wasClutched && shuffle < 0.003f) (shuffle, shufflePhase) = (0.018f, 0f);
        (lastGear, wasClutched) = (state.Gear, clutched);
    }

    void Ease(in CarState state)
    {
        float dt = Running.Step / rate, slowest = 0.5f * pack.IdleRpm;
        float rpm = state.Rpm > slowest ? Min(state.Rpm, 1.1f * pack.TopRpm) : slowest;
        if (steadyRpm == 0f) steadyRpm = easedRpm = rpm;

        // Two lags hide the steps of the game's frames. After a shift the drive shafts wind up and swing.
        Follow(ref easedRpm, rpm, frameLag, dt);
        Follow(ref steadyRpm, easedRpm, frameLag, dt);
        Follow(ref shuffle, 0f, 0.2f, dt);
        shufflePhase = (shufflePhase + 8.5f * dt) % 1f;
        engine.Rpm = steadyRpm * (1f + shuffle * Sine(shufflePhase));
        engine.Rev = Ramp(pack.IdleRpm, pack.TopRpm, steadyRpm);
        engine.Cut = state.Cut;

        // Under the limiter the throttle stays open and only the burning stops.
        effort.Advance(state, engine.Rev, dt);
        float load = effort.Share * Sat(state.Cut ? state.Pedal : state.Throttle);
        Follow(ref engine.Load, Pow(load, 0.7f), load > engine.Load ? 0.02f : 0.03f, dt);
        Follow(ref oldLoad, engine.Load, 0.14f, dt);
        engine.Bite = Max(0f, engine.Load - oldLoad) * Ramp(0f, 0.4f, engine.Rev);
        Follow(ref wornIn, engine.Load, 3f, dt);
        Follow(ref engine.Cam, steadyRpm > pack.CamRpm - 200f * engine.Cam ? 1f : 0f, 0.04f, dt);
        Follow(ref engine.Nitro, state.Nitro ? 1f : 0f, 0.07f, dt);
        Follow(ref engine.Tuning, Sat(exhaust.Parts.Stage / 4f), 0.1f, dt);
        Follow(ref nitroShare, engine.Nitro * mix[(int)Layer.Nitro], 0.01f, dt);
        nearShare = Sat(nearShare + (detail == Detail.Far ? -dt : dt) / 0.25f);
        fullShare = Sat(fullShare + (detail == Detail.Full ? dt : -dt) / 0.25f);
    }

    void RenderLayers(in CarState state, Span<float> step)
    {
        CarParts parts = exhaust.Parts;
        ReadOnlySpan<Firing> firings = crank.Turn(engine);

        // What roars on unchanged is soon heard no more, and only tires: on a long straight it makes room for wind and music.
        float climb = Pow(engine.Rev, 0.85f), open = FullLufs + pack.TrimDb - 9f * (1f - climb) - 3f * wornIn * engine.Load;
        float level = open - 6.5f * (1f - engine.Load) + 3f * engine.Bite + engine.Cam + nitroShare;
        level += 0.6f * (int)parts.Muffler + 0.5f * engine.Tuning + 3.5f * engine.Idling;    // small speakers lose most of an idle
        level -= 6f * engine.Load * Ramp(0.35f, 0f, engine.Rev);    // so few pulses a second would each be a blow

        // A far voice is the exhaust alone, a little louder to stand for the rest.
        float gain = mix[(int)Layer.Exhaust] * Gain(level + engine.Load * (1f - nearShare) - pack.Levels.Exhaust(parts, engine));
        backfire.Advance(engine, state, firings, mix[(int)Layer.Afterfire], pack, exhaust);
        exhaust.Render(engine, firings, gain, Lerp(0.1f, 0.45f, engine.Rev * engine.Load), step);
        if (ringingOut > 0f) retired.Render(engine, [], 0f, 0f, step);
        ringingOut = Max(0f, ringingOut - Running.Step / rate);

        charger.Advance(engine, state, parts);
        if (nearShare <= 0f) return;
        intake.Kind = parts.Intake == IntakeKind.Factory ? pack.FactoryIntake : parts.Intake;
        Follow(ref intakeDb, 2f * (intake.Kind - pack.FactoryIntake) - (parts.HasTurbo ? 3f : 0f), 0.05f, Running.Step / rate);
        float roar = open + pack.IntakeDb + intakeDb + 5f * engine.Cam - 24f * (1f - engine.Load)
            - pack.Levels.Intake(intake.Kind, engine.Rpm);
        intake.Render(engine, firings, mix[(int)Layer.Intake] * nearShare * nearShare * Gain(roar) * (state.Cut ? 0.5f : 1f), step);
        charger.Render(engine, parts, mix[(int)Layer.Charger] * nearShare, step);
        spray.Render(3800f, 0.7f, FullLufs - 19f, nitroShare * nearShare, step);
        burn.Render(170f, 0.9f, FullLufs - 9f, nitroShare * nearShare, step);
        tread.Render(state.Speed, wetness, nearShare, fullShare, step);

        if (fullShare <= 0f) return;
        float metal = open + pack.BlockDb - 3f * (1f - engine.Load) + Lerp(2f, -2f, climb) - pack.Levels.Block(engine.Rpm);
        float blockShare = mix[(int)Layer.Block] * fullShare;
        block.Render(engine, firings, blockShare * fullShare * Gain(metal), step);
        fan.Render(engine.Rpm / 60f * pack.FanOrder, FullLufs + pack.FanDb, blockShare * Lerp(0.1f, 1f, engine.Rev), step);
        gearbox.Render(engine, state, parts, ratios, mix[(int)Layer.Gearbox] * fullShare, step);
    }

    // Straight up to 0.5, then bending towards 0.9: only pops and the wildest builds get there.
    static float RoundOff(float x)
    {
        float over = Abs(x) - 0.5f;
        return over <= 0f ? x : CopySign(0.5f + over / Sqrt(1f + over * over / 0.16f), x);
    }
}
