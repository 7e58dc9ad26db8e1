using Vantor.Audio;
using Vantor.Car;
using Vantor.Bakery.Cars;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public sealed class CarPartsTests : SceneTest
{
    public static TheoryData<string> ModelledCars =>
        ["Citizen", "Akira", "Pacifico", "TR86", "GT4R", "Lissa", "TRI-7", "RTI", "Gazelle", "Falcon"];

    [Theory]
    [MemberData(nameof(ModelledCars))]
    public void A_stock_car_stands_on_its_tyres_and_within_its_triangles(string id)
    {
        var car = Dressed(id);
        Assert.All(car.Wheels, wheel => Assert.Equal(0, WheelController.MeasureArtBottom(wheel.Anchor, Vector3.Up, true), 0.008f));
        foreach (var version in CarVersion.All.Skip(1))
        {
            car.Node.Active = false;
            car.Node.Get<CarDetail>().Level = version.Level;
            car.Node.Active = true;
            MeshRenderer[] art = [.. car.Node.Find("Car").FindAllInChildren<MeshRenderer>(Search.ActiveOnly)
                .Where(art => art.Enabled && !art.ForcedOff && art.Mesh != null)];
            Assert.True(art.Sum(part => part.Mesh.TriangleCount) <= version.Triangles, $"{version.Level} has {string.Join(" + ",
                art.GroupBy(part => part.Node.Name).Select(parts => $"{parts.Key} {parts.Sum(part => part.Mesh.TriangleCount)}"))}");
        }
    }

    [Theory]
    [MemberData(nameof(ModelledCars))]
    public void Every_spoiler_and_exhaust_fits_and_replaces_the_last(string id)
    {
        var car = Dressed(id);
        var shell = car.Node.FindDescendant("Shell").Get<Renderer>().WorldBounds;
        Renderer[] Shown(string mount) => [.. car.Node.FindDescendant(mount).FindAllInChildren<Renderer>(Search.ActiveOnly)];
        foreach (var spoiler in ContentRegistry.SpoilersFor(car.AppliedDefinition))
        {
            SpoilerVisualApplicator.ApplyToCar(car, spoiler);
            var wing = Assert.Single(Shown("SpoilerPoint")).WorldBounds;
            Assert.True(wing.Intersects(shell) && wing.Extents.X < shell.Extents.X + 0.05f && wing.Extents.X > 0.4f,
                $"{spoiler.Id}: {wing}");
        }
        foreach (var exhaust in Assets.LoadAll<ExhaustDefinition>("Exhausts"))
        {
            ExhaustVisualApplicator.ApplyToCar(car, exhaust, ExhaustFinish.Burnt);
            Assert.InRange(Shown("ExhaustAnchor").Length, 2, 3);    // one or two pipes, and the silencer
            Node[] ports = car.Node.FindInChildren<ExhaustTipSet>().TipAnchors;
            Assert.InRange(ports.Length, 1, 6);
            Assert.All(ports, port => Assert.Equal(exhaust.tips[0].radius > 0.05f, port.LocalScale.X > 1.3f));    // a wide pipe smokes more
            Assert.All(Shown("ExhaustAnchor"), pipe => Assert.InRange(pipe.WorldBounds.Min.Y, 0.09f, 0.4f));
            Assert.All(Shown("ExhaustAnchor"), pipe => Assert.Same(ExhaustFinishCatalog.Instance.burnt, pipe.Material));
        }

        SpoilerVisualApplicator.ApplyToCar(car, null);
        ExhaustVisualApplicator.ApplyToCar(car, null);
        Assert.Empty(Shown("SpoilerPoint").Concat(Shown("ExhaustAnchor")));
    }

    [Fact]
    public void Heat_colours_titanium_more_than_steel_and_a_plain_pipe_not_at_all()
    {
        var finishes = ExhaustFinishCatalog.Instance;
        float[] burns = [.. new[] { finishes.plain, finishes.burnt, finishes.titanium }.Select(finish => finish.Properties.GetFloat("_Burn"))];
        Assert.True(burns is [0f, > 0.5f, var titanium] && titanium > burns[1], string.Join(", ", burns));
    }

    [Fact]
    public void Each_muffler_shows_its_own_silencer_and_a_straight_pipe_none()
    {
        var car = Dressed("Lissa");
        var tips = car.Node.FindInChildren<ExhaustTipSet>();
        var engine = car.Node.FindInChildren<ProceduralEngineAudio>();
        Mesh Shown(ProceduralEngineAudio.MufflerVariant muffler, CarDetailLevel level)
        {
            car.Node.Get<CarDetail>().Level = level;
            engine.SetMuffler(muffler);
            return tips.Muffler is { Node.Active: true, ForcedOff: false } can ? can.Mesh : null;
        }

        Mesh[] cans = [.. Enum.GetValues<ProceduralEngineAudio.MufflerVariant>().Select(muffler => Shown(muffler, CarDetailLevel.Race))];
        Assert.Null(cans[^1]);
        Assert.Equal(3, cans[..^1].OfType<Mesh>().Distinct().Count());
        Assert.Null(Shown(default, CarDetailLevel.Far));
    }

    [Fact]
    public void Every_rim_in_every_version_takes_the_same_tyre()
    {
        var car = Dressed("Lissa");
        var stock = TireVisualApplicator.GetFitment(car);
        foreach (var wheel in Assets.LoadAll<WheelDefinition>("Wheels"))
        {
            foreach (var level in Enum.GetValues<CarDetailLevel>())
            {
                car.Node.Get<CarDetail>().Level = level;
                WheelVisualApplicator.ApplyToCar(car, wheel, refreshTires: true);
                float growth = TireVisualApplicator.GetFitment(car).OuterDiameterMm - stock.OuterDiameterMm;
                Assert.True(Math.Abs(growth) < 2, $"{wheel.Id} {level}");
            }
            Assert.Contains(RimOf(car.RearLeftWheel).Mesh, PartModel.VersionsOf(WheelVisualApplicator.FindRimFilter(wheel.Template.Root)));
        }
    }

    [Theory]
    [InlineData("wheel_nimble_six", 6)]
    [InlineData("wheel_muscle_star", 5)]
    [InlineData("wheel_twelve_blade", 12)]
    public void A_spun_rim_knows_its_spokes(string id, int spokes) => Assert.All(
        PartModel.VersionsOf(WheelVisualApplicator.FindRimFilter(Assets.Load<WheelDefinition>("Wheels/" + id).Template.Root)),
        mesh => Assert.Equal(spokes, SpunRim.Of(mesh).Spokes));

    [Fact]
    public void Axles_share_one_tyre_until_they_differ()
    {
        var car = Dressed("Citizen");
        int Sources() => car.Node.Find(CarTireVisuals.SourceRootName).ChildCount;
        Assert.Equal(1, Sources());

        TireVisualApplicator.ApplyToCar(car, TireSettings.Default with { RearWidthScale = 1.2f });
        Assert.Equal(2, Sources());
        var tyres = TireVisualApplicator.Ensure(car);
        Assert.Equal(1.2f * tyres.Fitment.SectionWidthMm, tyres.RearFitment.SectionWidthMm, 0.1f);

        RimOf(car.RearLeftWheel).Enabled = RimOf(car.RearRightWheel).Enabled = false;
        TireVisualApplicator.Refit(car);
        Assert.Equal(1, Sources());
    }

    [Fact]
    public void Tall_tyres_raise_the_body_and_stay_within_its_arches()
    {
        var car = Dressed("Citizen");
        var (wheel, stock) = (car.FrontLeftWheel, SelectionState.GetVisualCustomization(car.AppliedDefinition));
        float RoomUnderArch(string tyre)
        {
            CarVisualCustomizationApplicator.ApplyAll(car, stock with { Tires = TireSettings.For(TireCompoundCatalog.GetById(tyre)) });
            float arch = car.Node.PointToWorld(car.Node.Get<CarWheelFitment>().GetArchReferenceRootLocal(car, wheel)).Y;
            return arch - WheelController.MeasureArtTop(wheel.Anchor, Vector3.Up, visibleOnly: true);
        }
        Assert.Equal(RoomUnderArch("roadsport"), RoomUnderArch("street90"), 0.003f);
    }

    [Fact]
    public void A_truck_keeps_its_rims_and_splits_the_rear_ones_between_two_tyres()
    {
        var car = Dressed("Citizen");
        Mesh own = RimOf(car.RearLeftWheel).Mesh;
        car.ApplyDefinition(new CarDefinition { keepAuthoredWheels = true, dualRearTires = true });
        WheelVisualApplicator.ApplyToCar(car, Assets.Load<WheelDefinition>("Wheels/wheel_beadlock"), refreshTires: true);

        float rimWidth = TireVisualApplicator.GetFitment(car).SectionWidthMm / 1000;
        Assert.Same(own, RimOf(car.RearLeftWheel).Mesh);
        Assert.Equal(0.46f * rimWidth, TireVisualApplicator.GetFitment(car, front: false).SectionWidthMm / 1000, 0.001f);
        Assert.Equal(-0.27f * rimWidth, car.RearLeftWheel.Anchor.Find("Tire Dual").LocalPosition.X, 0.001f);
    }

    [Fact]
    public void A_clone_of_a_dressed_car_outlives_it()
    {
        var car = Dressed("GT4R");
        SpoilerVisualApplicator.ApplyToCar(car, Assets.Load<SpoilerDefinition>("Spoilers/wing_hoop"));
        Node clone = car.Node.Clone();
        car.Node.DestroyNow();
        GameLoop.Advance();
        Assert.All(clone.Find("Car").FindAllInChildren<MeshRenderer>(Search.ActiveOnly).Where(art => art.Mesh != null),
            art => Assert.True(art.Mesh.IsAlive() && art.Mesh.TriangleCount > 0, art.Node.Path));
    }

    [Theory]
    [InlineData(0.95f, 0.017f, 0, 0.083f)]
    [InlineData(0.75f, 0.04f, 0.113f, 0.06f)]
    [InlineData(1.25f, -0.187f, 0, 0.287f)]
    public void Smaller_wheels_sink_the_body_only_as_far_as_the_road_allows(float scale, float sink, float heldBack, float groundRoom)
    {
        var axle = StanceClearanceSolver.SolveAxle(new CarWheelFitment(), front: true, scale, restClearance: 0.1f);
        Assert.True(new Vector3(sink, heldBack, groundRoom).Approximately(new(axle.Sink, axle.HeldBack, axle.GroundRoom)));
    }

    [Fact]
    public void A_stance_is_kept_to_what_the_car_allows()
    {
        var wanted = new StanceSettings { FrontBodyDrop = -0.03f, RearBodyDrop = 0.5f, FrontCamber = -30 };
        var unmeasured = StanceClearanceSolver.ClampToCar(CarRig.SpawnBare(), wanted);
        Assert.Equal((0.03f, 0.06f, -12f), (unmeasured.FrontBodyDrop, unmeasured.RearBodyDrop, unmeasured.FrontCamber));

        var car = Dressed("Citizen");
        var limits = StanceClearanceSolver.Solve(car, StanceClearanceSolver.ClampToCar(car, wanted));
        Assert.True(limits is { Measured: true, GroundClearance: > 0, RearArchClearance: 0, RearMaxBodyDrop: > 0.05f and < 0.1f });
    }

    static MeshRenderer RimOf(WheelController wheel) => WheelVisualApplicator.FindVisualTarget(wheel.Anchor).Get<MeshRenderer>();

    static CarController_V2 Dressed(string id)
    {
        var definition = Assets.Load<CarDefinition>("Cars/" + id);
        var car = definition.Model.Instantiate<CarController_V2>();
        car.ApplyDefinition(definition);
        PlayerCarLook.ApplySaved(car, definition);
        return car;
    }
}
