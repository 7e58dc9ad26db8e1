namespace Vantor.Engine;

/// <summary>The shapes that small solids are put together from. Those with a size stand centred on the origin.</summary>
public static partial class SolidShapes
{
    /// <summary>Each side carries the whole texture. The bevel cuts all edges flat.</summary>
    public static SolidShape Box(Vector3 size, float bevel = 0f)
    {
        Vector3 outer = size * 0.5f, inner = Vector3.Max(outer - new Vector3(bevel), Vector3.Zero);
        Vector3[] axes = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        Vector3[] sides = [.. axes, .. axes.Select(axis => -axis)];
        Vector3 On(Vector3 side, Vector3 corner) => corner * inner + side * (outer - inner);

        var box = new SolidShape();
        foreach (Vector3 side in sides)
        {
            Vector3 up = side.Y == 0f ? Vector3.UnitY : Vector3.UnitZ, right = Vector3.Cross(side, up);
            Vector3 PointAt(Vector2 uv) => On(side, side + right * (uv.X * 2f - 1f) + up * (uv.Y * 2f - 1f));
            box.AddFace([.. UnitSquare.Select(uv => new ShapeCorner(PointAt(uv), uv))]);
        }
        // Each side meets the two sides of the next axis, which names every edge once.
        foreach ((Vector3 a, Vector3 b) in sides.SelectMany((side, i) => new[] { (side, axes[(i + 1) % 3]), (side, -axes[(i + 1) % 3]) }))
        {
            Vector3 edge = a + b, along = Vector3.Cross(a, b);
            AddOutwards(box, On(a, edge - along), On(b, edge - along), On(b, edge + along), On(a, edge + along));
        }
        foreach (Vector3 corner in Enumerable.Range(0, 8).Select(new Bounds(Vector3.Zero, new(2f)).Corner))
            AddOutwards(box, [.. axes.Select(axis => On(axis * corner, corner))]);
        return box;
    }

    /// <summary>An outline in x and y, filled and seen from the negative z side.</summary>
    public static SolidShape Flat(Vector2[] outline) =>
        new SolidShape().AddCap([.. Enumerable.Reverse(AtDepth(Outlines.Anticlockwise(outline), 0f))]);

    public static SolidShape Sphere(float radius, int sides = 24)
    {
        int rows = Math.Max(sides / 2, 2);
        return Lathe([.. Enumerable.Range(0, rows + 1).Select(row => Vector2.FromAngle(180f * row / rows - 90f) * radius)], sides);
    }

    /// <summary>Upright and closed; a cone when the radii differ.</summary>
    public static SolidShape Cylinder(float bottomRadius, float topRadius, float height, int sides = 24, float bevel = 0f)
    {
        float top = height * 0.5f;
        Vector2[] profile =
        [
            new(0f, -top), new(MathF.Max(bottomRadius - bevel, 0f), -top), new(bottomRadius, bevel - top),
            new(topRadius, top - bevel), new(MathF.Max(topRadius - bevel, 0f), top), new(0f, top),
        ];
        return Lathe(profile, sides);
    }

    /// <summary>Turns a line of (radius, height) about y. Where the line runs upwards it faces away from the axis.</summary>
    public static SolidShape Lathe(Vector2[] profile, int sides = 24, float arc = 360f)
    {
        Vector2[] spokes = [.. Enumerable.Range(0, sides + 1).Select(side => Vector2.FromAngle(-arc * side / sides % 360f))];
        Vector3[] Row(Vector2 point) => [.. spokes.Select(spoke => (spoke * point.X).AtHeight(point.Y))];
        return new SolidShape().AddSkin([.. profile.Select(Row)]);
    }

    /// <summary>Gives an outline in x and y a depth along z. The taper is the size of the far end as a share of the near one.</summary>
    public static SolidShape Extrusion(Vector2[] outline, float depth, float bevel = 0f, float taper = 1f)
    {
        outline = Outlines.Anticlockwise(outline);
        float far = depth * 0.5f;
        bevel = MathF.Min(bevel, far);
        Vector2[] inset = Outlines.Inset(outline, bevel);
        Vector3[] Ring(Vector2[] points, float z) => AtDepth([.. points.Select(point => point * Maths.Remap(z, -far, far, 1f, taper))], z);
        return Closed([Ring(inset, -far), Ring(outline, bevel - far), Ring(outline, far - bevel), Ring(inset, far)]);
    }

    /// <summary>A closed body over flat rings of equally many points, which may run either way round.</summary>
    public static SolidShape Loft(IReadOnlyList<Vector3[]> rings)
    {
        SolidShape loft = Closed(rings);
        float volume = loft.Faces.Sum(face => Vector3.Dot(face[0].Position - rings[0][0], SolidShape.AreaVector(face))) / 3f;
        return volume < 0f ? loft.Flipped() : loft;
    }

    static Vector2[] UnitSquare => [new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)];

    static Vector3[] AtDepth(Vector2[] outline, float z) => [.. outline.Select(point => new Vector3(point, z))];

    static SolidShape Sleeve(IEnumerable<Vector3[]> rings) =>
        new SolidShape().AddSkin([.. rings.Select(ring => ring.Append(ring[0]).ToArray())]);

    static SolidShape Closed(IReadOnlyList<Vector3[]> rings) => Sleeve(rings).AddCap([.. Enumerable.Reverse(rings[0])]).AddCap(rings[^1]);

    static void AddOutwards(SolidShape convex, params Vector3[] points)
    {
        ShapeCorner[] face = [.. points.Select(point => new ShapeCorner(point))];
        if (Vector3.Dot(SolidShape.AreaVector(face), points[0] + points[2]) < 0f) Array.Reverse(face);
        convex.AddFace(face);
    }
}
