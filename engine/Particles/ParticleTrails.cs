namespace Vantor.Engine;

/// <summary>
/// Gives each particle a ribbon along the way it came, in its width and colour. Texture u runs from the particle to the tail.
/// </summary>
public sealed class ParticleTrails
{
    /// <summary>How long a piece of trail lasts, as a share of its particle's life. It may outlast the particle.</summary>
    public float lifetimeShare = 0.5f;

    /// <summary>Multiplies the particle's size, from the particle at 0 to the tail at 1.</summary>
    public Curve? widthAlong;

    /// <summary>Multiplies the particle's colour, from the particle at 0 to the tail at 1.</summary>
    public Gradient? colorAlong;
}
