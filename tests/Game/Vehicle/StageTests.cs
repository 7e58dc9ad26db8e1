/*
 * Puts the registered cars on the real stages and on generated roads, and checks that they stay
 * off the walls, brake in time and accelerate as their parts promise. A SimpleDriver steers in
 * most tests, while the simulation is sampled through the Drive callback. Counters of brake lamp
 * or pedal changes catch stutter that the final speed would not show. Tests that try several cars
 * in turn on one road destroy each car before placing the next.
 */
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

/// <summary>The real cars, as the game balances them, on the real roads.</summary>
public sealed class StageTests() : DrivingTest(balance: null)
{
    static readonly string[] Cars = ["Citizen", "TR86", "GT4R"];

    /// <summary>
    /// Three tracks with stages 0 to 3 give twelve cases, so each track named here needs at least
    /// four stages.
    /// </summary>
    public static IEnumerable<object[]> Stages =>
        from track in new[] { "Vuzezad", "Dadoruri", "Akebi" } from stage in Enumerable.Range(0, 4) select new object[] { track, stage };

    [Theory]
    [MemberData(nameof(Stages))]
    public void TheSimpleDriverKeepsToEveryStageForAMinute(string trackId, int stageIndex)
    {
        var track = ContentRegistry.GetTrackById(trackId);
        var stage = track.Stages[stageIndex];
        var road = track.Spawn();
        // Stage and direction are set before any car is placed, because the cars start at the race
        // start distance of the configured road.
        road.ConfigureRaceStage(stage.StartControlPointIndex, stage.EndControlPointIndex, useFullLoop: false);
        road.DriveReversed = stage.ReversedByDefault;

        // Each layout stock on grip in the dry, and tuned in a slide in the wet.
        var cars = new List<CarController_V2>();
        foreach (var definition in Cars.Select(ContentRegistry.GetCarById))
        {
            // Three cars in two states put six on the road at once.
            foreach (bool tuned in new[] { false, true })
            {
                var car = Place(road, road.RaceStartDistance, definition: definition);
                if (tuned) car.ApplyUpgrades(CarUpgradePlan.For(definition).FullBuild());
                car.SetWetness(tuned ? 1f : 0f);
                car.Node.Name = $"{definition.Id}{(tuned ? " tuned" : "")}";
                car.Node.Add(new SimpleDriver { cornerBias = tuned ? 0.7f : 0f });
                cars.Add(car);
            }
        }

        // Adds up the time at the walls over the whole run, so several short scrapes can together
        // pass the limit of one second.
        var secondsAtWalls = cars.ToDictionary(car => car, _ => 0f);
        // The cars need a moment to get going, since the check below fails any car at 1 m/s or
        // less.
        Drive(1f);
        Drive(60f, () =>
        {
            // A car that has finished its stage is no longer judged.
            foreach (var car in cars.Where(car => car.TrackProgress < 1f))
            {
                if (car.IsWallScraping) secondsAtWalls[car] += Time.Step;
                if (!IsUnderWay(car) || secondsAtWalls[car] > 1f) Assert.Fail($"{car.Node.Name} is in trouble at {car.RoadDistance:0} m.");
            }
        });
        // A minute must bring 1200 m, or nearly the whole of a shorter race: 899 m when it is 900
        // m long.
        Assert.All(cars, car => Assert.True(car.TrackProgress * road.RaceLength > MathF.Min(1200f, road.RaceLength - 1f)));
    }

    [Theory]
    [InlineData(0f, 0f), InlineData(1f, 0f), InlineData(0f, 1f), InlineData(1f, 1f)]
    public void EveryStockCarMakesADownhillHairpinWithoutLifting(float wetness, float bias)
    {
        var road = new TestRoad().Straight(200f, -0.06f).Bend(16f, 180f, -0.06f).Straight(400f, -0.06f).Spawn();
        foreach (var definition in ContentRegistry.Cars)
        {
            var car = Place(road, speed: 30f, definition: definition);
            car.SetWetness(wetness);
            car.Node.Add(new SimpleDriver { cornerBias = bias, pace = SimpleDriver.FlatOut });
            Drive(12f, () => Assert.False(car.IsWallScraping, definition.Id));
            // The bend is 16 × π, about 50 m long, and ends near 250 m, so 260 m lies behind it.
            Assert.True(car.RoadDistance > 260f, definition.Id);
            car.Node.DestroyNow();
        }
    }

    [Theory]
    [InlineData("Citizen"), InlineData("TR86"), InlineData("GT4R")]
    public void AThumbHeldUpBeforeAHairpinDoesNotLetTheCarOffItsBrake(string carId)
    {
        var road = new TestRoad().Straight(200f).Bend(17f, 170f).Straight(200f).Spawn();
        var car = Place(road, speed: 38f, definition: ContentRegistry.GetCarById(carId));
        // Runs single steps until the bend begins at 200 m, and the limit of 500 steps ends the
        // loop if the car does not get there.
        for (int i = 0; i < 500 && car.RoadDistance < 200f; i++) Drive(Time.Step, () => car.SetSlideCommit(1f));
        Assert.InRange(car.ActualSpeed, 10f, 22f);
    }

    [Theory]
    [InlineData("Citizen"), InlineData("TR86"), InlineData("GT4R")]
    public void AFullyBuiltCarBrakesInAFastBendForTheHairpinBehindIt(string carId) =>
        StaysOffTheWalls(carId, new TestRoad().Straight(150f).Bend(110f, 45f).Bend(110f, -45f).Bend(16f, 160f), speed: 40f, bias: 0.7f);

    [Theory]
    [InlineData("GT4R", 110f), InlineData("Eva", 90f)]
    public void AFullyBuiltCarBrakesInAFastBendForATighterOneBehindIt(string carId, float radius) =>
        StaysOffTheWalls(carId, new TestRoad().Straight(150f).Bend(200f, 60f).Straight(30f).Bend(radius, -60f), speed: 70f, bias: 0f);

    [Theory]
    [InlineData("GT4R"), InlineData("Eva")]
    public void AFullyBuiltCarsBrakeDoesNotStutterInABendThatTightens(string carId) =>
        StaysOffTheWalls(carId, new TestRoad().Straight(150f).Bend(160f, 60f).Bend(70f, 60f), speed: 60f, bias: 0f);

    /// <summary>
    /// Adds a final straight to the given bends, spawns the road and lets a fully built car drive
    /// it flat out for 14 s.
    /// </summary>
    static void StaysOffTheWalls(string carId, TestRoad bends, float speed, float bias)
    {
        var road = bends.Straight(300f).Spawn();
        var definition = ContentRegistry.GetCarById(carId);
        var car = Place(road, speed: speed, definition: definition);
        car.ApplyUpgrades(CarUpgradePlan.For(definition).FullBuild());
        car.Node.Add(new SimpleDriver { cornerBias = bias, pace = SimpleDriver.FlatOut });
        int bites = 0;
        float before = 1f;
        Drive(14f, () =>
        {
            Assert.False(car.IsWallScraping);
            // Counts each time the heard pedal falls below one half, so a long closure counts
            // once.
            if (car.HeardPedal01 < 0.5f && before >= 0.5f) bites++;
            before = car.HeardPedal01;
        });
        // The longest of the given roads leaves its last bend near 505 m, so 600 m is past the
        // corners of them all.
        Assert.True(car.RoadDistance > 600f);
        // At least one closure proves that the car braked, and more than three would be stutter.
        Assert.InRange(bites, 1, 3);
    }

    [Fact]
    public void TheBrakeLampsComeOnTwiceInABendThatTightensAndNotWhileTheCarHoldsItsSpeed()
    {
        // The radius goes from 90 to 50 and back to 90 m. The lamps may light for the first bend
        // and for the tighter one, but not where the road opens again.
        var road = new TestRoad().Straight(200f).Bend(90f, 60f).Bend(50f, 60f).Bend(90f, 60f).Straight(300f).Spawn();
        var car = Place(road, speed: 40f, definition: ContentRegistry.GetCarById("TR86"));
        car.Node.Add(new SimpleDriver { pace = SimpleDriver.FlatOut });
        int lit = 0;
        bool before = false;
        Drive(12f, () =>
        {
            if (car.ShouldShowBrakeLights && !before) lit++;
            before = car.ShouldShowBrakeLights;
        });
        Assert.Equal(2, lit);
    }

    [Fact]
    public void PastItsTopSpeedACarBrakesForABendButNotForAStraight()
    {
        var road = new TestRoad().Straight(450f).Bend(200f, 90f).Straight(300f).Spawn();
        var car = Place(road, speed: 70f, definition: ContentRegistry.GetCarById("Citizen"));
        car.Node.Add(new SimpleDriver { pace = SimpleDriver.FlatOut });
        Assert.InRange(car.MaxSpeed, 40f, 60f);
        // At 70 m/s the car covers about 105 m here, far from the bend at 450 m, so being over its
        // top speed must not count as corner braking.
        Drive(1.5f, () => Assert.Equal(0f, car.AdaptiveCornerDeceleration));
        bool braked = false;
        Drive(9f, () => braked |= car.AdaptiveCornerDeceleration > 5f);
        Assert.True(braked && car.RoadDistance > 600f);
    }

    [Theory]
    [InlineData("Gazelle"), InlineData("Citizen"), InlineData("Eva")]
    public void ASuperchargedCarIsFirstOutOfABendAndATurboFastestDownAStraight(string carId)
    {
        var (road, definition) = (Straight(), ContentRegistry.GetCarById(carId));
        // Returns the forward speed won in 1.5 s with stage 2 parts of one induction path, and
        // removes the car so that the next one finds the road free.
        float Gains(InductionPath path, float from)
        {
            var car = Place(road, speed: from, definition: definition);
            car.ApplyUpgrades(CarUpgradePlan.For(definition).InstalledAt(2, path));
            Drive(1.5f);
            float gained = car.ForwardSpeed - from;
            car.Node.DestroyNow();
            return gained;
        }

        float[] InTurn(float from) => [Gains(InductionPath.Supercharger, from), Gains(InductionPath.Natural, from), Gains(InductionPath.Turbo, from)];
        // The pattern names the three gains in the order of InTurn: supercharger, natural, turbo.
        // From 8 m/s each must beat the next by over 3 percent, so a natural gain of 10 asks for
        // more than 10.3 from the supercharger.
        Assert.True(InTurn(from: 8f) is [var first, var second, var third] && first > 1.03f * second && second > 1.03f * third);
        // From 40 m/s the order turns round, and the turbo must lead.
        Assert.True(InTurn(from: 40f) is [var last, var middle, var fastest] && fastest > 1.03f * middle && middle > 1.03f * last);
    }

    [Fact]
    public void EveryModelledCarStandsOnItsTyresInABoxOfACarsSize()
    {
        var road = Straight();
        foreach (var definition in ContentRegistry.Cars.Where(car => car.HasTemplate))
        {
            // The model is created directly here, so definition, road and position follow by hand;
            // the road comes before the teleport, whose distance is measured along it.
            var car = definition.Model.Instantiate<CarController_V2>();
            car.ApplyDefinition(definition);
            car.SetRoad(road);
            car.TeleportToDistance(20f);
            Drive(1f);
            Assert.DoesNotContain("FALLBACK", car.BuildRideHeightReport());
            Assert.Equal(0f, HeightAboveRoad(car), 0.02f);
            // Half sizes, so the box is 1.4 to 2.2 m wide and 3.2 to 5.2 m long.
            Assert.InRange(car.BodyHalfWidth, 0.7f, 1.1f);
            Assert.InRange(car.BodyHalfLength, 1.6f, 2.6f);
            car.Node.DestroyNow();
        }
    }

    /// <summary>
    /// A revision of 1 stands for the placement at the start; any later teleport raises it and
    /// counts as trouble, as do lost ground contact, near standstill and leaving the road's width.
    /// </summary>
    static bool IsUnderWay(CarController_V2 car) => car.GroundedWheelCount > 0 && car.ActualSpeed > 1f && car.TeleportRevision == 1
        && MathF.Abs(car.LateralOffset) < car.Road.GetHalfWidthAtDistance(car.RoadDistance, car.LateralOffset);
}
