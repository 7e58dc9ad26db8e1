using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Builds what the road passes through, over and under: tunnels, bridges and galleries. Every sector near a structure builds the
/// whole of it and keeps the triangles that lie in its own stretch of road, so that a structure over a seam has neither gap nor double.
/// </summary>
public sealed partial class StructureMesher
{
    public const int SubCount = 11, BuildVersion = 2;

    /// <summary>Metres of road that are looked at beyond a structure's ends.</summary>
    const float Margin = 25f;

    /// <summary>The submeshes; the structure style's materials and the level renderer go by this order.</summary>
    public enum Sub
    {
        Lining, Portal, Bridge, Gallery, TunnelLampBody, TunnelLampLens, GalleryLampLens, Pool, Glow, Shade, NightGlow,
    }

    readonly LevelGeometry g;
    readonly RoadSurfaceContext ctx;
    readonly StructureStyle style;
    readonly EdgeStyle edges;
    readonly float sectorStart, sectorEnd;

    StructureMesher(LevelGeometry g, RoadSurfaceContext ctx, StructureStyle style, EdgeStyle edges, float start, float end)
    {
        this.g = g;
        this.ctx = ctx;
        this.style = style;
        this.edges = edges;
        sectorStart = start;
        sectorEnd = end;
    }

    /// <summary>Refills the mesh with a sector's share of the structures.</summary>
    public static void Build(
        LevelGeometry g, RoadSurfaceContext ctx, StructureStyle structureStyle, EdgeStyle edgeStyle, SectorBuild sb, Mesh mesh)
    {
        var mesher = new StructureMesher(g, ctx, structureStyle, edgeStyle, sb.alongStart, sb.alongEnd);
        mesher.kept.Indices(SubCount - 1);
        foreach (StructureSpans.Span raw in StructureSpans.All)
        {
            if (structureStyle == null || edgeStyle == null || !mesher.Overlaps(raw, out var span) || !mesher.GatherAround(span)) continue;
            mesher.Begin();
            if (span.kind == StructureKind.Tunnel) mesher.BuildTunnel(span);
            else if (span.kind == StructureKind.Bridge) mesher.BuildBridge(span);
            else new Gallery(mesher, span).Build();
            mesher.Keep();
        }
        mesher.kept.WriteTo(mesh);
    }

    /// <summary>0 without a structure style.</summary>
    public static uint StyleHash(StructureStyle style, EdgeStyle edges)
    {
        if (style == null) return 0;
        uint h = Style(style) ^ unchecked(BuildVersion * VersionSpread);
        if (edges != null)
        {
            MixF(ref h, edges.gutterSetback, edges.gutterWidth, edges.curbWidth, edges.curbHeight, edges.openPad, edges.supportHeight,
                edges.wallHeight, edges.wallBatter, edges.wallCap, edges.wallFootSetback);
        }
        return h;
    }

    public static uint InputHash(LevelGeometry g, RoadSurfaceContext ctx, StructureStyle style, EdgeStyle edges, SectorBuild sb, uint styleHash)
    {
        uint h = styleHash ^ Basis;
        MixF(ref h, sb.alongStart, sb.alongEnd);
        if (style == null || edges == null) return h;

        var mesher = new StructureMesher(g, ctx, style, edges, sb.alongStart, sb.alongEnd);
        foreach (StructureSpans.Span raw in StructureSpans.All)
        {
            if (!mesher.Overlaps(raw, out var span)) continue;
            MixF(ref h, span.start, span.end, span.girderDepth, span.depth);
            foreach (int part in (ReadOnlySpan<int>)[(int)span.kind + 7, span.side + 2, span.piers, span.nameplate, span.lamps, (int)span.nameHash])
                MixU(ref h, part);
            if (!mesher.GatherAround(span)) continue;
            foreach (var s in mesher.stations)
            {
                MixF(ref h, s.center);
                MixF(ref h, s.along, s.forward.X, s.forward.Z, s.across.Y, s.wl, s.wr, s.wallL, s.wallR, s.dropL, s.dropR,
                    s.edgeL, s.edgeR, s.ribL, s.ribR);
            }
        }
        return h;
    }

    /// <summary>How high a tunnel's arch stands over a road of these half widths, leaving banking aside.</summary>
    public static float InnerCrown(StructureStyle style, EdgeStyle edges, float widthLeft, float widthRight) =>
        style.wallHeight + ((widthLeft + widthRight) / 2f + (edges?.GutterRun ?? 0f)) * style.archRise;

    /// <summary>Whether a structure comes near the sector, and its copy on the sector's lap.</summary>
    bool Overlaps(in StructureSpans.Span raw, out StructureSpans.Span span)
    {
        var (start, end) = Laps.Beside(raw.start, raw.end, sectorStart, sectorEnd, StructureSpans.Lap);
        span = raw with { start = start, end = end };
        float reach = style.portalDepth + Margin;
        return sectorStart <= end + reach && sectorEnd >= start - reach;
    }

    bool GatherAround(in StructureSpans.Span span) =>
        Gather(span.OuterStart(style.portalDepth) - Margin, span.OuterEnd(style.portalDepth) + Margin);
}
