/*
 * Builds the answers for the daily race's screens from events and attempts: status, board, replays
 * and friends. Each entry point first gets its event through DailyEvent, which closes days that
 * are due and may store today's, so even these reads can write to the database. Ranks of an open
 * day are worked out live from best times, while those of a closed day come from final_rank.
 * Status joins today's event, through Current, with an earlier result, through Previous.
 */
namespace Vantor.Server;

/// <summary>What the daily race's screens read.</summary>
public static class DailyViews
{
    /// <summary>
    /// DailyRuns.Submit uses Neighbours too, so changing it also changes the result after a run.
    /// </summary>
    public const int Top = 10, Neighbours = 2;
    const int WeekDays = 7;

    /// <summary>
    /// The order matters: Today closes finished days before LastToShow looks for closed ones.
    /// LastToShow closes nothing itself, so asked first it could miss yesterday's result.
    /// </summary>
    public static DailyStatus Status(Call call) => new()
    {
        server_now = Moments.Instant(call.Now),
        current = DailyEvent.Today(call) is { } today ? Current(call, today) : null,
        previous = LastToShow(call) is { } last ? Previous(call, last) : new DailyPreviousResult { top_ten = [] },
    };

    public static DailyBoard Board(Call call)
    {
        DailyEvent today = DailyEvent.RequireToday(call);
        // Without a finish the rank is 0, so the neighbour condition below matches only ranks 1
        // and 2, which the top ten already holds. At rank 14 the rows are 1 to 10 and 12 to 16.
        int rank = today.RankOf(call), total = today.Finishers(call.Sql);
        // A cutoff is the time of the last driver inside a prize's share: with 30 finishers and 10
        // percent, that of rank 3. With 5 finishers the last rank is 0, no row matches and the
        // bracket is left out.
        return new DailyBoard
        {
            event_id = today.id,
            ends_at = Moments.Instant(today.EndsAt),
            total = total,
            my_rank = rank,
            cutoffs =
            [
                .. from prize in call.Catalogue.dailyPrizes
                   from last in today.Field(call.Sql, $"rank = {DailyPrizes.LastRank(prize, total)}")
                   select new DailyCutoff { bracket = DailyPrizes.BracketOf(prize), rank = last.rank, time_ms = last.best_ms },
            ],
            rows = Array.ConvertAll(today.Field(call.Sql, $"rank <= {Top} or abs(rank - {rank}) <= {Neighbours}"), row => new DailyBoardRow
            {
                rank = row.rank,
                username = Friendships.NameOnBoard(call, row.player, row.handle),
                time_ms = row.best_ms,
                car_id = row.car,
                car_snapshot = row.snapshot,
                level = row.level,
                elo = row.elo,
                rated = row.qualified,
                is_me = row.player == call.Me.id,
            }),
        };
    }

    /// <summary>Of closed days only, since the game keeps it for good.</summary>
    public static DailyReplayManifest Replay(Call call)
    {
        string kind = call.Args.Text("p_kind");
        if (kind is not ("top10" or "personal")) throw Refusal.InvalidRequest;
        // Only a player who finished the race may see its replays, the top ten included.
        if (DailyEvent.ById(call, call.Args.Id("p_event_id")) is not { closed: true } race || race.RankOf(call) is not (> 0 and var rank))
            throw new Refusal("daily_replay_not_earned");

        (int first, int last) = kind == "top10" ? (1, Top) : (rank, rank);
        // Attempts without a ghost are dropped, so the ranks sent may have gaps. A personal replay
        // has at most the caller's own car.
        Attempt[] cars = Array.FindAll(race.Field(call.Sql, $"rank between {first} and {last}"), car => car.ghost_path.Length > 0);
        return cars.Length == 0 ? throw new Refusal("daily_replay_gone") : new DailyReplayManifest
        {
            event_id = race.id,
            track_id = race.track,
            track_stage_id = "",
            reverse_direction = race.reversed,
            kind = kind,
            cars = Array.ConvertAll(cars, car => new DailyReplayCar
            {
                rank = car.rank,
                username = Friendships.NameOnBoard(call, car.player, car.handle),
                finish_time_ms = car.best_ms,
                ghost_path = car.ghost_path,
                car_id = car.car,
                car_snapshot = car.snapshot,
                is_me = car.player == call.Me.id,
            }),
        };
    }

    public static DailyFriendsSnapshot Friends(Call call)
    {
        DailyEvent today = DailyEvent.RequireToday(call);
        FormattableString circle = Friendships.CircleOf(call.Me);
        // An open day has final_rank 0, which would win as the minimum, so it is turned into null
        // first: ranks 4, 0 and 7 give 4, and an open day alone gives 0. If today is day 100, days
        // 94 to 100 count.
        DailyFriendRow[] week = call.Sql.All<DailyFriendRow>($"""
            select p.id, p.handle, count(*) as days, coalesce(min(nullif(a.final_rank, 0)), 0) as best_rank
            from attempts a join events e on e.id = a.event join players p on p.id = a.player
            where a.player in {circle} and a.best_ms > 0 and e.day > {call.Today - WeekDays}
            group by p.id, p.handle order by days desc, p.handle
            """);
        // Today's rows carry the live rank, which the week's query cannot give before the day is
        // closed.
        DailyFriendRow[] now = Array.ConvertAll(today.Field(call.Sql, $"player in {circle}"), row =>
            new DailyFriendRow { id = row.player, handle = row.handle, finish_time_ms = row.best_ms, days = 1, best_rank = row.rank });
        // Marks the row objects themselves, so both arrays returned below show it.
        foreach (DailyFriendRow row in week.Concat(now)) row.is_me = row.id == call.Me.id;
        return new DailyFriendsSnapshot { event_id = today.id, track_id = today.track, today = now, week = week };
    }

    static DailyEventStatus Current(Call call, DailyEvent today)
    {
        // Null until the player has called Prepare for today; the attempt's id and state then stay
        // null and its numbers 0.
        Attempt? attempt = today.AttemptOf(call);
        return new DailyEventStatus
        {
            event_id = today.id,
            event_date = Moments.Date(today.day),
            track_id = today.track,
            track_stage_id = "",
            reverse_direction = today.reversed,
            conditions = today.Conditions,
            starts_at = Moments.Instant(today.EndsAt - Moments.Day),
            ends_at = Moments.Instant(today.EndsAt),
            attempt_id = attempt?.id,
            attempt_state = attempt == null ? null : DailyRuns.StateOf(call.Sql, attempt),
            finish_time_ms = attempt?.best_ms ?? 0,
            runs = attempt == null ? 0 : DailyRuns.FinishedRuns(call.Sql, attempt),
        };
    }

    /// <summary>The newest day whose prize still waits, so that skipping a day loses nothing; else the last closed one.</summary>
    static DailyEvent? LastToShow(Call call) => call.Sql.One<DailyEvent>($"""
        select e.* from attempts a join events e on e.id = a.event
        where a.player = {call.Me.id} and a.final_rank > 0 and a.claimed = 0 order by e.day desc limit 1
        """) ?? call.Sql.One<DailyEvent>($"select * from events where closed = 1 order by day desc limit 1");

    static DailyPreviousResult Previous(Call call, DailyEvent race)
    {
        Attempt? own = race.AttemptOf(call);
        // A player who prepared but never finished has an attempt with rank 0. That counts as not
        // having taken part, gives no prize and an empty bracket, and keeps the percentile from
        // dividing by a total of 0.
        int rank = own?.final_rank ?? 0;
        Catalogue.DailyPrize? prize = DailyPrizes.PrizeFor(call.Catalogue, rank, race.total);
        // The prize shown is worked out by the same PrizeFor as in DailyPrizes.Claim, so the two
        // agree. Rank 5 of 200 gives percentile 2.5, where lower is better.
        return new DailyPreviousResult
        {
            participated = rank > 0,
            event_id = race.id,
            event_date = Moments.Date(race.day),
            track_id = race.track,
            track_stage_id = "",
            reverse_direction = race.reversed,
            finish_time_ms = own?.best_ms ?? 0,
            rank = rank,
            total = race.total,
            percentile = rank > 0 ? 100f * rank / race.total : 0,
            bracket = DailyPrizes.BracketOf(prize),
            silver = prize?.silver ?? 0,
            triple_spins = prize?.tripleSpins ?? 0,
            superspins = prize?.superspins ?? 0,
            attempt_id = own?.id,
            top_ten = Array.ConvertAll(race.Field(call.Sql, $"rank <= {Top}"), row => new DailyLeaderboardRow
            {
                rank = row.rank,
                username = Friendships.NameOnBoard(call, row.player, row.handle),
                time_ms = row.best_ms,
            }),
        };
    }
}
