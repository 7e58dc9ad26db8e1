/*
 * Measures samples by level, by band, by spectrum and by how well they repeat. HighPassed, Bands
 * and Frame do the groundwork: Sameness listens through HighPassed, and Frame is a plain Fourier
 * transform that other measures build on. Nothing is kept between calls; the filters are made anew
 * each time.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Sound;

/// <summary>Figures that stand in for ears. All take samples at 48 kHz.</summary>
public static class Measure
{
    const int Rate = AudioSystem.SampleRate;

    /// <summary>
    /// PowerDb is made for powers, so an amplitude needs twice its result: a peak of 0.5 gives
    /// about -6 dB.
    /// </summary>
    public static float PeakDb(params float[][] channels) => 2f * PowerDb(channels.Max(channel => channel.Max(Abs)));

    public static float[] HighPassed(float[] samples, float hz)
    {
        Filter first = new(), second = new();
        // These two q values together make a fourth-order Butterworth filter, flat above its
        // corner.
        first.Tune(hz, 0.54f, Rate);
        second.Tune(hz, 1.31f, Rate);
        return [.. samples.Select(sample => second.High(first.High(sample)))];
    }

    /// <summary>The sound split into third octaves from 125 Hz to 8 kHz.</summary>
    public static IEnumerable<float[]> Bands(float[] samples) => Enumerable.Range(0, 19).Select(n =>
    {
        Filter first = new(), second = new();
        first.Tune(125f * Pow(2f, n / 3f), 2.8f, Rate);
        second.Tune(125f * Pow(2f, n / 3f), 2.8f, Rate);
        return samples.Select(sample => second.Band(first.Band(sample))).ToArray();
    });

    /// <summary>Power by frequency of one Blackman-Harris window; a sine of amplitude 1 reads 1.</summary>
    public static double[] Frame(float[] samples, int start, int window, int size)
    {
        // Size must be a power of two and no less than window; bins beyond the window or the sound
        // stay zero.
        var bins = new Complex[size];
        for (int i = Math.Max(0, -start); i < window && start + i < samples.Length; i++)
        {
            double turn = Math.Tau * i / window;
            double shape = 0.35875 - 0.48829 * Math.Cos(turn) + 0.14128 * Math.Cos(2 * turn) - 0.01168 * Math.Cos(3 * turn);
            // The window's mean is 0.35875, and a sine splits evenly between two mirrored bins.
            // Dividing by the one and doubling for the other brings amplitude 1 back to 1.
            bins[i] = samples[start + i] * shape * 2 / (0.35875 * window);
        }
        // Puts the bins in bit-reversed order, which the passes below need. j counts with its
        // carry running downwards: for size 8 it goes 4, 2, 6, 1, and i < j swaps each pair once.
        for (int i = 1, j = 0; i < size; i++)
        {
            int bit = size >> 1;
            for (; (j & bit) != 0; bit >>= 1) j ^= bit;
            j ^= bit;
            if (i < j) (bins[i], bins[j]) = (bins[j], bins[i]);
        }
        for (int half = 1; half < size; half *= 2)
        {
            Complex step = Complex.FromPolarCoordinates(1, -Math.PI / half), twist = 1;
            for (int k = 0; k < half; k++, twist *= step)
                for (int i = k; i < size; i += 2 * half)
                {
                    Complex odd = bins[i + half] * twist;
                    (bins[i], bins[i + half]) = (bins[i] + odd, bins[i] - odd);
                }
        }
        return [.. bins[..(size / 2)].Select(bin => bin.Real * bin.Real + bin.Imaginary * bin.Imaginary)];
    }

    /// <summary>How closely a sound repeats after one period, above 1 kHz: 1 for a buzzer, 0 for noise.</summary>
    public static float Sameness(float[] samples, float periodSeconds)
    {
        float[] high = HighPassed(samples, 1000f);
        // The slack allows for a period that is slightly off: 480 samples give a slack of 11, so
        // lags from 469 to 490 are tried and the best one counts.
        int period = (int)(periodSeconds * Rate), slack = period / 50 + 2;
        var matches = new List<double>();
        // The bound keeps the latest lag inside the sound. The sound must be longer than two
        // periods and the slack, as Average throws on an empty list.
        for (int start = 0; start + 2 * period + slack < high.Length; start += period)
            matches.Add(Enumerable.Range(period - slack, 2 * slack).Max(lag =>
            {
                double sum = 0;
                for (int i = start; i < start + period; i++) sum += high[i] * high[i + lag];
                return sum / period / Math.Sqrt(Power(high.AsSpan(start, period)) * Power(high.AsSpan(start + lag, period)));
            }));
        return (float)matches.Average();
    }
}
