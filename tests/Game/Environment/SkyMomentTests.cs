/*
 * Checks passing sky events, ground mist and blown leaves by building each controller in a nearly
 * empty scene and reading the outcome from renderer blocks, particle lists or counters. The
 * constructor adds the main camera before a test body runs, and tests turn, move or disable it to
 * change what a controller sees. Time passes only as a test asks for it: GameLoop steps the scene,
 * while the leaf controller gets its own Tick calls. Setup that must be known at waking, such as
 * the road for the mist, is given before the node becomes active.
 */
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Tests.Environment;

public sealed class SkyMomentTests : SceneTest
{
    readonly Camera camera;

    public SkyMomentTests() => camera = new Node("Camera").Add(new Camera { isMain = true });

    [Theory]
    [InlineData(9, 5, 9f)]
    [InlineData(20, 30, 16f)]
    public void AFlockHasAsManyBirdsAsItsKindAndTheMeshAllow(int least, int most, float birds)
    {
        // The range 9 to 5 is upside down and has to give its least, 9. The range 20 to 30 asks
        // for more than the mesh holds and is cut to 16. Both ends of the duration are 2 s, so 2.1
        // s surely outlasts the flock.
        var kind = new SkyBirdFlocks.FlockKind { birds = new Int2(least, most), duration = new Vector2(2f) };
        // A skip chance of 1 would suppress a flock left to chance, so a true result shows that
        // TriggerNow passes over it.
        var flocks = new Node("Birds").Add(new SkyBirdFlocks { kinds = [kind], skipChance = 1f });

        Assert.True(flocks.TriggerNow());
        Assert.Equal((birds, "loose flock"), (flocks.Node.Get<MeshRenderer>().Block.GetVector("_FlockShape").X, flocks.LastKind));
        GameLoop.AdvanceFor(2.1f);
        Assert.False(flocks.IsShowing);
    }

    [Theory]
    [InlineData(-80f, 70f)]
    [InlineData(80f, 10f)]
    public void AShootingStarStartsWhereItCanBeSeen(float pitch, float elevation)
    {
        // Negative pitch looks up here. The start follows the view only between limits: at -80 it
        // stays at 70 degrees of elevation, and at 80, towards the ground, it is held at 10.
        camera.Node.Rotation = Turn.Euler(pitch, 30f, 0f);
        var stars = new Node("Stars").Add(new SkyShootingStars { extraStreakChance = 0f, burnSeconds = new Vector2(1f) });
        stars.TriggerNow();

        var start = stars.Node.Get<MeshRenderer>().Block.GetVector("_StreakStart").AsVector3();
        // Asin gives the elevation only because the start is a direction of length one.
        Assert.Equal(elevation, MathF.Asin(start.Y) * Maths.Rad2Deg, 0.1f);
        // The streak burns for 1 s but shows a little longer: it is still there at 1.2 s and gone
        // by 1.4 s.
        GameLoop.AdvanceFor(1.2f);
        Assert.True(stars.IsShowing);
        GameLoop.AdvanceFor(0.2f);
        Assert.False(stars.IsShowing);
    }

    [Fact]
    public void ASkyWithoutACameraOrBirdsStaysEmpty()
    {
        // The camera is still enabled here, so only the empty list of kinds can be the reason for
        // the refusal.
        Assert.False(new Node("Birds").Add(new SkyBirdFlocks { kinds = [] }).TriggerNow());
        camera.Enabled = false;
        Assert.False(new Node("Birds").Add(new SkyBirdFlocks()).TriggerNow());
    }

    [Theory]
    [InlineData(0.2f, 4f, 0.3f)]
    [InlineData(0.5f, 4f, 0.5f)]
    [InlineData(0.5f, 0.5f, 0.25f)]
    public void AStretchOfRoadThickensMistOnlySoFar(float own, float scale, float shown)
    {
        var fog = new Node("Mist").Add(new SmokeFogController());
        fog.UseOwnedSettings(new SmokeFogSettings { opacity = own, softFadeDistance = 0f });
        fog.SetZoneOpacityScale(scale);
        // The scale multiplies the mist's own opacity, up to a ceiling. 0.2 * 4 = 0.8 is held at
        // 0.3, and 0.5 * 4 stays at 0.5 since the ceiling does not thin mist that was already
        // denser. A scale below one works in full: 0.5 * 0.5 = 0.25.
        Assert.Equal(shown, fog.ZoneOpacity(), 0.001f);
    }

    [Fact]
    public void MistKeepsItsBanksRoundTheCamera()
    {
        // Without wisps there is one particle system, which Single below relies on. With a motion
        // scale of 0 the mist has no drift that could blur the distances.
        var settings = new SmokeFogSettings { bankPuffCount = 12, wispsEnabled = false, softFadeDistance = 0f, motionScale = 0f, radius = 100f };
        var fog = new Node("Mist").Add(new SmokeFogController());
        fog.UseOwnedSettings(settings);
        GameLoop.AdvanceFor(0.1f);
        var bank = Scenes.FindAll<ParticleSystem>(Search.All).Single();
        Assert.Equal(12, bank.Count);

        for (int step = 0; step < 200; step++)
        {
            // 200 steps of 2 m carry the camera 400 m, four times the radius, so puffs left behind
            // must come back in round it with their number unchanged.
            camera.Node.Position += Vector3.Forward * 2f;
            GameLoop.Advance();
        }
        Assert.Equal(12, bank.Count);
        // The slack of 4 m over the radius is two steps of the camera.
        foreach (var puff in bank.Particles) Assert.InRange(Vector2.Distance(puff.Position.XZ, camera.Node.Position.XZ), 0f, 104f);
        fog.Intensity = 0f;
        GameLoop.Advance();
        Assert.Equal(0, bank.Count);
    }

    [Fact]
    public void MistLiesAsLowAsTheRoadAlsoDownhill()
    {
        var road = new TestRoad().Straight(600f, grade: -0.1f).Spawn();
        // The node stays inactive until Bind has handed over the road, so the mist does not start
        // without it.
        var fog = new Node("Mist") { Active = false }.Add(new SmokeFogController());
        fog.Bind(new LevelLookContext(null, null, road, null));
        fog.Node.Active = true;

        // As a race loads, the camera still looks elsewhere.
        camera.Node.Position = Vector3.Up * 500f;
        GameLoop.AdvanceFor(0.1f);
        for (float metres = 100f; metres < 500f; metres++)
        {
            road.GetPointAtDistance(metres, out var point, out _, out _);
            camera.Node.Position = point + Vector3.Up * 2f;
            GameLoop.Advance();
            // Whole metres are exact in a float, so these comparisons hit. 102 comes just after
            // the camera's fall from 500 m up, and 499 is the last step, about 40 m lower on this
            // grade.
            if (metres is not (102f or 499f)) continue;
            foreach (var puff in Scenes.FindAll<ParticleSystem>(Search.All).Single().Particles)
            {
                // Each puff is held against the road nearest to itself, as the ground under the
                // camera can lie metres higher or lower.
                road.GetNearestSplinePoint(puff.Position, out var ground, out _, out _);
                Assert.Equal(ground.Y, puff.Position.Y, 4f);
            }
        }
    }

    /// <summary>
    /// The same straight 300 m as the spawned road, described for the leaves: z is the distance,
    /// with 4 m of width on either side. Every distance gets a frame.
    /// </summary>
    sealed class LeafRoad : ILeafWindRoad
    {
        public float Length => 300f;

        public bool TryFrame(float raw, out LeafWindFrame frame)
        {
            frame = new LeafWindFrame { centre = new Vector3(0f, 0f, raw), right = Vector3.Right, halfLeft = 4f, halfRight = 4f };
            return true;
        }
    }

    [Fact]
    public void ACarThrowsUpEachPileOfLeavesOnce()
    {
        var road = new TestRoad().Straight(300f).Spawn();
        var leaves = new Node("Leaves").Add<LeafWindController>();
        var style = new LeafWindStyle(Assets.Load<Material>("Foliage/Materials/BlownLeaf"),
            new ScatterMeshBuilder.LeafStyle(new Vector2(0.1f), new Vector2(0.1f)), 3);
        leaves.Configure(road, new LeafRoad(), style, raining: false);

        // Up and down both sides of the road, where the piles lie.
        for (int lap = 0; lap < 4; lap++)
            for (float z = 0f; z < 300f; z += 1f) leaves.Tick(0.05f, new Vector3(lap % 2 == 0 ? 2f : -2f, 0f, z), z, 20f, 1f);
        // Four laps pass each side twice, so a pile that burst again would push the count above 3.
        Assert.Equal(3, leaves.Bursts);
        Assert.InRange(leaves.VisibleLeaves, 1, 72);

        // Configuring anew for rain also has to clear the leaves that are still in the air.
        leaves.Configure(road, new LeafRoad(), style, raining: true);
        Assert.Equal(0, leaves.VisibleLeaves);
    }
}
