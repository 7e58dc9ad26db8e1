/*
 * Checks the mesh tools behind the roadside: merging and packing, flattening a model, and the
 * table of what is visible from where. MeshMerge holds its state between calls, so Begin comes
 * first, then each Add, then an End that writes the result. The visibility tests lay a road, bake
 * a table from its geometry and ask it by cell, sector or target.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tests.Roadside;

public class MeshToolTests : RoadsideTest
{
    /// <summary>One triangle in each submesh, at x = its number.</summary>
    static Mesh Source(int submeshes, Vector2? uv = null, Color32? color = null)
    {
        var builder = new MeshBuilder();
        for (int i = 0; i < submeshes; i++) builder.AddTriangle(Corner(i, 0, 0), Corner(i, 1, 0), Corner(i, 0, 1), i);
        return builder.ToMesh();

        int Corner(float x, float y, float z) => builder.AddVertex(new(x, y, z), uv: uv, color: color);
    }

    [Fact]
    public void A_merge_routes_submeshes_and_keeps_only_the_vertices_they_use()
    {
        var merged = new Mesh();
        MeshMerge.Begin(3);
        // Submesh 0 goes to 1. Submesh 1 is dropped by -1, 2 because target 3 lies outside the
        // three that Begin asked for, and 3 because it has no route. A null mesh, as in the next
        // call, adds nothing.
        MeshMerge.Add(Source(4, color: Color32.Black), [1, -1, 3]);
        MeshMerge.Add(null, [0]);
        MeshMerge.Add(Source(2), [-1, 1]);
        MeshMerge.End(merged, Channels.All);

        Assert.Equal([0, 6, 0], merged.SubMeshes.ToArray().Select(part => part.IndexCount));
        Assert.Equal([0f, 1f], Triangles(merged, 1).Select(triangle => triangle[0].X));
        // The second source has no colours and is filled in with white.
        Assert.Equal([0f, 0, 0, 1, 1, 1], merged.Read(VertexChannel.Color).Select(color => color.X));
        // The source triangles face along x and were given no normals, so Up is the default and
        // not computed from the faces.
        Assert.All(merged.ReadNormals(), normal => Assert.Equal(Vector3.Up, normal));
        Assert.False(merged.Layout.Has(VertexChannel.Uv0));
        // The dropped triangles at x = 2 and 3 must not widen the bounds.
        Assert.Equal(Vector3.One, merged.Bounds.Max);
    }

    /// <summary>
    /// A position takes 12 bytes; two halves add 4 and two floats 8, giving 16 or 20. The sign does
    /// not matter: -4 already needs floats.
    /// </summary>
    [Theory]
    [InlineData(3.5f, 16)]
    [InlineData(-4f, 20)]
    [InlineData(1234.567f, 20)]
    public void Only_small_texture_coordinates_are_halved(float u, int stride)
    {
        var merged = new Mesh();
        MeshMerge.Begin(1);
        MeshMerge.Add(Source(1, new(u, 0)), [0]);
        MeshMerge.End(merged, Channels.Uv0);

        Assert.Equal((stride, u), (merged.Layout.Stride(), merged.Read(VertexChannel.Uv0)[0].X));
    }

    [Fact]
    public void A_large_merge_keeps_its_last_triangle_in_every_packed_layout()
    {
        var (merged, source) = (new Mesh(), Source(100));
        MeshMerge.Begin(1);
        // 220 meshes of 100 triangles give 66000 vertices, too many for 16-bit indices. The array
        // of zeros routes each submesh to 0.
        for (int i = 0; i < 220; i++) MeshMerge.Add(source, new int[100]);

        foreach (var (write, stride) in new (Action<Mesh>, int)[]
        {
            (MeshMerge.EndPackedShade, 20), (mesh => MeshMerge.EndPacked(mesh, false), 20), (mesh => MeshMerge.EndPacked(mesh, true), 24),
        })
        {
            // All three writers run on what was collected once, so an End must leave the collected
            // data in place.
            write(merged);
            Assert.Equal((stride, 65999), (merged.Layout.Stride(), merged.ReadIndices(0)[^1]));
        }
    }

    [Fact]
    public void A_model_is_flattened_about_its_root_and_mirrored_parts_keep_facing_outward()
    {
        var material = NewMaterial();
        var root = Node.Dormant("Model");
        (root.LocalPosition, root.LocalScale) = (new(5, 0, 0), new(2));
        root.Add(new MeshRenderer { Mesh = Source(2), Material = material });
        new Node("Mirrored", root) { LocalScale = new(-1, 1, 1) }.Add(new MeshRenderer { Mesh = Source(2, color: Color32.Black) });

        var flat = ModelCache.Of(new Template(root));

        // The root's scale of 2 counts but its position of 5 does not: the plain mesh spans 0 to 2
        // and the mirrored one -2 to 0.
        Assert.Equal((-2f, 2f), (flat.bounds.Min.X, flat.bounds.Max.X));
        // Mirroring turns a triangle inside out, so the last two corners of the mirrored ones are
        // swapped: 6, 7, 8 becomes 6, 8, 7.
        Assert.Equal([[0, 1, 2], [3, 4, 5], [6, 8, 7], [9, 11, 10]], flat.pieces);
        // The renderer has one material for two submeshes, which leaves the second with null.
        Assert.Equal([material, null, null, null], flat.materials);
        Assert.Equal((Color32.White, Color32.Black), (flat.colors[0], flat.colors[^1]));
        Assert.Null(ModelCache.Of(new Template(Node.Dormant("Empty"))));
    }

    [Fact]
    public void The_forest_hides_the_road_behind_a_bend_but_not_the_road_ahead()
    {
        Lay([(240, 0), (60, 90), (240, 0)], (_, node) => node with { outerLeft = 10, outerRight = 10 });

        var table = VisibilityBaker.Bake(Geometry, "hash");

        // The road is 540 m long: 54 cells of 10 m, and nine sectors of 60 m with five targets
        // each.
        Assert.Equal((54, 45, 55), (table.cellCount, table.targetCount, table.cellPath.Length));
        // Sector 4 is the bend, from 240 to 300 m. Each end sees along its own straight as far as
        // that and nothing beyond.
        Assert.Equal([0, 1, 2, 3, 4], AllSectors.Where(sector => table.SectorSeen(0, sector)));
        Assert.Equal([4, 5, 6, 7, 8], AllSectors.Where(sector => table.SectorSeen(53, sector)));
    }

    [Theory]
    [InlineData(0f, false)]
    [InlineData(1f, true)]
    public void The_leg_below_is_seen_only_where_the_forest_opens(float shrink, bool seen)
    {
        // The road falls 4 cm per metre and turns back on itself to the right, so the second leg
        // lies beside the first and below it.
        Lay([(240, 0), (80, 180), (240, 0)], (along, node) => node with { position = node.position.WithY(-0.04f * along) });
        for (int i = 0; i < Data.nodes.Count; i++) Data.nodes[i] = Data.nodes[i] with { ribbonShrinkRight = shrink };
        Rebuild();
        var table = VisibilityBaker.Bake(Geometry, "");

        Overlooks.Add(table, Layout, new LevelGround(Layout), forestHeight: 15);

        // Cell 6 is at 60 m on the upper leg. Target 40 is the first of sector 8, near 480 m,
        // almost abreast of it on the lower leg.
        Assert.Equal(seen, table.Visible(6, 8 * 5));
    }

    [Fact]
    public void Only_eyes_inside_a_tunnel_are_stopped_by_its_walls()
    {
        Lay([(120, 0), (240, 60), (120, 0)]);
        // The tunnel takes the samples between 100 and 400 m. The two wall lists run parallel to
        // these indices, 4 m for each sample.
        int[] inside = [.. Enumerable.Range(0, Geometry.SampleCount).Where(i => Context.along[i] is > 100 and < 400)];
        float[] walls = [.. inside.Select(_ => 4f)];

        var open = VisibilityBaker.Bake(Geometry, "");
        var bored = VisibilityBaker.Bake(Geometry, "", [new(inside, walls, walls)]);

        // Cell 24, at 240 m, is inside the tunnel and loses sight; cell 2, at 20 m, is outside and
        // keeps all it had.
        Assert.True(bored.VisibleCount(24) < open.VisibleCount(24));
        Assert.Equal(open.VisibleCount(2), bored.VisibleCount(2));
    }
}
