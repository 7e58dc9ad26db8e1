namespace Vantor.Bakery.Levels;

// A side road is measured by t, metres along its path from the mouth, and q, from 0 at its behind edge to 1 at its ahead edge.
// Its headings are degrees from straight away from the main road, turned towards the main road's direction.
public static partial class JunctionSpans
{
    public const float PathStep = 0.5f, SideRowStep = 0.75f, SideFarStep = 1f;

    /// <summary>One junction. A plain mouth runs from station to end and has no path.</summary>
    public struct Span
    {
        public JunctionKind kind;
        public int index, side;
        public float station, end;
        public float behind, ahead;             // reach of a side road's mouth along the main road
        public Vector3 mouth, forward, outward;
        public float width;
        public float grade;                     // percent
        public float angle;
        public float flareAhead, flareBehind, margin;
        public float barricadeGap, padDepth;
        public int lanes;
        public bool barricade, edgeLines;
        public int stopMarking, centreLine;
        public Vector3[] path;
        public float[] heading;
        public float length;
        public uint nameHash;

        public readonly float FlareLength => MathF.Max(3f, 1.5f * MathF.Max(flareAhead, flareBehind));

        public readonly float Flare(float f, float t) => f * (1f - Smooth01(t / FlareLength));

        public readonly float HalfBehind(float t) => width / 2f + Flare(flareBehind, t);

        public readonly float HalfAhead(float t) => width / 2f + Flare(flareAhead, t);

        public readonly bool IsSideRoadOn(int roadSide) => kind == JunctionKind.SideRoad && side == roadSide;
    }

    public static float Smooth01(float x) => Maths.SmoothStep(x);

    public static void MouthRange(float width, float angle, float flareBehind, float flareAhead, out float behind, out float ahead)
    {
        float squareness = MathF.Max(MathF.Cos(float.DegreesToRadians(angle)), 0.3f);
        behind = (width / 2f + flareBehind) / squareness;
        ahead = (width / 2f + flareAhead) / squareness;
    }

    public static void MakePath(ref Span s, JunctionLeg[] legs)
    {
        legs ??= [];
        s.length = MathF.Max(PathStep, legs.Sum(leg => MathF.Max(leg.length, 0f)));
        int steps = (int)MathF.Ceiling(s.length / PathStep - 0.0001f);
        s.path = new Vector3[steps + 1];
        s.heading = new float[steps + 1];
        (s.path[0], s.heading[0]) = (s.mouth, s.angle);
        for (int k = 1; k <= steps; k++)
        {
            float from = (k - 1) * PathStep, to = MathF.Min(s.length, k * PathStep);
            Axes(s, HeadingAt(s.angle, legs, (from + to) / 2f), out Vector3 direction, out _);
            s.path[k] = (s.path[k - 1] + direction * (to - from)) with { Y = s.mouth.Y + to * s.grade * 0.01f };
            s.heading[k] = HeadingAt(s.angle, legs, to);
        }
    }

    public static void PathAt(in Span s, float t, out Vector3 p, out float heading)
    {
        float steps = Math.Clamp(t / PathStep, 0f, s.path.Length - 1);
        int before = (int)steps, after = Math.Min(before + 1, s.path.Length - 1);
        p = Vector3.Lerp(s.path[before], s.path[after], steps - before);
        heading = float.Lerp(s.heading[before], s.heading[after], steps - before);
    }

    public static void Axes(in Span s, float heading, out Vector3 h, out Vector3 lateral)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(heading));
        h = s.outward * cos + s.forward * sin;
        lateral = s.forward * cos - s.outward * sin;
    }

    /// <summary>The point an offset beyond the behind (-1) or ahead (+1) edge.</summary>
    public static Vector3 EdgeOut(in Span j, int edge, float t, float offset, out Vector3 lateral)
    {
        PathAt(j, t, out Vector3 p, out float heading);
        Axes(j, heading, out _, out lateral);
        return p + lateral * (((edge < 0 ? j.HalfBehind(t) : j.HalfAhead(t)) + offset) * edge);
    }

    /// <summary>Where the side road's surface is cut into rows: closely while it flares, then sparsely to its end.</summary>
    public static void SideRows(in Span j, List<float> into)
    {
        into.Clear();
        for (float t = 0f; t < MathF.Min(j.FlareLength, j.length) - 0.001f; t += SideRowStep) into.Add(t);
        for (float t = j.FlareLength; t < j.length - 0.001f; t += SideFarStep) into.Add(t);
        into.Add(j.length);
    }

    /// <summary>The distance along the main road of a point of the mouth, with the junction's station at c.</summary>
    public static float MouthAlong(in Span j, float c, float q) => c - j.behind + (j.behind + j.ahead) * q;

    public static Vector3 SurfacePoint(in Span j, float t, float q, Vector3 corr, out float x)
    {
        PathAt(j, t, out Vector3 p, out float heading);
        Axes(j, heading, out _, out Vector3 lateral);
        x = (j.HalfBehind(t) + j.HalfAhead(t)) * Math.Clamp(q, 0f, 1f) - j.HalfBehind(t);
        return p + lateral * x + corr * j.Flare(1f, t);
    }

    /// <summary>What moves a point of the side road's first row onto the main road's edge.</summary>
    public static Vector3 Correction(in Span j, float q, Vector3 mainEdge) => mainEdge - SurfacePoint(j, 0f, q, Vector3.Zero, out _);

    static float HeadingAt(float heading, JunctionLeg[] legs, float t)
    {
        foreach (JunctionLeg leg in legs)
        {
            if (leg.length <= 0.01f) continue;
            heading += leg.turn * Math.Clamp(t / leg.length, 0f, 1f);
            t -= leg.length;
        }
        return heading;
    }
}
