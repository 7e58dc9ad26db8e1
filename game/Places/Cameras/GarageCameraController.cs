namespace Vantor.Places;

/// <summary>The garage's camera. It eases from one composed shot to the next, or lets the player circle the car.</summary>
public sealed partial class GarageCameraController : CarOrbitCamera
{
    const float UsualFieldOfView = 60f;

    readonly record struct Shot(Vector3 Position, Quaternion Rotation, float FieldOfView);

    // One that the next cuts short goes on beneath it, so that the camera never stops dead on its way. It is as wide as the car of its time needs.
    sealed record Glide(Shot From, CameraPoint To, float FieldOfView)
    {
        public Glide? Beneath { get; set; }
        public float Seconds { get; set; }
    }

    [Authored] public float transitionDuration = 0.45f;
    [Authored] public bool holdActivePoint = true;

    CameraPoint? _activePoint;
    Shot _basePose;
    (Vector3 Position, Quaternion Rotation) _composed;
    Glide? _glide;
    bool _baseDirty;

    public GarageCameraController() => (orbitHeightOffset, minimumPitch, maximumPitch) = (-1f, -12f, 72f);

    public float TransitionDuration => MathF.Max(transitionDuration, 0f);

    Shot CurrentShot => new(Node.Position, Node.Rotation, Eye?.fieldOfView ?? UsualFieldOfView);
    CameraPoint TargetPoint => _activePoint ?? DefaultPoint;

    /// <summary>As it was composed, but wide enough for a long car.</summary>
    Shot? WantedShot => ShotOf(TargetPoint) is { } shot
        ? shot with { FieldOfView = shot.FieldOfView + WideningFor(shot.Position - _baseOrbitTarget, shot.FieldOfView) }
        : null;

    /// <summary>A key without a shot of its own shows the default one.</summary>
    public void SetViewAngle(string? viewKey, bool immediate)
    {
        sway.ReturnHome();
        _activePoint = ResolvePoint(viewKey);
        if (immediate) ApplyImmediate();
        else TweenToTarget();
    }

    public void ClearSway()
    {
        sway.Clear();
        _baseDirty = true;
    }

    public void SetBasePose(Vector3 position, Quaternion rotation) =>
        SetBase(CurrentShot with { Position = position, Rotation = rotation });

    /// <summary>From where a view sees the car, for a camera that is to take over.</summary>
    public bool TryGetRelativeViewAngles(string viewKey, Quaternion carRotation, out float yaw, out float pitch)
    {
        Vector3 fromCar = (ResolvePoint(viewKey) ?? DefaultPoint)?.Position - OrbitTarget ?? Vector3.Zero;
        bool found = fromCar.Length() >= LeastOffset;
        (yaw, pitch) = found ? OrbitAngles.Of(carRotation.Inverted() * fromCar) : default;
        return found;
    }

    public bool TryGetRelativeViewPose(
        string viewKey, Node carFrame, out Vector3 localPosition, out Quaternion localRotation, out float fieldOfView) =>
        TryRelate(ShotOf(ResolvePoint(viewKey) ?? DefaultPoint), carFrame, out localPosition, out localRotation, out fieldOfView);

    public bool TryGetCurrentRelativePose(Node carFrame, out Vector3 localPosition, out Quaternion localRotation, out float fieldOfView) =>
        TryRelate(CurrentShot, carFrame, out localPosition, out localRotation, out fieldOfView);

    protected override void OnCreate() => AdoptCurrentPose();

    protected override void OnEnable() => ApplyImmediate();

    protected override void OnDisable() => _glide = null;

    protected override void OnLateFrame()
    {
        if (_orbitEnabled && _posed)
        {
            FollowOrbit();
            return;
        }
        AdoptExternalPose();
        if (_glide != null) FollowGlide();
        else if (holdActivePoint && WantedShot is { } shot) SetBase(shot);
        if (sway.Tick(Time.UnscaledFrame) || _baseDirty) ApplyComposedPose();
    }

    static Shot? ShotOf(CameraPoint point) => point.IsAlive() ? new Shot(point.Position, point.Rotation, point.FieldOfView) : null;

    static bool TryRelate(Shot? shot, Node frame, out Vector3 position, out Quaternion rotation, out float fieldOfView)
    {
        (position, rotation, fieldOfView) = (Vector3.Zero, Quaternion.Identity, UsualFieldOfView);
        if (shot is not { } seen || !frame.IsAlive()) return false;
        (position, rotation) = (frame.PointToLocal(seen.Position), frame.Rotation.Inverted() * seen.Rotation);
        fieldOfView = seen.FieldOfView;
        return true;
    }

    void ApplyImmediate()
    {
        _glide = null;
        if (WantedShot is not { } shot) return;
        sway.Clear();
        SetBase(shot);
        ApplyComposedPose();
    }

    void TweenToTarget()
    {
        if (WantedShot is not { } wanted) return;
        if (AdoptExternalPose()) _glide = null;
        _glide = new Glide(_basePose with { FieldOfView = CurrentShot.FieldOfView }, TargetPoint, wanted.FieldOfView) { Beneath = _glide };
    }

    void FollowGlide()
    {
        SetBase(Step(_glide!));
        if (_glide!.Seconds >= TransitionDuration) _glide = null;
    }

    // The shot is read at every step, since it may ride on a car that is still moving.
    Shot Step(Glide glide)
    {
        glide.Seconds += Time.UnscaledFrame;
        Shot from = glide.Beneath != null ? Step(glide.Beneath) : glide.From;
        if (ShotOf(glide.To) is not { } shot) return from;
        bool ends = glide.Seconds >= TransitionDuration;
        if (ends) glide.Beneath = null;
        float share = ends ? 1f : Easing.InOutSine(glide.Seconds / TransitionDuration);
        return new Shot(
            Vector3.Lerp(from.Position, shot.Position, share), Turn.Slerp(from.Rotation, shot.Rotation, share),
            Maths.Lerp(from.FieldOfView, glide.FieldOfView, share));
    }

    void SetBase(Shot shot)
    {
        (_basePose, _baseDirty) = (shot, true);
        Eye?.fieldOfView = shot.FieldOfView;
    }

    /// <summary>Goes on from wherever somebody else has put the camera.</summary>
    bool AdoptExternalPose()
    {
        if (_composed == (Node.Position, Node.Rotation)) return false;
        sway.Clear();
        AdoptCurrentPose();
        return true;
    }

    void AdoptCurrentPose() => (_basePose, _composed, _baseDirty) = (CurrentShot, (Node.Position, Node.Rotation), false);

    void ApplyComposedPose()
    {
        sway.Compose(_basePose.Position, _basePose.Rotation, OrbitTarget, out Vector3 position, out Quaternion rotation);
        Node.SetPose(position, rotation);
        (_composed, _baseDirty) = ((Node.Position, Node.Rotation), false);
    }
}
