/*
 * Checks the daily rim shelf and what can be bought from it. The tests read the stock, move the
 * test clock and read it again, so they see the shelf as a player would over days or weeks. The
 * last test compares buying with silver, which needs a shelved rim, with ordering for gold, which
 * does not.
 */
namespace Vantor.Tests.Economy;

public class RimShopTests : EconomyTest
{
    static string[] Stock => [.. RimShopService.CurrentStock.Select(entry => entry.rimId)];

    [Fact]
    public void EveryDayShelvesTwelveVariedRimsAndKeepsFourOfTheNewOnes()
    {
        string[] arrivals = [];
        for (int day = 0; day < 60; day++, Clock.Wait(24))
        {
            var (entries, rims) = (RimShopService.CurrentStock, RimShopService.CurrentStockDefinitions);
            Assert.Equal((12, 12), (rims.Distinct().Count(), entries.DistinctBy(entry => (entry.shelfIndex, entry.slotIndex)).Count()));
            Assert.True(rims.DistinctBy(rim => rim.Category).Count() >= 6);
            Assert.DoesNotContain(Stock, ClubContentAccess.IsClubItem);

            // From the second day on, 4 of the 12 rims stay and 8 are new. The 4 must come from
            // the arrivals of the day before, so no rim is kept twice in a row.
            string[] kept = [.. Stock.Where(id => !RimShopService.IsNewStock(id))];
            Assert.Equal(day == 0 ? 0 : 4, kept.Length);
            Assert.Empty(kept.Except(arrivals));
            arrivals = [.. Stock.Except(kept)];
        }
    }

    [Fact]
    public void WithManyRimsNoneReturnsWithinAWeekButAFavouriteIsNeverMissedForLong()
    {
        for (int rim = 0; rim < 120; rim++)
        {
            WriteContent($"Wheels/extra{rim}.json", $$"""
                { "$type": "WheelDefinition", "template": "PartModels/Rims/wheel_cheap", "category": "{{(RimCategory)(rim % 8)}}" }
                """);
        }
        RimShopService.ToggleFavorite("EXTRA7");
        Dictionary<string, int> lastShown = [];
        for (int day = 0; day < 30; day++, Clock.Wait(24))
        {
            var arrivals = Stock.Where(id => RimShopService.IsNewStock(id) && !RimShopService.IsFavorite(id));
            // The default of -99 lets a first showing pass. The check runs before lastShown takes
            // in today's stock, or the gap would be 0.
            Assert.All(arrivals, id => Assert.True(day - lastShown.GetValueOrDefault(id, -99) > 7));
            foreach (string id in Stock) lastShown[id] = day;
            // The default of -1 means that the favourite must first appear by day 2. It was marked
            // in capitals, so its id has to match whatever the case.
            Assert.InRange(day - lastShown.GetValueOrDefault("extra7", -1), 0, 3);
        }
    }

    [Fact]
    public void TheShelfChangesAtFourInTheMorningAndNeverByAClockSetBack()
    {
        string[] stock = Stock;
        Clock.Wait(15.99);
        Assert.Equal(stock, Stock);
        Clock.Wait(0.02);
        // Arguments are evaluated from left to right, so the old stock is compared with the one
        // just read, which is then kept for the check below.
        Assert.NotEqual(stock, stock = Stock);
        Clock.Shift(-48);
        Relaunch();
        Assert.Equal(stock, Stock);
    }

    [Fact]
    public void SilverBuysOnlyFromTheShelfAndAtItsPrice()
    {
        StartCareer(cash: 50_000, gold: 200);
        var goods = RetailStoreCatalog.For(RetailDepartment.Wheels);
        var shelved = goods.First(item => item.InDailyStock);
        var absent = goods.First(item => item is { InDailyStock: false, GoldPrice: 0 });
        // The second purchase, one silver short, is tried only if the first gives null, so the
        // assertion needs both to be refused.
        Assert.Null(RimInventory.Buy(Wheel(absent.Id), absent.Price) ?? RimInventory.Buy(Wheel(shelved.Id), shelved.Price - 1));
        Assert.Equal(shelved.Price, RimInventory.Buy(Wheel(shelved.Id), shelved.Price).paidPrice);
        Assert.NotNull(RimInventory.Order(Wheel(absent.Id), RimPricing.GoldOf(absent.Id)));
        Assert.NotNull(shelved.DisplayTemplate);
        Assert.Equal($"{goods.Count - 1}/2|{goods[^1].Id}|", RetailStoreCatalog.PageSignature(goods, goods.Count - 1, 2));
    }
}
