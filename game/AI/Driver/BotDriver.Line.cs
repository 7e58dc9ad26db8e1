using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Driving without the solver: aim at a point on the line a little way ahead, and shy away from the walls.
public sealed partial class BotDriver
{
    internal const float WallClearance = 0.55f, ShortestLookAhead = 8f, LongestLookAhead = 34f;

    const float WallPredictionSeconds = 0.75f, FullWallRiskClearance = 0.15f, SafetyHoldSeconds = 0.25f;
    const float LargestSlideAngle = 40f;

    HeadingFilter heading;

    /// <summary>Where the driver would be now on an empty road.</summary>
    float ownLine;

    float LineUse => Lerp(0.65f, 1f, LineSkill) * (IsDriftLead ? LeadStyle.leadLine : 1f);
    float LookAheadScale => Lerp(0.78f, 1f, BrakingSkill) * (IsDriftLead ? Settings.pathLookAheadMultiplier : 1f);

    internal static float PlainLookAhead(float speed) => 5f + 0.48f * speed;

    void FollowLine(float dt)
    {
        (float distance, float speed) = (car.RoadDistance, car.ActualSpeed);
        if (IsDriftLead) UpdateLeadCornerPlan(distance, speed);
        ownLine = trackData.RacingLineOffsetAt(distance);
        TargetLateral = ComputeTargetLateral(distance + PathLookAhead(speed), dt);
        DesiredSlideAngle = ComputeDesiredSlideAngle(distance, speed, TargetLateral);
        if (!ScrapeApproaching) GuardAgainstWalls(distance, speed);
        ApplyControls(dt);
    }

    float PathLookAhead(float speed)
    {
        float metres = PlainLookAhead(speed) * LookAheadScale * (1f + 0.55f * SlideCommitInput);
        return Clamp(DriftPilotActive ? PilotChordCap(metres) : metres, ShortestLookAhead, LongestLookAhead);
    }

    /// <summary>How far the body reaches to either side when it is turned by so many degrees.</summary>
    internal static float SweptHalfWidth(CarController_V2 of, float angle)
    {
        (float sin, float cos) = MathF.SinCos(angle * Deg2Rad);
        return MathF.Abs(cos) * of.BodyHalfWidth + MathF.Abs(sin) * of.BodyHalfLength;
    }

    float ComputeTargetLateral(float aim, float dt)
    {
        float lateral = trackData.RacingLineOffsetAt(aim) * LineUse;
        lateral = IsDriftLead ? lateral * Settings.racingLineWidthMultiplier : lateral + LineError(aim);
        lateral = (lateral + TacticalOffset + Mistakes.LineOffset) * (1f - 0.45f * Clamp01(0.5f * RecoveryTimer));
        lateral = Clamp(lateral, traffic.Now.LaneFrom, traffic.Now.LaneTo);

        float margin = SweptHalfWidth(car, car.DriftAngle) + WallClearance - ScrapeClearanceRelief;
        lateral = trackData.ClampLateral(aim, ApplyDriftZonePull(aim, lateral), margin);
        return IsDriftLead ? trackData.ClampLateral(aim, SmoothLeadLateral(lateral, dt), margin) : lateral;
    }

    /// <summary>A missed apex and a slow wander, both smaller in a better driver.</summary>
    float LineError(float aim)
    {
        float wander = (1f + Pressure01) * BotNoise.Fbm2(Seed + 701, aim * 0.022f) * 0.75f * (1f - LineSkill) * (1f - 0.75f * Skill);
        int index = trackData.CornerIndexAt(aim, 22f);
        if (index < 0) return wander;
        var corner = Corners[index];
        float weight = RaceTrackData.Band(
            trackData.WrapDistance(aim), corner.entryDistance - 24f, corner.apexDistance, corner.apexDistance, corner.exitDistance + 20f);
        return wander + weight * Strategy[index].LineError * (1f - 0.85f * catchUpAssist01);
    }

    /// <summary>The slide whose arc reaches a lateral offset at the look-ahead point.</summary>
    float ComputeDesiredSlideAngle(float distance, float speed, float lateral)
    {
        if (!trackData.TryGetFrame(distance + PathLookAhead(speed), out Vector3 centre, out _, out Vector3 right)) return 0f;
        Vector3 toTarget = centre + right * lateral - car.Rigidbody.WorldCenterOfMass;
        (float error, float reach) = heading.Aim(car.WorldVelocity, Turn.Heading(Node.Forward), toTarget, Time.Step);

        float sine = PursuitAcceleration(speed, error, reach) / MathF.Max(car.ControlHeadingResponse * speed, 0.1f);
        float geometric = MathF.Asin(ClampSigned(sine, 0.98f)) * Rad2Deg;
        float influence = MathF.Max(car.GetTravelHeadingInfluenceForSlideCommit(SlideCommitInput, includeCornerRescue: true), 0.1f);
        float angle = Lerp(error, geometric, InverseLerp(3f, 8f, speed)) / influence;
        return ClampSigned(Lerp(angle, LeadGeometryAngle, LeadPlanStrength * Settings.plannedAngleInfluence), LargestSlideAngle);
    }

    internal static float PursuitAcceleration(float speed, float error, float reach) => 2f * speed * speed * MathF.Sin(error * Deg2Rad) / reach;

    void GuardAgainstWalls(float distance, float speed)
    {
        float footprint = SweptHalfWidth(car, car.DriftAngle), soon = distance + WallPredictionSeconds * speed;
        float rightRoom = trackData.NarrowerHalfWidth(distance, soon, 1f) - footprint;
        float leftRoom = trackData.NarrowerHalfWidth(distance, soon, -1f) - footprint;
        float predicted = car.LateralOffset + car.LateralSpeed * WallPredictionSeconds;
        float side = rightRoom - predicted <= predicted + leftRoom ? 1f : -1f;
        float room = side > 0f ? rightRoom : leftRoom, clearance = room - side * predicted;

        bool closing = clearance < FullWallRiskClearance || (clearance < WallClearance && side * car.LateralSpeed > 0.05f);
        if (closing || car.IsWallScraping) safetyHoldTimer = SafetyHoldSeconds;
        if (safetyHoldTimer <= 0f) return;

        float risk = car.IsWallScraping ? 1f : 1f - InverseLerp(FullWallRiskClearance, WallClearance, clearance);
        SafetyIntervention = true;
        TargetLateral = side * MathF.Min(side * TargetLateral, room - (risk + 0.5f));
        DesiredSlideAngle = -side * Lerp(14f, 38f, risk) - car.DriftAngle * Lerp(0.25f, 0.65f, risk) - 0.015f * car.SlipYawVelocity;
        TargetSpeed = MathF.Min(TargetSpeed, Lerp(0.82f, 0.52f, risk) * speed);
    }
}
