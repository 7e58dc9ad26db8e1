/*
 * Makes and scales the two particle layers of the menu backdrop. OnCreate calls NewSystem once for
 * each layer, which fixes what does not depend on the view: material, rate, spin, growth and
 * fades. ApplyTuning then calls Tune whenever the view's shape changes, to turn the relative sizes
 * and speeds into metres at the layer's depth. The settings are only read here, so each fit starts
 * from the same figures.
 */
using Vantor.Environment;

namespace Vantor.Places;

// Smoke and embers. Their sizes and speeds count in half heights and half widths of the view, so they look alike on any screen.
public sealed partial class MainMenuBackdrop
{
    /// <summary>
    /// The overhang counts in half widths, so 2.2 of them make 1.1 view widths; the emitter's depth
    /// is in metres.
    /// </summary>
    const float EmitterOverhang = 2.2f, EmitterDepth = 0.2f;

    public abstract class DriftSettings
    {
        /// <summary>
        /// Read only in Tune, so a change shows at the next refit and not at once.
        /// </summary>
        public bool enabled = true;
        public Material material;
        public Color colorA, colorB;
        public float spawnRate;
        public int maxParticles;
        public float lifetimeMultiplier = 1f, sizeMultiplier = 1f, riseSpeedMultiplier = 1f;

        /// <summary>The two ends of a range, in either order.</summary>
        public Vector2 lifetime, size, riseSpeed;

        /// <summary>The size's factor at birth and at death.</summary>
        public Vector2 growth;

        /// <summary>In radians a second, either way.</summary>
        public float spin;
        /// <summary>
        /// Drift and noise strength count in half widths of the view, and the two fades are
        /// fractions of a particle's life.
        /// </summary>
        public float driftX, gravity, fadeIn, fadeOut, noiseStrength, noiseFrequency, noiseScroll;

        /// <summary>Metres before the camera.</summary>
        public float depth;
        /// <summary>
        /// Both in half heights: the emitter's centre measured from the middle of the view, and how
        /// tall it is.
        /// </summary>
        public float emitY, bandHeight;
    }

    public sealed class SmokeSettings : DriftSettings
    {
        public SmokeSettings()
        {
            colorA = new(0.34f, 0.48f, 0.68f, 0.26f);
            colorB = new(0.2f, 0.3f, 0.52f, 0.3f);
            spawnRate = 5f;
            // Room for the usual number alive: 5 a second living 12 seconds on average make 60. A
            // longer life or a higher rate needs a higher cap, or births are held back.
            maxParticles = 70;
            lifetime = new(9f, 15f);
            size = new(0.9f, 1.7f);
            riseSpeed = new(0.1f, 0.2f);
            growth = new(0.7f, 1.35f);
            driftX = 0.05f;
            spin = 0.25f;
            fadeIn = 0.18f;
            fadeOut = 0.72f;
            noiseStrength = 0.12f;
            noiseFrequency = 0.18f;
            noiseScroll = 0.08f;
            depth = 16f;
            emitY = -0.55f;
            bandHeight = 0.7f;
        }
    }

    public sealed class EmberSettings : DriftSettings
    {
        /// <summary>
        /// Channels above 1 push the embers brighter than white; Themed keeps that strength, as it
        /// scales the hue to the brightest channel.
        /// </summary>
        public Color glowTint = new(1.4f, 0.9f, 0.5f);

        public EmberSettings()
        {
            colorA = new(1f, 0.55f, 0.18f);
            colorB = new(1f, 0.32f, 0.08f);
            spawnRate = 22f;
            maxParticles = 140;
            lifetime = new(3.5f, 6.5f);
            size = new(0.008f, 0.024f);
            riseSpeed = new(0.22f, 0.45f);
            growth = new(1f, 0.25f);
            driftX = 0.06f;
            gravity = -0.015f;
            fadeIn = 0.12f;
            fadeOut = 0.6f;
            noiseStrength = 0.1f;
            noiseFrequency = 0.3f;
            noiseScroll = 0.2f;
            depth = 13f;
            emitY = -0.85f;
            bandHeight = 0.2f;
        }
    }

    static Vector2 Ordered(Vector2 range) => new(MathF.Min(range.X, range.Y), MathF.Max(range.X, range.Y));

    static Gradient FadeInOut(float inAt, float outAt)
    {
        inAt = Maths.Clamp01(inAt);
        // The end of the full stretch is never put before its start, which keeps the keys in
        // order. With 0.18 and 0.72, a particle living 15 seconds is at full alpha from 2.7 to
        // 10.8 seconds.
        return new Gradient([new(Color.White, 0f)], [new(0f, 0f), new(1f, inAt), new(1f, Maths.Clamp(outAt, inAt, 1f)), new(0f, 1f)]);
    }

    static void Tune(ParticleSystem system, DriftSettings settings, Vector2 viewAMetre)
    {
        float depth = MathF.Max(settings.depth, 1f);
        // A 60 degree view is about 0.577 high a metre ahead, counted in halves, so at a depth of
        // 16 the half height is 9.24 metres and a smoke size of 0.9 becomes about 8.3 metres.
        var (halfWidth, halfHeight) = (viewAMetre.X * depth, viewAMetre.Y * depth);
        Vector2 life = Ordered(settings.lifetime) * MathF.Max(settings.lifetimeMultiplier, 0.0001f);
        Vector2 rise = Ordered(settings.riseSpeed) * halfHeight * settings.riseSpeedMultiplier;
        float drift = halfWidth * settings.driftX;

        system.Node.LocalPosition = Vector3.Forward * depth;
        (system.duration, system.startLifetime) = (life.Y, life);
        system.startSize = Ordered(settings.size) * halfHeight * settings.sizeMultiplier;
        system.shape = EmitterShape.Box(
            new Vector3(halfWidth * EmitterOverhang, MathF.Max(halfHeight * settings.bandHeight, 0.01f), EmitterDepth),
            Vector3.Up * halfHeight * settings.emitY);
        system.velocityOverLife = ParticleVector.Between(new(-drift, rise.X, 0f), new(drift, rise.Y, 0f), ParticleSpace.Local);
        system.noise = new ParticleNoise(halfWidth * settings.noiseStrength, settings.noiseFrequency, settings.noiseScroll);
        // Particles born under the old fit have the wrong size and place, so the system starts
        // anew; a disabled layer is left empty.
        system.StopAndClear();
        if (settings.enabled) system.Play();
    }

    // They are born below the floor, where a mirror must not see them.
    ParticleSystem NewSystem(string name, DriftSettings settings, Blend blend)
    {
        // An authored material is copied because the theme writes its tint into it and OnDestroy
        // destroys it. Only a material made here gets the blend, and an authored one keeps its
        // own.
        Material material = settings.material?.Copy() ?? new Material(Shader.Find(ParticleShader));
        if (settings.material == null) material.State = material.State with { Blend = blend };
        float spin = settings.spin * Maths.Rad2Deg;
        return new Node(name, Node) { Layer = Place.SmallThingsLayer }.Add(new ParticleSystem
        {
            Material = material,
            prewarm = true,
            unscaledTime = true,
            space = ParticleSpace.Local,
            rate = settings.spawnRate,
            maxParticles = settings.maxParticles,
            maxScreenSize = 1f,
            gravity = settings.gravity,
            startRotation = new ParticleRange(0f, spin == 0f ? 0f : 360f),
            spin = new ParticleCurve(-spin, spin),
            sizeOverLife = Curve.Linear(0f, settings.growth.X, 1f, settings.growth.Y),
            colorOverLife = FadeInOut(settings.fadeIn, settings.fadeOut),
        });
    }
}
