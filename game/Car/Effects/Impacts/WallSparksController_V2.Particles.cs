/*
 * Builds the particle systems behind a car's wall sparks and emits single particles into them.
 * BuildVisuals fills the systems array through AddSystem, one slot per SparkKind, and until it has
 * run Emit and Flash find null there and return. Burst and Grind choose where a spark starts, how
 * it moves and how strong it is; colour, size and lifetime are drawn here.
 */
namespace Vantor.Car.Effects;

public sealed partial class WallSparksController_V2
{
    enum SparkKind { Sparks, Embers, Flash }

    const float EmberSlowness = 0.45f;

    static readonly Curve Shrinking = Curve.Polyline(new(0f, 1f), new(0.72f, 0.75f), new(1f, 0f));

    [Authored] public Material particleMaterial;

    readonly ParticleSystem[] systems = new ParticleSystem[3];

    SparkKind DrawKind() => Chance.Value < emberFraction ? SparkKind.Embers : SparkKind.Sparks;

    /// <summary>
    /// Grind passes its velocity through here, so an ember launched at 10 leaves at 4.5. Burst
    /// gives embers slower ranges of their own instead.
    /// </summary>
    static Vector3 Slowed(Vector3 velocity, SparkKind kind) => kind == SparkKind.Embers ? velocity * EmberSlowness : velocity;

    /// <summary>
    /// The last key is the middle colour times 0.45, so (1, 0.45, 0.05) dims to about (0.45, 0.2,
    /// 0.02) without changing hue while alpha runs out.
    /// </summary>
    static Gradient FadeThrough(float green, float blue) => new(
        [new(Color.White, 0f), new(new(1f, green, blue), 0.45f), new(new(0.45f, 0.45f * green, 0.45f * blue), 1f)],
        [new(1f, 0f), new(0.9f, 0.35f), new(0f, 1f)]);

    void BuildVisuals()
    {
        Material spark = particleMaterial ?? SparkMaterials.Sparks;
        AddSystem(SparkKind.Sparks, "WallSparks", spark, new()
        {
            maxParticles = 600, gravity = 1.8f, colorOverLife = FadeThrough(0.45f, 0.05f),
            facing = ParticleFacing.Stretched, stretchBySpeed = 0.045f, stretchBySize = 3.5f,
            maxScreenSize = SparkMaterials.ThickestShare, maxScreenLength = SparkMaterials.LongestShare,
        });
        AddSystem(SparkKind.Embers, "WallEmbers", spark, new() { maxParticles = 240, gravity = 2.4f, drag = 1.5f, colorOverLife = FadeThrough(0.32f, 0.03f) });
        AddSystem(SparkKind.Flash, "WallSparkFlash", SparkMaterials.Flash, new() { maxParticles = 8, colorOverLife = FadeThrough(0.5f, 0.08f) });
    }

    /// <summary>
    /// Overwrites loop, material and size curve on the system passed in. The kind's number is the
    /// array index, so a new SparkKind also needs a longer array.
    /// </summary>
    void AddSystem(SparkKind kind, string name, Material material, ParticleSystem system)
    {
        (system.loop, system.Material, system.sizeOverLife) = (false, material, Shrinking);
        systems[(int)kind] = new Node(name, Node) { Layer = Node.Layer }.Add(system);
    }

    void Emit(SparkKind kind, Vector3 point, Vector3 velocity, float intensity)
    {
        if (systems[(int)kind] is not { } system) return;
        bool ember = kind == SparkKind.Embers;
        Color colour = ember ? new(1f, Chance.Range(0.3f, 0.48f), 0.04f)
            : Chance.Value > 0.15f ? new(1f, Chance.Range(0.55f, 0.85f), 0.08f) : new(1f, 0.97f, 0.88f);
        float size = ember ? Chance.Range(0.01f, 0.025f) : Chance.Range(0.012f, 0.03f);
        float life = ember ? Chance.Range(0.3f, 0.7f) : Chance.Range(0.12f, 0.35f);
        // Intensity 0 keeps 0.85 of the drawn life and 0.9 of the size; intensity 1 raises them to
        // 1.2 and 1.25.
        system.Emit(system.NewParticle() with
        {
            Position = point + Chance.InsideSphere() * 0.04f,
            Velocity = velocity,
            Color = colour,
            Lifetime = life * (0.85f + 0.35f * intensity),
            Size = size * (0.9f + 0.35f * intensity),
        });
    }

    void Flash(Vector3 point, float severity)
    {
        if (systems[(int)SparkKind.Flash] is not { } system) return;
        system.Emit(system.NewParticle() with
        {
            Position = point,
            Velocity = Vector3.Zero,
            Color = new(1f, 0.68f, 0.24f, 0.35f + 0.35f * severity),
            Lifetime = 0.045f + 0.045f * severity,
            Size = 0.22f + 0.33f * severity,
        });
    }
}
