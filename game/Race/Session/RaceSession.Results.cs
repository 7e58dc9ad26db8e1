/*
 * Decides who has finished and when, and turns that into the result list. While a run is on,
 * DetectRaceFinishes either ends a sprint or battle through ConcludeHeadToHead or notes a rival's
 * time. EndRun follows when the run finishes: it settles the missing times, and FinalizeResults
 * sorts the standings by them and writes the entries. ClearResults has to come before the next
 * run, since FinalizeResults does nothing once the results are final.
 */
using Vantor.Story;

namespace Vantor.Race;

public sealed partial class RaceSession
{
    readonly Dictionary<Entrant, float> finishTimes = [];
    readonly List<ResultEntry> results = [];

    Entrant? forcedWinner;
    RaceLossEntry lossFirst, lossSecond;

    /// <summary>Raised once, and only in a race with opponents.</summary>
    public event Action ResultsFinalized;

    public IReadOnlyList<ResultEntry> Results => results;
    public bool ResultsAreFinal { get; private set; }
    public RaceLossEntry LossFirst => lossFirst;
    public RaceLossEntry LossSecond => lossSecond;

    /// <summary>A rival was first at the line, which ended the race for the player before it.</summary>
    public bool EndedByRival => forcedWinner is { IsPlayer: false };

    static bool IsChase => StoryRaceContext.Active is { IsChase: true };

    void ClearResults()
    {
        finishTimes.Clear();
        results.Clear();
        (forcedWinner, ResultsAreFinal) = (null, false);
        lossFirst = lossSecond = RaceLossEntry.None;
        ResetBattleLossGrace();
    }

    /// <summary>At most one car finishes in a step. A sprint or a battle ends with its winner.</summary>
    void DetectRaceFinishes()
    {
        if (IsChase || TryConcludeKnockout()) return;
        Entrant? finisher = null;
        // Of the cars over the line in one step the furthest is taken: at a target of 3000 m, a
        // car at 3004 m goes before one at 3001 m, which still has no time and can be picked in a
        // later step.
        foreach (Entrant entrant in entrants)
            if (HasJustFinished(entrant) && (finisher == null || entrant.Progress > finisher.Progress)) finisher = entrant;
        if (finisher == null) return;
        if (activeStoryConfig?.Mode is StoryRaceMode.Sprint or StoryRaceMode.Battle)
            ConcludeHeadToHead(finisher, RaceEndCause.FinishLine, null);
        else if (!finisher.IsPlayer) finishTimes[finisher] = RunClock;
    }

    bool HasJustFinished(Entrant entrant) => entrant.Car.IsAlive() && !finishTimes.ContainsKey(entrant)
        && FinishLineTrigger.HasReachedFinish(entrant.Progress, raceTargetDistance);

    public void ConcludeHeadToHead(Entrant winner, RaceEndCause cause, string? detail)
    {
        if (winner == null || forcedWinner != null) return;
        // Winner and time are stored before the run is ended, because EndRun reads both. A later
        // call returns above, so the first winner stands.
        forcedWinner = winner;
        finishTimes[winner] = RunClock;
        FinishLineTrigger.Instance?.FinishEarly(cause, detail);
    }

    void EndRun()
    {
        if (IsChase) return;
        UpdateProgress();
        if ((RaceEndReport.Skipped || RaceEndReport.PlaytestWin) && playerEntrant != null)
        {
            finishTimes.Clear();
            forcedWinner = playerEntrant;
        }
        // TryAdd keeps a time taken at the line. The present clock serves a winner who has none,
        // as after a skip.
        if (forcedWinner != null) finishTimes.TryAdd(forcedWinner, RunClock);
        else TimeLastFinishers();
        FinalizeResults();
    }

    void TimeLastFinishers()
    {
        foreach (Entrant entrant in entrants)
            if (entrant.Bot != null && HasJustFinished(entrant)) finishTimes[entrant] = RunClock;
        bool retired = RaceEndReport.Cause is RaceEndCause.TimeLimitExpired or RaceEndCause.DamageBudgetSpent;
        // The end of the run is itself the player's finish, unless time or damage stopped him.
        // Without a time he sorts behind the cars that have one.
        if (playerEntrant != null && !retired) finishTimes.TryAdd(playerEntrant, RunClock);
    }

    void FinalizeResults()
    {
        if (ResultsAreFinal || !HasOpponents) return;
        SortStandings();
        foreach (Entrant entrant in standings)
        {
            // The lookup leaves 0 for a car without a time, so the time means something only
            // together with the flag.
            bool finished = finishTimes.TryGetValue(entrant, out float time);
            results.Add(new ResultEntry(entrant.Name, entrant.IsPlayer, finished, time, standings[0].Progress - entrant.Progress));
        }
        FightLog.End();
        if (results is [{ IsPlayer: false }, ..]) RaceLossReport.Build(FightLog, activeStoryConfig, out lossFirst, out lossSecond);
        // Set before the event, because StatsRecorder.CountPlace checks it when the event reaches
        // it.
        ResultsAreFinal = true;
        ResultsFinalized.Raise();
    }
}
