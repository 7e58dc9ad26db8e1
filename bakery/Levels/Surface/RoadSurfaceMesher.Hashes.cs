/*
 * Boils a sector's inputs down to one number, so that two builds can be compared without meshing.
 * InputHash starts from the style's hash, then mixes in the stations, marks, stop text, corners,
 * structures and junctions near the sector. An input that is not mixed in can change without
 * changing the hash, so whatever Build newly reads must be added here. The reach methods decide
 * how far outside the sector something still counts, and must grow with the markings they cover.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

public sealed partial class RoadSurfaceMesher
{
    const float GutterReach = 12f;

    /// <summary>Mark kinds and glyphs are left out: they count only in the sectors that paint them.</summary>
    public static uint StyleHash(RoadStyle s, EdgeStyle e)
    {
        if (s == null) return 0;
        // The version takes part so that raising it changes the hash of every style; the product
        // may overflow and wrap.
        uint h = Style(s, nameof(s.markKinds), nameof(s.glyphSet)) ^ unchecked(BuildVersion * VersionSpread);
        if (e == null) return h;
        MixF(ref h, e.railPad, e.openPad, e.gutterSetback, e.transition, e.cornerRailLeadIn, e.cornerRailLeadOut);
        MixF(ref h, e.cornerRailTunnelClear, e.cornerRailGalleryClear);
        return h;
    }

    /// <summary>A hash of everything that <see cref="Build"/> reads for a sector.</summary>
    public static uint InputHash(LevelGeometry g, RoadSurfaceContext context, RoadStyle roadStyle, int sector, SectorBuild sb,
        uint styleHash)
    {
        uint h = styleHash ^ Basis;
        FrontageSpans.MixGutters(ref h, sb.alongStart, sb.alongEnd, GutterReach);
        MixF(ref h, sb.alongStart, sb.alongEnd, g.Settings.skirtDepth);
        // Without two samples, a style and a context built for this very geometry there are no
        // stations to read, so the hash ends with what is known so far.
        if (g.SampleCount < 2 || context.along.Length != g.SampleCount || roadStyle == null) return h;

        // Goes through a mesher so that the stations hashed come from the same code as those
        // meshed.
        var mesher = new RoadSurfaceMesher(g, context, roadStyle, sector);
        foreach (Station station in mesher.Stations) MixStation(ref h, station);
        mesher.MixMarks(ref h);
        mesher.MixStopText(ref h);
        mesher.MixCorners(ref h);
        StructureSpans.Mix(ref h, sb.alongStart, sb.alongEnd, Reach);
        JunctionSpans.Mix(ref h, sb.alongStart, sb.alongEnd, Reach);
        return h;
    }

    static void MixStation(ref uint h, in Station s)
    {
        MixF(ref h, s.along);
        MixF(ref h, s.center);
        MixF(ref h, s.across);
        MixF(ref h, s.left, s.right, s.laneL, s.laneR, s.wear, s.patches);
        MixU(ref h, s.centerLine);
        MixU(ref h, s.kindL);
        MixU(ref h, s.kindR);
        MixF(ref h, s.apronL, s.apronR);
    }

    void MixMarks(ref uint h)
    {
        foreach (MarkSpan mark in Marks)
        {
            // The end is measured from the shifted start, so both stay on one lap; a mark whose
            // end lies before its start counts as a point.
            float start = NearAlong(mark.along), end = start + MathF.Max(0f, mark.end - mark.along);
            float reach = mark.kind == null ? 0f : MarkReach(mark.kind) + Reach;
            if (mark.kind == null || end < sectorStart - reach || start > sectorEnd + reach) continue;
            MixU(ref h, mark.kindHash);
            MixU(ref h, mark.side + 2);
            MixF(ref h, mark.along, mark.end);
        }
    }

    /// <summary>A kind of mark together with the glyphs that it names.</summary>
    public static uint KindHash(RoadMarkKind k, RoadGlyphSet set) =>
        k == null ? 0 : (k.glyphs ?? []).Aggregate(Style(k), (h, id) => h * 31 ^ Style(set?.Find(id)));

    /// <summary>
    /// How far a mark may stretch beyond its recorded place. A default crossing gives 2 + 2 + 0.45
    /// + 6 = 10.45 metres, and a default symbol 3.5.
    /// </summary>
    static float MarkReach(RoadMarkKind k) => k.shape switch
    {
        RoadMarkShape.Crossing => k.length / 2f + k.stopLineBack + k.stopLineDepth + MathF.Max(6f, MathF.Max(k.cutLines, k.cutAids) + 3f),
        RoadMarkShape.Symbol => k.size.Y / 2f + 1f,
        _ => 1f,
    };

    void MixStopText(ref uint h)
    {
        // The style hash leaves glyphs out, so the text's kind is mixed in here, once, and only if
        // one of the sector's own side roads has room for it.
        if (OwnSideRoads.Any(j => style.StopLayout(j, out _, out _) == RoadStyle.StopLineAndText))
            MixU(ref h, KindHash(style.Kind(style.sideStopText), style.glyphSet));
    }

    void MixCorners(ref uint h)
    {
        float reach = CornerReach() + Reach + 1f, middle = (sectorStart + sectorEnd) / 2f, half = (sectorEnd - sectorStart) / 2f;
        foreach (RoadCorner corner in ctx.corners)
        {
            // Distances are taken from the sector's middle, less half its length, so that Delta
            // can go the short way round a loop. A sector from 100 to 200 is 100 metres from an
            // entry at 300.
            if (ctx.Delta(middle, corner.entry) - half > reach || ctx.Delta(corner.exit, middle) - half > reach) continue;
            MixF(ref h, corner.entry, corner.exit, corner.severity, corner.approachGrade);
            foreach (int value in (ReadOnlySpan<int>)[corner.turn + 2, corner.antiSkid, corner.decelBars, corner.guides, corner.dots])
                MixU(ref h, value);
        }
    }

    /// <summary>How far from a corner its markings may lie.</summary>
    float CornerReach()
    {
        // Distance of the farthest bar, by default 8 + 14 + 3.6 + 0.22 = 25.82 metres.
        float bars = style.decelStartOffset + Math.Max(style.decelMaxGroups - 1, 0) * style.decelGroupSpacing
            + Math.Max(style.decelBarsPerGroup - 1, 0) * style.decelBarSpacing + style.decelBarLength;
        // Markings start from the corner independently, so the longest one counts, not their sum:
        // by default the dot zone, 6 + 60 = 66 metres.
        return style.centerCornerBlend + MathF.Max(MathF.Max(style.antiSkidLeadInDescent, style.dotZone),
            MathF.Max(bars, style.antiSkidTrail));
    }
}
