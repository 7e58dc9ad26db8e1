/*
 * Estimates how near the road's walls are and answers in two ways: smoothed advice figures, and a
 * real sideways push. UpdatePredictiveWallAvoidance asks JudgeWalls for a correction and a threat,
 * taken from road geometry or from the wall sensor, whichever sees more danger, and eases both
 * into the fields behind the public properties. JudgeWalls also stores roadLeftLimit and
 * roadRightLimit, and ApplySideRearWallRecoveryAssist measures its gap against whatever limits the
 * last judgement left there.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// Seeing a wall coming, and getting off one.
public sealed partial class CarController_V2
{
    const float wallRecoveryAssistDistance = 1.4f, wallRecoveryAssistAcceleration = 12f, wallRecoveryAssistSideScale = 0.45f;
    const float wallRecoveryAssistInputStart = 0.04f, wallRecoveryAssistInputFull = 0.5f;
    const float wallRecoveryAssistRearYawStart = 3f, wallRecoveryAssistRearYawFull = 22f;
    const float wallRecoveryAssistDepartureSpeedStart = 0.35f, wallRecoveryAssistDepartureSpeedFull = 2.5f;
    const float wallRecoveryAssistSlideDriftExtraDistance = 0.6f, wallRecoveryAssistSlideDriftBoost = 1.6f;

    const float wallAvoidanceLookAheadMin = 0.35f, wallAvoidanceLookAheadMax = 0.95f, wallAvoidanceLookAheadFullSpeed = 42f;
    const float wallAvoidanceBaseMargin = 1.4f, wallAvoidanceSpeedMargin = 0.045f, wallAvoidanceLateralSpeedMargin = 0.22f;
    const float wallAvoidanceEmergencyMargin = 0.4f, wallAvoidanceMaximumCorrection = 0.9f;
    const float wallAvoidanceSensorBaseDistance = 3.5f, wallAvoidanceSensorSpeedSeconds = 0.34f, wallAvoidanceSensorNearDistance = 1.2f;
    const float wallAvoidanceSensorMinimumNormalAlignment = 0.2f;
    const float wallAvoidanceRiseResponse = 16f, wallAvoidanceReleaseResponse = 6f;

    CarAssistSystem_V2? wallAssistSensor;
    float wallAvoidanceCorrection, wallAvoidanceThreat;

    // The lateral offsets at which the body, turned as it is, meets the walls.
    float roadLeftLimit, roadRightLimit;

    /// <summary>The steering that would avoid the wall. It is advice: it slows the car and aims the nitro, but never steers.</summary>
    public float WallAvoidanceCorrection => wallAvoidanceCorrection;
    public float WallAvoidanceThreat01 => wallAvoidanceThreat;
    public float WallRecoveryAssist01 { get; private set; }
    public float WallRecoveryAcceleration { get; private set; }

    void UpdatePredictiveWallAvoidance(Vector3 planarVelocity, float planarSpeed, float dt)
    {
        // Stays 0 when there is no boundary frame; otherwise JudgeWalls sets it to 1 or -1.
        nitroWallSide = 0f;
        var (correction, threat) = hasRoadBoundaryFrame ? JudgeWalls(Vector3.Dot(planarVelocity, roadRight), planarSpeed) : (0f, 0f);
        wallAvoidanceThreat = FollowThreat(wallAvoidanceThreat, threat, dt);
        wallAvoidanceCorrection = FollowThreat(wallAvoidanceCorrection, correction, dt);
    }

    static float FollowThreat(float current, float target, float dt)
    {
        // Magnitudes are compared, so a swing from 0.2 to -0.5 counts as a rise and uses 16, while
        // easing from 0.5 back to 0.2 uses 6. Danger shows quickly and fades slowly.
        float rate = MathF.Abs(target) > MathF.Abs(current) ? wallAvoidanceRiseResponse : wallAvoidanceReleaseResponse;
        current = Smooth.Towards(current, target, rate, dt);
        // Easing towards zero leaves an ever smaller remainder, so below 0.001 it is cut to
        // exactly 0.
        return target == 0f && MathF.Abs(current) < 0.001f ? 0f : current;
    }

    (float Correction, float Threat) JudgeWalls(float lateralSpeed, float planarSpeed)
    {
        float halfSpan = BodyHalfExtents.X;
        if (BodyBox != null)
        {
            GetWallBox(carRigidbody.Position, out _, out var halfExtents, out var orientation);
            halfSpan = GetBoxSupportRadius(halfExtents, orientation, roadRight);
        }
        // These limits apply to the car's centre: a wall line at 5 and a body reaching 1.9
        // sideways give -3.1. Where the road is narrower than the body, the limit stops at the
        // centre line, so left and right cannot cross over.
        roadLeftLimit = -MathF.Max(0f, WallLine(RoadDistance, -1f) - halfSpan);
        roadRightLimit = MathF.Max(0f, WallLine(RoadDistance, 1f) - halfSpan);
        nitroWallSide = NearerWallSide(LateralOffset);

        var byRoad = AdaptiveDrivingAssistMath.EvaluateWallAvoidance(
            LateralOffset, lateralSpeed, SteeringInput, planarSpeed, roadLeftLimit, roadRightLimit,
            wallAvoidanceLookAheadMin, wallAvoidanceLookAheadMax, wallAvoidanceLookAheadFullSpeed, wallAvoidanceBaseMargin,
            wallAvoidanceSpeedMargin, wallAvoidanceLateralSpeedMargin, wallAvoidanceEmergencyMargin, wallAvoidanceMaximumCorrection);
        var (side, sensed) = SenseWallAhead(lateralSpeed, planarSpeed);
        // The sensor wins only with a strictly higher threat. Its correction points away from the
        // wall: a wall on the right sensed at 0.5 gives -0.9 * 1 * 0.5 = -0.45.
        return sensed > byRoad.Threat01 ? (-wallAvoidanceMaximumCorrection * side * sensed, sensed) : (byRoad.Correction, byRoad.Threat01);
    }

    /// <summary>
    /// Returns 1 for right and -1 for left, with a tie going right. Limits of -3 and 3 with the car
    /// at 1 leave gaps of 2 and 4, hence 1.
    /// </summary>
    float NearerWallSide(float lateral) => roadRightLimit - lateral <= lateral - roadLeftLimit ? 1f : -1f;

    (float Side, float Threat) SenseWallAhead(float lateralSpeed, float planarSpeed)
    {
        if (wallAssistSensor is not { HasClosestWall: true }) return default;
        float facing = Vector3.Dot(wallAssistSensor.ClosestWallHit.Normal, roadRight);
        // A normal more than about 78 degrees off the road's sideways axis cannot tell which side
        // the wall is on.
        if (MathF.Abs(facing) < wallAvoidanceSensorMinimumNormalAlignment) return default;

        float side = -Sign(facing), distance = wallAssistSensor.ClosestWallDistance;
        float reach = wallAvoidanceSensorBaseDistance + wallAvoidanceSensorSpeedSeconds * planarSpeed;
        float approaching = SmoothStep(1f - distance / reach) * AdaptiveDrivingAssistMath.Closing01(side * lateralSpeed);
        // Inside 1.2 m closeness alone raises the threat, even for a car driving parallel: 0.3 m
        // gives at least 0.75. Further out the first term is negative and the approach term
        // decides.
        return (side, MathF.Max(1f - distance / wallAvoidanceSensorNearDistance, approaching));
    }

    /// <summary>Steering away from a near wall swings the tail into it; this push lets the car come off all the same.</summary>
    void ApplySideRearWallRecoveryAssist()
    {
        // Cleared first so that an early return reports no assist instead of the last step's.
        WallRecoveryAssist01 = WallRecoveryAcceleration = 0f;
        if (!hasRoadBoundaryFrame || BodyBox == null || GroundedWheelCount == 0) return;

        GetWallBox(carRigidbody.Position, out var centre, out _, out _);
        float lateral = Vector3.Dot(centre - roadNearestPoint, roadRight);
        float side = NearerWallSide(lateral);
        // The sign turns steering away from the wall into a positive number: with a wall on the
        // right, an input of -0.5 gives the full value.
        float steeringAway = SmoothRamp(wallRecoveryAssistInputStart, wallRecoveryAssistInputFull, -side * SteeringInput);
        if (steeringAway <= 0f) return;

        float gap = MathF.Max(0f, MathF.Min(roadRightLimit - lateral, lateral - roadLeftLimit));
        float tailIn = SmoothRamp(wallRecoveryAssistRearYawStart, wallRecoveryAssistRearYawFull, -side * RoadRelativeBodyYaw);
        float slidingIn = tailIn * SlideCommitInput;
        // The push starts within 1.4 m of the limit, stretched to 2 m when the tail points fully
        // at the wall and the slide input is 1.
        float proximity = SmoothStep(1f - gap / (wallRecoveryAssistDistance + wallRecoveryAssistSlideDriftExtraDistance * slidingIn));
        Vector3 away = -side * roadRight;
        float gone =
            SmoothRamp(wallRecoveryAssistDepartureSpeedStart, wallRecoveryAssistDepartureSpeedFull, Vector3.Dot(PlanarVelocity, away));

        // The factors multiply, so the push vanishes once the car departs at 2.5 m/s. Without the
        // tail turned in, only 0.45 of it remains.
        WallRecoveryAssist01 = steeringAway * proximity * (1f - gone) * Lerp(wallRecoveryAssistSideScale, 1f, tailIn);
        WallRecoveryAcceleration =
            WallRecoveryAssist01 * wallRecoveryAssistAcceleration * Lerp(1f, wallRecoveryAssistSlideDriftBoost, slidingIn);
        carRigidbody.AddAcceleration(away * WallRecoveryAcceleration);
    }
}
