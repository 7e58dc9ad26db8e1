using System.ComponentModel;
using System.Diagnostics;
using System.IO;

namespace Vantor.Rendering;

/// <summary>
/// A software driver makes machine code on the one thread that draws, which takes half a minute when it has none yet. So this program
/// runs a few times more, out of sight: each copy makes a share, which the driver keeps on the disk for the game.
/// </summary>
public sealed class WarmupHelpers
{
    const string Option = "warm-up";
    const int Most = 6;

    readonly List<Process> processes = [];
    int done;

    WarmupHelpers()
    {
    }

    public int Done => done;
    public bool AreDone => processes.TrueForAll(process => process.HasExited);

    /// <summary>Null where they would not help.</summary>
    public static WarmupHelpers Start()
    {
        int count = Math.Min(System.Environment.ProcessorCount - 2, Most);
        if (!Graphics.IsSoftware || count < 1) return null;
        var helpers = new WarmupHelpers();
        try
        {
            for (int i = 0; i < count; i++) helpers.processes.Add(helpers.StartOne($"{i}/{count}"));
        }
        catch (Exception exception) when (exception is Win32Exception or InvalidOperationException)
        {
            Log.Warning($"[ShaderWarmup] No help with it: {exception.Message}");
        }
        return helpers;
    }

    /// <summary>In such a copy: does its share, if the command line names one.</summary>
    public static bool Serve(Arguments arguments)
    {
        if (arguments.Get<string>(Option, null)?.Split('/') is not [var place, var count]) return false;
        foreach (var (index, state) in ShaderWarmupSet.Recorded.Index())
        {
            if (index % int.Parse(count) != int.Parse(place)) continue;
            Graphics.Warm(state, isForLater: true);
            Console.WriteLine(index);
        }
        Window.Close();
        return true;
    }

    Process StartOne(string share)
    {
        string host = System.Environment.ProcessPath, program = System.Environment.GetCommandLineArgs()[0];
        bool needsProgram = Path.GetFileNameWithoutExtension(host) == "dotnet";
        string[] line = [$"--{Option}", share];
        var start = new ProcessStartInfo(host, needsProgram ? [program, .. line] : line) { RedirectStandardOutput = true, CreateNoWindow = true };
        // The screen must have the same colours as the game's own window.
        start.Environment["SDL_VIDEO_DRIVER"] = Window.Driver;
        start.Environment["LP_NUM_THREADS"] = "0";
        Process process = Process.Start(start);
        process.OutputDataReceived += (_, output) => Interlocked.Add(ref done, int.TryParse(output.Data, out int _) ? 1 : 0);
        process.BeginOutputReadLine();
        return process;
    }
}
