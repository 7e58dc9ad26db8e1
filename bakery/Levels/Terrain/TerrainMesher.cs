namespace Vantor.Bakery.Levels;

/// <summary>
/// Builds the ground of a sector: a band on each side from the road's edge to the forest's, with its banks and drops, the
/// hills over tunnels, the valleys under bridges and the water in them. An instance is one sector prepared for questions;
/// the static members make their own, so sectors can be worked on side by side.
/// </summary>
public sealed partial class TerrainMesher
{
    public const int BuildVersion = 19;
    public const int Columns = 8;
    public const int SubCount = 2;
    public const float Shoulder = 0.35f;

    const float Reach = 24f;            // of the stations beyond the sector
    const float CornerReach = 14f;      // beyond both ends of a corner that the sector caps

    /// <summary>The first submeshes; one for each kind of lake follows.</summary>
    public enum Sub { Ground, Water }

    readonly LevelGeometry geo;
    readonly RoadSurfaceContext context;
    readonly TerrainStyle look;
    readonly EdgeStyle edges;
    readonly RoadStyle road;
    readonly StructureStyle built;
    readonly FaceStyle faces;
    readonly StripStyle stripStyle;
    readonly float wallGap;

    readonly EdgeSpans spans = new();
    readonly TerrainReport report = new();
    readonly List<int> nearby = new(256);
    StationRun run;
    Station[] stations;

    TerrainMesher(LevelGeometry g, RoadSurfaceContext ctx, LevelData data)
    {
        (geo, context) = (g, ctx);
        (look, edges, road) = (data.terrainStyle, data.edgeStyle, data.roadStyle);
        (built, faces, stripStyle) = (data.structureStyle, data.faceStyle, data.stripStyle);
        wallGap = data.settings.wallGap;
    }

    public static int SubCountNow => SubCount + WaterSpans.Kinds;

    float SectorMiddle => (run.Start + run.End) / 2;

    /// <summary>Refills the mesh with the ground and the water of a sector; it stays empty when the level has no terrain style.</summary>
    public static TerrainReport Build(LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector, SectorBuild sb, Mesh mesh)
    {
        var builder = new MeshBuilder();
        builder.Indices(SubCountNow - 1);
        var terrain = BeginFrame(g, ctx, data, sector);
        terrain?.BuildInto(builder);
        builder.WriteTo(mesh);
        return terrain?.report ?? new TerrainReport();
    }

    /// <summary>Prepares a sector for questions about its stations and side profiles; none when the level has no ground.</summary>
    public static TerrainMesher BeginFrame(LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector)
    {
        if (data.terrainStyle == null || !StationRun.Ready(g, ctx)) return null;

        var terrain = new TerrainMesher(g, ctx, data);
        terrain.Prepare(sector);
        return terrain;
    }

    void BuildInto(MeshBuilder builder)
    {
        var grid = EvaluateRows(MakeRows(withNeighbours: true));
        Unfold(grid);
        Emit(grid, builder);
        BuildCornerCaps(builder);
        BuildRivers(builder);
        BuildLakes(grid, builder);
    }

    void Prepare(int sector)
    {
        geo.SectorSamples(sector, out int first, out int count);
        var (back, ahead) = ReachFor(first, count);
        run = new StationRun(geo, context, first, count, back, ahead);
        stations = [.. run.Samples.Zip(run.Along, MakeStation)];
        run.PlanEdges(edges, spans);
        ViewFactors();
        NearLakes();
    }

    /// <summary>The sector that holds the middle of a sharp corner caps all of it, and so must see all of it.</summary>
    (float back, float ahead) ReachFor(int first, int count)
    {
        float start = context.along[first], end = context.along[geo.Wrap(first + count - 1)];
        if (end <= start && geo.Loop) end += context.total;

        float back = Reach, ahead = Reach;
        foreach (var corner in SharpCorners(start, end))
        {
            back = MathF.Max(back, start - corner.From + CornerReach + ThroatLength);
            ahead = MathF.Max(ahead, corner.To - end + CornerReach + ThroatLength);
        }
        return (back, ahead);
    }

    /// <summary>The copy of a distance, whole laps away, that lies nearest to another.</summary>
    float Near(float along, float reference) => Laps.Near(along, reference, geo.Loop ? context.total : 0);
}
