/*
 * Tune turns a frequency and q into coefficients; Low, Band and High each advance the same two
 * integrator states by one sample. Call just one of them per sample, and keep a separate filter
 * for each channel.
 */
using System.Runtime.CompilerServices;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Engine.Signal;

/// <summary>A state-variable filter with trapezoid integrators: it may be retuned while it sounds.</summary>
public struct Filter
{
    float a1, a2, a3, damping, bandState, lowState;

    public void Tune(float hz, float q, float rate)
    {
        // The tangent grows without bound towards half the rate, so hz is capped: at 48000 the
        // limit is 22560.
        float g = Tan(PI * Min(hz / rate, 0.47f));
        damping = 1f / q;
        a1 = 1f / (1f + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    /// <summary>
    /// Copies the coefficients but not the states, sparing a second tangent.
    /// </summary>
    public void TuneLike(in Filter other)
    {
        a1 = other.a1;
        a2 = other.a2;
        a3 = other.a3;
        damping = other.damping;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    (float Band, float Low) Step(float x)
    {
        float rest = x + Tiny - lowState, band = a1 * bandState + a2 * rest, low = lowState + a2 * bandState + a3 * rest;
        bandState = 2f * band - bandState;
        lowState = 2f * low - lowState;
        return (band, low);
    }

    public float Low(float x) => Step(x).Low;

    /// <summary>Gain 1 at the centre.</summary>
    public float Band(float x) => Step(x).Band * damping;

    public float High(float x)
    {
        var (band, low) = Step(x);
        return x - damping * band - low;
    }
}
