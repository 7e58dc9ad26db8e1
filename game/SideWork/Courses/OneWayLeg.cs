using Vantor.Track;

namespace Vantor.Story;

/// <summary>The road of a one-way job: from a place to another place, or else to a drop. Stations are the authored direction's.</summary>
public sealed record OneWayLeg(JobPlace PlaceA, JobPlace? PlaceB, JobDrop? Drop, float Release, float Stop, float Metres)
{
    /// <summary>Null when the far end is no baked place or drop of the row.</summary>
    public static OneWayLeg? Resolve(RaceTrack road, JobPlaces places, JobPlace start, JobCourse row, string? dropId, float releaseOffset)
    {
        (JobPlace? end, JobDrop? drop) = (null, null);
        bool found = string.IsNullOrEmpty(dropId)
            ? places.TryPlace(row.PlaceB, out end) : row.AllowDrops && places.TryDrop(dropId, out drop);
        if (!found) return null;
        float release = road.AdvanceRaceDistance(start.mouthStation, releaseOffset), stop = end?.mouthStation ?? drop!.stopStation;
        return new(start, end, drop, release, stop, road.ClosedLoop ? Maths.Repeat(stop - release, road.SplineLength) : stop - release);
    }

    public static string UnknownEnd(JobCourse row, string? dropId) =>
        $"job end {(string.IsNullOrEmpty(dropId) ? row.PlaceB : dropId)} is not a baked place or drop of this course";

    /// <summary>Null for a leg of a fit length.</summary>
    public string? LengthFault(float minimum) => Metres >= minimum && Metres <= SideJobCourses.MaxLegMetres
        ? null
        : $"leg {Metres:F0} m is outside {minimum:F0} to {SideJobCourses.MaxLegMetres:F0} m";

    /// <summary>The lane that the car keeps before it turns in.</summary>
    public float StopLateral(RaceTrack road, float laneInset) =>
        Drop?.stopLateral ?? JobArrivalDrive.HoldLateral(road, Stop, PlaceB!.side, laneInset);
}
