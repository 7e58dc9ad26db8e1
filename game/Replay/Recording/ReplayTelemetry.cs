/*
 * Packs a car's live engine and chassis values into small integers for a replay, and unpacks them
 * again. Capture scales, rounds and clamps each value; Blend interpolates between two samples and
 * divides the scales out into a ReplayFrame. Both directions share the scale constants, so packing
 * and unpacking must change together.
 */
using Vantor.Vehicle;

namespace Vantor.Replay;

/// <summary>What a car's engine and chassis did in one physics step, in sixteen bytes.</summary>
public struct ReplayTelemetry
{
    /// <summary>
    /// A scale sets both step and range: angles keep hundredths up to about 327.67 either way, yaw
    /// keeps tenths up to about 3276.7, and speed reaches 655.35 m/s.
    /// </summary>
    const float SpeedScale = 100f, AngleScale = 100f, YawScale = 10f, UnitScale = 255f;

    public ushort Rpm, Speed;
    public short DriftAngle, SlipYaw, Steer;
    public byte Throttle, Brake, Limiter, Burnout, Gear, Flags;

    /// <param name="wallSide">Of the car's last wall hit; above 0 is the right.</param>
    public static ReplayTelemetry Capture(CarController_V2 car, float wallSide)
    {
        // Speed is stored in hundredths of a metre per second: 90 km/h is 25 m/s, kept as 2500.
        // Unsigned fields turn anything negative into 0.
        var sample = new ReplayTelemetry
        {
            Rpm = ushort.CreateSaturating(MathF.Round(car.HeardRpm)),
            Speed = ushort.CreateSaturating(MathF.Round(car.SpeedKmh / 3.6f * SpeedScale)),
            DriftAngle = PackSigned(car.DriftAngle, AngleScale),
            SlipYaw = PackSigned(car.SlipYawVelocity, YawScale),
            Steer = PackSigned(car.FrontWheelSteerAngle, AngleScale),
            Throttle = PackUnit(car.CountdownRevActive ? car.CountdownRevThrottle01 : car.HeardPedal01),
            Brake = PackUnit(car.Brake),
            Limiter = PackUnit(car.RevLimiterPulse),
            Burnout = PackUnit(car.BurnoutIntensity01),
            Gear = byte.CreateSaturating(car.Gear),
        };
        if (car.IsShifting) sample.Flags |= ReplayFrame.Shifting;
        if (car.IsWallScraping) sample.Flags |= ReplayFrame.Scraping;
        // Set only beside Scraping, so Scraping alone means the wall was not on the right.
        if (car.IsWallScraping && wallSide > 0f) sample.Flags |= ReplayFrame.ScrapingRight;
        if (car.ShouldShowBrakeLights) sample.Flags |= ReplayFrame.BrakeLights;
        return sample;
    }

    /// <summary>
    /// Out of range clamps instead of wrapping: 400 degrees at scale 100 would be 40000, is kept as
    /// 32767 and comes back as 327.67.
    /// </summary>
    public static short PackSigned(float value, float scale) => short.CreateSaturating(MathF.Round(value * scale));

    public static byte PackUnit(float value) => byte.CreateSaturating(MathF.Round(value * UnitScale));

    /// <summary>Leaves the frame's time, pose and distance as they are.</summary>
    public static void Blend(in ReplayTelemetry a, in ReplayTelemetry b, float t, ref ReplayFrame frame)
    {
        // Interpolates the packed numbers first, then unscales: brakes of 51 and 102 at t = 0.5
        // give 76.5 / 255 = 0.3. Nitro is not in a sample, so the frame keeps its own.
        frame.Rpm = Maths.Lerp(a.Rpm, b.Rpm, t);
        frame.Speed = Maths.Lerp(a.Speed, b.Speed, t) / SpeedScale;
        frame.DriftAngle = Maths.Lerp(a.DriftAngle, b.DriftAngle, t) / AngleScale;
        frame.SlipYawVelocity = Maths.Lerp(a.SlipYaw, b.SlipYaw, t) / YawScale;
        frame.SteerAngle = Maths.Lerp(a.Steer, b.Steer, t) / AngleScale;
        frame.Throttle = Maths.Lerp(a.Throttle, b.Throttle, t) / UnitScale;
        frame.Brake = Maths.Lerp(a.Brake, b.Brake, t) / UnitScale;
        frame.LimiterPulse = Maths.Lerp(a.Limiter, b.Limiter, t) / UnitScale;
        frame.Burnout = Maths.Lerp(a.Burnout, b.Burnout, t) / UnitScale;
        (frame.Gear, frame.Flags) = (a.Gear, a.Flags);
    }
}
