/*
 * Rolls the car's slide, yaw, speed and position forward in time as arithmetic on plain values.
 * CapturePredictionState and CapturePredictionParameters read the live car once; PredictStep then
 * turns one state into the next from a steering input and the road's curvature, speed and slope.
 * Within a step the slide angle comes first, then the sideways acceleration and yaw that depend on
 * it, then velocity and position. The step and its helpers are static and share nothing but what
 * is handed to them. They mirror the live steering's formulas in reduced form, so a change to one
 * calls for a look at the other.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// A simplified copy of the handling that a bot can roll forward, many times a plan, without touching the car.
public sealed partial class CarController_V2
{
    /// <summary>
    /// A value type on purpose of use: PredictStep works on its own copy, so several plans can
    /// branch from one captured state.
    /// </summary>
    public struct PredictionState
    {
        public Vector3 Position, Velocity;
        public float Yaw, YawRate, PreviousTravelYaw;   // degrees, rad/s, degrees
        public float Drift, Curvature, LeftLimit, RightLimit, ControlAngle, BodySlip;
    }

    public struct PredictionParameters
    {
        public float Sensitivity, GripTurn, DriftTurn, Rotation, Handling, Surface, Understeer, Oversteer, MaxAngle, AngleGain, BodyGain;
        public float EntryThreshold, EntryResponse, ExitResponse, SteeringResponse, GripStability, DriftStability;
        public float DriveAcceleration, SpeedLimit, ObservedAcceleration, Slope, AngularDamping, YawResponseMultiplier;
        public bool Grounded;
    }

    /// <summary>
    /// ControlAngle is not captured and starts at 0; PredictControlAngle writes it in each step
    /// before the lateral and yaw steps read it.
    /// </summary>
    public PredictionState CapturePredictionState() => new()
    {
        Position = Rigidbody.WorldCenterOfMass,
        Velocity = PlanarVelocity,
        Yaw = Turn.Heading(BodyForward),
        YawRate = carRigidbody.AngularVelocity.Y,
        PreviousTravelYaw = Turn.Heading(previousTravelForward),
        Drift = DriftState01,
        Curvature = UpcomingCurvature,
        LeftLimit = LeftVisualAngleLimit,
        RightLimit = RightVisualAngleLimit,
        BodySlip = BodyDriftAngle,
    };

    /// <summary>
    /// The requested speed is capped by the car's own: 70 m/s asked of a car with MaxSpeed 60 and a
    /// pace multiplier of 0.9 gives a SpeedLimit of 54.
    /// </summary>
    public PredictionParameters CapturePredictionParameters(float requestedSpeed) => new()
    {
        Sensitivity = PerformanceProfile.Steering.steeringSensitivity,
        GripTurn = GripTurningRate,
        DriftTurn = DriftTurningRate,
        Rotation = RotationScale,
        Handling = CorneringScale,
        Surface = EffectiveSurfaceGripMultiplier,
        Understeer = PerformanceProfile.Steering.understeerBias,
        Oversteer = PerformanceProfile.Steering.oversteerBias,
        MaxAngle = MaximumDriftAngle,
        AngleGain = PerformanceProfile.Drift.driftAngleGain,
        BodyGain = AuthoredBodyGain,
        EntryThreshold = DriftEntryThreshold,
        EntryResponse = PerformanceProfile.Drift.driftEntryResponse,
        ExitResponse = PerformanceProfile.Drift.driftExitResponse,
        SteeringResponse = tune.Steering,
        GripStability = PerformanceProfile.Steering.gripStability,
        DriftStability = PerformanceProfile.Drift.driftStability,
        DriveAcceleration = AvailableDriveAcceleration,
        SpeedLimit = MathF.Min(requestedSpeed, MaxSpeed * ExternalPaceMultiplier),
        ObservedAcceleration = LongitudinalAcceleration,
        Slope = roadSlopeSine,
        AngularDamping = Rigidbody.AngularDamping,
        YawResponseMultiplier = PerformanceProfile.Steering.steeringResponse,
        Grounded = GroundedWheelCount > 0,
    };

    /// <summary>
    /// Needs a dt above 0, since the yaw step divides by it. Off the ground there is no sideways
    /// acceleration and no yaw step, so heading and yaw rate stay as they were, while the speed
    /// terms still apply.
    /// </summary>
    public static PredictionState PredictStep(
        PredictionState state, in BotInputResponse input, in PredictionParameters p,
        float sampledCurvature, float roadSpeed, float slope, float dt)
    {
        float speed = state.Velocity.Length();
        float travelYaw = speed > standstillSpeed ? Turn.Heading(state.Velocity) : state.Yaw;
        PredictControlAngle(ref state, input, p, speed, sampledCurvature, dt);
        float lateral = p.Grounded ? PredictLateralAcceleration(state, input, p, speed, travelYaw) : 0f;
        if (p.Grounded) PredictYaw(ref state, input, p, speed, travelYaw, dt);

        // The measured acceleration already holds the slope's pull at capture, so just the change
        // is taken off: going from level road to a sine of 0.1 costs a tenth of Gravity.
        float observed = p.ObservedAcceleration - Gravity * (slope - p.Slope);
        // Negative above the allowed speed; as the smallest term wins below, 35 m/s on a 30 m/s
        // road slows the car even with drive to spare.
        float closing = speedResponse * (MathF.Min(p.SpeedLimit, roadSpeed) - speed);
        float longitudinal = MathF.Min(p.DriveAcceleration, MathF.Min(observed, closing));
        Vector3 forward = Turn.AboutUp(travelYaw).Forward;
        state.Velocity += (forward * longitudinal + RightOf(forward) * lateral) * dt;
        if (Vector3.Dot(state.Velocity, forward) < 0f) state.Velocity = Vector3.Zero;

        // Written after PredictYaw, which needs the former value to find how fast the path turned.
        state.PreviousTravelYaw = travelYaw;
        state.Position += state.Velocity * dt;
        state.BodySlip = DeltaAngle(state.Velocity.Length() > standstillSpeed ? Turn.Heading(state.Velocity) : travelYaw, state.Yaw);
        return state;
    }

    static void PredictControlAngle(
        ref PredictionState state, in BotInputResponse input, in PredictionParameters p, float speed, float sampledCurvature, float dt)
    {
        float steering = ClampSigned(input.Steering * p.Sensitivity);
        float demand = ShareAbove(p.EntryThreshold, MathF.Abs(steering) + slideCommitBreakaway * input.Commitment);
        state.Drift = FollowDrift(state.Drift, demand, p.EntryResponse, p.ExitResponse, p.SteeringResponse * dt);
        state.Curvature = Smooth.Towards(state.Curvature, sampledCurvature, curvatureResponse, dt);

        var limits = EvaluateLimits(speed, state.Curvature, CornerCeiling(state.Curvature));
        // Both sides are slewed though one is used, so that a change of steering direction meets a
        // limit that has kept up with the road.
        state.LeftLimit = SlewLimit(state.LeftLimit, limits.LeftLimitDegrees, dt);
        state.RightLimit = SlewLimit(state.RightLimit, limits.RightLimitDegrees, dt);
        float limit = steering < 0f ? state.LeftLimit : state.RightLimit;
        float shaped = ShapeSteeringInput(steering, limits.CornerStrength01, speed, state.Curvature, LookAhead(speed), limit);
        state.ControlAngle = ClampSigned(limit * shaped * AnglePerLimit(state, p), p.MaxAngle);
    }

    static float TurnOf(in PredictionState state, in PredictionParameters p) => Lerp(p.GripTurn, p.DriftTurn, state.Drift);

    static float AnglePerLimit(in PredictionState state, in PredictionParameters p) =>
        TurnOf(state, p) * p.Rotation * p.Surface * BalanceScale(p.Understeer, p.Oversteer, state.Drift);

    /// <summary>
    /// A fast bend may need more than the fixed slide cap, so the limit can rise with speed² times
    /// curvature: 30 m/s at 0.01 per metre is 9 m/s² before the reserve factor.
    /// TightestTurnAcceleration caps either case.
    /// </summary>
    static float PredictedAccelerationLimit(float speed, float curvature, float handling) => MathF.Min(
        MathF.Max(maximumSlideAcceleration * handling, curveAccelerationReserve * speed * speed * MathF.Abs(curvature)),
        TightestTurnAcceleration(speed));

    static float PredictLateralAcceleration(
        in PredictionState state, in BotInputResponse input, in PredictionParameters p, float speed, float travelYaw)
    {
        float turn = TurnOf(state, p);
        float loosening = input.Commitment * HeadingReduction(CornerStrength(state.Curvature, LookAhead(speed)));
        float influence = Clamp(p.Rotation * turn * controlHeadingInfluence * (1f - loosening), minimumHeadingInfluence, 1f);
        // Takes the show part out of the body angle before counter-steer is judged: a nose 12° off
        // the path at a gain of 1.2 counts as 10° of slip.
        float slip = DeltaAngle(travelYaw, state.Yaw) / MathF.Max(p.BodyGain * CommitBodyGain(input.Commitment), 0.1f);
        float handling = turn * p.Handling * p.Surface * CounterSteerGrip(slip, input.Steering);
        float asked = LateralDemand(speed, state.ControlAngle, influence) * handling;
        return ClampSigned(asked, PredictedAccelerationLimit(speed, state.Curvature, handling));
    }

    static void PredictYaw(
        ref PredictionState state, in BotInputResponse input, in PredictionParameters p, float speed, float travelYaw, float dt)
    {
        float commitGain = CommitBodyGain(input.Commitment);
        float body = state.ControlAngle * p.BodyGain * commitGain * Lerp(1f, p.AngleGain, state.Drift) * CalculateBodySlideSpeedFade(speed);
        body = ClampSigned(body, MathF.Min(bodyAngleHeadroom * CornerCeiling(state.Curvature) * commitGain, p.MaxAngle));

        float stiffness = visualYawResponse * p.YawResponseMultiplier * p.SteeringResponse * Lerp(1f, p.EntryResponse, state.Drift);
        float damping = Clamp(Lerp(p.GripStability, p.DriftStability, state.Drift), 0.4f, 2f);
        float travelRate = ClampSigned(DeltaAngle(state.PreviousTravelYaw, travelYaw) * Deg2Rad / dt, maximumTrackedTravelYawSpeed);
        float acceleration = YawSpring(DeltaAngle(state.Yaw, travelYaw + body), state.YawRate, travelRate, speed, stiffness, damping);
        // Damping divides instead of subtracting, so a long step cannot make it reverse the spin:
        // damping 2 over 0.05 s divides by 1.1.
        state.YawRate = ClampSigned((state.YawRate + acceleration * dt) / (1f + p.AngularDamping * dt), maximumYawSpeed);
        state.Yaw += state.YawRate * Rad2Deg * dt;
    }
}
