/*
 * Starts a server and two more processes of this same program, which take the "--as" branch into
 * DuelDriver. They talk in single lines over redirected input and output: the server's address
 * goes to both games, the host's join code to the guest, and a verdict comes back from each. That
 * order has to match what DuelDriver reads and prints. Once the games have ended, Compare reads
 * the files they left in the shared folder, and verdicts and measurements together decide the exit
 * code.
 */
using System.Diagnostics;
using System.Globalization;

namespace Vantor.Tools;

/// <summary>
/// Two game processes race each other through a bad network, on a scratch ./serve. Both must come to the same verdict, or with
/// "--cut" to one each; and it tells how truly each saw the other's car.
/// </summary>
public sealed class DuelCommand : ICommand
{
    const double TrueWithinMetres = 1, TrueShare = 0.95, MostBytesPerSecond = 10_000, FastestCatchUp = 80, LongestPause = 0.2;
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(6);

    public string Name => "duel";
    public string Purpose => "Races two game processes against each other through a bad network.";
    public string Usage =>
        "[--delay 60] [--jitter 25] [--loss 10] [--gap 0] [--cut] [--quick] [--pictures FOLDER] [--program SERVER.dll]   (ms, ms, %, s without the server)";

    public int Run(Arguments arguments)
    {
        if (arguments.Has("as")) return new DuelDriver(arguments).Run();

        string folder = Path.Combine(Folders.Persistent, "duel");
        Directory.CreateDirectory(folder);
        // Port 0 lets the system choose a free one, so the address is known only from the first
        // line that the server prints.
        string[] options = ["--data", Path.Combine(folder, "server"), "--port", "0"];
        using Process server = arguments.Get<string>("program", null) is { } program
            ? Start("dotnet", [program, .. options, "--catalogue", Path.Combine(Folders.Built, Online.Catalogue.BuiltFile)])
            : Start("bash", [Path.Combine(Folders.Root, "serve"), .. options]);
        List<Process> running = [server];
        try
        {
            string address = server.StandardOutput.ReadLine() ?? throw new UsageException("The server did not start.");
            // Only options that were given are handed on, so the defaults for delay, jitter and
            // loss are those in DuelDriver.
            string[] passedOn = [.. new[] { "delay", "jitter", "loss", "gap", "pictures" }.Where(arguments.Has)
                .SelectMany(name => new[] { "--" + name, arguments.Get(name, "") }), .. new[] { "cut", "quick" }.Where(arguments.Has)
                .Select(name => "--" + name)];
            Process host = StartGame("Ann", folder, passedOn), guest = StartGame("Bob", folder, passedOn);
            running.AddRange([host, guest]);
            host.StandardInput.WriteLine(address);
            guest.StandardInput.WriteLine(address);
            // The guest waits for this line before it opens its join popup, so the host's lobby
            // always comes first.
            string code = host.StandardOutput.ReadLine();
            guest.StandardInput.WriteLine(code);
            string[] verdicts = [host.StandardOutput.ReadLine(), guest.StandardOutput.ReadLine()];
            bool ended = host.WaitForExit(Patience) && guest.WaitForExit(Patience);
            Console.WriteLine($"Ann: {verdicts[0]}\nBob: {verdicts[1]}");
            // Only the opening letters count. With "--cut" it is Bob who loses his link, so Ann
            // must have the V and Bob the N. A game that ended without a verdict gives null, which
            // matches no pattern.
            bool agreed = arguments.Has("cut")
                ? verdicts is [['V', ..], ['N', ..]]
                : verdicts is [['V', ..], ['D', 'e', 'f', ..]] or [['D', 'e', 'f', ..], ['V', ..]] or [['D', 'e', 'a', ..], ['D', 'e', 'a', ..]];
            // A single & makes both comparisons run, so the second is printed even when the first
            // has failed.
            bool seenTruly = Compare(folder, "Ann", "Bob") & Compare(folder, "Bob", "Ann");
            // A car that is cut off or put elsewhere, and a game that stands still for a picture, are not seen truly.
            bool wholeRace = !arguments.Has("cut") && !arguments.Has("gap") && !arguments.Has("quick") && !arguments.Has("pictures");
            return ended && agreed && (seenTruly || !wholeRace) ? 0 : 1;
        }
        finally
        {
            foreach (Process process in running.Where(process => !process.HasExited)) process.Kill(entireProcessTree: true);
            server.WaitForExit();
        }
    }

    static Process StartGame(string name, string folder, string[] options) => Start(
        "dotnet", [typeof(DuelCommand).Assembly.Location, "duel", "--as", name, "--notes", Path.Combine(folder, name), .. options]);

    static Process Start(string program, string[] arguments) =>
        Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardInput = true, RedirectStandardOutput = true });

    /// <summary>Sets where one player's game showed the other's car against where that car was at the same moment.</summary>
    static bool Compare(string folder, string watcher, string watched)
    {
        // The same car twice: as its own game noted it, and as the other game showed it. Both
        // files carry times of the race clock, which is what makes them comparable.
        Moment[] truth = Read(Path.Combine(folder, watched + ".own")), shown = Read(Path.Combine(folder, watcher + ".other"));
        List<double> errors = [];
        double largestJump = 0;
        int next = 0;
        for (int i = 1; i < shown.Length; i++)
        {
            while (next < truth.Length && truth[next].Time < shown[i].Time) next++;
            // A moment before the first or after the last true one has no neighbours to
            // interpolate between, so it is left out.
            if (next == 0 || next == truth.Length) continue;
            Moment before = truth[next - 1], after = truth[next];
            // Between truths at 10.00 and 10.04, a moment shown at 10.01 gives a share of 0.25.
            // The lower bound keeps two equal times from dividing by zero.
            double share = (shown[i].Time - before.Time) / Math.Max(after.Time - before.Time, 1e-6);
            errors.Add(Vector3.Distance(shown[i].Position, Vector3.Lerp(before.Position, after.Position, (float)share)));

            // What the car moves in one frame beyond its own speed and some haste to catch up.
            double moved = Vector3.Distance(shown[i].Position, shown[i - 1].Position);
            // In a frame of 0.02 s a car may move 80 * 0.02 = 1.6 m, so a move of 2 m counts as a
            // jump of 0.4 m. Longer pauses are passed over, since the rival is not noted while it
            // is stale.
            if (shown[i].Time - shown[i - 1].Time < LongestPause)
                largestJump = Math.Max(largestJump, moved - FastestCatchUp * shown[i].Frame);
        }
        // Nothing to compare counts as a failure, and the indexing below needs at least one error.
        if (errors.Count == 0) return false;
        errors.Sort();
        // The index is cut down to a whole number: of 11 sorted errors, 0.5 takes number 5 and
        // 0.95 takes number 9, counted from 0.
        double At(double part) => errors[(int)(part * (errors.Count - 1))];
        string[] rates = File.ReadAllText(Path.Combine(folder, watcher + ".rates")).Split(' ');
        double[] bytes = [.. rates.Select(text => double.Parse(text, CultureInfo.InvariantCulture))];
        Console.WriteLine(FormattableString.Invariant(
            $"{watcher} saw {watched} within {At(0.5):F2} m (median), {At(TrueShare):F2} m (95 %), {errors[^1]:F2} m (worst); ")
            + FormattableString.Invariant($"largest jump {largestJump:F2} m; {bytes[0] / 1000:F1} kB/s up, {bytes[1] / 1000:F1} kB/s down"));
        return At(TrueShare) <= TrueWithinMetres && largestJump <= 0 && bytes.Max() < MostBytesPerSecond;
    }

    /// <summary>
    /// Each line holds time, x, y, z and frame length, parted by spaces, as DuelDriver.Write puts
    /// them.
    /// </summary>
    static Moment[] Read(string file) => [.. File.ReadLines(file).Select(line =>
    {
        string[] parts = line.Split(' ');
        float Number(int index) => float.Parse(parts[index], CultureInfo.InvariantCulture);
        return new Moment(double.Parse(parts[0], CultureInfo.InvariantCulture), new Vector3(Number(1), Number(2), Number(3)), Number(4));
    })];

    readonly record struct Moment(double Time, Vector3 Position, double Frame);
}
