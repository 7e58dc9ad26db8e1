namespace Vantor.Bakery.Levels;

/// <summary>What cars that leave the road in a job or a scene stand on: side roads, paving, and the ground of every pad.</summary>
public static class OffRoadFloor
{
    const float Step = 2.5f;

    /// <summary>Bare ground is set this much lower, so that it never shows through the paving on it.</summary>
    const float Sink = 0.03f;

    public static MeshBuilder Of(LevelLayout layout, LevelGround ground)
    {
        var floor = new MeshBuilder();
        foreach (var (sector, record) in layout.Sectors.Index())
        {
            Mesh sideRoads = RoadSurfaceMesher.SideRoadsOf(layout, sector);
            if (sideRoads.VertexCount > 0) Add(floor, sideRoads, sideRoads.ReadIndices(0));
            if (record.frontage is { VertexCount: > 0 } paving) Add(floor, paving, paving.ReadTriangles());
        }
        foreach (PadSpans.Pad pad in PadSpans.All) AddPad(floor, layout, ground, pad);
        return floor;
    }

    static void Add(MeshBuilder floor, Mesh mesh, int[] triangles)
    {
        floor.Indices().AddRange(ModelCache.Renumbered(triangles, floor.VertexCount, mirrored: false));
        floor.Positions.AddRange(mesh.ReadPositions());
    }

    static void AddPad(MeshBuilder floor, LevelLayout layout, LevelGround ground, in PadSpans.Pad pad)
    {
        int rows = Math.Max(1, Maths.CeilToInt((pad.end - pad.start) / Step)), columns = Maths.CeilToInt(pad.depth / Step) + 1;
        for (int row = 0; row <= rows; row++)
        {
            float along = Maths.Lerp(pad.start, pad.end, (float)row / rows);
            float width = layout.Geometry.Sample(layout.SampleAt(along)).Width(pad.side);
            for (int column = 0; column <= columns; column++)
            {
                ground.PointAt(along, pad.side, width + (pad.depth + 1f) * column / columns, out Vector3 point);
                int v = floor.AddVertex(point + Vector3.Down * Sink), before = v - columns - 1;
                if (row == 0 || column == 0) continue;
                floor.AddTriangleFacing(before - 1, before, v, Vector3.Up);
                floor.AddTriangleFacing(before - 1, v, v - 1, Vector3.Up);
            }
        }
    }
}
