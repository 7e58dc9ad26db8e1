/*
 * Acts as the source of driving values for the exhaust of a parked car, with no speed, gear 1 and
 * revs made from noise. Attach adds or wakes the component and calls Refresh, which finds the
 * exhaust parts, switches them on and names this as their source. Each late frame counts down to
 * the next Refresh, then works out Rpm and ShakeBoost and hands the boost to the shake
 * controllers.
 */
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>Lets the engine of a standing car tick over: its revs hunt a little, and its exhaust shivers and smokes.</summary>
public sealed class IdleEngineDisplay : Component, IVehiclePresentationSource
{
    const string FallbackPort = "IdleSmokePort";
    const float RescanInterval = 0.5f, FallbackIdleRpm = 850f, FallbackRedlineRpm = 7500f, HuntFrequency = 0.6f;

    [Authored] public float idleHuntRpm = 45f, lopeFrequency = 1.35f, exhaustShakeBoost = 5f, exhaustSmokeShowcase = 1f;

    CarController_V2? car;
    readonly List<ExhaustShakeController> shakeControllers = [];
    ExhaustController? exhaust;
    float rescanTimer;
    bool warnedAboutPorts;

    public float Speed => 0f;
    public float SpeedKmh => 0f;
    public float Rpm { get; private set; }
    public float IdleRpm => car.OrNull()?.IdleRpm ?? FallbackIdleRpm;
    public float RedlineRpm => car.OrNull()?.RedlineRpm ?? FallbackRedlineRpm;
    public float DriftFactor => 0f;
    public float RevLimiterPulse => 0f;
    public float Brake => 0f;
    public int Gear => 1;

    /// <summary>How far the engine is revved up, from 0 to 1.</summary>
    public float Rev { get; set; }

    /// <summary>How hard the uneven idle shakes the exhaust just now.</summary>
    public float ShakeBoost { get; private set; }

    public static IdleEngineDisplay? Attach(CarController_V2 car)
    {
        if (!car.IsAlive()) return null;
        var idle = car.Node.GetOrAdd<IdleEngineDisplay>();
        // MakeStaticDisplay switches this component off along with the exhaust's, so call Attach
        // after it.
        idle.Enabled = true;
        idle.Refresh();
        return idle;
    }

    /// <summary>Picks up exhaust parts that were fitted since.</summary>
    public void Refresh()
    {
        car ??= Node.Get<CarController_V2>();
        exhaust = Node.FindInChildren<ExhaustController>();
        if (exhaust != null) Smoke(exhaust);
        // Checked after Smoke, which may have supplied a port, and logged once per component since
        // Refresh repeats.
        if (!warnedAboutPorts && exhaust?.PortAnchors is not { Length: > 0 })
        {
            warnedAboutPorts = true;
            Log.Warning(exhaust == null
                ? $"[IdleEngineDisplay] '{Node.Name}' has no ExhaustController, so the idle runs without smoke."
                : $"[IdleEngineDisplay] '{Node.Name}' has no tailpipe ports: the fitted exhaust design carries no tip anchors, "
                    + "so there is nowhere for the idle smoke to come out of.");
        }
        shakeControllers.Clear();
        Node.CollectInChildren(shakeControllers);
        foreach (ExhaustShakeController shake in shakeControllers) shake.Enabled = true;
    }

    /// <summary>
    /// A zero timer makes the first late frame rescan; until Refresh has found the car, IdleRpm is
    /// the fallback of 850.
    /// </summary>
    protected override void OnEnable() => (rescanTimer, Rpm) = (0f, IdleRpm);

    protected override void OnLateFrame()
    {
        rescanTimer -= Time.Frame;
        if (rescanTimer <= 0f)
        {
            rescanTimer = RescanInterval;
            Refresh();
        }
        // Noise from 0 to 1 becomes -1 to 1, so an idle of 850 wanders between 805 and 895. Rev
        // then blends towards the redline, where the wander is gone.
        Rpm = Maths.Lerp(IdleRpm + idleHuntRpm * (2f * Noise.Perlin(Time.Now * HuntFrequency, 7.3f) - 1f), RedlineRpm, Rev);
        // With the default boost of 5 this runs from 3.5 to 5 at idle and from 7 to 10 at full
        // revs.
        ShakeBoost = (0.7f + 0.3f * Noise.Perlin(Time.Now * lopeFrequency, 0.37f)) * exhaustShakeBoost * (1f + Rev);
        foreach (ExhaustShakeController shake in shakeControllers) shake.IdleShakeBoost = ShakeBoost;
    }

    void Smoke(ExhaustController pipes)
    {
        pipes.SetSource(this);
        (pipes.IdleSmokeShowcase, pipes.Enabled) = (exhaustSmokeShowcase, true);
        // Existing ports win; a fallback is made only if the mount yields an anchor, and is looked
        // up by name before a new one is added.
        if (pipes.PortAnchors.Length > 0 || Node.FindInChildren<ExhaustMount>()?.ResolveAnchor() is not { } anchor) return;
        pipes.SetPorts(
            [anchor.Find(FallbackPort) ?? new Node(FallbackPort, anchor) { Layer = anchor.Layer, LocalRotation = Turn.AboutUp(180f) }]);
    }
}
