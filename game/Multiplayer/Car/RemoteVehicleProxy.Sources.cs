/*
 * Answers what tyre marks, smoke, sounds and other effects ask about a car. The answers come from
 * the newest telemetry, the smoothed values and the velocities that Render stores, with the car's
 * own data or usual figures where the snapshot has none. Wheel slip and spin are estimated from
 * the car's motion and drivetrain, and GetWheelDriveSpin01 builds on GetWheelLateralSlip01.
 */
using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.Multiplayer;

// What the car's effects and voices are told.
public sealed partial class RemoteVehicleProxy : ITyreEffectSource, ISlideSmokeSource, IVehiclePresentationSource
{
    const float FullSteerAngle = 60f, MaximumSlipYaw = 25f, FullDriftAngle = 48f, FullTyreSlipAngle = 35f, LeastSlipSpeed = 0.5f;
    const float UsualIdleRpm = 900f, UsualRedlineRpm = 8000f, UsualWheelRadius = 0.3f, LeastWheelRadius = 0.1f, LeastLevelSquared = 0.01f;

    /// <summary>Nobody hears of the other car's strikes: its smoke and sparks follow the scraping flag.</summary>
    public event Action<float, float> WallHit
    {
        add { }
        remove { }
    }

    /// <summary>
    /// The smoothed value keeps the snapshot's scale, where 127 is full lock: 127 gives 60 degrees,
    /// 64 about 30.
    /// </summary>
    public float SteerAngle => smoothedSteer / sbyte.MaxValue * FullSteerAngle;
    public float DriftAngle => smoothedDrift;
    public float SlipYaw => smoothedSlipYaw / sbyte.MaxValue * MaximumSlipYaw;
    public bool IsShifting => HasFlag(VehicleVisualFlags.Shifting);

    public float Speed => visualVelocity.Length();
    public float SpeedKmh => Speed * 3.6f;
    /// <summary>
    /// Before any engine speed has come in, and for a sender whose engine reads zero, the car
    /// sounds as if idling.
    /// </summary>
    public float Rpm => smoothedRpm > 1f ? smoothedRpm : IdleRpm;
    public float IdleRpm => Car?.IdleRpm ?? UsualIdleRpm;
    /// <summary>
    /// The sender's redline goes first, then the local car's, then the usual one.
    /// </summary>
    public float RedlineRpm => current.EngineRedlineRpm > 0 ? current.EngineRedlineRpm : Car?.RedlineRpm ?? UsualRedlineRpm;
    public float DriftFactor => MathF.Min(1f, MathF.Abs(smoothedDrift) / FullDriftAngle);
    public float RevLimiterPulse => Unpack(current.LimiterPulse);
    public float Brake => Unpack(current.Brake);
    public float BurnoutIntensity01 => Unpack(current.Burnout);
    /// <summary>
    /// Zero and negative gears are reported as first gear.
    /// </summary>
    public int Gear => Math.Max((int)current.Gear, 1);
    public NitroController? Nitro => Car?.Nitro;

    public float WheelRadius => MathF.Max(Car?.WheelRadius ?? UsualWheelRadius, LeastWheelRadius);
    public DrivetrainLayout DriveLayout => Car?.DriveLayout ?? DrivetrainLayout.RWD;
    public bool IsScraping => HasFlag(VehicleVisualFlags.Scraping);
    public bool IsDriftBraking => HasFlag(VehicleVisualFlags.Handbrake);
    /// <summary>
    /// A raw steer of -128 would come out just beyond -1, hence the clamp.
    /// </summary>
    public float SmoothedSteer => Maths.ClampSigned(SteerAngle / FullSteerAngle);
    public float WallContactSide => 0f;
    public WheelController? FrontLeftWheel => Car?.FrontLeftWheel;
    public WheelController? FrontRightWheel => Car?.FrontRightWheel;
    public WheelController? RearLeftWheel => Car?.RearLeftWheel;
    public WheelController? RearRightWheel => Car?.RearRightWheel;
    public bool SlideEffectsActive => hasSample && IsRunning;

    /// <summary>
    /// A destroyed car reads as null here, which is what lets the fallbacks of the other properties
    /// work.
    /// </summary>
    public CarController_V2? Car => authoredCar.OrNull();

    /// <summary>
    /// The velocity of a point on a rigid body: that of the car plus what its rotation adds at this
    /// distance from the node.
    /// </summary>
    public Vector3 GetContactPointVelocity(Vector3 worldPoint) =>
        visualVelocity + Vector3.Cross(visualAngularVelocity, worldPoint - Node.Position);

    /// <summary>
    /// Compares where the wheel points with where its place on the car is moving, both flattened.
    /// An angle of 17.5 degrees gives 0.5, and 35 or more gives 1.
    /// </summary>
    public float GetWheelLateralSlip01(WheelController? wheel)
    {
        if (!wheel.IsAlive() || Speed < LeastSlipSpeed) return 0f;
        Vector3 heading = (Turn.About(Node.Up, IsFront(wheel) ? SteerAngle : 0f) * Node.Forward).Flat;
        Vector3 travel = GetContactPointVelocity(wheel.Node.Position).Flat;
        // Directions this short give no meaningful angle, for example when the car stands on its
        // nose.
        if (heading.LengthSquared() < LeastLevelSquared || travel.LengthSquared() < LeastLevelSquared) return 0f;
        return MathF.Min(1f, heading.Angle(travel) / FullTyreSlipAngle);
    }

    public float GetWheelDriveSpin01(WheelController? wheel)
    {
        if (!wheel.IsAlive()) return 0f;
        var character = DrivetrainCharacter.For(DriveLayout);
        float driven = IsFront(wheel) ? character.FrontDriveSpin : character.RearDriveSpin;
        // Burnout is weighed against this below because lateral slip is 0 at a standstill, where
        // the wheels may still be spinning.
        float sliding = GetWheelLateralSlip01(wheel) * character.OverspinScale * character.SustainedPowerOverSpinScale;
        return Maths.Clamp01(driven * MathF.Max(sliding, BurnoutIntensity01));
    }

    static float Unpack(byte value) => value / (float)byte.MaxValue;

    bool HasFlag(VehicleVisualFlags flag) => (current.Flags & flag) != 0;

    /// <summary>
    /// Without a car both front wheels are null and a null wheel would pass as a front one, so
    /// callers check the wheel first.
    /// </summary>
    bool IsFront(WheelController? wheel) => wheel == FrontLeftWheel || wheel == FrontRightWheel;
}
