namespace Vantor.Bakery.Levels;

/// <summary>
/// Cuts a triangle down to what lies inside another, in plan. A cut is always worked out from the lesser end of both lines,
/// so neighbours get the very same point and their pieces meet without a crack.
/// </summary>
public static class PlanClip
{
    public const int MaxVertices = 9;

    /// <summary>A point in plan with two values that are blended along with it.</summary>
    public readonly record struct Vertex(float x, float z, float a, float b)
    {
        public Vector2 Plan => new(x, z);
    }

    /// <summary>How many corners the convex piece has; 0 when less than a triangle is left.</summary>
    public static int Triangle(in Vertex p0, in Vertex p1, in Vertex p2, Vector2 g0, Vector2 g1, Vector2 g2, Span<Vertex> into)
    {
        (into[0], into[1], into[2]) = (p0, p1, p2);
        int n = ClipEdge(into, 3, g0, g1, g2);
        if (n >= 3) n = ClipEdge(into, n, g1, g2, g0);
        if (n >= 3) n = ClipEdge(into, n, g2, g0, g1);
        return n >= 3 ? n : 0;
    }

    static int ClipEdge(Span<Vertex> poly, int n, Vector2 e0, Vector2 e1, Vector2 opposite)
    {
        if (Less(e1, e0)) (e0, e1) = (e1, e0);
        Vector2 line = e1 - e0;
        float sign = line.PerpDot(opposite - e0) < 0f ? -1f : 1f;
        float Depth(Vertex v) => sign * line.PerpDot(v.Plan - e0);

        Span<Vertex> work = stackalloc Vertex[MaxVertices];
        int count = 0;
        for (int i = 0; i < n; i++)
        {
            Vertex u = poly[(i + n - 1) % n], v = poly[i];
            if (Depth(u) >= 0f != Depth(v) >= 0f && count < MaxVertices)
                work[count++] = Less(v.Plan, u.Plan) ? Cut(v, u, Depth(v), Depth(u)) : Cut(u, v, Depth(u), Depth(v));
            if (Depth(v) >= 0f && count < MaxVertices) work[count++] = v;
        }
        work[..count].CopyTo(poly);
        return count;
    }

    static Vertex Cut(Vertex from, Vertex to, float fromDepth, float toDepth)
    {
        float t = fromDepth / (fromDepth - toDepth);
        float Blend(float a, float b) => a + (b - a) * t;
        return new Vertex(Blend(from.x, to.x), Blend(from.z, to.z), Blend(from.a, to.a), Blend(from.b, to.b));
    }

    static bool Less(Vector2 a, Vector2 b) => a.X < b.X || (a.X == b.X && a.Y < b.Y);
}
