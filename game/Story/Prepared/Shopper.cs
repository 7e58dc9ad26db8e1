/*
 * Buys upgrades, cars, rims and bolt-on parts for the career being played. Upgrades go through
 * BuyPart, which throws if the save cannot pay. The extras of FillGarage go through Buy, which
 * first wins side work until there is silver enough.
 */
namespace Vantor.Story;

/// <summary>The purchases of a <see cref="SeasonPlayer"/>, at the shops' own prices.</summary>
static class Shopper
{
    const int ExtraCars = 3;
    /// <summary>
    /// The least silver that FillGarage leaves in hand.
    /// </summary>
    const int SilverLeftOver = 20_000;

    public static void BuildStage(int stage)
    {
        var car = CarInventory.ActiveCarDefinition!;
        var kit = CarUpgradePlan.For(car).KitFor(stage, CarPerformanceStore.GetPath(car));
        // Parts already owned are passed over, so a partly built stage is completed, not paid for
        // twice.
        foreach (var part in kit.Where(part => !CarPerformanceStore.IsPurchased(car, part.Id))) BuyPart(part);
    }

    /// <summary>With workshop points as far as they go.</summary>
    public static void BuyPart(VehicleUpgradeDefinition part) => SaveCoordinator.Transact(SaveReason.PerformanceUpgrade, () =>
    {
        var car = CarInventory.ActiveCarDefinition!;
        int price = TuneUpOffer.Price(car, part);
        int points = TuneUpOffer.Split(car, part).Points;
        bool paid = CouponPurchase.TryPaySplit(CouponCategory.Performance, 0, price, points, CurrencyFlow.PerformanceUpgrade, part.Id);
        SeasonPlayer.Require(paid, $"{part.Id} cannot be paid for");
        // Books the price as a whole, whatever part of it points have covered.
        CarInventory.RecordUpgradeSpend(car, price);
        CarPerformanceStore.Purchase(car, part.Id);
    });

    /// <summary>Some of today's used cars, every rim on the shelf, and one of every exhaust and wing that fits.</summary>
    public static void FillGarage()
    {
        // Remembered so that the player's car can be made active again before BuyBoltOn, which
        // fits parts to the active car.
        string ownCar = CarInventory.ActiveCar!.instanceId;
        var listings = StoryMarket.UsedListings.Where(listing => !CarInventory.OwnsModel(listing.carId)).OrderBy(StoryMarket.UsedPrice);
        // The list is fixed before the first purchase, since buying changes which models are
        // owned.
        foreach (var listing in listings.Take(ExtraCars).ToList())
            Buy(listing.carId, StoryMarket.UsedPrice(listing), _ => StoryMarket.TryBuyUsed(listing));
        CarInventory.SetActive(ownCar);

        foreach (var rim in RimShopService.CurrentStockDefinitions)
            Buy(rim.Id, RimPricing.Silver(rim), price => RimInventory.Buy(rim, price));
        foreach (var exhaust in ContentRegistry.Exhausts) BuyBoltOn(ItemKind.Exhaust, exhaust.Id, ContentLocks.RequiredLevel(exhaust));
        foreach (var spoiler in ContentRegistry.Spoilers) BuyBoltOn(ItemKind.Spoiler, spoiler.Id, ContentLocks.RequiredLevel(spoiler));
        Earn(SilverLeftOver);
    }

    static void BuyBoltOn(ItemKind kind, string id, int level)
    {
        var car = CarInventory.ActiveCarDefinition;
        // Checked first, so no side work is driven to unlock a part that would not be bought.
        if (!BoltOnInventory.FitsCar(kind, id, car) || BoltOnInventory.IsStock(car, kind, id)) return;
        while (!ContentLocks.IsUnlocked(level)) SeasonPlayer.WinSideWork();
        Buy(id, BoltOnInventory.Price(kind), _ => BoltOnInventory.Buy(kind, id, forCar: car));
    }

    /// <summary>
    /// A null from the delegate means that the purchase failed.
    /// </summary>
    static void Buy(string what, int price, Func<int, object?> buy)
    {
        Earn(price);
        SeasonPlayer.Require(buy(price) != null, $"{what} could not be bought");
    }

    /// <summary>
    /// Raises the balance to this amount, not by it: with 15,000 in hand, asking for 20,000 needs
    /// only 5,000 more.
    /// </summary>
    static void Earn(int silver)
    {
        while (StoryEconomy.Cash < silver) SeasonPlayer.WinSideWork();
    }
}
