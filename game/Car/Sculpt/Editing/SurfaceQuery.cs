/*
 * Finds the nearest triangle that a ray meets, working on corners evaluated from the state's
 * current values. Raycast walks the asset's box tree with a stack, hands the triangles of each
 * leaf to Test, and Test asks Intersect and keeps the nearer hit. The hit found so far shortens
 * the search for what follows. The stack belongs to the instance, so two casts on the same one
 * must not overlap.
 */
namespace Vantor.BodySculpt;

/// <summary>Where a ray meets a body. All in the rig's space.</summary>
public struct SurfaceHit
{
    /// <summary>In the editing asset, or -1 for none.</summary>
    public int Triangle;

    /// <summary>The part of the body, and the triangle's number in that part's mesh.</summary>
    public int Part, SourceTriangle;
    public float Distance;
    public Vector3 Point, Normal, Barycentric;
}

/// <summary>Casts rays against a body in the shape that it has now.</summary>
public sealed class SurfaceQuery(EditAsset asset)
{
    const int LeastStack = 64;
    const float Parallel = 1e-8f;

    /// <summary>
    /// A node is pushed only by its parent, so a stack as long as the tree has nodes cannot
    /// overflow.
    /// </summary>
    readonly int[] stack = new int[Math.Max(LeastStack, asset.bvh.Length)];

    /// <summary>The two-sided test. The shares are those of the corners in turn.</summary>
    public static bool Intersect(in Ray ray, Vector3 a, Vector3 b, Vector3 c, out float distance, out Vector3 barycentric)
    {
        (distance, barycentric) = (0, default);
        Vector3 ab = b - a, ac = c - a, p = Vector3.Cross(ray.Direction, ac), from = ray.Origin - a, q = Vector3.Cross(from, ab);
        // Near zero when the ray runs along the triangle's plane or the triangle has no area.
        // Either sign passes, which makes the test two-sided.
        float determinant = Vector3.Dot(ab, p);
        if (Math.Abs(determinant) < Parallel) return false;
        float u = Vector3.Dot(from, p) / determinant, v = Vector3.Dot(ray.Direction, q) / determinant;
        if (u is < 0 or > 1 || v < 0 || u + v > 1) return false;
        distance = Vector3.Dot(ac, q) / determinant;
        // With u = .2 and v = .3 the corners a, b and c get .5, .2 and .3.
        barycentric = new Vector3(1 - u - v, u, v);
        return distance >= 0;
    }

    public bool Raycast(in Ray ray, State state, out SurfaceHit hit, float maxDistance = float.MaxValue)
    {
        // Distance starts as the limit and shrinks with each hit, so boxes entered beyond it are
        // skipped. After a miss it still holds maxDistance, so go by the return value or Triangle.
        hit = new SurfaceHit { Triangle = -1, Distance = maxDistance };
        if (asset.bvh.Length == 0 || state?.Rig != asset.rig) return false;
        int depth = 0;
        stack[depth++] = 0;
        while (depth > 0)
        {
            ref readonly BvhNode node = ref asset.bvh[stack[--depth]];
            if (!node.bounds.Intersects(ray, out float entry) || entry > hit.Distance) continue;
            // A count of 0 marks an inner node, which has children in place of triangles.
            if (node.count == 0)
            {
                stack[depth++] = node.left;
                stack[depth++] = node.right;
                continue;
            }
            foreach (int triangle in asset.bvhTriangles.AsSpan(node.first, node.count)) Test(ray, triangle, state.Values, ref hit);
        }
        return hit.Triangle >= 0;
    }

    void Test(in Ray ray, int index, ReadOnlySpan<Vector4> shape, ref SurfaceHit hit)
    {
        ref readonly ProxyTriangle triangle = ref asset.triangles[index];
        if (triangle.excludeFromPicking) return;
        Vector3 a = asset.vertices[triangle.a].Evaluate(shape), b = asset.vertices[triangle.b].Evaluate(shape);
        Vector3 c = asset.vertices[triangle.c].Evaluate(shape);
        if (!Intersect(ray, a, b, c, out float distance, out Vector3 barycentric) || distance >= hit.Distance) return;
        hit = new SurfaceHit
        {
            Triangle = index,
            Part = triangle.part,
            SourceTriangle = triangle.sourceTriangle,
            Distance = distance,
            Barycentric = barycentric,
            Point = ray.PointAt(distance),
            Normal = Vector3.Cross(b - a, c - a).NormalizedOr(Vector3.Up),
        };
    }
}
