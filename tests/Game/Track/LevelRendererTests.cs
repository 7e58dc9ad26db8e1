/*
 * Checks what LevelRenderer draws from a baked level and how it follows the camera, the look and
 * the lights. The constructor gives each test a fresh sample level and a main camera; a test
 * alters the level's tables first, then calls Show, since the renderer is built from them, and
 * moves the camera with LookFrom. The camera's place picks a cell, the cell's bits pick the
 * visible targets, and parts, buildings, views and mirrored lamps follow from such tables. SetLook
 * changes materials, lamps, effects and atmosphere on the same renderer.
 */
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Tests.Track;

public class LevelRendererTests : SceneTest
{
    sealed class Breeze : Component, ILevelLookEffect
    {
        /// <summary>
        /// Holds the look given at the last Bind, so an effect that is shown again without being
        /// bound again betrays itself by an old name.
        /// </summary>
        public string Look;

        public void Bind(in LevelLookContext context) => Look = context.Look.Name;

        public void CellChanged(float sunCover) { }
    }

    readonly LevelGame game;
    readonly Node eye;

    public LevelRendererTests() => (game, eye) = (SampleLevel.Game(), new Node("Eye").Add(new Camera { isMain = true }).Node);

    LevelRenderer Show() => new Node("Level").Add(new LevelRenderer { game = game });

    /// <summary>
    /// Visibility is worked out during a frame, so moving the camera alone would change nothing.
    /// </summary>
    void LookFrom(float z)
    {
        eye.Position = new Vector3(0f, 0f, z);
        GameLoop.Advance();
    }

    static Template TemplateOf(string name, Action<Node> fill)
    {
        var root = Node.Dormant(name);
        fill(root);
        return new Template(root);
    }

    [Fact]
    public void EachPartFollowsItsOwnTargetsOfTheCamerasCell()
    {
        // From the first cell: all of sector 0, only a ribbon of sector 1, only a wall of sector 2.
        game.visibility.bits[0] = 0b01000_00010_11111;
        var level = Show();
        Part[] Drawn(int group) =>
            [.. new[] { Part.Asphalt, Part.Ribbons, Part.Walls, Part.Ground }.Where(part => level.Draws(group, part))];

        LookFrom(390f);
        Assert.Equal([Part.Asphalt, Part.Ribbons, Part.Walls, Part.Ground], Drawn(0));
        // Ground comes along with a visible ribbon, but the wall of sector 2 does not bring it.
        Assert.Equal([Part.Ribbons, Part.Ground], Drawn(1));
        Assert.Equal([Part.Walls], Drawn(2));

        LookFrom(900f);
        Assert.Equal((2, 5), (level.CurrentCell, level.VisibleTargets()));
        Assert.Empty(Drawn(0));
        Assert.Equal(4, Drawn(2).Length);
    }

    [Fact]
    public void DetailGoesTenMetresLaterThanItComesBack()
    {
        // Order matters, as 155 appears twice: drawn while coming from 100, hidden while coming
        // back from 161. Detail goes beyond 160 and returns within 150, which stops it flickering
        // at a single limit.
        var level = Show();
        (float Gap, bool Drawn)[] approach = [(100f, true), (155f, true), (161f, false), (155f, false), (149f, true)];

        foreach (var (gap, drawn) in approach)
        {
            // Sector 1 starts at 400, so this puts the camera the given gap before it.
            LookFrom(400f - gap);
            // The gap stands on both sides so that a failure tells which step it was.
            Assert.Equal((gap, drawn, true), (gap, level.Draws(1, Part.Trim), level.Draws(1, Part.Structures)));
        }
        LookFrom(50f);
        Assert.Equal((false, true), (level.Draws(1, Part.Wires), level.Draws(1, Part.Asphalt)));
    }

    [Fact]
    public void CullingAllocatesNothing()
    {
        Show();
        // Two looks in different cells use up the allocations of a first run; the measured one
        // enters a third cell, so culling really has work to do.
        LookFrom(10f);
        LookFrom(900f);

        Assert.Equal(0, AllocatedBy(() => LookFrom(500f)));
    }

    [Fact]
    public void ABrokenTableDrawsEverythingAndAWrongOneNothing()
    {
        // Without bits nothing can be culled, so group 2 is drawn before the camera has even
        // moved.
        game.visibility.bits = [];
        Assert.True(Show().Draws(2, Part.Asphalt));

        // A target count that does not fit the level's sectors means the table belongs to
        // something else, and no groups are made.
        game.visibility.targetCount--;
        Assert.Equal(0, Show().GroupCount);
    }

    [Fact]
    public void BuildingsViewsAndTrainsAreCulledWithTheirSectors()
    {
        var hut = TemplateOf("Hut", root => root.Add<MeshRenderer>().Node.Add<BoxCollider>().Node.Layer = LevelPath.RoadLayer);
        game.buildings = [new() { prefab = hut }, new() { name = "Ruin" }, new() { prefab = hut, name = "Far" }, new() { prefab = hut }];
        // Building i owns the list entries from start[i] up to start[i + 1]: building 0 has sector
        // 0, building 1 none, building 2 sector 2 and building 3 sector 0.
        game.buildingSectors = new BuildingSectors { start = [0, 1, 1, 2, 3], list = [0, 2, 0] };
        game.trains = [new() { instance = 3, path = [Vector3.Zero, new(0f, 0f, 50f)], sectors = [0, 2], station = 50f, cruise = 10f,
            acceleration = 2f }];
        game.views = [new() { floor = game.groupMeshes[0], firstSector = 2, lastSector = 0 },
            new() { floor = game.groupMeshes[0], firstSector = 2, lastSector = 2 }];
        var level = Show();

        LookFrom(10f);
        // Building 3 shares the visible sector 0 but is the train's instance, so it stays hidden
        // until its run starts.
        Assert.Equal([true, false, false, false], Enumerable.Range(0, 4).Select(level.BuildingDrawn));
        // The first view runs from sector 2 round to sector 0 and so takes in the camera's sector;
        // the second covers sector 2 alone.
        Assert.Equal([false, true], level.ViewDraws.Select(view => view.Renderers[0].ForcedOff));
        Assert.Null(level.SpawnedBuilding(1));
        Assert.False(level.SpawnedBuilding(0).Get<BoxCollider>().Enabled);

        level.TrainMovers[0].StartRun();
        Assert.True(level.BuildingDrawn(3));
        // Reaching 10 at 2 per second takes 5 s and 25 m; with braking alike the 50 m take 10 s,
        // so the train has stopped well before 15 s.
        GameLoop.AdvanceFor(15f);
        Assert.Equal((false, 50f, false), (level.TrainMovers[0].Running, level.SpawnedBuilding(3).Position.Z, level.BuildingDrawn(3)));
    }

    [Fact]
    public void RainPutsAwayWhatFliesInFairWeather()
    {
        var site = TemplateOf("Site", static _ => { });
        // The third entry has no prefab, so the weather change must cope with a building that was
        // never spawned.
        game.buildings = [new() { prefab = site, fairWeather = true }, new() { prefab = site }, new() { fairWeather = true }];
        var level = Show();
        // Rain comes first so that the clear pass proves the building is brought back.
        foreach (var weather in (TrackWeather[])[TrackWeather.Rain, TrackWeather.Clear])
        {
            Assert.True(level.SetLook(TrackTimeOfDay.Night, weather));
            Assert.Equal((weather == TrackWeather.Clear, true), (level.SpawnedBuilding(0).Active, level.SpawnedBuilding(1).Active));
        }
    }

    [Fact]
    public void NightLightsTheLampsAndDayPutsThemOut()
    {
        var lights = new Node("Lights").Add<FakeLightManager>();
        game.buildings =
            [new() { prefab = TemplateOf("Inn", root => new Node("Lantern", root).Add<NightLights>().Node.Add<FakeLightPoint>()) }];
        game.lightPoints = [new() { always = true }, new() { position = Vector3.One }];
        game.glow = [.. Enumerable.Range(0, 6).Select(_ => SampleLevel.Paint("Glow"))];
        (game.placements, game.placementsUnlit) = ([SampleLevel.Paint("Lit")], [SampleLevel.Paint("Unlit")]);
        var level = Show();
        (int, string, bool) State() =>
            (level.GroupRenderer(1, Part.Glow).Materials.Length, level.GroupRenderer(1, Part.Placements).Material.Name,
            level.SpawnedBuilding(0).Find("Lantern").Active);

        Assert.True(level.SetLook(TrackTimeOfDay.Night, TrackWeather.Rain));
        Assert.Equal((6, "Lit", true), State());
        // Two light points and the lantern make three. By day the lantern is off and only the
        // point marked always remains.
        Assert.Equal(3, lights.CachedLightCount);
        Assert.Equal("NightRain", EnvironmentAtmosphereSettings.Active.Name);
        Assert.Equal(Vector4.UnitX, Shader.Globals.GetVector("_VantorLookKind"));

        level.SetLook(TrackTimeOfDay.Day, TrackWeather.Clear);
        Assert.Equal((4, "Unlit", false), State());
        Assert.Equal(1, lights.CachedLightCount);

        level.Node.DestroyNow();
        // Destroying the level must also withdraw what it registered globally, its lights and its
        // atmosphere, or later scenes would inherit them.
        Assert.Equal((0, null), (lights.CachedLightCount, EnvironmentAtmosphereSettings.Active));
    }

    [Fact]
    public void AWetRoadMirrorsOnlyTheLampsThatTheCameraCouldSee()
    {
        game.lightPoints = [.. new[] { 100f, 180f }.Select(z => new LevelLightPoint
            { position = new(0f, 5f, z), color = Color.White, range = 20f, strength = 1f, always = true })];
        // One word per cell, one bit per lamp: the first cell sees lamp 0, the second both, the
        // third lamp 1.
        game.lampSight = new LevelVisibility { cellCount = 3, targetCount = 2, wordsPerCell = 1, bits = [0b01, 0b11, 0b10] };
        var level = Show();
        var car = new Node("Car") { Position = new Vector3(0f, 0f, 50f) };
        level.Node.Add(new FakeLightManager { searchTransform = car });
        float[] MirroredFrom(float z)
        {
            LookFrom(z);
            // W of 1 marks a slot in use; the rest of the array is skipped.
            return [.. Shader.Globals.GetVectors("_VantorMirroredLamps").ToArray().Where(lamp => lamp.W == 1f).Select(lamp => lamp.Z).Order()];
        }

        Assert.Equal([100f], MirroredFrom(390f));
        Assert.Equal([180f], MirroredFrom(900f));
        Assert.Equal([100f, 180f], MirroredFrom(500f));
    }

    [Fact]
    public void WithoutHeadlightsOnlyTheHalosAreLeftOut()
    {
        game.placements = [SampleLevel.Paint("Sign"), SampleLevel.Paint("Pole"), Assets.Load<Material>("Materials/World/ReflectorHalo")];

        var placements = Show().GroupRenderer(0, Part.PlacementsNear);
        // The halo is last in the list, so leaving it out does not shift the materials before it.
        Assert.Equal(["Sign", "Pole"], placements.Materials.Select(material => material.Name));

        new Node("Lamp").Add(new Light { kind = LightKind.Spot, intensity = 1f, range = 50f }).Node.Add<VantorHeadlightEmitter>().SnapLit();
        // The lit headlight is picked up in the next frame, on the same renderer that was fetched
        // before.
        GameLoop.Advance();
        Assert.Equal(3, placements.Materials.Length);
    }

    [Fact]
    public void EffectsAreMadeOnceAndBoundToEachLookThatShowsThem()
    {
        Template fog = TemplateOf("Fog", root => root.Add<Breeze>()), leaves = TemplateOf("Leaves", root => root.Add<Breeze>());
        game.sky = new LevelSky
        {
            sharedEffects = leaves,
            looks = [new() { effects = fog }, new() { time = TrackTimeOfDay.Night }, new() { time = TrackTimeOfDay.Sunset, effects = fog }],
        };
        var level = Show();
        string[] ShownUnder(int look)
        {
            level.SetLook(look);
            GameLoop.Advance();
            return [.. level.Node.FindAllInChildren<Breeze>(Search.ActiveOnly).Select(effect => $"{effect.Node.Name} {effect.Look}")];
        }

        // There is no look 7, so the first look is shown.
        Assert.Equal(["Fog Day Clear", "Leaves Day Clear"], ShownUnder(7));
        Assert.Equal(["Leaves Night Clear"], ShownUnder(1));
        Assert.Equal(["Fog Sunset Clear", "Leaves Sunset Clear"], ShownUnder(2));
        // Fog serves two looks but exists once; with the leaves that makes two instances.
        Assert.Equal(2, level.Effects.InstanceCount);
        level.Effects.SetOn(false);
        Assert.Empty(ShownUnder(0));
    }

    [Fact]
    public void SunCoverIsReadForAMatchingDirectionOnly()
    {
        // Cover is stored cell by cell with one byte per direction: cell 0 has 0 and 51, cell 1
        // has 102 and 255.
        var table = new LevelSunCover { cellCount = 2, directions = [Vector3.Up, Vector3.Forward], cover = [0, 51, 102, 255] };

        // The length of the vector does not count, but a turn of 1.5 away from a stored direction
        // is already no match and gives -1.
        Assert.Equal((1, -1), (table.DirectionOf(Vector3.Forward * 900f), table.DirectionOf(Turn.AboutUp(1.5f).Forward)));
        // 51 / 255 = 0.2 and 102 / 255 = 0.4. An unknown cell reads as 1, an unknown direction as
        // 0.
        Assert.Equal((0.2f, 0.4f, 1f, 0f), (table.At(0, 1), table.At(1, 0), table.At(-1, 0), table.At(0, -1)));
    }
}
