using Vantor.Audio;

namespace Vantor.Track;

/// <summary>
/// A drivable road, asked about by distance along it. A raw distance runs along the centre line from its first point;
/// a driven distance runs the way the race goes. Distances are driven unless a member says raw, and sides are the
/// driver's: negative is left.
/// </summary>
public abstract partial class RaceTrack : Component
{
    /// <summary>The race runs against the centre line's own direction.</summary>
    public bool DriveReversed { get; set; }

    public abstract bool ClosedLoop { get; }
    public abstract float SplineLength { get; }
    public abstract int ControlPointCount { get; }

    /// <summary>Rises whenever the road's geometry is bound again, so that callers can drop their caches.</summary>
    public abstract int GeometryRevision { get; }

    /// <summary>The nominal width, without widenings.</summary>
    public abstract float RoadWidth { get; }

    /// <summary>The gap between the road's edge and the face of the boundary wall.</summary>
    public abstract float BoundaryWallOffset { get; }

    /// <summary>A hash of the cross slopes and speed banks; 0 on a road that is flat and neutral everywhere.</summary>
    public virtual int CrossSlopeSignature => 0;

    /// <summary>Raw start and end of each tunnel.</summary>
    public abstract IReadOnlyList<Vector2> BuiltTunnelSpans { get; }

    public abstract float TunnelPortalDepth { get; }
    public abstract TrackSpeedBakeData? TrackSpeedBake { get; }
    public abstract AmbienceProfile? AmbienceProfile { get; }
    public virtual float CameraFarPlane => 5000f;

    /// <summary>The raw distance of a control point.</summary>
    public abstract float DistanceAtControlPoint(int controlPointIndex);

    /// <summary>The driving frame on the centre line. Without geometry: false and the road object's own frame.</summary>
    public abstract bool GetPointAtDistance(float distance, out Vector3 position, out Vector3 tangent, out Vector3 right);

    public abstract bool GetLocalPointAtDistance(float distance, out Vector3 localPoint);

    public abstract bool GetNearestSplinePoint(
        Vector3 worldPosition, out Vector3 nearestPoint, out Vector3 tangent, out float distanceAlongSpline);

    /// <summary>The nearest point seen from above; it keeps its height.</summary>
    public abstract bool GetNearestSplinePointHorizontal(
        Vector3 worldPosition, out Vector3 nearestPoint, out Vector3 tangent, out float distanceAlongSpline);

    /// <summary>The nearest point close to a known distance: the cheap way to follow something that moves.</summary>
    public abstract bool GetNearestSplinePointNear(Vector3 worldPosition, float hintDistance, out Vector3 nearestPoint,
        out Vector3 tangent, out Vector3 right, out float distanceAlongSpline, float searchRadius = 25f);

    /// <summary>The centre line in the road object's space, in its own order.</summary>
    public abstract List<Vector3> SampleRaceCenterlineLocal(int samplesPerSegmentOverride = 0);

    public abstract float LowestPathWorldY();
    public abstract float GetWideningExtraAtDistance(float distance, float side);
    public abstract float GetHalfWidthAtDistance(float distance, float side);

    /// <summary>Height gained per metre to the driver's right.</summary>
    public abstract float GetCrossSlopeAtDistance(float distance);

    public abstract bool IsBoundaryWall(Collider collider);

    /// <summary>Appends each opening in the boundary wall as (start, end, side).</summary>
    public abstract void AppendDrivenEntranceMouths(List<Vector3> mouths);

    public abstract bool GetRenderSurfaceHeightAtDistance(float distance, out float height);

    /// <summary>Whether a raw distance lies in a tunnel, at least the clearance away from both portals.</summary>
    public abstract bool IsTunnelInteriorAtDistance(float distance, float portalRingClearance);

    /// <summary>The crown height of the tunnel at, or nearest to, a raw distance.</summary>
    public abstract float TunnelInnerCrownAtDistance(float distance);

    /// <summary>Puts a bake made at run time in force; null brings the stored one back.</summary>
    public abstract void SetTrackSpeedBake(TrackSpeedBakeData data);

    /// <summary>Appends flat (start, end) pairs of raw distances: where no rain falls, and where the road is drawn dry.</summary>
    public virtual void AppendCoveredSpans(List<float> raw, List<float> surface)
    {
        foreach (var tunnel in BuiltTunnelSpans)
        {
            ReadOnlySpan<float> covered = [tunnel.X - TunnelPortalDepth, tunnel.Y + TunnelPortalDepth];
            raw.AddRange(covered);
            surface.AddRange(covered);
        }
    }

    /// <summary>What the road's banking multiplies the allowed speed by.</summary>
    public virtual float SpeedBankFactor(float distance) => 1f;

    /// <summary>Shows the road at a time of day and in a weather; false when it has no looks at all.</summary>
    public virtual bool ShowLook(TrackConditions conditions) => false;

    /// <summary>A named place for cutscenes and the story.</summary>
    public virtual Node? FindSite(string siteId) => string.IsNullOrEmpty(siteId) ? null : Node.Find(siteId);

    /// <summary>Whether an arch with lanterns or pennants stands over the road there.</summary>
    public virtual bool IsSpannedAt(float distance) => false;

    /// <summary>Where its lamps shine from, lit or not.</summary>
    public virtual IEnumerable<Vector3> Lamps => [];

    /// <summary>The crowns of its trees: their middles, and how far they reach aside and up.</summary>
    public virtual IEnumerable<(Vector3 Middle, Vector2 Reach)> Crowns => [];

    public void GetHalfWidthsAtDistance(float distance, out float left, out float right)
    {
        left = GetHalfWidthAtDistance(distance, -1f);
        right = GetHalfWidthAtDistance(distance, 1f);
    }

    public float GetSurfaceRiseAtDistance(float distance, float lateral) => GetCrossSlopeAtDistance(distance) * lateral;

    public bool GetRenderSurfaceHeightAtDistance(float distance, float lateral, out float height)
    {
        bool found = GetRenderSurfaceHeightAtDistance(distance, out height);
        height += GetSurfaceRiseAtDistance(distance, lateral);
        return found;
    }

    public bool GetRenderSurfaceHeightUnder(float distance, Vector3 worldPosition, out float height)
    {
        bool found = GetRenderSurfaceHeightAtDistance(distance, out height);
        float slope = GetCrossSlopeAtDistance(distance);
        if (slope != 0f && GetPointAtDistance(distance, out var centre, out _, out var right))
            height += slope * ((worldPosition.X - centre.X) * right.X + (worldPosition.Z - centre.Z) * right.Z);
        return found;
    }

    /// <summary>One metre to the right in plan, along the banked surface. Not a unit vector.</summary>
    public static Vector3 SurfaceRight(Vector3 right, float slope) => right with { Y = right.Y + slope };

    public static Vector3 SurfaceUp(Vector3 tangent, Vector3 right, float slope)
    {
        var normal = Vector3.Cross(tangent, SurfaceRight(right, slope));
        if (normal.LengthSquared() < 1e-8f) return Vector3.UnitY;
        return Vector3.Normalize(normal.Y < 0f ? -normal : normal);
    }

    /// <summary>Turns a driven distance into a raw one, and back.</summary>
    public float RawDistance(float drivenDistance) => MirrorIfReversed(drivenDistance);

    protected float MirrorIfReversed(float distance) => DriveReversed ? SplineLength - Math.Clamp(distance, 0f, SplineLength) : distance;

    protected float FlipSideIfReversed(float side) => DriveReversed ? -side : side;
}
