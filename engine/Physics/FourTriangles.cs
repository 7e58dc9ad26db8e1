using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Vantor.Engine;

/// <summary>Up to four triangles that a ray is tested against at once. Unused lanes have no area.</summary>
struct FourTriangles
{
    // Triangles overlap by this share of their size, so that no ray slips through an edge that two of them share.
    const float Overlap = 2e-5f;

    public FourVectors A, ToB, ToC;

    /// <summary>Each triangle's place in the mesh, or -1.</summary>
    public Vector128<int> Index;

    public readonly int Count => Vector128.CountWhereAllBitsSet(Vector128.IsPositive(Index));

    public Triangle this[int lane]
    {
        readonly get => new(A[lane], A[lane] + ToB[lane], A[lane] + ToC[lane]);
        set => (A[lane], ToB[lane], ToC[lane]) = (value.A, value.B - value.A, value.C - value.A);
    }

    /// <summary>A bit for each triangle that the ray hits within its reach, with distances and the weights of corners b and c.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly uint Hit(Vector3 origin, Vector3 direction, float reach, Faces faces, out FourVectors distanceAndWeights)
    {
        var along = FourVectors.All(direction);
        var fromA = FourVectors.All(origin) - A;
        var across = FourVectors.Cross(along, ToC);
        var upright = FourVectors.Cross(fromA, ToB);
        var facing = FourVectors.Dot(ToB, across);
        var scale = Vector128<float>.One / facing;
        var b = FourVectors.Dot(fromA, across) * scale;
        var c = FourVectors.Dot(along, upright) * scale;
        var distance = FourVectors.Dot(ToC, upright) * scale;
        distanceAndWeights = new(distance, b, c);

        var hit = Vector128.GreaterThan(faces == Faces.Both ? Vector128.Abs(facing) : facing, Vector128<float>.Zero);
        hit &= Vector128.GreaterThanOrEqual(Vector128.MinNative(b, c), Vector128.Create(-Overlap));
        hit &= Vector128.LessThanOrEqual(b + c, Vector128.Create(1f + Overlap));
        hit &= Vector128.GreaterThanOrEqual(distance, Vector128<float>.Zero);
        hit &= Vector128.LessThanOrEqual(distance, Vector128.Create(reach));
        return hit.ExtractMostSignificantBits();
    }
}
