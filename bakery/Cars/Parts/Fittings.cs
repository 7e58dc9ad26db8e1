/*
 * Builds the parts that stand on a car's skin, placing them by asking the body and the cabin for
 * points on their surfaces. Most are made once, on the side where x is positive, in a shared half
 * mesh that BothSides turns into the whole car. Build decides by version which are made at all,
 * and each builder reads its sizes from its statement, with defaults for those left out. In
 * surface calls s runs along or round the car and t up the wall; z grows towards the front.
 */
using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

/// <summary>What is bolted on to the skin: mirrors, splitters and skirts, diffuser fins, mud flaps, scoops, louvres, wipers.</summary>
public sealed class Fittings(CarText text, BodyShape body, CabinShape cabin, CarVersion version)
{
    /// <summary>
    /// Builders add to this mesh and nothing empties it, so Build is meant to run once for each
    /// instance.
    /// </summary>
    readonly CarMesh half = new();

    public CarMesh Build()
    {
        BlockWheelWells();
        Each("scoop", Scoop);
        Framework.Build(half, text, version);
        if (version.IsFar) return half.BothSides();

        Each("mirror", Mirror);
        Each("blade", Blade);
        Each("flaps", MudFlaps);
        Each("louvres", Louvres);
        Each("fins", Fins);
        // Whatever belongs on both sides must be in the half by now. Wipers and aerial go into the
        // whole instead: the wipers both lie the same way and the aerial stands on the centre
        // line, so mirroring would be wrong for them.
        var whole = half.BothSides();
        if (!version.IsNear) return whole;

        Wipers(whole);
        Each("aerial", aerial => Aerial(whole, aerial));
        return whole;
    }

    void Each(string key, Action<CarStatement> build)
    {
        foreach (var statement in text.All(key)) build(statement);
    }

    void BlockWheelWells()
    {
        const float x = .4f;
        foreach (var arch in body.Arches)
        {
            float low = (float)body.Wall(body.SAt(arch.Z, 0), 0).Y + .01f, high = (float)arch.Height;
            float front = (float)(arch.Z + arch.Radius), back = (float)(arch.Z - arch.Radius);
            // The deck is measured at the arch's end away from the middle of the car. Staying .06
            // below it keeps the dark sheet from poking through: with the deck at .7 there and an
            // arch .68 high, the shoulders drop to .64.
            float shoulder = Math.Min(high, (float)body.Deck(x, arch.Z + Math.Sign(arch.Z) * arch.Radius).Y - .06f);
            var top = new Vector3(x, high, (float)arch.Z);
            half.Fan([new(x, low, back), new(x, shoulder, back), top, new(x, shoulder, front), new(x, low, front)], Finish.Dark);
        }
    }

    void Mirror(CarStatement mirror)
    {
        double z = mirror.Number(0);
        bool onWing = mirror.Has("stalk");
        double[] size = mirror.Numbers("size", onWing ? .09 : .16, onWing ? .065 : .095, .085);
        float roundness = (float)mirror.Number("round", .55);
        var finish = mirror.FinishOr("of", Finish.Paint);

        // On a wing the foot stands .1 inwards from the shoulder. Otherwise the root search finds,
        // between s of .7 and 2, where the foot of the cabin's wall has the wanted z.
        Vector3 root = onWing ? body.Deck(body.ShoulderAt(z).X - .1, z) : cabin.Wall(Profile.Root(.7, 2, s => cabin.Wall(s, .1).Z - z), .1);
        var extent = new Vector3((float)size[0], (float)size[1], (float)size[2]);
        var centre = root + (onWing ? new Vector3(.03f, .1f, -.02f) : new Vector3(.05f + extent.X / 2, .035f, -.02f));
        Vector3[] Ring(float scale, float depth) => [.. CarMesh.Ring(0, 1, version.Steps(12, 6)).Select(point =>
        {
            // The power turns a circle into a rounded box: at .55 a point at 45 degrees moves from
            // .71 to .83, while 1 would leave an ellipse. CopySign restores the sign, since a
            // negative number has no such power.
            float across = MathF.CopySign(MathF.Pow(Math.Abs(point.Z), roundness), point.Z);
            float up = MathF.CopySign(MathF.Pow(Math.Abs(point.Y), roundness), point.Y) * (1 - .13f * across);
            // The outer edge is swept back and lies lower than the inner one, and the housing
            // narrows towards its front, where depth is 1.
            return centre + extent * new Vector3(across * scale / 2 - depth * .1f, up * scale / 2, depth - across * .16f);
        })];
        half.Loft(version.IsNear ? [Ring(1, 0), Ring(1, .3f), Ring(.8f, .72f), Ring(.35f, 1)] : [Ring(1, 0), Ring(.6f, .9f)], finish);
        // The glass sits just behind the housing's rear opening and is a little smaller, so a rim
        // of the housing shows round it.
        half.Fan(Ring(.86f, -.02f), Finish.Trim(0x93AABF, .6f));

        var thickness = new Vector3(-.009f, .012f, 0);
        Vector3[] Stalk(Vector3 place, float length) =>
            [place + Vector3.Forward * length, place + thickness, place + Vector3.Back * length, place - thickness];
        // The stalk starts slightly inside the skin so that no gap opens at its foot.
        var foot = root + new Vector3(-.012f, -.012f, 0);
        var under = centre + extent * new Vector3(onWing ? 0 : -.25f, -.25f, .35f);
        half.Loft([Stalk(foot, onWing ? .025f : .045f), Stalk(under, onWing ? .01f : .024f)], onWing ? finish : Finish.Black);
    }

    /// <summary>A strip that stands out from a rail: a splitter, a side skirt, a bumper bar.</summary>
    void Blade(CarStatement blade)
    {
        var finish = blade.FinishNamed(blade.Word(0));
        double t = blade.Number("rail", 0), reach = blade.Number("out", .04), thick = blade.Number("thick", .024);
        // At the front and rear the numbers are measured round the end, with 0 at the centre line;
        // at the side they are z.
        double S(int index) => blade.Word(1) switch
        {
            "front" => body.SRound(End.Front, blade.Number(index)),
            "rear" => body.SRound(End.Rear, blade.Number(index)),
            "side" => body.SAt(blade.Number(index), t),
            var other => throw blade.Error($"a blade lies at the front, side or rear, not at '{other}'"),
        };
        // Both ends are trimmed starting from the middle, which therefore has to lie clear of the
        // wheel openings.
        double middle = (S(2) + S(3)) / 2, from = EndAtArch(middle, S(2), t), to = EndAtArch(middle, S(3), t);
        bool alongSide = blade.Word(1) == "side", fromCentre = !alongSide && blade.Number(2) == 0;
        Vector3[] Section(double way)
        {
            // Free ends taper to .3 of the reach, so an out of .04 leaves .012. An end on the
            // centre line keeps its full reach, because it goes on in the mirrored half.
            double s = double.Lerp(from, to, way), full = way == 1 || way == 0 && !fromCentre ? .3 : 1;
            Point root = body.Wall(s, t), up = new(0, thick / 2, 0);
            // The difference of two points on the wall gives its direction, and crossing that with
            // up gives a level outward direction. The thickness must not be zero, or the product
            // vanishes.
            var outward = Point.Cross(body.Wall(s + .02, t) - body.Wall(s - .02, t), up).Unit;
            Point tip = root + outward * (reach * full), back = root - outward * .025;
            Vector3[] section = [back + up * 1.3, tip + up * .6, tip - up * .8, back - up];
            // Setting x to exactly 0 makes the two halves meet without a slit or an overlap.
            return way == 0 && fromCentre ? [.. section.Select(point => point.WithX(0))] : section;
        }
        // The extra steps near the ends confine the taper to a short stretch; without them it
        // would spread over a whole long section.
        double[] ways = alongSide ? [0, .04, .3, .7, .96, 1] : [.. Profile.Divide(0, .95, version.Steps(12)), 1];
        half.Loft(ways.Select(Section), finish, alongSide ? Panel.Sill : blade.Word(1) == "front" ? Panel.FrontBumper : Panel.RearBumper);
    }

    /// <summary>Where a strip towards a wheel has to end, since a wide tyre would stand in what reached further.</summary>
    double EndAtArch(double from, double to, double t)
    {
        // Negative inside the nearest wheel opening. Only the far end is tested: if it is clear
        // the strip keeps its length, otherwise it stops where the distance crosses zero.
        double ToOpening(double s) => body.Arches.Min(arch => arch.Distance(body.Wall(s, t)));
        return ToOpening(to) < 0 ? Profile.Root(from, to, ToOpening) : to;
    }

    void Fins(CarStatement fins)
    {
        double top = fins.Number("top", .34);
        foreach (var point in fins.Points())
        {
            // Each point gives a fin's place across the rear and the height of its lower edge. The
            // fin is .014 thick and its lower edge runs .4 forwards under the car.
            Vector3 head = body.Face(End.Rear, point[0], top);
            float low = (float)point[1];
            Vector3[] Side(float x) =>
                [new(x, head.Y, head.Z + .03f), new(x, head.Y - .02f, head.Z), new(x, low, head.Z + .04f), new(x, low, head.Z + .4f)];
            half.Loft([Side(head.X - .007f), Side(head.X + .007f)], fins.FinishOr("of", Finish.Black));
        }
    }

    void MudFlaps(CarStatement flaps)
    {
        foreach (var arch in body.Arches)
        {
            // The flap hangs just behind the opening, and is placed by the flank so that it stands
            // out .015 from the body whatever the car's width.
            Vector3 edge = body.Flank(arch.Z - arch.Radius - .005, .3);
            var finish = flaps.FinishOr("of", Finish.Black);
            half.Box(new(edge.X - .25f, .085f, edge.Z - .004f), new(edge.X + .015f, .31f, edge.Z + .008f), finish);
        }
    }

    /// <summary>An intake on the bonnet or the roof: its mouth looks forwards and its back runs out into the panel.</summary>
    void Scoop(CarStatement scoop)
    {
        double front = scoop.Number(0), back = scoop.Number(1), width = scoop.Number("half", .2), high = scoop.Number("high", .05);
        bool onRoof = scoop.Has("roof");
        Vector3[] Section(double way, double scale)
        {
            // The rise falls with the square of the way: full at the mouth, three quarters of it
            // halfway, and nothing at the back, where the scoop meets the panel.
            double z = double.Lerp(front, back, way), rise = high * scale * (1 - way * way);
            double x = width * (1 + .1 * way) - high * (1 - scale);
            Point At(double across, double up) =>
                (onRoof ? cabin.Top(new Point(across, 0, z)) : body.Deck(across, z)) + new Point(0, up - .002, 0);
            return [At(x, 0), At(x - rise * .5, rise * .85), At(x - rise * 1.1, rise), At(0, rise)];
        }
        var finish = scoop.FinishOr("of", Finish.Paint);
        var panel = onRoof ? Panel.Roof : Panel.Bonnet;
        // Sections run from back to front. The added smaller one lies just inside the mouth and
        // folds the skin inwards, which gives the opening a thick lip.
        half.Sheet([.. Profile.Divide(1, 0, version.Steps(4)).Select(way => Section(way, 1)).Append(Section(.004, .75))], finish, panel);
        var mouth = Section(.004, .75);
        // The last point lies on the centre line below the panel, and closes the dark mouth down
        // to its floor.
        half.Fan([.. mouth, mouth[^1] with { Y = mouth[0].Y - .01f }], Finish.Dark);
    }

    void Louvres(CarStatement louvres)
    {
        int count = (int)louvres.Number(0);
        double[] span = louvres.Numbers("between", .14, .92);
        // With four slats and the default span the pitch is .195: the first slat's root lies at
        // .335 and its raised tip at .179. A count of 0 makes no slats, as the loop never runs.
        double pitch = (span[1] - span[0]) / count, side = CabinShape.S(louvres.Number("to", 2.14));
        for (int i = 0; i < count; i++)
        {
            double t = span[0] + i * pitch;
            Vector3[] Section(double s)
            {
                Vector3 root = cabin.Wall(s, t + pitch), tip = cabin.Wall(s, t + pitch * .2) + new Point(0, .028, 0);
                return [root + Vector3.Up * .004f, tip, tip + Vector3.Down * .009f];
            }
            half.Loft(Profile.Divide(cabin.Length, side, version.Steps(3)).Select(Section), louvres.FinishOr("of", Finish.Black));
        }
    }

    void Aerial(CarMesh whole, CarStatement aerial)
    {
        // In a race it is seen from so far that a thinner one would come and go between the pixels.
        (float low, float high) = version.Level == CarDetailLevel.Show ? (.006f, .004f) : (.012f, .01f);
        Vector3 foot = cabin.Top(new Point(0, 0, aerial.Number(0)));
        // The rod starts .005 inside the roof and leans back almost as far as it rises.
        Vector3[] Section(float way, float radius) =>
            [.. CarMesh.Ring(0, radius, 4).Select(point => foot + new Vector3(point.Y, way * .2f - .005f, point.Z * 1.6f - way * .17f))];
        whole.Loft([Section(0, .016f), Section(.14f, low), Section(1, high)], Finish.Black);
    }

    void Wipers(CarMesh whole)
    {
        const double length = .44, width = .028;
        Vector3 At(double s, double t)
        {
            // The wall is asked for one side only and the sign put back afterwards, so a blade may
            // lie on either side of the centre. The small offset lifts it off the glass.
            Vector3 place = cabin.Wall(Math.Abs(s), t) + new Point(0, .012, .008);
            return place.WithX(place.X * Math.Sign(s));
        }
        foreach (double start in new[] { -.46, .04 })
        {
            Vector3[] Row(double above) => [.. Profile.Divide(0, 1, 3).Select(way => At(start + length * way, .17 - .08 * way + above))];
            whole.Sheet([Row(0), Row(width)], Finish.Dark);
        }
    }
}
