namespace Vantor.Places;

// Circling the car. A wall pushes the camera in at once and widens its view; it backs out again slowly.
public sealed partial class GarageCameraController
{
    [Authored] public float collisionRelaxSharpness = 6f, closeFieldOfViewBoost = 16f;

    float collisionDistance, orbitBaseFov;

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
        Eye?.fieldOfView = orbitBaseFov + closeFieldOfViewBoost * Maths.SmoothStep(pushedIn);
        AdoptCurrentPose();
    }
}
