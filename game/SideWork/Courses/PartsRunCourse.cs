/*
 * Carries the authored settings of a workshop run and measures the road between its two sites. The
 * settings are private fields read through properties, and Load takes them straight from the
 * template without instantiating it. The one calculation is TryLeg, which uses PartsRunRouteMath
 * to turn authored stations into stations of the driven direction and then measures forwards from
 * the release point to the stop.
 */
using Vantor.Track;

namespace Vantor.Story;

public enum WorkshopJobKind { PartsCollection, RoadsideRecovery }

/// <summary>All that is authored about a workshop run: its two sites, its truck and cargo, its texts and its scripted drives.</summary>
public sealed class PartsRunCourse : Component
{
    public const string PartsRunPath = "PartsRun/PartsRunCourse_Vuzezad";
    public const string CollectPath = "PartsRun/PartsRunCourse_VuzezadCollect";

    [Authored] string courseId = "vuzezad_parts_run";
    [Authored] TrackDefinition track;
    /// <summary>
    /// TryLeg takes its sites as arguments, so the way back is measured by swapping the two.
    /// </summary>
    [Authored] PartsRunSite garage, supplier;
    [Authored] WorkshopJobKind jobKind;
    [Authored] CarDefinition loaner;
    [Authored] Template payloadPrefab;

    [Authored] string resultTitle = "PARTS RUN";
    [Authored] string outboundObjective = "COLLECT PARTS";
    [Authored] string returnObjective = "RETURN TO ZARUZA";
    [Authored] string lossGrade = "PARTS LOST";
    [Authored] string deliveredGrade = "PARTS DELIVERED";

    [Authored] float cameraDistanceScale = 1;
    [Authored] float cameraHeightOffset;
    [Authored] bool outboundReversed;
    [Authored] float releaseOffsetMetres = 14;    // from the site to where the player takes over
    /// <summary>
    /// Compared with the distance from the release point, not from the site itself, so the release
    /// offset does not count towards it.
    /// </summary>
    [Authored] float minimumLegMetres = 400;
    [Authored] float minimumApproachMetres = 20;

    // The scripted departure and arrival, in metres and seconds.
    [Authored] float automaticDeceleration = 6;
    [Authored] float arrivalDeceleration = 10;
    [Authored] float cornerGrip = 3.2f;
    [Authored] float departureAcceleration = 3;
    [Authored] float departureDriftDegrees = 10;
    [Authored] float releaseSpeed = 6;
    [Authored] float laneInsetMetres = 1.6f;
    [Authored] float releaseLaneMetres = 2.1f;

    public string CourseId => courseId;
    public TrackDefinition Track => track;
    public PartsRunSite Garage => garage;
    public PartsRunSite Supplier => supplier;
    public WorkshopJobKind JobKind => jobKind;
    public CarDefinition Loaner => loaner;
    public Template PayloadPrefab => payloadPrefab;
    public string ResultTitle => resultTitle;
    public string OutboundObjective => outboundObjective;
    public string ReturnObjective => returnObjective;
    public string LossGrade => lossGrade;
    public string DeliveredGrade => deliveredGrade;
    public float CameraDistanceScale => cameraDistanceScale;
    public float CameraHeightOffset => cameraHeightOffset;
    public bool OutboundReversed => outboundReversed;
    public float ReleaseOffset => releaseOffsetMetres;
    public float MinimumLeg => minimumLegMetres;
    public float MinimumApproach => minimumApproachMetres;
    public float AutomaticDeceleration => automaticDeceleration;
    public float ArrivalDeceleration => arrivalDeceleration;
    public float CornerGrip => cornerGrip;
    public float DepartureAcceleration => departureAcceleration;
    public float DepartureDriftDegrees => departureDriftDegrees;
    public float ReleaseSpeed => releaseSpeed;
    public float LaneInset => laneInsetMetres;
    public float ReleaseLane => releaseLaneMetres;

    /// <summary>The course as its template holds it, to be read and not changed.</summary>
    public static PartsRunCourse? Load(string path) => Assets.Load<Template>(path)?.Root.Get<PartsRunCourse>();

    /// <summary>The leg between two sites, in stations of the driven direction. False when it is too short or cannot be driven.</summary>
    public bool TryLeg(
        RaceTrack road, PartsRunSite from, PartsRunSite to, bool reversed,
        out float releaseStation, out float stopStation, out float length)
    {
        // A refusal by the check below leaves zeros, while a leg refused at the end still hands
        // out its stations and whatever length was found.
        releaseStation = stopStation = length = 0;
        if (road == null || from == null || to == null || !PartsRunRouteMath.ValidLength(road.SplineLength)) return false;
        var (roadLength, closed) = (road.SplineLength, road.ClosedLoop);
        // On a reversed road of 5000 m, a raw station of 1000 becomes 4000.
        float fromStation = PartsRunRouteMath.Mirror(from.RawStation, roadLength, closed, reversed);
        // The offset is added after mirroring so that it points the way the truck drives: 4000
        // becomes 4014. Added before, it would give 3986, which is behind the site. Past the end,
        // a loop wraps and an open road clamps.
        releaseStation = PartsRunRouteMath.Normalize(fromStation + releaseOffsetMetres, roadLength, closed);
        stopStation = PartsRunRouteMath.Mirror(to.RawStation, roadLength, closed, reversed);
        // With a release at 1014 and a stop at 500, a closed road of 5000 m wraps the difference
        // of -514 to 4486 m. An open road clamps it to 0, and the leg is refused.
        return PartsRunRouteMath.TryForwardDistance(releaseStation, stopStation, roadLength, closed, out length)
            && length >= minimumLegMetres;
    }
}
