/*
 * Takes a player through the day's race: Prepare gives the one attempt for the day, Start
 * registers a run under it, and Submit stores that run's time and answers with the player's place
 * in the field. Start and Submit both go through Locate, which ties the request to the caller's
 * own attempt and its event. Runs must be started before they are submitted. Repeated calls are
 * answered from the stored rows, so a game that lost a reply can send again.
 */
using System.Globalization;

namespace Vantor.Server;

/// <summary>
/// Entering the day's race and delivering runs. A run is refused only as "daily_attempt_not_found", "daily_closed" or "invalid_run":
/// after any other code the game would keep it and try again.
/// </summary>
public static class DailyRuns
{
    /// <summary>Each restart is a run, and nobody can start as many in a day.</summary>
    const int RunsPerDay = 10_000;
    const string Tune = "street_tune_v1";

    static Refusal InvalidRun => new("invalid_run");

    public static DailyPrepared Prepare(Call call)
    {
        DailyEvent today = DailyEvent.RequireToday(call);
        string id = Guid.NewGuid().ToString();
        // A second call conflicts with the stored attempt and its new id is dropped, so the
        // attempt is read back by event and player instead of trusting this id.
        call.Sql.Run($"insert into attempts (id, event, player) values ({id}, {today.id}, {call.Me.id}) on conflict do nothing");
        Attempt attempt = today.AttemptOf(call)!;
        return new DailyPrepared
        {
            attempt_id = attempt.id,
            event_id = today.id,
            state = StateOf(call.Sql, attempt),
            track_id = today.track,
            track_stage_id = "",
            reverse_direction = today.reversed,
            conditions = today.Conditions,
            ends_at = Moments.Instant(today.EndsAt),
        };
    }

    /// <summary>May come twice, and late.</summary>
    public static object Start(Call call)
    {
        (Attempt attempt, DailyEvent race, string run) = Locate(call);
        // Comes before the closing check, so repeating a start that was stored succeeds even after
        // the day is over.
        if (call.Sql.Any($"runs where attempt = {attempt.id} and id = {run}")) return true;
        // A time without an offset is read as UTC. A run begun at 23:59 and arriving at 00:05
        // still counts, since the earlier of the two clocks is before the end; from 00:15 the
        // event may be closed and the run is refused.
        if (!DateTimeOffset.TryParse(
            call.Args.OptionalText("p_client_started_at"), CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var began))
            throw InvalidRun;
        // The device's clock is asked only once the server's says that the day is over.
        if (race.closed || Math.Min(call.Now, began.ToUnixTimeMilliseconds()) >= race.EndsAt) throw new Refusal("daily_closed");
        if (call.Sql.Count($"runs where attempt = {attempt.id}") >= RunsPerDay) throw InvalidRun;
        call.Sql.Run($"insert into runs (attempt, id) values ({attempt.id}, {run})");
        return true;
    }

    public static DailyResult Submit(Call call)
    {
        (Attempt attempt, DailyEvent race, string run) = Locate(call);
        // Null means the run was never started, 0 that it has no time yet. A stored time is
        // returned as it is, whatever time the repeat carries.
        int time = call.Sql.One<int?>($"select time_ms from runs where attempt = {attempt.id} and id = {run}") ?? throw InvalidRun;
        // A repeat is answered even after the close, so that its prize is still claimed.
        if (time == 0) time = race.closed ? throw new Refusal("daily_closed") : Record(call, attempt, race, run);

        // The attempt is read again because Record changes the row, not the object that Locate
        // returned.
        int best = race.AttemptOf(call)!.best_ms, rank = race.RankOf(call), total = race.Finishers(call.Sql);
        return new DailyResult
        {
            accepted = true,
            attempt_id = attempt.id,
            run_id = run,
            finish_time_ms = time,
            best_time_ms = best,
            is_best = time == best,
            runs = FinishedRuns(call.Sql, attempt),
            rank = rank,
            total = total,
            percentile = 100f * rank / total,
            neighbors = Array.ConvertAll(race.Field(call.Sql, $"abs(rank - {rank}) <= {DailyViews.Neighbours}"), other => new DailyNeighbor
            {
                rank = other.rank,
                username = other.handle,
                time_ms = other.best_ms,
                car_id = other.car,
                car_snapshot = other.snapshot,
                is_me = other.id == attempt.id,
            }),
        };
    }

    public static int FinishedRuns(Sql sql, Attempt attempt) => sql.Count($"runs where attempt = {attempt.id} and time_ms > 0");

    /// <summary>
    /// A best time outranks everything, so starting another run after a finish leaves the state at
    /// "finished".
    /// </summary>
    public static string StateOf(Sql sql, Attempt attempt) =>
        attempt.best_ms > 0 ? "finished" : sql.Any($"runs where attempt = {attempt.id}") ? "started" : "prepared";

    /// <summary>The caller's own.</summary>
    public static Attempt? NamedAttempt(Call call) =>
        call.Sql.One<Attempt>(
            $"select * from attempts where id = {call.Args.OptionalText("p_attempt_id").ToLowerInvariant()} and player = {call.Me.id}");

    static (Attempt, DailyEvent, string Run) Locate(Call call)
    {
        Attempt attempt = NamedAttempt(call) ?? throw new Refusal("daily_attempt_not_found");
        // Parsing and printing the id gives it one spelling, so the same run sent in capitals
        // still matches its stored row.
        if (!Guid.TryParse(call.Args.OptionalText("p_run_id"), out Guid run)) throw InvalidRun;
        return (attempt, DailyEvent.ById(call, attempt.@event, forRun: true), run.ToString());
    }

    static int Record(Call call, Attempt attempt, DailyEvent race, string run)
    {
        Args args = call.Args;
        int time = args.Int("p_finish_time_ms");
        string path = args.OptionalText("p_ghost_path"), car = args.OptionalText("p_car_id");
        // The ghost is looked up only once tune and car pass. It must be the caller's own
        // recording, match the sent hash and fit the car, the time and the course, whose length is
        // negative when reversed.
        bool sound = args.Object("p_performance_data").OptionalText("performance_standard") == Tune && call.Catalogue.cars.Contains(car)
            && StoredGhost.OfCaller(call, GhostStorage.DailyGhosts, path) is { copied: false } ghost
            && ghost.sha256 == args.OptionalText("p_ghost_sha256") && ghost.Fits(car, time, race.Course);
        if (!sound) throw call.Unfit(InvalidRun.Message);

        call.Sql.Run($"update runs set time_ms = {time} where attempt = {attempt.id} and id = {run}");
        // The run keeps its time in any case, but the attempt changes only for a first or strictly
        // faster one. A tie leaves the older "at", which decides the rank between equal times, and
        // car, snapshot and ghost stay those of the best run.
        call.Sql.Run($"""
            update attempts set best_ms = {time}, at = {call.Now}, car = {car}, snapshot = {args.Snapshot("p_car_snapshot")},
              ghost_path = {path}, level = {args.Clamped("p_player_level", 0, 999)}
            where id = {attempt.id} and (best_ms = 0 or best_ms > {time})
            """);
        return time;
    }
}
