using Vantor.AI;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests.AI;

public sealed class PaceTests : BotTest
{
    [Theory]
    [InlineData(RaceScriptShape.FrontRunner, 0.3f, -100f, 1f, 1.2f, 1.03f)]
    [InlineData(RaceScriptShape.FrontRunner, 0.3f, -20f, 1f, 1.2f, 1f)]    // in sight: no extra top speed
    [InlineData(RaceScriptShape.FrontRunner, 0.3f, 100f, -1f, 0.88f, 0.95f)]
    [InlineData(RaceScriptShape.None, 0.3f, -100f, 0f, 1f, 1f)]
    [InlineData(RaceScriptShape.Hunter, 0.55f, -1f, 0.764f, 1.153f, 1f)]    // he pounces
    [InlineData(RaceScriptShape.Ace, 0.02f, 15f, 0f, 1f, 1f), InlineData(RaceScriptShape.Ace, 0.02f, 100f, -1f, 0.88f, 0.95f)]
    [InlineData(RaceScriptShape.FrontRunner, 0.9f, 100f, 0f, 1f, 0.98f)]    // the decider is honest
    [InlineData(RaceScriptShape.FrontRunner, 0.9f, -100f, 0.5f, 1.1f, 0.98f), InlineData(RaceScriptShape.Hunter, 1f, -100f, 0f, 1f, 0.98f)]
    public void TheScriptPullsTowardsItsGap(RaceScriptShape shape, float progress, float lead, float assist, float power, float top)
    {
        RaceTrack road = Straight();
        (CarController_V2 rival, CarController_V2 player) = (Place(road, progress * road.RaceLength), Place(road));
        var script = new RacePaceScript(new RaceDifficultyProfile { shape = shape }, RaceTrackData.Build(road, ""), rival);
        script.BeginRace();
        for (int step = 0; step < 150; step++) script.Step(Time.Step, player, lead, playerQuality: 0f);
        Assert.Equal(assist, script.Assist, 0.01f);
        Assert.Equal(power, script.PowerMultiplier, 0.005f);
        Assert.Equal(top, script.TopSpeedMultiplier, 0.005f);
    }

    [Fact]
    public void AFrontRunnerIsCaughtOnlyOnceHeHasLed()
    {
        RaceTrack road = Straight();
        (CarController_V2 rival, CarController_V2 player) = (Place(road, 0.3f * road.RaceLength), Place(road));
        var profile = new RaceDifficultyProfile { beats = [new() { gapSeconds = 0.5f }, new() { progress = 0.2f, gapSeconds = -0.4f }] };
        var script = new RacePaceScript(profile, RaceTrackData.Build(road, ""), rival);
        script.BeginRace();
        Assert.Equal(0.5f, TargetWithLead(-10f));
        Assert.Equal(-0.4f, TargetWithLead(10f));
        Assert.Equal(-0.4f, TargetWithLead(-10f));

        float TargetWithLead(float metres)
        {
            for (int step = 0; step < 300; step++) script.Step(Time.Step, player, metres, playerQuality: 0f);
            return script.TargetGapSeconds;
        }
    }

    [Theory]
    [InlineData(RivalNitroPolicy.Full, 700f, false, true), InlineData(RivalNitroPolicy.Full, 125f, false, false)]
    [InlineData(RivalNitroPolicy.Defend, 700f, false, false), InlineData(RivalNitroPolicy.Defend, 700f, true, true)]
    [InlineData(RivalNitroPolicy.None, 700f, true, false)]
    [InlineData(RivalNitroPolicy.Defend, 700f, false, true, true), InlineData(RivalNitroPolicy.Defend, 125f, false, false, true)]
    public void NitroIsWoundUpAndFiredOnlyOnAnOpenRoad(
        RivalNitroPolicy policy, float distance, bool requested, bool fires, bool passes = false)
    {
        RaceTrack road = Pass();
        CarController_V2 car = Place(road, distance, 30f, definition: ContentRegistry.GetCarById("Citizen"));
        car.ApplyUpgrades(CarUpgradePlan.For(car.AppliedDefinition).InstalledAt(1));
        car.BeginNitroRace();
        var pilot = new RivalNitroPilot(new RaceDifficultyProfile { nitro = policy }, RaceTrackData.Build(road, ""), car, seed: 1);
        if (requested) pilot.RequestAnswer();
        var context = new NitroContext { racing = true, needsPace = true, raceLength = 2000f };
        int firedAt = Enumerable.Range(0, 50).FirstOrDefault(_ => Step(), -1);
        Assert.InRange(firedAt, fires ? 20 : -1, fires ? 21 : -1);

        bool Step()
        {
            if (passes) pilot.RequestPass();
            return pilot.Step(Time.Step, context, answersOnly: false);
        }
    }

    [Fact]
    public void AChallengeIsAnsweredAsSoonAsTheRoadAllows()
    {
        RaceTrack road = Pass();
        CarController_V2 car = Place(road, 125f, 30f, definition: ContentRegistry.GetCarById("Citizen"));
        car.ApplyUpgrades(CarUpgradePlan.For(car.AppliedDefinition).InstalledAt(1));
        car.BeginNitroRace();
        var data = RaceTrackData.Build(road, "");
        var profile = new RaceDifficultyProfile { nitro = RivalNitroPolicy.Defend };
        RivalNitroPilot[] pilots = [.. Enumerable.Range(1, 20).Select(seed => new RivalNitroPilot(profile, data, car, seed))];
        Assert.Equal(0, CountAnswers(playerBoostStarted: true));
        car.TeleportToDistance(700f, 30f);
        Assert.InRange(CountAnswers(playerBoostStarted: false), 6, 19);

        int CountAnswers(bool playerBoostStarted)
        {
            var context = new NitroContext { racing = true, playerBoostStarted = playerBoostStarted, raceLength = 2000f };
            foreach (RivalNitroPilot pilot in pilots)
            {
                pilot.Notice(Time.Step, context);
                pilot.Step(Time.Step, context, answersOnly: false);
            }
            return pilots.Count(pilot => pilot.WindingUp);
        }
    }

    [Fact]
    public void CleanCornersRaiseThePlayersQualityAndOneLongRubCountsOnce()
    {
        BotDriver player = Bot(Pass());
        var quality = new PlayerDrivingQuality();
        float best = 0f;
        DriveTo(player, 700f, () =>
        {
            quality.Step(Time.Step, player.Car, player.TrackData);
            best = MathF.Max(best, quality.Value);
        });
        Assert.InRange(best, 0.14f, 1f);

        quality.Reset();
        player.DestroyNow();
        player.Car.SetFrozen(false);
        player.Car.TeleportToDistance(800f, 20f, 2.3f);
        player.Car.SetSteeringInput(0.4f);
        Drive(2f, () => quality.Step(Time.Step, player.Car, player.TrackData));
        Assert.InRange(quality.Value, -0.45f, -0.35f);
    }

    [Fact]
    public void ALoopIsReadAcrossItsSeam()
    {
        RaceTrack road = new TestRoad { Loop = true }.Straight(100f).Bend(40f, 180f).Straight(100f).Bend(40f, 180f).Spawn();
        var data = RaceTrackData.Build(road, "");
        BotRoadGeometry geometry = BotRoadGeometry.Acquire(data);
        Assert.Same(geometry, BotRoadGeometry.Acquire(data));
        Assert.Equal(0, data.CornerIndexAt(road.SplineLength + 160f, 0f));
        Assert.Equal(1f / 40f, geometry.CurvatureWindow(geometry.IndexAtDistance(road.SplineLength + 140f), 20f), 0.002f);

        road.GetPointAtDistance(3f, out Vector3 point, out _, out _);
        Assert.Equal(3f, geometry.ProgressAt(point, geometry.Advance(point, geometry.Count - 2)), 0.1f);
    }
}
