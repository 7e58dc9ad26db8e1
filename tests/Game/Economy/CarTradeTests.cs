/*
 * Tests the used car market and the sale and buyback of the player's own cars. Each test starts a
 * career, moves a test clock and reads the market again, because the listings are dealt when they
 * are read. Relaunching in between shows that an outcome comes from the save and not from memory.
 * The sale tests follow a car with its rims, gauges and looks out of the garage and, within a day,
 * back into it.
 */
namespace Vantor.Tests.Economy;

public class CarTradeTests : EconomyTest
{
    /// <summary>
    /// Reads the market afresh on each use, so the ids have to be kept in a variable to compare
    /// before and after.
    /// </summary>
    static string[] Listed => [.. StoryMarket.UsedListings.Select(listing => listing.carId)];

    [Fact]
    public void EachDayHasItsOwnSixCarsAndNoModelStaysAwayLong()
    {
        StartCareer();
        StoryMarket.ToggleWishlist("GT4R");
        List<string[]> days = [];
        for (int day = 0; day < 200; day++, Clock.Wait(24))
        {
            days.Add(Listed);
            Assert.Equal(6, days[^1].Distinct().Count());
            Assert.Single(StoryMarket.UsedListings, StoryMarket.IsDailyDeal);
            // Shares are in thousandths of the price: 850 to 1100 means 85% to 110%.
            Assert.All(StoryMarket.UsedListings, listing => Assert.InRange(listing.priceSharePermille, 850, 1100));
        }
        int models = ContentRegistry.Cars.Length;
        // Every full span of twelve days must show each model at least once. 200 days make sixteen
        // such spans and eight days over, and that short rest is skipped because it need not be
        // complete.
        Assert.All(days.Chunk(12).SkipLast(1), span => Assert.Equal(models, span.SelectMany(day => day).Distinct().Count()));
        // The wishlisted car must turn up more often than any other, which is why it was marked
        // before the first day was dealt.
        Assert.Equal("GT4R", days.SelectMany(day => day).CountBy(id => id).MaxBy(count => count.Value).Key);
    }

    [Fact]
    public void TheFirstMarketAlwaysHasACheapCar()
    {
        StartCareer();
        for (int day = 0; day < 100; day++, Clock.Wait(24))
        {
            // Clearing the mark makes each day count as the first market again, so the promise is
            // tried on a hundred different deals.
            Story.firstMarketCheapCarChecked = false;
            Assert.InRange(StoryMarket.UsedListings.Min(StoryMarket.UsedPrice), 250, 22_000);
        }
    }

    [Fact]
    public void ARefreshKeepsTodaysFindAndAClockSetBackChangesNothing()
    {
        StartCareer();
        var (find, dealt) = (StoryMarket.DailyDealListing, Listed);
        StoryMarket.RefreshUsed();
        string[] refreshed = Listed;
        // A refresh replaces the other cars but keeps the day's find as the same object, in first
        // place.
        Assert.Same(find, StoryMarket.UsedListings[0]);
        Assert.Single(StoryMarket.UsedListings, StoryMarket.IsDailyDeal);
        Assert.NotEqual(dealt.Order(), refreshed.Order());
        // The find costs three quarters of its regular price; 125 either way leaves room for
        // rounding.
        Assert.InRange(StoryMarket.UsedPrice(find) - 0.75 * StoryMarket.RegularUsedPrice(find), -125, 125);

        Clock.Shift(-48);
        Relaunch();
        Assert.Equal(refreshed, Listed);
    }

    [Fact]
    public void WhoeverBuysThemAllFindsOthers()
    {
        StartCareer();
        string[] first = Listed;
        // Emptying the list stands for buying everything. The next read deals new cars, but no
        // second daily deal on the same day.
        Story.usedMarket.Clear();
        Assert.NotEqual(first.Order(), Listed.Order());
        Assert.DoesNotContain(StoryMarket.UsedListings, StoryMarket.IsDailyDeal);
    }

    [Fact]
    public void AUsedCarArrivesAsListedAndIsSoldOnlyOnce()
    {
        var starter = StartCareer(cash: 10_000, gold: 5000);
        // A car on other than stock rims is needed, or the check that its rims come along would
        // show nothing.
        var listing = StoryMarket.UsedListings.First(listing => !RimInventory.IsStockRimId(listing.wheelId));
        // The quote says how much gold makes up for the missing cash. One gold less is refused,
        // and after the purchase even 5000 gold cannot buy the same listing again.
        var quote = SilverCover.Quote(StoryMarket.UsedPrice(listing), CurrencyFlow.UsedCar);
        Assert.Null(StoryMarket.TryBuyUsed(listing, quote.Gold - 1));
        var car = StoryMarket.TryBuyUsed(listing, quote.Gold);
        Assert.Null(StoryMarket.TryBuyUsed(listing, 5000));

        // Cash is used up first: all 10,000 goes, and gold covers only the remainder.
        Assert.Equal((10_000, quote.Gold, 0, 5000 - quote.Gold), (car.paidSilver, car.paidGold, Story.cash, ClubEconomy.Gold));
        Assert.Same(starter, CarInventory.ActiveCar);
        Assert.Equal(listing.wheelId, RimInventory.FittedItem(car).definitionId);
        // Within this scope the customization store answers for the bought car and not for the
        // active one.
        using var scope = CarLoadoutKey.Use(car);
        var look = GarageCustomizationStore.GetVisualCustomization(CarInventory.DefinitionOf(car));
        var photo = StoryMarket.UsedPhotoRequest(listing);
        Assert.Equal((photo.Customization.PaintPreset.Id, photo.Customization.PaintColor), (look.PaintPreset.Id, look.PaintColor));
        Assert.Equal((photo.Customization.RimFinish.Id, photo.Customization.RimColor), (look.RimFinish.Id, look.RimColor));
        Assert.True(look.Wear.HasAnyWear && look.LicensePlate.HasText && photo.Stage.IsSet);
    }

    [Theory]
    [InlineData(false, 12_000, 15_000)]
    [InlineData(true, 8000, 10_000)]
    public void ASoldCarComesBackAsItLeft(bool stripped, int price, int buyback)
    {
        var (starter, car) = (StartCareer(cash: 5000), AddCar());
        // At 20,000 the car sells for 12,000 whole or 8000 stripped. Buying it back costs a
        // quarter more than was paid out: 15,000 or 10,000.
        car.referencePrice = 20_000;
        RimInventory.Fit(GrantRims(), car);
        BoltOnInventory.SetNoSpoiler(car);
        GaugeFaceInventory.Fit(GaugeFaceInventory.Grant(GaugeClusterTheme.IceBlue, ItemAcquisitionSource.Reward), car);
        CarInventory.SetActive(car.instanceId);
        // -1 means that nothing was sold: the starter is refused, and so is a car that has already
        // gone.
        Assert.Equal(-1, CarSale.Sell(starter, stripped));
        Assert.Equal(price, CarSale.Sell(car, stripped));
        Assert.Equal(-1, CarSale.Sell(car, stripped));
        // Selling the active car makes the starter active. Rims stay in the inventory only if the
        // car was stripped; otherwise they leave with it.
        Assert.Equal((starter.instanceId, stripped ? 1 : 0), (Story.activeCarInstanceId, ItemInventory.All.Count(item => item.kind == ItemKind.Rim)));
        Assert.Equal(stripped, GaugeFaceInventory.FirstLoose(GaugeClusterTheme.IceBlue) != null);

        // Just short of the 24 hours after which the offer ends, with a relaunch to show that the
        // sold car is kept in the save.
        Clock.Wait(23.99);
        Relaunch();
        var sold = Assert.Single(CarSale.SoldCars);
        Assert.True(CarSale.Buyback(sold));
        Assert.False(CarSale.Buyback(sold));
        // Whole, the cash is 5000 + 12,000 - 15,000 = 2000; stripped, it is 3000. There is still
        // one gauge face, neither lost nor doubled, and a stripped car returns on stock rims.
        Assert.Equal((5000 + price - buyback, 1, stripped), (Story.cash, ItemInventory.CountOf(ItemKind.GaugeFace, "IceBlue"), RimInventory.IsOnStock(car)));
        Assert.Equal("", GarageCustomizationStore.GetSpoilerIdForKey(CarLoadoutKey.ForInstance(car.instanceId)));
    }

    [Fact]
    public void AfterADayASoldCarIsGoneButGiftsAndGaugesStay()
    {
        var (_, car) = (StartCareer(cash: 50_000), AddCar());
        RimInventory.Fit(GrantRims("wheel_day_one"), car);
        GaugeFaceInventory.Fit(GaugeFaceInventory.Buy(GaugeClusterTheme.IceBlue), car);
        // Neither the gift rims nor the gauge face is offered as a look that could be sold along
        // with the car.
        Assert.Empty(CarSale.QuoteFor(car).Looks);
        CarSale.Sell(car, stripped: false);
        var sold = CarSale.SoldCars[0];

        // Exactly 24 hours is already too late; the offer holds only before that.
        Clock.Wait(24);
        Assert.False(CarSale.Buyback(sold));
        Assert.Empty(CarSale.SoldCars);
        // Rims and gauge face are both back and loose although the car was not stripped. The next
        // check wants the car's saved looks removed as well.
        Assert.Equal(2, ItemInventory.All.Count(item => !item.IsFitted));
        Assert.DoesNotContain(Data.garageCustomization.cars, entry => entry.carId == KeyOf(car));
        Assert.Empty(Warnings);
    }
}
