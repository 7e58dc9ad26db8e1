/*
 * Builds flat grids of quads for a gate's banner and for ground planes. The public methods put
 * floors under the sizes and counts and pass Grid a function that maps a place in the unit square
 * to a position; Grid adds the vertices, uvs and quads.
 */
namespace Vantor.Track;

public static class HologramGateMeshFactory
{
    public const string GroundGlowName = "VN_HologramGate_GroundGlow_Generated";

    /// <summary>A strip in the x-y plane whose middle hangs below its ends.</summary>
    public static Mesh BuildBanner(float width, float bannerHeight, float centerSag, int segments)
    {
        var size = new Vector2(MathF.Max(1f, width), MathF.Max(0.25f, bannerHeight));
        // The sag fades with the square of the distance from the middle: full at x = 0, a quarter
        // less at x = 0.25, none at the ends.
        return Grid(Maths.Clamp(segments, 4, 32) + 1, 2, "VN_HologramGate_Banner_Generated",
            place => new Vector3(place * size - new Vector2(0f, centerSag * (1f - Maths.Square(2f * place.X))), 0f));
    }

    public static Mesh BuildGroundGrid(float width, float length, int cols, int rows, string name)
    {
        var size = new Vector2(MathF.Max(1f, width), MathF.Max(0.5f, length));
        // Grid divides by one less than each count, so fewer than two would fail.
        return Grid(Math.Max(2, cols), Math.Max(2, rows), name, place => (place * size).AtHeight(0f));
    }

    public static Mesh BuildGroundGlow(float width, float length) => BuildGroundGrid(width, length, 2, 2, GroundGlowName);

    /// <param name="positionOf">Is given a place from -0.5 to 0.5 each way.</param>
    static Mesh Grid(int cols, int rows, string name, Func<Vector2, Vector3> positionOf)
    {
        var builder = new MeshBuilder();
        for (int row = 0; row < rows; row++)
        {
            for (int col = 0; col < cols; col++)
            {
                var uv = new Vector2(col / (cols - 1f), row / (rows - 1f));
                int vertex = builder.AddVertex(positionOf(uv - new Vector2(0.5f)), uv: uv);
                // Joins the new vertex to the row before, relying on indices that rise by one:
                // with 5 columns, vertex 6 closes the quad 0, 5, 6, 1.
                if (row > 0 && col > 0) builder.AddQuad(vertex - cols - 1, vertex - 1, vertex, vertex - cols);
            }
        }
        return builder.ToMesh(name);
    }
}
