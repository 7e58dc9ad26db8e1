/*
 * Tests the wallets and what surrounds them: limits, rewards paid once, transactions, split
 * payments and timed boosters. Balances are read back from the save, while the ledger and the
 * collected telemetry show what was reported. Several tests run the same action inside
 * SaveCoordinator.Transact, where a false result undoes the changes and drops their reports. The
 * booster test moves the device's running time and its wall clock separately.
 */
using Vantor.Story;

namespace Vantor.Tests.Economy;

public class MoneyTests : EconomyTest
{
    const int Most = int.MaxValue;

    /// <summary>
    /// Cuts off the time at the front of each entry, which has a fixed length, so entries can be
    /// compared as text.
    /// </summary>
    static IEnumerable<string> Ledger => EconomyLedger.History.Select(entry => entry.ToString()["00:00:00 ".Length..]);

    [Fact]
    public void NothingOverflowsOrGoesBelowZero()
    {
        // The first pass fills the wallets to the limit or just below it, and the second would
        // overflow them if the sums weren't capped.
        for (int twice = 0; twice < 2; twice++)
        {
            StoryEconomy.AddCash(Most, CurrencyFlow.Race);
            StoryEconomy.AddXp(Most - 1);
            ClubEconomy.AddGold(Most, CurrencyFlow.Race);
            WorkshopPoints.Add(Most, CurrencyFlow.Race);
            CouponWallet.Grant(CouponCategory.Rim, Most, "test");
            BoosterWallet.Grant(BoosterType.Silver, Most, "test");
            WheelSpinWallet.Add(WheelSpinType.Super, Most);
        }
        int[] held =
        [
            Story.cash, Story.xp, ClubEconomy.Gold, Story.workshopPoints,
            Story.coupons.rim, Story.boosters.silverOwned, Story.superWheelSpins,
        ];
        Assert.All(held, amount => Assert.Equal(Most, amount));

        Story.cash = 300;
        Assert.False(StoryEconomy.TrySpend(301, CurrencyFlow.Paint));
        // A loss larger than the balance takes only what is there, and the ledger records the real
        // change, -300 instead of -500.
        StoryEconomy.AddCash(-500, CurrencyFlow.Refund);
        WheelSpinWallet.Add(-5);
        Assert.Equal((0, 0, "Silver -300 → 0  Refund"), (Story.cash, Story.wheelSpins, Ledger.Last()));
    }

    [Fact]
    public void ARewardClaimedAgainPaysNothing()
    {
        // One id is used for all four rewards, so each kind has to keep its own record of what was
        // claimed.
        bool[] Claim(string id) =>
        [
            StoryEconomy.AddCashOnce(id, 100, CurrencyFlow.DailyRace), ClubEconomy.AddGoldOnce(id, 10, CurrencyFlow.DailyRace),
            WheelSpinWallet.AddOnce(id, 1), WheelSpinWallet.AddOnce(id, WheelSpinType.Super, 1),
        ];
        Assert.DoesNotContain(false, Claim("day-1"));
        Relaunch();
        // The records survive the relaunch. A blank id pays nothing either, since it couldn't be
        // told apart from another blank one.
        Assert.DoesNotContain(true, Claim("day-1").Concat(Claim(" ")));
        Assert.Equal((100, 10, 1, 1), (Story.cash, ClubEconomy.Gold, Story.wheelSpins, Story.superWheelSpins));

        Live.CoalesceUntilEndOfFrame = true;
        for (int day = 2; day <= 513; day++) StoryEconomy.AddCashOnce($"day-{day}", 1, CurrencyFlow.DailyRace);
        // The list holds 512 ids and drops the oldest first: day-513 pushes out day-1, so day-2
        // leads.
        Assert.Equal((512, "day-2"), (Story.grantedCashTransactionIds.Count, Story.grantedCashTransactionIds[0]));
        Assert.Equal(EconomyLedger.HistorySize, EconomyLedger.History.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyWhatIsKeptIsReported(bool kept)
    {
        List<(int, int)> levelUps = [];
        void Celebrate(int from, int to) => levelUps.Add((from, to));
        StoryEconomy.LeveledUp += Celebrate;
        SaveCoordinator.Transact(SaveReason.Economy, () =>
        {
            StoryEconomy.AddCash(8250, CurrencyFlow.Race);
            StoryEconomy.AddXp(1400);
            CouponWallet.Grant(CouponCategory.Rim, 1, "test");
            BoosterWallet.Grant(BoosterType.Silver, 1, "test");
            // Ledger entries wait for the transaction to succeed; writing them at once would
            // record money that a rollback takes back.
            Assert.Empty(Ledger);
            return kept;
        });
        StoryEconomy.LeveledUp -= Celebrate;
        Live.Commit(SaveReason.Debug);

        // 1,400 XP passes the 1,375 needed for level 12. That is eleven levels at 10 Gold each,
        // reported as one gain of 110 and one level-up from 1 to 12.
        Assert.Equal(kept ? ["Silver +8,250 → 8,250  Race", "Gold +110 → 110  LevelUp · level 12"] : [], Ledger);
        Assert.Equal(kept ? [(1, 12)] : [], levelUps);
        Assert.Equal(kept ? ["coupon_granted", "booster_granted"] : [], Events.Select(report => report.Name));
    }

    /// <summary>
    /// Coupons come off first, then points at ten Silver each, then Silver, and approved Gold fills
    /// the gap. With no coupon 400 Silver is missing, which costs 10 Gold; with one coupon 150 is
    /// missing, which costs 5 and exceeds the approved 4. Three coupons leave 250, so only 25 of
    /// the 45 offered points are taken.
    /// </summary>
    [Theory]
    [InlineData(CouponCategory.Rim, 2, 0, 0, true, 100, 50, 45)]    // half price
    [InlineData(CouponCategory.Rim, 4, 0, 0, true, 600, 50, 45)]
    [InlineData(CouponCategory.Rim, 5, 0, 0, false, 600, 50, 45)]
    [InlineData(CouponCategory.Rim, 0, 0, 10, true, 0, 40, 45)]    // Gold for the gap
    [InlineData(CouponCategory.Rim, 1, 0, 4, false, 600, 50, 45)]    // more Gold than approved
    [InlineData(CouponCategory.Rim, 2, 10, 0, false, 600, 50, 45)]    // points buy no rims
    [InlineData(CouponCategory.Performance, 0, 45, 0, true, 50, 50, 0)]
    [InlineData(CouponCategory.Performance, 3, 45, 0, true, 600, 50, 20)]
    [InlineData(CouponCategory.Performance, 0, 46, 0, false, 600, 50, 45)]
    [InlineData(CouponCategory.Performance, 1, 0, 50, false, 600, 50, 45)]    // Gold buys no speed
    public void AThousandSilverIsPaidInPartsOrNotAtAll(
        CouponCategory category, int coupons, int points, int approvedGold, bool paid, int cash, int gold, int pointsLeft)
    {
        (Story.cash, Data.club.gold, Story.workshopPoints) = (600, 50, 45);
        CouponWallet.Grant(category, 5, "test");
        var flow = category == CouponCategory.Rim ? CurrencyFlow.Rims : CurrencyFlow.PerformanceUpgrade;
        bool Pay() => CouponPurchase.TryPaySplit(category, coupons, 1000, points, flow, "part", approvedGold);

        // Outside a transaction the payment is refused, because its parts couldn't be undone
        // together.
        Assert.False(Pay());
        Assert.Equal(paid, SaveCoordinator.Transact(SaveReason.PartPurchase, Pay));
        Assert.Equal((cash, gold, pointsLeft), (Story.cash, ClubEconomy.Gold, WorkshopPoints.Balance));
        Assert.Equal(paid ? 5 - coupons : 5, CouponWallet.GetCount(category));
        Assert.Equal(paid && coupons == 4, Events.Exists(report => report.Name == "coupon_free_purchase"));
    }

    [Fact]
    public void ARaceRunAgainInARowIsReportedAsARematch()
    {
        var track = Vantor.Data.ContentRegistry.Tracks[0];
        foreach (bool reversed in new[] { false, false, true })
            EconomyTelemetry.RaceResult(new() { Track = track, ReverseDirection = reversed }, won: true, default, 0);
        // The same track driven in reverse counts as a different race and starts the count again.
        Assert.Equal([1, 2, 1], Events.Select(report => report.Fields["repeat_count"]));
    }

    [Fact]
    public void GoodsThatCannotBeHandedOverCostNothing()
    {
        Story.cash = 1000;
        CouponWallet.Grant(CouponCategory.Paint, 1, "test");
        // The last argument hands over the goods. When it returns false, the Silver and the coupon
        // are both given back.
        Assert.False(CouponPurchase.TryExecute(CouponCategory.Paint, 1, 1000, CurrencyFlow.Paint, "red", null, () => false));
        Assert.Equal((1000, 1), (Story.cash, Story.coupons.paint));
    }

    [Fact]
    public void ABoosterRunsItsTimeWhateverTheClockIsSetTo()
    {
        BoosterWallet.Grant(BoosterType.Silver, 2, "test");
        Assert.True(BoosterService.TryActivateSilver());
        Clock.Wait(1 / 6.0);
        Assert.True(BoosterService.TryActivateSilver());
        Assert.False(BoosterService.TryActivateSilver());
        // Ten of the first 30 minutes are gone when the second booster adds 30, which leaves 20 +
        // 30 = 50.
        Assert.Equal(50 * 60, BoosterService.RemainingSilverSeconds);

        // Turning the clock back an hour wins no time: the half hour that really passes still
        // leaves 20 minutes, even after a relaunch.
        Clock.Shift(-1);
        Clock.Wait(0.5);
        Relaunch();
        Assert.Equal(20 * 60, BoosterService.RemainingSilverSeconds);
        Assert.Equal(500, BoosterService.BonusForFinishedRace(1000, new RaceConfig { IsCareerRun = true }, activeAtFinish: true));
        // Ranked races get no bonus, and neither does a drift battle in a map event.
        Assert.Equal(0, BoosterService.BonusForFinishedRace(1000, new RaceConfig { IsRanked = true }, activeAtFinish: true));
        Assert.Equal(0, BoosterService.BonusForFinishedRace(1000, new RaceConfig { MapEventId = "cup", IsDriftBattle = true }, activeAtFinish: true));

        // Turning the clock ahead uses up the booster, and turning it back doesn't revive it. Its
        // end is reported only once, despite the relaunch.
        Clock.Shift(5);
        Assert.False(BoosterService.IsSilverActive);
        Clock.Shift(-5);
        Relaunch();
        Assert.False(BoosterService.IsSilverActive);
        Assert.Single(Events, report => report.Name == "booster_expired");
    }
}
