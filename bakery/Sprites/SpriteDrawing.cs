/*
 * Parses statements into sprites made of filled contours, which SpriteRecipe paints layer by layer
 * in list order. Read opens a drawing at each sprite line and hands lines it does not take itself
 * to the TryRead of the last drawing. There a line may open a layer, copy the layers of another
 * drawing, or become a contour through ContourOf and Add. Order matters: a density holds for the
 * sprites below it, and shapes join the last layer.
 */
using Vantor.UI.Widgets;

namespace Vantor.Bakery.Sprites;

/// <summary>One sprite as it is written: layers of flat colour in a box around the origin, with y down.</summary>
sealed class SpriteDrawing(string name, Vector2 box, float density)
{
    const float DefaultBox = 100f, DefaultDensity = 1.6f;
    const float DegreesPerSegment = 6f;

    /// <summary>
    /// Set by an "around" line and used up by the next shape, even when color or use lines stand
    /// between.
    /// </summary>
    int copies = 1;

    public string Name => name;

    /// <summary>Texels for each unit of the drawing.</summary>
    public float Density => density;

    /// <summary>
    /// A sprite with the default box and density measures 100 * 1.6 = 160 texels each way.
    /// </summary>
    public Int2 Texels => Int2.Round(box * density);
    public Vector4 Border { get; private set; }
    public List<Layer> Layers { get; } = [];

    public static List<SpriteDrawing> Read(IEnumerable<Statement> statements)
    {
        var drawings = new List<SpriteDrawing>();
        float density = DefaultDensity;
        foreach (var statement in statements)
        {
            switch (statement.Words)
            {
                case ["density", _] when ValueText.Numbers(statement.From(1)) is [> 0f and var value]:
                    density = value;
                    break;
                case ["sprite", var name]:
                    drawings.Add(new SpriteDrawing(name, new Vector2(DefaultBox), density));
                    break;
                case ["sprite", var name, ..] when ValueText.Numbers(statement.From(2)) is [> 0f and var width, > 0f and var height]:
                    drawings.Add(new SpriteDrawing(name, new Vector2(width, height), density));
                    break;
                default:
                    if (drawings.Count > 0 && drawings[^1].TryRead(statement, drawings)) break;
                    statement.Fault("expected density, sprite, border, color, erase, around, use, poly, line, rect, disc or arc");
                    break;
            }
        }
        return drawings;
    }

    bool TryRead(Statement statement, List<SpriteDrawing> earlier)
    {
        switch (statement.Words)
        {
            case ["color", var text] when Color.TryParse(text, out var color):
                Layers.Add(new Layer(color, []));
                return true;
            case ["erase"]:
                Layers.Add(new Layer(null, []));
                return true;
            case ["around", var count]:
                return int.TryParse(count, out copies);
            case ["border", _, _, _, _] when ValueText.Numbers(statement.From(1)) is { } insets:
                Border = new Vector4(insets);
                return true;
            case ["use", var other, ..] when ValueText.Numbers(statement.From(2)) is [var x, var y, var scale]:
                // The scale comes first, so x and y are in this drawing's units: "use dot 10 0
                // 0.5" puts the point (20, 4) at (20, 2).
                var placing = Matrix3x2.CreateScale(scale) * Matrix3x2.CreateTranslation(x, y);
                return TryUse(earlier.Find(drawing => drawing.Name == other), placing);
            default:
                if (ContourOf(statement.Keyword, ValueText.Numbers(statement.From(1))) is not { } contour) return false;
                Add(contour);
                return true;
        }
    }

    bool TryUse(SpriteDrawing other, Matrix3x2 placing)
    {
        // Only sprites read so far can be found. A drawing may not use itself, because the loop
        // would add to the list it walks.
        if (other == null || other == this) return false;
        // ConvertAll makes new lists, so shapes that follow join the last copied layer here and
        // leave the other drawing as it was. One scale for both axes cannot flip the winding, so
        // it is not checked again.
        foreach (var layer in other.Layers)
            Layers.Add(layer with { Contours = layer.Contours.ConvertAll(points => Moved(points, placing)) });
        return true;
    }

    void Add(Vector2[] contour)
    {
        if (Layers.Count == 0) Layers.Add(new Layer(Color.White, []));

        // Shapes of one layer join without seams only if they all wind the same way.
        if (contour.Select((point, i) => point.PerpDot(contour[(i + 1) % contour.Length])).Sum() < 0f) Array.Reverse(contour);
        // Turned about the origin: 4 copies stand at 0, 90, 180 and 270 degrees. A turn keeps the
        // winding, so the one check above is enough.
        for (int i = 0; i < copies; i++)
            Layers[^1].Contours.Add(Moved(contour, Matrix3x2.CreateRotation(Maths.Tau * i / copies)));
        copies = 1;
    }

    /// <summary>
    /// Gives null for an unknown shape or a wrong count of numbers, which Read then reports as a
    /// fault. An arc is a band, out along one radius and back along the other: "arc 4 0 0 10 0 90"
    /// runs out at radius 12 and returns at 8.
    /// </summary>
    static Vector2[] ContourOf(string shape, float[] numbers) => (shape, numbers) switch
    {
        ("poly", { Length: >= 6 }) when numbers.Length % 2 == 0 => Points(numbers),
        ("line", [var width, .. { Length: >= 4 } path]) when path.Length % 2 == 0 => Stroke(Points(path), width),
        ("rect", [var x, var y, var width, var height]) => [new(x, y), new(x + width, y), new(x + width, y + height), new(x, y + height)],
        ("disc", [var x, var y, var radius]) => Arc(new Vector2(x, y), radius, 0f, 360f),
        ("disc", [var x, var y, var across, var along, .. { Length: < 2 } turn]) =>
            Moved(Arc(Vector2.Zero, 1f, 0f, 360f), Matrix3x2.CreateScale(across, along)
                * Matrix3x2.CreateRotation(float.DegreesToRadians(turn.FirstOrDefault())) * Matrix3x2.CreateTranslation(x, y)),
        ("arc", [var width, var x, var y, var radius, var from, var to]) =>
            [.. Arc(new Vector2(x, y), radius + width / 2f, from, to), .. Arc(new Vector2(x, y), radius - width / 2f, to, from)],
        _ => null,
    };

    static Vector2[] Points(float[] numbers) => [.. numbers.Chunk(2).Select(pair => new Vector2(pair))];

    static Vector2[] Moved(Vector2[] points, Matrix3x2 matrix) => Array.ConvertAll(points, point => Vector2.Transform(point, matrix));

    /// <summary>Angles run clockwise from the top.</summary>
    static Vector2[] Arc(Vector2 centre, float radius, float from, float to)
    {
        // A full circle takes 360 / 6 = 60 segments. At least one is kept, since equal angles
        // would otherwise divide by zero.
        int segments = Math.Max(1, Maths.CeilToInt(Math.Abs(to - from) / DegreesPerSegment));
        var angles = Enumerable.Range(0, segments + 1).Select(i => from + (to - from) * i / segments);
        // With y down, angle 0 less 90 points up, and 90 points right.
        return [.. angles.Select(angle => centre + Vector2.FromAngle(angle - 90f) * radius)];
    }

    static Vector2[] Stroke(Vector2[] path, float width)
    {
        var sides = path.Select((_, i) => UiVectorMesh.Miter(path, path.Length, i, closed: false) * (width / 2f)).ToArray();
        // Out along one side and back along the other, so that a path of two points gives a bar
        // with four corners.
        return [.. path.Zip(sides, Vector2.Add), .. path.Zip(sides, Vector2.Subtract).Reverse()];
    }

    /// <summary>Shapes of one colour; without a colour they erase.</summary>
    public sealed record Layer(Color? Color, List<Vector2[]> Contours);
}
