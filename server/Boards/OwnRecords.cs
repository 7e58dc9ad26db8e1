/*
 * Lists, ranks and deletes what the calling player has entered on the boards. The queries build on
 * one shared fragment that joins the player's records to their boards. Per-car lists leave out the
 * boards for all cars, while the best records use those boards alone. Deleting goes through
 * Standings, which keeps the tallies in step.
 */
namespace Vantor.Server;

/// <summary>The caller's records across all boards.</summary>
public static class OwnRecords
{
    const int MostBest = 10, TopShown = 3;

    public static MyTimeRow[] Times(Call call) =>
        call.Sql.All<MyTimeRow>($"select b.track as track_id, b.car as car_id, r.sort as time_ms from {PerCar(call, Board.Time)}");

    /// <summary>
    /// Undoes Board.Flip within the query: a sort of 9,750,000 gives a score of 250,000.
    /// </summary>
    public static MyDriftScoreRow[] DriftScores(Call call) => call.Sql.All<MyDriftScoreRow>(
        $"select b.track as track_id, b.car as car_id, {Board.HighestScore} - r.sort as score from {PerCar(call, Board.Drift)}");

    /// <summary>Best rank first, then the larger board.</summary>
    public static BestRecord[] Best(Call call)
    {
        int limit = call.Args.Clamped("p_limit", 0, MostBest);
        // The limit comes last, since a rank must be known on each board before the best can be
        // chosen. First of 500 comes before first of 20, and the track settles what is still
        // equal.
        BestRecord[] best =
        [
            .. BoardsOf(call).Where(board => board.Car == Board.AllCars).Select(board => StandingOn(call, board))
                .OrderBy(record => record.rank).ThenByDescending(record => record.total).ThenBy(record => record.track_id).Take(limit),
        ];
        foreach (BestRecord record in best)
        {
            var board = new Board(record.kind!, record.track_id!, Board.AllCars);
            // Top leaves the raw sort in "time_ms", so the value must be flipped back here.
            record.top = Array.ConvertAll(BoardPages.Top(call.Sql, board.Id, TopShown), row => new BestRecordRow
            {
                rank = row.pos,
                username = Friendships.NameOnBoard(call, row.profile_id!, row.username),
                car_id = row.car_id,
                value = Board.Flip(board.Kind, row.time_ms),
                is_me = row.profile_id == call.Me.id,
            });
        }
        return best;
    }

    /// <summary>Returns how many cars' records went.</summary>
    public static int Delete(Call call, string kind)
    {
        string? track = call.Args.Has("p_track_id") ? call.Args.Text("p_track_id") : null;
        // Without a track, each board's track is compared with itself and so passes. The boards
        // for all cars are taken too, or the deleted times would still stand there.
        Board[] boards = [.. BoardsOf(call).Where(board => board.Kind == kind && board.Track == (track ?? board.Track))];
        foreach (Board board in boards) Standings.Remove(call.Sql, Standings.Known(call.Sql, board.Id, call.Me.id));
        // With records in two cars on one track, three boards are cleared but 2 is returned.
        return boards.Count(board => board.Car != Board.AllCars);
    }

    /// <summary>
    /// Ends inside a "where" clause, so callers can narrow it with "and".
    /// </summary>
    static FormattableString Entered(Call call) => $"records r join boards b on b.id = r.board where r.player = {call.Me.id}";

    static FormattableString PerCar(Call call, string kind) => $"{Entered(call)} and b.kind = {kind} and b.car <> {Board.AllCars}";

    static IEnumerable<Board> BoardsOf(Call call) => call.Sql.All<(string Kind, string Track, string Car)>(
        $"select b.kind, b.track, b.car from {Entered(call)}").Select(row => new Board(row.Kind, row.Track, row.Car));

    static BestRecord StandingOn(Call call, Board board)
    {
        // Known fits here because the board was found through the caller's own records.
        Standing own = Standings.Known(call.Sql, board.Id, call.Me.id);
        (long rank, long total) = Standings.PlaceOf(call.Sql, own, Area.World);
        return new BestRecord
        {
            kind = board.Kind,
            track_id = board.Track,
            rank = rank,
            value = Board.Flip(board.Kind, own.sort),
            total = total,
            car_id = own.car,
        };
    }
}
