/*
 * Checks the generated tyre mesh, its measurements and what drives a rebuild. The tests share a
 * TireMeshSource made in the constructor, and BuildCount, which stands at 1 from the start, tells
 * whether a call built anything. Views, rim bindings and garage sessions are then attached to that
 * source to see that they follow it.
 */
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

public sealed class TireTests : SceneTest
{
    readonly TireMeshSource source;

    public TireTests() => source = new Node("Tyre").Add<TireMeshSource>();

    [Theory]
    [InlineData(TireQuality.Low, 1.5f, 375, 528)]
    [InlineData(TireQuality.Balanced, 0.04f, 561, 832)]
    [InlineData(TireQuality.Garage, 1.5f, 1755, 2944)]
    public void Every_triangle_faces_the_way_of_its_normals(TireQuality quality, float bevel, int vertices, int triangles)
    {
        var shape = TireShape.Default with { InnerBevelMm = bevel };
        Assert.True(source.TryConfigure(TireSpec.Default, shape, source.Appearance, quality, out _));
        Assert.Equal((vertices, triangles), (source.SharedMesh.VertexCount, source.SharedMesh.TriangleCount));

        var coarse = new Mesh();
        CoarseTire.WriteDistant(source.SharedMesh, coarse);
        foreach (var mesh in (Mesh[])[source.SharedMesh, coarse])
        {
            var (points, normals) = (mesh.ReadPositions(), mesh.ReadNormals());
            // The cross product of two edges gives the direction the winding faces. A positive dot
            // product with the first corner's normal means both point to the same side; a flipped
            // triangle would give a negative one.
            Assert.All(mesh.ReadTriangles().Chunk(3), corners => Assert.True(0 < Vector3.Dot(normals[corners[0]],
                Vector3.Cross(points[corners[1]] - points[corners[0]], points[corners[2]] - points[corners[0]]))));
        }
    }

    [Fact]
    public void A_225_45_R17_has_its_known_measures()
    {
        source.SetAppearance(TireAppearance.Default with { TreadRepeats = 0 });
        var size = source.Dimensions;
        // 17 inches are 431.8 mm, and two sidewalls of 225 x 0.45 add 202.5 mm, which makes 634.3
        // mm.
        Assert.Equal(0.6343f, size.OuterDiameterMeters, 1e-4f);
        Assert.Equal(0.2256f, size.MaximumWidthMeters, 1e-4f);
        Assert.Equal(0.42972f, size.MinimumBoreDiameterMeters, 1e-4f);
        Assert.Equal(12, size.EffectiveTreadRepeats);
    }

    /// <summary>
    /// NaN compares false with both limits, so a plain "below 80 or above 500" check would let it
    /// pass. In the last case 440 mm is just 8.2 mm more than the 431.8 mm opening.
    /// </summary>
    [Theory]
    [InlineData(20, 0, "Section width must be 80-500 mm.")]
    [InlineData(float.NaN, 0, "Section width must be 80-500 mm.")]
    [InlineData(225, 440, "Outer diameter must exceed opening diameter by at least 20 mm.")]
    public void A_tyre_that_cannot_be_is_refused_and_the_old_one_stays(float width, float outer, string complaint)
    {
        var spec = TireSpec.Default with { SectionWidthMm = width, OuterDiameterOverrideMm = outer };
        Assert.Equal(complaint, Assert.Throws<ArgumentException>(() => source.Configure(spec)).Message);
        Assert.Equal((TireSpec.Default, 1), (source.Spec, source.BuildCount));
    }

    [Fact]
    public void Only_a_change_builds_and_views_follow_to_the_end()
    {
        var view = new Node("View").Add<TireWheelView>();
        view.SetSource(source);
        // Neither an equal spec nor a material needs new geometry, so the count stays at 1 while
        // the view still takes over the material.
        source.Configure(TireSpec.Default);
        source.SetMaterial(TireVisualApplicator.ResolveMaterial());
        Assert.Equal((1, source.SharedMaterial), (source.BuildCount, view.Renderer.Material));

        Mesh first = source.SharedMesh;
        source.SetDynamicBuffers(false);
        GameLoop.Advance();
        // Changing the buffer mode replaces the mesh object and destroys the first one, so a view
        // that kept its old reference would be left with a dead mesh.
        Assert.Equal((2, false, true), (source.BuildCount, first.IsAlive(), source.SharedMesh.IndexCount > 0));
        Assert.Same(source.SharedMesh, view.Renderer.Mesh);

        source.SetQuality(TireQuality.Garage);
        Assert.Equal(1755, view.Renderer.Mesh.VertexCount);
        source.DestroyNow();
        Assert.Null(view.Renderer.Mesh);
    }

    [Fact]
    public void A_session_builds_once_a_frame_moves_the_rim_along_and_is_undone_when_disabled()
    {
        var (profile, rim) = (new RimFitProfile(), new Node("Rim"));
        rim.Add(new RimFitBinding { Source = source, Profile = profile, RimVisual = rim, ScaleRimVisual = true });
        var session = source.Node.Add<TireGarageSession>();
        session.SetTarget(source);
        session.SetFitProfile(profile);
        Assert.True(session.Begin());
        // Both edits fall into one frame and share one build, taking the count from 1 to 2. The
        // opening becomes 18 x 25.4 = 457.2 mm, and the rim grows by 9/8 along its axle and 18/17
        // across.
        session.SetRimDiameterInches(18);
        session.SetRimWidthInches(9);
        GameLoop.Advance();
        Assert.Equal(2, source.BuildCount);
        Assert.Equal(457.2f, source.Spec.OpeningDiameterOverrideMm, 0.01f);
        Assert.True(rim.LocalScale.Approximately(new Vector3(9 / 8f, 18 / 17f, 18 / 17f)));

        session.SetDesign(10);
        // A refused commit leaves the session open, so disabling it still has edits to roll back.
        Assert.False(session.Commit());
        Assert.True(session.IsActive);
        session.Enabled = false;
        Assert.Equal(TireSpec.Default, source.Spec);
    }

    /// <summary>
    /// Width goes to the nearest 5: 227.5 / 5 = 45.5 becomes 46, hence 230, while 222.5 / 5 = 44.5
    /// becomes 44, hence 220. The 16.5 inch rim becomes 16 by the same rule.
    /// </summary>
    [Theory]
    [InlineData(227.5f, 45.5f, true, "230/46 R16")]
    [InlineData(222.5f, 44.5f, true, "220/44 R16")]
    [InlineData(225, 45, false, "-")]
    public void The_size_code_rounds_halves_to_even(float width, float aspect, bool measured, string code) =>
        Assert.Equal(code, new TireFitment(width, aspect, 16.5f, 600, 0, measured).SizeCode);
}
