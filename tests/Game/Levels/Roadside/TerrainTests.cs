/*
 * Builds the ground beside small test roads and compares it with heights and positions worked out
 * by hand, from the seat behind the edge to the outer rim. Most tests lay a road, add spans, water
 * or sculpts to the static lists of the scope, and only then build, since the mesher reads those
 * lists while it works. Points are looked up in plan, where x is the lateral and z the distance
 * along a straight road; a null height means a hole. Others hold the probes and the input hash
 * against the same built meshes.
 */
using Vantor.Environment;
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Roadside;

public class TerrainTests : RoadsideTest
{
    [Theory]
    [InlineData(EdgeKind.Open, 3.66f, -0.12f, -0.495f)]     // under the lip, then a shoulder and a gentle fall
    [InlineData(EdgeKind.Wall, 7.5f, 5.9f, 7.9f)]           // inside the wall's crown, then a bank of 2 m
    [InlineData(EdgeKind.Cut, 4.32f, 0.055f, 8.055f)]       // behind the kerb, up the face, then the bank
    [InlineData(EdgeKind.Rail, 4.86f, -2.9f, -4.98f)]       // 3 m down the support, then a drop of 2 m
    public void The_ground_starts_at_its_seat_and_follows_its_profile(EdgeKind edge, float seatX, float seatY, float endY)
    {
        // Only the right edge is dressed, which is why the row below is cut down to points with a
        // positive X.
        Straight(dress: (_, node) => node with { edgeRight = (int)edge });

        // The row at 90 m lies in the middle of sector 1, away from both seams. In the case of Cut
        // it climbs from 0.055 to 8.055: 6 m of face and 2 m of bank.
        Vector3[] row = [.. GroundOf(1, out _).ReadPositions().Where(p => MathF.Abs(p.Z - 90) < 0.01f && p.X > 0)];

        Assert.Equal(TerrainMesher.Columns, row.Length);
        Assert.Equal(seatX, row[0].X, 0.01f);
        Assert.Equal(seatY, row[0].Y, 0.01f);
        Assert.Equal(30.5f, row[^1].X, 0.01f);
        Assert.Equal(endY, row[^1].Y, 0.01f);
    }

    [Fact]
    public void Sectors_of_a_loop_meet_in_every_point_and_all_ground_faces_up()
    {
        // Eight sectors of 60 m. The half turns have a radius of 120 / pi, about 38 m, so ground
        // that reaches some 30 m to the inside stays short of their centre and need not fold.
        // Edges change at sector starts and the ribbon also within sectors, to try the seams with
        // unlike neighbours.
        Lay([(120, 0), (120, 180), (120, 0), (120, 180)], loop: true, dress: (along, node) => node with
        {
            edgeLeft = (int)(along % 120 < 60 ? EdgeKind.Wall : EdgeKind.Rail),
            edgeRight = (int)EdgeKind.Rail,
            ribbonShrinkRight = along is < 90 or > 400 ? 1 : 0,
        });

        foreach (int sector in AllSectors)
        {
            // Holds the points of the whole sector, not just its last row; each point of the next
            // sector's first row has to find a partner among them.
            var lastRow = GroundOf(sector, out var report).ReadPositions();
            var firstRow = GroundOf((sector + 1) % Sectors.Count, out _).ReadPositions()[..(2 * TerrainMesher.Columns)];
            Assert.All(firstRow, point => Assert.Contains(lastRow, other => Vector3.Distance(point, other) < 0.002f));
            Assert.Equal(0, report.Folds);
        }
        // Zero is allowed, since an upright or empty triangle has no area in plan.
        Assert.All(Ground(), triangle => Assert.True(Front(triangle).Y >= 0));
    }

    [Fact]
    public void The_inside_of_a_hairpin_is_capped()
    {
        // 50 m over 180 degrees give a radius of about 16 m, while the ground reaches out only
        // about 10 m. The middle of the bend, near x 16 and z 60, is thus left to the cap, and the
        // last check looks for ground there.
        Lay([(60, 0), (50, 180), (70, 0)], (_, node) => node with { outerRight = 10 });

        GroundOf(1, out var report);

        Assert.Contains("filled", report.CapReport);
        Assert.NotNull(HeightOf(Ground(), 16, 60));
    }

    [Fact]
    public void The_slope_between_two_legs_of_a_hairpin_has_no_gap_and_no_step()
    {
        Data.terrainStyle.joinSlopes = true;
        // The road falls by 8 cm a metre and comes back some 40 m or more to the right, far lower.
        // The right side is the inside of both legs: it drops away from the upper one and, from
        // the middle of the bend at 180 m on, banks up from the lower one.
        Lay([(150, 0), (60, 174), (150, 0)], (along, node) => node with
        {
            position = node.position.WithY(-0.08f * along),
            groundRight = (int)(along < 180 ? GroundProfile.DropAway : GroundProfile.BankUp),
        });
        var ground = Ground();

        foreach (float z in new[] { 41f, 83f, 118f })
        {
            // Samples every half metre from x 8 to 32.5. A hole becomes NaN, which compares as
            // less than any number, so the range check below fails on it as well as on a step.
            float[] heights = [.. Enumerable.Range(0, 50).Select(i => HeightOf(ground, 8 + i * 0.5f, z) ?? float.NaN)];
            Assert.All(heights.Zip(heights.Skip(1)), step => Assert.InRange(step.First - step.Second, -0.3f, 1.2f));
        }
        // Runs on into the bend, which starts at z 150 and has its centre near x 20.
        Assert.All(Enumerable.Range(110, 48), z => Assert.NotNull(HeightOf(ground, 20, z)));
    }

    [Fact]
    public void A_view_window_opens_slowly_and_drops_the_ground()
    {
        // The ribbon shrinks only on the right, from 60 to 240 m. At 65 m the ground has just
        // begun to sink, at 150 m it is fully down, and the left side at x -30 shows that it is
        // left alone.
        Straight(300, (along, node) => node with { ribbonShrinkRight = along is >= 60 and <= 240 ? 1 : 0 });
        var ground = Ground();

        Assert.InRange(HeightOf(ground, 30, 150).Value, -26f, -25f);
        Assert.InRange(HeightOf(ground, 30, 65).Value, -8f, -1f);
        Assert.InRange(HeightOf(ground, -30, 150).Value, -1f, 0f);
    }

    [Fact]
    public void A_hill_closes_over_a_tunnel_and_leaves_its_mouths_open()
    {
        Straight();
        StructureSpans.All.Add(new() { kind = StructureKind.Tunnel, start = 50, end = 130 });
        var ground = Ground();

        Assert.InRange(HeightOf(ground, 0.5f, 90).Value, 17f, 18f);
        // Both points lie 2 m outside a mouth and over the road, where no ground may hang.
        Assert.Null(HeightOf(ground, 0.5f, 48));
        Assert.Null(HeightOf(ground, 0.5f, 132));
    }

    [Fact]
    public void A_river_on_a_seam_is_built_once_and_lies_in_its_bed()
    {
        Data.terrainStyle.water = NewMaterial();
        Straight();
        // The middle of the bridge, at 60 m, is where sectors 0 and 1 meet, so both could lay
        // claim to the river.
        var bridge = new StructureSpans.Span { kind = StructureKind.Bridge, start = 45, end = 75, depth = 8.5f };
        StructureSpans.All.Add(bridge with { riverBed = 6, riverDepth = 2, riverWater = 1 });

        Assert.Single(AllSectors, sector => GroundOf(sector, out _).SubMeshes[1].IndexCount > 0);
        // Submesh 1 is the river's water. It lies 1 m above the bed checked next, as riverWater
        // asks.
        Assert.Equal(-9, HeightOf(Ground(1), 10, 60).Value, 0.01f);
        Assert.Equal(-10, HeightOf(Ground(), 10, 60).Value, 0.01f);
        Assert.True(TerrainMesher.WaterAt(Geometry, Context, Data, new(20, 68), out float metres, out bool under));
        Assert.Equal((2f, false), (MathF.Round(metres, 2), under));
        Assert.False(TerrainMesher.WaterAt(Geometry, Context, Data, new(91, 60), out _, out _));
    }

    [Fact]
    public void A_lake_carves_its_bed_and_hides_the_ground_deep_under_it()
    {
        Straight();
        WaterSpans.Kinds = 1;
        // The outline lives in a shared list; the lake takes its count of 4 points from there, and
        // min and max have to enclose them.
        WaterSpans.Points.AddRange(new(10, 65), new(40, 65), new(40, 115), new Vector2(10, 115));
        WaterSpans.All.Add(new() { level = -1, depth = 3, shoreWidth = 6, carve = true, count = 4, min = new(10, 65), max = new(40, 115) });

        // Water of the first kind has the submesh after the fixed ones. The point is 12 m inside
        // the shore, well past the shoreWidth of 6, so only water is left there; x 6 is 4 m
        // outside and has none.
        Assert.Equal(-1, HeightOf(Ground(TerrainMesher.SubCount), 22, 90).Value, 0.001f);
        Assert.Null(HeightOf(Ground(), 22, 90));
        Assert.Null(HeightOf(Ground(TerrainMesher.SubCount), 6, 90));
    }

    [Fact]
    public void A_lake_keeps_plants_out_of_its_water_and_nowhere_else()
    {
        var draft = new LevelDraft("Test", Levels.Roads.Oval + Levels.Roads.Styled + "forest Cedar", _ => null);
        Vector2[] shore = [new(-30, 20), new(-8, 20), new(-8, 60), new(-30, 60)];
        draft.Source.Data.waterStyle = new() { kinds = [new()] };
        draft.Source.Data.waters.Add(new() { level = -20, outline = shore });

        var trees = LevelBaker.Bake(draft.Source, draft.Layout).Game.trees;

        // Without a single tree the next check would pass for nothing.
        Assert.NotEmpty(trees);
        // The box is 1 m smaller than the outline on each side, so a tree right on the shore does
        // not fail the test.
        Assert.DoesNotContain(trees, tree => tree.position is { X: > -29 and < -9, Z: > 21 and < 59 });
    }

    [Fact]
    public void Pads_sculpts_beds_and_side_roads_bend_the_ground_to_their_height()
    {
        Straight(dress: (_, node) => node with { groundRight = (int)GroundProfile.BankUp });
        PadSpans.All.Add(new() { side = 1, start = 20, end = 40, depth = 8, heightOffset = 0.2f });
        // Centred 30 m along and 20 m to the left, where the ground lies about 0.4 m below the
        // road: 5 m more give the 4.6 checked below.
        TerrainMesher.Sculpts.Add(new(0, -1, 30, 20, height: 5, radius: 12, hardness: 0.6f));
        StripSpans.Sections.AddRange(new[] { 70f, 100f }.Select(along =>
            new StripSpans.Section { along = along, lateral = 15, tangent = Vector2.UnitX, half = 1, tip = 1, height = -3 }));
        StripSpans.All.Add(new() { side = 1, count = 2, absolute = true, alongMin = 69, alongMax = 101 });
        var lane = new JunctionSpans.Span { side = 1, station = 150, width = 5, mouth = new(HalfWidth, 0, 150) };
        (lane.forward, lane.outward) = (Vector3.Forward, Vector3.Right);
        // Writes the path into the span, so it comes before the span is added to the list.
        JunctionSpans.MakePath(ref lane, [new() { length = 25 }]);
        JunctionSpans.All.Add(lane);
        var ground = Ground();

        Assert.Equal(0.08f, HeightOf(ground, 11.9f, 30).Value, 0.01f);
        Assert.Equal(4.6f, HeightOf(ground, -20, 30).Value, 0.05f);
        // The strip is 2 m wide about x 15; both points lie 1 cm inside its edges, halfway between
        // its two sections.
        Assert.All([14.01f, 15.99f], x => Assert.Equal(-3, HeightOf(ground, x, 85).Value, 0.01f));
        Assert.Equal(-0.3f, HeightOf(ground, 20, 150).Value, 0.01f);
        Assert.True(TerrainMesher.PadHold(Geometry, Context, Data, 0, PadSpans.All[0], 30, 8, out float held, out float wanted));
        Assert.Equal(wanted, held, 0.001f);
    }

    [Fact]
    public void Every_kind_of_probe_answers_with_the_ground_that_is_built()
    {
        Straight(dress: (along, node) => node with { edgeRight = (int)(along < 90 ? EdgeKind.Cut : EdgeKind.Rail) });
        var (mesh, ground) = (Ground(), new LevelGround(Layout));

        // The stations include a sector start and both sides of the change from Cut to Rail near
        // 90 m, where a probe could differ most easily from the mesh.
        foreach (float along in new[] { 3.3f, 60, 88.7f, 91.2f, 179 })
        {
            Assert.True(ground.PointAt(along, 1, 12, out var point));
            Assert.Equal(HeightOf(mesh, point.X, point.Z).Value, point.Y, 0.001f);
        }
        // 2 m is still on the road and 40 m is past the outer rim, so neither has ground.
        Assert.False(ground.PointAt(30, 1, 2, out _));
        Assert.False(ground.PointAt(30, 1, 40, out _));

        TerrainMesher.HeightAt(Geometry, Context, Data, 1, 60, 1, 12, out float single);
        // FootHeight answers only between PrepareFeet and EndFeet. Its row 0 is the first row of
        // the prepared sector 1, at 60 m, so it must agree with HeightAt at 60.
        TerrainMesher.PrepareFeet(Geometry, Context, Data, 1);
        TerrainMesher.FootHeight(0, 1, 12, out float foot);
        TerrainMesher.EndFeet();
        Assert.All([single, foot], height => Assert.Equal(HeightOf(mesh, 12, 60).Value, height, 0.001f));
        Assert.False(TerrainMesher.FootHeight(0, 1, 12, out _));

        TerrainMesher.FaceAt(Geometry, Context, Data, 0, 30, 1, out var face);
        Assert.Equal((true, 6f, 3f), (face.exists, face.height, face.run));
    }

    [Fact]
    public void The_forests_edge_shrinks_to_nothing_towards_a_steep_slope()
    {
        Straight(dress: (along, node) => node with { edgeRight = (int)(along < 120 ? EdgeKind.Wall : EdgeKind.Rail) });
        // Has to run before ScaleAt, which is given no ground of its own to measure.
        RibbonFeet.Measure(Layout, new LevelGround(Layout));

        float ScaleAt(float along, int side) => RibbonMesher.Scale(Geometry, Layout.SampleAt(along), side);

        Assert.Equal((1f, 0f, 1f), (ScaleAt(60, Sides.Right), ScaleAt(120, Sides.Right), ScaleAt(120, Sides.Left)));
    }

    [Fact]
    public void An_edit_changes_the_hash_of_every_sector_whose_ground_it_changes_and_of_no_far_one()
    {
        Straight(360);
        var before = Snapshot();

        // Node 13 stands at 130 m, in sector 2.
        Data.nodes[13] = Data.nodes[13] with { edgeLeft = (int)EdgeKind.Wall };
        Rebuild();
        // With its centre at 178 m and a radius of 8 the sculpt reaches to 186 m, over the seam at
        // 180, so sector 3 must change too. Sector 5 starts at 300 m and must keep its hash.
        TerrainMesher.Sculpts.Add(new(0, 1, 178, 15, height: 3, radius: 8, hardness: 0));
        var after = Snapshot();

        Assert.All(AllSectors.Where(s => !before[s].points.SequenceEqual(after[s].points)),
            s => Assert.NotEqual(before[s].hash, after[s].hash));
        Assert.NotEqual(before[3].points, after[3].points);
        Assert.Equal(before[5].hash, after[5].hash);

        // The list is filled at once; a lazy query would read the edited data for both snapshots.
        List<(uint hash, Vector3[] points)> Snapshot() => [.. AllSectors.Select(sector => (
            TerrainMesher.InputHash(Geometry, Context, Data, sector, Sectors[sector], TerrainMesher.StyleHash(Data)),
            GroundOf(sector, out _).ReadPositions()))];
    }

    [Fact]
    public void A_level_without_a_terrain_style_has_no_ground()
    {
        Data.terrainStyle = null;
        Straight();

        Assert.Equal(0, GroundOf(0, out _).VertexCount);
        Assert.Null(TerrainMesher.BeginProbe(Geometry, Context, Data, 0));
    }
}
