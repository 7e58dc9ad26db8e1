using Vantor.Environment;
using Vantor.Bakery.Levels;
using Vantor.Rendering;
using Vantor.Track;
using Roads = Vantor.Tests.Levels.Roads;

namespace Vantor.Tests.Environment;

public sealed class ForestBakeTests : SceneTest
{
    /// <summary>A ledge that runs along z, with the hill on its left and a view on its right.</summary>
    const string Ledge = Roads.Styled + """
        level "Ledge" open
        anchor 0 500 0
        leg ledge straight 300 g=-4
        side L all edge=wall wall=3 ground=bank rise=10 outer=26 clear=7
        side R all edge=rail ground=drop rise=14 outer=30 view=1
        forest Cedar
        forest Bamboo L ledge+200..end

        """;

    [Fact]
    public void TheForestFollowsItsLevelAndBakesTheSameOnOneThread()
    {
        var game = Roads.Bake(Ledge, workers: 8).Game;
        Assert.Equal(AssetFile.Encode(game), AssetFile.Encode(Roads.Bake(Ledge, workers: 1).Game));

        var land = TreeOf(game.mountainside.ground);
        Assert.InRange(HeightOn(land, new Vector2(-200f, 150f)) - 494f, 30f, 250f);
        Assert.InRange(HeightOn(land, new Vector2(200f, 150f)) - 494f, -250f, -30f);

        var palette = Assets.Load<LevelFoliage>("Foliage/Plants");
        var bamboo = Array.FindAll(game.trees, tree => palette.PlantName(tree.variant) == "bamboo");
        Assert.NotEmpty(bamboo);
        Assert.All(bamboo, tree => Assert.True(tree.position is { X: < 0f, Z: > 185f }));
        Assert.All(game.trees.Where(tree => tree.position is { X: > 0f, Z: > 0f and < 300f }), tree =>
            Assert.True(tree.position.Y + palette.Model(tree.variant).height * tree.scale < 501.5f - 0.04f * tree.position.Z));
    }

    [Theory]
    [InlineData("forest Ceder", "did you mean \"Cedar\"")]
    [InlineData("forest Bamboo", "has no mountain")]
    public void AForestThatCannotBePlantedIsAFault(string line, string said) =>
        Assert.Contains(LevelReader.Read("Test", Ledge.Replace("forest Cedar", line)).Faults, fault => fault.Text.Contains(said));

    [Theory]
    [InlineData("Vuzezad")]
    [InlineData("Dadoruri")]
    [InlineData("Akebi")]
    public void NoPlantFloatsAndNeitherPlantsNorLandStandOnTheRoad(string key)
    {
        var game = Assets.Load<LevelGame>(LevelTrack.GameResource(key));
        Mesh[] PartsOf(LevelGame.Part part) => [.. game.groupMeshes.Chunk(LevelGame.Parts).Select(group => group[(int)part])];
        var (asphalt, land) = (TreeOf(PartsOf(LevelGame.Part.Asphalt)), TreeOf(game.mountainside.ground));
        var ground = TreeOf([.. PartsOf(LevelGame.Part.Ground), .. game.mountainside.ground]);
        var buildings = BuildingPoints.Beds(game.buildings);
        var palette = Assets.Load<LevelFoliage>("Foliage/Plants");
        var fallen = game.cover.ToLookup(plant => palette.CoverSnapshots()[plant.variant].height <= GroundPlantFieldData.LeastSize);
        Vector3[] feet = [.. game.trees.Select(tree => tree.position), .. fallen[false].Select(plant => plant.position)];

        // Fallen leaves may lie on the road, but never in it nor above it.
        var road = TreeOf([.. PartsOf(LevelGame.Part.Asphalt), .. PartsOf(LevelGame.Part.Ground), .. PartsOf(LevelGame.Part.Pads)]);
        Assert.All(fallen[true], leaves => Assert.InRange(leaves.position.Y - HeightOn(road, leaves.position.XZ), -0.1f, 0.1f));
        // What stands on the hill over a tunnel is far above its road.
        Assert.DoesNotContain(feet, foot => foot.Y < HeightOn(asphalt, foot.XZ) + 5f);
        Assert.DoesNotContain(feet, foot => !(foot.Y < HeightOn(ground, foot.XZ) + 0.1f || foot.Y < HeightOn(buildings, foot.XZ)));
        Assert.DoesNotContain(PartsOf(LevelGame.Part.Asphalt).SelectMany(mesh => mesh.ReadPositions()),
            point => !(HeightOn(land, point.XZ) < point.Y));
    }

    [Fact]
    public void TheGrovesStandOnTheLandAsItIsDrawn()
    {
        var land = new LandGrid(Vector2.Zero, 160f, 10f);
        for (int i = 0; i < land.heights.Length; i++) land.heights[i] = 40f * Noise.Perlin(0.37f * i, 0.5f);
        var drawn = TreeOf(new LandMesher(land).Tiles);
        for (float x = -79f; x < 79f; x += 3.1f)
            Assert.Equal(HeightOn(drawn, new Vector2(x, 0.7f * x)), land.FootAt(new Vector2(x, 0.7f * x)), 0.01f);
    }

    [Fact]
    public void EveryStreetLampHasItsPoolAtItsHeight()
    {
        var game = Assets.Load<LevelGame>(LevelTrack.GameResource("Akebi"));
        var (map, texture) = (game.aboveMap, game.aboveMap.NewTexture());
        map.Show(texture, Assets.Load<EnvironmentAtmosphereSettings>("Environment/Atmospheres/NightClear"));

        Assert.Same(texture, Shader.Globals.GetTexture(LightingGlobals.AboveMapId));
        Assert.NotEmpty(game.lightPoints);
        foreach (var lamp in game.lightPoints.Where(lamp => !lamp.always))
        {
            var texel = Int2.Floor((lamp.position.XZ - map.area.Min) / map.area.Size * map.size);
            var values = texture.Pixels<ushort>().Slice(2 * (texel.Y * map.size.X + texel.X), 2);
            Assert.Equal(lamp.position.Y, Maths.Lerp(map.lowest, map.highest, values[0] / 65535f), 0.1f);
            Assert.InRange(values[1] / 65535f, 0.9f, 1f);
        }
    }

    [Theory]
    [InlineData(0f, -1f)]
    [InlineData(30f, 1f)]
    public void ATreeHidesWhatStandsBehindItsBranchesButNotBesideItsTrunk(float yaw, float branch)
    {
        // A pine has one low branch, on the left of its picture.
        var palette = Assets.Load<LevelFoliage>("Foliage/Plants");
        int pine = palette.palette.FindIndex(entry => entry.template == "pine");
        var model = palette.Model(pine);
        var tree = new TreeField.Placement { position = 20f * Vector3.Forward, scale = 1f, variant = pine, yawDegrees = yaw };
        var crowns = new TreeCrowns(new FoliageBuild { style = palette.style, models = palette.Snapshots(), sectors = [[tree]] });

        bool Hides(float across, float up)
        {
            var eye = Vector3.Up * up * model.height;
            return crowns.Hide(crowns.Near(eye, 50f), eye, eye + new Vector3(2f * across * model.width, 0f, 40f));
        }
        Assert.Equal((true, true, false), (Hides(0.05f, 0.8f), Hides(0.3f * branch, 0.42f), Hides(-0.3f * branch, 0.42f)));
        Assert.Empty(crowns.Near(Vector3.Zero, 15f));
    }

    [Theory]
    [InlineData(2f, -1f, 1)]
    [InlineData(2f, -1.4f, 1)]
    [InlineData(2f, -0.4f, 1)]
    [InlineData(0f, 7f, 2)]
    [InlineData(22f, -1f, 2)]
    public void ATreeGoesWhereItWouldComeOutBeforeALargerOneInADriversView(float right, float ahead, int left)
    {
        var road = Roads.Bake(Ledge).Layout.Geometry;
        var large = new TreeField.Placement { position = new(8f, 500f, 100f), scale = 1f };
        var small = large with { position = large.position + new Vector3(right, 0f, ahead), scale = 0.8f };
        var plants = new FoliageBuild { models = [new() { width = 10f, height = 10f }], sectors = [[small], [large]] };
        new CrowdedTrees(road, plants).TakeAway();

        Assert.Equal((left - 1, 1), (plants.sectors[0].Length, plants.sectors[1].Length));
    }

    static TriangleTree TreeOf(Mesh[] meshes)
    {
        Vector3[] corners =
            [.. meshes.SelectMany(mesh => mesh.ReadPositions() is var points ? mesh.ReadTriangles().Select(i => points[i]) : [])];
        return new TriangleTree(corners, [.. Enumerable.Range(0, corners.Length)]);
    }

    /// <summary>Not a number where nothing faces up.</summary>
    static float HeightOn(TriangleTree tree, Vector2 point) =>
        tree.Raycast(point.AtHeight(2000f), Vector3.Down, 3000f, out var hit) ? 2000f - hit.Distance : float.NaN;
}
