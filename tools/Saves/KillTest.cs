using System.Diagnostics;
using Vantor.Save;

namespace Vantor.Tools;

/// <summary>
/// Lets another process commit as fast as it can, kills it at a random moment, and checks that the next start finds
/// the last commit that it reported or the one that it was writing, whole. The next victim starts from the files as they fell.
/// </summary>
public sealed class KillTest(string folder)
{
    const int Ballast = 600;    // rows, so that a file takes several writes
    const double LongestLifeMilliseconds = 12;

    /// <summary>How often each way of loading was needed.</summary>
    public Dictionary<SaveLoadStatus, int> Loads { get; } = [];

    public List<string> Faults { get; } = [];

    /// <summary>What the victim runs: it prints each number once that is committed.</summary>
    public static void WriteForEver(string folder)
    {
        Log.ConsoleLevel = null;
        using var sandbox = SaveCoordinator.UseForTesting(SaveCoordinator.OpenActive(folder, "victim"));
        while (SaveCoordinator.TransactDurable(SaveReason.Debug, Advance)) Console.WriteLine(SaveCoordinator.Data.story.cash);
    }

    public void RunRound()
    {
        int reported = KillVictim();

        // Only looked at: mending the folder is left to the next victim.
        var plan = SaveRecovery.Inspect(folder);
        Loads[plan.Status] = Loads.GetValueOrDefault(plan.Status) + 1;
        if (FaultOf(plan, reported) is { } fault) Faults.Add($"after commit {reported}, {plan.Status}: {fault}");
    }

    /// <summary>Writes the next number into three sections, so that a mixture of two commits would show.</summary>
    static bool Advance()
    {
        var data = SaveCoordinator.Data;
        int number = data.club.gold = ++data.story.cash;
        data.records.drift =
            [.. Enumerable.Range(0, Ballast).Select(_ => new DriftRecord { trackKey = $"{Guid.NewGuid()}", score = number })];
        SaveCoordinator.RequestCommit(SaveReason.Debug);
        return true;
    }

    static string FaultOf(SaveLoadPlan plan, int reported)
    {
        if (reported == 0) return "the victim never committed";
        if (plan.Chosen?.Data is not { } data) return "nothing could be loaded";
        int number = data.story.cash;
        if (number != reported && number != reported + 1) return $"commit {number} was loaded";
        bool whole = data.club.gold == number && data.records.drift.Count(row => row.score == number) == Ballast;
        return whole ? null : "the sections are of different commits";
    }

    /// <summary>Returns the last number that it reported.</summary>
    int KillVictim()
    {
        var start = new ProcessStartInfo("dotnet", [typeof(KillTest).Assembly.Location, "savekill", "--victim", folder])
        {
            RedirectStandardOutput = true,
        };
        using var victim = Process.Start(start);
        string output = victim.StandardOutput.ReadLine() + "\n";

        // Sleeping is too coarse to reach every step of a commit.
        double life = Random.Shared.NextDouble() * LongestLifeMilliseconds;
        for (var clock = Stopwatch.StartNew(); clock.Elapsed.TotalMilliseconds < life;) Thread.Yield();
        victim.Kill();
        victim.WaitForExit();

        string[] lines = (output + victim.StandardOutput.ReadToEnd()).Split('\n');
        return int.TryParse(lines[^2], out int number) ? number : 0;
    }
}
