namespace Vantor.BodySculpt;

/// <summary>A point of the body that can be moved, taking its surroundings along.</summary>
public struct Control
{
    public string name;
    public Vector3 position;

    /// <summary>A frame on the surface.</summary>
    public Vector3 tangent, normal, across;

    /// <summary>How far it may move to either side along each axis; all positive.</summary>
    public Vector3 negativeRadius, positiveRadius;

    /// <summary>What the largest stored number stands for on each axis.</summary>
    public Vector3 quantizationExtent;

    public float influenceRadius;
    public int part;

    /// <summary>Its twin on the other side, or -1.</summary>
    public int mirror;
}

/// <summary>Keeps two controls from passing or tearing away from each other.</summary>
public struct Neighbor
{
    public int a, b;
    public Vector3 restDirection;

    /// <summary>How far b must stay ahead of a.</summary>
    public float minProjection;
    public float maxLength, maxRelativeOffset;
}

/// <summary>Something on the body that moves with the surface under it.</summary>
public sealed class Attachment
{
    public string path;
    public Influence binding;
}
