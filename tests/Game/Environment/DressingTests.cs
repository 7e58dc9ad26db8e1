/*
 * Checks what stands beside the track: signs that light up in headlight beams, lamp pools on the
 * road, house footprints and the choice of plants. The sign tests publish a preview headlight and
 * advance the game loop, since the brightness changes over several updates; they clear the preview
 * afterwards because it is shared. The other tests call the geometry and profile code directly and
 * compare its results with positions or weights worked out by hand.
 */
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Tests.Environment;

public sealed class DressingTests : SceneTest
{
    [Fact]
    public void ASignShinesWhileAHeadlightReachesItAndFadesInAnEighthOfASecond()
    {
        var board = new Node("Board").Add(new MeshRenderer { Material = Assets.Load<Material>("Materials/World/Painted") });
        var sign = board.Node.Add(new HeadlightReactiveUnlit { beamAngleMultiplier = 2f });
        void Shine(float away, float aside) => VantorHeadlightManager.PublishPreview(
            Vector3.Back * away, Turn.AboutUp(aside).Forward, Color.White, range: 80f, outerAngle: 40f, innerAngle: 10f);

        Shine(25f, 0f);
        GameLoop.AdvanceFor(0.5f);
        // Halfway to the reach of 50 the sign is half lit, once the half second has given the fade
        // time to finish.
        Assert.Equal(0.5f, sign.CurrentUnlit, 0.01f);
        Assert.Equal(0.5f, board.Block.GetFloat("_UnlitBlend"), 0.01f);
        // The pairs lie just inside and just outside the two limits. The distance ends at 50
        // although the beam's range is 80, and the angle at 40 degrees: half the outer angle of
        // 40, times the sign's multiplier of 2.
        foreach (var (away, aside, lit) in new[] { (49f, 0f, true), (51f, 0f, false), (25f, 38f, true), (25f, 42f, false) })
        {
            Shine(away, aside);
            GameLoop.AdvanceFor(0.5f);
            // A dark sign has no blend property at all, rather than one set to 0.
            Assert.Equal(lit, board.Block.Has("_UnlitBlend"));
        }
        VantorHeadlightManager.ClearPreview();
    }

    [Fact]
    public void PropsAreAskedInTurnWhateverLeaves()
    {
        HeadlightReactiveUnlit[] signs = [.. Enumerable.Range(0, 9).Select(i => new Node($"{i}").Add<HeadlightReactiveUnlit>())];
        // Takes signs out of the middle, the end and the start. The six that remain must all still
        // get their turn within 0.4 seconds.
        foreach (int gone in (int[])[4, 8, 0]) signs[gone].Node.DestroyNow();
        Assert.Equal(6, HeadlightReactiveUnlitManager.Count);

        VantorHeadlightManager.PublishPreview(Vector3.Back * 10f, Vector3.Forward, Color.White, 80f, 40f, 10f);
        GameLoop.AdvanceFor(0.4f);
        Assert.All(signs.Where(sign => sign.IsAlive()), sign => Assert.True(sign.CurrentUnlit > 0.5f));
        VantorHeadlightManager.ClearPreview();
    }

    [Theory]
    [InlineData("Vuzezad")]
    [InlineData("Dadoruri")]
    [InlineData("Akebi")]
    public void AVillageHasLampsWhosePoolsLieOnTheRoad(string level)
    {
        var road = LevelTrack.Spawn(level);
        StreetLightPoolDraper.DrapeAllUnder(road);
        MeshRenderer[] pools =
            [.. road.Node.FindAllInChildren<MeshRenderer>().Where(pool => pool.Node.Name == StreetLightPoolDraper.PoolName)];

        // One pool is expected for each lamp, lamps being counted by their distance cullers.
        Assert.Equal(road.Node.FindAllInChildren<StreetLightDistanceCuller>().Count, pools.Length);
        Assert.NotEmpty(pools);
        foreach (var pool in pools)
        {
            foreach (var corner in pool.Mesh.ReadPositions().Select(pool.Node.PointToWorld))
            {
                Assert.True(road.GetNearestSplinePoint(corner, out var middle, out _, out float distance));
                road.GetHalfWidthsAtDistance(distance, out float left, out float right);
                // The wider of the two half widths is the bound, as the side on which a corner
                // lies is not looked at.
                Assert.True(Vector2.Distance(corner.XZ, middle.XZ) < Math.Max(left, right));
                Assert.Equal(middle.Y, corner.Y, 0.5f);
            }
        }
        Assert.NotEmpty(road.Node.FindAllInChildren<HeadlightReactiveUnlit>());
    }

    [Fact]
    public void FootprintsFollowTheirHousesAndLeaveOutWhatIsNoHouse()
    {
        var village = new Node("Village");
        MeshRenderer Box(string name, Vector3 size, Node parent)
        {
            var renderer = new Node(name, parent).Add(new MeshRenderer { Mesh = new Mesh { Bounds = new Bounds(Vector3.Zero, size) } });
            return renderer;
        }
        var lots = new Node("Lots", village);
        var house = Box("House", new Vector3(8f, 5f, 6f), lots);
        Box("Porch", Vector3.One, house.Node);
        // Turned by 90 degrees, the house of 8 by 6 covers 6 along x and 8 along z, so from its
        // place at x = 10 it reaches from 7 to 13 and from -4 to 4. The points at 12.9 and 13.1
        // test that edge, and the margin of 0.2 takes in the second.
        house.Node.SetPose(new Vector3(10f, 0f, 0f), Turn.AboutUp(90f));
        var wall = Box("Wall", new Vector3(130f, 2f, 1f), lots);
        Box("Elsewhere", Vector3.One, village);

        List<VillageFootprint> found = [];
        List<Renderer> ignored = [];
        VillageGroundGeometry.Collect(village, ["Lots"], found, ignored);
        // House and porch are found. The wall, 130 long, goes to the ignored list, and the box
        // outside Lots appears in neither.
        Assert.Equal([0, 0], found.Select(footprint => footprint.group));
        Assert.Equal([wall], ignored);
        Assert.True(VillageGroundGeometry.InsideAny(found, new Vector2(12.9f, 3.9f), 0f));
        Assert.False(VillageGroundGeometry.InsideAny(found, new Vector2(13.1f, 0f), 0f));
        Assert.True(VillageGroundGeometry.InsideAny(found, new Vector2(13.1f, 0f), 0.2f));
    }

    [Fact]
    public void APlantIsPickedByWeightAndOnlyWhatMovesPlantsChangesTheHash()
    {
        var tree = new Template(new Node("Tree"));
        VegetationProfile Profile() => new()
        {
            structural =
            [
                new() { template = tree }, new() { template = tree, weight = 2f }, new() { weight = 5f }, new() { template = tree, weight = 1f },
            ],
            overhangs = [new() { plant = new() { template = tree, weight = 1f } }],
        };
        var profile = Profile();
        Assert.Equal(2, profile.StructuralCount());
        // The index counts usable plants, not places in the list, as entries lacking a template or
        // a weight are left out. Weights 2 and 1 put the boundary at two thirds: 0.5 picks the
        // first and 0.8 the second, and 1.0 must not run past the end.
        Assert.Equal([0, 1, 1], new[] { 0.5, 0.8, 1.0 }.Select(profile.PickStructural));

        int hash = profile.ContentHash();
        profile.overhangs[0].plant.weight = 9f;
        profile.grassDensity = 0.1f;
        profile.groundCoverFade = 9f;
        profile.giantRamp = 9f;
        // Minus zero equals zero but has different bits, so the two must hash alike.
        profile.tiltJitter = -0f;
        Assert.Equal(hash, profile.ContentHash());
        foreach (var change in (Action<VegetationProfile>[])[
            changed => changed.overhangs[0].plant.scaleRange = Vector2.One, changed => changed.giantScale = new(1f, 2f),
            changed => changed.groundCoverReach = 1f, changed => changed.seed = 4])
        {
            // A new profile for each change, so that a difference in the hash can come only from
            // that one change.
            var changed = Profile();
            change(changed);
            Assert.NotEqual(hash, changed.ContentHash());
        }
    }
}
