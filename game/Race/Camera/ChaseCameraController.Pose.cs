namespace Vantor.Race;

public sealed partial class ChaseCameraController
{
    public static readonly Vector3 BaseOffset = new(0f, 2.5f, -6.5f), FrontFallbackLocalOffset = new(0f, 1.05f, 3.2f);

    // Metres.
    public const float FrontHeightAboveHeadlights = 0.8f, FrontDistanceBehindHeadlights = 1.2f;
    const float LookAtHeightOffset = 0.55f;
    const float SpeedDollyIn = 0.85f, SpeedDollyLower = 0.75f, GLateralSwayMeters = 0.28f, GBrakeDropMeters = 0.12f;

    /// <summary>How far the lens may swing out beside a car that rubs along the rail: about halfway to it.</summary>
    const float LeastSwing = 0.5f;

    /// <summary>From the headlights of a truck, which has a framing of its own and no bonnet: where the lens of others is, it has its cabin.</summary>
    static readonly Vector3 BeforeTrucksWindscreen = new(0f, 0.5f, 0.1f);

    /// <summary>Metres before the lens: a wide view from the bonnet would else look through the bonnet's near end.</summary>
    const float BonnetNear = 0.18f;

    // Degrees.
    const float GLateralRollDegrees = 1.3f, GBrakePitchDegrees = 1.6f, GThrustPitchDegrees = 0.45f;
    internal const float BaseFOV = 90f;
    const float MinGameplayFOV = 81f, MaxGameplayFOV = 128f, SpeedFovGain = 20f, DriftFovBoost = 3f, IgnitionFov = 8f;

    // Seconds.
    const float FovAttackSmoothTime = 0.16f, FovReleaseSmoothTime = 0.85f, LiftFovSmoothTime = 0.34f, DriftFovSmoothTime = 0.35f;
    const float IgnitionFadeTime = 0.35f;

    const float LiftRisingRate = 0.05f;
    const int StrongestBoostColour = 3;

    Damped currentDriftFovBoost;
    float fovVelocity, ignitionKick, appliedNitroIgnitionFov;

    /// <summary>Another's car is watched from behind, or nothing would be seen of how it drives.</summary>
    internal bool OnBonnet => view == CameraView.Front && (orchestrator == null || car == orchestrator.PlayerCar);

    /// <summary>Speed widens the view from the bonnet. Without this, ever more of the bonnet would rise into the picture.</summary>
    float BonnetDrop => MathF.Max(0f, 0.3f - 0.325f / MathF.Tan(cam.fieldOfView / 2f * Maths.Deg2Rad));

    Vector3 ContextBaseOffset
    {
        get
        {
            float scale = ContextDistanceScale is > 0.5f and < 2f ? ContextDistanceScale : 1f;
            return new Vector3(BaseOffset.X, BaseOffset.Y * scale + Maths.Clamp(ContextHeightOffset, -1f, 1f), BaseOffset.Z * scale);
        }
    }

    internal void PlaceCamera()
    {
        if (OnBonnet) PlaceOnBonnet();
        else PlaceBehind();
    }

    internal void PlaceBehind()
    {
        cam.drop = PictureDrop;
        float gain = GForceGain, sideways = gForce.X * gain;
        float braking = MathF.Max(0f, -gForce.Y) * gain, thrust = MathF.Max(0f, gForce.Y) * gain;
        Vector3 offset = ContextBaseOffset + new Vector3(
            -GLateralSwayMeters * sideways,
            -SpeedDollyLower * speedDolly01.Value - GBrakeDropMeters * braking,
            SpeedDollyIn * speedDolly01.Value + accelDollyMeters + nitroPushInMeters.Value);
        Vector3 forward = Target.Forward;
        Vector3 heading = Turn.AboutUp(turnLag - driftCamYaw.Value) * (forward.Flat.LengthSquared() > 1e-4f ? forward.Flat : forward).Normalized();
        Node.Position = Target.Position + Turn.Look(heading) * Turn.AboutRight(-slopePitch.Value) * offset;
        if (Car != null) Node.Position = KeepOverRoad(Node.Position);

        Vector3 sight = Target.Position + Vector3.Up * LookAtHeightOffset - Node.Position;
        Quaternion tilt = Turn.Euler(GBrakePitchDegrees * braking - GThrustPitchDegrees * thrust, 0f, GLateralRollDegrees * sideways);
        if (sight.LengthSquared() > 1e-4f) Node.Rotation = Turn.Look(sight) * tilt;
        Node.Rotation *= RoomForSpeaker(dip: 0f, driving: Car is { ActualSpeed: > 1f });
    }

    /// <summary>
    /// A slide swings the lens out towards the rails. It slows down before it gets there, since at a hard stop the picture would stand still
    /// and then whip round.
    /// </summary>
    Vector3 KeepOverRoad(Vector3 position)
    {
        if (!FindAcross(Target.Position, RenderDistanceAlongSpline, RoadSearchRadius, out _, out float car, out _)) return position;
        if (!FindAcross(position, RenderDistanceAlongSpline, RoadSearchRadius, out Vector3 right, out float lateral, out float distance))
            return position;
        float swing = lateral - car, side = Maths.Sign(swing);
        float room = MathF.Max(LeastSwing, LaneOfLens(distance, side) - side * car);
        return position + right * (Soften(swing, room) - swing);
    }

    /// <summary>Leaves small values as they are, and bends large ones so that they never pass the limit.</summary>
    static float Soften(float value, float limit)
    {
        float share = MathF.Abs(value) / limit;
        return value / MathF.Sqrt(MathF.Sqrt(1f + share * share * share * share));
    }

    void PlaceOnBonnet()
    {
        (cam.near, cam.drop) = (BonnetNear, BonnetDrop);
        Matrix4x4 bodyMotion = Matrix4x4.Identity;
        if (carVisuals.IsAlive() && carVisuals.TryGetBodyPoseDelta(out Matrix4x4 delta)) bodyMotion = delta;
        Quaternion mount = Quaternion.CreateFromRotationMatrix(bodyMotion) * Target.Rotation;
        Vector3 position = carVisuals.IsAlive() && carVisuals.TryGetHeadlightMidpoint(out Vector3 headlights)
            ? headlights + mount * (ContextDistanceScale == 1f
                ? new Vector3(0f, FrontHeightAboveHeadlights, -FrontDistanceBehindHeadlights)
                : BeforeTrucksWindscreen)
            : Vector3.Transform(Target.PointToWorld(FrontFallbackLocalOffset), bodyMotion);
        Node.SetPose(position, mount);
    }

    void ResetFieldOfView()
    {
        currentDriftFovBoost = default;
        fovVelocity = ignitionKick = appliedNitroIgnitionFov = 0f;
        cam.fieldOfView = BaseFOV + SpeedFovGain * speedDolly01.Value;
    }

    void UpdateFieldOfView(float dt)
    {
        if (Car == null)
        {
            (cam.fieldOfView, appliedNitroIgnitionFov) = (BaseFOV, 0f);
            return;
        }
        currentDriftFovBoost.Toward(DriftFovBoost * Car.DriftFactor, DriftFovSmoothTime, dt);
        float goal = Limit(BaseFOV + SpeedFovGain * speedDolly01.Value + accelFovOffset + currentDriftFovBoost.Value + currentNitroFov);

        // The ignition's kick rides on top of the smoothed view, so that it lands in one frame.
        float smoothed = cam.fieldOfView - appliedNitroIgnitionFov;
        float time = goal > smoothed ? FovAttackSmoothTime : lift01.Velocity > LiftRisingRate ? LiftFovSmoothTime : FovReleaseSmoothTime;
        smoothed = Smooth.Damp(smoothed, goal, ref fovVelocity, time, dt);
        // It fades evenly also when the burn is held back.
        ignitionKick = MathF.Max(IgnitionKick(), ignitionKick * MathF.Exp(-dt / IgnitionFadeTime));
        cam.fieldOfView = Limit(smoothed + ignitionKick);
        appliedNitroIgnitionFov = cam.fieldOfView - smoothed;

        static float Limit(float fov) => Maths.Clamp(fov, MinGameplayFOV, MaxGameplayFOV);
    }

    float IgnitionKick() => Car!.IsRunning && IsBoosting
        ? IgnitionFov * Math.Min(Car.Nitro.BoostColour, StrongestBoostColour) / StrongestBoostColour
            * MathF.Exp(-Car.Nitro.ActiveElapsedTime / IgnitionFadeTime)
        : 0f;
}
