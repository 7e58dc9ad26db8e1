/*
 * Geometry shared by the cutscene worlds: finding the ground, keeping a car on the road, and
 * turning a site or a free point into a pose or a road place. The ground tests all go through
 * TrySurfaceY, a downward ray against the driving surface alone. The methods keep no state, and
 * those that can fail answer false.
 */
using Vantor.Track;

namespace Vantor.Cutscenes;

/// <summary>Where a staged car may stand.</summary>
public static class CutscenePoseRules
{
    public const float EdgeMargin = 0.9f;    // from a car's middle to the road's edge

    /// <summary>
    /// The ray starts 4 metres above the point and is 10 long, so it finds ground from 4 metres
    /// above to 6 below.
    /// </summary>
    const float ProbeAbove = 4f, ProbeLength = 10f;

    public static readonly int SurfaceMask = Layers.Mask(Layers.DrivingSurface);

    /// <summary>What the lens may neither enter nor look through.</summary>
    public static readonly int BlockMask = Layers.Mask(Layers.Wall, Layers.Default, Layers.CameraBlock);

    /// <summary>
    /// Half the width and half the length that are probed: the corners lie 1.6 by 4 metres apart.
    /// </summary>
    static readonly Vector2 Footprint = new(0.8f, 2f);

    public static bool TrySurfaceY(Vector3 point, out float y)
    {
        bool found = Physics.Raycast(point + Vector3.Up * ProbeAbove, Vector3.Down, out RayHit hit, ProbeLength, SurfaceMask);
        // A miss gives back the point's own height, so y is usable either way.
        y = found ? hit.Point.Y : point.Y;
        return found;
    }

    public static Vector3 SnapToDrivingSurface(Vector3 point) => TrySurfaceY(point, out float y) ? point.WithY(y) : point;

    public static bool FootprintOnSurface(Vector3 point, Vector3 forward)
    {
        // All four corners must find ground; one over a gap or a verge fails the test.
        Vector3 ahead = Flat(forward) * Footprint.Y, aside = Vector3.Cross(Vector3.Up, Flat(forward)) * Footprint.X;
        return TrySurfaceY(point - aside - ahead, out _) && TrySurfaceY(point + aside - ahead, out _)
            && TrySurfaceY(point - aside + ahead, out _) && TrySurfaceY(point + aside + ahead, out _);
    }

    /// <summary>Keeps a car on the road, unless a lay-by or a forecourt carries it where it is.</summary>
    public static float LegalLateral(float lateral, float halfWidth, Vector3 centre, Vector3 tangent, Vector3 right)
    {
        // With a half width of 4, up to 3.1 is allowed outright. A lateral of 3.8 stays only if
        // the footprint there is on the surface, and otherwise becomes 3.1. A road narrower than
        // the margin leaves 0.
        float usable = Math.Max(halfWidth - EdgeMargin, 0f);
        return Math.Abs(lateral) <= usable || FootprintOnSurface(centre + right * lateral, tangent)
            ? lateral
            : Maths.ClampSigned(lateral, usable);
    }

    public static Vector3 Flat(Vector3 direction) => Car.ScriptedDriveKinematics.Flat(direction, Vector3.Forward);

    internal static bool TryRoadAt(RaceTrack? road, Vector3 point, out float distance, out float lateral, out float halfWidth)
    {
        distance = lateral = halfWidth = 0f;
        if (!road.IsAlive() || !road.GetNearestSplinePointHorizontal(point, out Vector3 nearest, out Vector3 tangent, out distance))
            return false;
        // Positive is to the right of the road's direction. The sign then selects the side whose
        // half width is asked for, as the two may differ.
        lateral = Vector3.Dot(point - nearest, Vector3.Cross(Vector3.Up, tangent).Normalized());
        halfWidth = road.GetHalfWidthAtDistance(distance, Maths.Sign(lateral));
        return true;
    }

    internal static bool TrySitePose(Node? site, Vector2 spot, float heading, out Vector3 point, out Vector3 forward)
    {
        (point, forward) = (default, Vector3.Forward);
        if (!site.IsAlive()) return false;
        // Only the site's heading counts, not its tilt. The spot is turned by that heading alone;
        // the car's own is added afterwards, so a site at 90 with heading 45 has the car face 135.
        float yaw = Turn.Heading(site.Forward);
        point = SnapToDrivingSurface(site.Position + Turn.AboutUp(yaw) * new Vector3(spot.X, 0f, spot.Y));
        forward = Turn.AboutUp(yaw + heading).Forward;
        return true;
    }
}
