using Vantor.Race;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The start: the engine blips on the grid, and the car leaves it with a flare of revs, spinning wheels and an extra shove.
public sealed partial class CarController_V2
{
    const float raceLaunchBurnoutHold = 0.5f, raceLaunchBurnoutFade = 0.6f;
    const float raceLaunchExtraAccel = 12f, raceLaunchSpinUpTime = 0.45f, raceLaunchAssistRampSeconds = 0.2f, raceLaunchMaximumSpeed = 0.5f;

    bool countdownRevving, countdownRevThrottleOpen;
    float countdownRevTimer, countdownRevTargetRpm, countdownRevThrottle, countdownRevRise, countdownRevFall;
    float launchTimer, launchFlare01;

    public float RaceLaunchTotal => raceLaunchBurnoutHold + raceLaunchBurnoutFade;
    public float Burnout01 => Clamp01(launchTimer / raceLaunchBurnoutFade);
    public float RaceLaunchBurnout01 => Burnout01;
    public float BurnoutIntensity01 => Burnout01;
    public bool CountdownRevActive => countdownRevving || cinematicDriveActive;
    public float CountdownRevThrottle01 => cinematicDriveActive ? cinematicThrottle : countdownRevThrottle;

    void UpdateCountdownRevs(float dt)
    {
        bool wasRevving = countdownRevving;
        countdownRevving = ControlsFrozen && GameManager.Instance.OrNull() is { CountdownActive: true } or { IntroRevsActive: true };
        if (!countdownRevving)
        {
            countdownRevThrottle = 0f;
            return;
        }

        if (!wasRevving)
        {
            (Rpm, countdownRevFall) = (IdleRpm, 3.5f);
            CloseBlip(Chance.Range(0.05f, 0.9f));
        }
        countdownRevTimer -= dt;
        if (countdownRevTimer <= 0f && countdownRevThrottleOpen) CloseBlip(Chance.Range(0.35f, 0.95f));
        else if (countdownRevTimer <= 0f && Rpm <= Lerp(IdleRpm, RedlineRpm, 0.12f)) OpenBlip();

        countdownRevThrottle = Slew(countdownRevThrottle, countdownRevThrottleOpen ? 1f : 0f, rise: 14f * dt, fall: 5f * dt);
        Rpm = Smooth.Towards(Rpm, countdownRevTargetRpm, countdownRevThrottleOpen ? countdownRevRise : countdownRevFall, dt);
    }

    void OpenBlip()
    {
        countdownRevThrottleOpen = true;
        countdownRevTargetRpm = Lerp(IdleRpm, RedlineRpm, Chance.Range(0.58f, 0.9f));
        countdownRevTimer = Chance.Range(0.28f, 0.48f);
        countdownRevRise = Chance.Range(9f, 14f);
        countdownRevFall = Chance.Range(2.6f, 3.8f);
    }

    void CloseBlip(float seconds) => (countdownRevThrottleOpen, countdownRevTargetRpm, countdownRevTimer) = (false, IdleRpm, seconds);

    void TryBeginLaunch()
    {
        if (!countdownRevving || ActualSpeed >= raceLaunchMaximumSpeed) return;
        launchTimer = RaceLaunchTotal;
        launchFlare01 = InverseLerp(IdleRpm, 0.9f * RedlineRpm, Rpm);
    }

    void ApplyLaunchWindow(float dt)
    {
        if (launchTimer <= 0f || ControlsFrozen) return;
        launchTimer = MathF.Max(0f, launchTimer - dt);
        float ramp = SmoothStep((RaceLaunchTotal - launchTimer) / raceLaunchAssistRampSeconds);
        carRigidbody.AddAcceleration(RoadOrBodyForward * (ramp * Burnout01 * raceLaunchExtraAccel));
    }

    void FlareForLaunch(float dt)
    {
        launchFlare01 = MoveTowards(launchFlare01, 1f, dt / raceLaunchSpinUpTime);
        Rpm = MathF.Max(Rpm, Lerp(Rpm, Lerp(IdleRpm, 0.94f * RedlineRpm, launchFlare01), Burnout01));
    }
}
