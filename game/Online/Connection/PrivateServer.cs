using System.ComponentModel;
using System.Diagnostics;

namespace Vantor.Online;

/// <summary>The server that the game runs for itself on 127.0.0.1. It ends when its input closes, so it never outlives the game.</summary>
public sealed class PrivateServer(string program, string dataFolder) : IDisposable
{
    static readonly TimeSpan LongestStart = TimeSpan.FromSeconds(60), LongestEnd = TimeSpan.FromSeconds(1);

    readonly Lock gate = new();
    Process? process;
    bool disposed;

    /// <summary>A packaged game has it inside its folder, with a runtime of its own; ./play and a plain build make it beside the game.</summary>
    public static string Program => Array.Find(Places, File.Exists) ?? Places[^1];

    static string[] Places =>
    [
        Built("server", OperatingSystem.IsWindows() ? "Vantor.Server.exe" : "Vantor.Server"),
        Built("..", "server", "Vantor.Server.dll"),
        Built("..", "..", "Vantor.Server", "release", "Vantor.Server.dll"),
    ];

    /// <summary>0 when it does not run.</summary>
    public int ProcessId
    {
        get
        {
            lock (gate) return process is { HasExited: false } ? process.Id : 0;
        }
    }

    /// <summary>Gives the address once the server listens, if it does.</summary>
    public Task<ServerAddress?> Start() => Task.Run(async () =>
    {
        try
        {
            string? line = await Launch().ReadLineAsync().WaitAsync(LongestStart);
            return ServerAddress.Parse(line) ?? throw new IOException("it ended before it listened");
        }
        catch (Exception exception) when (exception is IOException or Win32Exception or TimeoutException or InvalidOperationException)
        {
            Log.Warning($"[Server] The private server did not start: {exception.Message}");
            lock (gate) Stop();
            return null;
        }
    });

    public void Dispose()
    {
        lock (gate)
        {
            disposed = true;
            Stop();
        }
    }

    StreamReader Launch()
    {
        if (!File.Exists(program)) throw new FileNotFoundException($"{program} is missing");
        string[] line = ["--private", "--data", dataFolder, "--catalogue", Path.Combine(Folders.Built, Catalogue.BuiltFile)];
        bool needsHost = Path.GetExtension(program) == ".dll";
        string host = System.Environment.ProcessPath is { } own && Path.GetFileNameWithoutExtension(own) == "dotnet" ? own : "dotnet";
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(disposed, this);
            Stop();
            process = Process.Start(new ProcessStartInfo(needsHost ? host : program, needsHost ? [program, .. line] : line)
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
                CreateNoWindow = true,
            })!;
            return process.StandardOutput;
        }
    }

    static string Built(params string[] path) => Path.GetFullPath(Path.Combine([AppContext.BaseDirectory, .. path]));

    void Stop()
    {
        if (process == null) return;
        process.StandardInput.Close();
        // Its folder is only free once it has gone. Its database survives a kill.
        if (!process.WaitForExit(LongestEnd))
        {
            process.Kill();
            process.WaitForExit(LongestEnd);
        }
        process.Dispose();
        process = null;
    }
}
