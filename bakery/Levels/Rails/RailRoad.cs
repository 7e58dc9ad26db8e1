namespace Vantor.Bakery.Levels;

/// <summary>The piece of road nearest to a point of a railway. Laterals count from the road's centre line and are not negative.</summary>
public struct RailRoadPoint
{
    public int sample, sector, side;
    public float along, lateral;
    public float rise;              // of the point above the road's surface
    public float roadHalf, clear, forestEdge;
    public Vector3 forward;
}

/// <summary>What a railway needs to know of the road that it runs beside.</summary>
public interface IRailRoad
{
    bool AnchorWorld(int node, float offset, float lateral, float height, out Vector3 world);

    bool Near(Vector3 world, float reach, out RailRoadPoint road);
}

/// <summary>A level's road as railways see it.</summary>
public sealed class RailRoad(LevelLayout layout) : IRailRoad
{
    readonly LevelGeometry g = layout.Geometry;

    public bool AnchorWorld(int node, float offset, float lateral, float height, out Vector3 world)
    {
        float along = layout.Along(node, offset);
        RoadSample road = g.Sample(layout.SampleAt(along));
        world = layout.Point(along) + road.right * lateral;
        world.Y = SurfaceAt(layout.Point(along), road, lateral) + height;
        return true;
    }

    public bool Near(Vector3 world, float reach, out RailRoadPoint road)
    {
        int sample = g.NearestSample(world.XZ);
        RoadSample nearest = g.Sample(sample);
        float across = Vector2.Dot(world.XZ - nearest.Plan, nearest.right.XZ), ahead = Vector2.Dot(world.XZ - nearest.Plan, nearest.forward.XZ);
        int side = across < 0f ? Sides.Left : Sides.Right;
        float along = layout.Context.along[sample] + ahead;
        if (g.Loop) along = Maths.Repeat(along, layout.Length);
        road = new RailRoadPoint
        {
            sample = sample,
            sector = g.SectorOfSegment(g.SegmentOf(sample)),
            side = side,
            along = along,
            lateral = MathF.Abs(across),
            rise = world.Y - SurfaceAt(layout.Point(along), nearest, across),
            roadHalf = nearest.Width(side),
            clear = g.Clear(sample, side),
            forestEdge = g.Edge(sample, side),
            forward = nearest.forward,
        };
        return Vector2.Distance(world.XZ, nearest.Plan) <= reach;
    }

    /// <summary>The banked surface, which runs on level beyond the asphalt's edge.</summary>
    static float SurfaceAt(Vector3 centre, in RoadSample road, float lateral) =>
        centre.Y + RoadFrame.Slope(road.bank) * Math.Clamp(lateral, -road.widthLeft, road.widthRight);
}
