using Vantor.Environment;

namespace Vantor.Tests.Environment;

public sealed class SkyAndLampTests : SceneTest
{
    [Theory]
    [InlineData(0, 0)]
    [InlineData(5000, 2000)]
    public void StarsAreCappedRepeatableAndAboveTheHorizon(int asked, int made)
    {
        var settings = new ProceduralStarfieldSettings { starCount = asked, starMaterial = new Material(null) };
        var renderer = new Node("Stars").Add(new ProceduralStarfield { generationSettings = settings }).Node.Get<MeshRenderer>();

        Assert.Equal((4 * made, made > 0), (renderer.Mesh.VertexCount, renderer.Enabled));
        Assert.Equal(ProceduralStarfield.BuildMesh(settings).ReadPositions(), renderer.Mesh.ReadPositions());
        Assert.All(renderer.Mesh.ReadPositions(), star => Assert.InRange(star.Y / 2200f, MathF.Sin(3f * Maths.Deg2Rad), 1f));
    }

    [Fact]
    public void ABackdropBuildsTheLayersItHasMaterialsForAndFollowsTheCamera()
    {
        var camera = new Node("Camera").Add(new Camera { isMain = true });
        var settings = new NightSkyBackdropSettings
        {
            gradientMaterial = new Material(null), skylineMaterial = new Material(null),
            skylineSegments = 8
        };
        var backdrop = new Node("Sky").Add(new NightSkyBackdrop { settings = settings });
        camera.Node.Position = new Vector3(5f, 6f, 7f);
        GameLoop.Advance();

        Assert.Equal([2145, 66], backdrop.Node.FindAllInChildren<MeshRenderer>().Select(layer => layer.Mesh.VertexCount));
        Assert.Equal(camera.Node.Position, backdrop.Node.Find(NightSkyBackdrop.RuntimeContainerName).Position);
        Assert.Equal(["NightSkyBackdrop: moon material is missing."], Warnings);
    }

    [Fact]
    public void ALampFadesWithDistanceAndGetsItsOwnValuesBack()
    {
        var camera = new Node("Camera").Add(new Camera { isMain = true });
        var lamp = new Node("Lamp");
        var flare = lamp.Add(new MeshRenderer { Material = Assets.Load<Material>("Materials/World/LampFlare") });
        var light = lamp.Add(new Light { intensity = 500f });
        var culler = lamp.Add<StreetLightDistanceCuller>();

        foreach (var (away, seen, lit) in new[] { (100f, true, true), (175f, true, false), (180f, false, false), (165f, false, false),
            (160f, true, false) })
        {
            camera.Node.Position = Vector3.Forward * away;
            GameLoop.AdvanceFor(1.2f);
            Assert.Equal((seen, lit), (flare.Enabled, light.Enabled));
        }
        culler.Enabled = false;
        Assert.Equal((true, 500f, true), (light.Enabled, light.intensity, flare.Block.IsEmpty));
    }

    [Fact]
    public void APoolLiesOnTheRoadAndEndsInsideItsEdges()
    {
        var road = new TestRoad().Straight(100f, grade: 0.08f).Spawn();
        var node = new Node(StreetLightPoolDraper.PoolName, road.Node) { LocalScale = new Vector3(20f, 6f, 1f) };
        node.SetPose(new Vector3(1f, 9f, 50f), Turn.AboutRight(90f));
        var pool = node.Add<MeshRenderer>();
        StreetLightPoolDraper.DrapeAllUnder(road);

        Vector3[] points = [.. pool.Mesh.ReadPositions().Select(node.PointToWorld)];
        Assert.Equal(10 * StreetLightPoolDraper.Cols, points.Length);
        Assert.Equal(3.15f, points.Max(point => Math.Abs(point.X)), 0.01f);
        Assert.All(points, point => Assert.Equal(0.08f * point.Z + StreetLightPoolDraper.SurfaceLift, point.Y, 0.05f));

        var mesh = pool.Mesh;
        StreetLightPoolDraper.DrapeAllUnder(road);
        Assert.Same(mesh, pool.Mesh);
        node.DestroyNow();
        GameLoop.Advance();
        Assert.False(mesh.IsAlive());
    }
}
