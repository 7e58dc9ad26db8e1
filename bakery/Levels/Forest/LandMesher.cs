namespace Vantor.Bakery.Levels;

/// <summary>
/// Meshes the land with right triangles that are halved until they are true enough, which leaves no cracks: fine by the road,
/// coarse far from it. The grid's heights are then set to those of the mesh, so that what is planted on it stands on what is drawn.
/// </summary>
public sealed class LandMesher
{
    /// <summary>The error allowed by the road, in metres, and how it grows with each metre from there.</summary>
    const float NearError = 2f, ErrorGrowth = 0.028f;

    /// <summary>Cells along a tile's side, within and beyond the near distance from the road.</summary>
    const int NearTile = 16, FarTile = 64;
    const float NearDistance = 420f;

    readonly LandGrid land;

    /// <summary>For the middle of each long side: the worst error below it, as a share of what is allowed.</summary>
    readonly float[] errors;
    readonly List<(Int2 A, Int2 B, Int2 Apex)> triangles = [];

    public LandMesher(LandGrid land)
    {
        (this.land, errors, TileAt) = (land, new float[land.heights.Length], new int[land.heights.Length]);
        MeasureErrors();
        Split(Int2.Zero, Int2.One * land.Cells, new Int2(land.Cells, 0));
        Split(Int2.One * land.Cells, Int2.Zero, new Int2(0, land.Cells));
        Tiles = [.. triangles.GroupBy(TileOf).Select(MeshTile)];
    }

    public Mesh[] Tiles { get; }

    /// <summary>For each point of the grid, the tile whose mesh lies over it.</summary>
    public int[] TileAt { get; }

    /// <summary>From the smallest triangles up, so that each middle knows the errors of all that would follow from splitting it.</summary>
    void MeasureErrors()
    {
        for (int half = 1; half < land.Cells; half *= 2)
        {
            for (int y = 0; y <= land.Cells; y += half)
            {
                bool oddRow = y / half % 2 == 1;
                for (int x = oddRow ? 0 : half; x <= land.Cells; x += 2 * half)
                    Measure(new Int2(x, y), oddRow ? new Int2(0, half) : new Int2(half, 0), Int2.One * (half / 2));
            }
            for (int y = half; y < land.Cells; y += 2 * half)
            {
                for (int x = half; x < land.Cells; x += 2 * half)
                    Measure(new Int2(x, y), new Int2(half, (x + y) / (2 * half) % 2 == 1 ? half : -half), new Int2(half, 0));
            }
        }
    }

    /// <param name="toChild">Turned by quarters, it leads to the four middles that depend on this one.</param>
    void Measure(Int2 middle, Int2 toEnd, Int2 toChild)
    {
        int index = land.Index(middle);
        float between = (land.heights[land.Index(middle + toEnd)] + land.heights[land.Index(middle - toEnd)]) / 2f;
        errors[index] = Math.Abs(between - land.heights[index]) / (NearError + ErrorGrowth * land.roadDistance[index]);
        for (int turn = 0; turn < 4; turn++, toChild = new Int2(-toChild.Y, toChild.X))
            errors[index] = Math.Max(errors[index], errors[land.Index(middle + toChild)]);
    }

    void Split(Int2 a, Int2 b, Int2 apex)
    {
        var middle = (a + b) / 2;
        bool smallest = Math.Abs(a.X - apex.X) + Math.Abs(a.Y - apex.Y) == 1;
        if (smallest || errors[land.Index(middle)] <= 1f)
        {
            triangles.Add((a, b, apex));
            return;
        }
        Split(apex, a, middle);
        Split(b, apex, middle);
    }

    (Int2, int) TileOf((Int2 A, Int2 B, Int2 Apex) triangle)
    {
        var centre = (triangle.A + triangle.B + triangle.Apex) / 3;
        int side = land.roadDistance[land.Index(centre / NearTile * NearTile + Int2.One * (NearTile / 2))] < NearDistance
            ? NearTile
            : FarTile;
        return (centre / side, side);
    }

    Mesh MeshTile(IEnumerable<(Int2 A, Int2 B, Int2 Apex)> tileTriangles, int tile)
    {
        var builder = new MeshBuilder();
        Dictionary<Int2, int> vertices = [];
        Vector3 Point(Int2 point) => land.Plan(land.Index(point)).AtHeight(land.heights[land.Index(point)]);
        int Vertex(Int2 point) => vertices.TryGetValue(point, out int known) ? known : vertices[point] = builder.AddVertex(Point(point));

        foreach (var (a, b, apex) in tileTriangles)
        {
            builder.AddTriangle(Vertex(a), Vertex(b), Vertex(apex));
            Flatten(a, b, apex, tile);
        }
        return builder.ToMesh();
    }

    void Flatten(Int2 a, Int2 b, Int2 apex, int tile)
    {
        TileAt[land.Index(a)] = TileAt[land.Index(b)] = TileAt[land.Index(apex)] = tile;
        if (Math.Abs(a.X - apex.X) + Math.Abs(a.Y - apex.Y) == 1) return;
        var middle = (a + b) / 2;
        land.heights[land.Index(middle)] = (land.heights[land.Index(a)] + land.heights[land.Index(b)]) / 2f;
        Flatten(apex, a, middle, tile);
        Flatten(b, apex, middle, tile);
    }
}
