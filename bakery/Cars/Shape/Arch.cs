namespace Vantor.Bakery.Cars;

/// <summary>A wheel opening and the flare round it: a flat lip, then a hollow sweep back into the flank.</summary>
public sealed class Arch
{
    readonly double by, reach, squareness, centreHeight, radius;

    public Arch(CarText text, char axle, double wheelRadius, double gap)
    {
        Z = text[axle];
        var flare = text.All("flare").FirstOrDefault(statement => statement.Number(0) == Z) ?? new CarStatement(text, 0, "flare", []);
        by = flare.Number("by", .02);
        reach = flare.Number("reach", .14);
        Lip = flare.Number("lip", .022);
        squareness = 2 + flare.Number("square", 0);
        Trim = flare.FinishOr("trim", null);
        IsBoltedOn = flare.Has("bolted");
        centreHeight = wheelRadius;
        radius = wheelRadius + gap;
    }

    public double Z { get; }
    public double Lip { get; }
    public double Edge => Lip + reach;
    public double Height => centreHeight + radius;
    public double Radius => radius;

    /// <summary>The finish of the lip, or of the whole flare when that is bolted on; null for paint.</summary>
    public Finish Trim { get; }

    /// <summary>The flare meets the flank in a crease.</summary>
    public bool IsBoltedOn { get; }

    /// <summary>How far outside the opening a place lies, seen from the side.</summary>
    public double Distance(Point place)
    {
        const double lowerPinch = .55;    // below the axle the opening closes in less than a circle would
        double along = Math.Abs(place.Z - Z);
        double up = place.Y > centreHeight ? place.Y - centreHeight : (centreHeight - place.Y) * lowerPinch;
        if (squareness == 2) return Math.Sqrt(along * along + up * up) - radius;
        return Math.Pow(Math.Pow(along, squareness) + Math.Pow(up, squareness), 1 / squareness) - radius;
    }

    public double Swell(Point place)
    {
        if (Math.Abs(place.Z - Z) > radius + Edge) return 0;
        double inside = 1 - Math.Clamp((Distance(place) - Lip) / reach, 0, 1);
        if (IsBoltedOn) return by * inside * (1.5 - .5 * inside);
        return by * inside * inside * (.4 + .6 * inside);
    }
}
