/*
 * Tests the collision solver on plain data, without a scene: CarAt describes a body, Solve adds
 * the bodies to a new solver and runs one step of 0.02 s, and the tests read the solved
 * velocities. Results keep the order in which bodies were added. A gap is positive when there is
 * room and negative when there is overlap.
 */
using Vantor.Vehicle;
using static Vantor.Vehicle.DizedezUVehicleCollisionMath;

namespace Vantor.Tests.Vehicle;

/// <summary>The road runs along y between walls 3 m to either side; cars are 4 m by 2 m and face along it.</summary>
public sealed class ContactSolverTests
{
    /// <summary>
    /// The road is straight, so one sample repeated twelve times serves, and the bodies share the
    /// array.
    /// </summary>
    static readonly WallSample[] Walls = [.. Enumerable.Repeat(new WallSample(Vector2.Zero, Vector2.UnitX, -3f, 3f), 12)];

    static CollisionBody CarAt(float x, float y = 0f) => new()
    {
        Com = new(x, y), Yaw = MathF.PI / 2f, HalfLength = 2f, HalfWidth = 1f, PivotBack = 0.2f, PeerGroup = 1,
        HasWalls = true, StartWallGap = float.NaN, RoadRightNow = Vector2.UnitX,
    };

    static CarCollisionSolver Solve(params CollisionBody[] bodies)
    {
        var solver = new CarCollisionSolver();
        foreach (var body in bodies) solver.AddBody(body, Walls);
        solver.Solve(0.02f);
        return solver;
    }

    /// <summary>
    /// With half widths of 1 the centres are 2 + gap apart. Cars are pushed apart slightly before
    /// they touch, and the push stops growing at 0.5 m/s each, which opens 0.02 m per step.
    /// </summary>
    [Theory]
    [InlineData(0.05f, 0f)]
    [InlineData(0.01f, 0.1f)]
    [InlineData(-0.07f, 0.5f)]
    [InlineData(-0.5f, 0.5f)]
    public void AnOverlapIsWorkedOffGentlyAndByBothAlike(float gap, float speedEach)
    {
        var bodies = Solve(CarAt(-1f), CarAt(1f + gap)).Bodies;
        Assert.Equal(-speedEach, bodies[0].SolvedVelocity.X, 3);
        Assert.Equal(speedEach, bodies[1].SolvedVelocity.X, 3);
        Assert.Equal(speedEach > 0f ? 1 : -1, bodies[0].ContactBody);
    }

    /// <summary>
    /// Group 0 collides with nobody, not even with another 0.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0f)]
    [InlineData(1, 2, 0f)]
    [InlineData(1, 1, 1.7f)]
    public void StrangersAndCarsOnAnotherLevelPassThrough(int group, int otherGroup, float height) =>
        Assert.Equal(
            0, Solve(CarAt(0f) with { PeerGroup = group }, CarAt(0.5f) with { PeerGroup = otherGroup, Height = height }).Stats.Pairs);

    /// <summary>
    /// The wall leaves the speed that just uses up the gap: 0.05 m / 0.02 s = 2.5 m/s, so 5 is cut
    /// and 2 is kept. An overlap of 0.2 m is driven out at 1 m/s. Speed along the road is not
    /// touched.
    /// </summary>
    [Theory]
    [InlineData(0.05f, 5f, 2.5f)]
    [InlineData(0.05f, 2f, 2f)]
    [InlineData(-0.2f, 0f, -1f)]
    public void AWallTakesOnlyTheSpeedThatWouldEndInIt(float gap, float across, float solved)
    {
        var body = Solve(CarAt(2f - gap) with { Velocity = new(across, 30f), StartWallGap = gap }).Bodies[0];
        Assert.Equal(solved, body.SolvedVelocity.X, 3);
        Assert.Equal(30f, body.SolvedVelocity.Y, 3);
        Assert.Equal(solved != across, body.WallPushed);
        Assert.Equal(-1f, body.WallNormal.X);
    }

    /// <summary>
    /// The side already touches the wall, so turning swings a corner into it. Up to 0.15 m of that
    /// is let through before the yaw rate is cut.
    /// </summary>
    [Theory]
    [InlineData(1f, false)]
    [InlineData(8f, true)]
    public void ATailThatWouldSwingDeepIntoAWallIsSlowed(float yawRate, bool slowed)
    {
        var body = Solve(CarAt(2f) with { YawRate = yawRate, StartWallGap = 0f }).Bodies[0];
        Assert.Equal(slowed, body.YawChanged);
        Assert.InRange(body.SolvedYawRate, 1f, 5f);
        Assert.InRange(body.WallGap, -0.1501f, 0f);
    }

    [Fact]
    public void ACarSqueezedAgainstAWallStopsTheOneThatLeansOnIt()
    {
        // Only 0.03 m separates the cars, and 4 m/s would cover 0.08 m in the step. The second car
        // is against the wall and cannot give way, so the first has to lose its sideways speed.
        var bodies = Solve(CarAt(-0.03f) with { Velocity = new(4f, 20f) }, CarAt(2f) with { Velocity = new(0f, 20f) }).Bodies;
        Assert.Equal(0f, bodies[1].SolvedVelocity.X, 0.001f);
        Assert.Equal(0f, bodies[0].SolvedVelocity.X, 0.05f);
    }

    [Fact]
    public void AFullSolverRefusesTheSeventeenth()
    {
        var solver = Solve([.. Enumerable.Repeat(CarAt(0f), 16)]);
        // 16 × 15 / 2 = 120 pairs. The bodies lie exactly on one another, which gives no direction
        // to part in, so the velocities are checked for being finite.
        Assert.Equal(120, solver.Stats.Pairs);
        Assert.All(solver.Bodies, body => Assert.True(body.SolvedVelocity.IsFinite()));
        Assert.Equal(-1, solver.AddBody(CarAt(0f), Walls));
    }

    [Fact]
    public void RoundedBoxesMeasureAndShareACorrection()
    {
        var box = new RoundedBoxBody(Vector2.Zero, 90f, 2.2f, 0.9f, 1f, 1f, 0.2f);
        Assert.Equal(2.2f, box.ProjectedExtent(Vector2.UnitY), 4);
        Assert.Equal(0.9f, box.ProjectedExtent(Vector2.UnitX), 4);
        // An even split would be 0.5 each, but the first can take only 0.2, so the other takes the
        // remaining 0.8.
        SplitCorrectionByCapacity(1f, 0.2f, 2f, out float a, out float b);
        Assert.Equal(0.2f, a, 4);
        Assert.Equal(0.8f, b, 4);
    }
}
