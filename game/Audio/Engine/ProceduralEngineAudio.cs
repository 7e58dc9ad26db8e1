using Vantor.Vehicle;

namespace Vantor.Audio;

/// <summary>
/// The voice of a car's engine, made in the source on its node. It follows the car's controller, or idles for a menu, or plays
/// the states that a replay feeds it.
/// </summary>
public sealed partial class ProceduralEngineAudio : Component, IProceduralAudioVoice
{
    const float IdleThrottle = 0.08f;

    /// <summary>Followed when there is no running controller among the parents.</summary>
    [Authored(Optional = true)] public CarController_V2 car;

    readonly MainThreadAudioWatchdog mainThreadWatchdog = new();
    readonly AudioFilterHeartbeat filterHeartbeat = new();
    AudioSource source;
    CarController_V2 carV2;
    bool carV2Searched, replayControl, idlePreview, scriptedDisplay, started;
    EngineState state = new();
    float drivenThrottleSlew = 1f;

    /// <summary>The level of the nitro layer in every voice.</summary>
    public static float NativeNitroMix { get; set; } = 1f;

    public EngineState State => state;

    /// <summary>How far an engine that idles for a menu is revved up, from 0 to 1.</summary>
    public float PreviewRev { get; set; }

    bool IProceduralAudioVoice.IsFilterExpectedToRun => source is { Enabled: true, IsPlaying: true };
    double IProceduralAudioVoice.SecondsSinceFilterCallback => filterHeartbeat.SecondsSincePulse;

    protected override int Order => HookOrder.Presentation;

    CarController_V2 LiveCar => carV2.IsAlive() && (carV2.IsRunning || scriptedDisplay) ? carV2 : null;

    public void PlayIdlePreview(float idleRpm, float redlineRpm)
    {
        float idle = Math.Max(idleRpm, 1f);
        (idlePreview, state.minRpm, state.maxRpm) = (true, idle, Math.Max(redlineRpm, idle + 1f));
        HoldIdle();
        EnsurePlaying();
    }

    /// <summary>Follows the car's controller from now on even while that is disabled.</summary>
    public void BeginScriptedDisplay() => (idlePreview, scriptedDisplay, replayControl, Enabled) = (false, true, false, true);

    public void BeginReplayControl()
    {
        (idlePreview, replayControl, state.nitroPressure) = (false, true, 0f);
        EnsurePlaying();
    }

    public void EndReplayControl() => replayControl = false;

    public void SetReplayState(float rpm, float redlineRpm, float throttle, int gear, bool shifting, float limiterPulse, float speed)
    {
        replayControl = true;
        if (!float.IsFinite(rpm + redlineRpm + throttle + limiterPulse + speed)) return;
        state.minRpm = state.minRpm > 1f ? Math.Min(rpm, state.minRpm) : rpm;
        state.maxRpm = Math.Max(redlineRpm, state.minRpm + 1f);
        state.rpm = Maths.Clamp(rpm, state.minRpm, state.maxRpm);
        state.throttle = shifting ? 0f : Maths.Clamp01(throttle);
        (state.shifting, state.gear) = (shifting, Math.Max(gear, 1));
        (state.limiterPulse, state.speed) = (Maths.Clamp01(limiterPulse), Math.Abs(speed));
    }

    void IProceduralAudioVoice.PrimeHeartbeat() => filterHeartbeat.Pulse();

    void IProceduralAudioVoice.RestartPlayback() => Restart();

    void IProceduralAudioVoice.RecoverAfterAudioReset() => Restart();

    protected override void OnCreate()
    {
        FindCar();
        source = Node.GetOrAdd<AudioSource>();
        source.Group ??= AudioRouting.Car;
        (source.Clip, source.Loop, source.PlayOnEnable, source.Spatial, source.Volume) = (null, true, false, false, 1f);
        SetMuffler(mufflerVariant);
    }

    protected override void OnEnable()
    {
        filterHeartbeat.Pulse();
        ProceduralAudioVoices.Register(this);
        CarSoundBudget.Register(this);
    }

    protected override void OnDisable()
    {
        ProceduralAudioVoices.Unregister(this);
        CarSoundBudget.Unregister(this);
        source.Stop();
        started = false;
    }

    protected override void OnParentChanged() => carV2Searched = false;

    protected override void OnDestroy() => DropCore();

    protected override void OnFrame()
    {
        if (!started) Start();
        mainThreadWatchdog.Pulse();
        UpdateListenerPerspective();
        if (!replayControl) ReadEngine();
        UpdateBoostGauge(Time.Frame);
        if (AudioSystem.IsHeard) UpdateSoundCore();
    }

    void Start()
    {
        started = true;
        mainThreadWatchdog.Arm();
        if (replayControl && (LiveCar ?? car.OrNull()) is { } followed) state.minRpm = followed.IdleRpm;
        EnsurePlaying();
    }

    void EnsurePlaying()
    {
        if (source is { IsPlaying: false }) source.Play();
    }

    void Restart()
    {
        mainThreadWatchdog.Arm();
        source.Play();
        filterHeartbeat.Pulse();
    }

    void FindCar() => (carV2, carV2Searched) = (Node.FindInParents<CarController_V2>(), true);

    void HoldIdle() => state = new EngineState
    {
        rpm = Maths.Lerp(state.minRpm, state.maxRpm, PreviewRev),
        minRpm = state.minRpm,
        maxRpm = state.maxRpm,
        throttle = Math.Max(IdleThrottle, PreviewRev),
    };

    void ReadEngine()
    {
        if (!carV2.IsAlive() && !carV2Searched) FindCar();
        if (idlePreview) HoldIdle();
        else if (LiveCar is { } live) ReadLiveCar(live);
        else if (car.IsAlive()) Read(car, car.EngineAudioRpm, 1f - Maths.Clamp01(car.Brake), closingRate: 7f, openingRate: 4.5f);
    }

    void ReadLiveCar(CarController_V2 live)
    {
        float rpm = live.DriftRevBlend01 > 0.001f ? Math.Max(live.Rpm, live.DriftRevRpm) : live.Rpm;
        float pedal = live.AcceleratorInput * (1f - live.BrakeInput) * (1f - live.AutomaticCornerBrake01) * live.DriftRevThrottle01;
        Read(live, rpm, pedal, closingRate: 24f, openingRate: 18f);
        state.nitroPressure = live.Nitro.Pressure01;
    }

    // A frame of senseless numbers is passed over: they would stay in the slew and the boost for good.
    void Read(CarController_V2 from, float rpm, float pedal, float closingRate, float openingRate)
    {
        if (!float.IsFinite(rpm + pedal + from.ForwardSpeed)) return;
        (state.minRpm, state.maxRpm) = (from.IdleRpm, from.RedlineRpm);
        state.rpm = Maths.Clamp(rpm, state.minRpm, state.maxRpm);
        state.limiterPulse = rpm >= 0.95f * state.maxRpm ? from.RevLimiterPulse : 0f;
        (state.shifting, state.gear, state.speed) = (from.IsShifting, from.Gear, Math.Abs(from.ForwardSpeed));
        drivenThrottleSlew = Smooth.Towards(drivenThrottleSlew, pedal, pedal < drivenThrottleSlew ? closingRate : openingRate, Time.Frame);
        state.throttle = state.shifting ? 0f : drivenThrottleSlew;
        if (from.CountdownRevActive) state.throttle = drivenThrottleSlew = from.CountdownRevThrottle01;
    }
}
