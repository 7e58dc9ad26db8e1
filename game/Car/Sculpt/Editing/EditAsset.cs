namespace Vantor.BodySculpt;

public enum FeatureKind { Arch, Sill, FrontBumper, RearBumper, Shoulder, Custom }

/// <summary>A coarse copy of a body's surface and the lines along which it can be pulled. Only loaded while a body is being shaped.</summary>
public sealed class EditAsset : Asset
{
    public RigAsset rig;
    public Feature[] features = [];
    public SurfaceVertex[] vertices = [];
    public ProxyTriangle[] triangles = [];
    public BvhNode[] bvh = [];

    /// <summary>The triangles of the tree's leaves.</summary>
    public int[] bvhTriangles = [];

    /// <summary>All lines as the booth draws them.</summary>
    public Mesh lineMesh;
}

/// <summary>A line of the body that the player can take hold of.</summary>
public sealed class Feature
{
    public const string KitGroup = "Kit";

    public string name;
    public FeatureKind kind;
    public int part;

    /// <summary>The line, as vertices of the asset.</summary>
    public int[] vertices = [];

    /// <summary>The controls under it, evenly spaced along it.</summary>
    public int[] controls = [];

    /// <summary>The way along the line to each of its vertices.</summary>
    public float[] cumulativeLength = [];
    public float suggestedRadius = .4f, minimumRadius = .12f;
    public string group = "";

    public string Group => string.IsNullOrEmpty(group) ? KitGroup : group;
    public float Length => cumulativeLength[^1];

    /// <summary>The vertex before a place on the line, and how far it is to the next.</summary>
    public (int Segment, float Share) Locate(float pathCoordinate)
    {
        int segment = Maths.Clamp(Maths.FloorToInt(pathCoordinate), 0, vertices.Length - 2);
        return (segment, Maths.Clamp01(pathCoordinate - segment));
    }

    /// <summary>The way along the line to a place on it.</summary>
    public float LengthAt(float pathCoordinate)
    {
        (int segment, float share) = Locate(pathCoordinate);
        return Maths.Lerp(cumulativeLength[segment], cumulativeLength[segment + 1], share);
    }
}

public struct SurfaceVertex
{
    public Vector3 position, normal;
    public Influence influence;

    public readonly Vector3 Evaluate(ReadOnlySpan<Vector4> values) => position + influence.Offset(values);
}

public struct ProxyTriangle
{
    public int a, b, c;
    public int part;

    /// <summary>Its number in that part's mesh.</summary>
    public int sourceTriangle;
    public bool excludeFromPicking;
}

/// <summary>A node with a count of 0 has two nodes below it; node 0 is the root.</summary>
public struct BvhNode
{
    public Bounds bounds;
    public int left, right, first, count;
}
