/*
 * Works on sample buffers in place: it levels layers to a common loudness, adds single sines, and
 * filters and scales the mixed loop. Band layers go through AccumulateSine and then
 * NormalizeStandardDeviation, while the mix goes through the filters and NormalizePeak. The
 * filters wrap round at length, so a buffer must hold exactly that many samples.
 */
namespace Vantor.Audio;

// The arithmetic on whole buffers.
public sealed partial class TyreSquealSynth
{
    const double FilterQ = 0.707, Nothing = 1e-9;

    static void RemoveMean(double[] samples)
    {
        double mean = samples.Average();
        foreach (ref double sample in samples.AsSpan()) sample -= mean;
    }

    static double[] NormalizeStandardDeviation(double[] samples)
    {
        RemoveMean(samples);
        double deviation = Math.Sqrt(samples.Average(sample => sample * sample));
        // A layer that is all but silent keeps its level, since dividing by so small a deviation
        // would blow up rounding noise.
        if (deviation >= Nothing) Scale(samples, 1 / deviation);
        return samples;
    }

    static void NormalizePeak(double[] samples, double wanted)
    {
        double peak = samples.Max(Math.Abs);
        if (peak >= Nothing) Scale(samples, wanted / peak);
    }

    static void Scale(double[] samples, double factor)
    {
        foreach (ref double sample in samples.AsSpan()) sample *= factor;
    }

    /// <summary>
    /// Turns a sine and cosine pair by a fixed step with the angle-sum formulas, so no sample needs
    /// its own Math.Sin.
    /// </summary>
    void AccumulateSine(double[] layer, double hz, double amplitude, double phase)
    {
        (double stepSine, double stepCosine) = Math.SinCos(Math.Tau * hz / SampleRate);
        (double sine, double cosine) = Math.SinCos(phase);
        foreach (ref double sample in layer.AsSpan())
        {
            sample += amplitude * sine;
            (sine, cosine) = (sine * stepCosine + cosine * stepSine, cosine * stepCosine - sine * stepSine);
        }
    }

    void ApplyHighPass(double[] samples, double hz) => ApplyBiquad(samples, hz, side: -1);

    void ApplyLowPass(double[] samples, double hz) => ApplyBiquad(samples, hz, side: 1);

    // It goes round the loop once before it writes, or its start from rest would be a tick at every seam.
    void ApplyBiquad(double[] samples, double hz, int side)
    {
        (double sine, double cosine) = Math.SinCos(Math.Tau * Math.Clamp(hz, 10, 0.45 * SampleRate) / SampleRate);
        double alpha = sine / (2 * FilterQ), a1 = -2 * cosine / (1 + alpha), a2 = (1 - alpha) / (1 + alpha);
        double b0 = (1 - side * cosine) / 2 / (1 + alpha), b1 = 2 * side * b0, state1 = 0, state2 = 0;
        for (int n = 0; n < 2 * length; n++)
        {
            // The second pass still reads unfiltered input, because each sample is overwritten
            // only after it has been read.
            double input = samples[n % length], output = b0 * input + state1;
            (state1, state2) = (b1 * input - a1 * output + state2, b0 * input - a2 * output);
            if (n >= length) samples[n - length] = output;
        }
    }
}
