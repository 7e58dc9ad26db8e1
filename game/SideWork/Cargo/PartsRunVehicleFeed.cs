/*
 * Samples the truck's motion each physics step and passes it to the cargo payload, together with
 * wall hits. Bind comes first: it records where the payload sits on the car, prepares the payload
 * and subscribes to the car. From then on the mode, the pause and the state of time decide,
 * through UpdateGate, whether the cargo runs. A running step checks the cargo, then loads it with
 * the sampled frame, or with gravity alone when there is none.
 */
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>
/// Settling lets the cargo run under gravity alone; Driving adds the truck's motion and its wall
/// hits.
/// </summary>
public enum CargoFeedMode { Off, Driving, Settling }

/// <summary>Hands the truck's motion and its knocks to the cargo, and decides when the cargo moves at all.</summary>
public sealed class PartsRunVehicleFeed : Component
{
    const float CountedSeverity = 0.15f;

    [Authored] float driftMinimumSpeed = 8f;    // m/s

    CarController_V2 car;
    Body vehicleBody;
    WorkshopPayload payload;
    bool subscribed, paused;
    Vector3 mountLocalPosition;
    Quaternion mountLocalRotation = Quaternion.Identity;

    public CargoFeedMode Mode { get; private set; }
    public int Impacts { get; private set; }
    public float PeakRawLateral { get; private set; }
    public float PeakMapped { get; private set; }

    // Losing the window's focus holds time itself. A gate of the cargo's own would let the truck drive on with its load glued down.
    bool Live => Mode != CargoFeedMode.Off && !paused && !Time.Held && Time.Scale > 0f;

    public bool Bind(CarController_V2 source, Body body, WorkshopPayload rig)
    {
        // Has to come before car is replaced, or the handler would stay on the old car.
        Unsubscribe();
        car = source;
        vehicleBody = body;
        payload = rig;
        paused = false;
        Mode = CargoFeedMode.Off;
        if (car == null || payload == null || body?.Node != car.Node || !payload.Node.IsWithin(car.Node)) return false;
        mountLocalPosition = car.Node.PointToLocal(payload.Node.Position);
        mountLocalRotation = car.Node.Rotation.Inverted() * payload.Node.Rotation;
        if (!payload.Bind() || !payload.ResetForAttempt()) return false;
        Subscribe();
        return true;
    }

    public void SetMode(CargoFeedMode value)
    {
        if (value == Mode) return;
        Mode = value;
        // Forgets the last velocity, so that whatever changed between modes is not felt as a jolt.
        payload?.Sampler.Invalidate();
        UpdateGate();
    }

    public void SetPaused(bool value)
    {
        paused = value;
        UpdateGate();
    }

    public void ResetDiagnostics() => (Impacts, PeakRawLateral, PeakMapped) = (0, 0f, 0f);

    protected override void OnEnable() => Subscribe();

    protected override void OnDisable()
    {
        SetMode(CargoFeedMode.Off);
        Unsubscribe();
    }

    protected override void OnPhysicsStep()
    {
        UpdateGate();
        if (payload is not { Running: true } || !vehicleBody.IsAlive()) return;
        // Judges where the cargo stands before this step's load is added.
        payload.CheckCompletedStep(Time.Step);
        Quaternion bed = vehicleBody.Rotation * mountLocalRotation;
        bool driven = TrySample(bed, out CargoLoadFrame frame);
        payload.ApplyLoad(driven ? frame : WorkshopPayload.GravityOnly(bed), Time.Step);
    }

    bool TrySample(Quaternion bed, out CargoLoadFrame frame)
    {
        frame = default;
        if (Mode != CargoFeedMode.Driving) return false;
        // Taken at the payload's mount, so turning counts: 1 rad/s of yaw with the mount 2 m
        // behind the centre of mass adds 2 m/s sideways.
        Vector3 velocity = vehicleBody.VelocityAt(vehicleBody.Position + vehicleBody.Rotation * mountLocalPosition);
        float drift = car.ActualSpeed >= driftMinimumSpeed ? car.DriftFactor : 0f;
        CargoLoadSampler sampler = payload.Sampler;
        if (!sampler.Sample(velocity, bed, Physics.Gravity, car.TeleportRevision, drift, Time.Step, out frame)) return false;
        // The sampler caps the raw value before storing it, so this peak stays within that cap.
        PeakRawLateral = MathF.Max(PeakRawLateral, MathF.Abs(sampler.LastRawLocal.X));
        PeakMapped = MathF.Max(PeakMapped, sampler.LastMappedLocal.Length());
        return true;
    }

    void UpdateGate() => payload.OrNull()?.SetRunning(Live);

    void OnWallHit(float side, float severity)
    {
        if (Mode != CargoFeedMode.Driving) return;
        // Light scrapes reach the payload but do not count.
        if (severity > CountedSeverity) Impacts++;
        payload.TruckWallHit(side, severity);
    }

    void Subscribe()
    {
        // Bind and OnEnable both call this, since either may come first; the flag stops a second
        // subscription.
        if (subscribed || car == null || payload == null || !IsRunning) return;
        car.WallHit += OnWallHit;
        subscribed = true;
    }

    void Unsubscribe()
    {
        if (subscribed) car.WallHit -= OnWallHit;
        subscribed = false;
    }
}
