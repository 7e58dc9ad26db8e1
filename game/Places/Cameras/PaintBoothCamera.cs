namespace Vantor.Places;

/// <summary>Circles the car in the paint booth, glides in on a picked spot, and can take over from the garage's camera.</summary>
public sealed class PaintBoothCamera : CarOrbitCamera
{
    const float GlideEndOffset = 0.01f, GlideEndDistance = 0.02f, EaseSeconds = 0.45f, GatherSeconds = 0.2f;

    [Authored] public float orbitDistance = 6.64f, fieldOfView = 82.5f, startingYaw = 50f, startingPitch = 9f;
    [Authored] public float pickerLift = 0.45f, focusSharpness = 5f;

    /// <summary>How far below the car the camera looks while a tall list stands over the lower half of the screen.</summary>
    [Authored] float listDrop = 1.6f;

    float _activeFieldOfView, _lift, _drop, _activeDrop;

    /// <summary>The share of its speed that a swing to another side has gathered. A hand is followed at once.</summary>
    float _gathered = 1f;
    bool _focusGliding;
    (Vector3 Position, Quaternion Rotation) _held;
    (OrbitAngles Angles, Quaternion Frame, float Distance, float FieldOfView)? _wholeCar;

    /// <summary>The shot that the camera is still on its way from.</summary>
    (Vector3 Position, Quaternion Rotation, float FieldOfView, float Seconds)? _easing;

    // Pins and wide wings hang at the car's ends, so it needs more room than in the garage.
    public PaintBoothCamera() => (orbitHeightOffset, minimumPitch, maximumPitch, _frameMargin) = (-0.15f, -8f, 28f, 1.12f);

    /// <summary>Turns a direction in view to where it would point if no list had tilted the camera.</summary>
    public Quaternion ListTilt { get; private set; } = Quaternion.Identity;

    /// <summary>From where the car is seen once the camera has caught up.</summary>
    public OrbitAngles SeenFrom
    {
        get => _targetAngles;
        set
        {
            // A swing that is cut short hands on its pace.
            _gathered *= Maths.Clamp01(WayTo(_targetAngles) / MathF.Max(WayTo(value), 0.01f));
            _targetAngles = value;
        }
    }

    protected override Vector3 RequestedFraming => _baseOrbitTarget + _targetOffset;

    Vector3 UsualOffset => Vector3.Up * orbitHeightOffset;

    /// <summary>The field of view, wide enough for a long car.</summary>
    float Lens => _activeFieldOfView + OrbitWidening(_orbitFrameRotation * _angles.Direction * _distance, _activeFieldOfView);

    public override void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds)
    {
        // The pivot lies between the axles, and some cars have a long boot.
        base.SetOrbitTarget(visibleBounds.Center.WithY(pivot.Y), visibleBounds);
        if (!_posed) SetAngles(startingYaw, startingPitch);
        ApplyOrbitPose();
    }

    public override void SetOrbitEnabled(bool enabled)
    {
        if (enabled == _orbitEnabled) return;
        _orbitEnabled = enabled;
        if (enabled && sway.IsActive && _hasOrbitTarget) OrbitFromTransform();
        HoldCurrentPose();
        if (!enabled) return;
        if (!_posed) SetAngles(startingYaw, startingPitch);
        ApplyOrbitPose();
    }

    public override void ZoomAt(Vector2 screenPoint, float pinchDelta, Vector2 panDelta, Camera? camera)
    {
        if (_orbitEnabled && camera.IsAlive()) _focusGliding = false;
        base.ZoomAt(screenPoint, pinchDelta, panDelta, camera);
    }

    public override void FocusOn(Vector3 worldPoint)
    {
        if (!_hasOrbitTarget) return;
        _focusGliding = true;
        CloseInOn(worldPoint - _baseOrbitTarget + UsualOffset, _orbitBounds.Extents.Length() + MathF.Abs(orbitHeightOffset));
    }

    public override void ReleaseFocus()
    {
        (_sideLockCenter, _focusGliding) = (null, true);
        (_targetDistance, _targetOffset) = (MathF.Max(_maximumOrbitDistance, LeastOffset), UsualOffset);
    }

    /// <summary>Swings over to look from the side that a direction points to.</summary>
    public void AimFrom(Vector3 worldDirection, float pitch)
    {
        _sideLockCenter = null;
        SeenFrom = new(HeadingInFrame(worldDirection, leastLength: 0.01f) ?? _targetAngles.Yaw, ClampPitch(pitch));
    }

    /// <summary>Keeps what is framed clear of the colour picker while that is up. What is in the picture now stays where it is.</summary>
    public void SetPickerLift(bool raised)
    {
        float lift = raised ? pickerLift : 0f;
        _offset += Vector3.Up * (_lift - lift);
        _targetOffset += Vector3.Up * (_lift - lift);
        _lift = lift;
    }

    /// <summary>Tilts until the car stands above a tall list.</summary>
    public void MakeRoomForList(bool shown) => _drop = shown ? listDrop : 0f;

    /// <summary>Remembers how the whole car is seen, before a shot of one part of it.</summary>
    public void KeepWholeCar()
    {
        if (!_orbitEnabled) return;
        _wholeCar = (_targetAngles, _orbitFrameRotation, _maximumOrbitDistance, _activeFieldOfView);
        EaseFromHere();
    }

    public void ReturnToWholeCar()
    {
        if (_wholeCar is not var (seenFrom, frame, away, lens)) return;
        (_wholeCar, _keepsCarWhole) = (null, true);
        EaseFromHere();
        _angles = seenFrom;
        _targetAngles = seenFrom;
        _orbitFrameRotation = frame;
        _activeFieldOfView = lens;
        _distance = _targetDistance = _maximumOrbitDistance = away;
        _offset = _targetOffset = UsualOffset;
        ApplyOrbitPose();
    }

    public void ResetOrbit()
    {
        (_sideLockCenter, _focusGliding, _wholeCar) = (null, false, null);
        _easing = null;
        _drop = _activeDrop = 0f;
        SetRelativeAngles(startingYaw, startingPitch, Quaternion.Identity);
    }

    public void SetRelativeAngles(float yaw, float pitch, Quaternion carRotation)
    {
        _orbitFrameRotation = carRotation;
        ResetFraming();
        SetAngles(yaw, pitch);
        ApplyOrbitPose();
    }

    public void SetRelativePose(Vector3 localPosition, Quaternion localRotation, float shotFieldOfView, Node? carFrame)
    {
        if (!carFrame.IsAlive()) return;
        Node.SetPose(carFrame.PointToWorld(localPosition), carFrame.Rotation * localRotation);
        HoldCurrentPose();
        (_activeFieldOfView, _orbitFrameRotation) = (shotFieldOfView, carFrame.Rotation);
        Eye?.fieldOfView = shotFieldOfView;
        OrbitFromTransform();
        // A car that fills the picture needs all of it, and stands in its middle.
        if (Lens > _activeFieldOfView) _offset = _targetOffset = Vector3.Up * _offset.Y;
    }

    protected override void OnCreate()
    {
        if (!_posed) ResetFraming();
        HoldCurrentPose();
    }

    protected override void OnEnable() => ApplyOrbitPose();

    protected override void OnLateFrame()
    {
        if (_orbitEnabled) FollowOrbit();
        else if (sway.Tick(Time.UnscaledFrame) || _easing != null)
        {
            sway.Compose(_held.Position, _held.Rotation, _baseOrbitTarget, out Vector3 position, out Quaternion rotation);
            Node.SetPose(AboveFloor(position), rotation);
        }
        Ease();
    }

    void EaseFromHere() => _easing = (Node.Position, Node.Rotation, Eye?.fieldOfView ?? _activeFieldOfView, 0f);

    void Ease()
    {
        if (_easing is not var (position, rotation, lens, seconds)) return;
        seconds += Time.UnscaledFrame;
        float share = Easing.InOutSine(seconds / EaseSeconds);
        Node.SetPose(Vector3.Lerp(position, Node.Position, share), Turn.Slerp(rotation, Node.Rotation, share));
        Eye?.fieldOfView = Maths.Lerp(lens, Lens, share);
        _easing = seconds < EaseSeconds ? (position, rotation, lens, seconds) : null;
    }

    float WayTo(OrbitAngles angles) => Vector3.Distance(_angles.Direction, angles.Direction);

    void FollowOrbit()
    {
        _gathered = Maths.MoveTowards(_gathered, 1f, Time.UnscaledFrame / GatherSeconds);
        float share = FollowShare * _gathered;
        float glide = _focusGliding ? Smooth.Factor(MathF.Max(focusSharpness, 1f), Time.UnscaledFrame) * _gathered : share;
        _angles = _angles.Towards(_targetAngles, share);
        _activeDrop = Maths.Lerp(_activeDrop, _drop, share);
        (_distance, _offset) = (Maths.Lerp(_distance, _targetDistance, glide), Vector3.Lerp(_offset, _targetOffset, glide));
        if (Vector3.Distance(_offset, _targetOffset) < GlideEndOffset && MathF.Abs(_distance - _targetDistance) < GlideEndDistance)
            _focusGliding = false;
        ApplyOrbitPose();
    }

    void ResetFraming()
    {
        (_activeFieldOfView, _keepsCarWhole) = (fieldOfView, true);
        _distance = _targetDistance = _maximumOrbitDistance = MathF.Max(orbitDistance, LeastOffset);
        _offset = _targetOffset = UsualOffset;
    }

    void SetAngles(float yaw, float pitch)
    {
        _angles = _targetAngles = new OrbitAngles(yaw, ClampPitch(pitch));
        _posed = true;
    }

    void HoldCurrentPose()
    {
        sway.Clear();
        _held = (Node.Position, Node.Rotation);
    }

    void ApplyOrbitPose()
    {
        if (!_posed || !_hasOrbitTarget) return;
        Vector3 framed = _baseOrbitTarget + _offset + Vector3.Up * _lift, direction = _orbitFrameRotation * _angles.Direction;
        LookFrom(framed, direction, ResolveObstructedDistance(framed, direction));
        Quaternion level = Node.Rotation;
        Node.Rotation = Turn.Look(framed + Vector3.Down * _activeDrop - Node.Position);
        ListTilt = level * Node.Rotation.Inverted();
        Eye?.fieldOfView = Lens;
        if (!_orbitEnabled) HoldCurrentPose();
    }

    /// <summary>Goes on from where the camera stands, round the point of its line of sight that is nearest the car.</summary>
    void OrbitFromTransform()
    {
        _focusGliding = false;
        float depth = Vector3.Dot(Node.Forward, _baseOrbitTarget - Node.Position);
        Vector3 framed = depth > LeastOffset ? Node.Position + Node.Forward * depth : _baseOrbitTarget + UsualOffset;
        _offset = _targetOffset = framed - _baseOrbitTarget - Vector3.Up * _lift;
        Vector3 toCamera = _orbitFrameRotation.Inverted() * (Node.Position - framed);
        if (toCamera.Length() < LeastOffset) return;
        _distance = _targetDistance = _maximumOrbitDistance = toCamera.Length();
        _angles = _targetAngles = OrbitAngles.Of(toCamera);
        _keepsCarWhole = ShowsWholeCar(Node.Position - framed, _activeFieldOfView);
        _posed = true;
    }
}
