namespace Vantor.Race;

/// <summary>The score of a drift match: who won which stretch, which one is driven now, and whether it is over.</summary>
public sealed class DriftMatch
{
    readonly DriftBattleStretchRow[] rows;

    public DriftMatch(int stretches, int winsNeeded)
    {
        rows = [.. Enumerable.Range(1, stretches).Select(DriftBattleStretchRow.Open)];
        WinsNeeded = winsNeeded;
    }

    public int WinsNeeded { get; }

    /// <summary>The stretch that is driven now, from 0.</summary>
    public int Stretch { get; private set; }
    public int PlayerWins { get; private set; }
    public int RivalWins { get; private set; }

    /// <summary>Somebody has won the present stretch.</summary>
    public bool IsDecided { get; private set; }
    public bool IsOver { get; private set; }

    /// <summary>A match that ends level is lost.</summary>
    public bool IsWon => PlayerWins >= WinsNeeded || (Stretch >= rows.Length - 1 && IsDecided && PlayerWins > RivalWins);

    public DriftBattleStretchRow Row(int stretch) =>
        stretch >= 0 && stretch < rows.Length ? rows[stretch] : DriftBattleStretchRow.Open(stretch + 1);

    /// <summary>Level points decide nothing. A stretch is decided once, until it is driven again.</summary>
    /// <returns>Whether this decided it.</returns>
    public bool Decide(int you, int them)
    {
        if (IsDecided || you == them) return false;
        bool won = you > them;
        if (won) PlayerWins++;
        else RivalWins++;
        rows[Stretch] = new DriftBattleStretchRow(Stretch + 1, you, Math.Max(them, 0), Decided: true, won);
        IsDecided = true;
        IsOver = Math.Max(PlayerWins, RivalWins) >= WinsNeeded || Stretch >= rows.Length - 1;
        return true;
    }

    /// <summary>The stretch is driven again, and what was decided no longer counts.</summary>
    public void Reopen()
    {
        if (!IsDecided) return;
        if (rows[Stretch].PlayerWon) PlayerWins--;
        else RivalWins--;
        rows[Stretch] = DriftBattleStretchRow.Open(Stretch + 1);
        IsDecided = false;
    }

    public void GoOn()
    {
        Stretch++;
        IsDecided = false;
    }

    /// <summary>The rival cannot go on.</summary>
    public void WinAtOnce()
    {
        PlayerWins = WinsNeeded;
        IsDecided = IsOver = true;
    }
}
