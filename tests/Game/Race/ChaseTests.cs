/*
 * Plays chases against rivals that the tests place by hand, and checks when one counts as caught
 * or escaped, what the end report says and how the slow motion ends. StartChase has to come first:
 * it spawns the race, freezes the player and leaves the director waiting. Meet then sends out a
 * bare car and brings it into the duel, after which Move shifts cars along the road and the loop
 * runs until the director has judged them. The test of the duel's tells needs no chase, as it
 * steps a pacer directly.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tests;

/// <summary>The player stands still, so that no rival comes by itself, and the test moves one about.</summary>
public sealed class ChaseTests : RaceTest
{
    static ChaseSessionDirector Chase => ChaseSessionDirector.Instance;

    [Fact]
    public void APassCountsOnlyWhenItIsHeldAndTheLastCatchEndsTheChase()
    {
        StartChase(targets: 2);
        CarController_V2 first = Meet();
        // From 8 m ahead to 8 m behind. The pass is held for 0.4 s, undone by 10 m and made again
        // for 0.4 s. The two don't add up, so nothing is caught until the second has been held
        // longer.
        Move(-16f, first);
        GameLoop.AdvanceFor(0.4f);
        Move(10f, first);
        Move(-10f, first);
        GameLoop.AdvanceFor(0.4f);
        Assert.Equal(0, Chase.RivalsCaught);
        Until(() => Chase.RivalsCaught == 1);
        Assert.Equal(0.5f, Chase.Driven01);
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal((10000L, ChaseState.TransitionToNextRival), (Chase.LastAward, Chase.State));
        Assert.Equal(0.4f, Time.Scale, 0.001f);
        GameLoop.AdvanceFor(0.6f);
        Assert.Equal((1f, false), (Time.Scale, first.IsAlive()));

        CarController_V2 last = Meet();
        Move(-16f, last);
        Until(() => Game.CurrentState == GameState.Finished);
        // The first rival's car is gone by now, but the last one has to stay among the entrants
        // when the chase ends.
        Assert.Contains(RaceSession.Instance.Entrants, entrant => entrant.Car == last);
        Assert.Equal(("ALL RIVALS CAUGHT", "2 OF 2", 1f), (RaceEndReport.Headline, RaceEndReport.Detail, Time.Scale));
        Assert.Equal((21500L, 2L), (Chase.BestScore, Chase.MostCaught));
    }

    [Fact]
    public void ARivalsRoadBeginsWhereHeComes()
    {
        StartChase(targets: 3);
        // The player is moved on before a rival exists. The window's start must follow him there,
        // and none of that way may count as used once the rival has come.
        Move(100f, Player);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(Player.RoadDistance, Chase.RoadWindowStart, 1f);
        Meet();
        Assert.Equal(0f, Chase.ChaseDistanceUsed);
    }

    [Fact]
    public void ATeleportPastTheRivalIsNoCatch()
    {
        StartChase(targets: 0);
        Meet();
        // Here the player jumps, from 8 m behind the rival to 22 m in front. Even though the lead
        // then lasts for 2 s, it brings neither a catch nor any distance used.
        Move(30f, Player);
        GameLoop.AdvanceFor(2f);
        Assert.Equal((0L, 0f), (Chase.RivalsCaught, Chase.ChaseDistanceUsed));
    }

    [Fact]
    public void ARivalEscapesAfterFiveSecondsUnlessThePlayerComesWellBack()
    {
        StartChase(targets: 3);
        CarController_V2 rival = Meet();
        // The lead goes to 60 m, where 4 of the 5 seconds run off. Coming back to 48 m clears the
        // danger, so at 60 m the count starts afresh; 54 m is not near enough to stop it, and the
        // full 5 s pass.
        Move(52f, rival);
        GameLoop.AdvanceFor(4f);
        Move(-12f, rival);
        Assert.False(Chase.EscapeDanger);
        Move(12f, rival);
        Move(-6f, rival);
        Assert.Equal(5f, Until(() => Chase.State == ChaseState.Failed), 0.1f);
        Assert.Equal(("RIVAL ESCAPED", "RIVAL 1 OF 3"), (RaceEndReport.Headline, RaceEndReport.Detail));
    }

    [Fact]
    public void ARivalWhoDrivesHalfTheLoopAwayHasEscaped()
    {
        StartChase(targets: 3);
        CarController_V2 car = BareCar(100f, 0f);
        Chase.SendOut(new ChaseCar(car, null, null), car.RoadDistance);
        car.SetFrozen(true);
        float half = Road.SplineLength / 2f;
        // On a loop, a car more than half way round is nearer from behind. At half less 5 m the
        // rival is still ahead; 10 m more puts him 5 m past half, where the shortest distance
        // would place him behind the player. That must count as an escape and not as a catch.
        car.TeleportToDistance(Road.AdvanceRaceDistance(Player.RoadDistance, half - 5f), 0f);
        GameLoop.AdvanceFor(0.1f);
        Assert.Equal(ChaseState.RivalApproach, Chase.State);
        Move(10f, car);
        Assert.Equal((ChaseState.Failed, 0L), (Chase.State, Chase.RivalsCaught));
    }

    [Fact]
    public void WhoeverGotAwayNamesThePartsThatThePlayerLacks()
    {
        StartChase(targets: 1);
        var profile = new RaceDifficultyProfile { expectedPlayerStage = 2 };
        ChaseCar rival = ChaseCar.Spawn(ContentRegistry.BotDrivers[0], ContentRegistry.GetCarById("Citizen"), 1, 100f, profile);
        rival.Car.ApplyUpgrades(CarUpgradePlan.For(rival.Car.AppliedDefinition).InstalledAt(3));
        Chase.SendOut(rival, 100f);
        rival.Car.SetFrozen(true);
        // Loses the chase by the half-loop rule, the quickest way to a result that has reasons for
        // a loss.
        rival.Car.TeleportToDistance(Road.AdvanceRaceDistance(Player.RoadDistance, Road.SplineLength / 2f - 5f), 0f);
        GameLoop.AdvanceFor(0.1f);
        Move(10f, rival.Car);
        (StoryRaceContext.Active.IsCareerRun, StoryRaceContext.Active.LoanerCar) = (true, null);
        Assert.Equal("RIVAL'S UPGRADES ARE A STAGE AHEAD", PostRaceResult.Build(60f).LossReasons[0]);
    }

    [Fact]
    public void APauseInTheCatchsSlowMotionOutlivesAMinimisedWindow()
    {
        StartChase(targets: 0);
        Move(-16f, Meet());
        Until(() => Time.Scale < 0.5f);
        float slow = Time.Scale;
        // A scale of 0 is the game's own pause; SetPaused then plays the window going away and
        // coming back. If the slow motion wrote its scale again on the return, the game would run
        // on beneath the pause.
        Time.Scale = 0f;
        Application.SetPaused(true);
        Application.SetPaused(false);
        GameLoop.Advance();
        Assert.Equal(0f, Time.Scale);
        // Resuming hands back the slow scale, and the slow motion must still run out to 1 from
        // there.
        Time.Scale = slow;
        GameLoop.AdvanceFor(1f);
        Assert.Equal(1f, Time.Scale);
    }

    [Fact]
    public void LeavingInTheCatchsSlowMotionEndsItAndTheChase()
    {
        StartChase(targets: 0);
        Move(-16f, Meet());
        Until(() => Time.Scale < 0.5f);
        Game.AbandonRun();
        GameLoop.Advance();
        Assert.Equal((1f, ChaseState.Inactive, false), (Time.Scale, Chase.State, Chase.SpawnPending));
    }

    /// <summary>
    /// A positive lead has the rival in front. Held at 5 m he is pressed into openings until he is
    /// spent, at 20 m he gives one opening first, and at 40 m he feels nothing even in 30 s. Below
    /// zero he has been passed and counterattacks.
    /// </summary>
    [Theory]
    [InlineData(5f, 5f, 9f, "opening opening tiring opening spent")]
    [InlineData(20f, 20f, 21f, "opening spent")]
    [InlineData(-3f, -3f, 4f, "counter spent")]
    [InlineData(-0.2f, 0.2f, 2f, "counter")]
    [InlineData(-2f, 2f, 2f, "counter spent")]
    [InlineData(40f, 40f, 30f, "")]
    public void ARivalGivesUpToPressureToPatienceOrToAPass(float lead, float otherLead, float seconds, string tells)
    {
        List<string> heard = [];
        RivalTells.OpeningForced += _ => heard.Add("opening");
        RivalTells.TiringStarted += _ => heard.Add("tiring");
        RivalTells.CounterattackStarted += _ => heard.Add("counter");
        RivalTells.Spent += _ => heard.Add("spent");
        var profile = new RaceDifficultyProfile { duelHoldSeconds = 1f, duelGiveSeconds = 20f, openingEverySeconds = 2f };
        (ChaseDuelPacer duel, ChaseCar rival) = (new(), new(BareCar(lead, 0f), null, null));
        duel.Reset(7f, profile);
        // The two leads change places after each step. The pair -0.2 and 0.2 is thus a car
        // flickering across the line, which must not spend him in 2 s, while the clear swing
        // between -2 and 2 does.
        for (float time = 0f; time < seconds; time += Time.Step, (lead, otherLead) = (otherLead, lead))
            duel.StepDuel(Time.Step, rival, Player, lead, profile, fatiguePower: 1f);
        Assert.Equal(tells, string.Join(' ', heard));
    }

    void StartChase(int targets)
    {
        Spawn(race =>
        {
            race.Mode = StoryRaceMode.Chase;
            race.IsChase = true;
            race.UseFullLoop = true;
            race.ChaseTargetCount = targets;
        });
        Assert.Equal(GameState.Racing, Game.CurrentState);
        Assert.Equal(16f, Player.ActualSpeed, 0.5f);
        // Freezing comes after the speed check, as a frozen car would have no speed to show.
        // Standing still then keeps the director waiting, so the next rival is the one that the
        // test sends.
        Player.SetFrozen(true);
        GameLoop.AdvanceFor(0.5f);
        Assert.True(Chase.WaitingForSpeed);
    }

    /// <summary>A rival that has come near enough for the duel, 8 m ahead.</summary>
    static CarController_V2 Meet()
    {
        CarController_V2 car = BareCar(100f, 0f);
        Chase.SendOut(new ChaseCar(car, null, null), car.RoadDistance);
        car.SetFrozen(true);
        // Nearer, but still only approaching; it takes the teleport to 8 m to open the duel. The
        // asserts on either side pin down both states, so a changed threshold shows here and not
        // in the tests that call this.
        Move(-50f, car);
        Assert.Equal(ChaseState.RivalApproach, Chase.State);
        car.TeleportToDistance(Road.AdvanceRaceDistance(Player.RoadDistance, 8f), 0f, 3f);
        Move(0f);
        Assert.Equal(ChaseState.ChaseActive, Chase.State);
        return car;
    }
}
