/*
 * Takes an actor out of a site in up to three legs: an optional one backwards, a creep to the
 * edge, and a pull onto the road. BuildSitePath lays all the curves beforehand and returns null if
 * a needed pose is missing. On each tick LegAt picks the leg by time, ShareOf turns its time into
 * distance, and the leg gives place and facing. previousLeg and previousAlong carry over between
 * ticks to measure speed. Settle uses the end pose that BuildPullLeg stored.
 */
namespace Vantor.Cutscenes;

/// <summary>Leaves a forecourt as a driver would: backs out if need be, creeps to its edge, looks, and pulls into the left lane.</summary>
sealed class SiteMove : CarMove
{
    const int StraightSamples = 8;
    const float SteerWheelbase = 2.5f;

    CurvedLeg backLeg, creepLeg, pullLeg, previousLeg;
    Vector3 endPoint, endForward;
    float turnSteer, previousAlong;

    SiteMove(ICutsceneWorld world, CutsceneStep step) : base(world, step)
    {
    }

    bool RollsThrough => Step.EdgeRollSpeed > 0f;

    public static SiteMove? BuildSitePath(ICutsceneWorld world, CutsceneStep step)
    {
        if (!world.TrySitePose(step.fromSite, step.siteSpot, step.siteHeading, out Vector3 start, out Vector3 facing)
            || !world.TrySitePose(step.fromSite, step.edgeSpot, step.edgeHeading, out Vector3 edge, out Vector3 edgeFacing)
            || !world.TryRoadFrame(step.toAlong, out Vector3 centre, out Vector3 tangent, out Vector3 right, out _)) return null;

        var move = new SiteMove(world, step);
        // A missing back pose does not fail the move: backLeg stays null, LegAt gives it no time,
        // and the creep starts from the first spot.
        if (step.BackSeconds > 0f
            && world.TrySitePose(step.fromSite, step.backSpot, step.backHeading, out Vector3 back, out Vector3 backFacing))
        {
            // The car travels tail first, so both directions are negated here and Tick turns the
            // facing round again.
            move.backLeg = new CurvedLeg(start, -facing, back, -backFacing);
            (start, facing) = (back, backFacing);
        }
        move.creepLeg = new CurvedLeg(start, facing, edge, edgeFacing);
        move.BuildPullLeg(edge, edgeFacing, centre + right * step.toLateral, tangent);
        return move;
    }

    public override bool Tick(float age, float dt)
    {
        var (leg, u, seconds) = LegAt(Math.Max(age - Step.StartHold, 0f));
        float s = ShareOf(leg, u, seconds) * leg.Length;
        bool finished = leg == pullLeg && u >= 1f;

        // Distances start again on each leg. Rolling through, the old one is carried over: 4.9 on
        // a creep of 5 becomes -0.1, so reaching 0.1 on the pull counts as 0.2 m. Otherwise the
        // new leg starts with no movement.
        if (leg != previousLeg) previousAlong = RollsThrough && previousLeg == creepLeg ? previousAlong - creepLeg.Length : s;
        float speed = SpeedOf(Math.Max(s - previousAlong, 0f), dt);
        (previousLeg, previousAlong) = (leg, s);

        // The wheels stay turned from the end of the creep, through the wait at the edge, to the
        // middle of the pull's curve.
        bool turningOut = leg == creepLeg ? u >= 1f : leg == pullLeg && s < leg.CurvedLength / 2f;
        Vector3 facing = DirectionOn(leg, s) * (leg == backLeg ? -1f : 1f);
        World.PlaceActorAt(Step.actor, leg.SampleLeg(s), facing, speed, finished ? 0f : LoadAt(speed), turningOut ? turnSteer : float.NaN);
        return finished;
    }

    public override void Settle() => World.PlaceActorAt(Step.actor, endPoint, endForward, 0f, 0f);

    void BuildPullLeg(Vector3 edge, Vector3 edgeFacing, Vector3 roadEnd, Vector3 roadEndTangent)
    {
        // The car joins the road at turnAlong only if that lies more than 0.5 short of toAlong;
        // otherwise the curve itself ends at the goal.
        bool turnsFirst = World.TryRoadFrame(Step.turnAlong, out Vector3 centre, out Vector3 tangent, out Vector3 right, out _)
            && Step.turnAlong < Step.toAlong - 0.5f;
        var (join, travel) = turnsFirst ? (centre + right * Step.toLateral, tangent) : (roadEnd, roadEndTangent);
        bool keepLeft = World.TryKeepLeft(join, travel, out Vector3 lane, out Vector3 laneForward);
        if (keepLeft) (join, travel) = (lane, laneForward);
        pullLeg = new CurvedLeg(edge, edgeFacing, join, travel);
        turnSteer = pullLeg.LargestSteer(SteerWheelbase);
        (endPoint, endForward) = turnsFirst ? (roadEnd, (roadEnd - join).Flat) : (join, travel.Flat);
        if (!turnsFirst) return;

        if (keepLeft && World.TryKeepLeft(roadEnd, travel, out lane, out laneForward)) (endPoint, endForward) = (lane, laneForward.Flat);
        // The curve already ends at the join, so this starts at 1. These points lengthen the leg
        // but not its CurvedLength, and each is moved to the kept lane where one is found.
        for (int i = 1; i < StraightSamples; i++)
        {
            Vector3 point = Vector3.Lerp(join, endPoint, (float)i / StraightSamples);
            pullLeg.Add(keepLeft && World.TryKeepLeft(point, travel, out lane, out _) ? lane : point);
        }
        pullLeg.Add(endPoint);
    }

    (CurvedLeg Leg, float Share, float Seconds) LegAt(float time)
    {
        float backing = backLeg == null ? 0f : Step.BackSeconds + Step.BackHold;
        float creeping = Step.EdgeSeconds + (RollsThrough ? 0f : Step.EdgeHold);
        // The holds widen a leg's slot but not its seconds, so the share stays at 1 while the car
        // waits. Without a back leg its slot is 0, and as time is never negative here, the null
        // leg is not picked.
        var (leg, age, seconds) = time < backing ? (backLeg, time, Step.BackSeconds)
            : time < backing + creeping ? (creepLeg, time - backing, Step.EdgeSeconds)
            : (pullLeg, time - backing - creeping, Duration);
        return (leg!, Maths.Clamp01(age / seconds), seconds);
    }

    float ShareOf(CurvedLeg leg, float u, float seconds)
    {
        // The roll speed as a slope of share over time: 2 m/s for 3 s on a 12 m leg is 0.5. The
        // creep ends and the pull begins with this slope, so the speed carries over the edge
        // unless a cap cuts it.
        float rolling = seconds * Step.EdgeRollSpeed / Math.Max(leg.Length, 0.01f);
        if (leg == pullLeg && Step.driveAway) return Maths.Lerp(MoveCurves.EaseInThenCruise(u, out _), u, rolling);
        if (!RollsThrough || leg == backLeg) return MoveCurves.DriveStop(u, seconds, out _);
        // With an end slope of 0, a start slope above 3 would carry the pull past its end and
        // back; 2.5 stays below that.
        return leg == creepLeg
            ? MoveCurves.HermiteShare(u, 0f, Math.Min(rolling, 1f))
            : MoveCurves.HermiteShare(u, Math.Min(rolling, 2.5f), 0f);
    }

    /// <summary>
    /// The curve's own tangent gives the facing, and blends into the sampled direction over one
    /// FacingWindow past the curve, since the tangent stays fixed from there on. A tangent of
    /// almost no length cannot be normalized, so the sampled direction stands in.
    /// </summary>
    static Vector3 DirectionOn(CurvedLeg leg, float s)
    {
        Vector3 sampled = leg.Direction(s - FacingWindow, s + FacingWindow), tangent = leg.LegTangent(s);
        if (tangent.LengthSquared() <= 1e-6f) return sampled;
        return Vector3.Slerp(tangent.Normalized(), sampled, Maths.Clamp01((s - leg.CurvedLength) / FacingWindow));
    }
}
