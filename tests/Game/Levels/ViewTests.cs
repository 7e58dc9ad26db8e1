/*
 * Checks distant scenery with a small made-up view, with a real level and with faulty lines of
 * text. The made-up shape has a near line at z = 200, a far curve at z = 500 and an eye near the
 * origin, so heights and angles can be worked out by hand after a mesher has run. The real level
 * is needed for the question of which views are drawn from a place on the road.
 */
using Vantor.Bakery.Levels;
using Vantor.Track;

namespace Vantor.Tests.Levels;

/// <summary>Far scenery: the floor and wall of a view, and the pictures on its far curve.</summary>
public sealed class ViewTests : SceneTest
{
    /// <summary>
    /// Heights count from the floor: 80 above -60 puts the wall's top at 20, whatever the height of
    /// the control points.
    /// </summary>
    static ViewShape Shape(float length, params ViewArt[] layers) => new()
    {
        control = [new(-length / 2f, 5f, 500f), new(length / 2f, -5f, 500f)],
        heights = [80f, 80f],
        wallLine = [new(-length / 2f, 0f, 200f), new(length / 2f, 0f, 200f)],
        floorY = -60f,
        floorWater = true,
        eye = new Vector3(0f, 2f, 0f),
        forward = Vector3.UnitZ,
        layers = layers,
    };

    /// <summary>
    /// A length of 9 needs five gaps of at most 2 m and so 6 columns; 0.5 still needs one gap and 2
    /// columns.
    /// </summary>
    [Theory]
    [InlineData(9f, 6)]
    [InlineData(0.5f, 2)]
    public void TheWallHasAColumnEveryTwoMetresAndTheFloorReachesIt(float length, int columns)
    {
        var mesh = new Mesh();
        ViewMesher.Build(Shape(length), mesh);

        Assert.Equal(2 * (columns - 1) * 3, mesh.SubMeshes[0].IndexCount);
        // The wall has 9 vertices in a column, which make 8 quads or 16 triangles in each gap. The
        // floor has 2, the near one and the far one, and together they make the 11 of a column.
        Assert.Equal(16 * (columns - 1) * 3, mesh.SubMeshes[1].IndexCount);
        Vector3[] points = mesh.ReadPositions();
        Assert.Equal(11 * columns, points.Length);
        Assert.Equal(20f, points.Max(point => point.Y));
        // The floor's vertices come last in the mesh, first the near row and then the far one.
        Assert.All(points[(9 * columns)..], point => Assert.Equal(-60f, point.Y));
        Assert.Equal([200f, 500f], points[(9 * columns)..].Select(point => point.Z).Distinct());
    }

    /// <summary>Where the horseshoe lets one look back, the village would else appear all at once.</summary>
    [Fact]
    public void AViewStaysInThePictureOnTheBendAfterItsStretch()
    {
        LevelTrack road = LevelTrack.Spawn("Dadoruri");
        Assert.True(ShowsVillageFrom(2770f));
        Assert.False(ShowsVillageFrom(5000f));

        bool ShowsVillageFrom(float distance)
        {
            road.GetPointAtDistance(distance, out Vector3 eye, out _, out _);
            road.Renderer.EditorEye = eye;
            // The eye has to be set before the refresh, as that is what decides anew which
            // renderers are forced off.
            road.Renderer.RefreshExact();
            return road.Renderer.ViewDraws[1].Renderers.TrueForAll(renderer => !renderer.ForcedOff);
        }
    }

    [Fact]
    public void AViewWithoutALineHasNothingToDraw()
    {
        ViewShape shape = Shape(100f);
        shape.wallLine = [];
        var mesh = new Mesh();
        ViewMesher.Build(shape, mesh);
        Assert.Equal(0, mesh.VertexCount);
        // Both sub meshes stay although they are empty, so whoever asks for the floor or the wall
        // by index still finds it.
        Assert.Equal(2, mesh.SubMeshes.Length);
    }

    [Fact]
    public void APictureKeepsItsAnglesIsMirroredWhereItRepeatsAndFadesAtItsEnds()
    {
        var art = new ViewArt { top = 1f, width = 20f, aspect = 0.25f, fadeSides = 4f, tint = Color.White, nightLights = 1f };
        ViewShape shape = Shape(600f, art);
        var mesh = new Mesh();

        float clearance = ViewArtMesher.Build(shape, art, mesh);

        Vector3[] points = mesh.ReadPositions();
        Vector4[] uvs = mesh.Read(VertexChannel.Uv0), fades = mesh.Read(VertexChannel.Uv1);
        // Build returns the clearance as well as filling the mesh; here it may not be above zero.
        Assert.InRange(clearance, -20f, 0f);
        Assert.Contains(uvs, uv => uv.X == 0f);
        Assert.Contains(uvs, uv => uv.X > 0.999f);
        Assert.All(uvs.Zip(points), pair =>
        {
            // The angle is seen from the eye, 2 up and above the origin, so the flat length of a
            // point is its distance. The picture's top at 1 degree gets v = 1, and a point one
            // span lower gets v = 0.
            float elevation = MathF.Atan2(pair.Second.Y - 2f, pair.Second.Flat.Length()) * Maths.Rad2Deg, span = ViewArtMesher.Span(20f, 1f, 0.25f);
            Assert.Equal((elevation - 1f) / span + 1f, pair.First.Y, 0.01f);
        });
        // The first vertex lies at the picture's end and is faded out fully, while one in the
        // middle is not faded.
        Assert.Equal(0f, fades[0].Y);
        Assert.Equal(1f, fades[fades.Length / 2].Y);
        // WidthFor undoes Span: the top and the bottom that follow from a width of 20 must lead
        // back to 20.
        Assert.Equal(20f, ViewArtMesher.WidthFor(1f, 1f - ViewArtMesher.Span(20f, 1f, 0.25f), 0.25f), 0.1f);
    }

    [Theory]
    [InlineData("view \"Tarn\" L gate..end eye=gate far=600 below=90 height=60", "\"600\" is not a point")]
    [InlineData("view \"Tarn\" L gate..end eye=gate far=0:600,30:600 below=90 height=60 water=lake", "needs a near shore")]
    [InlineData("layer Town top=2 width=20", "no view for the layer")]
    public void AFaultyLineIsNamed(string line, string told)
    {
        string text = $"level \"Test\" open\nstyle water=Pass\nanchor 0 400 0 heading=0\nleg gate straight 300 g=0\n{line}\n";
        Assert.Contains(new LevelDraft("Test", text, _ => null).Faults, fault => fault.Line == 5 && fault.Text.Contains(told));
    }
}
