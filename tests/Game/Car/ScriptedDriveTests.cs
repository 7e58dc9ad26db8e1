/*
 * Checks a scripted drive in three stages: a path of points with a speed profile, a run that steps
 * along it, and a display car that is posed from the run. Bend supplies the common course, a
 * straight followed by a quarter turn. The profile must be built before a run begins, and a run is
 * stepped until it returns false.
 */
using Vantor.Car;
using Vantor.Car.Preview;

namespace Vantor.Tests.Car;

public sealed class ScriptedDriveTests : SceneTest
{
    [Fact]
    public void APathMergesNearPointsNeverGrowsAndGoesOnBeyondItsEnds()
    {
        var path = new ScriptedDrivePath(4);
        // 10.05 merges into 10, leaving five points for four places; the path stays at four yet
        // still reaches 40.
        foreach (float z in (float[])[0f, 10f, 10.05f, 20f, 30f, 40f]) path.Add(new Vector3(0f, 0f, z));

        Assert.Equal((4, 40f), (path.Count, path.Length));
        Assert.Equal([-5f, 25f, 45f], ((float[])[-5f, 25f, 45f]).Select(distance => path.Sample(distance).Z));
        // A point on top of the end is merged, but its direction is taken over.
        path.Add(path.End, Vector3.Right);
        Assert.Equal(Vector3.Right, path.Direction(40f));
    }

    [Theory]
    [InlineData(1f, 0f)]
    [InlineData(-1f, 5f)]
    public void ARunSlowsForItsBendSlidesIntoItAndArrivesAtItsEndSpeed(float side, float endSpeed)
    {
        ScriptedDrivePath path = Bend(side, endSpeed);
        var run = new ScriptedDriveRun();
        run.Begin(path, startSpeed: 0f, 4f, 4f, endSpeed, maxSlipDegrees: 20f, grip: 3f, slipPerAcceleration: 6f);

        float hardestTurn = 0f, widestSlip = 0f;
        for (int step = 0; step < 3000 && run.Step(Time.Step); step++)
        {
            // Curvature times squared speed is the sideways acceleration. It must come near the
            // profile's limit of 6 and exceed it by no more than a tenth.
            hardestTurn = MathF.Max(hardestTurn, MathF.Abs(path.Curvature(run.Distance)) * run.Speed * run.Speed);
            // Multiplying by side makes slip into the bend positive for left and right bends
            // alike.
            widestSlip = MathF.Max(widestSlip, run.Slip * side);
        }

        Assert.True(run.Done);
        Assert.Equal(path.End, run.Position);
        Assert.Equal(endSpeed, run.Speed, 0.2f);
        Assert.InRange(hardestTurn, 5f, 6.6f);
        Assert.InRange(widestSlip, 10f, 20f);
    }

    [Theory]
    [InlineData(0.016f), InlineData(0.1f)]
    public void ACarThatRollsOutNeverLetsGoOfTheBrake(float frame)
    {
        ScriptedDrivePath path = Bend(side: 1f, endSpeed: 0f);
        var run = new ScriptedDriveRun();
        run.Begin(path, startSpeed: 20f, 4f, 4f, 0f, 0f, 3f, 0f);
        run.RollsOut = true;
        // Speed must fall at every step, and 30 s bounds a car that would creep on without
        // arriving.
        for (float before = run.Speed, seconds = 0f; run.Step(frame); before = run.Speed, seconds += frame)
            Assert.True(run.Speed < before && seconds < 30f, $"{before} {run.Speed} after {seconds} s");
        Assert.Equal((path.End, 0f), (run.Position, run.Speed));
    }

    [Fact]
    public void ADisplayCarThatIsDrivenSteersIntoTheBendAndBrakesAtTheEnd()
    {
        var car = PreviewCarStaging.Spawn(ContentRegistry.GetCarById("Citizen"), null);
        var drive = ScriptedDisplayDrive.Attach(car, engineOn: true);
        Assert.Same(drive, ScriptedDisplayDrive.Attach(car, engineOn: true));
        var run = new ScriptedDriveRun();
        run.Begin(Bend(side: 1f, endSpeed: 0f), 0f, 4f, 4f, 0f, 0f, 3f, 0f);

        float widestSteer = 0f, hardestBrake = 0f;
        while (run.Step(Time.Step))
        {
            GameLoop.Advance();
            drive.Drive(run.Position, run.Facing, run.Speed, 0f);
            (widestSteer, hardestBrake) = (MathF.Max(widestSteer, drive.SmoothedSteer), MathF.Max(hardestBrake, drive.Brake));
        }

        Assert.True(widestSteer > 0.05f && hardestBrake > 0.5f, $"steer {widestSteer}, brake {hardestBrake}");
        // Height is left out, since the run lies on the ground plane.
        Assert.True(Vector3.Distance(car.Node.Position.Flat, run.Position) < 0.1f);
        Assert.False(car.Node.Get<DisplaySteerPose>().Enabled);
    }

    /// <summary>
    /// The curve approximates a quarter circle of radius 20. At the limit of 6 it allows about
    /// sqrt(6 * 20) = 11, well under the cruise speed of 20, so a run has to brake for it.
    /// </summary>
    static ScriptedDrivePath Bend(float side, float endSpeed)
    {
        var path = new ScriptedDrivePath(64);
        path.AddBezier(Vector3.Zero, Vector3.Zero, new(0f, 0f, 20f), new(0f, 0f, 40f), 8);
        path.AddBezier(path.End, new(0f, 0f, 51f), new(9f * side, 0f, 60f), new(20f * side, 0f, 60f), 24);
        path.Add(new Vector3(60f * side, 0f, 60f));
        // Comes after the last point, because braking is planned back from what lies ahead.
        path.BuildSpeedProfile(lateralLimit: 6f, deceleration: 4f, endSpeed, cruise: 20f);
        return path;
    }
}
