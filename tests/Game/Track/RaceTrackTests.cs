/*
 * Asks a LevelTrack about distances, frames, walls and tunnels and compares the answers with
 * figures that follow from simple roads: straights, a ring of 1000 m and a hairpin. A test that
 * needs special arrays changes the path before it spawns the track. Distances follow the path as
 * it was built until DriveReversed is set, which mirrors them and swaps the sides.
 */
using Vantor.Track;

namespace Vantor.Tests.Track;

public class RaceTrackTests : SceneTest
{
    /// <summary>
    /// Stages are given as control points 100 m apart. Points 1 to 4 give 100 to 400, and in
    /// reverse 1000 - 400 = 600 to 1000 - 100 = 900. On the open road -5 and 99 are held to the
    /// ends and a full loop is refused. On the ring 9 to 1 crosses the seam, 100 - 900 + 1000 =
    /// 200, and a full loop from 2 ends at 200 + 1000.
    /// </summary>
    [Theory]
    [InlineData(false, false, 1, 4, false, 100, 400, 300)]
    [InlineData(false, true, 1, 4, false, 600, 900, 300)]
    [InlineData(false, false, -5, 99, true, 0, 1000, 1000)]
    [InlineData(true, false, 9, 1, false, 900, 100, 200)]
    [InlineData(true, false, 2, 2, true, 200, 1200, 1000)]
    public void AStageFollowsTheDrivingDirection(bool loop, bool reversed, int from, int to, bool fullLoop, float start, float end,
        float length)
    {
        var road = Roads.Kilometre(loop);
        road.ConfigureRaceStage(from, to, fullLoop);
        road.DriveReversed = reversed;

        Assert.Equal((start, end, length), (road.RaceStartDistance, road.RaceEndDistance, road.RaceLength));
        Assert.Equal(loop && fullLoop, road.RaceIsFullLoop);
        road.ClearRaceStage();
        Assert.Equal((0f, 1000f), (road.RaceStartDistance, road.RaceEndDistance));
    }

    /// <summary>
    /// From 950 to 50 is 100 ahead across the seam of a ring, but 900 back on an open road; 990 +
    /// 20 wraps to 10 or stops at 1000. The distance from the stage's start at 100 is neither
    /// wrapped nor held: 800 gives 700 although the stage ends at 600.
    /// </summary>
    [Theory]
    [InlineData(true, 100, 10, 990, -50)]
    [InlineData(false, -900, 1000, 0, -50)]
    public void DistancesWrapOnlyOnALoop(bool loop, float acrossTheSeam, float pastTheEnd, float beforeTheStart, float beforeTheStage)
    {
        var road = Roads.Kilometre(loop);
        road.ConfigureRaceStage(1, 6, useFullLoop: false);

        Assert.Equal(acrossTheSeam, road.SignedDistanceDelta(950f, 50f));
        Assert.Equal(-acrossTheSeam, road.SignedDistanceDelta(50f, 950f));
        Assert.Equal(pastTheEnd, road.AdvanceRaceDistance(990f, 20f));
        Assert.Equal(beforeTheStart, road.AdvanceRaceDistance(10f, -20f));
        Assert.Equal(beforeTheStage, road.RaceDistanceFromStart(50f));
        Assert.Equal(700f, road.RaceDistanceFromStart(800f));
    }

    [Fact]
    public void ReversingMirrorsFramesSidesSlopesAndMouths()
    {
        var path = new TestRoad().Straight(100f, crossSlope: 0.05f).BuildPath();
        // Driven 30 is raw 70, and the driver's left is the path's right, so the widened side
        // answers to -1: 5 m, of which 1.5 m is extra.
        Array.Fill(path.halfRight, 5f);
        path.mouths = [new(10f, 20f, 1f)];
        var road = LevelTrack.SpawnBare(path);
        road.DriveReversed = true;

        Assert.True(road.GetPointAtDistance(30f, out var position, out var tangent, out var right));
        Assert.Equal(70f, position.Z, 0.001f);
        Assert.Equal((Vector3.Back, Vector3.Left), (tangent, right));
        Assert.Equal((5f, 1.5f, 0f),
            (road.GetHalfWidthAtDistance(30f, -1f), road.GetWideningExtraAtDistance(30f, -1f), road.GetWideningExtraAtDistance(30f, 1f)));
        Assert.Equal(-0.05f, road.GetCrossSlopeAtDistance(30f), 1e-5f);
        road.GetRenderSurfaceHeightUnder(30f, new Vector3(2f, 9f, 70f), out float height);
        Assert.Equal(0.1f, height, 1e-4f);
        List<Vector3> mouths = [];
        road.AppendDrivenEntranceMouths(mouths);
        Assert.Equal([new(80f, 90f, -1f)], mouths);
    }

    [Fact]
    public void AHintKeepsTheSearchOnItsOwnSideOfAHairpin()
    {
        var road = Roads.Pass().Spawn();
        // The point is 25 m from the way out and 15 m from the way back, which runs at x = 40. The
        // free search therefore lands at 100 + 62.8 + 50 = 212.8, while the hint of 60 holds the
        // other to 50.
        var nearerTheWayBack = new Vector3(25f, 0f, 50f);

        road.GetNearestSplinePoint(nearerTheWayBack, out _, out _, out float anywhere);
        road.GetNearestSplinePointNear(nearerTheWayBack, 60f, out _, out _, out _, out float hinted);

        Assert.Equal(212.8f, anywhere, 0.2f);
        Assert.Equal(50f, hinted, 0.01f);
    }

    /// <summary>
    /// Hint and place are 15 m apart across the seam but 985 m apart by plain subtraction, so a
    /// search window that didn't wrap would miss the place.
    /// </summary>
    [Theory]
    [InlineData(5f, 990f)]
    [InlineData(995f, 10f)]
    public void AHintedSearchCrossesTheSeamOfALoop(float hint, float wanted)
    {
        var road = Roads.Kilometre(loop: true);
        road.GetPointAtDistance(wanted, out var point, out _, out _);

        road.GetNearestSplinePointNear(point, hint, out _, out _, out _, out float found);

        Assert.Equal(wanted, found, 0.01f);
    }

    [Fact]
    public void TunnelsAreFoundByRawDistanceAlsoAcrossTheSeam()
    {
        var road =
            Roads.Kilometre(loop: true, path => (path.tunnelSpans, path.tunnelCrown) = ([new(200f, 300f), new(990f, 1010f)], [6f, 7f]));

        Assert.True(road.IsTunnelInteriorAtDistance(5f, 0f));
        Assert.False(road.IsTunnelInteriorAtDistance(203f, 4f));
        // Outside a tunnel the crown is that of the nearest one: 400 is 100 m past the first, 900
        // is 90 m short of the second.
        Assert.Equal((7f, 6f, 7f),
            (road.TunnelInnerCrownAtDistance(5f), road.TunnelInnerCrownAtDistance(400f), road.TunnelInnerCrownAtDistance(900f)));
    }

    [Fact]
    public void RaysFindTheRoadAndBothWalls()
    {
        var road = new TestRoad().Straight(100f, grade: 0.1f).Spawn();
        var above = new Vector3(1f, 6f, 50f);

        Assert.True(Physics.Raycast(above, Vector3.Down, out var ground, 10f, 1 << LevelPath.RoadLayer));
        Assert.Equal(5f, ground.Point.Y, 0.01f);
        Assert.False(road.IsBoundaryWall(ground.Collider));
        Assert.True(Physics.Raycast(above, Vector3.Right, out var wall, 10f, 1 << LevelPath.WallLayer));
        Assert.Equal(3.8f, wall.Point.X, 0.01f);
        Assert.True(road.IsBoundaryWall(wall.Collider));
        Assert.True(Physics.Raycast(above, Vector3.Left, out _, 10f, 1 << LevelPath.WallLayer));
    }

    [Fact]
    public void AnUnboundTrackAnswersWithItsOwnPlace()
    {
        // No path is bound here, so the queries return false and leave fallbacks: the node's own
        // position, no width and a far plane of 5000.
        var road = new Node("Road") { Position = new Vector3(1f, 2f, 3f) }.Add<LevelTrack>();

        Assert.False(road.GetPointAtDistance(10f, out var position, out _, out _));
        Assert.False(road.GetNearestSplinePointNear(Vector3.Zero, 5f, out _, out _, out _, out _));
        Assert.Equal((road.Node.Position, 0f, 5000f), (position, road.GetHalfWidthAtDistance(10f, 1f), road.CameraFarPlane));
    }

    /// <summary>
    /// Covered stretches come as pairs, in any order, and may reach past the ends. In the last row
    /// 100 to 120 merely touches the road and the unpaired 50 is passed over, so the road stays
    /// whole.
    /// </summary>
    [Theory]
    [InlineData(new[] { 60f, 70f, 20f, 30f }, new[] { 0f, 20f, 30f, 60f, 70f, 100f })]
    [InlineData(new[] { -10f, 500f }, new float[0])]
    [InlineData(new[] { 100f, 120f, 50f }, new[] { 0f, 100f })]
    public void NoLeavesBlowUnderCover(float[] covered, float[] open)
    {
        Assert.Equal(open, RaceTrackLeafRoad.Subtract([0f, 100f], covered));
        var leaves = new RaceTrackLeafRoad(Roads.Kilometre(loop: false), [0f, 100f], covered);
        Assert.All(open, end => Assert.True(leaves.TryFrame(end, out _)));
        Assert.Equal(open.Length == 2, leaves.TryFrame(25f, out _));
    }

    [Fact]
    public void NothingMakesSceneryOutsideAGame() =>
        Assert.False(GenerationGate.CanGenerateVerbose(new Node("Road").Add<LevelTrack>(), allowOwnVariant: true));
}
