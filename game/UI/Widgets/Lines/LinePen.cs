namespace Vantor.UI.Widgets;

public enum JoinStyle { Miter, Bevel, Round }

public enum CapStyle { Butt, Square, Round }

/// <summary>Strokes the pieces of a line that is <paramref name="Total"/> long, with joins and caps, coloured along its length.</summary>
readonly record struct LinePen(
    UiMesh Mesh, float HalfWidth, Color Tint, Gradient? Ramp, float Total, JoinStyle Join, CapStyle Cap, float MiterLimit, int RoundSegments)
{
    const float Epsilon = 1e-5f, Hairpin = 1e-4f;
    const int DiscSegments = 24;
    static readonly List<Vector2> CleanBuffer = new(64);

    /// <param name="arc">How far along the line this piece begins.</param>
    public void Stroke(List<Vector2> piece, float arc)
    {
        var points = WithoutRepeats(piece);
        if (points.Count < 2) return;

        float begin = arc;
        var start = Edge.Across((points[1] - points[0]).Normalized(), HalfWidth);
        for (int i = 1; i < points.Count; i++)
        {
            Vector2 from = points[i - 1], to = points[i], ahead = (to - from).Normalized();
            float length = Vector2.Distance(from, to);
            bool last = i == points.Count - 1;
            var (end, next) = last ? (Edge.Across(ahead, HalfWidth), default) : Joint(from, to, points[i + 1]);
            if (Cap == CapStyle.Square && i == 1) from -= ahead * HalfWidth;
            if (Cap == CapStyle.Square && last) to += ahead * HalfWidth;

            // A little inside the segment, so that a hard step of the ramp stays hard.
            Color near = At(arc + length * 0.001f), far = At(arc + length * 0.999f);
            int first = Mesh.Add(from + start.Left, near);
            Mesh.AddQuad(first, Mesh.Add(to + end.Left, far), Mesh.Add(to + end.Right, far), Mesh.Add(from + start.Right, near));
            arc += length;
            if (!last) FillGap(to, end, next, At(arc));
            start = next;
        }

        if (Cap != CapStyle.Round) return;
        Disc(points[0], HalfWidth, begin);
        Disc(points[^1], HalfWidth, arc);
    }

    public void Disc(Vector2 centre, float radius, float arc) => Mesh.FillDisc(centre, radius, At(arc), DiscSegments);

    static List<Vector2> WithoutRepeats(List<Vector2> piece)
    {
        CleanBuffer.Clear();
        foreach (var point in piece)
        {
            if (CleanBuffer.Count == 0 || Vector2.DistanceSquared(CleanBuffer[^1], point) > Epsilon) CleanBuffer.Add(point);
        }

        return CleanBuffer;
    }

    Color At(float arc) => Ramp == null ? Tint : Tint * Ramp.Evaluate(Maths.Clamp01(arc / Total));

    /// <summary>How the segment before a corner ends and the one after it begins. They always meet on the inner side.</summary>
    (Edge End, Edge Next) Joint(Vector2 before, Vector2 corner, Vector2 after)
    {
        Vector2 inwards = (corner - before).Normalized(), outwards = (after - corner).Normalized();
        Edge end = Edge.Across(inwards, HalfWidth), next = Edge.Across(outwards, HalfWidth);
        if ((inwards + outwards).Length() < Hairpin) return (end, next);

        var miter = (inwards + outwards).Normalized().Perpendicular;
        float reach = HalfWidth / Math.Max(Vector2.Dot(inwards.Perpendicular, miter), Hairpin);
        if (Join == JoinStyle.Miter && reach <= MiterLimit * HalfWidth)
            return (new Edge(miter * reach, -miter * reach), new Edge(miter * reach, -miter * reach));

        var inner = miter * Math.Min(reach, Math.Min(Vector2.Distance(before, corner), Vector2.Distance(corner, after)));
        return inwards.PerpDot(outwards) > 0f
            ? (end with { Left = inner }, next with { Left = inner })
            : (end with { Right = -inner }, next with { Right = -inner });
    }

    // The fan starts at the inner point: from the corner itself it would leave a sliver open on either side.
    void FillGap(Vector2 corner, Edge end, Edge next, Color color)
    {
        if ((end.Left == next.Left) == (end.Right == next.Right)) return;
        var (inner, from, to) = end.Left == next.Left ? (end.Left, end.Right, next.Right) : (end.Right, end.Left, next.Left);
        float angle = from.SignedAngle(to);
        int steps = Join == JoinStyle.Round ? Math.Max(1, Maths.CeilToInt(Math.Abs(angle) * RoundSegments / 180f)) : 1;
        for (int i = 0; i < steps; i++)
        {
            Vector2 near = from.Rotated(angle * i / steps), far = from.Rotated(angle * (i + 1) / steps);
            UiVectorMesh.AddTriangle(Mesh, corner + inner, corner + near, corner + far, color);
        }
    }

    /// <summary>From a point of the line to its two sides.</summary>
    readonly record struct Edge(Vector2 Left, Vector2 Right)
    {
        public static Edge Across(Vector2 ahead, float halfWidth) => new(ahead.Perpendicular * halfWidth, -ahead.Perpendicular * halfWidth);
    }
}
