using Vantor.Car;
using Vantor.Race;

namespace Vantor.Story;

/// <summary>A camera that stands at a job's place and follows the car, in place of the chase camera.</summary>
public sealed class SiteShot
{
    public const float CarHeight = 0.7f;

    const float ShotFov = 48f, ShotDrop = 0.15f, SamePlace = 0.1f;

    readonly ChaseCameraController rig;
    readonly Func<Vector3?> target;
    readonly ExternalShotProvider shotProvider;
    ExternalShotProvider previousShot;
    Vector3? shotPosition;

    public SiteShot(ChaseCameraController camera, Func<Vector3?> lookAt) => (rig, target, shotProvider) = (camera, lookAt, TryShot);

    public void SetShot(Vector3 position)
    {
        if (!rig.IsAlive()) return;
        if (shotPosition is not { } before || Vector3.Distance(before, position) > SamePlace) ScriptedDriveKinematics.MarkCameraCut();
        if (shotPosition == null) (previousShot, rig.ExternalShot, rig.ExternalDrop) = (rig.ExternalShot, shotProvider, ShotDrop);
        shotPosition = position;
    }

    public void ReleaseShot()
    {
        if (shotPosition == null) return;
        ScriptedDriveKinematics.MarkCameraCut();
        if (rig.ExternalShot == shotProvider) rig.ExternalShot = previousShot;
        (shotPosition, previousShot) = (null, null);
    }

    public void CutToChase()
    {
        ReleaseShot();
        rig.OrNull()?.SnapNow();
    }

    bool TryShot(out Vector3 position, out Quaternion rotation, out float fov)
    {
        (position, rotation, fov) = (shotPosition ?? Vector3.Zero, Quaternion.Identity, ShotFov);
        if (target() - shotPosition is not { } look || look.Length() < SamePlace) return false;
        rotation = Turn.Look(look);
        return true;
    }
}
