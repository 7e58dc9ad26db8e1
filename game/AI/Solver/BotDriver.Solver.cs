using Vantor.Vehicle;
using static Vantor.Engine.Maths;
using static Vantor.Vehicle.CarController_V2;

namespace Vantor.AI;

// Driving by prediction. The driver steers by a plan and moves a model of the car along it; a guard renews the plan at
// intervals, and at once when car and model part.
public sealed partial class BotDriver
{
    const int MaximumRolloutSteps = 96, DepartureDebounceTicks = 2;
    const float ContinuationSeconds = 0.2f, OverrideTolerance = 0.02f, WidestStyleBias = 0.6f;

    BotRoadGeometry geometry;
    int roadCursor;
    bool cursorPrimed, geometryUnavailable;

    ManeuverPlan plan = ManeuverPlan.Neutral;
    SolveContext solveContext;
    RolloutState planTrack;
    bool hasPlan, urgentGuardRequested, styleLimited;
    int planTick, planAgeTicks, departureTicks, predictiveTick, nextStyleProbeTick, schedulerSlot = -1;
    float yawError, slipError;

    BotInputResponse predictiveInput;
    BotControlSolution lastAllocation;
    Vector2 lastRawCommand;
    float predictiveDemand;

    /// <summary>Seconds for which a recovery is still held.</summary>
    float predictiveRecovery;
    long solveCount, rolloutCount, predictorStepCount, footprintCount, validationPasses, repairPasses;

    public float PredictionClearance { get; private set; }

    /// <summary>Metres between the car and where its plan expected it.</summary>
    public float PredictionError { get; private set; }
    public string PredictionReason { get; private set; } = "Uninitialized";
    public int PredictionCandidateCount => (int)rolloutCount;

    PredictiveDriftProfile Predictive => settings.predictiveDrift;
    bool IsRecoveringByPlan => predictiveRecovery > 0f || plan.IsRecovery;

    public void ResetPredictionCounters() =>
        solveCount = rolloutCount = predictorStepCount = footprintCount = validationPasses = repairPasses = 0;

    void ResetPredictivePlan()
    {
        ResetDriftIntent();
        ForgetDeparture();
        (plan, predictiveInput, lastAllocation, lastRawCommand) = (ManeuverPlan.Neutral, default, default, default);
        hasPlan = urgentGuardRequested = styleLimited = cursorPrimed = geometryUnavailable = false;
        PredictionClearance = predictiveDemand = predictiveRecovery = 0f;
        (planAgeTicks, nextStyleProbeTick, maneuverId, maneuverCorner, PredictionReason) = (0, 0, 0, -1, "Reset");
    }

    void AcquirePredictionGeometry()
    {
        geometry = BotRoadGeometry.Acquire(trackData);
        (cursorPrimed, geometryUnavailable) = (false, geometry == null);
    }

    /// <returns>False on a road that cannot be predicted.</returns>
    bool ApplyPredictiveDrift(float dt)
    {
        if (geometry == null && !geometryUnavailable) AcquirePredictionGeometry();
        if (geometry == null) return false;
        if (!car.HasRoadSample)
        {
            (cursorPrimed, SlideCommitInput) = (false, 0f);
            WriteControls(TargetSpeed, steering: 0f, accelerator: 1f, brake: 0f);
            return true;
        }

        int tick = BotPredictionScheduler.BeginTick(Predictive.sceneGuardsPerTick);
        predictiveTick++;
        predictiveRecovery = MathF.Max(0f, predictiveRecovery - dt);
        PredictionState live = car.CapturePredictionState();
        ReadRoad(live);
        MonitorPlanValidity(live);
        SolveContext context = CaptureSolveContext(live.Velocity.Length(), dt);
        if (ClaimGuard()) RunGuard(live, context, tick);

        SteerByPlan(live, context);
        bool risk = OneStepSafetyCheck(live, context);
        urgentGuardRequested |= risk;
        SafetyIntervention = risk || IsRecoveringByPlan;
        WriteControls(plan.SpeedScale * TargetSpeed, Humanise(predictiveInput.Steering, dt), accelerator: 1f, ComputeBrake());

        AdvancePlanTrack();
        driftStatus = ClassifyDrift(risk);
        AccumulateCoverage(car.RoadDistance);
        return true;
    }

    void ReadRoad(in PredictionState live)
    {
        float distance = car.RoadDistance;
        bool teleported = MathF.Abs(Ahead(geometry.DistanceAt(roadCursor), distance)) > LongestCoverageStep;
        if (!cursorPrimed || teleported) roadCursor = geometry.IndexAtDistance(distance);
        (roadCursor, cursorPrimed) = (geometry.Advance(live.Position, roadCursor), true);

        UpdateManeuverIdentity(distance);
        if (ScheduleStale(distance)) BuildDriftSchedule(distance, live.Velocity.Length());
        liveIntent = SampleIntent(driftSchedule, distance);
        if (IsDriftLead) (LeadPlannedCorner, LeadPlanPhase) = (maneuverCorner, PlanPhaseOf(liveIntent.Phase));
    }

    static CornerPlanPhase PlanPhaseOf(DriftPhase phase) => phase switch
    {
        DriftPhase.Prepare => CornerPlanPhase.Setup,
        DriftPhase.Entry => CornerPlanPhase.Initiation,
        DriftPhase.Sustain or DriftPhase.Carry => CornerPlanPhase.Hold,
        DriftPhase.Transition => CornerPlanPhase.Transition,
        DriftPhase.Exit => CornerPlanPhase.Exit,
        _ => CornerPlanPhase.Straight,
    };

    SolveContext CaptureSolveContext(float speed, float dt)
    {
        float lineError = maneuverCorner >= 0 ? strategy[maneuverCorner].LineError : 0f;
        return new SolveContext
        {
            Parameters = car.CapturePredictionParameters(TargetSpeed),
            Profile = SteerInputProfileSettings.LoadDefault().touch,
            Settings = Predictive,
            Schedule = driftSchedule,
            PadRate = UISteeringJoystick.BotPadRate,
            PadSmoothing = UISteeringJoystick.BotPadSmoothing,
            Dt = dt,
            Steps = Clamp(CeilToInt((Predictive.horizonSeconds + ContinuationSeconds) / dt), 8, MaximumRolloutSteps),
            HalfWidth = car.BodyHalfWidth,
            HalfLength = car.BodyHalfLength,
            LineScale = LineUse * Clamp01(Predictive.driftLineUse),
            LineBias = ClampSigned(lineError + 0.4f * maneuverStyleVariation, WidestStyleBias),
            LineMargin = 0.5f * speed * dt + BodyHalfDiagonal + Predictive.clearanceMargin + Predictive.modelErrorBudget,
            Detour = TacticalOffset + mistakes.LineOffset,
            LaneFrom = traffic.Now.LaneFrom,
            LaneTo = traffic.Now.LaneTo,
            StraightMargin = car.BodyHalfWidth + (IsPassing || traffic.Now.IsBeside || traffic.StepsAside ? BotTraffic.LaneEdge : WallClearance),
            KeepsLane = IsPassing || traffic.Now.IsSoonBeside || traffic.StepsAside,
            LaneFrequency = traffic.Now.Evades ? EvasionFrequency : LaneFrequency,
            HandRate = ComputeHandRate(CornerPlanPhase.Hold),
            TransitionHandRate = ComputeHandRate(CornerPlanPhase.Transition),
            Pace = car.ExternalPaceMultiplier,
            LookAheadScale = LookAheadScale,
            FarWindow = Clamp(0.85f * speed + 3f, 8f, 42f),
            NearWindow = Clamp(0.35f * speed + 3f, 3f, 42f),
        };
    }

    bool ClaimGuard()
    {
        int interval = Math.Max(1, Predictive.guardIntervalTicks);
        bool deadline = !hasPlan || planAgeTicks >= 2 * interval;
        bool wanted = deadline || urgentGuardRequested || BotPredictionScheduler.IsDue(schedulerSlot, interval);
        if (!wanted || !BotPredictionScheduler.TryClaimGuard(deadline)) return false;
        urgentGuardRequested = false;
        return true;
    }

    RolloutState MakeRolloutState(in PredictionState live) =>
        new() { Car = live, Input = predictiveInput, Cursor = roadCursor, SmoothedDemand = predictiveDemand, Heading = heading };

    void SteerByPlan(in PredictionState live, in SolveContext context)
    {
        RolloutState state = MakeRolloutState(live);
        lastRawCommand = Steer(ref state, context, plan);
        ownLine = OwnLine(car.RoadDistance, context, plan, out _);
        (predictiveInput, predictiveDemand, heading, lastAllocation) = (state.Input, state.SmoothedDemand, state.Heading, state.Solution);
        (TargetLateral, DesiredSlideAngle, SlideCommitInput) = (state.TargetLine, state.Solution.ControlAngle, state.Input.Commitment);
    }

    void AdvancePlanTrack()
    {
        Steer(ref planTrack, solveContext, plan);
        StepRollout(ref planTrack, solveContext, plan);
    }

    void MonitorPlanValidity(in PredictionState live)
    {
        if (!hasPlan) return;
        planAgeTicks++;
        PredictionError = (planTrack.Car.Position - live.Position).Flat.Length();
        yawError = MathF.Abs(DeltaAngle(planTrack.Car.Yaw, live.Yaw));
        slipError = DeltaAngle(live.BodySlip, planTrack.Car.BodySlip);
        bool departed = PredictionError > Predictive.modelErrorBudget || yawError > Predictive.validityAngleDegrees;
        departureTicks = departed ? departureTicks + 1 : 0;

        bool overridden = MathF.Abs(car.SteeringInput - predictiveInput.Steering) > OverrideTolerance
            || MathF.Abs(car.SlideCommitInput - predictiveInput.Commitment) > OverrideTolerance;
        if (car.IsWallScraping || car.HasActiveCarContact) RequestGuard("Contact");
        else if (overridden) RequestGuard("CommandOverride");
        else if (departureTicks >= DepartureDebounceTicks) RequestGuard("ModelDeparture");
    }

    void RequestGuard(string reason) => (urgentGuardRequested, PredictionReason) = (true, reason);

    void ForgetDeparture() => (PredictionError, yawError, slipError, departureTicks) = (0f, 0f, 0f, 0);
}
