/*
 * Books each catch and closes the run. CompleteCatch pays the award, then either finishes the run
 * or brings on the next rival, from the pack if it can and otherwise by a new search. FailRun and
 * FinishSuccessfulRun both call WindDown and then end the race through FinishLineTrigger.
 * ResetScore must run before a new chase, as it clears the totals and lets records be saved again.
 */
namespace Vantor.Race;

// Catches, what they earn, and the ways in which a chase ends.
public sealed partial class ChaseSessionDirector
{
    bool recordsSaved;

    public long TotalScore { get; private set; }
    public long RivalsCaught { get; private set; }
    public long LastAward { get; private set; }
    public bool CareerGoalReached { get; private set; }
    public ChaseFailureCause FailureCause { get; private set; }

    public bool TracksScore => Config is not { IsCareerChase: true };
    public float RewardFactor01 => settings?.RewardFactor(ChaseDistance01) ?? 1f;

    /// <summary>The share of the chase that is behind the player. Each rival is as long as the road that he may take.</summary>
    public float Driven01 => Maths.Clamp01((RivalsCaught + ChaseDistance01) / Math.Max(1, TargetRivalCount));

    /// <summary>What the present rival would earn if it were caught now.</summary>
    public long ProjectedAward => TracksScore ? settings?.AwardForCatch(RivalNumber, ChaseDistance01) ?? 0 : 0;

    public string RecordScope =>
        ChaseRecords.ScopeKey(SelectionState.SelectedTrack, Config?.LoanerCar ?? SelectionState.SelectedCar, SelectionState.RaceReversed);

    public long BestScore => ChaseRecords.BestScore(RecordScope);
    public long MostCaught => ChaseRecords.MostCaught(RecordScope);

    void ResetScore()
    {
        TotalScore = RivalsCaught = LastAward = 0;
        (recordsSaved, CareerGoalReached, FailureCause) = (false, false, ChaseFailureCause.None);
    }

    void CompleteCatch()
    {
        SetRivalPower(1f);
        // Read before RivalNumber goes up, because the award depends on it. By default, rival 3
        // caught at half his road earns 13,000 times 0.55, which is 7,150.
        LastAward = ProjectedAward;
        // Adds no more than the room that is left, so the total stops at the largest long and does
        // not wrap.
        TotalScore += Math.Min(LastAward, long.MaxValue - TotalScore);
        (RivalsCaught, RivalNumber) = (RivalsCaught + 1, RivalNumber + 1);
        // A target of zero never ends the run here, so the chase goes on.
        CareerGoalReached = TargetRivalCount >= 1 && RivalsCaught >= TargetRivalCount;
        // The last one stays in the field, and so rolls out with the player.
        if (CareerGoalReached) parkedCaught.Add(rival);
        else DropBack(rival);
        (rival, passConfirmTimer) = (null!, 0f);
        // Listeners see the new totals, but rival is already null.
        RivalCaught.Raise();
        if (CareerGoalReached)
        {
            FinishSuccessfulRun();
            return;
        }
        (catchDipElapsed, catchDipActive) = (0f, true);
        if (PromoteFromPack()) return;
        // Set before the search, which replaces it with the approach state if a car goes out at
        // once.
        State = ChaseState.TransitionToNextRival;
        SpawnNextRival();
    }

    void FinishSuccessfulRun()
    {
        WindDown();
        State = ChaseState.Results;
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.ChaseGoalReached, $"{TargetRivalCount} OF {TargetRivalCount}");
    }

    void FailRun(ChaseFailureCause cause)
    {
        (FailureCause, State) = (cause, ChaseState.Failed);
        RaceSession.Instance?.FightLog.NoteStageOf(rival.Bot);
        WindDown();
        // Saved before the event, so that listeners read the updated bests.
        SaveRecords();
        RunFailed.Raise();
        FinishLineTrigger.Instance.FinishEarly(
            cause == ChaseFailureCause.RoadExhausted ? RaceEndCause.ChaseRoadExhausted : RaceEndCause.ChaseRivalEscaped,
            TargetRivalCount > 0 ? $"RIVAL {Math.Min(RivalNumber, TargetRivalCount)} OF {TargetRivalCount}" : $"{RivalsCaught:n0} CAUGHT");
    }

    void WindDown()
    {
        // Ends the search for a rival, settles the cars still fading and lets the slow motion run
        // out smoothly.
        SpawnPending = false;
        FinishFades();
        EaseOutOfCatchDip();
    }

    void SaveRecords()
    {
        if (!recordsSaved && TracksScore) ChaseRecords.SaveIfBest(RecordScope, TotalScore, RivalsCaught);
        // Set even when no score is tracked, so later calls do nothing until ResetScore.
        recordsSaved = true;
    }
}
