namespace Vantor.Bakery.Levels;

/// <summary>The centripetal Catmull-Rom spline through a road's nodes, which neither loops nor overshoots in tight bends.</summary>
public static class RoadCurve
{
    /// <summary>The node behind control point k (0 to 3) of a segment; the segment runs from point 1 to point 2.</summary>
    public static int ControlIndex(int segment, int k, int nodeCount, bool loop)
    {
        int i = segment + k - 1;
        return loop ? (i % nodeCount + nodeCount) % nodeCount : Math.Clamp(i, 0, nodeCount - 1);
    }

    public static Vector3 Evaluate(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        float t1 = Knot(p0, p1), t2 = t1 + Knot(p1, p2), t3 = t2 + Knot(p2, p3);
        float u = t1 + (t2 - t1) * Math.Clamp(t, 0f, 1f);
        Vector3 a1 = Blend(p0, p1, 0f, t1, u), a2 = Blend(p1, p2, t1, t2, u), a3 = Blend(p2, p3, t2, t3, u);
        return Blend(Blend(a1, a2, 0f, t2, u), Blend(a2, a3, t1, t3, u), t1, t2, u);
    }

    public static float Knot(Vector3 a, Vector3 b) => MathF.Max(MathF.Sqrt(Vector3.Distance(a, b)), 0.0001f);

    // Stepping from a keeps the repeated end node of an open road exact, where two huge weights would cancel badly.
    public static Vector3 Blend(Vector3 a, Vector3 b, float ta, float tb, float u) =>
        tb - ta < 0.000001f ? a : a + (b - a) * ((u - ta) / (tb - ta));

    /// <summary>A node value between b and c that never leaves their range.</summary>
    public static float EvaluateScalar(float a, float b, float c, float d, float t)
    {
        float value = 0.5f * (2f * b + (c - a) * t + (2f * a - 5f * b + 4f * c - d) * t * t + (3f * b - a - 3f * c + d) * t * t * t);
        return Math.Clamp(value, MathF.Min(b, c), MathF.Max(b, c));
    }
}
