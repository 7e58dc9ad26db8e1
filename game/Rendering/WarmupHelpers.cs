using System.Collections.Concurrent;
using System.ComponentModel;
using System.Diagnostics;

namespace Vantor.Rendering;

/// <summary>
/// A software driver makes machine code on the one thread that draws, which takes half a minute when it has none yet. So this program
/// runs a few times more, out of sight: each copy makes a share, which the driver keeps on the disk for the game.
/// </summary>
public sealed class WarmupHelpers
{
    const string Option = "warm-up", AsideOption = "warm-up-aside", EnginesOwn = "the engine's own", End = "that is all";
    const int Most = 6, MostAside = 4, FewestEach = 2;

    /// <summary>One that hangs must not keep the player waiting. Those aside get no time at all where others take every processor.</summary>
    const double PatienceSeconds = 60, PatienceAside = 12;

    readonly List<Process> processes = [];
    readonly double startedAt = Time.Real;
    double patience;
    Task starting = Task.CompletedTask;
    int done;

    WarmupHelpers()
    {
    }

    /// <summary>Whether copies of this program would serve: the game's do, a test's do not.</summary>
    public static bool CanStart { get => field || Window.IsOpen; set; }

    /// <summary>How many states they were given, and how many of them are done.</summary>
    public int Dealt { get; private set; }
    public int Done => done;
    public bool AreDone =>
        Time.Real - startedAt > patience || (starting.IsCompleted && processes.TrueForAll(process => process.HasExited));

    /// <summary>Deals out what the driver has to know. Where no processor is free for it, they are done at once.</summary>
    /// <param name="states">The copies begin with the first ones while the others are still being described.</param>
    /// <param name="isAside">Something moves in sight meanwhile, which goes first. The states are then read by another thread.</param>
    public static WarmupHelpers Start(IEnumerable<PipelineState> states, int about, bool isAside = false)
    {
        var helpers = new WarmupHelpers();
        int processors = System.Environment.ProcessorCount, free = Math.Max(processors - 2, processors / 2);
        int count = Math.Min(Math.Min(free, isAside ? MostAside : Most), about / FewestEach);
        if (!Graphics.IsSoftware || !CanStart || count < 1) return helpers;
        // Beside a single one the game does as much itself.
        helpers.patience = isAside ? PatienceAside : count > 1 ? PatienceSeconds : 0;
        // That takes longer than a frame.
        if (isAside) helpers.starting = Leisure.Run(() => helpers.StartAll(states, count, AsideOption));
        else helpers.StartAll(states, count, Option);
        return helpers;
    }

    /// <summary>In such a copy, if the command line says that it is one: does what it is told.</summary>
    public static bool Serve(Arguments arguments)
    {
        if (RaceLooksHelper.Serve(arguments)) return true;
        bool isAside = arguments.Has(AsideOption);
        if (!isAside && !arguments.Has(Option)) return false;
        if (isAside) Leisure.TakeWhole();
        using var lines = new BlockingCollection<string>();
        EndWithTheGame(line =>
        {
            if (line == End) lines.CompleteAdding();
            else lines.Add(line);
        });
        foreach (string line in lines.GetConsumingEnumerable())
        {
            if (line == EnginesOwn) Graphics.WarmSmoothing();
            else Graphics.Warm(PipelineState.Parse(line), isForLater: true);
            Console.WriteLine();
        }
        Window.Close();
        return true;
    }

    /// <summary>
    /// In a copy: the game holds its input open, and when it is gone, nobody needs the rest. An orderly end would trip up the compiler at
    /// its work.
    /// </summary>
    internal static void EndWithTheGame(Action<string> hear) => Task.Run(() =>
    {
        while (Console.ReadLine() is { } line) hear(line);
        Process.GetCurrentProcess().Kill();
    });

    /// <summary>Another run of this program, out of sight.</summary>
    /// <param name="isAside">
    /// It makes way for this one before it can see to that itself. Started by <see cref="Leisure.Run"/>, it does so from its first moment.
    /// </param>
    internal static Process StartCopy(string option, bool isAside)
    {
        string host = System.Environment.ProcessPath!, program = System.Environment.GetCommandLineArgs()[0];
        bool needsProgram = Path.GetFileNameWithoutExtension(host) == "dotnet";
        string[] line = needsProgram ? [program, $"--{option}"] : [$"--{option}"];
        var start = new ProcessStartInfo(host, line) { RedirectStandardInput = true, RedirectStandardOutput = true, CreateNoWindow = true };
        // The screen must have the same colours as the game's own window.
        start.Environment["SDL_VIDEO_DRIVER"] = Window.Driver;
        start.Environment["LP_NUM_THREADS"] = "0";
        Process copy = Process.Start(start)!;
        if (isAside) copy.PriorityClass = ProcessPriorityClass.Idle;
        return copy;
    }

    void StartAll(IEnumerable<PipelineState> states, int count, string option)
    {
        try
        {
            // One after another they would halt the picture for long, but only this thread hands its low rank on to them.
            if (option == AsideOption) for (int i = 0; i < count; i++) processes.Add(StartOne(option));
            else StartAtOnce(count, option);
            foreach (string line in states.Select(state => state.ToString()).Prepend(EnginesOwn))
                processes[Dealt++ % count].StandardInput.WriteLine(line);
            processes.ForEach(process => process.StandardInput.WriteLine(End));
        }
        catch (Exception exception) when (exception is AggregateException or Win32Exception or InvalidOperationException or IOException)
        {
            Log.Warning($"[ShaderWarmup] No help with it: {exception.Message}");
            // Their input can't be closed: it still holds the line that one of them did not take.
            processes.ForEach(process => process.Kill());
        }
    }

    void StartAtOnce(int count, string option) => Parallel.For(0, count, _ =>
    {
        Process started = StartOne(option);
        lock (processes) processes.Add(started);
    });

    Process StartOne(string option)
    {
        Process? process = StartCopy(option, isAside: option == AsideOption);
        process.OutputDataReceived += (_, output) => Interlocked.Add(ref done, output.Data == null ? 0 : 1);
        process.BeginOutputReadLine();
        return process;
    }
}
