/*
 * Computes its coefficients once and then filters sample by sample, keeping two values of state
 * between calls. It is a struct, so a copy has a state of its own: call Next on the variable or
 * field itself, not on a copy.
 */
using static Vantor.Bakery.Music.Synthesis;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Music;

/// <summary>A fixed two-pole filter: any blend of a high, a band and a low pass at one frequency.</summary>
public struct Biquad
{
    readonly double b0, b1, b2, a1, a2;
    double state1, state2;

    Biquad(double hertz, double q, double high, double band, double low)
    {
        double k = Math.Tan(Math.PI * Math.Min(hertz, 21000) / Rate), a0 = 1 + k / q + k * k;
        (b0, b1, b2) = ((high + band * k / q + low * k * k) / a0, 2 * (low * k * k - high) / a0, (high - band * k / q + low * k * k) / a0);
        (a1, a2) = (2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0);
    }

    public static Biquad LowPass(float hertz, float q = .707f) => new(hertz, q, 0, 0, 1);
    public static Biquad HighPass(float hertz, float q = .707f) => new(hertz, q, 1, 0, 0);
    public static Biquad BandPass(float hertz, float q) => new(hertz, q, 0, 1, 0);
    /// <summary>
    /// Scaling q by half the decibels makes a cut the mirror image of an equal boost.
    /// </summary>
    public static Biquad Bell(float hertz, float q, float decibels) => new(hertz, q * Gain(decibels / 2), 1, Gain(decibels), 1);
    public static Biquad LowShelf(float hertz, float decibels) => new(hertz, .707, 1, Gain(decibels / 2), Gain(decibels));
    public static Biquad HighShelf(float hertz, float decibels) => new(hertz, .707, Gain(decibels), Gain(decibels / 2), 1);

    public float Next(float input)
    {
        // The tiny offset keeps the state from decaying into denormal numbers in silence, which
        // can be slow to compute.
        double x = input + 1e-18, output = b0 * x + state1;
        (state1, state2) = (b1 * x + state2 - a1 * output, b2 * x - a2 * output);
        return (float)output;
    }
}
