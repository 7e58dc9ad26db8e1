namespace Vantor.Bakery.Levels;

/// <summary>Triangles seen from above, and outlines cut into them: only x and z of the points count.</summary>
public static class PlanTriangles
{
    const float OnEdgeTolerance = 0.00001f;

    /// <summary>Twice the signed area of a triangle; its sign tells on which side of the line p-q the point r lies.</summary>
    public static float Side(Vector3 p, Vector3 q, Vector3 r) => (q - p).XZ.PerpDot((r - p).XZ);

    public static float SignedArea(IReadOnlyList<Vector3> outline) =>
        Enumerable.Range(1, Math.Max(outline.Count - 2, 0)).Sum(i => Side(outline[0], outline[i], outline[i + 1])) / 2;

    /// <summary>Touching does not count as crossing.</summary>
    public static bool SegmentsCross(Vector3 a, Vector3 b, Vector3 c, Vector3 d) =>
        Side(c, d, a) * Side(c, d, b) < 0 && Side(a, b, c) * Side(a, b, d) < 0;

    /// <summary>The border counts as inside.</summary>
    public static bool InTriangle(Vector3 p, Vector3 a, Vector3 b, Vector3 c)
    {
        var sides = new Vector3(Side(a, b, p), Side(b, c, p), Side(c, a, p));
        return Vector3.GreaterThanOrEqualAll(sides, Vector3.Zero) || Vector3.LessThanOrEqualAll(sides, Vector3.Zero);
    }

    /// <summary>The height of a triangle over a point of the plan, if the point lies in it.</summary>
    public static bool OnTriangle(Vector2 point, Vector3 a, Vector3 b, Vector3 c, out float y)
    {
        y = 0;
        float whole = Side(c, a, b);
        if (MathF.Abs(whole) < 1e-9f) return false;

        float weightA = Side(c, point.AtHeight(0), b) / whole, weightB = Side(c, a, point.AtHeight(0)) / whole;
        float weightC = 1 - weightA - weightB;
        if (weightA < -OnEdgeTolerance || weightB < -OnEdgeTolerance || weightC < -OnEdgeTolerance) return false;

        y = weightA * a.Y + weightB * b.Y + weightC * c.Y;
        return true;
    }

    /// <summary>Whether a closed outline never crosses itself.</summary>
    public static bool Simple(IReadOnlyList<Vector3> outline)
    {
        for (int i = 0; i < outline.Count; i++)
        {
            for (int j = i + 2; j < outline.Count; j++)
            {
                if (SegmentsCross(outline[i], outline[i + 1], outline[j], outline[(j + 1) % outline.Count])) return false;
            }
        }
        return true;
    }

    /// <summary>Cuts a simple outline into triangles of its corner numbers; a degenerate outline yields as many as can be cut.</summary>
    public static List<(int a, int b, int c)> EarClip(IReadOnlyList<Vector3> outline)
    {
        float winding = Maths.Sign(SignedArea(outline));
        List<int> ring = [.. Enumerable.Range(0, outline.Count)];
        List<(int, int, int)> triangles = [];
        while (ring.Count > 3)
        {
            int ear = Enumerable.Range(0, ring.Count).FirstOrDefault(IsEar, -1);
            if (ear < 0) return triangles;
            triangles.Add(CornerAt(ear));
            ring.RemoveAt(ear);
        }
        if (ring.Count == 3) triangles.Add(CornerAt(1));
        return triangles;

        (int, int, int) CornerAt(int i) => (ring[Maths.Wrap(i - 1, ring.Count)], ring[i], ring[(i + 1) % ring.Count]);

        bool IsEar(int i)
        {
            var (a, b, c) = CornerAt(i);
            return Side(outline[a], outline[b], outline[c]) * winding > 1e-6f
                && !ring.Exists(other => other != a && other != b && other != c
                    && InTriangle(outline[other], outline[a], outline[b], outline[c]));
        }
    }
}
