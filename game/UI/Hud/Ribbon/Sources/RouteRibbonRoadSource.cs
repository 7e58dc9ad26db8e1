/*
 * Offers the full spline for measuring, by clamped distance from its beginning.
 */
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>A road from end to end, whatever part of it is raced.</summary>
public sealed class RouteRibbonRoadSource(RaceTrack road) : IRouteRibbonRouteSource
{
    public float TotalLength => road.SplineLength;
    public bool IsClosedLoop => road.ClosedLoop;

    /// <summary>
    /// Clamped even on a loop: a distance past the end gives the end point and does not wrap round.
    /// </summary>
    public bool EvaluateByDistance(float raceDistance, out Vector3 position, out Vector3 tangent) =>
        road.GetPointAtDistance(Maths.Clamp(raceDistance, 0f, TotalLength), out position, out tangent, out _);

    public bool IsTunnelAtDistance(float raceDistance) =>
        road.IsTunnelInteriorAtDistance(road.RawDistance(Maths.Clamp(raceDistance, 0f, TotalLength)), portalRingClearance: 0f);
}
