using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>The show that wheels without physics put on in a drift: a tug of the handbrake, and a burst of wheelspin.</summary>
public struct DriftWheelSpin
{
    const float driftWheelSpinSpeed = 720, driftLaunchSpinSpeed = 2400;    // degrees a second
    const float driftLaunchEngageThreshold = 0.22f, driftLaunchReleaseThreshold = 0.08f;
    const float driftLaunchDecay = 3, handbrakePulseDecay = 2.2f;          // per second
    const float handbrakeResidualLock = 0.22f;
    const float handbrakeConnectDeadband = 3;                              // degrees

    float launchSpinKick, handbrakeLockPulse, handbrakeDriftSign;
    bool driftLaunchEngaged, handbrakeEngaged;

    /// <summary>By how many degrees a second a spinning wheel outruns the road.</summary>
    public static float Overspin(DrivetrainCharacter character) => character.OverspinScale * driftWheelSpinSpeed;

    /// <summary>How far the rear wheels are locked, 0 to 1. They lock as a drift begins and whenever it changes sides.</summary>
    public float StepHandbrake(float engagement, float driftAngle, DrivetrainCharacter character, float dt)
    {
        float side = Math.Abs(driftAngle) > handbrakeConnectDeadband ? Math.Sign(driftAngle) : 0;
        if (Engages(ref handbrakeEngaged, engagement)) (handbrakeLockPulse, handbrakeDriftSign) = (1, side);
        if (handbrakeEngaged && side != 0)
        {
            if (side == -handbrakeDriftSign) handbrakeLockPulse = 1;
            handbrakeDriftSign = side;
        }
        handbrakeLockPulse *= MathF.Exp(-handbrakePulseDecay * dt);
        return Maths.Clamp01(engagement * character.RearHandbrakeLock * Maths.Lerp(handbrakeResidualLock, 1, handbrakeLockPulse));
    }

    /// <summary>The degrees a second that a burnout and the start of a drift add to driven wheels.</summary>
    public float StepLaunch(float engagement, float burnout, DrivetrainCharacter character, float dt)
    {
        if (Engages(ref driftLaunchEngaged, engagement)) launchSpinKick = 1;
        launchSpinKick *= MathF.Exp(-driftLaunchDecay * dt);
        return (launchSpinKick * character.LaunchOverspinScale + burnout) * driftLaunchSpinSpeed;
    }

    static bool Engages(ref bool latch, float engagement)
    {
        bool wasLatched = latch;
        latch = wasLatched ? engagement >= driftLaunchReleaseThreshold : engagement > driftLaunchEngageThreshold;
        return latch && !wasLatched;
    }
}
