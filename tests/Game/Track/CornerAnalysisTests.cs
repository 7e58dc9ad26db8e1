/*
 * Checks how corners are found on a road and how racing lines are laid through them. A test spawns
 * a road, gets its corners in driving order through CornersOf and hands that list to the line
 * builders; the merge test writes its list by hand instead. Signs link the stages: direction 1 is
 * a right-hander, and the product of direction and lateral offset is positive on the inside of a
 * bend.
 */
using Vantor.Track;
using static Vantor.Track.RacingLineAnalyzer;

namespace Vantor.Tests.Track;

public class CornerAnalysisTests : SceneTest
{
    static List<CornerAnalyzer.CornerInfo> CornersOf(RaceTrack road) => CornerAnalyzer.Analyze(road, -1f, -1f);

    [Fact]
    public void CornersComeInDrivingOrderWithSideAndSharpness()
    {
        var road = Roads.Pass().Spawn();
        var corners = CornersOf(road);

        Assert.Equal([1, -1], corners.Select(corner => corner.direction));
        Assert.Equal(100f, corners[0].entryDistance, 8f);
        Assert.Equal(163f, corners[0].exitDistance, 8f);
        Assert.Equal(1f, corners[0].severity);
        Assert.Equal(0.4f, corners[1].severity, 0.02f);
        Assert.Equal(-0.02f, CornerAnalyzer.SampleCurvature(road, 300f, 3f), 0.0005f);
        // The last argument reaches ahead to the entry: 85 + 12 = 97 finds the corner that starts
        // near 100, while 85 + 5 = 90 falls short and gives -1.
        Assert.Equal((0, -1), (CornerAnalyzer.FindCornerAt(corners, 85f, 12f), CornerAnalyzer.FindCornerAt(corners, 85f, 5f)));

        road.DriveReversed = true;
        // Reversing swaps the order and mirrors the sides, so the gentle left-hander is met first
        // as a right-hander and the sharp one last as a left-hander.
        Assert.Equal([(1, false), (-1, true)], CornersOf(road).Select(corner => (corner.direction, corner.severity == 1f)));
    }

    /// <summary>
    /// A lone 20 degrees is no corner. A counter-bend of 5 degrees leaves one corner whole, 18
    /// degrees splits it without counting as a corner itself, and 60 degrees does both.
    /// </summary>
    [Theory]
    [InlineData(20, 0, 0, new int[0])]
    [InlineData(60, -5, 60, new[] { 1 })]
    [InlineData(60, -18, 60, new[] { 1, 1 })]
    [InlineData(60, -60, 60, new[] { 1, -1, 1 })]
    public void OnlyRealTurnsCountAndOnlyRealReversalsSplitThem(float first, float middle, float last, int[] directions)
    {
        var road = new TestRoad().Straight(60f).Bend(40f, first).Bend(40f, middle).Bend(40f, last).Straight(60f).Spawn();

        Assert.Equal(directions, CornersOf(road).Select(corner => corner.direction));
    }

    [Fact]
    public void CloseNeighboursMergeUnderTheSharperApex()
    {
        List<CornerAnalyzer.CornerInfo> corners =
            [new(0, 5, 10, 1, 0.2f), new(14, 20, 30, 1, 0.9f), new(33, 40, 50, 1, 0.5f), new(52, 55, 60, -1, 1f)];

        // The gaps of 4 and 3 are within 6, so the first three join and keep the apex and severity
        // of the 0.9 corner. The gap of 2 stays because the direction changes there.
        CornerAnalyzer.MergeAdjacentCorners(corners, 6f);

        Assert.Equal([new(0, 20, 50, 1, 0.9f), new(52, 55, 60, -1, 1f)], corners);
    }

    [Fact]
    public void ALineRunsOutsideInsideOutsideAndBridgesCoverTheRest()
    {
        var road = Roads.Pass().Spawn();
        var lines = BuildLines(road, CornersOf(road), 3f, new RacingLineSettings { leadInDistance = 12f, samplesPerCorner = 12 });

        Assert.All(lines, line =>
        {
            int inside = line.corner.direction;
            Assert.Equal(13, line.points.Count);
            // Distance 0 lies before both lines, so this reads the offset held ahead of the first
            // point.
            Assert.Equal(-inside * 2.4f, GetTargetOffset(line, 0f), 0.01f);
            Assert.InRange(inside * GetTargetOffset(line, line.corner.apexDistance), 0.5f, 2.7f);
            Assert.Equal(-inside * 2.1f, line.points[^1].lateralOffset, 0.01f);
        });
        var bridges = BuildBridges(road, lines, 4);
        // Two lines need three bridges: from the start, between the lines, and from the last line
        // to the end of the road.
        Assert.Equal([0f, lines[0].points[^1].distance, lines[1].points[^1].distance], bridges.Select(bridge => bridge.startDistance));
        Assert.Equal(lines[1].points[0].lateralOffset, bridges[1].points[^1].lateralOffset, 1e-4f);
        Assert.Equal(road.SplineLength, bridges[^1].endDistance);
    }

    [Fact]
    public void ALineShapedForACarIsNoSlowerThanThePlainOne()
    {
        var road = Roads.Pass().Spawn();
        var (corners, car) = (CornersOf(road), new TrackSpeedVehicleModel());
        var settings = new RacingLineSettings { leadInDistance = 30f, samplesPerCorner = 18 };

        float plain = EstimateTraversalTime(BuildLines(road, corners, 3f, settings)[0].points, car);
        float shaped = EstimateTraversalTime(BuildVehicleOptimizedLines(road, corners, 3f, settings, car)[0].points, car);

        // The upper bound demands a real gain: an equal time fails.
        Assert.InRange(shaped, plain * 0.7f, plain - 0.01f);
    }

    [Theory]
    [InlineData(1f, 0.22f)]
    [InlineData(0.5f, 0.11f)]
    public void TheContinuousLineStaysOnTheRoadAndCrossesItGently(float response, float steepest)
    {
        var road = Roads.Pass().Spawn();

        var line =
            ContinuousRacingLine.Build(road, CornersOf(road), new TrackSpeedVehicleModel(), response, new CornerVisualizerSettings());

        // The lower bound rejects a line that merely follows the middle of the road.
        Assert.InRange(line.Max(point => Math.Abs(point.lateralOffset)), 1.5f, 2.5f);
        Assert.All(line.Zip(line.Skip(1)), pair => Assert.InRange(
            Math.Abs(pair.Second.lateralOffset - pair.First.lateralOffset) / (pair.Second.distance - pair.First.distance), 0f,
                steepest + 1e-3f));
    }
}
