/*
 * Adds the sound of the engine's metal to the caller's buffer. Render places a knock and two valve
 * ticks for each firing, then drives three band filters with these blows and the noise they stir
 * up. Filters, rattle and pending blows carry over between calls, so one instance serves one
 * continuous stream.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>The metal itself: the knock of each combustion and the tick of the valves, ringing in three broad modes.</summary>
public sealed class Block
{
    readonly EnginePack pack;
    readonly float rate;
    readonly Impulses blows;
    Dice dice;
    Filter low, middle, high, top;
    float rattle;

    public Block(EnginePack pack, float rate, uint seed)
    {
        this.pack = pack;
        this.rate = rate;
        blows = new Impulses(rate);
        dice = new Dice(seed + 3);
        low.Tune(pack.BlockHz, 4f, rate);
        middle.Tune(pack.BlockHz * 1.83f, 5f, rate);
        high.Tune(pack.BlockHz * 3.1f, 4f, rate);
        top.Tune(pack.BlockHz * 5f, 0.6f, rate);
    }

    public void Render(in Running engine, ReadOnlySpan<Firing> firings, float gain, Span<float> into)
    {
        // The samples between two firings: 480 at 48000 Hz, 3000 rpm and 2 firings a turn.
        float interval = 60f * rate / (engine.Rpm * pack.FiringsPerTurn), tick = gain * (1f - pack.Knock) * 0.5f;
        foreach (Firing firing in firings)
        {
            // Each cylinder keeps its own loudness, between 0.75 and 1.25, from turn to turn.
            float own = 1f + 0.25f * Sin(2.4f * firing.Cylinder);
            blows.Add(firing.At, gain * pack.Knock * own * firing.Strength * (1f + 0.15f * dice.Bell()));
            blows.Add(firing.At + 0.31f * interval, tick * (2f - own) * (1f + 0.2f * dice.Bell()));
            blows.Add(firing.At + 0.72f * interval, tick * own * (1f + 0.2f * dice.Bell()));
        }

        Span<float> wave = stackalloc float[Running.Step];
        blows.Take(wave);
        // White noise spreads over a wider band at a higher rate; the root keeps its strength
        // within the modes level.
        float fade = Lag(Lerp(1.5f, 3f, pack.Knock), 1000f / rate), white = Sqrt(rate / 48000f), ring = Lerp(0.18f, 0.04f, pack.Knock);
        for (int i = 0; i < wave.Length; i++)
        {
            rattle += (wave[i] + Tiny - rattle) * fade;
            float force = ring * wave[i] + rattle * white * dice.White();
            into[i] += top.Low(low.Band(force) - 0.8f * middle.Band(force) + 0.45f * high.Band(force));
        }
    }
}
