namespace Vantor.Online;

/// <summary>Rows of a board in their order, without blocked drivers.</summary>
public sealed class BoardPage
{
    public BoardPage(IEnumerable<LeaderboardRow> rows)
    {
        Rows = [.. rows.OrderBy(row => row.pos)];
        Mine = Rows.LastOrDefault(row => row.is_me);
        Total = Rows.Select(row => row.total).DefaultIfEmpty().Max();
        GapIndex = Enumerable.Range(0, Rows.Count).FirstOrDefault(i => i > 0 && Rows[i - 1].pos + 1 < Rows[i].pos, -1);
    }

    public List<LeaderboardRow> Rows { get; }
    public LeaderboardRow Mine { get; }
    public long Total { get; }

    /// <summary>The first row that does not follow on from the one before it; -1 when all do.</summary>
    public int GapIndex { get; }

    public int RunCount => GapIndex >= 0 ? GapIndex : Rows.Count;
}
