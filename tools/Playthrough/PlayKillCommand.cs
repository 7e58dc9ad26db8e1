/*
 * Plays seasons on several threads at once and fails if a round of one reports a fault. The
 * threads of Run share one budget of kills; each keeps a KilledSeason until it faults or is over,
 * prints it and begins the next. With --victim it plays a single season on through
 * KilledSeason.PlayOn instead.
 */
using Vantor.Story;

namespace Vantor.Tools;

public sealed class PlayKillCommand : ICommand
{
    static readonly string[] Starts = [null, MapCareerEvents.LowerTurnoutId, "s1.cup.drift_qf", "stage 2", "s1.rival.ren_battle"];

    public string Name => "playkill";
    public string Purpose => "Kills players of the season, and fails if one lost more than the last change.";
    public string Usage => "[--kills 300] [--players 3] [--seed 1] [--from STEP] [--keep FOLDER]";

    public int Run(Arguments arguments)
    {
        string from = arguments.Get<string>("from", null);
        if (arguments.Has("victim")) return KilledSeason.PlayOn(arguments.Get("victim", ""), from);

        if (!arguments.Has("stale") && !ContentCommand.BuildStale()) return 1;
        // Without --keep the seasons lie in the temporary folder that Program deletes after the
        // run.
        string folder = arguments.Get("keep", Path.Combine(Folders.Persistent, "seasons"));
        int kills = arguments.Get("kills", 300), players = arguments.Get("players", 3), seed = arguments.Get("seed", 1);
        int started = 0, left = kills, faults = 0;
        Parallel.For(0, players, new ParallelOptions { MaxDegreeOfParallelism = players }, _ =>
        {
            KilledSeason season = null;
            // Counts down before the test, so 300 kills give exactly 300 rounds over all threads
            // together.
            while (Interlocked.Decrement(ref left) >= 0)
            {
                season ??= Begin(Interlocked.Increment(ref started));
                season.RunRound();
                if (season.Fault != null) Interlocked.Increment(ref faults);
                if (season is { Fault: null, IsOver: false }) continue;
                Console.WriteLine(season);
                season = null;
            }
            if (season != null) Console.WriteLine(season);
        });
        Console.WriteLine($"{kills} kills in {started} seasons, {faults} faults");
        return faults == 0 ? 0 : 1;

        // Seasons 1 to 5 take the five starts in turn and season 6 the first again, unless --from
        // sets one for all.
        KilledSeason Begin(int number) =>
            new(Path.Combine(folder, $"season{number}"), from ?? Starts[(number - 1) % Starts.Length], new Random(seed + number));
    }
}
