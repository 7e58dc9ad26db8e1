namespace Vantor.Engine;

public sealed partial class SolidReader
{
    const int RoundSides = 24;
    const int TubeSides = 12;
    const int MostSides = 256;

    void AddShape(SolidLine line, SolidArguments words, Scope scope)
    {
        SolidShape shape = line.Statement.Keyword switch
        {
            "loft" => Loft(line.Below, scope),
            "surface" => Surface(line.Below, words, scope),
            var keyword => MakeShape(keyword, words),
        };
        if (shape.Faces.Count == 0) throw new FormatException("a shape with some size");
        if (words.OptionRow("uv", 4) is [var u0, var v0, var u1, var v1]) shape = shape.Mapped(Rect.FromMinMax(u0, v0, u1, v1));
        if (words.Flag("flip")) shape = shape.Flipped();
        scope = scope.Enter(words);
        shape = shape.Transformed(scope.Place);
        BuilderOf(scope.Node).Add(shape, scope.Material, scope.Crease);
        if (words.Flag("both")) BuilderOf(scope.Node).Add(shape.Flipped(), scope.Material, scope.Crease);
        faces += shape.Faces.Count;
    }

    static SolidShape MakeShape(string keyword, SolidArguments words) => keyword switch
    {
        "box" => SolidShapes.Box(Vector3.Abs(new(words.Row(3, "a size written x,y,z"))), words.Option("bevel", 0f)),
        "cylinder" => Along(words, Vector3.UnitY, Cylinder(words)),
        "sphere" => SolidShapes.Sphere(words.Number("a radius"), Sides(words, RoundSides)),
        "quad" => SolidShapes.Flat(Outlines.Rectangle(new(words.Row(2, "a size written x,y")))),
        "disc" => SolidShapes.Flat(Outlines.Circle(words.Number("a radius"), Sides(words, RoundSides))),
        "flat" => SolidShapes.Flat(ReadOutline(words)),
        "lathe" => Along(words, Vector3.UnitY, SolidShapes.Lathe(ReadProfile(words), Sides(words, RoundSides), words.Option("arc", 360f))),
        "extrude" => Along(words, Vector3.UnitZ, Extrusion(words)),
        "tube" => Tube(words),
        "sweep" => SolidShapes.Sweep(ReadOutline(words, until: "along"), ReadPath(words), words.Option("taper", 1f)),
        _ => throw new FormatException($"one of {Keywords}, or a name given by 'define'"),
    };

    static int Sides(SolidArguments words, int usual) => words.Option("sides", usual, 3, MostSides);

    static SolidShape Along(SolidArguments words, Vector3 usualAxis, SolidShape shape) => words.Text("axis") is { } axis
        ? shape.Transformed(Matrix4x4.CreateFromQuaternion(Turn.FromTo(usualAxis, SolidArguments.Axis(axis))))
        : shape;

    static SolidShape Cylinder(SolidArguments words)
    {
        float radius = words.Number("a radius and a height"), height = words.Number("a height after the radius");
        float topRadius = radius * words.Option("taper", 1f);
        return SolidShapes.Cylinder(radius, topRadius, height, Sides(words, RoundSides), words.Option("bevel", 0f));
    }

    static SolidShape Extrusion(SolidArguments words)
    {
        float depth = words.Number("a depth before the points");
        return SolidShapes.Extrusion(ReadOutline(words), MathF.Abs(depth), words.Option("bevel", 0f), words.Option("taper", 1f));
    }

    static SolidShape Tube(SolidArguments words)
    {
        float radius = words.Number("a radius before the points");
        return SolidShapes.Tube(ReadPath(words), radius, Sides(words, TubeSides), words.Option("wall", 0f), words.Option("taper", 1f));
    }

    static SolidShape Loft(List<SolidLine> lines, Scope scope)
    {
        List<Vector3[]> rings = [];
        Vector3[] outline = [];
        foreach (SolidLine line in lines)
        {
            if (line.Statement.Keyword != "ring") throw new FormatException($"'ring' in line {line.Statement.Line}");
            var words = new SolidArguments(line.ContinuedArguments, scope.LookUp);
            Matrix4x4 place = words.Placement();
            if (words.HasMore || rings.Count == 0) outline = words.Points(2, 3, closed: true);
            words.Finish();
            rings.Add([.. outline.Select(point => Vector3.Transform(point, place))]);
        }
        if (rings.Count > 1 && rings.TrueForAll(ring => ring.Length == rings[0].Length)) return SolidShapes.Loft(rings);
        throw new FormatException($"two or more rings of equally many points, not {string.Join(", ", rings.Select(ring => ring.Length))}");
    }

    static SolidShape Surface(List<SolidLine> lines, SolidArguments words, Scope scope)
    {
        if (lines.Exists(line => line.Statement.Keyword != "let")) throw new FormatException("only 'let' lines below it");
        float[] Shares(string what)
        {
            int steps = SolidArguments.Whole(words.Number(what), 1, MostSides, what);
            return [.. Enumerable.Range(0, steps + 1).Select(step => (float)step / steps)];
        }
        Vector3 PointAt(float u, float v)
        {
            Scope known = scope.With("u", u).With("v", v);
            foreach (SolidLine line in lines) known = Let(new SolidArguments(line.ContinuedArguments, known.LookUp), known);
            float Coordinate(string name) => known.LookUp(name) ?? throw new FormatException($"a value for {name} below it");
            return new Vector3(Coordinate("x"), Coordinate("y"), Coordinate("z"));
        }
        float[] columns = Shares("the steps of u"), rows = Shares("the steps of v");
        return new SolidShape().AddSkin([.. rows.Select(v => columns.Select(u => PointAt(u, v)).ToArray())]);
    }

    static Vector2[] ReadOutline(SolidArguments words, string? until = null) =>
        [.. words.Points(2, 3, closed: true, until).Select(point => point.XY)];

    static Vector2[] ReadProfile(SolidArguments words)
    {
        Vector2[] profile = words.Flag("closed")
            ? Outlines.Anticlockwise(ReadOutline(words))
            : [.. words.Points(2, 2, closed: false).Select(point => point.XY)];
        return words.Flag("closed") ? [.. profile, profile[0]] : profile;
    }

    static Vector3[] ReadPath(SolidArguments words)
    {
        Vector3[] path = words.Points(3, 2, words.Flag("closed"));
        return words.Flag("closed") ? [.. path, path[0]] : path;
    }
}
