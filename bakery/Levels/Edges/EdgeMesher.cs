using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Builds what lines the road in one sector: guard rails, retaining walls, the support under the road's edge and gutters.
/// Each call works on an instance of its own, so sectors can be built side by side.
/// </summary>
public sealed partial class EdgeMesher
{
    public const int BuildVersion = 8;
    public const int SubCount = 15;

    const float Reach = 14f;            // of the stations beyond the sector
    const float RampStep = 0.5f;        // between cuts where a span grows or fades
    const float Hair = 0.001f;
    const float LeastPiece = 0.05f;
    const float CornerHashReach = 24f, PlannerHashReach = 20f;

    /// <summary>The submeshes of an edge mesh; the level renderer sorts them into its parts by these numbers.</summary>
    public enum Sub
    {
        Rail, Foot, DelineatorFace, Wall, StyleA, StyleB, StyleC, Support, Ivy, Damage, Gutter, Fence, FenceNet, FenceNetGalv, Barricade,
    }

    readonly EdgeStyle style;
    readonly RoadStyle road;
    readonly StationRun run;
    readonly Station[] stations;
    readonly EdgeSpans spans = new();
    readonly MeshBuilder builder = new();

    EdgeMesher(LevelGeometry g, RoadSurfaceContext ctx, EdgeStyle edgeStyle, RoadStyle roadStyle, int sector)
    {
        (style, road) = (edgeStyle, roadStyle);
        g.SectorSamples(sector, out int first, out int count);
        run = new StationRun(g, ctx, first, count, Reach, Reach);
        stations = [.. run.Samples.Zip(run.Along, (sample, along) => new Station(g.Sample(sample), along))];
        builder.Indices(SubCountOf(style) - 1);
    }

    /// <summary>How many triangles of a sector's edges are leaves on walls, and the shade under them.</summary>
    public readonly record struct SkinCount(int SkinTriangles, int ContactTriangles);

    public static int SubCountOf(EdgeStyle style) => SubCount + (style?.fenceLooks?.Length ?? 0);

    /// <summary>Refills the mesh with the edges of a sector; they end exactly at its seams.</summary>
    public static SkinCount Build(LevelGeometry g, RoadSurfaceContext ctx, EdgeStyle edgeStyle, RoadStyle roadStyle, int sector, Mesh mesh)
    {
        var edges = new EdgeMesher(g, ctx, edgeStyle, roadStyle, sector);
        edges.run.PlanEdges(edgeStyle, edges.spans);
        foreach (int side in Sides.Both)
        {
            edges.BuildRails(side);
            edges.BuildWalls(side);
            edges.BuildSupport(side);
            edges.BuildGutters(side);
        }
        if (edgeStyle?.fence != null) edges.BuildFences(ctx);
        edges.BuildBarricades();
        edges.builder.WriteTo(mesh);
        return new SkinCount(edges.skinCount, edges.contactCount);
    }

    /// <summary>Plans the spans of some samples just as the edge mesh does.</summary>
    public static void BuildSpans(LevelGeometry g, RoadSurfaceContext ctx, EdgeStyle edgeStyle, int first, int count, EdgeSpans into)
    {
        if (count < 1 || g.SampleCount < 2) into.Build(0, [], [], [], ctx, edgeStyle);
        else new StationRun(g, ctx, first, count, Reach, Reach).PlanEdges(edgeStyle, into);
    }

    /// <summary>0 without an edge style.</summary>
    public static uint StyleHash(EdgeStyle style, RoadStyle road)
    {
        if (style == null) return 0;

        uint h = Style(style) ^ unchecked(BuildVersion * VersionSpread);
        MixU(ref h, ModelCache.Of(style.barricadeModel)?.Hash ?? 0);
        if (road != null) MixF(ref h, road.lipRun);
        return h;
    }

    public static uint InputHash(LevelGeometry g, RoadSurfaceContext ctx, int sector, SectorBuild sb, uint styleHash)
    {
        uint h = styleHash ^ Basis;
        MixF(ref h, sb.alongStart, sb.alongEnd);
        if (!StationRun.Ready(g, ctx)) return h;

        var edges = new EdgeMesher(g, ctx, null, null, sector);
        foreach (var s in edges.stations)
        {
            MixF(ref h, s.center);
            MixF(ref h, s.across);
            MixF(ref h, s.along, s.left, s.right_, s.kindL, s.kindR, s.styleL, s.styleR, s.delineators);
            MixF(ref h, s.wallL, s.wallR, s.dropL, s.dropR, s.apronL, s.apronR);
        }
        edges.run.MixCorners(ref h, CornerHashReach);
        StructureSpans.Mix(ref h, sb.alongStart, sb.alongEnd, PlannerHashReach);
        JunctionSpans.Mix(ref h, sb.alongStart, sb.alongEnd, PlannerHashReach);
        MixFences(ref h, sb.alongStart, sb.alongEnd, g.Loop ? ctx.total : 0);
        return h;
    }

    /// <summary>A fixed value from 0 to 1 for each number, so that neighbouring sectors scatter alike.</summary>
    public static float Hash01(uint x)
    {
        x = (x ^ x >> 16) * 0x7FEB352D;
        x = (x ^ x >> 15) * 0x846CA68B;
        return (x & 0xFFFFFF ^ x >> 16) / 16777215f;
    }

    /// <summary>A thing that stands on a seam belongs to the later sector.</summary>
    bool Owns(float along) => along >= run.Start && along < run.End;

    /// <summary>The multiples of a spacing within a span that the sector owns; they do not depend on where sectors begin.</summary>
    IEnumerable<float> GridOn(EdgeSpans.Span span, float spacing)
    {
        for (int i = Maths.FloorToInt(MathF.Max(span.start, run.Start) / spacing); i * spacing <= MathF.Min(span.end, run.End); i++)
        {
            if (i * spacing >= span.start && Owns(i * spacing)) yield return i * spacing;
        }
    }

    /// <summary>Where the sector's share of a span is cut into straight pieces, both ends included; empty when it has no share.</summary>
    List<float> SpanCuts(in EdgeSpans.Span span)
    {
        float from = MathF.Max(span.start, run.Start), to = MathF.Min(span.end, run.End);
        if (to - from < Hair) return [];

        List<float> inner = [.. run.Along];
        for (float step = RampStep; step < style.transition; step += RampStep)
        {
            if (!span.openStart) inner.Add(span.start + step);
            if (!span.openEnd) inner.Add(span.end - step);
        }
        StructureSpans.Breaks(from, to, inner);

        List<float> cuts = [from, .. inner.Where(along => along > from + Hair && along < to - Hair).Order(), to];
        for (int i = cuts.Count - 2; i > 0; i--)
        {
            if (cuts[i] - cuts[i - 1] < LeastPiece) cuts.RemoveAt(i);
        }
        return cuts;
    }

    IEnumerable<(float from, float to)> Pieces(in EdgeSpans.Span span)
    {
        var cuts = SpanCuts(span);
        return cuts.Zip(cuts.Skip(1));
    }
}
