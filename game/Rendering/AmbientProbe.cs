namespace Vantor.Rendering;

/// <summary>
/// The light that comes from all round, by direction: the low spherical harmonics, of which only those that are ever set are kept.
/// Each term holds red, green and blue.
/// </summary>
public readonly record struct AmbientProbe(Vector3 Constant, Vector3 X, Vector3 Y, Vector3 Z, Vector3 Poles)
{
    public static AmbientProbe Flat(Color colour) => default(AmbientProbe) with { Constant = colour.Rgb };

    /// <summary>Gives exactly these three colours upward, sideways and downward.</summary>
    public static AmbientProbe Trilight(Color sky, Color equator, Color ground)
    {
        var poles = ((sky.Rgb + ground.Rgb) / 2f - equator.Rgb) / 3f;
        return default(AmbientProbe) with { Constant = equator.Rgb + poles, Y = (sky.Rgb - ground.Rgb) / 2f, Poles = poles };
    }

    /// <summary>The light from a direction of unit length; never negative.</summary>
    public Vector3 Towards(Vector3 direction) => Vector3.Max(Vector3.Zero,
        Constant + X * direction.X + Y * direction.Y + Z * direction.Z + Poles * (3f * direction.Y * direction.Y - 1f));

    /// <summary>Tinted warm towards a direction and cool away from it.</summary>
    public AmbientProbe WithSides(Vector3 key, Color warm, Color cool)
    {
        var swing = Constant * (warm.Rgb - cool.Rgb) / 2f;
        return new AmbientProbe(Constant * (warm.Rgb + cool.Rgb) / 2f, X + swing * key.X, Y + swing * key.Y, Z + swing * key.Z, Poles);
    }
}
