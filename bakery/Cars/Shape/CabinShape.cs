namespace Vantor.Bakery.Cars;

/// <summary>
/// The greenhouse. Its wall leans from a foot outline on the deck (t = 0) to a roof outline with the same corners (t = 1), so a line
/// of equal s leans like its pillar; from there it rolls over into the roof (t = 2).
/// </summary>
public sealed class CabinShape : IShell
{
    /// <summary>The s of the windscreen's and the rear window's corner.</summary>
    public const double FrontPillar = .65, RearPillar = 2.25;

    const double End = RearPillar + FrontPillar, Middle = (FrontPillar + RearPillar) / 2;
    const double Buried = -.14;    // the wall starts under the deck, so that no light shows beneath it

    readonly Plan foot, head;
    readonly Table footHeight;
    readonly Profile roof, bulge, rounding;
    readonly double camber, roofHalfWidth, roofMiddle, roofHalfLength;

    public CabinShape(CarText text, BodyShape body)
    {
        var cabin = text.Required("cabin");
        var gutter = new Profile(text.Required("gutter").Stations(0));
        double ledge = cabin.Number("ledge", .05), taper = cabin.Number("taper", 0);
        double[] bow = cabin.Numbers("bow", .16, .08, .05, .1), soft = cabin.Numbers("corner", .08, .08);
        double FootWidth(double z) => body.ShoulderAt(z).X - ledge - taper * Profile.Step(text['M'], text['E'], z);

        foot = Outline(text['A'], bow[0], text['E'], bow[3], soft, FootWidth);
        head = Outline(text['B'], bow[1], text['D'], bow[2], soft, z => gutter[z]);
        footHeight = Table.Of(End, 60, s => body.PlainDeckHeight(foot[s].X, foot[s].Z));
        roof = new Profile(text.Required("roof").Stations(0));
        camber = text.Required("roof").Number("camber", .045);
        bulge = Around(cabin.Numbers("bulge", .02, .018, .02));
        rounding = Around(cabin.Numbers("round", .06, .05, .06));
        roofHalfWidth = head[Middle].X;
        roofMiddle = (text['B'] + text['D']) / 2;
        roofHalfLength = (text['B'] - text['D']) / 2;
    }

    public double Length => End;

    /// <summary>The s of a place in the text: 0 to 1 over the windscreen, to 2 along the side, to 3 over the rear window.</summary>
    public static double S(double place) => place switch
    {
        < 1 => place * FrontPillar,
        < 2 => double.Lerp(FrontPillar, RearPillar, place - 1),
        _ => RearPillar + (place - 2) * FrontPillar,
    };

    public Point Top(Point plan) => plan with { Y = roof[plan.Z] - camber * plan.X * plan.X / (roofHalfWidth * roofHalfWidth) };

    public Point Brim(double s)
    {
        var place = head[s];
        return new(place.X * (1 - rounding[s] / roofHalfWidth), 0, place.Z - rounding[s] * (place.Z - roofMiddle) / roofHalfLength);
    }

    public Point Wall(double s, double t)
    {
        var bottom = foot[s] with { Y = footHeight[s] };
        var corner = Top(head[s]);
        var outward = Point.Cross(head[s + .2] - head[s - .2], corner - bottom).Unit;
        var belly = Point.Lerp(bottom, corner, .5) + outward * (2 * bulge[s]);
        var start = corner + (belly - corner).Unit * rounding[s];
        if (t < 0) return bottom + (belly - bottom).Unit * (t * .4);
        return t <= 1 ? Point.Arc(bottom, belly, start, t) : Point.Arc(start, corner, Top(Brim(s)), t - 1);
    }

    public Point Outward(double s, double t) => Point.Cross(Wall(s + .01, t) - Wall(s - .01, t), Wall(s, t + .01) - Wall(s, t - .01)).Unit;

    public double[] Rows(double step) => [Buried, .. Profile.Divide(0, 1, (int)(.4 / step)), .. Profile.Divide(1, 2, 5).Skip(1)];

    static Plan Outline(double front, double frontBow, double back, double backBow, double[] soft, Func<double, double> width)
    {
        double first = front - frontBow, last = back + backBow, middle = (first + last) / 2;
        return new Plan(
        [
            (0, 0, front, .6), (FrontPillar, width(first), first, soft[0]), (Middle, width(middle), middle, .7),
            (RearPillar, width(last), last, soft[1]), (End, 0, back, .6),
        ]);
    }

    /// <summary>A curve over s with one value each for the windscreen, the side and the rear window.</summary>
    static Profile Around(double[] values) => new(
    [
        (0, values[0]), (FrontPillar - .2, values[0]), (FrontPillar + .3, values[1]),
        (RearPillar - .15, values[1]), (RearPillar + .35, values[2]), (End, values[2]),
    ]);
}
