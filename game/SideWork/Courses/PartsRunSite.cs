/*
 * Places one end of a workshop run beside the road. The site keeps its station and side in the
 * road's authored direction, and StationOn and SideOn convert them to the driven one for
 * TryRootPose. SeatOnRoad moves the whole site, while the Place methods take over a baked station
 * and side and set the marks in the world without moving the site. Seating therefore belongs
 * before placing, as it would carry marks already placed along with it.
 */
using Vantor.Track;

namespace Vantor.Story;

/// <summary>One end of a workshop run: a spot by the road, with marks for the truck, the camera and the cargo.</summary>
public sealed class PartsRunSite : Component
{
    [Authored] string siteId;
    [Authored] float rawStationMetres;
    [Authored] int rawSide = -1;
    [Authored] float setbackFromRoadEdge = 2f;
    [Authored] float heightOffset;
    [Authored(Optional = true)] Node parkedPose, cameraPose, departurePose, cargoPose;

    public string SiteId => siteId;
    public float RawStation => rawStationMetres;
    public int RawSide => rawSide;
    public Node ParkedPose => parkedPose;
    public Node CameraPose => cameraPose;
    public Node DeparturePose => departurePose;
    public Node CargoPose => cargoPose;
    /// <summary>
    /// The departure and cargo marks may be missing; only the parked and camera marks are required.
    /// </summary>
    public bool IsAuthored => parkedPose != null && cameraPose != null && rawSide is 1 or -1;

    /// <summary>Moves the site to the road's edge, and its authored marks with it.</summary>
    public bool SeatOnRoad(RaceTrack road)
    {
        if (!TryRootPose(road, out Vector3 position, out Quaternion rotation)) return false;
        Node.SetPose(position, rotation);
        return true;
    }

    /// <summary>The same pose whichever way the road is driven: it faces the road's authored direction.</summary>
    public bool TryRootPose(RaceTrack road, out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (Vector3.Zero, Quaternion.Identity);
        if (road == null || rawSide is not (1 or -1) || setbackFromRoadEdge < 0f || !float.IsFinite(rawStationMetres)) return false;
        if (!PartsRunRouteMath.ValidLength(road.SplineLength)) return false;
        // Mirror would clamp such a station to the road's end without a word, so it is refused
        // here. On a loop it simply wraps.
        if (!road.ClosedLoop && (rawStationMetres < 0f || rawStationMetres > road.SplineLength)) return false;

        (float station, int side) = (StationOn(road), SideOn(road));
        if (!road.GetPointAtDistance(station, out Vector3 point, out Vector3 tangent, out Vector3 right)) return false;
        // Station and side were converted to the driven direction, so the heading is turned back
        // here to keep the site facing one way.
        Vector3 forward = road.DriveReversed ? -tangent.Flat : tangent.Flat;
        // A tangent that is almost vertical leaves no heading to look along.
        if (forward.LengthSquared() < 1e-4f) return false;

        float halfWidth = road.GetHalfWidthAtDistance(station, side);
        // Without a surface height at the edge, the centre line's height stands.
        if (road.GetRenderSurfaceHeightAtDistance(station, side * halfWidth, out float edgeHeight)) point.Y = edgeHeight;
        // With a half width of 4, a setback of 2 and side -1, the site stands 6 m to the left of
        // the centre line.
        position = point + right * side * (halfWidth + setbackFromRoadEdge) + Vector3.Up * heightOffset;
        rotation = Turn.Look(forward);
        // A setback or height that is NaN passes the checks above and is caught here.
        return position.IsFinite();
    }

    public float StationOn(RaceTrack road) =>
        PartsRunRouteMath.Mirror(rawStationMetres, road.SplineLength, road.ClosedLoop, road.DriveReversed);

    public int SideOn(RaceTrack road) => PartsRunRouteMath.DrivenSide(rawSide, road.DriveReversed);

    public void Place(RaceTrack road, JobPlace? place)
    {
        if (road == null || place == null) return;
        Node frame = road.Node;
        (rawStationMetres, rawSide) = (place.rawStation, place.side);
        parkedPose?.SetPose(frame.PointToWorld(place.parkedPosition), frame.Rotation * Turn.AboutUp(place.parkedYaw));
        departurePose?.SetPose(frame.PointToWorld(place.departurePosition), frame.Rotation * Turn.AboutUp(place.departureYaw));
        SetCamera(frame.PointToWorld(place.cameraPosition), frame.PointToWorld(place.cameraTarget));
    }

    public void Place(RaceTrack road, JobDrop drop)
    {
        if (road == null || drop == null) return;
        (rawStationMetres, rawSide) = (drop.rawStation, drop.side);
        // If no pose is found, the parked mark stays where it was, though station, side and camera
        // still change.
        if (JobArrivalDrive.TryDropPose(road, drop, out Vector3 position, out Vector3 forward))
            parkedPose?.SetPose(position, Turn.Look(forward));
        SetCamera(road.Node.PointToWorld(drop.cameraPosition), road.Node.PointToWorld(drop.cameraTarget));
    }

    public void SetCamera(Vector3 position, Vector3 target)
    {
        Vector3 look = target - position;
        // A target almost on the camera gives no direction, so the old rotation is kept.
        cameraPose?.SetPose(position, look.LengthSquared() > 1e-4f ? Turn.Look(look) : cameraPose.Rotation);
    }
}
