using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>A band of noise, 12 dB an octave down on each side, whose level does not depend on its width.</summary>
public sealed class Hiss(float rate, uint seed)
{
    Dice dice = new(seed);
    Filter first, second;
    float lastGain;

    /// <summary>The level is in LUFS, roughly.</summary>
    public void Render(float hz, float q, float level, float amount, Span<float> into)
    {
        float gain = amount * Gain(level) * Sqrt(rate * q / (PI * hz));
        if (gain < 1e-6f && lastGain < 1e-6f) return;
        first.Tune(hz, q, rate);
        second.Tune(hz, q, rate);
        for (int i = 0; i < into.Length; i++)
            into[i] += second.Band(first.Band(dice.White() * Lerp(lastGain, gain, i / (float)Running.Step)));
        lastGain = gain;
    }
}
