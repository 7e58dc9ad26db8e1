using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>The roar of an open throttle: each cylinder's gulp rings in its runner and leaves through the airbox or the trumpets.</summary>
public sealed class Intake(EnginePack pack, float rate, uint seed)
{
    const int Echoes = 6;

    readonly Impulses gulps = new(rate);
    Dice dice = new(seed + 2);
    Filter rootCut, throat, lid;
    float gulp1, gulp2, openness = -1f;

    public IntakeKind Kind;

    public void Render(in Running engine, ReadOnlySpan<Firing> firings, float gain, Span<float> into)
    {
        if (openness < 0f) openness = (int)Kind / 2f;
        Follow(ref openness, (int)Kind / 2f, 0.03f, Running.Step / rate);
        float perMetre = rate / 350f;
        foreach (Firing firing in firings)
        {
            // The cylinders lie in a row along the plenum: their unequal ways give the growl of half orders.
            float way = pack.PlenumMetres * (firing.Cylinder % pack.Cylinders) / pack.Cylinders;
            float at = firing.At + way * perMetre;
            float area = -gain * (1f - way) * (1f + 0.05f * pack.Variation * dice.Bell());
            for (int echo = 0; echo < Echoes; echo++, at += 2f * pack.RunnerMetres * perMetre, area *= -Lerp(0.45f, 0.6f, openness))
                gulps.Add(at, area);
        }

        Span<float> wave = stackalloc float[Running.Step];
        gulps.Take(wave);
        throat.Tune(pack.AirboxHz * Lerp(1f, 1.7f, openness), 2.2f, rate);
        lid.Tune(Lerp(1500f, 3600f, openness) * (1f + 0.6f * engine.Cam), 0.8f, rate);

        // The firing order is left to the exhaust: at equal levels the two would cancel at some speed.
        rootCut.Tune(2f * engine.Rpm / 60f * pack.FiringsPerTurn, 0.7f, rate);

        float ms = 1000f / rate, rise = Lag(0.08f, ms), decay = Lag(0.8f * Sqrt(3000f / engine.Rpm), ms);
        float breath = 0.16f * pack.Breath * Sqrt(rate / 48000f);
        for (int i = 0; i < wave.Length; i++)
        {
            gulp1 += (wave[i] + Tiny - gulp1) * rise;
            gulp2 += (gulp1 - gulp2) * decay;
            float air = rootCut.High(gulp2 * (1f + breath * dice.White()));
            into[i] += lid.Low(air + 1.2f * throat.Band(air));
        }
    }
}
