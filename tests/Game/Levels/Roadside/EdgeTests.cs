/*
 * Checks the meshes that EdgeMesher builds along a road: rails, walls, ivy, delineators and
 * gutters, and the hash of their inputs. A test sets Data.edgeStyle, lays a road with Straight,
 * Lay or Stretch, and then reads triangles by submesh. Nodes changed after that need Rebuild
 * before the geometry is read again. The straight road has nodes every 10 m and three sectors.
 */
using Vantor.Bakery.Levels;
using Sub = Vantor.Bakery.Levels.EdgeMesher.Sub;

namespace Vantor.Tests.Roadside;

public class EdgeTests : RoadsideTest
{
    /// <summary>One kind of edge on the right from 30 to 120 m, and another before and after it.</summary>
    void Stretch(EdgeKind kind, EdgeKind around = EdgeKind.Open) =>
        Straight(dress: (along, node) => node with { edgeRight = (int)(along is >= 30 and < 120 ? kind : around) });

    Bounds BoundsOf(Sub sub) => Bounds.Around([.. Edges(sub).SelectMany(triangle => triangle)]);

    [Theory]
    [InlineData(RailShape.WBeam)]
    [InlineData(RailShape.TwinTube)]
    public void Where_sectors_begin_makes_no_difference_to_what_is_built(RailShape shape)
    {
        (Data.edgeStyle.shape, Data.edgeStyle.drainage) = (shape, NewMaterial());
        Stretch(EdgeKind.Rail, EdgeKind.Open);
        var cut = Areas();

        // Nodes are replaced by changed copies, so each has to be written back to its place. The
        // areas in cut were taken before this, with the sector starts still set.
        for (int i = 0; i < Data.nodes.Count; i++) Data.nodes[i] = Data.nodes[i] with { sectorStart = false };
        Rebuild();

        Assert.Equal(Areas(), cut, (a, b) => MathF.Abs(a - b) < 0.002f);

        // Front is not of unit length, so summing its lengths weighs each triangle by its size.
        // The sum runs in double to keep rounding over many triangles below the tolerance of
        // 0.002.
        float[] Areas() => [.. Enum.GetValues<Sub>().Select(sub => (float)Edges(sub).Sum(triangle => (double)Front(triangle).Length()))];
    }

    /// <summary>
    /// The rail stops at 120 m. A curl keeps its 0.75 m height and sticks out 0.125 m further,
    /// while a turned-down end drops to 0.28 m. Where a wall follows, the end sinks to -0.05 m even
    /// though the style asks for a curl.
    /// </summary>
    [Theory]
    [InlineData(RailEndStyle.Curl, EdgeKind.Open, 0.75f, 120.125f)]
    [InlineData(RailEndStyle.TurnDown, EdgeKind.Open, 0.28f, 120f)]
    [InlineData(RailEndStyle.Curl, EdgeKind.Wall, -0.05f, 120f)]
    public void A_rail_ends_curled_turned_down_or_buried(RailEndStyle end, EdgeKind beyond, float topAtEnd, float farthest)
    {
        (Data.edgeStyle.railEnd, Data.edgeStyle.postSpacing, Data.edgeStyle.delineatorSpacing) = (end, 7, 7);
        Stretch(EdgeKind.RailOnly, beyond);

        // Only vertices within a centimetre of the end or beyond it count, or the full height of
        // the rail before it would hide a lowered end.
        Assert.Equal(topAtEnd, Edges(Sub.Rail).SelectMany(triangle => triangle).Where(p => p.Z > 119.99f).Max(p => p.Y), 0.005f);
        Assert.Equal(farthest, BoundsOf(Sub.Rail).Max.Z, 0.005f);
    }

    [Fact]
    public void Every_face_looks_the_way_of_its_normals_on_both_sides_of_the_road()
    {
        var style = Data.edgeStyle;
        // Gutter, ivy and damage need a material of their own, and the loop below demands
        // triangles in each of them.
        style.drainage = NewMaterial();
        style.ivy = NewMaterial();
        style.damage = NewMaterial();
        style.skinCascade = 0.6f;
        Lay([(60, 40), (60, -40)], (along, node) => node with
        {
            edgeLeft = (int)(along < 30 ? EdgeKind.Rail : along < 40 ? EdgeKind.Open : EdgeKind.Wall),
            edgeRight = (int)(along < 30 ? EdgeKind.Wall : along < 40 ? EdgeKind.Open : EdgeKind.Rail),
        });
        var mesh = EdgesOf(0);
        var (positions, normals) = (mesh.ReadPositions(), mesh.ReadNormals());

        foreach (var sub in new[] { Sub.Rail, Sub.Foot, Sub.DelineatorFace, Sub.Wall, Sub.Support, Sub.Ivy, Sub.Damage, Sub.Gutter })
        {
            // Without this an empty submesh would pass, since Assert.All accepts an empty list.
            Assert.NotEmpty(mesh.ReadIndices((int)sub));
            Assert.All(mesh.ReadIndices((int)sub).Chunk(3), corners =>
                Assert.True(Vector3.Dot(Front([.. corners.Select(i => positions[i])]),
                    corners.Select(i => normals[i]).Aggregate(Vector3.Add)) >= -1e-4f));
        }
    }

    [Fact]
    public void A_clump_of_ivy_has_leaves_from_end_to_end()
    {
        Data.edgeStyle.ivy = NewMaterial();
        Straight(dress: (along, node) => node with { edgeRight = (int)EdgeKind.Wall, wallRight = 4 });
        var mesh = EdgesOf(0);
        var (positions, leaves) = (mesh.ReadPositions(), mesh.Read(VertexChannel.Uv3));

        Assert.NotEmpty(mesh.ReadIndices((int)Sub.Ivy));
        // The wall runs straight along z, so a leaf's coordinates must be its z times 0.82 and its
        // height times 1.15, with no restart or fading at the ends of a clump.
        Assert.All(mesh.ReadIndices((int)Sub.Ivy).Distinct(), i =>
            Assert.Equal(new Vector2(0.82f, 1.15f) * new Vector2(positions[i].Z, positions[i].Y), leaves[i].AsVector2()));
    }

    [Fact]
    public void A_wall_leans_back_to_its_cap_and_takes_its_style_only_when_that_has_a_material()
    {
        // A node's wall style is one more than its index here. Style 1 finds null, so the first 90
        // m stay in the plain wall submesh; style 2 finds the material and goes to StyleB.
        Data.edgeStyle.wallStyles = [null, NewMaterial(), null];
        Straight(dress: (along, node) => node with { edgeRight = (int)EdgeKind.Wall, wallRight = 4, wallStyleRight = along < 90 ? 1 : 2 });

        Assert.Empty(Edges(Sub.StyleA));
        Assert.Empty(Edges(Sub.Gutter));
        // The foot stands at x = 4.3 and the back of the cap at 6.65, 4 m up.
        Assert.True(BoundsOf(Sub.Wall).Min.Approximately(new(4.3f, 0, 0)));
        Assert.True(Vector3.Distance(BoundsOf(Sub.Wall).Max, new(6.65f, 4, 90)) < 0.001f);
        Assert.Equal(90, BoundsOf(Sub.StyleB).Min.Z, 0.001f);
    }

    [Fact]
    public void Leaves_keep_clear_of_a_walls_ends_and_delineators_can_be_switched_off()
    {
        (Data.edgeStyle.ivy, Data.edgeStyle.skinCascade) = (NewMaterial(), 0.6f);
        Stretch(EdgeKind.Wall, EdgeKind.Rail);
        // Node 10 is at 100 m, so the rail after 120 m loses its delineators. The last one left is
        // at 20 m, on the rail before the wall.
        for (int i = 10; i < Data.nodes.Count; i++) Data.nodes[i] = Data.nodes[i] with { delineators = 2 };
        Rebuild();

        // The wall runs from 30 to 120 m, so its leaves begin and end 4 to 5 m inside it.
        Assert.InRange(BoundsOf(Sub.Ivy).Min.Z, 33.99f, 35.01f);
        Assert.InRange(BoundsOf(Sub.Ivy).Max.Z, 114.99f, 116.01f);
        Assert.Equal(20, BoundsOf(Sub.DelineatorFace).Max.Z, 0.2f);
    }

    [Fact]
    public void Inside_a_bend_leaves_hang_before_the_wall_and_not_behind_it()
    {
        var style = Data.edgeStyle;
        (style.ivy, style.skinCascade, style.skinStep, style.crownSpacing) = (NewMaterial(), 0.6f, 4, 0);
        // Positive turns go right, which puts the right-hand wall on the inside of the bend.
        Lay([(60, 90), (60, 90), (60, 90)], (_, node) => node with { edgeRight = (int)EdgeKind.Wall });
        Vector3[] leaves = [.. Edges(Sub.Ivy).SelectMany(triangle => triangle)];

        // Picks the upper corners of the steep wall faces, and of those only the ones with a leaf
        // within 1.5 m, since bare wall proves nothing about leaves.
        var corners = Edges(Sub.Wall).Where(face => MathF.Abs(Front(face).Normalized().Y) < 0.5f)
            .SelectMany(face => face.Where(corner => corner.Y > face.Average(other => other.Y)))
            .Where(corner => leaves.Min(leaf => Vector3.Distance(leaf, corner)) < 1.5f);
        Assert.NotEmpty(corners);
        Assert.All(corners, corner => Assert.InRange(leaves.Min(leaf => Vector3.Distance(leaf, corner)), 0, 0.021f));
    }

    [Fact]
    public void The_hash_follows_the_style_and_the_road_within_reach()
    {
        Straight();
        uint[] plain = Hashes();

        Data.nodes[5] = Data.nodes[5] with { edgeLeft = (int)EdgeKind.Rail };
        Rebuild();
        // Node 5 is at 50 m. Its change reaches the first sector and also the second, which begins
        // 10 m further on, but not the third.
        Assert.Equal([false, false, true], plain.Zip(Hashes(), (a, b) => a == b));

        // The style is hashed at the moment of the call, so this change needs no Rebuild.
        Data.edgeStyle.jointPitch = 1;
        Assert.NotEqual(plain[2], Hashes()[2]);

        uint[] Hashes() =>
            [.. AllSectors.Select(s => EdgeMesher.InputHash(Geometry, Context, s, Sectors[s],
                EdgeMesher.StyleHash(Data.edgeStyle, Data.roadStyle)))];
    }
}
