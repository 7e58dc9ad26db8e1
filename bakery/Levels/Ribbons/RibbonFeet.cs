/*
 * Measures how steeply the ground runs along the foot of the forest's edge and keeps a value for
 * each sample and side in state fetched from LevelScope. Until Measure has run, Steepness gives 0,
 * which RibbonMesher's RoomAt takes for even ground and so shrinks no trees there.
 */
namespace Vantor.Bakery.Levels;

/// <summary>The ground along the foot of the forest's edge.</summary>
public static class RibbonFeet
{
    sealed class State
    {
        public float[] left = [], right = [];
    }

    static State Level => LevelScope.State<State>();

    /// <summary>How many metres the ground rises or falls a metre, to the neighbouring samples; none until it is measured.</summary>
    public static float Steepness(int sample, int side) => (side < 0 ? Level.left : Level.right).ElementAtOrDefault(sample);

    public static void Measure(LevelLayout layout, LevelGround ground) =>
        (Level.left, Level.right) = (SteepnessAlong(layout, ground, Sides.Left), SteepnessAlong(layout, ground, Sides.Right));

    public static Vector3[] Along(LevelLayout layout, LevelGround ground, int side) =>
        [.. Enumerable.Range(0, layout.Geometry.SampleCount).Select(i => FootAt(layout, ground, i, side))];

    static Vector3 FootAt(LevelLayout layout, LevelGround ground, int sample, int side)
    {
        ground.PointAt(layout.Context.along[sample], side, layout.Geometry.Edge(sample, side), out var foot);
        return foot;
    }

    static float[] SteepnessAlong(LevelLayout layout, LevelGround ground, int side)
    {
        LevelGeometry g = layout.Geometry;
        Vector3[] feet = Along(layout, ground, side);
        // The distance counts as at least 0.1 m, so that feet nearly on one spot can't divide by
        // zero: a rise of 2 m over 0.02 m gives 20, not 100.
        float Slope(int from, int to) => MathF.Abs(feet[to].Y - feet[from].Y) / MathF.Max(Vector2.Distance(feet[from].XZ, feet[to].XZ), 0.1f);
        return [.. feet.Select((_, i) => MathF.Max(Slope(g.Wrap(i - 1), i), Slope(i, g.Wrap(i + 1))))];
    }
}
