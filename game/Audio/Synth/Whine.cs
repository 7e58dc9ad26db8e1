using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Audio.Synth;

/// <summary>
/// A rotating part's tone with two overtones. It trembles in pitch and level, since a clean sine sounds like a test tone.
/// </summary>
public sealed class Whine(float rate, uint seed, float second, float third, float tremble)
{
    Dice dice = new(seed);
    float phase, lastGain, pitchShake, levelShake;

    /// <summary>The level is in LUFS, roughly.</summary>
    public void Render(float hz, float level, float amount, Span<float> into)
    {
        float dt = Running.Step / rate;
        pitchShake += -pitchShake * dt / 0.02f + dice.White() * Sqrt(2f * dt / 0.02f);
        levelShake += -levelShake * dt / 0.03f + dice.White() * Sqrt(2f * dt / 0.03f);
        float step = hz * (1f + tremble * pitchShake) / rate;
        float gain = amount * Gain(level + 2f * levelShake) * BelowNyquist(step);
        if (gain < 1e-6f && lastGain < 1e-6f) return;

        float two = 2f * second * BelowNyquist(2f * step), three = third * BelowNyquist(3f * step);
        step = Min(step, 0.5f);
        for (int i = 0; i < into.Length; i++)
        {
            phase += step;
            if (phase >= 1f) phase -= 1f;
            float sine = Sine(phase), cosine = Sine(phase < 0.75f ? phase + 0.25f : phase - 0.75f);
            into[i] += sine * (1f + two * cosine + three * (3f - 4f * sine * sine)) * Lerp(lastGain, gain, i / (float)Running.Step);
        }
        lastGain = gain;
    }

    static float BelowNyquist(float step) => Ramp(0.45f, 0.35f, step);
}
