/*
 * Finds the triangle of this surface that a ray meets first, either exactly (Raycast) or with a
 * radius that also accepts edges close by (SphereCast). Both bring the ray into the node's own
 * space with TryToLocal, run Meets over the triangles of Data, and have HitAt turn the winner into
 * world values. SphereCast also sends triangles that the ray passes by through IsWithin and
 * TestEdge. These helpers need a direction of length 1, since they read the ray's parameter as a
 * length in local units.
 */
namespace Vantor.Car.Decals;

// Casts of a ray in the world against the surface's triangles.
public sealed partial class CarDecalSurface
{
    /// <summary>
    /// Slack is a share of a triangle's side, Nearest a local length along the ray; Degenerate is
    /// held against squared lengths and products of them.
    /// </summary>
    const float Parallel = 1e-8f, Slack = 1e-4f, Nearest = 1e-4f, Degenerate = 1e-12f;

    /// <summary>What a millimetre off the ray costs, compared with one along it.</summary>
    const float EdgeBias = 4;

    public struct RayHit
    {
        /// <summary>
        /// Counts within Data.Triangles of this sub-mesh, not within the whole mesh.
        /// </summary>
        public int TriangleIndex;
        /// <summary>
        /// The shares follow the order of the triangle's corners. Raycast may give one as low as
        /// about -0.0001, because of Slack; SphereCast clamps them.
        /// </summary>
        public Vector3 Barycentric, LocalPoint, WorldPoint, WorldNormal;

        /// <summary>In the world, from where the ray began.</summary>
        public float Distance;
    }

    /// <summary>
    /// Keeps the smallest t of all triangles met. The answer is false, with a default hit, when
    /// there is no mesh, the direction has no length or nothing lies ahead.
    /// </summary>
    public bool Raycast(in Ray ray, out RayHit hit)
    {
        hit = default;
        if (!TryToLocal(ray, out Vector3 origin, out Vector3 direction)) return false;
        int[] corners = Data.Triangles;
        Vector3[] points = Data.Vertices;
        var (best, nearest, share) = (-1, float.MaxValue, Vector2.Zero);
        for (int i = 0; i < corners.Length; i += 3)
        {
            if (Meets(origin, direction, points[corners[i]], points[corners[i + 1]], points[corners[i + 2]], out float t, out Vector2 uv) != true
                || t >= nearest) continue;
            (best, nearest, share) = (i / 3, t, uv);
        }
        if (best < 0) return false;
        // Meets gives the shares of the second and third corner; the first gets the rest.
        hit = HitAt(ray, best, origin + direction * nearest, new Vector3(1 - share.X - share.Y, share.X, share.Y));
        return true;
    }

    /// <summary>Also catches what the ray only passes by, so that a finger need not be exact at an edge.</summary>
    public bool SphereCast(in Ray ray, float worldRadius, out RayHit hit)
    {
        hit = default;
        if (!TryToLocal(ray, out Vector3 origin, out Vector3 direction)) return false;
        Vector3 scale = Vector3.Abs(Transform.Scale);
        // The triangles are in local units, so the radius must be too. An uneven scale is
        // averaged: 2, 2 and 5 make 3, and 0.3 becomes 0.1. A scale near zero counts as 1, to
        // avoid dividing by it.
        float unit = (scale.X + scale.Y + scale.Z) / 3, radius = worldRadius / (unit <= 1e-6f ? 1 : unit);
        int[] corners = Data.Triangles;
        Vector3[] points = Data.Vertices;
        var (best, cost, point) = (-1, float.MaxValue, Vector3.Zero);
        for (int i = 0; i < corners.Length; i += 3)
        {
            Vector3 a = points[corners[i]], b = points[corners[i + 1]], c = points[corners[i + 2]];
            bool? direct = Meets(origin, direction, a, b, c, out float t, out _);
            // A direct hit costs only its distance. An edge at 1.00 that is 0.01 off the ray costs
            // 1.04, so a direct hit at 1.03 beats it and one at 1.05 does not.
            if (direct == true && t < cost) (best, cost, point) = (i / 3, t, origin + direction * t);
            // False, for a triangle behind the origin, ends here too; only null goes on to the
            // edges.
            if (direct != null || !IsWithin(radius, origin, direction, a, b, c)) continue;
            if (TestEdge(origin, direction, radius, a, b, ref cost, ref point)) best = i / 3;
            if (TestEdge(origin, direction, radius, b, c, ref cost, ref point)) best = i / 3;
            if (TestEdge(origin, direction, radius, c, a, ref cost, ref point)) best = i / 3;
        }
        if (best < 0) return false;
        hit = HitAt(ray, best, point,
            Barycentric(point, points[corners[3 * best]], points[corners[3 * best + 1]], points[corners[3 * best + 2]]));
        return true;
    }

    /// <summary>The shares of a triangle's corners in its point nearest to another.</summary>
    public static Vector3 Barycentric(Vector3 point, Vector3 a, Vector3 b, Vector3 c)
    {
        Vector3 e1 = b - a, e2 = c - a, d = point - a;
        float d11 = e1.LengthSquared(), d22 = e2.LengthSquared(), d12 = Vector3.Dot(e1, e2), area = d11 * d22 - d12 * d12;
        // A triangle without area has no usable shares, so its first corner takes all.
        if (Math.Abs(area) < Degenerate) return Vector3.UnitX;
        // v is clamped first and w gets at most what v leaves, so no share is negative and they
        // add up to 1: raw values of 0.7 and 0.6 become 0.7 and 0.3, with 0 for the first corner.
        float v = Maths.Clamp01((Vector3.Dot(d, e1) * d22 - d12 * Vector3.Dot(d, e2)) / area);
        float w = Maths.Clamp((d11 * Vector3.Dot(d, e2) - Vector3.Dot(d, e1) * d12) / area, 0, 1 - v);
        return new Vector3(1 - v - w, v, w);
    }

    /// <summary>True for a hit, false for one behind the origin, null when the ray passes the triangle by.</summary>
    static bool? Meets(Vector3 origin, Vector3 direction, Vector3 a, Vector3 b, Vector3 c, out float t, out Vector2 uv)
    {
        Vector3 e1 = b - a, e2 = c - a, p = Vector3.Cross(direction, e2);
        float determinant = Vector3.Dot(e1, p);
        (t, uv) = (0, default);
        // The determinant's sign is not looked at, so both faces of a triangle can be hit.
        if (Math.Abs(determinant) < Parallel) return null;
        Vector3 s = origin - a;
        float u = Vector3.Dot(s, p) / determinant;
        // The slack lets neighbours overlap a little, so that rounding does not let a ray slip
        // between them.
        if (u is < -Slack or > 1 + Slack) return null;
        Vector3 q = Vector3.Cross(s, e1);
        float v = Vector3.Dot(direction, q) / determinant;
        if (v < -Slack || u + v > 1 + Slack) return null;
        (t, uv) = (Vector3.Dot(e2, q) / determinant, new Vector2(u, v));
        return t > Nearest;
    }

    /// <summary>Spares the edges of triangles whose box lies far from the ray.</summary>
    static bool IsWithin(float radius, Vector3 origin, Vector3 direction, Vector3 a, Vector3 b, Vector3 c)
    {
        Vector3 middle = (a + b + c) / 3, off = middle - origin;
        float reach = radius + MathF.Sqrt(Math.Max((a - middle).LengthSquared(),
            Math.Max((b - middle).LengthSquared(), (c - middle).LengthSquared())));
        // With a unit direction, the cross product is as long as the middle's distance from the
        // ray's line. The line also runs backwards; TestEdge sorts out what lies behind.
        return Vector3.Cross(off, direction).LengthSquared() <= reach * reach;
    }

    /// <summary>
    /// Finds where the edge comes closest to the ray. Only if that beats the best cost so far does
    /// it overwrite best and point and answer true.
    /// </summary>
    static bool TestEdge(Vector3 origin, Vector3 direction, float radius, Vector3 from, Vector3 to, ref float best, ref Vector3 point)
    {
        Vector3 edge = to - from, w = origin - from;
        float along = Vector3.Dot(direction, edge), length = edge.LengthSquared(), back = Vector3.Dot(direction, w), share = 0;
        if (length >= Degenerate)
        {
            float spread = length - along * along;
            // For an edge parallel to the ray every t is equally close, so 0 is taken.
            float t = spread > Degenerate ? (along * Vector3.Dot(w, edge) - back * length) / spread : 0;
            share = Maths.Clamp01((Vector3.Dot(w, edge) + along * t) / length);
        }
        // Clamping may have moved the point on the edge, so its place along the ray is measured
        // again from there.
        float onRay = along * share - back;
        Vector3 onEdge = from + edge * share;
        float gap = Vector3.Distance(origin + direction * onRay, onEdge), cost = onRay + EdgeBias * gap;
        if (onRay <= Nearest || gap > radius || cost >= best) return false;
        (best, point) = (cost, onEdge);
        return true;
    }

    /// <summary>
    /// True promises that Data is there and that the direction has length 1.
    /// </summary>
    [MemberNotNullWhen(true, nameof(Data))]
    bool TryToLocal(in Ray ray, out Vector3 origin, out Vector3 direction)
    {
        (origin, direction) = (default, default);
        if (Transform is not { } node || Data == null) return false;
        Vector3 local = node.VectorToLocal(ray.Direction);
        // Written as a negation so that a direction with NaN in it is refused as well.
        if (!(local.LengthSquared() >= Degenerate)) return false;
        (origin, direction) = (node.PointToLocal(ray.Origin), Vector3.Normalize(local));
        return true;
    }

    /// <summary>
    /// Distance is measured anew in the world, because t is a local length. The normal follows the
    /// order of the corners and is not turned towards the ray.
    /// </summary>
    RayHit HitAt(in Ray ray, int triangle, Vector3 point, Vector3 weights)
    {
        int[] corners = Data!.Triangles;
        Vector3[] points = Data.Vertices;
        Vector3 a = points[corners[3 * triangle]];
        Vector3 normal = Vector3.Cross(points[corners[3 * triangle + 1]] - a, points[corners[3 * triangle + 2]] - a).Normalized();
        Vector3 world = Transform.PointToWorld(point);
        return new RayHit
        {
            TriangleIndex = triangle,
            Barycentric = weights,
            LocalPoint = point,
            WorldPoint = world,
            WorldNormal = Transform.DirectionToWorld(normal).Normalized(),
            Distance = Vector3.Distance(world, ray.Origin),
        };
    }
}
