/*
 * Holds a shot as a plain value: read from a camera or a point, or aimed at a target, blended by
 * Lerp, then written to a camera by ApplyTo.
 */
namespace Vantor.Places;

/// <summary>Where a camera stands, what it looks at, and how wide.</summary>
public readonly record struct CameraPose(Vector3 Position, Quaternion Rotation, float FieldOfView)
{
    public static CameraPose Of(Camera camera) => new(camera.Node.Position, camera.Node.Rotation, camera.fieldOfView);

    /// <summary>
    /// Reading the point first sets it beside its living anchor, so the pose is right even if the
    /// anchor has just moved.
    /// </summary>
    public static CameraPose Of(CameraPoint point) => new(point.Position, point.Rotation, point.FieldOfView);

    public static CameraPose LookingAt(Vector3 target, Vector3 from, float fieldOfView) => new(from, Turn.Look(target - from), fieldOfView);

    public static CameraPose Lerp(CameraPose from, CameraPose to, float t) => new(
        Vector3.LerpClamped(from.Position, to.Position, t), Turn.Slerp(from.Rotation, to.Rotation, t),
        Maths.Lerp(from.FieldOfView, to.FieldOfView, t));

    public void ApplyTo(Camera camera)
    {
        camera.Node.SetPose(Position, Rotation);
        camera.fieldOfView = FieldOfView;
    }
}
