using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Silk.NET.OpenGL;

namespace Vantor.Engine;

/// <summary>
/// The triangles of one sub-mesh, by the side to which they face. A software driver shades the vertices of all that it is sent before
/// it finds half of them turned away or out of view, so only the others are sent.
/// </summary>
internal sealed unsafe class SeenTriangles
{
    /// <summary>Below this it costs less to draw what nobody sees.</summary>
    public const int Fewest = 4;

    // Below this a whole draw is as quick, unless nothing of it is seen.
    const int FewestInPart = 48;

    // Tested against the view together. Meshes list their triangles more or less from place to place.
    const int GroupSize = 32;

    // In metres, so that no rounding opens a seam.
    const float Margin = 0.002f;

    static readonly byte[] chosen = new byte[1 << 20];
    static uint buffer;

    readonly Mesh mesh;
    readonly int firstByte, indexSize, count;
    readonly Bounds[] groups;

    // Of each triangle's plane, padded to whole groups.
    readonly float[] normalX, normalY, normalZ, distance;

    public SeenTriangles(Mesh mesh, int subMesh, VertexPull? pull = null)
    {
        this.mesh = mesh;
        SubMesh part = Part = mesh.SubMeshes[subMesh];
        indexSize = (int)mesh.IndexFormat;
        firstByte = part.FirstIndex * indexSize;
        count = part.IndexCount / 3;
        groups = new Bounds[(count + GroupSize - 1) / GroupSize];
        normalX = Row();
        normalY = Row();
        normalZ = Row();
        distance = Row();
        distance.AsSpan().Fill(float.PositiveInfinity);

        // Read where they lie: races work out many of these, and collect no garbage.
        mesh.Layout.TryFind(VertexChannel.Position, out VertexField position, out int offset);
        int stride = mesh.Layout.Stride(position.Stream);
        mesh.Layout.TryFind(VertexChannel.Uv4, out VertexField names, out int namesOffset);
        mesh.Layout.TryFind(VertexChannel.Uv5, out VertexField weights, out int weightsOffset);
        int pullStride = mesh.Layout.Stride(names.Stream);
        using StoredBytes.Lease vertices = mesh.Streams[position.Stream].Lend(), indices = mesh.Indices.Lend();
        using StoredBytes.Lease influences = pull == null ? default : mesh.Streams[names.Stream].Lend();
        for (int i = 0; i < count; i++)
        {
            Vector3 a = Corner(3 * i, vertices.Span, influences.Span, indices.Span), b = Corner(3 * i + 1, vertices.Span, influences.Span, indices.Span);
            Vector3 c = Corner(3 * i + 2, vertices.Span, influences.Span, indices.Span);
            ref Bounds group = ref groups[i / GroupSize];
            var own = Bounds.FromMinMax(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
            if (i % GroupSize == 0) group = own;
            else group.Encapsulate(own);

            Vector3 normal = Vector3.Cross(b - a, c - a);
            // Without an area it is never seen.
            if (normal.LengthSquared() == 0f) continue;
            normal = Vector3.Normalize(normal);
            normalX[i] = normal.X;
            normalY[i] = normal.Y;
            normalZ[i] = normal.Z;
            distance[i] = Vector3.Dot(normal, a) - Margin;
        }

        Vector3 Corner(int corner, ReadOnlySpan<byte> vertices, ReadOnlySpan<byte> influences, ReadOnlySpan<byte> indices)
        {
            ReadOnlySpan<byte> number = indices[(firstByte + corner * indexSize)..];
            int vertex = part.BaseVertex + (indexSize == sizeof(ushort) ? MemoryMarshal.Read<ushort>(number) : MemoryMarshal.Read<int>(number));
            Vector3 place = position.Decode(vertices[(vertex * stride + offset)..]).AsVector3();
            if (pull == null) return place;
            ReadOnlySpan<byte> own = influences[(vertex * pullStride)..];
            return place + pull.Offset(names.Decode(own[namesOffset..]), weights.Decode(own[weightsOffset..]));
        }
    }

    // Races work out many while frames are seen. Where they lie, tidying up need not move them, which would hold a frame up.
    float[] Row() => GC.AllocateArray<float>(groups.Length * GroupSize, pinned: true);

    /// <summary>The sub-mesh as it was when this was worked out.</summary>
    public SubMesh Part { get; }

    /// <summary>Whether it is quicker to draw only what was picked than all of it.</summary>
    public bool IsWorthParting => count >= FewestInPart;

    /// <summary>Picks what this view shows, until the next call, and returns the number of indices.</summary>
    /// <param name="oneSided">Back faces are not drawn.</param>
    public int Pick(Vector3 eye, in Frustum view, bool oneSided)
    {
        int length = 0;
        ReadOnlySpan<byte> indices = mesh.Indices.Bytes[firstByte..];
        for (int group = 0; group < groups.Length; group++)
        {
            if (!view.Intersects(groups[group])) continue;
            int first = group * GroupSize, triangles = Math.Min(GroupSize, count - first);
            if (length + triangles * 3 * indexSize > chosen.Length) break;
            uint facing = oneSided ? FacingIn(first, eye) : uint.MaxValue >> (GroupSize - triangles);
            while (facing != 0)
            {
                // Neighbours mostly face alike, so they are copied in runs.
                int start = BitOperations.TrailingZeroCount(facing), run = BitOperations.TrailingZeroCount(~(facing >> start));
                facing = start + run >= GroupSize ? 0 : facing >> (start + run) << (start + run);
                ReadOnlySpan<byte> source = indices.Slice((first + start) * 3 * indexSize, run * 3 * indexSize);
                source.CopyTo(chosen.AsSpan(length));
                length += source.Length;
            }
        }
        return length / indexSize;
    }

    /// <summary>Makes what was picked last the indices of the vertex array in use.</summary>
    public static void Bind(int byteCount)
    {
        GL gl = Gpu.Gl;
        bool isNew = buffer == 0;
        if (isNew) buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, buffer);
        if (isNew) gl.BufferData(BufferTargetARB.ElementArrayBuffer, (nuint)chosen.Length, null, BufferUsageARB.StreamDraw);
        gl.BufferSubData<byte>(BufferTargetARB.ElementArrayBuffer, 0, chosen.AsSpan(0, byteCount));
    }

    uint FacingIn(int first, Vector3 eye)
    {
        uint facing = 0;
        ReadOnlySpan<Vector256<float>> x = Eights(normalX, first), y = Eights(normalY, first), z = Eights(normalZ, first), d = Eights(distance, first);
        for (int i = 0; i < x.Length; i++)
        {
            Vector256<float> ahead = x[i] * eye.X + y[i] * eye.Y + z[i] * eye.Z;
            facing |= Vector256.GreaterThan(ahead, d[i]).ExtractMostSignificantBits() << (i * Vector256<float>.Count);
        }
        return facing;
    }

    static ReadOnlySpan<Vector256<float>> Eights(float[] values, int first) =>
        MemoryMarshal.Cast<float, Vector256<float>>(values.AsSpan(first, GroupSize));
}
