/*
 * Builds the ground between road and plot for one sector, front by front, into a shared mesh
 * builder. For each front Build sets f, then Slice cuts the front to the sector and fills Edges
 * and sliceShift, and only then can the gutter, paving and yards be laid, since they all look up
 * the road's edge through At. Paving and yards end in AddCell, and what happened is gathered in
 * Last, which Build returns. StyleHash and InputHash condense what the result depends on into
 * numbers.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>Builds one sector's town ground: a gutter along the road, paving behind it, and yards out to the back of the plots.</summary>
public sealed partial class FrontageMesher
{
    /// <summary>
    /// StyleHash folds this in, so a new number changes the hash even where the style stays the
    /// same.
    /// </summary>
    public const uint BuildVersion = 3;
    /// <summary>
    /// Cells, Gutter and Grate are sub-mesh indexes below SubCount. LeftOutKinds has to match the
    /// number of LeftOut values, because they index the leftOut array.
    /// </summary>
    public const int SubCount = 3, Cells = 0, Gutter = 1, Grate = 2, LeftOutKinds = 5;

    /// <summary>Why a cell of a yard was not made.</summary>
    public enum LeftOut { Footprint, OffPad, Step, Ragged, Road }

    /// <summary>What one build made and met.</summary>
    public sealed class Stats
    {
        public int gutterRows, pavedCells, yardCells, underPlate, probeMisses, returnRows;
        public float returnMetres, cornerGap;
        /// <summary>
        /// These stay at -1 until a band is begun. BuildPaved and BuildYards set theirs again for
        /// each front, so after several fronts the last one's start remains.
        /// </summary>
        public int firstGutterVertex = -1, firstPavedVertex = -1, firstYardVertex = -1;
        public int[] leftOut = new int[LeftOutKinds], surfaces = [];

        /// <summary>Pairs of points along the gutters' outer lips, and the corners at which paving starts beside a mouth.</summary>
        public readonly List<Vector3> MeasureBack = [], MeasureStarts = [];

        /// <summary>How far the paving beside a mouth starts from its gutter, at worst.</summary>
        public float WorstStartGap() => MeasureBack.Count == 0 ? 0f : MeasureStarts
            .Select(start => MeasureBack.Chunk(2).Min(lip => FrontageSpans.SegmentDistance(start.XZ, lip[0].XZ, lip[1].XZ)))
            .DefaultIfEmpty().Max();
    }

    /// <summary>The road's edge on the front's side, and how far out from it the plot ends.</summary>
    readonly record struct Edge(float along, float width, float back, Vector3 point, Vector3 outward);

    readonly LevelLayout layout;
    readonly FrontageStyle style;
    readonly GroundProbe ground;
    readonly MeshBuilder builder;
    readonly Stats Last = new();
    /// <summary>
    /// Slice refills this for each front, in ascending order of along, which the search in At
    /// relies on.
    /// </summary>
    readonly List<Edge> Edges = [];

    FrontageSpans.Front f;

    /// <summary>Added to the front's distances, it gives the sector's.</summary>
    float sliceShift;

    FrontageMesher(LevelLayout level, GroundProbe probe, MeshBuilder into)
    {
        layout = level;
        style = level.Data.frontageStyle;
        ground = probe;
        builder = into;
    }

    /// <summary>Appends the cells to the first sub-mesh and the gutters to the second.</summary>
    /// <param name="only">The one front to build; -1 for all.</param>
    public static Stats Build(LevelLayout layout, LevelGround ground, int sector, MeshBuilder into, int only = -1)
    {
        into.Indices(SubCount - 1);
        var mesher = new FrontageMesher(layout, ground.OfSector(sector), into);
        if (mesher.style == null || mesher.ground == null) return mesher.Last;

        mesher.Last.surfaces = new int[mesher.style.surfaces.Length];
        // The index is the front's place in FrontageSpans.All, not a count within this sector.
        foreach (FrontageSpans.Front front in FrontageSpans.All.Where((_, index) => only < 0 || index == only))
        {
            mesher.f = front;
            if (!mesher.Slice(sector, out float a0, out float a1)) continue;
            mesher.BuildGutter(a0, a1);
            mesher.BuildPaved(a0, a1);
            if (front.yards) mesher.BuildYards(a0, a1, (uint)layout.Sectors[sector].startNodeId);
        }
        return mesher.Last;
    }

    public static uint StyleHash(FrontageStyle s, RoadStyle road)
    {
        if (s == null) return 0;
        uint h = Style(s, nameof(s.material)) ^ unchecked(BuildVersion * VersionSpread);
        // The lip's run belongs to the road's style, but Back adds it to the plot's depth, so a
        // change to it has to show in this hash.
        MixF(ref h, road?.lipRun ?? 0f);
        return h;
    }

    /// <summary>The ground's hash stands for the road's shape too.</summary>
    public static uint InputHash(LevelData data, SectorBuild sb, uint styleHash)
    {
        uint h = styleHash ^ Basis;
        // With the style's default ring and cell this is 1.8 + 2.5 + 1 = 5.3 m. Fronts and
        // junctions are mixed with it, pads and structures with 1 m.
        float reach = data.frontageStyle is { } style ? style.ringWidth + style.cell + 1f : 6f;
        MixF(ref h, sb.alongStart, sb.alongEnd, data.settings.minRibbonBand);
        MixU(ref h, sb.startNodeId);
        MixU(ref h, sb.groundHash);
        PadSpans.Mix(ref h, sb.alongStart, sb.alongEnd, 1f);
        StructureSpans.Mix(ref h, sb.alongStart, sb.alongEnd, 1f);
        FrontageSpans.Mix(ref h, sb.alongStart, sb.alongEnd, reach);
        JunctionSpans.Mix(ref h, sb.alongStart, sb.alongEnd, reach);
        return h;
    }

    /// <summary>
    /// Cuts the front to the sector, in the sector's distances, and samples the road's edge over
    /// the whole sector. If Beside moves a front from 990 to -10, sliceShift is -1000, and
    /// subtracting it turns a sector distance of 5 back into the front's 1005. On false Edges still
    /// holds the previous front's samples, so the caller must skip the front.
    /// </summary>
    bool Slice(int sector, out float a0, out float a1)
    {
        SectorBuild record = layout.Sectors[sector];
        var (start, end) = Laps.Beside(f.start, f.end, record.alongStart, record.alongEnd, layout.Lap);
        (a0, a1, sliceShift) = (MathF.Max(record.alongStart, start), MathF.Min(record.alongEnd, end), start - f.start);
        if (a1 - a0 < 0.05f) return false;

        Edges.Clear();
        layout.Geometry.SectorSamples(sector, out int first, out int count);
        for (int k = 0; k < count; k++)
        {
            int i = layout.Geometry.Wrap(first + k);
            RoadSample s = layout.Geometry.Sample(i);
            // On a closed lap the last sample can wrap to the road's beginning, whose own distance
            // would be small. The sector's end keeps Edges ascending.
            float along = k == count - 1 ? record.alongEnd : layout.Context.along[i], width = s.Width(f.side);
            Vector3 across = RoadFrame.Across(s) * f.side;
            Edges.Add(new Edge(along, width, Back(i, along - sliceShift), s.position + across * width, RoadSurfaceMesher.Flat(across)));
        }
        return true;
    }

    /// <summary>
    /// Gives the plot's depth beyond the road's edge, 0 where the pad has none. A set yardDepth
    /// caps it: a lip of 1 m and a depth of 10 m give 6 with a yardDepth of 6. Otherwise a road
    /// narrower than the clearance it wants limits the depth to what is clear: 9 m clear, a width
    /// of 4 m and a margin of 0.5 leave 4.5.
    /// </summary>
    float Back(int sample, float along)
    {
        LevelGeometry g = layout.Geometry;
        float width = g.Sample(sample).Width(f.side), lip = layout.RoadStyle.lipRun + TerrainMesher.Shoulder;
        float room = PadSpans.Room(g.Edge(sample, f.side), g.Settings.minRibbonBand, width + lip);
        float depth = PadSpans.DepthAt(PadSpans.All[f.pad], along, room, out _);
        if (depth <= 0f) return 0f;
        if (f.yardDepth > 0f) return MathF.Min(lip + depth, f.yardDepth);
        if (width >= g.Sample(sample).ClearWant(f.side)) return lip + depth;
        return Math.Clamp(g.Clear(sample, f.side) - width - style.clearMargin, 0f, lip + depth);
    }

    /// <summary>
    /// Interpolates between the samples on either side of a, so 15 lies halfway between samples at
    /// 10 and 20. Outside the samples it returns the first or last edge unchanged, with that edge's
    /// own along. Edges must not be empty.
    /// </summary>
    Edge At(float a)
    {
        int after = Edges.FindIndex(edge => edge.along > a);
        if (after <= 0) return after == 0 ? Edges[0] : Edges[^1];
        Edge from = Edges[after - 1], to = Edges[after];
        float t = Maths.InverseLerp(from.along, to.along, a);
        return new Edge(a, Maths.Lerp(from.width, to.width, t), Maths.Lerp(from.back, to.back, t), Vector3.Lerp(from.point, to.point, t),
            Vector3.Lerp(from.outward, to.outward, t).Normalized());
    }

    /// <summary>A row at both ends and at each road sample between them, and more where those lie further apart than a step.</summary>
    List<float> EdgeRows(float a0, float a1, float step)
    {
        List<float> rows = [a0];
        // The margin of 1 mm keeps samples that fall on a0 or a1 from doubling the end rows.
        foreach (float along in Edges.Select(edge => edge.along).Where(along => along > a0 + 0.001f && along < a1 - 0.001f).Append(a1))
        {
            float from = rows[^1];
            // A gap of 5 m with a step of 2 becomes 3 equal pieces, so no piece is longer than the
            // step.
            int pieces = Maths.CeilToInt((along - from) / MathF.Max(step, 0.1f) - 0.001f);
            for (int k = 1; k < pieces; k++) rows.Add(from + (along - from) * k / pieces);
            rows.Add(along);
        }
        return rows;
    }

    /// <summary>
    /// A negative start means that no mouth moves this row; callers then ignore both results.
    /// </summary>
    bool MouthStart(in Edge e, out float from, out float y) =>
        (from = FrontageSpans.RowStart(f, e.along - sliceShift, e.point.XZ, e.outward.XZ, out y)) >= 0f;

    bool InMouth(Vector2 plan) => FrontageSpans.InMouth(f, plan, out _);

    static Vector2 Middle(Vector3[] corners) => (corners[0] + corners[1] + corners[2] + corners[3]).XZ / 4f;

    /// <summary>
    /// Corners must run round the cell, because the quad is split from the first to the third and
    /// the normal comes from both diagonals. Each cell adds four vertices of its own, so colour and
    /// normal change sharply at its borders. A surface outside the style's list, such as -1, gives
    /// a white cell.
    /// </summary>
    void AddCell(Vector3[] corners, int surface)
    {
        Color32 colour = Color32.White;
        if (surface >= 0 && surface < style.surfaces.Length)
        {
            FrontageSurface worn = style.surfaces[surface];
            float noise = Maths.Clamp01(FrontageSpans.Noise(Middle(corners), style.shadeScale, f.id, 21f));
            float shade = Maths.Lerp(worn.shadeMin, worn.shadeMax, noise);
            // A shade of 0 or less, as when a surface sets none, leaves the colour at full
            // brightness.
            colour = worn.colour.Brightened(shade > 0f ? shade : 1f).WithAlpha(1f);
        }
        Vector3 normal = RoadSurfaceMesher.UpNormal(corners[2] - corners[0], corners[1] - corners[3]);
        int first = builder.VertexCount;
        foreach (Vector3 corner in corners) builder.AddVertex(corner, normal, color: colour);
        builder.AddTriangleFacing(first, first + 1, first + 2, normal, Cells);
        builder.AddTriangleFacing(first, first + 2, first + 3, normal, Cells);
    }
}
