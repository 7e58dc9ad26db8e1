/*
 * Holds the sample rate, the conversions of time and pitch, and the inner loops that voices and
 * tracks build on. AddScaled and AddPartial both add to what the target already holds, so the
 * caller has to clear it first where a fresh start is wanted.
 */
using Vantor.Engine.Signal;
using static System.MathF;

namespace Vantor.Bakery.Music;

/// <summary>The arithmetic that all instruments share.</summary>
public static class Synthesis
{
    public const int Rate = 48000;

    public static int Frames(double seconds) => (int)(seconds * Rate);
    public static float Hertz(float pitch) => 440 * Pow(2, (pitch - 69) / 12);
    public static float Signed(this Random random) => 2 * random.NextSingle() - 1;

    public static void Sweep(this ref Filter filter, float hertz, float q) => filter.Tune(Math.Clamp(hertz, 20, 21000), q, Rate);

    public static float Saturate(float x)
    {
        // At the limits the curve gives 3 * 36 / 108 = 1, so the result stays within -1 to 1 and
        // the clamp makes no jump.
        x = Math.Clamp(x, -3, 3);
        return x * (27 + x * x) / (27 + 9 * x * x);
    }

    public static void AddScaled(ReadOnlySpan<float> source, Span<float> target, float gain)
    {
        int i = 0;
        for (; i <= source.Length - Vector<float>.Count; i += Vector<float>.Count)
            (new Vector<float>(target[i..]) + new Vector<float>(source[i..]) * gain).CopyTo(target[i..]);
        for (; i < source.Length; i++) target[i] += source[i] * gain;
    }

    /// <summary>Adds a sine that dies away, several frames at a time.</summary>
    public static void AddPartial(Span<float> target, float hertz, float gain, float decay, float phase)
    {
        int lanes = Vector<float>.Count;
        // One rotation per vector turns and shrinks sine and cosine together, which saves further
        // calls of Sin.
        float turn = Tau * hertz / Rate, fall = Exp(-lanes / (decay * Rate));
        var (sine, cosine) = Vector.SinCos(Vector<float>.Indices * turn + new Vector<float>(phase));
        float c = Cos(turn * lanes) * fall, s = Sin(turn * lanes) * fall;
        // After 8 decays about 0.0003 of the gain is left, so the sum stops there, at a whole
        // vector.
        int end = Math.Min(target.Length, Frames(decay * 8));
        for (int i = 0; i <= end - lanes; i += lanes)
        {
            (new Vector<float>(target[i..]) + sine * gain).CopyTo(target[i..]);
            (sine, cosine) = (sine * c + cosine * s, cosine * c - sine * s);
        }
    }
}
