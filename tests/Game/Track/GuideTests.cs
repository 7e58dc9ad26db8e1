/*
 * Checks the strip of arrows that shows the racing line around the player's car. Race sets the
 * scene: it adds the visualizer to the road, places the car, marks the race as running and drives
 * for a moment, after which a test reads the strip's mesh channels or queries the guide directly.
 * The guide field is set there, so Strip may be used only after Race.
 */
using Vantor.Race;
using Vantor.Tests.Vehicle;
using Vantor.Track;

namespace Vantor.Tests.Track;

public class GuideTests : DrivingTest
{
    CornerMarkerVisualizer guide;

    /// <summary>
    /// Searches anew at each use and gives null while no strip has been made.
    /// </summary>
    MeshRenderer Strip => guide.Node.FindInChildren<MeshRenderer>();

    GameManager Race(LevelTrack road, float distance)
    {
        // The manager is added disabled, and the tests set its state and car by hand.
        guide = road.Node.Add<CornerMarkerVisualizer>();
        var race = new Node("Race").Add(new GameManager { Enabled = false });
        (race.CurrentState, race.PlayerCar) = (GameState.Racing, Place(road, distance));
        Drive(1.5f, () => race.PlayerCar.SetDriveInputs(0f, 1f));
        return race;
    }

    [Fact]
    public void ArrowsLieOnTheLineRoundThePlayerWhileTheRaceRuns()
    {
        var race = Race(Roads.Pass().Spawn(), distance: 125f);
        var corners = Strip.Mesh.ReadPositions();
        var opacities = Array.ConvertAll(Strip.Mesh.Read(VertexChannel.Color), colour => colour.W);

        Assert.Equal((true, 104), (Strip.Enabled, corners.Length));
        // At four vertices an arrow, 104 make 26 arrows, and 52 and 53 are the first pair of the
        // fourteenth, in the middle of the strip.
        Assert.InRange(Vector3.Distance(corners[52], corners[53]), 2f, 2.301f);
        // The strip begins 25 behind the car's place at 125.
        Assert.Equal(100f, (corners[0].Z + corners[1].Z) / 2f, 0.2f);
        Assert.Equal((0f, 0f, true), (opacities[0], opacities[^1], opacities.Max() > 0.2f));
        Assert.Equal(0, AllocatedBy(() => GameLoop.Advance()));

        race.CurrentState = GameState.Finished;
        GameLoop.Advance();
        Assert.False(Strip.Enabled);

        race.CurrentState = GameState.Racing;
        GameLoop.Advance();
        Assert.True(Strip.Enabled);

        // The race is still running here, so a frozen car is enough to hide the strip.
        race.PlayerCar.SetFrozen(true);
        GameLoop.Advance();
        Assert.False(Strip.Enabled);
    }

    [Theory]
    [InlineData(180f)]
    [InlineData(-180f)]
    public void ArrowsLeanIntoTheBend(float degreesToTheRight)
    {
        Race(new TestRoad().Straight(100f).Bend(20f, degreesToTheRight).Straight(100f).Spawn(), distance: 125f);
        // MaxBy compares sizes but returns the signed value, so the side of the lean survives.
        float strongestLean = Strip.Mesh.Read(VertexChannel.Uv1).Select(direction => direction.X).MaxBy(Math.Abs);
        Assert.True(strongestLean * Math.Sign(degreesToTheRight) > 0.2f, $"They lean {strongestLean} to the right.");
    }

    [Fact]
    public void NothingIsShownWhereTheLineDoesNotMatter()
    {
        Race(new TestRoad().Straight(900f).Bend(20f, 90f).Spawn(), distance: 100f);

        // The line exists here too; the strip is hidden because the bend is 800 away.
        Assert.True(guide.TryGetRacingLineOffset(100f, out _));
        Assert.False(Strip.Enabled);
    }

    [Fact]
    public void ARoadWithoutCornersHasSpeedsButNoLine()
    {
        Race(new TestRoad().Straight(300f).Spawn(), distance: 100f);

        Assert.Null(Strip);
        Assert.False(guide.TryGetRacingLineOffset(100f, out _));
        Assert.True(guide.TrySampleAllowedSpeed(new Vector3(1f, 0f, 50f), out _));
    }

    [Fact]
    public void TheLineIsMadeAnewWhenTheRoadIsReversed()
    {
        var road = new TestRoad().Straight(100f).Bend(20f, 90f).Straight(100f).Spawn();
        Race(road, distance: 20f);
        guide.TryGetRacingLineOffset(60f, out float beforeARightHander);

        road.DriveReversed = true;
        // The guide notices the reversal during a frame, so the second reading has to wait for
        // one.
        GameLoop.Advance();

        guide.TryGetRacingLineOffset(60f, out float beforeALeftHander);
        // The road is symmetric, so 60 lies 40 before the bend both ways. The line approaches from
        // the outside: left of a right-hander, right of a left-hander.
        Assert.Equal((-1, 1), (Math.Sign(beforeARightHander), Math.Sign(beforeALeftHander)));
    }

    [Fact]
    public void ArrowsKeepTheirSpacingAcrossTheSeamOfALoop()
    {
        // From 10, a strip that begins 25 behind the car crosses the start of the loop.
        Race(new TestRoad { Loop = true }.Bend(25f, 180f).Straight(60f).Bend(25f, 180f).Straight(60f).Spawn(), distance: 10f);

        float[] along = [.. Strip.Mesh.Read(VertexChannel.Uv0).Select(uv => uv.Y)];
        // If the coordinate restarted at the seam, the span would jump by about a lap instead of
        // staying at 50 / 3.
        Assert.Equal(50f / 3f, along.Max() - along.Min(), 0.01f);
    }
}
