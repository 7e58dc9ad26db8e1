/*
 * Checks the meshes and packed data behind trees, leaves, distant forest and ground plants. Most
 * tests append one shape to a ScatterMeshBuilder buffer and read back its positions, normals,
 * colours and texture coordinates, because sizes, yaw and heights are packed into these channels
 * and have to arrive there unchanged. The last test goes over the painted atlases and compares
 * their hulls with the texture's own alpha.
 */
using Vantor.Bakery.Painting;
using Vantor.Environment;

namespace Vantor.Tests.Environment;

public sealed class FoliageMeshTests : SceneTest
{
    [Fact]
    public void APackedTreeDecodesAndLeansTheSameWayWhateverItsYaw()
    {
        // Three floats hold the position and single bytes the rest. The yaw byte 51 is 51/255 of a
        // full turn, or 72 degrees, and 255 gives the upper end of the scale range from 0.5 to 2.
        byte[] packed = [.. new[] { 1f, 2f, 3f }.SelectMany(BitConverter.GetBytes), 51, 255, 7, 0xFF, 255, 0];
        var tree = new TreeField(packed, 1, [], 0.5f, 2f, null).Get(0);

        Assert.Equal((new Vector3(1f, 2f, 3f), 72f, 2f, 7), (tree.position, tree.yawDegrees, tree.scale, tree.variant));
        Assert.Equal((true, 1f, 15f), (tree.silhouette, tree.shade, tree.tiltDegrees));
        // Up is compared under two yaws: the lean must point the same way however the tree is
        // turned.
        Assert.True(Vector3.Distance(tree.Rotation * Vector3.Up, (tree with { yawDegrees = 200f }).Rotation * Vector3.Up) < 1e-5f);
    }

    [Theory]
    [InlineData(1, 180f, 255)]
    [InlineData(4, 180f, 128)]
    [InlineData(4, -90f, 191)]
    public void ACardCarriesItsCornersShadeAndYaw(int views, float yaw, int red)
    {
        var buffers = new ScatterMeshBuilder.Buffers();
        var model = new TreeField.Variant
        {
            height = 10f, width = 4f, impostorViews = views,
            hull = [new(0f, 0f), new(0.5f, 1f), new(1f, 0f)]
        };
        TreeMeshBuilder.AppendBillboard(buffers, model, Vector3.Zero, 2f, yaw, null, shade: 0.4f, silhouette: true);

        // With several views, red holds the yaw as a share of a turn: 180 degrees is 127.5,
        // rounded to 128, and -90 wraps to 270, which is 191. With one view it is 255 whatever the
        // yaw.
        Assert.Equal((3, 3, red), (buffers.vertexCount, buffers.indexCount, buffers.colors[0].R));
        // The vertex sits at the card's centre and its normal carries the offset to the corner. At
        // scale 2 the card is 8 by 20, so the first corner lies at -4 and -10; z is the shade of
        // 0.4 plus 2 for a silhouette.
        Assert.Equal((new Vector3(0f, 10f, 0f), new Vector3(-4f, -10f, 2.4f)), (buffers.positions[0], buffers.normals[0]));
    }

    [Fact]
    public void LeavesLieFaceUpWithinTheirCellsExtent()
    {
        var (buffers, style) = (new ScatterMeshBuilder.Buffers(), new ScatterMeshBuilder.LeafStyle(new(0.18f, 0.38f), new(0.09f, 0.2f)));
        ScatterMeshBuilder.AppendLeafCluster(buffers, Vector3.Zero, 1f, 3, 1f, style, seed: 5);
        Assert.Equal(240, buffers.vertexCount);
        Assert.All(buffers.positions, point => Assert.True(point.XZ.Length() <= ScatterMeshBuilder.LeafCellExtent(3, style)));

        ScatterMeshBuilder.AppendLeafPile(buffers, Vector3.Zero, 1f, ScatterMeshBuilder.SingleLeafClass, style, seed: 5);
        // The buffer still holds the cluster from above, so the triangles of both shapes are
        // checked. Only the first indexCount indices are in use.
        Assert.All(buffers.indices.Take(buffers.indexCount).Select(index => buffers.positions[index]).Chunk(3),
            corners => Assert.True(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Y > 0f));
    }

    [Theory]
    [InlineData(0f, 0, 1f)]
    [InlineData(6f, ForestBandData.Run.Mirrored, -0.5f)]
    public void AFarTreeLineStandsInTheGroundAndStretchesWhereItIsTall(float tallHeight, byte flags, float end)
    {
        var line = Enumerable.Range(0, 3)
            .Select(i => new ForestBandData.Sample { ground = Vector3.Forward * 12f * i, topY = 12f }).ToArray();
        var buffers = new ScatterMeshBuilder.Buffers();
        ForestBandMeshBuilder.AppendRun(buffers, line, new() { sampleCount = 1 }, Vector3.Zero, 24f, 4, tallHeight);
        // A single sample spans no length, so nothing may be appended.
        Assert.Equal(0, buffers.vertexCount);
        var run = new ForestBandData.Run { sampleCount = 3, atlasVariant = 1, flags = flags };
        ForestBandMeshBuilder.AppendRun(buffers, line, run, Vector3.Zero, 24f, 4, tallHeight);

        Assert.Equal((6, 12), (buffers.vertexCount, buffers.indexCount));
        Assert.Equal((-ForestBandMeshBuilder.Burial, 12f), (buffers.positions[4].Y, buffers.positions[5].Y));
        // The line is 24 long and the picture 24 wide, so u ends at 1. Standing 12 tall against a
        // tall height of 6 doubles the picture's width and gives 0.5, and Mirrored turns the sign.
        // Variant 1 of 4 starts at 0.25, with 0.002 added as an inset.
        Assert.Equal((end, 0.252f), (buffers.uvs[4].X, buffers.uvs[4].Y));
    }

    [Theory]
    [InlineData(0.8f), InlineData(1.3f)]
    public void ATallPlantSinksByItsWholeHeightOrItsTipsWouldStayOnTheGround(float scale)
    {
        const float HeightUnit = 2.5f;
        var pampas = Assets.Load<LevelFoliage>("Foliage/Plants").coverPalette.First(plant => plant.template == "pampas").model;
        var part = new GroundPlantField.Part();
        part.CopyVertices(pampas.mesh);
        var buffers = new ScatterMeshBuilder.Buffers();
        GroundPlantMeshBuilder.Append(buffers, part, Vector3.Zero, Quaternion.Identity, scale, 255, 0f);

        // Alpha must hold the vertex height after scaling, as a share of 2.5. One step of the byte
        // is about 0.01, so the tolerance of 0.02 covers the rounding.
        for (int i = 0; i < buffers.vertexCount; i++) Assert.Equal(buffers.positions[i].Y, buffers.colors[i].A / 255f * HeightUnit, 0.02f);
    }

    [Fact]
    public void GiantsKeepFromTheRoadAndWithinTheirScale()
    {
        var giants = new FoliageMix { giant = new GiantRule { scale = new(1.5f, 2.5f) } }.Giants;
        float[] ScalesAt(float edge) => [.. Enumerable.Range(0, 400).Select(step => giants.TreeScale(step * 17f, step * 5f, edge))];

        Assert.All(ScalesAt(12f), scale => Assert.Equal(1f, scale));
        // Away from the road some trees keep the scale of 1 while others become giants, so both
        // ends are checked.
        Assert.Equal(1f, ScalesAt(40f).Min());
        Assert.InRange(ScalesAt(40f).Max(), 2f, 2.5f);
    }

    [Theory]
    [InlineData("Foliage/Atlases/Trees")]
    [InlineData("Foliage/Atlases/Verge")]
    [InlineData("Environment/Skies/Clouds")]
    public void NoHullCutsItsPicture(string path)
    {
        var texture = Assets.Load<Texture>(path);
        foreach (var cell in Assets.Load<PaintedAtlas>(PaintedAtlas.PathBeside(path)).cells)
        {
            // A grid of 100 by 100 points from 0 to 1, both edges included; i / 100 is a
            // whole-number division that gives the row.
            var places = Enumerable.Range(0, 100 * 100).Select(i => new Vector2(i % 100, i / 100) / 99f);
            Vector2[] painted = [.. places.Where(place => texture.At(cell.uv.PointAt(place).X, cell.uv.PointAt(place).Y).A > 127)];
            Assert.InRange(painted.Length, 300, 9000);
            // Corners 0 and 1 form the left side and 3 and 2 the right, from bottom to top.
            // Interpolating by height gives the hull's width at the point, and no painted texel
            // may lie outside it.
            Assert.All(painted, place => Assert.InRange(place.X,
                Maths.Lerp(cell.hull[0].X, cell.hull[1].X, place.Y), Maths.Lerp(cell.hull[3].X, cell.hull[2].X, place.Y)));
        }
    }
}
