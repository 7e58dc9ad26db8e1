/*
 * Measures glow shapes by signed distance and turns that distance into brightness. SignedDistance
 * picks the lens box or PrimitiveDistance, then SubtractCutouts carves the holes; BakedWeight maps
 * the result to a weight, using MinimumRadius to scale the depth inside. All of it is stateless
 * and works in chart units. The validity checks come first, because PrimitiveDistance itself takes
 * a region that is not null.
 */
using System.Runtime.InteropServices;
using static Vantor.Car.Effects.CarLightGlowShapeType;

namespace Vantor.Car.Effects;

/// <summary>The geometry of glow shapes in a light chart. Distances are negative inside, and infinite where there is no region.</summary>
public static partial class CarLightGlowShapeUtility
{
    /// <summary>
    /// Matches the emission mask, whose two tiles hold the weights of four shapes each.
    /// </summary>
    public const int MaxPackedShapes = 8;

    const float Tiny = 0.0001f;

    public static bool IsFullLens(CarLightGlowShape shape) => shape?.shape == FullLens;

    public static bool IsValid(CarLightGlowShape shape) => IsFullLens(shape) || IsValidRegion(shape);

    /// <summary>
    /// A null cutout passes the first test, since null is not FullLens, and is turned down by
    /// IsValidRegion. A cutout over the full lens would leave nothing to glow.
    /// </summary>
    public static bool IsValid(CarLightGlowCutout cutout) => cutout?.shape != FullLens && IsValidRegion(cutout);

    /// <summary>
    /// A missing polygon has a null count, and null &gt;= 3 is false. The size test holds for
    /// polygons as well.
    /// </summary>
    public static bool IsValidRegion(ICarLightGlowRegion? region) => region != null
        && (region.RegionShape != Polygon || region.RegionPolygon?.Count >= 3)
        && region.RegionSize.X > Tiny && region.RegionSize.Y > Tiny;

    public static bool HasCutouts(CarLightGlowShape shape) => shape?.cutouts?.Any(IsValid) == true;

    public static Vector2 Center(CarLightGlowShape? shape)
    {
        if (shape == null || IsFullLens(shape)) return new Vector2(0.5f);
        // The mean of the corners, not the centroid of the area: closely spaced corners pull it
        // towards them, and it can lie outside a concave polygon.
        return HasPoints(shape) ? shape.polygon.Aggregate(Vector2.Add) / shape.polygon.Count : shape.center;
    }

    public static float SignedDistance(CarLightGlowShape shape, Vector2 point)
    {
        if (!IsValid(shape)) return float.PositiveInfinity;
        return SubtractCutouts(shape, point, IsFullLens(shape) ? LensDistance(point) : PrimitiveDistance(shape, point));
    }

    public static float SubtractCutouts(CarLightGlowShape shape, Vector2 point, float distance)
    {
        // A point is left in the shape only if it is outside the cutout. At -0.2 in the shape and
        // -0.05 in the cutout, the result is 0.05, which is outside. An invalid cutout is
        // infinitely far away, so its negative never wins, and a null list gives an empty span.
        foreach (var cutout in CollectionsMarshal.AsSpan(shape.cutouts)) distance = Math.Max(distance, -CutoutDistance(cutout, point));
        return distance;
    }

    public static float CutoutDistance(CarLightGlowCutout cutout, Vector2 point) =>
        IsValid(cutout) ? PrimitiveDistance(cutout, point) : float.PositiveInfinity;

    public static float LensDistance(Vector2 point) => BoxDistance(point - new Vector2(0.5f), new Vector2(0.5f));

    public static float PrimitiveDistance(ICarLightGlowRegion region, Vector2 point)
    {
        if (region.RegionShape == Polygon) return PolygonDistance(point, CollectionsMarshal.AsSpan(region.RegionPolygon));
        // Turning the point back by the region's rotation lets the formulas below work with
        // upright shapes around the origin.
        var local = Rotate(point - region.RegionCenter, -region.RegionRotation * Maths.Deg2Rad);
        var half = HalfExtents(region);
        float corner = CornerOf(region);
        // Round corners come from shrinking the box by the radius and growing the result again: a
        // capsule of half extents (3, 1) becomes a box of (2, 0), and a point at (4, 0) is 2 - 1 =
        // 1 away. A donut is its outer ellipse with the inner one cut out.
        return region.RegionShape switch
        {
            Circle or Ellipse => EllipseDistance(local, half),
            Rectangle or RoundedRectangle or Capsule => BoxDistance(local, half - new Vector2(corner)) - corner,
            Donut => Math.Max(EllipseDistance(local, half), -EllipseDistance(local, half * InnerRatio(region))),
            _ => float.PositiveInfinity,
        };
    }

    /// <summary>How brightly a shape glows at a point of the chart, from 0 to 1.</summary>
    public static float BakedWeight(CarLightGlowShape shape, Vector2 point, float patternValue)
    {
        const float leastFalloff = 0.2f, patternLow = 0.62f, patternRange = 0.66f;
        float distance = SignedDistance(shape, point);
        if (float.IsPositiveInfinity(distance)) return 0;
        if (distance <= 0 && shape.fillMode == CarLightGlowFillMode.Solid) return 1;
        // This also guards the division by spread below and keeps the base of the power above 0.
        if (distance > 0 && (shape.spread <= 0.00001f || distance >= shape.spread)) return 0;

        // Outside, with outerGlow 0.8, falloff 1 and a distance of half the spread, brightness is
        // 0.4. Inside, it climbs from edgeBrightness at the rim to 1 at full depth.
        float brightness = distance > 0
            ? Maths.Clamp01(shape.outerGlow) * MathF.Pow(1 - distance / shape.spread, Math.Max(shape.spreadFalloff, leastFalloff))
            : Maths.Lerp(shape.edgeBrightness, 1, MathF.Pow(Depth01(shape, distance), Math.Max(shape.coreFalloff, leastFalloff)));
        // Pattern values from 0 to 1 become factors from 0.62 to 1.28. An influence of 0 leaves
        // the brightness alone, and 2 doubles the deviation, so 0.62 acts as 0.24.
        float pattern = patternLow + patternRange * Maths.Clamp01(patternValue);
        return Maths.Clamp01(brightness * (1 + (pattern - 1) * Maths.Clamp(shape.patternInfluence, 0, 2)));
    }

    /// <summary>The depth at which a hot centre is at its brightest.</summary>
    public static float MinimumRadius(CarLightGlowShape shape)
    {
        // Half the width of the ring: with an extent radius of 0.2 and an inner ratio of 0.5 the
        // ring runs from 0.1 to 0.2, and its middle is 0.05 deep.
        if (shape?.shape == Donut) return ExtentRadius(shape) / 2 * (1 - InnerRatio(shape));
        if (!HasPoints(shape)) return ExtentRadius(shape);
        // The centre may lie near the edge, outside the polygon or in a cutout, where its depth is
        // tiny or negative. A quarter of the extent radius is then the floor.
        return Math.Max(-SignedDistance(shape!, Center(shape)), Math.Max(ExtentRadius(shape) / 4, Tiny));
    }

    /// <summary>Half the smaller extent.</summary>
    public static float ExtentRadius(CarLightGlowShape? shape)
    {
        if (shape == null) return 0;
        if (IsFullLens(shape)) return 0.5f;
        var size = HasPoints(shape) ? shape.polygon.Aggregate(Vector2.Max) - shape.polygon.Aggregate(Vector2.Min) : Vector2.Abs(shape.size);
        return Math.Min(size.X, size.Y) / 2;
    }

    public static float BoxDistance(Vector2 p, Vector2 half)
    {
        var outside = Vector2.Abs(p) - half;
        // The first term counts inside, as the distance to the nearest side; the second counts
        // outside, and measures diagonally past a corner. One of them is always 0.
        return Math.Min(Math.Max(outside.X, outside.Y), 0) + Vector2.Max(outside, Vector2.Zero).Length();
    }

    /// <summary>
    /// Exact for a circle and an estimate for other ellipses, though the edge is at 0 for both:
    /// with radii (2, 1) the point (4, 0) gives 1, while it is 2 away. Neither radius may be 0.
    /// </summary>
    public static float EllipseDistance(Vector2 p, Vector2 radius) => Math.Min(radius.X, radius.Y) * ((p / radius).Length() - 1);

    public static float PointSegmentDistance(Vector2 p, Vector2 a, Vector2 b)
    {
        var along = b - a;
        // A segment of almost no length counts as its starting point, which avoids dividing by
        // zero.
        float share = along.LengthSquared() > 1e-7f ? Maths.Clamp01(Vector2.Dot(p - a, along) / along.LengthSquared()) : 0;
        return Vector2.Distance(p, a + along * share);
    }

    public static float PolygonDistance(Vector2 point, ReadOnlySpan<Vector2> polygon)
    {
        float nearest = float.PositiveInfinity;
        bool inside = false;
        for (int i = 0; i < polygon.Length; i++)
        {
            // Starting with the last corner closes the polygon, so its first point need not be
            // repeated at the end.
            Vector2 from = polygon[i == 0 ? ^1 : i - 1], to = polygon[i];
            nearest = Math.Min(nearest, PointSegmentDistance(point, from, to));
            // Each edge crossed by a ray towards positive X flips the state, so an odd count means
            // inside. The strict comparison counts a shared corner once, and a horizontal edge
            // fails it before the division by its zero height.
            inside ^= point.Y < to.Y != point.Y < from.Y && point.X < from.X + (point.Y - from.Y) * (to.X - from.X) / (to.Y - from.Y);
        }
        return inside ? -nearest : nearest;
    }

    /// <summary>Counter-clockwise.</summary>
    public static Vector2 Rotate(Vector2 point, float radians) => point.Rotated(radians * Maths.Rad2Deg);

    static bool HasPoints(CarLightGlowShape? shape) => shape is { shape: Polygon, polygon.Count: > 0 };

    static float Depth01(CarLightGlowShape shape, float distance) => Maths.Clamp01(-distance / Math.Max(MinimumRadius(shape), Tiny));

    static Vector2 HalfExtents(ICarLightGlowRegion region) => Vector2.Max(region.RegionSize / 2, new Vector2(Tiny));

    /// <summary>
    /// The limits leave both a hole and a ring, whatever the data says.
    /// </summary>
    static float InnerRatio(ICarLightGlowRegion region) => Maths.Clamp(region.RegionInnerRatio, 0.05f, 0.95f);

    /// <summary>The radius of a box's corners: a capsule is a box that is as round as it can be.</summary>
    static float CornerOf(ICarLightGlowRegion region)
    {
        var half = HalfExtents(region);
        // The corner radius is a share of the smaller full extent: 0.25 on half extents (0.3, 0.1)
        // gives 0.05, and 0.5 or more is fully round.
        return Math.Min(half.X, half.Y) * region.RegionShape switch
        {
            Capsule => 1,
            RoundedRectangle => Maths.Clamp01(2 * region.RegionCornerRadius),
            _ => 0,
        };
    }
}
