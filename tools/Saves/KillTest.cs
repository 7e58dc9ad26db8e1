using System.Diagnostics;

namespace Vantor.Tools;

/// <summary>
/// Lets another process commit as fast as it can, kills it at a random moment, and checks that the next start finds
/// the last commit that it reported or the one that it was writing, whole. The next victim starts from the files as they fell.
/// </summary>
/// <param name="uploads">The commits are looked for in a shared folder, as another computer finds them.</param>
public sealed class KillTest(string folder, bool uploads = false)
{
    const int Ballast = 600;    // rows, so that a file takes several writes
    const double LongestLifeMilliseconds = 12;
    const string Player = "victim";

    /// <summary>How often each way of loading was needed.</summary>
    public Dictionary<SaveLoadStatus, int> Loads { get; } = [];

    public List<string> Faults { get; } = [];

    /// <summary>What the victim runs: it prints each number once that is committed, and uploaded if it should be.</summary>
    public static void WriteForEver(string folder, bool uploads)
    {
        Log.ConsoleLevel = null;
        using var sandbox = SaveCoordinator.UseForTesting(SaveCoordinator.OpenActive(folder, Player));
        var provider = new GooglePlayCloudSaveProvider(new PlayGamesSnapshots(Shared(folder, Player), Player));
        provider.SignIn(_ => { });
        var cloud = new CloudSyncCoordinator(SaveCoordinator.Current, provider);
        bool IsUploaded() => cloud.SyncAsync(CloudSyncTrigger.Manual).Result == CloudSyncStatus.Synced;

        while (SaveCoordinator.TransactDurable(SaveReason.Debug, Advance) && (!uploads || IsUploaded()))
            Console.WriteLine(SaveCoordinator.Data.story.cash);
    }

    public void RunRound()
    {
        int reported = KillVictim();
        if (uploads)
        {
            FolderSave[] found = Shared(folder, "another").Open(SavedGameProvider.SlotName);
            string trouble = found.Length == 1 ? FaultOf(SaveSerializer.Decode(found[0].Bytes).Data, reported) : $"{found.Length} saves";
            if (trouble != null) Faults.Add($"after upload {reported}: {trouble}");
            return;
        }

        // Only looked at: mending the folder is left to the next victim.
        var plan = SaveRecovery.Inspect(folder);
        Loads[plan.Status] = Loads.GetValueOrDefault(plan.Status) + 1;
        if (FaultOf(plan.Chosen?.Data, reported) is { } fault) Faults.Add($"after commit {reported}, {plan.Status}: {fault}");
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

    static SaveFolder Shared(string folder, string computer) => new(
        Directory.CreateDirectory(Path.Combine(folder, "shared")).FullName, computer, Path.Combine(folder, computer + " memory"));

    static string FaultOf(PlayerSaveData data, int reported)
    {
        if (reported == 0) return "the victim never committed";
        if (data == null) return "nothing could be loaded";
        int number = data.story.cash;
        if (number != reported && number != reported + 1) return $"commit {number} was loaded";
        bool whole = data.club.gold == number && data.records.drift.Count(row => row.score == number) == Ballast;
        return whole ? null : "the sections are of different commits";
    }

    /// <summary>Returns the last number that it reported.</summary>
    int KillVictim()
    {
        string[] line = [typeof(KillTest).Assembly.Location, "savekill", "--victim", folder, .. uploads ? new[] { "--uploads" } : []];
        var start = new ProcessStartInfo("dotnet", line) { RedirectStandardOutput = true };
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
