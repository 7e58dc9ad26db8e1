using static Vantor.Vehicle.AdaptiveDrivingAssistMath;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The player has no brake: the car slows itself for a corner, and the better it is driven the less it has to.
public sealed partial class CarController_V2
{
    /// <summary>How a corner is being driven in one step. All but speed, angles and accelerations run from 0 to 1.</summary>
    struct CornerDriving
    {
        public float Speed, Slip, Steering, Commit;
        public float RequiredAcceleration;  // signed, what the road asks for
        public float OutwardWash, WallIntervention;
        public bool WallContact;
        public float SpeedAuthority;

        /// <summary>The slide still lags behind the angle that the thumb asks for.</summary>
        public float EntryLag;

        /// <summary>The thumb asks for more than the road needs.</summary>
        public float Aggression;
    }

    readonly record struct SlideMarks(float Tracking, float SweetSpot, float CleanSlide, float Control);

    const float cornerSpeedControlMinimumSpeed = 6f, cornerSpeedControlMinimumCurvature = 0.001f, cornerSpeedControlFullSpeed = 20f;
    const float curveAccelerationReserve = 1.35f, maximumSlideAcceleration = 14f;
    const float cornerLoadStartAcceleration = 4f, cornerLoadFullAcceleration = 30f;
    const float adaptiveStateResponse = 8f, overRotationReleaseRevoke01 = 0.05f, slideUnderWay01 = 0.2f;

    // A corner is another one than that at hand where it allows this share of its speed, or costs the car this much in m²/s². A brake that
    // works for it keeps on down to less, or it would let go and bite again ten times a second.
    const float muchSlowerCorner = 0.7f, muchToShed = 1400f, muchToShedAtWork = 1000f;

    const float driftSweetSpotFullCreditDegrees = 2.25f, driftSweetSpotFadeDegrees = 9f;

    // Shares of the corner speed that each fault costs.
    const float cornerEntrySpeedReduction = 0.06f, aggressiveTurnSpeedReduction = 0.05f, turnInTargetSpeedReduction = 0.08f;
    const float overRotationTargetSpeedReduction = 0.1f, wallInterventionTargetSpeedReduction = 0.14f;

    // The m/s² of braking that each adds.
    const float cornerBaseDeceleration = 4f, cornerControlPenaltyDeceleration = 10f, cornerEntryDeceleration = 4f;
    const float aggressiveTurnDeceleration = 2f, turnInSnapDeceleration = 4f, wallInterventionDeceleration = 5f;
    const float overRotationDeceleration = 3f, steeringLossMaximumDeceleration = 8f;

    CornerDriving corner;

    public float AdaptiveCornerTargetSpeed { get; private set; } = float.PositiveInfinity;
    public float AdaptiveTrackTargetSpeed { get; private set; } = float.PositiveInfinity;
    public float SafetyBrakeDeceleration { get; private set; }
    public float CornerSeverity01 { get; private set; }
    public float CornerControlQuality01 { get; private set; } = 1f;

    /// <summary>The drift angle that this corner calls for, with its sign.</summary>
    public float DriftSweetSpotAngle { get; private set; }
    public float DriftSweetSpotQuality01 { get; private set; }

    public CornerCommitPlan EvaluateCornerCommitPlan(float signedCurvature, float plannedSpeed)
    {
        float speed = MathF.Max(plannedSpeed, 0f);
        var (drift, steering) = (PerformanceProfile.Drift, PerformanceProfile.Steering);
        return CalculateCarCornerCommitPlan(
            speed * speed * signedCurvature, speed, controlHeadingResponse,
            GetTravelHeadingInfluenceForSlideCommit(0f), GetTravelHeadingInfluenceForSlideCommit(1f), MaximumDriftAngle,
            drift.driftEntryThreshold, DriftTurningRate, drift.driftAngleGain, drift.driftStability, DriftSpeedRetention,
            CornerSpeedRetention, steering.understeerBias, steering.oversteerBias, tune.Cornering);
    }

    void ApplyAdaptiveCornerSpeedControl(Vector3 planarVelocity, float planarSpeed, float cornerStrength, float dt)
    {
        AdaptiveTrackTargetSpeed = TrySampleAdaptiveTrackSpeed(out float allowed)
            ? allowed * adaptiveTrackSpeedHeadroom
            : float.PositiveInfinity;
        ApproachBrakeDeceleration = CalculateApproachDeceleration(planarSpeed, limit: float.PositiveInfinity, atWork: 0.5f, out float floor);
        bool cornering = HasRoadSample && GroundedWheelCount > 0 && planarSpeed >= cornerSpeedControlMinimumSpeed
            && MathF.Abs(UpcomingCurvature) >= cornerSpeedControlMinimumCurvature;
        coachState = cornering ? CoachState.Due : CoachState.Silent;

        float desired = ApproachBrakeDeceleration;
        if (cornering) desired = JudgeCorner(planarSpeed, cornerStrength, dt, ref floor);
        else RelaxCornerControl(dt);
        ApplyPaceDeceleration(planarVelocity, planarSpeed, desired, floor, dt);
    }

    void RelaxCornerControl(float dt)
    {
        SafetyBrakeDeceleration = DriftSweetSpotAngle = DriftSweetSpotQuality01 = 0f;
        CornerSeverity01 = Smooth.Towards(CornerSeverity01, 0f, adaptiveStateResponse, dt);
        CornerControlQuality01 = Smooth.Towards(CornerControlQuality01, 1f, adaptiveStateResponse, dt);
        AdaptiveCornerTargetSpeed = float.PositiveInfinity;
    }

    /// <summary>Returns the deceleration wanted, and lowers the speed at which it lets go.</summary>
    float JudgeCorner(float speed, float cornerStrength, float dt, ref float floor)
    {
        ObserveCorner(speed);
        var plan = EvaluateCornerCommitPlan(UpcomingCurvature, speed);
        DriftSweetSpotAngle = plan.PreferredAngleDegrees;
        var marks = MarkSlide(TargetControlSlideAngle, corner.Slip, TravelHeadingInfluence, corner.Commit);
        DriftSweetSpotQuality01 = marks.SweetSpot;

        float load = SmoothRamp(cornerLoadStartAcceleration, cornerLoadFullAcceleration, MathF.Abs(corner.RequiredAcceleration));
        CornerSeverity01 =
            Smooth.Towards(CornerSeverity01, MathF.Max(corner.SpeedAuthority * cornerStrength, load), adaptiveStateResponse, dt);
        CornerControlQuality01 = corner.WallContact ? 0f : Smooth.Towards(CornerControlQuality01, marks.Control, adaptiveStateResponse, dt);

        float overRotation = ArcadeHandlingMath.CornerOverRotation01(CornerSlideExcessDegrees);
        float kept = SpeedKept(corner.Commit, marks) - overRotationTargetSpeedReduction * overRotation * CornerSeverity01;
        float cleanSpeed = MathF.Min(cornerState.TargetCornerSpeed, AdaptiveTrackTargetSpeed) * ExternalPaceMultiplier;
        AdaptiveCornerTargetSpeed = MathF.Max(cornerSpeedControlMinimumSpeed, cleanSpeed * kept);

        float safety = cornerState.SafetyBrake01 * maximumAdaptiveCornerDeceleration;
        SafetyBrakeDeceleration = CalculatePaceBrakeAuthority() * safety;
        // A thumb held up before the bend is no slide yet, and a player cannot brake.
        bool comesTooFast = ApproachBrakeDeceleration > 0f && DriftState01 < slideUnderWay01 && !MindsTraffic;
        bool cleanDrift = !comesTooFast && overRotation <= overRotationReleaseRevoke01 && ShouldFullyReleasePaceBrakeForCleanDrift(
            corner.Commit, DriftState01, marks.Tracking, corner.OutwardWash, corner.WallIntervention, corner.WallContact);
        if (cleanDrift) return ReleaseForCleanDrift(safety, out floor);

        // The corner at hand holds the brake back, but not for a much slower one behind it.
        // A touch of brake here is no reason to start early on that one.
        float toShed = adaptiveCornerDecelerationState > approachBrakeTriggerDeceleration ? muchToShedAtWork : muchToShed;
        float muchSlower = MathF.Max(muchSlowerCorner * cleanSpeed, MathF.Sqrt(MathF.Max(Square(speed) - toShed, 0f)));
        float forSlower = CalculateApproachDeceleration(speed, muchSlower, approachBrakeTriggerDeceleration, out float slowerFloor);
        floor = MathF.Min(AdaptiveCornerTargetSpeed, MathF.Min(floor, slowerFloor));
        return MathF.Max(MathF.Max(safety, forSlower), CornerDeceleration(marks, plan, overRotation));
    }

    void ObserveCorner(float speed)
    {
        corner = new()
        {
            Speed = speed, Slip = DriftAngle, Steering = SteeringInput, Commit = SlideCommitInput,
            RequiredAcceleration = speed * speed * UpcomingCurvature,
            OutwardWash = SmoothRamp(0.35f, 4f, -Sign(UpcomingCurvature) * LateralSpeed),
            WallIntervention = Clamp01(MathF.Max(wallAvoidanceThreat, MathF.Abs(wallAvoidanceCorrection) / wallAvoidanceMaximumCorrection)),
            // The walls' report for this step comes later; the scrape is that of the step before.
            WallContact = IsWallScraping,
            SpeedAuthority = SmoothRamp(cornerSpeedControlMinimumSpeed, cornerSpeedControlFullSpeed, speed),
        };
        float required = MathF.Abs(corner.RequiredAcceleration), angle = MathF.Abs(TargetControlSlideAngle);
        float asked = MathF.Abs(AskedAcceleration(TargetControlSlideAngle, TravelHeadingInfluence));
        corner.EntryLag = Clamp01(MathF.Abs(TargetControlSlideAngle - corner.Slip) / MathF.Max(angle, 12f)) * SmoothRamp(4f, 22f, angle);
        corner.Aggression = Clamp01((asked - 1.12f * required) / MathF.Max(0.75f * required, 6f));
    }

    float AskedAcceleration(float controlAngle, float influence) => ClampSigned(
        LateralDemand(corner.Speed, controlAngle, influence),
        MathF.Max(curveAccelerationReserve * MathF.Abs(corner.RequiredAcceleration), maximumSlideAcceleration));

    /// <summary>Marks a control angle against what the road needs, and a held slide against the sweet spot.</summary>
    SlideMarks MarkSlide(float controlAngle, float heldAngle, float influence, float commit)
    {
        float required = MathF.Abs(corner.RequiredAcceleration), wash = corner.OutwardWash;
        float miss = MathF.Abs(AskedAcceleration(controlAngle, influence) - corner.RequiredAcceleration);
        float accuracy = 1f - Clamp01(miss / (required + MathF.Max(0.35f * required, 6f)));
        float tracking = 1f - Clamp01(MathF.Abs(controlAngle - corner.Slip) / MathF.Max(MathF.Abs(controlAngle), 10f));
        float line = (0.72f * accuracy + 0.28f * tracking) * (1f - 0.58f * wash);

        float tolerance =
            Clamp(PerformanceProfile.Drift.driftStability * MathF.Sqrt(MathF.Max(tune.Cornering, 0.25f)), 0.75f, 1.75f);
        float sweetSpot = CalculateDriftSweetSpotQuality01(
            heldAngle, DriftSweetSpotAngle, driftSweetSpotFullCreditDegrees * tolerance, driftSweetSpotFadeDegrees * tolerance, wash);
        float cleanSlide = sweetSpot * (1f - wash) * tracking * MathF.Max(commit, 0.75f * DriftState01);
        float control = corner.WallContact ? 0f : MathF.Max(0.35f * line, sweetSpot) * (1f - 0.75f * corner.WallIntervention);
        return new(tracking, sweetSpot, cleanSlide, control);
    }

    float EntryFault(float commit) => corner.EntryLag * (1f - 0.6f * commit * (1f - corner.OutwardWash));

    float TurnInFault(in SlideMarks marks) => (1f - 0.75f * marks.CleanSlide) * turnInSnap01 * corner.SpeedAuthority;

    /// <summary>The share of the corner speed that the driver's faults leave.</summary>
    float SpeedKept(float commit, in SlideMarks marks) => 1f
        - CornerSeverity01 * (cornerEntrySpeedReduction * EntryFault(commit) + aggressiveTurnSpeedReduction * corner.Aggression)
        - turnInTargetSpeedReduction * TurnInFault(marks) - wallInterventionTargetSpeedReduction * corner.WallIntervention;

    /// <summary>A clean drift is braked only when the road alone asks for more than the tyres have.</summary>
    float ReleaseForCleanDrift(float safety, out float floor)
    {
        ApproachBrakeDeceleration = 0f;
        adaptiveCornerDecelerationState = MathF.Min(adaptiveCornerDecelerationState, SafetyBrakeDeceleration);
        floor = MathF.Sqrt(ArcadeHandlingMath.SafetyBrakeStartLoad * cornerState.LateralCapacity / MathF.Abs(UpcomingCurvature));
        return safety > 0.001f ? safety : 0f;
    }

    float CornerDeceleration(in SlideMarks marks, CornerCommitPlan plan, float overRotation)
    {
        var steering = PerformanceProfile.Steering;
        float urgency = CornerSeverity01 * SmoothRamp(0.25f, 6f, corner.Speed - AdaptiveCornerTargetSpeed);
        float faults = cornerBaseDeceleration + cornerControlPenaltyDeceleration * (1f - CornerControlQuality01)
            + cornerEntryDeceleration * EntryFault(corner.Commit) + aggressiveTurnDeceleration * corner.Aggression
            + turnInSnapDeceleration * TurnInFault(marks) + wallInterventionDeceleration * corner.WallIntervention;
        float retention = MathF.Max(0.25f, Lerp(CornerSpeedRetention, DriftSpeedRetention, DriftState01));
        float scrub = steeringLossMaximumDeceleration * ShareAbove(steering.steeringSpeedLossThreshold, MathF.Abs(EffectiveSteeringInput))
            * steering.steeringSpeedLossStrength * (1f - tune.SteeringLossReduction);
        float release = CalculateDriftBrakeRelease01(
            corner.Commit, DriftState01, marks.Tracking, corner.OutwardWash, marks.SweetSpot, plan.PreferredCommit01);

        float forThisCorner = (urgency * faults / retention + scrub) * (1f - 0.92f * release)
            * CalculateCornerBrakeAuthority01(CornerEntryProgress01, corner.OutwardWash, corner.WallIntervention);
        float forTheNext = ApproachBrakeDeceleration * CalculateCornerBrakeAuthority01(CornerEntryProgress01, 0f, 0f);
        return urgency * overRotationDeceleration * overRotation + MathF.Max(forThisCorner, forTheNext);
    }

    void ResetCornerControl()
    {
        CornerControlQuality01 = 1f;
        AdaptiveCornerTargetSpeed = AdaptiveTrackTargetSpeed = float.PositiveInfinity;
        CornerSeverity01 = DriftSweetSpotAngle = DriftSweetSpotQuality01 = 0f;
        adaptiveCornerDecelerationState = AdaptiveCornerDeceleration = ApproachBrakeDeceleration = SafetyBrakeDeceleration = 0f;
        shownPaceBrake = 0f;
        coachState = CoachState.Silent;
    }
}
