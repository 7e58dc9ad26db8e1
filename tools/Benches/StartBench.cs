using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>From typing "./play" until the title stands there without its cover and the game has left again, once everything is built.</summary>
public sealed class StartBench : IBench
{
    public string Name => "start";

    public void Run(Arguments arguments)
    {
        Play();
        Bench.Report("start: ./play to the title", Bench.Measure(5, Play, warmUpSeconds: 0).Median, "ms");
    }

    static void Play()
    {
        var start = new ProcessStartInfo("bash", [Path.Combine(Folders.Root, "play"), "--until-title", "--data", Folders.Persistent]);
        start.Environment["SDL_VIDEODRIVER"] = "offscreen";
        using Process game = Process.Start(start);
        game.WaitForExit();
        if (game.ExitCode != 0) throw new UsageException($"./play ended with {game.ExitCode}.");
    }
}
