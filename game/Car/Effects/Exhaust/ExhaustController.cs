using Vantor.App;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>
/// Everything that leaves a car's tailpipes: smoke that thickens with the revs, backfires, the flames of the limiter and the nitro.
/// It asks nothing of the car but what a replayed or idling one can answer too.
/// </summary>
public sealed partial class ExhaustController : Component
{
    const string Tune = "Effects/Exhaust";
    const float DriftingFrom = 0.15f, DriftingShare = 0.5f, LeastPipe = 0.001f;

    /// <summary>Farther off, nobody can tell whether a car smokes; flames are seen a little farther.</summary>
    const float SmokeMetres = 30f, FlameMetres = 90f;

    /// <summary>Seconds in which a full flame goes out.</summary>
    const float FlameFall = 0.12f;

    /// <summary>The tailpipes. Each one's forward is the way out, and its x scale the pipe's size.</summary>
    [Authored(Optional = true)] Node[] ports = [];
    [Authored] BackfireFlameSettings flameSettings;
    [Authored] public Color flameTint = new(2.2f, 0.38f, 0.025f), flameCoreTint = new(3.1f, 2.25f, 1.15f);
    [Authored] public Color flameSheathTint = new(0.025f, 0.42f, 2.5f);
    [Authored] public float flameBrightness = 0.92f, maxFlameLength = 0.62f;
    [Authored] public bool enableFlameLight = true;
    [Authored] public float flameLightIntensity = 4.5f;

    /// <summary>The ends of ranges, of which the upper ones give the flame its length and radius.</summary>
    [Authored] public Vector2 flameLifetime = new(0.07f, 0.16f), flameStartSize = new(0.12f, 0.26f), flameStartSpeed = new(6f, 12f);

    /// <summary>The share of the revs from which the exhaust burns by itself.</summary>
    [Authored] public float highRpmFlameStart = 0.9f;

    CarController_V2? car;
    IVehiclePresentationSource source;
    PortRuntime[] runtime;
    bool portsBuilt;
    float revFlameStrength;

    struct PortRuntime
    {
        public Node Port;
        public ParticleSystem Smoke;
        public ExhaustFlameVfx? Flame;    // none on the trucks
    }

    public Node[] PortAnchors => ports;
    public BackfireFlameSettings FlameSettings => BackfireFlameSettings.Resolve(flameSettings);

    /// <summary>How much smoke an idling car on show makes beyond its usual, from 0 to 1.</summary>
    public float IdleSmokeShowcase { get; set; }

    /// <summary>The flame that burns most fiercely, if any does.</summary>
    public ExhaustFlameVfx? BrightestFlame
    {
        get
        {
            ExhaustFlameVfx? brightest = null;
            foreach (PortRuntime port in runtime ?? [])
                if (port.Flame.OrNull() is { Energy: > 0f } flame && flame.Energy > (brightest?.Energy ?? 0f)) brightest = flame;
            return brightest;
        }
    }

    internal IVehiclePresentationSource PresentationSource => source;

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>The car's own, made if it has none.</summary>
    public static ExhaustController Of(CarController_V2 car) => car.Node.FindInChildren<ExhaustController>()
        ?? car.Node.Add(Definitions.Fill(new ExhaustController(), Assets.Load<DataAsset>(Tune)!.Text, Tune));

    /// <summary>From now on it presents another car.</summary>
    public void SetSource(IVehiclePresentationSource value) => source = value;

    public void SetPorts(Node[]? anchors)
    {
        ports = anchors ?? [];
        RebuildEffects();
    }

    public void RebuildEffects()
    {
        if (!portsBuilt) return;
        TearDown();
        BuildPorts();
    }

    /// <summary>The share of its revs at which a car turns, from idling to the red line.</summary>
    internal static float RpmShare(IVehiclePresentationSource? source) =>
        source == null ? 0f : InverseLerp(source.IdleRpm, source.RedlineRpm, source.Rpm);

    protected override void OnCreate()
    {
        car = Node.FindInParents<CarController_V2>();
        source ??= car!;
    }

    protected override void OnFirstFrame()
    {
        lastGear = source?.Gear ?? 1;
        lastWorldPosition = Node.Position;
        BuildPorts();
    }

    protected override void OnDisable()
    {
        if (ReplayPause.Halts(this, source)) return;
        nitroRearSmoke?.StopAndClear();
        revFlameStrength = nitroFlameStrength = 0f;
        foreach (PortRuntime port in runtime ?? [])
        {
            port.Smoke?.StopAndClear();
            port.Flame.OrNull()?.SetSustained(0f);
        }
    }

    protected override void OnDestroy()
    {
        TearDown();
        nitroRearSmoke.OrNull()?.Node.Parent!.Destroy();
    }

    protected override void OnLateFrame()
    {
        TrackAirflow();
        if (runtime == null || !source.IsAlive()) return;
        PresentNitro();

        float revs = RpmShare(source), calm = source.DriftFactor > DriftingFrom ? DriftingShare : 1f;
        FirePops(calm);

        float away = GroundFx.ViewMetres(Node.Position), smokeMetres = SmokeMetres * MathF.Min(1f, 2f * GraphicsProfileController.Current.EffectDensity);
        float burning = calm * MathF.Max(highRpmFlameStart < 1f ? InverseLerp(highRpmFlameStart, 1f, revs) : 0f, source.RevLimiterPulse);
        revFlameStrength = Dying(revFlameStrength, burning);
        SmokeLook smoke = LookAt(revs);
        for (int i = 0; i < runtime.Length; i++)
        {
            ref PortRuntime port = ref runtime[i];
            if (port.Port == null) continue;
            DriveSmoke(port, smoke, away < smokeMetres);
            port.Flame?.SetSustained(away < FlameMetres ? MathF.Max(revFlameStrength, nitroFlameStrength) : 0f);
            port.Flame?.SetAirflow(windVelocityWorld);
        }
    }

    static float Dying(float strength, float wanted) => MathF.Max(wanted, strength - Time.Frame / FlameFall);

    static float SizeOf(Node port) => MathF.Max(LeastPipe, port.LocalScale.X);

    void BuildPorts()
    {
        runtime = new PortRuntime[ports.Length];
        bool burns = VehicleTraitResolver.SpitsFlames(car.OrNull()?.AppliedDefinition);
        for (int i = 0; i < ports.Length; i++)
        {
            if (!ports[i].IsAlive()) continue;
            runtime[i] = new PortRuntime { Port = ports[i], Smoke = BuildSmoke(i), Flame = burns ? BuildFlame(i) : null };
        }
        portsBuilt = true;
    }

    void TearDown()
    {
        foreach (PortRuntime port in runtime ?? [])
        {
            port.Smoke.OrNull()?.Node.Destroy();
            port.Flame.OrNull()?.Node.Destroy();
        }
        runtime = null!;
    }

    ExhaustFlameVfx BuildFlame(int index)
    {
        float size = MathF.Max(0.05f, SizeOf(ports[index]));
        float radius = MathF.Max(0.045f, Clamp(MathF.Sqrt(size), 0.62f, 1.8f) * flameStartSize.Y * 0.62f);
        float length = Clamp(MathF.Pow(size, 0.08f), 0.9f, 1.08f) * flameStartSpeed.Y * flameLifetime.Y * 0.82f;
        var flame = new Node($"ExhaustFlame_{index}", ports[index]) { Layer = ports[index].Layer }.Add<ExhaustFlameVfx>();
        flame.Initialize(radius, Clamp(length, 0.36f, MathF.Max(0.45f, 1.25f * maxFlameLength)), flameTint, flameCoreTint, flameSheathTint,
            flameBrightness, enableFlameLight, flameLightIntensity / MathF.Sqrt(MathF.Max(1f, ports.Length)), FlameSettings);
        return flame;
    }
}
