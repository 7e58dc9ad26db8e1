/*
 * Plays the lines of one sound into a stereo buffer and turns that into a finished clip. Bake
 * makes one baker per clip: the constructor sizes the buffers, seeds the dice and runs Play, which
 * calls itself for lines that name other sounds and AddLayer for tones and noise. AddLayer mixes
 * into left and right and moves end; Finish then adds the room, cuts the lows, trims a one-shot
 * and sets the loudness. The random draws come from one dice in playing order, so a draw that is
 * added, dropped or moved changes what follows it.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Sound;

/// <summary>Turns a sound text into a stereo clip of the loudness that it asks for. The same text and take give the same samples.</summary>
public sealed class ClipBaker
{
    public const int Rate = 48000;
    const float LongestSeconds = 12f;

    /// <summary>What a call hands down. Shift multiplies every pitch below it, stretch every time.</summary>
    readonly record struct Place(float At, float Hz, float Shift, float Db, float Pan, float Stretch, int Depth);

    readonly Dictionary<string, SoundScript> sounds;
    readonly int loopLength;
    readonly float[] left, right;
    Dice dice;
    int end;

    public static float[][] Bake(Dictionary<string, SoundScript> sounds, string name, int take = 1) =>
        new ClipBaker(sounds, sounds[name], take).Finish(sounds[name]);

    ClipBaker(Dictionary<string, SoundScript> sounds, SoundScript clip, int take)
    {
        (this.sounds, loopLength) = (sounds, (int)(clip.Head.Get("loop") * Rate));
        int length = clip.Loops ? loopLength : (int)(LongestSeconds * Rate);
        (left, right) = (new float[length], new float[length]);
        dice = new Dice(clip.Name.Aggregate((uint)take * 7919u, (hash, letter) => (hash ^ letter) * 16777619u));
        Play(clip, new Place(0f, 440f, 1f, 0f, 0f, 1f, 0));
    }

    void Play(SoundScript sound, Place caller)
    {
        // Depths 0 to 8 pass, so nine nested sounds play and a tenth faults. This is what stops a
        // loop of calls, since reading the text only checks that the names exist.
        if (caller.Depth > 8) throw sound.Head.Fault($"'{sound.Name}' calls itself");
        foreach (SoundLine line in sound.Lines)
        {
            List<string> pitches = line.Pitches.Count > 0 ? line.Pitches : ["x1"];
            int count = (int)line.Get("scatter", line.Get("times", 1) * pitches.Count);
            float at = line.Get("at");
            for (int n = 0; n < count; n++)
            {
                bool scattered = line.Has("scatter");
                // Without "over", the starts spread across the whole loop; in a one-shot
                // loopLength is 0, so they then fall together on "at".
                float start = scattered ? at + dice.Unit() * line.Get("over", loopLength / (float)Rate) : at;
                // The gap slides from the first value to the last, which the last gap reaches at n
                // = count - 2. With times=4 every=0.1:0.3 the gaps are 0.1, 0.2 and 0.3, and the
                // starts 0, 0.1, 0.3 and 0.6.
                if (!scattered) at += Lerp(line.Get("every"), line.Second("every"), n / Max(1f, count - 2f));
                var place = new Place(
                    caller.At + start * caller.Stretch, caller.Hz,
                    caller.Shift * Pow(2f, (n * line.Get("step") + dice.Signed() * line.Get("spread")) / 12f),
                    caller.Db + line.Get("db") + n * line.Get("fade") - Sqrt(dice.Unit()) * line.Get("vary"),
                    caller.Pan + Lerp(line.Get("pan"), line.Second("pan"), n / Max(1f, count - 1f))
                        + (Sustains(line) ? 0f : dice.Signed() * line.Get("wide")),
                    caller.Stretch * line.Get("long", 1f), caller.Depth + 1);

                string pitch = pitches[n % pitches.Count];
                // A called sound gets its Hz without the shift, which travels apart in
                // place.Shift. AddLayer multiplies the two once, at the end of the chain.
                if (line.IsLayer) AddLayer(line, pitch, place);
                else Play(sounds[line.Word], place with { Hz = SoundLine.Hz(pitch, caller.Hz) });
            }
        }
    }

    bool Sustains(SoundLine line) => loopLength > 0 && line.IsLayer && !line.Has("decay");

    void AddLayer(SoundLine line, string pitch, Place place)
    {
        float[] glide = [.. pitch.Split('>').Select(point => SoundLine.Hz(point, place.Hz) * place.Shift)];
        var layer = new ClipLayer(line, glide, place.Stretch, Sustains(line) ? loopLength : 0);
        float[] first = layer.Render(ref dice), second = first;
        float angle = (Math.Clamp(place.Pan, -1f, 1f) + 1f) * PI / 4f, gain = Gain(place.Db), apart = 0f;
        // A steady layer gets its width from a second render with fresh draws, not from a random
        // pan. At wide=1 the right side is wholly that second render; the cosine and sine keep the
        // power even for unrelated signals.
        if (Sustains(line) && line.Has("wide")) (second, apart) = (layer.Render(ref dice), line.Get("wide") * PI / 2f);

        float toLeft = gain * Cos(angle), toRight = gain * Sin(angle), same = Cos(apart), other = Sin(apart);
        int start = (int)(place.At * Rate);
        // Without this check the wrapping index below would fold the end of a one-shot onto its
        // start, which only a loop wants.
        if (loopLength == 0 && start + first.Length > left.Length)
            throw line.Fault($"a one-shot must end within {LongestSeconds} s");
        for (int i = 0; i < first.Length; i++)
        {
            int at = (start + i) % left.Length;
            left[at] += first[i] * toLeft;
            right[at] += (first[i] * same + second[i] * other) * toRight;
        }
        end = Math.Max(end, start + first.Length);
    }

    float[][] Finish(SoundScript clip)
    {
        float tail = clip.Head.Get("tail", 0.8f);
        // Up to here end is the furthest sample that a layer has reached; the extra time leaves
        // space for the reverb to ring out.
        int length = clip.Loops ? loopLength : Math.Min(left.Length, end + (int)((clip.Head.Has("room") ? tail : 0.03f) * Rate));
        float[][] channels = [new float[length], new float[length]];
        Reverb room = clip.Head.Has("room") ? new Reverb(Rate) : null;
        room?.Set(new Room(tail, 4500f, 250f, clip.Head.Get("room"), 0f, 0f, 0f));
        Filter cutLeft = new(), cutRight = new();
        cutLeft.Tune(28f, 0.7f, Rate);
        cutRight.Tune(28f, 0.7f, Rate);

        // A loop goes round twice, so that its start holds the tail of its end.
        for (int pass = clip.Loops ? 0 : 1; pass < 2; pass++)
            for (int i = 0; i < length; i++)
            {
                var (wetLeft, wetRight) = room?.Step(0.5f * (left[i] + right[i])) ?? (0f, 0f);
                (channels[0][i], channels[1][i]) = (cutLeft.High(left[i] + wetLeft), cutRight.High(right[i] + wetRight));
            }
        if (!channels[0].Any(sample => Abs(sample) > 1e-9f)) throw clip.Head.Fault($"'{clip.Name}' is silent");
        if (!clip.Loops) channels = Trimmed(channels);

        float gain = Gain(clip.Head.Get("lufs") - (clip.Loops ? Loudness.Mean(channels) : Loudness.Burst(channels)));
        return [.. channels.Select(channel => channel.Select(sample => sample * gain).ToArray())];
    }

    static float[][] Trimmed(float[][] channels)
    {
        float floor = channels.Max(channel => channel.Max(Abs)) * Gain(-54f);
        int length = channels.Max(channel => Array.FindLastIndex(channel, sample => Abs(sample) > floor)) + 1;
        // The last fifth fades in a straight line to zero. With length 1000, sample 799 still has
        // factor 1, sample 899 has 0.5 and sample 999 has 0.
        return [.. channels.Select(channel =>
            channel[..length].Select((sample, i) => sample * Sat((length - 1 - i) / (0.2f * length))).ToArray())];
    }
}
