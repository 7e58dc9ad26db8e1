using Vantor.Car;
using Vantor.Track;

namespace Vantor.Story;

/// <summary>The paths on which a car drives itself out of a baked job place, and into one. None is built on a reversed road.</summary>
public sealed class JobArrivalDrive
{
    public const int Capacity = 192, DepartureSegments = 24;
    public const float MinBendMetres = 10f, BendPerSidewaysMetre = 3.5f;
    public const float DepartureCruise = 6f, ArrivalCruise = 40f;    // m/s

    const int MaxRoadPoints = 120, BendSegments = 18;
    const float RoadStep = 2f, ShortestRoadPart = 6f, BlendMetres = 45f, MinBranchBendMetres = 14f, BranchTurnInMetres = 4f;
    const float NearestToCentre = 0.5f, ReleaseInset = 1.2f, EdgeInset = 1.6f;

    public ScriptedDrivePath Path { get; } = new(Capacity);
    public Vector3 ParkedPosition { get; private set; }
    public Vector3 ParkedForward { get; private set; } = Vector3.Forward;

    public static Vector3 Flat(Vector3 direction) =>
        direction.Flat.LengthSquared() > 1e-4f ? Vector3.Normalize(direction.Flat) : Vector3.Forward;

    public static Vector3 YawForward(Node frame, float yaw) => Flat((frame.Rotation * Turn.AboutUp(yaw)).Forward);

    public static float HoldLateral(RaceTrack road, float station, int side, float laneInset) =>
        side * MathF.Max(road.GetHalfWidthAtDistance(station, side) - laneInset, NearestToCentre);

    /// <summary>Where across the road a car is handed to the player: in its lane, and clear of the edge.</summary>
    public static float ReleaseLateral(RaceTrack road, float station, int side, float lane) =>
        side * MathF.Min(MathF.Max(lane, NearestToCentre), MathF.Abs(HoldLateral(road, station, side, ReleaseInset)));

    public static Vector3 RoadPoint(RaceTrack road, float station, float lateral)
    {
        road.GetPointAtDistance(station, out Vector3 point, out _, out Vector3 right);
        point += right * lateral;
        return road.GetRenderSurfaceHeightAtDistance(station, lateral, out float height) ? point.WithY(height) : point;
    }

    public static Vector3 RoadForward(RaceTrack road, float station) =>
        Flat(road.GetPointAtDistance(station, out _, out Vector3 tangent, out _) ? tangent : Vector3.Zero);

    /// <summary>A point's metres to the right of the centre line (x) and ahead (y), seen from a station.</summary>
    public static Vector2 SeenFrom(RaceTrack road, float station, Vector3 point)
    {
        Vector3 forward = RoadForward(road, station), offset = point - RoadPoint(road, station, 0f);
        return new(Vector3.Dot(offset, Vector3.Cross(Vector3.Up, forward)), Vector3.Dot(offset, forward));
    }

    public static bool TryDropPose(RaceTrack road, JobDrop drop, out Vector3 position, out Vector3 forward)
    {
        (position, forward) = (Vector3.Zero, Vector3.Forward);
        if (road == null || drop == null || !road.GetPointAtDistance(drop.stopStation, out _, out _, out _)) return false;
        (position, forward) = (RoadPoint(road, drop.stopStation, drop.stopLateral), RoadForward(road, drop.stopStation));
        return true;
    }

    /// <summary>Begins a path anew: along the road, easing over to a lane, then in one bend to the target.</summary>
    public static void LayApproach(
        ScriptedDrivePath path, RaceTrack road, float s0, float lat0, float roadMetres, float lane, Vector3 target, Vector3 targetForward)
    {
        roadMetres = MathF.Max(roadMetres, ShortestRoadPart);
        float blend = MathF.Min(roadMetres, BlendMetres), step = MathF.Max(roadMetres / MaxRoadPoints, RoadStep);
        path.Clear();
        for (float along = 0f; along < roadMetres; along += step)
        {
            float station = road.AdvanceRaceDistance(s0, along);
            path.Add(RoadPoint(road, station, Maths.SmoothStep(lat0, LaneAt(station), along / blend)));
        }

        float turnIn = road.AdvanceRaceDistance(s0, roadMetres);
        Vector3 from = RoadPoint(road, turnIn, LaneAt(turnIn));
        float span = Vector3.Distance(from, target);
        path.AddBezier(
            from, from + RoadForward(road, turnIn) * (0.45f * span), target - targetForward * (0.4f * span), target, BendSegments);

        // The road may be wider at the target, and the lane there would lead through the rail here.
        float LaneAt(float station) => Maths.ClampSigned(lane, MathF.Abs(HoldLateral(road, station, Math.Sign(lane), EdgeInset)));
    }

    public bool BuildArrival(
        RaceTrack road, float s0, float lat0, float remaining, float holdLateral, JobPlace? place, float grip, float deceleration)
    {
        if (road is not { DriveReversed: false } || place == null) return false;
        (ParkedPosition, ParkedForward) = (road.Node.PointToWorld(place.parkedPosition), YawForward(road.Node, place.parkedYaw));
        if (Branch(road, place) is { } branch)
        {
            LayRoadSpan(road, s0, lat0, remaining, holdLateral, branch[0], Flat(branch[1] - branch[0]), MinBranchBendMetres);
            foreach (Vector3 point in branch[1..]) Path.Add(point);
            Path.Add(ParkedPosition);
        }
        else LayRoadSpan(road, s0, lat0, remaining, holdLateral, ParkedPosition, ParkedForward, MinBendMetres);
        return Profile(grip, deceleration, 0f, ArrivalCruise);
    }

    public bool BuildArrival(RaceTrack road, float s0, float lat0, float remaining, JobDrop drop, float grip, float deceleration)
    {
        if (road is not { DriveReversed: false } || !TryDropPose(road, drop, out Vector3 position, out Vector3 forward)) return false;
        (ParkedPosition, ParkedForward) = (position, forward);
        LayRoadSpan(road, s0, lat0, remaining, drop.stopLateral, position, forward, MinBendMetres);
        return Profile(grip, deceleration, 0f, ArrivalCruise);
    }

    /// <summary>To whichever end the leg has.</summary>
    public bool BuildArrival(
        RaceTrack road, float s0, float lat0, float remaining, float holdLateral, OneWayLeg leg, float grip, float deceleration) =>
        leg.Drop != null
            ? BuildArrival(road, s0, lat0, remaining, leg.Drop, grip, deceleration)
            : BuildArrival(road, s0, lat0, remaining, holdLateral, leg.PlaceB, grip, deceleration);

    public bool BuildDeparture(
        RaceTrack road, JobPlace place, float releaseStation, float releaseLateral, float grip, float deceleration, float releaseSpeed)
    {
        if (road is not { DriveReversed: false } || place == null || !road.GetPointAtDistance(releaseStation, out _, out _, out _))
            return false;
        Vector3 start = road.Node.PointToWorld(place.departurePosition), direction = YawForward(road.Node, place.departureYaw);
        Path.Clear();
        Path.Add(start);
        if (Branch(road, place) is { } branch) (start, direction) = LeaveBranch(branch, start);

        Vector3 release = RoadPoint(road, releaseStation, releaseLateral);
        float span = Vector3.Distance(start, release);
        Vector3 beforeRelease = release - RoadForward(road, releaseStation) * MathF.Min(0.35f * span, 7f);
        Path.AddBezier(start, start + direction * MathF.Min(0.55f * span, 8f), beforeRelease, release, DepartureSegments);
        return Profile(grip, deceleration, releaseSpeed, MathF.Max(releaseSpeed, DepartureCruise));
    }

    static Vector3[]? Branch(RaceTrack road, JobPlace place) =>
        place is { mouth: JobMouth.Branch, branchPoints.Length: >= 2 }
            ? Array.ConvertAll(place.branchPoints, road.Node.PointToWorld) : null;

    void LayRoadSpan(
        RaceTrack road, float s0, float lat0, float remaining, float holdLateral, Vector3 target, Vector3 targetForward, float minBend)
    {
        Vector2 seen = SeenFrom(road, road.AdvanceRaceDistance(s0, remaining), target);
        float bend = MathF.Max(BendPerSidewaysMetre * MathF.Abs(seen.X - holdLateral), minBend);
        LayApproach(Path, road, s0, lat0, remaining + seen.Y - bend, holdLateral, target, targetForward);
    }

    /// <summary>Lays the way back down a side road, and gives the point near its mouth from which the car curves out.</summary>
    (Vector3 Point, Vector3 Direction) LeaveBranch(Vector3[] branch, Vector3 start)
    {
        int nearest = Array.IndexOf(branch, branch.MinBy(point => Vector3.DistanceSquared(point, start))), join = 0;
        for (float fromMouth = 0f; fromMouth < BranchTurnInMetres && join < nearest; join++)
            fromMouth += Vector3.Distance(branch[join], branch[join + 1]);
        for (int i = nearest - 1; i >= join; i--) Path.Add(branch[i]);

        // The last point of all has none behind it to take the way out from.
        int behind = Math.Min(join + 1, branch.Length - 1);
        return (branch[join], Flat(branch[behind - 1] - branch[behind]));
    }

    bool Profile(float grip, float deceleration, float endSpeed, float cruise)
    {
        Path.BuildSpeedProfile(grip, deceleration, endSpeed, cruise);
        return Path.Count > 1;
    }
}
