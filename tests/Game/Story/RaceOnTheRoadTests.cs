/*
 * Runs career races in the live game loop and checks how the outcome reaches the pay, the event
 * record and the wear of the car. Each test opens a race with RaceEvent or Race, moves or pushes
 * the player's car to force the wanted situation, and lets frames pass with Until before it reads
 * the results from StoryRaceContext, RaceEndReport or the garage store.
 */
using Vantor.Race;
using Vantor.Story;

namespace Vantor.Tests.Story;

/// <summary>The career's rules at work in the running game.</summary>
public sealed class RaceOnTheRoadTests : RaceTest
{
    public RaceOnTheRoadTests()
    {
        // Runs before each test. The save has to come first, because the selected car is taken
        // from it.
        PreparedSaves.Apply(PreparedSaves.PrologueDone);
        SelectionState.SelectedCar = CarInventory.ActiveCarDefinition;
    }

    /// <summary>
    /// What the garage has stored, read anew at each use, as opposed to the wear on the car in the
    /// race.
    /// </summary>
    static VehicleWearSettings SavedWear => GarageCustomizationStore.GetVehicleWear(CarInventory.ActiveCarDefinition);

    [Fact]
    public void AnEventIsOpenedWornInJudgedAndPaid()
    {
        int silver = StoryEconomy.Cash;
        RaceEvent(MapCareerEvents.BuildConfig(MapCareerEvents.Find(MapCareerEvents.RaceYourselfId)));
        Assert.True(MapCareerEvents.AttemptOpen(StoryRaceContext.Active));
        HitTheWall();
        Assert.True(Player.Node.Get<CleanDrivingMeter>().Clean01 < 1);

        // Five more than what is left, so the car is surely past the finish.
        Move(Run.RemainingDistance + 5, Player);
        Until(() => Game.CurrentState == GameState.Finished);
        Assert.Equal((RaceOutcome.Win, silver + StoryRaceContext.LastPay.Total + RaceBonus.On(StoryRaceContext.LastPay)), (StoryRaceContext.LastOutcome, StoryEconomy.Cash));
        // One race is run here, so the prepared save already holds the first win.
        Assert.Equal(2, MapCareerEvents.FindRecord(MapCareerEvents.RaceYourselfId).wins);
        Assert.True(SavedWear.Max(VehicleWearKind.Scratches) > 0 && SavedWear.Rear.Dirt > SavedWear.Top.Dirt);
    }

    [Fact]
    public void TheClockEndsATimeTrial()
    {
        // A limit of one second runs out long before the stage can be driven.
        Race(race => (race.Mode, race.TargetTime, race.TrackStageId) = (StoryRaceMode.TimeTrial, 1, "vuzezad-s3"));
        Until(() => StoryRaceContext.LastOutcome == RaceOutcome.Loss);
        Assert.Equal("VUZEZAD S3", RunAnalysisRecorder.LastRun.TrackDisplayName);
        Assert.Equal((RaceEndCause.TimeLimitExpired, "0.0s OVER"), (RaceEndReport.Cause, RaceEndReport.Detail));
    }

    [Fact]
    public void AWreckedLoanerLosesTheRunAndLeavesThePlayersCarClean()
    {
        // The loaner is the player's own model, so the stored wear stays clean only if the loan is
        // respected and not because the cars differ. The limit of 0.001 lets a single hit end the
        // run.
        Race(race => (race.Mode, race.DamageLimit, race.LoanerCar) = (StoryRaceMode.Delivery, 0.001f, SelectionState.SelectedCar));
        HitTheWall();
        Until(() => Game.CurrentState == GameState.Finished);
        Assert.Equal(
            (RaceOutcome.Loss, true, 0), (StoryRaceContext.LastOutcome, StoryRaceContext.LastDamageFailed, StoryRaceContext.LastCondition01));
        Assert.True(Player.Node.Get<CarDamageScuffs>().Wear.HasAnyWear);
        Assert.False(SavedWear.HasAnyWear);
    }

    [Fact]
    public void ASlideScoresUntilItMeetsTheWall()
    {
        Race(race => race.Mode = StoryRaceMode.DriftTrial);
        var score = Player.Node.Get<DriftScoreTracker>();
        Player.TeleportToDistance(Player.RoadDistance + 60, 25, 0);
        // Both keys stay down, so the slide goes on until it reaches the wall.
        Input.SendKey(Key.Right, down: true);
        Input.SendKey(Key.Up, down: true);
        Until(() => score.Combo > 1.02f, 5);
        Assert.True(score.IsScoring);
        Until(() => Player.IsWallScraping, 10);
        // One more frame for the tracker to take in the scrape. The points earned stay, but
        // scoring stops and the combo falls back to 1.
        GameLoop.Advance();
        Assert.Equal((true, false, 1), (score.Score > 0, score.IsScoring, score.Combo));
    }

    /// <summary>
    /// Pushes the car sideways until a hit harder than 0.2 is reported. It also stops when the run
    /// is over, since the hit itself may end it, as it does for the loaner.
    /// </summary>
    static void HitTheWall()
    {
        bool hit = false;
        Player.WallHit += (_, severity) => hit |= severity > 0.2f;
        Player.TeleportToDistance(Player.RoadDistance + 60, 0, 0);
        Until(() =>
        {
            if (!hit) Player.Rigidbody.Velocity = Player.Node.Right * 12;
            return hit || !FinishLineTrigger.IsRunUnderWay;
        }, 5);
    }

    /// <summary>
    /// The context has to begin before the spawn, so that the race is set up for this event.
    /// </summary>
    void RaceEvent(RaceConfig race)
    {
        StoryRaceContext.Begin(race);
        Game.SpawnAndBeginRace();
        AwaitSpawn();
        Game.StartAtOnce();
    }
}
