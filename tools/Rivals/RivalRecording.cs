/*
 * Drives each pair of ranked rival and closed loop for which the server lists no run of the
 * current compatibility version. Run boots a scripted player, waits until it is online and synced,
 * asks for the inventory until recording is authorized, and hands the missing pairs to the
 * campaign runner. The game moves on only when this code calls player.Frame, which Await and the
 * campaign loop do. No progress is kept here: what is left to drive is worked out afresh from the
 * inventory.
 */
using Vantor.AI;
using Vantor.Online;

namespace Vantor.Tools;

/// <summary>Has every ranked rival drive every loop that the server lacks, and delivers the runs. It starts over where it was stopped.</summary>
static class RivalRecording
{
    const float TimeScale = 8f;
    const double PatienceSeconds = 60;

    /// <summary>
    /// Set by the task that reads the input and polled by the loops of the main thread, hence
    /// volatile.
    /// </summary>
    static volatile bool abandoned;

    /// <summary>Without an address it is read from the input, and the work ends when that closes.</summary>
    public static int Run(string address, int limit)
    {
        if (address == null)
        {
            address = Console.ReadLine();
            // ReadLine blocks, so it gets a thread of its own. Further lines are thrown away, and
            // only the end of the input raises the flag.
            Task.Run(() =>
            {
                while (Console.ReadLine() != null) { }
                abandoned = true;
            });
        }
        if (ServerAddress.Parse(address) == null) throw new UsageException("--server expects the whole address that ./serve printed, in quotes.");
        ScriptedPlayer player = ScriptedPlayer.Boot(new Arguments(["--screen", "Sample", "--save", "late", "--open-held", "--server", address]));
        Await(player, () => OnlineStatus.IsOnline && !SupabaseBootstrap.Instance.IsSyncing && LocalPlayerProfile.Tag > 0, "the server");

        RankedBotRunInventory known = Inventory(player);
        if (!known.authorized) Console.WriteLine($"Waiting for the right to record: ./serve grant '{LocalPlayerProfile.Handle}' recorder");
        while (!known.authorized && !abandoned)
        {
            Thread.Sleep(TimeSpan.FromSeconds(2));
            known = Inventory(player);
        }
        RankedBotCampaignRunner.Entry[] missing = [.. Missing(known).Take(limit)];
        Console.WriteLine($"{known.runs.Length} runs are there, {missing.Length} to drive.");
        if (missing.Length == 0) return 0;

        string told = "";
        RankedBotCampaignRunner.StartCampaign(missing, TimeScale);
        while (RankedBotCampaignRunner.IsRunning && !abandoned)
        {
            player.Frame();
            if (told != RankedBotCampaignRunner.CurrentLabel) Console.WriteLine(told = RankedBotCampaignRunner.CurrentLabel);
        }
        if (abandoned) return 1;
        // The campaign can be over while captures still wait for the server, so frames go on until
        // none is pending.
        Await(player, () => SupabaseBootstrap.Instance.PendingRankedBotCaptureCount == 0, "the uploads");
        return RankedBotCampaignRunner.LastError == "" ? 0 : 1;
    }

    /// <summary>Far apart in rating first, so that the first few runs already make a ladder.</summary>
    static IEnumerable<RankedBotCampaignRunner.Entry> Missing(RankedBotRunInventory known)
    {
        const int steps = 6;
        var there = known.runs.Where(run => run.compatibility_version == SupabaseBootstrap.RankedCompatibilityVersion)
            .Select(run => new RankedBotCampaignRunner.Entry(run.bot_key, run.route_id)).ToHashSet();
        string[] loops = [.. ContentRegistry.Tracks.Where(track => track is { HasWorld: true, IsClosedLoop: true }).Select(track => track.Id)];
        // Sorted by elo, twelve rivals come in the order 0, 6, 1, 7, 2, 8 and so on, since OrderBy
        // keeps equal remainders in place. Each drives all his missing loops before the next one's
        // turn.
        return RankedBotIdentityLibrary.Load().Identities.OrderBy(identity => identity.elo).Index().OrderBy(ranked => ranked.Index % steps)
            .SelectMany(ranked => loops.Select(loop => new RankedBotCampaignRunner.Entry(ranked.Item.key, loop)))
            .Where(entry => !there.Contains(entry));
    }

    static RankedBotRunInventory Inventory(ScriptedPlayer player)
    {
        (RankedBotRunInventory answer, string trouble) = (null, null);
        SupabaseBootstrap.Instance.FetchRankedBotRuns(found => answer = found, error => trouble = error);
        Await(player, () => answer != null || trouble != null, "the runs that are there");
        return answer ?? throw new UsageException(trouble);
    }

    static void Await(ScriptedPlayer player, Func<bool> holds, string what)
    {
        // The condition is tested before the first frame, so one that already holds costs nothing.
        // Patience counts from the start of each wait.
        for (double giveUp = Time.Real + PatienceSeconds; !holds(); Thread.Sleep(2))
        {
            if (abandoned) throw new UsageException("The game has ended.");
            if (Time.Real > giveUp) throw new UsageException($"Waited in vain for {what}.");
            player.Frame();
        }
    }
}
