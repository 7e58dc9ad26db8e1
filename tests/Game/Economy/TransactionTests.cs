/*
 * Checks that a deal is saved as one whole. A prepared career is exported as bytes, and Attempt
 * plays a deal on a fresh copy of them, then opens the save again and sums it up with Holdings.
 * The first run, undisturbed, gives the state after the deal; further runs break the write at one
 * fault point after another, and a last one fills the disk. What the next launch finds is compared
 * with the states before and after.
 */
namespace Vantor.Tests.Economy;

/// <summary>Wherever a write stops, the next launch finds money and goods both moved, or neither.</summary>
public class TransactionTests : EconomyTest
{
    const int Plenty = 10_000;    // Gold that may be taken

    /// <summary>
    /// Each entry makes one deal and tells whether it went through. The fixed indices, such as
    /// OwnedCars[1] and SoldCars[0], rely on what PrepareCareer put there.
    /// </summary>
    static readonly Dictionary<string, Func<bool>> Deals = new()
    {
        ["used car"] = () => StoryMarket.TryBuyUsed(StoryMarket.UsedListings[0], Plenty) != null,
        ["new car"] = () => StoryMarket.TryBuyDealer(StoryMarket.DealerTrims(ContentRegistry.GetCarById("Lissa"))[0]),
        ["car sold whole"] = () => CarSale.Sell(CarInventory.OwnedCars[1], stripped: false) > 0,
        ["car sold stripped"] = () => CarSale.Sell(CarInventory.OwnedCars[1], stripped: true) > 0,
        ["car bought back"] = () => CarSale.Buyback(CarSale.SoldCars[0], Plenty),
        ["rims"] = () => RimShopService.CurrentStockDefinitions[0] is var rim
            && RimInventory.Buy(rim, RimPricing.Silver(rim), 1, Plenty) != null,
        ["rim order"] = () => RimInventory.Order(Wheel("wheel_forged_y"), 200) != null,
        ["tyres"] = () => TireInventory.Fit(RimInventory.Owned[0], "apexrs", 0, Plenty),
        ["exhaust"] = () => BoltOnInventory.Buy(ItemKind.Exhaust, "exhaust_big_can", approvedGold: Plenty) != null,
        ["gauge face"] = () => GaugeFaceInventory.Buy(GaugeClusterTheme.IceBlue) != null,
        ["stance kit"] = () => TuningKits.TryBuyAndInstall(TuneUpOffer.Car, TuningKit.Stance, Plenty),
        ["detailing"] = () => CarCare.TryDetail(TuneUpOffer.Car),
        ["upgrade"] = () => TuneUpOffer.TryBuy(TuneUpOffer.Car, TuneUpOffer.NextParts(TuneUpOffer.Car)[0], price: 500, points: 20),
        ["club offer"] = () => ClubEconomy.TryBuyOffer(ClubStoreCatalog.GoldOffers[0]),
        ["gift"] = () => ClubEconomy.GrantGift(new() { id = "gift", gold = 200, unlimitedContentIds = ["wheel_day_one"] }),
        ["triple spin"] = () => WheelSpinTurn.Take(WheelSpinType.Triple) != null,
        ["booster"] = BoosterService.TryActivateSilver,
        ["level"] = () => Done(() => StoryEconomy.AddXp(1000)),
        ["mission"] = () => Done(() => DailyMissions.AddContinuousProgress(2000, 0, 0, 0)),
        ["race bonus"] = () => Done(() => AdRewards.Watch(AdPlacement.RaceBonus, () => ClubEconomy.TryGrantRewardedCash(900, "bonus"))),
    };

    public static TheoryData<string> DealNames => [.. Deals.Keys];

    [Theory]
    [MemberData(nameof(DealNames))]
    public void MoneyAndGoodsMoveTogether(string deal)
    {
        byte[] start = PrepareCareer();
        string before = Holdings(Data);
        string after = Attempt(start, "whole", save =>
        {
            int commits = save.CommitCount;
            Assert.True(Deals[deal]());
            // Exactly one commit is allowed: with two, a stop between them would leave the deal
            // half saved.
            Assert.Equal(commits + 1, save.CommitCount);
        });
        // If Holdings missed what a deal changes, both texts would be equal and the checks below
        // would prove nothing. A new kind of deal may therefore need a new entry there.
        Assert.NotEqual(before, after);

        foreach (var point in Enum.GetValues<SaveFaultPoint>())
        {
            string found = Attempt(start, point.ToString(), save =>
            {
                // Throws only at the point under test and lets the others pass; the 0 merely gives
                // the conditional expression a type. Assert.Throws then also proves that the deal
                // reaches this point.
                save.FaultInjector = reached => _ = reached == point ? throw new SaveFaultInjectedException(point) : 0;
                Assert.Throws<SaveFaultInjectedException>(() => Deals[deal]());
            });
            Assert.Contains(found, new[] { before, after });
        }

        Assert.Equal(before, Attempt(start, "full disk", save =>
        {
            save.SimulateWriteFailure = true;
            Deals[deal]();
            // In memory the deal may stand or be undone, but not be half done. On disk the state
            // before it must remain, which the outer assertion checks.
            Assert.Contains(Holdings(Data), new[] { before, after });
        }));
        Assert.Contains(TakeErrors(), error => error.Contains("disk full"));
    }

    /// <summary>
    /// Wraps deals that return nothing. True means only that no exception came; that something
    /// changed is shown by comparing the holdings.
    /// </summary>
    static bool Done(Action deal)
    {
        deal();
        return true;
    }

    /// <summary>
    /// Gives the career what the deals need: gold and silver, a dirty car to detail, a sold one to
    /// buy back, fitted rims for the tyres, and a coupon, a triple spin and a booster to use up.
    /// </summary>
    static byte[] PrepareCareer()
    {
        StartCareer(gold: Plenty);
        StoryEconomy.AddXp(6000);
        RimInventory.Fit(GrantRims(), AddCar());
        CarSale.Sell(AddCar("Gazelle"), stripped: false);
        GarageCustomizationStore.SetVehicleWear(TuneUpOffer.Car, VehicleWearSettings.CompletelyDirty);
        Story.cash = 2000;
        Story.workshopPoints = 20;
        Story.coupons.rim = 1;
        Story.tripleWheelSpins = 1;
        Story.boosters.silverOwned = 1;
        SetDailyMissions("quick_drive_2km", "standard_races_3", "long_time_20m");
        // The listings and the shelf are settled before the export, so that the attempts start
        // from the same goods.
        StoryMarket.EnsureUsedRotation();
        _ = RimShopService.CurrentStock;
        return Live.ExportCommitted();
    }

    /// <summary>
    /// Boils the save down to one text, so two states can be compared as strings. Lists keep their
    /// order, and a car with two tyre compounds ends in /2, so newly bought tyres show up.
    /// </summary>
    static string Holdings(PlayerSaveData data)
    {
        var story = data.story;
        object[] facts =
        [
            story.cash, story.xp, story.workshopPoints, data.club.gold, story.wheelSpins, story.tripleWheelSpins, story.coupons.rim,
            story.boosters.silverOwned, story.boosters.silverExpiresAtUnixSeconds, story.soldCars.Count, story.usedMarket.Count,
            story.adViews.Sum(), story.weekMissionsDone, story.wheelSpinsSinceCar, .. data.club.permanentEntitlementIds,
            .. story.ownedCars.Select(car => $"{car.carId}/{car.tireCompounds.Count}"),
            .. story.ownedItems.Select(item => $"{item.definitionId}/{item.IsFitted}/{item.settings.Count}"),
            .. data.performance.cars.SelectMany(car => car.purchasedIds),
            data.garageCustomization.cars.Sum(car => car.slots.Count),
        ];
        return string.Join(' ', facts);
    }

    /// <summary>Plays on a copy of a save, and returns what the next launch finds there.</summary>
    string Attempt(byte[] start, string name, Action<SaveCoordinator> play)
    {
        string root = Path.Combine(Scratch, name);
        // Opened only to learn where the save belongs. The bytes are written there, and a second
        // coordinator then loads them.
        var empty = SaveCoordinator.OpenActive(root, "test");
        Directory.CreateDirectory(empty.Directory);
        File.WriteAllBytes(empty.MainPath, start);

        var save = SaveCoordinator.OpenActive(root, "test");
        // The same seed for each attempt makes the triple spin draw the same prizes; otherwise its
        // outcome could differ from the one recorded as after.
        WheelSpinPool.Luck = new(7);
        using (SaveCoordinator.UseForTesting(save)) play(save);
        // Read through a newly opened coordinator, so the result shows what reached the disk and
        // not what the played session holds in memory.
        return Holdings(SaveCoordinator.OpenActive(root, "test").Root);
    }
}
