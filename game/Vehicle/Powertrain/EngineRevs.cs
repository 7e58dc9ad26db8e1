using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>An engine's revs: tied to the road, bouncing off the limiter, and held high through a slide for the ear's sake.</summary>
sealed class EngineRevs(CarController_V2 car)
{
    const float FreeRpm = 2200f, Response = 12f, LaunchSpinUpSeconds = 0.45f;
    const float SlowestSlide = 6f, LeastThrottle = 0.25f, WidestAngle = 40f;

    RevLimiter limiter;
    GridBlips blips;
    float limiterSag, launchFlare01;

    /// <summary>The seconds until the driver lifts next, from when the car first moves.</summary>
    float? untilLift;
    float liftTimer, liftSeconds;

    public float Rpm { get; set; }

    /// <summary>The revs that are heard and shown: the real ones, or higher while the wheels spin in a slide.</summary>
    public float ShownRpm { get; private set; }
    public float SlideShare01 { get; private set; }
    public float SlideThrottle01 { get; private set; } = 1f;
    public bool IsBlipping { get; private set; }
    public float BlipThrottle01 => blips.Throttle01;
    public float PowerShare => limiter.PowerShare;
    public float FuelCut01 => limiter.FuelCut01;

    public void Step(float dt)
    {
        if (!IsBlipping)
        {
            float freeRevving = Lerp(car.IdleRpm, MathF.Min(car.RedlineRpm, FreeRpm), car.AcceleratorInput);
            float wanted = MathF.Max(freeRevving, car.GetCoupledRpmForGear(car.Gear, car.ForwardSpeed));
            Rpm = Smooth.Towards(Rpm + limiterSag, wanted, Response, dt);
        }
        if (car.Burnout01 > 0f)
        {
            launchFlare01 = MoveTowards(launchFlare01, 1f, dt / LaunchSpinUpSeconds);
            Rpm = MathF.Max(Rpm, Lerp(Rpm, Lerp(car.IdleRpm, 0.94f * car.RedlineRpm, launchFlare01), car.Burnout01));
        }
        StepSlide(dt);
        StepLimiter(dt);
    }

    /// <summary>A driver who is held on the grid blips the throttle.</summary>
    public void StepOnGrid(bool waits, float dt)
    {
        if (!waits) blips = default;
        else
        {
            if (!IsBlipping) blips = GridBlips.Begin(car.IdleRpm);
            Rpm = blips.Step(Rpm, car.IdleRpm, car.RedlineRpm, dt);
        }
        IsBlipping = waits;
    }

    public void Launch() => launchFlare01 = InverseLerp(car.IdleRpm, 0.9f * car.RedlineRpm, Rpm);

    public void Idle()
    {
        Rpm = car.IdleRpm;
        limiter = default;
        limiterSag = 0f;
    }

    /// <summary>For a car that no physics drives.</summary>
    public void FollowScript(float load01, float dt)
    {
        float target = Lerp(car.IdleRpm, car.RedlineRpm, 0.42f * load01);
        Rpm = Clamp(Smooth.Towards(Rpm, target, target > Rpm ? 8f : 2.6f, dt), car.IdleRpm, car.RedlineRpm);
        ShownRpm = Rpm;
        // One that was cutting when the script took over would show its flame for as long as the scene lasts.
        limiter.Stop();
    }

    void StepLimiter(float dt)
    {
        float band = car.RedlineRpm - RevLimiter.Band;
        bool engages = !car.IsShifting && car.AcceleratorInput > 0.1f && MathF.Max(Rpm, ShownRpm) >= band;
        limiter.Step(engages, isReal: Rpm >= band, dt);
        (limiterSag, float shownSag) = limiter.Dips(car.RedlineRpm - car.IdleRpm);
        Rpm = MathF.Max(car.IdleRpm, Rpm - limiterSag);
        ShownRpm = MathF.Max(car.IdleRpm, ShownRpm - shownSag);
    }

    void StepSlide(float dt)
    {
        // Seeded by the car, so that a pack does not lift in step.
        untilLift ??= Lerp(2.8f, 4.6f, new Xorshift((uint)car.Node.Id).Range(0f, 1f));

        float throttle = InverseLerp(LeastThrottle, 1f, car.AcceleratorInput);
        bool powered = !car.IsShifting && car.ActualSpeed > SlowestSlide && throttle > 0f;
        float target = powered ? InverseLerp(0.22f, 0.5f, car.DriftFactor) * Lerp(0.4f, 1f, throttle) : 0f;
        SlideShare01 = MoveTowards(SlideShare01, target, (target > SlideShare01 ? 4f : 2.5f) * dt);
        if (SlideShare01 <= 0.001f)
        {
            liftTimer = 0f;
            SlideThrottle01 = 1f;
            ShownRpm = Rpm;
            return;
        }

        float width = Clamp01(MathF.Abs(car.DriftAngle) / WidestAngle);
        float lift = StepLift(width, throttle, dt);
        float heat = Lerp(0.45f, 1f, width) * Lerp(0.35f, 1f, throttle) * Lerp(0.9f, 1f, car.SlideCommitInput);
        float held = Lerp(car.IdleRpm, car.RedlineRpm, SmoothStep(0.88f, 1f, heat) - 0.04f * lift);
        SlideThrottle01 = Lerp(1f, 0.72f, lift * SlideShare01);
        ShownRpm = MathF.Max(Rpm, Lerp(Rpm, held, SlideShare01));
    }

    /// <summary>A driver feathers the throttle now and then in a long slide. Returns how far it is lifted.</summary>
    float StepLift(float width01, float throttle01, float dt)
    {
        if (liftTimer <= 0f)
        {
            untilLift -= dt;
            if (untilLift > 0f) return 0f;
            liftTimer = 0.0001f;
            liftSeconds = Chance.Range(0.2f, 0.34f);
            return 0f;
        }

        liftTimer += dt;
        float progress = liftTimer / liftSeconds;
        if (progress < 1f) return SmoothRamp(0f, 0.3f, progress) - SmoothRamp(0.3f, 1f, progress);
        liftTimer = 0f;
        untilLift = Chance.Range(0.75f, 1.35f) * (4f - width01) * (1f + 0.4f * throttle01);
        return 0f;
    }
}
