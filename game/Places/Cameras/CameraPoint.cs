namespace Vantor.Places;

/// <summary>A camera pose that was composed by hand. With an anchor it keeps its place beside that, wherever the anchor is moved.</summary>
public sealed class CameraPoint : Component
{
    [Authored] public float fieldOfView = 60f;
    [Authored(Optional = true)] public Node anchor;

    bool captured;
    Vector3 anchorLocalPosition;
    Quaternion anchorLocalRotation;

    public float FieldOfView => Maths.Clamp(fieldOfView, 1f, 179f);
    public Vector3 Position => FollowAnchor().Position;
    public Quaternion Rotation => FollowAnchor().Rotation;

    /// <summary>Notes, once, how the point stands to its anchor. False if it has none.</summary>
    public bool EnsureCaptured()
    {
        if (!anchor.IsAlive()) return false;
        if (captured) return true;
        (anchorLocalPosition, anchorLocalRotation) = (anchor.PointToLocal(Node.Position), anchor.Rotation.Inverted() * Node.Rotation);
        return captured = true;
    }

    public void ApplyTo(Camera camera)
    {
        camera.Node.SetPose(Position, Rotation);
        camera.fieldOfView = FieldOfView;
    }

    protected override void OnCreate() => EnsureCaptured();

    protected override void OnLateFrame() => FollowAnchor();

    Node FollowAnchor()
    {
        if (EnsureCaptured()) Node.SetPose(anchor.PointToWorld(anchorLocalPosition), anchor.Rotation * anchorLocalRotation);
        return Node;
    }
}
