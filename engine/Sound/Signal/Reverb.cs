/*
 * Turns a mono sample into a stereo room answer of separate echoes and a dense tail. Step filters
 * the sample, smears it, feeds it to the delay lines and mixes their outputs back into them. Set
 * only changes gains and filters, so sound already in the lines rings on; until it is called, the
 * tail and echo gains are zero. All buffers have one power-of-two size and share the write
 * position now.
 */
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Engine.Signal;

/// <summary>Eight delay lines fed back through a Hadamard matrix. Their lengths never change, so rooms blend without a click.</summary>
public sealed class Reverb
{
    const int Lines = 8;
    static readonly float[] LineMs = [23.3f, 28.9f, 34.7f, 41.9f, 49.1f, 57.7f, 67.3f, 79.1f], EchoMs = [11f, 29f, 53f], SmearMs =
        [4.3f, 7.9f];

    readonly float rate;
    readonly float[][] lines, smears;
    readonly float[] input, keeps = new float[Lines], poles = new float[Lines], damped = new float[Lines];
    readonly int[] delays, echoes, smearDelays;
    readonly int mask;
    Filter lowCut;
    Room space;
    float tailGain;
    int now;

    public Reverb(float rate)
    {
        (this.rate, mask) = (rate, (int)BitOperations.RoundUpToPowerOf2((uint)(rate * 0.08f)) - 1);
        int[] Samples(float[] times) => [.. times.Select(ms => (int)(ms * rate / 1000f) | 1)];
        (delays, echoes, smearDelays) = (Samples(LineMs), Samples(EchoMs), Samples(SmearMs));
        (lines, smears, input) =
            ([.. LineMs.Select(_ => new float[mask + 1])], [new float[mask + 1], new float[mask + 1]], new float[mask + 1]);
    }

    public void Set(Room room)
    {
        space = room;
        lowCut.Tune(room.LowCutHz, 0.7f, rate);
        // The loss reaches -60, the drop in decibels that defines reverberation time, after
        // Seconds, which must be above zero. Dividing by the root of 8 undoes the growth from the
        // unscaled matrix. Shorter lines are passed more often, so each pass damps less.
        for (int n = 0; n < Lines; n++)
            (keeps[n], poles[n]) = (Gain(-0.06f * LineMs[n] / room.Seconds) / Sqrt(Lines), Pole(room.DampHz * Sqrt(48f / LineMs[n]), rate));
        // Long tails pile up more energy; this takes it out again, reckoned for a line of 48 ms,
        // about the mean length.
        tailGain = room.Wet * Sqrt(2f * (Gain(0.12f * 48f / room.Seconds) - 1f));
    }

    public (float Left, float Right) Step(float sample)
    {
        now = (now + 1) & mask;
        float fed = input[now] = lowCut.High(sample);
        for (int n = 0; n < smears.Length; n++)
        {
            // An all-pass: it spreads the sample in time but leaves the balance of frequencies
            // alone.
            float old = smears[n][(now - smearDelays[n]) & mask], kept = smears[n][now] = fed + Tiny + 0.6f * old;
            fed = old - 0.6f * kept;
        }

        Span<float> mixed = stackalloc float[Lines];
        for (int n = 0; n < Lines; n++) mixed[n] = damped[n] += (lines[n][(now - delays[n]) & mask] * keeps[n] - damped[n]) * poles[n];
        float left = mixed[0] - mixed[3] + mixed[4] - mixed[7], right = mixed[1] - mixed[2] - mixed[5] + mixed[6];
        // Three rounds of sums and differences, over pairs 1, 2 and 4 apart, make the whole 8 by 8
        // matrix. This overwrites mixed, so the output is taken before.
        for (int half = 1; half < Lines; half *= 2)
            for (int n = 0; n < Lines; n++)
                if ((n & half) == 0) (mixed[n], mixed[n + half]) = (mixed[n] + mixed[n + half], mixed[n] - mixed[n + half]);
        for (int n = 0; n < Lines; n++) lines[n][now] = mixed[n] + (n % 3 == 0 ? -fed : fed) + Tiny;

        float near = space.Echo1 * Echo(0), middle = space.Echo2 * Echo(1), far = space.Echo3 * Echo(2);
        return (left * tailGain + near + 0.4f * middle + far, right * tailGain + 0.4f * near + middle - 0.6f * far);
    }

    float Echo(int n) => input[(now - echoes[n]) & mask];
}
