/*
 * Keeps the one shared record of how the current run ended, for whoever shows or judges the
 * result. Report stores the cause and its detail and then raises Ended; the properties below
 * derive from the cause alone. Clear empties the record for another run.
 */
namespace Vantor.Race;

public enum RaceEndCause
{
    None, FinishLine, TimeLimitExpired, DamageBudgetSpent, BattleKnockoutWin, BattleKnockoutLoss,
    ChaseRivalEscaped, ChaseRoadExhausted, ChaseGoalReached, SessionEnded,
}

/// <summary>Why the current run ended.</summary>
public static class RaceEndReport
{
    /// <summary>
    /// Static state outlives a reset of the game loop, so the subscribers are dropped here along
    /// with the record.
    /// </summary>
    static RaceEndReport() => GameLoop.Resetting += static () =>
    {
        Clear();
        Ended = null;
    };

    public static event Action<RaceEndCause>? Ended;

    public static RaceEndCause Cause { get; set; }
    public static string Detail { get; set; } = "";

    /// <summary>Either makes the player the winner.</summary>
    public static bool Skipped { get; set; }
    public static bool PlaytestWin { get; set; }

    /// <summary>
    /// Wider than LostEarly: a knockout win, a reached chase goal and a closed session are early
    /// ends too, but no losses.
    /// </summary>
    public static bool EndedEarly => Cause is not (RaceEndCause.None or RaceEndCause.FinishLine);

    /// <summary>The run was over before its finish, and not for the player's good.</summary>
    public static bool LostEarly => Cause is RaceEndCause.TimeLimitExpired or RaceEndCause.DamageBudgetSpent
        or RaceEndCause.BattleKnockoutLoss or RaceEndCause.ChaseRivalEscaped or RaceEndCause.ChaseRoadExhausted;

    public static string Headline => Cause switch
    {
        RaceEndCause.FinishLine => "FINISH",
        RaceEndCause.TimeLimitExpired => "OUT OF TIME",
        RaceEndCause.DamageBudgetSpent => "CAR WRECKED",
        RaceEndCause.BattleKnockoutWin => "KNOCKOUT",
        RaceEndCause.BattleKnockoutLoss => "LEFT BEHIND",
        RaceEndCause.ChaseRivalEscaped => "RIVAL ESCAPED",
        RaceEndCause.ChaseRoadExhausted => "OUT OF ROAD",
        RaceEndCause.ChaseGoalReached => "ALL RIVALS CAUGHT",
        RaceEndCause.SessionEnded => "SESSION OVER",
        _ => "",
    };

    /// <summary>An early end may replace the finish line; nothing replaces an early end.</summary>
    public static void Report(RaceEndCause cause, string? detail = null)
    {
        // FinishLine followed by BattleKnockoutLoss passes and raises Ended a second time; in the
        // reverse order the finish line is ignored.
        if (cause == RaceEndCause.None || cause == Cause || EndedEarly) return;
        (Cause, Detail) = (cause, detail ?? "");
        Ended.Raise(cause);
    }

    public static void MarkSkipped() => Skipped = true;

    /// <summary>
    /// Raises nothing and leaves the subscribers of Ended in place.
    /// </summary>
    public static void Clear()
    {
        Cause = RaceEndCause.None;
        Detail = "";
        Skipped = false;
        PlaytestWin = false;
    }
}
