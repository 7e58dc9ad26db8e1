/*
 * Circles the car from wherever the camera stands when orbiting begins. CaptureOrbitPose turns
 * that place into angles, distance and offset; gestures then change only the target values, and
 * FollowOrbit eases the current ones towards them. ApplyOrbitPose settles what walls and the car
 * allow, and sets place and lens. Capture has to come first, since the easing and the zoom limit
 * start from its values.
 */
namespace Vantor.Places;

// Circling the car. A wall pushes the camera in at once and widens its view; it backs out again slowly.
public sealed partial class GarageCameraController
{
    [Authored] public float collisionRelaxSharpness = 6f, closeFieldOfViewBoost = 16f;

    float _collisionDistance, _orbitBaseFov;
    float _widening;

    /// <summary>After each frame of orbiting, once the camera stands.</summary>
    public event Action OrbitPoseUpdated;

    protected override Vector3 RequestedFraming => _baseOrbitTarget + _targetOffset + Vector3.Up * orbitHeightOffset;

    Vector3 OrbitTarget => _baseOrbitTarget + _offset;

    public override void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds)
    {
        // Compared before the base call, which overwrites the old bounds.
        bool resized = _hasOrbitTarget && visibleBounds.Size != _orbitBounds.Size;
        base.SetOrbitTarget(pivot, visibleBounds);
        _offset = Vector3.Zero;
        if (_orbitEnabled) CaptureOrbitPose();
        else if (resized) TweenToTarget();    // a longer car needs a wider picture
    }

    public override void SetOrbitEnabled(bool enabled)
    {
        if (enabled == _orbitEnabled) return;
        _orbitEnabled = enabled;
        if (!enabled) return;
        _glide = null;
        sway.Clear();
        CaptureOrbitPose();
    }

    public override void FocusOn(Vector3 worldPoint)
    {
        if (_hasOrbitTarget) CloseInOn(worldPoint - _baseOrbitTarget, _orbitBounds.Extents.Length());
    }

    /// <summary>
    /// Only targets change here, so the camera eases back through FollowOrbit instead of jumping.
    /// </summary>
    public override void ReleaseFocus() =>
        (_sideLockCenter, _targetOffset, _targetDistance) = (null, Vector3.Zero, MathF.Max(minimumOrbitDistance, _maximumOrbitDistance));

    public void ResetOrbit()
    {
        _sideLockCenter = null;
        if (!_orbitEnabled) return;
        ApplyImmediate();
        _offset = Vector3.Zero;
        CaptureOrbitPose();
    }

    void CaptureOrbitPose()
    {
        // With no car, it circles a point straight ahead, three least distances away: 3.3 for a
        // minimum of 1.1.
        if (!_hasOrbitTarget) _baseOrbitTarget = Node.Position + Node.Forward * 3f * minimumOrbitDistance;
        Vector3 toCamera = Node.Position - OrbitTarget;
        if (toCamera.Length() < LeastOffset) toCamera = -Node.Forward * minimumOrbitDistance;
        // All four start equal so that nothing eases at first. This length also bounds zooming
        // out: captured at 5 with a multiplier of 1.15, the limit is 5.75.
        _distance = _targetDistance = _maximumOrbitDistance = _collisionDistance = toCamera.Length();
        var (yaw, pitch) = OrbitAngles.Of(toCamera);
        _angles = _targetAngles = new OrbitAngles(yaw, ClampPitch(pitch));
        (_targetOffset, _orbitBaseFov, _posed) = (_offset, TargetPoint?.FieldOfView ?? CurrentShot.FieldOfView, true);
        // Takes over the widening the shot already has, so the lens does not jump: a shot at 68
        // over a base of 60 starts with 8.
        _widening = Maths.Clamp(CurrentShot.FieldOfView - _orbitBaseFov, 0f, MostWidening);
        _keepsCarWhole = ShowsWholeCar(toCamera, _orbitBaseFov);
        ApplyOrbitPose();
    }

    void FollowOrbit()
    {
        float share = FollowShare;
        _angles = _angles.Towards(_targetAngles, share);
        (_distance, _offset) = (Maths.Lerp(_distance, _targetDistance, share), Vector3.Lerp(_offset, _targetOffset, share));
        ApplyOrbitPose();
        OrbitPoseUpdated.Raise();
    }

    void ApplyOrbitPose()
    {
        float free = ResolveObstructedDistance(OrbitTarget, _angles.Direction);
        float relaxed = Smooth.Towards(_collisionDistance, free, MathF.Max(collisionRelaxSharpness, 1f), Time.UnscaledFrame);
        // The smaller one wins. If a wall cuts 5 to 3, free is 3 and holds at once; when it
        // clears, relaxed climbs back gradually.
        _collisionDistance = MathF.Min(free, relaxed);
        float actual = LookFrom(OrbitTarget + Vector3.Up * orbitHeightOffset, _angles.Direction, _collisionDistance);
        // 0 at the wanted distance, 1 at the least: wanting 5 with a minimum of 1.1, standing at
        // 3.05 gives 0.5.
        float pushedIn = Maths.InverseLerp(_distance, minimumOrbitDistance, actual);
        float boost = closeFieldOfViewBoost * Maths.SmoothStep(pushedIn);
        Eye?.fieldOfView = _orbitBaseFov + MathF.Max(boost, WidenForCar(actual));
        AdoptCurrentPose();
    }

    float WidenForCar(float actual)
    {
        float wanted = OrbitWidening(_angles.Direction * actual, _orbitBaseFov);
        return _widening = Smooth.Towards(_widening, wanted, MathF.Max(collisionRelaxSharpness, 1f), Time.UnscaledFrame);
    }

    /// <summary>
    /// Beyond the limit it gives 0, where OrbitWidening would clamp: composed at 60, a need of 75
    /// gives 15, but 85 gives 0.
    /// </summary>
    float WideningFor(Vector3 toCamera, float composed) =>
        _hasOrbitTarget && WholeCarFieldOfView(toCamera) - composed is > 0f and <= MostWidening and var needed ? needed : 0f;
}
