namespace Vantor.BodySculpt;

/// <summary>How much each of four controls pulls at a point. The ids are whole numbers, kept as the shaders want them.</summary>
public struct Influence
{
    public Vector4 ids, weights;

    public readonly int Id(int slot) => slot is >= 0 and < 4
        ? (int)ids[slot] & (RigAsset.Capacity - 1)
        : throw new ArgumentOutOfRangeException(nameof(slot), "Invalid Vector4 index!");

    public readonly Vector3 Offset(ReadOnlySpan<Vector4> values)
    {
        Vector4 sum = default;
        for (int slot = 0; slot < 4; slot++) sum += values[Id(slot)] * weights[slot];
        return sum.AsVector3();
    }
}
