namespace Vantor.Engine;

/// <summary>Two ends between which each particle draws its value.</summary>
public struct ParticleRange(float min, float max)
{
    public float min = min;
    public float max = max;

    public static implicit operator ParticleRange(float value) => new(value, value);

    public static implicit operator ParticleRange(Vector2 ends) => new(ends.X, ends.Y);

    public readonly float At(float share) => Maths.LerpUnclamped(min, max, share);
}

/// <summary>
/// A value over a particle's life. Each particle keeps its own place between min x shape and max x maxShape. Without a shape the
/// value stays level; without a second shape the first serves both.
/// </summary>
public struct ParticleCurve(float min, float max, Curve? shape = null, Curve? maxShape = null)
{
    public float min = min;
    public float max = max;
    public Curve? shape = shape;
    public Curve? maxShape = maxShape;

    public readonly bool IsZero => min == 0f && max == 0f;

    public static implicit operator ParticleCurve(float value) => new(value, value);

    internal readonly float For(in Particle particle, ParticleDraw purpose)
    {
        if (IsZero) return 0f;
        float low = shape?.Evaluate(particle.LifeShare, 1f) ?? 1f;
        float high = maxShape?.Evaluate(particle.LifeShare, 1f) ?? low;
        return Maths.LerpUnclamped(min * low, max * high, particle.Draw(purpose));
    }
}

/// <summary>A velocity or an acceleration over a particle's life, along the axes of the world or of the system's node.</summary>
public struct ParticleVector
{
    public ParticleCurve x, y, z;
    public ParticleSpace space;

    public readonly bool IsZero => x.IsZero && y.IsZero && z.IsZero;

    /// <summary>Anywhere between two vectors, axis by axis.</summary>
    public static ParticleVector Between(Vector3 min, Vector3 max, ParticleSpace space = ParticleSpace.World, Curve? shape = null) =>
        new() { x = new(min.X, max.X, shape), y = new(min.Y, max.Y, shape), z = new(min.Z, max.Z, shape), space = space };

    internal readonly Vector3 For(in Particle particle, ParticleDraw first) =>
        new(x.For(particle, first), y.For(particle, first + 1), z.For(particle, first + 2));
}

/// <summary>World: particles stay behind when the node moves. Local: they move and turn with it.</summary>
public enum ParticleSpace { World, Local }

/// <summary>So many particles at once, at a time within the system's duration.</summary>
public struct ParticleBurst(float time, int count)
{
    public float time = time;
    public int count = count;
}

/// <summary>A field of gusts that carries particles about.</summary>
public struct ParticleNoise(float strength, float frequency, float scroll)
{
    /// <summary>The speed of the strongest gust, in metres a second.</summary>
    public float strength = strength;

    /// <summary>Swells a metre.</summary>
    public float frequency = frequency;

    /// <summary>Swells a second that pass a still point.</summary>
    public float scroll = scroll;

    internal readonly Vector3 At(Vector3 position, float time)
    {
        const float Apart = 37.4f;
        // Each part depends only on the two other axes, so the gusts swirl and never herd particles together.
        Vector3 p = position * frequency + new Vector3(time * scroll);
        var gust = new Vector3(Noise.Perlin(p.Y + Apart, p.Z), Noise.Perlin(p.Z - Apart, p.X), Noise.Perlin(p.X, p.Y + Apart));
        return (gust * 2f - Vector3.One) * strength;
    }
}
