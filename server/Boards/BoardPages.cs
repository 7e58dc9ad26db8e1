/*
 * Reads leaderboard rows for a scope and numbers them by rank. Get works out the board and its
 * limits, then takes either a page of an area or the caller's circle of friends, and adds the rows
 * near the caller's own if a window is asked for. The queries share one order, and the rows carry
 * the raw sort in "time_ms" until Get turns drift scores back.
 */
namespace Vantor.Server;

/// <summary>A range of a board, and the rows around the caller's own.</summary>
public static class BoardPages
{
    const int LargestPage = 100, FarthestOffset = 100_000, WidestWindow = 10;

    /// <summary>
    /// Ends in "where", so whoever uses it must go on with a condition.
    /// </summary>
    static readonly FormattableString Records = $"select r.board, r.player from records r where";
    /// <summary>
    /// The player's id settles equal sorts and times, so the order has no ties. Upwards must stay
    /// its exact reverse, and both must match the comparison in Standings.PlaceOf, or ranks and
    /// rows would disagree.
    /// </summary>
    static readonly FormattableString Downwards = $"order by r.sort, r.at, r.player", Upwards =
        $"order by r.sort desc, r.at desc, r.player desc";

    readonly record struct Range(int Offset, int Limit, int Window);

    public static LeaderboardRow[] Get(Call call, string kind)
    {
        (Args args, Player me) = (call.Args, call.Me);
        long board = new Board(kind, args.Text("p_track_id"), args.Has("p_car_id") ? args.Text("p_car_id") : Board.AllCars).Id;
        var range = new Range(
            args.Clamped("p_offset", 0, FarthestOffset), args.Clamped("p_limit", 0, LargestPage),
                args.Clamped("p_window", 0, WidestWindow));
        string scope = args.Text("p_scope");
        LeaderboardRow[] rows = scope switch
        {
            "global" => Of(call, board, Area.World, range),
            "country" => me.country.Length > 0 ? Of(call, board, Area.Country(me.country), range) : [],
            "region" => me.RegionArea.Length > 0 ? Of(call, board, Area.Region(me.RegionArea), range) : [],
            "friends" => AmongFriends(call, board, range),
            _ => throw Refusal.InvalidRequest,
        };
        foreach (LeaderboardRow row in rows)
        {
            (row.scope, row.rank, row.is_me) = (scope, row.pos, row.profile_id == me.id);
            // Drift scores are stored flipped: 250,000 lies in the table as 9,750,000, and is
            // turned back here.
            if (kind == Board.Drift) (row.score, row.time_ms) = (Board.Flip(kind, row.time_ms), 0);
        }
        return rows;
    }

    /// <summary>Their "time_ms" is still the sort.</summary>
    public static LeaderboardRow[] Top(Sql sql, long board, int limit) =>
        Numbered(Rows(sql, $"{Records} r.board = {board} {Downwards} limit {limit}"), 1);

    static LeaderboardRow[] Of(Call call, long board, Area area, Range range)
    {
        Sql sql = call.Sql;
        FormattableString inArea = $"{Records} r.board = {board} {area.Filter}";
        // The offset counts the rows skipped, so offset 20 starts at position 21. A limit of 0
        // asks for the window alone.
        LeaderboardRow[] page = range.Limit == 0
            ? []
            : Numbered(Rows(sql, $"{inArea} {Downwards} limit {range.Limit} offset {range.Offset}"), range.Offset + 1);
        // Without a window or a record of the caller's own there is nothing to centre on, and the
        // total comes from the tallies alone.
        if (range.Window == 0 || Standings.Of(sql, board, call.Me.id) is not { } own)
            return WithTotal(page, Standings.Total(sql, board, area));

        FormattableString place = $"({own.sort}, {own.at}, {own.player})";
        // The upper half runs backwards to get the nearest better rows, and the lower half
        // includes the caller's own, hence one more. A window of 2 gives up to five rows, which
        // Rows puts back in order.
        LeaderboardRow[] around = Rows(sql, $"""
            select * from ({inArea} and (r.sort, r.at, r.player) < {place} {Upwards} limit {range.Window}) above
            union all
            select * from ({inArea} and (r.sort, r.at, r.player) >= {place} {Downwards} limit {range.Window + 1}) onwards
            """);
        (long rank, long total) = Standings.PlaceOf(sql, own, area);
        // Counts back from the known rank: with rank 50 and the own row at index 2, the first row
        // is 48.
        Numbered(around, rank - Array.FindIndex(around, row => row.profile_id == own.player));
        // Page and window may overlap, so a position found in both is kept once. The window may
        // also lie before the page, hence the sorting.
        return WithTotal(page.UnionBy(around, row => row.pos).OrderBy(row => row.pos), total);
    }

    static LeaderboardRow[] AmongFriends(Call call, long board, Range range)
    {
        // Loads the whole circle, so positions and total count among friends, not in the world.
        LeaderboardRow[] all = Numbered(Rows(call.Sql, $"{Records} r.board = {board} and r.player in {Friendships.CircleOf(call.Me)}"), 1);
        // Null without a window or an own record, which leaves just the page below: offset 10 and
        // limit 5 give positions 11 to 15.
        long? own = range.Window > 0 ? Array.Find(all, row => row.profile_id == call.Me.id)?.pos : null;
        return WithTotal(all.Where(row => row.pos > range.Offset && row.pos <= range.Offset + range.Limit
            || own != null && Math.Abs(row.pos - own.Value) <= range.Window), all.Length);
    }

    // The rows are chosen from the index alone, and only then joined to what they show.
    static LeaderboardRow[] Rows(Sql sql, FormattableString chosen) => sql.All<LeaderboardRow>($"""
        select p.handle as username, p.country as country_code, r.car as car_id, r.snapshot as car_snapshot, r.ghost_path,
          r.sort as time_ms, p.id as profile_id, p.badge, p.level
        from ({chosen}) c
        join records r on r.board = c.board and r.player = c.player join players p on p.id = c.player
        {Downwards}
        """);

    /// <summary>
    /// Writes to the rows it is given, so a caller may ignore the result.
    /// </summary>
    static LeaderboardRow[] Numbered(LeaderboardRow[] rows, long first)
    {
        for (int i = 0; i < rows.Length; i++) rows[i].pos = first + i;
        return rows;
    }

    static LeaderboardRow[] WithTotal(IEnumerable<LeaderboardRow> chosen, long total)
    {
        LeaderboardRow[] rows = [.. chosen];
        foreach (LeaderboardRow row in rows) row.total = total;
        return rows;
    }
}
