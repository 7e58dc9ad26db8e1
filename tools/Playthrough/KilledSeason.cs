using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Vantor.Tools;

/// <summary>
/// A season whose player is another process, which is killed at a random moment. The next one plays on from what lies on the disk.
/// The last commit that a victim reported, or the one that it was writing, must be there each time, and no prize may be paid twice.
/// "payments.txt" lists all that came in. Seasons end with different sums: side work, spins and clean driving pay as they fall out.
/// </summary>
/// <param name="from">The season's first step; null for a new player.</param>
public sealed class KilledSeason(string folder, string from, Random random)
{
    const double LongestLifeSeconds = 15;
    const string PaymentMark = "$ ";

    // How the ledger names what no event pays twice.
    static readonly Regex paidOnlyOnce = new(@"(first win |side star |prize\.).*");

    readonly HashSet<string> paid = [];
    string step;    // the last that was begun
    int livesInStep;

    public int Kills { get; private set; }
    public bool IsOver { get; private set; }
    public string Fault { get; private set; }

    public override string ToString() =>
        $"{Path.GetFileName(folder)}, {Kills} kills: {Fault ?? (IsOver ? "played to its end" : $"came to \"{step}\"")}";

    /// <summary>What the victim runs. It prints where it saves, then each commit's id, each payment and each step's name.</summary>
    public static int PlayOn(string folder, string from)
    {
        Folders.Persistent = folder;
        Log.ConsoleLevel = null;
        SaveCoordinator.WritesBehind = true;    // as in the game's window
        using var log = new LogCapture();
        using var season = new Playthrough(from);
        var saved = Playthrough.Purse;
        SaveCoordinator.Committed += commit =>
        {
            saved = Playthrough.Purse;
            Console.WriteLine(commit.Envelope.commitId);
        };
        List<string> payments = [];
        EconomyLedger.Recorded += entry => payments.Add(PaymentMark + entry);
        season.Newcomer.Moving += () =>
        {
            if (log.Errors is [var error, ..]) throw new PlayException(error);
            SaveCoordinator.Current.Flush(SaveReason.Unspecified);
            if (saved != Playthrough.Purse) throw new PlayException($"{Playthrough.Purse} is not saved, only {saved}");
            payments.ForEach(Console.WriteLine);
            payments.Clear();
        };
        Console.WriteLine(SaveCoordinator.Current.Directory);
        Console.WriteLine(SaveCoordinator.Current.Head.commitId);
        try
        {
            for (season.Enter(); season.CanGoOn; season.PlayNextStep()) Console.WriteLine(season.NextStep);
            return 0;
        }
        catch (PlayException stuck)
        {
            Console.WriteLine(stuck.Message.ReplaceLineEndings(" "));
            return 1;
        }
    }

    /// <summary>One life. Short ones are the more frequent, and they grow longer as long as nobody gets any further.</summary>
    public void RunRound()
    {
        string[] begin = Kills == 0 && from != null ? ["--from", from] : [];
        string[] line = [typeof(KilledSeason).Assembly.Location, "playkill", "--victim", folder, .. begin];
        var start = new ProcessStartInfo("dotnet", line) { RedirectStandardOutput = true };
        start.Environment["TMPDIR"] = Folders.Persistent;    // a killed process cannot tidy up after itself
        using var victim = Process.Start(start);
        string saves = victim.StandardOutput.ReadLine(), first = victim.StandardOutput.ReadLine();
        if (first == null)
        {
            Fault = "the game did not start";
            return;
        }

        double life = LongestLifeSeconds * ++livesInStep * Math.Pow(random.NextDouble(), 2);
        bool ended = victim.WaitForExit(TimeSpan.FromSeconds(life));
        victim.Kill();
        victim.WaitForExit();
        Kills++;

        // Whatever follows the last line's end was cut off.
        string[] lines = [first, .. victim.StandardOutput.ReadToEnd().Split('\n')[..^1]];
        File.AppendAllLines(Path.Combine(folder, "payments.txt"), [$"life {Kills}", .. lines[1..].Where(text => !IsCommit(text))]);
        string reported = lines.Last(IsCommit);
        string reached = lines.LastOrDefault(text => !IsCommit(text) && !IsPayment(text)) ?? step;
        if (reached != step) livesInStep = 0;
        step = reached;
        IsOver = ended && victim.ExitCode == 0;
        PlayerSaveEnvelope found = SaveRecovery.Inspect(saves).Chosen?.Envelope;
        if (ended && !IsOver) Fault = $"stuck: {step}";
        else if (lines.Where(IsPayment).Select(line => paidOnlyOnce.Match(line).Value).FirstOrDefault(what => what != "" && !paid.Add(what)) is { } twice)
            Fault = $"\"{twice}\" was paid twice";
        else if (found?.commitId != reported && found?.parentCommitId != reported) Fault = $"commit {reported} is lost, at \"{step}\"";
    }

    static bool IsPayment(string line) => line.StartsWith(PaymentMark);

    static bool IsCommit(string line) => Guid.TryParseExact(line, "N", out _);
}
