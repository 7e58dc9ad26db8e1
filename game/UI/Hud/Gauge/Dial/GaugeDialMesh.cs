/*
 * Builds soft-edged shapes for the gauge graphics. FillOutline lays a fan and FillStrip a row of
 * quads; both first write their points in one unbroken run, then hand its first index to
 * AddFringe, which adds a transparent rim outside and joins it to that run. RemoveDuplicates and
 * RoundCorners prepare an outline beforehand and leave the mesh alone.
 */
namespace Vantor.UI.Hud;

/// <summary>Turns outlines and strips into triangles whose edge fades out over a fringe.</summary>
public static class GaugeDialMesh
{
    /// <summary>
    /// The mitre limit keeps a spike's rim within softness / 0.35, about 2.9 times the softness.
    /// </summary>
    const float FlattestMitre = 0.35f, FlattestCorner = 0.01f, ShortestEdge = 1e-5f;

    /// <summary>
    /// Scratch lists that each FillStrip call overwrites.
    /// </summary>
    static readonly List<Vector2> perimeter = new(256);
    static readonly List<Color32> perimeterColors = new(256);

    /// <summary>A fan round the outline's middle, with one colour a point.</summary>
    public static void FillOutline(UiMesh sink, List<Vector2> outline, List<Color32> colors, Vector2 uv, float softness)
    {
        if (outline.Count < 3 || colors.Count < outline.Count) return;
        (Vector2 middle, Color blend) = (Vector2.Zero, Color.Clear);
        // Sums for the averages below. An alpha sum of 0 means that no point is visible, and
        // nothing is drawn.
        for (int i = 0; i < outline.Count; i++) (middle, blend) = (middle + outline[i], blend + colors[i]);
        if (blend.A == 0f) return;

        int hub = sink.Add(middle / outline.Count, blend / outline.Count, uv);
        int first = AddPoints(sink, outline, colors, uv);
        // The fan fits only outlines whose whole edge can be seen in a straight line from the mean
        // point. The modulo closes the last triangle.
        for (int i = 0; i < outline.Count; i++) sink.AddTriangle(hub, first + i, first + (i + 1) % outline.Count);
        AddFringe(sink, outline, colors, first, uv, softness);
    }

    /// <summary>A band between two rows of points, with one colour a step.</summary>
    public static void FillStrip(UiMesh sink, List<Vector2> outer, List<Vector2> inner,
        List<Color32> stepColors, Vector2 uv, float softness)
    {
        // Surplus points of the longer row are ignored; stepColors needs an entry for each step
        // used.
        int steps = Math.Min(outer.Count, inner.Count);
        if (steps < 2) return;
        perimeter.Clear();
        perimeterColors.Clear();
        for (int i = 0; i < 2 * steps; i++)
        {
            // Out along the outer row and back along the inner: three steps give 0, 1, 2, 2, 1, 0,
            // a closed outline that AddFringe can follow.
            int step = i < steps ? i : 2 * steps - 1 - i;
            perimeter.Add(i < steps ? outer[step] : inner[step]);
            perimeterColors.Add(stepColors[step]);
        }
        int first = AddPoints(sink, perimeter, perimeterColors, uv), last = first + perimeter.Count - 1;
        // Counting back from last finds the inner partner: with three steps from index 0 the first
        // quad is 0, 1, 4, 5.
        for (int i = 0; i + 1 < steps; i++) sink.AddQuad(first + i, first + i + 1, last - i - 1, last - i);
        AddFringe(sink, perimeter, perimeterColors, first, uv, softness);
    }

    /// <summary>The transparent rim round points that stand in the mesh from <paramref name="firstIndex"/> on.</summary>
    public static void AddFringe(UiMesh sink, List<Vector2> outline, List<Color32> colors, int firstIndex, Vector2 uv, float softness)
    {
        // The rim's start is read before any of it is added. Quads may name rim points still to
        // come, because the loop adds exactly one for each outline point.
        int count = outline.Count, rim = sink.VertexCount;
        if (softness <= 0f || count < 3) return;
        // The winding's sign turns the normals outward whichever way the outline runs.
        float orientation = SignedArea(outline) >= 0f ? 1f : -1f;
        for (int i = 0; i < count; i++)
        {
            int next = (i + 1) % count;
            Vector2 after = EdgeNormal(outline[i], outline[next], orientation);
            Vector2 mitre = EdgeNormal(outline[(i + count - 1) % count], outline[i], orientation) + after;
            // On a hairpin the two normals cancel out and have no direction to normalise, so one
            // edge's normal serves.
            mitre = mitre.LengthSquared() < 1e-8f ? after : Vector2.Normalize(mitre);
            // Dividing by the cosine keeps the rim equally wide along both edges: a right-angled
            // corner moves out 1.41 times the softness.
            sink.Add(outline[i] + mitre * softness / MathF.Max(Vector2.Dot(after, mitre), FlattestMitre), colors[i].WithAlpha(0), uv);
            sink.AddQuad(firstIndex + i, firstIndex + next, rim + next, rim + i);
        }
    }

    /// <summary>Writes the source to the destination with an arc in place of each sharp corner.</summary>
    public static void RoundCorners(List<Vector2> source, List<Vector2> destination, float radius, int segments)
    {
        // Source and destination must be different lists, or this would empty the source.
        destination.Clear();
        for (int i = 0, count = source.Count; i < count; i++)
        {
            Vector2 before = source[(i + count - 1) % count], after = source[(i + 1) % count];
            if (radius <= 0f || count < 3 || !AddCorner(destination, before, source[i], after, radius, Math.Clamp(segments, 1, 16)))
                destination.Add(source[i]);
        }
    }

    public static void RemoveDuplicates(List<Vector2> outline, float tolerance)
    {
        // Going backwards, a removal does not shift the points still to be checked. Three points
        // are always left.
        for (int i = outline.Count - 1; i >= 0 && outline.Count > 3; i--)
            if (Vector2.Distance(outline[i], outline[(i + 1) % outline.Count]) <= tolerance) outline.RemoveAt(i);
    }

    /// <summary>
    /// Positive for anticlockwise outlines; a unit square gives 1 or -1.
    /// </summary>
    public static float SignedArea(List<Vector2> outline)
    {
        float twice = 0f;
        for (int i = 0; i < outline.Count; i++) twice += Vector2.Cross(outline[i], outline[(i + 1) % outline.Count]);
        return twice / 2f;
    }

    /// <summary>Outward for an anticlockwise outline at orientation 1.</summary>
    public static Vector2 EdgeNormal(Vector2 from, Vector2 to, float orientation)
    {
        Vector2 along = (to - from).Normalized();
        return new Vector2(along.Y, -along.X) * orientation;
    }

    static int AddPoints(UiMesh sink, List<Vector2> points, List<Color32> colors, Vector2 uv)
    {
        int first = sink.VertexCount;
        for (int i = 0; i < points.Count; i++) sink.Add(points[i], colors[i], uv);
        return first;
    }

    /// <summary>
    /// When it returns false it has added nothing, so the caller can put in the plain corner.
    /// </summary>
    static bool AddCorner(List<Vector2> into, Vector2 before, Vector2 corner, Vector2 after, float radius, int steps)
    {
        float lengthIn = Vector2.Distance(before, corner), lengthOut = Vector2.Distance(corner, after);
        if (MathF.Min(lengthIn, lengthOut) < ShortestEdge) return false;
        Vector2 arriving = (corner - before) / lengthIn, leaving = (after - corner) / lengthOut;
        // The angle between the two edges: pi on a straight line, 0 on a hairpin. The clamp keeps
        // rounding errors from making Acos return NaN.
        float angle = MathF.Acos(Maths.Clamp(-Vector2.Dot(arriving, leaving), -1f, 1f));
        // Taking at most half the shorter edge keeps neighbouring arcs from overlapping. A right
        // angle with radius 10 and edges of 12 is cut back by 6, which fits a radius of 6.
        float cutBack = MathF.Min(radius / MathF.Tan(angle / 2f), MathF.Min(lengthIn, lengthOut) / 2f);
        float fitted = MathF.Tan(angle / 2f) * cutBack;
        if (angle < FlattestCorner || angle > MathF.PI - FlattestCorner || fitted < 1e-4f) return false;

        // The centre lies on the corner's bisector. The check above has ruled out straight lines,
        // where this direction would vanish.
        Vector2 centre = corner + Vector2.Normalize(leaving - arriving) * fitted / MathF.Sin(angle / 2f);
        Vector2 start = corner - arriving * cutBack - centre;
        float sweep = MathF.CopySign(MathF.PI - angle, Vector2.Cross(arriving, leaving));
        // Both ends of the arc are included, so a corner becomes steps + 1 points.
        for (int step = 0; step <= steps; step++)
            into.Add(centre + Vector2.Transform(start, Matrix3x2.CreateRotation(sweep * step / steps)));
        return true;
    }
}
