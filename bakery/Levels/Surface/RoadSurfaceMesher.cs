/*
 * Turns a sector's run of stations into the road mesh; the cross-section of the asphalt is worked
 * out here. Build makes a mesher, whose constructor gathers the stations and crossings, then runs
 * the steps in a fixed order on one shared MeshBuilder and writes that to the mesh. The asphalt
 * must come first, because it counts its rows from vertex 0. It adds a row of vertices for each of
 * the sector's own stations, then joins them, slipping in extra rows where a fold lies between two
 * stations.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Builds one sector's road: the asphalt with its lips and skirts, and the paint on it.</summary>
public sealed partial class RoadSurfaceMesher
{
    public const uint BuildVersion = 9;

    /// <summary>How far the texture coordinate of an edge is pushed out at a junction, so that no rim is drawn across the mouth.</summary>
    public const float EdgePushU = 1f;

    /// <summary>
    /// Least drop of the lip at a junction push of 1. It scales with the push, so a push of 0.5
    /// still gives 0.0125.
    /// </summary>
    const float MouthDrop = 0.025f;
    /// <summary>
    /// Skirt, lip and edge on the left, the five of ColumnsOf, then edge, lip and skirt on the
    /// right. AddAsphaltRow must add exactly this many.
    /// </summary>
    const int AsphaltColumns = 11;
    const int AsphaltSubMesh = 0, PaintSubMesh = 3;

    readonly RoadStyle style;
    readonly RoadSurfaceContext ctx;

    readonly MeshBuilder builder = new();
    readonly List<int> Asphalt, Paint;

    /// <summary>Gathers the stations and crossings of one sector; the level's planners must be filled.</summary>
    public RoadSurfaceMesher(LevelGeometry g, RoadSurfaceContext context, RoadStyle roadStyle, int sector)
    {
        (ctx, style) = (context, roadStyle);
        (Asphalt, Paint) = (builder.Indices(AsphaltSubMesh), builder.Indices(PaintSubMesh));
        g.SectorSamples(sector, out int first, out int count);
        GatherStations(g, first, count);
        GatherCrossingGaps();
    }

    /// <summary>Fills the mesh with four sub-meshes: asphalt, repair patches, anti-skid surfacing and paint.</summary>
    public static void Build(LevelGeometry g, RoadSurfaceContext context, RoadStyle roadStyle, EdgeStyle edgeStyle, int sector, Mesh mesh)
    {
        var mesher = new RoadSurfaceMesher(g, context, roadStyle, sector);
        mesher.BuildAsphalt(mesher.FindEdgeSpans(edgeStyle), g.Settings.skirtDepth);
        mesher.BuildAntiSkid();
        mesher.BuildOuterLines();
        mesher.BuildEmphasis();
        mesher.BuildGuides();
        mesher.BuildLaneLines();
        mesher.BuildCenterLine();
        mesher.BuildDecelBars();
        mesher.BuildApproachDots();
        mesher.BuildMarks();
        mesher.BuildPatches();
        mesher.BuildSideRoads(g);
        mesher.builder.WriteTo(mesh);
    }

    /// <summary>The level direction of a vector.</summary>
    public static Vector3 Flat(Vector3 v) => v.Flat.NormalizedOr(Vector3.Right);

    /// <summary>
    /// Splits along the diagonal from bottom left to top right, with both triangles wound the same
    /// way; swapping left and right turns the face over.
    /// </summary>
    public static void Quad(List<int> tris, int bottomLeft, int bottomRight, int topLeft, int topRight) =>
        tris.AddRange(bottomLeft, topLeft, topRight, bottomLeft, topRight, bottomRight);

    EdgeSpans FindEdgeSpans(EdgeStyle edgeStyle)
    {
        int count = StructureSpans.Apply(
            Stations.Count, [.. Stations.Select(s => s.along)], [.. Stations.Select(s => s.kindL)], [.. Stations.Select(s => s.kindR)],
            out float[] along, out int[] kindL, out int[] kindR);
        var spans = new EdgeSpans();
        spans.Build(count, along, kindL, kindR, ctx, edgeStyle);
        return spans;
    }

    void BuildAsphalt(EdgeSpans spans, float skirtDepth)
    {
        // Station rows go in before any fold row, so station k starts at vertex (k - own0) *
        // AsphaltColumns.
        for (int k = own0; k <= own1; k++) AddAsphaltRow(Stations[k], spans, skirtDepth);
        for (int k = own0, row = 0; k < own1; k++, row += AsphaltColumns)
        {
            int last = row;
            // Strict bounds keep a fold that falls on a station from doubling its row. Folds must
            // rise, as the rows are chained through last: folds at 12 and 15 between stations at
            // 10 and 20 give strips 10-12, 12-15 and 15-20.
            foreach (float along in Folds.Where(along => along > Stations[k].along && along < Stations[k + 1].along))
            {
                int between = AddRowBetween(row, row + AsphaltColumns, along);
                JoinRows(last, between);
                last = between;
            }
            JoinRows(last, row + AsphaltColumns);
        }
    }

    void JoinRows(int from, int to)
    {
        for (int column = 0; column < AsphaltColumns - 1; column++)
            Quad(Asphalt, from + column, from + column + 1, to + column, to + column + 1);
    }

    /// <summary>In a bend the asphalt bows like its lines; its rims stay straight, where the roadside meets them.</summary>
    int AddRowBetween(int a, int b, float along)
    {
        const int Middle = AsphaltColumns / 2, BowedColumns = 2;
        int row = builder.VertexCount;
        // AddAsphaltRow stores the distance along the road in Y of this texture set. Between rows
        // at 10 and 20, a fold at 14 gives 0.4.
        float f = Maths.InverseLerp(builder.Uvs(1)[a].Y, builder.Uvs(1)[b].Y, along);
        // The straight blend cuts the corner of a bend; this is how far the true centre lies from
        // it.
        Vector3 bow = At(along).center - Point(Middle);
        for (int column = 0; column < AsphaltColumns; column++)
        {
            Vector3 normal = Vector3.Lerp(builder.Normals[a + column], builder.Normals[b + column], f).Normalized();
            // Columns 3 to 7, those of ColumnsOf, take the whole bow; edges, lips and skirts stay
            // on the straight blend.
            AddVertex(Point(column) + (Math.Abs(column - Middle) <= BowedColumns ? bow : Vector3.Zero), normal,
                Uv(0, column).AsVector2(), Uv(1, column).AsVector2(), Vector4.Zero, Uv(3, column));
        }
        return row;

        Vector3 Point(int column) => Vector3.Lerp(builder.Positions[a + column], builder.Positions[b + column], f);
        Vector4 Uv(int set, int column) => Vector4.Lerp(builder.Uvs(set)[a + column], builder.Uvs(set)[b + column], f);
    }

    void AddAsphaltRow(Station s, EdgeSpans spans, float skirtDepth)
    {
        Vector3 right = Flat(s.across), skirt = Vector3.Down * skirtDepth;
        float uLeft = EdgeU(s, Sides.Left), uRight = EdgeU(s, Sides.Right);
        var (lipLeft, uLipLeft) = Lip(Sides.Left, s.apronL, uLeft);
        var (lipRight, uLipRight) = Lip(Sides.Right, s.apronR, uRight);

        // The order must run from left to right, because JoinRows joins neighbours in it and
        // AddRowBetween counts columns by it.
        Add(lipLeft + skirt, -right, uLipLeft);
        Add(lipLeft, s.normal, uLipLeft);
        Add(EdgeOf(s, Sides.Left), s.normal, uLeft);
        foreach (float x in ColumnsOf(s)) Add(Surface(s, x), s.normal, style.U(x));
        Add(EdgeOf(s, Sides.Right), s.normal, uRight);
        Add(lipRight, s.normal, uLipRight);
        Add(lipRight + skirt, right, uLipRight);

        // The whole row gets the same two edge coordinates and lane values, so they change along
        // the road but not across it.
        void Add(Vector3 p, Vector3 n, float u) =>
            AddAsphalt(p, n, u, s.along * style.uvTiling, new Vector2(s.mask, s.along), new Vector4(uLeft, uRight, s.laneL, s.laneR));

        (Vector3 point, float u) Lip(int side, float apron, float edgeU)
        {
            // In the mouth of a side road it stays under that road, also beside a town's gutter, which takes its drop away.
            float run = side * (spans.Pad(side, s.along, apron) + style.lipRun);
            float drop = MathF.Max(style.lipDepth * spans.Lip(side, s.along), MouthDrop * JunctionSpans.EdgePush(side, s.along));
            Vector3 point = EdgeOf(s, side) + right * run + Vector3.Down * drop;
            // Counting on from edgeU carries the junction push over to the lip; taking U(0) away
            // leaves just the change over the run.
            return (point, edgeU + style.U(run) - style.U(0f));
        }
    }

    /// <summary>
    /// The push goes outward on both sides: a push of 1 lowers the left coordinate by 1 and raises
    /// the right one by 1.
    /// </summary>
    float EdgeU(in Station s, int side) => style.U(side < 0 ? -s.left : s.right) + side * EdgePushU * JunctionSpans.EdgePush(side, s.along);

    /// <summary>Where the asphalt folds between its edges, from left to right.</summary>
    float[] ColumnsOf(in Station s) =>
        [style.shoulderColumn - s.left, -style.centerColumnHalf, 0f, style.centerColumnHalf, s.right - style.shoulderColumn];

    void AddAsphalt(Vector3 p, Vector3 n, float u, float v, Vector2 line, Vector4 edges) =>
        AddVertex(p, n, new Vector2(u, v), line, Vector4.Zero, edges);

    /// <summary>
    /// Each texture set gets one entry per vertex, since AddRowBetween looks them up by vertex
    /// index.
    /// </summary>
    void AddVertex(Vector3 p, Vector3 n, Vector2 uv0, Vector2 uv1, Vector4 uv2, Vector4 uv3)
    {
        builder.AddVertex(p, n, uv0);
        builder.Uvs(1).Add(new Vector4(uv1, 0f, 0f));
        builder.Uvs(2).Add(uv2);
        builder.Uvs(3).Add(uv3);
    }
}
