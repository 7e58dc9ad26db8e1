using System.Diagnostics;

namespace Vantor.Engine;

/// <summary>
/// The device of tests and tools: while it lives, every frame renders the blocks that its time asks for, and they are kept.
/// </summary>
public sealed class AudioRecording : IDisposable
{
    readonly float[] block = new float[AudioSystem.BlockFrames * AudioSystem.Channels];
    readonly List<float> left = [], right = [];

    public AudioRecording() => AudioSystem.Recording = this;

    public float Seconds => left.Count / (float)AudioSystem.SampleRate;

    /// <summary>What the mixer itself has cost, as it would on its own thread.</summary>
    public TimeSpan MixingTime { get; private set; }
    public long AllocatedBytes { get; private set; }

    /// <summary>Left and right, between two times of the recording.</summary>
    public float[][] Channels(float from = 0f, float to = float.MaxValue)
    {
        int first = FrameAt(from), count = FrameAt(to) - first;
        return [[.. left.Slice(first, count)], [.. right.Slice(first, count)]];
    }

    /// <summary>Forgets what was heard so far, and its cost.</summary>
    public void Clear()
    {
        left.Clear();
        right.Clear();
        (MixingTime, AllocatedBytes) = (TimeSpan.Zero, 0);
    }

    public void Dispose()
    {
        if (AudioSystem.Recording == this) AudioSystem.Recording = null;
    }

    internal void Take(BlockRenderer renderer)
    {
        TimeSpan collecting = GC.GetTotalPauseDuration();
        long began = Stopwatch.GetTimestamp(), allocated = GC.GetAllocatedBytesForCurrentThread();
        renderer.Render(block);
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;

        // A collection on another thread takes away what this one had left to allocate from, and counts it as used.
        if (GC.GetTotalPauseDuration() == collecting) AllocatedBytes += allocated;
        MixingTime += Stopwatch.GetElapsedTime(began);
        for (int i = 0; i < block.Length; i += 2)
        {
            left.Add(block[i]);
            right.Add(block[i + 1]);
        }
    }

    int FrameAt(float seconds) => (int)Math.Clamp((double)seconds * AudioSystem.SampleRate, 0, left.Count);
}
