/*
 * Checks and carries out the purchase of upgrade parts and the change of an engine's path. TryBuy
 * and TryConvert work inside SaveCoordinator.Transact and take payment through Pay before they
 * change CarPerformanceStore, so a refused payment leaves parts and path as they were. The cost
 * passed in must equal what StoryPricing asks now. SetupPart, BuildOn and CompletesWorkingStage
 * only read the store and the plan.
 */
using Vantor.App;

namespace Vantor.Economy;

/// <summary>Sells the parts of a car's upgrade plan, strictly in their order, and the choice and change of its engine's path.</summary>
public static class PerformanceShop
{
    /// <summary>The engine part that stands for a path: the first of it, or the one that a conversion would leave on top.</summary>
    public static VehicleUpgradeDefinition? SetupPart(CarDefinition car, InductionPath path) =>
        CarUpgradePlan.For(car).Part(UpgradeSlot.Engine, SetupLevel(car), path);

    public static bool IsRevisionPart(VehicleUpgradeDefinition part) => part != null && CarUpgradePlan.IsMaintenance(part);

    /// <summary>
    /// Counts the unbought pieces in the kit of the stage after the last completed one, and needs
    /// exactly one. With stage 2 complete it looks at stage 3, but never past MaxStageIndex.
    /// </summary>
    public static bool CompletesWorkingStage(CarDefinition car, VehicleUpgradeDefinition part)
    {
        if (IsRevisionPart(part) || CarPerformanceStore.IsPurchased(car, part.Id)) return false;
        int stage = Math.Min(CarPerformanceStore.CompletedStage(car) + 1, CarUpgradePlan.MaxStageIndex);
        var kit = CarUpgradePlan.For(car).KitFor(stage, CarPerformanceStore.GetPath(car));
        return kit.Count(piece => !CarPerformanceStore.IsPurchased(car, piece.Id)) == 1;
    }

    /// <summary>The car's build as it would be on a path.</summary>
    public static List<VehicleUpgradeDefinition> BuildOn(CarDefinition? car, InductionPath path)
    {
        var plan = CarUpgradePlan.For(car);
        // Keeps parts the plan can't locate, parts of other slots and engine parts below level 1.
        // The rest of the engine is left out here because it is rebuilt for the path asked for.
        var kept = CarPerformanceStore.GetInstalled(car)
            .Where(part => !plan.TryLocate(part.Id, out var slot, out int level, out _) || slot != UpgradeSlot.Engine || level < 1);
        // Runs from level 1 to the setup level, so an engine at level 3 gets levels 1, 2 and 3 of
        // the path. Levels without a part drop out in OfType below.
        var engine = Enumerable.Range(1, SetupLevel(car)).Select(level => plan.Part(UpgradeSlot.Engine, level, path));
        return [.. kept, .. engine.OfType<VehicleUpgradeDefinition>()];
    }

    /// <param name="cost">The price that the player was shown; any other is refused.</param>
    /// <param name="path">Given when this part is the first of the path that the player chooses.</param>
    public static bool TryBuy(
        CarDefinition car, VehicleUpgradeDefinition part, int cost, int coupons, int workshopPoints, InductionPath? path = null)
    {
        // A path can be chosen only while it is still open; a later change has to go through
        // TryConvert.
        if (path != null && !CarPerformanceStore.IsPathOpen(car)) return false;
        return SaveCoordinator.Transact(SaveReason.PerformanceUpgrade, () =>
        {
            if (!PayForPart(car, part, cost, coupons, workshopPoints)) return false;
            // The path is set before the purchase is recorded, and only once the payment has gone
            // through.
            if (path is { } chosen) CarPerformanceStore.ChoosePath(car, chosen);
            CarPerformanceStore.Purchase(car, part.Id);
            return true;
        });
    }

    public static bool TryConvert(CarDefinition car, InductionPath path, int fee, int workshopPoints)
    {
        if (car == null || path == CarPerformanceStore.GetPath(car) || fee != StoryPricing.ConversionCost(car)) return false;
        return SaveCoordinator.Transact(SaveReason.PerformanceUpgrade, () =>
        {
            // A conversion that costs nothing skips payment altogether, so no spend is recorded
            // for it.
            if (fee > 0 && !Pay(car, fee, 0, workshopPoints, "convert_" + path.ToString().ToLowerInvariant())) return false;
            CarPerformanceStore.Convert(car, path);
            return true;
        });
    }

    /// <summary>
    /// An engine below the first path level is treated as if it had reached it, since lower levels
    /// don't yet tell the paths apart.
    /// </summary>
    static int SetupLevel(CarDefinition? car) =>
        Math.Max(CarPerformanceStore.SlotLevel(car, UpgradeSlot.Engine), CarUpgradePlan.FirstPathLevel);

    static bool PayForPart(CarDefinition car, VehicleUpgradeDefinition part, int cost, int coupons, int workshopPoints)
    {
        // A null part counts as no revision here, so it passes the feature check for performance
        // parts and is refused on the line after.
        bool revision = IsRevisionPart(part);
        if (!FeatureAccess.Resolve(revision ? FeatureId.GarageMaintenance : FeatureId.GaragePerformanceParts).CanOpen) return false;
        if (part == null || car != SelectionState.SelectedCar || CarPerformanceStore.IsPurchased(car, part.Id)) return false;
        // Maintenance accepts no coupons and skips the slot order; any other part must be the very
        // next level of its slot.
        if (cost != StoryPricing.UpgradeCost(car, part) || (revision ? coupons != 0 : !IsNextInSlot(car, part))) return false;
        return Pay(car, cost, coupons, workshopPoints, part.Id);
    }

    static bool IsNextInSlot(CarDefinition car, VehicleUpgradeDefinition part) =>
        CarUpgradePlan.For(car).TryLocate(part.Id, out var slot, out int level, out _)
        && CarPerformanceStore.CanBuyLevel(car, level) && CarPerformanceStore.SlotLevel(car, slot) + 1 == level;

    static bool Pay(CarDefinition car, int price, int coupons, int workshopPoints, string detail)
    {
        const CurrencyFlow Flow = CurrencyFlow.PerformanceUpgrade;
        if (!CouponPurchase.TryPaySplit(CouponCategory.Performance, coupons, price, workshopPoints, Flow, detail)) return false;
        // The whole price is recorded as spent on the car, including what coupons and workshop
        // points covered.
        CarInventory.RecordUpgradeSpend(car, price);
        return true;
    }
}
