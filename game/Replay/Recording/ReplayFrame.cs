namespace Vantor.Replay;

/// <summary>One moment of one car in a replay. Metres, seconds and degrees; pedals, limiter and burnout run from 0 to 1.</summary>
public struct ReplayFrame
{
    public const byte Shifting = 1, Scraping = 2, CornerFailed = 4, DriftBraking = 8, ScrapingRight = 16, BrakeLights = 32;

    public float Time;
    public Vector3 Position;
    public Quaternion Rotation;
    public float Distance, Speed, Rpm;
    public float DriftAngle, SlipYawVelocity, SteerAngle;
    public float LimiterPulse, Throttle, Brake, Burnout;
    public byte Gear, Flags;
    public bool Nitro;

    public readonly bool HasFlag(byte flag) => (Flags & flag) != 0;

    /// <summary>Time, gear, flags and nitro stay those of the first.</summary>
    public static ReplayFrame Lerp(in ReplayFrame a, in ReplayFrame b, float t) => a with
    {
        Position = Vector3.Lerp(a.Position, b.Position, t),
        Rotation = Turn.Slerp(a.Rotation, b.Rotation, t),
        Distance = Maths.Lerp(a.Distance, b.Distance, t),
        Speed = Maths.Lerp(a.Speed, b.Speed, t),
        Rpm = Maths.Lerp(a.Rpm, b.Rpm, t),
        DriftAngle = Maths.LerpAngle(a.DriftAngle, b.DriftAngle, t),
        SlipYawVelocity = Maths.Lerp(a.SlipYawVelocity, b.SlipYawVelocity, t),
        SteerAngle = Maths.LerpAngle(a.SteerAngle, b.SteerAngle, t),
        LimiterPulse = Maths.Lerp(a.LimiterPulse, b.LimiterPulse, t),
        Throttle = Maths.Lerp(a.Throttle, b.Throttle, t),
        Brake = Maths.Lerp(a.Brake, b.Brake, t),
        Burnout = Maths.Lerp(a.Burnout, b.Burnout, t),
    };
}
