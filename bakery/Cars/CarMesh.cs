namespace Vantor.Bakery.Cars;

/// <summary>A corner of a triangle. What its colour and uv mean is told at the head of each vehicle shader.</summary>
public readonly record struct CarVertex(Vector3 Position, Vector3 Normal, Color Colour, Vector4 Uv)
{
    public static CarVertex Of(Vector3 position, Vector3 normal, Finish finish, Panel panel) =>
        new(position, normal, new Color(finish.Colour, finish.Amount), Vector4.UnitX * (finish.Layer == Layer.Paint ? (int)panel : 0));
}

/// <summary>Triangles being gathered for one renderer of a car, sorted by material.</summary>
public sealed class CarMesh
{
    const float GapHalfWidth = .0028f;
    const float SmoothWithin = .76f;    // cosine: faces that meet more sharply keep their crease

    readonly Dictionary<Layer, List<CarVertex>> layers = [];

    public int TriangleCount => layers.Values.Sum(corners => corners.Count) / 3;

    /// <summary>Three corners for each triangle, clockwise seen from outside.</summary>
    public IReadOnlyList<CarVertex> this[Layer layer] => layers.GetValueOrDefault(layer) ?? [];

    public void Triangle(Layer layer, CarVertex a, CarVertex b, CarVertex c)
    {
        bool isRibbon = layer == Layer.Gaps;
        if (!isRibbon && (a.Position == b.Position || b.Position == c.Position || c.Position == a.Position)) return;
        CornersOf(layer).AddRange(a, b, c);
    }

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Finish finish, Panel panel = Panel.Body) =>
        Fan([a, b, c, d], finish, panel);

    /// <summary>A flat, convex polygon.</summary>
    public void Fan(Vector3[] points, Finish finish, Panel panel = Panel.Body)
    {
        var normal = AreaOf(points).NormalizedOr(Vector3.Up);
        CarVertex At(int index) => CarVertex.Of(points[index], normal, finish, panel);
        for (int i = 2; i < points.Length; i++) Triangle(finish.Layer, At(0), At(i - 1), At(i));
    }

    /// <summary>Between two panels: a ribbon without width, which the shader spreads sideways and never draws thinner than a pixel.</summary>
    public void Gap(Vector3 from, Vector3 to, Vector3 normalFrom, Vector3 normalTo)
    {
        CarVertex End(Vector3 place, Vector3 normal, float side)
        {
            var sideways = Vector3.Cross(to - from, normal).Normalized() * side;
            return new(place, normal, Color.Black, new Vector4(sideways, GapHalfWidth));
        }
        Triangle(Layer.Gaps, End(from, normalFrom, 1), End(to, normalTo, 1), End(to, normalTo, -1));
        Triangle(Layer.Gaps, End(from, normalFrom, 1), End(to, normalTo, -1), End(from, normalFrom, -1));
    }

    /// <summary>A closed solid through sections of equal corner count, whichever way round they run.</summary>
    public void Loft(IEnumerable<Vector3[]> sections, Finish finish, Panel panel = Panel.Body)
    {
        Vector3[][] rings = [.. sections];
        if (Vector3.Dot(AreaOf(rings[0]) + AreaOf(rings[1]), Middle(rings[1]) - Middle(rings[0])) < 0)
            rings = [.. rings.Select(ring => ring.Reverse().ToArray())];
        Sheet(rings, finish, panel, closed: true);
        if (rings[0].Any(point => Math.Abs(point.X) > 1e-4f)) Fan([.. rings[0].Reverse()], finish, panel);
        Fan(rings[^1], finish, panel);
    }

    /// <summary>A skin over rows of points; it faces along the cross product of the way along a row and the way to the next.</summary>
    public void Sheet(Vector3[][] rows, Finish finish, Panel panel = Panel.Body, bool closed = false)
    {
        int width = rows[0].Length, cells = closed ? width : width - 1;
        Vector3 At(int row, int column) => rows[row][Maths.Wrap(column, width)];
        Vector3 Facing(int row, int cell)
        {
            if (row < 0 || row + 1 >= rows.Length || !closed && (cell < 0 || cell >= cells)) return Vector3.Zero;
            return AreaOf([At(row, cell), At(row, cell + 1), At(row + 1, cell + 1), At(row + 1, cell)]).Normalized();
        }

        for (int row = 0; row + 1 < rows.Length; row++)
        {
            for (int cell = 0; cell < cells; cell++)
            {
                var own = Facing(row, cell);
                CarVertex Corner(int r, int c)
                {
                    var normal = Vector3.Zero;
                    foreach (var other in (Span<Vector3>)[Facing(r - 1, c - 1), Facing(r - 1, c), Facing(r, c - 1), Facing(r, c)])
                        normal += Vector3.Dot(other, own) > SmoothWithin ? other : Vector3.Zero;
                    return CarVertex.Of(At(r, c), normal.NormalizedOr(Vector3.Up), finish, panel);
                }
                var (first, opposite) = (Corner(row, cell), Corner(row + 1, cell + 1));
                Triangle(finish.Layer, first, Corner(row, cell + 1), opposite);
                Triangle(finish.Layer, first, opposite, Corner(row + 1, cell));
            }
        }
    }

    /// <summary>Turns a profile of (x, radius) about the x axis. Seen from +x, a profile that runs inwards faces the viewer.</summary>
    public void Lathe(Vector2[] profile, int sides, Finish finish) =>
        Sheet([.. profile.Select(point => Ring(point.X, point.Y, sides))], finish, closed: true);

    public void Box(Vector3 min, Vector3 max, Finish finish, Panel panel = Panel.Body)
    {
        Vector3[] Section(float z) => [new(min.X, min.Y, z), new(max.X, min.Y, z), new(max.X, max.Y, z), new(min.X, max.Y, z)];
        Loft([Section(min.Z), Section(max.Z)], finish, panel);
    }

    public void Add(CarMesh other) => Add(other, vertex => vertex);

    /// <summary>Adds another mesh, turned, moved or evenly scaled.</summary>
    public void Add(CarMesh other, Matrix4x4 pose) => Add(other, vertex => vertex with
    {
        Position = Vector3.Transform(vertex.Position, pose),
        Normal = Vector3.TransformNormal(vertex.Normal, pose).Normalized(),
    });

    public void Add(CarMesh other, Func<CarVertex, CarVertex> change)
    {
        foreach (var (layer, corners) in other.layers)
        {
            for (int i = 0; i < corners.Count; i += 3) Triangle(layer, change(corners[i]), change(corners[i + 1]), change(corners[i + 2]));
        }
    }

    public void AddMirrored(CarMesh other)
    {
        var flip = new Vector3(-1, 1, 1);
        foreach (var (layer, corners) in other.layers)
        {
            var uvFlip = new Vector4(layer == Layer.Gaps ? flip : Vector3.One, 1);
            CarVertex At(int i) => new(corners[i].Position * flip, corners[i].Normal * flip, corners[i].Colour, corners[i].Uv * uvFlip);
            for (int i = 0; i < corners.Count; i += 3) Triangle(layer, At(i), At(i + 2), At(i + 1));
        }
    }

    public CarMesh BothSides()
    {
        var whole = new CarMesh();
        foreach (var (layer, corners) in layers)
        {
            whole.CornersOf(layer).Capacity = corners.Count * 5 / 2;    // with room for the parts that join a shell
            whole.CornersOf(layer).AddRange(corners);
        }
        whole.AddMirrored(this);
        return whole;
    }

    /// <summary>The same triangles about another origin.</summary>
    public CarMesh RelativeTo(Vector3 origin)
    {
        var moved = new CarMesh();
        moved.Add(this, Matrix4x4.CreateTranslation(-origin));
        return moved;
    }

    /// <summary>Points round the x axis.</summary>
    public static Vector3[] Ring(float x, float radius, int sides) =>
        [.. Enumerable.Range(0, sides).Select(i => AroundAxle(x, radius, MathF.Tau * i / sides))];

    public static Vector3 AroundAxle(float x, float radius, float angle) => new(x, radius * MathF.Cos(angle), radius * MathF.Sin(angle));

    List<CarVertex> CornersOf(Layer layer) => layers.TryGetValue(layer, out var corners) ? corners : layers[layer] = [];

    static Vector3 Middle(Vector3[] points) => points.Aggregate(Vector3.Add) / points.Length;

    // Scaled up, so that the tiniest face still has a direction.
    static Vector3 AreaOf(Vector3[] points)
    {
        var sum = Vector3.Zero;
        for (int i = 2; i < points.Length; i++) sum += Vector3.Cross(points[i - 1] - points[0], points[i] - points[0]);
        return sum * 1e4f;
    }
}
