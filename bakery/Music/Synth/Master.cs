/*
 * Works in two stages: the tone is set sample by sample, then energy and peaks are measured per
 * cell and the gains are worked out on those short lists. Only at the end is one combined gain
 * curve multiplied into the samples. The order matters: the measurements must see the toned mix,
 * and the limiter must see the compressor and the make-up gain.
 */
using System.Runtime.Intrinsics;
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Music;

/// <summary>Finishes a mix in place: tone, mono bass, bus compressor, limiter, exact loudness. One gain a millisecond.</summary>
public static class Master
{
    const int Cell = Rate / 1000;
    const float Ceiling = -1.6f, Threshold = 2, Ratio = 1.8f, Widening = 1.25f;

    /// <summary>Answers the limiter's gain in each millisecond.</summary>
    public static float[] Finish(Song song, Stereo mix)
    {
        Tone(song, mix);
        float[] energy = Loudness.Cells(mix.Left, mix.Right, Cell), peaks = Peaks(mix), gains = new float[energy.Length], limiter = null;
        float[] compressor = Compress(energy, Loudness.Integrated(energy, Cell) + Threshold);
        float makeUp = 1;
        for (int pass = 0; pass < 4; pass++)
        {
            // The limiter takes away some of the loudness that the make-up aims at, so each pass
            // measures the last gains and corrects by the difference: 2 below target multiplies by
            // Gain(2). Energy goes with the square of the gain.
            if (pass > 0)
                makeUp *= Gain(song.TargetLoudness - Loudness.Integrated([.. energy.Select((e, i) => e * gains[i] * gains[i])], Cell));
            limiter = Limit([.. peaks.Select((peak, i) => peak * compressor[i] * makeUp)]);
            for (int i = 0; i < gains.Length; i++) gains[i] = compressor[i] * makeUp * limiter[i];
        }
        // Half the tail, in cells: 2.3 seconds give about 1150. The curve is squared, so halfway
        // through the fade a quarter is left.
        int fade = (int)(song.TailSeconds * 500);
        for (int i = 0; i < fade; i++) gains[^(i + 1)] *= Pow((float)i / fade, 2);
        foreach (var channel in mix.Channels)
            for (int cell = 0; cell < gains.Length; cell++)
            {
                // The gain slides from the last cell's value to this one's, to avoid steps; the
                // first cell rises from silence.
                float gain = cell == 0 ? 0 : gains[cell - 1], change = (gains[cell] - gain) / Cell;
                for (int i = cell * Cell, end = Math.Min(i + Cell, mix.Length); i < end; i++) channel[i] *= gain += change;
            }
        return limiter;
    }

    static void Tone(Song song, Stereo mix)
    {
        Biquad rumble = Biquad.HighPass(28), monoBass = Biquad.HighPass(150), low = Biquad.LowShelf(140, song.LowShelf);
        Biquad highMiddle = Biquad.HighShelf(4000, song.HighShelf), highSide = highMiddle;
        float[] left = mix.Left, right = mix.Right;
        for (int i = 0; i < left.Length; i++)
        {
            float middle = highMiddle.Next(low.Next(rumble.Next((left[i] + right[i]) / 2)));
            float side = highSide.Next(monoBass.Next((left[i] - right[i]) / 2 * Widening));
            (left[i], right[i]) = (middle + side, middle - side);
        }
    }

    /// <summary>Also looks halfway between the samples, where a converter's output may be higher.</summary>
    static float[] Peaks(Stereo mix)
    {
        var peaks = new float[(mix.Length + Cell - 1) / Cell];
        foreach (var x in mix.Channels)
            for (int i = 0; i + Cell + 3 <= x.Length; i += Cell)
            {
                var most = Vector128.Create(peaks[i / Cell]);
                for (int at = Math.Max(i, 4); at < i + Cell; at += 4)
                {
                    Vector128<float> here = Vector128.Create(x, at), after = Vector128.Create(x, at + 1);
                    // Weights for the point midway between two samples: .5, 1, 1, .5 gives 1.2 -
                    // .1 = 1.1, above all four.
                    var between = .6f * (here + after) - .1f * (Vector128.Create(x, at - 1) + Vector128.Create(x, at + 2));
                    most = Vector128.Max(most, Vector128.Max(Vector128.Abs(here), Vector128.Abs(between)));
                }
                peaks[i / Cell] = Max(Max(most[0], most[1]), Max(most[2], most[3]));
            }
        return peaks;
    }

    /// <summary>Slow enough to let each drum's attack through; the threshold is counted from the song's own mean loudness.</summary>
    static float[] Compress(float[] energy, float threshold)
    {
        var gains = new float[energy.Length];
        float power = 0, reduction = 0;
        for (int i = 0; i < energy.Length; i++)
        {
            power += (energy[i] / Cell - power) / 12;
            // At ratio 1.8, 9 dB over the threshold asks for 9 * (1 - 1 / 1.8) = 4 dB less.
            float wanted = Max(0, Loudness.OfBothSides(power) - threshold) * (1 - 1 / Ratio);
            reduction += (wanted - reduction) / (wanted > reduction ? 20 : 140);
            gains[i] = Gain(-reduction);
        }
        return gains;
    }

    /// <summary>Looks ahead by running backwards first.</summary>
    static float[] Limit(float[] peaks)
    {
        float ceiling = Gain(Ceiling);
        var gains = new float[peaks.Length];
        // Each gain ends one cell's ramp and begins the next one's, so it must suit the peaks of
        // both cells.
        for (int i = 0; i < gains.Length; i++)
            gains[i] = Min(1, ceiling / Max(Tiny, Max(peaks[i], peaks[Math.Min(i + 1, peaks.Length - 1)])));
        // Towards a peak the gain may fall by .06 a cell at most: for .7 it is already .76 one
        // cell before.
        for (int i = gains.Length - 2; i >= 0; i--) gains[i] = Min(gains[i], gains[i + 1] + .06f);
        // Afterwards a fiftieth of the missing gain returns per cell. Both runs only lower gains,
        // so the peaks stay held.
        for (int i = 1; i < gains.Length; i++) gains[i] = Min(gains[i], gains[i - 1] + (1 - gains[i - 1]) / 50);
        return gains;
    }
}
