/*
 * Builds the right half of a spoiler, chosen by the first word of its statement, into the caller's
 * half mesh. Each kind describes a section as a row of points and lofts it from the middle of the
 * car outwards, so the sections of one loft must have equally many points in the same order.
 * Ducktail and RoofExtension grow out of the body's or cabin's own surface, while Hoop and OnPosts
 * share Foil for their blades and take only their feet from the deck.
 */
namespace Vantor.Bakery.Cars;

/// <summary>The right half of a car's own spoiler: a ducktail, a roof extension, a hoop or a blade on posts.</summary>
public sealed class Wings(BodyShape body, CabinShape cabin, CarVersion version)
{
    public void Build(CarMesh half, CarStatement wing)
    {
        var finish = wing.FinishOr("of", Finish.Paint);
        switch (wing.Word(0))
        {
            case "lip": Ducktail(half, wing, finish); break;
            case "roof": RoofExtension(half, wing, finish); break;
            case "hoop": Hoop(half, wing, finish); break;
            case "posts": OnPosts(half, wing, finish); break;
            default: throw wing.Error($"'{wing.Word(0)}' is no kind of wing");
        }
    }

    void Ducktail(CarMesh half, CarStatement wing, Finish finish)
    {
        double high = wing.Number("high", .05), chord = wing.Number("chord", .16), overhang = wing.Number("out", .03);
        double end = body.SRound(End.Rear, wing.Number("half", .66));
        Vector3[] Section(double way)
        {
            // Full holds near 1 for most of the way and drops to .1 at the end, so the tail fades
            // into the body: it is still .996 at way .5, but .61 at .9.
            double s = double.Lerp(body.Length, end, way), full = 1 - .9 * Math.Pow(way, 8);
            Point edge = body.Wall(s, body.Shoulder + .25), root = body.Deck(edge.X * .98, edge.Z + chord);
            var tip = new Point(edge.X, body.Wall(s, body.Shoulder + 1).Y + high * full, edge.Z - overhang * full);
            // The upper face sags below the straight line from root to tip by .17 of the height,
            // which gives the tail its hollow sweep.
            var hollow = Point.Lerp(root, tip, .55) - new Point(0, high * .17 * full, 0);
            Point under = tip - new Point(0, .014, .004) * full;
            // Twice, since the two faces that meet there keep their crease even where they meet at a shallow angle.
            return [root - new Point(0, .004, 0), hollow, tip, under, under, edge - new Point(0, 0, .004)];
        }
        // The easing crowds the sections towards the outer end, where the shape changes fastest:
        // .5 becomes .75.
        half.Loft(Profile.Divide(0, 1, version.Steps(9)).Select(way => Section(way * (2 - way))), finish, Panel.Spoiler);
    }

    void RoofExtension(CarMesh half, CarStatement wing, Finish finish)
    {
        double chord = wing.Number("chord", .16), high = wing.Number("high", 0);
        Vector3[] Section(double way)
        {
            // The reach shrinks by up to .3 towards the pillar, so a chord of .16 ends at .112.
            double s = double.Lerp(cabin.Length, CabinShape.RearPillar - .02, way), reach = chord * (1 - .3 * Math.Pow(way, 4));
            Point roof = cabin.Wall(s, 2), glass = cabin.Wall(s, .93);
            var tip = new Point(glass.X, roof.Y + high, roof.Z - .05 - reach);
            // The first point lies just above the roof and the last a little inside the glass, so
            // that neither edge shows a gap.
            return [roof + new Point(0, .001, 0), Point.Lerp(roof, tip, .5) + new Point(0, .004 - high * .2, 0), tip,
                tip - new Point(0, .018, 0), glass + new Point(0, 0, .005)];
        }
        half.Loft(Profile.Divide(0, 1, version.Steps(7)).Select(way => Section(way * (2 - way))), finish, Panel.Spoiler);
    }

    /// <summary>One blade that runs across and sweeps down and forwards into the hips.</summary>
    void Hoop(CarMesh half, CarStatement wing, Finish finish)
    {
        float z = (float)wing.Number(1), span = (float)wing.Number("half", .68), high = (float)wing.Number("high", .16);
        float chord = (float)wing.Number("chord", .2), corner = (float)wing.Number("corner", .12), sweep = (float)wing.Number("sweep", .14);
        // The foot is sunk .03 below the deck, so that the blade's end stays hidden on a curved
        // surface.
        Vector3 foot = body.Deck(span, z + sweep) - new Point(0, .03, 0);
        Vector3 middle = new(0, foot.Y + high + .05f, z - .04f), knee = new(span - .02f, foot.Y + high + .03f, z);
        // The bend begins one corner length before the knee. Below it, corner is taken as a share
        // of the leg's rough length, .12 / (.16 + .14) = .4 by default, and is held to .8 so that
        // it ends short of the foot.
        Vector3 bendIn = knee.MoveTowards(middle, corner), bendOut = Vector3.Lerp(knee, foot, Math.Min(.8f, corner / (high + sweep)));

        List<Vector3> path = [middle, Vector3.Lerp(middle, bendIn, .5f) + new Vector3(0, .005f, -.008f)];
        // Three nested blends make a quadratic curve from bendIn to bendOut, with the knee as the
        // point that pulls it.
        path.AddRange(Profile.Divide(0, 1, version.Steps(6, 2)).Select(t =>
            Vector3.Lerp(Vector3.Lerp(bendIn, knee, (float)t), Vector3.Lerp(knee, bendOut, (float)t), (float)t)));
        path.Add(foot);
        Vector3[] Section(Vector3 place, int i)
        {
            // The first section is held square to the middle plane, so that it meets its mirror
            // image flush.
            var along = i == 0 ? Vector3.Right : (path[Math.Min(i + 1, path.Count - 1)] - path[i - 1]).WithZ(0).Normalized();
            float down = Maths.InverseLerp(knee.Y, foot.Y, place.Y);
            // The chord grows to 1.7 times its length at the foot. The trailing edge's lift
            // follows how level the blade runs, and is gone where it stands upright.
            return Foil(place, new Vector3(-along.Y, along.X, 0), chord * (1 + .7f * down * down), .06f * along.X * along.X);
        }
        half.Loft(path.Select(Section), finish, Panel.Spoiler);
    }

    void OnPosts(CarMesh half, CarStatement wing, Finish finish)
    {
        float z = (float)wing.Number(1), span = (float)wing.Number("half", .72), chord = (float)wing.Number("chord", .22);
        float post = (float)wing.Number("post", .45), plate = (float)wing.Number("plate", 0), thick = (float)wing.Number("thick", .012);
        Vector3 foot = body.Deck(post, z + wing.Number("sweep", .1)) - new Point(0, .015, 0);
        float height = foot.Y + (float)wing.Number("high", .2);
        // Towards its ends the blade droops and sweeps forward with the square of x: at .72 it is
        // .006 lower and .036 further forward.
        Vector3 OnBlade(float x) => new(x, height - .012f * x * x, z + .07f * x * x);
        var blade = Profile.Divide(0, span, version.Steps(4)).Select(x => Foil(OnBlade((float)x), Vector3.Up, chord, .07f));
        half.Loft(blade, finish, Panel.Spoiler);

        Vector3[] Post(Vector3 place, float length) =>
            [place + new Vector3(0, 0, length), place + new Vector3(thick, 0, 0), place + new Vector3(thick * .5f, 0, -length),
                place + new Vector3(-thick * .5f, 0, -length), place + new Vector3(-thick, 0, 0)];
        var waist = Vector3.Lerp(foot, OnBlade(post), .45f) + Vector3.Back * .012f;
        // The post ends .008 above the blade's middle line, which is within the thickness of the
        // foil.
        var head = OnBlade(post) + Vector3.Up * .008f;
        var fittings = wing.FinishOr("on", finish);
        half.Loft([Post(foot, chord * .5f), Post(waist, chord * .3f), Post(head, chord * .3f)], fittings, Panel.Spoiler);
        if (plate <= 0) return;

        // Shares of the chord along the car and of the plate's height upwards. A plate of .2
        // reaches from .09 below the blade's end to .15 above it.
        Vector2[] shape = [new(.55f, -.1f), new(.5f, .25f), new(-.6f, .75f), new(-.62f, -.1f), new(-.2f, -.45f), new(.25f, -.45f)];
        Vector3[] Plate(float x) => [.. shape.Select(point => OnBlade(span) + new Vector3(x, point.Y * plate, point.X * chord))];
        half.Loft([Plate(0), Plate(.012f)], fittings, Panel.Spoiler);
    }

    /// <summary>A wing section with its trailing edge raised by a share of its chord.</summary>
    Vector3[] Foil(Vector3 middle, Vector3 up, float chord, float rise)
    {
        Vector2[] shape = version.IsNear
            ? [new(.5f, 0), new(.42f, .014f), new(0, .02f), new(-.5f, .014f), new(-.5f, -.014f), new(0, -.022f), new(.42f, -.014f)]
            : [new(.5f, 0), new(-.5f, .014f), new(-.5f, -.014f), new(.2f, -.02f)];
        // The lift grows with the square of the distance from the leading edge: none at .5, and
        // rise times chord at -.5, or .015 for .07 and .22. Thickness is not scaled by the chord.
        return [.. shape.Select(point =>
            middle + Vector3.Forward * (point.X * chord) + up * (point.Y + rise * chord * Maths.Square(.5f - point.X)))];
    }
}
