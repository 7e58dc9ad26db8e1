using static System.MathF;

namespace Vantor.Engine.Signal;

/// <summary>The few scalar functions that every sound needs.</summary>
public static class Dsp
{
    /// <summary>Added to what enters a feedback loop, so that it never decays into slow denormal numbers.</summary>
    public const float Tiny = 1e-12f;

    public static float Gain(float db) => Exp(db * 0.11512925f);
    public static float PowerDb(double power) => 10f * (float)Math.Log10(power + 1e-20);

    public static double Power(ReadOnlySpan<float> samples)
    {
        double sum = 0;
        foreach (float sample in samples) sum += sample * sample;
        return sum / samples.Length;
    }

    public static float Lerp(float a, float b, float x) => a + (b - a) * x;
    public static float Sat(float x) => x > 0f ? Min(x, 1f) : 0f;
    public static float Ramp(float from, float to, float x) => Sat((x - from) / (to - from));
    public static float Eased(float x) => x * x * (3f - 2f * x);

    /// <summary>The share by which a one-pole low-pass moves in one sample.</summary>
    public static float Pole(float hz, float rate) => 1f - Exp(-Tau * hz / rate);

    /// <summary>The share by which a lag of the given time constant moves in one step.</summary>
    public static float Lag(float seconds, float step) => 1f - Exp(-step / seconds);

    public static void Follow(ref float value, float target, float seconds, float step)
    {
        value += (target - value) * Lag(seconds, step);
        if (Abs(target - value) < 1e-7f) value = target;
    }

    /// <summary>Sine of a phase from 0 to 1, within 0.00002.</summary>
    public static float Sine(float turns)
    {
        float x = 0.5f - turns, square = x * x;
        return x * (0.25f - square) * (25.13229f + square * (-64.79915f + square * (66.31929f - square * 32.87944f)));
    }
}
