/*
 * Keeps four vectors as one register per axis, so that lane i of X, Y and Z together is vector i.
 * Lanes are filled singly through the indexer or all alike through All, and the arithmetic then
 * works lane against lane without mixing them.
 */
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Vantor.Engine;

/// <summary>Four vectors side by side, so that one instruction works on all of them.</summary>
struct FourVectors(Vector128<float> x, Vector128<float> y, Vector128<float> z)
{
    public Vector128<float> X = x, Y = y, Z = z;

    public Vector3 this[int lane]
    {
        readonly get => new(X[lane], Y[lane], Z[lane]);
        // WithElement returns a changed copy, so all three registers are written back; the other
        // lanes keep their values.
        set => (X, Y, Z) = (X.WithElement(lane, value.X), Y.WithElement(lane, value.Y), Z.WithElement(lane, value.Z));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static FourVectors All(Vector3 value) => new(Vector128.Create(value.X), Vector128.Create(value.Y), Vector128.Create(value.Z));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static FourVectors operator -(in FourVectors a, in FourVectors b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static FourVectors operator *(in FourVectors a, in FourVectors b) => new(a.X * b.X, a.Y * b.Y, a.Z * b.Z);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Vector128<float> Dot(in FourVectors a, in FourVectors b) => a.X * b.X + a.Y * b.Y + a.Z * b.Z;

    /// <summary>
    /// The order counts: (1, 0, 0) with (0, 1, 0) gives Z = 1 * 1 - 0 * 0 = 1, and swapped it gives
    /// -1.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static FourVectors Cross(in FourVectors a, in FourVectors b) =>
        new(a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X);
}
