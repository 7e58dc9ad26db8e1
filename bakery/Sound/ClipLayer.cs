/*
 * Renders a single layer from its settings as mono samples. Render first draws the random curves,
 * then samples pitch and level over time, makes the raw tone or noise from the pitch, and last
 * applies level and drive. The dice belongs to the caller and moves on, so a second Render gives
 * another variation of the same layer. For a steady layer, vibrato, tremolo, the random curves and
 * the tone's cycles are fitted to the loop length so that they meet at its seam.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Sound;

/// <summary>One tone or band of noise. With a loop length it is steady and exactly periodic; else it rises, holds and dies away.</summary>
public sealed class ClipLayer
{
    const int Rate = ClipBaker.Rate, ControlStep = 16;

    readonly SoundLine line;
    readonly float[] glide;
    readonly float attack, hold, decay, seconds;
    readonly int length;
    readonly bool steady;

    public ClipLayer(SoundLine line, float[] glide, float stretch, int loopLength)
    {
        (this.line, this.glide, steady) = (line, glide, loopLength > 0);
        (attack, hold, decay) = (line.Get("attack", 0.002f) * stretch, line.Get("hold") * stretch, line.Get("decay", 0.1f) * stretch);
        // The extra sample lets the envelope arrive at its end, where the decay is exactly led
        // out: 0.001 - 0.001 = 0.
        length = steady ? loopLength : (int)((attack + hold + decay) * Rate) + 1;
        seconds = length / (float)Rate;
    }

    public float[] Render(ref Dice dice)
    {
        Func<float, float> wander = Meander("wander", ref dice), drift = Meander("drift", ref dice);
        var (vibratoHz, vibrato, tremoloHz, tremolo) =
            (Whole(line.Get("vibrato")), line.Second("vibrato"), Whole(line.Get("tremolo")), line.Second("tremolo"));
        float[] hz = Sampled(time => Glide(time) * Pow(2f, (wander(time) + vibrato * Sin(Tau * (vibratoHz * time % 1f))) / 12f));
        float[] level = Sampled(time =>
            Envelope(time) * Gain(drift(time)) * (1f - tremolo * 0.5f * (1f - Cos(Tau * (tremoloHz * time % 1f)))));
        float[] samples = line.Word == "tone" ? Tone(hz, level, steady ? dice.Unit() : 0f) : Noise(hz, ref dice);

        float drive = line.Get("drive");
        for (int i = 0; i < length; i++)
            samples[i] = drive > 0f ? Tanh(samples[i] * level[i] * drive) / Sqrt(drive) : samples[i] * level[i];
        return samples;
    }

    /// <summary>
    /// Rounds a rate to whole cycles per loop: 5.3 Hz over 2 s is 10.6 cycles, which become 11, so
    /// 5.5 Hz.
    /// </summary>
    float Whole(float hz) => steady ? Round(hz * seconds) / seconds : hz;

    // The decay falls by 60 dB and is then led to zero.
    float Envelope(float time)
    {
        if (steady) return 1f;
        float fallen = Sat((time - attack - hold) / decay);
        return Eased(Sat(time / attack)) * (Gain(-60f * fallen) - 0.001f * fallen);
    }

    // A glide is spread over the part that is heard: attack, hold and the first third of the decay.
    float Glide(float time)
    {
        if (glide.Length == 1) return glide[0];
        // The 1.0001 keeps place below the last index, so that the point after it exists: three
        // points give at most 1.9999. The step between points is a ratio, so 400>800 passes 566 Hz
        // halfway, and no point may be 0.
        float place = Sat(time / (steady ? seconds : attack + hold + decay / 3f)) * (glide.Length - 1.0001f);
        return glide[(int)place] * Pow(glide[(int)place + 1] / glide[(int)place], place % 1f);
    }

    Func<float, float> Meander(string key, ref Dice dice)
    {
        // The first value is knots per second, the second their size. The index wraps, so the last
        // knot leads back to the first. Two knots are drawn even when the key is absent, which
        // uses up dice all the same.
        float[] knots = new float[Math.Max(2, (int)Round(line.Get(key) * seconds))];
        for (int i = 0; i < knots.Length; i++) knots[i] = dice.Signed() * line.Second(key);
        return time =>
        {
            float place = time / seconds * knots.Length;
            return Lerp(knots[(int)place % knots.Length], knots[((int)place + 1) % knots.Length], Eased(place % 1f));
        };
    }

    float[] Sampled(Func<float, float> curve)
    {
        float[] values = new float[length];
        float from = curve(0f);
        // The curve is worked out only every 16 samples, 3000 times a second, with straight lines
        // between.
        for (int start = 0; start < length; start += ControlStep)
        {
            float to = curve((start + ControlStep) / (float)Rate);
            for (int i = start; i < Math.Min(length, start + ControlStep); i++)
                values[i] = Lerp(from, to, (i - start) / (float)ControlStep);
            from = to;
        }
        return values;
    }

    float[] Tone(float[] hz, float[] level, double phase)
    {
        // Scales the pitch so that a loop holds whole cycles: 100.4 cycles are slowed by 100 /
        // 100.4.
        double cycles = hz.Sum(value => (double)value) / Rate, fit = steady ? Math.Round(cycles) / cycles : 1;
        float ratio = line.Get("fm"), index = line.Second("fm") / Tau, top = hz.Max();
        // Partials stop below 16 kHz at the highest pitch of the glide: with a top of 3000 Hz the
        // fifth is the last. The default tilt puts partial 2 at -9 dB and partial 4 at -18 dB.
        float[] partials = [.. Enumerable.Range(1, (int)line.Get("partials", 1)).TakeWhile(n => n * top < 16000f)
            .Select(n => Gain(line.Get("tilt", -9f) * Log2(n)))];
        float[] samples = new float[length];
        for (int i = 0; i < length; phase += hz[i++] * fit / Rate)
        {
            // The added whole cycle is not heard, but keeps the remainder from going negative when
            // the modulation swings back by less than a cycle. The swing follows the level, so the
            // tone dulls as it fades.
            double bent = phase + 1 + index * level[i] * Sine((float)(phase * ratio % 1));
            for (int n = 0; n < partials.Length; n++) samples[i] += partials[n] * Sine((float)(bent * (n + 1) % 1));
        }
        return samples;
    }

    // Two filters in a row, run in on the end of the same noise: that closes a loop without a cross-fade. As strong as a tone.
    float[] Noise(float[] hz, ref Dice dice)
    {
        float[] white = new float[length], samples = new float[length];
        for (int i = 0; i < length; i++) white[i] = dice.White();
        Filter first = new(), second = new();
        bool low = line.Word == "low";
        float q = line.Get("q", low ? 0.6f : 1f), gain = 0f;
        // Negative n runs the filters on up to half a second from the end of the noise. What it
        // writes there is overwritten when n comes round to the same index.
        for (int n = -Math.Min(length, Rate / 2); n < length; n++)
        {
            int i = (n + length) % length;
            if (gain == 0f || i % ControlStep == 0)
            {
                float centre = hz[steady ? i : Math.Max(0, n)];
                first.Tune(centre, q, Rate);
                second.Tune(centre, q, Rate);
                // A narrower band passes less noise, so the gain grows as centre falls or q rises:
                // at 1000 Hz and q 1 a band gets about 3.9.
                gain = Sqrt(Rate / (PI * centre) * (low ? 1.3f : q));
            }
            samples[i] = low ? second.Low(first.Low(white[i] * gain)) : second.Band(first.Band(white[i] * gain));
        }
        return samples;
    }
}
