/*
 * Folds the inputs of a sector's ground into one number, so that equal inputs give equal numbers.
 * StyleHash covers what the whole level shares, and InputHash continues from it with the sector's
 * range and, through MixInputs, its stations, water, planners, structures, sculpts and other
 * roads. The order of mixing is part of the result. Whatever shapes the ground has to be mixed in
 * here, or a change to it leaves the number as it was.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

// Everything that a sector's ground depends on, folded into one number.
public sealed partial class TerrainMesher
{
    const float PlannerHashReach = 30f, CornerHashReach = 34f, BedHashMargin = 16f;
    const float TunnelHashStep = 10f;

    /// <summary>0 when the level has no terrain style.</summary>
    public static uint StyleHash(LevelData data)
    {
        if (data.terrainStyle == null) return 0;

        uint h = Basis ^ BuildVersion;
        MixU(ref h, Style(data.terrainStyle));
        MixU(ref h, Style(data.edgeStyle));
        MixU(ref h, Style(data.structureStyle));
        // A missing road style is mixed as -1.
        MixF(ref h, data.roadStyle?.lipRun ?? -1, data.roadStyle?.lipDepth ?? -1, data.settings.wallGap, data.settings.ribbonLayers);
        return h;
    }

    public static uint InputHash(LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector, SectorBuild sb, uint styleHash)
    {
        uint h = styleHash ^ Basis;
        MixF(ref h, sb.alongStart, sb.alongEnd);
        // Without a frame the number rests on the styles and the sector's range alone.
        BeginFrame(g, ctx, data, sector)?.MixInputs(ref h);
        return h;
    }

    void MixInputs(ref uint h)
    {
        foreach (var station in stations) MixStation(ref h, station);

        var (min, max, band) = PlanBox(run.OwnFirst, run.OwnLast);
        WaterSpans.Mix(ref h, min - new Vector2(band), max + new Vector2(band));
        // BuildLakes compares a body's kind with this count, so it decides which lakes get a
        // surface.
        MixU(ref h, WaterSpans.Kinds);
        run.MixCorners(ref h, CornerHashReach);
        MixPlanners(ref h);
        foreach (var zone in Zones(SectorMiddle))
        {
            // For a run from 100 to 200 a zone from 210 to 230 still counts, since the reach is
            // 34.
            if (zone.End >= run.Start - CornerHashReach && zone.Start <= run.End + CornerHashReach) MixStructure(ref h, zone);
        }
        foreach (var sculpt in Sculpts)
        {
            float along = Near(sculpt.along, SectorMiddle);
            // The radius counts too: with a run that ends at 200, a handle of radius 5 is mixed at
            // 205 but not at 207.
            if (along + sculpt.radius < run.Start - 1 || along - sculpt.radius > run.End + 1) continue;
            MixF(ref h, sculpt.index, sculpt.along, sculpt.side, sculpt.lateral, sculpt.height, sculpt.radius, sculpt.hardness);
        }
        // Matches the search of FindNeighbours at the widest ground, plus half the box's diagonal
        // to get from its middle to its corners. With joined slopes and a band of 30 that is 39 *
        // 4 = 156 plus the half diagonal.
        MixOtherRoads(ref h, (min + max) / 2, (band + JoinSnap) * NeighbourReach + Vector2.Distance(min, max) / 2);
    }

    void MixStation(ref uint h, in Station s)
    {
        MixF(ref h, s.along);
        MixShape(ref h, s);
        MixF(ref h, s.kindL, s.kindR, s.groundL, s.groundR, s.riseL, s.riseR, s.wallL, s.wallR, s.dropL, s.dropR, s.shrinkL, s.shrinkR);
        foreach (int side in Sides.Both)
        {
            MixFace(ref h, s, side);
            if (s.Shrink(side) > 0) MixF(ref h, ViewWeightVersion, ViewFactorAt(s.along, side));
        }
    }

    static void MixShape(ref uint h, in Station s)
    {
        MixF(ref h, s.center);
        MixF(ref h, s.across);
        MixF(ref h, s.forward.X, s.forward.Z, s.wl, s.wr, s.edgeL, s.edgeR, s.flatL, s.flatR);
    }

    void MixFace(ref uint h, in Station s, int side)
    {
        int treatment = CuttingFace.Treatment(faces, s.Face(side));
        // Mixes what the treatment does rather than its index, so reordering the faces alone
        // changes nothing here.
        MixF(ref h, CuttingFace.Covers(faces, treatment) ? 1 : 2, CuttingFace.RunShare(faces, treatment), s.FaceHeight(side));
    }

    void MixPlanners(ref uint h)
    {
        bool anyView = viewFL != null || viewFR != null;
        StructureSpans.Mix(ref h, run.Start, run.End, PlannerHashReach);
        JunctionSpans.Mix(ref h, run.Start, run.End, PlannerHashReach);
        // View windows wait for pads to end, so with views pads matter from farther away.
        PadSpans.Mix(ref h, run.Start, run.End, PlannerHashReach + (anyView ? ViewReach(look) : 0));
        MixBeds(ref h);
        FrontageSpans.MixGutters(ref h, run.Start, run.End, PlannerHashReach);
        MixF(ref h, geo.Settings.minRibbonBand);
    }

    void MixBeds(ref uint h)
    {
        uint before = h;
        StripSpans.Mix(ref h, run.Start, run.End, BedHashMargin, bedsOnly: true);
        // An unchanged number means that no bed was mixed in, and then the batters do not matter.
        if (h == before || stripStyle == null) return;
        foreach (var kind in stripStyle.kinds) MixF(ref h, kind.batter);
    }

    void MixStructure(ref uint h, in StructureZone zone)
    {
        var span = zone.Span;
        MixF(ref h, span.depth, span.riverBed, span.riverBank, span.riverDepth, span.riverWater, span.riverAngle, span.riverOffset);
        MixShape(ref h, Probe(zone.Start));
        MixShape(ref h, Probe(zone.End));
        if (!zone.IsTunnel) MixShape(ref h, Probe(Crossing(span)));
        // A tunnel from 100 to 125 is probed at 100, 110 and 120, besides its two ends, so a bend
        // in the middle is noticed as well.
        for (float along = zone.Start; zone.IsTunnel && along <= zone.End; along += TunnelHashStep) MixShape(ref h, Probe(along));
    }

    /// <summary>Other stretches of road push the ground down and end it at the line between them.</summary>
    void MixOtherRoads(ref uint h, Vector2 centre, float radius)
    {
        nearby.Clear();
        geo.SamplesNear(centre, radius, nearby);
        // Sorted, so that the order in which the search returns samples cannot change the number.
        foreach (var sample in nearby.Order().Select(i => geo.Sample(i)))
        {
            MixF(ref h, sample.position);
            MixF(ref h, sample.widthLeft, sample.widthRight, sample.bank, sample.forward.X, sample.forward.Z);
        }
    }
}
