using Vantor.Car.Effects;
using Vantor.Bakery.Cars;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public class CarGeneratorTests : SceneTest
{
    static string Models => Path.Combine(Folders.Content, "CarModels");

    public static TheoryData<string> Cars => [.. Directory.GetFiles(Models, "*.car").Select(Path.GetFileNameWithoutExtension)];

    static Node Spawn(string id) => Assets.Load<Template>("CarModels/" + id).Instantiate();

    static IEnumerable<MeshRenderer> Drawn(Node car) => car.Find("Car").FindAllInChildren<MeshRenderer>(Search.ActiveOnly)
        .Where(renderer => renderer.Enabled && !renderer.ForcedOff && renderer.Mesh != null);

    [Theory]
    [MemberData(nameof(Cars))]
    public void EveryVersionKeepsToItsTrianglesAndFacesOutwards(string id)
    {
        var car = Spawn(id);
        foreach (var version in CarVersion.All)
        {
            car.Get<CarDetail>().Level = version.Level;
            var counted = Drawn(car).Where(renderer => renderer.Node.Name != "Badge");
            Assert.InRange(counted.Sum(renderer => renderer.Mesh.TriangleCount), version.Triangles / 2, version.Triangles);

            var shell = car.FindDescendant("Shell").Get<MeshRenderer>().Mesh;
            Vector3[] places = shell.ReadPositions(), normals = shell.ReadNormals();
            Assert.All(normals, normal => Assert.Equal(1, normal.Length(), tolerance: .02f));
            float turnedOver = shell.ReadIndices(0).Chunk(3).Sum(corners => Math.Max(0, -Vector3.Dot(normals[corners[0]],
                Vector3.Cross(places[corners[1]] - places[corners[0]], places[corners[2]] - places[corners[0]])) / 2));
            Assert.True(turnedOver < (version.IsNear ? .002f : .02f), $"{version.Level}: {turnedOver} square metres are inside out");
        }
    }

    [Theory]
    [MemberData(nameof(Cars))]
    public void TheGlowOfHeadlightsLiesOnThem(string id)
    {
        var car = Spawn(id);
        var lights = car.Get<CarLightController>();
        lights.SetHeadlights(true);
        car.FindInChildren<PopUpHeadlamps>()?.Snap();
        var glow = car.FindDescendant("HeadLightGlow").Get<Renderer>().WorldBounds.Grown(.01f);
        Assert.All(car.FindAllInChildren<CarLightGlowView>(), view =>
        {
            bool isLowBeam = lights.Profile.FindIsland(view.IslandId).glowShapes[view.ShapeIndex].signal == CarLightSignal.LowBeam;
            Assert.True(!isLowBeam || glow.Contains(view.Node.Position), $"{view.Node.Position} is not in {glow}");
        });
    }

    [Theory]
    [MemberData(nameof(Cars))]
    public void EveryCarStandsOnItsWheelsAndShowsAllItsSignals(string id)
    {
        var car = Spawn(id);
        var shell = car.FindDescendant("Shell").Get<Renderer>().WorldBounds;
        foreach (var wheel in car.Find("Car/Wheels").Children)
        {
            var tyre = wheel.Find("Tire").Get<Renderer>().WorldBounds;
            Assert.Equal(0, tyre.Min.Y, tolerance: .005f);
            Assert.InRange(Math.Abs(tyre.Center.X) + tyre.Extents.X, .7f, shell.Max.X + .025f);
        }
        if (car.FindDescendant("Underside") is { } underside) Assert.InRange(underside.Get<Renderer>().WorldBounds.Min.Y, .05f, .2f);
        foreach (string name in (string[])["SpoilerPoint", "ExhaustAnchor", "RearLightAnchors/Left", "RearPlateMount/RearPlate"])
            Assert.InRange(car.Find("Car/Body/" + name).Position.Z, shell.Min.Z - .05f, -.8f);
        foreach (string name in (string[])["HeadLightAnchors/Right", "FrontPlateMount/FrontPlate"])
            Assert.InRange(car.Find("Car/Body/" + name).Position.Z, 1.2f, shell.Max.Z + .05f);

        var shown = car.Get<CarLightController>().Profile.islands
            .SelectMany(island => island.glowShapes.Select(shape => (island.location, shape.signal))).ToHashSet();
        Assert.Superset(new HashSet<(CarLightLocation, CarLightSignal)>
        {
            (CarLightLocation.Front, CarLightSignal.LowBeam), (CarLightLocation.Rear, CarLightSignal.Brake),
            (CarLightLocation.Rear, CarLightSignal.Turn),
        }, shown);
    }

    [Theory]
    [MemberData(nameof(Cars))]
    public void TheShadeOfEveryWindowBeginsAtItsFrame(string id)
    {
        var shell = Spawn(id).FindDescendant("Shell");
        Texture map = shell.Get<WindowEdgeShadeMap>().edgeDistanceMap;
        Mesh mesh = shell.Get<MeshRenderer>().Mesh;
        var (places, uvs) = (mesh.ReadPositions(), mesh.Read(VertexChannel.Uv0));
        var sides = mesh.ReadIndices(3).Where(corner => uvs[corner].Z == 1).Chunk(3)
            .SelectMany(triangle => triangle.Zip([triangle[1], triangle[2], triangle[0]])).ToList();
        var inner = sides.Select(side => (places[side.Second], places[side.First])).ToHashSet();
        int[] frame = [.. sides.Where(side => !inner.Contains((places[side.First], places[side.Second]))).Select(side => side.First)
            .Where(corner => Math.Abs(places[corner].X) > .01f)];
        Assert.NotEmpty(frame);
        Assert.All(frame, corner => Assert.InRange(At(uvs[corner]), 0, 80));
        Assert.Contains(byte.MaxValue, map.Pixels<byte>().ToArray());

        int At(Vector4 uv) => map.Pixels<byte>()[
            Math.Clamp((int)(uv.Y * map.Height), 0, map.Height - 1) * map.Width + Math.Clamp((int)(uv.X * map.Width), 0, map.Width - 1)];
    }

    [Theory]
    [InlineData("KeiTruck", .66f, .66f, -1.64f, .23f)]
    [InlineData("FlatbedTruck", .955f, .98f, -3.45f, .82f)]
    public void NothingStandsOnATrucksBedInAnyVersion(string id, float floor, float halfWidth, float back, float front)
    {
        var truck = Spawn(id);
        foreach (var version in CarVersion.All)
        {
            truck.Get<CarDetail>().Level = version.Level;
            Vector3[] places = truck.FindDescendant("Shell").Get<MeshRenderer>().Mesh.ReadPositions();
            Assert.DoesNotContain(places, place =>
                place.Y > floor + .005f && Math.Abs(place.X) < halfWidth && place.Z > back && place.Z < front);
        }
    }

    [Theory]
    [InlineData("block black .1,.3 .3,.4", "needs two points")]
    [InlineData("spoiler big", "no statement")]
    [InlineData("cut velvet nose .1,.3 .3,.4", "no finish")]
    [InlineData("cut black under .1,.3 .3,.4", "no chart")]
    [InlineData("cut black nose .1,.3 .3,high", "no number")]
    [InlineData("cut black nose .1,3 .3,4", "misses the car")]
    [InlineData("cut black nose .1,.3 .3,.4 snik .01", "'snik' means nothing")]
    public void AMistakeIsReportedWithItsLine(string statement, string complaint)
    {
        string text = File.ReadAllText(Path.Combine(Models, "Citizen.car"));
        var face = Assets.Load<Typeface>("Fonts/Oxanium-ExtraBold");
        var mistake = Assert.Throws<CarTextException>(() => CarAssembler.Build("Test", $"# Faulty\n{statement}\n{text}", face, "16C-HV"));
        Assert.Equal(2, mistake.Line);
        Assert.Contains(complaint, mistake.Message);
    }

    [Fact]
    public void ChangingVersionLeavesASwappedRimAlone()
    {
        var car = Spawn("Citizen");
        var rim = car.FindDescendant("Rim").Get<MeshRenderer>();
        var wheel = Assets.Load<WheelDefinition>("Wheels/wheel_beadlock");
        var fromShop = WheelVisualApplicator.FindRimFilter(wheel.Template.Root).Mesh;
        WheelVisualApplicator.ApplyToCar(car.Get<CarController_V2>(), wheel, refreshTires: false);
        car.Get<CarDetail>().Level = CarDetailLevel.Far;
        Assert.True(rim.ForcedOff);
        car.Get<CarDetail>().Level = CarDetailLevel.Show;
        Assert.Equal((false, fromShop), (rim.ForcedOff, rim.Mesh));
    }
}
