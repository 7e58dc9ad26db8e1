namespace Vantor.Engine;

/// <summary>A clip that began to play before it was loaded. Another thread reads it, since no frame may wait for the disk.</summary>
internal sealed class LateFrames(AudioClip clip) : IFrameReader
{
    MemoryFrames? memory;

    public bool IsReady => clip.LoadState != AudioLoadState.Loading;

    public void Read(int firstFrame, Span<float> pairs)
    {
        memory ??= clip.Memory;
        if (memory != null) memory.Read(firstFrame, pairs);
        else pairs.Clear();
    }

    public void Close() { }
}
