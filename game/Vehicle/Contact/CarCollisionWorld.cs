/*
 * Runs the contact solver once per physics step for the registered cars. Register creates the one
 * instance when none is alive; from then on OnPhysicsStep captures the running cars as bodies,
 * lets the solver correct them, and hands each car its solved motion and a report of what it
 * touched. stepCars is filled in step with solver.Bodies, so one index names the same car in both.
 * The predictions outlive their step: the next capture compares them with where the cars really
 * ended, which feeds PeakPredictionError.
 */
using System.Diagnostics;

namespace Vantor.Vehicle;

/// <summary>After every car has had its step, and before any has moved, keeps them all apart and between the walls.</summary>
public sealed class CarCollisionWorld : Component
{
    readonly record struct Prediction(CarController_V2 Car, Vector2 Com, uint Revision);

    /// <summary>A car further than this from its prediction was put there.</summary>
    const float PlacedDistance = 1f;

    static CarCollisionWorld? instance;

    readonly List<CarController_V2> registered = new(CollisionSettings.MaxBodies);
    readonly CarCollisionSolver solver = new();
    readonly List<CarController_V2> stepCars = new(CollisionSettings.MaxBodies);
    readonly List<Prediction> predictions = new(CollisionSettings.MaxBodies);

    public static int StepIndex { get; private set; }
    public static CollisionStepStats LastStats { get; private set; }
    public static float LastMilliseconds { get; private set; }
    public static float PeakMilliseconds { get; private set; }

    /// <summary>The deepest overlaps since <see cref="ResetPeaks"/>, as negative gaps in metres.</summary>
    public static float PeakWallOverlap { get; private set; }
    public static float PeakPairOverlap { get; private set; }

    /// <summary>How far a car ended from where the solver put it. Anything but nearly 0 means that the integration has changed.</summary>
    public static float PeakPredictionError { get; private set; }

    /// <summary>
    /// Capturing reads the force, torque and velocity that the cars' own steps have left on their
    /// bodies, so it has to follow them.
    /// </summary>
    protected override int Order => HookOrder.Last;

    public static void Register(CarController_V2 car)
    {
        if (car == null) return;
        if (!instance.IsAlive())
        {
            instance = new Node(nameof(CarCollisionWorld)).Add<CarCollisionWorld>();
            instance.Node.KeepAcrossScenes();
        }
        if (!instance.registered.Contains(car)) instance.registered.Add(car);
    }

    public static void ResetPeaks() => LastMilliseconds = PeakMilliseconds = PeakWallOverlap = PeakPairOverlap = PeakPredictionError = 0f;

    protected override void OnDestroy()
    {
        if (instance == this) instance = null;
        StepIndex = 0;
        ResetPeaks();
    }

    protected override void OnPhysicsStep()
    {
        long started = Stopwatch.GetTimestamp();
        StepIndex++;
        // This has to come before the predictions are cleared, since it checks the cars against
        // those of the step before.
        CaptureCars(Time.Step);
        predictions.Clear();
        LastStats = default;
        if (solver.BodyCount > 0) SolveAndReport(Time.Step);
        stepCars.Clear();
        LastMilliseconds = (float)Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        PeakMilliseconds = MathF.Max(PeakMilliseconds, LastMilliseconds);
    }

    void CaptureCars(float dt)
    {
        solver.BeginStep();
        // Backwards, so that removing a dead car does not shift the ones still to be visited.
        for (int i = registered.Count - 1; i >= 0; i--)
        {
            var car = registered[i];
            if (!car.IsAlive()) registered.RemoveAt(i);
            else if (car.IsRunning && solver.BodyCount < CollisionSettings.MaxBodies && car.TryCaptureCollisionBody(dt, out var body))
            {
                TrackPrediction(car, body.Com);
                // The body count was tested above, so this cannot return -1, and stepCars keeps
                // the same indices as the bodies.
                solver.AddBody(body, car.CollisionWalls);
                stepCars.Add(car);
            }
        }
    }

    void SolveAndReport(float dt)
    {
        solver.Solve(dt);
        for (int i = 0; i < solver.BodyCount; i++)
        {
            ref var body = ref solver.Bodies[i];
            var car = stepCars[i];
            car.ApplyCollisionSolution(body);
            car.ReceiveCollisionReport(body, body.ContactBody < 0 ? null : stepCars[body.ContactBody]);
            predictions.Add(new(car, body.Com + body.SolvedVelocity * dt, car.TeleportRevision));
        }
        LastStats = solver.Stats;
        PeakWallOverlap = MathF.Min(PeakWallOverlap, solver.Stats.MinWallGap);
        // With the kept gap added back, a MinPairGap of -0.05 counts as an overlap of -0.02, while
        // -0.02 becomes 0.01 and leaves the peak alone.
        PeakPairOverlap = MathF.Min(PeakPairOverlap, solver.Stats.MinPairGap + CollisionSettings.CarSlop);
    }

    void TrackPrediction(CarController_V2 car, Vector2 com)
    {
        foreach (var prediction in predictions)
        {
            // A changed revision makes the old prediction void: the distance would say nothing
            // about the integration.
            if (prediction.Car != car || prediction.Revision != car.TeleportRevision) continue;
            float error = Vector2.Distance(com, prediction.Com);
            if (error < PlacedDistance) PeakPredictionError = MathF.Max(PeakPredictionError, error);
        }
    }
}
