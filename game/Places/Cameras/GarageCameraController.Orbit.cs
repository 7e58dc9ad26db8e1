namespace Vantor.Places;

// Circling the car. A wall pushes the camera in at once and widens its view; it backs out again slowly.
public sealed partial class GarageCameraController
{
    [Authored] public float collisionRelaxSharpness = 6f, closeFieldOfViewBoost = 16f;

    /// <summary>How much wider a view may become so that a long car stays whole. One that would need more is meant for a part of it.</summary>
    const float MostWidening = 16f, FrameMargin = 1.06f;

    float collisionDistance, orbitBaseFov;
    float widening;
    bool keepsCarWhole;

    /// <summary>After each frame of orbiting, once the camera stands.</summary>
    public event Action OrbitPoseUpdated;

    protected override Vector3 RequestedFraming => baseOrbitTarget + targetOffset + Vector3.Up * orbitHeightOffset;

    Vector3 OrbitTarget => baseOrbitTarget + offset;

    public override void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds)
    {
        base.SetOrbitTarget(pivot, visibleBounds);
        offset = Vector3.Zero;
        if (orbitEnabled) CaptureOrbitPose();
    }

    public override void SetOrbitEnabled(bool enabled)
    {
        if (enabled == orbitEnabled) return;
        orbitEnabled = enabled;
        if (!enabled) return;
        transitionSeconds = null;
        sway.Clear();
        CaptureOrbitPose();
    }

    public override void FocusOn(Vector3 worldPoint)
    {
        if (hasOrbitTarget) CloseInOn(worldPoint - baseOrbitTarget, orbitBounds.Extents.Length());
    }

    public override void ReleaseFocus() =>
        (sideLockCenter, targetOffset, targetDistance) = (null, Vector3.Zero, MathF.Max(minimumOrbitDistance, maximumOrbitDistance));

    public void ResetOrbit()
    {
        sideLockCenter = null;
        if (!orbitEnabled) return;
        ApplyImmediate();
        offset = Vector3.Zero;
        CaptureOrbitPose();
    }

    void CaptureOrbitPose()
    {
        if (!hasOrbitTarget) baseOrbitTarget = Node.Position + Node.Forward * 3f * minimumOrbitDistance;
        Vector3 toCamera = Node.Position - OrbitTarget;
        if (toCamera.Length() < LeastOffset) toCamera = -Node.Forward * minimumOrbitDistance;
        distance = targetDistance = maximumOrbitDistance = collisionDistance = toCamera.Length();
        var (yaw, pitch) = OrbitAngles.Of(toCamera);
        angles = targetAngles = new OrbitAngles(yaw, ClampPitch(pitch));
        (targetOffset, orbitBaseFov, posed) = (offset, TargetPoint?.FieldOfView ?? CurrentShot.FieldOfView, true);
        widening = Maths.Clamp(CurrentShot.FieldOfView - orbitBaseFov, 0f, MostWidening);
        keepsCarWhole = hasOrbitTarget && WholeCarFieldOfView(toCamera) <= orbitBaseFov + MostWidening;
        ApplyOrbitPose();
    }

    void FollowOrbit()
    {
        float share = FollowShare;
        angles = angles.Towards(targetAngles, share);
        (distance, offset) = (Maths.Lerp(distance, targetDistance, share), Vector3.Lerp(offset, targetOffset, share));
        ApplyOrbitPose();
        OrbitPoseUpdated.Raise();
    }

    void ApplyOrbitPose()
    {
        float free = ResolveObstructedDistance(OrbitTarget, angles.Direction);
        float relaxed = Smooth.Towards(collisionDistance, free, MathF.Max(collisionRelaxSharpness, 1f), Time.UnscaledFrame);
        collisionDistance = MathF.Min(free, relaxed);
        float actual = LookFrom(OrbitTarget + Vector3.Up * orbitHeightOffset, angles.Direction, collisionDistance);
        float pushedIn = Maths.InverseLerp(distance, minimumOrbitDistance, actual);
        Eye?.fieldOfView = MathF.Max(orbitBaseFov + closeFieldOfViewBoost * Maths.SmoothStep(pushedIn), orbitBaseFov + WidenForCar(actual));
        AdoptCurrentPose();
    }

    // Whoever zooms in wants to see a part of the car.
    float WidenForCar(float actual)
    {
        float zoomedOut = Maths.SmoothStep(Maths.InverseLerp(0.8f * maximumOrbitDistance, maximumOrbitDistance, distance));
        float needed = keepsCarWhole ? WholeCarFieldOfView(angles.Direction * actual) - orbitBaseFov : 0f;
        float wanted = zoomedOut * Maths.Clamp(needed, 0f, MostWidening);
        return widening = Smooth.Towards(widening, wanted, MathF.Max(collisionRelaxSharpness, 1f), Time.UnscaledFrame);
    }

    float WideningFor(Vector3 toCamera, float composed) =>
        hasOrbitTarget && WholeCarFieldOfView(toCamera) - composed is > 0f and <= MostWidening and var needed ? needed : 0f;

    // Its corners are rounded, so the outermost points stand a little way in from them.
    float WholeCarFieldOfView(Vector3 toCamera)
    {
        Vector3 towards = toCamera.Flat.Normalized(), half = orbitBounds.Extents * new Vector3(0.6f, 1f, 1f);
        float slope = 0f, away = toCamera.Length();
        for (int corner = 0; corner < 4; corner++)
        {
            float x = corner < 2 ? half.X : -half.X, z = corner % 2 == 0 ? half.Z : -half.Z;
            float aside = MathF.Abs(x * towards.Z - z * towards.X), near = x * towards.X + z * towards.Z;
            slope = MathF.Max(slope, aside / MathF.Max(away - near, LeastOffset));
        }
        return 2f * MathF.Atan(slope * FrameMargin / MathF.Max(Eye?.Aspect ?? 1f, LeastOffset)) * Maths.Rad2Deg;
    }
}
