namespace Vantor.Data;

/// <summary>The ranked match being raced, and the player's rating as the screens show it.</summary>
public static class RankedContext
{
    const string NoRating = "-";

    static RankedContext() => GameLoop.Resetting += () =>
    {
        Begin(null);
        SetStatus(0, qualified: false);
    };

    /// <summary>A match as the backend made it. Field names are the wire names.</summary>
    public sealed class Match
    {
        public string match_id;
        public bool is_qualifier;    // sets the first rating, and has no stake
        public string route_id;
        public int compatibility_version;
        public int reserved_elo;    // the rating with the stake held back, where a loss leaves it
        public int elo_stake;
        public int win_elo;
        public string opponent_identity_id;
        public string opponent_name;
        public int opponent_elo;
        public int opponent_finish_time_ms;
        public string ghost_path;
    }

    public static event Action Changed;

    public static Match? Active { get; private set; }
    public static bool HasResult { get; private set; }
    public static bool Won { get; private set; }
    public static int LocalFinishTimeMs { get; private set; }
    public static int ProvisionalDelta { get; private set; }

    /// <summary>Runs ahead of the confirmed rating while a result waits for the backend.</summary>
    public static int DisplayedElo { get; private set; }

    public static int ConfirmedElo { get; private set; }
    public static bool IsQualified { get; private set; }
    public static bool ResultPending { get; private set; }

    /// <summary>The server will never count the run.</summary>
    public static bool Refused { get; private set; }

    public static bool IsActive => Active != null;
    public static string DisplayElo => IsQualified ? $"{DisplayedElo}" : NoRating;
    public static string DisplayRep => IsQualified ? Rep(DisplayedElo) : NoRating;
    public static string DisplayRank => IsQualified ? RankedLadder.NameForElo(DisplayedElo) : "Unrated";

    public static string Rep(int elo) => $"{elo} REP";

    public static void Begin(Match? match)
    {
        Active = match;
        HasResult = Won = ResultPending = Refused = false;
        LocalFinishTimeMs = ProvisionalDelta = 0;
        if (match != null) IsQualified = !match.is_qualifier;
        if (match is { is_qualifier: false }) ConfirmedElo = DisplayedElo = Math.Max(match.reserved_elo, 0);
        Changed?.Invoke();
    }

    public static void FinishLocally(int finishTimeMs)
    {
        if (Active is not { } match || HasResult) return;
        LocalFinishTimeMs = Math.Max(finishTimeMs, 1);
        if (!match.is_qualifier)
        {
            Won = LocalFinishTimeMs < match.opponent_finish_time_ms;
            ProvisionalDelta = Won ? match.win_elo : -match.elo_stake;
            DisplayedElo = Won
                ? Math.Min(match.reserved_elo + match.elo_stake + match.win_elo, RankedLadder.MaximumElo)
                : match.reserved_elo;
        }
        ResultPending = HasResult = true;
        Changed?.Invoke();
    }

    /// <summary>Leaves the player rated, whether or not the match was their qualifier.</summary>
    public static void ConfirmResult(int confirmedElo, int delta, bool won, bool isQualifier)
    {
        IsQualified = HasResult = true;
        ConfirmedElo = DisplayedElo = Math.Max(confirmedElo, 0);
        ProvisionalDelta = delta;
        Won = won;
        ResultPending = false;
        Changed?.Invoke();
    }

    /// <summary>The backend will never take this match's result, so the rating stands as it was.</summary>
    public static void DropResult(string? matchId)
    {
        if (!ResultPending || Active?.match_id != matchId) return;
        (ResultPending, Refused, ProvisionalDelta, DisplayedElo) = (false, true, 0, ConfirmedElo);
        Changed?.Invoke();
    }

    public static void SetStatus(int elo, bool qualified)
    {
        IsQualified = qualified;
        ConfirmedElo = qualified ? Math.Max(elo, 0) : 0;
        if (!ResultPending) DisplayedElo = ConfirmedElo;
        Changed?.Invoke();
    }

    public static void Clear()
    {
        Active = null;
        HasResult = ResultPending = false;
        Changed?.Invoke();
    }
}
