using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The push of a nitro shot. As a wall comes near, more and more of it is turned to steer the car away.
public sealed partial class CarController_V2
{
    const float nitroHoldSeconds = 0.1f, rushSeconds = 1f;

    [Authored(Optional = true)] NitroSettings nitroSettings;

    bool nitroEnabled = true;
    float nitroWallSide;
    bool nitroHasLateralSample;
    float nitroLateralSpeedPrev, nitroOutwardAccel, nitroGate, nitroRedirectLateralPrev, nitroHold, sinceNitro = rushSeconds;

    public NitroController Nitro { get; } = new();
    public NitroSettings NitroTuning => nitroSettings;
    public int NitroUpgradeStage { get; private set; }
    public bool HasNitro => NitroUpgradeStage > 0;
    public bool NitroEnabled => nitroEnabled && HasNitro;
    public bool NitroActivationLocked { get; set; }
    public bool NitroRewardsLocked { get; set; }

    /// <summary>Its driver brakes for other cars himself. A player cannot.</summary>
    public bool MindsTraffic { get; set; }

    /// <summary>It burns nitro or has just done so, and nobody in it can brake.</summary>
    public bool IsRushing => !MindsTraffic && sinceNitro < rushSeconds;

    /// <summary>Drifts are judged and reported, whether or not this car has nitro to earn.</summary>
    public bool DriftRaceLive { get; private set; }
    public float NitroForwardAcceleration { get; private set; }
    public float NitroRedirectAcceleration { get; private set; }

    bool NitroMayPush => GroundedWheelCount > 0 && BrakeInput <= brakeThreshold && ForwardSpeed >= 0f && nitroHold <= 0f;

    public void ConfigureNitro()
    {
        nitroSettings ??= NitroSettings.LoadDefault()!;
        if (nitroSettings != null) Nitro.Configure(nitroSettings, NitroUpgradeStage);
    }

    public void BeginNitroRace()
    {
        ConfigureNitro();
        RestartNitroProgress();
        NitroQualifiedDriftSeconds = 0f;
        DriftRaceLive = nitroSettings != null;
        if (DriftRaceLive && NitroEnabled)
        {
            Nitro.BeginRace();
            return;
        }
        Nitro.Stop();
        Nitro.SetBankCharge(0f);
    }

    public void EndNitroRace()
    {
        DriftRaceLive = false;
        ResetNitroActions();
        Nitro.Stop();
    }

    public bool TryActivateNitro() => NitroEnabled && !NitroActivationLocked && Nitro.TryActivate(NitroMayPush);

    public void SetNitroEnabled(bool enabled)
    {
        nitroEnabled = enabled;
        if (enabled) return;
        ResetNitroActions();
        Nitro.Stop();
    }

    /// <summary>For a moment a burning shot does not push, since a slower car is in the way.</summary>
    public void HoldNitro() => nitroHold = nitroHoldSeconds;

    public void ResetNitroRedirect()
    {
        nitroLateralSpeedPrev = nitroOutwardAccel = nitroGate = nitroRedirectLateralPrev = 0f;
        nitroHasLateralSample = false;
    }

    void UpdateNitroDrive(float dt)
    {
        NitroForwardAcceleration = NitroRedirectAcceleration = 0f;
        if (nitroSettings == null) return;

        // Every burn starts without memory, so there is nothing to watch between two of them.
        bool watching = Nitro.Active && hasRoadBoundaryFrame;
        if (!watching || Nitro.ActiveElapsedTime == 0f) ResetNitroRedirect();
        float side = NitroThreatSide();
        if (watching) UpdateNitroGate(side, dt);

        bool clockRunning = !ControlsFrozen && !cinematicDriveActive;
        Nitro.Step(dt, clockRunning, NitroMayPush, nitroGate);
        nitroHold -= dt;
        sinceNitro = Nitro.Active ? 0f : sinceNitro + dt;
        if (Nitro.Strength <= 0f) return;

        float speed = ActualSpeed;
        Vector3 direction = speed > 0.5f ? PlanarVelocity / speed : BodyForward;
        float push = Nitro.Thrust * Nitro.Strength * MathF.Min(ExternalDrivePowerMultiplier, 1f) * WallContactPenaltyMultiplier;
        float ceiling = MaxSpeed * MathF.Min(ExternalPaceMultiplier, 1f) + MathF.Max(nitroSettings.speedHeadroom, 0f);
        NitroForwardAcceleration = Clamp((ceiling - speed) / dt, 0f, push * Nitro.ForwardEffectiveness);
        carRigidbody.AddAcceleration(direction * NitroForwardAcceleration);
        if (Nitro.RedirectFraction > 0f) RedirectNitro(push * Nitro.RedirectFraction, direction, side, dt);
    }

    /// <summary>The wall that threatens, else the nearer one.</summary>
    float NitroThreatSide() =>
        wallAvoidanceThreat > 0.05f && MathF.Abs(wallAvoidanceCorrection) > 0.0001f ? -Sign(wallAvoidanceCorrection) : Sign(nitroWallSide);

    void UpdateNitroGate(float side, float dt)
    {
        float lateralSpeed = Vector3.Dot(PlanarVelocity, roadRight);
        if (nitroHasLateralSample)
        {
            // With the last redirect added back, this is the car's own drift outwards.
            float measured = nitroRedirectLateralPrev + side * (lateralSpeed - nitroLateralSpeedPrev) / dt;
            nitroOutwardAccel = Smooth.Towards(nitroOutwardAccel, measured, nitroSettings.outwardAccelResponse, dt);
        }
        nitroLateralSpeedPrev = lateralSpeed;
        nitroHasLateralSample = true;
        nitroRedirectLateralPrev = 0f;

        float room = MathF.Max(0f, side > 0f ? roadRightLimit - LateralOffset : LateralOffset - roadLeftLimit);
        float outward = side * lateralSpeed;
        float arrivalSpeed = MathF.Sqrt(Square(outward) + 2f * MathF.Max(nitroOutwardAccel, 0f) * room);
        float secondsToWall = 2f * room / MathF.Max(outward + arrivalSpeed, 0.0001f);
        float target = 1f - InverseLerp(nitroSettings.wallTimeFull, nitroSettings.wallTimeStart, secondsToWall);
        nitroGate = Smooth.Towards(nitroGate, target, target > nitroGate ? nitroSettings.gateRise : nitroSettings.gateFall, dt);
    }

    void RedirectNitro(float divertedPush, Vector3 direction, float side, float dt)
    {
        float toRemove = MathF.Max(0f, side * nitroLateralSpeedPrev + nitroGate * MathF.Max(nitroSettings.inwardTargetSpeed, 0f));
        float cap = toRemove * Clamp(nitroSettings.lateralResponse, 0f, 1f / dt);
        nitroRedirectLateralPrev = NitroRedirectAcceleration = Clamp(divertedPush * nitroSettings.lateralConversion, 0f, cap);
        Vector3 across = RightOf(direction);
        carRigidbody.AddAcceleration(across * (-side * Sign(Vector3.Dot(across, roadRight)) * NitroRedirectAcceleration));
    }
}
