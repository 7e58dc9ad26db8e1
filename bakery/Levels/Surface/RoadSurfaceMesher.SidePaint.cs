/*
 * Paints a side road once its asphalt is meshed. Places are given by t, the distance along the
 * side road, and by a share or a signed distance across it, which SidePoint and SideSurface turn
 * into points. SideLines reads the rows and normals that LaySideGrid left in the shared lists, so
 * it must run before another side road is laid; the stop line and the centre line step out their
 * own rows.
 */
namespace Vantor.Bakery.Levels;

// What is painted on a side road: edge lines, the stop line with its word, and a centre line.
public sealed partial class RoadSurfaceMesher
{
    const float StopPieceStep = 0.5f, StopWear = 0.6f;

    /// <summary>
    /// The main road's inset in proportion to the width: 0.5 at a base half width of 4 becomes 0.25
    /// on a side road 4 wide.
    /// </summary>
    float SideInset(in JunctionSpans.Span j) => j.width * style.outerLineInset / (2f * style.baseHalfWidth);

    void SideLines(in JunctionSpans.Span j, float c, bool flip)
    {
        foreach (int edge in Sides.Both)
        {
            for (int r = 0; r < RowT.Count; r++)
            {
                float t = RowT[r], width = j.HalfBehind(t) + j.HalfAhead(t), middle = edge < 0 ? SideInset(j) : width - SideInset(j);
                foreach (int rim in Sides.Both)
                {
                    // A full line width to either side gives the doubled strip that soft edges
                    // need. The clamp keeps it on the asphalt.
                    float q = Maths.Clamp01((middle + style.outerLineWidth * rim) / width);
                    // Takes the normal of a nearby grid column, counting the columns as evenly
                    // spaced.
                    Vector3 normal = GridN[r * ColA.Count + (int)MathF.Round(q * (ColA.Count - 1))];
                    Vector3 point = SidePoint(j, t, q, Correction(j, c, q), out _);
                    PaintVertex(point, normal, new Vector2(Sides.Index(rim), HardAxis), Slot.OuterLine, 1f, 1f);
                }
                if (r > 0) SideQuad(Paint, builder.VertexCount - 4, builder.VertexCount - 2, flip);
            }
        }
    }

    void StopMarkings(in JunctionSpans.Span j, float c)
    {
        int layout = style.StopLayout(j, out float lineT, out float textScale);
        if (layout == RoadStyle.NoStop) return;

        JunctionSpans.PathAt(j, lineT, out _, out float heading);
        JunctionSpans.Axes(j, heading, out Vector3 away, out Vector3 lateral);
        // The sign of x on the right hand of a driver heading for the main road.
        int driversRight = away.X * lateral.Z - away.Z * lateral.X >= 0f ? 1 : -1;
        float inset = style.stopLineInset + (j.edgeLines ? style.outerLineWidth + SideInset(j) : 0f);
        float x0 = inset - j.HalfBehind(lineT), x1 = j.HalfAhead(lineT) - inset, middle = style.centerLineWidth / 2f + style.stopLineInset;
        // With more than one lane, the stop line covers only the driver's left half and ends short
        // of the centre line.
        if (j.lanes > 1) (x0, x1) = driversRight > 0 ? (x0, -middle) : (middle, x1);
        float half = style.stopLineWidth / 2f;
        if (x1 - x0 > 0.2f) StopLine(j, c, lineT - half, lineT + half, x0, x1);
        if (layout != RoadStyle.StopLineAndText) return;

        // The word sits in the middle of the left half, at -1.5 for a width of 6 with the driver's
        // right at +1, or in the middle of the whole road.
        float xc = j.lanes > 1 ? -driversRight * j.width / 4f : (j.HalfAhead(j.length) - j.HalfBehind(j.length)) / 2f;
        // GlyphRow finds its points through the current frame, so this has to come first.
        SideFrame(j, c);
        GlyphRow(style.Kind(style.sideStopText), lineT + half + textScale * style.stopTextLineGap, xc, driversRight, -1f, textScale);
    }

    void StopLine(in JunctionSpans.Span j, float c, float t0, float t1, float x0, float x1)
    {
        // Short pieces let the line follow the surface: a width of 2.8 gives 6 columns.
        int columns = Math.Max(1, Maths.CeilToInt((x1 - x0) / StopPieceStep));
        for (int k = 0; k <= columns; k++)
        {
            foreach (float t in (ReadOnlySpan<float>)[t0, t1])
            {
                Vector3 point = SideSurface(j, c, t, Maths.Lerp(x0, x1, (float)k / columns), out Vector3 normal);
                PaintVertex(point, normal, new Vector2(HardAxis), Slot.LaneLine, StopWear, 1f);
            }
            if (k > 0) JoinLastPairs();
        }
    }

    void SideCentre(in JunctionSpans.Span j, float c)
    {
        if (!style.SideCentreLine(j, out float t0, out float t1)) return;
        int rows = Math.Max(1, Maths.CeilToInt((t1 - t0) / JunctionSpans.SideRowStep));
        for (int k = 0; k <= rows; k++)
        {
            float t = Maths.Lerp(t0, t1, (float)k / rows), middle = (j.HalfAhead(t) - j.HalfBehind(t)) / 2f;
            foreach (int rim in Sides.Both)
            {
                Vector3 point = SideSurface(j, c, t, middle + rim * style.centerLineWidth / 2f, out Vector3 normal);
                PaintVertex(point, normal, new Vector2(Sides.Index(rim), HardAxis), Slot.OuterLine, 1f, 1f);
            }
            if (k > 0) JoinLastPairs();
        }
    }
}
