namespace Vantor.BodySculpt;

/// <summary>Where the arrows stand that a line is pulled by.</summary>
public struct GizmoPose
{
    public bool visible;

    /// <summary>The viewer looks along the upward arrow, which then gets a place of its own on the screen.</summary>
    public bool normalFallback;

    public Vector3 position;

    /// <summary>The picked place and the upward arrow's tip, in pixels.</summary>
    public Vector2 center, normalHandle;

    /// <summary>An arrow's length in metres. On the screen it is always the same.</summary>
    public float worldScale;
}

// The three arrows at the picked place, and what a drag of one of them does.
public sealed partial class Interaction
{
    const float HandleTargetDp = 72, GizmoSizeDp = 82, HandleFrom = .28f, DeadCentre = .32f, HandleReach = .5f, TooSteep = .7f;
    const float LeastScale = .0001f;

    static readonly Vector4[] Stock = new Vector4[RigAsset.Capacity];
    static readonly SculptHandle[] Handles = [SculptHandle.Tangent, SculptHandle.Normal, SculptHandle.Across];

    /// <summary>The way of the arrow that is held, in the rig's space, and on the screen with its pixels to the metre.</summary>
    Vector3 dragAxis;
    Vector2 screenDirection;
    float pixelsPerMetre;
    bool atLimit;

    float HandleTarget => HandleTargetDp * dpiScale;
    float GizmoSize => GizmoSizeDp * dpiScale;

    public GizmoPose Pose()
    {
        if (SelectedFeature < 0) return default;
        Vector3 position = rigRoot.PointToWorld(PointOnLine(Session.State.Values)), seen = camera.WorldToScreen(position);
        float halfHeight = camera.orthographic
            ? camera.orthographicSize
            : Math.Max(seen.Z, camera.near) * MathF.Tan(camera.fieldOfView / 2 * Maths.Deg2Rad);
        float worldScale = 2 * halfHeight / Math.Max(camera.PixelRect.Height, 1) * GizmoSize;
        Vector2 up = camera.WorldToScreen(position + Vector3.Up * worldScale).XY;
        bool steep = Vector2.Distance(up, seen.XY) < TooSteep * HandleTarget;
        return new GizmoPose
        {
            visible = seen.Z > camera.near,
            normalFallback = steep,
            position = position,
            center = seen.XY,
            normalHandle = steep ? seen.XY + new Vector2(GizmoSize, TooSteep * HandleTarget) : up,
            worldScale = worldScale,
        };
    }

    /// <summary>The picked place on the factory shell, which stays where it is while the line is pulled.</summary>
    public bool TryGetSelectionStock(out Vector3 rigPoint, out Vector3 worldPoint)
    {
        (rigPoint, worldPoint) = (default, default);
        if (SelectedFeature < 0) return false;
        rigPoint = PointOnLine(Stock);
        worldPoint = rigRoot.PointToWorld(rigPoint);
        return true;
    }

    static Vector3 AxisOf(SculptHandle handle) => handle switch
    {
        SculptHandle.Tangent => Vector3.Right,
        SculptHandle.Across => Vector3.Forward,
        _ => Vector3.Up,
    };

    Vector3 PointOnLine(ReadOnlySpan<Vector4> shape)
    {
        (int segment, float share) = SelectedLine.Locate(selection.PathCoordinate);
        ref readonly SurfaceVertex from = ref Session.Asset.vertices[SelectedLine.vertices[segment]];
        ref readonly SurfaceVertex to = ref Session.Asset.vertices[SelectedLine.vertices[segment + 1]];
        return Vector3.Lerp(from.Evaluate(shape), to.Evaluate(shape), share);
    }

    SculptHandle HitHandle(in GizmoPose pose, Vector2 point)
    {
        if (!pose.visible || Vector2.Distance(point, pose.center) <= DeadCentre * HandleTarget) return SculptHandle.None;
        var best = SculptHandle.None;
        float nearest = HandleReach * HandleTarget;
        foreach (SculptHandle handle in Handles)
        {
            Vector2 tip = handle == SculptHandle.Normal ? pose.normalHandle : TipOf(pose, AxisOf(handle));
            float distance = MathF.Sqrt(
                MathUtil.SegmentDistanceSquared(point, Vector2.Lerp(pose.center, tip, HandleFrom), tip, out _));
            if (distance < nearest) (best, nearest) = (handle, distance);
        }
        return best;
    }

    Vector2 TipOf(in GizmoPose pose, Vector3 axis) => camera.WorldToScreen(pose.position + axis * pose.worldScale).XY;

    void BeginDrag(in GizmoPose pose)
    {
        Session.Begin(SelectedFeature, selection.PathCoordinate, rigRoot.PointToLocal(pose.position), SelectionRadius);
        (gesture, atLimit) = (Gesture.Sculpt, false);
        Vector3 axis = AxisOf(ActiveHandle);
        dragAxis = rigRoot.DirectionToLocal(axis).Normalized();
        if (ActiveHandle == SculptHandle.Normal && pose.normalFallback)
        {
            (screenDirection, pixelsPerMetre) = (Vector2.UnitY, GizmoSize / Math.Max(pose.worldScale, LeastScale));
            return;
        }
        Vector2 arm = TipOf(pose, axis) - pose.center;
        screenDirection = arm.Length() > 1 ? Vector2.Normalize(arm) : Vector2.Zero;
        pixelsPerMetre = arm.Length() / Math.Max(pose.worldScale, LeastScale);
    }

    void GoOnPulling(in PointerFrame pointers)
    {
        if (pointers.firstId == owner) Drag(pointers.first);
        else if (pointers.count > 1 && pointers.secondId == owner) Drag(pointers.second);
        else
        {
            Session.End();
            (gesture, ActiveHandle) = (Gesture.Blocked, SculptHandle.None);
        }
    }

    void Drag(Vector2 point)
    {
        float metres = Vector2.Dot(point - press, screenDirection) / Math.Max(pixelsPerMetre, 1);
        Session.Translate(dragAxis * (metres / Math.Max(Math.Abs(rigRoot.Scale.X), LeastScale)));
        if (Session.HitLimit && !atLimit) LimitReached?.Invoke();
        atLimit = Session.HitLimit;
    }
}
