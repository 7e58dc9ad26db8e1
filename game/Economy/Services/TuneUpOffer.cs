/*
 * Works out which parts the active car could take next and sells one of them without coupons.
 * PartsOnOffer is the single source of the offer: NextParts copies it for display, and TryBuy asks
 * it again before taking payment. Reads of the car's parts run inside a CarLoadoutKey scope for
 * the active car, which lasts until the method returns. ShouldShow decides whether the offer
 * appears after a race.
 */
using Vantor.App;
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The next performance parts for the active car, offered after a race whose workshop points would pay for one.</summary>
public static class TuneUpOffer
{
    /// <summary>
    /// One list shared by all callers, so a caller that needs the parts beyond the next call must
    /// copy them.
    /// </summary>
    static readonly List<VehicleUpgradeDefinition> offered = new(UpgradeSlots.Count);

    public static CarDefinition? Car => CarInventory.ActiveCarDefinition;

    /// <summary>The list is filled again by the next call. The engine step that picks the induction is left to the garage.</summary>
    public static IReadOnlyList<VehicleUpgradeDefinition> NextParts(CarDefinition? car)
    {
        offered.Clear();
        if (car == null) return offered;
        using var scope = CarLoadoutKey.Use(CarInventory.ActiveCar);
        // PartsOnOffer may return a lazy query; AddRange runs it to the end while the loadout
        // scope is still open.
        offered.AddRange(PartsOnOffer(car));
        return offered;
    }

    /// <summary>
    /// A plan that is null or has no maintenance part needs none.
    /// </summary>
    public static bool NeedsMaintenance(CarDefinition car, CarUpgradePlan plan) =>
        plan?.Maintenance != null && !CarPerformanceStore.IsPurchased(car, plan.Maintenance.Id);

    public static int CompletedStage(CarDefinition car)
    {
        using var scope = CarLoadoutKey.Use(CarInventory.ActiveCar);
        return CarPerformanceStore.CompletedStage(car);
    }

    public static bool CompletesStage(CarDefinition car, VehicleUpgradeDefinition? part)
    {
        if (car == null || part == null) return false;
        using var scope = CarLoadoutKey.Use(CarInventory.ActiveCar);
        return PerformanceShop.CompletesWorkingStage(car, part);
    }

    public static int Price(CarDefinition? car, VehicleUpgradeDefinition part) => StoryPricing.UpgradeCost(car, part);

    /// <summary>
    /// Points come first, as many as the default for this price and balance allows, and Silver pays
    /// what is left.
    /// </summary>
    public static (int Points, int Silver) Split(CarDefinition car, VehicleUpgradeDefinition part)
    {
        int price = Price(car, part);
        int points = EconomyFormulas.DefaultWorkshopPoints(price, WorkshopPoints.Balance);
        return (points, EconomyFormulas.SilverAfterWorkshopPoints(price, points));
    }

    public static bool Affordable(CarDefinition car, VehicleUpgradeDefinition part) =>
        part != null && WorkshopPoints.CanAffordPart(Price(car, part));

    public static bool PointsCover(CarDefinition? car, VehicleUpgradeDefinition part) =>
        part != null && new WorkshopPoints.PartQuote(Price(car, part)).EnoughPoints;

    /// <summary>
    /// A missing config fails the pattern and hides the offer. The cheap checks come first; the
    /// last one refills the shared list and needs at least one part whose price the points cover.
    /// </summary>
    public static bool ShouldShow(RaceConfig? config) =>
        config is { LoanerCar: null, IsCareerPartsRun: false }
        && StorySave.HasProfile && StoryRaceContext.LastWorkshopPointsAwarded > 0
        && MapCareerEvents.IsDone(MapCareerEvents.PartsRunId)
        && FeatureAccess.Resolve(FeatureId.GaragePerformanceParts).CanOpen
        && NextParts(Car).Any(part => PointsCover(Car, part));

    /// <summary>Refused when the price that the player was shown is no longer the price.</summary>
    public static bool TryBuy(CarDefinition car, VehicleUpgradeDefinition part, int price, int points)
    {
        if (car == null || part == null || car != Car || price != Price(car, part)) return false;
        using var scope = CarLoadoutKey.Use(CarInventory.ActiveCar);
        // The offer is worked out afresh, so a part that was bought or overtaken since it was
        // shown is refused.
        if (!PartsOnOffer(car).Any(next => CarUpgradePlan.Same(next.Id, part.Id))) return false;

        return SaveCoordinator.Transact(SaveReason.PerformanceUpgrade, () =>
        {
            // The zero is the number of coupons. Spend and purchase are recorded only after this
            // payment succeeds.
            if (!CouponPurchase.TryPaySplit(CouponCategory.Performance, 0, price, points, CurrencyFlow.PerformanceUpgrade, part.Id))
                return false;
            CarInventory.RecordUpgradeSpend(car, price);
            CarPerformanceStore.Purchase(car, part.Id);
            return true;
        });
    }

    static IEnumerable<VehicleUpgradeDefinition> PartsOnOffer(CarDefinition car)
    {
        var plan = CarUpgradePlan.For(car);
        // Outstanding maintenance is the sole offer until it is bought.
        if (NeedsMaintenance(car, plan)) return [plan.Maintenance!];
        // At most one part per slot; slots for which NextPart gives null drop out.
        return Enum.GetValues<UpgradeSlot>().Select(slot => NextPart(car, plan, slot)).OfType<VehicleUpgradeDefinition>();
    }

    static VehicleUpgradeDefinition? NextPart(CarDefinition car, CarUpgradePlan plan, UpgradeSlot slot)
    {
        int level = CarPerformanceStore.SlotLevel(car, slot) + 1;
        // While the path is open, the engine stops short of the first path level, because buying
        // that step would also mean choosing a path.
        bool picksInduction = slot == UpgradeSlot.Engine && level >= CarUpgradePlan.FirstPathLevel && CarPerformanceStore.IsPathOpen(car);
        if (picksInduction || !CarPerformanceStore.CanBuyLevel(car, level)) return null;
        var part = plan.Part(slot, level, CarPerformanceStore.GetPath(car));
        // Null also when the plan has no part at this level, as happens past the end of a slot.
        return part == null || CarPerformanceStore.IsPurchased(car, part.Id) ? null : part;
    }
}
