using Vantor.Track;

namespace Vantor.Cutscenes;

/// <summary>The traffic's rule on these roads.</summary>
public static class KeepLeftLane
{
    /// <summary>The middle of the driver's own lane beside a point, and the way that lane runs.</summary>
    public static bool Snap(RaceTrack? road, Vector3 near, Vector3 travel, out Vector3 point, out Vector3 forward)
    {
        (point, forward) = (near, travel);
        if (!road.IsAlive() || !road.GetNearestSplinePointHorizontal(near, out _, out _, out float distance)
            || !road.GetPointAtDistance(distance, out Vector3 centre, out Vector3 tangent, out Vector3 right)
            || tangent.Flat.LengthSquared() < 1e-6f || right.Flat.LengthSquared() < 1e-6f) return false;

        float sign = Maths.Sign(Vector3.Dot(travel.Flat, tangent.Flat));
        forward = sign * tangent.Flat.Normalized();
        point = (centre - right.Flat.Normalized() * (sign * road.RoadWidth / 4f)).WithY(near.Y);
        return true;
    }
}
