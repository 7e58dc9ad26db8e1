namespace Vantor.Engine;

/// <summary>Three corners, clockwise when seen from the front.</summary>
public readonly record struct Triangle(Vector3 A, Vector3 B, Vector3 C)
{
    /// <summary>Of unit length however small the triangle; zero when it has no area.</summary>
    public Vector3 Normal => UnitCross(B - A, C - A);

    public Triangle Transformed(in Matrix4x4 matrix) =>
        new(Vector3.Transform(A, matrix), Vector3.Transform(B, matrix), Vector3.Transform(C, matrix));

    public Vector3 ClosestPoint(Vector3 point)
    {
        var normal = Normal;
        if (Covers(point, normal)) return point - normal * Vector3.Dot(point - A, normal);
        var closest = Nearer(point, Spheres.ClosestOnSegment(point, A, B), Spheres.ClosestOnSegment(point, B, C));
        return Nearer(point, closest, Spheres.ClosestOnSegment(point, C, A));
    }

    /// <summary>How far a sphere that starts clear of the triangle moves until it touches it; infinity if it never does.</summary>
    public float SweepSphere(in Ray path, float radius)
    {
        var normal = Normal;
        var towardsSphere = normal * Maths.Sign(Vector3.Dot(path.Origin - A, normal));
        bool reachesPlane = path.HitsPlane(A + towardsSphere * radius, normal, out float distance);
        if (reachesPlane && Vector3.Dot(path.Direction, towardsSphere) < 0f && Covers(path.PointAt(distance), normal)) return distance;
        distance = MathF.Min(Spheres.SweepToSegment(path, radius, A, B), Spheres.SweepToSegment(path, radius, B, C));
        return MathF.Min(distance, Spheres.SweepToSegment(path, radius, C, A));
    }

    internal static Vector3 UnitCross(Vector3 a, Vector3 b)
    {
        var cross = Vector3.Cross(a, b);
        float length = cross.Length();
        return length > 0f ? cross / length : Vector3.Zero;
    }

    bool Covers(Vector3 point, Vector3 normal) =>
        normal != Vector3.Zero
        && Vector3.Dot(Vector3.Cross(B - A, point - A), normal) >= 0f
        && Vector3.Dot(Vector3.Cross(C - B, point - B), normal) >= 0f
        && Vector3.Dot(Vector3.Cross(A - C, point - C), normal) >= 0f;

    static Vector3 Nearer(Vector3 point, Vector3 a, Vector3 b) =>
        Vector3.DistanceSquared(point, a) <= Vector3.DistanceSquared(point, b) ? a : b;
}
