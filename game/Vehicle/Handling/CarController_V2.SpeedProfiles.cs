/*
 * Describes this car as a TrackSpeedVehicleModel and has speed profiles simulated from it. The two
 * Refresh methods fill a model at once but wrap the costly simulation in a Lazy, so it runs when
 * the matching property is first read and keeps its result until the next refresh. The adaptive
 * profile feeds the pace brake's corner speeds and TrySampleAdaptiveTrackSpeed; the personal one
 * comes from the scene's racing-line guide. Both models share the Populate methods and differ in
 * power gain and tyre friction.
 */
using Vantor.Race;
using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The road's speed bake, simulated again for this very car: once for its own braking, once for the racing-line guide.
public sealed partial class CarController_V2
{
    /// <summary>
    /// Lets the pace brake take corners 5% faster than the profile says: 100 km/h becomes 105. The
    /// model gets the same figure, while TrySampleAdaptiveTrackSpeed returns the speed without it.
    /// </summary>
    const float adaptiveTrackSpeedHeadroom = 1.05f;
    const float RadiansPerSecondPerRpm = Tau / 60f;
    const float guideTyreFriction = 20f / 9.81f;

    CornerMarkerVisualizer? legacySpeedGuide;

    // Worked out when first asked for: a car that is being set up changes them several times over.
    Lazy<TrackSpeedBakeData?>? adaptiveTrackSpeedProfile, personalSpeedProfile;

    public TrackSpeedBakeData? AdaptiveTrackSpeedProfile => adaptiveTrackSpeedProfile?.Value;
    public TrackSpeedBakeData? PersonalSpeedProfile => personalSpeedProfile?.Value;

    /// <summary>What the engine gives at its best, in watts for each kilogram.</summary>
    public float PowerToWeight => PeakPowerW * drivetrainEfficiency * arcadePowerMultiplier / MathF.Max(Rigidbody?.Mass ?? 0f, minimumDefinitionMass);

    /// <summary>
    /// Power is torque times angular speed: 400 N·m at 6000 rpm, about 628 rad/s, makes some 251 kW
    /// before the scale factors.
    /// </summary>
    float PeakPowerW => FactoryPowerNormalization * runtimePeakTorque * PowerScale * runtimePeakTorqueRpm * RadiansPerSecondPerRpm;

    /// <summary>
    /// On failure the speed is infinity, which a caller taking the lowest of several limits can use
    /// as no limit.
    /// </summary>
    public bool TrySampleAdaptiveTrackSpeed(out float speedMs)
    {
        speedMs = float.PositiveInfinity;
        if (!road.IsAlive() || AdaptiveTrackSpeedProfile is not { } profile) return false;
        if (!profile.TrySampleAllowedSpeed(road.DriveReversed, RoadDistance, LateralOffset, out float kmh)) return false;
        speedMs = kmh / KmhPerMps;
        return true;
    }

    public void RefreshAdaptiveTrackSpeedProfile()
    {
        // Dropped before the early return, so a road without a bake leaves no profile of the
        // previous road behind; corner speeds then come from the bend itself.
        adaptiveTrackSpeedProfile = null;
        AdaptiveTrackTargetSpeed = float.PositiveInfinity;
        if (Road?.TrackSpeedBake is not { } bake) return;

        // Copied because the lines below overwrite its fields, and the bake's own vehicle must
        // stay as it was baked.
        var vehicle = bake.vehicle?.Copy() ?? new TrackSpeedVehicleModel();
        // Set before PopulateTrackSpeedPowertrain, which multiplies the mass into the peak brake
        // force.
        vehicle.massKg = MathF.Max(Rigidbody?.Mass ?? vehicle.massKg, minimumDefinitionMass);
        vehicle.tyreFriction = tune.Cornering * MathF.Max(vehicle.tyreFriction, 0.05f);
        PopulateTrackSpeedPowertrain(vehicle, drivetrainEfficiency * arcadePowerMultiplier);
        PopulateTrackSpeedDrivingCharacter(vehicle);
        adaptiveTrackSpeedProfile = new(() => TrackSpeedBaker.Resimulate(bake, vehicle, CornerVisualizerSettings.LoadDefault()));
    }

    public void RefreshPersonalSpeedProfile()
    {
        legacySpeedGuide = legacySpeedGuide.OrNull() ?? Scenes.Find<CornerMarkerVisualizer>();
        if (legacySpeedGuide == null) return;

        var vehicle = CreateTrackSpeedVehicleModel();
        CornerMarkerVisualizer guide = legacySpeedGuide;
        // The guide may be gone by the time the profile is first read, so it is checked then and
        // not just here.
        personalSpeedProfile = new(() => guide.IsAlive() ? guide.CreateVehicleProfile(vehicle) : null);
        if (!GameManager.Instance.IsAlive() || GameManager.Instance.PlayerCar == this) legacySpeedGuide.UseVehicle(vehicle);
    }

    /// <summary>This car for the racing-line guide, which plans without the arcade gain on the power.</summary>
    public TrackSpeedVehicleModel CreateTrackSpeedVehicleModel()
    {
        var vehicle = new TrackSpeedVehicleModel
        {
            massKg = Rigidbody?.Mass ?? brakeReferenceMass,
            tyreFriction = tune.Cornering * guideTyreFriction,
            driftSpeedRetention = DriftSpeedRetention,
            driftExitAcceleration = DriftExitAcceleration,
        };
        PopulateTrackSpeedPowertrain(vehicle, 1f);
        PopulateTrackSpeedDrivingCharacter(vehicle);
        return vehicle;
    }

    public void PopulateTrackSpeedDrivingCharacter(TrackSpeedVehicleModel vehicle)
    {
        if (vehicle == null) return;
        var (drift, steering) = (PerformanceProfile.Drift, PerformanceProfile.Steering);
        vehicle.cornerSpeedRetention = CornerSpeedRetention;
        // Planned with grip and slide intent at 0, so the profile does not depend on what the
        // driver happens to be doing at the refresh; BendSpeedAt uses the live intents.
        vehicle.plannedCornerLateralAcceleration =
            CalculateSharedLateralCapacity() * ArcadeHandlingMath.PlannedLoad(runtimeBuildProgress, 0f, 0f);
        vehicle.automaticSpeedHeadroom = adaptiveTrackSpeedHeadroom;
        // The same ceiling that ApplyPaceDeceleration puts on its target, so the simulated car
        // brakes no harder than the pace brake can: 18 m/s² at an authority of 1.
        vehicle.automaticBrakeDeceleration = CalculatePaceBrakeAuthority() * maximumAdaptiveCornerDeceleration;
        vehicle.automaticBrakeResponse = BrakeResponseScale;
        vehicle.racingLineTransitionResponse =
            Clamp(steering.steeringResponse * drift.driftStability * tune.Steering, 0.5f, 1.75f);
        vehicle.headingResponse = controlHeadingResponse;
        vehicle.zeroCommitHeadingInfluence = GetTravelHeadingInfluenceForSlideCommit(0f);
        vehicle.fullCommitHeadingInfluence = GetTravelHeadingInfluenceForSlideCommit(1f);
        vehicle.maximumDriftAngle = MaximumDriftAngle;
        vehicle.driftEntryThreshold = drift.driftEntryThreshold;
        vehicle.driftTurningRate = DriftTurningRate;
        vehicle.driftAngleGain = drift.driftAngleGain;
        vehicle.driftStability = drift.driftStability;
        vehicle.understeerBias = steering.understeerBias;
        vehicle.oversteerBias = steering.oversteerBias;
        vehicle.corneringTuneMultiplier = tune.Cornering;
    }

    void PopulateTrackSpeedPowertrain(TrackSpeedVehicleModel vehicle, float gain)
    {
        vehicle.name = Node.Name;
        // The largest ratio gives the greatest force at the wheels. The gain scales drive force
        // and power but not the brakes.
        vehicle.peakDriveForceN = FactoryLaunchNormalization * WheelForce(runtimePeakTorque * PowerScale * gain, GearRatios.Max());
        vehicle.peakPowerW = PeakPowerW * gain;
        vehicle.peakBrakeForceN = vehicle.massKg * BrakeStrength * maxBrakeAcceleration;
        vehicle.maximumSpeedKmh = MaxSpeed * KmhPerMps;
    }
}
