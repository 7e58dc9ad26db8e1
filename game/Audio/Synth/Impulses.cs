namespace Vantor.Audio.Synth;

/// <summary>Impulses placed between samples, ahead of time. A cubic B-spline spreads each over four samples: nothing aliases.</summary>
public sealed class Impulses(float rate)
{
    readonly float[] ring = new float[BitOperations.RoundUpToPowerOf2((uint)(rate * 0.12f))];
    int now;

    /// <summary>The area is in milliseconds, which keeps levels the same at every sample rate.</summary>
    public void Add(float at, float area)
    {
        int whole = (int)at, first = now + whole, mask = ring.Length - 1;
        float x = at - whole, y = 1f - x, sixth = area * rate / 6000f;
        ring[first & mask] += sixth * y * y * y;
        ring[(first + 1) & mask] += sixth * (4f + x * x * (3f * x - 6f));
        ring[(first + 2) & mask] += sixth * (4f + y * y * (3f * y - 6f));
        ring[(first + 3) & mask] += sixth * x * x * x;
    }

    public void Take(Span<float> step)
    {
        Span<float> due = ring.AsSpan(now, Running.Step);
        due.CopyTo(step);
        due.Clear();
        now = (now + Running.Step) & (ring.Length - 1);
    }
}
