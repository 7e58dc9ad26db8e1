/*
 * Exercises the inventories of rims, tyres, bolt-ons, hangers, stickers, gauge faces and kits,
 * mostly against the loadout store that holds what each car wears. An inventory call changes an
 * owned item, and the tests then read the store by the car's key to see that both agree. Purchases
 * are checked through the cash left, often with a purse that is exactly enough. Paint locks, the
 * tune-up offer and detailing are tested here as well.
 */
using static Vantor.Data.GarageCustomizationStore;
using static Vantor.Data.HangerMountPosition;

namespace Vantor.Tests.Economy;

public class InventoryTests : EconomyTest
{
    const ItemAcquisitionSource Reward = ItemAcquisitionSource.Reward;

    [Fact]
    public void RimsTakeTheirPaintAndTyresFromCarToCar()
    {
        var (first, second) = (StartCareer(cash: 50_000), AddCar());
        var (dish, mesh) = (GrantRims(), GrantRims("wheel_cross_mesh"));
        // Grant returns null for a wheel that can't become an item, so callers have to allow for
        // it.
        Assert.Null(GrantRims("wheel_cheap"));
        Assert.True(RimInventory.Fit(dish, first) && RimInventory.Fit(mesh, second));
        Assert.True(RimInventory.Repaint(dish, "candy", "pc-2-5"));
        // Repeating the same paint changes nothing and reports false.
        Assert.False(RimInventory.Repaint(dish, "candy", "pc-2-5"));
        // The id is matched without regard to case and stored in lower case, as the later check
        // reads it.
        Assert.True(TireInventory.Fit(dish, "APEXRS"));
        // A width out of range is accepted but stored at the limit, so 9 reads back as
        // MaxWidthScale.
        Assert.True(TireInventory.SetFitment(dish, TireInventory.SettingsOn(dish) with { RearWidthScale = 9 }));

        // Paint and tyres belong to the rim item, so they turn up under the other car's key after
        // the swap.
        Assert.True(RimInventory.Swap(dish, second));
        Assert.Equal(("wheel_cross_mesh", "wheel_deep_five"), (GetWheelIdForKey(KeyOf(first)), GetWheelIdForKey(KeyOf(second))));
        Assert.Equal(("candy", "chrome"), (GetRimFinishIdForKey(KeyOf(second)), GetRimLipFinishIdForKey(KeyOf(second))));
        Assert.True(GetTireSettingsForKey(KeyOf(second)) is { CompoundId: "apexrs", RearWidthScale: TireTuning.MaxWidthScale });

        // Fitting rims that sit on another car takes them off it. The second car falls back to
        // stock, and the mesh set that was on the first becomes a spare.
        Assert.True(RimInventory.Fit(dish, first));
        Assert.True(!mesh.IsFitted && RimInventory.IsOnStock(second));
        Assert.False(RimInventory.RemoveFrom(second));
        Assert.Equal(TireSettings.Default.CompoundId, GetTireSettingsForKey(KeyOf(second))?.CompoundId);

        int cash = Story.cash;
        // A compound once bought for this set of rims can be refitted free, even after a return to
        // the default one.
        Assert.True(TireInventory.Fit(dish, TireSettings.Default.CompoundId) && TireInventory.Fit(dish, "apexrs"));
        Assert.Equal(cash, Story.cash);
    }

    [Fact]
    public void PartsThatACarCameWithBecomeItemsOnce()
    {
        var car = StartCareer();
        // The parts are written straight to the store, with no items behind them; the inventories
        // turn them into owned items when asked.
        SetWheelIdForKey(KeyOf(car), "wheel_forged_y");
        SetRimAppearanceForKey(KeyOf(car), "matte", "pc-0-9");
        SetExhaustIdForKey(KeyOf(car), "exhaust_megaphone");
        // A factory exhaust must not become an item, or the Assert.Single on bolt-ons below would
        // find two.
        SetExhaustIdForKey(KeyOf(AddCar()), BoltOnInventory.StockExhaust(ContentRegistry.GetCarById("Akira")).Id);

        // The second pass shows that asking again doesn't create the same items twice.
        for (int twice = 0; twice < 2; twice++)
        {
            Assert.Equal("matte", RimInventory.FinishOf(Assert.Single(RimInventory.Owned)).Id);
            Assert.Same(car, BoltOnInventory.HolderOf(Assert.Single(BoltOnInventory.Owned)));
        }
        var twin = CarInventory.Duplicate(car);
        // The twin's rims are an item of their own, so painting them leaves the first car's set
        // matte.
        RimInventory.Repaint(RimInventory.FittedItem(twin), "chrome", "pc-0-0");
        Assert.Equal("matte", RimInventory.FinishOf(RimInventory.FittedItem(car)).Id);

        BoltOnInventory.Grant(ItemKind.Exhaust, "exhaust_megaphone", Reward);
        // The three are the one on this car, the twin's copy and the spare just granted. Removing
        // the twin later frees its copy, which makes two free.
        Assert.Equal(new(Total: 3, Free: 1, OnOtherCars: 1), BoltOnInventory.Count(ItemKind.Exhaust, "exhaust_megaphone", car));
        Assert.True(CarInventory.RemoveCar(twin.instanceId));
        Assert.Equal(2, BoltOnInventory.Count(ItemKind.Exhaust, "exhaust_megaphone", car).Free);
    }

    [Fact]
    public void ARecordKeptAcrossARollbackStillMeansTheRealThing()
    {
        var (car, rims) = (StartCareer(cash: 50_000), GrantRims());
        var spare = AddCar();
        // The negation turns a successful SetCash into false, which rolls the transaction back.
        // The car and rim records fetched earlier are then used again, so the inventories must
        // still find the saved entries they stand for.
        SaveCoordinator.Transact(SaveReason.Debug, () => !SetCash(1));

        Assert.True(RimInventory.Fit(rims, car) && TireInventory.Fit(rims, "apexrs"));
        Assert.True(TireInventory.HasCustomTires(RimInventory.FittedItem(car)));
        Assert.True(CarSale.Sell(spare, stripped: false) > 0);
        Assert.Single(CarInventory.OwnedCars);
    }

    [Fact]
    public void AWingComesOffToTheFactoryOneOrToNone()
    {
        var car = StartCareer();
        var wing = BoltOnInventory.Grant(ItemKind.Spoiler, ContentRegistry.SpoilersFor(TuneUpOffer.Car)[0].Id, Reward);
        Assert.True(BoltOnInventory.Fit(wing, car));
        Assert.Equal(wing.definitionId, GetSpoilerIdForKey(KeyOf(car)));
        Assert.True(BoltOnInventory.RemoveFrom(car, ItemKind.Spoiler));
        // No entry means the factory wing, while choosing no wing is stored as a value of its own.
        // Code that merges the two would put the factory wing back.
        Assert.Null(GetSpoilerIdForKey(KeyOf(car)));
        BoltOnInventory.SetNoSpoiler(car);
        Assert.Equal("", GetSpoilerIdForKey(KeyOf(car)));
    }

    [Fact]
    public void HangersAndSteeringWheelsSellAtTheStoresPriceAndChangePlaces()
    {
        WriteContent("Hangers/Heart.json", """{ "$type": "HangerDefinition" }""");
        WriteContent("Hangers/Star.json", """{ "$type": "HangerDefinition", "requiredLevel": 9 }""");
        WriteContent("SteeringWheels/Suede.json", """{ "$type": "SteeringWheelDefinition" }""");
        var (heart, star) = (ContentRegistry.GetHangerById("Heart"), ContentRegistry.GetHangerById("Star"));
        var suede = ContentRegistry.GetSteeringWheelById("Suede");
        int heartPrice = RetailStoreCatalog.CurrentSilverPrice(RetailDepartment.Hangers, heart.Id);
        int starPrice = RetailStoreCatalog.CurrentSilverPrice(RetailDepartment.Hangers, star.Id);
        int suedePrice = RetailStoreCatalog.CurrentSilverPrice(RetailDepartment.Steering, suede.Id);
        var (first, second) = (StartCareer(cash: heartPrice + starPrice + suedePrice), AddCar());
        // Both purchases have to be refused for the result to be null. The first offers a price
        // one Silver below the current one, the second wants a hanger locked until level 9; money
        // isn't the reason, as the purse covers all three goods.
        Assert.Null(HangerInventory.Buy(heart, heartPrice - 1) ?? HangerInventory.Buy(star, starPrice));

        var (a, b) = (HangerInventory.Buy(heart, heartPrice), HangerInventory.Grant(star, Reward));
        // Owning a Star from a reward opens the purchase that the level lock refused above.
        Assert.NotNull(HangerInventory.Buy(star, starPrice));
        Assert.True(SteeringWheelInventory.Fit(SteeringWheelInventory.Buy(suede, suedePrice), second));
        Assert.Equal((0, "Suede"), (Story.cash, GetSteeringWheelIdForKey(KeyOf(second))));

        // The second Fit moves the hanger from the rear to the front of the same car and leaves
        // the rear mount empty.
        Assert.True(HangerInventory.Fit(a, first, Rear) && HangerInventory.Fit(a, first, Front) && HangerInventory.Fit(b, second, Rear));
        // Both calls have nothing to do: the hanger already hangs at the front, and the rear is
        // empty.
        Assert.False(HangerInventory.Fit(a, first, Front) || HangerInventory.RemoveFrom(first, Rear));
        Assert.True(HangerInventory.SetColor(first, Front, HangerColorChannel.Ring, HangerColorCatalog.All[3].Id));
        // The swap crosses cars and mounts at once, from the first car's front to the second's
        // rear, and the ring colour travels with the hanger.
        Assert.True(HangerInventory.Swap(a, second, Rear));
        Assert.Equal(("Star", "Heart"), (GetHangerIdForKey(KeyOf(first), Front), GetHangerIdForKey(KeyOf(second), Rear)));
        Assert.Equal(HangerColorCatalog.All[3].Id, GetHangerColorIdForKey(KeyOf(second), Rear, HangerColorChannel.Ring));
    }

    [Fact]
    public void StickersAreUsedUpByFinishAndOnlyLimitedOnesComeBack()
    {
        foreach (var availability in new[] { StickerAvailability.Retail, StickerAvailability.Limited, StickerAvailability.Free })
            WriteContent($"Stickers/{availability}.json",
                $$"""{ "$type": "StickerDefinition", "availability": "{{availability}}", "category": "Test", "price": 600 }""");
        StartCareer(cash: 700);
        var retail = ContentRegistry.GetStickerById("Retail");
        // 700 Silver pays for the plain sticker at 600, but the chrome one is refused.
        Assert.Null(StickerInventory.Buy(retail, "chrome"));
        Assert.NotNull(StickerInventory.Buy(retail, finishId: null));
        StickerInventory.Grant(retail, "chrome", Reward);

        // A free sticker can be used without owning a copy, whereas the retail one uses up the
        // single chrome copy.
        Assert.True(StickerInventory.TryConsume("Retail", "chrome") && StickerInventory.TryConsume("Free", "chrome"));
        Assert.False(StickerInventory.TryConsume("Retail", "chrome"));
        // Copies are counted by finish. The one bought with a null finish is held as vinyl and
        // can't stand in for chrome.
        Assert.Equal(["vinyl"], StickerInventory.OwnedFinishes("Retail"));
        IEnumerable<string> Known() => StickerInventory.KnownDefinitions.Where(sticker => sticker.Category == "Test").Select(sticker => sticker.Id);
        // The limited sticker stays unlisted until the player has one, here through the decal
        // placed on the car below.
        Assert.Equal(["Free", "Retail"], Known());

        var car = AddCar();
        DecalPlacement Decal(string id) =>
            new() { StickerId = id, Finish = "engraved", AnchorDirection = Vector3.UnitX, SizeFraction = 0.1f };
        // SetDecals takes only the car's definition, so the scope decides which owned car gets the
        // decals.
        using (CarLoadoutKey.Use(car)) SetDecals(CarInventory.DefinitionOf(car), [Decal("Retail"), Decal("Limited"), Decal("Free")]);
        Assert.True(Known().Count() == 3 && CarSale.QuoteFor(car) is { CommonStickers: 1, LimitedStickers: 1 });
        CarSale.Sell(car, stripped: false);
        // Selling the car returns the limited sticker in the finish it was applied with; the
        // retail one is lost.
        Assert.Equal([1, 0], new[] { "Limited", "Retail" }.Select(id => StickerInventory.AvailableCount(id, "engraved")));
    }

    [Fact]
    public void CouponsCoverTheStickersOfBothSides()
    {
        WriteContent("Stickers/Pair.json", """{ "$type": "StickerDefinition", "availability": "Retail", "category": "Test", "price": 600 }""");
        StartCareer(cash: 600);
        CouponWallet.Grant(CouponCategory.Sticker, 2, "test");
        var sticker = ContentRegistry.GetStickerById("Pair");
        // Coupons come off the total for both copies: 1,200 less a quarter is 900, too much for
        // 600 Silver, while two coupons bring it to exactly 600.
        Assert.Null(StickerInventory.Buy(sticker, finishId: null, coupons: 1, copies: 2));
        Assert.NotNull(StickerInventory.Buy(sticker, finishId: null, coupons: 2, copies: 2));
        Assert.Equal((0, 2), (Story.cash, ItemInventory.All.Count));
    }

    [Fact]
    public void TheGaugesWearTheActiveCarsFace()
    {
        var car = StartCareer(cash: 1000);
        // Lets the gauges ask for the active car's face, so changing cars changes the theme
        // without another Fit.
        GaugeFaceInventory.Hook();
        Assert.Null(GaugeFaceInventory.Buy(GaugeClusterTheme.JdmRed) ?? GaugeFaceInventory.Buy(GaugeClusterTheme.Custom));
        Assert.True(GaugeFaceInventory.Fit(GaugeFaceInventory.Buy(GaugeClusterTheme.IceBlue), car));
        Assert.Equal(GaugeClusterTheme.IceBlue, GaugeClusterSettings.Theme);
        CarInventory.SetActive(AddCar().instanceId);
        Assert.Equal(GaugeClusterTheme.Stock, GaugeClusterSettings.Theme);
        // The resolver is static and would otherwise still answer in later tests.
        GaugeClusterSettings.ActiveThemeResolver = null;
    }

    [Fact]
    public void OldKitsAreUsedFirstAndNoCarGetsTwo()
    {
        StartCareer(cash: 50_000);
        TuningKits.Grant(TuningKit.Stance, Reward);
        ItemInventory.Grant(ItemKind.CamberKit, TuningKits.LegacyRearCamberId, Reward);
        // Uses up the old rear camber item rather than the new kit or any Silver, which leaves the
        // suspension kit as the only item.
        Assert.True(TuningKits.TryBuyAndInstall(TuneUpOffer.Car, TuningKit.Stance));
        // Refused although a kit is still in stock, because this car already has one.
        Assert.False(TuningKits.TryBuyAndInstall(TuneUpOffer.Car, TuningKit.Stance));
        Assert.Equal((50_000, ItemKind.SuspensionKit), (Story.cash, Assert.Single(ItemInventory.All).kind));
    }

    [Theory]
    [InlineData("pc-0-0", 1)]
    [InlineData("pc-1-9", 1)]
    [InlineData("pc-15-5", 1)]
    [InlineData("pc-22-0", 1)]
    [InlineData("pc-0-3", 8)]
    [InlineData("pc-2-4", 3)]
    [InlineData("pc-3-5", 9)]
    [InlineData("pc-21-0", 23)]
    public void ColoursWaitForTheirLevelUnlessLifted(string colorId, int level)
    {
        // Lifting the id under the finish key must leave the colour locked; only the colour key
        // opens it. The authored level stays readable after that.
        ContentLocks.Lift(ContentLocks.PaintFinishKey, colorId);
        Assert.Equal(level, ContentLocks.RequiredLevelForPaintColor(colorId));
        ContentLocks.Lift(ContentLocks.PaintColorKey, colorId);
        Assert.Equal((1, level), (ContentLocks.RequiredLevelForPaintColor(colorId), ContentLocks.AuthoredPaintColor(colorId)));
    }

    [Fact]
    public void TheTuneUpSellsPartsInOrderAndLeavesTheInductionToTheGarage()
    {
        var owned = StartCareer(cash: 100_000);
        var car = TuneUpOffer.Car;
        var maintenance = Assert.Single(TuneUpOffer.NextParts(car));
        var brakes = CarUpgradePlan.For(car).Part(UpgradeSlot.Brakes, 1, InductionPath.Natural);
        // Brakes are refused while maintenance is still due, and maintenance is refused at 400
        // because the offered price has to match its 500.
        Assert.False(TuneUpOffer.TryBuy(car, brakes, 2400, 0) || TuneUpOffer.TryBuy(car, maintenance, 400, 0));
        Assert.True(TuneUpOffer.TryBuy(car, maintenance, 500, 0));
        Assert.False(TuneUpOffer.TryBuy(car, maintenance, 500, 0));

        // The parts are copied first because buying one changes what NextParts returns.
        Assert.All(TuneUpOffer.NextParts(car).ToArray(), part => Assert.True(TuneUpOffer.TryBuy(car, part, 2400, 0)));
        // 500 for maintenance plus five parts at 2,400 makes 12,500.
        Assert.Equal((1, 4, 12_500), (TuneUpOffer.CompletedStage(car), TuneUpOffer.NextParts(car).Count, owned.upgradeSilverSpent));
    }

    [Theory]
    [InlineData(0.02f, 0, 0, 0)]
    [InlineData(0.021f, 0, 0, 100)]
    [InlineData(0, 0.1f, 0, 100)]
    [InlineData(0.5f, 0.15f, 0.05f, 210)]
    public void DetailingCostsWhatTheWearAsks(float dirt, float scratches, float rust, int price)
    {
        StartCareer(cash: 210);
        SetVehicleWear(TuneUpOffer.Car, VehicleWearSettings.Uniform(dirt, scratches, rust, seed: 1));
        Assert.Equal(price > 0, CarCare.TryDetail(TuneUpOffer.Car));
        Assert.Equal((210 - price, true), (Story.cash, CarCare.IsSpotless(TuneUpOffer.Car)));
    }
}
