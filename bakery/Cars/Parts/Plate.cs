namespace Vantor.Bakery.Cars;

/// <summary>A number plate standing on the nose or tail, with the figures that the car leaves the works with.</summary>
public sealed class Plate
{
    /// <summary>The most that a plate has, with the longest text.</summary>
    public const int Triangles = 28;
    public const float LetteringLift = .006f;

    /// <summary>Of the node that carries it wherever the body is pulled.</summary>
    public const string MountEnding = "PlateMount";

    const float HalfWidth = .165f, HalfHeight = .072f, Border = .008f, HolderDepth = .04f;

    readonly string figures;

    public Plate(CarStatement statement, BodyShape body)
    {
        End = statement.Word(0) == "front" ? End.Front : End.Rear;
        double y = statement.Number(1), outwards = End == End.Front ? 1 : -1;
        figures = statement.Word("shows", "0000");
        IsBare = statement.Has("bare");
        if (figures.Length != 4 || !figures.All(char.IsAsciiDigit)) throw statement.Error("a plate shows four figures");

        var (low, high) = (body.Face(End, 0, y - HalfHeight), body.Face(End, 0, y + HalfHeight));

        // On a face that slopes away, the plate still stands nearly upright, on the part that reaches out furthest.
        const double mostLean = .025;
        double furthest = outwards * Math.Max(low.Z * outwards, high.Z * outwards);
        Point Upright(Point edge) => edge with { Z = Math.Clamp(edge.Z, furthest - mostLean, furthest + mostLean) };
        (low, high) = (Upright(low), Upright(high));
        double bulge = Math.Max(0, (body.Face(End, 0, y).Z - (low.Z + high.Z) / 2) * outwards);
        Position = Point.Lerp(low, high, .5) + new Point(0, 0, outwards * (bulge + .008));
        var facing = Vector3.Cross(Vector3.Right, high - low) * (float)outwards;
        Rotation = Turn.Look(facing.Normalized());
    }

    public End End { get; }

    /// <summary>Only the place is marked: the face is too fine to hang a plate on.</summary>
    public bool IsBare { get; }

    public Vector3 Position { get; }

    /// <summary>Forward is the way the plate looks.</summary>
    public Quaternion Rotation { get; }

    public string Serial => figures.Insert(2, "-");

    /// <summary>A dark holder with the plate on it, whose picture runs from 0 to 1 as a reader sees it.</summary>
    public static Mesh BuildMesh()
    {
        var mesh = new MeshBuilder();
        Vector2[] corners = [new(1, -1), new(1, 1), new(-1, 1), new(-1, -1)];
        void Quad(IEnumerable<Vector3> points, Color32 shade)
        {
            Vector3[] quad = [.. points];
            Vector3 normal = Vector3.Cross(quad[1] - quad[0], quad[2] - quad[0]).Normalized();
            foreach (Vector3 point in quad)
                mesh.AddVertex(point, normal, new Vector2(.5f) + point.XY / new Vector2(-2 * HalfWidth, 2 * HalfHeight), shade);
            mesh.AddQuad(mesh.VertexCount - 4, mesh.VertexCount - 3, mesh.VertexCount - 2, mesh.VertexCount - 1);
        }

        var dark = new Color32(26, 29, 36, 0);
        Vector3[] holder = [.. corners.Select(corner => new Vector3(corner * new Vector2(HalfWidth + Border, HalfHeight + Border), 0))];
        Quad(holder, dark);
        foreach (var (from, to) in holder.Zip([.. holder[1..], holder[0]]))
            Quad([to, from, from.WithZ(-HolderDepth), to.WithZ(-HolderDepth)], dark);
        Quad(corners.Select(corner => new Vector3(corner * new Vector2(HalfWidth, HalfHeight), LetteringLift / 2)), Color32.White);
        return mesh.ToMesh("Plate");
    }
}
