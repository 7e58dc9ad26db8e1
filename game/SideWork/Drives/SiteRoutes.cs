using Vantor.Car;
using Vantor.Track;
using static Vantor.Story.JobArrivalDrive;

namespace Vantor.Story;

/// <summary>The paths on which a round trip's truck leaves its garage and pulls in at a site, whichever way the road is driven.</summary>
public sealed class SiteRoutes(RaceTrack road, PartsRunCourse course)
{
    // Beside the stranded car, and past it before turning in.
    const float PassClearance = 2.7f, PassNoseClearance = 3f, ShortestTurnIn = 6f;
    const float EdgeNoseMargin = 0.5f, LeastFacing = 0.2f, ShortestPullOut = 0.3f;
    const int EdgeRounds = 3, StraightSegments = 6;

    public ScriptedDrivePath Path { get; } = new(Capacity);

    /// <summary>Straight up to the road's edge, then round into the lane.</summary>
    public void BuildDeparture(Node pose, float halfLength, float releaseStation, float releaseLateral)
    {
        Vector3 start = pose.Position, facing = Flat(pose.Forward), edge = EdgeStop(start, facing, halfLength);
        Path.Clear();
        if (edge != start)
            Path.AddBezier(start, Vector3.Lerp(start, edge, 0.33f), Vector3.Lerp(start, edge, 0.67f), edge, StraightSegments);

        Vector3 release = RoadPoint(road, releaseStation, releaseLateral);
        float span = Vector3.Distance(edge, release);
        Vector3 beforeRelease = release - RoadForward(road, releaseStation) * MathF.Min(0.45f * span, 7f);
        Path.AddBezier(edge, edge + facing * MathF.Min(0.1f * span, 2f), beforeRelease, release, DepartureSegments);
        Path.BuildSpeedProfile(
            course.CornerGrip, course.AutomaticDeceleration, course.ReleaseSpeed, MathF.Max(course.ReleaseSpeed, DepartureCruise));
    }

    /// <param name="strandedCar">If there is one, the truck passes it and parks in front of it.</param>
    public void BuildArrivalPath(float s0, float lat0, float remaining, float lane, Node parkedPose, Node? strandedCar)
    {
        float stop = road.AdvanceRaceDistance(s0, remaining);
        Vector2 parked = SeenFrom(road, stop, parkedPose.Position);
        float turnIn = parked.Y - MathF.Max(MinBendMetres, BendPerSidewaysMetre * MathF.Abs(parked.X - lane));
        if (strandedCar != null)
        {
            Vector2 stranded = SeenFrom(road, stop, strandedCar.Position);
            lane = stranded.X - Maths.Sign(stranded.X) * PassClearance;
            turnIn = MathF.Min(MathF.Max(turnIn, stranded.Y + PassNoseClearance), parked.Y - ShortestTurnIn);
        }
        LayApproach(Path, road, s0, lat0, remaining + turnIn, lane, parkedPose.Position, Flat(parkedPose.Forward));
        Path.BuildSpeedProfile(course.CornerGrip, course.AutomaticDeceleration, 0f, ArrivalCruise);
    }

    /// <summary>Where the truck's nose is just short of the road; its own place if it does not face the road or is there already.</summary>
    Vector3 EdgeStop(Vector3 from, Vector3 facing, float halfLength)
    {
        (float station, int side) = (course.Garage.StationOn(road), course.Garage.SideOn(road));
        Vector3 stop = from;
        for (int round = 0; round < EdgeRounds; round++)
        {
            if (!TryRoadEdge(ref station, side, stop + facing * halfLength, out Vector3 edge, out Vector3 outward)) return from;
            float towardsRoad = -Vector3.Dot(facing, outward);
            if (towardsRoad < LeastFacing) return from;
            float run = (Vector3.Dot(outward, from - edge) - EdgeNoseMargin) / towardsRoad - halfLength;
            if (run <= ShortestPullOut) return from;
            stop = from + facing * run;
        }
        return stop;
    }

    bool TryRoadEdge(ref float station, int side, Vector3 point, out Vector3 edge, out Vector3 outward)
    {
        for (int pass = 0; pass < 2; pass++) station = road.AdvanceRaceDistance(station, SeenFrom(road, station, point).Y);
        bool found = road.GetPointAtDistance(station, out Vector3 centre, out _, out Vector3 right);
        outward = Flat(right * side);
        edge = centre + outward * road.GetHalfWidthAtDistance(station, side);
        return found;
    }
}
