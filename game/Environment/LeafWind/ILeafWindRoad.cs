namespace Vantor.Environment;

/// <summary>The road across one place where leaves blow.</summary>
public struct LeafWindFrame
{
    public Vector3 centre, right;
    public float halfLeft, halfRight, surfaceY, crossSlope;

    /// <summary>The road's height so far to the right of its middle.</summary>
    public readonly float SurfaceY(float lateral) => surfaceY + crossSlope * lateral;

    public readonly float HalfWidth(float side) => side < 0f ? halfLeft : halfRight;
}

/// <summary>What the leaf wind needs to know of a road.</summary>
public interface ILeafWindRoad
{
    float Length { get; }

    /// <summary>The frame at a raw distance; true only where leaves blow.</summary>
    bool TryFrame(float raw, out LeafWindFrame frame);
}
