/*
 * Fits an ellipse round the map's roads and pulls a camera's focus back into it. Around measures
 * the points along the roads' own axis and across it, and sizes the ellipse from their box. Clamp
 * measures a focus the same way and scales its offset down when it lies outside.
 */
namespace Vantor.CityMap;

/// <summary>The ellipse on the ground within which the map camera may look. It is flattened towards the bottom of the screen.</summary>
public readonly record struct FocusLimit(
    Vector2 Centre, Vector2 Axis, Vector2 Radii, Vector2 ScreenUp = default, float DownwardStart = 0f,
    float DownwardLimit = float.PositiveInfinity)
{
    const float SmallestRadius = 300f, Margin = 150f, ElasticShare = 0.15f;

    /// <summary>Lies along the roads' main direction, and also takes in the extra point.</summary>
    public static FocusLimit Around(IReadOnlyList<Vector2> roads, Vector2? extra, Vector2 screenUp, float downwardLimit)
    {
        // Needs at least one road, since Aggregate throws on an empty list.
        Vector2 mean = roads.Aggregate(Vector2.Add) / roads.Count, squares = Vector2.Zero;
        float product = 0f;
        foreach (Vector2 point in roads)
        {
            Vector2 offset = point - mean;
            squares += offset * offset;
            product += offset.X * offset.Y;
        }
        // The direction in which the roads spread most; the extra point widens the box but does
        // not turn it.
        Vector2 axis = Vector2.FromAngle(0.5f * MathF.Atan2(2f * product, squares.X - squares.Y) * Maths.Rad2Deg);
        IEnumerable<Vector2> points = extra is { } place ? roads.Append(place) : roads;
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (Vector2 point in points)
        {
            Vector2 turned = AlongAndAcross(point - mean, axis);
            (min, max) = (Vector2.Min(min, turned), Vector2.Max(max, turned));
        }
        Vector2 middle = (min + max) / 2f, centre = mean + axis * middle.X + new Vector2(-axis.Y, axis.X) * middle.Y;
        // An ellipse through a box's corners has √2 times its half-sizes as radii: 400 gives about
        // 566, and 716 with the margin.
        Vector2 radii = Vector2.Max(new Vector2(SmallestRadius), (max - min) / 2f * MathF.Sqrt(2f) + new Vector2(Margin));
        float lowest = MathF.Max(0f, points.Max(point => -Vector2.Dot(point - centre, screenUp)));
        return new FocusLimit(centre, axis, radii, screenUp, lowest, downwardLimit);
    }

    /// <param name="elastic">Gives a little, with growing resistance, as under a finger.</param>
    public Vector3 Clamp(Vector3 focus, bool elastic)
    {
        Vector2 offset = focus.XZ - Centre;
        float downward = MathF.Max(0f, -Vector2.Dot(offset, ScreenUp) - DownwardStart) / DownwardLimit;
        // What lies below DownwardStart counts as a third coordinate, which shortens the reach
        // towards the screen's bottom.
        float outside = new Vector3(AlongAndAcross(offset, Axis) / Radii, downward).Length();
        if (outside <= 1f) return focus;

        Vector2 edge = offset / outside;
        float reach = ElasticShare * MathF.Min(Radii.X, Radii.Y);
        // The give levels off at reach: where that is 45, a pull 45 past the edge yields about 28.
        if (elastic) edge += offset.Normalized() * reach * (1f - MathF.Exp(-Vector2.Distance(offset, edge) / reach));
        return (Centre + edge).AtHeight(focus.Y);
    }

    static Vector2 AlongAndAcross(Vector2 offset, Vector2 axis) => new(Vector2.Dot(offset, axis), offset.Y * axis.X - offset.X * axis.Y);
}
