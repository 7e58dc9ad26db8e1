/*
 * Plays the whole season through SeasonWalk's steps and checks what the career looks like along
 * the way: stars, open roads, features, prizes, side work and block reasons. PlayUpTo stops just
 * before the step it names, so that step is the next thing to do when the assertions run. Longer
 * walks run inside SaveCoordinator.Transact, which groups their changes into one save. Prepared
 * saves offer a second way to such points, and one test also holds the map's per-frame questions
 * to zero allocation.
 */
using Vantor.App;
using Vantor.Story;

namespace Vantor.Tests.Story;

public sealed class SeasonTests : CareerTest
{
    /// <summary>
    /// Ids come in the order of Regions, joined by spaces, so the expected strings below must keep
    /// that order.
    /// </summary>
    static string OpenRegions => string.Join(' ', MapCareerEvents.Regions.Select(region => region.Id).Where(MapCareerEvents.RegionOpen));

    [Fact]
    public void ANewPlayerReachesTheEndOfTheSeason()
    {
        // The names are compared first because Zip stops silently at the shorter list, so a
        // missing or extra step would otherwise pass unseen.
        Assert.Equal(SeasonPath.Marks.Select(row => row.Step), SeasonWalk.Steps().Select(step => step.Name));
        foreach (var (step, expected) in SeasonWalk.Steps().Zip(SeasonPath.Marks))
        {
            // Asked before each step, this makes sure that only the last one completes the story.
            Assert.False(MapCareerEvents.StoryComplete);
            step.Play();
            Assert.Equal(expected, expected.Reached);
        }

        Assert.True(MapCareerEvents.StoryComplete && SideWork.PostSeason && StoryMissions.CampaignComplete);
        Assert.Null(MapCareerEvents.NextStory);
        Assert.Equal((7, 28), (SideWork.Data.sideWins, CareerStars.TotalAvailable));
        Assert.All(MapCareerEvents.Regions, region => Assert.True(MapCareerEvents.RegionOpen(region.Id), region.Id));
        Assert.All(MapCareerEvents.All, pin => Assert.True(MapCareerEvents.IsDone(pin.Id), pin.Id));
        ProfileBadges.RefreshEarned();
        Assert.Equal(["FOUR HUNDRED"], ProfileBadges.Held.Select(code => BadgeCatalog.Find(code).DisplayName));
        Assert.Empty(Warnings);

        SeasonPlayer.WinSideWork();
        // One more side win leaves the total at 28, so stars stop at the number available.
        Assert.Equal(28, CareerStars.Total);
    }

    [Fact]
    public void AfterTheSeasonSideWorkMovesTheHourOn()
    {
        SaveCoordinator.Transact(SaveReason.Debug, () => SeasonWalk.Steps().ForEach(step => step.Play()));
        Assert.Equal(new TrackConditions(TrackTimeOfDay.Sunset, TrackWeather.Clear), StoryHour.Conditions);
        // The set keeps distinct pairs of hour and weather. Each win must change the hour, yet
        // twelve wins yield exactly four pairs, so the conditions come round again.
        HashSet<TrackConditions> seen = [];
        for (int win = 0; win < 12; win++)
        {
            TrackTimeOfDay before = StoryHour.Now;
            SeasonPlayer.WinSideWork();
            Assert.NotEqual(before, StoryHour.Now);
            seen.Add(StoryHour.Conditions);
        }
        Assert.Equal(4, seen.Count);
    }

    [Theory]
    [InlineData("Akira")]
    [InlineData("Pacifico")]
    public void AnyStarterCanTakeTheRoundsInTheOtherOrder(string starter)
    {
        var steps = SeasonWalk.Steps(starter);
        foreach (var (cup, sprint) in new[] { ("drift_qf", "race1"), ("drift_sf", "race2"), ("drift_final", "race3") })
        {
            // FindIndex gives -1 for a name that no step ends with, and the swap below then
            // throws, so a renamed step cannot leave the order silently unchanged.
            int first = steps.FindIndex(step => step.Name.EndsWith(cup)), second = steps.FindIndex(step => step.Name.EndsWith(sprint));
            (steps[first], steps[second]) = (steps[second], steps[first]);
        }
        // With each cup round swapped with its sprint round, the walk must still end on the same
        // 28 stars and 7 side wins as in the usual order.
        SaveCoordinator.Transact(SaveReason.Debug, () => steps.ForEach(step => step.Play()));
        Assert.Equal((28, 7), (CareerStars.Total, SideWork.Data.sideWins));
    }

    [Theory]
    [InlineData("s1.cup.drift_final", WheelSpinPrizeKind.Rim)]
    [InlineData("s1.sprint.race3", WheelSpinPrizeKind.Silver)]
    public void APrizeWaitsToBeShownOnce(string finalEvent, WheelSpinPrizeKind kind)
    {
        PlayUpTo(finalEvent);
        RaceConfig race = MapCareerEvents.BuildConfig(MapCareerEvents.Find(finalEvent));
        StoryRaceContext.Begin(race);
        MapCareerEvents.RecordWin(race);
        Assert.Equal(kind, StoryRaceContext.LastPrize.Kind);
        Assert.Equal(finalEvent, StorySave.Data.closingSceneIds[^1]);

        // The same win is recorded once more in a new race context. The prize was given the first
        // time, so LastPrize must now be null and not a leftover of the first showing.
        StoryRaceContext.Begin(race);
        MapCareerEvents.RecordWin(race);
        Assert.Null(StoryRaceContext.LastPrize);
    }

    [Fact]
    public void PartsOnAnotherCarOfTheSameModelDoNotCount()
    {
        PlayUpTo("stage 1");
        var model = CarInventory.ActiveCarDefinition;
        // While the scope is held, parts go to the added car, which shares the model id with the
        // active one. It lasts until the method ends, so the final check also runs inside it: all
        // five parts are granted, yet the story's stage one must not count as built.
        using var scope = CarLoadoutKey.Use(CarInventory.AddCar(model.Id, CarAcquisitionSource.Reward));
        Assert.Equal(5, MapCareerEvents.GrantStageOneParts(model, 5));
        Assert.False(MapCareerEvents.StageOneBuilt || MapCareerEvents.ActiveCarStage > 0);
    }

    [Theory, InlineData("stage 1"), InlineData("stage 2"), InlineData("stage 3")]
    public void WhoeverHasSpentEverythingEarnsTheNextPartsWithSideWork(string stage)
    {
        const int MostWins = 60;
        PlayUpTo(stage);
        // Both currencies are emptied, so the step can only be paid for with what the side work
        // below brings in.
        StorySave.Data.cash = StorySave.Data.workshopPoints = 0;
        // A fresh list of steps is made here, and the step is looked up by name so that it can be
        // tried again and again.
        SeasonWalk.Step step = SeasonWalk.Steps().Single(step => step.Name == stage);
        int wins = 0;
        while (!TryBuild()) Assert.InRange(++wins, 1, MostWins);

        // Play throws InvalidOperationException while the parts cannot be had. Each such failure
        // is answered with one side win and another try. Once 60 wins are counted the filter no
        // longer matches, so the exception itself ends the test and says what was missing.
        bool TryBuild()
        {
            try
            {
                step.Play();
                return true;
            }
            catch (InvalidOperationException) when (wins < MostWins)
            {
                SeasonPlayer.WinSideWork();
                return false;
            }
        }
    }

    /// <summary>
    /// Regions only add up: each row repeats those of the row before it and appends the newly
    /// opened ones.
    /// </summary>
    [Theory]
    [InlineData("intro_03_first_upgrade", "vuzezad.s1")]
    [InlineData("s1.kit.tow_job", "vuzezad.s1 vuzezad.s2")]
    [InlineData("s1.kit.lower_turnout", "vuzezad.s1 vuzezad.s2 vuzezad.s3")]
    [InlineData("s1.cup.drift_qf", "vuzezad.s1 vuzezad.s2 vuzezad.s3 vuzezad.s4 dadoruri.s1 dadoruri.s2 akebi.s3")]
    public void RoadsOpenWithTheStory(string nextStep, string open)
    {
        PlayUpTo(nextStep);
        Assert.Equal(open, OpenRegions);
        // Stage three of the track is open exactly when its region is in the list. Stage four
        // stays shut in every row, so an open region must not unlock the whole track.
        Assert.Equal(open.Contains("akebi"), TrackUnlocks.IsStageUnlocked(ContentRegistry.GetTrackById("Akebi"), "akebi-s3"));
        Assert.False(TrackUnlocks.IsStageUnlocked(ContentRegistry.GetTrackById("Akebi"), "akebi-s4"));
    }

    /// <summary>
    /// The texts are what the player reads, so they must name the obstacle that applies at that
    /// point: an earlier event, an unfinished garage visit or too few stars.
    /// </summary>
    [Theory]
    [InlineData("intro_03_first_upgrade", "s1.kit.tow_job", "LOCKED")]
    [InlineData("paint tour and name", "s1.kit.lower_turnout", "FINISH YOUR GARAGE VISIT")]
    [InlineData("s1.kit.lower_turnout", "s1.kit.turnout_chase", "LOCKED")]
    [InlineData("s1.kit.lower_turnout", "s1.kit.race_yourself", "LOCKED")]
    [InlineData("side work to 13", "s1.cup.drift_sf", "MORE STARS REQUIRED")]
    public void ACardSaysWhyItCannotBeStarted(string nextStep, string eventId, string reason)
    {
        PlayUpTo(nextStep);
        Assert.Equal(reason, MapCareerEvents.BlockReason(MapCareerEvents.Find(eventId)));
    }

    /// <summary>
    /// A story step can open a feature ahead of time. The marketplace is available during
    /// intro_01_first_day and hidden again in the next step, where its ordinary condition
    /// VurovFirstWin counts once more. GarageMaintenance goes the same way between
    /// intro_03_first_upgrade and tow_job.
    /// </summary>
    [Theory]
    [InlineData("intro_01_first_day", FeatureId.StarterMarketplace, FeatureState.Available, "story step")]
    [InlineData("intro_01_first_day", FeatureId.GaragePaintBasic, FeatureState.VisibleLocked, "level 2 + VurovFirstWin")]
    [InlineData("intro_02_first_run", FeatureId.StarterMarketplace, FeatureState.Hidden, "VurovFirstWin")]
    [InlineData("intro_03_first_upgrade", FeatureId.GarageMaintenance, FeatureState.Available, "story step")]
    [InlineData("s1.kit.tow_job", FeatureId.GarageMaintenance, FeatureState.Hidden, "VurovFirstWin")]
    [InlineData("paint tour and name", FeatureId.MainMenu, FeatureState.Hidden, "PaintTourCompleted")]
    [InlineData("s1.kit.lower_turnout", FeatureId.MainMenu, FeatureState.Available, "open")]
    [InlineData("s1.kit.lower_turnout", FeatureId.GaragePaintAdvanced, FeatureState.VisibleLocked, "level 4")]
    public void FeaturesOpenAlongTheWay(string nextStep, FeatureId feature, FeatureState state, string reason)
    {
        PlayUpTo(nextStep);
        var decision = FeatureAccess.Resolve(feature);
        Assert.Equal((state, reason), (decision.State, decision.Reason));
    }

    [Theory]
    [InlineData("new", 0, 0, 0)]
    [InlineData("prologue-done", 3, 1, 0)]
    [InlineData("mid", 14, 1, 2)]
    [InlineData("late", 28, 4, 3)]
    public void APreparedSaveStandsAtItsPoint(string name, int stars, int cars, int stage)
    {
        Assert.True(PreparedSaves.Apply(name));
        // Tuple parts are evaluated from left to right: the stars are read before Restart, while
        // the cars and all the checks below are read after it, so they also prove that the
        // prepared state was saved.
        Assert.Equal((stars, cars), (CareerStars.Total, Restart().Root.story.ownedCars.Count));
        Assert.Equal(stage, CarPerformanceStore.CompletedStage(CarInventory.ActiveCarDefinition));
        Assert.Equal(stars > 0, OnboardingStateMachine.IsComplete);
        Assert.False(EarlyCareerReceipts.GarageHandoffRequired);
    }

    [Fact]
    public void EveryNamedRivalOfTheSeasonCanBeRacedAgain()
    {
        PreparedSaves.Apply(PreparedSaves.Late);
        var rivals = BeatenRivals.All;
        // Except leaves the listed names that are missing from the rivals, so further rivals are
        // allowed.
        Assert.Empty(new[] { "Vurov Sato", "Sezu Lovari", "Derodu", "Tuva Rozeki" }.Except(rivals.Select(rival => rival.Name)));
        Assert.All(rivals.SelectMany(rival => rival.Versions), driver => Assert.False(DriverArtwork.IsAnonymous(driver)));
    }

    [Fact]
    public void WhatTheMapAsksOnEveryFrameAllocatesNothing()
    {
        PreparedSaves.Apply(PreparedSaves.Mid);
        // The first call pays for compilation and for anything filled on first use. Only the
        // second is measured, so a cache that is built once is fine but one rebuilt per call is
        // not.
        AskEverything();
        Assert.Equal(0, AllocatedBy(AskEverything));

        // The tuples are structs and are discarded, so they add no allocation of their own. Keep
        // the function static: a captured variable could add a closure to the measurement.
        static void AskEverything()
        {
            foreach (var pin in MapCareerEvents.Definitions)
                _ = (MapCareerEvents.BlockReason(pin), MapCareerEvents.RegionOpen(pin.PinRegion), MapCareerEvents.FaceCharacter(pin));
            for (int slot = 0; slot < SideWork.MaxOffers; slot++) _ = MapCareerEvents.BlockReason(SideWork.SlotDefinition(slot));
            _ = (FeatureAccess.Resolve(FeatureId.CarShop), EarlyCareerReceipts.GarageHandoffRequired, PrologueProgress.VurovReady);
            _ = (MapCareerEvents.FrontStory, MapCareerEvents.StoryComplete, CareerStars.TotalAvailable, StarGates.LockedGap);
            _ = (SideWork.HotSecondsLeft(SideWork.HotOfferId), SideWork.TopTier, StoryClock.DayIndex, ProfileBadges.Worn);
            _ = (TrackUnlocks.IsUnlocked("Akebi"), MapCareerEvents.StageOneBuilt, StoryMissions.CurrentChapter, PlayerStats.TotalWins);
            SideWork.TickHot();
        }
    }
}
