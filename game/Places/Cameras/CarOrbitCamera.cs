namespace Vantor.Places;

/// <summary>What the garage's and the paint booth's cameras share: what drags and pinches do, and what holds them back.</summary>
public abstract class CarOrbitCamera : Component, ICarOrbitCamera
{
    protected const float LeastOffset = 0.1f;

    /// <summary>The camera may look at a point below the floor, but never stands there.</summary>
    const float DeepestFraming = 10f;

    /// <summary>How much wider a view may become so that a long car stays whole. One that would need more is meant for a part of it.</summary>
    protected const float MostWidening = 20f;

    [Authored] public float orbitHeightOffset, minimumPitch, maximumPitch;
    [Authored] public float orbitDegreesPerPixel = 0.16f, orbitSharpness = 18f, sideLockMargin = 8f;
    [Authored] public float pinchZoomSensitivity = 0.0045f, twoFingerSensitivity = 0.5f, maximumZoomMultiplier = 1.15f;
    [Authored] public float focusPanLimit = 0.72f, focusDistancePortion = 0.55f;
    [Authored] public float minimumOrbitDistance = 1.1f, carClearance = 0.4f, collisionRadius = 0.3f;
    [Authored] public CameraSway sway = new();

    protected bool _orbitEnabled, _hasOrbitTarget, _posed;
    protected Vector3 _baseOrbitTarget;
    protected Bounds _orbitBounds;
    protected float _floor;
    protected OrbitAngles _angles, _targetAngles;
    protected float _distance, _targetDistance, _maximumOrbitDistance;

    /// <summary>From the car's middle to the point that is circled.</summary>
    protected Vector3 _offset, _targetOffset;

    /// <summary>The angles count from this turn.</summary>
    protected Quaternion _orbitFrameRotation = Quaternion.Identity;
    protected float? _sideLockCenter;
    protected bool _keepsCarWhole;

    /// <summary>How much wider than a long car its view is.</summary>
    protected float _frameMargin = 1.06f;

    protected Camera? Eye => field ??= Node.Get<Camera>();
    protected override int Order => HookOrder.Cameras;
    protected float FollowShare => Smooth.Factor(MathF.Max(orbitSharpness, 1f), Time.UnscaledFrame);

    /// <summary>The point that the camera will look at once it has caught up.</summary>
    protected abstract Vector3 RequestedFraming { get; }

    public virtual void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds)
    {
        _baseOrbitTarget = pivot.WithY(visibleBounds.Center.Y);
        _floor = pivot.Y;
        _orbitBounds = visibleBounds;
        _hasOrbitTarget = true;
    }

    public abstract void SetOrbitEnabled(bool enabled);

    public void Orbit(Vector2 screenDelta)
    {
        if (!_orbitEnabled || !_posed) return;
        Vector2 turn = screenDelta * orbitDegreesPerPixel;
        _targetAngles = new(ClampToSide(_targetAngles.Yaw + turn.X), ClampPitch(_targetAngles.Pitch - turn.Y));
    }

    public void Sway(Vector2 dragDeltaScreenFraction)
    {
        if (!_orbitEnabled) sway.Drag(dragDeltaScreenFraction);
    }

    public void ReleaseSway() => sway.Release();

    /// <summary>Zooming in pulls the view towards the pinch, and a pan drags the car along.</summary>
    public virtual void ZoomAt(Vector2 screenPoint, float pinchDelta, Vector2 panDelta, Camera? camera)
    {
        if (!_orbitEnabled || !_posed || !camera.IsAlive()) return;
        float sensitivity = MathF.Max(twoFingerSensitivity, 0f), before = _targetDistance;
        float farthest = MathF.Max(minimumOrbitDistance, _maximumOrbitDistance * maximumZoomMultiplier);
        _targetDistance = Maths.Clamp(before * MathF.Exp(-sensitivity * pinchDelta * pinchZoomSensitivity), minimumOrbitDistance, farthest);

        float metresAPixel = 2f * MathF.Tan(camera.fieldOfView / 2f * Maths.Deg2Rad) / MathF.Max(camera.PixelRect.Height, 1f);
        Vector2 pan = panDelta * sensitivity;
        Vector2 shift = ((screenPoint - pan - camera.PixelRect.Center) * (before - _targetDistance) - pan * _targetDistance) * metresAPixel;
        AimAt(_targetOffset + camera.Node.Right * shift.X + camera.Node.Up * shift.Y, _orbitBounds.Extents.Length() * focusPanLimit);
    }

    public abstract void FocusOn(Vector3 worldPoint);

    public abstract void ReleaseFocus();

    public void LockOrbitToSide(Vector3 worldDirection)
    {
        _sideLockCenter = HeadingInFrame(worldDirection, leastLength: 0.001f);
        _targetAngles.Yaw = ClampToSide(_targetAngles.Yaw);
    }

    protected float ClampPitch(float pitch) => Maths.Clamp(pitch, minimumPitch, maximumPitch);

    protected float? HeadingInFrame(Vector3 worldDirection, float leastLength) =>
        (_orbitFrameRotation.Inverted() * worldDirection).Flat is var flat && flat.Length() > leastLength ? Turn.Heading(flat) : null;

    protected void CloseInOn(Vector3 wantedOffset, float farthestOffset)
    {
        _targetDistance = MathF.Max(minimumOrbitDistance, _maximumOrbitDistance * Maths.Clamp01(focusDistancePortion));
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

    protected Vector3 AboveFloor(Vector3 point, float height = OrbitClearance.KneeHeight) =>
        _hasOrbitTarget ? point.WithY(MathF.Max(point.Y, _floor + height)) : point;

    protected float ResolveObstructedDistance(Vector3 from, Vector3 direction) =>
        MathF.Max(OrbitClearance.FreeDistance(from, direction, collisionRadius, _distance), minimumOrbitDistance);

    protected bool ShowsWholeCar(Vector3 toCamera, float fieldOfView) =>
        _hasOrbitTarget && WholeCarFieldOfView(toCamera) <= fieldOfView + MostWidening;

    /// <summary>By how much a long car widens the view. Whoever zooms in wants to see a part of it.</summary>
    protected float OrbitWidening(Vector3 toCamera, float fieldOfView)
    {
        if (!_keepsCarWhole) return 0f;
        float zoomedOut = Maths.SmoothRamp(0.8f * _maximumOrbitDistance, _maximumOrbitDistance, _distance);
        return zoomedOut * Maths.Clamp(WholeCarFieldOfView(toCamera) - fieldOfView, 0f, MostWidening);
    }

    // Its corners are rounded, so the outermost points stand a little way in from them.
    protected float WholeCarFieldOfView(Vector3 toCamera)
    {
        Vector3 towards = toCamera.Flat.Normalized(), half = _orbitBounds.Extents * new Vector3(0.6f, 1f, 1f);
        float slope = 0f, away = toCamera.Length();
        for (int corner = 0; corner < 4; corner++)
        {
            float x = corner < 2 ? half.X : -half.X, z = corner % 2 == 0 ? half.Z : -half.Z;
            float aside = MathF.Abs(x * towards.Z - z * towards.X), near = x * towards.X + z * towards.Z;
            slope = MathF.Max(slope, aside / MathF.Max(away - near, LeastOffset));
        }
        return 2f * MathF.Atan(slope * _frameMargin / MathF.Max(Eye?.Aspect ?? 1f, LeastOffset)) * Maths.Rad2Deg;
    }

    void AimAt(Vector3 wantedOffset, float farthestOffset)
    {
        Vector3 framed = _baseOrbitTarget + wantedOffset.ClampLength(MathF.Max(farthestOffset, LeastOffset));
        _targetOffset = AboveFloor(framed, OrbitClearance.SillHeight) - _baseOrbitTarget;
        _targetDistance = MathF.Max(_targetDistance, CarClearanceDistance(RequestedFraming, _orbitFrameRotation * _targetAngles.Direction));
    }

    float CarClearanceDistance(Vector3 framed, Vector3 direction)
    {
        float nearest = MathF.Max(minimumOrbitDistance, LeastOffset);
        if (!_hasOrbitTarget) return nearest;
        Bounds car = _orbitBounds.Grown(MathF.Max(carClearance, 0f));
        car.Encapsulate(car.Center + Vector3.Down * DeepestFraming);    // leaving it downwards would end in it again
        return MathF.Max(nearest, OrbitClearance.ExitDistance(car, framed, direction));
    }

    float ClampToSide(float yaw) => _sideLockCenter is { } centre
        ? centre + Maths.ClampSigned(Maths.DeltaAngle(centre, yaw), Maths.Clamp(90f - sideLockMargin, 1f, 90f))
        : yaw;
}
