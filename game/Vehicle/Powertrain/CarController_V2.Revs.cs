using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The engine's revs: tied to the road, bouncing off the limiter, and held high through a slide for the ear's sake.
public sealed partial class CarController_V2
{
    const float launchRpm = 2200f, engineRpmResponse = 12f;
    const float limiterEngageBandRpm = 180f, limiterBounceDepth01 = 0.045f, limiterShareRate = 8f;
    const float limiterCutSeconds = 0.055f, limiterFireSeconds = 0.085f, limiterCutAttack = 0.02f, limiterCutRelease = 0.07f;
    const float driftRevMinimumSpeed = 6f, driftRevMinimumThrottle = 0.25f, driftRevFullAngle = 40f;

    bool limiterCutting;
    float limiterCycleTimer, limiterCutBlend, limiterSagRpm;

    // The shares of the limiter's dip that the real revs and the shown revs take.
    float limiterEngine01, limiterShow01;

    bool driftRevSeeded;
    float driftLiftCountdown, driftLiftTimer, driftLiftDuration;

    public float Rpm { get; private set; }
    public float EngineAudioRpm => Rpm;
    public float LimiterFuelCut01 => limiterCutBlend * limiterShow01;
    public float RevLimiterPulse =>
        MathF.Max(LimiterFuelCut01, 0.45f * InverseLerp(RedlineRpm - 400f, RedlineRpm, MathF.Max(Rpm, DriftRevRpm)));
    public float EngineLoad => IsShifting ? 0f : smoothedAcceleratorInput * (1f - EffectiveBrakeInput) * (1f - AutomaticCornerBrake01);

    /// <summary>The revs that are heard and shown: the real ones, or higher while the wheels spin in a slide.</summary>
    public float DriftRevRpm { get; set; }
    public float DriftRevBlend01 { get; private set; }
    public float DriftRevThrottle01 { get; set; } = 1f;

    void UpdatePowertrainTelemetry(float dt)
    {
        if (cinematicDriveActive) return;
        if (!countdownRevving)
        {
            float freeRevving = Lerp(IdleRpm, MathF.Min(RedlineRpm, launchRpm), AcceleratorInput);
            float wanted = MathF.Max(freeRevving, GetCoupledRpmForGear(Gear, ForwardSpeed));
            Rpm = Smooth.Towards(Rpm + limiterSagRpm, wanted, engineRpmResponse, dt);
        }
        if (launchTimer > 0f) FlareForLaunch(dt);
        UpdateDriftRevPresentation(dt);
        UpdateRevLimiter(dt);
    }

    void UpdateRevLimiter(float dt)
    {
        float band = RedlineRpm - limiterEngageBandRpm;
        bool engaged = !IsShifting && AcceleratorInput > 0.1f && MathF.Max(Rpm, DriftRevRpm) >= band;
        limiterCycleTimer -= dt;
        if (!engaged) (limiterCutting, limiterCycleTimer) = (false, 0f);
        else if (limiterCycleTimer <= 0f)
        {
            limiterCutting = !limiterCutting;
            limiterCycleTimer = limiterCutting ? limiterCutSeconds : limiterFireSeconds;
        }

        limiterCutBlend = Slew(limiterCutBlend, limiterCutting ? 1f : 0f, dt / limiterCutAttack, dt / limiterCutRelease);
        limiterEngine01 = MoveTowards(limiterEngine01, engaged && Rpm >= band ? 1f : 0f, limiterShareRate * dt);
        limiterShow01 = MoveTowards(limiterShow01, engaged ? 1f : 0f, limiterShareRate * dt);

        float dip = limiterCutBlend * (RedlineRpm - IdleRpm) * limiterBounceDepth01;
        limiterSagRpm = dip * limiterEngine01;
        Rpm = MathF.Max(IdleRpm, Rpm - limiterSagRpm);
        DriftRevRpm = MathF.Max(IdleRpm, DriftRevRpm - dip * limiterShow01);
    }

    void UpdateDriftRevPresentation(float dt)
    {
        // Seeded by the car, so that a pack does not lift in step.
        if (!driftRevSeeded) (driftLiftCountdown, driftRevSeeded) = (Lerp(2.8f, 4.6f, new Xorshift((uint)Node.Id).Range(0f, 1f)), true);

        float angle = MathF.Abs(DriftAngle), throttle = InverseLerp(driftRevMinimumThrottle, 1f, AcceleratorInput);
        bool powered = !IsShifting && ActualSpeed > driftRevMinimumSpeed && throttle > 0f;
        float target = powered ? InverseLerp(0.22f, 0.5f, angle / fullDriftPresentationAngle) * Lerp(0.4f, 1f, throttle) : 0f;
        DriftRevBlend01 = Slew(DriftRevBlend01, target, rise: 4f * dt, fall: 2.5f * dt);
        if (DriftRevBlend01 <= 0.001f)
        {
            (driftLiftTimer, DriftRevThrottle01, DriftRevRpm) = (0f, 1f, Rpm);
            return;
        }

        float width = Clamp01(angle / driftRevFullAngle);
        float lift = StepThrottleLift(width, throttle, dt);
        float heat = Lerp(0.45f, 1f, width) * Lerp(0.35f, 1f, throttle) * Lerp(0.9f, 1f, SlideCommitInput);
        float held = Lerp(IdleRpm, RedlineRpm, SmoothStep(0.88f, 1f, heat) - 0.04f * lift);
        DriftRevThrottle01 = Lerp(1f, 0.72f, lift * DriftRevBlend01);
        DriftRevRpm = MathF.Max(Rpm, Lerp(Rpm, held, DriftRevBlend01));
    }

    /// <summary>A driver feathers the throttle now and then in a long slide. Returns how far it is lifted.</summary>
    float StepThrottleLift(float slideWidth01, float throttle01, float dt)
    {
        if (driftLiftTimer <= 0f)
        {
            driftLiftCountdown -= dt;
            if (driftLiftCountdown <= 0f) (driftLiftTimer, driftLiftDuration) = (0.0001f, Chance.Range(0.2f, 0.34f));
            return 0f;
        }

        driftLiftTimer += dt;
        float progress = driftLiftTimer / driftLiftDuration;
        if (progress < 1f) return SmoothRamp(0f, 0.3f, progress) - SmoothRamp(0.3f, 1f, progress);
        driftLiftTimer = 0f;
        driftLiftCountdown = Chance.Range(0.75f, 1.35f) * (4f - slideWidth01) * (1f + 0.4f * throttle01);
        return 0f;
    }

    void ResetEngine()
    {
        Rpm = IdleRpm;
        limiterCutting = false;
        limiterSagRpm = limiterCutBlend = limiterCycleTimer = limiterEngine01 = limiterShow01 = 0f;
    }
}
