/*
 * Lets computer drivers loose on test roads and checks how they slide, overtake, make way, err and
 * obey. A test sets up story or content settings first, then builds the road and the bot, adds
 * traffic if needed, and steps the simulation with Drive or DriveTo. The callback given to these
 * samples the car after each step, and the test judges the extremes or sums it gathered. Distances
 * are metres along the road, and lanes are offsets from its middle, negative on one side and
 * positive on the other.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests.AI;

public sealed class BotDriverTests : BotTest
{
    [Theory]
    [InlineData(true, false, 20f), InlineData(false, false, 8f), InlineData(true, true, 15f), InlineData(false, true, 8f)]
    public void ADriverSlidesThroughHairpinsClearOfTheWalls(bool predictive, bool driftLead, float leastSlip)
    {
        // Must come before the bot is built, as must the story race below, so that the bot starts
        // out under them.
        if (!predictive) WriteContent("DriftLeadSettings.json", """{ "predictiveDrift": { "enabled": false } }""");
        if (driftLead) StoryRaceContext.Begin(new RaceConfig { IsDriftBattle = true });
        BotDriver bot = Bot(Pass());
        (float slip, int scrapes) = (0f, 0);
        // Counts the steps spent scraping, not separate touches. 800 m lies beyond both hairpins.
        DriveTo(bot, 800f, () => (slip, scrapes) = (MathF.Max(slip, bot.Car.BodyDriftAngle), scrapes + (bot.Car.IsWallScraping ? 1 : 0)));
        Assert.InRange(slip, leastSlip, 60f);
        Assert.InRange(scrapes, 0, predictive ? 0 : 25);
        Assert.Equal((predictive, driftLead), (bot.PredictionCandidateCount > 0, bot.PaceScript == null));
    }

    [Fact]
    public void WhoeverHasCaughtHisSlideDoesNotThrowTheCarAgainInTheSameBend()
    {
        BotDriver bot = StrongBot(Pass());
        DriveTo(bot, 165f);
        Assert.True(bot.Car.BodyDriftAngle > 20f);
        // A car right beside him at the same speed gives him cause to catch the slide. The bend
        // starts at 150 m and runs for about 74 m (radius 25, 170 degrees), so 215 m is still in
        // it.
        CarController_V2 beside = Traffic(bot, bot.Car.RoadDistance, -2.2f, bot.Car.ActualSpeed);
        Drive(0.6f);
        Assert.True(bot.Car.BodyDriftAngle < 20f);
        beside.Node.DestroyNow();
        DriveTo(bot, 215f, () => Assert.True(bot.Car.BodyDriftAngle < 20f));
    }

    [Fact]
    public void TheTailComesBackInOneSwingWhereABendOpensInSteps()
    {
        // Four bends in a row with radii of 24, 30, 50 and 120, so the road opens a little at each
        // join, where a nervous driver would twitch.
        BotDriver bot = StrongBot(
            new TestRoad().Straight(150f).Bend(24f, 150f).Bend(30f, 16f).Bend(50f, 10f).Bend(120f, 4f).Straight(200f).Spawn());
        DriveTo(bot, 195f);
        Assert.True(bot.Car.BodyDriftAngle > 35f);
        (float slip, float extreme, int swings) = (bot.Car.BodyDriftAngle, 0f, 0);
        DriveTo(bot, 265f, () =>
        {
            float rate = (bot.Car.BodyDriftAngle - slip) / Time.Step;
            slip = bot.Car.BodyDriftAngle;
            bool slows = swings % 2 == 1;
            // Finds the turning points in the rate at which the angle changes, and ignores wobbles
            // of up to 30. While swings is even it follows the highest rate, while odd the lowest.
            // With rates of 0, -40, -100 and -65, the -40 counts as the first turn and the -65,
            // more than 30 above the lowest, as the second. One more wave would make three.
            if (slows ? rate > extreme + 30f : rate < extreme - 30f) (extreme, swings) = (rate, swings + 1);
            else extreme = slows ? MathF.Min(extreme, rate) : MathF.Max(extreme, rate);
        });
        Assert.Equal(2, swings);
    }

    /// <summary>In a car that slides far.</summary>
    static BotDriver StrongBot(RaceTrack road)
    {
        BotDriver bot = Bot(road);
        CarDefinition strong = ContentRegistry.GetCarById("GT4R");
        // The definition goes on first, as the upgrades are planned for that same car.
        bot.Car.ApplyDefinition(strong);
        bot.Car.ApplyUpgrades(CarUpgradePlan.For(strong).InstalledAt(2));
        return bot;
    }

    [Fact]
    public void DrivingAllocatesNothing()
    {
        BotDriver bot = Bot(Pass());
        Traffic(bot, 60f, 0f, 15f);
        // Drives a stretch first, so that what is allocated once at the start stays out of the
        // measurement.
        DriveTo(bot, 250f);
        Assert.InRange(AllocatedBy(static () => GameLoop.AdvanceFor(10f)), 0, 500);
    }

    [Theory]
    [InlineData(3.5f, true), InlineData(2.6f, false)]
    public void ASlowCarIsPassedWhereThereIsRoomAndNeverHit(float halfWidth, bool passes)
    {
        BotDriver bot = Bot(Straight(halfWidth));
        CarController_V2 slow = Traffic(bot, 120f, 0f, 15f);
        Drive(25f, () => Assert.False(bot.Car.HasActiveCarContact || bot.Car.IsWallScraping));
        Assert.Equal(passes, bot.Car.RoadDistance > slow.RoadDistance + 10f);
    }

    [Fact]
    public void NobodyPullsOutWhileHisShotBurns()
    {
        BotDriver bot = Bot(Straight(3.5f));
        // A slower car 10 m ahead gives him a reason to pull out at once. The last check needs it
        // too: he must pass once the nitro is spent, or the loop would prove nothing.
        Traffic(bot, 110f, 0f, 28f);
        bot.Car.TeleportToDistance(100f, 30f);
        bot.Car.ApplyUpgrades(CarUpgradePlan.For(ContentRegistry.GetCarById("Citizen")).InstalledAt(2));
        bot.Car.BeginNitroRace();
        Assert.True(bot.Car.TryActivateNitro());
        while (bot.Car.Nitro.Active) Drive(Time.Step, () => Assert.False(bot.IsPassing));
        bool passes = false;
        Drive(5f, () => passes |= bot.IsPassing);
        Assert.True(passes);
    }

    [Theory]
    [InlineData(true), InlineData(false)]
    public void ACarThatBrakesForABendIsInTheWayAlsoInAnotherLane(bool brakes)
    {
        BotDriver bot = Bot(Pass());
        CarController_V2 ahead = Traffic(bot, 130f, -1.6f, 25f);
        // Its driver would overwrite the brake that is set by hand on the next line.
        ahead.Node.Get<SimpleDriver>().Enabled = false;
        ahead.SetDriveInputs(0f, brakes ? 1f : 0f);
        bot.Car.TeleportToDistance(100f, 40f, 1.6f);
        Drive(Time.Step);
        // The cap is finite only when traffic holds the bot back. The lanes are 3.2 m apart, so
        // without braking the car ahead is no obstacle.
        Assert.Equal(brakes, float.IsFinite(bot.TrafficSpeedCap));
    }

    [Fact]
    public void WhoeverMakesWayForAFastCarDoesNotTurnBackForASlowOneBesideIt()
    {
        BotDriver bot = Bot(Straight(3.5f));
        // This car closes at 10 m/s from 20 m behind and arrives in 2 s; the next one gains only 1
        // m/s. Turning away from the slow one would lead into the fast one's lane.
        Traffic(bot, 80f, -2f, 50f);
        Traffic(bot, 92f, 0.8f, 41f);
        bot.Car.TeleportToDistance(100f, 40f);
        Drive(0.5f, () => Assert.True(bot.TargetLateral > -0.5f));
    }

    [Fact]
    public void WhoeverMakesWayKeepsToTheSideThatTheOtherSawHimChoose()
    {
        BotDriver bot = Bot(Straight(3.5f));
        CarController_V2 chaser = Traffic(bot, 70f, 0.5f, 55f);
        bot.Car.TeleportToDistance(100f, 40f);
        Drive(0.4f);
        Assert.True(bot.TargetLateral < -1f);
        // Puts the chaser into the very lane that the bot has chosen. Changing sides now would
        // have both swerve again and again.
        chaser.TeleportToDistance(chaser.RoadDistance, 55f, -1.8f);
        Drive(0.4f, () => Assert.True(bot.TargetLateral < -1f));
    }

    [Fact]
    public void AnOpeningIsToldAndThenCostsPaceInTheNextCorner()
    {
        // toldAt stays 0 if no tell comes, and the distance to the first corner then falls outside
        // the 4 to 25 m asked for below.
        BotDriver bot = Bot(Pass());
        (float toldAt, float lowestPace, float hardestSteering) = (0f, 1f, 0f);
        RivalTells.MistakeTellStarted += teller => toldAt = teller.Car.RoadDistance;
        bot.RequestOpening();
        DriveTo(bot, 300f, () =>
        {
            lowestPace = MathF.Min(lowestPace, bot.Car.ExternalPaceMultiplier);
            if (bot.MistakeTell01 > 0f) hardestSteering = MathF.Max(hardestSteering, MathF.Abs(bot.SteeringCommand));
        });
        Assert.InRange(hardestSteering, 0.05f, 0.5f);
        Assert.InRange(bot.TrackData.Corners[0].entryDistance - toldAt, 4f, 25f);
        Assert.Equal((0.83, false), (Math.Round(lowestPace, 2), bot.OpeningPending));
    }

    [Fact]
    public void AScriptedScrapeHappensInItsCornerAndTheDriverGoesOn()
    {
        BotDriver bot = Bot(Pass(), new RaceDifficultyProfile { wallScrapeProgress = 0.05f, mistakesMiddle = 0 });
        List<float> hits = [];
        bot.Car.WallHit += (_, _) => hits.Add(bot.Car.RoadDistance);
        DriveTo(bot, 800f);
        Assert.NotEmpty(hits);
        // The first bend starts at 150 m and ends near 224 m, and the limit leaves some room for
        // the way out.
        Assert.All(hits, distance => Assert.InRange(distance, 150f, 270f));
    }

    [Fact]
    public void ADirectorsCapAndFreezeAreObeyed()
    {
        BotDriver bot = Bot(Straight());
        bot.SetRendezvousSpeedCap(0.2f, 1f);
        Drive(6f);
        // A cap below the minimum race speed is raised to it, so 0.2 does not bring the car to a
        // halt.
        Assert.Equal(BotDriver.MinimumRaceSpeed, bot.Car.ActualSpeed, 0.5f);
        bot.ClearRendezvousSpeedCap();
        Drive(6f);
        Assert.True(bot.Car.ActualSpeed > 20f);
        bot.SetRendezvousSpeedCap(15f, 1f);
        Drive(4f);
        Assert.Equal(15f, bot.Car.ActualSpeed, 1f);
        bot.SetRaceActive(false);
        Drive(0.1f);
        // Ending the race stops the car outright: no brake takes off 15 m/s within 0.1 s.
        Assert.Equal((0f, 1f), (bot.Car.ActualSpeed, bot.Car.BrakeInput));
    }

    [Fact]
    public void ADriverWithoutARoadSaysSoAndRests()
    {
        BotDriver bot = CarRig.SpawnBare().Node.Add<BotDriver>();
        bot.Configure(new BotDriverDefinition(), null, null, null, null, 0);
        Assert.False(bot.Enabled);
        Assert.Contains("Incomplete", Assert.Single(TakeErrors()));
    }

    [Fact]
    public void ADriftRivalWithBetterDialsHoldsMoreAngleAndComesNearerItsZone()
    {
        StoryRaceContext.Begin(new RaceConfig { IsDriftBattle = true });
        RaceTrack road = Pass();
        var stretch = new DriftStretch(20f, 130f, 660f) { Zones = [new(180f, 194f, -2f, -1f, false)], RearOffset = 2f, ZoneLimit = 2.6f };
        var runs = Array.ConvertAll([0f, 1f], dial =>
        {
            BotDriver bot = Bot(road, driver: new() { zoneAccuracy = dial, driftQuality = dial, transferQuality = dial });
            bot.BeginDriftBattlePilot("pass", stretch);
            Assert.Equal(681, bot.DriftPilotPlan.Count);
            (float sliding, int scrapes) = (0f, 0);
            DriveTo(bot, 660f, () =>
            {
                // Angle times speed, summed over equal steps, weighs the angle by the metres
                // covered. A slow car gains nothing from its extra steps: 50 steps at 20 m/s count
                // as much as 100 at 10.
                sliding += MathF.Abs(bot.Car.BodyDriftAngle) * bot.Car.ActualSpeed;
                scrapes += bot.Car.IsWallScraping ? 1 : 0;
            });
            Assert.InRange(scrapes, 0, 25);
            float line = bot.DriftPilotPlan.Sample(186f).Lateral;
            // The first car has to be gone before the second run uses the same road.
            bot.Node.DestroyNow();
            return (Sliding: sliding, Line: line);
        });
        // The zone lies between -2 and -1, so the smaller offset at 186 m is the nearer one.
        Assert.True(runs[1].Sliding > runs[0].Sliding && runs[1].Line < runs[0].Line, $"{runs[0]} {runs[1]}");
    }

    /// <summary>
    /// Corners on opposite sides need an even number of swings and corners on the same side an odd
    /// one, so 2 becomes 3. A side of 0 asks for nothing.
    /// </summary>
    [Theory]
    [InlineData(1, -1, 2), InlineData(1, 1, 3), InlineData(0, 1, 2)]
    public void AWeaveArrivesOnTheNextCornersSide(int before, int after, int swings) =>
        Assert.Equal(swings, DriftBattleRivalPlan.CountSwings(40f, 19f, before, after));

    /// <summary>
    /// A tier of 0 leaves the choice to the skill; any other tier here decides by itself.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0, "NORMAL"), InlineData(-1f, 0, "BEGINNER"), InlineData(0f, 6, "HARD"), InlineData(0f, 14, "ELITE")]
    public void ALeadsStyleFollowsTheTierOrElseItsSkill(float skill, int tier, string style) =>
        Assert.Equal(style, DriftLeadSettings.Load().ResolveLeadStyle(skill, tier).name);
}
