using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>Six tubes in a row (front pipe, box, middle pipe, muffler, tail pipe, tip), with a wave running each way in each.</summary>
public sealed class Pipes
{
    const int Tubes = 6, Tail = 4, Tip = 5;

    struct Tube
    {
        public int Delay;
        public float Area, Keep, Pole, Reflection;
        public Vector2 Leaving;
    }

    readonly Tube[] tubes = new Tube[Tubes];
    readonly Vector2[] waves;       // by time, then by tube: X runs down the pipe, Y back up
    readonly int size;
    readonly float rate;
    float engineEnd, openEnd, mouthPole, mouthLow, mouthGain;
    int now;

    public Pipes(float rate)
    {
        this.rate = rate;
        size = (int)BitOperations.RoundUpToPowerOf2((uint)(rate * 0.007f));
        waves = new Vector2[Tubes * size];
    }

    public void Fit(EnginePack pack, CarParts parts)
    {
        (float boxArea, float boxHz, float mufflerArea, float mufflerHz) = parts.Muffler switch
        {
            Muffler.Stock => (2.4f, 4500f, 3.6f, pack.SilencerHz),
            Muffler.Race => (1.9f, 6500f, 2.4f, pack.SilencerHz * 2.2f),
            _ => (1.3f, 9000f, 1.4f, pack.SilencerHz * 6f),
        };
        bool factoryTip = parts.TipMm < 1;
        float tipMm = factoryTip ? pack.BoreMm : Math.Clamp(parts.TipMm, 25, 200);
        float tipArea = factoryTip ? 1f : Math.Clamp(Pow(tipMm / pack.BoreMm, 2f) * Math.Max(1, parts.TipCount), 0.6f, 5f);

        // The gas cools on its way, so sound slows from tube to tube.
        Lay(0, pack.Pipes[0], 560f, 1f, 12000f);
        Lay(1, pack.Pipes[1], 540f, boxArea, boxHz);
        Lay(2, pack.Pipes[2], 510f, 1f, 10000f);
        Lay(3, pack.Pipes[3], 480f, mufflerArea, mufflerHz);
        Lay(Tail, pack.Pipes[4], 460f, 1f, 12000f);
        Lay(Tip, Math.Clamp(parts.TipLengthMm, 40, 1000) / 1000f, 440f, tipArea, 14000f);
        for (int t = 0; t < Tip; t++) tubes[t].Reflection = (tubes[t].Area - tubes[t + 1].Area) / (tubes[t].Area + tubes[t + 1].Area);

        engineEnd = parts.HasTurbo ? 0.3f : 0.45f;
        openEnd = parts.TipShape switch { TipShape.Slash => -0.6f, TipShape.Oval => -0.7f, TipShape.Heart => -0.66f, _ => -0.78f };
        mouthPole = Pole(440f / (PI * tipMm / 1000f), rate);

        // A wide tip is a horn. It should colour the sound, not make it louder.
        mouthGain = Pow(tipArea, 0.7f);
    }

    void Lay(int tube, float metres, float soundSpeed, float area, float lossHz)
    {
        tubes[tube].Delay = Math.Clamp((int)Round(metres / soundSpeed * rate), 1, size - 1);
        (tubes[tube].Area, tubes[tube].Keep, tubes[tube].Pole) = (area, Exp(-0.11f * metres), Pole(lossHz, rate));
    }

    /// <summary>Takes the wave from the headers and leaves the flow at the mouth in its place. Pops enter behind the muffler.</summary>
    public void Carry(Span<float> wave, ReadOnlySpan<float> pops)
    {
        Span<Tube> tube = tubes.AsSpan(0, Tubes);
        Span<Vector2> rings = waves;
        int mask = size - 1, at = now;
        for (int i = 0; i < wave.Length; i++, at = (at + 1) & mask)
        {
            for (int t = 0; t < Tubes; t++)
                tube[t].Leaving += (rings[((at - tube[t].Delay) & mask) * Tubes + t] * tube[t].Keep - tube[t].Leaving) * tube[t].Pole;

            Span<Vector2> entering = rings.Slice(at * Tubes, Tubes);
            float onward = wave[i] + Tiny + engineEnd * tube[0].Leaving.Y;
            for (int t = 0; t < Tip; t++)
            {
                float down = tube[t].Leaving.X, up = tube[t + 1].Leaving.Y, scattered = tube[t].Reflection * (down - up);
                entering[t] = new Vector2(onward, up + scattered);
                onward = down + scattered + (t + 1 == Tail ? pops[i] : 0f);
            }

            mouthLow += (tube[Tip].Leaving.X - mouthLow) * mouthPole;
            entering[Tip] = new Vector2(onward, openEnd * mouthLow);
            wave[i] = (tube[Tip].Leaving.X - openEnd * mouthLow) * mouthGain;
        }
        now = at;
    }
}
