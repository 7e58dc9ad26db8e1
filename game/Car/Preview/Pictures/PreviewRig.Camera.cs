/*
 * Sets the camera's local pose and lens from the settings. ConfigureCamera serves one car,
 * mirrored, tilted and scaled by its angle; ConfigureGroupCamera starts from that pose and moves
 * back. Dressing a car reads the camera, so the rig calls one of them first.
 */
namespace Vantor.Car.Preview;

// Where the camera stands for one car, and for a row of them.
sealed partial class PreviewRig
{
    static Vector3 MirrorPoint(Vector3 point, bool mirrored) => mirrored ? point.WithX(-point.X) : point;

    /// <summary>
    /// A reflection in X keeps the pitch and flips yaw and roll: (10, 30, 5) becomes (10, -30, -5).
    /// </summary>
    static Vector3 MirrorEuler(Vector3 euler, bool mirrored) => mirrored ? (-euler).WithX(euler.X) : euler;

    void ConfigureCamera(CarPreviewAngle angle)
    {
        Vector3 car = MirrorPoint(settings.carPosition, angle.Mirrored), eye = MirrorPoint(settings.cameraPosition, angle.Mirrored);
        Quaternion rotation = Turn.Euler(MirrorEuler(settings.cameraEuler, angle.Mirrored));
        Quaternion swing = Turn.About(rotation.Right, angle.PitchOffset);
        Camera.Node.SetLocalPose(car + swing * ((eye - car) * angle.DistanceScale), swing * rotation);
        (Camera.orthographic, Camera.orthographicSize) = (settings.orthographic, settings.orthographicSize);
        (Camera.fieldOfView, Camera.near, Camera.far) = (settings.fieldOfView, settings.nearClip, settings.farClip);
    }

    /// <summary>Stands back with a longer lens, so that all cars look alike. Answers the step from one to the next.</summary>
    Vector3 ConfigureGroupCamera()
    {
        const float telephoto = RuntimeCarPreviewService.GroupTelephoto, cell = RuntimeCarPreviewService.GroupCellWidth;
        // Sets the pose afresh: StageInRow calls this for each car, and the step back below would
        // otherwise add up.
        ConfigureCamera(CarPreviewAngle.Default);
        Quaternion rotation = Camera.Node.LocalRotation;
        Vector3 right = rotation.Right.Flat.NormalizedOr(Vector3.Right);
        if (settings.orthographic) return right * 2f * settings.orthographicSize * cell;

        float depth = Vector3.Dot(rotation.Forward, settings.carPosition - Camera.Node.LocalPosition);
        float slope = MathF.Tan(settings.fieldOfView / 2f * Maths.Deg2Rad);
        // Depth grows by telephoto and slope shrinks by it, so the height seen at the car stays:
        // with 4, depth 5 and slope 0.2 become 20 and 0.05, and both give 2.
        Camera.Node.LocalPosition -= rotation.Forward * depth * (telephoto - 1f);
        (Camera.fieldOfView, Camera.far) = (2f * MathF.Atan(slope / telephoto) * Maths.Rad2Deg, settings.farClip * telephoto);
        return right * 2f * depth * slope * cell;
    }
}
