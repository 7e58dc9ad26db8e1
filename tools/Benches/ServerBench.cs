/*
 * Runs the leaderboard benchmark of ./serve as a process of its own, then starts a private server
 * and reports how long that took and how much memory it holds after use. The steps build on each
 * other: the start gives the address and key, the sign-up gives the token, and the requests come
 * before memory is read.
 */
using System.Diagnostics;
using Vantor.Online;

namespace Vantor.Tools;

/// <summary>A board of a million drivers on both databases, and what the private server costs the player.</summary>
public sealed class ServerBench : IBench
{
    public string Name => "server";

    public void Run(Arguments arguments)
    {
        var start = new ProcessStartInfo(
            "bash", [Path.Combine(Folders.Root, "scripts", "with-postgres"), Path.Combine(Folders.Root, "serve"), "bench"]);
        using (Process boards = Process.Start(start))
        {
            // An exit code can be read only once the process has ended.
            boards.WaitForExit();
            if (boards.ExitCode != 0) throw new UsageException($"./serve bench ended with {boards.ExitCode}.");
        }

        using var server = new PrivateServer(PrivateServer.Program, Path.Combine(Folders.Persistent, "Server"));
        ServerAddress address = null;
        Bench.Report("server.private.start", Bench.Milliseconds(() => address = server.Start().Result), "ms");
        using var http = new HttpClient { BaseAddress = new Uri(address.Origin), DefaultRequestHeaders = { { "apikey", address.Key } } };
        string Post(string path, string json) => http.PostAsync(path, new StringContent(json)).Result.Content.ReadAsStringAsync().Result;
        // The sign-up itself goes out with the key alone; every later Post carries the token as
        // well.
        http.DefaultRequestHeaders.Authorization =
            new("Bearer", WireJson.Read<SupabaseAuthResponse>(Post("/auth/v1/signup", "{}")).access_token);
        string board = WireJson.Write(new GetLeaderboardsRequest { p_track_id = "", p_scope = "global", p_limit = 100, p_window = 2 });
        // Memory is read after these, so it is that of a server at work and not of one just
        // started.
        for (int i = 0; i < 500; i++) Post("/rest/v1/rpc/get_leaderboards", board);
        using var process = Process.GetProcessById(server.ProcessId);
        Bench.Report("server.private.memory", process.WorkingSet64 / 1e6, "MB");
    }
}
