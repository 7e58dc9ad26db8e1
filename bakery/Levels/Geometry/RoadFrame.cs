namespace Vantor.Bakery.Levels;

/// <summary>The banked surface at a road sample.</summary>
public static class RoadFrame
{
    /// <summary>Height gained for each metre to the right.</summary>
    public static float Slope(float bankDegrees) => -MathF.Tan(float.DegreesToRadians(bankDegrees));

    /// <summary>One plan metre to the right along the surface; longer than 1 on a banked road.</summary>
    public static Vector3 Across(Vector3 right, float bankDegrees) => right with { Y = right.Y + Slope(bankDegrees) };

    public static Vector3 Across(in RoadSample sample) => Across(sample.right, sample.bank);

    public static Vector3 Normal(Vector3 right, float bankDegrees) => (Vector3.UnitY - right * Slope(bankDegrees)).Normalized();

    public static Vector3 Normal(in RoadSample sample) => Normal(sample.right, sample.bank);

    /// <summary>Blends two across vectors so that the result still spans one plan metre.</summary>
    public static Vector3 LerpAcross(Vector3 a, Vector3 b, float t)
    {
        Vector3 blend = Vector3.Lerp(a, b, Math.Clamp(t, 0f, 1f));
        return (blend with { Y = 0f }).Normalized() with { Y = blend.Y };
    }

    /// <summary>Radians from one heading to the next, positive to the right.</summary>
    public static float Turn(Vector3 from, Vector3 to) => MathF.Atan2(from.Z * to.X - from.X * to.Z, Vector3.Dot(from, to));
}
