namespace Vantor.Car.Look;

/// <summary>Keeps the node that a car's exhaust hangs from where it belongs, however the body is lowered or reshaped.</summary>
public sealed partial class ExhaustMount : Component
{
    public const string AnchorName = "ExhaustAnchor";

    const int CurrentAnchorSpace = 1;
    const float SamePlaceSquared = 1e-8f, SameTurnDegrees = 0.01f;

    /// <summary>The anchor's pose in the car's space, without drop and sculpt shift.</summary>
    [Authored] Vector3 localPosition, localEulerAngles;
    [Authored] bool seeded;
    [Authored] string seededFor = "";

    /// <summary>0 for a template whose position may have been stored in the space of the anchor's parent.</summary>
    [Authored] int anchorSpace;
    [Authored] float visualDrop;
    [Authored] bool dropInherited;
    [Authored] Vector3 sculptOffset;

    Node? runtimeAnchor;
    (Vector3 Position, Quaternion Rotation)? rest;
    bool anchorSpaceRepaired;

    public bool Seeded => seeded;

    public Vector3 LocalPosition { get => localPosition; set => Place(value, localEulerAngles); }
    public Vector3 LocalEulerAngles { get => localEulerAngles; set => Place(localPosition, value); }

    /// <summary>Metres by which a stance has lowered the body.</summary>
    public float VisualDrop => visualDrop;

    Vector3 InheritedDrop => dropInherited ? Vector3.Down * visualDrop : Vector3.Zero;

    public Node? FindAnchor() => runtimeAnchor.OrNull() ?? Node.FindDescendant(AnchorName);

    /// <summary>The template's anchor, or a new one in the middle of the tail.</summary>
    public Node ResolveAnchor()
    {
        if (!runtimeAnchor.IsAlive())
        {
            runtimeAnchor = FindAnchor();
            if (runtimeAnchor != null) Adopt(runtimeAnchor);
            else CreateAnchor();
        }
        ApplyDrop();
        return runtimeAnchor;
    }

    /// <summary>An anchor below the lowered node has come down with it already.</summary>
    public void SetVisualDrop(float drop, Node lowered)
    {
        CaptureRest();
        (visualDrop, dropInherited) = (drop, lowered != null && FindAnchor()?.IsWithin(lowered) == true);
        ApplyDrop();
        if (FindAnchor()?.FindInChildren<ExhaustTipSet>() is { } tipSet) ExhaustMuffler.Settle(tipSet, this);
    }

    public void SetSculptShift(Vector3 worldShift)
    {
        CaptureRest();
        sculptOffset = FindAnchor()?.Parent!.VectorToLocal(worldShift) ?? worldShift;
        ApplyDrop();
    }

    public bool ConsumeAnchorSpaceRepair()
    {
        (bool repaired, anchorSpaceRepaired) = (anchorSpaceRepaired, false);
        return repaired;
    }

    [MemberNotNull(nameof(runtimeAnchor))]
    void CreateAnchor()
    {
        EnsureSeeded();
        (runtimeAnchor, anchorSpace) = (new Node(AnchorName, Node) { Layer = Node.Layer }, CurrentAnchorSpace);
        PushFieldsToAnchor();
    }

    void Place(Vector3 position, Vector3 euler)
    {
        (localPosition, localEulerAngles, seeded) = (position, euler, true);
        PushFieldsToAnchor();
    }

    void Adopt(Node anchor)
    {
        RepairAnchorSpace(anchor);
        Vector3 position = ToCarSpace(anchor, anchor.LocalPosition - sculptOffset) - InheritedDrop;
        Quaternion rotation = Node.Rotation.Inverted() * anchor.Rotation;
        bool differs = Vector3.DistanceSquared(position, localPosition) > SamePlaceSquared
            || Turn.Angle(rotation, Turn.Euler(localEulerAngles)) > SameTurnDegrees;
        if (differs) (localPosition, localEulerAngles) = (position, Turn.ToEuler(rotation));
        seeded = true;
    }

    /// <summary>Once for a template: an anchor whose own coordinates make more sense as the car's is moved there.</summary>
    void RepairAnchorSpace(Node? anchor)
    {
        if (anchorSpace >= CurrentAnchorSpace) return;
        (anchorSpace, anchorSpaceRepaired) = (CurrentAnchorSpace, true);
        if (anchor == null) return;

        Vector3 own = anchor.LocalPosition, inCar = ToCarSpace(anchor, own) - InheritedDrop;
        if (Vector3.DistanceSquared(own, inCar) <= SamePlaceSquared) return;
        bool misread = TryComputeRearCenter(out Vector3 centre)
            ? Vector3.DistanceSquared(own, centre) < Vector3.DistanceSquared(inCar, centre)
            : seeded && Vector3.DistanceSquared(own, localPosition) <= SamePlaceSquared;
        if (misread) Place(own, Turn.ToEuler(anchor.LocalRotation));
    }

    void PushFieldsToAnchor()
    {
        rest = FindAnchor()?.Parent is { } parent
            ? (parent.PointToLocal(Node.PointToWorld(localPosition + InheritedDrop)),
                parent.Rotation.Inverted() * Node.Rotation * Turn.Euler(localEulerAngles))
            : null;
        ApplyDrop();
    }

    void ApplyDrop()
    {
        CaptureRest();
        if (rest is not var (position, rotation) || FindAnchor() is not { } anchor) return;
        anchor.SetLocalPose(position + ShiftOf(anchor), rotation);
        Vector3 scale = Node.Scale / anchor.Parent!.Scale;
        anchor.LocalScale = scale.IsFinite() ? scale : Vector3.One;
    }

    /// <summary>The anchor of a copied car arrives with the other's drop and sculpt shift.</summary>
    void CaptureRest()
    {
        if (rest == null && FindAnchor() is { } anchor) rest = (anchor.LocalPosition - ShiftOf(anchor), anchor.LocalRotation);
    }

    Vector3 ShiftOf(Node anchor) =>
        sculptOffset + (dropInherited ? Vector3.Zero : anchor.Parent!.VectorToLocal(Node.Up * -visualDrop));

    Vector3 ToCarSpace(Node anchor, Vector3 point) => Node.PointToLocal(anchor.Parent!.PointToWorld(point));
}
