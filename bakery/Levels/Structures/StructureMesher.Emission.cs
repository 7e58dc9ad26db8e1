namespace Vantor.Bakery.Levels;

// The structure being built, and the share of it that the sector keeps.
public sealed partial class StructureMesher
{
    readonly record struct Vertex(Vector3 Position, Vector3 Normal, Vector2 Uv0, Vector2 Uv1, Color32 Color);

    readonly record struct Triangle(Sub Sub, int A, int B, int C, float Owner);

    readonly List<Vertex> vertices = [];
    readonly List<Triangle> triangles = [];
    readonly MeshBuilder kept = new();

    /// <summary>The distance along the road to which the next triangles belong.</summary>
    float owner;

    void Begin()
    {
        vertices.Clear();
        triangles.Clear();
    }

    /// <summary>Moves over the triangles that belong to the sector, with only the vertices that they use.</summary>
    void Keep()
    {
        int[] remap = [.. Enumerable.Repeat(-1, vertices.Count)];
        foreach (var (sub, a, b, c, along) in triangles)
        {
            if (along < sectorStart || along >= sectorEnd) continue;
            foreach (int i in (ReadOnlySpan<int>)[a, b, c])
            {
                if (remap[i] < 0) remap[i] = KeepVertex(vertices[i]);
                kept.Indices((int)sub).Add(remap[i]);
            }
        }
    }

    int KeepVertex(in Vertex v)
    {
        int index = kept.AddVertex(v.Position, v.Normal, v.Uv0, v.Color);
        kept.SetUv(1, index, v.Uv1);
        return index;
    }

    int Vert(Vector3 p, Vector3 n, Vector2 uv0, Vector2 uv1) => Vert(p, n, uv0, uv1, Color32.White);

    int Vert(Vector3 p, Vector3 n, Vector2 uv0, Vector2 uv1, Color32 colour)
    {
        vertices.Add(new Vertex(p, n, uv0, uv1, colour));
        return vertices.Count - 1;
    }

    void TriRaw(Sub sub, int a, int b, int c) => triangles.Add(new Triangle(sub, a, b, c, owner));

    /// <summary>A triangle wound to face a direction.</summary>
    void Tri(Sub sub, int a, int b, int c, Vector3 facing)
    {
        var cross = Vector3.Cross(vertices[b].Position - vertices[a].Position, vertices[c].Position - vertices[a].Position);
        if (Vector3.Dot(cross, facing) >= 0f) TriRaw(sub, a, b, c);
        else TriRaw(sub, a, c, b);
    }

    /// <summary>a and b are one edge, c and d the opposite one, with c beside a.</summary>
    void Quad(Sub sub, int a, int b, int c, int d, Vector3 facing)
    {
        Tri(sub, a, b, d, facing);
        Tri(sub, a, d, c, facing);
    }

    /// <summary>A corner of a flat face: its place, its texture coordinate, and its height over the road's middle.</summary>
    readonly record struct Corner(Vector3 Point, Vector2 Uv, float Height = 0f);

    /// <summary>A flat face with four vertices of its own, its corners in order around it.</summary>
    void Face4(Sub sub, Vector3 n, Corner a, Corner b, Corner c, Corner d, bool height = false)
    {
        int first = vertices.Count;
        foreach (var corner in (ReadOnlySpan<Corner>)[a, b, c, d]) Vert(corner.Point, n, corner.Uv, height ? new(corner.Height, 1f) : default);
        Tri(sub, first, first + 1, first + 2, n);
        Tri(sub, first, first + 2, first + 3, n);
    }
}
