using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>Tells of each frame that takes longer than this: what it allocated, and which shaders were compiled in it.</summary>
public sealed class LongFrames : IDisposable
{
    readonly float milliseconds;
    readonly HashSet<string> known = [.. Variants];
    long started = Stopwatch.GetTimestamp(), allocated = GC.GetTotalAllocatedBytes();
    int collections = GC.CollectionCount(0);

    public LongFrames(float milliseconds)
    {
        this.milliseconds = milliseconds;
        GameLoop.FrameStarting += Note;
    }

    static IEnumerable<string> Variants => Graphics.CompiledVariants.Select(words => string.Join(' ', words));

    public void Dispose() => GameLoop.FrameStarting -= Note;

    void Note()
    {
        double took = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        if (took > milliseconds)
        {
            Bench.Report($"  a frame at {Time.UnscaledNow:0.00} s", took, $"ms; {(GC.GetTotalAllocatedBytes() - allocated) / 1e6:0.0} MB, "
                + $"{GC.CollectionCount(0) - collections} collections, {Graphics.Triangles} triangles");
            foreach (string variant in Variants.Where(known.Add)) Console.WriteLine("    compiled: " + variant);
        }
        (started, allocated, collections) =
            (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes(), GC.CollectionCount(0));
    }
}
