/*
 * Filters interleaved stereo in place, carrying the reached cutoff and both sides' filters over to
 * the next block, so each stream needs its own instance.
 */
using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>A filter for each side, whose cutoff glides across a block to where it is wanted.</summary>
internal struct StereoFilter
{
    public const float LowestHz = 10f, OpenHz = 22000f;

    const int RunSamples = 64;    // between two tunings

    Filter left, right;
    float hz;

    public void LowPass(Span<float> pairs, float cutoff, float q) => Run(pairs, cutoff, q, passesHigh: false);

    public void HighPass(Span<float> pairs, float cutoff, float q) => Run(pairs, cutoff, q, passesHigh: true);

    void Run(Span<float> pairs, float cutoff, float q, bool passesHigh)
    {
        cutoff = cutoff > LowestHz ? Math.Min(cutoff, OpenHz) : LowestHz;
        q = q > 0.05f ? q : 0.05f;
        if (hz == 0f) hz = cutoff;
        // Equal ratios per run: 1024 samples make 16 runs, so from 1000 to 2000 Hz each multiplies
        // by about 1.044.
        float glide = MathF.Pow(cutoff / hz, RunSamples / (float)pairs.Length);
        for (int start = 0; start < pairs.Length; start += RunSamples)
        {
            // The first run tunes even at a steady cutoff, since q may have changed.
            if (start == 0 || glide != 1f)
            {
                left.Tune(hz *= glide, q, AudioSystem.SampleRate);
                right.Tune(hz, q, AudioSystem.SampleRate);
            }
            // Needs a length that is a multiple of RunSamples, or it indexes past the end.
            for (int i = start; i < start + RunSamples; i += 2)
            {
                pairs[i] = passesHigh ? left.High(pairs[i]) : left.Low(pairs[i]);
                pairs[i + 1] = passesHigh ? right.High(pairs[i + 1]) : right.Low(pairs[i + 1]);
            }
        }
        // Drops the rounding error, so a steady cutoff gives a glide of exactly 1.
        hz = cutoff;
    }
}
