/*
 * Paints the level's marks: crossings with their stop lines, belts beside the edge lines, and
 * glyphs made of strokes. BuildMarks moves each mark to the lap nearest the sector and passes it
 * on by shape. Crossings and belts become hard-edged strips, while Symbol and the stop word of
 * side roads go through GlyphRow, StrokeGlyph and LayStroke. Glyph points are placed by
 * FramePoint, so the frame decides which road they lie on.
 */
namespace Vantor.Bakery.Levels;

// Crossings, coloured belts, symbols and painted words.
public sealed partial class RoadSurfaceMesher
{
    /// <summary>Metres that a stop line keeps from the lines along the road.</summary>
    const float LineClear = 0.05f;

    readonly List<Vector2> StrokePoints = [];

    static Slot MarkSlot(RoadMarkKind k) => k.colour == RoadMarkColour.Coloured ? Slot.Coloured : Slot.LaneLine;

    /// <summary>
    /// The end is excluded, so a mark exactly on a seam goes to the sector that starts there.
    /// </summary>
    bool Owns(float along) => along >= sectorStart && along < sectorEnd;

    /// <summary>A crossing or a symbol is painted whole by the sector that holds its middle.</summary>
    void BuildMarks()
    {
        foreach (MarkSpan mark in Marks.Where(mark => mark.kind != null))
        {
            float a = NearAlong(mark.along);
            // A belt may span several sectors, so it skips the ownership test and each sector
            // paints its own stretch.
            if (mark.kind.shape == RoadMarkShape.Belt) Belt(mark, a, a + mark.end - mark.along);
            else if (!Owns(a)) continue;
            else if (mark.kind.shape == RoadMarkShape.Symbol) Symbol(mark.kind, a, mark.side);
            else Crossing(mark.kind, a);
        }
    }

    void MarkStrip(RoadMarkKind k, float a0, float a1, Lateral lateral) =>
        Strip(Paint, a0, a1, lateral, softAcross: false, 0f, 0f, MarkSlot(k), k.wear);

    void Crossing(RoadMarkKind k, float a)
    {
        Station middle = At(a);
        float pitch = MathF.Max(k.barWidth + k.barGap, 0.05f), half = k.length / 2f;
        // The last bar needs no gap after it, so one gap is added to the room: width 7, inset
        // 0.25, bar and gap 0.5 give 7 / 1 = 7 bars. They take up 6.5, centred from -3.25 to 3.25.
        int bars = Maths.FloorToInt((middle.right + middle.left - 2f * k.edgeInset + k.barGap) / pitch);
        float x0 = (middle.right - middle.left - (pitch * bars - k.barGap)) / 2f;
        for (int i = 0; i < bars; i++)
        {
            var bar = new Vector2(x0 + pitch * i, x0 + pitch * i + k.barWidth);
            MarkStrip(k, a - half, a + half, (in _) => bar);
        }
        if (k.stopLineDepth <= 0f) return;

        float line = style.outerLineWidth / 2f + LineClear, centre = style.centerLineWidth / 2f + LineClear;
        float near = half + k.stopLineBack, far = near + k.stopLineDepth;
        // Traffic keeps left, so those driving onward stop before the crossing on the left, and
        // those coming the other way stop beyond it on the right.
        MarkStrip(k, a - far, a - near, (in s) => new Vector2(OuterX(s, Sides.Left) + line, -centre));
        MarkStrip(k, a + near, a + far, (in s) => new Vector2(centre, OuterX(s, Sides.Right) - line));
    }

    void Belt(MarkSpan mark, float a0, float a1)
    {
        RoadMarkKind k = mark.kind;
        float lineOut = style.outerLineWidth / 2f + k.beltGap;
        // Belts have their own distance from crossings, cutAtCrossing to each side of the middle,
        // instead of the gaps used for lines.
        List<Vector2> gaps = [.. Marks.Where(other => other.kind?.shape == RoadMarkShape.Crossing)
            .Select(crossing => Band(NearAlong(crossing.along), 2f * k.cutAtCrossing))];
        foreach (int side in Sides.Both)
        {
            // Side 0 never equals the negated side, so such a belt is painted along both edges.
            if (mark.side == -side) continue;
            JunctionSpans.LinePieces(side, MathF.Max(sectorStart, a0), MathF.Min(a1, sectorEnd), Pieces);
            Cut(Pieces, gaps, 0f);
            foreach (Vector2 piece in Pieces.Where(piece => piece.Y - piece.X >= 0.05f))
            {
                MarkStrip(k, piece.X, piece.Y, (in s) => side < 0
                    ? new Vector2(k.beltEdgeInset - s.left, OuterX(s, side) - lineOut)
                    : new Vector2(OuterX(s, side) + lineOut, s.right - k.beltEdgeInset));
            }
        }
    }

    /// <summary>Traffic keeps left: whoever drives on the right side reads it the other way.</summary>
    void Symbol(RoadMarkKind k, float a, int side)
    {
        MainFrame();
        // Turning both axes rotates the glyph by half a turn; turning one alone would mirror it.
        float facing = side > 0 ? -1f : 1f;
        // Halfway between the centre line's rim and the edge line: with these at 0.1 and 3.2 the
        // symbol is centred on 1.65.
        GlyphRow(k, a, side == 0 ? 0f : (OuterX(At(a), side) + side * style.centerLineWidth / 2f) / 2f, facing, facing, 1f);
    }

    /// <summary>The first glyph lies farthest from the driver, who reads downwards.</summary>
    void GlyphRow(RoadMarkKind k, float anchor, float xc, float right, float dir, float scale)
    {
        foreach (RoadGlyph glyph in (k.glyphs ?? []).Select(id => style.glyphSet?.Find(id)))
        {
            StrokeGlyph(k, glyph, anchor, xc, right, dir, scale, MarkSlot(k));
            // Moves towards the driver by the glyph's length and the gap. A glyph that is not
            // found paints nothing but still takes up a length of 1.
            anchor -= dir * scale * (k.glyphAdvance * (glyph?.Length ?? 1f) + k.glyphGap);
        }
    }

    void StrokeGlyph(RoadMarkKind k, RoadGlyph glyph, float anchor, float xc, float right, float dir, float scale, Slot slot)
    {
        foreach (RoadStroke stroke in (glyph?.strokes ?? []).Where(stroke => stroke?.points is { Length: >= 2 }))
        {
            LayStroke(k, glyph, stroke);
            for (int i = 0; i < StrokePoints.Count; i++)
            {
                Vector2 offset = StrokeOffset(k, i), middle = StrokePoints[i] - glyph.origin;
                foreach (Vector2 p in (ReadOnlySpan<Vector2>)[middle + offset, middle - offset])
                {
                    // Stretch lengthens the glyph along the road only, and with it the width of
                    // strokes that run across.
                    float along = anchor + p.Y * dir * k.stretch * scale;
                    Vector3 point = FramePoint(along, xc + p.X * scale * right, out Vector3 normal, out float wear);
                    PaintVertex(point, normal, new Vector2(HardAxis), slot, k.wear * wear, 1f);
                }
                if (i > 0) JoinLastPairs();
            }
        }
    }

    /// <summary>In short steps, so that a stroke follows the road's surface.</summary>
    void LayStroke(RoadMarkKind k, RoadGlyph glyph, RoadStroke stroke)
    {
        StrokePoints.Clear();
        foreach (Vector2 p in stroke.points)
        {
            Vector2 q = k.unitBox ? (p - new Vector2(0.5f)) * k.size : p;
            // Stretches the glyph by its own length about its origin, which stays in place.
            q.Y = glyph.origin.Y + glyph.Length * (q.Y - glyph.origin.Y);
            Vector2 previous = StrokePoints.Count > 0 ? StrokePoints[^1] : q;
            // A length of 1 with steps of 0.3 gives 4 pieces of 0.25. The first point is its own
            // predecessor, so it gets no steps.
            int steps = Maths.CeilToInt(Vector2.Distance(previous, q) / MathF.Max(k.strokeStep, 0.01f) - 0.001f);
            for (int step = 1; step < steps; step++) StrokePoints.Add(Vector2.Lerp(previous, q, (float)step / steps));
            StrokePoints.Add(q);
        }
    }

    /// <summary>From a point of the stroke to its rim, mitred at the joints.</summary>
    Vector2 StrokeOffset(RoadMarkKind k, int i)
    {
        int last = StrokePoints.Count - 1;
        // A stroke that ends where it began takes its neighbours from across the joint, so both
        // ends get the same mitre.
        bool closed = last > 1 && Vector2.Distance(StrokePoints[0], StrokePoints[last]) < 0.001f;
        int before = i > 0 ? i - 1 : closed ? last - 1 : i, after = i < last ? i + 1 : closed ? 1 : i;
        Vector2 into = (StrokePoints[i] - StrokePoints[before]).NormalizedOr(Vector2.Zero);
        Vector2 onward = (StrokePoints[after] - StrokePoints[i]).NormalizedOr(Vector2.Zero);
        Vector2 tangent = before == i ? onward : into, mean = (into + onward).NormalizedOr(tangent);
        // Dividing by the cosine of half the turn keeps the stroke's width through a bend: at 90
        // degrees a half width of 0.05 becomes 0.071. The floor limits the spike at sharp turns.
        return new Vector2(-mean.Y, mean.X) * (k.stroke / 2f / MathF.Max(k.mitreFloor, Vector2.Dot(tangent, mean)));
    }

    /// <summary>Paints the quad between the last two pairs of vertices.</summary>
    void JoinLastPairs()
    {
        // Expects the last four vertices to be two pairs, each with its rims in the same order;
        // otherwise the quad crosses itself.
        int v = builder.VertexCount - 4;
        PaintTri(v, v + 2, v + 3);
        PaintTri(v, v + 3, v + 1);
    }

    void PaintTri(int a, int b, int c) => builder.AddTriangleFacing(a, b, c, builder.Normals[a], PaintSubMesh);
}
