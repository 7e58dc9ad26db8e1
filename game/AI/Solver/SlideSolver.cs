using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>
/// Driving by prediction. The driver steers by a plan and moves a model of the car along it; a guard renews the plan at intervals, and
/// at once when car and model part. Once a car has been moved by hand, its driver begins with a new solver.
/// </summary>
public sealed partial class SlideSolver
{
    const int DepartureDebounceTicks = 2;
    const float OverrideTolerance = 0.02f;

    readonly BotDriver driver;
    readonly CarController_V2 car;
    readonly BotRoadGeometry geometry;
    readonly PredictiveDriftProfile settings;
    readonly SlidePolicy policy;

    /// <summary>The car with its driver's thumb, as it is and as the plan expected it.</summary>
    RolloutState live, model;
    SolveContext modelContext;
    DriftStatus status;
    Vector2 rawCommand;
    int ticks, schedulerTick, departureTicks;
    bool hasRoad, isUrgent;
    float yawError, slipError;

    public SlideSolver(BotDriver driver, BotRoadGeometry geometry)
    {
        this.driver = driver;
        this.geometry = geometry;
        car = driver.Car;
        settings = driver.Settings.predictiveDrift;
        Maneuver = new SlideManeuver(driver, geometry);
        policy = new SlidePolicy(driver, geometry, Maneuver);
        live.Cursor = geometry.IndexAtDistance(car.RoadDistance);
        driver.SlideRecord.Coverage.Interrupt();
    }

    public BotRoadGeometry Geometry => geometry;
    public int Cursor => live.Cursor;
    public float Speed => live.Car.Velocity.Length();
    public SlideManeuver Maneuver { get; }

    /// <summary>The slide that is wanted here.</summary>
    public DriftIntent Intent { get; private set; }

    /// <summary>Where the driver would be here on an empty road.</summary>
    public float OwnLine { get; private set; }
    public bool IsCareful { get; private set; }
    public float SpeedScale => plan.SpeedScale;

    /// <summary>Metres between the car and where its plan expected it.</summary>
    public float Error { get; private set; }
    public string Reason { get; private set; } = "Reset";

    public void LoseRoad() => hasRoad = false;

    public void ReadRoad(float dt)
    {
        schedulerTick = BotPredictionScheduler.BeginTick(settings.sceneGuardsPerTick);
        ticks++;
        recovery = MathF.Max(0f, recovery - dt);
        live.Car = car.CapturePredictionState();

        float distance = car.RoadDistance;
        bool teleported = MathF.Abs(geometry.Ahead(geometry.DistanceAt(live.Cursor), distance)) > DriftCoverage.LongestStep;
        if (!hasRoad || teleported) live.Cursor = geometry.IndexAtDistance(distance);
        live.Cursor = geometry.Advance(live.Car.Position, live.Cursor);
        hasRoad = true;
        isUrgent |= Maneuver.Follow(distance, Speed, live.Cursor);
        Intent = Maneuver.IntentAt(Maneuver.Schedule, distance);
        Maneuver.Watch(Intent, live.Car.BodySlip, live.Input.Commitment);
        if (hasPlan) CompareWithModel();
    }

    /// <returns>The driver's thumb, with the line and the slide that it is after.</returns>
    public ref readonly RolloutState Steer(in SolveContext context, in HeadingFilter heading)
    {
        live.Heading = heading;
        if (ClaimGuard()) RunGuard(context);
        rawCommand = policy.Steer(ref live, context, plan);
        OwnLine = policy.OwnLine(car.RoadDistance, context, plan, out _);
        bool risk = policy.IsAtRisk(live, context, plan);
        isUrgent |= risk;
        IsCareful = risk || recovery > 0f || plan.IsRecovery;

        policy.Steer(ref model, modelContext, plan);
        policy.Step(ref model, modelContext, plan);
        status = Classify();
        driver.SlideRecord.Coverage.DriveTo(car.RoadDistance, geometry, status, Intent);
        return ref live;
    }

    void CompareWithModel()
    {
        planAgeTicks++;
        Error = (model.Car.Position - live.Car.Position).Flat.Length();
        yawError = MathF.Abs(DeltaAngle(model.Car.Yaw, live.Car.Yaw));
        slipError = DeltaAngle(live.Car.BodySlip, model.Car.BodySlip);
        bool departed = Error > settings.modelErrorBudget || yawError > settings.validityAngleDegrees;
        departureTicks = departed ? departureTicks + 1 : 0;

        bool overridden = MathF.Abs(car.SteeringInput - live.Input.Steering) > OverrideTolerance
            || MathF.Abs(car.SlideCommitInput - live.Input.Commitment) > OverrideTolerance;
        if (car.IsWallScraping || car.HasActiveCarContact) RequestGuard("Contact");
        else if (overridden) RequestGuard("CommandOverride");
        else if (departureTicks >= DepartureDebounceTicks) RequestGuard("ModelDeparture");
    }

    void RequestGuard(string reason)
    {
        isUrgent = true;
        Reason = reason;
    }

    DriftStatus Classify()
    {
        if (IsCareful) return DriftStatus.Recovery;
        if (!Intent.DemandsSlip) return DriftStatus.NotRequested;
        if (Intent.MinimumSlip <= car.BodyDriftAngle * Intent.Direction) return DriftStatus.Satisfied;
        if (Intent.Phase is DriftPhase.Entry or DriftPhase.Transition) return DriftStatus.Building;
        return isStyleLimited ? DriftStatus.Limited : DriftStatus.UnderDrift;
    }
}
