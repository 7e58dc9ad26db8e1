namespace Vantor.Bakery.Cars;

/// <summary>The right half of a hull as smooth functions: a wall that runs round it, closed by a top.</summary>
public interface IShell
{
    /// <summary>The largest s of the wall.</summary>
    double Length { get; }

    /// <summary>The wall, s running from the front round to the back and t upwards.</summary>
    Point Wall(double s, double t);

    /// <summary>The top, over a place of the plan.</summary>
    Point Top(Point plan);

    /// <summary>The place of the plan at which the top meets the wall.</summary>
    Point Brim(double s);

    /// <summary>The values of t that a grid of about this step needs: every crease, and enough rows in every bend.</summary>
    double[] Rows(double step);
}
