namespace Vantor.Bakery.Cars;

/// <summary>The right half of an outline seen from above, from the centre line at the front round to the centre line at the back.</summary>
public sealed class Plan
{
    readonly Profile across, along;

    /// <param name="corners">Each corner's place s on the outline, its x and z, and how far its bend reaches.</param>
    public Plan(IReadOnlyList<(double S, double X, double Z, double Soft)> corners)
    {
        Length = corners[^1].S;

        // With its mirror image on both sides, a swept nose has no ridge in the middle.
        var (first, last) = (corners[1], corners[^2]);
        (double S, double X, double Z, double Soft)[] all =
            [(-first.S, -first.X, first.Z, 0), .. corners, (2 * Length - last.S, -last.X, last.Z, 0)];
        double[] reaches = [.. all.Select(corner => corner.Soft)];
        across = new Profile(all.Select(corner => (corner.S, corner.X)), reaches);
        along = new Profile(all.Select(corner => (corner.S, corner.Z)), reaches);
    }

    public double Length { get; }

    public Point this[double s] => new(across[s], 0, along[s]);

    /// <summary>A plan whose s counts the metres along its unrounded corners.</summary>
    public static Plan Through(IReadOnlyList<(double X, double Z, double Soft)> corners)
    {
        var measured = new List<(double S, double X, double Z, double Soft)> { (0, corners[0].X, corners[0].Z, corners[0].Soft) };
        foreach (var (x, z, soft) in corners.Skip(1))
            measured.Add((measured[^1].S + double.Hypot(x - measured[^1].X, z - measured[^1].Z), x, z, soft));
        return new Plan(measured);
    }
}
