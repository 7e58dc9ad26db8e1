/*
 * Checks a submitted time or drift score against the catalogue and the caller's ghost, and keeps
 * it only where it beats what the player holds. Time and DriftScore first call BoardOf, which
 * refuses unknown tracks and cars and outdated builds, so later catalogue lookups find their
 * track. Enter then compares by a sort value where lower is better and updates the car's board and
 * the all-cars board together.
 */
namespace Vantor.Server;

/// <summary>Takes times and drift scores: the strictly better for each car, and the player's best of all cars.</summary>
public static class Submissions
{
    public static SubmitReply Time(Call call)
    {
        Board board = BoardOf(call, Board.Time);
        int time = call.Args.Int("p_time_ms");
        if (!GhostFits(call, board, time)) throw call.Unfit("implausible_time");
        return new SubmitReply { accepted = Enter(call, board, time, out int best), verified_time_ms = best };
    }

    public static SubmitReply DriftScore(Call call)
    {
        Board board = BoardOf(call, Board.Drift);
        int score = call.Args.Int("p_score");
        // Metres can be negative, as DailyEvent.Course makes them for a reversed course, so only
        // their size counts. At 5000 metres and 2 points each, 10001 is refused.
        float most = MathF.Abs(call.Catalogue.boards[board.Track].metres) * call.Catalogue.driftPointsPerMetre;
        if (score < 1 || score > Math.Min(most, Board.HighestScore) || GhostPath(call).Length > 0 && !GhostFits(call, board, null))
            throw call.Unfit("implausible_score");
        return new SubmitReply { accepted = Enter(call, board, score, out int best), verified_score = best };
    }

    static string GhostPath(Call call) => call.Args.OptionalText("p_ghost_path");

    static Board BoardOf(Call call, string kind)
    {
        var board = new Board(kind, call.Args.Text("p_track_id"), call.Args.Text("p_car_id"));
        if (!call.Catalogue.boards.ContainsKey(board.Track) || !call.Catalogue.cars.Contains(board.Car))
            throw call.Unfit("unknown_stage");
        // A reset counts only for the kind it dates: with timesAt set, driftsAt 0 and build 50,
        // build 49 is refused a time but not a drift score.
        bool drivenOnOldRoad = call.Catalogue.resets.Any(reset =>
            reset.key == board.Track && (kind == Board.Time ? reset.timesAt : reset.driftsAt) > 0 && call.Build < reset.build);
        return drivenOnOldRoad ? throw new Refusal("stale_epoch") : board;
    }

    static bool GhostFits(Call call, Board board, int? timeMs) =>
        StoredGhost.OfCaller(call, GhostStorage.Ghosts, GhostPath(call)) is { copied: false } ghost
        && ghost.Fits(board.Car, timeMs, call.Catalogue.boards[board.Track]);

    static bool Enter(Call call, Board board, int value, out int best)
    {
        var run = new Standing
        {
            player = call.Me.id,
            sort = Board.Flip(board.Kind, value),
            at = call.Now,
            country = call.Me.country,
            region = call.Me.RegionArea,
            car = board.Car,
            ghost_path = GhostPath(call),
            snapshot = call.Args.Snapshot("p_car_snapshot"),
        };
        Board all = new(board.Kind, board.Track, Board.AllCars);
        Standing[] held = call.Sql.All<Standing>($"select * from records where board in ({board.Id}, {all.Id}) and player = {run.player}");
        Standing? standing = Array.Find(held, row => row.board == board.Id);
        // Set before the early return, so a run that is not accepted still reports the better
        // standing value.
        best = Board.Flip(board.Kind, Math.Min(standing?.sort ?? run.sort, run.sort));
        // Without a standing this compares as false, so a first run goes on. A tie stops here.
        if (standing?.sort <= run.sort) return false;
        Standing? overall = Array.Find(held, row => row.board == all.Id);
        call.Sql.RunAll([.. Improving(board, standing, run), .. Improving(all, overall, run)]);
        return true;
    }

    static IEnumerable<FormattableString> Improving(Board board, Standing? old, Standing run)
    {
        if (old?.sort <= run.sort) return [];
        // Another player may have opened the board already, hence the conflict clause.
        FormattableString[] opening = old != null
            ? []
            : [$"insert into boards values ({board.Id}, {board.Kind}, {board.Track}, {board.Car}) on conflict do nothing"];
        return [.. opening, .. Standings.Replacing(old, run with { board = board.Id })];
    }
}
