/*
 * Builds each mesh from flat rectangles: the public methods choose a centre and two half edges per
 * face, and AddFace derives normal, corners and texture coordinates from them.
 */
namespace Vantor.Engine;

/// <summary>The plainest meshes, centred on the origin, with normals and one texture set.</summary>
public static class Shapes
{
    /// <summary>Upright, facing a viewer who looks along z.</summary>
    public static Mesh Quad(Vector2 size)
    {
        var builder = new MeshBuilder();
        AddFace(builder, Vector3.Zero, Vector3.UnitX * size.X / 2, Vector3.UnitY * size.Y / 2);
        return builder.ToMesh("Quad");
    }

    /// <summary>Flat, facing up.</summary>
    public static Mesh Floor(Vector2 size)
    {
        var builder = new MeshBuilder();
        AddFace(builder, Vector3.Zero, Vector3.UnitX * size.X / 2, Vector3.UnitZ * size.Y / 2);
        return builder.ToMesh("Floor");
    }

    public static Mesh Box(Vector3 size)
    {
        var builder = new MeshBuilder();
        Vector3 half = size / 2;
        foreach (Vector3 normal in (Vector3[])[Vector3.Right, Vector3.Left, Vector3.Up, Vector3.Down, Vector3.Forward, Vector3.Back])
        {
            // Must not be parallel to the normal, or the cross product below would be zero, so top
            // and bottom take Forward.
            Vector3 up = normal.Y == 0 ? Vector3.Up : Vector3.Forward;
            // For size (2, 4, 6) the Right face gets centre (1, 0, 0) and half edges (0, 0, 3) and
            // (0, 2, 0).
            AddFace(builder, normal * half, Vector3.Cross(normal, up) * half, up * half);
        }
        return builder.ToMesh("Box");
    }

    static void AddFace(MeshBuilder builder, Vector3 centre, Vector3 right, Vector3 up)
    {
        Vector3 normal = Vector3.Normalize(Vector3.Cross(up, right));
        int Corner(float u, float v) => builder.AddVertex(centre + right * (2 * u - 1) + up * (2 * v - 1), normal, new Vector2(u, v));
        // Clockwise seen from the side the normal points to, which Gpu.Start sets as the front;
        // reversed, back-face culling would hide the face.
        builder.AddQuad(Corner(0, 0), Corner(0, 1), Corner(1, 1), Corner(1, 0));
    }
}
