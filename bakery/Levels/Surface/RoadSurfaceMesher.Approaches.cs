/*
 * Paints the bars and dots that lead up to each corner, lane by lane. Both builders walk the
 * context's corners, turn a distance in metres before the corner into a place along the road
 * through Before, and drop places that the sector does not own or that a crossing keeps clear.
 * Dots begin where the bars end, by way of the style's DotStart, so a change to the bar layout
 * moves them too. The context's corners must be found before either builder runs.
 */
namespace Vantor.Bakery.Levels;

// What announces a corner: bars across the lane, and before them two rows of dots that narrow it.
// Traffic keeps left, so the left lane leads to a corner's entry and the right lane to its exit.
public sealed partial class RoadSurfaceMesher
{
    const float DecelWear = 0.3f, DotFadeIn = 2f, DotFadeOut = 3f;

    ReadOnlySpan<int> MarkedLanes => style.oncomingMarkings ? Sides.Both : Sides.Both[..1];

    /// <summary>
    /// The left lane counts back from the entry and the right lane on from the exit: with a corner
    /// from 100 to 140, 8 metres before it is 92 on the left and 148 on the right.
    /// </summary>
    float Before(in RoadCorner c, int lane, float metres) => NearAlong(lane < 0 ? c.entry : c.exit) + lane * metres;

    void BuildDecelBars()
    {
        foreach (RoadCorner c in ctx.corners.Where(c => style.DecelBarsOn(c)))
        {
            foreach (int lane in MarkedLanes)
            {
                for (int bar = 0; bar < style.DecelGroups(c) * style.decelBarsPerGroup; bar++)
                {
                    // With the default sizes bar 4 is the second of the second group: 8 + 14 + 1.8
                    // = 23.8 metres before the corner. Zero bars a group never gets here, so
                    // nothing is divided by zero.
                    var (group, inGroup) = Math.DivRem(bar, style.decelBarsPerGroup);
                    float metres = style.decelStartOffset + style.decelGroupSpacing * group + style.decelBarSpacing * inGroup;
                    DecelBar(Before(c, lane, metres), lane);
                }
            }
        }
    }

    void DecelBar(float centre, int lane)
    {
        float half = style.decelBarLength / 2f, padding = style.decelLanePadding;
        if (!Owns(centre) || InCrossingClear(centre - half, centre + half)) return;
        // The smaller x comes first in either lane, and the padding holds the bar off both the
        // centre and the outer line.
        Lateral across = (in s) =>
            lane < 0 ? new Vector2(OuterX(s, lane) + padding, -padding) : new Vector2(padding, OuterX(s, lane) - padding);
        // The strip is twice as long as the bar; the bar's true centre and half length go along
        // with it.
        Strip(Paint, centre - 2f * half, centre + 2f * half, across, softAcross: false, centre, half, Slot.DecelBar, DecelWear);
    }

    void BuildApproachDots()
    {
        foreach (RoadCorner c in ctx.corners.Where(c => style.DotsOn(c)))
        {
            foreach (int lane in MarkedLanes) DotRows(c, lane);
        }
    }

    void DotRows(in RoadCorner c, int lane)
    {
        // The floor on the pitch keeps the loop below from running forever when length and gap are
        // both zero.
        float pitch = MathF.Max(style.dotLength + style.dotGap, 0.1f), half = style.dotLength / 2f, start = style.DotStart(c);
        float inner = style.centerLineWidth / 2f, outer = style.baseHalfWidth - style.outerLineInset - style.outerLineWidth / 2f;
        for (int k = Maths.FloorToInt(start / pitch); k * pitch <= style.dotZone; k++)
        {
            float metres = k * pitch, at = Before(c, lane, metres);
            float alpha = Maths.SmoothStep((style.dotZone - metres) / DotFadeOut) * Maths.SmoothStep((metres - start) / DotFadeIn);
            // A mask of 0.5 is reached half a blend length outside a corner, so with the default 6
            // metres dots stop 3 metres short of any corner, not just their own.
            if (alpha <= 0.01f || !Owns(at) || ctx.CornerMask(at, style.centerCornerBlend) >= 0.5f) continue;
            if (!OwnsApproach(c, at, lane) || InCrossingClear(at - half, at + half)) continue;

            // Nearness is 0 at the far end of the zone and 1 where the dots stop. By default the
            // inset grows from 0.49 to 0.735, which narrows the space between the rows from 1.67
            // to 1.18 metres.
            float nearness = 1f - Maths.Clamp01((metres - start) / MathF.Max(style.dotZone - start, 1f));
            float inset = style.dotInset + style.dotConvergence * nearness;
            Dot(at, half, lane * (inner + inset), style.dotWidth / 2f, alpha);
            Dot(at, half, lane * (outer - inset), style.dotWidth / 2f, alpha);
        }
    }

    /// <summary>A place announces only the next corner that its lane comes to.</summary>
    bool OwnsApproach(RoadCorner c, float d, int lane)
    {
        float Ahead(RoadCorner corner) => lane < 0 ? ctx.Delta(d, corner.entry) : ctx.Delta(corner.exit, d);
        // Corners are told apart by their entry. With entries at 70 and 90, a left-lane dot at 50
        // is dropped for the corner at 90, because the one at 70 comes first.
        return !ctx.corners.Exists(other => other.entry != c.entry && Ahead(other) > 0f && Ahead(other) < Ahead(c));
    }

    void Dot(float d, float half, float x, float w, float alpha)
    {
        foreach (int end in Sides.Both)
        {
            Station s = At(d + end * 2f * half);
            foreach (var (across, profile) in SoftRow(Band(x, 2f * w)))
                PaintVertex(Surface(s, across), s.normal, new Vector2(profile, Sides.Index(end)), Slot.ApproachDot, s.wear, alpha);
        }
        JoinLastPairs();
    }
}
