/*
 * Joins the driver to his SlideSolver: speed, traffic, mistakes and settings are gathered into a
 * SolveContext, and the steering that comes back is turned into controls. ResetPredictivePlan
 * makes the solver or leaves it null, in which case ApplyPredictiveDrift returns false without
 * writing controls. The road is read before the context is captured, since that takes its speed
 * and schedule from the solver. The heading that one call returns is handed to the next.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Driving by prediction: what the driver tells his solver, and what he does with the answer.
public sealed partial class BotDriver
{
    const int MaximumRolloutSteps = 96;
    const float ContinuationSeconds = 0.2f, WidestStyleBias = 0.6f, LaneFrequency = 2.6f, EvasionFrequency = 4f;

    /// <summary>Below this speed a driver takes longer to change lanes, or he would swing his nose across the grid at GO. In m/s.</summary>
    const float BriskLaneSpeed = 15f;

    /// <summary>
    /// Null when prediction is disabled or the track gives no geometry. The getters below then
    /// answer 0, "Uninitialized" or the Straight phase, which is the enum's zero.
    /// </summary>
    [AllowNull] SlideSolver solver;

    public float PredictionClearance => solver?.Clearance ?? 0f;
    public float PredictionError => solver?.Error ?? 0f;
    public string PredictionReason => solver?.Reason ?? "Uninitialized";
    public int PredictionCandidateCount => (int)SlideRecord.Counts.Rollouts;
    public DriftPhase IntentPhase => Intent.Phase;

    internal SlideRecord SlideRecord { get; } = new();
    internal int SchedulerSlot { get; private set; } = -1;

    PredictiveDriftProfile Predictive => Settings.predictiveDrift;
    DriftIntent Intent => solver?.Intent ?? default;

    public void ResetPredictionCounters() => SlideRecord.Counts = default;

    public void ResetDriftCoverage() => SlideRecord.Coverage = default;

    void ResetPredictivePlan()
    {
        BotRoadGeometry? geometry = Predictive.enabled ? BotRoadGeometry.Acquire(trackData) : null;
        solver = geometry != null ? new SlideSolver(this, geometry) : null;
    }

    /// <returns>False on a road that cannot be predicted.</returns>
    bool ApplyPredictiveDrift(float dt)
    {
        if (solver == null) return false;
        if (!car.HasRoadSample)
        {
            // Without a road sample there is nothing to plan along, so he steers straight at the
            // target speed. The answer is still true, because the controls have been written.
            solver.LoseRoad();
            SlideCommitInput = 0f;
            WriteControls(TargetSpeed, steering: 0f, accelerator: 1f, brake: 0f);
            return true;
        }

        solver.ReadRoad(dt);
        if (IsDriftLead)
        {
            LeadPlannedCorner = solver.Maneuver.Corner;
            LeadPlanPhase = PlanPhaseOf(Intent.Phase);
        }
        ref readonly RolloutState hands = ref solver.Steer(CaptureSolveContext(dt), heading);
        heading = hands.Heading;
        ownLine = solver.OwnLine;
        TargetLateral = hands.TargetLine;
        DesiredSlideAngle = hands.Solution.ControlAngle;
        SlideCommitInput = hands.Input.Commitment;
        SafetyIntervention = solver.IsCareful;
        // The solver's SpeedScale acts on the speed asked of the car only; the prediction
        // parameters were captured with the unscaled TargetSpeed.
        WriteControls(solver.SpeedScale * TargetSpeed, Humanise(hands.Input.Steering, dt), accelerator: 1f, ComputeBrake());
        return true;
    }

    /// <summary>
    /// Sustain and Carry are both reported as a held slide, and Straight falls to the default.
    /// </summary>
    static CornerPlanPhase PlanPhaseOf(DriftPhase phase) => phase switch
    {
        DriftPhase.Prepare => CornerPlanPhase.Setup,
        DriftPhase.Entry => CornerPlanPhase.Initiation,
        DriftPhase.Sustain or DriftPhase.Carry => CornerPlanPhase.Hold,
        DriftPhase.Transition => CornerPlanPhase.Transition,
        DriftPhase.Exit => CornerPlanPhase.Exit,
        _ => CornerPlanPhase.Straight,
    };

    /// <summary>
    /// Needs a solver, so it is called only after the null check in ApplyPredictiveDrift.
    /// </summary>
    SolveContext CaptureSolveContext(float dt)
    {
        float speed = solver.Speed;
        // Used twice below: it narrows StraightMargin from the wall clearance to the lane edge,
        // and tells the solver that room is short.
        bool shortOfRoom = traffic.Now.IsBeside || traffic.StepsAside;
        // The horizon of 0.8 s and the continuation of 0.2 s make 50 steps at 0.02 s; at 0.01 s
        // the cap of 96 leaves 0.96 s. The lane frequency is 1.3 at 7.5 m/s and stays at 2.6 from
        // 15 m/s up, while evading uses 4 at any speed.
        return new SolveContext
        {
            Parameters = car.CapturePredictionParameters(TargetSpeed),
            Profile = SteerInputProfileSettings.LoadDefault().touch,
            Settings = Predictive,
            Schedule = solver.Maneuver.Schedule,
            PadRate = UISteeringJoystick.BotPadRate,
            PadSmoothing = UISteeringJoystick.BotPadSmoothing,
            Dt = dt,
            Steps = Clamp(CeilToInt((Predictive.horizonSeconds + ContinuationSeconds) / dt), 8, MaximumRolloutSteps),
            HalfWidth = car.BodyHalfWidth,
            HalfLength = car.BodyHalfLength,
            LineScale = LineUse * Clamp01(Predictive.driftLineUse),
            LineBias = ClampSigned(solver.Maneuver.LineError + 0.4f * solver.Maneuver.StyleVariation, WidestStyleBias),
            LineMargin = 0.5f * speed * dt + float.Hypot(car.BodyHalfWidth, car.BodyHalfLength)
                + Predictive.clearanceMargin + Predictive.modelErrorBudget,
            Detour = TacticalOffset + Mistakes.LineOffset,
            LaneFrom = traffic.Now.LaneFrom,
            LaneTo = traffic.Now.LaneTo,
            StraightMargin = car.BodyHalfWidth + (IsPassing || shortOfRoom ? BotTraffic.LaneEdge : WallClearance),
            KeepsLane = IsPassing || traffic.Now.IsSoonBeside || traffic.StepsAside,
            IsShortOfRoom = shortOfRoom,
            ScrapesOnPurpose = Mistakes.Scrapes,
            LaneFrequency = traffic.Now.Evades ? EvasionFrequency : LaneFrequency * MathF.Min(speed / BriskLaneSpeed, 1f),
            HandRate = ComputeHandRate(CornerPlanPhase.Hold),
            TransitionHandRate = ComputeHandRate(CornerPlanPhase.Transition),
            Pace = car.ExternalPaceMultiplier,
            LookAheadScale = LookAheadScale,
            FarWindow = Clamp(0.85f * speed + 3f, 8f, 42f),
            NearWindow = Clamp(0.35f * speed + 3f, 3f, 42f),
        };
    }
}
