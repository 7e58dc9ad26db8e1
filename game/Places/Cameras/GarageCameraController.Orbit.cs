namespace Vantor.Places;

// Circling the car. A wall pushes the camera in at once and widens its view; it backs out again slowly.
public sealed partial class GarageCameraController
{
    [Authored] public float collisionRelaxSharpness = 6f, closeFieldOfViewBoost = 16f;

    /// <summary>How much wider a view may become so that a long car stays whole. One that would need more is meant for a part of it.</summary>
    const float MostWidening = 20f, FrameMargin = 1.06f;

    float _collisionDistance, _orbitBaseFov;
    float _widening;
    bool _keepsCarWhole;

    /// <summary>After each frame of orbiting, once the camera stands.</summary>
    public event Action OrbitPoseUpdated;

    protected override Vector3 RequestedFraming => _baseOrbitTarget + _targetOffset + Vector3.Up * orbitHeightOffset;

    Vector3 OrbitTarget => _baseOrbitTarget + _offset;

    public override void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds)
    {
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
        if (!_hasOrbitTarget) _baseOrbitTarget = Node.Position + Node.Forward * 3f * minimumOrbitDistance;
        Vector3 toCamera = Node.Position - OrbitTarget;
        if (toCamera.Length() < LeastOffset) toCamera = -Node.Forward * minimumOrbitDistance;
        _distance = _targetDistance = _maximumOrbitDistance = _collisionDistance = toCamera.Length();
        var (yaw, pitch) = OrbitAngles.Of(toCamera);
        _angles = _targetAngles = new OrbitAngles(yaw, ClampPitch(pitch));
        (_targetOffset, _orbitBaseFov, _posed) = (_offset, TargetPoint?.FieldOfView ?? CurrentShot.FieldOfView, true);
        _widening = Maths.Clamp(CurrentShot.FieldOfView - _orbitBaseFov, 0f, MostWidening);
        _keepsCarWhole = _hasOrbitTarget && WholeCarFieldOfView(toCamera) <= _orbitBaseFov + MostWidening;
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
        _collisionDistance = MathF.Min(free, relaxed);
        float actual = LookFrom(OrbitTarget + Vector3.Up * orbitHeightOffset, _angles.Direction, _collisionDistance);
        float pushedIn = Maths.InverseLerp(_distance, minimumOrbitDistance, actual);
        float boost = closeFieldOfViewBoost * Maths.SmoothStep(pushedIn);
        Eye?.fieldOfView = _orbitBaseFov + MathF.Max(boost, WidenForCar(actual));
        AdoptCurrentPose();
    }

    // Whoever zooms in wants to see a part of the car.
    float WidenForCar(float actual)
    {
        float zoomedOut = Maths.SmoothRamp(0.8f * _maximumOrbitDistance, _maximumOrbitDistance, _distance);
        float needed = _keepsCarWhole ? WholeCarFieldOfView(_angles.Direction * actual) - _orbitBaseFov : 0f;
        float wanted = zoomedOut * Maths.Clamp(needed, 0f, MostWidening);
        return _widening = Smooth.Towards(_widening, wanted, MathF.Max(collisionRelaxSharpness, 1f), Time.UnscaledFrame);
    }

    float WideningFor(Vector3 toCamera, float composed) =>
        _hasOrbitTarget && WholeCarFieldOfView(toCamera) - composed is > 0f and <= MostWidening and var needed ? needed : 0f;

    // Its corners are rounded, so the outermost points stand a little way in from them.
    float WholeCarFieldOfView(Vector3 toCamera)
    {
        Vector3 towards = toCamera.Flat.Normalized(), half = _orbitBounds.Extents * new Vector3(0.6f, 1f, 1f);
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
