using Vantor.Track;

namespace Vantor.Replay;

/// <summary>
/// Where the track-side cameras of a replay stand: just past the corners where there are any, and on the side that sees more.
/// </summary>
public sealed class ReplayStations
{
    const float PassByDistance = 14f, MinStationSpacing = 60f, MaxStationSpacing = 110f, UsualSpacing = 82.5f, FirstStationFrom = 30f;
    const float CornerStationOffset = 8f, StationHeight = 1.6f, StationEdgeInset = 0.5f, LeastLateral = 0.65f;
    const float ApproachMetres = 50f, OtherSideAdvantage = 0.15f;
    const int ApproachPoints = 6;

    /// <summary>The first camera looks over the cars before the watched one on the grid.</summary>
    const float GridHeight = 3.8f;

    /// <summary>Where the last camera stands, so that the film does not end with a car that has shot past it.</summary>
    const float BeyondLine = 12f;

    /// <summary>Nearer than this a passing car would be cut in half by the upright picture.</summary>
    const float CutBefore = 7f;

    readonly List<Station> stations = [];
    readonly RaceTrack road;
    readonly float start, end;

    /// <param name="driven">The stretch to film; of several laps it is the first.</param>
    public ReplayStations(RaceTrack raced, (float From, float To) driven)
    {
        (road, start, end) = (raced, driven.From, driven.To);
        if (road.ClosedLoop) end = MathF.Min(end, start + road.SplineLength);
        Plan();
    }

    /// <param name="Distance">On a loop it counts on past the seam.</param>
    public readonly record struct Station(float Distance, Vector3 Position);

    public int Count => stations.Count;

    public Station this[int index] => stations[index];

    /// <summary>The first station that a car at this distance has yet to reach, else the last; -1 without any.</summary>
    public int IndexAt(float distance)
    {
        int index = 0;
        while (index < Count && stations[index].Distance - CutBefore < distance) index++;
        return Math.Min(index, Count - 1);
    }

    /// <summary>A distance on any lap as one on the first.</summary>
    public float OnFirstLap(float distance) =>
        road.ClosedLoop && distance > start ? PastTheSeam(distance) : distance;

    void Plan()
    {
        var corners = new Queue<(float Distance, int Side)>(CornerAnalyzer.Analyze(road, -1f, -1f)
            .Select(corner => (Distance: PastTheSeam(corner.apexDistance) + CornerStationOffset, Side: -corner.direction))
            .OrderBy(corner => corner.Distance));

        float last = start - MinStationSpacing;
        for (float cursor = start + FirstStationFrom; cursor <= end;)
        {
            while (corners.TryPeek(out var passed) && passed.Distance < cursor) corners.Dequeue();
            bool atCorner = corners.TryPeek(out var next) && next.Distance <= MathF.Min(end, last + MaxStationSpacing);
            (float distance, int side) = atCorner ? corners.Dequeue() : (MathF.Min(last + UsualSpacing, end), Count % 2 == 0 ? 1 : -1);
            if (distance > end + BeyondLine - MinStationSpacing) distance = end + BeyondLine;

            if (distance - last >= MinStationSpacing && Place(distance, side < 0 ? -1f : 1f) is { } position)
                stations.Add(new Station(last = distance, position));
            cursor = MathF.Max(MathF.Max(distance, last), cursor) + 1f;
        }
    }

    float PastTheSeam(float distance) => road.ClosedLoop ? start + Maths.Repeat(distance - start, road.SplineLength) : distance;

    Vector3? Place(float distance, float side)
    {
        float onRoad = road.AdvanceRaceDistance(distance, 0f);
        if (!road.GetPointAtDistance(onRoad, out Vector3 centre, out _, out Vector3 right)) return null;

        Vector3 AtEdge(float edge)
        {
            float height = Count == 0 ? GridHeight : StationHeight;
            float lateral = edge * MathF.Max(road.GetHalfWidthAtDistance(onRoad, edge) - StationEdgeInset, LeastLateral);
            return Sightlines.Lifted(
                centre + right * lateral + Vector3.Up * (road.GetSurfaceRiseAtDistance(onRoad, lateral) + height));
        }

        (Vector3 preferred, Vector3 other) = (AtEdge(side), AtEdge(-side));
        return ApproachSeen(other, distance) > ApproachSeen(preferred, distance) + OtherSideAdvantage ? other : preferred;
    }

    float ApproachSeen(Vector3 eye, float distance)
    {
        if (Sightlines.IsInside(eye)) return 0f;
        int seen = 0;
        for (int i = 0; i < ApproachPoints; i++)
        {
            float along = Maths.Clamp(distance + Maths.Lerp(-ApproachMetres, PassByDistance, i / (ApproachPoints - 1f)), start, end);
            if (!road.GetPointAtDistance(road.AdvanceRaceDistance(along, 0f), out Vector3 point, out _, out _)) continue;
            point += Vector3.Up * Sightlines.TargetHeight;
            if (Sightlines.IsClear(eye, point, ignoredMetres: 0.5f) && Sightlines.KeepsToRoad(road, eye, distance, point, along)) seen++;
        }
        return (float)seen / ApproachPoints;
    }
}
