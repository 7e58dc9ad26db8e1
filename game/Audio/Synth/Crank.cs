using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>
/// One cylinder's exhaust valve opening: when, in samples from the start of the step, its place in the firing order, and how well it
/// burnt (about 1).
/// </summary>
public readonly record struct Firing(float At, int Cylinder, int Place, float Strength);

/// <summary>
/// Turns the engine and tells which cylinders fire in each step. All that keeps an engine from being a buzzer starts here.
/// </summary>
public sealed class Crank
{
    readonly EnginePack pack;
    readonly float rate;
    readonly Firing[] firings = new Firing[16];
    Dice dice;
    double untilNext;       // in firing intervals
    int next;
    float lastLuck, lopePhase, surge, wander, mixture;

    // The cars of a grid are heard from one moment on: firing as one, they would begin with a bang.
    public Crank(EnginePack pack, float rate, uint seed)
    {
        (this.pack, this.rate, dice) = (pack, rate, new Dice(seed));
        untilNext = dice.Unit();
    }

    public ReadOnlySpan<Firing> Turn(in Running engine)
    {
        float dt = Running.Step / rate, idling = engine.Idling, overrun = engine.Overrun;

        // Road and mixture never hold the speed still: noise of variance 1 with a time constant of 0.12 s.
        wander += -wander * dt / 0.12f + dice.White() * Sqrt(2f * dt / 0.12f);

        // On the overrun the mixture comes and goes, and a few cylinders in a row burn or starve: the burble.
        mixture += -mixture * dt / 0.022f + dice.White() * Sqrt(2f * dt / 0.022f);
        float burble = Exp(Lerp(0.22f, 0.32f, engine.Tuning) * Min(1f, pack.Variation) * overrun * Math.Clamp(mixture, -2.5f, 2.5f));
        float rpm = engine.Rpm * (1f + wander * pack.Variation * Lerp(0.002f, 0.006f, idling) + surge * 0.06f * idling);
        double perSample = rpm / 60.0 * pack.FiringsPerTurn / rate;

        int count = 0;
        for (; untilNext < perSample * Running.Step; untilNext += 1)
        {
            // Gas left by a poor burn feeds the next one, so luck tends to alternate.
            float luck = lastLuck = 0.95f * dice.Bell() - 0.3f * lastLuck;
            float spread = pack.Variation * (0.06f + 0.07f * idling + 0.14f * overrun);

            // Valve overlap makes an idle gallop, in bursts about five times a second.
            lopePhase = (lopePhase + (float)(1 / (perSample * rate)) * 5.2f * (1f + 0.35f * dice.Bell())) % 1f;
            float lope = Min(0.85f, pack.Lope + 0.35f * engine.Tuning) * idling * Sin(Tau * lopePhase);

            float strength = Max(0.1f, burble + spread * luck + lope);
            surge += (strength - 1f - surge) * 0.3f;
            if (engine.Cut) strength *= 0.2f;

            float lateDegrees = pack.Variation * (0.8f + 1.2f * idling + overrun) * (3f + dice.Bell());
            float at = (float)(untilNext / perSample) + lateDegrees / (6f * rpm) * rate;
            int cylinder = pack.FiringOrder[next];
            firings[count++] = new Firing(at, cylinder, next, strength * pack.Balance[cylinder]);
            next = (next + 1) % pack.FiringOrder.Length;
        }
        untilNext -= perSample * Running.Step;
        return firings.AsSpan(0, count);
    }
}
