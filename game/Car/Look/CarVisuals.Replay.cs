using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Look;

// A replay, a remote player or a script takes the wheels over. Each frame it moves the root, then calls SetReplayVisualState and
// ApplyReplayWheelGrounding.
public sealed partial class CarVisuals
{
    const float replayWheelTravelSmoothTime = 0.05f;
    const float FullReplayDriftAngle = 48;

    ITyreEffectSource replaySource;
    float replaySteerAngle, replayDriftAngle;
    bool replayBrake, replayWheelTravelPrimed;

    /// <summary>Null gives the wheels back to the car.</summary>
    public void BeginReplayControl(ITyreEffectSource source) =>
        (replaySource, prevWheelWorldPosition, replayWheelTravelPrimed) = (source, null, false);

    /// <summary>Takes a whole recorded frame; the body works out its own yaw and load from how the root moves.</summary>
    public void SetReplayVisualState(
        bool brake, float steerAngle, float driftAngle, float slipYaw = 0, float longitudinalAcceleration = 0, bool shifting = false) =>
        (replayBrake, replaySteerAngle, replayDriftAngle) = (brake, steerAngle, driftAngle);

    /// <summary>For after a jump in time.</summary>
    public void ResetReplayPresentation() => (prevWheelWorldPosition, replayWheelTravelPrimed, driftSpin) = (null, false, default);

    /// <summary>Sets each wheel on the ground below it; at once if the step is 0.</summary>
    public void ApplyReplayWheelGrounding(float smoothDt)
    {
        if (replaySource == null || Car == null) return;
        for (int i = 0; i < WheelCount; i++)
        {
            float target = car.SampleGroundedWheelVisualOffset(i);
            if (smoothDt <= 0 || !replayWheelTravelPrimed) wheels[i].Travel = new Damped(target);
            else wheels[i].Travel.Toward(target, replayWheelTravelSmoothTime, smoothDt);
            Raise(i, wheels[i].Travel.Value);
        }
        replayWheelTravelPrimed = true;
    }

    void UpdateReplayWheels(float dt)
    {
        if (Car == null || dt <= 0) return;
        var source = replaySource;
        Vector3 velocity = MeasureVelocity(dt) ?? Node.Forward.Flat.Normalized() * source.Speed;
        Steer(replaySteerAngle, dt);

        var character = DrivetrainCharacter.For(source.DriveLayout);
        float engagement = Math.Min(Math.Abs(replayDriftAngle) / FullReplayDriftAngle, 1);
        float free = 1 - driftSpin.StepHandbrake(engagement, replayDriftAngle, character, dt);
        float launch = driftSpin.StepLaunch(engagement, source.BurnoutIntensity01, character, dt);
        float wheelspin = Math.Max(source.GetWheelDriveSpin01(source.FrontLeftWheel), source.GetWheelDriveSpin01(source.RearLeftWheel));
        float spinning = DriftWheelSpin.Overspin(character) + RollingRate(source.Speed, source.WheelRadius);
        var (front, rear) = RollingRates(velocity, source.WheelRadius);
        Spin(
            Lerp(front, spinning, wheelspin * character.FrontDriveSpin) + character.FrontDriveSpin * launch,
            Lerp(rear, spinning, wheelspin * character.RearDriveSpin) * free + character.RearDriveSpin * launch, dt);
    }
}
