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

    public static Standing Of(Sql sql, long board, string player) =>
        sql.One<Standing>($"select * from records where board = {board} and player = {player}");

    public static Standing[] AllOf(Sql sql, string player) => sql.All<Standing>($"select * from records where player = {player}");

    public static long Total(Sql sql, long board, Area area) =>
        sql.One<long>($"select coalesce(sum(n), 0) from tallies where board = {board} and area = {area.Name}");

    /// <summary>From 1. A tie goes to the earlier.</summary>
    public static long Rank(Sql sql, Standing own, Area area) => sql.One<long>($"""
        select 1 + (select coalesce(sum(n), 0) from tallies where board = {own.board} and area = {area.Name}
          and bucket < {own.sort / BandWidth})
          + (select count(*) from records r where r.board = {own.board} {area.Filter}
             and r.sort >= {own.sort / BandWidth * BandWidth} and r.sort <= {own.sort}
               and (r.sort, r.at, r.player) < ({own.sort}, {own.at}, {own.player}))
        """);

    /// <summary>Either may be null.</summary>
    public static void Replace(Sql sql, Standing old, Standing next)
    {
        if (old != null)
        {
            sql.Run($"delete from records where board = {old.board} and player = {old.player}");
            Tally(sql, old, -1);
        }
        if (next == null) return;
        sql.Run($"""
            insert into records values
            ({next.board}, {next.player}, {next.sort}, {next.at}, {next.country}, {next.region}, {next.car}, {next.ghost_path},
              {next.snapshot})
            """);
        Tally(sql, next, 1);
    }

    public static void RemoveAll(Sql sql, string player) => Array.ForEach(AllOf(sql, player), old => Replace(sql, old, null));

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

    static void Tally(Sql sql, Standing row, int change)
    {
        FormattableString In(string area) => $"({row.board}, {area}, {row.sort / BandWidth}, {change})";
        FormattableString rows = In(Area.World.Name);
        if (row.country.Length > 0) rows = $"{rows}, {In(row.country)}";
        if (row.region.Length > 0) rows = $"{rows}, {In(row.region)}";
        sql.Run($"insert into tallies values {rows} on conflict (board, area, bucket) do update set n = tallies.n + excluded.n");
    }
}
