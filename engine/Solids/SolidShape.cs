namespace Vantor.Engine;

/// <summary>A corner of a face of a <see cref="SolidShape"/>.</summary>
public readonly record struct ShapeCorner(Vector3 Position, Vector2 Uv = default);

/// <summary>
/// Loose faces, clockwise seen from outside. <see cref="SolidShapes"/> makes the usual ones, <see cref="SolidBuilder"/> a mesh
/// of them.
/// </summary>
public sealed class SolidShape
{
    readonly List<ShapeCorner[]> faces = [];

    public IReadOnlyList<ShapeCorner[]> Faces => faces;

    /// <summary>Adds a convex face. Corners that repeat their neighbour are dropped, and so is a face that is left without area.</summary>
    public SolidShape AddFace(params ShapeCorner[] corners)
    {
        bool Differs(ShapeCorner corner, int i) => !corner.Position.Approximately(corners[(i + 1) % corners.Length].Position);
        ShapeCorner[] distinct = [.. corners.Where(Differs)];
        if (AreaVector(distinct).LengthSquared() > 1e-22f) faces.Add(distinct);
        return this;
    }

    /// <summary>
    /// Stretches a skin over rows of equally many points. It faces outwards when each row runs anticlockwise about the way from one
    /// row to the next, as x to y does about z. To close a row, repeat its first point. Texture u runs around, v along, both 0..1.
    /// </summary>
    public SolidShape AddSkin(IReadOnlyList<Vector3[]> rows)
    {
        float[] around = Shares(rows.MaxBy(row => Lengths(row)[^1])!);
        float[] along = Shares([.. rows.Select(row => row[0])]);
        ShapeCorner At(int row, int i) => new(rows[row][i], new(1f - around[i], along[row]));
        for (int row = 1; row < rows.Count; row++)
        {
            for (int i = 1; i < around.Length; i++) AddFace(At(row - 1, i - 1), At(row - 1, i), At(row, i), At(row, i - 1));
        }
        return this;
    }

    /// <summary>
    /// Fills a flat ring of points, which may be concave, facing the way about which it runs anticlockwise. The texture covers it
    /// once, upright for someone who stands before it.
    /// </summary>
    public SolidShape AddCap(IReadOnlyList<Vector3> ring)
    {
        Vector3 normal = AreaVector([.. ring.Select(point => new ShapeCorner(point))]);
        if (normal.LengthSquared() < 1e-22f) return this;
        Quaternion toView = Turn.Look(-Vector3.Normalize(normal)).Inverted();
        Vector2[] flat = [.. ring.Select(point => (toView * point).XY)];
        Vector2 min = flat.Aggregate(Vector2.Min), size = flat.Aggregate(Vector2.Max) - min;
        foreach (int[] triangle in Outlines.Triangulate(flat).Chunk(3))
            AddFace([.. triangle.Select(i => new ShapeCorner(ring[i], (flat[i] - min) / size))]);
        return this;
    }

    public SolidShape Add(SolidShape other)
    {
        faces.AddRange(other.faces);
        return this;
    }

    /// <summary>A copy that is turned inside out.</summary>
    public SolidShape Flipped() => Map(face => [.. Enumerable.Reverse(face)]);

    /// <summary>A moved copy. It still faces outwards when the matrix mirrors.</summary>
    public SolidShape Transformed(Matrix4x4 matrix)
    {
        SolidShape moved = Deformed(point => Vector3.Transform(point, matrix));
        return matrix.GetDeterminant() < 0f ? moved.Flipped() : moved;
    }

    public SolidShape Deformed(Func<Vector3, Vector3> move) =>
        Map(face => [.. face.Select(corner => corner with { Position = move(corner.Position) })]);

    /// <summary>A copy whose texture coordinates of 0..1 cover this rectangle instead.</summary>
    public SolidShape Mapped(Rect texture) => Map(face => [.. face.Select(corner => corner with { Uv = texture.PointAt(corner.Uv) })]);

    /// <summary>Points out of the face and is as long as the face is large.</summary>
    internal static Vector3 AreaVector(ShapeCorner[] face)
    {
        Vector3 sum = Vector3.Zero;
        for (int i = 2; i < face.Length; i++)
            sum += Vector3.Cross(face[i - 1].Position - face[0].Position, face[i].Position - face[0].Position);
        return sum * 0.5f;
    }

    SolidShape Map(Func<ShapeCorner[], ShapeCorner[]> change)
    {
        var copy = new SolidShape();
        foreach (ShapeCorner[] face in faces) copy.AddFace(change(face));
        return copy;
    }

    static float[] Lengths(Vector3[] line)
    {
        float[] lengths = new float[line.Length];
        for (int i = 1; i < line.Length; i++) lengths[i] = lengths[i - 1] + Vector3.Distance(line[i - 1], line[i]);
        return lengths;
    }

    static float[] Shares(Vector3[] line)
    {
        float[] lengths = Lengths(line);
        return [.. lengths.Select(length => Maths.InverseLerp(0f, lengths[^1], length))];
    }
}
