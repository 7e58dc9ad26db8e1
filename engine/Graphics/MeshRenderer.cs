namespace Vantor.Engine;

/// <summary>Draws a mesh at its node.</summary>
public sealed class MeshRenderer : Renderer
{
    [Authored] Mesh? mesh;
    [Authored] bool neverCulled;

    Bounds measured, worldBounds;
    int measuredAtPose = -1;

    public Mesh? Mesh { get => mesh; set => mesh = value; }

    /// <summary>For a mesh that its shader places, such as a sky.</summary>
    public bool IsNeverCulled { get => neverCulled; set => neverCulled = value; }

    public override Bounds WorldBounds
    {
        get
        {
            if (IsNeverCulled) return Mesh.NeverCulled;
            Bounds local = mesh?.Bounds ?? default;
            if (measuredAtPose == Node.PoseVersion && measured == local) return worldBounds;
            (measured, measuredAtPose) = (local, Node.PoseVersion);
            return worldBounds = local.Transformed(Node.LocalToWorld);
        }
    }

    /// <summary>Of the mesh's own box, in the world: turned with the node, that is tighter than <see cref="WorldBounds"/>.</summary>
    public IEnumerable<Vector3> Corners => Enumerable.Range(0, 8).Select(corner => Node.PointToWorld(mesh!.Bounds.Corner(corner)));

    /// <summary>
    /// Shows where in the world each vertex lies, for whoever keeps none of them. Copies of a whole car's would soon hold up a frame, when
    /// they are tidied away.
    /// </summary>
    public void VisitVertices(Action<Vector3> see)
    {
        if (mesh?.Layout.TryFind(VertexChannel.Position, out VertexField field, out int offset) != true) return;
        MeshBuffer stream = mesh.Streams[field.Stream];
        int stride = mesh.Layout.Stride(field.Stream);
        Matrix4x4 toWorld = Node.LocalToWorld;
        using StoredBytes.Lease lent = stream.Lend();
        ReadOnlySpan<byte> bytes = lent.Span[..stream.Length];
        for (int at = offset; at < bytes.Length; at += stride)
            see(Vector3.Transform(field.Decode(bytes[at..]).AsVector3(), toWorld));
    }

    protected internal override void Submit(DrawList list)
    {
        if (mesh.IsAlive()) SubmitMesh(list, mesh, Node.LocalToWorld);
    }
}
