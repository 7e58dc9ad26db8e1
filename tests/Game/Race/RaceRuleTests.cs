/*
 * Checks single race rules by value, mostly without running a race: when the line counts as
 * reached, which end cause wins, why a race was lost, who drives on equal performance, and how
 * chases measure gaps, pay and pick cars. The inputs sit at the edges of each rule, so a changed
 * threshold shows as a failed case. Some rules read shared static state, which the tests set
 * before asking.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Tests;

public sealed class RaceRuleTests : SceneTest
{
    /// <summary>
    /// The margin is neither fixed nor proportional: 1.5 m is accepted at 300 m and 2 m at 2000 m,
    /// where the same share would be 10 m. A target of zero is never reached, whatever the
    /// progress.
    /// </summary>
    [Theory]
    [InlineData(298.5f, 300f, true), InlineData(298.4f, 300f, false), InlineData(1998f, 2000f, true), InlineData(1997.9f, 2000f, false)]
    [InlineData(5f, 0f, false)]
    public void TheLineIsReachedJustShortOfIt(float progress, float target, bool reached) =>
        Assert.Equal(reached, FinishLineTrigger.HasReachedFinish(progress, target));

    [Fact]
    public void AnEarlyEndReplacesTheLineAndThenSticks()
    {
        // The order matters: the knockout replaces the finish line reported first, and the session
        // end that follows changes nothing.
        foreach (RaceEndCause cause in (RaceEndCause[])[RaceEndCause.FinishLine, RaceEndCause.BattleKnockoutWin, RaceEndCause.SessionEnded])
            RaceEndReport.Report(cause);
        Assert.Equal("KNOCKOUT", RaceEndReport.Headline);
    }

    /// <summary>
    /// Three wall touches outweigh half a second lost in corners, and a rival two stages up
    /// outweighs 0.9 s. In the last case, negative corner loss is time gained, and the small
    /// remaining losses are too slight to name.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.4f, 3, 0, RaceLossReason.WallTouches, RaceLossReason.CornerTime)]
    [InlineData(0.9f, 0.2f, 1, 2, RaceLossReason.BuildGap, RaceLossReason.CornerTime)]
    [InlineData(-1f, 0.2f, 1, 0, RaceLossReason.None, RaceLossReason.None)]
    public void ALossNamesItsTwoWeightiestReasons(
        float corners, float straights, int walls, int stages, RaceLossReason first, RaceLossReason second)
    {
        var log = new RaceFightLog
        {
            RunSeconds = 60f, CornerSecondsLost = corners, StraightSecondsLost = straights, PlayerWallTouches = walls, RivalStage = stages,
        };
        RaceLossReport.Build(log, null, out RaceLossEntry best, out RaceLossEntry next);
        Assert.Equal((first, second), (best.Reason, next.Reason));
    }

    [Theory]
    [InlineData("free", true), InlineData("records", true), InlineData("your build", false), InlineData("versus", false)]
    [InlineData("career", false), InlineData("daily", true)]
    public void OnlyRunsThatAreComparedUseEqualPerformance(string run, bool equal)
    {
        // The build case also runs in the records context, so only the rule set below separates it
        // from the records case.
        RecordsRaceContext.Active = run is "records" or "your build";
        RecordKey.SetRule(run == "your build" ? RecordRule.YourBuild : RecordRule.EqualPerformance);
        if (run == "versus") VersusContext.Begin(null, null, null, default, reversed: false, fullLoop: false);
        bool actual =
            PlayerEntry.For(run is "career" or "daily" ? new RaceConfig { IsDailyRace = run == "daily" } : null).RacesOnEqualPerformance;
        // The static flag is cleared before the assertion, since a failed one would skip anything
        // after it.
        RecordsRaceContext.Active = false;
        Assert.Equal(equal, actual);
    }

    /// <summary>
    /// On a loop of 1000, going from 10 to 990 is 980 forwards or 20 back, hence -20. Exactly half
    /// a loop is a tie, and both directions give +500.
    /// </summary>
    [Theory]
    [InlineData(10f, 990f, -20f), InlineData(990f, 10f, 20f), InlineData(0f, 500f, 500f), InlineData(500f, 0f, 500f)]
    public void GapsGoTheShorterWayRoundALoop(float from, float to, float gap) =>
        Assert.Equal(gap, ChaseLoopMath.SignedGap(from, to, 1000f));

    [Theory]
    [InlineData(1, 0f, 10000), InlineData(3, 0.5f, 7150), InlineData(28, 0f, 50000), InlineData(1, 1f, 1200)]
    public void ACatchEarnsMoreForLaterRivalsAndLessForRoadUsed(int rival, float roadUsed, long award) =>
        Assert.Equal(award, ChaseModeSettings.Load().AwardForCatch(rival, roadUsed));

    [Fact]
    public void ChaseCarsClimbTheRankingAndThenTheBestTakeTurns()
    {
        int last = -1;
        // The lambda stores its pick in the shared variable, so the next call knows the car used
        // last; -1 stands for none before the first rival.
        int[] picks =
            [.. Enumerable.Range(1, 10).Select(rival => last = ChaseProgression.CarIndex(new ChaseModeSettings(), rival, 12, last))];
        Assert.Equal([0, 4, 6, 7, 9, 10], picks[..6]);
        // Pairing the list with itself shifted by one compares neighbours: from the sixth pick on,
        // the next car has index 9 or higher and differs from the one before.
        Assert.All(picks[5..].Zip(picks[6..]), pair => Assert.True(pair.Second >= 9 && pair.Second != pair.First));
    }
}
