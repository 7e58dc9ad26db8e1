namespace Vantor.Server;

/// <summary>A row of "records".</summary>
public sealed record Standing
{
    public long board, at;
    public int sort;
    public string player, country, region, car, ghost_path, snapshot;
}

/// <summary>
/// The records, and tallies of how many lie in each narrow band of a board, so that a rank is a short sum and a short count
/// however large the board. Only this class changes either.
/// </summary>
public static class Standings
{
    public const int BandWidth = 256;

    public static Standing? Of(Sql sql, long board, string player) =>
        sql.One<Standing>($"select * from records where board = {board} and player = {player}");

    public static Standing Known(Sql sql, long board, string player) =>
        sql.Only<Standing>($"select * from records where board = {board} and player = {player}");

    public static Standing[] AllOf(Sql sql, string player) => sql.All<Standing>($"select * from records where player = {player}");

    public static long Total(Sql sql, long board, Area area) =>
        sql.One<long>($"select coalesce(sum(n), 0) from tallies where board = {board} and area = {area.Name}");

    /// <summary>The rank counts from 1, and a tie goes to the earlier.</summary>
    public static (long Rank, long Total) PlaceOf(Sql sql, Standing own, Area area) => sql.One<(long, long)>($"""
        select 1 + coalesce(sum(case when bucket < {own.sort / BandWidth} then n else 0 end), 0)
          + (select count(*) from records r where r.board = {own.board} {area.Filter}
             and r.sort >= {own.sort / BandWidth * BandWidth} and r.sort <= {own.sort}
               and (r.sort, r.at, r.player) < ({own.sort}, {own.at}, {own.player})),
          coalesce(sum(n), 0)
        from tallies where board = {own.board} and area = {area.Name}
        """);

    public static void Remove(Sql sql, Standing old) => sql.RunAll(
        [$"delete from records where board = {old.board} and player = {old.player}", .. Counting(old.board, TalliesOf(old, -1))]);

    /// <summary>The statements that put one in the place of another, or of none.</summary>
    public static IEnumerable<FormattableString> Replacing(Standing? old, Standing next) =>
    [
        $"""
        insert into records values
        ({next.board}, {next.player}, {next.sort}, {next.at}, {next.country}, {next.region}, {next.car}, {next.ghost_path}, {next.snapshot})
        on conflict (board, player) do update set sort = excluded.sort, at = excluded.at, country = excluded.country,
          region = excluded.region, car = excluded.car, ghost_path = excluded.ghost_path, snapshot = excluded.snapshot
        """,
        .. Counting(next.board, old == null ? TalliesOf(next, 1) : TalliesOf(old, -1).Concat(TalliesOf(next, 1))),
    ];

    public static void RemoveAll(Sql sql, string player) => Array.ForEach(AllOf(sql, player), old => Remove(sql, old));

    /// <summary>Empties the boards of every reset that this database has not seen.</summary>
    public static void ApplyResets(Sql sql, Catalogue catalogue)
    {
        foreach (Catalogue.BoardReset reset in catalogue.resets)
        {
            foreach ((string kind, long at) in new[] { (Board.Time, reset.timesAt), (Board.Drift, reset.driftsAt) })
            {
                if (at <= 0 || sql.Run($"insert into resets values ({kind}, {reset.key}, {at}) on conflict do nothing") == 0) continue;
                FormattableString boards = $"(select id from boards where kind = {kind} and track = {reset.key})";
                sql.Run($"delete from records where board in {boards}");
                sql.Run($"delete from tallies where board in {boards}");
            }
        }
    }

    static IEnumerable<FormattableString> Counting(long board, IEnumerable<(string Area, int Band, int Change)> tallies)
    {
        // In one order for everybody, so that two submissions never wait for each other.
        FormattableString[] changes =
        [
            .. tallies.GroupBy(tally => (tally.Area, tally.Band), tally => tally.Change)
                .Where(tally => tally.Sum() != 0).OrderBy(tally => tally.Key)
                .Select(tally => (FormattableString)$"({board}, {tally.Key.Area}, {tally.Key.Band}, {tally.Sum()})"),
        ];
        if (changes.Length == 0) yield break;
        FormattableString rows = changes.Aggregate((all, row) => $"{all}, {row}");
        yield return $"insert into tallies values {rows} on conflict (board, area, bucket) do update set n = tallies.n + excluded.n";
    }

    static IEnumerable<(string Area, int Band, int Change)> TalliesOf(Standing row, int change)
    {
        int band = row.sort / BandWidth;
        yield return (Area.World.Name, band, change);
        if (row.country.Length > 0) yield return (row.country, band, change);
        if (row.region.Length > 0) yield return (row.region, band, change);
    }
}
