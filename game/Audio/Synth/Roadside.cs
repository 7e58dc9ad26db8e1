/*
 * Adds a delayed copy of the samples, stripped of its lows, whose delay drifts between 14 and 22
 * ms and whose level grows with the square of the amount.
 */
using Vantor.Engine.Signal;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>One faint echo from whatever stands beside the road. It wanders as the car moves, so held revs never sound frozen.</summary>
public sealed class Roadside(float rate, uint seed)
{
    const float NearestMs = 14f, FarthestMs = 22f, MetresBetweenChanges = 35f;

    /// <summary>
    /// A power of two lets a mask wrap the index, and 24 ms has room for the farthest echo and the
    /// older sample beside it.
    /// </summary>
    readonly float[] line = new float[BitOperations.RoundUpToPowerOf2((uint)(rate * 0.024f))];
    readonly float lowCut = Pole(450f, rate);
    Dice dice = new(seed + 17);
    float low, from = 0.5f, to = 0.5f, along, lastDelay = 0.018f * rate, lastGain;
    int now;

    public void Apply(float speed, float amount, Span<float> samples)
    {
        along += Lerp(3f, 40f, Ramp(0f, 40f, speed)) / MetresBetweenChanges * Running.Step / rate;
        if (along >= 1f) (along, from, to) = (0f, to, Sat(to + 0.4f * dice.Signed()));
        float delay = Lerp(NearestMs, FarthestMs, Lerp(from, to, Eased(along))) * rate / 1000f, gain = 0.22f * amount * amount;
        int mask = line.Length - 1;
        for (int i = 0; i < samples.Length; i++, now = (now + 1) & mask)
        {
            low += (samples[i] + Tiny - low) * lowCut;
            line[now] = samples[i] - low;
            // Delay and gain glide from the values of the last call, since a jump in either would
            // click.
            float share = i / (float)Running.Step, back = Lerp(lastDelay, delay, share);
            int whole = (int)back;
            samples[i] += Lerp(lastGain, gain, share) * Lerp(line[(now - whole) & mask], line[(now - whole - 1) & mask], back - whole);
        }
        (lastDelay, lastGain) = (delay, gain);
    }
}
