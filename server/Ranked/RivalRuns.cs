/*
 * Keeps the recorded runs that players race against, one for each route, version and bot. Current
 * supplies them to the choice of a rival and to the first rating. Register checks a recorder's
 * ghost and stores or replaces a run, List shows the stored runs, and Delete removes those that no
 * recent open match uses. List and Delete both rely on InUse for that.
 */
namespace Vantor.Server;

/// <summary>A row of "rival_runs".</summary>
public sealed class RivalRun
{
    public string id, bot, name, route, ghost_path, recorder;
    public int version, elo, time_ms;
    public long at;
}

/// <summary>The recorded runs that ranked matches are made of. Only recorders add or remove them.</summary>
public static class RivalRuns
{
    /// <summary>
    /// Raising it hides older runs from Current and makes Register refuse them, but List still
    /// shows them.
    /// </summary>
    public const int Version = 3;
    const int MostDeletedAtOnce = 500;

    /// <summary>
    /// The database filters by version, and memory by route, because the ranked routes stand in the
    /// catalogue.
    /// </summary>
    public static IEnumerable<RivalRun> Current(Call call) =>
        call.Sql.All<RivalRun>($"select * from rival_runs where version = {Version}")
            .Where(run => call.Catalogue.rankedRoutes.ContainsKey(run.route));

    /// <summary>Replaces that identity's run on the route. Its name and rating come from the roster.</summary>
    public static string? Register(Call call)
    {
        RequireRecorder(call);
        Args args = call.Args;
        string route = args.Text("p_route_id"), key = args.Text("p_bot_key"), path = args.OptionalText("p_ghost_path");
        int time = args.Int("p_finish_time_ms");
        if (args.Int("p_compatibility_version") != Version || !call.Catalogue.rankedRoutes.TryGetValue(route, out float metres))
            throw new Refusal("ranked_route_or_version_invalid");
        // An unknown identity, a ghost that is not the caller's and one that does not fit the time
        // or route get the same answer.
        if (Array.Find(call.Catalogue.rivals, rival => rival.key == key) is not { } identity
            || StoredGhost.OfCaller(call, GhostStorage.Ghosts, path) is not { } ghost || !ghost.Fits(ghost.car, time, new(route, null, metres)))
            throw new Refusal("ranked_bot_run_outlier");

        // Takes the ghost out of the recorder's name. The check above needs it to be theirs, so
        // this comes after.
        call.Sql.Run($"update objects set player = null where bucket = {GhostStorage.Ghosts} and path = {path}");
        // A replaced run keeps its old id, and that one is returned, not the new Guid. Matches
        // that refer to the run therefore still find it.
        return call.Sql.One<string>($"""
            insert into rival_runs values
            ({Guid.NewGuid().ToString()}, {key}, {identity.name}, {route}, {Version}, {identity.elo}, {time}, {path}, {call.Me.id},
              {call.Now})
            on conflict (route, version, bot) do update set name = excluded.name, elo = excluded.elo, time_ms = excluded.time_ms,
              ghost_path = excluded.ghost_path, recorder = excluded.recorder, at = excluded.at
            returning id
            """);
    }

    public static RankedBotRunInventory List(Call call)
    {
        // Others get an empty list and no error, with authorized left unset.
        if (!IsRecorder(call)) return new RankedBotRunInventory { runs = [] };
        HashSet<string> inUse = InUse(call);
        return new RankedBotRunInventory
        {
            authorized = true,
            runs = Array.ConvertAll(call.Sql.All<RivalRun>($"select * from rival_runs order by route, elo"), run => new RankedBotRunInfo
            {
                id = run.id,
                bot_key = run.bot,
                bot_name = run.name,
                route_id = run.route,
                assigned_elo = run.elo,
                finish_time_ms = run.time_ms,
                compatibility_version = run.version,
                ghost_path = run.ghost_path,
                created_at = Moments.Instant(run.at),
                owned = run.recorder == call.Me.id,
                referenced = inUse.Contains(run.id),
            }),
        };
    }

    public static RankedBotDeleteResult Delete(Call call)
    {
        RequireRecorder(call);
        string[] ids = Array.ConvertAll(call.Args.Texts("p_run_ids", MostDeletedAtOnce), id => id.ToLowerInvariant());
        // Intersect and Except also drop duplicates: for a, a, b with b in use, a is deleted once
        // and b is reported as blocked. An unknown id adds no path.
        string[] blocked = [.. ids.Intersect(InUse(call))];
        return new RankedBotDeleteResult
        {
            deleted_paths = [.. ids.Except(blocked)
                .SelectMany(id => call.Sql.All<string>($"delete from rival_runs where id = {id} returning ghost_path"))],
            blocked_ids = blocked,
        };
    }

    static bool IsRecorder(Call call) => call.Backend.IsPrivate || call.Me.recorder;

    static void RequireRecorder(Call call)
    {
        if (!IsRecorder(call)) throw new Refusal("ranked_bot_recorder_required");
    }

    /// <summary>
    /// After a day an open match no longer holds its run, though its result may still come: the
    /// match has its own copy of the rival's time.
    /// </summary>
    static HashSet<string> InUse(Call call) =>
        [.. call.Sql.All<string>(
            $"select rival_run from matches where state in ({Match.Created}, {Match.Started}) and at > {call.Now - Moments.Day}")];
}
