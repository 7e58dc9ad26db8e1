/*
 * Draws the level from above, with one scale for both directions. Lines are painted in the order
 * they are added, so the order of the loops is the stacking: grid, forest, then road and walls.
 * The forest has a loop of its own, because in a shared one the strips of a later sample would
 * cover road already drawn.
 */
using Vantor.Bakery.Levels;

namespace Vantor.Tools;

/// <summary>A level from above on a 100 m grid: stages, leg names, the reach of the forest (blue where a view opens) and walls.</summary>
public sealed class PlanSubject : LevelChartSubject
{
    const float Grid = 100f;

    static readonly Color Forest = Color.Parse("#1B4633"), View = Color.Parse("#2C5F96"), Wall = Color.Parse("#9A968C");

    public override string Name => "plan";
    public override Int2 Size => new(1400, 1600);

    protected override void Draw(Chart chart, Vector2 size)
    {
        Bounds land =
            Bounds.Around([.. Enumerable.Range(0, Road.SampleCount).Select(i => Road.Sample(i).position)]).Grown(Road.Settings.hardCap);
        Vector2 fit = (size - new Vector2(2f * Margin)) / land.Size.XZ;
        // The smaller ratio lets the whole land fit undistorted. Land of 1260 by 2920 m has 1260
        // by 1460 pixels to fill, so the ratios are 1 and 0.5, and 0.5 is used.
        float scale = MathF.Min(fit.X, fit.Y);
        Vector2 At(Vector2 plan) => size / 2f + (plan - land.Center.XZ) * scale;

        foreach (float x in Ticks(land.Min.X, land.Max.X, Grid)) chart.Line(At(new(x, land.Min.Z)), At(new(x, land.Max.Z)), 1f, Chart.Rule);
        foreach (float z in Ticks(land.Min.Z, land.Max.Z, Grid)) chart.Line(At(new(land.Min.X, z)), At(new(land.Max.X, z)), 1f, Chart.Rule);

        // A negative Next means that no sample follows, so there is nothing to join.
        int[] steps = [.. Enumerable.Range(0, Road.SampleCount).Where(i => Road.Next(i) >= 0)];
        foreach (var (i, side) in steps.SelectMany(i => new[] { (i, Sides.Left), (i, Sides.Right) }))
        {
            RoadSample s = Road.Sample(i);
            chart.Line(At(s.Plan), At(s.Beside(side, Road.Edge(i, side))), 5f * scale, Color.Lerp(Forest, View, s.Shrink(side)));
        }
        foreach (int i in steps)
        {
            RoadSample s = Road.Sample(i), next = Road.Sample(Road.Next(i));
            // The width is in metres times the scale, so the road is drawn true to size, unlike
            // the walls.
            chart.Line(At(s.Plan), At(next.Plan), (s.widthLeft + s.widthRight) * scale, ColorAt(i));
            foreach (int side in Sides.Both)
            {
                float wall = s.Width(side) + 4f;
                if (EdgeSpans.IsCutting(s.Edge(side))) chart.Line(At(s.Beside(side, wall)), At(next.Beside(side, wall)), 1.5f, Wall);
            }
        }
        // Dividing by the scale keeps names 26 pixels from the road's middle: at a scale of 0.5
        // that is 52 m.
        foreach (RoadCourse.Leg leg in Source.Course.Legs)
            chart.Label(At(Road.Sample(MiddleOf(leg)).Beside(leg.Turn > 0f ? Sides.Left : Sides.Right, 26f / scale)),
                leg.Name, 13f, Chart.Ink);
    }
}
