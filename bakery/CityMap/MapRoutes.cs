namespace Vantor.Bakery.CityMap;

/// <summary>The ribbons, glow models and polylines of one pass, in map space. V is map metres along the road.</summary>
public sealed class MapRoutes
{
    const float Lift = 3f, HalfWidth = 3f, CurtainHeight = 48f;

    readonly MapPass pass;
    readonly Vector3[] line;
    readonly float step;

    public MapRoutes(MapPass pass, Quaternion toMap)
    {
        this.pass = pass;
        line = [.. pass.Line.Select(point => Vector3.Transform(point + new Vector3(0f, Lift, 0f), toMap))];
        // Every point counts the same, so a share of a stage is the same place in its polyline, its V and its track metres.
        step = MapCurves.Length(line) / (line.Length - 1);
    }

    public Bounds Bounds => Bounds.Around(line);

    public Mesh Route()
    {
        // A loop's end stops just short of its start, so that the vertex nearest to the first stage's start has V = 0.
        Mesh mesh = Ribbon([.. line[..^1], Vector3.Lerp(line[^2], line[^1], 0.9f)], 0, isStage: false);
        // It shares its material with the stages' ribbons. Deep bounds sort it behind them.
        mesh.Bounds = Bounds.FromMinMax(mesh.Bounds.Min - new Vector3(0f, 20000f, 0f), mesh.Bounds.Max);
        return mesh;
    }

    public VuviriStageBake Stage(int trackIndex, int ordinal)
    {
        TrackStageDefinition stage = pass.Track.stages[ordinal];
        Vector3[] points = line[stage.centerlineStart..(stage.centerlineEnd + 1)];
        return new VuviriStageBake
        {
            key = $"{pass.Plan.track}_{stage.id}", stageId = stage.id, trackIndex = trackIndex, ordinal = ordinal,
            displayName = stage.AuthoredName, reversedByDefault = stage.reversedByDefault,
            mesh = Ribbon(points, stage.centerlineStart, isStage: true), modelMesh = Glow(points),
            bounds = Bounds.Around(points), focus = points[points.Length / 2], length = step * (points.Length - 1), polyline = points,
        };
    }

    // uv0: side, V, 1 on a stage. The normal is the road's direction; the shader widens the strip across the view.
    Mesh Ribbon(Vector3[] points, int first, bool isStage)
    {
        var builder = new MeshBuilder();
        foreach (int i in MapCurves.Thinned(points, isStage ? 0.3f : 0.6f, 60f))
        {
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                builder.AddVertex(points[i], MapCurves.Tangent(line, first + i));
                builder.Uvs().Add(new Vector4(side, (first + i) * step, isStage ? 1f : 0f, HalfWidth));
            }
            if (i > 0) MapCurves.JoinLastPairs(builder);
        }
        return builder.ToMesh(isStage ? "Stage" : "Route");
    }

    // A curtain of light on the road (uv0: height share, metres), and a round halo at every third point (uv0.zw: its corner).
    Mesh Glow(Vector3[] points)
    {
        var builder = new MeshBuilder();
        foreach (int i in MapCurves.Thinned(points, 0.5f, 30f))
        {
            builder.AddVertex(points[i], uv: new(0f, i * step));
            builder.AddVertex(points[i] + Vector3.Up * CurtainHeight, uv: new(1f, i * step));
            if (i > 0) MapCurves.JoinLastPairs(builder);
        }
        for (int i = 0; i < points.Length; i += 3)
        {
            foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[new(-1f, -1f), new(-1f, 1f), new(1f, -1f), new(1f, 1f)])
            {
                builder.AddVertex(points[i]);
                builder.Uvs().Add(new Vector4(0f, i * step, corner.X, corner.Y));
            }
            MapCurves.JoinLastPairs(builder);
        }
        return builder.ToMesh("StageModel");
    }
}
