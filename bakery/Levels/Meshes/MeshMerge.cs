using System.Runtime.InteropServices;

namespace Vantor.Bakery.Levels;

/// <summary>The vertex channels that a merged mesh keeps besides its positions.</summary>
[Flags]
public enum Channels { None = 0, Normal = 1, Color = 2, Uv0 = 4, Uv1 = 8, Uv2 = 16, Uv3 = 32, All = 63 }

/// <summary>
/// Joins many small meshes into one with compact vertices: <see cref="Begin"/>, any number of <see cref="Add"/>, then one of
/// the writers, which may be called more than once. Each thread has a merge of its own.
/// </summary>
public static class MeshMerge
{
    /// <summary>Texture coordinates below this size lose nothing that shows at half precision.</summary>
    public const float HalfUvLimit = 4f;

    const int UvSets = 4;
    const int MostNarrowVertices = 65000;

    static readonly VertexField
        PositionField = new(VertexChannel.Position, VertexFormat.Float, 3),
        NormalField = new(VertexChannel.Normal, VertexFormat.SNorm8, 4),
        ColorField = new(VertexChannel.Color, VertexFormat.UNorm8, 4);

    static readonly VertexLayout
        PackedLayout = new(PositionField, NormalField, UvAttribute(0, half: true)),
        PackedColorLayout = new(PositionField, NormalField, ColorField, UvAttribute(0, half: true)),
        PackedShadeLayout = new(PositionField, NormalField, ColorField);

    [ThreadStatic] static Merge merge;

    sealed class Merge
    {
        /// <summary>Every channel of every merged vertex; a source that lacks one fills it with the usual value.</summary>
        public readonly (VertexChannel Channel, Vector4 Usual, List<Vector4> Values)[] Columns =
        [
            (VertexChannel.Position, default, []), (VertexChannel.Normal, Vector4.UnitY, []), (VertexChannel.Color, Vector4.One, []),
            .. Enumerable.Range(0, UvSets).Select(set => (UvChannel(set), Vector4.Zero, new List<Vector4>())),
        ];

        public readonly HashSet<VertexChannel> Present = [];
        public List<int>[] Tris;

        public int VertexCount => Columns[0].Values.Count;

        public List<Vector4> ValuesOf(VertexChannel channel) => Array.Find(Columns, column => column.Channel == channel).Values;
    }

    public static void Begin(int submeshes)
    {
        merge ??= new Merge();
        foreach (var column in merge.Columns) column.Values.Clear();
        merge.Present.Clear();
        merge.Tris = [.. Enumerable.Range(0, submeshes).Select(_ => new List<int>())];
    }

    /// <summary>Appends the triangles that the route keeps, and only the vertices that they use.</summary>
    /// <param name="route">For each submesh of the source, the one it goes to; any that is out of range or not named is dropped.</param>
    public static void Add(Mesh source, ReadOnlySpan<int> route)
    {
        if (source is not { VertexCount: > 0 }) return;

        List<int> used = [];
        int[] remap = new int[source.VertexCount];
        Array.Fill(remap, -1);
        int firstVertex = merge.VertexCount;
        bool routed = false;
        for (int submesh = 0; submesh < Math.Min(source.SubMeshes.Length, route.Length); submesh++)
        {
            if (route[submesh] < 0 || route[submesh] >= merge.Tris.Length) continue;

            routed = true;
            var into = merge.Tris[route[submesh]];
            foreach (int vertex in source.ReadIndices(submesh))
            {
                if (remap[vertex] < 0)
                {
                    remap[vertex] = firstVertex + used.Count;
                    used.Add(vertex);
                }
                into.Add(remap[vertex]);
            }
        }
        if (routed) CopyVertices(source, used);
    }

    /// <summary>Writes the wanted channels that some source had, with texture coordinates at half precision where all are small.</summary>
    public static void End(Mesh target, Channels keep)
    {
        List<VertexField> fields = [PositionField];
        if (keep.HasFlag(Channels.Normal)) fields.Add(NormalField);
        if (keep.HasFlag(Channels.Color) && merge.Present.Contains(VertexChannel.Color)) fields.Add(ColorField);
        for (int set = 0; set < UvSets; set++)
        {
            bool wanted = keep.HasFlag((Channels)((int)Channels.Uv0 << set));
            if (wanted && merge.Present.Contains(UvChannel(set))) fields.Add(UvAttribute(set, Small(merge.ValuesOf(UvChannel(set)))));
        }
        Write(target, new VertexLayout([.. fields]));
    }

    /// <summary>Position, normal and one set of texture coordinates at half precision: 20 bytes, or 24 with the colour.</summary>
    public static void EndPacked(Mesh target, bool withColor) => Write(target, withColor ? PackedColorLayout : PackedLayout);

    /// <summary>Position, normal and colour: 20 bytes.</summary>
    public static void EndPackedShade(Mesh target) => Write(target, PackedShadeLayout);

    /// <summary>A copy of a merged mesh with other triangles, and only the vertices that they use.</summary>
    public static Mesh WithTriangles(Mesh source, int[][] submeshes)
    {
        int[] used = [.. submeshes.SelectMany(triangles => triangles).Distinct()], remap = new int[source.VertexCount];
        var copy = new Mesh { Name = source.Name };
        copy.AllocateVertices(source.Layout, used.Length);
        int stride = source.Layout.Stride();
        foreach (var (place, vertex) in used.Index())
        {
            source.Vertices<byte>().Slice(vertex * stride, stride).CopyTo(copy.EditVertices<byte>(place, 1));
            remap[vertex] = place;
        }
        Finish(copy, [.. submeshes.Select(triangles => triangles.Select(vertex => remap[vertex]).ToList())]);
        return copy;
    }

    public static sbyte Snorm(float value) => (sbyte)MathF.Round(Maths.Clamp(value, -1, 1) * 127);

    static bool Small(List<Vector4> values) => values.TrueForAll(value => Vector4.LessThanAll(Vector4.Abs(value), new(HalfUvLimit)));

    static VertexChannel UvChannel(int set) => VertexChannel.Uv0 + (byte)set;

    static VertexField UvAttribute(int set, bool half) =>
        new(UvChannel(set), half ? VertexFormat.Half : VertexFormat.Float, (byte)(set < 2 ? 2 : 4));

    static void CopyVertices(Mesh source, List<int> vertices)
    {
        foreach (var (channel, usual, values) in merge.Columns)
        {
            if (!source.Layout.TryFind(channel, out var field, out int offset))
            {
                values.AddRange(Enumerable.Repeat(usual, vertices.Count));
                continue;
            }

            merge.Present.Add(channel);
            var bytes = source.Vertices<byte>(field.Stream);
            int stride = source.Layout.Stride(field.Stream);
            foreach (int vertex in vertices) values.Add(field.Decode(bytes[(vertex * stride + offset)..]));
        }
    }

    static void Write(Mesh target, VertexLayout layout)
    {
        target.AllocateVertices(layout, merge.VertexCount);
        var bytes = target.EditVertices<byte>(0, merge.VertexCount);
        int stride = layout.Stride(), offset = 0;
        foreach (var field in layout.Fields)
        {
            var values = merge.ValuesOf(field.Channel);
            for (int i = 0; i < values.Count; i++) Encode(field, values[i], bytes[(i * stride + offset)..]);
            offset += field.Size;
        }
        Finish(target, merge.Tris);
    }

    static void Encode(VertexField field, Vector4 value, Span<byte> into)
    {
        for (int i = 0; i < field.Count; i++)
        {
            switch (field.Format)
            {
                case VertexFormat.Float: MemoryMarshal.Write(into[(4 * i)..], value[i]); break;
                case VertexFormat.Half: MemoryMarshal.Write(into[(2 * i)..], (Half)value[i]); break;
                case VertexFormat.SNorm8: into[i] = (byte)Snorm(value[i]); break;
                default: into[i] = Color32.ToByte(value[i]); break;
            }
        }
    }

    static void Finish(Mesh target, List<int>[] submeshes)
    {
        int[] indices = [.. submeshes.SelectMany(triangles => triangles)];
        if (target.VertexCount > MostNarrowVertices) target.SetIndices(indices);
        else target.SetIndices(Array.ConvertAll(indices, index => (ushort)index));

        var parts = new SubMesh[submeshes.Length];
        for (int i = 0, first = 0; i < parts.Length; first += parts[i++].IndexCount) parts[i] = new SubMesh(first, submeshes[i].Count);
        target.SetSubMeshes(parts);
        target.Bounds = default;
        target.RecalculateBounds();
    }
}
