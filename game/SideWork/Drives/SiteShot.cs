using Vantor.Car;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>A camera that stands at a job's place and follows the car, in place of the chase camera. Its lens zooms in on a distant one.</summary>
public sealed class SiteShot
{
    public const float CarHeight = 0.7f;

    const float ShotFov = 58f, NarrowestFov = 14f, ShotDrop = 0.09f, SamePlace = 0.1f;

    /// <summary>In metres. The lens widens for a car that comes nearer, so that the picture holds a turning tow truck.</summary>
    const float LeastAcross = 9f, PassingMetres = 10f, NearestMetres = 7.5f;

    /// <summary>From a lens that is so near already, the picture glides: a cut would look like a jolt.</summary>
    const float GlideMetres = 4f, GlideSeconds = 1.2f;

    readonly ChaseCameraController? rig;
    readonly Func<Vector3?> target;
    readonly Func<float> width;
    readonly ExternalShotProvider shotProvider;
    ExternalShotProvider? previousShot;
    Vector3? shotPosition;
    float distance = float.PositiveInfinity, glide = 1f;
    (Vector3 FromCar, Quaternion Rotation, float Fov) chase;

    /// <param name="metresAcross">What the picture's width holds at the car, unless the car is too near for that.</param>
    public SiteShot(ChaseCameraController? camera, Func<Vector3?> lookAt, Func<float> metresAcross)
    {
        rig = camera;
        target = lookAt;
        width = metresAcross;
        shotProvider = TryShot;
    }

    /// <summary>It has the picture.</summary>
    public bool Stands => shotPosition != null;

    /// <summary>That of a car which fills half of it.</summary>
    public static float WidthFor(CarController_V2 car) => 3.8f * car.BodyHalfLength;

    /// <param name="mayGlide">Nothing jumps in this frame that a cut must hide.</param>
    public void SetShot(Vector3 position, bool mayGlide = false)
    {
        if (!rig.IsAlive()) return;
        bool glides = mayGlide && shotPosition == null && rig.ExternalShot == null && rig.Target.IsAlive()
            && Vector3.Distance(rig.Node.Position, position) < GlideMetres;
        if (glides)
            (glide, chase) = (0f, (rig.Node.Position - rig.Target.Position, rig.Node.Rotation, rig.Node.Get<Camera>()!.fieldOfView));
        else if (shotPosition is not { } before || Vector3.Distance(before, position) > SamePlace) ScriptedDriveKinematics.MarkCameraCut();
        if (shotPosition == null) (previousShot, rig.ExternalShot, rig.ExternalDrop) = (rig.ExternalShot, shotProvider, ShotDrop);
        shotPosition = position;
    }

    public void ReleaseShot()
    {
        if (shotPosition == null) return;
        ScriptedDriveKinematics.MarkCameraCut();
        if (rig!.ExternalShot == shotProvider) rig.ExternalShot = previousShot;
        (shotPosition, previousShot, distance, glide) = (null, null, float.PositiveInfinity, 1f);
    }

    /// <summary>Once a car has come by the lens, or would fill the picture, it is followed.</summary>
    public void LetPass()
    {
        if (target() is not { } car || shotPosition is not { } eye) return;
        float before = distance;
        distance = Vector3.Distance(car, eye);
        if (distance < NearestMetres || (distance < PassingMetres && distance > before)) ReleaseShot();
    }

    bool TryShot(out Vector3 position, out Quaternion rotation, out float fov)
    {
        (position, rotation, fov) = (shotPosition ?? Vector3.Zero, Quaternion.Identity, ShotFov);
        if (target() - shotPosition is not { } look || look.Length() < SamePlace) return false;
        rotation = Turn.Look(look);
        fov = MathF.Max(Maths.Clamp(FovFor(width(), look.Length()), NarrowestFov, ShotFov), FovFor(LeastAcross, look.Length()));
        if (glide < 1f) GlideTo(ref position, ref rotation, ref fov);
        return true;
    }

    /// <summary>The lens falls behind the car that it followed.</summary>
    void GlideTo(ref Vector3 position, ref Quaternion rotation, ref float fov)
    {
        glide = MathF.Min(glide + Time.Frame / GlideSeconds, 1f);
        float share = Maths.SmoothStep(glide);
        position = Vector3.Lerp(rig!.Target.Position + chase.FromCar, position, share);
        rotation = Quaternion.Slerp(chase.Rotation, rotation, share);
        fov = Maths.Lerp(chase.Fov, fov, share);
        rig.ExternalDrop = Maths.Lerp(ChaseCameraController.PictureDrop, ShotDrop, share);
    }

    static float FovFor(float metresAcross, float distance)
    {
        float height = metresAcross * Screen.Size.Y / MathF.Max(Screen.Size.X, 1f);
        return 2f * Maths.Rad2Deg * MathF.Atan(height / 2f / distance);
    }
}
