/*
 * Reads the bend ahead from the road and derives from it the steering limits, the need for rescue
 * and the load on the tyres. ReadRoadAhead has to come first in a step, since the other parts work
 * from UpcomingCurvature. UpdateTurnInSnap likewise goes before the handling memory and the load
 * evaluation, which both use turnInSnap01. EvaluateSharedCornerState replaces cornerState as a
 * whole, so whatever reads it earlier, as UpdateCornerRescue does, sees the step before. Most
 * values are eased or slewed from their last value, so a method run twice in a step would move
 * them too far.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What the car knows of the corner it is in: the road ahead, the steering limits that follow from it, the load on the tyres.
public sealed partial class CarController_V2
{
    const float curvatureWindowSeconds = 0.85f, maximumCurvatureWindow = 42f, nearCurvatureWindowSeconds = 0.35f;
    const float localCurvatureWindowSeconds = 0.12f, minimumLocalCurvatureWindow = 2.5f, maximumLocalCurvatureWindow = 14f;
    const int curvatureSampleCount = 14, localCurvatureSampleCount = 5;
    const float cornerEntryProgressStart = 0.05f, cornerEntryProgressFull = 0.35f;
    const float stockCornerCeilingShare = 0.65f, pathCurvatureResponse = 8f;
    const float steeringDemandDeadZone = 0.06f, turnInRateStart = 0.7f, turnInRateFull = 4f;

    bool steeringLimitsInitialized;
    Vector3 lastPathVelocity;
    float previousSteeringDemand, turnInSnap01;
    ArcadeHandlingMath.CornerLoadState cornerState;

    public float SteeringLookAheadDistance { get; private set; }

    /// <summary>Curvatures are in radians a metre, positive to the right.</summary>
    public float UpcomingCurvature { get; private set; }
    public float LocalCurvature { get; private set; }
    public float MeasuredPathCurvature { get; private set; }

    /// <summary>0 before the coming corner, 1 once the car is in it.</summary>
    public float CornerEntryProgress01 { get; private set; }
    public float LeftVisualAngleLimit { get; private set; }
    public float RightVisualAngleLimit { get; private set; }

    /// <summary>
    /// Degrees by which the slide exceeds the sweet spot, by size alone: 25 against 18 gives 7, and
    /// a slide short of it gives a negative value.
    /// </summary>
    public float CornerSlideExcessDegrees { get; private set; }
    public float CornerSlideTurnNeedDegrees { get; private set; }
    public float CornerRescueGate01 { get; private set; }
    public float CornerRescueNeed01 { get; private set; }
    public float CornerRescueOutside01 { get; private set; }
    public float CornerRescueShortfall01 { get; private set; }

    public float LateralResponseState { get; private set; }
    public float SignedLoadMemory { get; private set; }
    public float WeightTransfer01 { get; private set; }

    public float CornerRoadLoad => cornerState.RoadLoad;
    public float CornerFrontLoad => cornerState.FrontLoad;
    public float Understeer01 => cornerState.Understeer01;
    public float SharedLateralCapacity => cornerState.LateralCapacity;
    public float PlannedCornerLoad => cornerState.PlannedLoad;
    public float SafetyBrake01 => cornerState.SafetyBrake01;

    float CornerStrengthAhead => CornerStrength(UpcomingCurvature, SteeringLookAheadDistance);
    /// <summary>
    /// An unbuilt car gets 65 % of the ceiling; at a build progress of 0.5 it is 82.5 %.
    /// </summary>
    float BuiltCornerCeiling => CornerCeiling(UpcomingCurvature) * Lerp(stockCornerCeilingShare, 1f, runtimeBuildProgress);

    float LimitFor(float input) => input < 0f ? LeftVisualAngleLimit : RightVisualAngleLimit;

    void ReadRoadAhead(Vector3 travel, float speed, float dt)
    {
        SteeringLookAheadDistance = LookAhead(speed);
        float farWindow = MathF.Min(lookAheadBaseDistance + curvatureWindowSeconds * speed, maximumCurvatureWindow);
        // Capped by the far window, so that near never looks further than far, even where the far
        // one has hit its maximum.
        float nearWindow = MathF.Min(lookAheadBaseDistance + nearCurvatureWindowSeconds * speed, farWindow);
        float localWindow =
            Clamp(lookAheadBaseDistance + localCurvatureWindowSeconds * speed, minimumLocalCurvatureWindow, maximumLocalCurvatureWindow);

        // The far window opens the steering early; the near one keeps it open until the corner is really over.
        float far = SampleUpcomingCurvature(farWindow, curvatureSampleCount, out _);
        float near = SampleUpcomingCurvature(nearWindow, curvatureSampleCount, out var nearDirection);
        float follow = Smooth.Factor(curvatureResponse, dt);
        // The sharper of the two wins and keeps its sign: far 0.01 and near -0.02 aim at -0.02. A
        // mean would let the two halves of an S-bend cancel out.
        UpcomingCurvature = Lerp(UpcomingCurvature, MathF.Abs(far) > MathF.Abs(near) ? far : near, follow);
        LocalCurvature = Lerp(LocalCurvature, SampleUpcomingCurvature(localWindow, localCurvatureSampleCount, out _), follow);

        bool inCorner = MathF.Abs(UpcomingCurvature) >= cornerSpeedControlMinimumCurvature;
        // Compares the curvature under the car with that ahead: a ratio of 0.2 lies halfway up the
        // ramp. The inCorner test also keeps a straight road's zero out of the division.
        float entry = inCorner ? SmoothRamp(cornerEntryProgressStart, cornerEntryProgressFull, LocalCurvature / UpcomingCurvature) : 0f;
        CornerEntryProgress01 = Lerp(CornerEntryProgress01, entry, follow);
        CornerSlideTurnNeedDegrees = HasRoadSample ? YawBetween(travel, nearDirection) : 0f;
    }

    /// <summary>The mean curvature over a stretch ahead, in which near samples count most.</summary>
    float SampleUpcomingCurvature(float window, int samples, out Vector3 endDirection)
    {
        endDirection = RoadPreferredForward;
        if (!hasRoadBoundaryFrame) return 0f;

        float spacing = window / samples, turn = 0f, weights = 0f;
        // Stops at the first point the road cannot give; the mean then covers the samples taken so
        // far, and endDirection stays at the last good tangent.
        for (int i = 1; i <= samples && road.GetPointAtDistance(RoadDistance + spacing * i, out _, out var tangent, out _); i++)
        {
            // Taken at the middle of the piece, not its end, so the last sample still weighs a
            // little more than nothing.
            float weight = 1f - SmoothStep((i - 0.5f) / samples);
            turn += YawBetween(endDirection, tangent) * weight;
            weights += weight;
            endDirection = tangent;
        }
        // Turn per piece over its length: a steady 2 degrees every 2 m gives 0.0175 rad/m whatever
        // the weights. Without a single sample it is 0.
        return weights > 0f ? turn * Deg2Rad / (spacing * weights) : 0f;
    }

    void UpdateSteeringLimits(float speed, float dt)
    {
        var (_, left, right, _, _) = EvaluateLimits(speed, UpcomingCurvature, BuiltCornerCeiling);
        // The first limits are taken at once, as there is no earlier value to slew from; starting
        // at 0 would hold the steering shut for a while.
        LeftVisualAngleLimit = steeringLimitsInitialized ? SlewLimit(LeftVisualAngleLimit, left, dt) : left;
        RightVisualAngleLimit = steeringLimitsInitialized ? SlewLimit(RightVisualAngleLimit, right, dt) : right;
        steeringLimitsInitialized = true;
    }

    void MeasurePathCurvature(Vector3 velocity, float speed, float dt)
    {
        // Both velocities need a usable direction. Below 0.5 the curvature aims at 0 and fades out
        // instead of jumping with the noise of a standing car.
        bool moving = speed > 0.5f && lastPathVelocity.Length() > 0.5f;
        // Angle turned over distance covered: 1 degree in 0.02 s at 20 m/s is 0.01745 / 0.4 =
        // 0.044 rad/m. It needs a dt above 0.
        float curvature = moving ? YawBetween(lastPathVelocity, velocity) * Deg2Rad / (speed * dt) : 0f;
        MeasuredPathCurvature = Smooth.Towards(MeasuredPathCurvature, curvature, pathCurvatureResponse, dt);
        lastPathVelocity = velocity;
    }

    /// <summary>Goes by the corner state and the sweet spot of the step before.</summary>
    void UpdateCornerRescue(float speed, float dt)
    {
        float inside = WallFraction(towardInside: true), outside = WallFraction(towardInside: false);
        // What the car can really turn with is the lesser of what the tyres hold and what full
        // lock reaches at this speed. The shortfall sets it against the road's demand: 30 m/s at
        // 0.02 rad/m asks for 18 m/s².
        float fullLockGrip = MathF.Min(cornerState.EffectiveLateralCapacity, TightestTurnAcceleration(speed));
        CornerSlideExcessDegrees = MathF.Abs(DriftAngle) - MathF.Abs(DriftSweetSpotAngle);
        CornerRescueOutside01 = ArcadeHandlingMath.RescueOutside01(outside);
        CornerRescueShortfall01 = ArcadeHandlingMath.RescueShortfall01(speed * speed * MathF.Abs(UpcomingCurvature), fullLockGrip);
        CornerRescueNeed01 = ArcadeHandlingMath.RescueNeed01(CornerRescueOutside01, CornerRescueShortfall01, Understeer01);

        float gate = ArcadeHandlingMath.CornerRescueGate01(
            SteeringInput, UpcomingCurvature, CornerSlideTurnNeedDegrees, speed, CornerSlideExcessDegrees, inside, GroundedWheelCount > 0);
        // The gate opens and closes at rates of its own, so a brief change of the inputs does not
        // switch the rescue on or off at once.
        CornerRescueGate01 =
            Slew(CornerRescueGate01, gate, ArcadeHandlingMath.RescueGateRiseRate * dt, ArcadeHandlingMath.RescueGateFallRate * dt);
    }

    float WallFraction(bool towardInside) => hasRoadBoundaryFrame
        ? ArcadeHandlingMath.CornerWallFraction(LateralOffset, roadLeftLimit, roadRightLimit, UpcomingCurvature, towardInside)
        : 0f;

    void UpdateTurnInSnap(float dt)
    {
        // Rescaled past the dead zone, so that demand starts from 0 at its edge: an input of 0.53
        // gives 0.47 / 0.94 = 0.5.
        float demand = InverseLerp(steeringDemandDeadZone, 1f, MathF.Abs(SteeringInput));
        turnInSnap01 = AdaptiveDrivingAssistMath.CalculateTurnInSnap01(previousSteeringDemand, demand, dt, turnInRateStart, turnInRateFull);
        // Stored only after the snap is worked out; any earlier and the demand would be compared
        // with itself.
        previousSteeringDemand = demand;
    }

    void UpdateArcadeHandlingMemory(float dt)
    {
        // The floor of 0.1 keeps the division sound when the tyres have next to no capacity.
        float load = AppliedGripAcceleration / MathF.Max(CalculateSharedLateralCapacity(), 0.1f);
        SignedLoadMemory = ArcadeHandlingMath.UpdateSignedLoadMemory(SignedLoadMemory, load, dt);
        float flick = ArcadeHandlingMath.TransferTarget(SignedLoadMemory, SteeringInput, turnInSnap01);
        WeightTransfer01 = ArcadeHandlingMath.UpdateTransfer(WeightTransfer01, flick, dt);

        float fullAngle = MathF.Max(MaximumDriftAngle, 1f);
        // The response is kept as a share of the full drift angle, so 20 of 40 degrees goes in as
        // 0.5, and is turned back into degrees below.
        LateralResponseState = ArcadeHandlingMath.UpdateLateralResponse(
            LateralResponseState, TargetControlSlideAngle / fullAngle, CornerStrengthAhead, runtimeBuildProgress, WeightTransfer01,
            DriveCharacter.CounterSwingInertiaScale, dt);
        TrajectoryControlSlideAngle = fullAngle * LateralResponseState;
    }

    void EvaluateSharedCornerState(float speed) => cornerState = ArcadeHandlingMath.EvaluateCornerLoad(
        speed, UpcomingCurvature, LateralDemand(speed, TargetControlSlideAngle, TravelHeadingInfluence), CalculateSharedLateralCapacity(),
        turnInSnap01, runtimeBuildProgress, GripIntent01, SlideIntent01);
}
