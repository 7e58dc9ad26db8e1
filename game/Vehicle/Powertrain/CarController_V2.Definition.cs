using Vantor.Audio;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// A car's authored figures. They give the pull its shape; three normalisations bring every car near the same arcade strength.
public sealed partial class CarController_V2
{
    public enum DrivenAxle { Front, Rear, All }

    const float minimumDefinitionMass = 400f, minimumShiftDuration = 0.05f, maximumShiftDuration = 0.6f;
    const float arcadeReferenceSpecificPower = 1100f, arcadeReferenceFirstGearAcceleration = 10f, arcadeReferenceTopSpeedKmh = 300f;
    const float limiterUpshiftMarginRpm = 20f;

    static readonly float[] FallbackGearRatios = [3.587f, 2.022f, 1.384f, 1f, 0.861f, 0.72f];

    // A car that was never given a definition drives with these.
    float[]? runtimeGearRatios;
    float runtimeFinalDriveRatio = 4.3f, runtimeDrivenWheelRadius = 0.29f;
    float runtimePeakTorque = 180f, runtimePeakTorqueRpm = 4800f;
    float runtimeIdleTorqueFactor = 0.55f, runtimeRedlineTorqueFactor = 0.65f, runtimeLowCamTorqueFactor = 1f;
    float runtimeShiftDuration = 0.16f, runtimeFactoryShiftDuration = 0.16f;

    public CarDefinition AppliedDefinition { get; private set; }
    public string AppliedDefinitionId => AppliedDefinition?.Id ?? "fallback";
    public float IdleRpm { get; private set; } = 900f;
    public float RedlineRpm { get; private set; } = 8000f;
    public float UpshiftRpm { get; private set; } = 7700f;
    public bool HasHighCam { get; private set; }
    public float HighCamEngageRpm { get; private set; }
    public bool HighCamEngaged => false;
    public float FactoryPowerNormalization { get; private set; } = 1f;
    public float FactoryLaunchNormalization { get; private set; } = 1f;
    public float FactorySpeedNormalization { get; private set; } = 1f;
    public ForcedInductionAudioProfile ForcedInductionAudio { get; private set; }
    public DrivetrainLayout DriveLayout => AppliedDefinition?.drivetrain ?? DrivetrainLayout.RWD;
    public DrivetrainCharacter DriveCharacter => DrivetrainCharacter.For(DriveLayout);

    float[] GearRatios => runtimeGearRatios ?? FallbackGearRatios;
    float DrivetrainRpmPerMps => runtimeFinalDriveRatio / (runtimeDrivenWheelRadius * RadiansPerSecondPerRpm);

    DrivenAxle Axle => DriveLayout switch
    {
        DrivetrainLayout.FWD => DrivenAxle.Front,
        DrivetrainLayout.AWD => DrivenAxle.All,
        _ => DrivenAxle.Rear,
    };

    /// <summary>Makes this the stock version of a car. It may be called again at any time to swap cars.</summary>
    public void ApplyDefinition(CarDefinition definition)
    {
        if (definition == null) return;
        AppliedDefinition = definition;
        PerformanceProfile = definition.Performance ?? new();
        TakeEngineFigures(definition);
        Normalise(MathF.Max(definition.weightKg, minimumDefinitionMass));
        if (Rigidbody != null)
        {
            if (definition.weightKg > 0f) carRigidbody.Mass = MathF.Max(definition.weightKg, minimumDefinitionMass);
            PlaceCenterOfMass();
        }

        PushEngineAudioPreset();
        ApplyUpgrades([]);
        Gear = Clamp(Gear, MinimumGear, GearCount);
        revs.Rpm = GetCoupledRpmForGear(Gear, ForwardSpeed);
    }

    void TakeEngineFigures(CarDefinition definition)
    {
        runtimeGearRatios = definition.gearRatios is { Length: > 0 } ratios ? [.. ratios] : null;
        runtimeFinalDriveRatio = MathF.Max(definition.finalDriveRatio, 0.1f);
        runtimeDrivenWheelRadius = MathF.Max(definition.drivenWheelRadiusM, 0.1f);
        IdleRpm = MathF.Max(definition.idleRpm, 400f);
        RedlineRpm = MathF.Max(definition.redlineRpm, IdleRpm + 1000f);
        runtimePeakTorque = MathF.Max(definition.peakTorqueNm, 1f);
        runtimePeakTorqueRpm = Clamp(definition.peakTorqueRpm, IdleRpm, RedlineRpm);
        runtimeFactoryShiftDuration = Clamp(definition.shiftDuration, minimumShiftDuration, maximumShiftDuration);
        runtimeIdleTorqueFactor = Clamp01(definition.idleTorqueFactor);
        runtimeRedlineTorqueFactor = Clamp01(definition.redlineTorqueFactor);
        runtimeLowCamTorqueFactor = Clamp01(definition.lowCamTorqueFactor);
        HasHighCam = definition.hasHighCam;
        HighCamEngageRpm = Clamp(definition.highCamEngageRpm, IdleRpm, RedlineRpm);

        // The gearbox must shift before the limiter can hold the revs down.
        float authored = definition.upshiftRpm > 0f ? definition.upshiftRpm : RedlineRpm - 300f;
        float wanted = MathF.Min(authored, PerformanceProfile.Transmission.optimalShiftPoint * RedlineRpm);
        UpshiftRpm = Clamp(wanted, IdleRpm + 500f, RedlineRpm - RevLimiter.Band - limiterUpshiftMarginRpm);
    }

    void Normalise(float mass)
    {
        float specificPower = runtimePeakTorque * runtimePeakTorqueRpm / mass;
        float firstGearPull = WheelForce(runtimePeakTorque * drivetrainEfficiency, GearRatios[0]) / mass;
        float topKmh = GearRatios[^1] > 0f ? RedlineRpm / (GearRatios[^1] * DrivetrainRpmPerMps) * KmhPerMps : arcadeReferenceTopSpeedKmh;
        FactoryPowerNormalization = Clamp(arcadeReferenceSpecificPower / MathF.Max(specificPower, 1f), 0.5f, 2.5f);
        FactoryLaunchNormalization = Clamp(arcadeReferenceFirstGearAcceleration / MathF.Max(firstGearPull, 0.1f), 0.5f, 2.5f);
        FactorySpeedNormalization = Clamp(arcadeReferenceTopSpeedKmh / MathF.Max(topKmh, 1f), 0.5f, 1.6f);
    }

    float WheelForce(float engineTorque, float gearRatio) => engineTorque * gearRatio * runtimeFinalDriveRatio / runtimeDrivenWheelRadius;
}
