namespace Vantor.Bakery.Cars;

/// <summary>A dear function, sampled once at equal steps from 0 to a length and read back smoothly.</summary>
public sealed class Table(double length, double[] values)
{
    public static Table Of(double length, int steps, Func<double, double> function) =>
        new(length, [.. Profile.Divide(0, length, steps).Select(function)]);

    /// <summary>The way travelled along a path, for each value of its parameter.</summary>
    public static Table WayAlong(double length, int steps, Func<double, Point> path)
    {
        var way = new double[steps + 1];
        for (int i = 1; i <= steps; i++) way[i] = way[i - 1] + (path(length * i / steps) - path(length * (i - 1) / steps)).Length;
        return new Table(length, way);
    }

    public double this[double at]
    {
        get
        {
            double place = at / length * (values.Length - 1);
            int i = Math.Clamp((int)Math.Round(place), 1, values.Length - 2);
            double slope = place < i ? values[i] - values[i - 1] : values[i + 1] - values[i];
            double turn = values[i + 1] - 2 * values[i] + values[i - 1];
            double fromMiddle = Math.Max(0, .5 - Math.Abs(place - i));
            return values[i] + slope * (place - i) + turn * fromMiddle * fromMiddle / 2;
        }
    }
}
