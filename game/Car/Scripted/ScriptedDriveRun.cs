namespace Vantor.Car;

/// <summary>Moves along a path as a driver would: gently off the mark, sliding in fast bends, and easing to a stop at the end.</summary>
public sealed class ScriptedDriveRun
{
    /// <summary>In m/s³.</summary>
    public const float Jerk = 5f;
    public const float ArriveDistance = 0.003f;

    const float StandingSpeed = 0.01f, OverSpeedBraking = 1.6f;
    const float SlipBuildRate = 55f, SlipRelaxRate = 30f;    // degrees a second

    ScriptedDrivePath path;
    float push, acceleration, deceleration, endSpeed, maxSlip, gripAcceleration, slipPerAcceleration;

    public float Distance { get; private set; }
    public float Speed { get; private set; }

    /// <summary>In degrees, positive to the right.</summary>
    public float Slip { get; private set; }
    public bool Done { get; private set; }
    public Vector3 Position { get; private set; }
    public Vector3 Facing { get; private set; }
    public float Remaining => path == null ? 0f : MathF.Max(path.Length - Distance, 0f);
    public float Progress01 => path is { Length: > 0.01f } ? Maths.Clamp01(Distance / path.Length) : 1f;

    /// <summary>The car comes to rest in one go: where a bend has slowed it too much, it brakes on more gently in place of driving on.</summary>
    public bool RollsOut { private get; set; }

    bool StopsAtEnd => endSpeed <= StandingSpeed;

    /// <summary>The speed from which a car stops exactly at the end, with its braking eased out.</summary>
    public static float StopCap(float remaining, float deceleration)
    {
        float easedDistance = MathF.Pow(deceleration, 3f) / (6f * Jerk * Jerk);
        if (remaining < easedDistance) return Jerk / 2f * MathF.Pow(6f * MathF.Max(remaining, 0f) / Jerk, 2f / 3f);
        float easedSpeed = deceleration * deceleration / (2f * Jerk);
        return MathF.Sqrt(easedSpeed * easedSpeed + 2f * deceleration * (remaining - easedDistance));
    }

    /// <param name="grip">The sideways acceleration that causes no slip.</param>
    /// <param name="slipPerAcceleration">Degrees for each m/s² beyond the grip.</param>
    public void Begin(
        ScriptedDrivePath route, float startSpeed, float accelerationLimit, float decelerationLimit, float finalSpeed,
        float maxSlipDegrees, float grip, float slipPerAcceleration, float initialSlipDegrees = 0f)
    {
        (path, Distance, push) = (route, 0f, 0f);
        (Speed, Slip, endSpeed) = (MathF.Max(startSpeed, 0f), initialSlipDegrees, MathF.Max(finalSpeed, 0f));
        (acceleration, deceleration) = (MathF.Max(accelerationLimit, 0.1f), MathF.Max(decelerationLimit, 0.5f));
        (maxSlip, gripAcceleration) = (MathF.Max(maxSlipDegrees, 0f), MathF.Max(grip, 0.5f));
        this.slipPerAcceleration = MathF.Max(slipPerAcceleration, 0f);
        RollsOut = false;
        Done = route is not { Count: >= 2 };
        Pose();
    }

    /// <returns>Whether the run goes on.</returns>
    public bool Step(float dt)
    {
        if (Done || path == null) return false;
        FollowSpeedCap(dt);
        Distance = MathF.Min(path.Length, Distance + Speed * dt);
        float wanted = WantedSlip();
        Slip = Maths.MoveTowards(Slip, wanted, (MathF.Abs(wanted) > MathF.Abs(Slip) ? SlipBuildRate : SlipRelaxRate) * dt);
        if (Remaining <= ArriveDistance) Arrive(StopsAtEnd ? 0f : Speed);
        Pose();
        return !Done;
    }

    /// <summary>Jumps to the end.</summary>
    public void Finish()
    {
        if (path == null) return;
        Arrive(endSpeed);
        Pose();
    }

    void FollowSpeedCap(float dt)
    {
        float cap = path.SpeedCap(Distance, deceleration);
        if (StopsAtEnd) cap = MathF.Min(cap, StopCap(Remaining, deceleration));
        if (RollsOut) cap = MathF.Min(cap, Speed - Speed * Speed / (2f * Remaining) * dt);
        bool below = Speed < cap;
        push = below ? MathF.Min(acceleration, push + Jerk * dt) : 0f;
        Speed = Maths.MoveTowards(Speed, cap, (below ? push : OverSpeedBraking * deceleration) * dt);
    }

    float WantedSlip()
    {
        float bend = path.Curvature(Distance);
        float excess = MathF.Abs(bend) * Speed * Speed - gripAcceleration;
        return excess > 0f ? MathF.CopySign(MathF.Min(maxSlip, excess * slipPerAcceleration), bend) : 0f;
    }

    void Arrive(float speed)
    {
        Distance = path.Length;
        Speed = speed;
        Slip = 0f;
        Done = true;
    }

    void Pose()
    {
        Position = path?.Sample(Distance) ?? Vector3.Zero;
        Facing = Turn.AboutUp(Slip) * (path?.Direction(Distance) ?? Vector3.Forward);
    }
}
