namespace Vantor.Bakery.Levels;

/// <summary>The water that lies beyond the roadside's own ground, over the hollow that the mountain leaves for it.</summary>
public static class OpenWaterMesher
{
    const float Cell = 8f;

    /// <summary>Where it overlaps the water near the road, it lies this far under it.</summary>
    const float Sink = 0.04f;

    /// <summary>Each cell goes to the sector whose road is nearest; the sub-meshes are those of the ground.</summary>
    public static void Build(LevelLayout layout)
    {
        Dictionary<int, MeshBuilder> builders = [];
        foreach (WaterSpans.Body body in WaterSpans.All.Where(body => !body.distant))
        {
            Int2 low = Int2.Floor(body.min / Cell), high = Int2.Floor(body.max / Cell);
            for (int z = low.Y; z <= high.Y; z++)
            {
                for (int x = low.X; x <= high.X; x++) AddCell(layout, body, new Vector2(x, z) * Cell, builders);
            }
        }
        foreach (var (sector, record) in layout.Sectors.Index()) record.openWater = builders.GetValueOrDefault(sector)?.ToMesh();
    }

    static void AddCell(LevelLayout layout, WaterSpans.Body body, Vector2 low, Dictionary<int, MeshBuilder> builders)
    {
        LevelGeometry g = layout.Geometry;
        Vector2[] corners = [low, low + new Vector2(Cell, 0f), low + new Vector2(Cell), low + new Vector2(0f, Cell)];
        if (corners.All(corner => WaterSpans.Inside(body, corner) < 0f) || corners.All(corner => OnRoadside(g, corner))) return;

        int sector = g.SectorOfSegment(g.SegmentOf(g.NearestSample(low)));
        if (!builders.TryGetValue(sector, out MeshBuilder builder)) builders[sector] = builder = new MeshBuilder();
        int first = builder.VertexCount, submesh = TerrainMesher.SubCount + body.kind;
        foreach (Vector2 corner in corners)
        {
            float toShore = WaterSpans.Inside(body, corner), flow = body.still ? 0f : layout.Context.along[g.NearestSample(corner)];
            var depthAndFlow = new Vector2(0.5f * Maths.Clamp01(toShore / MathF.Max(body.deepAfter, 0.1f)), flow);
            int vertex = builder.AddVertex(corner.AtHeight(body.level - Sink), Vector3.Up, depthAndFlow);

            // The mountain's coarse shore never lies exactly on the outline, so no foam is drawn there.
            builder.SetUv(1, vertex, new Vector2(MathF.Max(toShore, 0f) + 2f, 0f));
        }
        builder.AddTriangleFacing(first, first + 1, first + 2, Vector3.Up, submesh);
        builder.AddTriangleFacing(first, first + 2, first + 3, Vector3.Up, submesh);
    }

    static bool OnRoadside(LevelGeometry g, Vector2 point)
    {
        int nearest = g.NearestSample(point);
        Vector2 offset = point - g.Sample(nearest).Plan;
        return offset.Length() < g.Edge(nearest, Vector2.Dot(offset, g.Sample(nearest).right.XZ) < 0f ? Sides.Left : Sides.Right);
    }
}
