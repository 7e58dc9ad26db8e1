namespace Vantor.UI.Widgets;

/// <summary>Flat shapes with hard edges for graphics that draw themselves. Everything appends to the mesh and allocates nothing.</summary>
public static partial class UiVectorMesh
{
    const int FewestSegments = 6;
    const int CapSegments = 12;
    const float SamePointSquared = 1e-6f;
    const float ShortestMiterCosine = 0.35f;

    public static void AddQuad(UiMesh vh, Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color) =>
        AddGradientQuad(vh, a, b, c, d, color, color);

    public static void AddTriangle(UiMesh vh, Vector2 a, Vector2 b, Vector2 c, Color color) =>
        vh.AddTriangle(vh.Add(a, color), vh.Add(b, color), vh.Add(c, color));

    /// <summary>A and b take the near colour, c and d the far one.</summary>
    public static void AddGradientQuad(UiMesh vh, Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color near, Color far) =>
        vh.AddQuad(vh.Add(a, near), vh.Add(b, near), vh.Add(c, far), vh.Add(d, far));

    public static void AddRect(UiMesh vh, Rect rect, Color color)
    {
        if (rect is { Width: > 0f, Height: > 0f }) vh.AddRect(rect, color);
    }

    public static void AddDisc(UiMesh vh, Vector2 center, float radius, Color color, int segments)
    {
        if (radius <= 0f) return;
        segments = Math.Max(segments, FewestSegments);
        int middle = vh.Add(center, color);
        for (int k = 0; k <= segments; k++)
        {
            int rim = vh.Add(center + Vector2.FromAngle(360f * k / segments) * radius, color);
            if (k > 0) vh.AddTriangle(middle, rim - 1, rim);
        }
    }

    public static void AddRing(UiMesh vh, Vector2 center, float radius, float width, Color color, int segments)
    {
        if (radius <= 0f || width <= 0f) return;
        segments = Math.Max(segments, FewestSegments);
        float inner = Math.Max(radius - width / 2f, 0f), outer = radius + width / 2f;
        for (int k = 0; k < segments; k++)
        {
            Vector2 from = Vector2.FromAngle(360f * k / segments), to = Vector2.FromAngle(360f * (k + 1) / segments);
            AddQuad(vh, center + from * inner, center + from * outer, center + to * outer, center + to * inner, color);
        }
    }

    public static void AddLine(UiMesh vh, Vector2 from, Vector2 to, float width, Color color, bool round)
    {
        float length = Vector2.Distance(from, to);
        if (width <= 0f || length < 0.0001f) return;
        var side = ((to - from) / length).Perpendicular * (width / 2f);
        AddQuad(vh, from - side, from + side, to + side, to - side, color);
        if (!round) return;
        AddDisc(vh, from, width / 2f, color, CapSegments);
        AddDisc(vh, to, width / 2f, color, CapSegments);
    }

    /// <summary>Writes the eight corners of a rectangle with cut corners, anticlockwise from the left end of its lower edge.</summary>
    public static void ChamferedRect(Rect r, float cut, Span<Vector2> points)
    {
        cut = Maths.Clamp(cut, 0f, Math.Min(r.Width, r.Height) / 2f);
        ChamferedRect(r, new Vector4(cut), points);
    }

    /// <summary>The same with a cut for each corner, clockwise from the top left.</summary>
    public static void ChamferedRect(Rect r, Vector4 cuts, Span<Vector2> points)
    {
        points[0] = new Vector2(r.XMin + cuts.W, r.YMin);
        points[1] = new Vector2(r.XMax - cuts.Z, r.YMin);
        points[2] = new Vector2(r.XMax, r.YMin + cuts.Z);
        points[3] = new Vector2(r.XMax, r.YMax - cuts.Y);
        points[4] = new Vector2(r.XMax - cuts.Y, r.YMax);
        points[5] = new Vector2(r.XMin + cuts.X, r.YMax);
        points[6] = new Vector2(r.XMin, r.YMax - cuts.X);
        points[7] = new Vector2(r.XMin, r.YMin + cuts.W);
    }

    /// <summary>The offset that moves both edges at a point by 1 to their right, which is outwards on an anticlockwise polygon.</summary>
    public static Vector2 Miter(ReadOnlySpan<Vector2> pts, int count, int i, bool closed)
    {
        Vector2 arriving = -Towards(pts[..count], i, -1, closed), leaving = Towards(pts[..count], i, 1, closed);
        if (arriving == Vector2.Zero) arriving = leaving;
        if (leaving == Vector2.Zero) leaving = arriving;
        Vector2 normal = -leaving.Perpendicular, sum = normal - arriving.Perpendicular;
        if (sum.LengthSquared() < SamePointSquared) return normal;
        var bisector = Vector2.Normalize(sum);
        return bisector / Math.Max(Vector2.Dot(bisector, normal), ShortestMiterCosine);
    }

    /// <summary>A closed band between two offsets from a polygon: a glow outside it, a shade inside it, or a stroke on it.</summary>
    public static void AddPolygonBand(
        UiMesh vh, ReadOnlySpan<Vector2> poly, int count, float from, float to, Color fromColor, Color toColor)
    {
        if (count < 3) return;
        for (int i = 0; i < count; i++)
        {
            int j = (i + 1) % count;
            Vector2 here = Miter(poly, count, i, closed: true), next = Miter(poly, count, j, closed: true);
            AddGradientQuad(vh, poly[i] + here * from, poly[j] + next * from, poly[j] + next * to, poly[i] + here * to, fromColor, toColor);
        }
    }

    /// <summary>An open band that fades from its core on the line to both edges.</summary>
    public static void AddPolylineBand(UiMesh vh, ReadOnlySpan<Vector2> path, int count, float halfWidth, Color core, Color edge)
    {
        if (halfWidth <= 0f) return;
        for (int i = 0; i + 1 < count; i++)
        {
            Vector2 here = Miter(path, count, i, closed: false) * halfWidth, next = Miter(path, count, i + 1, closed: false) * halfWidth;
            AddGradientQuad(vh, path[i], path[i + 1], path[i + 1] + next, path[i] + here, core, edge);
            AddGradientQuad(vh, path[i], path[i + 1], path[i + 1] - next, path[i] - here, core, edge);
        }
    }

    /// <summary>The direction from a point to the nearest different one, going forwards or backwards; zero if there is none.</summary>
    static Vector2 Towards(ReadOnlySpan<Vector2> points, int from, int step, bool closed)
    {
        for (int offset = 1; offset < points.Length; offset++)
        {
            int index = from + offset * step;
            if (!closed && (index < 0 || index >= points.Length)) break;
            var difference = points[Maths.Wrap(index, points.Length)] - points[from];
            if (difference.LengthSquared() > SamePointSquared) return Vector2.Normalize(difference);
        }
        return Vector2.Zero;
    }
}
