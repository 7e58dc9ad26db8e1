using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The start: a car that leaves the grid with its revs up spins its wheels and gets an extra shove.
public sealed partial class CarController_V2
{
    const float raceLaunchBurnoutHold = 0.5f, raceLaunchBurnoutFade = 0.6f;
    const float raceLaunchExtraAccel = 12f, raceLaunchAssistRampSeconds = 0.2f, raceLaunchMaximumSpeed = 0.5f;

    float launchTimer;

    public float RaceLaunchTotal => raceLaunchBurnoutHold + raceLaunchBurnoutFade;
    public float Burnout01 => Clamp01(launchTimer / raceLaunchBurnoutFade);
    public float RaceLaunchBurnout01 => Burnout01;
    public float BurnoutIntensity01 => Burnout01;

    void TryBeginLaunch()
    {
        if (!revs.IsBlipping || ActualSpeed >= raceLaunchMaximumSpeed) return;
        launchTimer = RaceLaunchTotal;
        revs.Launch();
    }

    void ApplyLaunchWindow(float dt)
    {
        if (launchTimer <= 0f || ControlsFrozen) return;
        launchTimer = MathF.Max(0f, launchTimer - dt);
        float ramp = SmoothStep((RaceLaunchTotal - launchTimer) / raceLaunchAssistRampSeconds);
        carRigidbody.AddAcceleration(RoadOrBodyForward * (ramp * Burnout01 * raceLaunchExtraAccel));
    }
}
