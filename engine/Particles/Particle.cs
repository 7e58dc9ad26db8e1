namespace Vantor.Engine;

/// <summary>One particle, in the space that its system simulates in.</summary>
public struct Particle
{
    public Vector3 Position;

    /// <summary>Its own speed, on which gravity, forces and drag work.</summary>
    public Vector3 Velocity;

    /// <summary>In seconds. It dies when its age reaches its lifetime.</summary>
    public float Age, Lifetime;

    /// <summary>The width in metres and the colour that it was born with; the curves over life multiply them.</summary>
    public float Size;
    public Color Color;

    /// <summary>Degrees, clockwise for the viewer.</summary>
    public float Rotation;

    /// <summary>Decides everything about it that is left to chance after its birth.</summary>
    public uint Seed;

    /// <summary>What the velocity over life and the noise added to its own speed in the last frame.</summary>
    internal Vector3 Drift;

    /// <summary>The number of its trail plus one, or 0.</summary>
    internal int Trail;

    /// <summary>0 at birth, 1 at death.</summary>
    public readonly float LifeShare => Maths.InverseLerp(0f, Lifetime, Age);

    internal readonly Vector3 Motion => Velocity + Drift;

    internal readonly float Draw(ParticleDraw purpose) => (Noise.Hash((int)Seed, (int)purpose) >> 8) / 16777216f;
}

/// <summary>What a particle needs a lasting random number for. The three of a vector stand in a row.</summary>
enum ParticleDraw { VelocityX, VelocityY, VelocityZ, ForceX, ForceY, ForceZ, Spin, FlipX, FlipY, Shader }
