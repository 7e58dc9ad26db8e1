/*
 * Owns the two hooks and the measured region of each bumper. EnsureDerived collects the painted
 * skin, measures both ends and moves the hooks to the anchors; it must run before regions, offsets
 * or yaw mean anything. TryPlace turns a touch into an offset to store, while ClampOffset brings a
 * stored offset back onto the present surface, so one offset survives a change of shape. Judge
 * holds the rules that TryPlace and the garage dots share.
 */
using Vantor.BodySculpt;

namespace Vantor.Car.Look;

/// <summary>
/// The hooks on a car's two bumpers, and the rules of where a hanger may go. Offsets are from a bumper's anchor, in the body's space.
/// </summary>
public sealed partial class CarHangerMounts : Component
{
    public enum Refusal { None, NoBumper, NotPaint, WrongFacing, OnTop, OffBumper, Hidden }

    public const string FrontMountName = "HangerMount_Front", RearMountName = "HangerMount_Rear";
    public const string FrontPreviewName = "HangerPreview_Front", RearPreviewName = "HangerPreview_Rear";
    public const float SurfaceClearance = 0.012f, HangDrop = 0.1f, HangSlack = 0.05f;    // metres
    /// <summary>
    /// Both compare with parts of a unit normal: 0.35 allows about 70 degrees away from straight
    /// outwards, and 0.6 about 37 degrees of upward tilt.
    /// </summary>
    public const float FacingThreshold = 0.35f, MaxUpward = 0.6f;

    [Authored(Optional = true)] Node frontMount, rearMount;

    BumperRegion frontRegion, rearRegion;
    bool derived;
    /// <summary>
    /// The sculpt version at the last measurement; a different one now means that the regions are
    /// out of date.
    /// </summary>
    uint measuredShape;

    public Node FrontMount => frontMount;
    public Node RearMount => rearMount;
    public bool IsComplete => frontMount != null && rearMount != null && frontMount != rearMount;
    public bool SculptChanged => SculptVersion != measuredShape;

    /// <summary>0 for a body in its factory shape; otherwise it changes whenever the shape does.</summary>
    public uint SculptVersion => SculptedBody is { IsWarm: true, State: { IsStock: false, ChangeVersion: var version } } ? version + 1 : 0;

    Resident? SculptedBody => field ??= BodySculptApplicator.Find(Node);

    public static Refusal Judge(BumperRegion region, Vector3 point, Vector3 normal)
    {
        // The first rule broken names the refusal, so a top face reports OnTop even if it also
        // faces wrongly. A normal without length counts as facing outwards.
        normal = normal.NormalizedOr(region.Outward);
        if (normal.Y > MaxUpward) return Refusal.OnTop;
        if (Vector3.Dot(normal, region.Outward) < FacingThreshold) return Refusal.WrongFacing;
        if (!region.Contains(point)) return Refusal.OffBumper;
        bool buried = region.Face?.IsBuried(point, HangDrop * region.UnitsPerMetre, HangSlack * region.UnitsPerMetre) == true;
        return buried ? Refusal.Hidden : Refusal.None;
    }

    public Node For(HangerMountPosition mount) => mount == HangerMountPosition.Front ? frontMount : rearMount;

    public BumperRegion RegionFor(HangerMountPosition mount) => mount == HangerMountPosition.Front ? frontRegion : rearRegion;

    /// <summary>
    /// Makes the next EnsureDerived measure again even if the sculpt version is the same.
    /// </summary>
    public void Invalidate() => (derived, zoneStale) = (false, true);

    /// <summary>Measures the bumpers unless that was done for this shape, and says whether both were found.</summary>
    public bool EnsureDerived()
    {
        if (derived && !SculptChanged) return frontRegion.Valid && rearRegion.Valid;
        (derived, zoneStale, measuredShape) = (true, true, SculptVersion);

        // Hooks, regions and skin all share this node's space.
        Node body = Node.FindInChildren<BodyController>()?.Node ?? (frontMount ?? rearMount)?.Parent ?? Node;
        Vector3[] skin = BumperFinder.Collect(Node, body);
        if (skin.Length == 0)
        {
            Log.Warning($"[Hangers] {Node.Name} has no paintable surfaces to measure the bumpers from; "
                + "the hangers stay on the template's sockets.");
            // The shape is already marked as measured, so later calls neither scan nor warn again
            // until it changes or Invalidate is called.
            return false;
        }
        // Missing hooks are created here, which is what makes IsComplete true for a car whose
        // template has none.
        frontRegion = Measure(skin, body, frontMount ??= new Node(FrontMountName, body), front: true);
        rearRegion = Measure(skin, body, rearMount ??= new Node(RearMountName, body), front: false);
        if (zoneRenderer is { Enabled: true }) ShowZone(zoneMount, visible: true);
        return frontRegion.Valid && rearRegion.Valid;
    }

    /// <summary>The nearest offset that lies on the bumper's surface.</summary>
    public Vector3 ClampOffset(HangerMountPosition mount, Vector3 offset)
    {
        // Without a measured bumper there is no surface to move to, so the offset passes through
        // unchanged.
        if (RegionFor(mount) is not { Valid: true } region) return offset;
        Vector3 point = region.Clamp(region.Anchor + offset);
        // X and Y stay, and Z follows the surface plus a small clearance outwards. Over a hole too
        // wide for the search, Z stays as clamped to the box.
        if (region.Face.TrySurfaceZ(point, out float z)) point.Z = z + region.Sign * SurfaceClearance * region.UnitsPerMetre;
        return point - region.Anchor;
    }

    /// <summary>
    /// Hangers are children of the hook, so the body's offset is turned into its axes. The front
    /// hook is turned by 180 degrees: an offset of (0.2, 0, 0.01) becomes (-0.2, 0, -0.01).
    /// </summary>
    public Vector3 ToSocketSpace(HangerMountPosition mount, Vector3 offset) =>
        For(mount) is { } socket ? socket.LocalRotation.Inverted() * ClampOffset(mount, offset) : offset;

    public float YawFor(HangerMountPosition mount, Vector3 offset) => RegionFor(mount) is { Valid: true } region
        ? region.Face.YawAt(region.Anchor + ClampOffset(mount, offset), region.UnitsPerMetre)
        : 0;

    public bool TryGetWorldPoint(HangerMountPosition mount, Vector3 offset, out Vector3 world)
    {
        Node socket = For(mount);
        world = socket?.Parent?.PointToWorld(socket.LocalPosition + ClampOffset(mount, offset)) ?? Vector3.Zero;
        return socket?.Parent != null;
    }

    /// <summary>Turns a touch on the body into the offset to store, or says why nothing can hang there.</summary>
    public bool TryPlace(
        HangerMountPosition mount, Vector3 worldPoint, Vector3 worldNormal, bool onPaint, out Vector3 offset, out Refusal refusal)
    {
        (offset, refusal) = (Vector3.Zero, Refusal.NoBumper);
        if (For(mount)?.Parent is not { } body || RegionFor(mount) is not { Valid: true } region) return false;

        Vector3 point = body.PointToLocal(worldPoint), normal = body.DirectionToLocal(worldNormal).Normalized();
        refusal = onPaint ? Judge(region, point, normal) : Refusal.NotPaint;
        if (refusal != Refusal.None) return false;
        // The point is lifted off the paint along its normal and stored relative to the anchor, so
        // it moves along when the anchor is measured anew.
        offset = HangerPlacement.Clamp(region.Clamp(point + normal * (SurfaceClearance * region.UnitsPerMetre)) - region.Anchor);
        return true;
    }

    protected override void OnCreate()
    {
        frontMount?.Find(FrontPreviewName)?.Retire();
        rearMount?.Find(RearPreviewName)?.Retire();
    }

    /// <summary>
    /// Only the mesh belongs to this car; the zone's material is shared.
    /// </summary>
    protected override void OnDestroy() => zoneMesh?.Destroy();

    BumperRegion Measure(Vector3[] skin, Node body, Node socket, bool front)
    {
        // The default region has 0 units per metre and so is not Valid; the hook then stays where
        // it was.
        if (!BumperFinder.TryMeasure(skin, body, Node, front, out var region)) return default;
        if (socket.Parent != body) socket.SetParent(body);
        socket.SetLocalPose(region.Anchor, Turn.AboutUp(front ? 180 : 0));
        socket.LocalScale = Vector3.One;
        return region;
    }
}
