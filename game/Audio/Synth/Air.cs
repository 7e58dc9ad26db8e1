using System.Runtime.CompilerServices;
using Vantor.Engine.Signal;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>
/// Road, underbody and wheel arches between the car and the ear: a very short reverberation. It gives every overtone its own
/// rise and fall as the revs climb, which dry pulses lack.
/// </summary>
public sealed class Air
{
    const float DecaySeconds = 0.09f, Wet = 0.42f;
    static readonly float[] Milliseconds = [3.7f, 6.1f, 8.9f, 13.3f];

    readonly float[] lines;
    readonly int[] delays;
    readonly float[] keeps;
    readonly int mask;
    readonly float highCut;
    Filter lowCut;
    float band;
    int now;

    public Air(EnginePack pack, float rate)
    {
        // Long pipes mean a long car. One size for all would give every engine the same colour.
        float size = Lerp(0.75f, 1.3f, Ramp(1.6f, 4.6f, pack.Pipes.Sum()));
        mask = (int)BitOperations.RoundUpToPowerOf2((uint)(rate * 0.018f)) - 1;
        lines = new float[4 * (mask + 1)];
        delays = [.. Milliseconds.Select(ms => (int)(size * ms * rate / 1000f))];
        keeps = [.. Milliseconds.Select(ms => 0.5f * Gain(-0.06f * size * ms / DecaySeconds))];
        highCut = Pole(6000f, rate);
        lowCut.Tune(700f, 0.6f, rate);
    }

    public void Apply(Span<float> samples)
    {
        for (int i = 0; i < samples.Length; i++, now = (now + 1) & mask)
        {
            band += (lowCut.High(samples[i]) + Tiny - band) * highCut;
            float a = Read(0), b = Read(1), c = Read(2), d = Read(3), fed = band + Tiny;
            lines[4 * now] = fed + a + b + c + d;
            lines[4 * now + 1] = fed + a - b + c - d;
            lines[4 * now + 2] = fed + a + b - c - d;
            lines[4 * now + 3] = a - b - c + d - fed;
            samples[i] += Wet * (a - b + c + d) * 1.4f;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float Read(int line) => lines[4 * ((now - delays[line]) & mask) + line] * keeps[line];
}
