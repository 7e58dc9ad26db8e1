using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>Turbo whistle, blow-off and flutter, or a supercharger's whine. It spools by the boost gauge's rule, so both agree.</summary>
public sealed class Charger(EnginePack pack, float rate, uint seed)
{
    readonly Whine first = new(rate, seed + 4, 0.12f, 0f, 0.003f), second = new(rate, seed + 5, 0.12f, 0f, 0.003f);
    readonly Whine lobes = new(rate, seed + 6, 0.3f, 0.15f, 0.0025f);
    readonly Hiss rush = new(rate, seed + 7), vent = new(rate, seed + 8), chuff = new(rate, seed + 9);
    float turbo, blower, spool, climbing, secondSpool, boost, vented, ventAge = 9f, ventLevel, surgePhase;

    /// <summary>Runs at every detail, so that a car that comes near is already on boost.</summary>
    public void Advance(in Running engine, in CarState state, CarParts parts)
    {
        float dt = Running.Step / rate, size = Lerp(0.35f, 0.7f, engine.Tuning);
        Follow(ref turbo, parts.HasTurbo ? 1f : 0f, 0.05f, dt);
        Follow(ref blower, parts.Induction == Induction.Supercharger ? 1f : 0f, 0.05f, dt);

        TurboLayout layout = parts.Layout == TurboLayout.Auto ? pack.TurboLayout : parts.Layout;
        float pedal = Sat(state.Pedal), gearShare = Sat(0.775f + 0.045f * Math.Max(1, state.Gear));
        float target = turbo * Sqrt(pedal) * gearShare * Eased(Ramp(Lerp(0.11f, 0.33f, size), Lerp(0.69f, 0.88f, size), engine.Rev));
        Follow(ref spool, target, target > spool ? layout == TurboLayout.TwinScroll ? 0.17f : 0.22f : 0.6f, dt);
        Follow(ref climbing, Sat(5f * (target - spool)), 0.15f, dt);
        float secondTarget = layout switch
        {
            TurboLayout.TwinParallel => 0.97f * target,
            TurboLayout.TwinSequential => target * Eased(Ramp(0.43f, 0.73f, engine.Rev)),
            _ => 0f,
        };
        Follow(ref secondSpool, secondTarget, secondTarget > secondSpool ? 0.25f : 0.65f, dt);

        bool shut = pedal < 0.18f || state.Clutch < 0.5f;
        if (shut && boost > 0.2f && ventAge > 0.25f) (vented, ventAge, surgePhase) = (boost, 0f, 0f);
        Follow(ref boost, shut ? 0f : spool * Sqrt(pedal), shut ? 0.04f : 0.13f, dt);
        ventAge = Min(9f, ventAge + dt);
        if (!shut) Follow(ref vented, 0f, 0.04f, dt);
        surgePhase = (surgePhase + dt * Lerp(19f, 10f, Sat(ventAge / 0.7f))) % 1f;
    }

    public void Render(in Running engine, CarParts parts, float amount, Span<float> into)
    {
        float top = pack.WhistleHz * Lerp(1f, 0.8f, engine.Tuning), level = EngineVoice.FullLufs + 4f * engine.Tuning;

        // The whistle stands out while it climbs and sinks back once steady, or a long straight would be one long beep.
        float push = 0.5f + climbing, pitch = Lerp(0.88f, 1f, engine.Rev);
        first.Render(top * pitch * Lerp(0.25f, 1f, Pow(spool, 0.7f)), level - 19f, amount * Sqrt(spool) * push, into);
        second.Render(top * pitch * Lerp(0.22f, 0.95f, Pow(secondSpool, 0.7f)), level - 25f, amount * Sqrt(secondSpool) * push, into);
        rush.Render(Lerp(2200f, 5200f, spool), 0.9f, level - 30f, amount * boost, into);

        // A Roots blower: two rotors of three lobes, at 2.1 times the crank's speed.
        lobes.Render(engine.Rpm / 60f * 12.6f, level - 10f, amount * blower * Lerp(0.15f, 1f, engine.Load) * Lerp(0.2f, 1f, engine.Rev),
            into);

        // Without a valve the air slaps back through the compressor, in chirps that slow and sink.
        bool flutter = parts.Induction == Induction.TurboFlutter;
        float chirp = Eased(Sat(surgePhase / 0.12f)) * Pow(1f - surgePhase, 2.5f), sink = Exp(-ventAge / 0.45f);
        Follow(ref ventLevel, vented * (flutter ? 2.2f * chirp * Exp(-ventAge / 0.3f) : Exp(-ventAge / 0.16f)), 0.003f,
            Running.Step / rate);
        vent.Render(Lerp(2200f, 4200f, sink), 1.1f, level - (flutter ? 16f : 8f), amount * ventLevel, into);
        float tone = flutter ? Lerp(950f, 1900f, sink) * (1.15f - 0.4f * surgePhase) : Lerp(1300f, 2300f, sink);
        chuff.Render(tone, 5f, level - (flutter ? 3f : 14f), amount * ventLevel, into);
    }
}
