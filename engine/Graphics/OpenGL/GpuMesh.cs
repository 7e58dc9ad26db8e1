using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>A mesh's buffers on the graphics card.</summary>
internal sealed unsafe class GpuMesh : GpuResource
{
    const int IndexBuffer = VertexLayout.StreamCount;

    static readonly VertexAttribPointerType[] types =
    [
        VertexAttribPointerType.Float, VertexAttribPointerType.HalfFloat, VertexAttribPointerType.UnsignedByte,
        VertexAttribPointerType.Byte, VertexAttribPointerType.UnsignedShort, VertexAttribPointerType.Short,
    ];

    static readonly PrimitiveType[] primitives = [PrimitiveType.Triangles, PrimitiveType.Lines, PrimitiveType.Points];

    readonly uint vertexArray = Gl.GenVertexArray();
    readonly uint[] buffers = new uint[IndexBuffer + 1];
    readonly int[] capacities = new int[IndexBuffer + 1];
    VertexLayout? layout;
    bool instanced;

    /// <summary>Uploads what has changed, draws, and returns the number of triangles.</summary>
    public static int Draw(Mesh mesh, int subMesh)
    {
        var uploaded = (GpuMesh)(mesh.Uploaded ??= new GpuMesh());
        uploaded.Bind(mesh);
        SubMesh part = mesh.SubMeshes[subMesh];
        int copies = uploaded.instanced ? mesh.InstanceCount : 1;
        if (copies == 0 || mesh.VertexCount == 0 || part.FirstIndex + part.IndexCount > mesh.IndexCount) return 0;
        DrawElementsType indexType = mesh.IndexFormat == IndexFormat.Bits16 ? DrawElementsType.UnsignedShort : DrawElementsType.UnsignedInt;
        Gl.DrawElementsInstancedBaseVertex(primitives[(int)part.Topology], (uint)part.IndexCount, indexType,
            (void*)(part.FirstIndex * (nint)mesh.IndexFormat), (uint)copies, part.BaseVertex);
        return part.Topology == Topology.Triangles ? part.IndexCount / 3 * copies : 0;
    }

    protected override void Delete()
    {
        Gl.DeleteVertexArray(vertexArray);
        Gl.DeleteBuffers(buffers);
    }

    void Bind(Mesh mesh)
    {
        Gl.BindVertexArray(vertexArray);
        for (int stream = 0; stream < VertexLayout.StreamCount; stream++) Upload(stream, BufferTargetARB.ArrayBuffer, mesh.Streams[stream]);
        Upload(IndexBuffer, BufferTargetARB.ElementArrayBuffer, mesh.Indices);
        if (layout != mesh.Layout) Describe(mesh.Layout);
    }

    void Upload(int slot, BufferTargetARB target, MeshBuffer source)
    {
        (int start, int count) = source.TakeStaleRange();
        bool grown = capacities[slot] != source.Capacity.Length;
        if (count == 0 && !grown) return;
        Gl.BindBuffer(target, BufferAt(slot));
        // Writing into memory that the card still draws from waits for the card; asking for fresh memory first does not.
        if (!grown && count == source.Bytes.Length) Gl.BufferData(target, (nuint)capacities[slot], null, BufferUsageARB.DynamicDraw);
        if (grown) Gl.BufferData(target, source.Capacity, capacities[slot] == 0 ? BufferUsageARB.StaticDraw : BufferUsageARB.DynamicDraw);
        else Gl.BufferSubData(target, start, source.Bytes.Slice(start, count));
        capacities[slot] = source.Capacity.Length;
    }

    uint BufferAt(int slot) => buffers[slot] != 0 ? buffers[slot] : buffers[slot] = Gl.GenBuffer();

    void Describe(VertexLayout newLayout)
    {
        layout = newLayout;
        instanced = layout.Stride(VertexLayout.InstanceStream) > 0;
        for (VertexChannel channel = 0; channel <= VertexChannel.Uv7; channel++)
        {
            if (!layout.TryFind(channel, out VertexField field, out int offset))
            {
                Gl.DisableVertexAttribArray((uint)channel);
                continue;
            }
            Gl.BindBuffer(BufferTargetARB.ArrayBuffer, BufferAt(field.Stream));
            Gl.EnableVertexAttribArray((uint)channel);
            Gl.VertexAttribPointer((uint)channel, field.Count, types[(int)field.Format], field.Format > VertexFormat.Half,
                (uint)layout.Stride(field.Stream), (void*)offset);
            Gl.VertexAttribDivisor((uint)channel, field.Stream == VertexLayout.InstanceStream ? 1u : 0u);
        }
    }
}
