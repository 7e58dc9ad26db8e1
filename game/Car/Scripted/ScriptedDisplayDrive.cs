/*
 * Stands between a car moved by a script and the parts that show and sound it. Attach hooks the
 * component up as the source for the visuals and tyre sounds; from then on Drive is called with
 * each pose, and the properties derive slip, steer and brake from the car's scripted kinematics.
 * After each pose, and when an idle car is settled in the late frame, the visual state is pushed
 * on.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Vehicle;

namespace Vantor.Car;

/// <summary>Makes a car that a script moves look and sound driven: body, wheels, smoke and tyres all take their figures from it.</summary>
public sealed class ScriptedDisplayDrive : Component, ITyreEffectSource, IVehiclePresentationSource
{
    public const float FullTyreSlipAngle = 35f;

    const float FullDriftAngle = 48f, FullSteerAngle = 60f, LeastSlidingSpeed = 0.5f;
    const float FallbackIdleRpm = 900f, FallbackRedlineRpm = 8000f;

    CarController_V2 car;
    CarVisuals? visuals;

    /// <summary>A scripted car hits nothing.</summary>
    public event Action<float, float> WallHit { add { } remove { } }

    public float Speed => Motion?.Speed ?? 0f;
    public float SpeedKmh => Speed * 3.6f;
    public float Rpm => Car?.Rpm ?? FallbackIdleRpm;
    public float IdleRpm => Car?.IdleRpm ?? FallbackIdleRpm;
    public float RedlineRpm => Car?.RedlineRpm ?? FallbackRedlineRpm;
    /// <summary>
    /// A slide of 24 degrees gives 24 / 48 = 0.5 here but 24 / 35, about 0.69, for the tyres, which
    /// reach their full figure first.
    /// </summary>
    public float DriftFactor => MathF.Min(Slide / FullDriftAngle, 1f);
    public float RevLimiterPulse => 0f;
    public float Brake => Motion?.Brake01 ?? 0f;
    public int Gear => 1;
    public float WheelRadius => Car == null ? 0.3f : MathF.Max(car.WheelRadius, 0.1f);
    public DrivetrainLayout DriveLayout => Car?.DriveLayout ?? DrivetrainLayout.RWD;
    public bool IsScraping => false;
    public bool IsDriftBraking => false;
    public float BurnoutIntensity01 => 0f;
    public float WallContactSide => 0f;
    public float SmoothedSteer => Maths.ClampSigned((Motion?.SteerAngle ?? 0f) / FullSteerAngle);
    public WheelController? FrontLeftWheel => Car?.FrontLeftWheel;
    public WheelController? FrontRightWheel => Car?.FrontRightWheel;
    public WheelController? RearLeftWheel => Car?.RearLeftWheel;
    public WheelController? RearRightWheel => Car?.RearRightWheel;

    /// <summary>
    /// Turns a destroyed car into a plain null, so the properties above fall back to their
    /// defaults. Test this before touching the raw field.
    /// </summary>
    CarController_V2? Car => car.OrNull();
    ScriptedDriveKinematics? Motion => Car?.ScriptedKinematics;
    float Slide => MathF.Abs(Motion?.SlipAngle ?? 0f);

    public static ScriptedDisplayDrive? Attach(CarController_V2 displayCar, bool engineOn)
    {
        if (!displayCar.IsAlive()) return null;
        // Reuses a drive that is already there, so attaching again refreshes it and adds no second
        // one.
        var drive = displayCar.Node.GetOrAdd<ScriptedDisplayDrive>();
        (drive.car, drive.visuals, drive.Enabled) = (displayCar, displayCar.Node.Get<CarVisuals>(), true);
        displayCar.Node.Get<DisplaySteerPose>()?.Enabled = false;
        drive.visuals?.BeginReplayControl(drive);
        drive.visuals?.Enabled = true;
        // Without engineOn the engine sounds are left as they are, not silenced.
        if (engineOn) displayCar.Node.FindAllInChildren<ProceduralEngineAudio>().ForEach(engine => engine.BeginScriptedDisplay());
        foreach (ProceduralTyreAudio tyres in displayCar.Node.FindAllInChildren<ProceduralTyreAudio>())
        {
            (tyres.replaySource, tyres.Enabled) = (drive, true);
            tyres.BeginReplayControl();
        }
        return drive;
    }

    /// <summary>One frame's pose. A parked steer of NaN leaves a standing car's wheels as they are.</summary>
    public void Drive(Vector3 groundPoint, Vector3 facing, float speedMs, float throttle01, float parkedSteer = float.NaN)
    {
        if (Car == null) return;
        car.DriveScripted(groundPoint, facing, speedMs, throttle01, parkedSteer);
        PushVisualState();
    }

    /// <summary>
    /// The body's slip stands for all wheels alike; the wheel is only tested for null. Below 0.5
    /// the result is 0, whatever the slip angle.
    /// </summary>
    public float GetWheelLateralSlip01(WheelController? wheel) =>
        wheel == null || Speed < LeastSlidingSpeed ? 0f : MathF.Min(Slide / FullTyreSlipAngle, 1f);

    public float GetWheelDriveSpin01(WheelController? wheel)
    {
        var character = DrivetrainCharacter.For(DriveLayout);
        // A null wheel may match a missing front wheel here, but its slip of 0 still makes the
        // result 0.
        float driven = wheel == FrontLeftWheel || wheel == FrontRightWheel ? character.FrontDriveSpin : character.RearDriveSpin;
        return Maths.Clamp01(driven * GetWheelLateralSlip01(wheel) * character.OverspinScale);
    }

    protected override void OnLateFrame()
    {
        if (Car == null) return;
        // Pushes only when settling did something, while wheel grounding below runs every late
        // frame.
        if (car.SettleScriptedIfIdle()) PushVisualState();
        visuals.OrNull()?.ApplyReplayWheelGrounding(Time.Frame);
    }

    /// <summary>
    /// Needs the car's kinematics to exist, so call it only after the car was driven or settled.
    /// </summary>
    void PushVisualState() =>
        visuals.OrNull()?.SetReplayVisualState(Brake > 0f, Motion!.SteerAngle, Motion.SlipAngle, Motion.BodyYawRate, Motion.Acceleration);
}
