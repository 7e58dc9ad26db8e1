/*
 * Draws two graphs over one distance axis: the height above, and the bends in a band 170 pixels
 * high below. X and Y turn metres into pixels for the grid and the curves alike. The last loop
 * joins each sample's height to the one before and adds a bar for its bend, both in the stage's
 * colour.
 */
namespace Vantor.Tools;

/// <summary>A level's height along its road, and below it the bends: up for right, taller for tighter.</summary>
public sealed class ProfileSubject : LevelChartSubject
{
    const float HeightStep = 20f, DistanceStep = 500f, BendsHeight = 170f, LabelSize = 14f;

    public override string Name => "profile";
    public override Int2 Size => new(1800, 700);

    protected override void Draw(Chart chart, Vector2 size)
    {
        float[] heights = [.. Enumerable.Range(0, Road.SampleCount).Select(i => Road.Sample(i).position.Y)];
        // The spare 20 m at both ends keep the curve off the border and give a flat road a range
        // too: 100 m throughout becomes 80 to 120.
        float low = heights.Min() - HeightStep, high = heights.Max() + HeightStep, bendsAxis = Margin + BendsHeight / 2f;
        float X(float along) => Maths.Remap(along, 0f, Layout.Length, Margin, size.X - Margin);
        float Y(float height) => Maths.Remap(height, low, high, Margin + BendsHeight, size.Y - Margin);

        foreach (float height in Ticks(low, high, HeightStep))
        {
            chart.Line(new(Margin, Y(height)), new(size.X - Margin, Y(height)), 1f, Chart.Rule);
            chart.Label(new(Margin / 2f, Y(height)), $"{height:0} m", LabelSize, Chart.Ink);
        }
        foreach (float along in Ticks(0f, Layout.Length, DistanceStep))
        {
            chart.Line(new(X(along), Margin), new(X(along), size.Y - Margin), 1f, Chart.Rule);
            chart.Label(new(X(along), Margin / 2f), $"{along / 1000f:0.0} km", LabelSize, Chart.Ink);
        }
        for (int i = 1; i < heights.Length; i++)
        {
            float from = X(Layout.Context.along[i - 1]), to = X(Layout.Context.along[i]);
            // The severity sets the bar's length and the curve's sign its direction; a severity of
            // 1 reaches 85 pixels, half the band.
            float bend = MathF.CopySign(Layout.RoadStyle.Severity(Layout.Context.smooth[i]), Layout.Context.smooth[i]);
            chart.Line(new(from, Y(heights[i - 1])), new(to, Y(heights[i])), 4f, ColorAt(i));
            chart.Line(new(to, bendsAxis), new(to, bendsAxis + bend * BendsHeight / 2f), 1.5f, ColorAt(i));
        }
    }
}
