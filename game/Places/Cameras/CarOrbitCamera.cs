namespace Vantor.Places;

/// <summary>What the garage's and the paint booth's cameras share: what drags and pinches do, and what holds them back.</summary>
public abstract class CarOrbitCamera : Component, ICarOrbitCamera
{
    protected const float LeastOffset = 0.1f;

    [Authored] public float orbitHeightOffset, minimumPitch, maximumPitch;
    [Authored] public float orbitDegreesPerPixel = 0.16f, orbitSharpness = 18f, sideLockMargin = 8f;
    [Authored] public float pinchZoomSensitivity = 0.0045f, twoFingerSensitivity = 0.5f, maximumZoomMultiplier = 1.15f;
    [Authored] public float focusPanLimit = 0.72f, focusDistancePortion = 0.55f;
    [Authored] public float minimumOrbitDistance = 1.1f, carClearance = 0.4f, collisionRadius = 0.3f;
    [Authored] public CameraSway sway = new();

    protected bool orbitEnabled, hasOrbitTarget, posed;
    protected Vector3 baseOrbitTarget;
    protected Bounds orbitBounds;
    protected OrbitAngles angles, targetAngles;
    protected float distance, targetDistance, maximumOrbitDistance;

    /// <summary>From the car's middle to the point that is circled.</summary>
    protected Vector3 offset, targetOffset;

    /// <summary>The angles count from this turn.</summary>
    protected Quaternion orbitFrame = Quaternion.Identity;
    protected float? sideLockCenter;

    protected Camera Eye => field ??= Node.Get<Camera>();
    protected override int Order => HookOrder.Cameras;
    protected float FollowShare => Smooth.Factor(MathF.Max(orbitSharpness, 1f), Time.UnscaledFrame);

    /// <summary>The point that the camera will look at once it has caught up.</summary>
    protected abstract Vector3 RequestedFraming { get; }

    public virtual void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds) =>
        (baseOrbitTarget, orbitBounds, hasOrbitTarget) = (pivot.WithY(visibleBounds.Center.Y), visibleBounds, true);

    public abstract void SetOrbitEnabled(bool enabled);

    public void Orbit(Vector2 screenDelta)
    {
        if (!orbitEnabled || !posed) return;
        Vector2 turn = screenDelta * orbitDegreesPerPixel;
        targetAngles = new(ClampToSide(targetAngles.Yaw + turn.X), ClampPitch(targetAngles.Pitch - turn.Y));
    }

    public void Sway(Vector2 dragDeltaScreenFraction)
    {
        if (!orbitEnabled) sway.Drag(dragDeltaScreenFraction);
    }

    public void ReleaseSway() => sway.Release();

    /// <summary>Zooming in pulls the view towards the pinch, and a pan drags the car along.</summary>
    public virtual void ZoomAt(Vector2 screenPoint, float pinchDelta, Vector2 panDelta, Camera camera)
    {
        if (!orbitEnabled || !posed || !camera.IsAlive()) return;
        float sensitivity = MathF.Max(twoFingerSensitivity, 0f), before = targetDistance;
        float farthest = MathF.Max(minimumOrbitDistance, maximumOrbitDistance * maximumZoomMultiplier);
        targetDistance = Maths.Clamp(before * MathF.Exp(-sensitivity * pinchDelta * pinchZoomSensitivity), minimumOrbitDistance, farthest);

        float metresAPixel = 2f * MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad) / MathF.Max(camera.PixelRect.Height, 1f);
        Vector2 pan = panDelta * sensitivity;
        Vector2 shift = ((screenPoint - pan - camera.PixelRect.Center) * (before - targetDistance) - pan * targetDistance) * metresAPixel;
        AimAt(targetOffset + camera.Node.Right * shift.X + camera.Node.Up * shift.Y, orbitBounds.Extents.Length() * focusPanLimit);
    }

    public abstract void FocusOn(Vector3 worldPoint);

    public abstract void ReleaseFocus();

    public void LockOrbitToSide(Vector3 worldDirection)
    {
        sideLockCenter = HeadingInFrame(worldDirection, leastLength: 0.001f);
        targetAngles.Yaw = ClampToSide(targetAngles.Yaw);
    }

    protected float ClampPitch(float pitch) => Maths.Clamp(pitch, minimumPitch, maximumPitch);

    protected float? HeadingInFrame(Vector3 worldDirection, float leastLength) =>
        (orbitFrame.Inverted() * worldDirection).Flat is var flat && flat.Length() > leastLength ? Turn.Heading(flat) : null;

    protected void CloseInOn(Vector3 wantedOffset, float farthestOffset)
    {
        targetDistance = MathF.Max(minimumOrbitDistance, maximumOrbitDistance * Maths.Clamp01(focusDistancePortion));
        AimAt(wantedOffset, farthestOffset);
    }

    /// <summary>Stands the camera before a point, no nearer than the car allows, and answers how far away that is.</summary>
    protected float LookFrom(Vector3 framed, Vector3 direction, float wantedDistance)
    {
        float actual = MathF.Max(CarClearanceDistance(framed, direction), wantedDistance);
        Vector3 position = AboveFloor(framed + direction * actual);
        Node.SetPose(position, Turn.Look(framed - position));
        return actual;
    }

    protected Vector3 AboveFloor(Vector3 point) => hasOrbitTarget ? OrbitClearance.AboveFloor(point, orbitBounds) : point;

    protected float ResolveObstructedDistance(Vector3 from, Vector3 direction) =>
        MathF.Max(OrbitClearance.FreeDistance(from, direction, collisionRadius, distance), minimumOrbitDistance);

    void AimAt(Vector3 wantedOffset, float farthestOffset)
    {
        targetOffset = AboveFloor(baseOrbitTarget + wantedOffset.ClampLength(MathF.Max(farthestOffset, LeastOffset))) - baseOrbitTarget;
        targetDistance = MathF.Max(targetDistance, CarClearanceDistance(RequestedFraming, orbitFrame * targetAngles.Direction));
    }

    float CarClearanceDistance(Vector3 framed, Vector3 direction)
    {
        float nearest = MathF.Max(minimumOrbitDistance, LeastOffset);
        if (!hasOrbitTarget) return nearest;
        return MathF.Max(nearest, OrbitClearance.ExitDistance(orbitBounds.Grown(MathF.Max(carClearance, 0f)), framed, direction));
    }

    float ClampToSide(float yaw) => sideLockCenter is { } centre
        ? centre + Maths.ClampSigned(Maths.DeltaAngle(centre, yaw), Maths.Clamp(90f - sideLockMargin, 1f, 90f))
        : yaw;
}
