/*
 * Holds a left and a right channel and mixes or filters them in place, writing into the arrays
 * themselves, so everyone who shares an instance hears the change.
 */
using static Vantor.Bakery.Music.Synthesis;

namespace Vantor.Bakery.Music;

/// <summary>Two channels of one length.</summary>
public sealed record Stereo(float[] Left, float[] Right)
{
    public Stereo(int frames) : this(new float[frames], new float[frames]) { }

    public int Length => Left.Length;
    public float[][] Channels => [Left, Right];

    public void Clear()
    {
        Array.Clear(Left);
        Array.Clear(Right);
    }

    public void Add(Stereo other, float gain)
    {
        AddScaled(other.Left, Left, gain);
        AddScaled(other.Right, Right, gain);
    }

    public void Apply(Biquad filter)
    {
        // The second copy gives each channel a filter memory of its own; with a shared one, each
        // side would leak into the other.
        var right = filter;
        Apply(ref filter, ref right);
    }

    public void Apply(ref Biquad left, ref Biquad right)
    {
        for (int i = 0; i < Left.Length; i++) (Left[i], Right[i]) = (left.Next(Left[i]), right.Next(Right[i]));
    }
}
