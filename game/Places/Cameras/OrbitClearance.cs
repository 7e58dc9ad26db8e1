namespace Vantor.Places;

/// <summary>Keeps an orbiting camera out of the car, the walls and the floor.</summary>
public static class OrbitClearance
{
    /// <summary>Metres above the floor: a camera stands as high as a knee, and looks at nothing that lies lower than a sill.</summary>
    public const float KneeHeight = 0.5f, SillHeight = 0.2f;

    static readonly RayHit[] hits = new RayHit[16];

    /// <summary>How far along a ray a box is left behind; 0 if the ray misses it or starts beyond it.</summary>
    public static float ExitDistance(Bounds box, Vector3 origin, Vector3 direction)
    {
        direction = direction.Normalized();
        if (direction == Vector3.Zero) return 0f;
        var (entry, exit) = (float.NegativeInfinity, float.PositiveInfinity);
        for (int axis = 0; axis < 3; axis++)
        {
            float toMin = box.Min[axis] - origin[axis], toMax = box.Max[axis] - origin[axis];
            if (MathF.Abs(direction[axis]) < 1e-6f)
            {
                if (toMin > 0f || toMax < 0f) return 0f;
                continue;
            }
            float first = toMin / direction[axis], second = toMax / direction[axis];
            (entry, exit) = (MathF.Max(entry, MathF.Min(first, second)), MathF.Min(exit, MathF.Max(first, second)));
        }
        return entry > exit ? 0f : MathF.Max(exit, 0f);
    }

    /// <summary>How far a ball gets before it meets anything but a car.</summary>
    public static float FreeDistance(Vector3 origin, Vector3 direction, float radius, float wanted)
    {
        foreach (var hit in hits.AsSpan(0, Physics.SphereCast(origin, radius, direction, hits, wanted)))
        {
            if (hit.Distance > 0f && hit.Body == null && !hit.Collider.IsTrigger) wanted = MathF.Min(wanted, hit.Distance);
        }
        return wanted;
    }
}
