using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>A mesh's buffers on the graphics card.</summary>
internal sealed unsafe class GpuMesh : GpuResource
{
    const int IndexBuffer = VertexLayout.StreamCount;

    // After so many without a change it counts as a mesh that stays as it is.
    const int CalmDraws = 4;

    static readonly VertexAttribPointerType[] types =
    [
        VertexAttribPointerType.Float, VertexAttribPointerType.HalfFloat, VertexAttribPointerType.UnsignedByte,
        VertexAttribPointerType.Byte, VertexAttribPointerType.UnsignedShort, VertexAttribPointerType.Short,
    ];

    static readonly PrimitiveType[] primitives = [PrimitiveType.Triangles, PrimitiveType.Lines, PrimitiveType.Points];

    readonly uint vertexArray = Gl.GenVertexArray();
    readonly uint[] buffers = new uint[IndexBuffer + 1];
    readonly int[] capacities = new int[IndexBuffer + 1];
    Task<SeenTriangles>?[] sides = [];
    VertexLayout? layout;
    bool instanced, drawsPicked;
    int calmDraws;

    /// <summary>Makes it the mesh that is drawn next, and uploads what has changed.</summary>
    public static GpuMesh Bind(Mesh mesh)
    {
        var uploaded = (GpuMesh)(mesh.Uploaded ??= new GpuMesh());
        uploaded.BindBuffers(mesh);
        return uploaded;
    }

    /// <summary>Draws all of a sub-mesh and returns the number of triangles.</summary>
    public int Draw(Mesh mesh, int subMesh)
    {
        SubMesh part = mesh.SubMeshes[subMesh];
        int copies = instanced ? mesh.InstanceCount : 1;
        if (copies == 0 || mesh.VertexCount == 0 || part.FirstIndex + part.IndexCount > mesh.IndexCount) return 0;
        if (drawsPicked) Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, BufferAt(IndexBuffer));
        drawsPicked = false;
        Gl.DrawElementsInstancedBaseVertex(primitives[(int)part.Topology], (uint)part.IndexCount, IndexTypeOf(mesh),
            (void*)(part.FirstIndex * (nint)mesh.IndexFormat), (uint)copies, part.BaseVertex);
        return part.Topology == Topology.Triangles ? part.IndexCount / 3 * copies : 0;
    }

    /// <summary>Draws the indices that <see cref="SeenTriangles"/> picked last.</summary>
    public int DrawPicked(Mesh mesh, int subMesh, int indexCount)
    {
        drawsPicked = true;
        SeenTriangles.Bind(indexCount * (int)mesh.IndexFormat);
        Gl.DrawElementsBaseVertex(PrimitiveType.Triangles, (uint)indexCount, IndexTypeOf(mesh), null, mesh.SubMeshes[subMesh].BaseVertex);
        return indexCount / 3;
    }

    /// <summary>For a mesh whose shape stays as it is. Null until it has been worked out, and where it is not worth it.</summary>
    /// <param name="pull">What the shader does to the mesh's own shape, if anything.</param>
    public SeenTriangles? SidesOf(Mesh mesh, int subMesh, VertexPull? pull)
    {
        SubMesh part = mesh.SubMeshes[subMesh];
        if (part.Topology != Topology.Triangles || part.IndexCount < 3 * SeenTriangles.Fewest || instanced) return null;
        if (++calmDraws <= CalmDraws || pull is { IsCalm: false }) return null;
        if (subMesh >= sides.Length) Array.Resize(ref sides, mesh.SubMeshes.Length);
        ref Task<SeenTriangles>? task = ref pull != null ? ref pull.SidesOf(this, subMesh) : ref sides[subMesh];
        task ??= WorkOut(mesh, subMesh, pull);
        if (!task.IsCompletedSuccessfully) return null;
        if (task.Result.Part == part) return task.Result;
        task = null;
        return null;
    }

    protected override void Delete()
    {
        Gl.DeleteVertexArray(vertexArray);
        Gl.DeleteBuffers(buffers);
    }

    static Task<SeenTriangles> WorkOut(Mesh mesh, int subMesh, VertexPull? pull) =>
        Task.Run(() => new SeenTriangles(mesh, subMesh, pull));

    static DrawElementsType IndexTypeOf(Mesh mesh) =>
        mesh.IndexFormat == IndexFormat.Bits16 ? DrawElementsType.UnsignedShort : DrawElementsType.UnsignedInt;

    void BindBuffers(Mesh mesh)
    {
        Gl.BindVertexArray(vertexArray);
        for (int stream = 0; stream < VertexLayout.StreamCount; stream++) Upload(stream, BufferTargetARB.ArrayBuffer, mesh.Streams[stream], mesh.IsDynamic);
        Upload(IndexBuffer, BufferTargetARB.ElementArrayBuffer, mesh.Indices, mesh.IsDynamic);
        if (layout != mesh.Layout) Describe(mesh.Layout);
    }

    void Upload(int slot, BufferTargetARB target, MeshBuffer source, bool isDynamic)
    {
        (int start, int count) = source.TakeStaleRange();
        bool grown = capacities[slot] != source.Capacity;
        if (count == 0 && !grown) return;
        if (calmDraws > 0) (calmDraws, sides) = (0, []);
        drawsPicked &= slot != IndexBuffer;
        Gl.BindBuffer(target, BufferAt(slot));
        // Writing into memory that the card still draws from waits for the card; asking for fresh memory first does not.
        if (!grown && count == source.Length) Gl.BufferData(target, (nuint)capacities[slot], null, BufferUsageARB.DynamicDraw);
        using (StoredBytes.Lease lent = source.LendForUpload())
        {
            bool mayStay = capacities[slot] == 0 && !isDynamic;
            if (grown) Gl.BufferData(target, lent.Span, mayStay ? BufferUsageARB.StaticDraw : BufferUsageARB.DynamicDraw);
            else Gl.BufferSubData(target, start, lent.Span.Slice(start, count));
        }
        capacities[slot] = source.Capacity;
        // Whoever picks the triangles that are seen reads the indices each frame.
        if (slot != IndexBuffer) source.LetGo();
    }

    uint BufferAt(int slot) => buffers[slot] != 0 ? buffers[slot] : buffers[slot] = Gl.GenBuffer();

    void Describe(VertexLayout newLayout)
    {
        layout = newLayout;
        instanced = layout.Stride(VertexLayout.InstanceStream) > 0;
        for (VertexChannel channel = 0; channel <= VertexChannel.Uv7; channel++)
        {
            Gl.EnableVertexAttribArray((uint)channel);
            if (!layout.TryFind(channel, out VertexField field, out int offset))
            {
                Gl.BindBuffer(BufferTargetARB.ArrayBuffer, Gpu.AbsentValues);
                Gl.VertexAttribPointer((uint)channel, 4, VertexAttribPointerType.Float, false, 0, (void*)(channel == VertexChannel.Color ? 16 : 0));
                Gl.VertexAttribDivisor((uint)channel, ushort.MaxValue);
                continue;
            }
            Gl.BindBuffer(BufferTargetARB.ArrayBuffer, BufferAt(field.Stream));
            Gl.VertexAttribPointer((uint)channel, field.Count, types[(int)field.Format], field.Format > VertexFormat.Half,
                (uint)layout.Stride(field.Stream), (void*)offset);
            Gl.VertexAttribDivisor((uint)channel, field.Stream == VertexLayout.InstanceStream ? 1u : 0u);
        }
    }
}
