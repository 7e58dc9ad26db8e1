/*
 * Checks the triangles of the vector shapes by their area, and the corner and hole geometry by
 * single points. AreaOf lets a drawing method fill a fresh mesh and adds up its triangles, so a
 * gap or an overlap changes the sum.
 */
using static Vantor.UI.Widgets.UiVectorMesh;

namespace Vantor.Tests.UI;

public sealed class UiVectorMeshTests
{
    static readonly Rect Outer = new(0, 0, 100, 100);

    /// <summary>
    /// Takes each triangle's area without its sign, so the winding does not matter, but a surface
    /// covered twice counts twice.
    /// </summary>
    static float AreaOf(Action<UiMesh> draw)
    {
        var mesh = new UiMesh();
        draw(mesh);
        var corners = mesh.Indices.ToArray().Select(index => mesh[index].Position.XY).Chunk(3);
        return corners.Sum(corner => Math.Abs((corner[1] - corner[0]).PerpDot(corner[2] - corner[0])) / 2f);
    }

    /// <summary>
    /// A straight path gives its normal and a right angle a longer diagonal. On a path that turns
    /// back, the outgoing segment decides. Repeated points are skipped to find a direction, and
    /// with none at all the miter is zero.
    /// </summary>
    [Theory]
    [InlineData(new float[] { 0, 0, 1, 0, 2, 0 }, 0, -1)]
    [InlineData(new float[] { 0, 0, 1, 0, 1, 1 }, 1, -1)]
    [InlineData(new float[] { 0, 0, 1, 0, 0, 0 }, 0, 1)]
    [InlineData(new float[] { 1, 0, 1, 0, 1, 0, 1, 5 }, 1, 0)]
    [InlineData(new float[] { 1, 1, 1, 1, 1, 1 }, 0, 0)]
    public void TheMiterAtTheSecondPoint(float[] path, float x, float y)
    {
        Vector2[] points = [.. path.Chunk(2).Select(pair => new Vector2(pair))];
        Assert.True(Miter(points, points.Length, 1, closed: false).Approximately(new Vector2(x, y)));
    }

    [Fact]
    public void ShapesCoverTheAreaTheyShould()
    {
        // Area of a regular hexagon with radius 1. The disc asked for 3 segments still has to come
        // out as a hexagon.
        float hexagon = 1.5f * MathF.Sqrt(3f);
        Vector2[] square = new Vector2[8], corner = [new(0, 0), new(10, 0), new(10, 10)];
        ChamferedRect(Outer, 0f, square);
        Assert.Equal(hexagon * 100, AreaOf(mesh => AddDisc(mesh, default, 10, Color.White, segments: 3)), 0.01f);
        Assert.Equal(hexagon * 36, AreaOf(mesh => AddRing(mesh, default, 1, 10, Color.White, segments: 6)), 0.01f);
        Assert.Equal(20 + 2 * 3, AreaOf(mesh => AddLine(mesh, default, new(10, 0), 2, Color.White, round: true)), 0.01f);
        Assert.Equal(0, AreaOf(mesh => AddLine(mesh, default, new(0.00005f, 0), 2, Color.White, round: true)));
        Assert.Equal(110 * 110 - 100 * 100, AreaOf(mesh => AddPolygonBand(mesh, square, 8, 0, 5, Color.White, Color.Clear)), 0.01f);
        Assert.Equal(40, AreaOf(mesh => AddPolylineBand(mesh, corner, 3, 1, Color.White, Color.Clear)), 0.01f);
    }

    /// <summary>
    /// The hole takes 1600 from 10000. A cut of 10 gives back four corners of 50, making 8600; a
    /// cut of 99 is held to half the side, 20, and gives back 800.
    /// </summary>
    [Theory]
    [InlineData(20, 20, 40, 0, 8400)]
    [InlineData(20, 20, 40, 10, 8600)]
    [InlineData(20, 20, 40, 99, 9200)]
    [InlineData(100, 0, 40, 0, 10000)]
    [InlineData(-10, -10, 200, 0.4f, 0)]
    public void AHoleIsLeftOpen(float x, float y, float side, float cut, float area) =>
        Assert.Equal(area, AreaOf(mesh => AddRectMinusHoles(mesh, Outer, [new Hole(new Rect(x, y, side, side), cut)], Color.White)), 0.01f);

    /// <summary>
    /// With a cut of 10 a point near the corner is inside once x + y reaches 10, so (5, 5) is in
    /// and (4, 5) is out. The right edge itself is outside.
    /// </summary>
    [Theory]
    [InlineData(50, 50, true)]
    [InlineData(4, 5, false)]
    [InlineData(5, 5, true)]
    [InlineData(100, 50, false)]
    public void AHoleLetsThroughWhatItsWedgesDoNotCover(float x, float y, bool inside) =>
        Assert.Equal(inside, HoleContains(new Hole(Outer, Cut: 10), new Vector2(x, y)));
}
