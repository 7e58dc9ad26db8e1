/*
 * Runs one particle system in front of one camera and checks where its particles go and what is
 * drawn of them. A test sets the public fields, starts the system with Play or places particles
 * with Emit, and lets GameLoop move time on. It then reads the particles and bounds directly, or
 * goes through Drawn, which builds the mesh for the camera and returns its triangles. Sub-mesh 0
 * holds the particles and sub-mesh 1 their trails. xUnit makes a new instance for each case, so
 * settings do not carry over.
 */
namespace Vantor.Engine.Tests;

public class ParticleTests : SceneTest
{
    readonly ParticleSystem system;
    readonly Camera camera;

    public ParticleTests()
    {
        system = new Node("Smoke").Add(new ParticleSystem { seed = 5 });
        // Looking along +Z from z = -10, the camera sees a particle at depth z + 10, on which the
        // screen size limits below are worked out.
        camera = new Node("Camera") { Position = new(0f, 0f, -10f) }.Add<Camera>();
    }

    /// <summary>
    /// A rate of 100 per second at 30 m/s means 0.3 m between neighbours. A frame of 0.1 s has to
    /// spread ten particles over its 3 m of travel, while one of 0.004 s has to carry 0.4 of a
    /// particle over to the next.
    /// </summary>
    [Theory]
    [InlineData(0.004f)]
    [InlineData(0.1f)]
    public void AMovingEmitterLaysAnEvenTrailAtAnyFrameRate(float frame)
    {
        (system.rate, system.startLifetime) = (100f, 9f);
        system.Play();
        GameLoop.Advance(frame);
        // Throws away what the standing emitter gave off in the first frame, so that the count
        // covers only the second in motion.
        system.Clear();
        for (int i = 0; i < Maths.RoundToInt(1f / frame); i++)
        {
            system.Node.Position += Vector3.Forward * (30f * frame);
            GameLoop.Advance(frame);
        }
        Assert.InRange(system.Count, 99, 101);
        for (int i = 1; i < system.Count; i++)
            Assert.Equal(0.3f, system.Particles[i].Position.Z - system.Particles[i - 1].Position.Z, 0.01f);
    }

    /// <summary>
    /// The bursts of 3 and 4 make 7 in a round. In 2.25 s a looping system finishes two rounds and
    /// fires the first burst of a third, 7 + 7 + 3 = 17. Nothing dies meanwhile, as lifetimes are 9
    /// s.
    /// </summary>
    [Theory]
    [InlineData(false, 7)]
    [InlineData(true, 17)]
    public void BurstsFireOnceInEachRound(bool loop, int count)
    {
        system.loop = loop;
        system.duration = 1f;
        system.startLifetime = 9f;
        system.bursts = [new(0f, 3), new(0.5f, 4)];
        system.Play();
        GameLoop.AdvanceFor(2.25f, 0.03f);
        Assert.Equal((count, loop), (system.Count, system.IsEmitting));
    }

    [Fact]
    public void APrewarmedSystemStartsFullStandsInAPauseAndFadesWhenStopped()
    {
        (system.prewarm, system.rate, system.maxParticles) = (true, 500f, 50);
        system.Play();
        Assert.Equal(50, system.Count);
        // Stopping ends emission only. The living particles stay, do not age while time is scaled
        // to zero, and the system plays on until the last has died.
        system.Stop();
        Time.Scale = 0f;
        GameLoop.AdvanceFor(2f);
        Assert.Equal(50, system.Count);
        Time.Scale = 1f;
        GameLoop.AdvanceFor(1.1f);
        Assert.False(system.IsPlaying);
    }

    /// <summary>
    /// The node's turn must not tip gravity over, so in local space gravity has to be turned into
    /// the node's frame. At half gravity a second's fall is 9.81 / 4. Moving the node after the
    /// emission carries a local particle along to x = 7 and leaves a world one at 0.
    /// </summary>
    [Theory]
    [InlineData(ParticleSpace.World, 0f)]
    [InlineData(ParticleSpace.Local, 7f)]
    public void ParticlesFallDownWhicheverWayTheNodeIsTurned(ParticleSpace space, float x)
    {
        system.space = space;
        system.gravity = 0.5f;
        system.startLifetime = 9f;
        system.startSpeed = 2f;
        system.Node.Rotation = Turn.AboutForward(90f);
        system.Emit(1);
        system.Node.Position = new(7f, 0f, 0f);
        // Short frames keep the error of adding up the fall step by step within the tolerance.
        GameLoop.AdvanceFor(1f, 0.002f);
        Near.Equal(new(x, -9.81f / 4f, 2f), system.WorldBounds.Center, 0.01f);
    }

    [Fact]
    public void DragEatsInheritedSpeedButNotTheWind()
    {
        system.inheritVelocity = 0.5f;
        system.EmitterVelocity = new(0f, 0f, 40f);
        system.drag = 0.45f;
        system.startLifetime = 9f;
        system.velocityOverLife = ParticleVector.Between(Vector3.Right, Vector3.Right);
        system.Emit(1);
        GameLoop.AdvanceFor(1f);
        // Half of 40 m/s is inherited. Drag grows with the square of the speed, so after 1 s it is
        // 20 / (1 + 0.45 * 20 * 1) = 2. The wind moves the particle by 1 m but is not part of its
        // Velocity.
        Near.Equal(new(0f, 0f, 2f), system.Particles[0].Velocity);
        Assert.Equal(1f, system.Particles[0].Position.X, 1e-4f);
    }

    [Fact]
    public void QuadsAreSortedFaceTheCameraAndKeepToTheirLargestSize()
    {
        (system.sortByDistance, system.maxScreenSize, camera.fieldOfView) = (true, 0.25f, 90f);
        foreach (float z in new[] { -9f, 20f, 5f }) system.Emit(system.NewParticle() with { Position = new(0f, 0f, z), Size = 2f });
        Triangle[] halves = Drawn(0);
        Assert.Equal([20f, 20f, 5f, 5f, -9f, -9f], halves.Select(half => half.A.Z));
        Assert.All(halves, half => Near.Equal(Vector3.Back, half.Normal));
        Assert.Equal(2f, Vector3.Distance(halves[0].A, halves[0].B), 1e-4f);
        // At depth 1 a view of 90 degrees is 2 m high, and a quarter of that is 0.5. At depth 30
        // the limit would be 15 m, so that quad keeps its 2 m.
        Assert.Equal(0.5f, Vector3.Distance(halves[4].A, halves[4].B), 1e-4f);
    }

    /// <summary>
    /// A stretched particle is its size plus 30 * 0.1 = 3 m of speed, 4 m in all. At depth 10 the
    /// view is 20 m high, so a limit of 0.1 cuts it to 2 m. The front edge stays at x = 0.5 and the
    /// length is added behind.
    /// </summary>
    [Theory]
    [InlineData(ParticleFacing.Flat, 1f, 1f, 0f, 1f)]
    [InlineData(ParticleFacing.Stretched, 1f, 4f, 1f, 0f)]
    [InlineData(ParticleFacing.Stretched, 0.1f, 2f, 1f, 0f)]
    public void OtherFacingsLieFlatOrTrailBehind(ParticleFacing facing, float longest, float x, float y, float z)
    {
        (system.facing, system.stretchBySpeed, system.maxScreenLength, camera.fieldOfView) = (facing, 0.1f, longest, 90f);
        system.Emit(system.NewParticle() with { Velocity = new(30f, 0f, 0f) });
        Bounds drawn = Bounds.Around([.. Drawn(0).SelectMany(half => new[] { half.A, half.B, half.C })]);
        Near.Equal(new(x, y, z), drawn.Size);
        Assert.Equal(0.5f, drawn.Max.X, 1e-4f);
        // The bounds have to take in the stretched tail as well as the particle's place.
        Assert.True(system.WorldBounds.Contains(drawn.Min));
    }

    /// <summary>
    /// Half of a 1 s life makes a trail of 0.5 s. At 0.9 s the head is at 9 m and the tail at 4.
    /// The particle dies at 1 s, yet at 1.2 s the trail still reaches back to where it was at 0.7
    /// s, 7 m. By 1.6 s everything in it is too old.
    /// </summary>
    [Fact]
    public void ATrailKeepsItsLengthAndOutlastsItsParticle()
    {
        system.trails = new() { lifetimeShare = 0.5f };
        system.Emit(system.NewParticle() with { Velocity = new(10f, 0f, 0f) });
        GameLoop.AdvanceFor(0.9f);
        Assert.Equal(4f, Drawn(1).Min(half => half.C.X), 0.01f);
        GameLoop.AdvanceFor(0.3f);
        Assert.Equal(0, system.Count);
        Assert.Equal(7f, Drawn(1).Min(half => half.C.X), 0.01f);
        GameLoop.AdvanceFor(0.4f);
        Assert.Empty(Drawn(1));
    }

    [Fact]
    public void AuthoredSystemsRunWithoutAllocating()
    {
        ParticleSystem[] systems = [.. Assets.Load<Template>("Samples/Particles").Instantiate().FindAllInChildren<ParticleSystem>()];
        void Run()
        {
            for (int frame = 0; frame < 1000; frame++)
            {
                GameLoop.Advance();
                foreach (ParticleSystem each in systems) each.BuildMesh(camera);
            }
        }
        // The first run lets buffers grow to their full size; only the second is measured.
        Run();
        Assert.All(systems, each => Assert.True(each.Count > 0));
        Assert.Equal(0, AllocatedBy(Run));
    }

    /// <summary>
    /// Triangles come back in the order they are drawn, which the sorting test relies on.
    /// </summary>
    Triangle[] Drawn(int subMesh)
    {
        Mesh mesh = system.BuildMesh(camera);
        Vector3[] points = mesh.ReadPositions();
        return [.. mesh.ReadIndices(subMesh).Chunk(3).Select(c => new Triangle(points[c[0]], points[c[1]], points[c[2]]))];
    }
}
