using Vantor.Audio;
using Vantor.Data;
using Vantor.Story;
using static Vantor.Data.VehicleUpgradeStat;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What a car can do in this race: its own figures scaled by balance, upgrades, track, weather, mode and the race's directors.
public sealed partial class CarController_V2
{
    public const float FullSpecVisualSteeringLock = 60f;
    const float stockVisualSteeringLock = 28f;
    const float wetSurfaceGrip = 0.83f;

    static readonly VehicleUpgradeStat[]
        PowerStats = [Acceleration, LowSpeedPull, HighSpeedPull, SpeedRecovery, CourseSpeed, MaximumSpeed, UphillPerformance],
        CornerGripStats = [CornerGrip, CornerSpeed],
        DriftStats = [DriftRotation, DriftControl, DriftExit],
        BrakingStats = [BrakingPower, BrakeControl, BrakingStability, BrakeResponse],
        ResponseStats = [ThrottleResponse, ShiftSpeed],
        SteeringStats = [SteeringResponse];

    string performanceTrackId;
    VehicleUpgradeStatBlock runtimeUpgradeBlock;
    float runtimeBuildProgress, runtimeSteeringLossReduction;
    float trackSurfaceGripMultiplier = 1f, runtimeModeMultiplier = 1f;
    float runtimeCourseSpeedMultiplier = 1f, runtimeCourseCorneringMultiplier = 1f;
    float runtimePowerTuneMultiplier = 1f, runtimeCorneringTuneMultiplier = 1f, runtimeBrakingTuneMultiplier = 1f;
    float runtimeResponseTuneMultiplier = 1f, runtimeSteeringResponseTuneMultiplier = 1f, runtimeRotationTuneMultiplier = 1f;
    float runtimeStockPowerShare = 1f, runtimeStockTopSpeedShare = 1f, payloadPowerScale = 1f, payloadTopSpeedScale = 1f;

    public VehiclePerformanceProfile PerformanceProfile { get; private set; } = new();
    public VehiclePerformanceMode PerformanceMode { get; private set; }
    public CarBalanceMultipliers RosterBalance { get; private set; } = CarBalanceMultipliers.Neutral;
    public CarInductionType ForcedInduction { get; private set; } = CarInductionType.NaturallyAspirated;
    public float Wetness01 { get; private set; }

    /// <summary>Extra power for a car that has fallen behind.</summary>
    public float CatchUpPowerMultiplier { get; set => field = Clamp(value, 1f, 2.25f); } = 1f;

    /// <summary>Scales top speed and corner speeds.</summary>
    public float ExternalPaceMultiplier { get; set => field = Clamp(value, 0.5f, 1.25f); } = 1f;
    public float ExternalDrivePowerMultiplier { get; set => field = Clamp(value, 0.05f, 2f); } = 1f;

    public float EffectiveSurfaceGripMultiplier => Clamp(
        PerformanceProfile.Environment.surfaceGripMultiplier * trackSurfaceGripMultiplier * Lerp(1f, wetSurfaceGrip, Wetness01),
        0.4f, 1.6f);

    public float EffectiveCourseSpeedMultiplier =>
        Clamp(PerformanceProfile.Propulsion.effectiveCourseSpeed * runtimeCourseSpeedMultiplier * runtimeModeMultiplier, 0.5f, 1.5f);

    public float MaxDriveAcceleration => maxDriveAcceleration * PowerScale;
    public float EffectiveMaxDriveAcceleration => MaxDriveAcceleration * ExternalDrivePowerMultiplier;
    public float MaxSpeed => GetGearTopSpeed(GearCount) * runtimeStockTopSpeedShare * payloadTopSpeedScale;
    public float PowerTuneMultiplier => runtimePowerTuneMultiplier;

    /// <summary>0 for a stock car, 1 for a full build.</summary>
    public float HandlingBuildProgress => runtimeBuildProgress;
    public float UpgradeProgressValue => runtimeUpgradeBlock == null ? 0f : Clamp01(runtimePowerTuneMultiplier - 1f);
    public float VisualSteeringLock => Lerp(stockVisualSteeringLock, FullSpecVisualSteeringLock, runtimeBuildProgress);

    float PowerScale => PerformanceProfile.Propulsion.baseAcceleration * runtimePowerTuneMultiplier * runtimeModeMultiplier;
    float RotationScale => runtimeRotationTuneMultiplier * runtimeCourseCorneringMultiplier * runtimeModeMultiplier;
    float CorneringScale => runtimeCorneringTuneMultiplier * runtimeCourseCorneringMultiplier * runtimeModeMultiplier;
    float SpeedRecoveryScale => PerformanceProfile.Propulsion.speedRecovery * RosterBalance.speedRecovery * runtimePowerTuneMultiplier;
    float GripTurningRate => PerformanceProfile.Steering.gripTurningRate * RosterBalance.gripTurning;
    float DriftTurningRate => PerformanceProfile.Drift.driftTurningRate * RosterBalance.driftTurning;
    float CornerSpeedRetention => PerformanceProfile.Steering.cornerSpeedRetention * RosterBalance.cornerSpeedRetention;
    float DriftSpeedRetention => PerformanceProfile.Drift.driftSpeedRetention * RosterBalance.driftSpeedRetention;
    float DriftExitAcceleration => PerformanceProfile.Drift.driftExitAcceleration * RosterBalance.driftExitAcceleration;

    public void ConfigurePerformanceContext(TrackDefinition trackDefinition, VehiclePerformanceMode mode)
    {
        performanceTrackId = trackDefinition?.Id;
        trackSurfaceGripMultiplier = MathF.Max(trackDefinition?.surfaceGripMultiplier ?? 1f, 0.1f);
        Wetness01 = StoryRaceContext.ConditionsFor(trackDefinition).IsRaining ? 1f : 0f;
        PerformanceMode = mode;
        RefreshPerformanceModifiers();
    }

    public void SetWetness(float wetness)
    {
        Wetness01 = Clamp01(wetness);
        RefreshPerformanceModifiers();
        RefreshAdaptiveTrackSpeedProfile();
    }

    public void SetPayload(float powerScale, float topSpeedScale)
    {
        payloadPowerScale = Clamp(powerScale, 0.3f, 1f);
        payloadTopSpeedScale = Clamp(topSpeedScale, 0.5f, 1f);
    }

    public void ApplyUpgrades(IReadOnlyList<VehicleUpgradeDefinition> installed) => ApplyCompetitiveUpgrades(installed, installed);

    /// <summary>For races on equal terms: the car goes like one build and keeps the induction of the other.</summary>
    public void ApplyCompetitiveUpgrades(
        IReadOnlyList<VehicleUpgradeDefinition> performanceBuild, IReadOnlyList<VehicleUpgradeDefinition> presentationBuild)
    {
        NitroUpgradeStage = CarPerformanceStore.CompletedStage(AppliedDefinition, performanceBuild);
        ConfigureNitro();
        runtimeUpgradeBlock = performanceBuild is { Count: > 0 } ? VehicleUpgradeResolver.Resolve(performanceBuild) : null;
        runtimeBuildProgress = CarBalanceOverlaySettings.BuildProgress(AppliedDefinition, performanceBuild);
        ForcedInduction = VehicleTraitResolver.ResolveInstalledInduction(AppliedDefinition, presentationBuild);
        ForcedInductionAudio = ForcedInductionAudioResolver.Resolve(AppliedDefinition, presentationBuild, ForcedInduction);
        PushForcedInductionAudioProfile();
        PushSoundCoreBuild(presentationBuild);
        RefreshPerformanceModifiers();
        RefreshAdaptiveTrackSpeedProfile();
        RefreshPersonalSpeedProfile();
    }

    public void RefreshPerformanceModifiers()
    {
        var balance = PerformanceBalanceSettings.LoadDefault();
        var overlay = CarBalanceOverlaySettings.LoadDefault();
        RosterBalance = overlay?.Resolve(AppliedDefinition?.Id, runtimeBuildProgress) ?? CarBalanceMultipliers.Neutral;
        RefreshTuneMultipliers(balance);
        runtimeStockTopSpeedShare = balance.StockTopSpeedAt(runtimeBuildProgress, AppliedDefinition?.stockTopSpeedShare ?? 0f);
        runtimeSteeringLossReduction = runtimeUpgradeBlock == null
            ? 0f
            : balance.UpgradeSteeringLossEffect * PerformanceProfile.Progression.tuneSteeringLossReduction * 0.6f;
        runtimeShiftDuration = CalculateShiftDuration(runtimeFactoryShiftDuration, runtimeResponseTuneMultiplier, runtimeBuildProgress);
        runtimeModeMultiplier = PerformanceProfile.ResolveModeMultiplier(PerformanceMode);
        (runtimeCourseSpeedMultiplier, runtimeCourseCorneringMultiplier) = PerformanceProfile.Environment.ResolveCourse(performanceTrackId);
        TargetSpeed = GetGearTopSpeed(GearCount);
    }

    void RefreshTuneMultipliers(PerformanceBalanceSettings balance)
    {
        float effect = balance.UpgradeEffect;
        float ceiling = 1f + 1.5f * MathF.Max(effect, 1f);
        float cornering = Gain(CornerGripStats, balance.UpgradeCornerGripEffect) + Gain(DriftStats, balance.UpgradeDriftEffect) - 1f;

        runtimeStockPowerShare = balance.StockPowerAt(runtimeBuildProgress);
        runtimePowerTuneMultiplier = BoundWide(balance.BaseStrength, Gain(PowerStats) * RosterBalance.drive) * runtimeStockPowerShare;
        runtimeCorneringTuneMultiplier =
            BoundWide(balance.BaseGrip, cornering * Gain(SteeringStats, balance.UpgradeSteeringGripEffect) * RosterBalance.corneringGrip);
        runtimeBrakingTuneMultiplier = Bound(balance.BaseGrip, Gain(BrakingStats));
        runtimeResponseTuneMultiplier = Bound(balance.BaseStrength, Gain(ResponseStats));
        runtimeSteeringResponseTuneMultiplier = Bound(balance.BaseStrength, Gain(ResponseStats, balance.UpgradeYawResponseEffect));
        runtimeRotationTuneMultiplier = Bound(balance.BaseSteering, Gain(SteeringStats, balance.UpgradeSteeringEffect));

        float Gain(VehicleUpgradeStat[] stats, float weight = 1f) => UpgradeGroupMultiplier(effect * weight, stats);
        float Bound(float basis, float gain) => Clamp(basis * gain, MathF.Min(basis, 1f), ceiling);

        // Power and grip also carry the roster's balance, which needs room on both sides.
        float BoundWide(float basis, float gain) => Clamp(basis * gain, 0.75f * MathF.Min(basis, 1f), 1.25f * ceiling);
    }

    float UpgradeGroupPoints(VehicleUpgradeStat[] stats) =>
        runtimeUpgradeBlock == null ? 0f : stats.Sum(runtimeUpgradeBlock.GetPercentagePoints);

    float UpgradeGroupMultiplier(float upgradeEffect, VehicleUpgradeStat[] stats) => 1f + UpgradeGroupPoints(stats) * 0.01f * upgradeEffect;
}
