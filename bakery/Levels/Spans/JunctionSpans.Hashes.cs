/*
 * Hashes junction data so that a changed side road, mouth or opening shows up as a changed input.
 * RibbonGapHash starts its own hash and selects side roads by plan distance from a sector's
 * samples. Mix continues the caller's hash and selects by distance along the road, clipping mouths
 * and openings to the range but folding side roads whole. A field that is not folded can change
 * without altering the result.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

public static partial class JunctionSpans
{
    /// <summary>A hash of the side roads that can cut one side of a sector's ribbons; 0 when there are none.</summary>
    public static uint RibbonGapHash(LevelGeometry g, int sector, int side)
    {
        uint h = 0;
        foreach (Span span in All)
        {
            // The path cannot stray further from its mouth than its length, so that plus
            // RibbonReach bounds the search.
            if (!span.IsSideRoadOn(side) || span.path == null || !Passes(g, sector, span.mouth.XZ, span.length + RibbonReach)) continue;
            // Seeding only at the first match keeps 0 for no side roads.
            if (h == 0) h = Basis;
            MixF(ref h, span.mouth.X, span.mouth.Z, span.forward.X, span.forward.Z, span.width, span.flareAhead, span.flareBehind,
                span.length);
            MixF(ref h, span.heading);
        }
        return h;
    }

    /// <summary>Folds the junctions and openings near a range into an input hash.</summary>
    public static void Mix(ref uint h, float a0, float a1, float reach)
    {
        float lo = a0 - reach, hi = a1 + reach;
        foreach (Span span in All)
        {
            float station = Near(span.station, (a0 + a1) / 2f), spill = span.margin + PushRamp;
            // The end moves with the station: if 995 becomes -5 on a lapped road, an end of 1003
            // becomes 3.
            if (span.kind == JunctionKind.Mouth) MixRange(ref h, station, span.end - span.station + station, lo, hi, 1, span.side + 2);
            else if (station + span.ahead + spill >= lo && station - span.behind - spill <= hi) MixSideRoad(ref h, span);
        }
        foreach (Opening opening in Openings)
        {
            var (start, end) = Laps.Beside(opening.start, opening.end, a0, a1, Lap);
            // With sides of -1 and 1 the tags are 6 and 8, distinct from a mouth's 1 and 3.
            MixRange(ref h, start, end, lo, hi, opening.side + 7);
        }
    }

    static bool Passes(LevelGeometry g, int sector, Vector2 point, float reach)
    {
        g.SectorSamples(sector, out int first, out int count);
        // Wrap lets a sector's samples run past the end of the list.
        return Enumerable.Range(first, count).Any(i => Vector2.Distance(g.Sample(g.Wrap(i)).Plan, point) < reach);
    }

    static void MixRange(ref uint h, float start, float end, float lo, float hi, params ReadOnlySpan<int> tags)
    {
        if (end < lo || start > hi) return;
        foreach (int tag in tags) MixU(ref h, tag);
        // Only the overlap is folded, so an end moving outside the range leaves the hash alone.
        MixF(ref h, MathF.Max(start, lo), MathF.Min(end, hi));
    }

    static void MixSideRoad(ref uint h, in Span span)
    {
        MixU(ref h, (int)span.kind + 1);
        MixU(ref h, span.side + 2);
        MixF(ref h, span.station, span.behind, span.ahead, span.margin);
        MixF(ref h, span.mouth);
        MixF(ref h, span.forward.X, span.forward.Z, span.width, span.grade, span.angle, span.flareAhead, span.flareBehind,
            span.barricadeGap);
        MixU(ref h, span.lanes);
        // stopMarking has two bits, so values 0 to 3 stay clear of centreLine; a barricade with
        // stopMarking 2 and centreLine 1 gives 1 + 8 + 16 = 25.
        MixU(ref h, (span.barricade ? 1 : 0) | (span.edgeLines ? 2 : 0) | span.stopMarking << 2 | span.centreLine << 4);
        MixU(ref h, span.nameHash);
        // MakePath fills path and heading together, so without a path there are no headings to
        // fold.
        if (span.path == null) return;
        MixU(ref h, span.path.Length);
        MixF(ref h, span.heading);
        MixF(ref h, span.length);
    }
}
