/*
 * Pays charge for a held drift into Nitro, the car's NitroController. Each step UpdateNitroRewards
 * reports wall contact, measures newly covered metres, judges whether the driving is clean, and
 * then drops or advances the drift. The timers and progress marks carry over between steps until
 * RestartNitroProgress clears them. While earning is off but DriftRaceLive holds, drifts are still
 * timed and reported, yet nothing is banked.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// Earning nitro: a held drift pays, as long as it touches nothing and covers road that the car has not covered before.
public sealed partial class CarController_V2
{
    float nitroDriftTime, nitroDriftExitTime;
    bool nitroHasProgress;
    float nitroPreviousDistance, nitroProgress, nitroFurthestProgress;

    public float NitroQualifiedDriftSeconds { get; private set; }

    /// <summary>The angle that is judged. Unlike <see cref="DriftAngle"/> it keeps what the commitment adds.</summary>
    public float NitroSlideAngle => BodyDriftAngle / AuthoredBodyGain;

    public void RestartNitroProgress()
    {
        ResetNitroActions();
        nitroHasProgress = false;
        nitroProgress = nitroFurthestProgress = 0f;
    }

    void ResetNitroActions()
    {
        // Read before the timers are cleared, so the end is reported once per drift and not on
        // every reset.
        bool wasDrifting = nitroDriftTime > 0f;
        nitroDriftTime = nitroDriftExitTime = 0f;
        if (wasDrifting) Nitro.ReportActionEnded(NitroRewardSource.CleanDrift);
    }

    void UpdateNitroRewards(float dt)
    {
        if (nitroSettings == null) return;
        bool earns = NitroEnabled && !NitroRewardsLocked;
        if (!earns && !DriftRaceLive)
        {
            ResetNitroActions();
            return;
        }

        if (WallTouchedThisStep || IsWallScraping || CarRub01 > 0f) Nitro.Contact();
        // Measured even when the driving is not clean, so road covered that way is used up and
        // cannot pay later.
        float newMetres = TakeNewForwardMetres(dt);
        bool clean = newMetres > 0f && IsDrivingCleanly();
        if (earns) Nitro.SetCleanDriving(clean);
        if (Nitro.ContactLocked || (earns && !Nitro.IsRacing)) ResetNitroActions();
        else UpdateNitroDrift(nitroSettings.AngleQuality(MathF.Abs(NitroSlideAngle)), clean, newMetres, dt, earns);
    }

    float TakeNewForwardMetres(float dt)
    {
        if (!hasRoadBoundaryFrame) return 0f;
        if (nitroHasProgress) nitroProgress += road.SignedDistanceDelta(nitroPreviousDistance, RoadDistance);
        (nitroPreviousDistance, nitroHasProgress) = (RoadDistance, true);

        // A jump ahead counts for no more than the car could have driven.
        float metres = Clamp(nitroProgress - nitroFurthestProgress, 0f, ActualSpeed * dt * 1.5f + 0.05f);
        // The mark takes the whole progress, even what the clamp cut off, so a jump is not paid
        // out over later steps. Reversing 10 m and driving them again pays nothing until the mark
        // is passed.
        nitroFurthestProgress = MathF.Max(nitroFurthestProgress, nitroProgress);
        return metres;
    }

    bool IsDrivingCleanly() => !ControlsFrozen && !cinematicDriveActive && GroundedWheelCount > 0 && ForwardSpeed > 0f
        && ActualSpeed >= nitroSettings.minimumSpeed
        && Vector3.Dot(PlanarVelocity, RoadPreferredForward) > ActualSpeed * nitroSettings.minimumRoadAlignment
        && MathF.Abs(SlipYawVelocity) <= nitroSettings.maximumYawDegreesPerSecond;

    void UpdateNitroDrift(float quality, bool clean, float newMetres, float dt, bool earns)
    {
        if (quality <= 0f)
        {
            // A shallow angle pauses the drift and ends it only once the grace time runs out.
            if (nitroDriftTime > 0f) nitroDriftExitTime += dt;
            if (nitroDriftExitTime >= nitroSettings.exitGraceSeconds) ResetNitroActions();
            return;
        }

        nitroDriftExitTime = 0f;
        if (!clean) return;
        nitroDriftTime += dt;
        // Only time past the sustain limit counts. With a limit of 0.5 s and steps of 0.02 s, a
        // drift that reaches 0.51 s qualifies for 0.01 s.
        float qualifying = MathF.Min(dt, nitroDriftTime - nitroSettings.sustainSeconds);
        if (qualifying <= 0f) return;

        float charge = MathF.Min(
            qualifying * nitroSettings.fullQualityChargePerSecond * quality, nitroSettings.maxChargePerNewForwardMeter * newMetres);
        if (charge > 0f) Nitro.ReportActionProgress(NitroRewardSource.CleanDrift, charge);
        if (!earns) return;
        NitroQualifiedDriftSeconds += qualifying;
        Nitro.Earn(charge, NitroRewardSource.CleanDrift);
    }
}
