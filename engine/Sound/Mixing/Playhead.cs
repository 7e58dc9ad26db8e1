namespace Vantor.Engine;

/// <summary>One clip on its way through a source. Begun on the game's thread, then the mixer's alone until it lets go of it.</summary>
internal sealed class Playhead
{
    public const float LongestStep = 6f;

    IFrameReader? reader;
    int frames;
    float rateRatio, step, fade;
    double position;
    volatile int frame;
    volatile bool ended, free;

    public float Gain { get; set; } = 1f;

    /// <summary>A one-shot keeps the pitch that it started with, and never loops.</summary>
    public float? OneShotPitch { get; set; }

    /// <summary>The sample of the mixer's clock at which it begins.</summary>
    public long StartsAt { get; private set; }

    public bool IsStopping { get; set; }

    /// <summary>By how much it fades in a sample while it stops.</summary>
    public float StopStep { get; set; } = Voice.FadeStep;

    public bool HasEnded => ended;
    public int Frame => frame;

    /// <summary>False for a source without a clip, which its filters fill.</summary>
    public bool HasSamples => reader != null;

    /// <summary>True once the mixer has let go of it: it may begin again, so that no sound leaves garbage.</summary>
    public bool IsFree => free;

    public void Begin(IFrameReader? frameReader, AudioClip? clip, int firstFrame, long startsAt)
    {
        reader = frameReader;
        frames = clip?.Samples ?? 0;
        position = firstFrame;
        frame = firstFrame;
        StartsAt = startsAt;
        rateRatio = (clip?.Frequency ?? AudioSystem.SampleRate) / (float)AudioSystem.SampleRate;
        (step, fade) = (-1f, firstFrame > 0 ? 0f : 1f);    // a start in mid-wave would click
        (IsStopping, free) = (false, false);
        ended = clip != null && (frameReader == null || frames == 0);
    }

    public void End()
    {
        reader?.Close();
        ended = true;
    }

    public void Free() => free = true;

    /// <summary>Adds one block to the pairs. Without a window to work in, it only moves on.</summary>
    public void Mix(Span<float> pairs, long clock, float pitch, bool loop, Span<float> window)
    {
        int wait = (int)Math.Clamp(StartsAt - clock, 0, AudioSystem.BlockFrames), count = AudioSystem.BlockFrames - wait;
        // A sound that was to begin at once waits for its samples; one that was told its moment keeps to it.
        bool waits = reader is { IsReady: false };
        if (reader != null && count > 0 && !(waits && StartsAt == 0))
        {
            loop &= OneShotPitch == null;
            float wanted = Math.Min((OneShotPitch ?? pitch) * rateRatio, LongestStep);
            if (step < 0f) step = wanted;
            if (window.IsEmpty || waits) position += count * wanted;
            else Resample(pairs[(2 * wait)..], wanted, loop, window);
            step = wanted;
            if (position >= frames && loop) position %= frames;
            frame = (int)Math.Min(position, frames);
            if (position >= frames) End();
        }
    }

    void Resample(Span<float> pairs, float wanted, bool loop, Span<float> window)
    {
        int count = pairs.Length / 2, first = (int)position - 1;
        Fill(window[..(2 * ((int)(count * Math.Max(step, wanted)) + 6))], first, loop);
        float stepChange = (wanted - step) / count, fadeChange = IsStopping ? -StopStep : Voice.FadeStep;
        double at = position - first;
        for (int i = 0; i < pairs.Length; i += 2)
        {
            int whole = (int)at;
            float share = (float)(at - whole);
            fade = Math.Clamp(fade + fadeChange, 0f, 1f);
            pairs[i] += Hermite(window, 2 * whole, share) * Gain * fade;
            pairs[i + 1] += Hermite(window, 2 * whole + 1, share) * Gain * fade;
            at += step += stepChange;
        }
        position = first + at;
    }

    void Fill(Span<float> window, int first, bool loop)
    {
        while (!window.IsEmpty)
        {
            if (loop) first = Maths.Wrap(first, frames);
            int left = window.Length / 2, run = first < 0 ? -first : first < frames ? Math.Min(left, frames - first) : left;
            if (first >= 0 && first < frames) reader!.Read(first, window[..(2 * run)]);
            else window[..(2 * run)].Clear();
            window = window[(2 * run)..];
            first += run;
        }
    }

    static float Hermite(Span<float> window, int at, float t)
    {
        float from = window[at];
        if (t == 0f) return from;
        float before = window[at - 2], to = window[at + 2], after = window[at + 4];
        float cubic = 3f * (from - to) + after - before, square = 2f * before - 5f * from + 4f * to - after;
        return from + 0.5f * t * (to - before + t * (square + t * cubic));
    }
}
