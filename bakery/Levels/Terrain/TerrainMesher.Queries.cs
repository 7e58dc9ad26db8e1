namespace Vantor.Bakery.Levels;

// Answers about the ground that need no mesh.
public sealed partial class TerrainMesher
{
    /// <summary>The ground at each of a sector's own samples, for the ribbons that this thread is building.</summary>
    [ThreadStatic] static (GroundProbe Ground, int First, int Samples) feet;

    /// <summary>Evaluates the ground of a sector once, for many questions; none when the level has no ground.</summary>
    public static GroundProbe BeginProbe(LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector)
    {
        if (BeginFrame(g, ctx, data, sector) is not { } terrain) return null;

        var grid = terrain.EvaluateRows(terrain.MakeRows(withNeighbours: false));
        Unfold(grid);
        return new GroundProbe(terrain, grid);
    }

    /// <summary>One height, at the price of preparing the whole sector: use <see cref="BeginProbe"/> for more.</summary>
    public static bool HeightAt(
        LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector, float along, int side, float lateral, out float y)
    {
        var terrain = BeginFrame(g, ctx, data, sector);
        y = terrain?.HeightAt(along, side, lateral) ?? 0;
        return terrain != null;
    }

    /// <summary>Makes <see cref="FootHeight"/> answer for a sector on this thread, until <see cref="EndFeet"/>.</summary>
    public static bool PrepareFeet(LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector)
    {
        EndFeet();
        if (BeginFrame(g, ctx, data, sector) is not { } terrain) return false;

        var rows = terrain.MakeRows(withNeighbours: true).FindAll(row => row.sample);
        feet = (new GroundProbe(terrain, terrain.EvaluateRows(rows)), rows[0].IsNeighbour ? 1 : 0, rows.Count(row => !row.IsNeighbour));
        return true;
    }

    /// <summary>The ground under the foot of a ribbon at the sector's <paramref name="k"/>-th sample.</summary>
    public static bool FootHeight(int k, int side, float lateral, out float y)
    {
        bool known = k >= 0 && k < feet.Samples;
        y = known ? feet.Ground.RowAt(feet.First + k, side, lateral).X : 0;
        return known;
    }

    public static void EndFeet() => feet = default;

    /// <summary>Counts the edge vertices of a road mesh that meet the ground's first column exactly, or within 0.2 m.</summary>
    public static void SeamCheck(Mesh ground, Mesh roadMesh, out int exact, out int near)
    {
        const int PerCrossSection = 11, LeftEdge = 1, RightEdge = 9;
        exact = near = 0;
        if (ground is not { VertexCount: > 0 } || roadMesh is not { VertexCount: > 0 }) return;

        Vector3[] seats = [.. FirstSubmeshVertices(ground).Where((_, i) => i % Columns == 0)];
        foreach (var section in FirstSubmeshVertices(roadMesh).Chunk(PerCrossSection).Where(section => section.Length == PerCrossSection))
        {
            foreach (var edge in new[] { section[LeftEdge], section[RightEdge] })
            {
                float gap = seats.Select(seat => Vector3.Distance(seat, edge)).DefaultIfEmpty(float.MaxValue).Min();
                if (gap == 0) exact++;
                else if (gap < 0.2f) near++;
            }
        }
    }

    /// <summary>How far out from the centre line the ground begins.</summary>
    public float SeatX(float along, int side) => SideProfile(At(along), side).seatX;

    /// <summary>A point beside the road, at height 0.</summary>
    public Vector3 PlanPoint(float along, int side, float lateral) => At(along).Plan(side, lateral).AtHeight(0);

    static IEnumerable<Vector3> FirstSubmeshVertices(Mesh mesh) =>
        mesh.ReadPositions().Take(mesh.ReadIndices(0).DefaultIfEmpty(-1).Max() + 1);

    float HeightAt(float along, int side, float lateral) => new GroundProbe(this, EvaluateRows([NewRow(along)])).RowAt(0, side, lateral).X;
}
