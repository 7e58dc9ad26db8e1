/*
 * Turns the steering input into a slide angle and uses it twice: to bend the path with a sideways
 * force and to turn the body with a yaw spring. UpdateCurvatureSlideSteering runs one time step in
 * a fixed order: travel direction and road frame, then steering limits, control angle, heading
 * influence and body angle, and last the forces. The steps hand results on through properties and
 * fields of the car, so one moved earlier would read values from the step before. SteeringForTurn
 * and GetSteeringInputForSlideAngle go the opposite way, from a wanted turn or angle to an input.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The handling. The thumb asks for a slide angle; that angle bends the path, and a larger one turns the body to show it.
public sealed partial class CarController_V2
{
    const float brakeRotationDegrees = 8f, steeringRate = 180f, minimumTravelYawTrackingSpeed = 1f;
    const float wetYawResponseMultiplier = 0.74f, wetYawDampingMultiplier = 0.7f;

    /// <summary>1 shows the plain slide angle, 1.2 a fifth more on the same line.</summary>
    [Authored] float bodySlideAngleMultiplier = 1.2f;

    /// <summary>
    /// Valid for measuring a turn only while hasPreviousTravelForward is set. The prediction
    /// snapshot also reads it as its first PreviousTravelYaw.
    /// </summary>
    Vector3 previousTravelForward;
    bool hasPreviousTravelForward;

    public float EffectiveSteeringInput { get; private set; }

    /// <summary>The slide angle that the thumb asks for, in degrees.</summary>
    public float TargetControlSlideAngle { get; private set; }

    /// <summary>The same after the car's own lag; this one bends the path.</summary>
    public float TrajectoryControlSlideAngle { get; private set; }
    public float TargetBodySlideAngle { get; private set; }

    /// <summary>The share of the control angle by which the path is pulled round.</summary>
    public float TravelHeadingInfluence { get; private set; } = controlHeadingInfluence;
    public Vector3 DesiredControlForward { get; private set; }
    public Vector3 DesiredTravelForward { get; private set; }
    public float FrontWheelSteerAngle { get; private set; }
    public float ForwardSpeed { get; private set; }

    /// <summary>The speed across the road, to the right.</summary>
    public float LateralSpeed { get; private set; }
    public float AppliedGripAcceleration { get; private set; }

    /// <summary>Above 0, takes the place of the car's own greatest drift angle.</summary>
    public float DriftAngleCeilingOverride { get; set; }

    public float MaximumDriftAngle => DriftAngleCeilingOverride > 0f
        ? DriftAngleCeilingOverride
        : ArcadeHandlingMath.DriftCeiling(runtimeBuildProgress, PerformanceProfile.Drift.maximumDriftAngle);

    public float BodySlideAngleMultiplier => AuthoredBodyGain * CommitBodyGain(SlideCommitInput);
    public float SteerHeadingAngle => YawBetween(RoadOrBodyForward, FlattenDirection(DesiredTravelForward, BodyForward));

    float AuthoredBodyGain => Clamp(bodySlideAngleMultiplier, 0.5f, 1.6f);
    float TurningRate => Lerp(GripTurningRate, DriftTurningRate, DriftState01);

    public void SetDesiredSlideAngle(float desiredAngleDegrees) => SetSteeringInput(GetSteeringInputForSlideAngle(desiredAngleDegrees));

    /// <summary>The steering input that turns the path by so many rad/s, to the right if positive.</summary>
    public float SteeringForTurn(float turn)
    {
        // Undoes ApplySlideHeadingForce: that force over the speed is a turn of response times the
        // sine of the heading angle. With a response of 4, a turn of 2 rad/s needs a sine of 0.5,
        // so 30°. The clamp at 0.95 keeps Asin in range and stops near 72°. Counter-steer grip and
        // the force cap are left out, so the result is an estimate.
        float response = controlHeadingResponse * TurningRate * CorneringScale * EffectiveSurfaceGripMultiplier;
        float heading = MathF.Asin(ClampSigned(turn / response, 0.95f)) * Rad2Deg;
        // The path follows just a share of the control angle, and that angle is itself scaled by
        // the coach multiplier, so both are divided out. They hold the values of the latest
        // steering update.
        return GetSteeringInputForSlideAngle(heading / (TravelHeadingInfluence * MathF.Max(coachTurningMultiplier, 0.1f)));
    }

    /// <summary>The input whose shaped value reaches an angle on the scale of the steering limits.</summary>
    public float GetSteeringInputForSlideAngle(float desiredAngleDegrees)
    {
        const int Bisections = 14;
        // Capping the request at the limit of its side means that too large an angle asks for
        // nearly full input instead of failing.
        float side = Sign(desiredAngleDegrees), limit = LimitFor(side), wanted = MathF.Min(MathF.Abs(desiredAngleDegrees), limit);
        if (wanted <= 0.001f) return 0f;

        var shape = ShapeHere(side, ActualSpeed);
        float input = 0.5f, stride = 0.25f;
        // Halves the search range each time, which relies on the shape rising with the input. The
        // first test at 0.5 moves to 0.25 or 0.75, and after 14 rounds the input is within about
        // 0.00003.
        for (int i = 0; i < Bisections; i++, stride *= 0.5f) input += limit * shape.Apply(input) < wanted ? stride : -stride;
        return side * input;
    }

    /// <summary>The heading influence that a slide commitment would give here, before the car's turning rates.</summary>
    public float GetTravelHeadingInfluenceForSlideCommit(float normalizedInput, bool includeCornerRescue = false) =>
        controlHeadingInfluence * ArcadeHandlingMath.RescueLinePullFactor(
            normalizedInput, HeadingReduction(CornerStrengthAhead), includeCornerRescue ? CornerRescueGate01 : 0f, CornerRescueNeed01);

    public float CalculateCounterSteerGrip(float slipAngleDegrees) => CounterSteerGrip(slipAngleDegrees, SteeringInput);

    /// <summary>
    /// The bend speeds of the pace brake and the planned cornering of the speed profiles use this
    /// too, so a change here also moves where the car brakes.
    /// </summary>
    public float CalculateSharedLateralCapacity() => controlledCornerLateralAcceleration * CorneringScale * EffectiveSurfaceGripMultiplier;

    /// <summary>Where the nose would point without the share of the slide that is only show. The tyres push this way.</summary>
    public Vector3 GetControlBodyForward(Vector3 fallback)
    {
        // At a near standstill the velocity has no usable direction to normalise, so the fallback
        // decides.
        if (Rigidbody == null || PlanarVelocity.LengthSquared() < Square(standstillSpeed)) return FlattenDirection(fallback, BodyForward);
        return Turn.AboutUp(DriftAngle) * Vector3.Normalize(PlanarVelocity);
    }

    void UpdateCurvatureSlideSteering(float dt)
    {
        Vector3 velocity = PlanarVelocity;
        float speed = velocity.Length();
        // Below standstill speed the nose stands in for the direction of travel, which also avoids
        // a division by zero.
        Vector3 travel = CollisionHeldTravelForward(speed > standstillSpeed ? velocity / speed : BodyForward, speed, dt);
        // Call it once a step: it overwrites the stored travel direction, so a second call would
        // measure no turn.
        float travelYawSpeed = CalculateTravelYawSpeed(travel, speed, dt);

        ResolveRoadFrame(travel, out var roadForward);
        RoadPreferredForward = roadForward;
        // Frozen controls, a cinematic drive or a missing road sample clear the wrong-way tracking
        // altogether, so it starts afresh afterwards.
        if (road != null && HasRoadSample && !ControlsFrozen && !cinematicDriveActive) wrongWay.Follow(road, RoadDistance, LateralOffset);
        else wrongWay = default;
        UpdatePredictiveWallAvoidance(velocity, speed, dt);
        ReadRoadAhead(travel, speed, dt);
        UpdateSteeringLimits(speed, dt);

        UpdateTargetControlSlideAngle(speed);
        MeasurePathCurvature(velocity, speed, dt);
        UpdateCornerRescue(speed, dt);
        // Runs after the corner rescue update, because the influence includes the rescue gate and
        // need.
        UpdateHeadingInfluence();
        UpdateTurnInSnap(dt);
        UpdateArcadeHandlingMemory(dt);
        EvaluateSharedCornerState(speed);
        UpdateTargetBodySlideAngle(speed);

        ApplyVisualYaw(Turn.AboutUp(TargetBodySlideAngle) * travel, travelYawSpeed, speed);
        // Has to come before the heading force, which pushes towards the DesiredTravelForward set
        // here.
        AimTravel(travel, dt);
        ApplySlideHeadingForce(velocity, speed);
        ApplyAdaptiveCornerSpeedControl(velocity, speed, CornerStrengthAhead, dt);
    }

    float CalculateTravelYawSpeed(Vector3 travel, float speed, float dt)
    {
        bool moving = speed >= minimumTravelYawTrackingSpeed;
        // The first moving step after a stop gives 0, so a turn made while standing does not show
        // up as a sudden rate. Otherwise 5° in 0.02 s is about 4.4 rad/s.
        float rate = hasPreviousTravelForward && moving ? YawBetween(previousTravelForward, travel) * Deg2Rad / dt : 0f;
        previousTravelForward = travel;
        hasPreviousTravelForward = moving;
        return ClampSigned(rate, maximumTrackedTravelYawSpeed);
    }

    InputShape ShapeHere(float side, float speed) =>
        ShapeFor(side, CornerStrengthAhead, speed, UpcomingCurvature, SteeringLookAheadDistance, LimitFor(side));

    void UpdateTargetControlSlideAngle(float speed)
    {
        var steering = PerformanceProfile.Steering;
        float input = ClampSigned(SteeringInput * steering.steeringSensitivity);
        EffectiveSteeringInput = ShapeHere(input, speed).Apply(input);
        // Set, like the brake bias below, before ControlAngleFor is called, which reads both.
        coachTurningMultiplier = TurningRate * RotationScale * EffectiveSurfaceGripMultiplier
            * BalanceScale(steering.understeerBias, steering.oversteerBias, DriftState01);
        // Braking in a turn adds angle towards the steering side: half brake with a
        // brakingRotation of 1 gives 4°.
        coachBrakeRotationBias = Sign(input) * EffectiveBrakeInput * PerformanceProfile.Braking.brakingRotation * brakeRotationDegrees;
        TargetControlSlideAngle = ControlAngleFor(EffectiveSteeringInput);
    }

    /// <summary>
    /// The sign of the input picks the side's limit. With no brake bias, a multiplier of 1.1, a
    /// limit of 30° and a shaped input of 0.5 give 16.5°.
    /// </summary>
    float ControlAngleFor(float shapedInput) =>
        ClampSigned(coachBrakeRotationBias + coachTurningMultiplier * LimitFor(shapedInput) * shapedInput, MaximumDriftAngle);

    void UpdateHeadingInfluence() => TravelHeadingInfluence = HeadingInfluenceAt(SlideCommitInput);

    float HeadingInfluenceAt(float commit) => Clamp(
        GetTravelHeadingInfluenceForSlideCommit(commit, includeCornerRescue: true) * TurningRate * RotationScale,
        minimumHeadingInfluence, maximumHeadingInfluence);

    void UpdateTargetBodySlideAngle(float speed)
    {
        // Understeer holds the nose back, but less as the drift builds and not at all in a full
        // drift. Without understeer, drift or speed fade, 20° at a multiplier of 1.2 shows as 24°.
        float angle = TargetControlSlideAngle * BodySlideAngleMultiplier * Lerp(1f, PerformanceProfile.Drift.driftAngleGain, DriftState01)
            * CalculateBodySlideSpeedFade(speed) * (1f - ArcadeHandlingMath.UndersteerBodyYawLoss * Understeer01 * (1f - DriftState01));
        float widest = bodyAngleHeadroom * BuiltCornerCeiling * CommitBodyGain(SlideCommitInput);
        TargetBodySlideAngle = ClampSigned(angle, MathF.Min(widest, MaximumDriftAngle));
    }

    void ApplyVisualYaw(Vector3 desiredVisualForward, float travelYawSpeed, float speed)
    {
        // With no wheel on the ground the spring is left out, so the body keeps the spin it had.
        if (GroundedWheelCount == 0) return;
        var profile = PerformanceProfile;
        float stiffness = visualYawResponse * profile.Steering.steeringResponse * tune.Steering
            * DriveCharacter.YawTrackingScale * Lerp(1f, wetYawResponseMultiplier, Wetness01)
            * Lerp(1f, profile.Drift.driftEntryResponse, DriftState01);
        float stability = Lerp(profile.Steering.gripStability, profile.Drift.driftStability, DriftState01)
            * Lerp(1f, profile.Braking.brakingStability, EffectiveBrakeInput);
        // The wet factor comes after the clamp, so on a fully wet road the damping can fall to
        // 0.28, below the dry floor of 0.4.
        float damping = Clamp(stability, 0.4f, 2f) * Lerp(1f, wetYawDampingMultiplier, Wetness01);
        float error = YawBetween(BodyForward, desiredVisualForward);
        // The travel yaw speed goes in so that the spring can take account of the turning path,
        // not just the angle still missing.
        float acceleration = YawSpring(error, carRigidbody.AngularVelocity.Y, travelYawSpeed, speed, stiffness, damping);
        carRigidbody.AddAngularAcceleration(Vector3.Up * acceleration);
    }

    void AimTravel(Vector3 travel, float dt)
    {
        DesiredControlForward = Turn.AboutUp(TrajectoryControlSlideAngle) * travel;
        // With a control angle of 20° and an influence of 0.5 the path is aimed 10° to the side,
        // while DesiredControlForward takes the full 20°.
        DesiredTravelForward = Turn.AboutUp(TrajectoryControlSlideAngle * Clamp01(TravelHeadingInfluence)) * travel;
        ForwardSpeed = Vector3.Dot(carRigidbody.Velocity, DesiredTravelForward);
        LateralSpeed = Vector3.Dot(carRigidbody.Velocity, RightOf(RoadPreferredForward));

        // The front wheels point where the car is going, which in a slide is the opposite lock.
        float wheels = ClampSigned(YawBetween(BodyForward, DesiredTravelForward), VisualSteeringLock);
        // Limits the visible wheels to 180° a second before the two factors, so 30° of lock takes
        // a sixth of a second.
        float rate = steeringRate * PerformanceProfile.Steering.steeringResponse * tune.Steering;
        FrontWheelSteerAngle = MoveTowardsAngle(FrontWheelSteerAngle, wheels, rate * dt);
    }

    /// <summary>Pushes at right angles to the velocity: it turns the car and costs no speed.</summary>
    void ApplySlideHeadingForce(Vector3 velocity, float speed)
    {
        // Cleared first, so that the early return reports no grip instead of the last step's.
        AppliedGripAcceleration = 0f;
        if (speed < 0.05f || GroundedWheelCount == 0) return;

        float grip = CalculateCounterSteerGrip(DriftAngle);
        float response = controlHeadingResponse * grip * TurningRate * CorneringScale * EffectiveSurfaceGripMultiplier;
        float rescue = 1f + ArcadeHandlingMath.RescueForceCapGain * CornerRescueGate01 * CornerRescueNeed01 * SlideCommitInput;
        // The rescue factor multiplies after the minimum, so a committed slide in a rescue may go
        // beyond both the tyre capacity and the tightest turn limit.
        float cap = MathF.Min(grip * cornerState.EffectiveLateralCapacity, TightestTurnAcceleration(speed)) * rescue;
        // Velocity to the left of the wanted direction gives a push to the right, and it fades to
        // 0 as the two line up. At 30 m/s and 10° apart the sideways part is about 5.2 m/s, times
        // the response.
        float acceleration = ClampSigned(-Vector3.Dot(velocity, RightOf(DesiredTravelForward)) * response, cap);
        Vector3 slideAcceleration = RightOf(velocity / speed) * acceleration;
        // Measured across the nose without its show angle, so in a slide it is smaller than the
        // push across the velocity.
        AppliedGripAcceleration = Vector3.Dot(slideAcceleration, RightOf(GetControlBodyForward(DesiredControlForward)));
        carRigidbody.AddAcceleration(slideAcceleration);
    }

    /// <summary>
    /// Clears what carries over between steps, so that old load, rescue or snap does not leak into
    /// the next drive. The with expression keeps the rest of cornerState.
    /// </summary>
    void ResetSteering()
    {
        EffectiveSteeringInput = TrajectoryControlSlideAngle = LocalCurvature = CornerEntryProgress01 = 0f;
        CornerSlideExcessDegrees = CornerSlideTurnNeedDegrees = MeasuredPathCurvature = 0f;
        CornerRescueGate01 = CornerRescueNeed01 = CornerRescueOutside01 = CornerRescueShortfall01 = 0f;
        LateralResponseState = SignedLoadMemory = WeightTransfer01 = previousSteeringDemand = turnInSnap01 = 0f;
        lastPathVelocity = Vector3.Zero;
        cornerState = cornerState with { RoadLoad = 0f, FrontLoad = 0f, Understeer01 = 0f, SafetyBrake01 = 0f };
    }
}
