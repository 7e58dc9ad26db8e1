namespace Vantor.Bakery.Cars;

/// <summary>
/// The body below the windows. Rails run round the car like a ship's lines, each a squeezed copy of the plan at its own heights;
/// the wall joins them, t being the rail number, and rolls over the last one, the shoulder, into the deck.
/// </summary>
public sealed class BodyShape : IShell
{
    sealed record Rail(Profile Height, Profile Side, double Nose, double Tail, double[] Sweep, double Soft);

    readonly Plan plan;
    readonly Rail[] rails;
    readonly Profile crown;
    readonly double[] edge;    // size of the shoulder's rounding at nose, side and tail
    readonly double nose, tail, barrelRadius, barrelHeight;
    readonly Table wayRound;

    public BodyShape(CarText text)
    {
        (nose, tail) = (text['N'], text['T']);
        var wheels = text.Required("wheels");
        WheelRadius = wheels.Number("radius", .31);
        double gap = wheels.Number("gap", .025);
        Arches = [new Arch(text, 'F', WheelRadius, gap), new Arch(text, 'R', WheelRadius, gap)];
        Ridges = [.. text.All("ridge").Select(statement => new Ridge(statement))];

        var widths = text.Required("plan").Stations(0);
        HalfWidth = widths.Max(width => width.Value);
        plan = ReadPlan(widths, text.Optional("ends"));
        wayRound = Table.WayAlong(plan.Length, 300, s => plan[s]);
        rails = [.. text.All("rail").Select(ReadRail)];
        if (rails.Length < 3) throw text.Required("rail").Error("a body needs three rails or more");

        crown = new Profile(text.Required("crown").Stations(0));
        edge = text.Optional("edge").Numbers(0, .03, .03, .03);
        barrelRadius = text.Optional("barrel").Number("radius", 1.8);
        barrelHeight = text.Optional("barrel").Number("height", .52);
    }

    public double WheelRadius { get; }
    public double HalfWidth { get; }
    public Arch[] Arches { get; }
    public Ridge[] Ridges { get; }
    public double Length => plan.Length;

    /// <summary>The t at which the wall begins to roll over; one more is the deck's edge.</summary>
    public int Shoulder => rails.Length - 1;

    /// <summary>Metres round the plan from the middle of the nose or the tail.</summary>
    public double Round(End end, double s) => end == End.Front ? wayRound[s] : wayRound[Length] - wayRound[s];

    public double SRound(End end, double metres) => Profile.Root(0, Length, s => Round(end, s) - metres);

    public double SAt(double z, double t) => Profile.Root(0, Length, s => Wall(s, t).Z - z);

    public double TAt(double s, double y) => Profile.Root(0, Shoulder + 1, t => Wall(s, t).Y - y);

    /// <summary>The flank at a place seen from the side.</summary>
    public Point Flank(double z, double y)
    {
        double s = SAt(z, 1);
        return Wall(s, TAt(s, y));
    }

    /// <summary>The nose or tail at a height, some metres round from its middle.</summary>
    public Point Face(End end, double metres, double y)
    {
        double s = SRound(end, metres);
        return Wall(s, TAt(s, y));
    }

    /// <summary>The corner that the shoulder's rounding cuts off.</summary>
    public Point ShoulderAt(double z) => Plain(plan[Profile.Root(0, Length, s => Plain(plan[s]).Z - z)]);

    /// <summary>The deck above a place on the ground.</summary>
    public Point Deck(double x, double z) => Top(PlanUnder(x, z));

    /// <summary>The height of the deck without its ridges.</summary>
    public double PlainDeckHeight(double x, double z) => Plain(PlanUnder(x, z)).Y;

    public Point Brim(double s)
    {
        var place = plan[s];
        return Squeeze(place, edge[0], edge[1], edge[2]);
    }

    public Point Top(Point plan) => Flared(Ridged(Plain(plan)), plan);

    public Point Wall(double s, double t)
    {
        var place = plan[s];
        var corner = Ridged(Plain(place));
        var below = OnRail(Shoulder - 1, place);
        var brim = Brim(s);
        var deck = Ridged(Plain(brim));
        double drop = Math.Min((deck - corner).Length / (corner - below).Length, .85);
        var start = Point.Lerp(Unbarrelled(corner, place), below, drop);
        if (t <= Shoulder) return Flared(Barrelled(AcrossRails(place, start, t), place), place);

        double roll = t - Shoulder;
        return Flared(Point.Arc(Barrelled(start, place), corner, deck, roll), Point.Lerp(place, brim, roll * roll));
    }

    public double[] Rows(double step)
    {
        var rows = new List<double> { 0 };
        for (int k = 0; k < Shoulder; k++)
        {
            double longest = Profile.Divide(0, Length, 8).Max(s => (Wall(s, k + 1) - Wall(s, k)).Length);
            bool bends = rails[k].Soft > 0 || rails[k + 1].Soft > 0;
            rows.AddRange(Profile.Divide(k, k + 1, Math.Max(bends ? 4 : 1, (int)(longest / step * 1.3))).Skip(1));
        }
        rows.AddRange(Profile.Divide(Shoulder, Shoulder + 1, edge.Max() > step ? 6 : 3).Skip(1));
        return [.. rows];
    }

    Point AcrossRails(Point place, Point last, double t)
    {
        var previous = OnRail(0, place);
        var (sum, run) = (previous, default(Point));
        for (int k = 1; k <= Shoulder && t > k - 2; k++)
        {
            var next = k == Shoulder ? last : OnRail(k, place);
            sum += (next - previous - run) * (k == 1 ? t : Profile.Bend(t - (k - 1), rails[k - 1].Soft));
            (run, previous) = (next - previous, next);
        }
        return sum;
    }

    Point OnRail(int index, Point place)
    {
        var rail = rails[index];
        double outward = place.X * place.X / (HalfWidth * HalfWidth);
        var squeezed = Squeeze(place, rail.Nose + rail.Sweep[0] * outward, rail.Side[place.Z], rail.Tail + rail.Sweep[1] * outward);
        double arch = index == Shoulder ? crown[place.Z] * (1 - outward) : 0;
        return squeezed with { Y = rail.Height[place.Z] + arch };
    }

    /// <summary>Draws a place in by scaling, not along the normal: that way no inset can turn a tight corner inside out.</summary>
    Point Squeeze(Point place, double atNose, double atSide, double atTail) =>
        new(place.X * (1 - atSide / HalfWidth), place.Y, place.Z - atNose * NoseShare(place) + atTail * TailShare(place));

    double NoseShare(Point place) => Profile.Step(Arches[0].Z - .2, nose, place.Z);

    double TailShare(Point place) => Profile.Step(Arches[1].Z + .2, tail, place.Z);

    Point Plain(Point place) => Barrelled(OnRail(Shoulder, place), place);

    Point Ridged(Point point)
    {
        foreach (var ridge in Ridges) point = point with { Y = point.Y + ridge.Rise(point) };
        return point;
    }

    // Every panel stands a little round: on a flat one the mirrored horizon wanders and frays.
    Point Barrelled(Point point, Point place) => point + BarrelPull(point.Y, place);

    Point Unbarrelled(Point point, Point place) => point - BarrelPull(point.Y, place);

    Point BarrelPull(double y, Point place)
    {
        double pull = (y - barrelHeight) * (y - barrelHeight) / (2 * barrelRadius);
        return Squeeze(place, pull, pull, pull) - place;
    }

    Point Flared(Point point, Point place)
    {
        double swell = Arches[0].Swell(point) + Arches[1].Swell(point);
        return point with { X = point.X + swell * Profile.Step(.55, .88, place.X / HalfWidth) };
    }

    Point PlanUnder(double x, double z)
    {
        var place = new Point(x, 0, z);
        for (int i = 0; i < 12; i++) place += new Point(x, 0, z) - Plain(place) with { Y = 0 };
        return place;
    }

    Plan ReadPlan(List<(double At, double Value)> widths, CarStatement ends)
    {
        const double sideSoftness = .4;
        double[] front = ends.Numbers("nose", .1, .22, .5), back = ends.Numbers("tail", .06, .15, .5);
        var sides = widths[1..^1];

        // The body keeps its width from one side of a wheel to the other, or the tyre shows beside the nose.
        sides.Insert(0, (sides[0].At + Arches[0].Radius + .04, sides[0].Value - .012));
        sides.Add((sides[^1].At - Arches[1].Radius - .04, sides[^1].Value - .012));
        return Plan.Through(
        [
            (0, nose, front[2]),
            (widths[0].Value, nose - front[0], front[1]),
            .. sides.Select(side => (side.Value, side.At, sideSoftness)),
            (widths[^1].Value, tail + back[0], back[1]),
            (0, tail, back[2]),
        ]);
    }

    static Rail ReadRail(CarStatement rail)
    {
        rail.Word(0);    // the name is for the reader
        double[] inset = rail.Numbers("in", 0, 0, 0);
        double soft = Math.Clamp(rail.Number("soft", 0), 0, 1);
        var height = new Profile(rail.Stations(1));
        return new Rail(height, rail.Profile("side", inset[1]), inset[0], inset[2], rail.Numbers("sweep", 0, 0), soft);
    }
}

public enum End { Front, Rear }
