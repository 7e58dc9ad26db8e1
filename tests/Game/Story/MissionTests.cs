/*
 * Takes the career through its opening missions and checks what each step leaves in the save: the
 * running stage, cash, workshop points, cars and the mission that follows. A test starts at the
 * first mission or is brought to a later step by PlayUpTo, then moves on through StoryMissionFlow
 * and Conversation. Races are not driven here: their facts are handed to StoryRaceSettlement.
 * Resume plays the part of closing and reopening the game, so a test often calls it twice to show
 * that a gift is not given again. The flow, the save and the race context are shared statics, so
 * the order of calls inside a test matters.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.Story.Dialogue;
using static Vantor.Story.PrologueProgress;

namespace Vantor.Tests.Story;

public sealed class MissionTests : CareerTest
{
    /// <summary>
    /// Null while no mission runs: the null-conditional skips the rest of the chain, so the stage
    /// index is not used then.
    /// </summary>
    static string Running => StoryMissionFlow.ActiveMission?.Stages[StoryMissionFlow.StageIndex].StageId;

    [Fact]
    public void TheFirstDayLeadsThroughTheShopToTheFirstRun()
    {
        Resume();
        Assert.True(StoryRaceContext.Active.IsDrivingTutorial);
        // Only the time is given and BeatRivals stays false, yet the mission must move on to the
        // shop.
        StoryRaceSettlement.Settle(StoryRaceContext.Active, new() { Seconds = 90 });

        // Closed on the results: the win is kept, and the savings come only once.
        Resume();
        Resume();
        Assert.Equal(("starter-1", 5000), (Running, StoryEconomy.Cash));

        // A save that takes this one's place starts without its errand.
        SaveStateManager.FlushRuntimeCaches();
        // The running mission lives in a static, so flushing the caches has to clear it as well;
        // Resume below then finds the shop stage again from the save.
        Assert.False(StoryMissionFlow.IsActive);
        Resume();

        Assert.True(StoryStarterCars.BuyFromMarketplace(StoryStarterCars.FindOffer("Citizen")));
        // The purchase does not move the mission by itself; the flow has to be told, and hearing
        // the talk out then leads into the next mission.
        StoryMissionFlow.NotifyStarterCarChosen();
        Conversation.HearOut();
        Assert.Equal((FirstRunMissionId, true), (StoryMissionFlow.ActiveMission.Id, StoryMissionFlow.AwaitingMapLaunch));
        Assert.Equal((3200, OnboardingState.CompleteFirstDrive), (CarInventory.ActiveCar.paidSilver, OnboardingStateMachine.State));
        Assert.False(StoryStarterCars.StartNewGame("Akira"));
    }

    [Fact]
    public void WhoeverClosesTheGameRightAfterBuyingIsNotAskedToBuyAgain()
    {
        Resume();
        StoryRaceSettlement.Settle(StoryRaceContext.Active, new() { Seconds = 90 });
        Resume();
        Assert.True(StoryStarterCars.BuyFromMarketplace(StoryStarterCars.FindOffer("Citizen")));
        // NotifyStarterCarChosen is left out on purpose: the game closes between the purchase and
        // the notice, and Start must see from the owned car that the shop is behind the player.
        // Resume would not do here, because it hears the talk out and so leaves the "bought" stage
        // before it can be checked.
        StoryMissionFlow.Cancel();
        StoryMissionFlow.Start(PendingMission);
        Assert.Equal("bought", Running);
    }

    [Fact]
    public void ACarThatIsTooDearLeavesNoProfile()
    {
        // One silver more than the 5000 in hand, the smallest price that must be refused. The
        // refusal has to come before a profile or a car is made.
        Assert.False(StoryStarterCars.BuyFromMarketplace(new(ContentRegistry.GetCarById("Citizen")) { marketPrice = 5001 }));
        Assert.Equal((false, 0, 5000), (StorySave.HasProfile, CarInventory.Count, StoryEconomy.Cash));
    }

    [Fact]
    public void TheGarageMissionWaitsForEachTaskAndFundsItOnce()
    {
        PlayUpTo(FirstUpgradeMissionId);
        var car = CarInventory.ActiveCarDefinition;
        // Without entry from the garage location this mission does not become active, which is why
        // Resume passes true.
        StoryMissionFlow.Start(PendingMission, garageLocationEntry: false);
        Assert.False(StoryMissionFlow.IsActive);

        Resume();
        // Entering the same stage a second time must leave the cash at 2100.
        Resume();
        Assert.Equal(("car-care-1", 2100), (Running, StoryEconomy.Cash));
        CarCare.TryDetail(car);
        Resume();
        Assert.Equal(("upgrade-1", 50), (Running, WorkshopPoints.Balance));

        Assert.True(TuneUpOffer.TryBuy(car, CarUpgradePlan.For(car).Maintenance, 500, 50));
        Conversation.HearOut();
        // Kept before Resume, so that the comparison of instance ids shows the same rims again and
        // not a second set.
        var gift = StoryMissionFlow.FitRimsGift;
        Resume();
        Assert.Equal(("rims-1", gift.instanceId), (Running, StoryMissionFlow.FitRimsGift.instanceId));
        Assert.True(FeatureAccess.Resolve(FeatureId.GarageWheels).ViaStoryOverride);

        // Fitting the rims moves the mission on without any call to the flow from here.
        RimInventory.Fit(gift, CarInventory.ActiveCar);
        Conversation.HearOut();
        Assert.True(MissionDone(FirstUpgradeMissionId) && K2Open);
        // The next mission is already the active one although it is not ready to be raced yet.
        Assert.Equal((VurovMissionId, false), (StoryMissionFlow.ActiveMission.Id, VurovReady));
    }

    [Theory]
    [InlineData(FirstDayMissionId, TrackTimeOfDay.Sunset)]
    [InlineData(FirstRunMissionId, TrackTimeOfDay.Day)]
    [InlineData(FirstUpgradeMissionId, TrackTimeOfDay.Sunset)]
    [InlineData(MapCareerEvents.CollectId, TrackTimeOfDay.Day, TrackWeather.Rain)]
    [InlineData(MapCareerEvents.RaceYourselfId, TrackTimeOfDay.Day)]
    [InlineData(VurovMissionId, TrackTimeOfDay.Night)]
    [InlineData(MapCareerEvents.Stage1CompleteId, TrackTimeOfDay.Day)]    // it is told in the garage, right before the lesson that has a race
    public void TheGarageSharesTheHourAndWeatherOfTheNextRace(string step, TrackTimeOfDay hour, TrackWeather weather = TrackWeather.Clear)
    {
        PlayUpTo(step);
        Assert.Equal(new TrackConditions(hour, weather), StoryHour.Conditions);
    }

    [Fact]
    public void VurovPaysForTheFirstVictoryOnly()
    {
        PlayUpTo(VurovMissionId);
        // Both are read before the race: PendingMission changes once the mission is won, and Purse
        // must be compared with its earlier amounts.
        var (mission, before) = (PendingMission, Purse);
        var race = RaceConfigFactory.FromMissionStage(mission, mission.PrimaryRaceStage, 0);
        Resume();
        // BeatRivals is false, so this is a loss: it pays nothing and leaves the prologue open,
        // and the same race can be started again.
        StoryRaceSettlement.Settle(Start(race), new() { Seconds = 90 });
        Assert.Equal((before, false), (Purse, Complete));

        StoryRaceSettlement.Settle(Start(race), new() { Seconds = 90, BeatRivals = true });
        Assert.Equal((1000, 100), (StoryRaceContext.LastCashAwarded, StoryRaceContext.LastXpAwarded));
        var after = Purse;
        // The mission has to be finished before the third race, which then runs as a repeat: it
        // counts as won but pays 0 and leaves no mission active.
        StoryMissionFlow.ContinueAfterRace();
        Conversation.HearOut();
        StoryRaceSettlement.Settle(Start(race), new() { Seconds = 90, BeatRivals = true });
        Assert.Equal((after, 0, false), (Purse, StoryRaceContext.LastCashAwarded, StoryMissionFlow.IsActive));
    }

    [Fact]
    public void StoredProgressSurvivesWhatBecameOfTheMission()
    {
        var mission = PendingMission;
        (Data.story.currentMissionId, Data.story.currentMissionStageId) = (mission.Id, "removed");
        // An unknown stage id falls back to the first stage with a single warning, so such a save
        // can still be played.
        Assert.Equal(0, StoryMissions.SavedStageIndex(mission));
        Assert.Contains("no longer exists", Assert.Single(Warnings));

        // An index equal to the number of stages, one past the last, stands for a finished
        // mission. Resume must then mark it done and go on to the next one.
        StoryMissions.SaveStageProgress(mission, mission.Stages.Count);
        Resume();
        Assert.Equal((true, FirstRunMissionId), (MissionDone(FirstDayMissionId), StoryMissionFlow.ActiveMission.Id));
    }

    [Fact]
    public void PrizesAreGivenOnce()
    {
        PreparedSaves.Apply(PreparedSaves.PrologueDone);
        // Each entry tells whether its grant was made. The level is read anew at every call, so
        // the second claim asks for a higher level than the first; only the receipt can make it
        // fail.
        bool[] Claim() =>
        [
            EarlyCareerReceipts.RecordReceipt("some.moment"),
            EarlyCareerReceipts.GrantEventPrize(EarlyCareerReceipts.SprintFinalEventId),
            EarlyCareerReceipts.GrantEventPrize(EarlyCareerReceipts.CupFinalEventId),
            EarlyCareerReceipts.GrantXpToLevel("some.grant", StoryEconomy.Level + 1) > 0,
        ];
        Assert.All(Claim(), Assert.True);
        Assert.Equal(10_000, RimInventory.DefinitionOf(EarlyCareerReceipts.NewestLooseRim).Price);
        Assert.All(Claim(), Assert.False);
    }

    [Fact]
    public void TheDayNeverGoesBack()
    {
        long today = StoryClock.DayIndex;
        Assert.Equal((new DateTime(2027, 3, 1) - new DateTime(2020, 1, 1)).Days, today);
        Clock.Pass(2 * 86_400);
        Assert.Equal(today + 2, StoryClock.DayIndex);
        // The clock now stands three days before the start, and the restart shows that the highest
        // day reached is not lost with the running session.
        Clock.Pass(-5 * 86_400);
        BoosterClock.Restart(Clock);
        Assert.Equal(today + 2, StoryClock.DayIndex);

        // But it does not stand still until the device has come as far again.
        Clock.Pass(86_400);
        // The device is at two days before the start, yet the day moves from +2 to +3: time that
        // passes is added to the highest day reached.
        Assert.Equal(today + 3, StoryClock.DayIndex);
    }

    [Fact]
    public void BeatingVurovIsToldAboutAlsoTheNextDay()
    {
        PlayUpTo(PrologueProgress.VurovMissionId);
        var race = RaceConfigFactory.FromMissionStage(PendingMission, PendingMission.Stages[0], 0);
        StoryRaceSettlement.Settle(Start(race), new() { Seconds = 60, BeatRivals = true });
        // ContinueAfterRace was not called, so the scene is still owed and must be found in the
        // save that is read back.
        Assert.Equal(["s1.kit.vurov.win"], Restart().Root.story.closingSceneIds);
    }

    /// <summary>
    /// Drops the running mission and talk, then starts whatever mission the save has pending, as if
    /// entered from the garage location. Hearing the talk out carries the flow past stages that are
    /// only talk, so callers find it at a stage that waits for the player.
    /// </summary>
    static void Resume()
    {
        StoryMissionFlow.Cancel();
        DialoguePlayer.Abort();
        StoryMissionFlow.Start(PendingMission, garageLocationEntry: true);
        Conversation.HearOut();
    }
}
