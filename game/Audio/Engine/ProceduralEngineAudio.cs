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

    readonly MainThreadAudioWatchdog _mainThreadWatchdog = new();
    readonly AudioFilterHeartbeat _filterHeartbeat = new();
    AudioSource _source;
    CarController_V2? carV2;
    bool _carV2Searched, _replayControl, _idlePreview, _scriptedDisplay, _started;
    EngineState _state = new();
    float _drivenThrottleSlew = 1f;

    /// <summary>The level of the nitro layer in every voice.</summary>
    public static float NativeNitroMix { get; set; } = 1f;

    public EngineState State => _state;

    /// <summary>How far an engine that idles for a menu is revved up, from 0 to 1.</summary>
    public float PreviewRev { get; set; }

    bool IProceduralAudioVoice.IsFilterExpectedToRun => _source is { Enabled: true, IsPlaying: true };
    double IProceduralAudioVoice.SecondsSinceFilterCallback => _filterHeartbeat.SecondsSincePulse;

    // The ears follow the cameras, and a car that a cut has moved is heard from where they are now.
    protected override int Order => HookOrder.AfterCameras + 1;

    CarController_V2? LiveCar => carV2.IsAlive() && (carV2.IsRunning || _scriptedDisplay) ? carV2 : null;

    public void PlayIdlePreview(float idleRpm, float redlineRpm)
    {
        float idle = Math.Max(idleRpm, 1f);
        (_idlePreview, _state.minRpm, _state.maxRpm) = (true, idle, Math.Max(redlineRpm, idle + 1f));
        HoldIdle();
        EnsurePlaying();
    }

    /// <summary>Follows the car's controller from now on even while that is disabled.</summary>
    public void BeginScriptedDisplay()
    {
        _idlePreview = false;
        _scriptedDisplay = true;
        _replayControl = false;
        Enabled = true;
    }

    public void BeginReplayControl()
    {
        (_idlePreview, _replayControl, _state.nitroPressure) = (false, true, 0f);
        EnsurePlaying();
    }

    public void EndReplayControl() => _replayControl = false;

    public void SetReplayState(
        float rpm, float redlineRpm, float throttle, int gear, bool shifting, float limiterPulse, float speed, float nitroPressure = 0f)
    {
        _replayControl = true;
        if (!float.IsFinite(rpm + redlineRpm + throttle + limiterPulse + speed)) return;
        _state.minRpm = _state.minRpm > 1f ? Math.Min(rpm, _state.minRpm) : rpm;
        _state.maxRpm = Math.Max(redlineRpm, _state.minRpm + 1f);
        _state.rpm = Maths.Clamp(rpm, _state.minRpm, _state.maxRpm);
        _state.throttle = shifting ? 0f : Maths.Clamp01(throttle);
        (_state.shifting, _state.gear) = (shifting, Math.Max(gear, 1));
        (_state.limiterPulse, _state.speed, _state.nitroPressure) = (Maths.Clamp01(limiterPulse), Math.Abs(speed), nitroPressure);
    }

    void IProceduralAudioVoice.PrimeHeartbeat() => _filterHeartbeat.Pulse();

    void IProceduralAudioVoice.RestartPlayback() => Restart();

    void IProceduralAudioVoice.RecoverAfterAudioReset() => Restart();

    protected override void OnCreate()
    {
        FindCar();
        _source = Node.GetOrAdd<AudioSource>();
        _source.Group ??= AudioRouting.Car;
        _source.Clip = null;
        _source.Loop = true;
        _source.PlayOnEnable = false;
        _source.Spatial = false;
        _source.Volume = 1f;
        _source.FadeOutSeconds = CarVoiceFade.LeaveSeconds;
        SetMuffler(mufflerVariant);
    }

    protected override void OnEnable()
    {
        _filterHeartbeat.Pulse();
        ProceduralAudioVoices.Register(this);
        CarSoundBudget.Register(this);
    }

    protected override void OnDisable()
    {
        ProceduralAudioVoices.Unregister(this);
        CarSoundBudget.Unregister(this);
        _source.Stop();
        _started = false;
    }

    protected override void OnParentChanged() => _carV2Searched = false;

    // The core is left to the mixer, which plays it until it has faded.
    protected override void OnDestroy() => SoundCorePackStore.Release(_packRef);

    protected override void OnFrame()
    {
        if (!_started) Start();
        _mainThreadWatchdog.Pulse();
        if (!_replayControl) ReadEngine();
        UpdateBoostGauge(Time.Frame);
        if (AudioSystem.IsHeard) UpdateSoundCore();
    }

    protected override void OnLateFrame() => UpdateListenerPerspective();

    void Start()
    {
        _started = true;
        _mainThreadWatchdog.Arm();
        if (_replayControl && (LiveCar ?? car.OrNull()) is { } followed) _state.minRpm = followed.IdleRpm;
        EnsurePlaying();
    }

    void EnsurePlaying()
    {
        if (_source is { IsPlaying: false }) _source.Play();
    }

    void Restart()
    {
        _mainThreadWatchdog.Arm();
        _source.Play();
        _filterHeartbeat.Pulse();
    }

    void FindCar() => (carV2, _carV2Searched) = (Node.FindInParents<CarController_V2>(), true);

    void HoldIdle() => _state = new EngineState
    {
        rpm = Maths.Lerp(_state.minRpm, _state.maxRpm, PreviewRev),
        minRpm = _state.minRpm,
        maxRpm = _state.maxRpm,
        throttle = Math.Max(IdleThrottle, PreviewRev),
    };

    void ReadEngine()
    {
        if (!carV2.IsAlive() && !_carV2Searched) FindCar();
        if (_idlePreview) HoldIdle();
        else if (LiveCar is { } live) ReadLiveCar(live);
        else if (car.IsAlive()) Read(car, car.EngineAudioRpm, 1f - Maths.Clamp01(car.Brake), closingRate: 7f, openingRate: 4.5f);
    }

    void ReadLiveCar(CarController_V2 live)
    {
        Read(live, live.HeardRpm, live.HeardPedal01, closingRate: 24f, openingRate: 18f);
        _state.nitroPressure = live.Nitro.Pressure01;
    }

    // A frame of senseless numbers is passed over: they would stay in the slew and the boost for good.
    void Read(CarController_V2 from, float rpm, float pedal, float closingRate, float openingRate)
    {
        if (!float.IsFinite(rpm + pedal + from.ForwardSpeed)) return;
        (_state.minRpm, _state.maxRpm) = (from.IdleRpm, from.RedlineRpm);
        _state.rpm = Maths.Clamp(rpm, _state.minRpm, _state.maxRpm);
        _state.limiterPulse = rpm >= 0.95f * _state.maxRpm ? from.RevLimiterPulse : 0f;
        (_state.shifting, _state.gear, _state.speed) = (from.IsShifting, from.Gear, Math.Abs(from.ForwardSpeed));
        float rate = pedal < _drivenThrottleSlew ? closingRate : openingRate;
        _drivenThrottleSlew = Smooth.Towards(_drivenThrottleSlew, pedal, rate, Time.Frame);
        _state.throttle = _state.shifting ? 0f : _drivenThrottleSlew;
        if (from.CountdownRevActive) _state.throttle = _drivenThrottleSlew = from.CountdownRevThrottle01;
    }
}
