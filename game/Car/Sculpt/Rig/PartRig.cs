namespace Vantor.BodySculpt;

/// <summary>One piece of the body. It is stored without its meshes: they are those of the car, with the influences added.</summary>
public sealed class PartRig
{
    static readonly VertexField[] InfluenceFields =
    [
        new(VertexChannel.Uv4, VertexFormat.UNorm8, 4, Stream: 1), new(VertexChannel.Uv5, VertexFormat.UNorm8, 4, Stream: 1),
        new(VertexChannel.Uv6, VertexFormat.Half, 4, Stream: 1), new(VertexChannel.Uv7, VertexFormat.Half, 4, Stream: 1),
    ];

    public string label;
    public Matrix4x4 meshToRig = Matrix4x4.Identity, rigToMesh = Matrix4x4.Identity;

    /// <summary>The furthest that anything on it can be pulled.</summary>
    public float reach;

    /// <summary>For each version of the car, from the finest; null where that version lacks the part.</summary>
    public PackedPartBindings?[] versions = [];

    /// <summary>The car's meshes with the influences added. They are made once for all cars of the model.</summary>
    [NonSerialized] Mesh?[]? sculptable;

    /// <summary>Null when the meshes are not those that the rig was made for.</summary>
    public Mesh?[]? Sculptable(Mesh?[]? stock)
    {
        if (sculptable != null) return sculptable;
        if (stock?.Length != versions.Length) return null;
        for (int i = 0; i < stock.Length; i++)
        {
            if (stock[i]?.VertexCount != versions[i]?.vertexCount) return null;
        }
        return sculptable = [.. stock.Select((mesh, i) => mesh == null ? null : WithInfluences(mesh, versions[i]!.data))];
    }

    Mesh WithInfluences(Mesh stock, byte[] influences)
    {
        // A car may have outlived the rig that it was first warmed with.
        if (stock.Layout.Has(VertexChannel.Uv4)) return stock;
        var mesh = new Mesh { Name = stock.Name, Bounds = stock.Bounds.Grown(reach) };
        mesh.AllocateVertices(new VertexLayout([.. stock.Layout.Fields, .. InfluenceFields]), stock.VertexCount);
        stock.Vertices<byte>().CopyTo(mesh.EditVertices<byte>(0, stock.VertexCount));
        influences.CopyTo(mesh.EditVertices<byte>(0, stock.VertexCount, stream: 1));
        stock.CopyIndicesTo(mesh);
        return mesh;
    }
}
