/*
 * Builds the embers, the fireball cloud and the sparks of a flame, and emits them by the burst.
 * BuildParticles makes only the systems that the tuning enables and reads its values once, so the
 * tuning, baseRadius, baseLength and the shared materials must be there before it runs. AddSystem
 * hangs each system under the flame's node and keeps it from looping. Throw then turns the size of
 * a burst into a number of particles.
 */
namespace Vantor.Car.Effects;

// What a burst throws out. Each system only emits when told to.
public sealed partial class ExhaustFlameVfx
{
    /// <summary>
    /// One that the tuning turns off stays null, and Throw passes over it.
    /// </summary>
    ParticleSystem sparks, embers, fireball;

    /// <summary>The ends of a range that grows with the flame, but not below a floor.</summary>
    static ParticleRange Scaled(Vector2 perMetre, float metres, Vector2 floor) => Vector2.Max(floor, perMetre * metres);

    /// <summary>
    /// The count is particleEquivalent * perBurst, rounded and held within the clamp: 20 * 0.6 = 12
    /// with a clamp of 4 to 10 emits 10. A perBurst of 0 emits nothing, even if the clamp's lower
    /// end is above 0.
    /// </summary>
    static void Throw(ParticleSystem system, int particleEquivalent, float perBurst, Int2 clamp)
    {
        if (system == null || perBurst <= 0f) return;
        int least = Math.Max(0, clamp.X);
        // The upper end is raised to the lower if need be, because Math.Clamp throws when its ends
        // are the wrong way round.
        system.Emit(Math.Clamp(Maths.RoundToInt(particleEquivalent * perBurst), least, Math.Max(least, clamp.Y)));
    }

    void BuildParticles()
    {
        if (tuning.embersEnabled) embers = BuildEmbers();
        if (tuning.fireballEnabled) fireball = BuildFireball();
        if (tuning.sparksEnabled) sparks = BuildSparks();
    }

    /// <summary>
    /// The sorting order is 20 + 5 = 25, one past the last of the layers.
    /// </summary>
    ParticleSystem AddSystem(string name, ParticleSystem system)
    {
        (system.loop, system.SortingOrder) = (false, FirstSortingOrder + LayerCount);
        return new Node(name, Node) { Layer = Node.Layer }.Add(system);
    }

    /// <summary>
    /// The embers live in local space and so move along with the pipe. Their sizes grow with
    /// baseRadius but not below the floor, and the cone's radius is kept above zero even for a
    /// tuning of 0.
    /// </summary>
    ParticleSystem BuildEmbers() => AddSystem("Backfire Ember Flecks", new()
    {
        Material = sharedSparkMaterial,
        space = ParticleSpace.Local,
        startLifetime = tuning.emberLifetime,
        startSpeed = tuning.emberSpeed,
        startSize = Scaled(tuning.emberSizePerRadius, baseRadius, tuning.emberSizeFloor),
        startColor = new(1f, 0.72f, 0.3f),
        otherStartColor = new(1f, 0.24f, 0.025f),
        gravity = tuning.emberGravity,
        maxParticles = tuning.emberMaxParticles,
        shape = EmitterShape.Cone(tuning.emberConeAngle, MathF.Max(0.0001f, baseRadius * tuning.emberConeRadius)),
        noise = new(tuning.emberNoiseStrength, tuning.emberNoiseFrequency, tuning.emberNoiseScroll),
        sizeOverLife = EmberSize,
        colorOverLife = EmberFade,
        facing = ParticleFacing.Stretched,
        stretchBySpeed = tuning.emberVelocityStretch,
        stretchBySize = tuning.emberLengthStretch,
    });

    ParticleSystem BuildFireball()
    {
        // The drift grows with the flame. Its range reaches only 0.6 as far down as up: a drift.Y
        // of 0.1 gives -0.06 to 0.1, so on the whole the cloud rises along the node's own y axis.
        Vector2 drift = tuning.fireballDrift * baseRadius;
        ParticleSystem cloud = AddSystem("Animated Fireball Cloud", new()
        {
            Material = sharedFireParticleMaterial,
            space = tuning.fireballAttached ? ParticleSpace.Local : ParticleSpace.World,
            startLifetime = tuning.fireballLifetime,
            startSpeed = Scaled(tuning.fireballSpeedPerLength, baseLength, tuning.fireballSpeedFloor),
            startSize = Scaled(tuning.fireballSizePerRadius, baseRadius, tuning.fireballSizeFloor),
            startRotation = new(0f, 360f),
            gravity = tuning.fireballGravity,
            maxParticles = tuning.fireballMaxParticles,
            shape = EmitterShape.Cone(tuning.fireballConeAngle, MathF.Max(0.0001f, baseRadius * tuning.fireballConeRadius)),
            noise = new(MathF.Max(tuning.fireballNoiseStrengthFloor, baseRadius * tuning.fireballNoiseStrengthPerRadius),
                tuning.fireballNoiseFrequency, tuning.fireballNoiseScroll),
            sizeOverLife = GrowthOf(tuning.fireballGrowth),
            colorOverLife = FireballFade,
            velocityOverLife = ParticleVector.Between(new(-drift.X, -0.6f * drift.Y, 0f), new(drift.X, drift.Y, 0f), ParticleSpace.Local),
            sortByDistance = true,
        });
        // The material is common to all flames, so this flame's own tuning goes into the block of
        // its cloud; setting it on the material would change every other cloud too.
        cloud.Block.Set(TintId, tuning.fireballTint);
        cloud.Block.Set(IntensityId, tuning.fireballIntensity);
        cloud.Block.Set(CoverageId, tuning.fireballCoverage);
        cloud.Block.Set(WhiteHotId, tuning.fireballWhiteHot);
        cloud.Block.Set(TintBlendId, tuning.fireballTintBlend);
        return cloud;
    }

    /// <summary>
    /// Speed grows with the flame's length, but size, cone and noise with its radius. A noise
    /// strength of 0 or less switches the noise off altogether; otherwise it is at least 0.018, so
    /// that small pipes' sparks waver too.
    /// </summary>
    ParticleSystem BuildSparks() => AddSystem("Backfire Sparks", new()
    {
        Material = sharedSparkMaterial,
        space = ParticleSpace.Local,
        startLifetime = tuning.sparkLifetime,
        startSpeed = Scaled(tuning.sparkSpeedPerLength, baseLength, tuning.sparkSpeedFloor),
        startSize = Scaled(tuning.sparkSizePerRadius, baseRadius, tuning.sparkSizeFloor),
        startColor = Color.White,
        gravity = tuning.sparkGravity,
        maxParticles = tuning.sparkMaxParticles,
        shape = EmitterShape.Cone(tuning.sparkConeAngle, MathF.Max(0.0001f, baseRadius * tuning.sparkConeRadius)),
        noise = new(tuning.sparkNoiseStrengthPerRadius > 0f ? MathF.Max(0.018f, baseRadius * tuning.sparkNoiseStrengthPerRadius) : 0f,
            tuning.sparkNoiseFrequency, tuning.sparkNoiseScroll),
        colorOverLife = SparkFade,
        facing = ParticleFacing.Stretched,
        stretchBySpeed = tuning.sparkVelocityStretch,
        stretchBySize = tuning.sparkLengthStretch,
    });

    /// <summary>
    /// X is the size at birth, Y at 18% of the life and Z at the end. The third key has gone 67% of
    /// the way from Y to Z: for 0.3, 1 and 1.6 it is 1 + 0.6 * 0.67 = 1.4. So most of the swelling
    /// comes early.
    /// </summary>
    static Curve GrowthOf(Vector3 growth) => new(
        new CurveKey(0f, growth.X, outTangent: 6f),
        new CurveKey(0.18f, growth.Y, 2f, 2f),
        new CurveKey(0.68f, growth.Y + (growth.Z - growth.Y) * 0.67f, 0.4f, 0.4f),
        new CurveKey(1f, growth.Z, 0.2f));

    /// <summary>
    /// Full size comes at 12% of the life, and the shrinking to 0 lets an ember vanish without a
    /// jump.
    /// </summary>
    static readonly Curve EmberSize = Curve.Polyline(new(0f, 0.35f), new(0.12f, 1f), new(0.65f, 0.55f), new(1f, 0f));

    /// <summary>
    /// An ember cools from white over orange to dark red. These colours come on top of the two
    /// start colours, so white here leaves those as they are.
    /// </summary>
    static readonly Gradient EmberFade = new(
        [new(Color.White, 0f), new(new(1f, 0.34f, 0.04f), 0.38f), new(new(0.35f, 0.03f, 0.005f), 1f)],
        [new(1f, 0f), new(0.85f, 0.45f), new(0f, 1f)]);

    /// <summary>
    /// Starting at an alpha of 0 keeps the cloud from popping up at the pipe. It is full at 8% of
    /// the life and still 0.96 at 72%, so the darkest reds appear while it fades.
    /// </summary>
    static readonly Gradient FireballFade = new(
        [new(new(0.72f, 0.86f, 1f), 0f), new(new(1f, 0.94f, 0.72f), 0.48f), new(new(1f, 0.46f, 0.055f), 0.82f), new(new(0.48f, 0.025f, 0.002f), 1f)],
        [new(0f, 0f), new(1f, 0.08f), new(0.96f, 0.72f), new(0f, 1f)]);

    /// <summary>
    /// Only the alpha changes: a spark is down to 0.65 after a third of its life and then fades
    /// evenly to nothing.
    /// </summary>
    static readonly Gradient SparkFade = new([new(Color.White, 0f)], [new(1f, 0f), new(0.65f, 0.35f), new(0f, 1f)]);
}
