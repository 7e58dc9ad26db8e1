using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The pace brake: it looks down the road for the last point at which braking still makes the next corners, and brakes there.
public sealed partial class CarController_V2
{
    const float maximumAdaptiveCornerDeceleration = 18f;
    const float adaptiveDecelerationRiseRate = 30f, adaptiveDecelerationReleaseRate = 120f;     // m/s³
    const float approachBrakeHorizonSeconds = 1.35f, approachBrakeMinimumHorizon = 14f, approachBrakeMaximumHorizon = 240f;
    const float approachBrakeSampleSpacing = 1f, approachBrakeLeadDistance = 1f;
    const float approachBrakePlanningAuthority = 0.9f, approachBrakeTriggerDeceleration = 3.5f;

    float adaptiveCornerDecelerationState;

    /// <summary>What the pace brake applies in this step, m/s².</summary>
    public float AdaptiveCornerDeceleration { get; private set; }
    public float ApproachBrakeDeceleration { get; private set; }

    float DownhillPull => Gravity * MathF.Max(0f, -roadSlopeSine);
    float BrakeResponseScale => PerformanceProfile.Braking.brakeResponse * MathF.Sqrt(MathF.Max(tune.Braking, 0.25f));

    public float CalculatePaceBrakeAuthority() => BrakeStrength * tune.Mode;

    public float CalculatePaceBrakeRiseRate() => adaptiveDecelerationRiseRate * BrakeResponseScale;

    /// <summary>For the corners ahead that allow less than the limit.</summary>
    /// <param name="atWork">The deceleration from which on the brake counts as working for them.</param>
    float CalculateApproachDeceleration(float planarSpeed, float limit, float atWork, out float floorSpeed)
    {
        floorSpeed = float.PositiveInfinity;
        if (!hasRoadBoundaryFrame || planarSpeed <= cornerSpeedControlMinimumSpeed || GroundedWheelCount == 0) return 0f;

        float authority = CalculatePaceBrakeAuthority();
        float capability = MathF.Max(2f, authority * maximumAdaptiveCornerDeceleration * approachBrakePlanningAuthority - DownhillPull);
        float lead = approachBrakeLeadDistance + BrakeBuildUpDistance(planarSpeed, capability);
        float reach = MathF.Max(approachBrakeHorizonSeconds * planarSpeed, Square(planarSpeed) / (2f * capability) + lead);
        float horizon = Clamp(1.15f * reach, approachBrakeMinimumHorizon, approachBrakeMaximumHorizon);
        var (need, cornerSpeed) = FindHardestCornerAhead(planarSpeed, MathF.Min(planarSpeed, limit), horizon, lead);

        // An idle brake waits until all of it is needed; a working one follows the corner down.
        bool working = adaptiveCornerDecelerationState > atWork;
        if (need < (working || capability < approachBrakeTriggerDeceleration ? approachBrakeTriggerDeceleration : capability)) return 0f;
        floorSpeed = cornerSpeed;
        return need / MathF.Max(authority, 0.1f);
    }

    /// <summary>How much further the car travels because the brake builds up instead of biting at once.</summary>
    float BrakeBuildUpDistance(float speed, float capability)
    {
        float now = Clamp(adaptiveCornerDecelerationState, 0f, capability);
        float seconds = (capability - now) / MathF.Max(CalculatePaceBrakeRiseRate(), 1f);
        float speedAfter = MathF.Max(0f, speed - seconds * (capability + now) / 2f);
        float travelled = speed * seconds - Square(seconds) * (capability + 2f * now) / 6f;
        return MathF.Max(0f, travelled - (Square(speed) - Square(speedAfter)) / (2f * capability));
    }

    (float Need, float CornerSpeed) FindHardestCornerAhead(float speed, float limit, float horizon, float lead)
    {
        int samples = CeilToInt(horizon / approachBrakeSampleSpacing);
        float spacing = horizon / samples, topSpeed = MaxSpeed;
        (float Need, float CornerSpeed) hardest = (0f, float.PositiveInfinity);
        for (int i = 1; i <= samples; i++)
        {
            float distance = RoadDistance + spacing * i;
            float cornerSpeed = MathF.Max(CornerSpeedAt(distance, spacing) * ExternalPaceMultiplier, cornerSpeedControlMinimumSpeed);
            // The profile ends at the car's top speed, even on a straight. Nitro and slopes carry it further.
            if (speed > topSpeed && cornerSpeed >= topSpeed) cornerSpeed = BendSpeedAt(distance, spacing) * ExternalPaceMultiplier;
            if (cornerSpeed >= limit) continue;
            float need = (Square(speed) - Square(cornerSpeed)) / (2f * MathF.Max(spacing * (i - 0.5f) - lead, 1f));
            if (need > hardest.Need) hardest = (need, cornerSpeed);
        }
        return hardest;
    }

    /// <summary>From this car's speed profile; on a road without one, from the bend itself.</summary>
    float CornerSpeedAt(float distance, float spacing) =>
        AdaptiveTrackSpeedProfile != null
            && AdaptiveTrackSpeedProfile.TrySampleBestCorneringLimit(road.DriveReversed, distance, out float kmh)
        ? kmh / KmhPerMps * adaptiveTrackSpeedHeadroom
        : BendSpeedAt(distance, spacing);

    /// <summary>From the bend over the two samples before.</summary>
    float BendSpeedAt(float distance, float spacing)
    {
        float from = MathF.Max(distance - 2f * spacing, RoadDistance);
        road.GetPointAtDistance(from, out _, out var before, out _);
        road.GetPointAtDistance(distance, out _, out var after, out _);
        float curvature = MathF.Abs(YawBetween(before, after)) * Deg2Rad / (distance - from);
        float planned =
            CalculateSharedLateralCapacity() * ArcadeHandlingMath.PlannedLoad(runtimeBuildProgress, GripIntent01, SlideIntent01);
        return curvature < cornerSpeedControlMinimumCurvature ? float.PositiveInfinity : MathF.Sqrt(planned / curvature);
    }

    void ApplyPaceDeceleration(Vector3 planarVelocity, float planarSpeed, float desiredDeceleration, float floorSpeed, float dt)
    {
        float authority = CalculatePaceBrakeAuthority();
        float wanted = desiredDeceleration > 0f ? authority * desiredDeceleration + DownhillPull : 0f;
        float target = MathF.Min(wanted, authority * maximumAdaptiveCornerDeceleration);
        adaptiveCornerDecelerationState =
            Slew(adaptiveCornerDecelerationState, target, CalculatePaceBrakeRiseRate() * dt, adaptiveDecelerationReleaseRate * dt);

        AdaptiveCornerDeceleration = Clamp((planarSpeed - floorSpeed) / dt, 0f, adaptiveCornerDecelerationState);
        if (Nitro.Active && !Nitro.IsSuspended && nitroSettings != null)
            AdaptiveCornerDeceleration *= 1f - nitroSettings.paceBrakeOverride * Nitro.Ignition01;
        carRigidbody.AddAcceleration(-planarVelocity.Normalized() * AdaptiveCornerDeceleration);
    }
}
