using System.Runtime.InteropServices;

namespace Vantor.Engine;

public enum IndexFormat : byte { Bits16 = 2, Bits32 = 4 }

public enum Topology : byte { Triangles, Lines, Points }

/// <summary>A range of indices that one material draws.</summary>
public readonly record struct SubMesh(int FirstIndex, int IndexCount, int BaseVertex = 0, Topology Topology = Topology.Triangles);

/// <summary>
/// Vertices in a declared layout, and indices. The data lives in memory, needs no window and can be read back; what changed is
/// uploaded when the mesh is next drawn. Front faces run clockwise. <see cref="MeshBuilder"/> is the easy way to fill one.
/// </summary>
public sealed class Mesh : Asset
{
    /// <summary>Bounds for what a shader places itself.</summary>
    public static readonly Bounds NeverCulled = new(Vector3.Zero, new Vector3(1e9f));

    [Stored] readonly MeshBuffer[] streams = [new(), new(), new()];
    [Stored] readonly MeshBuffer indices = new();
    [Stored] readonly List<SubMesh> subMeshes = [];
    [Stored] VertexLayout layout = new();
    [Stored] IndexFormat indexFormat = IndexFormat.Bits16;
    [Stored] Bounds bounds;
    [Stored] int vertexCount, instanceCount;

    public VertexLayout Layout => layout;
    public int VertexCount => vertexCount;
    public int InstanceCount => instanceCount;
    public IndexFormat IndexFormat => indexFormat;
    public int IndexCount => indices.Length / (int)indexFormat;
    public ReadOnlySpan<SubMesh> SubMeshes => CollectionsMarshal.AsSpan(subMeshes);
    public int TriangleCount => subMeshes.Sum(part => part.Topology == Topology.Triangles ? part.IndexCount / 3 : 0);

    /// <summary>For culling. Only <see cref="RecalculateBounds"/> and the caller change it.</summary>
    public Bounds Bounds { get => bounds; set => bounds = value; }

    /// <summary>It is going to be written often, so the graphics card keeps it where that is cheap.</summary>
    public bool IsDynamic { get; init; }

    internal MeshBuffer[] Streams => streams;
    internal MeshBuffer Indices => indices;
    internal IDisposable? Uploaded { get; set; }

    /// <summary>Makes room for vertices, which <see cref="EditVertices"/> then fills.</summary>
    public void AllocateVertices(VertexLayout newLayout, int count)
    {
        (layout, vertexCount) = (newLayout, count);
        for (int stream = 0; stream < VertexLayout.InstanceStream; stream++) streams[stream].Resize(count * layout.Stride(stream));
    }

    /// <summary>Replaces all vertices. <typeparamref name="T"/> is a struct that matches the layout's first stream, or bytes.</summary>
    public void SetVertices<T>(VertexLayout newLayout, ReadOnlySpan<T> vertices) where T : unmanaged
    {
        AllocateVertices(newLayout, CountOf(vertices, newLayout.Stride()));
        vertices.CopyTo(EditVertices<T>(0, vertexCount));
    }

    /// <summary>A range of vertices to write; only that range is uploaded again.</summary>
    public Span<T> EditVertices<T>(int first, int count, int stream = 0) where T : unmanaged
    {
        int stride = layout.Stride(stream);
        return MemoryMarshal.Cast<byte, T>(streams[stream].Edit(first * stride, count * stride));
    }

    public ReadOnlySpan<T> Vertices<T>(int stream = 0) where T : unmanaged => MemoryMarshal.Cast<byte, T>(streams[stream].Bytes);

    /// <summary>For a layout with an instance stream: the mesh is drawn once for each of these.</summary>
    public void SetInstances<T>(ReadOnlySpan<T> instances) where T : unmanaged
    {
        int stride = layout.Stride(VertexLayout.InstanceStream);
        instanceCount = CountOf(instances, stride);
        streams[VertexLayout.InstanceStream].Resize(instanceCount * stride);
        instances.CopyTo(EditVertices<T>(0, instanceCount, VertexLayout.InstanceStream));
    }

    /// <summary>Makes room for indices, which <see cref="EditIndices"/> then fills, all as one sub-mesh.</summary>
    public void AllocateIndices(IndexFormat format, int count)
    {
        indexFormat = format;
        indices.Resize(count * (int)format);
        SetSubMeshes(new SubMesh(0, count));
    }

    /// <summary>Replaces all indices, as one sub-mesh.</summary>
    public void SetIndices(ReadOnlySpan<ushort> source)
    {
        AllocateIndices(IndexFormat.Bits16, source.Length);
        source.CopyTo(EditIndices<ushort>(0, source.Length));
    }

    public void SetIndices(ReadOnlySpan<int> source)
    {
        AllocateIndices(IndexFormat.Bits32, source.Length);
        source.CopyTo(EditIndices<int>(0, source.Length));
    }

    /// <summary>A range of indices to write, as ushort or int by the mesh's format.</summary>
    public Span<T> EditIndices<T>(int first, int count) where T : unmanaged =>
        MemoryMarshal.Cast<byte, T>(indices.Edit(first * (int)indexFormat, count * (int)indexFormat));

    /// <summary>Gives another mesh the same indices and sub-meshes.</summary>
    public void CopyIndicesTo(Mesh other)
    {
        other.AllocateIndices(indexFormat, IndexCount);
        indices.Bytes.CopyTo(other.indices.Edit(0, indices.Length));
        other.SetSubMeshes(SubMeshes);
    }

    /// <summary>Changes what is drawn without uploading anything.</summary>
    public void SetSubMeshes(params ReadOnlySpan<SubMesh> parts)
    {
        subMeshes.Clear();
        subMeshes.AddRange(parts);
    }

    /// <summary>Draws nothing until it is filled again; the memory stays.</summary>
    public void Clear()
    {
        AllocateVertices(layout, 0);
        AllocateIndices(indexFormat, 0);
    }

    public void RecalculateBounds()
    {
        if (vertexCount == 0 || !layout.TryFind(VertexChannel.Position, out VertexField field, out int offset)) return;
        int stride = layout.Stride(field.Stream);
        using StoredBytes.Lease lent = streams[field.Stream].Lend();
        ReadOnlySpan<byte> bytes = lent.Span[..streams[field.Stream].Length];
        Vector4 min = new(float.MaxValue), max = new(float.MinValue);
        for (int i = 0; i < vertexCount; i++)
        {
            Vector4 position = field.Decode(bytes[(i * stride + offset)..]);
            (min, max) = (Vector4.Min(min, position), Vector4.Max(max, position));
        }
        bounds = Bounds.FromMinMax(min.AsVector3(), max.AsVector3());
    }

    /// <summary>One channel of every vertex, whatever its format; empty when the layout lacks it.</summary>
    public Vector4[] Read(VertexChannel channel)
    {
        if (!layout.TryFind(channel, out VertexField field, out int offset)) return [];
        int stride = layout.Stride(field.Stream);
        using StoredBytes.Lease lent = streams[field.Stream].Lend();
        ReadOnlySpan<byte> bytes = lent.Span[..streams[field.Stream].Length];
        var values = new Vector4[bytes.Length / stride];
        for (int i = 0; i < values.Length; i++) values[i] = field.Decode(bytes[(i * stride + offset)..]);
        return values;
    }

    public Vector3[] ReadPositions() => Array.ConvertAll(Read(VertexChannel.Position), value => value.AsVector3());

    public Vector3[] ReadNormals() => Array.ConvertAll(Read(VertexChannel.Normal), value => value.AsVector3());

    /// <summary>The vertex numbers of one sub-mesh, its base vertex added.</summary>
    public int[] ReadIndices(int subMesh)
    {
        SubMesh part = subMeshes[subMesh];
        int[] read = new int[part.IndexCount];
        ReadOnlySpan<ushort> narrow = MemoryMarshal.Cast<byte, ushort>(indices.Bytes);
        ReadOnlySpan<int> wide = MemoryMarshal.Cast<byte, int>(indices.Bytes);
        for (int i = 0; i < read.Length; i++)
            read[i] = part.BaseVertex + (indexFormat == IndexFormat.Bits16 ? narrow[part.FirstIndex + i] : wide[part.FirstIndex + i]);
        return read;
    }

    /// <summary>The triangles of all sub-meshes, three vertex numbers each.</summary>
    public int[] ReadTriangles() =>
        [.. Enumerable.Range(0, subMeshes.Count).Where(i => subMeshes[i].Topology == Topology.Triangles).SelectMany(ReadIndices)];

    protected override void OnDestroy() => Uploaded?.Dispose();

    static int CountOf<T>(ReadOnlySpan<T> items, int stride) where T : unmanaged
    {
        (int count, int rest) = Math.DivRem(MemoryMarshal.AsBytes(items).Length, stride);
        return rest == 0 ? count : throw new ArgumentException($"{typeof(T).Name} does not match a stride of {stride} bytes.");
    }
}
