namespace Vantor.Car;

/// <summary>A part's faces in its own space, before it is put on a car. Each face has vertices of its own.</summary>
public sealed class FabricationMeshBuffer
{
    const float Degenerate = 1e-14f;

    public List<Vector3> Positions { get; } = new(4096);
    public List<Vector3> Normals { get; } = new(4096);
    public List<FabricationSlotRole> Roles { get; } = new(4096);
    public List<int> Indices { get; } = new(12288);

    public int VertexCount => Positions.Count;
    public int TriangleCount => Indices.Count / 3;

    public void Clear()
    {
        Positions.Clear();
        Normals.Clear();
        Roles.Clear();
        Indices.Clear();
    }

    /// <summary>A flat face that looks the way of the hint, whichever way round its corners run.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outward, FabricationSlotRole role)
    {
        Vector3 normal = Vector3.Cross(b - a, c - a);
        if (Vector3.Dot(normal, outward) < 0) (normal, b, d) = (-normal, d, b);
        normal = normal.LengthSquared() > Degenerate ? Vector3.Normalize(normal) : outward.Normalized();
        SpanOfFour();
        Add(a, normal, role);
        Add(b, normal, role);
        Add(c, normal, role);
        Add(d, normal, role);
    }

    public void Tri(Vector3 a, Vector3 b, Vector3 c, Vector3 outward, FabricationSlotRole role)
    {
        Vector3 normal = Vector3.Cross(b - a, c - a);
        if (Vector3.Dot(normal, outward) < 0) (normal, b, c) = (-normal, c, b);
        normal = normal.LengthSquared() > Degenerate ? Vector3.Normalize(normal) : outward.Normalized();
        Indices.AddRange(VertexCount, VertexCount + 1, VertexCount + 2);
        Add(a, normal, role);
        Add(b, normal, role);
        Add(c, normal, role);
    }

    /// <summary>A piece of a round wall: two edges, each with its own normal.</summary>
    public void SmoothQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 atAd, Vector3 atBc, FabricationSlotRole role)
    {
        bool turns = Vector3.Dot(Vector3.Cross(b - a, c - a), atAd + atBc) < 0;
        SpanOfFour();
        Add(a, atAd, role);
        Add(turns ? d : b, turns ? atAd : atBc, role);
        Add(c, atBc, role);
        Add(turns ? b : d, turns ? atBc : atAd, role);
    }

    public void Add(Vector3 position, Vector3 normal, FabricationSlotRole role)
    {
        Positions.Add(position);
        Normals.Add(normal);
        Roles.Add(role);
    }

    void SpanOfFour() =>
        Indices.AddRange(VertexCount, VertexCount + 1, VertexCount + 2, VertexCount, VertexCount + 2, VertexCount + 3);
}
