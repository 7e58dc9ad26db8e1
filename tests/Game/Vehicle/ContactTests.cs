/*
 * Runs whole cars against walls and each other, to check the collision world together with the
 * handling, the rub and scrape signals and the wall scan. Cars meet only if they share a
 * CollisionPeerGroup other than 0, so tests with several cars set it after placing them. The peaks
 * in CarCollisionWorld are static and keep the worst value seen, so a test resets them before the
 * driving that it wants measured. A TeleportRevision still at 1 shows that a car got through
 * without being set down again.
 */
using Vantor.Vehicle;

namespace Vantor.Tests.Vehicle;

public sealed class ContactTests : DrivingTest
{
    [Theory]
    [InlineData(1f)]
    [InlineData(-1f)]
    public void AWallHoldsACarRaisesOneStrikeAndCostsDrive(float side)
    {
        var car = Place(Straight(), speed: 25f);
        var strikes = new List<(float Side, float Severity)>();
        car.WallHit += (hitSide, severity) => strikes.Add((hitSide, severity));
        CarCollisionWorld.ResetPeaks();
        car.SetSteeringInput(0.6f * side);
        // The car leans on the wall for most of the 3 s, yet only the first touch may raise
        // WallHit; lasting contact shows as scraping and as the drive penalty.
        Drive(3f);

        var strike = Assert.Single(strikes);
        Assert.Equal(side, strike.Side);
        Assert.InRange(strike.Severity, 0.4f, 1f);
        Assert.True(car.IsWallScraping);
        Assert.InRange(car.WallContactPenaltyMultiplier, 0.4f, 0.55f);
        Assert.InRange(CarCollisionWorld.PeakWallOverlap, -0.151f, 0.001f);
        Assert.InRange(CarCollisionWorld.PeakPredictionError, 0f, 0.001f);

        car.SetSteeringInput(-0.3f * side);
        Drive(0.9f);
        Assert.False(car.IsWallScraping);
        // Multiplying by the side makes a negative result mean away from the wall on both rows.
        Assert.True(car.LateralSpeed * side < -1f);
    }

    [Fact]
    public void AWeakCarIsNotHeldByTheRailThatItHit()
    {
        // Replaces the neutral balance written by the base constructor, and has to come before the
        // car is placed and takes its power from it.
        WriteContent("PerformanceBalanceSettings.json", """{"stockPower": 0.35}""");
        var car = Place(Straight(), speed: 25f);
        car.SetAcceleratorInput(1f);
        car.SetSteeringInput(0.6f);
        Drive(1.5f);
        car.SetSteeringInput(0f);
        Drive(12f);
        Assert.InRange(car.ForwardSpeed, 12f, 30f);
    }

    [Theory]
    [InlineData(88f)]
    [InlineData(-90f)]
    public void ACarThatRunsSquareIntoAWallGetsAwayAlongTheRoad(float degrees)
    {
        var car = Place(Straight(), speed: 12f);
        // Position stays while heading and velocity turn together, so the car really drives at the
        // wall and does not slide into it sideways.
        var turn = Turn.AboutUp(degrees);
        (car.Rigidbody.Rotation, car.Rigidbody.Velocity) = (turn * car.Rigidbody.Rotation, turn * car.Rigidbody.Velocity);
        Drive(5f);
        Assert.InRange(car.RoadPlaneVelocity.X, 5f, 30f);
        Assert.Equal(1u, car.TeleportRevision);
    }

    [Fact]
    public void ACarThatNeverSteersIsGuidedRoundAHairpinByItsWalls()
    {
        var car = Place(new TestRoad().Straight(100f).Bend(14f, 180f).Straight(600f).Spawn(), speed: 35f);
        // The bend is π × 14, about 44 m long, and ends near 144 m, so passing 160 m proves that
        // the car came out of it. The bound of 3.8 allows 0.3 m beyond the road's half width.
        Drive(18f, () => Assert.InRange(car.LateralOffset, -3.8f, 3.8f));
        Assert.True(car.RoadDistance > 160f);
        Assert.Equal(1u, car.TeleportRevision);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    public void CarsOfOneGroupShoveEachOtherAndOthersPassThrough(int group)
    {
        var road = Straight();
        var (behind, ahead) = (Place(road, 20f, 30f), Place(road, 30f, 15f));
        behind.CollisionPeerGroup = ahead.CollisionPeerGroup = group;
        CarCollisionWorld.ResetPeaks();
        bool rubbed = false;
        // The contact has to be seen from both cars: at the front of the one behind, at the back
        // of the one ahead, and almost wholly lengthwise.
        bool BumperToBumper() => behind.CarRubAtFront && !ahead.CarRubAtFront && ahead.CarRubLongitudinal01 > 0.9f;
        Drive(2f, () => rubbed |= behind.CarRub01 > 0f && BumperToBumper());
        Assert.Equal(group != 0, rubbed);
        // Centres over 4.1 m apart mean that the cars stayed in order. In group 0 the faster car
        // must instead have driven through.
        Assert.Equal(group != 0, ahead.RoadDistance > behind.RoadDistance + 4.1f);
        Assert.InRange(CarCollisionWorld.PeakPredictionError, 0f, 0.001f);
    }

    [Fact]
    public void ARubEndsWhereAScriptTakesTheCarOver()
    {
        var road = Straight();
        var (behind, ahead) = (Place(road, 20f, 30f), Place(road, 26f, 15f));
        behind.CollisionPeerGroup = ahead.CollisionPeerGroup = 7;
        // The assertion in the callback also ends the loop: without contact within about 100 steps
        // the test fails and does not hang.
        for (int steps = 0; !behind.HasActiveCarContact; steps++) Drive(Time.Step, () => Assert.InRange(steps, 0, 100));
        behind.EnterScriptedPose();
        Drive(1f);
        Assert.Equal((false, 0f, false), (behind.HasActiveCarContact, behind.CarRub01, behind.IsShifting));
    }

    [Fact]
    public void AFullFieldOnOneLineStaysApartOnTheRoadAndAllocatesNothing()
    {
        var road = new TestRoad().Straight(120f).Bend(20f, 170f).Straight(40f).Bend(40f, -90f).Straight(600f).Spawn();
        // Eight rows of two, 5 m apart, at 1 m to the left or right of the middle. The different
        // corner biases and paces then make the cars crowd one another.
        CarController_V2[] cars = [.. Enumerable.Range(0, 16).Select(i => Place(road, 20f + 5f * (i / 2), 20f, i % 2 * 2f - 1f))];
        foreach (var (index, car) in cars.Index())
        {
            car.CollisionPeerGroup = 1;
            car.Node.Add(new SimpleDriver { cornerBias = index % 3 - 1f, pace = 1f - 0.02f * index });
        }
        CarCollisionWorld.ResetPeaks();
        // This first stretch lets one-time allocations happen before the next line counts them.
        Drive(6f);
        Assert.Equal(0, AllocatedBy(() => Drive(10f)));
        Assert.InRange(CarCollisionWorld.PeakPairOverlap, -0.35f, 0f);
        Assert.InRange(CarCollisionWorld.PeakWallOverlap, -0.2f, 0f);
        Assert.InRange(CarCollisionWorld.PeakPredictionError, 0f, 0.001f);
        Assert.All(cars, car => Assert.True(car.RoadDistance > 250f && car.TeleportRevision == 1));
    }

    [Fact]
    public void TheFanFollowsTheVelocityToTheNearestWall()
    {
        var car = Place(Straight(), 100f, lateral: 1.8f);
        var fan = car.Node.Get<CarAssistSystem_V2>();
        // A car at rest has no velocity for the fan to follow, so nothing is found although a wall
        // is near.
        fan.ScanForWalls();
        Assert.False(fan.HasClosestWall);

        car.Rigidbody.Velocity = Vector3.Back * 10f;
        fan.ScanForWalls();
        // The wall is 2 m to the side and the ray leaves the direction of travel by 35°, so it is
        // 2 / sin 35°, about 3.49 m long. The car moves backwards, so the hit lies behind it,
        // below 100.
        Assert.Equal(2f / MathF.Sin(35f * Maths.Deg2Rad), fan.ClosestWallDistance, 2);
        Assert.True(fan.ClosestWallHit.Point.Z < 100f);
    }

    [Fact]
    public void DevelopmentBuildsLogAWallStrikeAndNothingOnAClearRoad()
    {
        Application.IsDevelopmentBuild = true;
        try
        {
            var car = Place(Straight(), speed: 25f);
            Drive(1f);
            Assert.Empty(Warnings);
            car.SetSteeringInput(1f);
            Drive(1f);
            Assert.StartsWith("[WallDiagnostics] wall contact/anomaly", Assert.Single(Warnings));
        }
        finally
        {
            // The flag is static and would otherwise stay on for tests that run later, even when
            // this one fails.
            Application.IsDevelopmentBuild = false;
        }
    }
}
