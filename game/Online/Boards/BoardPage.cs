namespace Vantor.Online;

/// <summary>Rows of a board in their order, without blocked drivers, whose places still count.</summary>
public sealed class BoardPage
{
    public BoardPage(IEnumerable<LeaderboardRow> rows, Func<LeaderboardRow, bool>? isHidden = null)
    {
        LeaderboardRow[] all = [.. rows.OrderBy(row => row.pos)];
        Total = all.Select(row => row.total).DefaultIfEmpty().Max();
        int run = Math.Min(all.Length, 1);
        while (run < all.Length && all[run].pos <= all[run - 1].pos + 1) run++;
        LastRunPosition = run > 0 ? all[run - 1].pos : 0;
        Rows = [.. all.Where(row => isHidden?.Invoke(row) != true)];
        GapIndex = Rows.FindIndex(row => row.pos > LastRunPosition);
        Mine = Rows.LastOrDefault(row => row.is_me);
    }

    public List<LeaderboardRow> Rows { get; }
    public LeaderboardRow? Mine { get; }
    public long Total { get; }

    /// <summary>Down to here no place is missing, though a blocked driver may stand on it.</summary>
    public long LastRunPosition { get; }

    /// <summary>The first row below a stretch of the board that is missing; -1 when there is none.</summary>
    public int GapIndex { get; }

    public int RunCount => GapIndex >= 0 ? GapIndex : Rows.Count;
}
