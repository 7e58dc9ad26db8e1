namespace Vantor.Bakery.Cars;

/// <summary>
/// The one curve that cars are drawn with: straight runs joined by soft bends. It never overshoots and straight stays straight,
/// so reflections flow along it. Beyond its ends it runs straight on.
/// </summary>
public sealed class Profile
{
    const double UsualSoftness = .9;    // of the shorter run beside a bend

    readonly double[] knots, turns, reaches;
    readonly double start, firstSlope;

    /// <param name="reaches">How far to either side of each point its bend reaches, for points given in rising order.</param>
    public Profile(IEnumerable<(double At, double Value)> points, double[] reaches = null)
    {
        var sorted = points.OrderBy(point => point.At).ToArray();
        double Run(int i) => sorted[i + 1].At - sorted[i].At;
        double Slope(int i) => (sorted[i + 1].Value - sorted[i].Value) / Math.Max(Run(i), 1e-9);

        knots = [.. sorted.Select(point => point.At)];
        turns = new double[knots.Length];
        this.reaches = new double[knots.Length];
        start = sorted[0].Value;
        firstSlope = knots.Length > 1 ? Slope(0) : 0;
        for (int i = 1; i + 1 < knots.Length; i++)
        {
            turns[i] = Slope(i) - Slope(i - 1);
            this.reaches[i] = reaches?[i] ?? UsualSoftness * Math.Min(Run(i - 1), Run(i));
        }
    }

    public double this[double at]
    {
        get
        {
            double value = start + firstSlope * (at - knots[0]);
            for (int i = 1; i + 1 < knots.Length; i++) value += turns[i] * Bend(at - knots[i], reaches[i]);
            return value;
        }
    }

    /// <summary>max(0, x) with its corner rounded from -reach to reach; a reach of 0 is a crease.</summary>
    public static double Bend(double x, double reach)
    {
        if (Math.Abs(x) >= reach) return Math.Max(0, x);
        double u = x / reach;
        double square = u * u;
        return reach * (u / 2 + 15.0 / 16 * square * (.5 - square / 6 + square * square / 30) + 5.0 / 32);
    }

    /// <summary>Rises smoothly from 0 at <paramref name="from"/> to 1 at <paramref name="to"/>.</summary>
    public static double Step(double from, double to, double x)
    {
        double u = Math.Clamp((x - from) / (to - from), 0, 1);
        return u * u * (3 - 2 * u);
    }

    /// <summary>Where between two places a rising or falling function passes through zero.</summary>
    public static double Root(double from, double to, Func<double, double> function)
    {
        bool rising = function(from) < function(to);
        for (int i = 0; i < 24; i++)
        {
            double middle = (from + to) / 2;
            if (function(middle) < 0 == rising) from = middle;
            else to = middle;
        }
        return (from + to) / 2;
    }

    /// <summary>Both ends and the places between that divide the span into equal steps.</summary>
    public static double[] Divide(double from, double to, int steps) =>
        [.. Enumerable.Range(0, steps + 1).Select(i => from + (to - from) * i / steps)];
}
