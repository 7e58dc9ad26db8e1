/*
 * Guards the questions asked in every frame against creating garbage. The test first fills a save
 * with a car, fitted parts, missions and offers, then runs each query as a named delegate and
 * measures what it allocates. A query fails only if it allocates in all ten runs, and failures are
 * listed by name.
 */
namespace Vantor.Tests.Economy;

public class FrameCostTests : EconomyTest
{
    /// <summary>
    /// The delegates and their captured variables are created with the array, before anything is
    /// measured, so only their bodies count. The results are put in value tuples and discarded,
    /// which adds no garbage of its own.
    /// </summary>
    [Fact]
    public void WhatScreensAndRacesAskInEveryFrameAllocatesNothing()
    {
        // The save is filled before the queries run because an empty inventory could answer early
        // and never reach the code that might allocate.
        var (car, rims) = (StartCareer(), GrantRims());
        RimInventory.Fit(rims, car);
        GaugeFaceInventory.Fit(GaugeFaceInventory.Grant(GaugeClusterTheme.JdmRed, ItemAcquisitionSource.Reward), car);
        SetDailyMissions("quick_race_1", "standard_drive_8km", "long_time_20m");
        DailyMissions.RecordRaceCompleted(DailyMissionMode.Timed);
        WheelSpinTurn.Take(WheelSpinType.Regular);
        Retune((RemoteTuning.AdsEnabledKey, "1"), (RemoteTuning.TodaysFindDiscountKey, "0.2"));
        AdRewards.Count(AdPlacement.DailyBonus);

        (string Name, Action Ask)[] queries =
        [
            ("wallet", () => _ = (StoryEconomy.LevelProgress, ClubEconomy.Gold, new WorkshopPoints.PartQuote(900))),
            ("cover", () => SilverCover.Quote(5000, CurrencyFlow.Rims)),
            ("coupons", () => CouponWallet.GetCount(CouponCategory.Rim)),
            ("booster", () => _ = (BoosterService.RemainingSilverSeconds, BoosterWallet.Count(BoosterType.Silver))),
            ("spins", () => _ = (WheelSpinWallet.BestAvailable, WheelSpinWallet.DailyTimeRemaining)),
            ("odds", () => WheelSpinPool.CarChance(WheelSpinPool.Pity.Current)),
            ("missions", () => _ = (DailyMissions.CanReroll(1), DailyMissions.WeekProgress, DailyMissions.TimeUntilReset)),
            ("driving", () => DailyMissions.AddContinuousProgress(0.5f, 0.02f, 0.5f, 0)),
            ("offers", () => _ = (AdRewards.Offered(AdPlacement.DailyBonus), AdRewards.UsedToday)),
            ("car", () => _ = (CarInventory.ActiveCarDefinition, GaugeFaceInventory.ThemeOf(car))),
            ("items", () => _ = (RimInventory.FittedItem(car), BoltOnInventory.Count(ItemKind.Rim, rims.definitionId, car))),
            ("tyres", () => _ = (TireInventory.SettingsOn(rims), TireInventory.PriceFor(car, TireCompoundCatalog.Get(2)))),
            ("locks", () => ContentLocks.RequiredLevelForGaugeTheme(GaugeClusterTheme.JdmRed)),
            ("colour locks", () => ContentLocks.RequiredLevelForPaintColor("pc-3-5")),
            ("market", () => StoryMarket.UsedPrice(StoryMarket.DailyDealListing)),
            ("rim shop", () => _ = (RimShopService.IsNewStock("wheel_beadlock"), RimShopService.TimeUntilRefresh)),
            ("club", () => ClubContentAccess.GoldPrice("wheel_club_crown")),
        ];

        // The runtime fills caches of its own on first use, and again after a collection.
        static bool AlwaysAllocates(Action ask) => Enumerable.Range(0, 10).All(_ => AllocatedOnceBy(ask) > 0);
        // One clean run is enough to clear a query, as All stops at the first zero. Comparing
        // names with an empty list makes the failure message say which query allocates.
        Assert.Empty(queries.Where(query => AlwaysAllocates(query.Ask)).Select(query => query.Name));
    }
}
