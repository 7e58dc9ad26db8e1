using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Vantor.App;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>
/// Tells of each frame that takes longer than this while no cover hides it: what it allocated, and what it waited for longest. One in which
/// other programs took much of the processors is told, but not counted.
/// </summary>
public sealed unsafe class LongFrames : IDisposable
{
    const double LongDrawMs = 3, NotableDrawMs = 0.8, LongWorkMs = 2;
    const int ThisThread = 1, WholeProgram = 0, SmallFaults = 8, LargeFaults = 9;
    const int ManyBytes = 50_000, FramesCompared = 31;

    readonly float milliseconds;
    readonly bool onlyWork;
    readonly HashSet<string> known = [.. Variants];
    readonly List<(double Ms, string Of)> longDraws = [];
    readonly List<(Spent Own, object Worker)> longWork = [];
    readonly List<string> others = [], notableDraws = [];
    readonly List<(string, double)> covers = [];
    readonly Queue<double> lately = new();
    readonly Stack<(Spent Started, Spent Within)> working = [];
    long started = Stopwatch.GetTimestamp(), allocated = GC.GetTotalAllocatedBytes(), drawing, lastDraw;
    double worked = Work, queued = Processors.ThisThreadQueued;
    TimeSpan paused = GC.GetTotalPauseDuration(), compiling = JitInfo.GetCompilationTime(currentThread: true);
    (long Pages, long Reads) waited = WaitsOf(ThisThread);
    long allReads = WaitsOf(WholeProgram).Reads;
    Processors processors = Processors.Now;
    bool wasHidden = IsHidden, wasDrawn = true;
    double coverMs, pictureMs, noted = Time.Real;
    int held = Graphics.HeldVariants;

    /// <param name="onlyWork">Counts just the processor's time of this thread, which other programs on the machine hardly change.</param>
    public LongFrames(float milliseconds, bool onlyWork = false)
    {
        (this.milliseconds, this.onlyWork) = (milliseconds, onlyWork);
        GameLoop.EndOfFrame += Note;
        GameLoop.Working += NoteWork;
        Graphics.BeforeFrame += NoteDrawing;
        Graphics.Drawn += NoteDraw;
        Graphics.TextureSent += NoteTexture;
        SaveCoordinator.Committed += NoteCommit;
    }

    /// <summary>Tells of those under covers too, without counting them.</summary>
    public bool TellsHidden { get; init; }

    /// <summary>Counts long frames also while other programs are at work, since those are copies of the game.</summary>
    public bool ExcusesNone { get; init; }

    /// <summary>How many frames were in sight, how many of them were long, and the longest.</summary>
    public int Seen { get; private set; }
    public int Long { get; private set; }
    public double Longest { get; private set; }

    /// <summary>How many more took long while other programs were at work.</summary>
    public int Disturbed { get; private set; }

    /// <summary>How many frames were late and showed the last 3D picture again, and the longest that one stood in sight.</summary>
    public int Repeated { get; private set; }
    public double LongestPicture { get; private set; }

    /// <summary>How long covers hid everything, in all.</summary>
    public double HiddenMs { get; private set; }

    /// <summary>The screen that each cover opened on, and how long it had hidden everything.</summary>
    public IReadOnlyList<(string Screen, double Seconds)> Covers => covers;

    static IEnumerable<string> Variants => Graphics.CompiledVariants.Select(words => string.Join(' ', words));

    static double Work => Processors.ThisThread;

    /// <summary>Whether a cover hides all of the picture.</summary>
    public static bool IsHidden => BootHandoff.Active || MenuNavigator.Instance is null or { Host.HidesAll: true };

    public void Dispose()
    {
        GameLoop.EndOfFrame -= Note;
        GameLoop.Working -= NoteWork;
        Graphics.BeforeFrame -= NoteDrawing;
        Graphics.Drawn -= NoteDraw;
        Graphics.TextureSent -= NoteTexture;
        SaveCoordinator.Committed -= NoteCommit;
    }

    [DllImport("libc", EntryPoint = "getrusage")]
    static extern int ReadUsage(int whose, long* usage);

    /// <summary>How often this thread, or all of them, waited for memory and for the disk.</summary>
    static (long Pages, long Reads) WaitsOf(int whose)
    {
        long* usage = stackalloc long[18];    // two times, each as seconds and microseconds, then fourteen counts
        return OperatingSystem.IsLinux() && ReadUsage(whose, usage) == 0
            ? (usage[SmallFaults], usage[LargeFaults]) : default;
    }

    // Without what it called in turn.
    void NoteWork(object worker, bool ended)
    {
        lastDraw = Stopwatch.GetTimestamp();
        var now = new Spent(Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        if (!ended)
        {
            working.Push((now, default));
            return;
        }
        if (!working.TryPop(out var work)) return;
        Spent whole = now - work.Started, own = whole - work.Within;
        if (own.Milliseconds > LongWorkMs || own.Bytes > ManyBytes) longWork.Add((own, worker));
        if (working.TryPop(out var outer)) working.Push((outer.Started, outer.Within + whole));
    }

    void NoteTexture(Texture texture) => others.Add($"sent: {texture}, {texture.Width} x {texture.Height}");

    void NoteCommit(SaveCommitInfo commit) => others.Add($"saved in {commit.Milliseconds:0} ms: {commit.Reason}");

    void NoteDrawing() => drawing = lastDraw = Stopwatch.GetTimestamp();

    // What a draw waits for (its shader, its textures, its mesh) passes between the one before and itself.
    void NoteDraw(DrawItem item, int triangles)
    {
        long now = Stopwatch.GetTimestamp();
        double took = Stopwatch.GetElapsedTime(lastDraw, now).TotalMilliseconds;
        if (took > LongDrawMs)
        {
            object picture = (item.Block ?? item.Material.Properties).GetTexture("_MainTex");
            longDraws.Add((took, $"{item.Material.Name} {picture}, {triangles} triangles, {Graphics.Describe(item)?.ToString() ?? DescribeOwn(item.Material)}"));
        }
        else if (took > NotableDrawMs) notableDraws.Add($"{item.Material?.Name} {took:0.0}");
        lastDraw = Stopwatch.GetTimestamp();
    }

    // One of the engine's own passes.
    static string DescribeOwn(Material material) => "a pass: " + string.Join(' ', material.Shader.Keywords.Where(material.IsKeywordOn));

    void Note()
    {
        // Without what passes between two frames: in a window the wait for the next one's turn, and elsewhere what a script does.
        double whole = (Time.Real - Time.FrameBegan + Math.Max(Time.FrameEnded - noted, 0)) * 1000;
        double took = onlyWork ? Work - worked : whole;
        // After frames that a bench has left out more is new than in any game. There only a single long draw counts, such as a shader's first.
        bool drawn = drawing > started;
        if (drawn && !wasDrawn) took = longDraws.Select(static draw => draw.Ms).DefaultIfEmpty().Max();
        wasDrawn = drawn;
        bool hidden = IsHidden, disturbed = !onlyWork && !ExcusesNone && took > milliseconds && (Processors.Now - processors).AreTaken;
        // The picture before this frame's stood on the screen for as long as the frame took. If that was a cover, nobody saw anything wait.
        if (wasHidden)
        {
            HiddenMs += whole;
            coverMs += whole;
            pictureMs = 0;
            if (TellsHidden && took > milliseconds) Tell(took);
            if (!hidden) NoteCover();
        }
        else
        {
            Seen++;
            if (!disturbed) Longest = Math.Max(Longest, took);
            pictureMs += took;
            if (Graphics.FramesStayed > 0) Repeated++;
            if (Graphics.FramesStayed == 0) (LongestPicture, pictureMs) = (Math.Max(LongestPicture, pictureMs), 0);
            if (took > milliseconds)
            {
                if (disturbed) Disturbed++;
                else Long++;
                Tell(took);
            }
            lately.Enqueue(took);
            if (lately.Count > FramesCompared) lately.Dequeue();
        }
        longDraws.Clear();
        others.Clear();
        notableDraws.Clear();
        longWork.Clear();
        working.Clear();
        (wasHidden, held) = (hidden, Graphics.HeldVariants);
        (paused, compiling) = (GC.GetTotalPauseDuration(), JitInfo.GetCompilationTime(currentThread: true));
        processors = Processors.Now;
        allReads = WaitsOf(WholeProgram).Reads;
        (worked, queued, waited) = (Work, Processors.ThisThreadQueued, WaitsOf(ThisThread));
        (started, allocated, noted) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes(), Time.Real);
    }

    void Tell(double took)
    {
        // Telling of the first frame compiles some too.
        double compiled = (JitInfo.GetCompilationTime(currentThread: true) - compiling).TotalMilliseconds;
        var waits = WaitsOf(ThisThread);
        Bench.Report($"  {MenuNavigator.Instance?.CurrentScreen?.Name}, {Time.UnscaledNow:0.00} s", took,
            $"ms, worked {Work - worked:0}, queued for a processor {Processors.ThisThreadQueued - queued:0}, {Processors.Now - processors}, {waits.Pages - waited.Pages} pages, "
            + $"{waits.Reads - waited.Reads} reads ({WaitsOf(WholeProgram).Reads - allReads} by all threads), "
            + $"lately {lately.Order().ElementAtOrDefault(lately.Count / 2):0}; {(GC.GetTotalAllocatedBytes() - allocated) / 1e6:0.0} MB, "
            + $"{Tidying()}, "
            + $"{compiled:0} ms of compiling C#, "
            + $"{Stopwatch.GetElapsedTime(started, drawing).TotalMilliseconds:0} ms until drawing, {Graphics.Triangles} triangles, "
            + $"{Graphics.HeldVariants - held} shaders more; from {TraceTime(took):0.0000} s of the machine's clock on");
        foreach (string other in others) Console.WriteLine("    " + other);
        foreach (string variant in Variants.Where(known.Add)) Console.WriteLine("    compiled: " + variant);
        foreach (var (own, worker) in longWork)
        {
            string name = worker is Delegate subscriber ? $"{subscriber.Method.DeclaringType}.{subscriber.Method.Name}" : worker.ToString();
            Console.WriteLine($"    worked for {own.Milliseconds:0.0} ms, {own.Bytes / 1000} kB: {name}");
        }
        if (notableDraws.Count > 0) Console.WriteLine("    drawn in some ms: " + string.Join(", ", notableDraws));
        foreach (var (ms, of) in longDraws) Console.WriteLine($"    drawn in {ms:0} ms: {of}");
    }

    // By which "perf sched" and the kernel's traces tell who ran meanwhile.
    static double TraceTime(double took) => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency - took / 1000;

    void NoteCover()
    {
        covers.Add((MenuNavigator.Instance?.CurrentScreen?.Name, coverMs / 1000));
        coverMs = 0;
    }

    string Tidying()
    {
        double took = (GC.GetTotalPauseDuration() - paused).TotalMilliseconds;
        GCMemoryInfo last = GC.GetGCMemoryInfo(GCKind.Any);
        return took == 0 ? "no tidying" : $"{took:0} ms of tidying (generation {last.Generation}, {last.PromotedBytes / 1e6:0.0} MB kept)";
    }

    readonly record struct Spent(long Ticks, long Bytes)
    {
        public double Milliseconds => Stopwatch.GetElapsedTime(0, Ticks).TotalMilliseconds;

        public static Spent operator +(Spent a, Spent b) => new(a.Ticks + b.Ticks, a.Bytes + b.Bytes);
        public static Spent operator -(Spent a, Spent b) => new(a.Ticks - b.Ticks, a.Bytes - b.Bytes);
    }
}
