/*
 * Checks the time reported for a started match and settles rating and record with it. Submit
 * answers a repeat from the stored result, refuses ended matches and impossible times, and lets
 * Judge work out the new rating. If the player gains by it, RequireGhost must accept the recording
 * before match and player are written. Measure stands apart and only reports on a ghost.
 */
namespace Vantor.Server;

/// <summary>Settles a match, once. A repeat gets the stored answer.</summary>
public static class RankedResults
{
    const int LongestRunMs = 3_600_000, ClockSlackMs = 5000;

    /// <summary>A result waits in the game while the host's computer is off, be it for a holiday.</summary>
    const long TimeToArrive = 30 * Moments.Day;

    /// <summary>Answers for any ghost, good or bad: an error would hold up the game's outbox.</summary>
    public static object Measure(Call call)
    {
        StoredGhost? ghost = StoredGhost.OfCaller(call, GhostStorage.Ghosts, call.Args.Text("path"));
        return new { valid = ghost is { IsValid: true }, duration_ms = ghost?.duration_ms ?? 0 };
    }

    public static RankedResult Submit(Call call)
    {
        var match = Match.Named(call);
        // Comes before the checks of age, so a repeat is answered however late it is.
        if (match.state == Match.Done)
        {
            RankedResult stored = WireJson.Read<RankedResult>(match.result)!;
            stored.already_processed = true;
            return stored;
        }
        if (match.state == Match.Forfeited) throw new Refusal("ranked_match_forfeited");
        if (match.state != Match.Started || call.Now > match.at + TimeToArrive) throw new Refusal("ranked_match_expired");

        int time = call.Args.Int("p_finish_time_ms");
        // A route that has left the catalogue counts as 0 metres, and then only times of 0 or less
        // are too fast.
        float metres = call.Catalogue.rankedRoutes.GetValueOrDefault(match.route);
        // Nobody can have driven for longer than since the match began.
        long longest = Math.Min(LongestRunMs, call.Now - match.at + ClockSlackMs);
        // For a match started 60 seconds ago, 65,000 ms is the longest time that passes.
        if (time <= 1000 * metres / Trail.FastestCar || time > longest) throw new Refusal("ranked_finish_time_out_of_range");

        RankedResult result = Judge(call, match, time);
        string path = call.Args.OptionalText("p_ghost_path");
        // A qualifier can lose to its rival and still gain a rating by beating others, so the gain
        // is tested too. A plain loss needs no ghost.
        if (result.won || result.elo_delta > 0) RequireGhost(call, path, time, new(match.route, null, metres));
        result.player_run_id = call.Args.OptionalText("p_player_run_id");
        result.released_ghost_paths = StoredGhost.OfCaller(call, GhostStorage.Ghosts, path) == null ? [] : [path];

        // Written once the result is complete, so that a repeat gets the same paths and run id.
        call.Sql.Run($"update matches set state = {Match.Done}, result = {WireJson.Write(result)} where id = {match.id}");
        call.Sql.Run($"""
            update players set elo = {result.confirmed_elo}, qualified = 1,
              wins = wins + {!match.qualifier && result.won}, losses = losses + {!match.qualifier && !result.won}
            where id = {call.Me.id}
            """);
        return result;
    }

    static RankedResult Judge(Call call, Match match, int time)
    {
        bool won = time < match.rival_ms;
        // Start has taken the stake already, so it is added back. From 1000 with stake and win of
        // 50 the player now has 950: a win gives 1050 and a delta of 50, a loss stays at 950 with
        // -50.
        int before = call.Me.elo + match.stake;
        int after = match.qualifier ? Ratings.FirstRating(time, [.. RivalRuns.Current(call).Where(run => run.route == match.route)])
            : won ? Math.Min(before + match.win, Ratings.Highest)
            : call.Me.elo;
        return new() { accepted = true, won = won, is_qualifier = match.qualifier, elo_delta = after - before, confirmed_elo = after };
    }

    static void RequireGhost(Call call, string path, int time, Catalogue.Course course)
    {
        if (path.Length == 0) throw new Refusal("ranked_ghost_required");
        StoredGhost ghost = StoredGhost.OfCaller(call, GhostStorage.Ghosts, path) ?? throw new Refusal("ranked_ghost_owner_mismatch");
        if (ghost.copied || !ghost.Fits(ghost.car, time, course)) throw call.Unfit("ranked_ghost_rejected");
    }
}
