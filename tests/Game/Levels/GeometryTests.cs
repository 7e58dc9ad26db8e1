/*
 * Checks what is computed from a level's nodes: samples and widths, how far the roadside reaches,
 * ribbon layers, corners, banking and collision meshes. Simple cases change the nodes of a
 * straight road before Roads.Sampled turns them into geometry. Others lay out a text with
 * Roads.Lay and use SampleAt to find the sample at a distance. The update test compares a changed
 * geometry with a new one, sector by sector, through Shape.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Levels;

public sealed class GeometryTests
{
    [Fact]
    public void SamplesEndOnTheLastNodeAndWidthsNeverOvershoot()
    {
        LevelData data = Roads.Straight(4);
        // The outer widths 0 and 20 are there to pull a smooth curve beyond the values 3 and 5 of
        // the two middle nodes.
        foreach (var (n, width) in new[] { 0f, 3f, 5f, 20f }.Index()) data.nodes[n] = data.nodes[n] with { widthLeft = width };
        LevelGeometry g = Roads.Sampled(data);

        // Four nodes make three segments. The last has one sample more, for the final node, so the
        // samples run from 0 to 12.
        Assert.Equal([4, 4, 5], Enumerable.Range(0, 3).Select(g.SegmentSampleCount));
        Assert.Equal(30f, g.Length, 0.001f);
        // Samples 4 to 7 are the middle segment, where the width must stay between those of its
        // two ends.
        Assert.All(Enumerable.Range(4, 4), i => Assert.InRange(g.Sample(i).widthLeft, 3f, 5f));
        // On an open road nothing follows the last sample, so Next gives -1, while Wrap holds an
        // index before the start at 0.
        Assert.Equal((-1, 0), (g.Next(12), g.Wrap(-1)));
        Assert.Equal(Vector3.UnitX, g.Sample(12).right);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void ARoadWithoutSegmentsIsEmpty(int nodes)
    {
        // One node is not enough for a segment, so there are no samples and no nearest one.
        LevelGeometry g = Roads.Sampled(Roads.Straight(nodes));
        Assert.Equal((0, -1), (g.SampleCount, g.NearestSample(Vector2.Zero)));
    }

    [Fact]
    public void TheRoadsideYieldsToOtherStretchesAndTightBends()
    {
        LevelLayout oval = Roads.Lay(Roads.Oval + "side LR all outer=50");
        LevelGeometry g = oval.Geometry;
        int straight = oval.SampleAt(0f), apex = oval.SampleAt(131f);

        Assert.Equal(50f, g.Edge(straight, Sides.Left));
        // The oval's straights lie 40 m apart, two radii of 20 m. The midline is therefore about
        // 20 m away, and the roadside stops 2 m short of it, at about 18 m instead of the 50 asked
        // for.
        Assert.Equal(g.MidlineToOtherStretch(straight, Sides.Right, 60f) - 2f, g.Edge(straight, Sides.Right), 0.1f);
        Assert.InRange(g.Edge(straight, Sides.Right), 18f, 20f);
        // The largest float stands for no other stretch within the search distance, which is why
        // the left side gets its full 50 m.
        Assert.Equal(float.MaxValue, g.MidlineToOtherStretch(straight, Sides.Left, 60f));
        // On the inside of the bend the roadside must end before the bend's centre, or strips from
        // neighbouring samples would cross there.
        Assert.InRange(g.Edge(apex, Sides.Right), 14f, 0.9f * 20.5f);
        // The edge may move sideways by no more than the distance between the samples, which keeps
        // its outline within 45 degrees of the road.
        Assert.All(Enumerable.Range(1, g.SampleCount - 1),
            i => Assert.True(MathF.Abs(g.Edge(i, 1) - g.Edge(i - 1, 1)) <= g.Step(i - 1, i) + 0.001f));
    }

    [Fact]
    public void RibbonLayersGatherAtTheEdgeTowardsAnOpening()
    {
        LevelData data = Roads.Straight(12);
        for (int n = 0; n < 12; n++)
            data.nodes[n] = data.nodes[n] with { clearLeft = 8f, outerLeft = 20f, ribbonShrinkLeft = n == 6 ? 1f : 0f };
        LevelGeometry g = Roads.Sampled(data);
        double[] Feet(int sample) =>
            [.. Enumerable.Range(1, 3).Select(layer => Math.Round(g.RibbonFootLateral(sample, Sides.Left, layer), 3))];

        // The band from 8 to 20 m is shared evenly by three layers, 4 m each. With full shrink a
        // tenth of it is left, so the layers stand 0.4 m apart against the outer edge.
        Assert.Equal([12, 16, 20], Feet(g.SegmentStart(2)));
        Assert.Equal([19.2, 19.6, 20], Feet(g.SegmentStart(6)));
        // The pull fades with distance from node 6 and is about half here. The right side has no
        // shrink and stays at 0.
        Assert.Equal(0.5f, g.Gather(g.NearestSample(new Vector2(0f, 75f)), Sides.Left), 0.1f);
        Assert.Equal(0f, g.Gather(g.SegmentStart(6), Sides.Right));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(70)]
    public void AnUpdateGivesWhatARebuildGivesAndNamesEverySectorThatChanged(int node)
    {
        // The longer straights give enough sectors to show that a local edit leaves most of them
        // alone. Node 0 puts the edit at the loop's seam.
        LevelData data = Roads.Lay(Roads.Oval.Replace("100 g=4", "900").Replace("200 g=-4", "1800") + "side LR all outer=50").Data;
        // Both geometries are sampled before the edit: one stays as the old state, and the other
        // is updated from the same data object.
        LevelGeometry before = Roads.Sampled(data), updated = Roads.Sampled(data);
        HashSet<int> dirty = [];
        Assert.Equal("no change", updated.Update(dirty).Summary);

        data.nodes[node] = data.nodes[node] with { position = data.nodes[node].position + new Vector3(6f, 0f, 0f), ribbonShrinkLeft = 1f };
        EditReport report = updated.Update(dirty);
        LevelGeometry rebuilt = Roads.Sampled(data);

        Assert.Equal((false, 5), (report.structural, report.segmentsResampled));
        Assert.InRange(dirty.Count, 2, rebuilt.Sectors.Count / 3);
        // Two things are needed: the update must equal a rebuild everywhere, and a sector not
        // named as dirty must really be as it was before.
        for (int sector = 0; sector < rebuilt.Sectors.Count; sector++)
        {
            Assert.Equal(Shape(rebuilt, sector), Shape(updated, sector));
            if (!dirty.Contains(sector)) Assert.Equal(Shape(before, sector), Shape(rebuilt, sector));
        }

        // Taking a node out shifts the ones after it, so the update must report a structural
        // change.
        data.nodes.RemoveAt(node + 1);
        Assert.True(updated.Update(dirty).structural);
    }

    [Fact]
    public void ACornerOverTheSeamIsFoundWholeAndBankedIntoTheBend()
    {
        LevelLayout layout = Roads.Lay("""
            level "Seam" loop
            set variation=0
            anchor 0 0 0
            leg exit left r=30 a=90
            leg out straight 150
            leg far left r=30 a=180
            leg back straight 150
            leg entry left r=30 a=90
            side LR entry..end guides=on
            side LR exit..out bars=off
            """);
        RoadSurfaceContext context = layout.Context;

        Assert.Equal(2, context.corners.Count);
        // The bend begins before the loop's seam and ends after it, so its exit, counted from the
        // start again, is smaller than its entry.
        RoadCorner seam = context.corners.Single(corner => corner.exit < corner.entry);
        // Guides are set on the part before the seam and bars on the part after it, and both must
        // reach the one joined corner.
        Assert.Equal((-1, RoadSurfaceContext.ModeOn, RoadSurfaceContext.ModeOff), (seam.turn, seam.guides, seam.decelBars));
        // The mask is 1 inside the bend, half at 3 m of the 6 m past its exit, and 0 on the
        // straight.
        Assert.Equal([1f, 0.5f, 0f], new[] { 0f, seam.exit + 3f, 120f }.Select(at => MathF.Round(context.CornerMask(at, 6f), 3)));
        Assert.Equal(0.08f, RoadFrame.Slope(layout.Geometry.Sample(0).bank), 0.005f);
        Assert.Equal(0f, layout.Geometry.Sample(layout.SampleAt(120f)).bank, 0.01f);
    }

    [Theory]
    [InlineData("variation=0", 0f, 0.01f)]
    [InlineData("variation=1", 0.2f, 4f)]
    public void LikeBendsAreBankedDifferentlyByTheVariation(string setting, float leastPercent, float mostPercent)
    {
        LevelLayout oval = Roads.Lay($"{Roads.Oval}set {setting}");
        // Measured in the middle of each bend. The oval turns right, where the slope is negative,
        // so the sign is turned to give the banking as positive percent.
        float[] percent = [.. oval.Context.corners
            .Select(corner => -100f * RoadFrame.Slope(oval.Geometry.Sample(oval.SampleAt((corner.entry + corner.exit) / 2f)).bank))];

        Assert.All(percent, bank => Assert.InRange(bank, 6f, 10f));
        Assert.InRange(MathF.Abs(percent[0] - percent[1]), leastPercent, mostPercent);
    }

    [Theory]
    [InlineData("loop", 0)]
    [InlineData("open", 1)]
    public void CollisionFacesUpAndWallsFaceTheRoad(string kind, int openGaps)
    {
        LevelGeometry g = Roads.Lay(Roads.Oval.Replace("loop", kind)).Geometry;
        Mesh road = new(), walls = new();
        CollisionMesher.Build(g, new DriveSettings { boundaryWallOffset = 0.5f }, road, walls);
        TriangleTree surface = new(road.ReadPositions(), road.ReadTriangles()), fence = new(walls.ReadPositions(), walls.ReadTriangles());

        // Each gap between neighbouring samples has two triangles. A loop has as many gaps as
        // samples, and an open road one fewer.
        Assert.Equal(2 * (g.SampleCount - openGaps), road.TriangleCount);
        // The first and last samples are skipped, because beyond the end of an open road there is
        // no surface for the point 0.1 m ahead.
        for (int i = 1; i < g.SampleCount - 1; i++)
        {
            Vector3 eye = g.Sample(i).position + Vector3.Up + g.Sample(i).forward * 0.1f;
            Assert.True(surface.Raycast(eye, Vector3.Down, 1.05f, out _));
            foreach (int side in Sides.Both)
            {
                // No wall at 3.9 m but one by 4.1 m places it about 4 m from the middle, offset
                // included.
                Assert.False(fence.Raycast(eye, g.Sample(i).right * side, 3.9f, out _));
                Assert.True(fence.Raycast(eye, g.Sample(i).right * side, 4.1f, out _));
            }
        }
    }

    /// <summary>
    /// Lists what an edit may change at each sample of a sector. Indices are wrapped, as a sector's
    /// samples can run past the last one.
    /// </summary>
    static (Vector3, float, float, float)[] Shape(LevelGeometry g, int sector)
    {
        g.SectorSamples(sector, out int first, out int count);
        return [.. Enumerable.Range(first, count)
            .Select(g.Wrap).Select(i => (g.Sample(i).position, g.Edge(i, -1), g.Edge(i, 1), g.Gather(i, -1)))];
    }
}
