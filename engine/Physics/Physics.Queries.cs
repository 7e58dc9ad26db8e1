namespace Vantor.Engine;

public static partial class Physics
{
    const float Endless = float.MaxValue;

    /// <summary>The nearest hit. A ray that starts inside a box or a sphere does not hit it.</summary>
    public static bool Raycast(
        Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance = Endless, int mask = Layers.QueryMask) =>
        SphereCast(origin, 0f, direction, out hit, maxDistance, mask);

    /// <summary>Fills the span with the nearest hits, the nearest first, and gives their number.</summary>
    public static int Raycast(
        Vector3 origin, Vector3 direction, Span<RayHit> hits, float maxDistance = Endless, int mask = Layers.QueryMask) =>
        SphereCast(origin, 0f, direction, hits, maxDistance, mask);

    /// <summary>The first thing that a moving sphere touches. What it touches from the start is hit at distance 0.</summary>
    public static bool SphereCast(
        Vector3 origin, float radius, Vector3 direction, out RayHit hit, float maxDistance = Endless, int mask = Layers.QueryMask)
    {
        hit = default;
        return SphereCast(origin, radius, direction, new Span<RayHit>(ref hit), maxDistance, mask) > 0;
    }

    /// <summary>Fills the span with the nearest things that a moving sphere touches, the nearest first, and gives their number.</summary>
    public static int SphereCast(
        Vector3 origin, float radius, Vector3 direction, Span<RayHit> hits, float maxDistance = Endless, int mask = Layers.QueryMask)
    {
        var path = new Ray(origin, direction);
        if (hits.IsEmpty || path.Direction == Vector3.Zero || !(origin + path.Direction).IsFinite() || !(maxDistance >= 0f)) return 0;
        maxDistance = MathF.Min(maxDistance, Endless);
        int count = 0;
        foreach (Collider collider in Colliders)
        {
            if (!collider.Answers(mask) || !collider.Cast(path, radius, maxDistance, out RayHit hit)) continue;
            Insert(hits, ref count, hit);
            if (count == hits.Length) maxDistance = hits[^1].Distance;
        }
        return count;
    }

    /// <summary>Fills the span with colliders that a sphere touches and gives their number. A mesh is a surface, with no inside.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> found, int mask = Layers.QueryMask)
    {
        int count = 0;
        foreach (Collider collider in Colliders)
        {
            if (count == found.Length) break;
            if (collider.Answers(mask) && collider.Overlaps(center, radius)) found[count++] = collider;
        }
        return count;
    }

    public static bool OverlapsAny(Vector3 center, float radius, int mask = Layers.QueryMask)
    {
        Collider first = null!;
        return OverlapSphere(center, radius, new Span<Collider>(ref first), mask) > 0;
    }

    static void Insert(Span<RayHit> hits, ref int count, in RayHit hit)
    {
        if (count == hits.Length && hit.Distance >= hits[^1].Distance) return;
        count = Math.Min(count + 1, hits.Length);
        int place = count - 1;
        for (; place > 0 && hits[place - 1].Distance > hit.Distance; place--) hits[place] = hits[place - 1];
        hits[place] = hit;
    }
}
