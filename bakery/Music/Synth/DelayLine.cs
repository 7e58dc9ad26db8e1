/*
 * Keeps samples in a ring; right after a write, 1 frame back is the newest.
 */
namespace Vantor.Bakery.Music;

/// <summary>The latest samples, to be read some frames back.</summary>
public sealed class DelayLine(int longest)
{
    /// <summary>
    /// A power of two lets a mask wrap the index, even a negative one; the 2 extra leave room for
    /// the interpolating read.
    /// </summary>
    readonly float[] values = new float[BitOperations.RoundUpToPowerOf2((uint)longest + 2)];
    int head;

    public void Write(float value) => values[head++ & values.Length - 1] = value;
    public float Read(int frames) => values[head - frames & values.Length - 1];

    public float Read(float frames)
    {
        int whole = float.ConvertToIntegerNative<int>(frames);
        float first = Read(whole);
        return first + (Read(whole + 1) - first) * (frames - whole);
    }
}
