/*
 * Reduces the motion of the car to one TyreState, from which volume, pitch and filters are worked
 * out. ReadTyres takes a living replay source first, then leaves a state set by hand alone, and
 * only then reads the car found among the parents. Both Read overloads draw the wheels together
 * with Combine, and each new state passes through Take.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Audio;

// What the tyres are doing: told by a replay or a script, read off the driven car, or set by hand.
public sealed partial class ProceduralTyreAudio
{
    /// <summary>The slip angle that a slip of 1 stands for.</summary>
    public const float FullSlipAngleDeg = 35f;

    /// <summary>
    /// With one wheel at 1 and three at 0 the mean is 0.25; a pull of 0.42 lifts it to 0.565, so a
    /// single sliding wheel is still heard.
    /// </summary>
    const float SlipPull = 0.42f, SpinPull = 0.5f;

    public ITyreEffectSource replaySource;

    CarController_V2? liveCar;
    SimpleTyreSmoke? liveSmoke;
    TyreState tyres;
    bool manual;

    bool HasCarState => manual || replaySource.IsAlive() || liveCar.IsAlive();

    /// <summary>The mean of four wheels, drawn towards the worst of them.</summary>
    public static float Combine(Vector4 wheels, float pull) =>
        LerpUnclamped(Vector4.Sum(wheels) / 4f, Math.Max(Math.Max(wheels.X, wheels.Y), Math.Max(wheels.Z, wheels.W)), pull);

    public void SetSource(ITyreEffectSource source) => replaySource = source;

    public void SetTyreState(float drift, float speed, float lateralVel, bool scraping)
    {
        manual = true;
        liveCar = null;
        speed = Math.Max(speed, 0f);
        lateralVel = Math.Max(lateralVel, 0f);
        Take(new TyreState(speed, lateralVel, Math.Max(lateralVel, ScrubOf(drift, speed)), SpinScrub: 0f, scraping, Steer: 0f));
    }

    /// <summary>
    /// A slip of 0.5 stands for 17.5 degrees, so at 20 m/s the scrub is 20 * 0.30 = 6 m/s.
    /// </summary>
    static float ScrubOf(float slip, float speed) => speed * MathF.Sin(Clamp01(slip) * FullSlipAngleDeg * Deg2Rad);

    static Vector4 EachWheel(ITyreEffectSource car, Func<ITyreEffectSource, WheelController?, float> measure) => new(
        measure(car, car.RearLeftWheel), measure(car, car.RearRightWheel),
        measure(car, car.FrontLeftWheel), measure(car, car.FrontRightWheel));

    void ReadTyres()
    {
        if (replaySource.IsAlive())
        {
            Take(Read(replaySource));
            return;
        }
        if (manual) return;
        liveCar = liveCar.OrNull() ?? Node.FindInParents<CarController_V2>();
        if (liveCar == null) return;
        liveSmoke = liveSmoke.OrNull() ?? liveCar.Node.Get<SimpleTyreSmoke>();
        Take(Read(liveCar));
    }

    void Take(TyreState state)
    {
        // One NaN or infinity spoils the whole sum, so a single test covers all five numbers. A
        // spoilt state is dropped and the last good one stays.
        if (float.IsFinite(state.Speed + state.LateralVelocity + state.LateralScrub + state.SpinScrub + state.Steer)) tyres = state;
    }

    TyreState Read(ITyreEffectSource source)
    {
        float slip = Clamp01(Combine(EachWheel(source, static (car, wheel) => car.GetWheelLateralSlip01(wheel)), SlipPull));
        float spin = Clamp01(Combine(EachWheel(source, static (car, wheel) => car.GetWheelDriveSpin01(wheel)), SpinPull));
        float speed = Math.Max(source.Speed, 0f);
        // Lateral velocity is estimated here from the larger of slip and spin, whereas the driven
        // car supplies its own LateralSpeed.
        return new TyreState(speed, Math.Max(slip, spin) * speed, ScrubOf(slip, speed), SpinScrub(spin, speed, source.BurnoutIntensity01),
            source.IsScraping, ClampSigned(source.SmoothedSteer));
    }

    TyreState Read(CarController_V2 car)
    {
        float speed = Math.Max(car.ActualSpeed, 0f), spin = Clamp01(Math.Max(car.PowerOverWheelspin01, car.BurnoutIntensity01));
        // Without smoke, or with the car disabled, the slides are zero and only spin can make the
        // tyres sound.
        Vector4 slides = liveSmoke == null || !car.Enabled ? default : new(
            liveSmoke.GetWheelSlideSpeed(car.RearLeftWheel), liveSmoke.GetWheelSlideSpeed(car.RearRightWheel),
            liveSmoke.GetWheelSlideSpeed(car.FrontLeftWheel), liveSmoke.GetWheelSlideSpeed(car.FrontRightWheel));
        return new TyreState(speed, Math.Abs(car.LateralSpeed), Math.Max(Combine(slides, SlipPull), 0f),
            SpinScrub(spin, speed, car.BurnoutIntensity01), car.IsScraping, car.VisualFrontWheelSteerNormalized);
    }

    /// <summary>
    /// The burnout term does not depend on speed: at a standstill the first term is 0, yet a full
    /// burnout still gives 13 m/s. At 20 m/s a full spin gives 17 and wins.
    /// </summary>
    float SpinScrub(float spin, float speed, float burnout) =>
        Math.Max(spin * speed * spinScrubFraction, Clamp01(burnout) * burnoutScrubSpeedMs);

    /// <summary>A scrub is how fast rubber moves over the road, in m/s.</summary>
    readonly record struct TyreState(float Speed, float LateralVelocity, float LateralScrub, float SpinScrub, bool Scraping, float Steer);
}
