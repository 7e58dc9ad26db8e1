using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// From throttle to one number: the acceleration that the tyres are asked to give.
public sealed partial class CarController_V2
{
    const float drivetrainEfficiency = 0.85f, arcadePowerMultiplier = 3.2f;
    const float maxDriveAcceleration = 16f, speedResponse = 4.25f;
    const float launchNormalizationUntilKmh = 30f, powerNormalizationFromKmh = 130f, fullSlopeSine = 0.18f;
    const float paceBrakeThrottleCutDeceleration = 0.05f;

    float shiftTimer;

    public int Gear { get; private set; }

    /// <summary>Someone has chosen a gear since the last step, so the automatic keeps out of it.</summary>
    public bool GearWrittenThisStep { get; private set; }
    public int MinimumGear => 1;
    public int MaximumGear => GearCount;
    public int GearCount => GearRatios.Length;
    public bool IsShifting => shiftTimer > 0f;
    public float CurrentGearTopSpeed => GetGearTopSpeed(Gear);

    public float DrivetrainSpeedMultiplier => FactorySpeedNormalization * EffectiveCourseSpeedMultiplier
        * Clamp(PerformanceProfile.Propulsion.maximumEffectiveSpeed, 0.5f, 1.5f) * RosterBalance.topSpeed;

    float AvailableDriveAcceleration =>
        MathF.Min(maxDriveAcceleration, UnscaledEngineAcceleration(Gear, Rpm) * CatchUpPowerMultiplier) * CalculatePropulsionMultiplier();

    public void SetGear(int gear)
    {
        GearWrittenThisStep = true;
        gear = Clamp(gear, MinimumGear, GearCount);
        if (gear == Gear) return;
        Gear = gear;
        shiftTimer = runtimeShiftDuration;
    }

    public void ShiftUp() => SetGear(Gear + 1);

    public void ShiftDown() => SetGear(Gear - 1);

    public float GetGearRatio(int gear) =>
        runtimeGearRatios == null && (gear < MinimumGear || gear > GearCount) ? 0f : GearRatios[Clamp(gear, MinimumGear, GearCount) - 1];

    /// <summary>The speed in m/s at which a gear reaches the redline.</summary>
    public float GetGearTopSpeed(int gear) =>
        GetGearRatio(gear) > 0f ? DrivetrainSpeedMultiplier * RedlineRpm / (GetGearRatio(gear) * DrivetrainRpmPerMps) : 0f;

    public float GetCoupledRpmForGear(int gear, float forwardSpeed) => Clamp(
        DrivetrainRpmPerMps * GetGearRatio(gear) * MathF.Abs(forwardSpeed) / MathF.Max(DrivetrainSpeedMultiplier, 0.01f),
        IdleRpm, RedlineRpm);

    /// <summary>A full build shifts in the least time that any gearbox takes.</summary>
    public static float CalculateShiftDuration(float factoryDuration, float responseTuneMultiplier, float buildProgress)
    {
        float tuned = Clamp(factoryDuration / MathF.Max(responseTuneMultiplier, 0.01f), minimumShiftDuration, maximumShiftDuration);
        return Lerp(tuned, minimumShiftDuration, Square(Clamp01(buildProgress)));
    }

    public float CalculateEngineTorque(float rpm)
    {
        rpm = Clamp(rpm, IdleRpm, RedlineRpm);
        float shape = rpm <= runtimePeakTorqueRpm
            ? Remap(rpm, IdleRpm, runtimePeakTorqueRpm, runtimeIdleTorqueFactor, 1f)
            : Remap(rpm, runtimePeakTorqueRpm, RedlineRpm, 1f, runtimeRedlineTorqueFactor);
        if (HasHighCam && rpm < HighCamEngageRpm) shape *= runtimeLowCamTorqueFactor;
        return runtimePeakTorque * shape * PerformanceProfile.Transmission.EvaluatePower(InverseLerp(IdleRpm, RedlineRpm, rpm));
    }

    public float CalculateEngineDriveAcceleration(int gear, float rpm) =>
        CalculatePropulsionMultiplier() * UnscaledEngineAcceleration(gear, rpm);

    /// <summary>Everything that scales the drive: build, load, directors, slope, and the car's strength low and high.</summary>
    public float CalculatePropulsionMultiplier()
    {
        var (tuning, environment) = (PerformanceProfile.Propulsion, PerformanceProfile.Environment);
        float kmh = SpeedKmh, topKmh = MaxSpeed * KmhPerMps / EffectiveCourseSpeedMultiplier;
        float low =
            SmoothStep(tuning.lowSpeedAcceleration * RosterBalance.lowSpeedPull, 1f, kmh / MathF.Max(tuning.lowSpeedThresholdKmh, 10f));
        float high =
            Lerp(1f, tuning.highSpeedAcceleration * RosterBalance.highSpeedPull, SmoothRamp(tuning.lowSpeedThresholdKmh, topKmh, kmh));
        float onSlope = roadSlopeSine > 0f
            ? environment.uphillPowerMultiplier * RosterBalance.uphillPower
            : environment.downhillAccelerationMultiplier;
        float slope = Lerp(1f, onSlope, MathF.Abs(roadSlopeSine) / fullSlopeSine);
        return PowerScale * payloadPowerScale * ExternalDrivePowerMultiplier * slope * low * high;
    }

    public float CalculateRequestedDriveAcceleration()
    {
        if (AcceleratorInput <= 0f || IsShifting || AdaptiveCornerDeceleration > paceBrakeThrottleCutDeceleration) return 0f;

        float pace = ExternalPaceMultiplier * SlipstreamTopSpeedMultiplier;
        float gearTop = CurrentGearTopSpeed * (Gear == GearCount ? pace : 1f);
        float wantedSpeed = MathF.Min(TargetSpeed, MathF.Min(gearTop, pace * MaxSpeed));
        float pull =
            Clamp((wantedSpeed - ForwardSpeed) * speedResponse, 0f, AvailableDriveAcceleration) + CalculateUphillGravityCompensation();

        float pedals = smoothedAcceleratorInput * (1f - EffectiveBrakeInput);
        float recovery = postShiftRecovery01 * Lerp(0.82f, 1f, mistakeRecovery01)
            * Lerp(Clamp(DriftExitAcceleration, 0.5f, 1.25f), 1f, driftExitRecovery01);
        float intent = handlingBiasDriven
            ? ArcadeHandlingMath.IntentPowerScale(GripIntent01, SlideIntent01, DriveCharacter.PowerIntentScale)
            : 1f;
        return pull * pedals * recovery * intent * WallContactPenaltyMultiplier * revs.PowerShare;
    }

    public bool IsDrivenWheel(int wheelIndex) => Axle == DrivenAxle.All || (Axle == DrivenAxle.Front) == (wheelIndex < 2);

    int CountDrivenGroundedWheels() =>
        (IsDrivenWheel(0) ? CountGroundedWheels(0, 1) : 0) + (IsDrivenWheel(2) ? CountGroundedWheels(2, 3) : 0);

    float UnscaledEngineAcceleration(int gear, float rpm)
    {
        float force = WheelForce(CalculateEngineTorque(rpm) * drivetrainEfficiency, MathF.Max(GetGearRatio(gear), 0f));
        float normalisation = Lerp(
            FactoryLaunchNormalization, FactoryPowerNormalization,
            SmoothRamp(launchNormalizationUntilKmh, powerNormalizationFromKmh, SpeedKmh));
        return force / MathF.Max(Rigidbody?.Mass ?? 0f, minimumDefinitionMass) * arcadePowerMultiplier * normalisation;
    }

    // A car that is set down at speed in first gear would have to run up through all of them.
    void EngageFor(float speed)
    {
        ForwardSpeed = speed;    // the gearbox chooses by it before the next step has measured it
        bool Fits(int gear) => CarTransmissionController_V2.HasSafeDownshiftHeadroom(GetCoupledRpmForGear(gear, speed), UpshiftRpm);
        for (Gear = MinimumGear; Gear < GearCount && !Fits(Gear);) Gear++;
        revs.Rpm = GetCoupledRpmForGear(Gear, speed);
    }

    void ResetGearbox()
    {
        Gear = MinimumGear;
        shiftTimer = 0f;
        GearWrittenThisStep = false;
    }
}
