/*
 * Answers the questions of RaceTrack from the bound LevelPath, which knows only raw distances.
 * Most queries take a driven distance, pass it through Raw, and turn directions and sides round
 * again when DriveReversed is set. The tunnel and covered span members deal in raw distances
 * already and skip that step. The three nearest point searches share Nearest, which mirrors the
 * found distance back and falls back to the node's own frame. Queries that sample the path test
 * Ready first, since they need two samples; plain figures only need a path.
 */
using Vantor.Audio;

namespace Vantor.Track;

// The road's answers, read from the bound path. Before a path is bound they are neutral; none of them fails.
public sealed partial class LevelTrack
{
    const float ShallowestPortal = 0.1f;

    public override bool ClosedLoop => path != null && path.closedLoop;
    public override float SplineLength => path?.length ?? 0f;
    public override int ControlPointCount => path?.controlPointDistance.Length ?? 0;
    public override int GeometryRevision => revision;
    public override float RoadWidth => 2f * (path?.baseHalfWidth ?? 0f);
    public override float BoundaryWallOffset => path?.wallOffset ?? 0f;
    public override int CrossSlopeSignature => crossSlopeSignature;
    public override IReadOnlyList<Vector2> BuiltTunnelSpans => path?.tunnelSpans ?? [];
    public override float TunnelPortalDepth => Math.Max(ShallowestPortal, path?.tunnelPortalDepth ?? 0f);
    /// <summary>
    /// A bake set at run time wins over the stored one until null is set or Bind runs.
    /// </summary>
    public override TrackSpeedBakeData? TrackSpeedBake => speedBake ?? path?.speedBake;
    public override AmbienceProfile? AmbienceProfile => path?.ambience;
    public override float CameraFarPlane => path?.farPlane ?? base.CameraFarPlane;

    public override float DistanceAtControlPoint(int controlPointIndex) => path?.ControlPointDistance(controlPointIndex) ?? 0f;
    public override float LowestPathWorldY() => path?.lowestY ?? Node.Position.Y;
    public override void SetTrackSpeedBake(TrackSpeedBakeData data) => speedBake = data;
    public override float SpeedBankFactor(float distance) => Ready ? path.SpeedBankFactor(Raw(distance)) : 1f;
    /// <summary>
    /// Until the wall is built wallCollider is null, so without the first test a null collider
    /// would count as the wall.
    /// </summary>
    public override bool IsBoundaryWall(Collider collider) => collider != null && collider == wallCollider;

    public override bool GetPointAtDistance(float distance, out Vector3 position, out Vector3 tangent, out Vector3 right)
    {
        if (!Ready) return OwnFrame(out position, out tangent, out right);
        path.Sample(Raw(distance), out position, out tangent, out right);
        // Turning both is a half turn about the up axis: the position stays, and right remains the
        // driver's right.
        if (DriveReversed) (tangent, right) = (-tangent, -right);
        return true;
    }

    public override bool GetLocalPointAtDistance(float distance, out Vector3 localPoint)
    {
        localPoint = Ready ? ToLocal(path.Point(Raw(distance))) : Vector3.Zero;
        return Ready;
    }

    /// <summary>
    /// Converts the stored samples one for one, so their number is the path's own, whatever density
    /// is asked for.
    /// </summary>
    public override List<Vector3> SampleRaceCenterlineLocal(int samplesPerSegmentOverride = 0) =>
        path?.position.Select(ToLocal).ToList() ?? [];

    public override bool GetNearestSplinePoint(
        Vector3 worldPosition, out Vector3 nearestPoint, out Vector3 tangent, out float distanceAlongSpline) =>
        Nearest(worldPosition, 0, int.MaxValue, horizontal: false, out nearestPoint, out tangent, out _, out distanceAlongSpline);

    public override bool GetNearestSplinePointHorizontal(
        Vector3 worldPosition, out Vector3 nearestPoint, out Vector3 tangent, out float distanceAlongSpline) =>
        Nearest(worldPosition, 0, int.MaxValue, horizontal: true, out nearestPoint, out tangent, out _, out distanceAlongSpline);

    public override bool GetNearestSplinePointNear(Vector3 worldPosition, float hintDistance, out Vector3 nearestPoint,
        out Vector3 tangent, out Vector3 right, out float distanceAlongSpline, float searchRadius = 25f)
    {
        // Only the segments around the hint are searched, so a hint further off than the radius
        // can give a point that is not the nearest of the whole road.
        var (first, count) = SegmentsAround(hintDistance, searchRadius);
        return Nearest(worldPosition, first, count, horizontal: false, out nearestPoint, out tangent, out right, out distanceAlongSpline);
    }

    public override float GetHalfWidthAtDistance(float distance, float side) =>
        Ready ? path.HalfWidth(Raw(distance), FlipSideIfReversed(side)) : 0f;

    /// <summary>
    /// The distance and side stay driven here, because GetHalfWidthAtDistance converts them itself.
    /// With a base half width of 5, a side of 6.5 gives 1.5 and a narrowed side of 4 gives 0.
    /// </summary>
    public override float GetWideningExtraAtDistance(float distance, float side) =>
        Ready ? Math.Max(0f, GetHalfWidthAtDistance(distance, side) - path.baseHalfWidth) : 0f;

    /// <summary>
    /// The slope changes sign with the driving direction, as the driver's right is then the path's
    /// left.
    /// </summary>
    public override float GetCrossSlopeAtDistance(float distance) =>
        Ready && crossSlopeSignature != 0 ? FlipSideIfReversed(path.CrossSlope(Raw(distance))) : 0f;

    public override bool GetRenderSurfaceHeightAtDistance(float distance, out float height)
    {
        // This is the height on the centre line; the overload with a lateral offset adds the cross
        // slope's rise.
        height = Ready ? path.Point(Raw(distance)).Y : Node.Position.Y;
        return Ready;
    }

    public override void AppendDrivenEntranceMouths(List<Vector3> mouths)
    {
        // Start and end swap when mirrored, so that start stays the smaller. On a reversed road of
        // 1000, a mouth (100, 120, -1) becomes (880, 900, 1).
        foreach (var mouth in path?.mouths ?? [])
            mouths.Add(DriveReversed ? new Vector3(path!.length - mouth.Y, path.length - mouth.X, -mouth.Z) : mouth);
    }

    public override void AppendCoveredSpans(List<float> raw, List<float> surface)
    {
        if (path == null) return;
        raw.AddRange(path.coveredSpans);
        surface.AddRange(path.coveredSpansSurface);
    }

    public override bool IsTunnelInteriorAtDistance(float distance, float portalRingClearance) =>
        path != null && path.TunnelAt(distance, Math.Max(0f, portalRingClearance)) >= 0;

    public override float TunnelInnerCrownAtDistance(float distance)
    {
        if (path == null || path.tunnelCrown.Length == 0) return 0f;
        int tunnel = path.TunnelAt(distance, 0f);
        // Outside a tunnel TunnelAt gives a negative index, so the tunnel with the nearest portal
        // lends its crown.
        return path.tunnelCrown[tunnel >= 0 ? tunnel : TunnelWithNearestPortal(distance)];
    }

    int TunnelWithNearestPortal(float raw)
    {
        int nearest = 0;
        float shortestGap = float.MaxValue;
        for (int tunnel = 0; tunnel < path.tunnelSpans.Length; tunnel++)
        {
            // With tunnels at 100 to 200 and 400 to 450, raw 310 has gaps of 110 and 90, so the
            // second is chosen. On a tie the earlier tunnel stays.
            float gap = Math.Min(Math.Abs(raw - path.tunnelSpans[tunnel].X), Math.Abs(raw - path.tunnelSpans[tunnel].Y));
            if (gap < shortestGap) (nearest, shortestGap) = (tunnel, gap);
        }
        return nearest;
    }

    /// <summary>
    /// Wrapping has to come first, because mirroring clamps to the road's length: on a reversed
    /// road of 1000, an unwrapped 1050 would be clamped and come out as raw 0.
    /// </summary>
    float Raw(float distance) => MirrorIfReversed(path.Wrap(distance));

    // The level bake asks a track that stands in no scene; such a track lies at the world's origin.
    Vector3 ToLocal(Vector3 world) => Node?.PointToLocal(world) ?? world;

    (int First, int Count) SegmentsAround(float distance, float radius)
    {
        // A window wider than the road would overlap itself, so the search then covers every
        // segment.
        if (!Ready || path.length < 2f * radius) return (0, int.MaxValue);
        float middle = Raw(distance);
        int first = path.SegmentAt(path.Wrap(middle - radius), out _);
        int last = path.SegmentAt(path.Wrap(middle + radius), out _);
        // When the window runs over the seam, last is smaller than first. Of 100 segments, first
        // 95 and last 4 give 4 - 95 + 100 + 1 = 10.
        return (first, last - first + (last < first ? path.SegmentCount : 0) + 1);
    }

    bool Nearest(Vector3 world, int firstSegment, int segments, bool horizontal,
        out Vector3 point, out Vector3 tangent, out Vector3 right, out float distance)
    {
        distance = 0f;
        // A failed search leaves the distance at 0, and OwnFrame overwrites whatever the path
        // wrote.
        if (!Ready || !path.Nearest(world, firstSegment, segments, horizontal, out float raw, out point, out tangent, out right))
            return OwnFrame(out point, out tangent, out right);
        distance = MirrorIfReversed(raw);
        if (DriveReversed) (tangent, right) = (-tangent, -right);
        return true;
    }

    /// <summary>
    /// Returns false every time, so a query can fill its results and report failure in one
    /// statement.
    /// </summary>
    bool OwnFrame(out Vector3 position, out Vector3 tangent, out Vector3 right)
    {
        (position, tangent, right) = (Node.Position, Node.Forward, Node.Right);
        return false;
    }
}
