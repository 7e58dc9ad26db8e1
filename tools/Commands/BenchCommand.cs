/*
 * Builds stale content unless --stale is given, then runs each chosen bench after a reset of the
 * game loop and a new run of the start-up stages.
 */
using Vantor.App;

namespace Vantor.Tools;

/// <summary>Runs the named benches, or all, each in a fresh engine.</summary>
public sealed class BenchCommand : ICommand
{
    public string Name => "bench";
    public string Purpose => "Measures; one line a figure.";
    public string Usage => $"[{string.Join('|', Catalog.All<IBench>().Select(bench => bench.Name).Distinct())}]... [--lowest] [--render-scale 0.5] [--card] [--log]";

    public int Run(Arguments arguments)
    {
        // One name can stand for several benches, and a name given twice runs twice.
        IBench[] benches = arguments.Words.Length == 0 ? Catalog.All<IBench>() : [.. arguments.Words.SelectMany(Catalog.Named<IBench>)];
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = arguments.Has("log") ? LogLevel.Info : LogLevel.Warning;
        foreach (IBench bench in benches)
        {
            GameLoop.Reset();
            Screen.Size = arguments.Get("size", new Int2(540, 1080));
            GameStartup.Stages.Run(() => { });
            // Comes after the start-up stages, so that the options from the command line have the
            // last word before the bench.
            GraphicsOptions.Apply(arguments);
            bench.Run(arguments);
        }
        return 0;
    }
}
