/*
 * Pins the economy's arithmetic with tables of inputs and expected results, chosen around rounding
 * halves, band edges and the limits of int. Most cases call a formula directly and need no player.
 * The last test writes a balance sheet first and then asks the same formulas, to show how authored
 * values mix with the built-in ones.
 */
using static Vantor.Economy.EconomyFormulas;

namespace Vantor.Tests.Economy;

public class FormulaTests : SceneTest
{
    const int Most = int.MaxValue;

    [Fact]
    public void PricesAndPayRoundAsTheSheetSays()
    {
        // Pay goes to the nearest ten and halves go to the even ten: 100.5 tens become 100, 101.5
        // become 102.
        Assert.Equal([1000, 1020], [RoundPay(1005), RoundPay(1015)]);
        // Steps of 500 below 50,000 and of 1,000 from there, with 500 as the least price: 100
        // would otherwise round to nothing.
        Assert.Equal([500, 7500, 49500, 50000, 51000], new[] { 100, 7400, 49749, 50000, 50600 }.Select(ShopRound));
        // Each started 250 Silver costs 5 Gold, so 251 already costs 10.
        Assert.Equal([0, 5, 5, 10], new[] { 0, 1, 250, 251 }.Select(GoldFor));
        Assert.Equal([0, 50, 800, 550], new[] { 0, 1000, 40000, 26250 }.Select(GoldDealerPrice));
        Assert.Equal([0, 12000, 24000, 36000, 48000, 0], Enumerable.Range(0, 6).Select(StageSilver));
        Assert.Equal([0, 120, 350, 450, 500], new[] { -1, 199, 200, 339, 340 }.Select(FirstWinWorkshopBonus));
        // A coupon takes a quarter off, halves going to the even number: 7.5 becomes 8 and 4.5
        // becomes 4. Coupons past the fourth can't push the price below zero.
        Assert.Equal([8, 4, 0, 0], [PriceAfterCoupons(10, 1), PriceAfterCoupons(6, 1), PriceAfterCoupons(9, 4), PriceAfterCoupons(9, 7)]);
        // A point covers ten Silver, so the odd 1 takes a whole extra point or stays to be paid in
        // Silver.
        Assert.Equal([101, 1], [WorkshopPointsToCover(1001), SilverAfterWorkshopPoints(1001, 100)]);
        Assert.Equal([7500, 5000], [SpoilerPrice, ExhaustPrice]);
        Assert.Equal((25000, 60000), CarPriceRange());
        Assert.Equal(2.9f, CycleMinutes(3000, laps: 0), 0.001f);
        Assert.Equal([1000, 1000, 0], new[] { 1000, 1025, -40 }.Select(ClubEconomy.PostRaceAdBonus));
    }

    [Theory]
    [InlineData(2.5f, true, 0.5f, 0, false, 1000)]
    [InlineData(2.5f, false, 0.5f, 0, false, 850)]
    [InlineData(5, true, 9, 1, false, 2400)]
    [InlineData(2.5f, false, 0, 1, true, 1000)]
    [InlineData(0, false, 0, 0, false, 30)]
    public void RacesPayByTheirLength(float minutes, bool won, float clean, float objective, bool delivery, int silver) =>
        Assert.Equal(silver, RacePay(minutes, won, clean, objective, delivery));

    /// <summary>
    /// The rows fit 40% of the reference plus 15% of the upgrades: 8,000 + 1,515 = 9,515, which
    /// goes to the even ten, 9,520. In the second row the upgrades add 7,500 instead of 30,000, so
    /// their share is capped.
    /// </summary>
    [Theory]
    [InlineData(20000, 10000, 3000, 10700)]
    [InlineData(50000, 200000, 0, 27500)]
    [InlineData(20000, 10100, 0, 9520)]    // 9,515 and 9,545 are halves
    [InlineData(20000, 10300, 0, 9540)]
    public void CarsFetchAShareOfWhatWentIntoThem(int reference, long upgrades, long looks, int price) =>
        Assert.Equal(price, SalePrice(reference, upgrades, looks, stripped: false));

    /// <summary>
    /// An overflow would come out negative or small, which the lower bound of a million catches.
    /// </summary>
    [Fact]
    public void NoFormulaWrapsRound() => Assert.All(
        [
            ShopRound(Most), GoldFor(Most), GoldDealerPrice(Most), LevelUpGold(int.MinValue, Most), BuybackPrice(Most),
            SalePrice(Most, long.MaxValue, long.MaxValue, false), PriceAfterCoupons(Most, 1), WorkshopPointsToCover(Most),
            RacePay(float.MaxValue, true, 1, 1, true), ClubEconomy.PostRaceAdBonus(Most), RimPricing.SnapUp(Most, 500),
        ],
        amount => Assert.InRange(amount, 1_000_000, Most));

    /// <summary>
    /// From level 22 each level costs 650: (2,147,483,647 - 5,625) / 650 gives 3,303,812 more
    /// levels with 222 left over. Negative XP counts as zero.
    /// </summary>
    [Theory]
    [InlineData(-5, 1, 0, 100)]
    [InlineData(99, 1, 99, 100)]
    [InlineData(100, 2, 0, 105)]
    [InlineData(1375, 12, 0, 200)]
    [InlineData(5625, 22, 0, 650)]
    [InlineData(Most, 3_303_834, 222, 650)]
    public void XpBecomesLevels(int xp, int level, int into, int needed) =>
        Assert.Equal(new(Math.Max(xp, 0), level, into, needed), PlayerProgression.Evaluate(xp));

    [Fact]
    public void ServicesArePricedByFinishAndAmount()
    {
        string[] finishes = ["gloss", "satin", "brushed", "forged", "homemade"];
        Assert.Equal([400, 550, 700, 1050, 450], finishes.Select(PaintJobCost.ElementPrice));
        Assert.Equal([500, 700, 900, 1400, 600], finishes.Select(RimRefinishCost.Price));
        // The price climbs slower than the amount at first: half costs 200 of 1,000. The smallest
        // change costs 50, and amounts above 1 cost no more than the whole.
        Assert.Equal([0, 50, 200, 1000], new[] { 0, 0.01f, 0.5f, 2 }.Select(amount => ProgressiveCost.Total(amount, 1000)));
        // Only the added part is charged, 1,000 - 200 = 800, and going down is free.
        Assert.Equal([800, 0], [ProgressiveCost.Charge(0.5f, 1, 1000), ProgressiveCost.Charge(1, 0.5f, 1000)]);

        var (shift, color) = (PaintPresetCatalog.GetById("colorshift"), PaintColorCatalog.Default);
        Assert.Equal(0, PaintJobCost.Charge(shift, color, shift, color));
        Assert.Equal(2500, PaintJobCost.Charge(shift, color, PaintPresetCatalog.Resolve("colorshift", "pc-5-5"), color));
        var lip = RimLip.Custom(PaintPresetCatalog.GetById("carbon"), "pc-0-0");
        Assert.Equal(1200, RimRefinishCost.Charge(shift, color, RimLip.MatchFace, shift, color, lip));
    }

    [Fact]
    public void AnAuthoredSheetReplacesOnlyWhatItNames()
    {
        // A section set to null keeps its built-in values, so the booster still adds half. The rim
        // price lands on a multiple of the authored 3,000.
        WriteContent(EconomyBalanceSettings.ResourcePath + ".json", """
            { "$type": "EconomyBalanceSettings", "rimSilverRounding": 3000, "spec": { "race": { "Finish": 1750 }, "silverBooster": null } }
            """);
        Assert.Equal(2000, TypicalWin(2.5f));
        Assert.Equal(500, SilverBoosterBonus(1000));
        Assert.Equal(12000, RimPricing.SilverOf("wheel_deep_five"));
    }
}
