/*
 * Adds rails along cuttings on the outside of bends. AddCornerRails stretches each matching corner
 * by its lead-in and lead-out, and AddRailAlong clips that to a cutting. SplitByStructures then
 * leaves in the shared pieces list what tunnels and galleries don't take, to be read before the
 * next call refills it. Last, JoinTouching merges the new rails with those already in the list.
 */
namespace Vantor.Bakery.Levels;

// On the outside of a bend a rail stands in front of the wall or cutting.
public sealed partial class EdgeSpans
{
    const float ShortestRail = 0.05f, JoinGap = 0.01f;

    /// <summary>A part of a corner rail, with the kind of the structure that cut it off at each end, or -1.</summary>
    readonly record struct Piece(float start, float end, int before, int after);

    readonly List<Piece> pieces = new(4);

    void AddCornerRails(int side, float from, float to, RoadSurfaceContext ctx)
    {
        List<Span> rails = Of(Cat.Rail, side);
        int plainRails = rails.Count, laps = ctx.loop && ctx.total > 0f ? 1 : 0;
        float middle = (from + to) / 2f;
        foreach (RoadCorner corner in ctx.corners)
        {
            if (corner.turn != -side) continue;
            float length = style.cornerRailLeadIn + MathF.Max(0f, ctx.Delta(corner.entry, corner.exit)) + style.cornerRailLeadOut;
            for (int lap = -laps; lap <= laps; lap++)
            {
                // The corner is placed by its offset from the middle of the stretch, to share the
                // cuttings' run of distances; on a loop it is also tried one lap earlier and
                // later.
                float start = middle + ctx.Delta(middle, corner.entry) + lap * ctx.total - style.cornerRailLeadIn;
                foreach (Span cutting in Of(Cat.Cutting, side)) AddRailAlong(cutting, start, start + length, rails);
            }
        }
        // Without a new rail the list keeps its order and its spans.
        if (rails.Count > plainRails) JoinTouching(rails);
    }

    void AddRailAlong(Span cutting, float start, float end, List<Span> rails)
    {
        (start, end) = (MathF.Max(cutting.start, start), MathF.Min(cutting.end, end));
        if (end - start < ShortestRail) return;

        SplitByStructures(start, end);
        foreach (Piece piece in pieces)
        {
            // Only an end that meets the cutting's own end inherits its openness and neighbour.
            // One that stops partway borders on a wall, unless a structure cut it off.
            bool startsWithCutting = piece.start <= cutting.start + Tolerance, endsWithCutting = piece.end >= cutting.end - Tolerance;
            rails.Add(new Span
            {
                start = piece.start,
                end = piece.end,
                openStart = piece.before == (int)EdgeKind.Tunnel || (startsWithCutting && cutting.openStart),
                openEnd = piece.after == (int)EdgeKind.Tunnel || (endsWithCutting && cutting.openEnd),
                before = piece.before != NoKind ? piece.before : startsWithCutting ? cutting.before : (int)EdgeKind.Wall,
                after = piece.after != NoKind ? piece.after : endsWithCutting ? cutting.after : (int)EdgeKind.Wall,
            });
        }
    }

    void SplitByStructures(float start, float end)
    {
        pieces.Clear();
        pieces.Add(new Piece(start, end, NoKind, NoKind));
        foreach (StructureSpans.Span structure in StructureSpans.All)
        {
            if (structure.kind == StructureKind.Bridge) continue;
            bool tunnel = structure.kind == StructureKind.Tunnel;
            float clearance = tunnel ? StructureSpans.PortalDepth + style.cornerRailTunnelClear : style.cornerRailGalleryClear;
            var (from, to) = Laps.Beside(structure.start, structure.end, start, end, StructureSpans.Lap);
            CutPieces(from - clearance, to + clearance, (int)(tunnel ? EdgeKind.Tunnel : EdgeKind.Wall));
        }
    }

    void CutPieces(float from, float to, int kind)
    {
        // Backwards, since removing and appending then leave the places still to visit alone.
        // Cutting 20 to 30 out of a piece from 0 to 50 leaves 0 to 20 and 30 to 50; remainders
        // under ShortestRail are dropped.
        for (int i = pieces.Count - 1; i >= 0; i--)
        {
            Piece piece = pieces[i];
            if (to <= piece.start || from >= piece.end) continue;
            pieces.RemoveAt(i);
            if (from - piece.start >= ShortestRail) pieces.Add(piece with { end = from, after = kind });
            if (piece.end - to >= ShortestRail) pieces.Add(piece with { start = to, before = kind });
        }
    }

    // Front to back, so that a long rail swallows every short one inside it.
    static void JoinTouching(List<Span> rails)
    {
        rails.Sort((a, b) => a.start.CompareTo(b.start));
        for (int i = 1; i < rails.Count; i++)
        {
            Span earlier = rails[i - 1], later = rails[i];
            if (later.start > earlier.end + JoinGap) continue;
            // The joined rail keeps the start of the earlier one and takes its end from whichever
            // reaches further. Rails 0 to 10, 2 to 5 and 10.005 to 20 become one from 0 to 20.
            if (later.end > earlier.end) rails[i - 1] = earlier with { end = later.end, openEnd = later.openEnd, after = later.after };
            // Stepping back compares the next rail with the joined one.
            rails.RemoveAt(i--);
        }
    }
}
