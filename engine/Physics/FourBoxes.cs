using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Vantor.Engine;

/// <summary>Four boxes that a ray or a moving cube is tested against at once.</summary>
struct FourBoxes
{
    public const int Lanes = 4;

    public FourVectors Min, Max;

    /// <summary>Stores the box a hair larger, so that rounding never loses what lies on its faces.</summary>
    public void Set(int lane, Vector3 min, Vector3 max)
    {
        var hair = new Vector3(1e-5f) + (max - min) * 1e-5f + Vector3.MaxNative(Vector3.Abs(min), Vector3.Abs(max)) * 2e-7f;
        Min[lane] = min - hair;
        Max[lane] = max + hair;
    }

    /// <summary>A bit for each box that the probe enters within its reach, and the distances at which it does.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly uint Hit(in BoxProbe probe, float reach, out Vector128<float> entry)
    {
        var toMin = (Min - probe.HighCorner) * probe.Reciprocal;
        var toMax = (Max - probe.LowCorner) * probe.Reciprocal;
        var exit = Vector128.Create(reach);
        entry = Vector128<float>.Zero;
        Narrow(toMin.X, toMax.X, probe.Backwards.X, ref entry, ref exit);
        Narrow(toMin.Y, toMax.Y, probe.Backwards.Y, ref entry, ref exit);
        Narrow(toMin.Z, toMax.Z, probe.Backwards.Z, ref entry, ref exit);
        return Vector128.LessThanOrEqual(entry, exit).ExtractMostSignificantBits();
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void Narrow(
        Vector128<float> toMin, Vector128<float> toMax, Vector128<float> backwards, ref Vector128<float> entry, ref Vector128<float> exit)
    {
        entry = Vector128.MaxNative(entry, Vector128.ConditionalSelect(backwards, toMax, toMin));
        exit = Vector128.MinNative(exit, Vector128.ConditionalSelect(backwards, toMin, toMax));
    }
}

/// <summary>A ray, thickened by a margin on every axis, made ready for <see cref="FourBoxes"/>.</summary>
readonly struct BoxProbe
{
    public readonly FourVectors LowCorner, HighCorner, Reciprocal, Backwards;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public BoxProbe(Vector3 origin, Vector3 direction, Vector3 margin)
    {
        LowCorner = FourVectors.All(origin - margin);
        HighCorner = FourVectors.All(origin + margin);
        var reciprocal = Ray.Reciprocal(direction);
        Reciprocal = FourVectors.All(reciprocal);
        Backwards = FourVectors.All(Vector3.LessThan(reciprocal, Vector3.Zero));
    }
}
