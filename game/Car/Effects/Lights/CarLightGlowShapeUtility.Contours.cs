/*
 * Turns glow shapes and cutouts into outlines made of chart points. The BuildContour overloads
 * give an empty list for an invalid region and otherwise go through ContourOf to
 * AppendPrimitiveContour, which copies a polygon's points or places and turns the ones
 * LocalContour lays out around the origin. Sizes come from the helpers that the distance code uses
 * too, so both put an edge in the same place.
 */
using static Vantor.Car.Effects.CarLightGlowShapeType;

namespace Vantor.Car.Effects;

public static partial class CarLightGlowShapeUtility
{
    /// <param name="inner">Asks a donut for the outline of its hole.</param>
    public static List<Vector2> BuildContour(CarLightGlowShape shape, int curvedSegments, bool inner)
    {
        if (IsFullLens(shape)) return [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];
        return IsValid(shape) ? ContourOf(shape, curvedSegments, inner) : [];
    }

    public static List<Vector2> BuildContour(CarLightGlowCutout cutout, int curvedSegments, bool inner) =>
        IsValid(cutout) ? ContourOf(cutout, curvedSegments, inner) : [];

    public static void AppendPrimitiveContour(List<Vector2> result, ICarLightGlowRegion region, int curvedSegments, bool inner)
    {
        if (region.RegionShape == Polygon)
        {
            // Polygon points already lie in the chart, so centre, rotation and segment count do
            // not apply to them.
            result.AddRange(region.RegionPolygon ?? []);
            return;
        }
        var local = LocalContour(region, Maths.Clamp(curvedSegments, 12, 96), inner);
        result.AddRange(local.Select(point => region.RegionCenter + point.Rotated(region.RegionRotation)));
    }

    static List<Vector2> ContourOf(ICarLightGlowRegion region, int curvedSegments, bool inner)
    {
        var contour = new List<Vector2>();
        AppendPrimitiveContour(contour, region, curvedSegments, inner);
        return contour;
    }

    static IEnumerable<Vector2> LocalContour(ICarLightGlowRegion region, int segments, bool inner)
    {
        var half = HalfExtents(region);
        float radius = CornerOf(region);
        var core = half - new Vector2(radius);
        int steps = Math.Max(3, segments / 4);
        // Both ends are included, and the gap between one arc's end and the next one's start
        // becomes a straight side. With half extents (3, 1) and radius 1, core is (2, 0), so a
        // capsule's caps are centred at x = 2 and x = -2.
        IEnumerable<Vector2> Arc(float x, float y, float from, float to) => Enumerable.Range(0, steps + 1)
            .Select(i => core * new Vector2(x, y) + Vector2.FromAngle(from + (to - from) * i / steps) * radius);

        var radii = region.RegionShape == Donut && inner ? half * InnerRatio(region) : half;
        return region.RegionShape switch
        {
            Rectangle => [-half, new(half.X, -half.Y), half, new(-half.X, half.Y)],
            RoundedRectangle => [.. Arc(1, 1, 0, 90), .. Arc(-1, 1, 90, 180), .. Arc(-1, -1, 180, 270), .. Arc(1, -1, 270, 360)],
            Capsule when half.Y <= half.X => [.. Arc(1, 0, -90, 90), .. Arc(-1, 0, 90, 270)],
            Capsule => [.. Arc(0, 1, 0, 180), .. Arc(0, -1, 180, 360)],
            _ => Enumerable.Range(0, segments).Select(i => radii * Vector2.FromAngle(360f * i / segments)),
        };
    }
}
