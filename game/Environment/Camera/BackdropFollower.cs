namespace Vantor.Environment;

/// <summary>Keeps a distant backdrop round the camera, so that it never comes nearer.</summary>
public sealed class BackdropFollower : Component
{
    [Authored(Optional = true)] public Node targetCamera;
    [Authored] public bool followVerticalPosition = true;

    /// <summary>Metres above its own height, for a backdrop that does not follow vertically.</summary>
    [Authored] public float verticalOffset;

    Vector3 worldOffset;
    Quaternion fixedRotation;
    float ownHeight;
    bool captured;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnLateFrame()
    {
        Node? camera = targetCamera.OrNull() ?? EnvironmentCameraResolver.Resolve(this)?.Node;
        if (camera == null) return;
        if (!captured) Capture(camera);
        Vector3 level = (camera.Position + worldOffset).WithY(ownHeight + verticalOffset);
        Node.SetPose(followVerticalPosition ? camera.Position : level, fixedRotation);
    }

    void Capture(Node camera)
    {
        worldOffset = Node.Position - camera.Position;
        fixedRotation = Node.Rotation;
        ownHeight = Node.Position.Y;
        captured = true;
    }
}
