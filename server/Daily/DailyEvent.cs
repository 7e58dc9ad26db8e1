namespace Vantor.Server;

/// <summary>A row of "attempts", with its driver and its present rank when read as part of a field.</summary>
public sealed class Attempt
{
    public string id, @event, player, car, snapshot, ghost_path, handle;
    public int best_ms, level, final_rank, rank, elo;
    public bool qualified;
}

/// <summary>One day's race: a row of "events". It is stored when first asked for, and its ranks are fixed once.</summary>
public sealed class DailyEvent
{
    /// <summary>How long after the end a run that began before it may still arrive, and after the start of a server that was off.</summary>
    const long Grace = 15 * Moments.Minute;

    public string id, track, weather;
    public long day;
    public bool reversed, closed;
    public double metres;
    public int total;

    public long EndsAt => (day + 1) * Moments.Day;
    public Catalogue.Course Course => new(track, null, (float)(reversed ? -metres : metres));
    public DailyConditions Conditions => new() { weather = weather, laps = 1 };

    /// <summary>Null when the game has no loop to race.</summary>
    public static DailyEvent? Today(Call call)
    {
        CloseOld(call);
        if (call.Catalogue.dailyCourses is not { Length: > 0 } courses) return null;
        FormattableString today = $"select * from events where day = {call.Today}";
        if (call.Sql.One<DailyEvent>(today) is { } stored) return stored;
        Catalogue.DailyCourse course = courses[call.Today % courses.Length];
        call.Sql.Run($"""
            insert into events (id, day, track, reversed, weather, metres)
            values ({Guid.NewGuid().ToString()}, {call.Today}, {course.track}, {course.reversed}, {course.weather}, {(double)course.metres})
            """);
        return call.Sql.One<DailyEvent>(today);
    }

    public static DailyEvent RequireToday(Call call) => Today(call) ?? throw new Refusal("daily_closed");

    /// <param name="forRun">A run is to be entered, which may have waited for the server to come back.</param>
    public static DailyEvent ById(Call call, string id, bool forRun = false)
    {
        CloseOld(call, forRun);
        return call.Sql.Only<DailyEvent>($"select * from events where id = {id}");
    }

    public Attempt? AttemptOf(Call call) => call.Sql.One<Attempt>($"select * from attempts where event = {id} and player = {call.Me.id}");

    public int Finishers(Sql sql) => closed ? total : sql.Count($"attempts where event = {id} and best_ms > 0");

    /// <summary>Those who finished and match the condition on "rank" or "player", best first.</summary>
    public Attempt[] Field(Sql sql, FormattableString condition) => sql.All<Attempt>($"""
        select a.*, f.rank, p.handle, p.elo, p.qualified
        from (select * from {Ranking} ranked where {condition}) f join attempts a on a.id = f.id join players p on p.id = a.player
        order by f.rank
        """);

    /// <summary>0 without a finish.</summary>
    public int RankOf(Call call) => call.Sql.One<int>($"select rank from {Ranking} ranked where player = {call.Me.id}");

    FormattableString Ranking => closed
        ? (FormattableString)$"(select id, player, final_rank as rank from attempts where event = {id} and final_rank > 0)"
        : $"(select id, player, row_number() over (order by best_ms, at, id) as rank from attempts where event = {id} and best_ms > 0)";

    static void CloseOld(Call call, bool forRun = false)
    {
        long open = Moments.DayOf(call.Now - Grace);
        ReopenFrom(open, call.Sql);
        // A private server's runs all come from the game that started it, so its results need not wait.
        bool hasJustStarted = call.Now < call.Backend.Since + Grace;
        if (hasJustStarted && (forRun || !call.Backend.IsPrivate)) return;
        foreach (DailyEvent over in call.Sql.All<DailyEvent>($"select * from events where closed = 0 and day < {open}"))
        {
            int finishers =
                call.Sql.Run($"update attempts set final_rank = ranked.rank from {over.Ranking} ranked where ranked.id = attempts.id");
            call.Sql.Run($"update events set closed = 1, total = {finishers} where id = {over.id}");
        }
    }

    /// <summary>Undoes what a clock that ran ahead has closed. A prize paid by then is not paid twice: it keeps its transaction.</summary>
    static void ReopenFrom(long day, Sql sql)
    {
        FormattableString early = $"closed = 1 and day >= {day}";
        if (!sql.Any($"events where {early}")) return;
        sql.Run($"update attempts set final_rank = 0 where event in (select id from events where {early})");
        sql.Run($"update events set closed = 0, total = 0 where {early}");
    }
}
