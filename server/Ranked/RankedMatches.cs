/*
 * Takes a ranked match from its making to its start, and ends the ones that are left. Create
 * chooses a rival, ends the player's open match and stores the new one with its terms. Start takes
 * the stake from the rating; after that RankedResults.Submit settles the match, or Leave or the
 * next Create forfeits it. Match.Named finds a match by its id and its player together, so another
 * player's match counts as not found.
 */
namespace Vantor.Server;

/// <summary>A row of "matches". Its time is that of its making, then of its start.</summary>
public sealed class Match
{
    /// <summary>
    /// Created becomes started in Start or expired in EndOpenMatch; started becomes done in
    /// RankedResults.Submit or forfeited in EndOpenMatch.
    /// </summary>
    public const string Created = "created", Started = "started", Done = "done", Expired = "expired", Forfeited = "forfeited";

    public string id, route, state, result;
    /// <summary>
    /// Copied when the match is made, so a rival's run that is replaced later does not change the
    /// time to beat.
    /// </summary>
    public int rival_ms, stake, win;
    public bool qualifier;
    public long at;

    public static Match Named(Call call) =>
        call.Sql.One<Match>($"select * from matches where id = {call.Args.Text("p_match_id").ToLowerInvariant()} and player = {call.Me.id}")
        ?? throw new Refusal("ranked_match_not_found");
}

/// <summary>Finds a rival's run to race, and takes the stake. A player has one open match at a time.</summary>
public static class RankedMatches
{
    const int Candidates = 5, FewestBenchmarks = 3, MostRecent = 64, MatchesPerWindow = 30;
    const long Window = 10 * Moments.Minute, TimeToStart = 10 * Moments.Minute;

    public static RankedStatus Status(Call call) => new()
    {
        elo = call.Me.elo,
        qualified = call.Me.qualified,
        matches_played = call.Me.wins + call.Me.losses,
        wins = call.Me.wins,
        losses = call.Me.losses,
        route_ids = [.. RivalRuns.Current(call).Select(run => run.route).Distinct().Order()],
    };

    public static object Create(Call call)
    {
        (Sql sql, Player me) = (call.Sql, call.Me);
        // Start renews the time of a match, so it counts from then on. With 30 in the last ten
        // minutes the next is refused.
        if (sql.Count($"matches where player = {me.id} and at > {call.Now - Window}") >= MatchesPerWindow) throw Refusal.RateLimited;
        RivalRun rival = ChooseRival(call, call.Args.Texts("p_recent_opponent_ids", MostRecent));
        EndOpenMatch(sql, me);

        string id = Guid.NewGuid().ToString();
        (int stake, int win) = me.qualified ? Ratings.Terms(me.elo, rival.elo) : (0, 0);
        // The terms are fixed now and applied later. 1000 against 1000 gives a stake of 50 and a
        // win of 50; 30 against 30 stakes only 30, all there is.
        sql.Run($"""
            insert into matches values
            ({id}, {me.id}, {rival.id}, {rival.route}, {rival.time_ms}, {!me.qualified}, {Match.Created}, {stake}, {win}, {call.Now}, '')
            """);
        return new
        {
            match_id = id,
            is_qualifier = !me.qualified,
            route_id = rival.route,
            compatibility_version = RivalRuns.Version,
            reserved_elo = me.elo - stake,
            elo_stake = stake,
            win_elo = win,
            opponent_identity_id = rival.bot,
            opponent_name = rival.name,
            opponent_elo = rival.elo,
            opponent_finish_time_ms = rival.time_ms,
            rival.ghost_path,
        };
    }

    /// <summary>
    /// A repeat takes no second stake: a started match passes both branches and gets the rating
    /// that the first call left.
    /// </summary>
    public static RankedStart Start(Call call)
    {
        var match = Match.Named(call);
        int elo = call.Me.elo;
        if (match.state == Match.Created && call.Now <= match.at + TimeToStart)
        {
            elo -= match.stake;
            // Submit measures the longest possible run from this new time.
            call.Sql.Run($"update matches set state = {Match.Started}, at = {call.Now} where id = {match.id}");
            call.Sql.Run($"update players set elo = {elo} where id = {call.Me.id}");
        }
        else if (match.state != Match.Started) throw new Refusal("ranked_match_expired");
        return new RankedStart { started = true, elo = elo, elo_stake = match.stake, win_elo = match.win };
    }

    /// <summary>Counts the loss at once. Otherwise it shows only with the next match.</summary>
    public static object? Leave(Call call)
    {
        // A match that is only created stays as it is, and can still be started within its ten
        // minutes.
        if (Match.Named(call).state == Match.Started) EndOpenMatch(call.Sql, call.Me);
        return null;
    }

    static RivalRun ChooseRival(Call call, string[] recent)
    {
        RivalRun[][] routes = [.. RivalRuns.Current(call).GroupBy(run => run.route, (_, runs) => runs.ToArray())];
        if (routes.Length == 0) throw new Refusal("ranked_no_compatible_opponents");
        // A qualifier is rated by how many of a route's runs it beats, so the route needs at least
        // three.
        if (!call.Me.qualified) routes = Array.FindAll(routes, runs => runs.Length >= FewestBenchmarks);
        if (routes.Length == 0) throw new Refusal("ranked_no_qualifier_benchmarks");

        RivalRun[] nearest =
            [.. routes[Random.Shared.Next(routes.Length)].OrderBy(run => Math.Abs(run.elo - call.Me.elo)).Take(Candidates)];
        // MaxBy keeps the first of equals, so the shuffle decides among rivals not met lately. If
        // the list is a, b and both are candidates with c, c wins, as its index -1 becomes
        // 4294967295; without c it is b.
        Random.Shared.Shuffle(nearest);
        // The list is newest first; one who is not on it has the highest index of all.
        return nearest.MaxBy(run => (uint)Array.IndexOf(recent, run.bot))!;
    }

    /// <summary>Leaving a started match is a loss; its stake is gone already.</summary>
    static void EndOpenMatch(Sql sql, Player me)
    {
        sql.Run($"update matches set state = {Match.Expired} where player = {me.id} and state = {Match.Created}");
        int left = sql.Run($"update matches set state = {Match.Forfeited} where player = {me.id} and state = {Match.Started}");
        // A qualifier has no stake and leaves no loss behind.
        if (left > 0 && me.qualified) sql.Run($"update players set losses = losses + 1 where id = {me.id}");
    }
}
