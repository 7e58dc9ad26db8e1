/*
 * Walks from the first shore control to the last in even steps of at most 8 m, placing a near and
 * a far point at each. Both are offset from the road's centre line towards the water's side, so
 * the outline follows the bends. The lowest centre height sampled sets the water level.
 */
namespace Vantor.Bakery.Levels;

/// <summary>Lays out a lake or a river from its near shore and its width.</summary>
public static class WaterOutline
{
    const float Step = 8f, LongestEnd = 40f, KeepFromRoad = 1.5f;

    /// <summary>Its ends are rounded, and its level is counted from the lowest point of the road beside it.</summary>
    public static WaterBody Of(LevelLayout layout, LevelSource.Water water)
    {
        List<Vector2> shore = SpanPlanning.ControlsOf(layout, water.Shore);
        shore.Sort((a, b) => a.X.CompareTo(b.X));
        float start = shore[0].X, end = shore[^1].X, rounding = MathF.Min(water.Width / 2f, LongestEnd);
        int steps = Math.Max(2, Maths.CeilToInt((end - start) / Step));
        List<Vector2> near = [], far = [];
        float lowest = float.MaxValue;
        for (int k = 0; k <= steps; k++)
        {
            float along = Maths.Lerp(start, end, (float)k / steps);
            // At least 1, since the control before it is read too; the first sample lies between
            // controls 0 and 1.
            int next = Math.Max(1, shore.FindIndex(point => point.X >= along - 0.01f));
            float lateral = Maths.SmoothStep(shore[next - 1].Y, shore[next].Y, Maths.InverseLerp(shore[next - 1].X, shore[next].X, along));
            float fromEnd = Maths.Clamp01(MathF.Min(along - start, end - along) / rounding);
            // A quarter circle: 5 m from an end with a rounding of 10 m, fromEnd is 0.5 and the
            // width 0.87 of the full one. The floor of 0.15 keeps the tips from closing to a
            // point.
            float width = water.Width * MathF.Max(0.15f, MathF.Sqrt(fromEnd * (2f - fromEnd)));
            Vector3 centre = layout.Point(along), outward = layout.Geometry.Sample(layout.SampleAt(along)).right * water.Side;
            near.Add((centre + outward * lateral).XZ);
            // Inserted at the front, so the far shore runs back from end to start and near
            // followed by far makes one loop.
            far.Insert(0, (centre + outward * (lateral + width * (0.8f + 0.4f * Noise.Perlin(along / 45f, 0.5f)))).XZ);
            lowest = MathF.Min(lowest, centre.Y);
        }
        return new WaterBody
        {
            name = water.Name,
            kind = water.Kind,
            level = lowest - water.Below,
            outline = [.. near, .. far],
            carve = true,
            keepFromRoad = KeepFromRoad,
        };
    }
}
