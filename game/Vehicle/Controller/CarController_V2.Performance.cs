/*
 * Folds the car's definition, profile, upgrades, track and mode into one CarTune, which the
 * properties here combine with the profile's own figures on each read. The methods that change the
 * track, the wetness or the build store their part first and then call
 * RefreshPerformanceModifiers, which rebuilds the tune and the shift duration. Payload and the
 * external multipliers are not part of the tune, so setting them needs no rebuild.
 */
using Vantor.Audio;
using Vantor.Story;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// What a car can do in this race: its own figures scaled by balance, upgrades, track, weather, mode and the race's directors.
public sealed partial class CarController_V2
{
    public const float FullSpecVisualSteeringLock = 60f;
    const float stockVisualSteeringLock = 28f;
    const float wetSurfaceGrip = 0.83f;

    /// <summary>
    /// Kept so that the tune can be rebuilt later without the track definition at hand.
    /// </summary>
    string? performanceTrackId;
    /// <summary>
    /// Null while no upgrades are installed.
    /// </summary>
    VehicleUpgradeStatBlock? runtimeUpgradeBlock;
    EngineCharacter engineCharacter = EngineCharacter.Factory;
    CarTune tune = new();
    float runtimeBuildProgress, trackSurfaceGripMultiplier = 1f, payloadPowerScale = 1f, payloadTopSpeedScale = 1f;

    public VehiclePerformanceProfile PerformanceProfile { get; private set; } = new();
    public VehiclePerformanceMode PerformanceMode { get; private set; }
    public CarBalanceMultipliers RosterBalance => tune.Roster;
    public CarInductionType ForcedInduction { get; private set; } = CarInductionType.NaturallyAspirated;
    public float Wetness01 { get; private set; }

    /// <summary>Extra power for a car that has fallen behind.</summary>
    public float CatchUpPowerMultiplier { get; set => field = Clamp(value, 1f, 2.25f); } = 1f;

    /// <summary>Scales top speed and corner speeds.</summary>
    public float ExternalPaceMultiplier { get; set => field = Clamp(value, 0.5f, 1.25f); } = 1f;
    public float ExternalDrivePowerMultiplier { get; set => field = Clamp(value, 0.05f, 2f); } = 1f;

    /// <summary>
    /// Wetness takes up to 17 percent of the grip. The clamp acts on the whole product: factors of
    /// 0.4 for the track and 0.83 for rain give 0.33, which is raised to 0.4.
    /// </summary>
    public float EffectiveSurfaceGripMultiplier => Clamp(
        PerformanceProfile.Environment.surfaceGripMultiplier * trackSurfaceGripMultiplier * Lerp(1f, wetSurfaceGrip, Wetness01),
        0.4f, 1.6f);

    /// <summary>
    /// SpeedKmh divides by this, so the lower bound also keeps that division away from zero.
    /// </summary>
    public float EffectiveCourseSpeedMultiplier =>
        Clamp(PerformanceProfile.Propulsion.effectiveCourseSpeed * tune.TrackSpeed * tune.Mode, 0.5f, 1.5f);

    public float MaxDriveAcceleration => maxDriveAcceleration * PowerScale;
    /// <summary>
    /// Only this figure carries the external power multiplier; MaxDriveAcceleration stays free of
    /// it.
    /// </summary>
    public float EffectiveMaxDriveAcceleration => MaxDriveAcceleration * ExternalDrivePowerMultiplier;
    public float MaxSpeed => GetGearTopSpeed(GearCount) * tune.StockTopSpeedShare * payloadTopSpeedScale;
    public float PowerTuneMultiplier => tune.Power;

    /// <summary>0 for a stock car, 1 for a full build.</summary>
    public float HandlingBuildProgress => runtimeBuildProgress;
    /// <summary>
    /// A power tune of 1.35 reads as 0.35, and 2 or more as 1. Without an upgrade block it is 0,
    /// whatever the tune says.
    /// </summary>
    public float UpgradeProgressValue => runtimeUpgradeBlock == null ? 0f : Clamp01(tune.Power - 1f);
    /// <summary>
    /// Half a build gives a lock of 44, midway between 28 and 60.
    /// </summary>
    public float VisualSteeringLock => Lerp(stockVisualSteeringLock, FullSpecVisualSteeringLock, runtimeBuildProgress);

    float PowerScale => PerformanceProfile.Propulsion.baseAcceleration * tune.Power * tune.Mode;
    float RotationScale => tune.Rotation * tune.TrackCornering * tune.Mode;
    float CorneringScale => tune.Cornering * tune.TrackCornering * tune.Mode;
    /// <summary>
    /// Also sets the pace at which mistakeRecovery01 climbs.
    /// </summary>
    float SpeedRecoveryScale => PerformanceProfile.Propulsion.speedRecovery * RosterBalance.speedRecovery * tune.Power;
    float GripTurningRate => PerformanceProfile.Steering.gripTurningRate * RosterBalance.gripTurning;
    float DriftTurningRate => PerformanceProfile.Drift.driftTurningRate * RosterBalance.driftTurning;
    float CornerSpeedRetention => PerformanceProfile.Steering.cornerSpeedRetention * RosterBalance.cornerSpeedRetention;
    float DriftSpeedRetention => PerformanceProfile.Drift.driftSpeedRetention * RosterBalance.driftSpeedRetention;
    float DriftExitAcceleration => PerformanceProfile.Drift.driftExitAcceleration * RosterBalance.driftExitAcceleration;

    public void ConfigurePerformanceContext(TrackDefinition trackDefinition, VehiclePerformanceMode mode)
    {
        performanceTrackId = trackDefinition?.Id;
        // No track counts as a grip of 1, and a track's own figure is never taken below 0.1.
        trackSurfaceGripMultiplier = MathF.Max(trackDefinition?.surfaceGripMultiplier ?? 1f, 0.1f);
        // Rain is all or nothing here and overwrites an earlier SetWetness; a finer value has to
        // be set after this call.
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
        // A payload can only take away, since both scales end at 1. The speed scale shows in
        // MaxSpeed at its next read.
        payloadPowerScale = Clamp(powerScale, 0.3f, 1f);
        payloadTopSpeedScale = Clamp(topSpeedScale, 0.5f, 1f);
    }

    public void ApplyUpgrades(IReadOnlyList<VehicleUpgradeDefinition> installed) => ApplyCompetitiveUpgrades(installed, installed);

    /// <summary>For races on equal terms: the car goes like one build and keeps the induction of the other.</summary>
    public void ApplyCompetitiveUpgrades(
        IReadOnlyList<VehicleUpgradeDefinition> performanceBuild, IReadOnlyList<VehicleUpgradeDefinition> presentationBuild)
    {
        // The performance build decides the nitro stage, the upgrade block, the build progress and
        // the engine character. The presentation build reaches only the induction and the sound.
        NitroUpgradeStage = CarPerformanceStore.CompletedStage(AppliedDefinition, performanceBuild);
        ConfigureNitro();
        // A null or empty list leaves no block, which marks the car as without upgrades.
        runtimeUpgradeBlock = performanceBuild is { Count: > 0 } ? VehicleUpgradeResolver.Resolve(performanceBuild) : null;
        runtimeBuildProgress = CarBalanceOverlaySettings.BuildProgress(AppliedDefinition, performanceBuild);
        engineCharacter = EngineCharacter.Of(AppliedDefinition, CarUpgradePlan.For(AppliedDefinition).PathOf(performanceBuild));
        ForcedInduction = VehicleTraitResolver.ResolveInstalledInduction(AppliedDefinition, presentationBuild);
        // Needs the induction resolved just above.
        ForcedInductionAudio = ForcedInductionAudioResolver.Resolve(AppliedDefinition, presentationBuild, ForcedInduction);
        PushForcedInductionAudioProfile();
        PushSoundCoreBuild(presentationBuild);
        // Comes after the block, the progress and the engine character are stored, because the new
        // tune is made from them.
        RefreshPerformanceModifiers();
        RefreshAdaptiveTrackSpeedProfile();
        RefreshPersonalSpeedProfile();
    }

    public void RefreshPerformanceModifiers()
    {
        tune = new CarTune(
            AppliedDefinition, PerformanceProfile, runtimeUpgradeBlock, engineCharacter, runtimeBuildProgress, PerformanceMode, performanceTrackId);
        // Reads the new tune's response, so the tune has to be replaced first.
        runtimeShiftDuration = CalculateShiftDuration(runtimeFactoryShiftDuration, tune.Response, runtimeBuildProgress);
        // Overwrites whatever target speed was asked for before. A caller that wants another must
        // set it after the refresh, and that includes callers of SetWetness and ApplyUpgrades.
        TargetSpeed = GetGearTopSpeed(GearCount);
    }
}
