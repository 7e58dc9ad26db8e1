/*
 * Turns the cut slopes of one sector into a mesh with one submesh per material, and hashes the
 * inputs that the result depends on. Build makes a mesher for the call, fills rows for one side of
 * the road at a time and hands them to BuildSide, which lays sheets piece by piece and then frames
 * or crest beams over whole runs. Quad receives the geometry, and the builder is written to the
 * mesh once both sides are done.
 */
using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>Dresses the slopes above cuttings and walls: with a frame of concrete ribs, with a plain sheet, or not at all.</summary>
public sealed partial class FaceMesher
{
    const float SheetOffset = 0.02f, UvWrap = 16f, UsualCell = 2.5f, LeastStep = 0.0001f;

    readonly FaceStyle style;
    /// <summary>
    /// A material's index here is its submesh number, so the order must stay that of
    /// FaceStyle.Materials.
    /// </summary>
    readonly List<Material> mats = [];
    readonly MeshBuilder builder = new();
    /// <summary>
    /// Refilled for each side, in ascending distance along the road, which FaceAlong relies on.
    /// </summary>
    List<CuttingFace.Face> rows = [];
    int side;

    FaceMesher(FaceStyle faceStyle)
    {
        // Without a style mats stays empty, and Build then never reaches the code that reads
        // style.
        style = faceStyle;
        style?.Materials(mats);
        builder.Indices(Math.Max(mats.Count, 1) - 1);
    }

    /// <summary>One opening of a frame, in which something may grow.</summary>
    public record struct Cell(
        Vector3 center, Vector3 normal, Vector3 up, Vector3 along, float width, float height, float distance, int side, int treatment, FaceInfill infill);

    /// <param name="cells">Receives the openings of the sector's frames.</param>
    public static void Build(LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector, Mesh mesh, List<Cell> cells = null)
    {
        cells?.Clear();
        var mesher = new FaceMesher(data.faceStyle);
        if (mesher.mats.Count > 0 && TerrainMesher.BeginFrame(g, ctx, data, sector) is { } terrain)
        {
            foreach (int side in Sides.Both)
            {
                terrain.FaceRows(side, mesher.rows);
                mesher.BuildSide(side, cells);
            }
        }
        // Written even when no slope was dressed, so the mesh is handled alike in either case.
        mesher.builder.WriteTo(mesh);
    }

    public static uint StyleHash(FaceStyle style) => Style(style);

    /// <summary>The ground's hash stands for all that the faces' shape depends on.</summary>
    public static uint InputHash(LevelGeometry g, LevelData data, int sector, SectorBuild sb, uint styleHash)
    {
        uint h = styleHash ^ Basis;
        MixU(ref h, sb.groundHash);
        MixF(ref h, sb.alongStart, sb.alongEnd);
        if (data.faceStyle == null || data.terrainStyle == null || g.SampleCount <= 1) return h;

        g.SectorSamples(sector, out int first, out int count);
        // Starts one sample before the sector and ends one after it, wrapping round the track, so
        // a change just across the border alters the hash too.
        for (int i = -1; i <= count; i++)
        {
            RoadSample s = g.Sample(g.Wrap(first + i));
            MixF(ref h, s.faceLeft, s.faceRight, s.faceHeightLeft, s.faceHeightRight, s.edgeLeft, s.edgeRight);
        }
        return h;
    }

    static float Tile(FaceTreatment t) => t.cellWidth > 0.1f ? t.cellWidth : UsualCell;

    /// <summary>
    /// A material that is null or not listed falls to submesh 0 instead of giving -1.
    /// </summary>
    int SubOf(Material material) => Math.Max(mats.IndexOf(material), 0);

    void BuildSide(int onSide, List<Cell> cells)
    {
        side = onSide;
        for (int i = 1; i < rows.Count; i++)
        {
            CuttingFace.Face a = rows[i - 1], b = rows[i];
            // A piece takes the treatment of its first row, even where the next row has another.
            if (!a.exists || !b.exists || a.treatment < 0 || b.along - a.along < LeastStep) continue;
            FaceTreatment t = style.treatments[a.treatment];
            if (t.kind == FaceKind.Frame && t.infill != null) Sheet(a, b, SubOf(t.infill), Tile(t));
            else if (t.kind == FaceKind.Concrete) Sheet(a, b, SubOf(t.sheet), Tile(t));
        }
        // Ribs and crest beams need a whole run of one treatment, since their layout spans many
        // rows. A run of a single row has no length and is passed over.
        for (int first = 0, last; first < rows.Count; first = last + 1)
        {
            last = first;
            while (last + 1 < rows.Count && rows[last + 1].exists && rows[last + 1].treatment == rows[first].treatment) last++;
            if (!rows[first].exists || rows[first].treatment < 0 || first == last) continue;
            FaceTreatment t = style.treatments[rows[first].treatment];
            if (t.kind == FaceKind.Frame) Frame(t, first, last, cells);
            else if (t.kind == FaceKind.Concrete && t.edgeBeam > 0f) CrestOfSheet(t, first, last);
        }
    }

    /// <summary>The texture starts anew every few tiles, never within a piece.</summary>
    void Sheet(in CuttingFace.Face a, in CuttingFace.Face b, int sub, float tile)
    {
        Vector3 na = a.Normal * SheetOffset, nb = b.Normal * SheetOffset;
        // Whole tiles are taken off, which a repeating texture does not show, and u stays small
        // far along the road. With a tile of 2.5 and a at 101, 40.4 less 32 gives 8.4. b uses the
        // shift of a, or the texture would jump within the piece.
        float shift = MathF.Floor(a.along / (tile * UvWrap)) * UvWrap, ua = a.along / tile - shift, ub = b.along / tile - shift;
        Quad(sub, (na + nb).Normalized(), (a.foot + na, new(ua, 0f)), (b.foot + nb, new(ub, 0f)), (a.crest + na, new(ua, a.SlopeLength / tile)),
            (b.crest + nb, new(ub, b.SlopeLength / tile)));
    }

    /// <summary>Two edges, each from its low to its high point, with vertices of their own.</summary>
    void Quad(int sub, Vector3 normal, (Vector3 P, Vector2 Uv) p00, (Vector3 P, Vector2 Uv) p10, (Vector3 P, Vector2 Uv) p01, (Vector3 P, Vector2 Uv) p11)
    {
        int first = builder.VertexCount;
        foreach (var (point, uv) in (ReadOnlySpan<(Vector3, Vector2)>)[p00, p10, p01, p11]) builder.AddVertex(point, normal, uv);
        // The triangles share the edge from p10 to p01. The normal decides which way they face, so
        // callers may pass mirrored corners, as Rib does for its two sides.
        builder.AddTriangleFacing(first, first + 1, first + 2, normal, sub);
        builder.AddTriangleFacing(first + 1, first + 3, first + 2, normal, sub);
    }

    /// <summary>The face at a distance, within a run of rows.</summary>
    CuttingFace.Face FaceAlong(float along, int first, int last)
    {
        // Distances outside the run give its first or last row, not an extrapolation.
        if (along <= rows[first].along) return rows[first];
        for (int i = first + 1; i <= last; i++)
        {
            // Earlier rows have been ruled out, so the distance lies beyond row i - 1 and the gap
            // interpolated over is never zero.
            if (along <= rows[i].along) return CuttingFace.Face.Lerp(rows[i - 1], rows[i], Maths.InverseLerp(rows[i - 1].along, rows[i].along, along));
        }
        return rows[last];
    }
}
