namespace Vantor.Engine;

public enum EmitterKind { Point, Box, Sphere, Cone }

/// <summary>
/// Where particles are born and which way they leave: from a point or box along z, from a sphere outwards, from a cone's base
/// fanned about z.
/// </summary>
public struct EmitterShape
{
    public EmitterKind kind;
    public Vector3 center;

    /// <summary>Of a box.</summary>
    public Vector3 size;

    /// <summary>Of a sphere, or of a cone's base.</summary>
    public float radius;

    /// <summary>Degrees between a cone's axis and its side.</summary>
    public float angle;

    public static EmitterShape Box(Vector3 size, Vector3 center = default) =>
        new() { kind = EmitterKind.Box, size = size, center = center };

    public static EmitterShape Sphere(float radius) => new() { kind = EmitterKind.Sphere, radius = radius };

    public static EmitterShape Cone(float angle, float radius) => new() { kind = EmitterKind.Cone, angle = angle, radius = radius };

    internal readonly (Vector3 Position, Vector3 Direction) Draw(ref Xorshift random)
    {
        switch (kind)
        {
            case EmitterKind.Box:
                return (center + size * 0.5f * new Vector3(random.NextSigned(), random.NextSigned(), random.NextSigned()), Vector3.UnitZ);
            case EmitterKind.Sphere:
                Vector3 inside = random.InsideSphere();
                return (center + inside * radius, inside.NormalizedOr(Vector3.UnitY));
            case EmitterKind.Cone:
                Vector2 spot = random.InsideCircle();
                Vector2 lean = Vector2.FromAngle(angle * spot.Length());
                return (center + new Vector3(spot * radius, 0f), new Vector3(spot.Normalized() * lean.Y, lean.X));
            default:
                return (center, Vector3.UnitZ);
        }
    }
}
