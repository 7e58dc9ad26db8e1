/*
 * Checks the state that settles which race is run, in which car and on which stage, and what comes
 * of its result. Selection, story, versus, daily and ranked play each keep theirs in static
 * members, so a test sets one up and reads what it, or a resolver that weighs several, then
 * reports. GameLoop.Reset stands for a restart: saved choices must survive it, and contexts and
 * cached catalogues must not. The last tests turn to content, its order and filtering.
 */
using Vantor.Online;
using Vantor.Story;

namespace Vantor.Tests.Data;

public sealed class RaceSetupTests : SceneTest
{
    [Fact]
    public void TheChosenCarOutlivesARestartAndAStaleOneFallsBack()
    {
        Assert.Equal((ContentRegistry.Cars[0], false), (SelectionState.SelectedCar, SelectionState.HasSavedCarSelection));
        SelectionState.SelectedCar = ContentRegistry.GetCarById("TR86");
        GameLoop.Reset();
        Assert.Equal("TR86", SelectionState.SelectedCar.Id);

        // Ids are matched by case: "tr86" finds no car, so the first one in the registry is used.
        SaveCoordinator.Current.ReplaceRoot(new() { profile = { selectedCarId = "tr86" } }, SaveReason.Debug, newLineage: false, out _);
        Assert.Same(ContentRegistry.Cars[0], SelectionState.SelectedCar);
    }

    [Fact]
    public void WhoClosesTheGameInALentCarFindsTheirOwn()
    {
        StoryStarterCars.StartNewGame("Akira");
        // The second round adds a TR86 to the player's cars. The restart must lead back to the
        // Akira in both.
        foreach (bool owned in new[] { false, true })
        {
            if (owned) CarInventory.AddCar("TR86", CarAcquisitionSource.Dealer);
            SelectionState.SelectedCar = ContentRegistry.GetCarById("TR86");
            GameLoop.Reset();
            Assert.Equal("Akira", SelectionState.SelectedCar.Id);
        }
    }

    [Fact]
    public void StagesAreNamedAfterTheirTrackAndAnUnknownOneIsTheFirst()
    {
        var track = new TrackDefinition { displayName = "Mount Akebi Pass", stages = [new() { id = "a" }, new() { id = "b" }] };
        // The title is the first word of the track's name and the stage's number. "B" differs from
        // "b" in case, so it is unknown and gives S1.
        Assert.Equal(("MOUNT S2", "MOUNT S1", "S2"), (track.CourseTitle("b"), track.CourseTitle("B"), track.FindStage("b").Code));
        SelectionState.SelectedTrack = track;
        SelectionState.SelectedStage = track.Stages[1];
        // Setting the same track again must not throw the chosen stage away.
        SelectionState.SelectedTrack = track;
        Assert.Equal("b", SelectionState.SelectedStageId);
        Assert.Equal(
            new(TrackTimeOfDay.Sunset, TrackWeather.Clear),
            TrackConditions.Resolve(track, TimeOfDayOverride.Sunset, WeatherOverride.TrackDefault));
    }

    [Fact]
    public void AStoryRaceGoesBeforeAVersusMatchAndThatBeforeTheSelection()
    {
        static (int, bool) Setup() => ((int)VehiclePerformanceModeResolver.ResolveCurrent(), SelectionState.RaceReversed);
        Assert.Equal((2, false), Setup());
        VersusContext.Begin(null, null, null, default, reversed: true, fullLoop: false);
        Assert.Equal((4, true), Setup());
        // The versus match is still under way here, and reversed, yet the story race decides both
        // values.
        StoryRaceContext.Active = new RaceConfig { Mode = StoryRaceMode.Delivery, Opponents = [new()] };
        Assert.Equal((7, false), Setup());
    }

    [Fact]
    public void AVersusMatchTakesOneTimeFromEachPlayer()
    {
        VersusContext.Begin(null, null, null, default, reversed: false, fullLoop: false);
        // Too early, as player 1 has no time yet. Had it taken effect, the 90 would have gone to
        // player 2.
        VersusContext.StartPlayer2Run();
        VersusContext.ReportRunFinished(90);
        // Ignored: player 1 keeps 90 until the second run is started.
        VersusContext.ReportRunFinished(1);
        VersusContext.StartPlayer2Run();
        VersusContext.ReportRunFinished(88);
        Assert.Equal((VersusPhase.Complete, 90, 88), (VersusContext.Phase, VersusContext.Player1Time, VersusContext.Player2Time));
    }

    [Fact]
    public void ALateResultOfAnEarlierDailyRunIsIgnored()
    {
        DailyRaceContext.Begin(new DailyPrepared());
        string first = DailyRaceContext.BeginRun(""), second = DailyRaceContext.BeginRun("");
        DailyRaceContext.ApplyResult(new DailyResult { run_id = first });
        Assert.False(DailyRaceContext.HasResult);
        // Only the latest run's id is accepted, and its case doesn't matter.
        DailyRaceContext.ApplyResult(new DailyResult { run_id = second.ToUpperInvariant() });
        Assert.True(DailyRaceContext.HasResult);
    }

    /// <summary>
    /// Negative ratings count as 0, which is why -5 still has 50 to go. A rank starts exactly at
    /// its limit, and the highest has nothing left to reach.
    /// </summary>
    [Theory]
    [InlineData(-5, "Jellyfish Novice", 50)]
    [InlineData(50, "Jellyfish Advanced", 50)]
    [InlineData(1200, "Squid Professional", 300)]
    [InlineData(9149, "Dragon Advanced", 1)]
    [InlineData(12000, "Dragon Professional", 0)]
    public void ARatingHasARank(int elo, string rank, int toNext) =>
        Assert.Equal((rank, toNext), (RankedLadder.NameForElo(elo), RankedLadder.EloToNextTier(elo)));

    /// <summary>
    /// The reserved rating has the stake already taken off. A win gives it back and adds the gain,
    /// 980 + 20 + 15 = 1015; a loss leaves 980. An equal time loses. In the last row 10030 is held
    /// at 10000.
    /// </summary>
    [Theory]
    [InlineData(980, 59_999, "1015 REP", 15)]
    [InlineData(980, 60_000, "980 REP", -20)]
    [InlineData(9995, 0, "10000 REP", 15)]
    public void ARankedResultShowsAtOnceAndStaysUntilItIsConfirmed(int reserved, int finishMs, string shown, int delta)
    {
        RankedContext.Begin(new() { reserved_elo = reserved, elo_stake = 20, win_elo = 15, opponent_finish_time_ms = 60_000 });
        RankedContext.FinishLocally(finishMs);
        // This faster time would win, but the first finish counts. The status that follows must
        // not replace the shown result either; only the confirmation does.
        RankedContext.FinishLocally(5);
        RankedContext.SetStatus(1200, qualified: true);
        Assert.Equal((shown, delta), (RankedContext.DisplayRep, RankedContext.ProvisionalDelta));
        RankedContext.ConfirmResult(1001, 1, won: true, isQualifier: false);
        Assert.Equal("1001 REP", RankedContext.DisplayRep);

        GameLoop.Reset();
        Assert.Equal((false, "Unrated"), (RankedContext.IsActive, RankedContext.DisplayRank));
    }

    [Fact]
    public void AKeptCatalogueDoesNotOutliveTheContentThatItCameFrom()
    {
        WriteContent("ExhaustFinishCatalog.json", "{}");
        var laidOver = ExhaustFinishCatalog.Instance;
        Assets.Unmount(ScratchContent);
        GameLoop.Reset();
        // Without this, a null from the first read would let the next check pass for nothing.
        Assert.NotNull(laidOver);
        Assert.NotSame(laidOver, ExhaustFinishCatalog.Instance);
    }

    [Fact]
    public void AFilteredDialogueStillKnowsWhereItsLinesCameFrom()
    {
        var dialogue = new DialogueDefinition { lines = [.. "abcde".Select(letter => new DialogueLine { text = $"{letter}" })] };
        dialogue.Filtered(_ => true);
        var copy = dialogue.Filtered(line => line.Text is "b" or "d");
        Assert.Equal((2, 1, 3, 5), (copy.Lines.Count, copy.AuthoredLineIndex(0), copy.AuthoredLineIndex(1), copy.AuthoredLineIndex(5)));
        Assert.Same(dialogue, copy.Authored);
    }

    [Fact]
    public void ExclusiveRimsAreFoundButNeverListedAndMissionsFollowTheirChapters()
    {
        WriteContent("Wheels/secret.json", """{ "displayName": "Secret", "exclusive": true }""");
        WriteContent("StoryChapters/late.json", """{ "season": 90 }""");
        WriteContent("StoryMissions/a.json", "{}");
        WriteContent("StoryMissions/b.json", """{ "chapter": "StoryChapters/late", "order": 2 }""");
        WriteContent("StoryMissions/c.json", """{ "chapter": "StoryChapters/late", "order": 1 }""");
        // The null added to the list makes this fail if the wheel isn't found, so one line proves
        // both that it exists and that it is unlisted.
        Assert.DoesNotContain(ContentRegistry.GetWheelById("secret"), ContentRegistry.Wheels.Append(null));
        // Order within the chapter puts c before b, and the mission without a chapter comes last.
        Assert.Equal(["c", "b", "a"], ContentRegistry.StoryMissions[^3..].Select(mission => mission.Id));
    }
}
