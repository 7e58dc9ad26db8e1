/*
 * Builds road surfaces, painted lines and the forest's ribbon straight from level texts, without
 * spawning a track, and checks them vertex by vertex or with rays. A text becomes a layout, the
 * meshers turn each sector of it into a mesh, and a triangle tree made from one sub mesh answers
 * whether a point is covered. The ribbon tests also keep the texture positions of each sector
 * between two bakes, as the second bake has to fit onto what the first left behind.
 */
using Vantor.Environment;
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Levels;

public sealed class SurfaceTests
{
    const int Asphalt = 0, Paint = 3;

    [Fact]
    public void SectorsMeetWithoutACrackAndPaintLiesJustAboveTheAsphalt()
    {
        LevelLayout oval = Roads.Lay(Roads.Oval + "side L far..back half=5");
        Mesh[] meshes = Surfaces(oval);
        TriangleTree asphalt = Tree(meshes, Asphalt);

        for (int s = 0; s < meshes.Length; s++)
        {
            oval.Geometry.SectorSamples(s, out _, out int rows);
            Vector3[] points = meshes[s].ReadPositions();
            // A row across the road has 11 vertices, and the last row of a sector must equal the
            // first row of the next to the bit. With 5 rows that is vertices 44 to 54. The
            // remainder joins the last sector to the first, as the oval is closed.
            Assert.Equal(meshes[(s + 1) % meshes.Length].ReadPositions()[..11], points[(11 * (rows - 1))..(11 * rows)]);
            foreach (int[] triangle in meshes[s].ReadIndices(Paint).Chunk(3))
            {
                // A ray of 2 cm goes down from the middle of each painted triangle. It misses the
                // asphalt both when the paint lies beneath it and when it hovers higher than that.
                Vector3 middle = (points[triangle[0]] + points[triangle[1]] + points[triangle[2]]) / 3f;
                Assert.True(asphalt.Raycast(middle, Vector3.Down, 0.02f, out _), $"paint at {middle} is buried or floats");
            }
        }
    }

    [Fact]
    public void DashesKeepOneRhythmAndCrossingsBreakTheLines()
    {
        using var level = LevelScope.Open();
        // The mark stands in a static list and not in the layout, so it has to be added before the
        // surfaces are built.
        RoadSurfaceMesher.Marks.Add(new RoadSurfaceMesher.MarkSpan { kind = new RoadMarkKind { edgeInset = 1f }, along = 100f });
        LevelLayout road = Roads.Lay("level A open\nanchor 0 0 0\nleg a straight 300\nsector every=50\nside R a+200..end half=7 lanes=1");
        Mesh[] meshes = Surfaces(road);
        TriangleTree paint = Tree(meshes, Paint);
        bool Painted(float x, float z) => paint.Raycast(new Vector3(x, 1f, z), Vector3.Down, 2f, out _);

        // One dash and its gap take 7.5 m: paint at 7.5 and none at 11.25, paint at 15 and none at
        // 18.75. The twelfth gap, at 93.75, still lies before the mark at 100.
        Assert.All(Enumerable.Range(1, 12), k => Assert.Equal((true, false), (Painted(0f, k * 7.5f), Painted(0f, k * 7.5f + 3.75f))));
        // The edge line is 0.7 inside the edge at -3.5. It stops between 97.5 and 98.5 and returns
        // between 101.5 and 102.5, evenly about the mark.
        Assert.Equal([true, false, false, true], new[] { 97.5f, 98.5f, 101.5f, 102.5f }.Select(z => Painted(-2.8f, z)));
        // Where the right side is 7 wide its edge line moves out to 6.3, again 0.7 from the edge.
        // At 2.8 there is then paint at 250 but none at 255.
        Assert.Equal((true, false, true), (Painted(2.8f, 250f), Painted(2.8f, 255f), Painted(6.3f, 255f)));

        var mesher = new RoadSurfaceMesher(road.Geometry, road.Context, road.RoadStyle, road.SectorAt(100f));
        // The clear stretch ends 6 m behind the mark at 100, and the limit itself is already
        // outside.
        Assert.Equal((true, false), (mesher.InCrossingClear(105.9f, 110f), mesher.InCrossingClear(106f, 110f)));
        Assert.InRange(Vector3.Distance(new Vector3(-3.5f, 0f, 101f), mesher.MainEdge(Sides.Left, 101f)), 0f, 0.001f);
    }

    [Fact]
    public void TheCentreLineIsSolidThroughCorners()
    {
        LevelLayout oval = Roads.Lay(Roads.Oval);
        // The absolute value lays both ends of the oval over each other, so one pair of limits
        // serves for all its solid vertices. The lower limit of 80 also proves that the middle of
        // the straights has none.
        float[] solidAt = [.. Surfaces(oval).SelectMany(mesh => mesh.ReadPositions().Zip(mesh.Read(VertexChannel.Uv2)))
            .Where(vertex => vertex.Second[(int)RoadSurfaceMesher.Slot.CenterLine] == 1f)
            .Select(vertex => MathF.Abs(vertex.First.Z))];
        Assert.InRange(solidAt.Min(), 80f, 100f);
        Assert.InRange(solidAt.Max(), 118f, 122f);
    }

    [Fact]
    public void LinesBendWithoutCornersAndNoDashTouchesASolidOne()
    {
        List<Vector3> dashed = [], solid = [];
        foreach (Mesh mesh in Surfaces(Roads.Lay(Roads.Oval)))
        {
            Vector3[] points = mesh.ReadPositions();
            Vector4[] profile = mesh.Read(VertexChannel.Uv0), slots = mesh.Read(VertexChannel.Uv2);
            int[] paint = [.. mesh.ReadIndices(Paint).Distinct().Order()];
            // The rim is one side of the solid line, in the order of the vertex indices, so the
            // check of its bends relies on the mesher numbering vertices along the road.
            Vector3[] rim = [.. paint.Where(i => slots[i][(int)RoadSurfaceMesher.Slot.CenterLine] == 1f && profile[i].X == 0f)
                .Select(i => points[i])];
            Vector2[] steps = [.. rim.Zip(rim.Skip(1), (from, to) => (to - from).XZ.NormalizedOr(Vector2.Zero))];
            // A dot product of 0.999 allows a turn of about 2.5 degrees from one step to the next.
            // Two vertices in the same place give a zero step and so fail as well.
            Assert.All(steps.Zip(steps.Skip(1)), pair => Assert.InRange(Vector2.Dot(pair.First, pair.Second), 0.999f, 1.001f));
            solid.AddRange(rim);
            dashed.AddRange(paint.Where(i => profile[i].Y >= 0f && profile[i].X == 0f && slots[i].X == 1f).Select(i => points[i]));
        }
        Assert.NotEmpty(dashed);
        Assert.All(solid, point => Assert.True(dashed.Min(other => Vector3.Distance(point, other)) > 0.5f, $"a dash touches {point}"));
    }

    [Theory]
    [InlineData(new int[0])]
    [InlineData(new[] { 1 })]
    [InlineData(new[] { 0, 3 })]
    public void RibbonTexturesRunOnRoundTheLoopAlsoAfterRebuilding(int[] rebuilt)
    {
        LevelLayout oval = Roads.Lay(Roads.Oval);
        Assert.Equal(4, oval.Sectors.Count);
        Bake(oval, new RibbonStyle(), [true, true, true, true]);
        // The second bake has another tile length but touches only the listed sectors, so new
        // pieces must be stretched to fit between old ones.
        Bake(oval, new RibbonStyle { tileMeters = 31f }, [.. Enumerable.Range(0, 4).Select(rebuilt.Contains)]);

        for (int s = 0; s < 4; s++)
        {
            RibbonBake here = oval.Sectors[s].Ribbon(Sides.Left), next = oval.Sectors[(s + 1) % 4].Ribbon(Sides.Left);
            // A repeating texture shows no seam if the two ends differ by a whole number: 5.25
            // against 0.25 is fine, 5.25 against 0.5 is not.
            Assert.All(here.uEnd.Zip(next.uStart), u => Assert.Equal(MathF.Round(u.First - u.Second), u.First - u.Second, 0.001f));
            Assert.All(here.uStart.Zip(here.uEnd), u => Assert.InRange(u.Second - u.First, 1f, 7f));
        }
    }

    [Fact]
    public void RibbonLayersChangeTheirLookOneAfterAnotherAndOpenForViews()
    {
        var shader = Assets.Load<Shader>("Shaders/World/Solid");
        RibbonStyle cedar = new() { material = new Material(shader) }, maple = new() { material = new Material(shader) };
        LevelGeometry g = Roads.Sampled(Roads.Straight(2));
        // Five looks have four quads between them in each of three layers. At t = 0.6 one layer
        // still wears cedar, 4 quads or 24 indices, and two wear maple, 8 quads or 48.
        RibbonLook[] looks = [.. Enumerable.Repeat(new RibbonLook { from = cedar, to = maple, t = 0.6f }, 5)];
        List<Material> materials = [];
        var mesh = new Mesh();

        RibbonMesher.Build(g, cedar, 0, Sides.Left, new float[3], new float[3], new float[3], mesh, looks, materials);
        Assert.Equal([cedar.material, maple.material], materials);
        Assert.Equal([4 * 6, 8 * 6], mesh.SubMeshes.ToArray().Select(part => part.IndexCount));

        g.Data.nodes = [.. g.Data.nodes.Select(node => node with { ribbonShrinkLeft = 1f })];
        // The mesher reads the geometry, so the changed nodes must be worked into it before the
        // ribbon is built again.
        g.RebuildAll();
        RibbonMesher.Build(g, cedar, 0, Sides.Left, new float[3], new float[3], new float[3], mesh);
        Assert.Equal(0, mesh.TriangleCount);
    }

    [Fact]
    public void TheForestsEdgeBlendsIntoAZonesStyleAndRisesAmongItsGiants()
    {
        LevelLayout road = Roads.Lay("level A open\nanchor 0 0 0\nleg a straight 99\nleg b straight 60\nside LR all outer=40");
        // The style, the default mix and the zone must all be set before RibbonLooks reads the
        // layout further down.
        RibbonStyle plain = road.Data.ribbonStyle = new RibbonStyle(), tall = new() { outerHeight = 20f };
        var giants = new FoliageMix { ribbon = tall, giant = { scale = new(2f, 2f), threshold = -1f } };
        int first = road.Data.nodes[0].id;
        road.Data.foliage = new LevelFoliage { defaultMix = new FoliageMix() };
        // Both ends are measured from the first node, at 80 and 200. The road is only 159 long, so
        // the zone runs on past its end.
        road.Data.foliage.zones.Add(new() { mix = giants, fromNode = first, fromOffset = 80f, toNode = first, toOffset = 200f });
        RibbonLook[] looks = new RibbonLooks(road, Sides.Left).OfSector(0);
        var mesh = new Mesh();
        RibbonMesher.Build(road.Geometry, plain, 0, Sides.Left, new float[3], new float[3], new float[3], mesh, looks);
        // Takes the highest vertex of the outer edge, which lies at x = -40, within 2 m of the
        // place asked for; Max throws if there is none.
        float HeightAt(float along) => mesh.ReadPositions().Where(p => p.X < -39f && MathF.Abs(p.Z - along) < 2f).Max(p => p.Y);

        // Height is 17 outside the zone. Inside it the style's 20 is doubled by the giants' fixed
        // scale of 2, which gives 40.
        Assert.Equal((17f, 40f), (HeightAt(50f), HeightAt(110f)));
        // At 75, still 5 m before the zone, the rise has already begun.
        Assert.InRange(HeightAt(75f), 17.1f, 19f);
        // Clearing only the stands must change the hash, or a ribbon whose giants alone were
        // edited would count as unchanged.
        Assert.NotEqual(RibbonMesher.InputHash(road.Geometry, plain, 0, Sides.Left, 0, 0, looks),
            RibbonMesher.InputHash(road.Geometry, plain, 0, Sides.Left, 0, 0, [.. looks.Select(look => look with { stands = default })]));
    }

    [Fact]
    public void SeenAlongItTheForestsEdgeCanSinkIntoTheGround()
    {
        LevelLayout road = Roads.Lay("level A open\nanchor 0 5 0\nleg a straight 99\nside LR all outer=40");
        var mesh = new Mesh();
        RibbonMesher.Build(road.Geometry, new RibbonStyle(), 0, Sides.Left, new float[3], new float[3], new float[3], mesh);
        // The ribbon passes through the merger as its single part and is written back to the same
        // mesh, with the normal channel kept, because that channel carries the sinking read below.
        MeshMerge.Begin(1);
        MeshMerge.Add(mesh, [0]);
        MeshMerge.End(mesh, Channels.Normal);

        Assert.All(mesh.ReadPositions().Zip(mesh.ReadNormals()), vertex =>
        {
            (Vector3 place, Vector3 sink) = vertex;
            Assert.Equal(1f, sink.X, 0.01f);
            // The normal's Y is the depth to sink as a share of DeepestSink. The road lies at 5,
            // so a vertex at 12 sinks by 7 and one at 4 stays where it is.
            Assert.Equal(MathF.Min(place.Y, 5f), place.Y - RibbonMesher.DeepestSink * sink.Y, 0.3f);
        });
    }

    [Fact]
    public void TheForestsEdgeLeavesTheInsideOfAHairpinOpen()
    {
        // The ribbon reaches out to 40 but the bend's radius is only 17, so on the inside it would
        // run over the centre and across itself. There the scale has to fall to 0, while the
        // outside and the start of the road keep 1.
        LevelGeometry g = Roads.Lay("level A open\nanchor 0 0 0\nleg in straight 99\nleg pin left r=17 a=160\nleg out straight 99\nside LR all outer=40").Geometry;
        float Lowest(int side) => Enumerable.Range(0, g.SampleCount).Min(i => RibbonMesher.Scale(g, i, side));
        Assert.Equal((0f, 1f, 1f), (Lowest(Sides.Left), Lowest(Sides.Right), RibbonMesher.Scale(g, 0, Sides.Left)));
    }

    /// <summary>
    /// Plans and builds the left ribbon of the flagged sectors. Each bake keeps the planned start,
    /// and Build writes the end into the array stored as uEnd, so both are there for a later plan
    /// and for the test to compare.
    /// </summary>
    static void Bake(LevelLayout layout, RibbonStyle style, bool[] flagged)
    {
        foreach (RibbonBaker.Plan plan in RibbonBaker.PlanSide(layout.Geometry, style, layout.Sectors, flagged, Sides.Left))
        {
            RibbonBake bake = layout.Sectors[plan.sector].Ribbon(Sides.Left);
            (bake.baked, bake.uStart, bake.uEnd) = (true, plan.uStart, new float[3]);
            RibbonMesher.Build(layout.Geometry, style, plan.sector, Sides.Left, plan.uStart, plan.uScale, bake.uEnd, new Mesh());
        }
    }

    /// <summary>
    /// Gives one mesh for each sector, in sector order, so an index into the array is also the
    /// sector's number.
    /// </summary>
    static Mesh[] Surfaces(LevelLayout layout) => [.. layout.Sectors.Select((_, sector) =>
    {
        var mesh = new Mesh();
        RoadSurfaceMesher.Build(layout.Geometry, layout.Context, layout.RoadStyle, new EdgeStyle(), sector, mesh);
        return mesh;
    })];

    static TriangleTree Tree(Mesh[] meshes, int subMesh) => Roads.Tree(meshes.Select(mesh => (mesh, mesh.ReadIndices(subMesh))));
}
