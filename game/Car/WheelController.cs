using Vantor.Vehicle;

namespace Vantor.Car;

/// <summary>Marks the node that steers, spins and bounces as one wheel, and measures the art that hangs on it.</summary>
public sealed partial class WheelController : Component
{
    /// <summary>The whole wheel in one mesh, for the car's farthest version. It is never measured.</summary>
    public const string DistantArtName = "DistantTire";

    const float FallbackRadius = 0.3f;

    public CarController_V2? Car => field ??= Node.FindInParents<CarController_V2>();
    public Node Anchor => Node;
    public float Radius => Car?.WheelRadius ?? FallbackRadius;
    public Vector3 ContactCenter => Node.Position;

    public static bool IsBrakePart(Node candidate) => IsNamed(candidate, "brake") || IsNamed(candidate, "caliper");

    public static bool IsBrakeRotor(Node candidate) => IsNamed(candidate, "rotor");

    public static bool IsUnderBrakePart(Node? candidate, Node? anchor) =>
        candidate != null && candidate != anchor && (IsBrakePart(candidate) || IsUnderBrakePart(candidate.Parent, anchor));

    public static float MeasureArtBottom(Node? anchor, Vector3 up, bool visibleOnly) =>
        MeasureArtExtreme(anchor, up, visibleOnly, highest: false);

    public static float MeasureArtTop(Node anchor, Vector3 up, bool visibleOnly) =>
        MeasureArtExtreme(anchor, up, visibleOnly, highest: true);

    /// <summary>The world height along <paramref name="up"/> that the art's bounds reach; minus infinity where there is no art.</summary>
    public static float MeasureArtExtreme(Node? anchor, Vector3 up, bool visibleOnly, bool highest)
    {
        var heights = (anchor?.FindAllInChildren<MeshRenderer>() ?? [])
            .Where(art => art.Mesh != null && art.Node.Name != DistantArtName && (!visibleOnly || IsVisibleArt(art, anchor)))
            .SelectMany(static art => art.Corners)
            .Select(point => Vector3.Dot(up, point))
            .DefaultIfEmpty(float.NegativeInfinity);
        return highest ? heights.Max() : heights.Min();
    }

    static bool IsVisibleArt(MeshRenderer art, Node? anchor) =>
        art.Enabled && art.Node.IsActiveInTree && !IsUnderBrakePart(art.Node, anchor);

    static bool IsNamed(Node node, string word) => node != null && node.Name.Contains(word, StringComparison.OrdinalIgnoreCase);
}
