namespace Vantor.Bakery.Levels;

/// <summary>What strips need to know of the road that they run beside. Laterals count from its centre line.</summary>
public interface IStripRoad
{
    float SeatAt(int side, float along);

    /// <summary>Where the ground that strips may use ends.</summary>
    float BandEnd(int side, float along);

    bool Project(Vector3 world, out float along, out int side, out float lateral);
}

/// <summary>A level's road as strips see it.</summary>
public sealed class StripRoad(LevelLayout layout) : IStripRoad
{
    public float SeatAt(int side, float along) => layout.Geometry.Sample(layout.SampleAt(along)).Width(side) + layout.RoadStyle.lipRun;

    public float BandEnd(int side, float along) => layout.Geometry.Edge(layout.SampleAt(along), side);

    public bool Project(Vector3 world, out float along, out int side, out float lateral)
    {
        int nearest = layout.Geometry.NearestSample(world.XZ);
        RoadSample road = layout.Geometry.Sample(nearest);
        float across = Vector2.Dot(world.XZ - road.Plan, road.right.XZ);
        along = layout.Context.along[nearest] + Vector2.Dot(world.XZ - road.Plan, road.forward.XZ);
        (side, lateral) = (across < 0f ? Sides.Left : Sides.Right, MathF.Abs(across));
        return lateral <= layout.Geometry.Settings.hardCap;
    }
}
