/*
 * Checks that a level saved as two assets, its path and its game data, spawns as a working track,
 * and that failures leave a clear trace. Store writes encoded assets to the content folder, and
 * SpawnStored saves both under one key before it spawns the level, since LevelTrack reads them
 * back from there. The later tests alter the path or game data before storing and then watch
 * global state, such as fog and shader values, which is refreshed as frames advance.
 */
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Track;

namespace Vantor.Tests.Track;

public class LevelTrackTests : SceneTest
{
    const string Key = "sample";

    string Store(string assetPath, Asset asset, Func<byte[], byte[]> damage = null)
    {
        string file = WriteContent(assetPath + ".asset", "");
        byte[] bytes = AssetFile.Encode(asset);
        // The file is first made empty to get its path, then overwritten with the encoded bytes,
        // which damage may spoil on the way.
        File.WriteAllBytes(file, damage?.Invoke(bytes) ?? bytes);
        return file;
    }

    LevelTrack SpawnStored(LevelPath path, LevelGame game)
    {
        Store(LevelTrack.PathResource(Key), path);
        Store(LevelTrack.GameResource(Key), game);
        // The parent stands away from the origin, so a level that took over its place would fail
        // the position check.
        return LevelTrack.Spawn(Key, new Node("Race") { Position = new Vector3(5f, 5f, 5f) });
    }

    [Fact]
    public void AStoredLevelSpawnsAtTheOriginWithCollidersSitesAndSpeeds()
    {
        var game = SampleLevel.Game();
        var inn = new Template(Node.Dormant("Inn"));
        game.buildings = [new() { name = "Stop", prefab = inn, position = Vector3.One }, new() { name = "Stop", prefab = inn }];

        var track = SpawnStored(SampleLevel.Path(), game);

        Assert.True(LevelTrack.Exists(Key));
        Assert.Equal(("LevelTrack sample", Vector3.Zero), (track.Node.Name, track.Node.Position));
        Assert.Equal([LevelPath.RoadLayer, LevelPath.WallLayer],
            track.Node.FindAllInChildren<Collider>().Select(collider => collider.Node.Layer));
        // Two sites share the name and the first one wins; the second stands at the default
        // position.
        Assert.Equal(Vector3.One, track.FindSite("Stop").Position);
        Assert.Equal(SampleLevel.Sectors, track.Renderer.GroupCount);
        // The stored speeds must be handed out as the same object, not computed again.
        Assert.Same(track.Path.speedBake, TrackSpeedBaker.ResolveRuntimeGeometry(track, CornerVisualizerSettings.InForce));
        Assert.Empty(Warnings);
    }

    [Fact]
    public void ASceneryLevelSpawnsOnceWithItsLookAndLeavesTheLampsToTheScene()
    {
        Store(LevelTrack.PathResource(Key), SampleLevel.Path());
        Store(LevelTrack.GameResource(Key), SampleLevel.Game());
        var scene = new Node("Scene");
        var lamps = scene.Add<FakeLightManager>();
        var eye = new Node("Eye").Add<Camera>();
        var scenery = new Node("Scenery", scene).Add(new LevelScenery { levelKey = Key, eye = eye, time = TrackTimeOfDay.Night });

        (scenery.Enabled, var first) = (false, scenery.Track);
        // The tuple above reads Track before it switches the component off, so first is the level
        // from the initial spawn. Switching on again must not spawn another.
        scenery.Enabled = true;
        Assert.Same(first, scenery.Track);
        Assert.Same(eye, first.Renderer.eyeCamera);
        Assert.Equal("NightClear", EnvironmentAtmosphereSettings.Active.Name);
        // The scene already has a light manager, so the level's own must stand down for the
        // scene's to remain the active one.
        Assert.All(first.Node.FindAllInChildren<FakeLightManager>(), own => Assert.False(own.Enabled));
        Assert.Same(lamps, FakeLightManager.Active);
    }

    [Theory]
    [InlineData("missing")]
    [InlineData("cut short")]
    [InlineData("not an asset")]
    public void ALevelThatCannotBeReadLeavesNothingButAnError(string trouble)
    {
        Store(LevelTrack.PathResource(Key), SampleLevel.Path());
        // The path is stored in each case; the game data is absent, halved or replaced by three
        // bytes.
        if (trouble != "missing")
            Store(LevelTrack.GameResource(Key), SampleLevel.Game(), bytes =>
                trouble == "cut short" ? bytes[..(bytes.Length / 2)] : [1, 2, 3]);

        Assert.Null(LevelTrack.Spawn(Key));

        // The last error is checked because the asset reader may have reported its own before it.
        Assert.StartsWith("[LevelTrack] Level 'sample' has no saved game assets", TakeErrors()[^1]);
        // A failed spawn must not leave half-built nodes in the scene.
        Assert.Empty(Scenes.Roots.ToArray());
        Assert.False(LevelTrack.Exists("") || LevelTrack.Exists("elsewhere"));
    }

    [Fact]
    public void ALookThatTheLevelLacksIsReportedAndTheDefaultShown()
    {
        var game = SampleLevel.Game();
        game.sky = new LevelSky { looks = game.sky.looks[..2], defaultLook = 1 };
        var track = SpawnStored(SampleLevel.Path(), game);

        // Falling back to the default look still counts as success; the missing look shows up only
        // in the error log.
        Assert.True(track.ShowLook(new TrackConditions(TrackTimeOfDay.Night, TrackWeather.Clear)));

        Assert.Equal(["[LevelTrack] Level 'sample' has no Night Clear look; its default look is shown."], TakeErrors());
        Assert.Equal("DayRain", EnvironmentAtmosphereSettings.Active.Name);
    }

    [Fact]
    public void ARoadThatStaysForAnotherRaceHasItsTrainsWaitAgain()
    {
        var game = SampleLevel.Game();
        game.buildings = [new() { prefab = new Template(Node.Dormant("Railcar")) }];
        game.trains = [new() { path = [Vector3.Zero, new(0f, 0f, 50f)], station = 50f, cruise = 10f, acceleration = 2f }];
        var track = SpawnStored(SampleLevel.Path(), game);
        var train = track.Node.FindInChildren<RailTrainMover>();
        train.StartRun();
        GameLoop.Advance();
        var wheels = train.Node.FindInChildren<AudioSource>();
        Assert.True(wheels.IsPlaying);

        track.ShowLook(default);
        GameLoop.Advance();

        // The train is not sent back to the start of its path: it waits at its station, 50 along,
        // with its wheels silent.
        Assert.Equal((false, 50f, false), (train.Running, train.Distance, wheels.IsPlaying));
    }

    [Fact]
    public void FogZonesAndTunnelLightFollowTheCameraWhicheverWayTheRaceRuns()
    {
        var path = SampleLevel.Path();
        var day = Assets.Load<EnvironmentAtmosphereSettings>("Environment/Atmospheres/DayClear");
        path.fogZones =
            new FogZoneSet { zones = [new() { start = 100f, end = 400f, looks = [new() { atmosphere = day, densityScale = 1.6f }] }] };
        path.tunnelSpans = [new(100f, 200f)];
        // Reversing must not move the zone or the tunnel, which stay tied to the same stretches of
        // road.
        SpawnStored(path, SampleLevel.Game()).DriveReversed = true;
        var eye = new Node("Eye").Add(new Camera { isMain = true }).Node;
        (double FogScale, bool TunnelLit) At(float z)
        {
            eye.Position = new Vector3(0f, 2f, z);
            GameLoop.Advance();
            return (Math.Round(SceneLighting.Fog.Density / day.fogDensity, 2), Shader.Globals.GetVectors("_VantorTunnel")[0].W > 0f);
        }

        // At 160 the camera is 60 into the zone and the fog is halfway from 1 to 1.6, so 1.3; at
        // 250 it is full. Tunnel light is still on 50 past the tunnel's end and off far away.
        Assert.Equal([(1.3, true), (1.6, true), (1.0, false)], new[] { 160f, 250f, 900f }.Select(At));
    }

    [Fact]
    public void AGalleryKeepsTheRainOffAndTheDaylightIn()
    {
        var path = SampleLevel.Path();
        // Covered spans are a flat list of start and end, here one stretch around the camera at
        // 150.
        path.coveredSpans = [100f, 200f];
        SpawnStored(path, SampleLevel.Game());
        new Node("Eye") { Position = new Vector3(0f, 2f, 150f) }.Add(new Camera { isMain = true });
        GameLoop.Advance();

        Assert.True(Shader.Globals.GetVectors("_VantorRoof")[0].W > 0f);
        // A roof alone must not fill a tunnel slot, or the gallery would be darkened like a
        // tunnel.
        Assert.DoesNotContain(Shader.Globals.GetVectors("_VantorTunnel").ToArray(), tunnel => tunnel.W > 0f);
    }
}
