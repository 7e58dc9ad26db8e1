namespace Vantor.Engine;

/// <summary>The samples of a loaded clip. One channel feeds both sides in full.</summary>
internal sealed class MemoryFrames(short[] data, int channels, float scale) : IFrameReader
{
    public short[] Data => data;

    public void Read(int firstFrame, Span<float> pairs)
    {
        for (int i = 0, at = firstFrame * channels; i < pairs.Length; i += 2, at += channels)
        {
            pairs[i] = data[at] * scale;
            pairs[i + 1] = data[at + channels - 1] * scale;
        }
    }

    public void Close() { }
}
