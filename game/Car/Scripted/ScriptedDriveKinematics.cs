using static Vantor.Engine.Maths;

namespace Vantor.Car;

/// <summary>Watches a car that a script moves, and works out the speed, slip and steering that a driven car would show.</summary>
public sealed class ScriptedDriveKinematics
{
    const float TeleportSpeed = 90f, MinimumSteerSpeed = 0.4f;
    const float AccelerationResponse = 18f, YawRateResponse = 9f;
    const float SteerRateDegrees = 150f, ParkedSteerRateDegrees = 60f, ParkedSlipRateDegrees = 90f, MaximumTravelYawRate = 180f;

    Vector3 lastPosition;
    float lastBodyYaw;
    bool primed;

    public static int CameraCutFrame { get; set; } = -1;
    public static bool ViewCovered { get; set; }

    /// <summary>A car may jump in this frame without anybody seeing it.</summary>
    public static bool JumpHidden => ViewCovered || CameraCutFrame == Time.FrameCount;

    public float Speed { get; private set; }
    public float Acceleration { get; private set; }

    /// <summary>Rates are in degrees a second, angles in degrees, all positive to the right.</summary>
    public float TravelYawRate { get; private set; }
    public float BodyYawRate { get; private set; }
    public float SlipAngle { get; private set; }
    public float SteerAngle { get; private set; }
    public Vector3 TravelDirection { get; private set; } = Vector3.Forward;
    public bool Reversing { get; private set; }

    /// <summary>The last step began afresh: it was the first, or the car jumped.</summary>
    public bool PrimedThisStep { get; private set; }

    /// <summary>The pedals that would explain the acceleration.</summary>
    public float Brake01 => Acceleration < -0.8f ? Clamp01(Acceleration / -5f) : 0f;
    public float Throttle01 => Acceleration > 0.3f ? Clamp01(0.3f + 0.2f * Acceleration) : 0f;

    public static void MarkCameraCut() => CameraCutFrame = Time.FrameCount;

    public static Vector3 Flat(Vector3 v, Vector3 fallback) => v.Flat.LengthSquared() <= 1e-6f ? fallback : Vector3.Normalize(v.Flat);

    public void Reset()
    {
        primed = false;
        Speed = Acceleration = TravelYawRate = BodyYawRate = SlipAngle = 0f;
    }

    public void Prime(Vector3 position, Vector3 facing, float bodyYaw, float speedHint)
    {
        Reset();
        (TravelDirection, lastPosition, lastBodyYaw) = (facing, position, bodyYaw);
        Speed = MathF.Max(speedHint, 0f);
        Reversing = false;
        PrimedThisStep = primed = true;
    }

    /// <summary>A negative speed hint has the speed measured; a parked steer of NaN leaves a standing car's wheels as they are.</summary>
    public void Step(Vector3 position, Vector3 facing, float speedHint, float dt, float wheelbase, float steerLock, float parkedSteer)
    {
        facing = Flat(facing, TravelDirection);
        float bodyYaw = Turn.Heading(facing);
        Vector3 moved = (position - lastPosition).Flat;
        if (dt <= 0f || !primed || moved.Length() / dt > TeleportSpeed)
        {
            Prime(position, facing, bodyYaw, speedHint);
            return;
        }

        float speed = speedHint >= 0f ? speedHint : moved.Length() / dt;
        Acceleration = Smooth.Towards(Acceleration, (speed - Speed) / dt, AccelerationResponse, dt);
        Speed = speed;
        FollowYawRates(moved, bodyYaw, dt);
        if (Speed > MinimumSteerSpeed) SteerAlongPath(facing, wheelbase, steerLock, dt);
        else Park(ClampSigned(parkedSteer, steerLock), dt);
        (lastPosition, lastBodyYaw, PrimedThisStep) = (position, bodyYaw, false);
    }

    void FollowYawRates(Vector3 moved, float bodyYaw, float dt)
    {
        Vector3 travel = moved.Length() > 0.002f ? Vector3.Normalize(moved) : TravelDirection;
        float travelRate = ClampSigned(TravelDirection.SignedAngle(travel, Vector3.Up) / dt, MaximumTravelYawRate);
        TravelDirection = travel;
        TravelYawRate = Smooth.Towards(TravelYawRate, travelRate, YawRateResponse, dt);
        BodyYawRate = Smooth.Towards(BodyYawRate, DeltaAngle(lastBodyYaw, bodyYaw) / dt, YawRateResponse, dt);
    }

    void SteerAlongPath(Vector3 facing, float wheelbase, float steerLock, float dt)
    {
        Reversing = Vector3.Dot(facing, TravelDirection) < 0f;
        float way = Reversing ? -1f : 1f;
        SlipAngle = (way * TravelDirection).SignedAngle(facing, Vector3.Up);
        float forTheBend = way * MathF.Atan(MathF.Max(wheelbase, 0.5f) * TravelYawRate * Deg2Rad / Speed) * Rad2Deg;
        SteerAngle = MoveTowards(SteerAngle, ClampSigned(forTheBend - SlipAngle, steerLock), SteerRateDegrees * dt);
    }

    void Park(float steer, float dt)
    {
        SlipAngle = MoveTowards(SlipAngle, 0f, ParkedSlipRateDegrees * dt);
        if (!float.IsNaN(steer)) SteerAngle = MoveTowards(SteerAngle, steer, ParkedSteerRateDegrees * dt);
    }
}
