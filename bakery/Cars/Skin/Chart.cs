namespace Vantor.Bakery.Cars;

/// <summary>A flat view of a part of the skin, in metres, in which outlines are drawn.</summary>
/// <param name="Covers">Whether a face can be seen in this chart.</param>
/// <param name="Of">Where a vertex lies.</param>
/// <param name="FromText">Where a point of the text lies.</param>
public sealed record Chart(Func<SkinFace, bool> Covers, Func<SkinVertex, Vector2> Of, Func<double, double, Vector2> FromText)
{
    const double FlankBegins = .4;    // metres from the centre line
    const double CabinHeight = .42;

    /// <summary>The first coordinate is counted from the centre line, which an outline may overrun.</summary>
    public bool StartsAtCentre { get; init; }

    /// <param name="around">The first coordinate near which rail numbers are turned into metres.</param>
    public static Chart Named(string name, double around, BodyShape body, CabinShape cabin) => name switch
    {
        "front" => OnRails(body, End.Front, around),
        "rear" => OnRails(body, End.Rear, around),
        "nose" => AtHeights(body, End.Front),
        "tail" => AtHeights(body, End.Rear),
        "side" => Side(body),
        "belt" => Belt(body, around),
        "top" => FromAbove(face => face.Shell == body && (face.OnTop || face.T > body.Shoulder - 1 && face.Normals[0].Y > .2f)),
        "roof" => FromAbove(face => face.Shell == cabin && face.T > 1),
        "cabin" => Cabin(cabin),
        "pillar" => Side(cabin) with { Covers = face => face.Shell == cabin && face.Region.Finish.Layer != Layer.Paint },
        _ => null,
    };

    public static Chart Side(IShell shell) =>
        new(face => face.Shell == shell && face.Centre.X > FlankBegins, vertex => At(vertex.Position.Z, vertex.Position.Y), At);

    public static Chart FromAbove(Func<SkinFace, bool> covers) =>
        new(covers, vertex => At(vertex.Position.X, vertex.Position.Z), At) { StartsAtCentre = true };

    public static Chart Cabin(CabinShape cabin) => new(
        face => face.Shell == cabin,
        vertex => At(vertex.S, vertex.T * CabinHeight),
        (place, t) => At(CabinShape.S(place), t * CabinHeight));

    static Chart AtHeights(BodyShape body, End end) =>
        new(face => IsAtEnd(face, body, end), vertex => At(body.Round(end, vertex.S), vertex.Position.Y), At) { StartsAtCentre = true };

    static Chart OnRails(BodyShape body, End end, double around)
    {
        var up = WayUp(body, body.SRound(end, around));
        return new(face => IsAtEnd(face, body, end), vertex => At(body.Round(end, vertex.S), up[vertex.T]), (u, t) => At(u, up[t]))
        {
            StartsAtCentre = true,
        };
    }

    static Chart Belt(BodyShape body, double around)
    {
        var up = WayUp(body, body.SAt(around, 1));
        return new(
            face => face.Shell == body && !face.OnTop && face.Centre.X > FlankBegins,
            vertex => At(vertex.Position.Z, up[vertex.T]),
            (z, t) => At(z, up[t]));
    }

    static Table WayUp(BodyShape body, double s) => Table.WayAlong(body.Shoulder + 1, (body.Shoulder + 1) * 20, t => body.Wall(s, t));

    static bool IsAtEnd(SkinFace face, BodyShape body, End end) =>
        face.Shell == body && !face.OnTop && (end == End.Front ? face.Centre.Z > body.Arches[0].Z : face.Centre.Z < body.Arches[1].Z);

    static Vector2 At(double x, double y) => new((float)x, (float)y);
}

/// <summary>The box round an outline: the unit square in which its inner shapes and its light chart are drawn.</summary>
public sealed class ChartFrame(Chart chart, Vector2 min, Vector2 size)
{
    public Chart Chart => chart;
    public Vector2 Min => min;
    public Vector2 Size => size;

    public static ChartFrame Around(Chart chart, Outline outline)
    {
        var min = chart.StartsAtCentre ? outline.Min with { X = Math.Max(0, outline.Min.X) } : outline.Min;
        return new ChartFrame(chart, min, outline.Max - min);
    }

    public Vector2 Unit(SkinVertex vertex) => (chart.Of(vertex) - min) / size;

    public Vector2 FromUnit(double x, double y) => min + size * new Vector2((float)x, (float)y);
}
