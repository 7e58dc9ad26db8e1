using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Engine.Signal;

/// <summary>A slow compressor for the cars together: one car passes almost untouched, a grid of seven is held down.</summary>
public sealed class Leveller(float rate)
{
    const float ThresholdDb = -16f, Ratio = 3f;

    readonly float threshold = Gain(2f * ThresholdDb), follow = Lag(0.25f, 1f / rate);
    float power;

    public float GainFor(float left, float right)
    {
        power += (0.5f * (left * left + right * right) + Tiny - power) * follow;
        return power <= threshold ? 1f : Pow(threshold / power, 0.5f - 0.5f / Ratio);
    }
}
