namespace Vantor.Car.Look;

/// <summary>Where a car's exhaust leaves it. A design is one outlet, with its mouth at the origin and pointing backwards.</summary>
public sealed class ExhaustMount : Component
{
    public const string AnchorName = "ExhaustAnchor";

    /// <summary>A design with a node of this name takes both corners of any car.</summary>
    const string PairMarker = "BothCorners";

    /// <summary>The car's own exits, and the two corners of its bumper, from the anchor.</summary>
    [Authored] public Vector3[] exits = [Vector3.Zero], corners = [Vector3.Zero];

    public Node ResolveAnchor() => Node.FindDescendant(AnchorName) ?? new Node(AnchorName, Node) { Layer = Node.Layer };

    /// <summary>Moves a design's outlet to the first exit, and gives every other exit a copy.</summary>
    public void Seat(Node design)
    {
        if (design.FindInChildren<MeshRenderer>() is not { } outlet) return;
        Mesh[] versions = [.. PartModel.VersionsOf(outlet), null];
        foreach (var (index, exit) in (design.Find(PairMarker) == null ? exits : corners).Index())
        {
            Node seated = index == 0 ? outlet.Node : outlet.Node.Clone(design);
            seated.LocalPosition = exit;
            Node.FindInParents<CarDetail>()?.Add(seated.Get<MeshRenderer>(), versions);
        }
    }
}
