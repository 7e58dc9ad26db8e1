/*
 * Shows the other player's car with a local car that is frozen and moved by hand. Spawn builds,
 * dresses and hides it and switches off what would drive it. Receive passes snapshots to the
 * Predictor and reveals the car; Render then takes the predicted pose for each frame, smooths the
 * telemetry and pushes it to visuals, lamps, nitro and engine through Present. Other effects pull
 * their values from the proxy, which is set as their source. Receive and Render must be given the
 * same race clock.
 */
using Vantor.AI;
using Vantor.Audio;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Multiplayer;

/// <summary>
/// The other player's car: a copy that nothing drives but the received snapshots. To its own wheels, lamps, smoke and voices
/// the proxy is the car.
/// </summary>
public sealed partial class RemoteVehicleProxy(CarDefinition definition, CarController_V2 authoredCar) : Component
{
    const float TelemetrySmoothing = 25f, ShortestInterval = 0.0001f;

    CarVisuals? visuals;
    ProceduralEngineAudio? engineAudio;
    RearLightGlowController? rearGlow;

    VehicleSnapshot current;
    Vector3 visualVelocity, visualAngularVelocity;
    /// <summary>
    /// The smoothed values stay in the snapshot's own units and are converted where they are read.
    /// </summary>
    float previousSpeed, longitudinalAcceleration, smoothedSteer, smoothedDrift, smoothedSlipYaw, smoothedRpm;
    /// <summary>
    /// Set by the first successful Render, not by Receive, so snapshots that arrive before it each
    /// place the car anew.
    /// </summary>
    bool hasSample;

    public RemoteCarPredictor Predictor { get; } = new();
    public float Progress => Predictor.Progress;
    public bool IsStale => Predictor.IsStale;

    /// <summary>After the car's own visuals, which would lift the wheels again.</summary>
    protected override int Order => HookOrder.Presentation + 2;

    /// <summary>A car that this game knows, hidden until its first snapshot, and in its stock look until its own has come.</summary>
    public static RemoteVehicleProxy? Spawn(string carId, Node? parent, RaceTrack? road, MultiplayerCarCustomization? customization)
    {
        // Null is returned for an unknown car, one without a template or a model that does not
        // yield a car, so callers must expect it.
        if (ContentRegistry.GetCarById(carId) is not { HasTemplate: true } definition) return null;
        if (definition.Model?.Instantiate<CarController_V2>(parent) is not { } car) return null;
        car.Node.Name = $"Remote_{definition.Id}";
        car.ApplyDefinition(definition);
        car.SetFrozen(true);
        car.SetRoad(road);
        RemoteVehicleProxy proxy = car.Node.Add(new RemoteVehicleProxy(definition, car));
        // Bound before any snapshot can arrive, because the first one looks up its distance on the
        // road.
        proxy.Predictor.Bind(road);
        // A look made for another car is not used; the car then gets its stock parts and paint.
        if (customization != null && customization.CarId == definition.Id) customization.Apply(car, definition);
        else proxy.ApplyStockLoadout();
        CarEffects.Ensure(car);
        // Comes after the dressing and the effects, since it searches the node for the components
        // to silence or feed. It also fills visuals, which the headlights need next.
        proxy.ConfigureLocalPresentation();
        proxy.visuals?.SetHeadlightsOn(StoryRaceContext.ConditionsFor(SelectionState.SelectedTrack).LightsOn);
        car.Node.Active = false;
        return proxy;
    }

    /// <summary>Dresses the car in a look that came after it.</summary>
    public void ApplyCustomization(MultiplayerCarCustomization? customization)
    {
        // No id is compared here: Apply leaves the car alone if the look belongs to another model.
        if (customization == null || !authoredCar.IsAlive()) return;
        customization.Apply(authoredCar, definition);
        // New parts may bring another forced induction, and the visuals must be back under the
        // proxy's control after dressing.
        TakeControl();
    }

    public void Receive(in VehicleSnapshot snapshot, double raceNow)
    {
        // A refused snapshot neither moves the car nor reveals it.
        if (!Predictor.Accept(snapshot, raceNow)) return;
        if (snapshot.IsTeleport || !hasSample) JumpTo(snapshot);
        Node.Active = true;
    }

    public void Render(double raceNow, float deltaTime)
    {
        if (!Predictor.Render(raceNow, deltaTime)) return;
        // Momentum falls below 1 once the newest snapshot is older than 1.5 s. RollingOut then
        // leaves steer, drift, throttle and most flags at zero, and the smoothing below eases the
        // car out of its last state rather than snapping it.
        current = Predictor.Momentum < 1f ? RollingOut(Predictor.Latest) : Predictor.Latest;
        float share = Smooth.Factor(TelemetrySmoothing, deltaTime);
        smoothedSteer += (current.Steer - smoothedSteer) * share;
        smoothedDrift += (current.DriftAngle - smoothedDrift) * share;
        smoothedSlipYaw += (current.SlipYaw - smoothedSlipYaw) * share;
        smoothedRpm += (current.EngineRpm - smoothedRpm) * share;

        (visualVelocity, visualAngularVelocity) = (Predictor.Velocity, Predictor.AngularVelocity);
        Node.SetPose(Predictor.Position, Predictor.Rotation);
        // Speed reads the velocity assigned just above, so this must follow it. The first frame
        // has no earlier speed to compare with and reports 0, and the floor on the interval
        // prevents a division by zero.
        longitudinalAcceleration = hasSample ? (Speed - previousSpeed) / MathF.Max(deltaTime, ShortestInterval) : 0f;
        (previousSpeed, hasSample) = (Speed, true);
        Present();
    }

    protected override void OnLateFrame()
    {
        // Waits for the first Render, as there is no shown pose to ground the wheels for before
        // it.
        if (hasSample) visuals.OrNull()?.ApplyReplayWheelGrounding(Time.Frame);
    }

    /// <summary>Its player is silent. By his last word the car would stand there at full throttle, leaning, burning and sparking.</summary>
    VehicleSnapshot RollingOut(in VehicleSnapshot last) => new()
    {
        Flags = last.Flags & VehicleVisualFlags.Headlights,
        EngineRpm = (ushort)Maths.Lerp(IdleRpm, last.EngineRpm, Predictor.Momentum),
        EngineRedlineRpm = last.EngineRedlineRpm,
        Gear = last.Gear,
    };

    /// <summary>
    /// Sets the smoothed values outright. If they were eased, the car would arrive with the
    /// steering, drift and engine speed of the place it left.
    /// </summary>
    void JumpTo(in VehicleSnapshot snapshot)
    {
        current = snapshot;
        (smoothedSteer, smoothedDrift, smoothedSlipYaw) = (snapshot.Steer, snapshot.DriftAngle, snapshot.SlipYaw);
        smoothedRpm = snapshot.EngineRpm;
        (visualVelocity, visualAngularVelocity) = (snapshot.LinearVelocity, snapshot.AngularVelocity);
        Node.SetPose(snapshot.Position, snapshot.Rotation);
        visuals.OrNull()?.ResetReplayPresentation();
    }

    void Present()
    {
        bool shifting = HasFlag(VehicleVisualFlags.Shifting);
        if (visuals.IsAlive())
        {
            visuals.SetHeadlightsOn(HasFlag(VehicleVisualFlags.Headlights));
            visuals.SetReplayVisualState(
                HasFlag(VehicleVisualFlags.Brake), SteerAngle, DriftAngle, SlipYaw, longitudinalAcceleration, shifting);
        }
        // The glow takes the brake pressure as a share from 0 to 1, while the visuals above get
        // only the on or off flag.
        rearGlow.OrNull()?.SetReplayBrakePressure(Brake);
        Nitro?.Mirror(HasFlag(VehicleVisualFlags.Nitro), Time.Frame);
        // The engine voice gets the smoothed speed, but throttle and limiter straight from the
        // current snapshot, so those change at once.
        engineAudio.OrNull()?.SetReplayState(
            Rpm, RedlineRpm, Unpack(current.Throttle), Gear, shifting, RevLimiterPulse, Speed, Nitro?.Pressure01 ?? 0f);
    }

    void ApplyStockLoadout()
    {
        // Follows the same order as a received look: context, parts, engine sound, then the
        // dressing.
        authoredCar.ConfigurePerformanceContext(SelectionState.SelectedTrack, VehiclePerformanceModeResolver.ResolveCurrent());
        // The empty list stands for a car without upgrades.
        authoredCar.ApplyUpgrades([]);
        if (authoredCar.Node.FindInChildren<ProceduralEngineAudio>() is { } engine)
        {
            engine.ApplyPreset(definition.engineAudio);
            // Without an engine preset the muffler is the enum's default value.
            engine.SetMuffler(definition.engineAudio?.mufflerVariant ?? default);
        }
        DisplayCarDresser.Dress(authoredCar, CarPreviewRequest.ForStockCar(definition));
    }

    void ConfigureLocalPresentation()
    {
        Puppet.Freeze(Node);
        foreach (Component part in Node.FindAllInChildren<Component>())
        {
            // The proxy is itself a component on this node, so it must be passed over or it could
            // switch itself off.
            if (part != this && Puppet.Drives(part)) part.Enabled = false;
        }
        // The local player must go on hearing from their own place, not from this car.
        foreach (AudioListener listener in Node.FindAllInChildren<AudioListener>()) listener.Enabled = false;
        Node.GetOrAdd<RivalDetail>();

        (visuals, engineAudio) = (Node.Get<CarVisuals>(), Node.FindInChildren<ProceduralEngineAudio>());
        rearGlow = Node.FindInChildren<RearLightGlowController>();
        // From here on the effects are pointed at the proxy, since the frozen car has no motion of
        // its own to report. Those that this car lacks are skipped.
        Node.FindInChildren<SimpleTyreSmoke>()?.SetSource(this);
        Node.Get<TyreMarkController>()?.SetSource(this);
        if (Node.FindInChildren<ProceduralTyreAudio>() is { } tyres)
        {
            tyres.SetSource(this);
            tyres.BeginReplayControl();
        }
        Node.FindInChildren<ExhaustController>()?.SetSource(this);
        Node.Get<CarImpactFeedback>()?.SetSource(this);
        Node.Get<CarWindLinesController>()?.SetSource(this);
        Node.Get<BodyWindLinesController>()?.SetSource(this);
        Node.Get<PositionLightTrailController>()?.SetSource(this);
        // The loop above may have switched the engine sound off along with the driving parts, and
        // here it is fed by Present.
        engineAudio?.Enabled = true;
        engineAudio?.BeginReplayControl();
        // Comes last because it works on the engine and visuals found above.
        TakeControl();
    }

    /// <summary>
    /// Runs at spawn and again after every later look, so it must bear being repeated.
    /// </summary>
    void TakeControl()
    {
        engineAudio?.SetForcedInductionState(authoredCar.ForcedInduction);
        visuals?.BeginReplayControl(this);
        Node.Get<CarUnderglowController>()?.BeginReplayControl();
    }
}
