using System.Diagnostics;
using System.Runtime;

namespace Vantor.Tools;

/// <summary>Tells of each frame that takes longer than this: what it allocated, and what it waited for longest.</summary>
public sealed class LongFrames : IDisposable
{
    const double LongDrawMs = 3;

    readonly float milliseconds;
    readonly HashSet<string> known = [.. Variants];
    readonly List<(double Ms, string Of)> longDraws = [];
    long started = Stopwatch.GetTimestamp(), allocated = GC.GetTotalAllocatedBytes(), drawing, lastDraw;
    TimeSpan paused = GC.GetTotalPauseDuration(), compiling = JitInfo.GetCompilationTime();

    public LongFrames(float milliseconds)
    {
        this.milliseconds = milliseconds;
        GameLoop.FrameStarting += Note;
        Graphics.BeforeFrame += NoteDrawing;
        Graphics.Drawn += NoteDraw;
    }

    static IEnumerable<string> Variants => Graphics.CompiledVariants.Select(words => string.Join(' ', words));

    public void Dispose()
    {
        GameLoop.FrameStarting -= Note;
        Graphics.BeforeFrame -= NoteDrawing;
        Graphics.Drawn -= NoteDraw;
    }

    void NoteDrawing() => drawing = lastDraw = Stopwatch.GetTimestamp();

    // What a draw waits for (its shader, its textures, its mesh) passes between the one before and itself.
    void NoteDraw(DrawItem item, int triangles)
    {
        long now = Stopwatch.GetTimestamp();
        double took = Stopwatch.GetElapsedTime(lastDraw, now).TotalMilliseconds;
        if (took > LongDrawMs)
            longDraws.Add((took, $"{item.Material.Name} by {item.Material.Shader}, {triangles} triangles"));
        lastDraw = now;
    }

    void Note()
    {
        double took = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        if (took > milliseconds)
        {
            Bench.Report($"  a frame at {Time.UnscaledNow:0.00} s", took, $"ms; {(GC.GetTotalAllocatedBytes() - allocated) / 1e6:0.0} MB, "
                + $"{(GC.GetTotalPauseDuration() - paused).TotalMilliseconds:0} ms of tidying, "
                + $"{(JitInfo.GetCompilationTime() - compiling).TotalMilliseconds:0} ms of compiling C#, "
                + $"{Stopwatch.GetElapsedTime(started, drawing).TotalMilliseconds:0} ms until drawing, {Graphics.Triangles} triangles");
            foreach (string variant in Variants.Where(known.Add)) Console.WriteLine("    compiled: " + variant);
            foreach (var (ms, of) in longDraws) Console.WriteLine($"    drawn in {ms:0} ms: {of}");
        }
        longDraws.Clear();
        (paused, compiling) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime());
        (started, allocated) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes());
    }
}
