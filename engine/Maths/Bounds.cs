namespace Vantor.Engine;

/// <summary>A box along the axes.</summary>
public record struct Bounds
{
    public Vector3 Center;

    /// <summary>Half of the size.</summary>
    public Vector3 Extents;

    public Bounds(Vector3 center, Vector3 size) => (Center, Extents) = (center, size * 0.5f);

    public readonly Vector3 Min => Center - Extents;
    public readonly Vector3 Max => Center + Extents;

    public Vector3 Size
    {
        readonly get => Extents * 2f;
        set => Extents = value * 0.5f;
    }

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) * 0.5f, max - min);

    /// <summary>The smallest box around the points; an empty one at the origin when there are none.</summary>
    public static Bounds Around(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty) return default;
        var (min, max) = (points[0], points[0]);
        foreach (var point in points)
        {
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }
        return FromMinMax(min, max);
    }

    public void Encapsulate(Vector3 point) => this = FromMinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));

    public void Encapsulate(in Bounds other) => this = FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>Larger by a margin on every side.</summary>
    public readonly Bounds Grown(float margin) => this with { Extents = Extents + new Vector3(margin) };

    /// <summary>The box along the new axes that holds this one after it has been moved.</summary>
    public readonly Bounds Transformed(in Matrix4x4 matrix) => new()
    {
        Center = Vector3.Transform(Center, matrix),
        Extents = (Vector4.Abs(matrix.X * Extents.X) + Vector4.Abs(matrix.Y * Extents.Y) + Vector4.Abs(matrix.Z * Extents.Z)).AsVector3(),
    };

    public readonly bool Contains(Vector3 point) => Vector3.LessThanOrEqualAll(Vector3.Abs(point - Center), Extents);

    public readonly bool Intersects(in Bounds other) =>
        Vector3.LessThanOrEqualAll(Vector3.Abs(other.Center - Center), Extents + other.Extents);

    /// <summary>Whether a ray meets the box, and how far along; 0 when it starts inside.</summary>
    public readonly bool Intersects(in Ray ray, out float distance)
    {
        var inverse = Ray.Reciprocal(ray.Direction);
        var toMin = (Min - ray.Origin) * inverse;
        var toMax = (Max - ray.Origin) * inverse;
        distance = MathF.Max(0f, Vector3.Min(toMin, toMax).Largest);
        return Vector3.LessThanOrEqualAll(new(distance), Vector3.Max(toMin, toMax));
    }

    public readonly Vector3 ClosestPoint(Vector3 point) => Vector3.Min(Vector3.Max(point, Min), Max);

    /// <summary>The squared distance to a point; 0 inside.</summary>
    public readonly float SqrDistance(Vector3 point) => Vector3.Max(Vector3.Abs(point - Center) - Extents, Vector3.Zero).LengthSquared();

    /// <summary>One of the eight corners: bits 0, 1 and 2 choose the high side in x, y and z.</summary>
    public readonly Vector3 Corner(int index) =>
        Center + Extents * new Vector3((index & 1) * 2 - 1, (index & 2) - 1, (index & 4) / 2 - 1);

    public override readonly string ToString() => $"{Min} to {Max}";
}
