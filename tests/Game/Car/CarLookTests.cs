using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.Tests.Car;

public sealed class CarLookTests : SceneTest
{
    static CarVisualCustomization Stock(CarController_V2 car) => SelectionState.GetVisualCustomization(car.AppliedDefinition);

    static CarVisualCustomization Everything(CarController_V2 car) => Stock(car) with
    {
        PaintColor = new PaintColor("violet", "Violet", Color.FromRgb(0x5A2BD0)),
        Wear = VehicleWearSettings.CompletelyDirty,
        Stance = StanceSettings.Default with { BodyDrop = 1, WheelScale = 1.1f, RearCamber = -10, FrontOffset = 0.05f, RearOffset = 0.1f },
        Underglow = UnderglowCustomization.FromIds("pulse", "neon-lime"),
        Hangers = new(HangerSlotCustomization.FromIds("hanger_star", "", "", default), HangerSlotCustomization.Off),
        LightWeave = new(new("spark", ""), new("chevron", "")),
        LicensePlate = new("ABC", HideKana: true, new(Vector3.Right * 0.3f, 10, 0), default),
    };

    [Fact]
    public void Another_look_leaves_nothing_of_the_last_and_the_same_one_changes_nothing()
    {
        var car = Dressed("P14");
        string[] stock = Snapshot(car);
        ApplyAll(car, Everything(car));
        string[] dressed = Snapshot(car);
        Assert.NotNull(car.Node.Get<CarHangerController>().FrontInstance);
        Assert.True(car.Node.Get<LightWeaveController>().BoundCount >= 2);

        ApplyAll(car, Everything(car));
        Assert.Equal(dressed, Snapshot(car));
        PlayerCarLook.ApplySaved(car, car.AppliedDefinition);
        Assert.Equal(stock, Snapshot(car));
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    [InlineData(-1e9f)]
    [InlineData(0)]
    public void A_look_with_wild_numbers_and_unknown_ids_gives_a_sound_car(float wild)
    {
        var car = Dressed("Citizen");
        ApplyAll(car, Stock(car) with
        {
            Stance = new() { BodyDrop = wild, WheelScale = wild, WheelWidth = wild, FrontCamber = wild, RearOffset = wild },
            Tires = new() { CompoundId = "?", WidthScale = wild, AspectRatioPercent = wild },
            Wear = new() { Left = new() { Rust = wild, Dirt = 1 }, PatternSeed = wild },
            Hangers = new(HangerSlotCustomization.FromIds("hanger_cat", "?", "?", new(wild)),
                HangerSlotCustomization.FromIds("?", "", "", default)),
            LightWeave = new(new("?", ""), new("chevron", "?")),
            LicensePlate = new("<size=900>far too long", false, new(new(wild), wild, wild), default),
        });
        GameLoop.Advance();

        Assert.All(car.Node.Tree(), node => Assert.True(node.Position.IsFinite() && node.Scale.IsFinite(), node.Path));
        Assert.True(PaintOf(car).Properties.GetVector("_RustBySide").X is >= 0 and <= 1);
        Assert.Equal("SIZE900", FrontPlate(car).lettering.Node.Get<Engine.UI.Text>().Value);
    }

    [Theory]
    [InlineData(0.75f, 0)]
    [InlineData(0.95f, 1)]
    [InlineData(1.25f, 1)]
    public void In_any_stance_the_tyres_stand_on_the_road_and_the_body_clears_it(float wheelScale, float drop)
    {
        var car = Dressed("GT4R");
        ApplyStance(car, StanceSettings.Default with { WheelScale = wheelScale, BodyDrop = drop });
        Assert.All(car.Wheels, wheel => Assert.Equal(0, WheelController.MeasureArtBottom(wheel.Anchor, Vector3.Up, true), 0.001f));
        Assert.True(FindWearBody(car.Node).WorldBounds.Min.Y > 0);
    }

    [Theory]
    [InlineData("TR86")]
    [InlineData("RTI")]
    public void A_raked_car_keeps_its_nose_off_the_road(string id)
    {
        var car = Dressed(id);
        ApplyStance(car, StanceSettings.Default with { FrontBodyDrop = 1, FrontWheelScale = 0.75f, RearWheelScale = 1.25f });
        var shell = car.Node.FindDescendant("Shell").Get<MeshRenderer>();
        Assert.InRange(shell.Mesh.ReadPositions().Min(vertex => shell.Node.PointToWorld(vertex).Y), 0, 0.05f);
    }

    [Fact]
    public void A_lower_nose_pitches_the_body_and_camber_leans_the_tops_of_the_wheels_inwards()
    {
        var car = Dressed("Lissa");
        ApplyStance(car, StanceSettings.Default with { FrontBodyDrop = 0.04f, RearBodyDrop = 0.02f, RearCamber = -5 });
        Node body = car.Node.Get<CarVisuals>().BodyTransform;
        float DropOver(WheelController wheel) => -body.PointToWorld(Vector3.Forward * wheel.Anchor.Position.Z).Y;
        Assert.Equal(0.02f, DropOver(car.FrontLeftWheel) - DropOver(car.RearLeftWheel), 0.001f);
        Assert.True(car.RearRightWheel.Anchor.Up.X < 0 && car.RearLeftWheel.Anchor.Up.X > 0);
    }

    [Fact]
    public void A_repaint_takes_the_livery_with_it()
    {
        var car = Dressed("RTI");
        Assert.Equal(0, PaintOf(car).Properties.GetFloat("_Repainted"));
        ApplyAll(car, Everything(car));
        Assert.Equal(255, PaintOf(car).Properties.GetFloat("_Repainted"));
    }

    [Fact]
    public void What_was_made_for_a_car_goes_with_it_but_not_from_its_clone()
    {
        var car = Dressed("Citizen");
        ApplyAll(car, Everything(car));
        Asset[] Made(CarController_V2 of) => [PaintOf(of), of.RearLeftWheel.Anchor.Find("Tire").Get<MeshRenderer>().Mesh];
        var (made, clone) = (Made(car), car.Node.Clone().Get<CarController_V2>());
        Vector3 stance = car.FrontLeftWheel.Anchor.LocalPosition;
        ApplyAll(clone, Everything(car));
        Assert.True(stance.Approximately(clone.FrontLeftWheel.Anchor.LocalPosition));
        Assert.Single(clone.Node.FindAllInChildren<HangerVisual>());

        car.Node.DestroyNow();
        GameLoop.Advance();
        Assert.All(made, asset => Assert.False(asset.IsAlive()));
        Assert.All(Made(clone), asset => Assert.True(asset.IsAlive()));
    }

    [Fact]
    public void Every_car_has_bumpers_a_wear_mask_and_tail_lamps_that_take_every_animation()
    {
        foreach (var definition in ContentRegistry.Cars.Where(car => car.HasTemplate))
        {
            var car = Dressed(definition.Id);
            Assert.True(car.Node.Get<CarHangerMounts>().EnsureDerived(), definition.Id);
            Assert.NotNull(GetWearMask(definition.Id));
            Assert.Equal(car.Node.FindDescendant(SpoilerVisualApplicator.StockName) != null, definition.StockSpoiler != null);
            foreach (var animation in LightWeaveLibrary.Shared.Animations)
            {
                string report =
                    LightWeaveController.Apply(car.Node.Get<CarLightController>(), animation.ContentId, "", LightWeaveTargets.Rear);
                Assert.True(report.Contains(" K="), report);
            }
        }
    }

    [Fact]
    public void A_touch_places_a_hanger_or_the_plate_only_on_the_face_of_the_bumper()
    {
        var car = Dressed("Lissa");
        var mounts = car.Node.Get<CarHangerMounts>();
        mounts.EnsureDerived();
        mounts.TryGetWorldPoint(HangerMountPosition.Front, new Vector3(0.2f, -0.1f, 0), out Vector3 touch);
        CarHangerMounts.Refusal Hang(Vector3 point, Vector3 normal, bool onPaint = true)
        {
            mounts.TryPlace(HangerMountPosition.Front, point, normal, onPaint, out _, out var refusal);
            return refusal;
        }

        Assert.Equal(CarHangerMounts.Refusal.None, Hang(touch, Vector3.Forward));
        Assert.Equal(CarHangerMounts.Refusal.NotPaint, Hang(touch, Vector3.Forward, onPaint: false));
        Assert.Equal(CarHangerMounts.Refusal.OnTop, Hang(touch, new(0, 0.7f, 0.7f)));
        Assert.Equal(CarHangerMounts.Refusal.WrongFacing, Hang(touch, new(0.95f, 0, 0.3f)));
        Assert.Equal(CarHangerMounts.Refusal.OffBumper, Hang(touch + Vector3.Up, Vector3.Forward));
        Assert.Equal(CarHangerMounts.Refusal.Hidden, Hang(touch + Vector3.Back * 0.25f, Vector3.Forward));
        mounts.ShowZone(HangerMountPosition.Front, visible: true);
        Assert.True(car.Node.FindDescendant(CarHangerMounts.ZoneName).Get<MeshRenderer>().Enabled);

        Assert.True(LicensePlatePlacement.TryPlace(FrontPlate(car), mounts, touch, Turn.AboutUp(50).Forward, out var pose, out _));
        FrontPlate(car).ApplyPose(pose);
        Assert.Equal(LicensePlatePose.MaxTurn, pose.Yaw);
        Assert.InRange(Vector3.Distance(touch, FrontPlate(car).Node.Position), 0.004f, 0.07f);
    }

    [Fact]
    public void A_hanger_swings_back_in_the_wind_and_rests_after_a_jump()
    {
        Node hook = new("Hook"), hanger = new("Hanger", hook);
        hanger.Add<ProceduralHangerSwing>();
        for (int i = 0; i < 60; i++)
        {
            hook.Position += Vector3.Forward * 0.5f;
            GameLoop.Advance(1 / 60f);
        }
        Assert.InRange(hanger.PointToWorld(Vector3.Down).Z - hook.Position.Z, -0.2f, -0.05f);
        hook.Position += Vector3.Forward * 5;
        GameLoop.Advance(1 / 60f);
        Assert.Equal(Quaternion.Identity, hanger.LocalRotation);
    }

    [Fact]
    public void A_light_animation_runs_until_it_is_frozen_and_gives_way_to_the_blinker()
    {
        var lights = Dressed("Lissa").Node.Get<CarLightController>();
        LightWeaveController.Apply(lights, "chevron", "", LightWeaveTargets.Rear);
        Assert.EndsWith(": unchanged", LightWeaveController.Apply(lights, "chevron", "", LightWeaveTargets.Rear));
        var weave = lights.Node.Get<LightWeaveController>();
        var lens = lights.Node.FindAllInChildren<CarLightPart>().First(part => weave.Owns(lights.Profile.FindIsland(part.IslandId)))
            .AssemblyRenderer.SlotBlock(0);
        Vector4 FrameAfter(float seconds)
        {
            GameLoop.Advance(seconds);
            return lens.GetVector("_LWFrame");
        }

        Assert.NotEqual(FrameAfter(0.1f), FrameAfter(0.1f));
        weave.FreezeAtPreview();
        Assert.Equal(FrameAfter(0.1f), FrameAfter(0.1f));
        lights.SetBlinkers(1);
        lights.SetReverse(true);
        Assert.Equal(0, lens.GetVector("_LWColor").W);
    }

    [Fact]
    public void Every_light_animation_fits_the_lamps_of_every_car()
    {
        foreach (var definition in ContentRegistry.Cars)
        {
            var lights = Dressed(definition.Id).Node.Get<CarLightController>();
            foreach (var animation in LightWeaveLibrary.Shared.Animations)
                Assert.DoesNotContain("stock", LightWeaveController.Apply(lights, animation.ContentId, "", LightWeaveTargets.Both));
        }
    }

    [Theory]
    [InlineData(int.MaxValue, 4, 4, 0, -4, 4)]
    [InlineData(2, 2, 10, 3, -10, 10)]
    public void An_animation_is_fitted_as_large_as_it_may_be(int maxScale, int scale, int x, int y, int left, int right)
    {
        var block = new LightWeaveBitAnimation { width = 6, height = 3, packedKeyframes = [255, 255, 255], timeline = [0], motionX = [0] };
        var lens = new LightWeaveSurface
        {
            version = 1, columns = 32, rows = 12, viewCentre = new(16, 6), usableCells = [.. Enumerable.Repeat(byte.MaxValue, 48)],
        };
        Assert.Equal(new LightWeaveFit(scale, x, y, left, right), LightWeaveFitter.Fit(block, lens, maxScale, false, false));
    }

    [Theory]
    [InlineData(0.31f, 0.018f)]
    [InlineData(0.5f, 0.04f)]
    [InlineData(0.1f, 0)]
    public void A_tip_is_seated_under_the_edge_of_the_bumper_within_limits(float edge, float lift)
    {
        var mount = new Node("Car").Add<ExhaustMount>();
        mount.LocalPosition = new Vector3(0, 0.24f, -2);
        mount.SetRearProfile([.. Enumerable.Repeat(-2.1f, 35)], [.. Enumerable.Repeat(edge, 35)]);
        var tips = new ExhaustTipSet { tips = [new() { localDirection = Vector3.Back, radius = 0.04f }] };
        Assert.True(new Vector3(0, lift, -0.135f).Approximately(ExhaustSeat.Offset(mount, tips, 0, null)));
    }

    [Fact]
    public void A_car_without_an_anchor_gets_one_behind_its_axle_that_follows_the_drop()
    {
        var mount = CarRig.SpawnBare().Node.Add<ExhaustMount>();
        Vector3 rest = mount.ResolveAnchor().Position;
        mount.SetVisualDrop(0.05f, lowered: null);
        Assert.Equal(-2.12f, rest.Z, 0.001f);
        Assert.Equal(rest.Y - 0.05f, mount.ResolveAnchor().Position.Y, 0.001f);
    }

    static Material PaintOf(CarController_V2 car) => FindWearBody(car.Node).Material;

    /// <summary>Everything that is drawn, with its pose and material.</summary>
    static string[] Snapshot(CarController_V2 car) =>
    [
        .. car.Node.FindAllInChildren<MeshRenderer>(Search.ActiveOnly).Where(art => art.Enabled).Select(art =>
            $"{art.Node.Path} {art.Node.Position:F4} {art.Node.Scale:F3} {art.Node.Up:F3} {art.Material?.Name} "
            + $"{art.Material?.IsKeywordOn("_VEHICLE_WEAR_ON")} {art.Node.Get<Engine.UI.Text>()?.Value}"),
    ];

    static CarController_V2 Dressed(string id)
    {
        var definition = Assets.Load<CarDefinition>("Cars/" + id);
        var car = definition.Model.Instantiate<CarController_V2>();
        car.ApplyDefinition(definition);
        PlayerCarLook.ApplySaved(car, definition);
        return car;
    }
}
