namespace Vantor.Bakery.Cars;

/// <summary>A number plate standing on the nose or tail, with the figures that the car leaves the works with.</summary>
public sealed class Plate
{
    const float HalfWidth = .165f, HalfHeight = .072f;

    // The strokes of each figure, as bits: top, upper right, lower right, bottom, lower left, upper left, middle.
    static readonly int[] Strokes = [0x3F, 0x06, 0x5B, 0x4F, 0x66, 0x6D, 0x7D, 0x27, 0x7F, 0x6F];
    static readonly Finish Ink = Finish.Trim(0x1D4A36, 0);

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

    public CarMesh Build(CarVersion version)
    {
        var plate = new CarMesh();
        var holder = new Vector3(HalfWidth + .008f, HalfHeight + .008f, 0);
        if (!version.IsFar) plate.Box(-holder.WithZ(.05f), holder, Finish.Black);
        Mark(plate, new(-HalfWidth, -HalfHeight), new(HalfWidth, HalfHeight), .003f, Finish.White);
        if (version.IsNear || !version.IsFar && End == End.Rear) Write(plate);

        var placed = new CarMesh();
        placed.Add(plate, Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(Position));
        return placed;
    }

    void Write(CarMesh plate)
    {
        const float width = .044f, height = .08f, pen = .015f, middle = (height - pen) / 2;
        void Stroke(Vector2 at, float across, float up) => Mark(plate, at, at + new Vector2(across, up), .005f, Ink);

        float[] lefts = [-.11f, -.05f, .04f, .1f];
        (Vector2 At, bool Level)[] places =
        [
            (new(0, height - pen), true), (new(width - pen, middle), false), (new(width - pen, 0), false), (new(0, 0), true),
            (new(0, 0), false), (new(0, middle), false), (new(0, middle), true),
        ];
        for (int i = 0; i < figures.Length; i++)
        {
            foreach (var (at, level) in places.Where((_, bit) => (Strokes[figures[i] - '0'] >> bit & 1) != 0))
                Stroke(at + new Vector2(lefts[i], -.058f), level ? width : pen, level ? pen : height - middle);
        }
        Stroke(new(.007f, -.025f), .02f, pen);
        Stroke(new(-.148f, -.03f), .022f, .024f);
        Stroke(new(-.07f, .036f), .06f, .018f);
        Stroke(new(.005f, .036f), .065f, .018f);
    }

    /// <summary>A rectangle, its x counted to the right as a reader sees it.</summary>
    static void Mark(CarMesh plate, Vector2 min, Vector2 max, float lift, Finish finish) =>
        plate.Quad(new(-max.X, min.Y, lift), new(-min.X, min.Y, lift), new(-min.X, max.Y, lift), new(-max.X, max.Y, lift), finish);
}
