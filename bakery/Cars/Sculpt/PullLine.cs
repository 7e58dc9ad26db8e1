using Vantor.BodySculpt;

namespace Vantor.Bakery.Cars;

/// <summary>A line of the body by which the player can pull it.</summary>
/// <param name="Path">Closely spaced points on the surface. A side line is that of the right side; others run from left to right.</param>
/// <param name="Controls">How many controls are spread along it.</param>
/// <param name="Less">How far each may be pulled inwards, downwards and backwards, in metres.</param>
/// <param name="More">How far outwards, upwards and forwards.</param>
/// <param name="Around">How far its pull is felt along each axis.</param>
public sealed record PullLine(
    string Name, FeatureKind Kind, string Group, Vector3[] Path, int Controls, Vector3 Less, Vector3 More, Vector3 Around)
{
    const int Steps = 48;
    const double HeightAboveLip = .06;

    public bool HasTwin => Array.TrueForAll(Path, static point => point.X > .02f);

    /// <summary>The lines that every body has, found on its surface.</summary>
    public static IEnumerable<PullLine> Of(CarText text, BodyShape body, CabinShape cabin)
    {
        string[] axles = ["Front arch", "Rear arch"];
        foreach (var (index, arch) in body.Arches.Index())
        {
            yield return new(axles[index], FeatureKind.Arch, "Arches", ArchPath(body, arch), 5,
                new(.025f, .02f, .02f), new(.11f, .05f, .02f), new(.42f, .38f, .38f));
        }
        double front = body.Arches[0].Z - body.Arches[0].Radius - .08, rear = body.Arches[1].Z + body.Arches[1].Radius + .08;
        yield return new("Skirt", FeatureKind.Sill, "Skirts", Along(front, rear, z => body.Wall(body.SAt(z, .5), .5)), 3,
            new(.03f, .06f, .02f), new(.09f, .04f, .02f), new(.40f, .34f, 1.12f));
        yield return new("Shoulder", FeatureKind.Shoulder, "Flanks", Along(front, rear, z => body.Wall(body.SAt(z, body.Shoulder), body.Shoulder)),
            3, new(.05f, .04f, .02f), new(.06f, .04f, .02f), new(.42f, .32f, 1.12f));

        yield return new("Front bumper", FeatureKind.FrontBumper, "Bumpers", Round(body, End.Front, 1), 5,
            new(.03f, .05f, .06f), new(.03f, .05f, .14f), new(.50f, .40f, .52f));
        yield return new("Rear bumper", FeatureKind.RearBumper, "Bumpers", Round(body, End.Rear, 1), 5,
            new(.03f, .05f, .14f), new(.03f, .05f, .06f), new(.50f, .40f, .52f));
        yield return new("Tail", FeatureKind.Custom, "Lids", Round(body, End.Rear, body.Shoulder + .9), 5,
            new(.02f, .04f, .09f), new(.02f, .10f, .04f), new(.46f, .32f, .44f));
        yield return new("Bonnet", FeatureKind.Custom, "Lids", Along(text['N'] - .22, text['A'] + .12, z => body.Deck(0, z)), 3,
            new(.02f, .03f, .03f), new(.02f, .10f, .03f), new(.72f, .34f, .70f));
        yield return new("Roof", FeatureKind.Custom, "Roof", Along(text['B'], text['D'], z => cabin.Top(new Point(0, 0, z))), 3,
            new(.02f, .12f, .06f), new(.02f, .08f, .06f), new(.98f, .44f, .80f));
    }

    /// <summary>The point at a share of the line's length.</summary>
    public Vector3 At(float share)
    {
        float way = 0, whole = Path.Zip(Path.Skip(1), Vector3.Distance).Sum();
        for (int i = 1; i < Path.Length; i++)
        {
            float step = Vector3.Distance(Path[i - 1], Path[i]);
            if (way + step >= share * whole) return Vector3.Lerp(Path[i - 1], Path[i], step == 0 ? 0 : (share * whole - way) / step);
            way += step;
        }
        return Path[^1];
    }

    static Vector3[] Along(double from, double to, Func<double, Point> surface) =>
        [.. Profile.Divide(from, to, Steps).Select(place => (Vector3)surface(place))];

    /// <summary>Over the wheel, from the front down to the back.</summary>
    static Vector3[] ArchPath(BodyShape body, Arch arch)
    {
        double radius = arch.Radius + arch.Lip, lowest = Math.Max(body.Wall(body.SAt(arch.Z - radius, 0), 0).Y, body.Wall(body.SAt(arch.Z + radius, 0), 0).Y);
        double centre = arch.Height - arch.Radius, start = Math.Asin(Math.Clamp((lowest + HeightAboveLip - centre) / radius, -.4, .4));
        return Along(start, Math.PI - start, angle => body.Flank(arch.Z + radius * Math.Cos(angle), centre + radius * Math.Sin(angle)));
    }

    /// <summary>Round the nose or the tail, from the left corner to the right one.</summary>
    static Vector3[] Round(BodyShape body, End end, double t)
    {
        const double shareOfHalf = .88;
        double reach = body.HalfWidth * shareOfHalf;
        Point Right(double metres) => body.Wall(body.SRound(end, metres), t);
        return Along(-reach, reach, metres => metres < 0 ? Right(-metres) with { X = -Right(-metres).X } : Right(metres));
    }
}
