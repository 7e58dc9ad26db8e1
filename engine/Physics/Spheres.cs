/*
 * Treats a moving sphere as its centre moving against a ball around the point, or a rod around the
 * segment with a ball at each end. Both cases end in Entry, whose result counts in lengths of the
 * path's direction.
 */
namespace Vantor.Engine;

/// <summary>Where a moving sphere first touches a point or a segment. A miss is an infinite distance.</summary>
public static class Spheres
{
    public static Vector3 ClosestOnSegment(Vector3 point, Vector3 from, Vector3 to)
    {
        var span = to - from;
        float squared = span.LengthSquared();
        // A segment without length would divide by zero, so its start is the answer.
        return squared > 0f ? from + span * Maths.Clamp01(Vector3.Dot(point - from, span) / squared) : from;
    }

    public static float SweepToPoint(in Ray path, float radius, Vector3 point) => Entry(path.Origin - point, path.Direction, radius);

    public static float SweepToSegment(in Ray path, float radius, Vector3 from, Vector3 to)
    {
        var span = to - from;
        // Without the parts along the segment, the endless rod becomes a circle.
        float distance = Entry((path.Origin - from).ProjectOnPlane(span), path.Direction.ProjectOnPlane(span), radius);
        float along = Vector3.Dot(path.PointAt(distance) - from, span);
        if (float.IsFinite(distance) && along >= 0f && along <= span.LengthSquared()) return distance;
        // The rod was missed or met beyond an end, so only the end balls can be touched.
        return MathF.Min(SweepToPoint(path, radius, from), SweepToPoint(path, radius, to));
    }

    // Measured back from the closest approach, which keeps its precision far from the sphere.
    static float Entry(Vector3 offset, Vector3 velocity, float radius)
    {
        float speedSquared = velocity.LengthSquared();
        // Also met when the path runs parallel to the segment.
        if (speedSquared < 1e-12f) return float.PositiveInfinity;
        float closest = -Vector3.Dot(offset, velocity) / speedSquared;
        float room = radius * radius - (offset + velocity * closest).LengthSquared();
        if (room < 0f) return float.PositiveInfinity;
        // With offset (-5, 0, 0), velocity (1, 0, 0) and radius 1, closest is 5, room is 1 and the
        // entry is 4.
        float entry = closest - MathF.Sqrt(room / speedSquared);
        // A negative entry means the sphere starts touching or has already passed, which counts as
        // a miss.
        return entry >= 0f ? entry : float.PositiveInfinity;
    }
}
