using Vantor.Race;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What others hear and see of the engine.
public sealed partial class CarController_V2
{
    /// <summary>A rival feels for the brake many times a second. His engine stays shut meanwhile, or it would stutter.</summary>
    const float FootSeconds = 0.2f;

    const float automaticBrakeDriveCutStartDeceleration = 2f, automaticBrakeFullDriveCutDeceleration = 6f;

    /// <summary>In a long bend the pace brake dabs to hold the speed. What it does over a quarter of a second is what is heard and seen.</summary>
    const float PaceBrakeResponse = 4f;

    readonly EngineRevs revs;
    float footOnBrake, shownPaceBrake;

    public CarController_V2() => revs = new EngineRevs(this);

    public float Rpm => revs.Rpm;
    public float EngineAudioRpm => Rpm;
    public float LimiterFuelCut01 => revs.FuelCut01;
    public float RevLimiterPulse =>
        MathF.Max(LimiterFuelCut01, 0.45f * InverseLerp(RedlineRpm - 400f, RedlineRpm, MathF.Max(Rpm, DriftRevRpm)));

    /// <summary>How hard the car is seen and heard to brake for a corner by itself: not while nitro pushes harder than that.</summary>
    public float AutomaticCornerBrake01 =>
        SmoothRamp(automaticBrakeDriveCutStartDeceleration, automaticBrakeFullDriveCutDeceleration, shownPaceBrake);

    public float EngineLoad => IsShifting ? 0f : smoothedAcceleratorInput * (1f - EffectiveBrakeInput) * (1f - AutomaticCornerBrake01);

    /// <summary>The revs that are heard and shown: the real ones, or higher while the wheels spin in a slide.</summary>
    public float DriftRevRpm => revs.ShownRpm;
    public float DriftRevBlend01 => revs.SlideShare01;
    public float DriftRevThrottle01 => revs.SlideThrottle01;

    /// <summary>What the engine sounds like: to this player, in a replay, and to a friend who races along.</summary>
    public float HeardRpm => DriftRevBlend01 > 0.001f ? MathF.Max(Rpm, DriftRevRpm) : Rpm;
    public float HeardPedal01 => footOnBrake > 0f ? 0f
        : AcceleratorInput * (1f - BrakeInput) * (1f - AutomaticCornerBrake01) * DriftRevThrottle01;

    public bool CountdownRevActive => revs.IsBlipping || cinematicDriveActive;
    public float CountdownRevThrottle01 => cinematicDriveActive ? cinematicThrottle : revs.BlipThrottle01;

    void UpdateRevs(float dt)
    {
        footOnBrake = BrakeInput > brakeThreshold && !ControlsFrozen ? FootSeconds : MathF.Max(0f, footOnBrake - dt);
        float slowing = MathF.Max(AdaptiveCornerDeceleration - NitroForwardAcceleration, 0f);
        shownPaceBrake = Smooth.Towards(shownPaceBrake, slowing, PaceBrakeResponse, dt);
        if (!cinematicDriveActive) revs.Step(dt);
        revs.StepOnGrid(ControlsFrozen && GameManager.Instance.OrNull() is { CountdownActive: true } or { IntroRevsActive: true }, dt);
    }
}
