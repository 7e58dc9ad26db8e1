/*
 * Meshes the mouth of each side road that belongs to the sector, then has it painted.
 * LaySideColumns picks the columns along the main road's edge, LaySideGrid turns them and the rows
 * of the side road into points and normals, and AddSideRow and AddEndCap add these as asphalt with
 * a lip and a skirt. The lists are shared and overwritten for each side road, so its asphalt and
 * paint must be finished before the next begins. SideAt, SideSurface and FramePoint then give
 * single points on the surface for paint that does not follow the grid.
 */
namespace Vantor.Bakery.Levels;

// The first stretch of each side road: it starts exactly on the main road's edge and blends into its own path.
public sealed partial class RoadSurfaceMesher
{
    public const float SideColumnStep = 1f;

    /// <summary>Which road the coordinates of a glyph are measured on.</summary>
    public enum PaintFrame { Main, Side }

    /// <summary>
    /// ColA holds the columns as distances along the main road, RowT the rows as distances along
    /// the side road.
    /// </summary>
    readonly List<float> ColA = [], RowT = [];
    /// <summary>
    /// Corr has one entry per column; Grid and GridN are stored row by row, with column k of row r
    /// at r * ColA.Count + k.
    /// </summary>
    readonly List<Vector3> Corr = [], Grid = [], GridN = [];

    /// <summary>
    /// The frame stays in force until it is set again, so whoever paints glyphs sets it first.
    /// </summary>
    PaintFrame frame;
    JunctionSpans.Span frameRoad;
    float frameCentre;

    /// <summary>Only the side roads of a sector, with their asphalt in the first sub-mesh.</summary>
    public static Mesh SideRoadsOf(LevelLayout layout, int sector)
    {
        var mesher = new RoadSurfaceMesher(layout.Geometry, layout.Context, layout.RoadStyle, sector);
        mesher.BuildSideRoads(layout.Geometry);
        return mesher.builder.ToMesh();
    }

    IEnumerable<JunctionSpans.Span> OwnSideRoads => JunctionSpans.All.Where(j =>
        j is { kind: JunctionKind.SideRoad, path.Length: >= 2, width: >= 1f } && JunctionSpans.Owns(j, sectorStart, sectorEnd));

    void BuildSideRoads(LevelGeometry g)
    {
        foreach (JunctionSpans.Span j in OwnSideRoads) BuildSideRoad(g, j);
    }

    void BuildSideRoad(LevelGeometry g, in JunctionSpans.Span j)
    {
        // The junction's distance on the lap nearest to this sector, to match the distances of
        // Stations.
        float c = NearAlong(j.station);
        LaySideColumns(c - j.behind, c + j.ahead);
        LaySideGrid(j, c);

        // Each row has the columns plus a lip and a skirt foot at either end, hence the 4.
        int first = builder.VertexCount, perRow = ColA.Count + 4;
        for (int r = 0; r < RowT.Count; r++) AddSideRow(j, c, r, g.Settings.skirtDepth);
        // Copies the row added last, so nothing may be added between the rows and the cap.
        AddEndCap(j, perRow, g.Settings.skirtDepth);

        JunctionSpans.Axes(j, j.heading[0], out Vector3 away, out Vector3 lateral);
        bool flip = away.Z * lateral.X - away.X * lateral.Z < 0f;
        // Joins every row to the next, up to the last vertex. This must happen before any
        // painting, whose vertices would otherwise be taken for further rows.
        for (int row = first; row + perRow < builder.VertexCount; row += perRow)
        {
            for (int v = row; v < row + perRow - 1; v++) SideQuad(Asphalt, v, v + perRow, flip);
        }
        if (j.edgeLines) SideLines(j, c, flip);
        StopMarkings(j, c);
        SideCentre(j, c);
    }

    static void SideQuad(List<int> tris, int bottom, int top, bool flip)
    {
        if (flip) Quad(tris, bottom + 1, bottom, top + 1, top);
        else Quad(tris, bottom, bottom + 1, top, top + 1);
    }

    /// <summary>The main road's own stations are among the columns, so that the two surfaces meet without a crack.</summary>
    void LaySideColumns(float a0, float a1)
    {
        ColA.Clear();
        ColA.Add(a0);
        foreach (float along in Stations.Select(s => s.along).Where(along => along > a0 + 0.05f && along < a1 - 0.05f).Append(a1))
        {
            float from = ColA[^1];
            // At most one step per piece: 2.5 m make 3 pieces. The small deduction keeps a
            // rounding error in an exact 2 m from making a third.
            int pieces = Maths.CeilToInt((along - from) / SideColumnStep - 0.001f);
            for (int k = 1; k < pieces; k++) ColA.Add(from + (along - from) * k / pieces);
            ColA.Add(along);
        }
    }

    float ColumnShare(int k) => (ColA[k] - ColA[0]) / (ColA[^1] - ColA[0]);

    void LaySideGrid(in JunctionSpans.Span j, float c)
    {
        Corr.Clear();
        Grid.Clear();
        GridN.Clear();
        JunctionSpans.SideRows(j, RowT);
        int columns = ColA.Count;
        // The correction depends on the column alone, so it is worked out once and used for every
        // row.
        for (int k = 0; k < columns; k++) Corr.Add(Correction(j, c, ColumnShare(k)));
        foreach (float t in RowT)
        {
            for (int k = 0; k < columns; k++) Grid.Add(SidePoint(j, t, ColumnShare(k), Corr[k], out _));
        }

        // Clamping repeats the border points, so normals there come from a one-sided difference
        // and elsewhere from both neighbours.
        Vector3 Point(int r, int k) => Grid[Math.Clamp(r, 0, RowT.Count - 1) * columns + Math.Clamp(k, 0, columns - 1)];
        for (int r = 0; r < RowT.Count; r++)
        {
            for (int k = 0; k < columns; k++) GridN.Add(UpNormal(Point(r + 1, k) - Point(r - 1, k), Point(r, k + 1) - Point(r, k - 1)));
        }
    }

    /// <summary>The upward normal of the plane that two directions span.</summary>
    public static Vector3 UpNormal(Vector3 a, Vector3 b)
    {
        // Up stands in where the directions are parallel or zero. The sign is settled afterwards,
        // so their order does not matter.
        Vector3 normal = Vector3.Cross(a, b).NormalizedOr(Vector3.Up);
        return normal.Y < 0f ? -normal : normal;
    }

    void AddSideRow(JunctionSpans.Span j, float c, int r, float skirtDepth)
    {
        // Both shares use the nominal width, so a flared mouth runs past 0 to 1 instead of
        // stretching: 4.5 behind on a width of 6 gives 0.5 - 0.75 = -0.25.
        float t = RowT[r], uBehind = 0.5f - j.HalfBehind(t) / j.width, uAhead = 0.5f + j.HalfAhead(t) / j.width;
        float uLip = style.lipRun / j.width;
        int first = r * ColA.Count, last = first + ColA.Count - 1;
        JunctionSpans.EdgeOut(j, 1, t, 0f, out Vector3 lateral);
        Vector3 lipBehind = Grid[first] - lateral * style.lipRun + Vector3.Down * style.lipDepth;
        Vector3 lipAhead = Grid[last] + lateral * style.lipRun + Vector3.Down * style.lipDepth;

        // The order from skirt foot to skirt foot must be the same in every row, because the quads
        // join vertices by their place in the row.
        Add(lipBehind + Vector3.Down * skirtDepth, -lateral, uBehind - uLip);
        Add(lipBehind, GridN[first], uBehind - uLip);
        for (int k = 0; k < ColA.Count; k++) Add(Grid[first + k], GridN[first + k], Maths.Lerp(uBehind, uAhead, ColumnShare(k)));
        Add(lipAhead, GridN[last], uAhead + uLip);
        Add(lipAhead + Vector3.Down * skirtDepth, lateral, uAhead + uLip);

        void Add(Vector3 p, Vector3 n, float u) =>
            AddAsphalt(p, n, u, t * style.uvTiling, new Vector2(0f, c), new Vector4(uBehind, uAhead, 0f, 0f));
    }

    void AddEndCap(in JunctionSpans.Span j, int perRow, float skirtDepth)
    {
        JunctionSpans.Axes(j, j.heading[^1], out Vector3 onward, out _);
        // Fixed before anything is added, so both cap rows copy the asphalt's last row; that is
        // why the second depth includes the lip's.
        int lastRow = builder.VertexCount - perRow;
        AddRow(style.lipDepth, null);
        AddRow(style.lipDepth + skirtDepth, onward);

        void AddRow(float depth, Vector3? normal)
        {
            for (int v = lastRow; v < lastRow + perRow; v++)
            {
                Vector4 uv = builder.Uvs()[v];
                AddAsphalt(builder.Positions[v] + onward * style.lipRun + Vector3.Down * depth, normal ?? builder.Normals[v],
                    uv.X, uv.Y + style.lipRun * style.uvTiling, builder.Uvs(1)[v].AsVector2(), builder.Uvs(3)[v]);
            }
        }
    }

    /// <summary>
    /// Measured against the main edge as it is meshed, straight between stations, not against the
    /// bowed curve of At.
    /// </summary>
    Vector3 Correction(in JunctionSpans.Span j, float c, float q) =>
        JunctionSpans.Correction(j, q, MainEdge(j.side, JunctionSpans.MouthAlong(j, c, q)));

    static Vector3 SidePoint(in JunctionSpans.Span j, float t, float q, Vector3 corr, out float x) =>
        JunctionSpans.SurfacePoint(j, t, q, corr, out x);

    Vector3 SideAt(in JunctionSpans.Span j, float c, float t, float x)
    {
        t = Math.Clamp(t, 0f, j.length);
        // Turns metres from the path into a share of the width: with 3 m on both sides, x = 1.5
        // gives 4.5 / 6 = 0.75.
        float q = (j.HalfBehind(t) + x) / MathF.Max(0.01f, j.HalfBehind(t) + j.HalfAhead(t));
        return SidePoint(j, t, q, Correction(j, c, q), out _);
    }

    Vector3 SideSurface(in JunctionSpans.Span j, float c, float t, float x, out Vector3 normal)
    {
        const float probe = 0.1f;
        // The slope is taken over 0.1 m each way. At either end of the road SideAt clamps t, which
        // leaves a one-sided slope.
        Vector3 along = SideAt(j, c, t + probe, x) - SideAt(j, c, t - probe, x);
        normal = UpNormal(along, SideAt(j, c, t, x + probe) - SideAt(j, c, t, x - probe));
        return SideAt(j, c, t, x);
    }

    void MainFrame() => frame = PaintFrame.Main;

    void SideFrame(in JunctionSpans.Span j, float c) => (frame, frameRoad, frameCentre) = (PaintFrame.Side, j, c);

    /// <summary>
    /// The first argument is a distance along whichever road the frame names. Wear varies only on
    /// the main road; side roads return 1.
    /// </summary>
    Vector3 FramePoint(float along, float across, out Vector3 normal, out float wear)
    {
        wear = 1f;
        if (frame == PaintFrame.Side) return SideSurface(frameRoad, frameCentre, along, across, out normal);
        Station s = At(along);
        (normal, wear) = (s.normal, s.wear);
        return Surface(s, across);
    }
}
