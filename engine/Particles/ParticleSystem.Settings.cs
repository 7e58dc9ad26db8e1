namespace Vantor.Engine;

/// <summary>Billboard: faces the camera. Flat: lies on the ground. Stretched: trails behind its place along its motion.</summary>
public enum ParticleFacing { Billboard, Flat, Stretched }

// Every setting may change at any time. Those named "start" only concern particles that are born afterwards.
public sealed partial class ParticleSystem
{
    [Authored] public bool playOnEnable;
    [Authored] public bool loop = true;

    /// <summary>Seconds of one round of emission.</summary>
    [Authored] public float duration = 5f;

    /// <summary>A looping system starts as if it had already run for one round.</summary>
    [Authored] public bool prewarm;
    [Authored] public bool unscaledTime;
    [Authored] public int maxParticles = 1000;

    /// <summary>The node's scale stretches the emitter's shape and nothing else, in either space.</summary>
    [Authored] public ParticleSpace space;

    /// <summary>0 gives other particles each time.</summary>
    [Authored] public uint seed;

    /// <summary>Particles a second.</summary>
    [Authored] public float rate;
    [Authored] public ParticleBurst[] bursts = [];
    [Authored] public EmitterShape shape;

    [Authored] public ParticleRange startLifetime = 1f;
    [Authored] public ParticleRange startSpeed;
    [Authored] public ParticleRange startSize = 1f;

    /// <summary>In degrees.</summary>
    [Authored] public ParticleRange startRotation;
    [Authored] public Color startColor = Color.White;

    /// <summary>If given, each particle starts somewhere between the two colours.</summary>
    [Authored] public Color? otherStartColor;

    /// <summary>The share of <see cref="EmitterVelocity"/> that particles of the world's space start with.</summary>
    [Authored] public float inheritVelocity;

    /// <summary>As a share of the world's.</summary>
    [Authored] public float gravity;

    /// <summary>Air resistance: a particle slows by drag x speed² a second.</summary>
    [Authored] public float drag;

    /// <summary>Metres a second; 0 for none.</summary>
    [Authored] public float speedLimit;
    [Authored] public ParticleVector velocityOverLife;
    [Authored] public ParticleVector forceOverLife;

    /// <summary>Degrees a second.</summary>
    [Authored] public ParticleCurve spin;
    [Authored] public ParticleNoise noise;
    [Authored] public Curve? sizeOverLife;
    [Authored] public Gradient? colorOverLife;

    [Authored] public ParticleFacing facing;

    /// <summary>A stretched particle is as long as its size x this, plus its speed x <see cref="stretchBySpeed"/>.</summary>
    [Authored] public float stretchBySize = 1f;
    [Authored] public float stretchBySpeed;

    /// <summary>The shares of particles whose picture is mirrored sideways and upside down.</summary>
    [Authored] public Vector2 flip;

    /// <summary>No particle is drawn wider than this share of the view's height, which bounds the cost of those near the lens.</summary>
    [Authored] public float maxScreenSize = 0.5f;

    /// <summary>No stretched particle is drawn longer than this share of the view's height.</summary>
    [Authored] public float maxScreenLength = 1000f;

    /// <summary>Draws the farthest first.</summary>
    [Authored] public bool sortByDistance;
    [Authored] public ParticleTrails? trails;
}
