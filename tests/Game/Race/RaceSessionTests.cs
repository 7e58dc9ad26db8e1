using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Race;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class RaceSessionTests : RaceTest
{
    static string Results => string.Join(' ', Session.Results.Select(line => line.Name + (line.Finished ? "" : "-")));

    [Theory]
    [InlineData(StoryRaceMode.Sprint, "Ann YOU- RIVAL-"), InlineData(StoryRaceMode.TimeTrial, "Ann YOU RIVAL-")]
    public void ASprintEndsWithItsWinnerAndAnOpenRaceWithThePlayer(StoryRaceMode mode, string results)
    {
        Race(race => (race.Mode, race.Opponents) = (mode, [new RaceOpponent()]));
        CarController_V2 ann = AddRival("Ann", 100f);
        AddRival(" ", 20f);
        Move(Road.RaceLength - 90f, Player, ann);
        Assert.Equal(mode == StoryRaceMode.Sprint, Session.ResultsAreFinal);
        Move(95f, Player);
        Assert.Equal(results, Results);
        Assert.Equal(mode == StoryRaceMode.Sprint ? "RIVAL'S TIME" : "TIME", PostRaceResult.Build(Run.RunElapsed).HeroCaption);

        // Second of three is on the podium, but has not finished if the winner ended the race. A time trial is won against the clock.
        GameLoop.Advance();
        int finished = mode == StoryRaceMode.Sprint ? 0 : 1;
        Assert.Equal((finished, 1, finished), (PlayerStats.TotalWins, PlayerStats.TotalPodiums, PlayerStats.Data.cleanFinishes));
    }

    [Theory]
    [InlineData(StoryRaceMode.Sprint, 0.5f, "Ann YOU"), InlineData(StoryRaceMode.Sprint, -0.5f, "YOU Ann")]
    [InlineData(StoryRaceMode.TimeTrial, 0.5f, "Ann YOU"), InlineData(StoryRaceMode.TimeTrial, -0.5f, "YOU Ann")]
    public void WhoeverIsAheadWinsAFinishWithinOneStepByWhatHeIsAhead(StoryRaceMode mode, float ahead, string results)
    {
        Race(race => race.Mode = mode);
        Player.SetFrozen(true);
        CarController_V2 ann = AddRival("Ann", 0f);
        Move(Run.RemainingDistance - 50f, Player, ann);
        Player.TeleportToDistance(Road.AdvanceRaceDistance(Road.RaceEndDistance, -1f));
        ann.TeleportToDistance(Road.AdvanceRaceDistance(Road.RaceEndDistance, ahead - 1f), 0f, 3f);
        GameLoop.Advance(Time.Step);
        Assert.Equal(results, Results);
        Assert.InRange(Session.Results[1].Behind, 0.3f, 0.7f);
    }

    [Fact]
    public void HoweverMuchWasLostOnTheRoadTheResultsFirstNameThePartsThatThePlayerLacks()
    {
        Race(race => (race.Mode, race.Opponents) = (StoryRaceMode.Sprint, [new RaceOpponent()]));
        CarController_V2 ann = AddRival("Ann", 100f);
        Move(20f, Player, ann);
        RaceFightLog fight = Session.FightLog;
        (fight.RunSeconds, fight.CornerSecondsLost, fight.StraightSecondsLost) = (60f, 90f, 90f);
        (fight.PlayerStage, fight.RivalStage) = (0, 3);
        Move(Road.RaceLength - 110f, Player, ann);
        StoryRaceContext.Active.LoanerCar = null;
        Assert.Equal("RIVAL'S UPGRADES ARE 3 STAGES AHEAD", PostRaceResult.Build(60f).LossReasons[0]);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void TurningRoundAtTheStartBringsNobodyNearerToTheLine(bool rival)
    {
        Race(race => race.Mode = StoryRaceMode.Sprint);
        Player.SetFrozen(true);
        if (rival) AddRival("Ann", 5f);
        Move(-30f, Player);
        Move(Road.RaceLength + 10f, Player);
        Assert.True(FinishLineTrigger.IsRunUnderWay);
        Move(20f, Player);
        Assert.False(FinishLineTrigger.IsRunUnderWay);
    }

    [Theory]
    [InlineData(true, "YOU Ann-", 1), InlineData(false, "Ann- YOU-", 0)]
    public void ASkipWinsAndAWreckDoesNot(bool skip, string results, int wins)
    {
        // An opponent without a driver is left off the grid, but makes it a race that the story can judge lost.
        Race(race => (race.Mode, race.Opponents) = (StoryRaceMode.Sprint, [new RaceOpponent()]));
        AddRival("Ann", 100f);
        if (skip) Run.SkipToFinish();
        else Run.FinishEarly(RaceEndCause.DamageBudgetSpent);
        GameLoop.Advance();
        Assert.Equal((results, wins, wins), (Results, PlayerStats.TotalWins, PlayerStats.TotalPodiums));
    }

    [Fact]
    public void ABattleIsWonAtOnceButLostOnlyAfterAGraceThatGainingHolds()
    {
        Race(race => race.Mode = StoryRaceMode.Battle);
        AddRival("Ann", 5f);
        Move(160f, Player);
        Assert.Equal(("KNOCKOUT", "150 m CLEAR"), (RaceEndReport.Headline, RaceEndReport.Detail));

        Race(race => race.Mode = StoryRaceMode.Battle);
        Player.SetFrozen(true);
        AddRival("Ann", 200f);
        GameLoop.AdvanceFor(2f);
        for (int step = 0; step < 200; step++) Move(0.1f, Player);
        Assert.True(Session.TryGetBattleLossCountdown(out float remaining, out _, out BattleLossHold hold));
        Assert.Equal(BattleLossHold.Gaining, hold);
        Assert.Equal(3f, remaining, 0.2f);
        Assert.InRange(Until(() => Session.ResultsAreFinal), 3f, 4.5f);
        Assert.Equal(("LEFT BEHIND", "Ann YOU-"), (RaceEndReport.Headline, Results));
    }

    [Fact]
    public void PlaceGapAndThreatFollowTheCars()
    {
        Player.SetFrozen(true);
        Move(100f, Player);
        CarController_V2 ann = AddRival("Ann", -31f);
        AddRival("Bo", 12f);
        int changes = 0;
        Session.RearThreatChanged += () => changes++;
        Move(0f);
        Assert.Null(Session.RearThreat.Bot);
        Move(11f, ann);
        Move(5f, ann);
        Assert.Equal((1, 15f), (changes, MathF.Round(Session.RearThreat.GapMetres)));
        Assert.True(Session.TryGetPlayerPosition(out int place, out int field));
        Assert.True(Session.TryGetRivalGap(out float metres, out _, out _, out bool ahead, out string name, out _));
        Assert.Equal((2, 3, "Bo", true, 12f), (place, field, name, ahead, MathF.Round(metres)));
    }

    [Fact]
    public void TheGapInSecondsIsHowLongAgoTheOtherWasHereHoweverSlowTheCarsAre()
    {
        Player.SetFrozen(true);
        CarController_V2 ann = AddRival("Ann", 5f);
        Move(30f, ann);
        GameLoop.AdvanceFor(2f);
        Move(20f, Player);
        Assert.True(Session.TryGetRivalGap(out _, out float behind, out _, out _, out _, out _));
        GameLoop.AdvanceFor(1f);
        Move(20f, Player);
        Assert.True(Session.TryGetRivalGap(out _, out float ahead, out _, out bool rivalLeads, out _, out _));
        Assert.Equal((2f, 0f, false), (MathF.Round(behind, 1), MathF.Round(ahead, 1), rivalLeads));
    }

    [Fact]
    public void TheGapInSecondsDoesNotTremble()
    {
        CarController_V2 ann = AddRival("Ann", 0f);
        ann.SetFrozen(false);
        Player.TeleportToDistance(Road.AdvanceRaceDistance(Player.RoadDistance, 40f), 12f);
        ann.TeleportToDistance(Road.AdvanceRaceDistance(ann.RoadDistance, 60f), 12f, 3f);
        List<float> gaps = [];
        for (int frame = 0; frame < 240; frame++)
        {
            GameLoop.Advance(1f / 60f);
            if (Session.TryGetRivalGap(out _, out float seconds, out _, out _, out _, out _)) gaps.Add(seconds);
        }
        Assert.InRange(gaps[^60..].Zip(gaps[^59..], (before, after) => MathF.Abs(after - before)).Max(), 0f, 0.008f);
    }

    [Fact]
    public void CarsOfOneModelWearNumbersOfTheirOwn()
    {
        Race(race =>
        {
            race.Opponents = (Drive.Setup with { Rivals = 3 }).ToRace().Opponents;
            foreach (RaceOpponent opponent in race.Opponents) opponent.Car = Player.AppliedDefinition;
        });
        Assert.Equal(4, Session.Entrants.Select(entrant => entrant.Car.Node.FindInChildren<LicensePlateView>().Number).Distinct().Count());
    }

    [Fact]
    public void ALocalRivalIsAnnouncedWithThePartsThatHeRacesWith()
    {
        RaceConfig race = SideTrials.Build(SideWorkKind.Sprint, Drive.Setup.Track.Id, "vuzezad-s1", tier: 5, rival: 0);
        VersusSide announced = VersusSides.Rival(race, race.Opponents[0]);
        StoryRaceContext.Begin(race);
        Game.SpawnAndBeginRace();
        AwaitSpawn();
        Assert.Equal(Session.Bots[0].Car.NitroUpgradeStage, CarPerformanceStore.CompletedStage(announced.Car, announced.Build));
    }

    [Theory]
    [InlineData(5f, 20f, 0f, 9.375f), InlineData(7f, 20f, 0f, 0f), InlineData(1f, 27.6f, 0f, 0f), InlineData(5f, 20f, 1.6f, 0f)]
    [InlineData(5f, 20f, 1.6f, 9.375f, true), InlineData(9f, 20f, 0f, 5.2f, true), InlineData(5f, 20f, 2.5f, 0f, true)]
    [InlineData(-0.1f, 20f, 0f, 0f), InlineData(-0.1f, 20f, 0f, 16f, true), InlineData(5f, 20f, -0.5f, 9.375f, true, 6f)]
    public void ACarAboutToRamIsSlowedToATouch(
        float gap, float frontSpeed, float aside, float deceleration, bool frontBrakes = false, float swing = 0f)
    {
        (CarController_V2 rear, CarController_V2 front) = (BareCar(10f, 0f), BareCar(30f, 0f));
        rear.SetFrozen(false);
        front.SetFrozen(false);
        rear.TeleportToDistance(rear.RoadDistance, 30f);
        front.TeleportToDistance(rear.RoadDistance + gap + 2f * Session.GetCollisionBody(rear).HalfLength, frontSpeed, aside);
        front.SetDriveInputs(0f, frontBrakes ? 1f : 0f);
        Road.GetPointAtDistance(rear.RoadDistance, out _, out _, out Vector3 right);
        rear.Rigidbody.Velocity += swing * right;
        float before = rear.RoadPlaneVelocity.X;
        Session.ApplyAntiRamBrake(front, rear, Time.Step);
        Assert.Equal(deceleration, (before - rear.RoadPlaneVelocity.X) / Time.Step, 0.4f);
    }

    [Theory]
    [InlineData(0f, true), InlineData(5f, false)]
    public void ABurningShotYieldsToASlowerCarInTheWay(float aside, bool yields)
    {
        Player.ApplyUpgrades(CarUpgradePlan.For(Player.AppliedDefinition).InstalledAt(1));
        Player.BeginNitroRace();
        Player.TeleportToDistance(Player.RoadDistance, 30f);
        CarController_V2 ann = AddRival("Ann", 14f, aside);
        ann.SetFrozen(false);
        ann.TeleportToDistance(ann.RoadDistance, 20f, aside);
        Assert.True(Player.TryActivateNitro());
        for (int step = 0; step < 20; step++) GameLoop.Advance(Time.Step);
        Assert.InRange(Player.Nitro.Telemetry.pushingSeconds, yields ? 0f : 0.2f, yields ? 0.1f : 0.4f);
    }

    [Theory]
    [InlineData(5f, 2.4f, 15f, true), InlineData(5f, 2.6f, 15f, false), InlineData(12.5f, 0f, 15f, false), InlineData(5f, 0f, 11f, false)]
    public void ACarIsInTowOnlyCloseBehindAndAtSpeed(float behind, float aside, float speed, bool towed)
    {
        Player.TeleportToDistance(Player.RoadDistance, speed);
        AddRival("Ann", behind, aside);
        RaceSlipstream.Step([.. Session.Entrants], Road, running: true, 1.5f);
        Assert.Equal(towed ? 1f : 0f, Player.Slipstream01);
    }

    [Fact]
    public void AStepOfARaceAllocatesNothing()
    {
        AddRival("Ann", 900f);
        AddRival("Bo", -20f);
        Drive.StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(30f);
        long[] allocated = [.. Enumerable.Range(0, 400).Select(_ => AllocatedOnceBy(static () => GameLoop.Advance(Time.Step))).Order()];

        // Now and then a word is longer than any before it, or a sound joins one that still plays.
        Assert.Equal(0, allocated[^20]);
    }

    [Fact]
    public void DrivingIsBookedOnceAndAnAbandonedRunIsNoFinish()
    {
        Drive.StartAutopilot(cornerBias: 1f);
        GameLoop.AdvanceFor(25f);
        float driven = Run.RaceProgress;
        Game.AbandonRun();
        Assert.Equal(driven, PlayerStats.Data.distanceMeters, driven * 0.05f);
        Assert.InRange(PlayerStats.Data.driftMeters, 12, driven);
        Assert.Equal((1, 0, 0f), (PlayerStats.TotalStarted, PlayerStats.TotalFinished, LocalRecords.TopSpeed("Vuzezad.s1")));

        Race();
        Player.TeleportToDistance(Player.RoadDistance, 20f);
        Move(Road.RaceLength, Player);
        GameLoop.Advance();    // the frame of the finish leaves it to the next
        Assert.Equal((2, 1, 1), (PlayerStats.TotalStarted, PlayerStats.TotalFinished, PlayerStats.Data.cleanFinishes));
        Assert.True(LocalRecords.TopSpeed("Vuzezad.s1") > 50f);
    }

    [Theory]
    [InlineData(CameraView.Chase, -4.5f, 0f, 1f), InlineData(CameraView.Chase, -4.5f, 3f, 0f), InlineData(CameraView.Chase, 5f, 0f, 0f)]
    [InlineData(CameraView.Front, 4.5f, 0f, 0f)]
    public void OnlyARivalBetweenTheCameraAndThePlayerDissolves(CameraView view, float ahead, float aside, float fade)
    {
        Race();
        Until(() => !GameManager.GameplayCamera.ListenAtLens);
        if (view == CameraView.Front) GameManager.GameplayCamera.CycleView();
        // As on a rise, where whoever follows is farther below it.
        GameManager.GameplayCamera.ContextHeightOffset = 0.4f;
        CarController_V2 rival = AddRival("Near", ahead, Player.LateralOffset + aside);
        Material paint = Player.Node.FindAllInChildren<Renderer>()
            .First(renderer => renderer.Material?.Has(CarDitherFade.GhostFadeId) == true).Material;
        var body = rival.Node.Add(new MeshRenderer { Material = paint });
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal(fade, body.Block.GetFloat(CarDitherFade.GhostFadeId), 0.01f);

        // Once gone he stays so, until he is clear of the lens.
        foreach (var (lateral, left) in ((float, float)[])[(2.2f, fade), (4.5f, 0f), (aside, fade)])
        {
            rival.TeleportToDistance(rival.RoadDistance, 0f, Player.LateralOffset + lateral);
            GameLoop.AdvanceFor(0.3f);
            Assert.Equal(left, body.Block.GetFloat(CarDitherFade.GhostFadeId), 0.01f);
        }

        // Behind the line the lens begins where it was.
        GameManager.GameplayCamera.ContextHeightOffset = 0f;
        GameLoop.AdvanceFor(0.1f);
        GameManager.GameplayCamera.BeginFinishEaseOut();
        GameLoop.Advance();
        Assert.Equal(fade, body.Block.GetFloat(CarDitherFade.GhostFadeId), 0.01f);

        // Then it rises, and whoever follows drives out from under it whole.
        GameLoop.AdvanceFor(2f);
        rival.TeleportToDistance(Road.AdvanceRaceDistance(Player.RoadDistance, -10f), 0f, Player.LateralOffset);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal(0f, body.Block.GetFloat(CarDitherFade.GhostFadeId));

        // The results take it over, and show it whole.
        new CarDissolve(rival.Node).Show(0f);
        Assert.Equal(0f, body.Block.GetFloat(CarDitherFade.GhostFadeId));
    }

    [Theory, InlineData(6f, 0.55f), InlineData(-2f, 0.1f), InlineData(-4.5f, 0f)]
    public void AGhostThatIsOvertakenDoesNotLieOverTheRoad(float ahead, float reveal)
    {
        Race();
        Until(() => !GameManager.GameplayCamera.ListenAtLens);
        var trace = new DriftBattleRivalTrace();
        trace.Begin(1f, null);
        for (int i = 0; i < 3; i++) trace.Record(Player.Node.Position + Player.Node.Forward * ahead, Player.Node.Rotation);
        trace.Stop();
        var parent = new Node("Battle");
        DriftBattleRivalGhost.Build(Player, parent).Play(trace, 1f, live: true, Time.Step);
        Material shell = parent.FindAllInChildren<MeshRenderer>().First().Material;
        Assert.Equal(reveal, shell.Properties.GetFloat(CarDitherFade.GhostFadeId), 0.01f);
    }
}
