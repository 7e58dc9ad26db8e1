/*
 * Finds where the line's two ends lie and has the mesh rebuilt when they move. Each end is
 * resolved anew from its target, handle or default place whenever it is read. OnEnable makes sure
 * that both handles exist, and OnLateFrame compares the ends with those of the last rebuild it
 * asked for. The route and the mesh, built in the other parts of the class, start from the same
 * Start and End.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// A line from one point of the screen to another, as between a call-out and the thing it names. An end lies on its target, else on
/// its handle, else at a default place of the rect. A <see cref="Glow"/> beside it casts its shadow.
/// </summary>
public sealed partial class ConnectorLine : Graphic
{
    public enum PointSpace { Normalized, Local }

    const float Epsilon = 1e-5f;
    static readonly Vector2 DefaultStartAnchor = new(0.08f, 0.2f), DefaultEndAnchor = new(0.92f, 0.8f);

    [Authored(Optional = true)] UiRect startHandle, endHandle, startTarget, endTarget;
    [Authored] bool trackTargets = true;
    [Authored] PointSpace pointSpace;

    Vector2 trackedStart, trackedEnd;

    public PointSpace Space { get => pointSpace; set => Change(ref pointSpace, value); }
    /// <summary>
    /// Reading this may create a child node; Start uses the field instead, so resolving an end
    /// creates nothing.
    /// </summary>
    public UiRect StartHandle => startHandle ??= FindOrMakeHandle("Start Point", DefaultStartAnchor);
    public UiRect EndHandle => endHandle ??= FindOrMakeHandle("End Point", DefaultEndAnchor);
    public UiRect StartTarget { get => startTarget; set => Change(ref startTarget, value); }
    public UiRect EndTarget { get => endTarget; set => Change(ref endTarget, value); }
    public bool TrackTargets { get => trackTargets; set => trackTargets = value; }

    /// <summary>In <see cref="Space"/>; setting it moves the handle.</summary>
    public Vector2 StartPoint { get => ToSpace(Start); set => MoveHandle(StartHandle, value); }

    /// <summary>
    /// Setting moves only the handle. While a target is alive it decides the end, so the value read
    /// back is the target's place.
    /// </summary>
    public Vector2 EndPoint { get => ToSpace(End); set => MoveHandle(EndHandle, value); }

    Vector2 Start => Resolve(startTarget, startHandle, DefaultStartAnchor);
    Vector2 End => Resolve(endTarget, endHandle, DefaultEndAnchor);

    /// <summary>
    /// Runs after other hooks, so that targets they move in this frame are read at their new
    /// places.
    /// </summary>
    protected override int Order => HookOrder.Last;

    public void SetPoints(Vector2 start, Vector2 end) => (StartPoint, EndPoint) = (start, end);

    public void SetTargets(UiRect start, UiRect end) => (StartTarget, EndTarget) = (start, end);

    /// <summary>In the line's own space.</summary>
    public void ResolveEndpoints(out Vector2 start, out Vector2 end) => (start, end) = (Start, End);

    protected override void OnEnable()
    {
        base.OnEnable();
        // Read only for the effect: the getters find or make the handles.
        _ = (StartHandle, EndHandle);
    }

    protected override void OnLateFrame()
    {
        if (!trackTargets) return;
        ResolveEndpoints(out var start, out var end);
        // Epsilon is compared with a squared distance, so moves under about 0.003 units are passed
        // over. The tracked ends stay as they were then, so a slow drift adds up until it counts.
        if (Vector2.DistanceSquared(start, trackedStart) < Epsilon && Vector2.DistanceSquared(end, trackedEnd) < Epsilon) return;
        (trackedStart, trackedEnd) = (start, end);
        MarkMeshDirty();
    }

    /// <summary>
    /// A target may sit anywhere in the interface, so its centre goes through screen space into
    /// this rect's own.
    /// </summary>
    Vector2 Resolve(UiRect target, UiRect handle, Vector2 anchor) =>
        target.IsAlive() ? Rect.ScreenToLocal(target.LocalToScreen(target.Local.Center))
        : handle.IsAlive() ? handle.LocalPosition
        : Rect.Local.PointAt(anchor);

    Vector2 ToSpace(Vector2 point)
    {
        if (pointSpace == PointSpace.Local) return point;
        Vector2 offset = point - Rect.Local.Min, size = Rect.Size;
        // A rect without width or height gives 0 on that axis instead of dividing by zero.
        return new Vector2(size.X > Epsilon ? offset.X / size.X : 0f, size.Y > Epsilon ? offset.Y / size.Y : 0f);
    }

    void MoveHandle(UiRect handle, Vector2 point)
    {
        handle.LocalPosition = pointSpace == PointSpace.Local ? point : Rect.Local.PointAt(point);
        MarkMeshDirty();
    }

    UiRect FindOrMakeHandle(string name, Vector2 anchor)
    {
        // A child of that name is taken over before a new one is made, so handles are not doubled.
        if (Node.Find(name)?.Get<UiRect>() is { } found) return found;
        var handle = new Node(name, Node).Rect();
        // Both corners share one anchor, which pins the handle to a point of the parent's rect.
        handle.Cover(anchor, anchor);
        return handle;
    }
}
