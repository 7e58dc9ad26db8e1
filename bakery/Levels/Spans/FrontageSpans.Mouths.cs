using System.Runtime.InteropServices;

namespace Vantor.Bakery.Levels;

public static partial class FrontageSpans
{
    /// <summary>How a front meets a mouth: its gutter wraps round the corners, crosses the mouth, or just stops.</summary>
    public const int JoinWrap = 0, JoinCross = 1, JoinOpen = 2;
    public const float MouthReach = 2f;

    /// <summary>An opening in a front.</summary>
    public struct Mouth
    {
        public int span, join;
        public float behind, ahead;
        public float returnBehind, returnAhead;     // metres that the gutter follows the side road
        public Vector3[] outline;
        public Vector2[] asphalt;
        public float[] rows;
        public Vector2 min, max;
    }

    public static bool Inside(Vector3[] poly, Vector2 p) => PlanShapes.Contains(poly, p);

    public static bool Inside(Vector2[] poly, Vector2 p) => PlanShapes.Contains(poly, p);

    public static float SegmentDistance(Vector2 p, Vector2 a, Vector2 b) => MathF.Sqrt(PlanShapes.SegmentDistanceSq(p, a, b));

    public static bool InMouth(in Front f, Vector2 plan, out bool onGutter)
    {
        onGutter = false;
        foreach (ref readonly Mouth mouth in MouthsOf(f))
        {
            if (Vector2.Clamp(plan, mouth.min, mouth.max) != plan || !Inside(mouth.outline, plan)) continue;
            onGutter = !Inside(mouth.asphalt, plan);
            return true;
        }
        return false;
    }

    public static bool OnAsphalt(in Front f, Vector2 plan, float tolerance)
    {
        foreach (ref readonly Mouth mouth in MouthsOf(f))
        {
            if (Inside(mouth.asphalt, plan) && MathF.Sqrt(PlanShapes.OutlineDistanceSq(mouth.asphalt, plan)) > tolerance) return true;
        }
        return false;
    }

    /// <summary>How far out a paved row begins when it starts inside a mouth, and at what height; -1 when it does not.</summary>
    public static float RowStart(in Front f, float local, Vector2 edge, Vector2 outward, out float y)
    {
        const float stepBack = 0.01f;
        Vector2 origin = edge - outward * stepBack;
        float start = -1f;
        y = 0f;
        foreach (ref readonly Mouth mouth in MouthsOf(f))
        {
            if (local < mouth.behind - MouthReach || local > mouth.ahead + MouthReach || !Inside(mouth.outline, origin)) continue;
            float exit = FirstExit(mouth.outline, origin, outward, out float exitY);
            exit = exit < 0f ? float.MaxValue : MathF.Max(exit - stepBack, 0f);
            if (exit > start) (start, y) = (exit, exitY);
        }
        return start;
    }

    /// <summary>
    /// Where the plan ray from o along d first crosses an outline, and the outline's height there; -1 when it never does.
    /// </summary>
    public static float FirstExit(Vector3[] poly, Vector2 o, Vector2 d, out float y)
    {
        float best = -1f;
        y = 0f;
        for (int i = 0; i < poly.Length; i++)
        {
            Vector3 from = poly[i], to = poly[(i + 1) % poly.Length];
            Vector2 edge = (to - from).XZ, offset = from.XZ - o;
            float slant = d.PerpDot(edge);
            if (MathF.Abs(slant) < 1e-9f) continue;
            float onEdge = offset.PerpDot(d) / slant, onRay = offset.PerpDot(edge) / slant;
            if (onEdge < 0f || onEdge > 1f || onRay <= 0.00001f || (best >= 0f && onRay >= best)) continue;
            (best, y) = (onRay, float.Lerp(from.Y, to.Y, onEdge));
        }
        return best;
    }

    /// <summary>A side road's rows, cut off at the end of a returning gutter.</summary>
    public static void ReturnRows(in JunctionSpans.Span j, float tEnd, List<float> into)
    {
        JunctionSpans.SideRows(j, into);
        into.RemoveAll(t => t >= tEnd - 0.001f);
        into.Add(tEnd);
    }

    /// <summary>A point of the gutter that follows a side road's edge, and the level direction away from that road.</summary>
    public static Vector3 ReturnPoint(in JunctionSpans.Span j, int edge, float t, Vector3 corr, out Vector3 outDir)
    {
        const float probe = 0.1f;
        float q = edge < 0 ? 0f : 1f;
        Vector3 before = JunctionSpans.SurfacePoint(j, MathF.Max(t - probe, 0f), q, corr, out _);
        Vector3 after = JunctionSpans.SurfacePoint(j, t + probe, q, corr, out _);
        JunctionSpans.EdgeOut(j, edge, t, 0f, out Vector3 lateral);

        var normal = new Vector3(after.Z - before.Z, 0f, before.X - after.X);
        outDir = normal.LengthSquared() > 1e-10f ? normal.Normalized() : lateral * edge;
        if (Vector3.Dot(outDir, lateral * edge) < 0f) outDir = -outDir;
        return JunctionSpans.SurfacePoint(j, t, q, corr, out _);
    }

    /// <summary>The direction halfway between two, and the scale that keeps a section's width along the first.</summary>
    public static Vector3 Mitre(Vector3 main, Vector3 side, out float scale)
    {
        Vector3 sum = (main + side) with { Y = 0f };
        Vector3 mitre = sum.LengthSquared() <= 1e-8f ? main : sum.Normalized();
        scale = 1f / MathF.Max(Vector3.Dot(main, mitre), 0.5f);
        return mitre;
    }

    static ReadOnlySpan<Mouth> MouthsOf(in Front f) =>
        f.mouthCount == 0 ? [] : CollectionsMarshal.AsSpan(Mouths).Slice(f.firstMouth, f.mouthCount);
}
