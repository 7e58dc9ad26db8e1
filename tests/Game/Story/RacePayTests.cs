/*
 * Checks what a race, a drift match, a workshop job, a friend race or a record run pays, and that
 * each pays only when it should. Some tests ask RaceCycle and the settlement formulas directly
 * with a RaceConfig made on the spot. The others bring the career to an event with PlayUpTo, open
 * the attempt with Start, settle it with made-up facts and compare Purse before and after. What
 * the last settlement gave is read from the static StoryRaceContext, so it must be looked at
 * before the next one.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Tests.Story;

public sealed class RacePayTests : CareerTest
{
    const string Sprint = "s1.sprint.race1", Match = "s1.cup.drift_qf";

    static readonly RaceFacts AWin = new() { Seconds = 150, BeatRivals = true };

    /// <summary>
    /// Built from the enum itself, so a new fault point is tested without a change here.
    /// </summary>
    public static TheoryData<SaveFaultPoint> FaultPoints => [.. Enum.GetValues<SaveFaultPoint>()];

    static TrackDefinition Vuzezad => ContentRegistry.GetTrackById("Vuzezad");

    [Fact]
    public void ARaceIsMeasuredByWhatIsDriven()
    {
        TrackStageDefinition Stage(string id, int first, int last) =>
            new() { id = id, startControlPointIndex = first, endControlPointIndex = last, centerlineStart = first, centerlineEnd = last };
        // A closed square with sides of 100. Stages "a" and "b" are one side each; "seam" runs
        // from point 3 over the closing point to point 1, which makes two sides.
        var square = new TrackDefinition
        {
            racedCenterline = [new(0, 0, 0), new(100, 0, 0), new(100, 0, 100), new(0, 0, 100), new(0, 0, 0)],
            stages = [Stage("a", 1, 2), Stage("b", 2, 3), Stage("seam", 3, 1)],
        };
        void Counts(float metres, RaceConfig race) => Assert.Equal(EconomyFormulas.CycleMinutes(metres, 1), RaceCycle.Minutes(race), 4);

        Counts(200, new() { Track = square, TrackStageId = "seam" });
        Counts(200, new() { Track = square, TrackStageId = "a", FinishAtEndOf = "b" });
        // The end of "seam" is the point where "a" starts, and here only "a" itself is counted,
        // not a whole lap.
        Counts(100, new() { Track = square, TrackStageId = "a", FinishAtEndOf = "seam" });
        // Laps do not multiply a single stage; on the full loop in the next line they do, as 3
        // times 400 gives 1200.
        Counts(100, new() { Track = square, TrackStageId = "a", Mode = StoryRaceMode.Battle, BattleLapCount = 3 });
        Counts(1200, new() { Track = square, UseFullLoop = true, Mode = StoryRaceMode.Battle, BattleLapCount = 3 });
        // The length of a job's leg takes the place of the stage length.
        Counts(777, new() { Track = square, TrackStageId = "a", JobLegMetres = 777 });
    }

    [Fact]
    public void ALossPaysItsShareAndAnOverrideScalesEverything()
    {
        var race = new RaceConfig { Track = Vuzezad, IsPlayerCustomRace = true };
        var (whole, part) = (RaceCycle.PayoutParts(race, false, 1, 0, 1), RaceCycle.PayoutParts(race, false, 1, 0, 0.4f));
        // The tolerance leaves room for the rounding of the amounts.
        Assert.Equal(whole.Total * 0.4, part.Total, 20.0);
        Assert.Equal(RaceCycle.WorkshopPoints(race, whole) * 0.4, RaceCycle.WorkshopPoints(race, part), 0.6);

        var (win, loss) = (RaceCycle.TypicalWin(race), RaceCycle.TypicalLoss(race));
        // The override names the pay for a win, and the loss keeps its proportion: doubling the
        // win doubles the loss as well.
        race.CashOverride = 2 * win;
        Assert.Equal((2 * win, 2 * loss), (RaceCycle.TypicalWin(race), RaceCycle.TypicalLoss(race)));
        // With a mission id the same race promises neither silver nor XP, even though the override
        // is still set.
        race.MissionId = "any";
        Assert.Equal((0, 0), (RaceCycle.TypicalWin(race), RaceCycle.Xp(race, true, 1)));
    }

    /// <summary>
    /// The bonus grows beyond the target: 12,500 against 10,000 gives half of it and 15,000 all of
    /// it, while 90 s of 100 gives half. The delivery has no such bonus and is won here on any
    /// facts.
    /// </summary>
    [Theory]
    [InlineData(StoryRaceMode.DriftTrial, 15_000, 60, true, 1)]
    [InlineData(StoryRaceMode.DriftTrial, 12_500, 60, true, 0.5f)]
    [InlineData(StoryRaceMode.DriftTrial, 9000, 60, false, 0)]
    [InlineData(StoryRaceMode.TimeTrial, 0, 90, true, 0.5f)]
    [InlineData(StoryRaceMode.TimeTrial, 0, 100.1f, false, 0)]
    [InlineData(StoryRaceMode.Delivery, 0, 50, true, 0)]
    public void TargetsDecideTheWinAndItsBonus(StoryRaceMode mode, int score, float seconds, bool won, float objective)
    {
        var race = new RaceConfig { Mode = mode, TargetScore = 10_000, TargetTime = 100 };
        Assert.Equal(won, StoryRaceSettlement.DecideWin(race, new() { DriftScore = score, Seconds = seconds }));
        Assert.Equal(objective, StoryRaceSettlement.Objective01(race, score, seconds), 3);
    }

    [Theory]
    [InlineData(StoryRaceMode.Sprint)]
    [InlineData(StoryRaceMode.Chase)]
    [InlineData(StoryRaceMode.DriftTrial)]
    [InlineData(StoryRaceMode.TimeTrial)]
    [InlineData(StoryRaceMode.Delivery)]
    public void AFlawlessRunEarnsWhatTheCardPromises(StoryRaceMode mode)
    {
        var race = new RaceConfig { Track = Vuzezad, IsPlayerCustomRace = true, Mode = mode, TargetScore = 10_000, TargetTime = 100 };
        // Twice the score and half the time go well beyond both targets, so the bonus is at its
        // highest in the modes that have one.
        float objective = StoryRaceSettlement.Objective01(race, 20_000, 50);
        Assert.Equal(RaceCycle.Payout(race, won: true, 1, objective, 1), RaceCycle.BestWin(race));
    }

    [Fact]
    public void AStarAndItsBonusComeOnceAndNeverBySkipping()
    {
        PlayUpTo(Sprint);
        int wins = Data.story.careerRaceWins;
        // The facts say that the rivals were beaten, but skipping turns them into a loss that is
        // not counted as an attempt.
        StoryRaceSettlement.Settle(Start(Sprint), AWin with { Skipped = true });
        Assert.Equal((RaceOutcome.Loss, null), (StoryRaceContext.LastOutcome, StoryRaceContext.PendingOutcomeEvent));
        Assert.Equal((0, "skipped"), (MapCareerEvents.FindRecord(Sprint).attempts, MapCareerEvents.FindRecord(Sprint).lastOutcome));

        var before = Purse;
        StoryRaceSettlement.Settle(Start(Sprint), AWin);
        Assert.Equal((true, "win"), (StoryRaceContext.LastStarAwarded, StoryRaceContext.PendingOutcomeTrigger));
        // The bonus is not part of LastCashAwarded and has to be added to get what reaches the
        // purse.
        int silver = StoryRaceContext.LastCashAwarded + RaceBonus.On(StoryRaceContext.LastPay);    // whether or not the results are seen
        Assert.Equal(Purse, (before.Silver + silver, before.Xp + StoryRaceContext.LastXpAwarded,
            before.Points + StoryRaceContext.LastWorkshopPointsAwarded, before.Stars + 1));

        StoryRaceSettlement.Settle(Start(Sprint), AWin);
        Assert.Equal((false, 0), (StoryRaceContext.LastStarAwarded, StoryRaceContext.LastWorkshopBonusAwarded));
        // The skipped race does not count, but the repeated win does, although it brings no star.
        Assert.Equal(wins + 2, Data.story.careerRaceWins);
    }

    [Fact]
    public void TheResultsAlsoTellOfTheXpThatCameWithAMeetingOnTheWay()
    {
        PlayUpTo(MapCareerEvents.LowerTurnoutId);
        int before = Purse.Xp;
        var chase = Start(MapCareerEvents.TurnoutChaseId);
        // Has to come before the settlement: the XP of the meeting belongs to this run, and the
        // results must show the sum of both.
        MapCareerEvents.NoteRunStarted(chase);
        StoryRaceSettlement.Settle(chase, AWin);
        Assert.Equal((3, Purse.Xp - before), (StoryEconomy.Level, StoryRaceContext.LastXpAwarded));
    }

    [Theory]
    [MemberData(nameof(FaultPoints))]
    public void AWinIsSavedWholeOrNotAtAll(SaveFaultPoint point)
    {
        PlayUpTo(Sprint);
        var race = Start(Sprint);
        var before = Purse;
        // Breaks the save at one chosen point and lets all others pass.
        Live.FaultInjector = at =>
        {
            if (at == point) throw new SaveFaultInjectedException(at);
        };
        // Whether an exception comes out is left open; only what is on record afterwards counts.
        Record.Exception(() => StoryRaceSettlement.Settle(race, AWin));
        // Removed before the restart, so that loading is not disturbed as well.
        Live.FaultInjector = null;

        var saved = Restart().Root;
        bool won = saved.onboarding.eventAttempts.Exists(record => record is { eventId: Sprint, wins: 1 });
        // The settlement must have changed the purse in memory, otherwise the comparison below
        // would prove nothing.
        Assert.NotEqual(before, Purse);
        // The win record decides which side is expected, and silver, XP, points and stars must all
        // agree with it. A win without its pay, or pay without the win, fails.
        Assert.Equal(
            won ? Purse : before, (saved.story.cash, saved.story.xp, saved.story.workshopPoints, saved.story.mapStarSourceIds.Count));
    }

    [Fact]
    public void ABoosterThatEndsAfterTheFinishStillCounts()
    {
        PlayUpTo(Sprint);
        Data.story.boosters.silverExpiresAtUnixSeconds = StoryClock.NowUnixSeconds + 5;
        var race = Start(Sprint);
        // The finish is captured while the booster still has 5 s to run. The minute that passes
        // afterwards must not take it away.
        StoryRaceContext.CaptureFinish();
        Clock.Pass(60);
        StoryRaceSettlement.Settle(race, AWin);
        Assert.True(StoryRaceContext.LastBoosterCashAwarded > 0);
    }

    [Theory]
    [InlineData(true, "rival_crash", true)]
    [InlineData(false, "score", true)]
    [InlineData(false, "tie", false)]
    [InlineData(false, "quit", false)]
    public void ADriftMatchPaysOnceAndOnlyForAVerdict(bool won, string cause, bool pays)
    {
        PlayUpTo(Match);
        var (race, before) = (Start(Match), Purse);
        MapCareerEvents.CompleteLesson(race, won, cause);
        var after = Purse;
        // The same attempt is completed a second time, which must change nothing.
        MapCareerEvents.CompleteLesson(race, won, cause);
        // A loss on points pays silver but brings no star; a tie or a quit pays nothing.
        Assert.Equal((pays, won, after), (after.Silver > before.Silver, after.Stars > before.Stars, Purse));
    }

    [Fact]
    public void ARowOfLostDriftMatchesPaysOnceAndAWinIsACareerWin()
    {
        PlayUpTo(Match);
        var (race, wins, before) = (Start(Match), Data.story.careerRaceWins, Purse);
        MapCareerEvents.CompleteLesson(race, won: false, "quit");
        Assert.Equal(before, Purse);
        // A completed match is closed, so each further one needs a new attempt; otherwise it would
        // be unpaid for that reason alone.
        MapCareerEvents.BeginAttempt(race, runId: null);
        MapCareerEvents.CompleteLesson(race, won: false, MapCareerEvents.LostOnPoints);
        var after = Purse;
        Assert.True(after.Silver > before.Silver);
        MapCareerEvents.BeginAttempt(race, runId: null);
        MapCareerEvents.CompleteLesson(race, won: false, MapCareerEvents.LostOnPoints);
        // The second loss in the row pays nothing, and losses do not count as career wins.
        Assert.Equal((after, wins), (Purse, Data.story.careerRaceWins));
        MapCareerEvents.BeginAttempt(race, runId: null);
        MapCareerEvents.CompleteLesson(race, won: true, "pass");
        Assert.Equal((true, wins + 1), (Purse.Silver > after.Silver, Data.story.careerRaceWins));
    }

    /// <summary>
    /// The share is 0.4 of the current leg. On a round trip each leg is half of the way: (1 + 0.4)
    /// / 2 is 0.7 with the outbound leg driven, and 0.4 / 2 is 0.2 without it.
    /// </summary>
    [Theory]
    [InlineData(true, true, 0.7f)]
    [InlineData(true, false, 0.2f)]
    [InlineData(false, false, 0.4f)]
    public void ALostJobCountsTheWayThatWasDriven(bool roundTrip, bool droveOutbound, float share) =>
        Assert.Equal(
            share, WorkshopJobSettlement.Share01(new() { LegShare01 = 0.4f, RoundTrip = roundTrip, DroveOutbound = droveOutbound }), 4);

    [Fact]
    public void AJobIsSettledOnceAndATouchedOneNotAtAll()
    {
        PlayUpTo(MapCareerEvents.PartsRunId);
        var job = MapCareerEvents.JobOn(MapCareerEvents.Find(MapCareerEvents.PartsRunId), PartsRunCourse.Load(PartsRunCourse.PartsRunPath));
        var (delivered, before) = (new WorkshopJobFacts { Delivered = true, Retained = 3, Total = 4 }, Purse);
        // An unpaid job is noted as an abort and leaves the purse alone, and it can still be
        // started and delivered afterwards.
        WorkshopJobSettlement.SettleCareerAttempt(Start(job), delivered with { Unpaid = true });
        Assert.Equal((before, 1), (Purse, MapCareerEvents.FindRecord(job.MapEventId).aborts));

        Assert.Equal(3, WorkshopJobSettlement.SettleCareerAttempt(Start(job), delivered));
        var after = Purse;
        // No new attempt is started, so the settled job gives 0 and the three parts are not fitted
        // again.
        Assert.Equal(0, WorkshopJobSettlement.SettleCareerAttempt(job, delivered));
        Assert.Equal((after, 3), (Purse, MapCareerEvents.StageOneSlotsInstalled(CarInventory.ActiveCarDefinition)));
    }

    [Fact]
    public void FriendsAndRecordsPayOnlyForARaceThatWasRun()
    {
        // Before the prologue is done a friend race pays nothing, even when won.
        Assert.Equal(0, StoryRaceDirector.SettleFriendRace(Vuzezad, true, 12.5));
        PreparedSaves.Apply(PreparedSaves.PrologueDone);
        Assert.True(StoryRaceDirector.SettleFriendRace(Vuzezad, true, 12.5) > 0);
        // The same result handed in again must not pay twice.
        Assert.Equal(0, StoryRaceDirector.SettleFriendRace(Vuzezad, true, 12.5));

        (RecordsRaceContext.Active, SelectionState.SelectedTrack, RaceEndReport.Cause) = (true, Vuzezad, RaceEndCause.SessionEnded);
        // A run that ended with its session did not reach the line and is not paid; the same run
        // with FinishLine as its cause is.
        Assert.False(RecordsRunPay.Settle());
        RaceEndReport.Cause = RaceEndCause.FinishLine;
        Assert.True(RecordsRunPay.Settle());
        // Static, so it is set back by hand once the run is paid.
        RecordsRaceContext.Active = false;
        // A record run has a part for finishing but none for a win.
        Assert.True(StoryRaceContext.LastPay is { Finish: > 0, Win: 0 });
    }
}
