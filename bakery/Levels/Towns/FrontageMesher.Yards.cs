/*
 * Fills the ground from the paving's end to the plot's back with a grid of jittered quads.
 * BuildYards picks a column count for each row and computes all corners before any cell, so that
 * neighbouring cells share them and jitter opens no gaps. YardCell then drops a cell if WhyLeftOut
 * finds a reason, and otherwise hands it to AddCell and counts it. It needs the edges that Slice
 * gathered for the current front.
 */
namespace Vantor.Bakery.Levels;

// The yards between the paving and the back of the plots: a jittered grid of cells that frays at its far edge.
public sealed partial class FrontageMesher
{
    /// <summary>
    /// Two neighbours that move towards each other close at most 0.6 of their spacing, so they
    /// can't swap places.
    /// </summary>
    const float MostJitterShare = 0.3f;

    /// <param name="ok">The ground there is not far below the pad.</param>
    /// <param name="road">It lies in the mouth of a side road.</param>
    readonly record struct Corner(Vector3 p, bool ok, bool road);

    /// <summary>
    /// Mixes the four numbers into 24 bits and divides by 2^24, so the result is at least 0 and
    /// below 1. Equal arguments give equal values, which keeps a rebuilt yard the same.
    /// </summary>
    public static float Hash(uint sector, int i, int j, uint channel)
    {
        uint h = sector * 73856093 ^ (uint)i * 19349663 ^ (uint)j * 83492791 ^ channel * 0x9E3779B1;
        h = (h ^ h >> 13) * 0x5BD1E995;
        return (h & 0xFFFFFF ^ h >> 15) / 16777216f;
    }

    /// <summary>
    /// The upper limit is never below pavedEnd, because Math.Clamp throws when its limits are
    /// reversed.
    /// </summary>
    float YardFrom(in Edge e) =>
        MouthStart(e, out float from, out _) ? Math.Clamp(from, f.pavedEnd, MathF.Max(e.back, f.pavedEnd)) : f.pavedEnd;

    void BuildYards(float a0, float a1, uint salt)
    {
        if (PavedThrough) return;
        float cell = MathF.Max(style.cell, 0.5f);
        // The small deduction keeps rounding from adding a row: 10.002 m at 2.5 m stays at 4.
        int rows = Math.Max(1, Maths.CeilToInt((a1 - a0) / cell - 0.001f));
        float rowStep = (a1 - a0) / rows;
        // A depth under 0.25 m counts as no yard, and any other gets at least one column. At a
        // cell of 2.5 m, 6 m gives 2 columns and 0.3 m gives 1.
        int[] gridCols = [.. Enumerable.Range(0, rows + 1).Select(r => At(a0 + r * rowStep)).Select(e => e.back - YardFrom(e))
            .Select(depth => depth < 0.25f ? 0 : Math.Max(1, (int)MathF.Round(depth / cell)))];
        int most = gridCols.Max();
        if (most == 0) return;

        Last.firstYardVertex = builder.VertexCount;
        Corner[][] grid = [.. gridCols.Select((_, r) => Enumerable.Range(0, most + 1).Select(c => YardCorner(r, c)).ToArray())];
        for (int r = 0; r < rows; r++)
        {
            // The longer row sets the count. The shorter one's surplus corners stay on its back
            // line, so the cells between them narrow towards it.
            int cols = Math.Max(gridCols[r], gridCols[r + 1]);
            float depth = At(a0 + (r + 0.5f) * rowStep).back - f.pavedEnd;
            for (int c = 0; c < cols; c++)
                YardCell([grid[r][c], grid[r + 1][c], grid[r + 1][c + 1], grid[r][c + 1]], depth * (1f - (c + 0.5f) / cols));
        }

        Corner YardCorner(int r, int c)
        {
            // The first and last row stay put, on a0 and a1. Elsewhere a spacing of 2.5 m and a
            // jitter of 0.6 move a corner by up to 0.6 m, and a spacing of 1 m by up to 0.3 m.
            float Jitter(uint channel, float spacing) =>
                r == 0 || r == rows ? 0f : (Hash(salt, r, c, channel) - 0.5f) * 2f * MathF.Min(style.jitter, spacing * MostJitterShare);

            Edge e = At(a0 + r * rowStep + Jitter(1, rowStep));
            int cols = Math.Max(gridCols[r], 1);
            float start = YardFrom(e), spacing = MathF.Max(e.back - start, 0f) / cols;
            return CornerAt(e, start + spacing * Math.Min(c, cols) + (c > 0 && c < gridCols[r] ? Jitter(2, spacing) : 0f));
        }
    }

    Corner CornerAt(in Edge e, float lateral)
    {
        PadSpans.Pad pad = PadSpans.All[f.pad];
        if (!ground.ProbeExact(e.along, f.side, e.width + lateral, out float y)) Last.probeMisses++;
        Vector3 point = ground.PlanPoint(e.along, f.side, e.width + lateral).WithY(y + style.lift);
        float lowest = (pad.level ? pad.levelY : e.point.Y) + pad.heightOffset - style.maxBelowPad;
        // The mouth is tested 2 cm further out, so that rounding doesn't decide for a corner that
        // YardFrom set on its border.
        return new Corner(point, y >= lowest, InMouth((point + e.outward * 0.02f).XZ));
    }

    void YardCell(Corner[] corners, float toBack)
    {
        Vector3[] points = Array.ConvertAll(corners, corner => corner.p);
        if (WhyLeftOut(corners, Middle(points), toBack) is { } reason)
        {
            Last.leftOut[(int)reason]++;
            return;
        }
        int surface = FrontageSpans.YardSurface(style, f, Middle(points));
        AddCell(points, surface);
        Last.yardCells++;
        if (surface >= 0 && surface < Last.surfaces.Length) Last.surfaces[surface]++;
    }

    /// <summary>
    /// The first reason found is the only one counted, so the order of the tests shapes the
    /// statistics.
    /// </summary>
    LeftOut? WhyLeftOut(Corner[] corners, Vector2 plan, float toBack)
    {
        if (corners.Any(corner => !corner.ok)) return LeftOut.OffPad;
        if (corners.Any(corner => corner.road) || InMouth(plan)) return LeftOut.Road;
        if (FrontageSpans.InsideAny(plan, style.lotGap) >= 0 || corners.Any(InFootprint)) return LeftOut.Footprint;
        if (corners.Max(corner => corner.p.Y) - corners.Min(corner => corner.p.Y) > style.maxCellStep) return LeftOut.Step;
        // Towards the back more noise values fall below the limit. With a band of 4 m it is 0.2 at
        // 4 m from the back, 0.575 at 1 m and nearly 0.7 at the back line.
        bool frayed = style.raggedBand > 0f && toBack < style.raggedBand
            && FrontageSpans.Noise(plan, 0.23f, f.id, 5f) < (1f - toBack / style.raggedBand) * 0.5f + 0.2f;
        return frayed ? LeftOut.Ragged : null;
    }

    static bool InFootprint(Corner corner) => FrontageSpans.InsideAny(corner.p.XZ, 0f) >= 0;
}
