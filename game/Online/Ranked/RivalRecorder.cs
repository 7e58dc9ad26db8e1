using System.ComponentModel;
using System.Diagnostics;

namespace Vantor.Online;

/// <summary>Another process that drives the ranked rivals' runs for the private server. It ends with the game, and goes on next time.</summary>
public sealed class RivalRecorder : IDisposable
{
    readonly Process process;

    RivalRecorder(Process process) => this.process = process;

    static string Program => Path.Combine(Folders.Root, "artifacts", "bin", "Vantor.Tools", "release", "Vantor.Tools.dll");

    /// <summary>Where the makers' program is missing, ranked has no rivals.</summary>
    public static RivalRecorder? Start(string serverAddress)
    {
        if (!File.Exists(Program)) return null;
        try
        {
            var process = Process.Start(new ProcessStartInfo("dotnet", [Program, "rivals", "record", "--stale"])
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
                CreateNoWindow = true,
            })!;
            process.OutputDataReceived += static (_, _) => { };
            process.BeginOutputReadLine();
            process.PriorityClass = ProcessPriorityClass.BelowNormal;
            // Arguments can be read by others on this computer, and the address holds the server's key.
            process.StandardInput.WriteLine(serverAddress);
            return new RivalRecorder(process);
        }
        catch (Exception exception) when (exception is Win32Exception or InvalidOperationException or IOException)
        {
            Log.Warning($"[Ranked] The rivals' runs cannot be recorded: {exception.Message}");
            return null;
        }
    }

    public void Dispose()
    {
        process.StandardInput.Close();
        process.Dispose();
    }
}
