using System.Runtime.InteropServices;

namespace Vantor.BodySculpt;

/// <summary>
/// The influences on every vertex of one mesh, as its shader reads them. Four influences: the ids, the weights, and how fast each
/// weight grows along the surface's two directions (<see cref="SurfaceFrame"/>), from which the sculpted normal follows.
/// </summary>
public sealed class PackedPartBindings
{
    public const int StrideOfTwo = 12, StrideOfFour = 24;

    public int vertexCount, stride;
    public byte[] data = [];

    /// <summary>The records of one vertex, for geometry made from it.</summary>
    /// <param name="tangent">Always the same: shaders find the surface's directions by its normal.</param>
    public bool TryGet(
        int vertex, InfluenceCount mode, out Vector4 data0, out Vector4 data1, out Vector4 data2, out Vector4 data3, out Vector4 tangent)
    {
        data0 = data1 = data2 = data3 = tangent = default;
        if (!Fits(mode) || (uint)vertex >= (uint)vertexCount) return false;

        ReadOnlySpan<byte> record = data.AsSpan(vertex * stride, stride);
        data0 = Bytes(record);
        tangent = new Vector4(1, 0, 0, 1);
        if (mode == InfluenceCount.Two) data1 = Halves(record[4..]);
        else (data1, data2, data3) = (Bytes(record[4..]), Halves(record[8..]), Halves(record[16..]));
        return true;
    }

    /// <summary>A vertex's pull in the mesh's space; none for a vertex that it does not know.</summary>
    public Vector3 Offset(int vertex, InfluenceCount mode, ReadOnlySpan<Vector3> controls)
    {
        if (!Fits(mode) || (uint)vertex >= (uint)vertexCount) return Vector3.Zero;
        int count = (int)mode;
        ReadOnlySpan<byte> ids = data.AsSpan(vertex * stride, 2 * count), weights = ids[count..];
        var sum = Vector3.Zero;
        for (int slot = 0; slot < count; slot++) sum += controls[ids[slot] & (RigAsset.Capacity - 1)] * (weights[slot] / 255f);
        return sum;
    }

    bool Fits(InfluenceCount mode) =>
        stride == (mode == InfluenceCount.Four ? StrideOfFour : StrideOfTwo) && data?.Length == stride * vertexCount;

    static Vector4 Bytes(ReadOnlySpan<byte> bytes) => new Vector4(bytes[0], bytes[1], bytes[2], bytes[3]) / 255f;

    static Vector4 Halves(ReadOnlySpan<byte> bytes)
    {
        ReadOnlySpan<Half> halves = MemoryMarshal.Cast<byte, Half>(bytes);
        return new((float)halves[0], (float)halves[1], (float)halves[2], (float)halves[3]);
    }
}

/// <summary>Two directions along a surface that follow from its normal alone, in shaders too, so that no mesh has to store them.</summary>
public static class SurfaceFrame
{
    public static (Vector3 Along, Vector3 Across) Of(Vector3 normal)
    {
        float sign = normal.Z >= 0 ? 1 : -1, a = -1 / (sign + normal.Z), b = normal.X * normal.Y * a;
        return (new(1 + sign * normal.X * normal.X * a, sign * b, -sign * normal.X), new(b, sign + normal.Y * normal.Y * a, -normal.Y));
    }
}
