/*
 * Lays the paved band of the current front as quads between neighbouring rows that run outward
 * from the road. BuildPaved takes stepped rows, MouthRows adds the ones that side roads need,
 * PavedRowAt finds where each begins and ends, and PavedCell emits the cells between two rows. It
 * reads f, sliceShift and the edges behind At, so Slice has to succeed for the front first.
 */
namespace Vantor.Bakery.Levels;

// The paved band behind the gutter.
public sealed partial class FrontageMesher
{
    const float NarrowestPaving = 0.05f, ClosestRows = 0.02f;

    /// <summary>From where to where a row is paved; beside a mouth it starts further out, at the mouth's own height.</summary>
    readonly record struct PavedRow(Edge Edge, float Near, float Far, float? FrontY)
    {
        public bool Empty => Far <= Near + NarrowestPaving;

        /// <summary>
        /// An inverted row collapses onto Near instead of running backwards. With Near 0.4, Far 2.4
        /// and 4 columns, column 1 lies at 0.9.
        /// </summary>
        public float Col(int c, int cols) => Near + (MathF.Max(Near, Far) - Near) * c / cols;
    }

    bool PavedThrough => f.pavedEnd >= float.MaxValue / 2f;

    void BuildPaved(float a0, float a1)
    {
        if (f.gutter >= f.pavedEnd || !FrontageSpans.Band(style, f, FrontageBandKind.Paved, out FrontageBand band)) return;
        PavedRow[] rows = [.. MouthRows(EdgeRows(a0, a1, style.pavedStep)).Select(PavedRowAt)];
        Last.firstPavedVertex = builder.VertexCount;
        foreach (var (a, b) in rows.Zip(rows.Skip(1)))
        {
            // An empty row beside a mouth ends the paving there. An empty row elsewhere still
            // pairs with a full one, so the band tapers off.
            if (a.Empty && (b.Empty || a.FrontY != null) || b.Empty && b.FrontY != null) continue;
            int cols = f.pavedColumns;
            float widest = MathF.Max(a.Far, b.Far) - MathF.Min(a.Near, b.Near);
            // Without a width of its own the band gains columns as it widens: 7 m at a cell of 2.5
            // m needs at least 3.
            if (PavedThrough) cols = Math.Max(cols, Maths.CeilToInt(widest / MathF.Max(style.cell, 0.5f)));
            for (int k = 0; k < cols; k++) PavedCell(a, b, k, cols, band);
        }
    }

    List<float> MouthRows(List<float> rows)
    {
        var (a0, a1) = (rows[0], rows[^1]);
        foreach (float row in FrontageSpans.Mouths.GetRange(f.firstMouth, f.mouthCount).SelectMany(mouth => mouth.rows))
        {
            // Mouth rows are kept in the front's distances, while a0 and a1 are the sector's.
            float along = row + sliceShift;
            if (along > a0 && along < a1 && !rows.Exists(other => MathF.Abs(other - along) < ClosestRows)) rows.Add(along);
        }
        rows.Sort();
        return rows;
    }

    PavedRow PavedRowAt(float along)
    {
        Edge e = At(along);
        float far = MathF.Min(f.pavedEnd, e.back);
        return MouthStart(e, out float from, out float y) ? new PavedRow(e, from, far, y) : new PavedRow(e, f.gutter, far, null);
    }

    void PavedCell(in PavedRow a, in PavedRow b, int k, int cols, in FrontageBand band)
    {
        Vector3[] corners = [PavedPoint(a, k, cols), PavedPoint(b, k, cols), PavedPoint(b, k + 1, cols), PavedPoint(a, k + 1, cols)];
        Vector2 plan = Middle(corners);
        if (InMouth(plan)) return;
        // A cell centred under a house is still built; PavedPoint lowers those of its corners that
        // lie inside a footprint.
        if (FrontageSpans.InsideAny(plan, 0f) >= 0) Last.underPlate++;
        else if (k == 0)
        {
            if (a.FrontY != null) Last.MeasureStarts.Add(corners[0]);
            if (b.FrontY != null) Last.MeasureStarts.Add(corners[1]);
        }
        AddCell(corners, FrontageSpans.PavedSurface(band, f, plan));
        Last.pavedCells++;
    }

    Vector3 PavedPoint(in PavedRow row, int c, int cols)
    {
        Edge e = row.Edge;
        float lateral = row.Col(c, cols);
        Vector3 point = c == 0 ? e.point + e.outward * lateral : ground.PlanPoint(e.along, f.side, e.width + lateral);
        // The first column meets a mouth at the mouth's height and a gutter at its lift. Only
        // without either does it go on to the ground probe.
        if (c == 0 && row.FrontY is { } frontY) return point.WithY(frontY);
        if (c == 0 && f.gutter > 0f) return point.WithY(e.point.Y + style.gutterLift);

        // Asked for each corner: cells that share one then meet there, and no ground shows between them.
        if (FrontageSpans.InsideAny(point.XZ, 0f) >= 0) return point.WithY(e.point.Y - style.underPlateDrop);

        ground.ProbeExact(e.along, f.side, e.width + lateral, out float y);
        return point.WithY(FrontageSpans.PavedY(lateral, row.Near, row.Far, row.FrontY ?? e.point.Y, y + style.lift, style.pavedDrop));
    }
}
