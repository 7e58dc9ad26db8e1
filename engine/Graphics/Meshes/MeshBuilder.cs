/*
 * Collects vertices channel by channel and indices per sub-mesh, then packs them into a Mesh.
 * Callers fill the lists directly or through the Add methods. WriteTo lets ChooseFields derive the
 * layout from the lists in use, makes room in the mesh, and has WriteChannel interleave each
 * channel into the first stream before WriteIndices joins the index lists. Positions alone decide
 * the number of vertices; the other lists are matched to them by index.
 */
using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>
/// Gathers a mesh in plain lists. A channel whose list is empty is left out, and one that is shorter than the positions is filled
/// with zero (colours with white). Cleared and used again, it allocates nothing.
/// </summary>
public sealed class MeshBuilder
{
    /// <summary>
    /// Sets are addressed as Uv0 plus their number, so VertexChannel needs this many UV channels in
    /// a row.
    /// </summary>
    const int UvSetCount = 8;

    readonly List<Vector4>[] uvs = [.. Enumerable.Range(0, UvSetCount).Select(_ => new List<Vector4>())];
    /// <summary>
    /// There is one sub-mesh from the start, so a builder without triangles still writes one empty
    /// range.
    /// </summary>
    readonly List<List<int>> subMeshes = [[]];
    /// <summary>
    /// This list and the next are scratch space for WriteTo, kept only to save allocations.
    /// </summary>
    readonly List<VertexField> fields = [];
    readonly List<SubMesh> ranges = [];

    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Normals { get; } = [];
    public List<Vector4> Tangents { get; } = [];
    public List<Color32> Colors { get; } = [];

    public int VertexCount => Positions.Count;

    public List<Vector4> Uvs(int set = 0) => uvs[set];

    /// <summary>The index list of a sub-mesh, which exists from now on, as do all before it.</summary>
    public List<int> Indices(int subMesh = 0)
    {
        while (subMeshes.Count <= subMesh) subMeshes.Add([]);
        return subMeshes[subMesh];
    }

    /// <summary>Adds a vertex with the channels that are given, and returns its number.</summary>
    public int AddVertex(Vector3 position, Vector3? normal = null, Vector2? uv = null, Color32? color = null)
    {
        // The channels come before the position because Put fills up to the number of earlier
        // vertices. If the fourth vertex is the first with a normal, three zeros go in and the
        // normal lands at index 3, the new vertex's number.
        if (normal is { } n) Put(Normals, n, default);
        if (uv is { } t) Put(uvs[0], new Vector4(t, 0, 0), default);
        if (color is { } c) Put(Colors, c, Color32.White);
        Positions.Add(position);
        return Positions.Count - 1;
    }

    /// <summary>Clockwise, seen from the front.</summary>
    public void AddTriangle(int a, int b, int c, int subMesh = 0) => Indices(subMesh).AddRange((ReadOnlySpan<int>)[a, b, c]);

    /// <summary>Clockwise, seen from the front.</summary>
    public void AddQuad(int a, int b, int c, int d, int subMesh = 0) => Indices(subMesh).AddRange((ReadOnlySpan<int>)[a, b, c, a, c, d]);

    /// <summary>Smooth normals from the triangles, weighted by area.</summary>
    public void ComputeNormals()
    {
        // Normals that were there are replaced. SetCount does not clear the entries it adds, so
        // they are zeroed before the sums begin.
        CollectionsMarshal.SetCount(Normals, VertexCount);
        Span<Vector3> normals = CollectionsMarshal.AsSpan(Normals);
        normals.Clear();
        foreach (List<int> indices in subMeshes)
        {
            // One or two indices left over at the end of a list are ignored.
            for (int i = 0; i + 2 < indices.Count; i += 3)
            {
                Vector3 a = Positions[indices[i]];
                // The cross product is as long as twice the triangle's area. It is added without
                // normalizing, which is what gives large triangles more weight.
                Vector3 face = Vector3.Cross(Positions[indices[i + 1]] - a, Positions[indices[i + 2]] - a);
                // Only triangles that share a vertex number are smoothed together; vertices at the
                // same place with different numbers keep a hard edge.
                for (int corner = 0; corner < 3; corner++) normals[indices[i + corner]] += face;
            }
        }
        // A vertex in no triangle, or whose faces cancel out, has a zero sum. Normalizing that
        // would give NaN, so it points up instead.
        foreach (ref Vector3 normal in normals) normal = normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : Vector3.UnitY;
    }

    /// <summary>Empties every list; the number of sub-meshes stays.</summary>
    public void Clear()
    {
        Positions.Clear();
        Normals.Clear();
        Tangents.Clear();
        Colors.Clear();
        foreach (List<Vector4> set in uvs) set.Clear();
        foreach (List<int> indices in subMeshes) indices.Clear();
    }

    public Mesh ToMesh(string name = "")
    {
        var mesh = new Mesh { Name = name };
        WriteTo(mesh);
        return mesh;
    }

    /// <summary>Replaces the mesh's vertices, indices and bounds.</summary>
    public void WriteTo(Mesh mesh)
    {
        // The order counts: the fields decide the layout, and WriteChannel finds its offsets in
        // the layout that AllocateVertices has set.
        ChooseFields();
        // With the same channels as last time the mesh keeps its layout object, so rewriting it
        // each frame creates no new one.
        bool sameLayout = mesh.Layout.Fields.SequenceEqual(CollectionsMarshal.AsSpan(fields));
        mesh.AllocateVertices(sameLayout ? mesh.Layout : new VertexLayout([.. fields]), VertexCount);
        WriteChannel(mesh, VertexChannel.Position, Positions, default);
        WriteChannel(mesh, VertexChannel.Normal, Normals, default);
        WriteChannel(mesh, VertexChannel.Tangent, Tangents, default);
        WriteChannel(mesh, VertexChannel.Color, Colors, Color32.White);
        for (int set = 0; set < UvSetCount; set++) WriteChannel(mesh, VertexChannel.Uv0 + (byte)set, uvs[set], default);
        WriteIndices(mesh);
        // Without positions there is nothing to enclose, so the bounds are reset.
        mesh.Bounds = VertexCount == 0 ? default : Bounds.Around(CollectionsMarshal.AsSpan(Positions));
    }

    /// <summary>
    /// Expects a channel no longer than the positions, otherwise the value would land at a later
    /// vertex.
    /// </summary>
    void Put<T>(List<T> channel, T value, T filler)
    {
        while (channel.Count < Positions.Count) channel.Add(filler);
        channel.Add(value);
    }

    void ChooseFields()
    {
        fields.Clear();
        // Positions are declared even when there are none, so the layout is never empty.
        fields.Add(new VertexField(VertexChannel.Position, VertexFormat.Float, 3));
        if (Normals.Count > 0) fields.Add(new VertexField(VertexChannel.Normal, VertexFormat.Float, 3));
        if (Tangents.Count > 0) fields.Add(new VertexField(VertexChannel.Tangent, VertexFormat.Float, 4));
        if (Colors.Count > 0) fields.Add(new VertexField(VertexChannel.Color, VertexFormat.UNorm8, 4));
        for (int set = 0; set < UvSetCount; set++)
            if (uvs[set].Count > 0) fields.Add(new VertexField(VertexChannel.Uv0 + (byte)set, VertexFormat.Float, 4));
    }

    /// <summary>
    /// Values are written as raw bytes, so T must have exactly the size of the field that
    /// ChooseFields declares for the channel.
    /// </summary>
    void WriteChannel<T>(Mesh mesh, VertexChannel channel, List<T> values, T filler) where T : unmanaged
    {
        // A channel left out of the layout ends here, which lets WriteTo go through all of them.
        if (!mesh.Layout.TryFind(channel, out _, out int offset)) return;
        int stride = mesh.Layout.Stride();
        Span<byte> bytes = mesh.EditVertices<byte>(0, VertexCount);
        // With a stride of 24 and an offset of 12, vertex 2 is written at byte 60. Values beyond
        // the vertex count are not used.
        for (int i = 0; i < VertexCount; i++) MemoryMarshal.Write(bytes[(i * stride + offset)..], i < values.Count ? values[i] : filler);
    }

    void WriteIndices(Mesh mesh)
    {
        ranges.Clear();
        int total = 0;
        foreach (List<int> indices in subMeshes)
        {
            // Lists of 6 and 3 indices become the ranges (0, 6) and (6, 3), with a total of 9.
            ranges.Add(new SubMesh(total, indices.Count));
            total += indices.Count;
        }
        // With 65535 vertices the highest number is 65534, which still fits 16 bits.
        mesh.AllocateIndices(VertexCount <= ushort.MaxValue ? IndexFormat.Bits16 : IndexFormat.Bits32, total);
        // Has to follow AllocateIndices, which sets a single sub-mesh over all indices.
        mesh.SetSubMeshes(CollectionsMarshal.AsSpan(ranges));
        for (int part = 0; part < ranges.Count; part++)
        {
            List<int> indices = subMeshes[part];
            if (mesh.IndexFormat == IndexFormat.Bits32) indices.CopyTo(mesh.EditIndices<int>(ranges[part].FirstIndex, indices.Count));
            else Narrow(indices, mesh.EditIndices<ushort>(ranges[part].FirstIndex, indices.Count));
        }
    }

    /// <summary>
    /// Loses nothing as long as each index names an existing vertex, since WriteIndices chooses 16
    /// bits by the vertex count.
    /// </summary>
    static void Narrow(List<int> from, Span<ushort> to)
    {
        for (int i = 0; i < to.Length; i++) to[i] = (ushort)from[i];
    }
}
