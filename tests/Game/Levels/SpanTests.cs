/*
 * Tests the span tables that tell the builders of a level what holds at a station: structures,
 * openings, side roads, edges, pads, fronts and water. A test that uses the static lists opens a
 * LevelScope first, fills them by hand or through SpanPlanning, and then asks for values at chosen
 * stations. Where openings are involved, FinishOpenings must run after the last one is added and
 * before the question. Distances run along the road in metres and wrap where a Lap is set.
 */
using Vantor.Bakery.Levels;
using static Vantor.Bakery.Levels.EdgeKind;
using Cat = Vantor.Bakery.Levels.EdgeSpans.Cat;

namespace Vantor.Tests.Levels;

public sealed class SpanTests
{
    [Fact]
    public async Task ScopesKeepLevelsApartAndFollowTheirWork()
    {
        int[] seen = await Task.WhenAll(Enumerable.Range(1, 4).Select(pads => Task.Run(async () =>
        {
            using var level = LevelScope.Open();
            PadSpans.All.AddRange(new PadSpans.Pad[pads]);
            // Reads the list from a second task, which must still see the pads of the scope that
            // its parent opened.
            return await Task.Run(() => PadSpans.All.Count);
        })));
        // WhenAll returns results in the order of the tasks, not of their completion, so the
        // counts come out sorted.
        Assert.Equal([1, 2, 3, 4], seen);
    }

    [Theory]
    [InlineData(StructureKind.Tunnel, 97f, Tunnel, Tunnel, true, 0f)]
    [InlineData(StructureKind.Tunnel, 153f, Open, Open, false, 0f)]
    [InlineData(StructureKind.Bridge, -900f, Bridge, Bridge, false, 0f)]
    [InlineData(StructureKind.Gallery, 152f, Wall, Rail, false, 6.15f)]
    [InlineData(StructureKind.Gallery, 156f, Open, Open, false, 3.075f)]
    public void StructuresForceTheirEdges(StructureKind kind, float along, EdgeKind left, EdgeKind right, bool covered, float leftWall)
    {
        using var level = LevelScope.Open();
        // Makes stations wrap: -900 is the same place as 100, the start of the bridge.
        StructureSpans.Lap = 1000f;
        // The right is the open side of a gallery, so it gets the rail and the left the wall. The
        // least height of that wall fades past the end: 6.15 at 152 m, half of it at 156.
        StructureSpans.All.Add(new StructureSpans.Span { kind = kind, start = 100f, end = 150f, side = Sides.Right });

        Assert.Equal(((int)left, (int)right), (StructureSpans.Kind(0, Sides.Left, along), StructureSpans.Kind(0, Sides.Right, along)));
        Assert.Equal(covered, StructureSpans.Covered(Sides.Left, along, 0f));
        Assert.Equal(leftWall, StructureSpans.MinWall(Sides.Left, along), 0.001f);
    }

    [Fact]
    public void StationsBreakAtBridgesAndOpenings()
    {
        using var level = LevelScope.Open();
        StructureSpans.All.Add(new StructureSpans.Span { kind = StructureKind.Bridge, start = 20f, end = 30f });
        JunctionSpans.All.Add(Mouth(25f, 40f));
        JunctionSpans.FinishOpenings();

        // Adds stations at 20, 25 and 30, where a bridge or opening starts or ends; 40 is there
        // already. The arrays may be longer than the count that is returned, so both are cut to it
        // below.
        int count =
            StructureSpans.Apply(4, [0f, 10f, 40f, 50f], Kinds(Rail, Wall, Cut, Cut), new int[4], out float[] along, out int[] left, out _);
        Assert.Equal([0f, 10f, 20f, 25f, 30f, 40f, 50f], along[..count]);
        // A kind holds from its station to the next. From 25 to 30 m bridge and opening overlap,
        // and the bridge wins.
        Assert.Equal(Kinds(Rail, Wall, Bridge, Bridge, Entrance, Cut, Cut), left[..count]);
    }

    [Fact]
    public void CloseOpeningsMergeEvenOverTheSeam()
    {
        using var level = LevelScope.Open();
        JunctionSpans.Lap = 1000f;
        JunctionSpans.All.AddRange([Mouth(990f, 998f), Mouth(2f, 10f), Mouth(100f, 110f), Mouth(115f, 120f), Mouth(127f, 130f)]);
        JunctionSpans.FinishOpenings();

        // Gaps of 4 m over the seam and of 5 m are closed, one of 7 m is not. The merged opening
        // over the seam ends at 1010, past the lap, instead of being split in two.
        Assert.Equal([(100f, 120f), (127f, 130f), (990f, 1010f)], JunctionSpans.Openings.Select(opening => (opening.start, opening.end)));
        Assert.Equal((true, false), (JunctionSpans.Open(Sides.Left, 0f), JunctionSpans.Open(Sides.Right, 0f)));
    }

    [Fact]
    public void ASideRoadFollowsItsLegsAndBreaksLinesAndRibbons()
    {
        using var level = LevelScope.Open();
        // The two legs make 40 m. With 81 points the path has a step of 0.5 m, so point 28 is the
        // end of the first leg at 14 m, where the heading is still 0.
        JunctionSpans.Span road = SideRoad(new JunctionLeg { length = 14f }, new JunctionLeg { length = 26f, turn = 35f });
        JunctionSpans.All.Add(road);
        List<Vector2> pieces = [];
        JunctionSpans.LinePieces(Sides.Right, 0f, 50f, pieces);

        Assert.Equal((81, 0f, 35f), (road.path.Length, road.heading[28], road.heading[80]));
        // A grade of 5 percent over 40 m climbs 2 m.
        Assert.Equal(2f, road.path[80].Y, 0.001f);
        Assert.True(road.path[80].Z > road.mouth.Z + 7f);
        // Half the width and the flare make the mouth reach 4 m each way from 25; the line stops
        // another 0.3 m before that, at 20.7 and 29.3.
        Assert.Equal([new(0f, 20.7f), new(29.3f, 50f)], pieces);
        // Full at the end of the mouth at 29 m, then fading over 2.5 m: 1 m further on 0.6 is
        // left.
        Assert.Equal([1f, 0.6f, 0f], new[] { 29f, 30f, 32f }.Select(a => JunctionSpans.EdgePush(Sides.Right, a)));
        Assert.True(RibbonGap.In(Sides.Right, outer: false, new(12f, 24f), new(12f, 26f)));
        Assert.False(RibbonGap.In(Sides.Right, outer: true, new(12f, 24f), new(12f, 26f)));

        var edge = new Vector3(3.2f, 0.1f, 21f);
        // The correction, applied at the corner of the mouth, must bring the surface exactly onto
        // the given point of the road's edge, which here lies 0.2 m further out and 0.1 m higher
        // than the mouth.
        Assert.True(edge.Approximately(JunctionSpans.SurfacePoint(road, 0f, 0f, JunctionSpans.Correction(road, 0f, edge), out _)));
    }

    [Theory]
    [InlineData(40f, 1, false, RoadStyle.StopLineAndText)]
    [InlineData(40f, 2, false, RoadStyle.StopLineOnly)]
    [InlineData(40f, 1, true, RoadStyle.NoStop)]
    [InlineData(2.5f, 1, false, RoadStyle.NoStop)]
    public void StopMarkingsNeedRoom(float length, int lanes, bool barricade, int expected) => Assert.Equal(
        expected, new RoadStyle().StopLayout(SideRoad(new JunctionLeg { length = length }) with { lanes = lanes, barricade = barricade },
            out _, out _));

    [Fact]
    public void EdgeSpansFadeOnlyAtClosedEnds()
    {
        var spans = new EdgeSpans();
        spans.Build(5, [0f, 10f, 20f, 30f, 40f], Kinds(Open, Rail, Rail, Open, Rail),
            Kinds(Tunnel, Rail, Rail, Rail, Open), null, new EdgeStyle());

        // The rail at the last station, 40 m, makes no span, because nothing follows it.
        EdgeSpans.Span left = Assert.Single(spans.All(Cat.Rail, Sides.Left));
        Assert.Equal((10f, 30f), (left.start, left.end));
        // The rail starts beside an open edge and so grows over 3 m: half is reached at 11.5 m.
        Assert.Equal([0f, 0.5f, 1f], new[] { 10f, 11.5f, 20f }.Select(a => spans.Weight(Cat.Rail, Sides.Left, a)));
        // On the right the rail comes out of a tunnel and runs to the end of the road, so it has
        // its full weight at both ends.
        Assert.Equal([1f, 1f], new[] { 10f, 40f }.Select(a => spans.Weight(Cat.Rail, Sides.Right, a)));
        Assert.Equal((0.6f, 0f), (spans.Pad(Sides.Left, 20f), spans.Lip(Sides.Left, 20f)));
    }

    [Fact]
    public void CornerRailsStandOutsideBendsJoinUpAndStopAtTunnels()
    {
        using var level = LevelScope.Open();
        StructureSpans.All.Add(new StructureSpans.Span { kind = StructureKind.Tunnel, start = 120f, end = 130f });
        RoadCorner Right(float entry, float exit) => new() { entry = entry, exit = exit, turn = 1 };
        // The two short bends lie within the long one. They must neither cut its rail nor add
        // rails of their own.
        var context = new RoadSurfaceContext { corners = [Right(20f, 150f), Right(40f, 45f), Right(80f, 85f)] };
        var spans = new EdgeSpans();
        spans.Build(2, [0f, 200f], Kinds(Wall, Wall), Kinds(Wall, Wall), context, new EdgeStyle());

        // The rail begins 6 m before the bend and ends 6 m after it, 14 to 156. The tunnel takes
        // out 117 to 133, its own length and 3 m at either side, and the end towards it counts as
        // open.
        Assert.Equal([(14f, 117f, true), (133f, 156f, false)],
            spans.All(Cat.Rail, Sides.Left).Select(rail => (rail.start, rail.end, rail.openEnd)));
        Assert.Empty(spans.All(Cat.Rail, Sides.Right));
    }

    [Theory]
    [InlineData(96.5f, 9f, 4f, PadSpans.Clamp.None)]
    [InlineData(95.9f, 9f, 0f, PadSpans.Clamp.None)]
    [InlineData(110f, 2.5f, 2.5f, PadSpans.Clamp.ForestEdge)]
    [InlineData(128f, 9f, 0f, PadSpans.Clamp.Structure)]
    public void PadsYieldToTheForestAndToPortals(float along, float room, float depth, PadSpans.Clamp why)
    {
        using var level = LevelScope.Open();
        StructureSpans.All.Add(new StructureSpans.Span { kind = StructureKind.Tunnel, start = 130f, end = 200f });
        // The tuple is evaluated from left to right, so clamp is read after DepthAt has set it.
        // The pad keeps its full 4 m at 96.5, before its start, but has none at 128, 2 m from the
        // portal.
        Assert.Equal((depth, why), (PadSpans.DepthAt(new PadSpans.Pad { start = 100f, end = 130f, depth = 4f },
            along, room, out var clamp), clamp));
    }

    [Fact]
    public void AFrontIsBandedAndBrokenByItsMouths()
    {
        using var level = LevelScope.Open();
        FrontageSpans.All.Add(new() { side = Sides.Right, end = 100f, gutter = 0.5f, pavedEnd = 3f, yards = true, mouthCount = 1 });
        FrontageSpans.Footprints.Add(new() { centre = new(8f, 60f), axisX = Vector2.UnitX, axisZ = Vector2.UnitY, halfX = 2f, halfZ = 2f });
        FrontageSpans.Mouths.Add(new FrontageSpans.Mouth
        {
            behind = 20f,
            ahead = 30f,
            outline = [new(-1f, 0f, 20f), new(5f, 1f, 20f), new(5f, 1f, 30f), new(-1f, 0f, 30f)],
            asphalt = [new(-1f, 21f), new(5f, 21f), new(5f, 29f), new(-1f, 29f)],
            min = new(-1f, 20f),
            max = new(5f, 30f),
        });
        // The first four go outwards across the bands; 0.5 already counts as paved, so a band
        // includes its inner limit. The last two lie in the mouth: on its asphalt there is no
        // band, beside it there is gutter.
        Vector2[] points = [new(0.2f, 60f), new(0.5f, 60f), new(4f, 60f), new(8f, 60f), new(2f, 25f), new(2f, 20.5f)];

        Assert.Equal("Gutter Paved Yard Building None Gutter", string.Join(' ', points.Select(p => FrontageSpans.KindAt(0, p, p.X, 12f))));
        // The gutter fades over 3 m inside the mouth, which starts at 20 m, so half of it is left
        // at 21.5.
        Assert.Equal([1f, 0.5f, 0f], new[] { 10f, 21.5f, 25f }.Select(a => FrontageSpans.GutterWeight(Sides.Right, a, 3f)));
        // In the middle of the mouth the row starts at the outer side of the outline, 5 m out, and
        // takes that side's height of 1.
        Assert.Equal(5f, FrontageSpans.RowStart(FrontageSpans.All[0], 25f, new(0f, 25f), Vector2.UnitX, out float y), 0.001f);
        Assert.Equal(1f, y);
    }

    [Theory]
    [InlineData(5f, 3f, 3f)]
    [InlineData(14f, 14f, -5.657f)]
    [InlineData(30f, 5f, -20f)]
    public void WaterKnowsItsShore(float x, float z, float inside)
    {
        using var level = LevelScope.Open();
        LevelData data = Roads.Straight(3);
        data.waterStyle = new WaterStyle { kinds = [new WaterKind()] };
        data.waters.Add(new WaterBody { outline = [new(0f, 0f), new(10f, 0f), new(10f, 10f), new(0f, 10f)] });
        SpanPlanning.Fill(new LevelLayout(data));

        // Answers outside the water too, with a negative distance. From (14, 14) the nearest shore
        // is the corner at (10, 10), the root of 32 or 5.657 m away.
        Assert.True(WaterSpans.At(new Vector2(x, z), out _, out float found));
        Assert.Equal(inside, found, 0.001f);
        Assert.Equal(inside > 0f, WaterSpans.Covers(new Vector2(x, z), Vector2.One));
        Assert.Equal(100f, WaterSpans.Area(0));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 2)]
    [InlineData(4, -1)]
    public void FaceFieldsCountTreatmentsFromOne(int field, int treatment) =>
        Assert.Equal(treatment, CuttingFace.Treatment(new FaceStyle { treatments = new FaceTreatment[3], defaultTreatment = 1 }, field));

    static int[] Kinds(params EdgeKind[] kinds) => [.. kinds.Select(kind => (int)kind)];

    static JunctionSpans.Span Mouth(float start, float end) =>
        new() { kind = JunctionKind.Mouth, side = Sides.Left, station = start, end = end };

    static JunctionSpans.Span SideRoad(params JunctionLeg[] legs)
    {
        var span = new JunctionSpans.Span
        {
            side = Sides.Right,
            station = 25f,
            width = 5f,
            flareAhead = 1.5f,
            flareBehind = 1.5f,
            grade = 5f,
        };
        (span.mouth, span.forward, span.outward) = (new Vector3(3f, 0f, 25f), Vector3.UnitZ, Vector3.UnitX);
        // Both calls fill in what the span's own fields imply, so width, flares, grade and mouth
        // have to be set before them.
        JunctionSpans.MouthRange(span.width, span.angle, span.flareBehind, span.flareAhead, out span.behind, out span.ahead);
        JunctionSpans.MakePath(ref span, legs);
        return span;
    }
}
