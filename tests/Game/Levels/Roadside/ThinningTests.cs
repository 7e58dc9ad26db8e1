/*
 * Checks that thinning a mesh removes triangles without harm to shape, rim or colours, and that a
 * spawned level draws fewer triangles from afar. The first two tests thin a grid made by Sheet,
 * whose area and counts are known; the last moves the eye of a real renderer.
 */
using Vantor.Bakery.Levels;
using Vantor.Track;

namespace Vantor.Tests.Roadside;

public class ThinningTests : RoadsideTest
{
    const int Cells = 20;

    static Mesh Sheet(Func<int, int, float> height, Func<int, Color32> colourAtX = null)
    {
        var builder = new MeshBuilder();
        for (int z = 0; z <= Cells; z++)
        {
            for (int x = 0; x <= Cells; x++)
            {
                int last = builder.AddVertex(new(x, height(x, z), z), color: colourAtX?.Invoke(x));
                // Joins the new point to its left neighbour and to the two below in the row
                // before. At x 1 and z 1 the point is 22, and the quad is 0, 21, 22, 1.
                if (x > 0 && z > 0) builder.AddQuad(last - Cells - 2, last - 1, last, last - Cells - 1);
            }
        }
        return builder.ToMesh();
    }

    [Fact]
    public void Hills_lose_most_of_their_triangles_but_neither_their_shape_nor_their_rim()
    {
        var full = Sheet((x, z) => MathF.Sin(x * 0.3f) * MathF.Cos(z * 0.2f));

        var thinned = MeshThinner.Thinned(full, 0, new(Surface: 0.05f));

        var triangles = Triangles(thinned, 0);
        Assert.InRange(triangles.Length, 4 * Cells, full.TriangleCount / 2);
        // Adds up the plan area, which must stay 400: a hole would lower the sum, and a triangle
        // folded over would raise it.
        Assert.Equal(Cells * Cells, triangles.Sum(triangle => MathF.Abs(Front(triangle).Y)) / 2, 0.01f);
        Assert.All(full.ReadPositions(), point => Assert.Equal(point.Y, HeightOf(triangles, point.X, point.Z).Value, 0.055f));
        Assert.Equal(4 * Cells, thinned.ReadPositions().Count(point => point.X is 0 or Cells || point.Z is 0 or Cells));
    }

    [Fact]
    public void A_flat_sheet_whose_outline_is_free_becomes_one_quad_unless_its_colours_differ()
    {
        var sheet = Sheet((_, _) => 0, x => x == 7 ? Color32.Black : Color32.White);

        Assert.Equal(2, MeshThinner.Thinned(sheet, 0, new(Surface: 0.01f, Outline: 0.01f)).TriangleCount);

        var striped = MeshThinner.Thinned(sheet, 0, new(Surface: 0.01f, Outline: 0.01f, Colour: 0.1f));
        // The black column at 7 fades to white at 6 and 8, so these three must stay besides both
        // ends.
        Assert.Equal([0f, 6f, 7f, 8f, Cells], striped.ReadPositions().Select(point => point.X).Distinct().Order());
    }

    [Fact]
    public void A_level_draws_coarse_meshes_only_from_afar()
    {
        var track = LevelTrack.Spawn("Vuzezad");
        var renderer = track.Node.FindInChildren<LevelRenderer>();
        var ground = renderer.GroupRenderer(3, LevelGame.Part.Ground);
        var bounds = ground.Mesh.Bounds;

        Assert.InRange(TrianglesFrom(bounds.Max + Vector3.Up * 100), 1, TrianglesFrom(bounds.Max + Vector3.Up * 10) - 1);

        int TrianglesFrom(Vector3 eye)
        {
            renderer.EditorEye = eye;
            // Chooses the mesh for the new eye, so it must come before the mesh is read.
            renderer.RefreshExact();
            return ground.Mesh.TriangleCount;
        }
    }
}
