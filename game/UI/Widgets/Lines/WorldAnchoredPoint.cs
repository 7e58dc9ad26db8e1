/*
 * Projects a world point through a camera each late frame and moves the rect to where it lands in
 * its parent's space. WorldPoint adds the world offset to what ResolveAnchor finds, Project turns
 * that into a position and an on-screen flag, and OnLateFrame then applies the pixel offset, the
 * clamp and the smoothing, in that order. Without a point, a camera or a usable projection the
 * rect stays where it was. Smoothing carries current and velocity between frames, so a jump needs
 * current cleared first.
 */
using Vantor.Environment;
using Vantor.Places;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>
/// Keeps its rect on the place where a point of the 3D world is seen: an anchor of the garage's car, a node, or a bare point.
/// </summary>
public sealed partial class WorldAnchoredPoint : Component
{
    public enum AnchorSource { GarageCarAnchor, Transform, Code }

    public enum OffsetSpace { Anchor, World }

    public enum OffscreenMode { Free, Clamp, Hold }

    const float Epsilon = 1e-4f;

    [Authored] AnchorSource source;
    [Authored] CarAnchorKind carAnchor = CarAnchorKind.FrontRightWheel;
    [Authored] int anchorOccurrence;
    [Authored(Optional = true)] Node? targetTransform;
    [Authored] Vector3 worldOffset;
    [Authored] OffsetSpace offsetSpace;
    [Authored] Vector2 uiOffset;
    [Authored] OffscreenMode whenOffscreen;
    [Authored(Optional = true)] UiRect clampRect;    // none: the whole canvas
    [Authored] float clampPadding = 8f, smoothTime;
    [Authored(Optional = true)] Component hideWhenOffscreen;
    [Authored(Optional = true)] Camera cameraOverride;

    Node? resolvedAnchor;
    Vector3? codeWorldPoint;
    Vector2? current;
    Vector2 velocity;

    public Vector3 WorldOffset { get => worldOffset; set => worldOffset = value; }
    public Vector2 UiOffset { get => uiOffset; set => uiOffset = value; }
    public OffsetSpace Space { get => offsetSpace; set => offsetSpace = value; }
    /// <summary>
    /// Setting a target, even null, also switches the source to Transform and drops the cached
    /// anchor.
    /// </summary>
    public Node? Target { get => targetTransform; set => (targetTransform, resolvedAnchor, source) = (value, null, AnchorSource.Transform); }

    /// <summary>A bare point has only the override, or the camera of the anchor that was followed before it.</summary>
    public Camera? ProjectionCamera => cameraOverride != null
        ? EnvironmentCameraResolver.IsUsable(cameraOverride) ? cameraOverride : null
        : (ResolveAnchor() ?? resolvedAnchor.OrNull()) is { } anchor
            ? EnvironmentCameraResolver.ResolveForArea(anchor.FindInParents<MenuArea>())
            : null;

    protected override int Order => HookOrder.AfterCameras;

    UiRect Self => Node.Rect();

    public void SetWorldPoint(Vector3 point) => (codeWorldPoint, source) = (point, AnchorSource.Code);

    /// <summary>
    /// Leaves the source alone: while that is Code, WorldPoint yields null and the rect holds
    /// still.
    /// </summary>
    public void ClearWorldPoint() => codeWorldPoint = null;

    /// <summary>Goes to the point at once, whatever the smoothing.</summary>
    public void Snap()
    {
        current = null;
        OnLateFrame();
    }

    protected override void OnEnable() => (current, resolvedAnchor) = (null, null);

    protected override void OnLateFrame()
    {
        if (Self.Parent is not { } parent) return;
        if (calibrate)
        {
            Calibrate(parent);
            return;
        }

        var seen = Project(parent);
        // Decided before the clamp, so a rect kept at the border still counts as off screen; a
        // null projection disables it too.
        hideWhenOffscreen?.Enabled = seen is { OnScreen: true };
        if (seen is not var (point, onScreen)) return;

        point += uiOffset;
        if (!onScreen && whenOffscreen == OffscreenMode.Clamp) point = Clamped(point, parent);
        if (current is { } before && smoothTime > 0f)
            point = Smooth.Damp(before, point, ref velocity, smoothTime, Math.Max(Time.UnscaledFrame, 0.001f));
        else velocity = Vector2.Zero;
        current = point;
        // Measured from the rect's real position, so steps of up to 0.01 units are skipped but add
        // up until one is written.
        if (Vector2.DistanceSquared(Self.LocalPosition, point) > Epsilon) Self.LocalPosition = point;
    }

    /// <summary>
    /// Code returns null yet leaves resolvedAnchor set, because ProjectionCamera falls back on it.
    /// A car anchor is reused until its node is gone or the cache is cleared.
    /// </summary>
    Node? ResolveAnchor() => source switch
    {
        AnchorSource.Code => null,
        AnchorSource.Transform => resolvedAnchor = targetTransform.OrNull(),
        _ => resolvedAnchor = resolvedAnchor.OrNull()
            ?? MenuAreaManager.Instance?.Get<GarageArea>()?.CarAnchors?.GetAnchor(carAnchor, anchorOccurrence),
    };

    Vector3? WorldPoint() => ResolveAnchor() is { } anchor
        ? anchor.Position + (offsetSpace == OffsetSpace.Anchor ? anchor.Rotation * worldOffset : worldOffset)
        : source == AnchorSource.Code ? codeWorldPoint + worldOffset : null;

    /// <summary>In the parent's space. What lies behind the camera is mirrored through the middle of the picture.</summary>
    (Vector2 Point, bool OnScreen)? Project(UiRect parent)
    {
        if (WorldPoint() is not { } point || ProjectionCamera is not { } camera) return null;
        var (seen, picture) = (camera.WorldToScreen(point), camera.PixelRect);
        bool onScreen = seen.Z > 0f && picture.Contains(seen.XY);
        if (!seen.XY.IsFinite() || (!onScreen && whenOffscreen == OffscreenMode.Hold)) return null;
        // With the picture's middle at (960, 540), a point behind the camera seen at (1200, 500)
        // goes to (720, 580).
        return (parent.ScreenToLocal(seen.Z > 0f ? seen.XY : 2f * picture.Center - seen.XY), onScreen);
    }

    Vector2 Clamped(Vector2 point, UiRect parent)
    {
        if ((clampRect ?? Node.FindInParents<Canvas>()?.Root.Node.Rect())?.BoundsIn(parent) is not { } bounds) return point;
        var lowest = bounds.Min + new Vector2(clampPadding);
        // The upper limit is kept from falling below the lower one: across 10 units with a padding
        // of 8 they would be 8 and 2, so both become 8.
        return Vector2.Clamp(point, lowest, Vector2.Max(lowest, bounds.Max - new Vector2(clampPadding)));
    }
}
