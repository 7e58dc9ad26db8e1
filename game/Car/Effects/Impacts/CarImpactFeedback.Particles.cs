/*
 * Builds four particle systems once, none of which loops, and throws particles into them by hand.
 * A wall strike that is on screen calls all four emitters, while a scrape calls only EmitSparks, a
 * few at a time. The directions come from ContactFrame: inward leads from the wall to the road,
 * back runs along the wall towards the rear. Severity, from 0 to 1, makes the particles larger.
 */
namespace Vantor.Car.Effects;

public sealed partial class CarImpactFeedback
{
    const float DustSpeedLimit = 2.5f, DustDrag = 4f;
    const int UsualSparks = 128;

    static readonly Curve Shrinking = Curve.Polyline(new(0f, 1f), new(0.72f, 0.75f), new(1f, 0f));
    /// <summary>
    /// Factors on a particle's own size: a dust puff of 0.2 starts at 0.15 and ends at 0.43.
    /// </summary>
    static readonly Curve Growing = Curve.Polyline(new(0f, 0.75f), new(0.35f, 1.35f), new(1f, 2.15f));
    static readonly Gradient SparkFade = FadeThrough(new(1f, 0.45f, 0.05f), 0.9f), DebrisFade = FadeThrough(Color.White, 0.9f);
    static readonly Gradient DustFade = FadeThrough(Color.White, 0.42f), FlashFade = FadeThrough(new(1f, 0.5f, 0.08f), 0.9f);

    [Authored] public Material particleMaterial;

    ParticleSystem sparks, debris, dust, flash;

    /// <summary>
    /// Colour and opacity are keyed apart: the middle colour comes at 45% of life, the given peak
    /// at 35%, and opacity is 0 at the end.
    /// </summary>
    static Gradient FadeThrough(Color middle, float peak) => new(
        [new(Color.White, 0f), new(middle, 0.45f), new(middle.Brightened(0.45f), 1f)], [new(1f, 0f), new(peak, 0.35f), new(0f, 1f)]);

    static Vector3 Scatter(float reach) => Chance.InsideSphere() * reach;

    void BuildVisuals()
    {
        Material spark = particleMaterial ?? SparkMaterials.Sparks;
        // Room for four of the hardest default bursts, 4 times 130 sparks.
        sparks = AddSystem("Impact_Sparks", spark, SparkFade, Shrinking, new()
        {
            maxParticles = 520, UsualCount = UsualSparks, gravity = 1.35f, facing = ParticleFacing.Stretched, stretchBySpeed = 0.14f, stretchBySize = 2.2f,
            maxScreenSize = SparkMaterials.ThickestShare, maxScreenLength = SparkMaterials.LongestShare,
        });
        debris = AddSystem("Impact_Debris", SparkMaterials.Chips, DebrisFade, Shrinking,
            new() { maxParticles = 180, gravity = 2.2f, spin = new(-720f, 720f) });
        dust = AddSystem("Impact_Dust", Assets.Load<Material>("Materials/TyreSmokeParticle"), DustFade, Growing,
            new() { maxParticles = 180, gravity = -0.04f, speedLimit = DustSpeedLimit, drag = DustDrag });
        flash = AddSystem("Impact_Flash", SparkMaterials.Flash, FlashFade, Shrinking, new() { maxParticles = 180 });
    }

    ParticleSystem AddSystem(string name, Material? material, Gradient fade, Curve size, ParticleSystem system)
    {
        system.loop = false;
        system.Material = material;
        system.colorOverLife = fade;
        system.sizeOverLife = size;
        return new Node(name, Node) { Layer = Node.Layer }.Add(system);
    }

    /// <summary>
    /// Runs after EmitImpact in the same late frame while a live car touches another, so it also
    /// wipes the burst just made.
    /// </summary>
    void StopAndClear()
    {
        sparks?.StopAndClear();
        debris?.StopAndClear();
        dust?.StopAndClear();
        flash?.StopAndClear();
    }

    void EmitSparks(int count, Vector3 point, Vector3 inward, Vector3 back, float severity)
    {
        for (; count > 0; count--)
        {
            // Severity scales only the push off the wall, by 0.65 to 1.35, so that part reaches
            // about 10.1 at most.
            Vector3 velocity = inward * (Chance.Range(2.2f, 7.5f) * (0.65f + 0.7f * severity)) + back * Chance.Range(0.5f, 4.5f)
                + Vector3.Up * Chance.Range(1.2f, 6.2f) + Scatter(Chance.Range(0.4f, 2.4f));
            Color colour = Chance.Value > 0.32f ? new(1f, Chance.Range(0.62f, 0.95f), 0.12f) : Color.White;
            Emit(sparks, point + Scatter(0.07f), velocity, colour, Chance.Range(0.16f, 0.48f) * (0.85f + 0.35f * severity),
                Chance.Range(0.025f, 0.065f) * (0.9f + 0.35f * severity));
        }
    }

    void EmitDebris(int count, Vector3 point, Vector3 inward, Vector3 back, float severity)
    {
        for (; count > 0; count--)
        {
            Vector3 velocity = inward * Chance.Range(0.8f, 3.8f) + back * Chance.Range(0.2f, 2.8f) + Vector3.Up * Chance.Range(1.5f, 4.8f) + Scatter(1f);
            // One draw feeds all three channels, so chips run from dark to pale in one hue instead
            // of taking random colours.
            float tone = Chance.Value;
            Emit(debris, point + Scatter(0.1f), velocity, new(0.2f + 0.42f * tone, 0.19f + 0.39f * tone, 0.17f + 0.31f * tone),
                Chance.Range(0.38f, 0.9f), Chance.Range(0.04f, 0.11f) * (0.9f + 0.35f * severity));
        }
    }

    void EmitDust(int count, Vector3 point, Vector3 inward, Vector3 back, float severity)
    {
        for (; count > 0; count--)
        {
            Vector3 velocity = inward * Chance.Range(0.4f, 1.8f) + back * Chance.Range(-0.8f, 1.4f) + Vector3.Up * Chance.Range(0.35f, 1.6f);
            Emit(dust, point + Scatter(0.12f), velocity, new(0.58f, 0.56f, 0.52f, Chance.Range(0.18f, 0.38f)),
                Chance.Range(0.32f, 0.72f), Chance.Range(0.14f, 0.36f) * (0.9f + 0.45f * severity));
        }
    }

    /// <summary>
    /// Nothing moves it; at severity 1 it lasts 0.11 s at size 1.05.
    /// </summary>
    void EmitFlash(int count, Vector3 point, float severity)
    {
        for (; count > 0; count--)
            Emit(flash, point, Vector3.Zero, new(1f, 0.68f, 0.24f, 0.58f + 0.32f * severity), 0.055f + 0.055f * severity, 0.42f + 0.63f * severity);
    }

    /// <summary>
    /// Starts from the system's own new particle, so what isn't set here keeps its value. A system
    /// not yet built is skipped.
    /// </summary>
    static void Emit(ParticleSystem system, Vector3 position, Vector3 velocity, Color colour, float life, float size) =>
        system?.Emit(system.NewParticle() with
        {
            Position = position,
            Velocity = velocity,
            Color = colour,
            Lifetime = life,
            Size = size,
            Rotation = Chance.Range(0f, 360f),
        });
}
