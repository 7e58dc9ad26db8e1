/*
 * Measures smoke on the processor alone: each timed step advances the game loop once and then has
 * all four systems build their mesh for one camera. No picture is drawn, so BuildMesh is called by
 * hand here.
 */
namespace Vantor.Tools;

/// <summary>What a drifting car's smoke costs before any pixel is drawn: four full systems, moved, sorted and turned into quads.</summary>
public sealed class ParticleBench : IBench
{
    const int Wheels = 4;
    const int ParticlesPerWheel = 800;

    public string Name => "particles";

    public void Run(Arguments arguments)
    {
        // Stands back from the smoke, which stays at the origin, and gives the sorting by distance
        // a point to measure from.
        Camera camera = new Node("Camera") { Position = new(0f, 2f, -8f) }.Add<Camera>();
        ParticleSystem[] systems = [.. Enumerable.Range(0, Wheels).Select(_ => new Node("Smoke").Add(Smoke()))];
        Timings frames = Bench.Measure(500, () =>
        {
            GameLoop.Advance();
            foreach (ParticleSystem system in systems) system.BuildMesh(camera);
        });
        Bench.Report($"particles.frame-of-{Wheels * ParticlesPerWheel}", frames.Median, "ms");
        Bench.Report("particles.allocated", frames.BytesEach, "bytes a frame");
    }

    /// <summary>
    /// The rate is twice the cap, 1600 against 800, to keep each system full.
    /// </summary>
    static ParticleSystem Smoke() => new()
    {
        playOnEnable = true,
        rate = ParticlesPerWheel * 2,
        maxParticles = ParticlesPerWheel,
        shape = EmitterShape.Sphere(0.2f),
        startSpeed = new(1f, 3f),
        startRotation = new(0f, 360f),
        drag = 0.5f,
        velocityOverLife = ParticleVector.Between(Vector3.Zero, Vector3.Up),
        sizeOverLife = Curve.EaseInOut(0f, 0.2f, 1f, 2f),
        colorOverLife = Gradient.Between(Color.White, Color.Clear),
        sortByDistance = true,
    };
}
