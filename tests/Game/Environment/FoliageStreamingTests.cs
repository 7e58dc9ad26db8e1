using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Tests.Environment;

public sealed class FoliageStreamingTests : SceneTest
{
    const float SectorLength = 50f;
    const int Sectors = 12;

    [Fact]
    public void RangesComeFromTheSmallestGapAndJoinWhenFreed()
    {
        var slots = new TreeWindow.RangeAllocator();
        slots.Reset(30);
        foreach (int length in (int[])[10, 2, 6, 2]) slots.TryAllocate(length, out _);
        slots.Free(0, 10);
        slots.Free(12, 6);

        Assert.True(slots.TryAllocate(5, out int start));
        Assert.Equal(12, start);
        Assert.False(slots.TryAllocate(11, out _));
        foreach (var (from, length) in new[] { (12, 5), (10, 2), (18, 2) }) slots.Free(from, length);
        Assert.Equal((0, 0), (slots.Top, slots.FreeBelowTop));
    }

    [Fact]
    public void ABufferTakesAllOrNothingAndWarnsOnceWhenItOutgrowsItsMeasure()
    {
        var buffer = new WindowBuffer(null, "Trees 0", TreeWindow.Layout, [null, null], new BufferSize(4096, 300, 300)) { Measured = true };
        Assert.False(buffer.TryTake(new BufferSize(10, 30, 500), out _));
        Assert.Equal((0, 0, 0), (buffer.LiveVertices, buffer.UsedA, buffer.Batches));

        Assert.False(buffer.GrowTo(new BufferSize(4096, 300, 300)));
        Assert.True(buffer.GrowTo(new BufferSize(7000, 30, 500)));
        Assert.Equal(16384 * 40 + (300 + 1024) * 2, buffer.BufferBytes);
        Assert.True(buffer.GrowTo(new BufferSize(70000, 0, 0)));
        Assert.Equal(IndexFormat.Bits32, buffer.Renderer.Mesh.IndexFormat);
        Assert.Equal(["[Foliage] Trees 0 grew: needed 7000/30/500, capacity 4096/300/300"], Warnings);
    }

    [Fact]
    public void AJumpFillsAtOnceWhileDrivingTakesOneSectorATick()
    {
        var window = FoliageDrawer.Create(null, Avenue(), 4).Window;
        window.Tick(Eye(275f), null, false);
        Assert.Equal([4, 5, 6], Loaded(window));

        window.Tick(Eye(275f), sector => sector == 5, true);
        Assert.Equal([5], Loaded(window));
        window.Tick(Eye(280f), null, false);
        Assert.Equal([5, 6], Loaded(window));
        window.Tick(Eye(280f), null, false);
        Assert.Equal([4, 5, 6], Loaded(window));

        // Sector 4 ends at 250 and the reach is 45: it stays to 303, and comes back only at 299.
        foreach (var (eye, loaded) in new[] { (295f, true), (302f, true), (305f, false), (301f, false), (298f, true) })
        {
            window.Tick(Eye(eye), null, false);
            Assert.Equal(loaded, window.IsLoaded(4));
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADriveDrawsExactlyWhatIsLoadedAndGrowsOnlyUnmeasuredBuffers(bool measured)
    {
        var build = Avenue(plantsASector: 400);
        Vector3[] road = [.. Enumerable.Range(0, 61).Select(step => Eye(step * 10f))];
        var drawer = FoliageDrawer.Create(null, build, 4,
            capacity: measured ? FoliageCapacity.Measure(build, build.models, build.coverModels, road) : null);
        void Drive()
        {
            for (float z = 0f; z < Sectors * SectorLength; z += 3f) drawer.Tick(Eye(z), null, false, cover: true);
        }

        Drive();
        Assert.Equal(0, AllocatedBy(Drive));
        drawer.Tick(Eye(590f), null, true, cover: true);
        foreach (var (window, trianglesAPlant) in new (BufferedWindow, int)[] { (drawer.Window, 2), (drawer.CoverNear, 4),
            (drawer.CoverFar, 4) })
        {
            var mesh = window.WindowBuffers[0].Renderer.Mesh;
            var (points, drawn) = (mesh.ReadPositions(), mesh.ReadTriangles().Chunk(3).Where(triangle => triangle[0] != triangle[1])
                .ToList());
            Assert.Equal(window.ResidentSectors * 400 * trianglesAPlant, drawn.Count);
            Assert.Equal(Loaded(window), drawn.Select(triangle => (int)(points[triangle[0]].Z / SectorLength)).Distinct().Order());
            Assert.Equal(measured, window.Regrows == 0);
        }
        Assert.Empty(Warnings);
    }

    [Fact]
    public void CoverFollowsItsSwitchAndCardsTheirSectors()
    {
        var build = Avenue();
        var drawer = FoliageDrawer.Create(null, build, sectorsPerGroup: 5);
        Assert.Equal((3, Sectors * 2 * 4), (drawer.GroupCount, drawer.CardVertices));
        foreach (bool cover in (bool[])[true, false, true])
        {
            drawer.Tick(Eye(100f), null, false, cover);
            Assert.Equal(cover, drawer.CoverNear.DrawCalls == 1);
        }

        int draws = drawer.DrawCalls();
        (build.sectors[10], build.sectors[11]) = (null, null);
        drawer.SectorsChanged([10, 11, 99]);
        drawer.SetGroupSeen(1, false);
        Assert.Equal((10 * 2 * 4, draws - 2), (drawer.CardVertices, drawer.DrawCalls()));
    }

    [Fact]
    public void PlantsSurviveTheGameAssetButSilhouettesDoNot()
    {
        var (build, game) = (Avenue(), new LevelGame { sectorCount = Sectors });
        build.sectors[0][0].silhouette = true;
        build.sectors[0][1].yawDegrees = 100f;
        build.sectors[1] = null;
        build.ToGame(game);

        var read = FoliageBuild.FromGame((LevelGame)AssetFile.Decode(AssetFile.Encode(game)));
        Assert.Equal((1, 0, 2), (read.Count(0), read.Count(1), read.Count(2)));
        Assert.Equal(build.sectors[0][1].position, read.sectors[0][0].position);
        Assert.Equal(100f, read.sectors[0][0].yawDegrees, 360f / 256f);
        Assert.Equal(build.cover[5], read.cover[5]);
        game.sectorCount++;
        Assert.Null(FoliageBuild.FromGame(game));
    }

    static Vector3 Eye(float z) => new(0f, 0f, z);

    static int[] Loaded(SectorWindow window) => [.. Enumerable.Range(0, Sectors).Where(window.IsLoaded)];

    /// <summary>Sectors in a row along z. A tree is one triangle of trunk and one of canopy.</summary>
    static FoliageBuild Avenue(int plantsASector = 2)
    {
        var tree = new MeshBuilder();
        foreach (var corner in (Vector3[])[Vector3.Zero, Vector3.Up, Vector3.Right, Vector3.One]) tree.AddVertex(corner);
        tree.AddTriangle(0, 1, 2);
        tree.AddTriangle(1, 2, 3, subMesh: 1);
        Material[] material = [Assets.Load<Material>("Foliage/Materials/Tree")];
        var build = new FoliageBuild
        {
            style = new FoliageStyle { bark = material, leaves = material, drawSets = [new()], coverNear = material, coverFar = material },
            models = [TreeFieldData.Snapshot(new() { mesh = tree.ToMesh(), height = 8f, width = 4f }, tinted: true, rootFade: false)],
            coverModels = [new() { part = GroundPlantFieldData.TuftProxy(0.2f, 0.5f), farTier = true }],
        };
        build.Resize(Sectors);
        for (int sector = 0; sector < Sectors; sector++)
        {
            Vector3[] places = [.. Enumerable.Range(0, plantsASector)
                .Select(i => Eye(sector * SectorLength + 5f + 40f * i / plantsASector))];
            build.sectors[sector] = [.. places.Select(place => new TreeField.Placement { position = place, scale = 1f })];
            build.cover[sector] =
                [.. places.Select(place => new GroundPlantField.Placement { position = place, scale = 1f, tintSeed = 200 })];
            build.bounds[sector] = build.coverBounds[sector] = Bounds.FromMinMax(Eye(sector * SectorLength),
                Eye((sector + 1) * SectorLength));
        }
        return build;
    }
}
