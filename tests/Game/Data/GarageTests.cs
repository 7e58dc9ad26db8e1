/*
 * Checks how a car's look is stored in the garage, read back and repaired: paint, wheels, stance,
 * exhaust, spoiler, stickers, plate and rust. Most tests write through the store and compare what
 * it returns with the car's stock parts or with the look that went in. CarLoadoutKey decides which
 * entry a car definition leads to, so the owned cars, the active instance and the selected car set
 * up in a test change what the same call reads. GameLoop.Reset plays the part of a restart.
 */
using Vantor.Story;
using Garage = Vantor.Data.GarageCustomizationStore;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Tests.Data;

public sealed class GarageTests : SceneTest
{
    static CarDefinition Car => ContentRegistry.GetCarById("Citizen");

    [Fact]
    public void AnUntouchedCarWearsItsOwnPartsAndReadingWritesNothing()
    {
        var rim = Car.StockWheel;
        var stock = new CarVisualCustomization(
            Car.StockPaint, Car.StockPaintColor, StanceSettings.Default, rim.DefaultRimFinish, rim.DefaultRimColor);
        Assert.Equal(stock, Garage.GetVisualCustomization(Car));
        // Without a car there is no stock to ask, so the catalogues' defaults are returned.
        Assert.Equal(
            new(PaintPresetCatalog.Default, PaintColorCatalog.Default, StanceSettings.Default), Garage.GetVisualCustomization(null));
        // Comes after both reads, to show that reading created no entry.
        Assert.Empty(Garage.Load().cars);
    }

    [Fact]
    public void AWholeLookSurvivesTheGarageAndARestart()
    {
        var driver = Definitions.Fill(new BotDriverDefinition(), """
            { "preferredCar": "Cars/Citizen", "paintPresetId": "colorshift", "paintColorId": "racing-red", "paintShiftColorId": "pc-14-5",
              "wheel": "Wheels/wheel_forged_y", "rimFinishId": "matte", "rimColorId": "pc-6-5", "underglowPresetId": "pulse",
              "stance": { "FrontCamber": -4, "RearOffset": 0.05, "RearBodyDrop": 0.02, "FrontWheelScale": 1.1 },
              "tires": { "CompoundId": "DSPEC", "FrontWidthScale": 0.8, "RearAspectRatioPercent": 44 },
              "vehicleWear": { "Left": { "Rust": 0.4 }, "PatternSeed": 3 },
              "panelPaint": [ { "element": "Hood", "finishId": "carbon", "colorId": "pc-1-9" },
                              { "element": "Roof", "followsBody": true } ],
              "extras": { "rimLipColorId": "pc-0-0", "rimLipFinishId": "chrome",
                          "rearLightAnimationId": "spark", "rearLightColorId": "red",
                          "rearHanger": { "ringColorId": "acid-lime", "offset": [0.25, 0, 0] } } }
            """, "driver");
        // Resolved before anything is stored, so it is independent of the store it is compared
        // with. The reset then forces the look to come from what was saved, and the fresh
        // definition below proves the way back from store to driver.
        var look = driver.ResolveVisualCustomization(Car);
        driver.WriteToGarageStore();
        GameLoop.Reset();
        Assert.Equal(look, Garage.GetVisualCustomization(Car));

        var copy = new BotDriverDefinition();
        copy.ReadFromGarageStore(Car);
        Assert.Equal(look, copy.ResolveVisualCustomization(Car));
        Assert.Equal("wheel_forged_y", copy.Wheel.Id);
    }

    [Fact]
    public void TwoCarsOfOneModelKeepTheirOwnLooks()
    {
        OwnedCarData first = new() { instanceId = "1", carId = "Citizen" }, second = new() { instanceId = "2", carId = "Citizen" };
        StorySave.Data.ownedCars.AddRange(first, second);
        Garage.SetPaintColor(Car, "pc-9-5");
        // The second car starts with a copy of the first one's look; from then on a change to
        // either must not reach the other.
        CarLoadoutKey.CopyLoadout(first, second);
        using (CarLoadoutKey.Use(second))
        {
            Assert.Equal("pc-9-5", Garage.GetPaintColor(Car).Id);
            Garage.SetPaintColor(Car, "pc-3-3");
            // A store scope outranks the car in use: its prefix goes before the model's id, and
            // the instance is left out.
            using (new StoreScope("bot::")) Assert.Equal("bot::Citizen", CarLoadoutKey.For(Car));
        }
        Assert.Equal("pc-9-5", Garage.GetPaintColor(Car).Id);

        StorySave.Data.activeCarInstanceId = "2";
        Assert.Equal("pc-3-3", Garage.GetPaintColor(Car).Id);
        // The new save names an active instance but owns no cars, so the key falls back to the
        // plain model id.
        SaveCoordinator.Current.ReplaceRoot(new() { story = { activeCarInstanceId = "2" } }, SaveReason.Debug, newLineage: false, out _);
        Assert.Equal("Citizen", CarLoadoutKey.For(Car));
    }

    /// <summary>
    /// The key turns on which car is selected. With the TR86 selected, the Citizen gets its model
    /// key although one is owned; once selected, it gets "#2", the owned instance. A race in a
    /// loaner goes back to the model key, which keeps the player's own car out of it.
    /// </summary>
    [Fact]
    public void AnotherCarIsRacedAsItStandsInTheGarage()
    {
        StorySave.Data.ownedCars.AddRange(new() { instanceId = "1", carId = "TR86" }, new() { instanceId = "2", carId = "Citizen" });
        (StorySave.Data.activeCarInstanceId, SelectionState.SelectedCar) = ("1", ContentRegistry.GetCarById("TR86"));
        Assert.Equal("Citizen", CarLoadoutKey.For(Car));
        SelectionState.SelectedCar = Car;
        Assert.Equal("#2", CarLoadoutKey.For(Car));
        StoryRaceContext.Begin(new() { LoanerCar = Car });
        Assert.Equal("Citizen", CarLoadoutKey.For(Car));
    }

    [Fact]
    public void AnOlderSaveKeepsItsMufflerAndItsEvenStance()
    {
        // Here the exhaust slot holds the name of a muffler variant, and wheel scale and body drop
        // are single values with no front or rear. The name must not be taken for an exhaust, and
        // picking a real exhaust must not lose the muffler. The single values have to apply to the
        // rear as well, giving an even stance.
        Garage.SetOptionIdForKey("Citizen", "exhaust", "SportCatBack");
        Garage.SetFloatSlotValue(Car, "wheel_scale", 1.1f);
        Garage.SetFloatSlotValue(Car, "body_drop", 0.03f);
        Assert.Same(Car.StockExhaust, Garage.GetSelectedExhaust(Car));
        Garage.SetSelectedExhaust(Car, ContentRegistry.Exhausts[^1]);
        Assert.Equal(
            (MufflerVariant.SportCatBack, ContentRegistry.Exhausts[^1]), (Garage.GetSelectedMuffler(Car), Garage.GetSelectedExhaust(Car)));
        Assert.True(Garage.GetStanceSettings(Car) is { IsEven: true, RearWheelScale: 1.1f, RearBodyDrop: 0.03f });
    }

    /// <summary>
    /// Three kinds of damage: text that isn't JSON, JSON with the wrong types, and a vector with
    /// NaN in it. Each text goes into each slot, so a parser also meets damage meant for another
    /// format.
    /// </summary>
    [Theory]
    [InlineData("{ not json")]
    [InlineData("""{"items":7,"Left":[]}""")]
    [InlineData("NaN,0,0")]
    public void DamagedSlotsReadAsStock(string text)
    {
        var stock = Garage.GetVisualCustomization(Car);
        foreach (string slot in new[] { "decals", "vehicle_wear", "wheels", "front_plate_pose", "rear_hanger_offset", "exhaust_finish" })
            Garage.SetOptionIdForKey("Citizen", slot, text);
        Assert.Equal(stock, Garage.GetVisualCustomization(Car));
        Assert.Empty(Garage.GetDecals(Car));
    }

    [Fact]
    public void ASpoilerGoesOnlyWhereItFitsAndTakingItOffDiffersFromNeverChoosing()
    {
        // The body carries "Plank_Low" and "HoopX". The first counts as a place for Plank, but the
        // second does not count for Hoop, so a shared beginning is not enough.
        WriteContent("Test/Body.xml", """<Node><Node name="SpoilerPoint"><Node name="Plank_Low"/><Node name="HoopX"/></Node></Node>""");
        foreach (string name in new[] { "Plank", "Hoop" })
        {
            WriteContent($"Test/{name}.xml", "<Node/>");
            WriteContent($"Spoilers/{name}.json", $$"""{ "template": "Test/{{name}}" }""");
        }
        var (plank, hoop) = (ContentRegistry.GetSpoilerById("Plank"), ContentRegistry.GetSpoilerById("Hoop"));
        var car = new CarDefinition { Name = "Test", templatePath = "Test/Body", stockSpoiler = new() };
        Assert.Equal([plank], ContentRegistry.SpoilersFor(car));

        Garage.SetSelectedSpoiler(car, plank);
        // Refused, as Hoop doesn't fit: Plank stays chosen.
        Garage.SetSelectedSpoiler(car, hoop);
        Assert.Same(plank, Garage.GetSelectedSpoiler(car));
        // Null here is a choice, no spoiler at all. Clearing the stored id further down removes
        // the choice itself, and the stock spoiler returns.
        Garage.SetSelectedSpoiler(car, null);
        Assert.Null(Garage.GetSelectedSpoiler(car));
        Garage.SetSpoilerIdForKey("Test", null);
        Assert.Same(car.StockSpoiler, Garage.GetSelectedSpoiler(car));
    }

    /// <summary>
    /// A sticker with a direction is stored by that direction, scaled to length 1, so (0, 0, 2)
    /// becomes z = 1; its triangle index is left out and reads back as 0. Null entries are dropped.
    /// A single sticker without a direction changes this for the whole list, and the index 5
    /// survives.
    /// </summary>
    [Fact]
    public void StickersAreStoredPortablyUnlessOneHasNoDirection()
    {
        DecalPlacement portable = new() { AnchorDirection = new(0, 0, 2), StickerId = "a", TriangleIndex = 5 };
        string text = Garage.SerializeDecals([portable, null]);
        const string Stored = """
            {"schemaVersion":2,"items":[{"anchorDirection":{"x":0,"y":0,"z":1},"rotationDegrees":0,"flipHorizontal":false,
            "sizeFraction":0,"stickerId":"a","text":null,"tint":{"r":1,"g":1,"b":1,"a":1},"finish":null}]}
            """;
        Assert.Equal(Stored.ReplaceLineEndings(""), text);
        Assert.True(Garage.DeserializeDecals(text) is [{ StickerId: "a", TriangleIndex: 0, AnchorDirection.Z: 1 }]);
        Assert.True(Garage.DeserializeDecals(Garage.SerializeDecals([portable, new()])) is [{ TriangleIndex: 5 }, { Width: 0.3f }]);
    }

    /// <summary>
    /// Ids from other naming schemes are mapped to palette ids, and an unknown one ends at
    /// "pc-0-0". The same id has different values in gloss and matte, so the finish must be known
    /// first.
    /// </summary>
    [Theory]
    [InlineData("gloss", "pc-2-5", "pc-2-5", "Vivid Red", 0.91f, 0.1092f)]
    [InlineData("matte", "pc-2-5", "pc-2-5", "Vivid Red", 0.828f, 0.4272f)]
    [InlineData("gloss", "racing-red", "pc-2-5", "Vivid Red", 0.91f, 0.1092f)]
    [InlineData("gloss", "px-0-1", "pc-0-4", "Grey 80", 0.7958f, 0.7958f)]
    [InlineData("gloss", "unheard of", "pc-0-0", "Pure White", 1, 1)]
    public void AColourResolvesInThePaletteOfItsFinish(string finish, string asked, string id, string name, float red, float green)
    {
        var color = PaintColorCatalog.Resolve(finish, asked);
        Assert.Equal((id, name), (color.Id, color.DisplayName));
        // Red and green are compared together as one distance; blue is not checked.
        Assert.Equal(0, Vector2.Distance(new(red, green), new(color.Color.R, color.Color.G)), 0.0002f);
    }

    /// <summary>
    /// Seven characters fit with the kana shown and eight with it hidden. Letters are raised to
    /// capitals and the angle brackets dropped.
    /// </summary>
    [Theory]
    [InlineData("ab·cd", false, "AB・CD")]
    [InlineData("<b>123456789", false, "B123456")]
    [InlineData("123456789", true, "12345678")]
    [InlineData(" 123456 é8", true, "123456")]
    public void APlateTakesOnlyWhatFitsOnOne(string typed, bool hideKana, string shown)
    {
        Garage.SetLicensePlateKana(Car, hideKana);
        Garage.SetLicensePlateText(Car, typed);
        // The offset (3, 4, 0) has length 5 and is shortened to 4, giving (2.4, 3.2, 0). The angle
        // of 45 is held at 40, and NaN becomes 0.
        Garage.SetFrontPlatePose(Car, new(new Vector3(3, 4, 0), 45, float.NaN));
        Assert.Equal((shown, "2.4,3.2,0,40,0"), (Garage.GetLicensePlate(Car).Text, Garage.GetLicensePlate(Car).FrontPose.Format()));
    }

    /// <summary>
    /// The first row fits growth at the rate of the scratches: 0.1 + 0.5 * 0.8 = 0.5. In the second
    /// the scratches' 0.8 is the ceiling, and in the third rust already above it stays at 0.9 and
    /// isn't reduced.
    /// </summary>
    [Theory]
    [InlineData(0.5, 0.8f, 0.1f, 0.5f)]
    [InlineData(3, 0.8f, 0.1f, 0.8f)]
    [InlineData(1, 0.6f, 0.9f, 0.9f)]
    public void RustGrowsOnlyAsFarAsTheScratches(double weeks, float scratches, float before, float after)
    {
        var wear = VehicleRust.Grow(VehicleWearSettings.Uniform(0, scratches, before, 0), weeks * VehicleRust.SecondsToFullRust);
        Assert.Equal(after, wear.Average(VehicleWearKind.Rust), 0.0001f);
    }
}
