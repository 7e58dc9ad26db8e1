namespace Vantor.Places;

/// <summary>Circles the car in the paint booth, glides in on a picked spot, and can take over from the garage's camera.</summary>
public sealed class PaintBoothCamera : CarOrbitCamera
{
    const float GlideEndOffset = 0.01f, GlideEndDistance = 0.02f;

    [Authored] public float orbitDistance = 6.64f, fieldOfView = 82.5f, startingYaw = 50f, startingPitch = 9f;
    [Authored] public float pickerLift = 0.45f, focusSharpness = 5f;

    /// <summary>How far below the car the camera looks while a tall list stands over the lower half of the screen.</summary>
    [Authored] float listDrop = 1.6f;

    float activeFieldOfView, lift, activeLift, drop, activeDrop;
    bool focusGliding;
    (Vector3 Position, Quaternion Rotation) held;
    (OrbitAngles Angles, Quaternion Frame, float Distance, float FieldOfView)? wholeCar;

    public PaintBoothCamera() => (orbitHeightOffset, minimumPitch, maximumPitch) = (-0.15f, -8f, 28f);

    /// <summary>Turns a direction in view to where it would point if no list had tilted the camera.</summary>
    public Quaternion ListTilt { get; private set; } = Quaternion.Identity;

    protected override Vector3 RequestedFraming => baseOrbitTarget + targetOffset;

    Vector3 UsualOffset => Vector3.Up * orbitHeightOffset;

    public override void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds)
    {
        base.SetOrbitTarget(pivot, visibleBounds);
        if (!posed) SetAngles(startingYaw, startingPitch);
        ApplyOrbitPose();
    }

    public override void SetOrbitEnabled(bool enabled)
    {
        if (enabled == orbitEnabled) return;
        orbitEnabled = enabled;
        if (enabled && sway.IsActive && hasOrbitTarget) OrbitFromTransform();
        HoldCurrentPose();
        if (!enabled) return;
        if (!posed) SetAngles(startingYaw, startingPitch);
        ApplyOrbitPose();
    }

    public override void ZoomAt(Vector2 screenPoint, float pinchDelta, Vector2 panDelta, Camera camera)
    {
        if (orbitEnabled && camera.IsAlive()) focusGliding = false;
        base.ZoomAt(screenPoint, pinchDelta, panDelta, camera);
    }

    public override void FocusOn(Vector3 worldPoint)
    {
        if (!hasOrbitTarget) return;
        focusGliding = true;
        CloseInOn(worldPoint - baseOrbitTarget + UsualOffset, orbitBounds.Extents.Length() + MathF.Abs(orbitHeightOffset));
    }

    public override void ReleaseFocus()
    {
        (sideLockCenter, focusGliding) = (null, true);
        (targetDistance, targetOffset) = (MathF.Max(maximumOrbitDistance, LeastOffset), UsualOffset);
    }

    /// <summary>Swings over to look from the side that a direction points to.</summary>
    public void AimFrom(Vector3 worldDirection, float pitch)
    {
        sideLockCenter = null;
        targetAngles = new(HeadingInFrame(worldDirection, leastLength: 0.01f) ?? targetAngles.Yaw, ClampPitch(pitch));
    }

    /// <summary>Frames a higher point while the colour picker is up.</summary>
    public void SetPickerLift(bool raised) => lift = raised ? pickerLift : 0f;

    /// <summary>Tilts until the car stands above a tall list.</summary>
    public void MakeRoomForList(bool shown) => drop = shown ? listDrop : 0f;

    /// <summary>Remembers how the whole car is seen, before a shot of one part of it.</summary>
    public void KeepWholeCar()
    {
        if (orbitEnabled) wholeCar = (targetAngles, orbitFrame, maximumOrbitDistance, activeFieldOfView);
    }

    public void ReturnToWholeCar()
    {
        if (wholeCar is not var (seenFrom, frame, away, lens)) return;
        (wholeCar, angles, targetAngles, orbitFrame, activeFieldOfView) = (null, seenFrom, seenFrom, frame, lens);
        distance = targetDistance = maximumOrbitDistance = away;
        offset = targetOffset = UsualOffset;
        ApplyOrbitPose();
    }

    public void ResetOrbit()
    {
        (sideLockCenter, focusGliding, wholeCar) = (null, false, null);
        drop = activeDrop = 0f;
        SetRelativeAngles(startingYaw, startingPitch, Quaternion.Identity);
    }

    public void SetRelativeAngles(float yaw, float pitch, Quaternion carRotation)
    {
        orbitFrame = carRotation;
        ResetFraming();
        SetAngles(yaw, pitch);
        ApplyOrbitPose();
    }

    public void SetRelativePose(Vector3 localPosition, Quaternion localRotation, float shotFieldOfView, Node carFrame)
    {
        if (!carFrame.IsAlive()) return;
        Node.SetPose(carFrame.PointToWorld(localPosition), carFrame.Rotation * localRotation);
        HoldCurrentPose();
        (activeFieldOfView, orbitFrame) = (shotFieldOfView, carFrame.Rotation);
        Eye?.fieldOfView = shotFieldOfView;
        OrbitFromTransform();
    }

    protected override void OnCreate()
    {
        if (!posed) ResetFraming();
        HoldCurrentPose();
    }

    protected override void OnEnable() => ApplyOrbitPose();

    protected override void OnLateFrame()
    {
        if (orbitEnabled)
        {
            FollowOrbit();
            return;
        }
        if (!sway.Tick(Time.UnscaledFrame)) return;
        sway.Compose(held.Position, held.Rotation, baseOrbitTarget, out Vector3 position, out Quaternion rotation);
        Node.SetPose(AboveFloor(position), rotation);
    }

    void FollowOrbit()
    {
        float share = FollowShare, glide = focusGliding ? Smooth.Factor(MathF.Max(focusSharpness, 1f), Time.UnscaledFrame) : share;
        (angles, activeLift) = (angles.Towards(targetAngles, share), Maths.Lerp(activeLift, lift, share));
        activeDrop = Maths.Lerp(activeDrop, drop, share);
        (distance, offset) = (Maths.Lerp(distance, targetDistance, glide), Vector3.Lerp(offset, targetOffset, glide));
        if (Vector3.Distance(offset, targetOffset) < GlideEndOffset && MathF.Abs(distance - targetDistance) < GlideEndDistance)
            focusGliding = false;
        ApplyOrbitPose();
    }

    void ResetFraming()
    {
        activeFieldOfView = fieldOfView;
        distance = targetDistance = maximumOrbitDistance = MathF.Max(orbitDistance, LeastOffset);
        offset = targetOffset = UsualOffset;
    }

    void SetAngles(float yaw, float pitch)
    {
        angles = targetAngles = new OrbitAngles(yaw, ClampPitch(pitch));
        posed = true;
    }

    void HoldCurrentPose()
    {
        sway.Clear();
        held = (Node.Position, Node.Rotation);
    }

    void ApplyOrbitPose()
    {
        if (!posed || !hasOrbitTarget) return;
        Vector3 framed = baseOrbitTarget + offset + Vector3.Up * activeLift, direction = orbitFrame * angles.Direction;
        LookFrom(framed, direction, ResolveObstructedDistance(framed, direction));
        Quaternion level = Node.Rotation;
        Node.Rotation = Turn.Look(framed + Vector3.Down * activeDrop - Node.Position);
        ListTilt = level * Node.Rotation.Inverted();
        Eye?.fieldOfView = activeFieldOfView;
        if (!orbitEnabled) HoldCurrentPose();
    }

    /// <summary>Goes on from where the camera stands, round the point of its line of sight that is nearest the car.</summary>
    void OrbitFromTransform()
    {
        focusGliding = false;
        float depth = Vector3.Dot(Node.Forward, baseOrbitTarget - Node.Position);
        Vector3 framed = depth > LeastOffset ? Node.Position + Node.Forward * depth : baseOrbitTarget + UsualOffset;
        offset = targetOffset = framed - baseOrbitTarget;
        Vector3 toCamera = orbitFrame.Inverted() * (Node.Position - framed);
        if (toCamera.Length() < LeastOffset) return;
        distance = targetDistance = maximumOrbitDistance = toCamera.Length();
        angles = targetAngles = OrbitAngles.Of(toCamera);
        posed = true;
    }
}
