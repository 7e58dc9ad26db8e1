/*
 * Starts a scratch server and game processes of this same program, which come back through the
 * "--as" branches of Run. Without "--drive" both games run at once, and this command passes each
 * one's handle to the other over redirected input and output. With it, DriveInTurn runs them one
 * after the other. Every process is entered in one list, so that the finally block ends them all
 * however the meeting went.
 */
using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>
/// Shows the online side without screens: two game processes, each with a data folder of its own, meet on one scratch ./serve.
/// They name themselves, become friends, publish times and fetch each other's ghosts. With "--drive" they go through the record
/// screens instead: one really drives a stage, and the other races against the ghost of that run.
/// </summary>
public sealed class MeetCommand : ICommand
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    public string Name => "meet";
    public string Purpose => "Lets two game processes meet on a server: names, friendship, times, ghosts.";
    public string Usage => "[--drive [--pictures FOLDER]] [--program SERVER.dll]";

    public int Run(Arguments arguments)
    {
        // Has to be asked before the plain "--as" below, which would otherwise take the driving
        // games too.
        if (arguments.Has("as") && arguments.Has("drive")) return new RecordDriver(arguments).Run();
        if (arguments.Has("as")) return new MeetingDriver(arguments.Get("as", ""), arguments.Get("seconds", 0f)).Run();

        string[] options = ["--data", Path.Combine(Folders.Persistent, "meeting"), "--port", "0"];
        using Process server = arguments.Get<string>("program", null) is { } program
            ? Start("dotnet", [program, .. options, "--catalogue", Path.Combine(Folders.Built, Online.Catalogue.BuiltFile)])
            : Start("bash", [Path.Combine(Folders.Root, "serve"), .. options]);
        List<Process> running = [server];
        try
        {
            string address = server.StandardOutput.ReadLine() ?? throw new UsageException("The server did not start.");
            if (arguments.Has("drive")) return DriveInTurn(address, arguments, running) ? 0 : 1;
            Process[] games = [StartGame("Ann", "--seconds", "71.3"), StartGame("Bob", "--seconds", "68.9")];
            running.AddRange(games);
            // Both games get the address before either handle is awaited, so they start up side by
            // side.
            foreach (Process game in games) game.StandardInput.WriteLine(address);
            string[] handles = Array.ConvertAll(games, game => game.StandardOutput.ReadLine());
            // Crosswise: Ann is told Bob's handle, and Bob hers.
            games[0].StandardInput.WriteLine(handles[1]);
            games[1].StandardInput.WriteLine(handles[0]);

            // Each game has to end in time and with exit code 0; the first that does not settles
            // the matter.
            bool met = games.All(game => game.WaitForExit(Patience) && game.ExitCode == 0);
            // What the games print after their handles is shown only if both succeeded.
            if (met) Array.ForEach(games, game => Console.Write(game.StandardOutput.ReadToEnd()));
            return met ? 0 : 1;
        }
        finally
        {
            running.ForEach(process => process.Kill(entireProcessTree: true));
            server.WaitForExit();
        }
    }

    static bool DriveInTurn(string address, Arguments arguments, List<Process> running)
    {
        string notes = Path.Combine(Folders.Persistent, "first run");
        string[] pictures = arguments.Get<string>("pictures", null) is { } folder ? ["--pictures", folder] : [];
        // TrueForAll goes in order and stops at the first failure, so Bob starts only after Ann
        // has ended well. Both are given the same notes path.
        return Array.TrueForAll(["Ann", "Bob"], name =>
        {
            Process game = StartGame(name, ["--drive", "--notes", notes, .. pictures]);
            // Entered in the caller's list, whose finally block then ends this game too if
            // something throws.
            running.Add(game);
            game.StandardInput.WriteLine(address);
            // Returns only when the game has closed its output, so all of it is printed before the
            // exit code is looked at.
            Console.Write(game.StandardOutput.ReadToEnd());
            return game.WaitForExit(Patience) && game.ExitCode == 0;
        });
    }

    static Process StartGame(string name, params string[] options) =>
        Start("dotnet", [typeof(MeetCommand).Assembly.Location, "meet", "--as", name, .. options]);

    static Process Start(string program, string[] arguments) =>
        Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardInput = true, RedirectStandardOutput = true });
}
