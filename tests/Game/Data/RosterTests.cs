/*
 * Checks the shipped content against the rules that the game's code relies on, using the real
 * registry and catalogues rather than test files. Most tests walk a whole list and compare each
 * entry with its neighbours, with a computed price or with what its ids resolve to. New content
 * therefore comes under these rules without a change here, except where an exact count or price is
 * written down. Only the ranked bots change state, and that state has to be gone again when the
 * bot is put away.
 */
using Vantor.Story;

namespace Vantor.Tests.Data;

/// <summary>What the authored cars and parts must agree on for shops, rivals and the career to work.</summary>
public sealed class RosterTests : SceneTest
{
    /// <summary>
    /// Loaded straight from the assets, because looking up a truck's id in the registry gives null.
    /// </summary>
    static CarDefinition[] Trucks => Assets.LoadAll<CarDefinition>("Trucks");

    [Fact]
    public void EveryCarIsForSaleAndTheTrucksAreNot()
    {
        // Order matters in this comparison, so the registry's paths are sorted ordinally to match
        // the order of the asset list. A car file that the registry misses fails here.
        Assert.Equal(Assets.PathsIn("Cars", ".json"), ContentRegistry.Cars.Select(car => car.AssetPath).Order(StringComparer.Ordinal));
        Assert.NotEmpty(Trucks);
        Assert.All(Trucks, truck => Assert.Null(ContentRegistry.GetCarById(truck.Id)));
    }

    [Fact]
    public void EveryCarsFiguresFitTogether() => Assert.All([.. ContentRegistry.Cars, .. Trucks], car =>
    {
        // The bands leave gaps between them: 38,000 fits neither Ordinary nor Desirable. A price
        // between two bands therefore fails whichever band the car has.
        var (cheapest, dearest) = car.MarketBand switch
        {
            MarketBand.Ordinary => (25_000, 37_500),
            MarketBand.Desirable => (40_000, 50_000),
            _ => (55_000, 60_000),
        };
        Assert.InRange(car.DealerPrice, cheapest, dearest);
        Assert.Equal(car.GearCount, car.GearRatios.Length);
        // Sorting keeps duplicates, so two equal ratios pass, but a gear shorter than the one
        // before it fails.
        Assert.Equal(car.GearRatios.OrderDescending(), car.GearRatios);
        // Together the two ranges demand idle <= peak torque <= upshift <= redline, with equality
        // allowed.
        Assert.InRange(car.PeakTorqueRpm, car.IdleRpm, car.UpshiftRpm);
        Assert.InRange(car.UpshiftRpm, car.PeakTorqueRpm, car.RedlineRpm);
        // The ids as written are compared with those of the paints they resolve to, so an id that
        // ends up at another paint is caught.
        Assert.Equal((car.stockPaintPresetId, car.stockPaintColorId), (car.StockPaint.Id, car.StockPaintColor.Id));
        Assert.True(car.FactoryWingId == "" || ContentRegistry.GetSpoilerById(car.FactoryWingId) != null);

        // A body that has been modelled must be named by its definition.
        bool modelled = Assets.Locate($"CarModels/{car.Id}.car") != null;
        // The rule holds in both directions: without a model file the template path has to be
        // empty, not a path to something missing.
        Assert.Equal(modelled ? "CarModels/" + car.Id : "", car.TemplatePath);
    });

    [Fact]
    public void TheRosterUsesEveryUpgradeAndNoLadderHasAGap()
    {
        var plans = ContentRegistry.Cars.Select(CarUpgradePlan.For).ToArray();
        // 21 is the size of a full build on each induction path, so a slot and level without a
        // part on just one path makes the count fall short.
        Assert.All(plans, plan => Assert.All(Enum.GetValues<InductionPath>(), path => Assert.Equal(21, plan.FullBuild(path).Count)));

        // Descriptions are searched too, since a part absorbed into a package is named only there,
        // as in "Includes B.".
        string offered = string.Join('\n', plans.SelectMany(plan => plan.AllParts())
            .Select(part => $"{part.DisplayName} {part.Description}"));
        // The count is exact: adding or removing a catalogue part means changing it here.
        Assert.Equal(83, VehicleUpgradeCatalog.All.Count);
        Assert.All(VehicleUpgradeCatalog.All, part => Assert.Contains(part.DisplayName, offered));
    }

    [Fact]
    public void TheShopsHaveEnoughToSell()
    {
        var shelf = ContentRegistry.PurchasableWheels.Where(wheel => wheel.RotatingStockEligible).ToArray();
        // Only wheels that may appear in the rotating stock count towards the twelve, and they
        // must span six categories.
        Assert.True(shelf.Length >= 12 && shelf.DistinctBy(wheel => wheel.Category).Count() >= 6);
        Assert.All(ContentRegistry.AllWheels, wheel => Assert.Equal(wheel.template != null, wheel.HasTemplate));
        Assert.Equal("wheel_cheap", ContentRegistry.DefaultWheel.Id);
        // Rims with a price of zero are exempt. Any other must cost exactly what the pricing rule
        // works out.
        Assert.All(ContentRegistry.PurchasableWheels.Where(rim => rim.Price > 0), rim => Assert.Equal(RimPricing.Silver(rim), rim.Price));
        // Single throws unless exactly one exhaust is marked as default, so this also rules out
        // none and two.
        Assert.Same(ContentRegistry.Exhausts.Single(exhaust => exhaust.IsDefault), ContentRegistry.DefaultExhaust);
        Assert.True(ContentRegistry.Exhausts.Length >= 8 && ContentRegistry.Spoilers.Length >= 6);
        Assert.All(ContentRegistry.Exhausts, exhaust => Assert.NotNull(exhaust.Template));
        Assert.All(ContentRegistry.Spoilers, wing => Assert.NotNull(wing.Template));
        foreach (var department in new[] { RetailDepartment.Steering, RetailDepartment.Hangers })
        {
            // The sort is stable, so goods of equal level stay in catalogue order. Their prices
            // must not fall either, as the next line compares the whole sequence with its sorted
            // self.
            var goods = RetailStoreCatalog.For(department).OrderBy(item => item.RequiredLevel).ToArray();
            Assert.Equal(goods.Select(item => item.Price).Order(), goods.Select(item => item.Price));
        }
        // These six are taken in catalogue order, which need not be price order: the sixth costs
        // 1000 again.
        Assert.Equal([1000, 1250, 1500, 1750, 2000, 1000], RetailStoreCatalog.For(RetailDepartment.Hangers).Take(6).Select(item => item.Price));
        Assert.All(ContentRegistry.Hangers, hanger => Assert.True(hanger is { Template: not null, PreviewImage: not null }));
        Assert.All(ContentRegistry.SteeringWheels, wheel => Assert.True(wheel is { Model: not null, Image: not null }));
        Assert.All(TireCompoundCatalog.All, tire => Assert.NotNull(TirePreviewCatalog.Get(tire.Id)));
    }

    [Fact]
    public void ANewPlayerCanAffordEachOfThreeUsedCars()
    {
        var offers = StoryStarterCars.GetStarterOffers();
        // The offers must come in the same order as the listed ids, with none left out.
        Assert.Equal(StoryStarterCars.StarterCarIds, offers.Select(offer => offer.Car.Id));
        Assert.All(offers, offer => Assert.True(offer is { MarketPrice: <= 5000, Wear.HasAnyWear: true }));
        Assert.Same(SplashDisplayCar.Authored, SplashDisplayCar.Offer);
    }

    // The paint shop opens on the shade that the car wears, and would show nothing but locks.
    [Fact]
    public void AFirstCarWearsAColourThatANewPlayerCanBuy() => Assert.All(StoryStarterCars.GetStarterOffers(),
        offer => Assert.True(ContentLocks.IsStarterPaintColor(offer.paintColorId), $"{offer.Car.Id} in {offer.paintColorId}"));

    [Fact]
    public void EveryRankHasOpponentsWhosePartsExist()
    {
        var bots = RankedBotIdentityLibrary.Load().Identities;
        // The bots' ratings are mapped to tiers and the distinct tiers counted, so a tier without
        // a single bot makes the number fall short.
        Assert.Equal(RankedLadder.TierCount, bots.DistinctBy(bot => RankedLadder.ForElo(bot.elo)).Count());
        Assert.Distinct(bots.Select(bot => bot.key));
        Assert.All(bots, bot =>
        {
            // Dressing a bot changes what the stores report for its car. Disposal at the end of
            // each round takes that back before the next bot, which may use the same car.
            using var dressed = RankedBotGarage.Dress(bot);
            var car = bot.ResolveCar();
            // The ids are read back through the selection, so a wheel or exhaust that does not
            // come out as the bot names it is noticed.
            Assert.Equal(
                (bot.wheelId, bot.exhaustId), (SelectionState.GetSelectedWheel(car).Id, SelectionState.GetSelectedExhaust(car).Id));
            Assert.Equal(bot.performanceStage, CarPerformanceStore.CompletedStage(car));
        });
        // No trace of the bots' upgrades may remain, or the player's own cars would seem to have
        // stages that were never bought.
        Assert.All(ContentRegistry.Cars, car => Assert.Equal(0, CarPerformanceStore.CompletedStage(car)));
    }
}
