namespace Vantor.Places;

// Circling the car. A wall pushes the camera in at once and widens its view; it backs out again slowly.
public sealed partial class GarageCameraController
{
    [Authored] public float collisionRelaxSharpness = 6f, closeFieldOfViewBoost = 16f;

    /// <summary>How much wider the view may become so that a long car stays whole when it is seen from the side.</summary>
    const float MostWidening = 14f, FrameMargin = 1.06f;

    float collisionDistance, orbitBaseFov;
    float? wholeCarAtFirst;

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
        wholeCarAtFirst = hasOrbitTarget && WholeCarFieldOfView(distance) is var needed && needed <= orbitBaseFov + MostWidening
            ? MathF.Max(needed, orbitBaseFov)
            : null;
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
        Eye?.fieldOfView = MathF.Max(orbitBaseFov + closeFieldOfViewBoost * Maths.SmoothStep(pushedIn), WidenedForCar(actual));
        AdoptCurrentPose();
    }

    // It grows from nothing as the car turns its side to the view. A closer shot, or whoever zooms in, wants to see a part of the car.
    float WidenedForCar(float actual)
    {
        if (wholeCarAtFirst is not { } atFirst) return 0f;
        float zoomedOut = Maths.SmoothStep(Maths.InverseLerp(0.8f * maximumOrbitDistance, maximumOrbitDistance, distance));
        return orbitBaseFov + zoomedOut * Maths.Clamp(WholeCarFieldOfView(actual) - atFirst, 0f, MostWidening);
    }

    // Its corners are rounded, so the outermost points stand a little way in from them.
    float WholeCarFieldOfView(float away)
    {
        Vector3 towards = angles.Direction.Flat.Normalized(), half = orbitBounds.Extents * new Vector3(0.6f, 1f, 1f);
        float slope = 0f;
        for (int corner = 0; corner < 4; corner++)
        {
            float x = corner < 2 ? half.X : -half.X, z = corner % 2 == 0 ? half.Z : -half.Z;
            float aside = MathF.Abs(x * towards.Z - z * towards.X), near = x * towards.X + z * towards.Z;
            slope = MathF.Max(slope, aside / MathF.Max(away - near, LeastOffset));
        }
        return 2f * MathF.Atan(slope * FrameMargin / MathF.Max(Eye?.Aspect ?? 1f, LeastOffset)) * Maths.Rad2Deg;
    }
}
