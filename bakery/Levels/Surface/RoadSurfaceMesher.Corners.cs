/*
 * Paints what lies along a corner itself, with each corner first moved to the lap nearest the
 * sector by Beside. Anti-skid and the second line are continuous, so Overlap clips them to the
 * sector while their fades are still measured from the whole span, which keeps neighbouring
 * sectors in step. Guides are separate strokes, each painted only by the sector that owns its
 * centre. The outside of a bend is the side opposite to its turn.
 */
namespace Vantor.Bakery.Levels;

// What marks a corner itself: anti-skid surfacing, and a second line and slanted strokes along its outside.
public sealed partial class RoadSurfaceMesher
{
    const int AntiSkidSubMesh = 2;

    /// <summary>A corner's entry and exit on the lap nearest to this sector, also when it runs over the seam.</summary>
    (float entry, float exit) Beside(in RoadCorner c) =>
        Laps.Beside(c.entry, c.exit < c.entry ? c.exit + ctx.total : c.exit, sectorStart, sectorEnd, ctx.loop ? ctx.total : 0f);

    /// <summary>
    /// False also when less than a millimetre is left; a1 may then lie before a0, so callers must
    /// not use the two values.
    /// </summary>
    bool Overlap(float start, float end, out float a0, out float a1)
    {
        (a0, a1) = (MathF.Max(sectorStart, start), MathF.Min(end, sectorEnd));
        return a1 - a0 > 0.001f;
    }

    /// <summary>
    /// Rises from 0 at both ends to 1. The fade is held to half the span so that a short one still
    /// reaches 1: a span of 2 metres with a fade of 1.5 uses 1.
    /// </summary>
    static float SpanFade(float a, float start, float end, float fade) =>
        Maths.SmoothStep(MathF.Min(a - start, end - a) / MathF.Max(MathF.Min(fade, (end - start) / 2f), 0.01f));

    void BuildAntiSkid()
    {
        float half = style.outerLineWidth / 2f;
        foreach (RoadCorner c in ctx.corners.Where(c => RoadStyle.IsOn(c.antiSkid, c.severity >= style.antiSkidMinSeverity)))
        {
            var (entry, exit) = Beside(c);
            // A grade is negative downhill, so by default a descent of 7 percent or more doubles
            // the lead-in from 20 to 40 metres.
            float start = entry - (c.approachGrade <= -style.antiSkidDescentGrade ? style.antiSkidLeadInDescent : style.antiSkidLeadIn);
            float end = exit + style.antiSkidTrail;
            if (!Overlap(start, end, out float a0, out float a1)) continue;
            Strip(builder.Indices(AntiSkidSubMesh), a0, a1, (in s) => new Vector2(OuterX(s, -1) + half, OuterX(s, 1) - half),
                softAcross: false, 0f, 0f, Slot.AntiSkid, 0f, along => SpanFade(along, start, end, style.antiSkidFade));
        }
    }

    void BuildEmphasis()
    {
        foreach (RoadCorner c in ctx.corners.Where(c => c.severity >= style.emphasisMinSeverity))
        {
            var (entry, exit) = Beside(c);
            if (!Overlap(entry, exit, out float a0, out float a1)) continue;
            // The turn's sign points from the outside line to the centre; by default the second
            // line lies 0.295 metres further in.
            float inward = c.turn * (style.outerLineWidth + style.emphasisGap);
            JunctionSpans.LinePieces(-c.turn, a0, a1, Pieces);
            CutCrossings(Pieces);
            foreach (Vector2 piece in Pieces)
            {
                Strip(Paint, piece.X, piece.Y, (in s) => Band(OuterX(s, -c.turn) + inward, style.outerLineWidth), softAcross: true,
                    0f, 0f, Slot.OuterLine, 1f, along => SpanFade(along, entry, exit, style.antiSkidFade));
            }
        }
    }

    void BuildGuides()
    {
        float period = MathF.Max(style.guideLength + style.guideGap, 0.1f), margin = style.centerCornerBlend / 2f;
        foreach (RoadCorner c in ctx.corners.Where(c => style.GuidesOn(c)))
        {
            var (entry, exit) = Beside(c);
            // Strokes sit on multiples of the period from distance 0, not from the entry, so they
            // stay put when a corner's ends shift. By default a corner from 100 to 140 takes k
            // from 18 to 25.
            for (int k = Maths.CeilToInt((entry - margin) / period); k <= Maths.FloorToInt((exit + margin) / period); k++)
            {
                if (Owns(k * period)) Guide(k * period, -c.turn);
            }
        }
    }

    void Guide(float a, int side)
    {
        float lineEdge = OuterX(At(a), side) - side * style.outerLineWidth / 2f;
        // x0 stays the smaller of the two on either side, and the stroke runs from the outer
        // line's inner edge towards the centre.
        float x0 = side < 0 ? lineEdge : lineEdge - style.guideDepth, x1 = x0 + style.guideDepth;
        float lean = style.guideSlant * side, half = style.guideLength / 2f;
        // The slant moves the stroke's two ends by different amounts, so the test covers the whole
        // range they span.
        if (InCrossingClear(a + MathF.Min(x0 * lean, x1 * lean) - half, a + MathF.Max(x0 * lean, x1 * lean) + half)) return;
        SlantedStroke(a, half, x0, x1, lean);
    }

    void SlantedStroke(float center, float half, float x0, float x1, float lean)
    {
        for (int row = 0; row < 3; row++)
        {
            foreach (var (x, profile) in SoftRow(new Vector2(x0, x1)))
            {
                // Each vertex needs its own station, because the slant puts it at its own distance
                // along the road. The rows cover twice the stroke's length.
                Station s = At(center + (row - 1) * 2f * half + x * lean);
                PaintVertex(Surface(s, x), s.normal, new Vector2(profile, row / 2f), Slot.OutsideGuide, s.wear, 1f);
            }
            if (row > 0) JoinLastPairs();
        }
    }
}
