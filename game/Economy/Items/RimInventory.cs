/*
 * Manages rim sets as owned items and keeps them in step with the look saved for each car.
 * Fitting, swapping, discarding and removing go through Moves, which is built with SyncCar from
 * the paint half of the class. Buy takes Silver and Order takes Gold, and both end in Grant, which
 * paints the new set in factory colours before committing. Reconcile works the other way round:
 * where a car's saved look names special wheels but no item exists, it creates the item. Reads
 * that must not miss such a set, like Owned and CustomizableSet, reconcile first.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's rims. One item is a set of four with its own paint and tyres; a car without one runs its stock wheels.</summary>
public static partial class RimInventory
{
    /// <summary>
    /// Internal because TireInventory commits its tyre changes through the same object.
    /// </summary>
    internal static readonly ItemMoves Moves = new(ItemKind.Rim, SyncCar);

    public static List<OwnedItemData> Owned
    {
        get
        {
            Reconcile();
            return ItemInventory.OfKind(ItemKind.Rim);
        }
    }

    public static OwnedItemData? FittedItem(OwnedCarData? car) => FittedItem(car?.instanceId);

    public static OwnedItemData? FittedItem(string? carInstanceId) => ItemInventory.FittedTo(carInstanceId, ItemKind.Rim);

    /// <summary>
    /// Null for an item of another kind as well, so a caller may pass in any item.
    /// </summary>
    public static WheelDefinition? DefinitionOf(OwnedItemData? item) =>
        item?.kind == ItemKind.Rim ? ContentRegistry.GetWheelById(item.definitionId) : null;

    public static int CountOf(WheelDefinition? wheel) => ItemInventory.CountOf(ItemKind.Rim, wheel?.Id);

    public static OwnedCarData? HolderOf(OwnedItemData rim) => ItemMoves.HolderOf(rim);

    public static bool IsStockRimId(string? wheelId) => ContentRegistry.IsDefaultWheel(ContentRegistry.GetWheelById(wheelId));

    /// <summary>
    /// Having no fitted item is not enough: the saved look may still name a special wheel that
    /// Reconcile has not yet made into an item.
    /// </summary>
    public static bool IsOnStock(OwnedCarData? car) =>
        car != null && FittedItem(car) == null && IsStockFor(car, GarageCustomizationStore.GetWheelIdForKey(ItemMoves.KeyOf(car)));

    /// <summary>The set on a car that paint and tyres can be changed on. Stock wheels are none.</summary>
    public static OwnedItemData? CustomizableSet(OwnedCarData? car)
    {
        // Reconciles only when no set is found, then looks again, since that pass may just have
        // created one from the saved look.
        if (FittedItem(car) == null) Reconcile();
        return FittedItem(car);
    }

    public static bool IsStockLocked(OwnedCarData car) => CustomizableSet(car) == null;

    public static bool IsGrantedOnly(OwnedItemData? rim) => DefinitionOf(rim) is { Exclusive: true };

    /// <summary>
    /// Exclusive wheels keep their finish; Repaint checks this before it writes.
    /// </summary>
    public static bool IsFinishLocked(OwnedItemData? rim) => IsGrantedOnly(rim);

    public static bool IsFinishLocked(OwnedCarData car) => IsFinishLocked(CustomizableSet(car));

    public static bool Fit(OwnedItemData rim, OwnedCarData car) => Moves.Fit(rim, car);

    public static bool Swap(OwnedItemData rim, OwnedCarData car) => Moves.Swap(rim, car);

    public static bool Discard(OwnedItemData rim) => Moves.Discard(rim);

    public static bool RemoveFrom(OwnedCarData? car)
    {
        // A car whose saved look names special wheels is let through even without an item, because
        // IsOnStock is false for it.
        if (car == null || IsOnStock(car)) return false;
        Moves.Remove(car);
        return true;
    }

    /// <summary>
    /// Default wheels never become items through here, as a car without a set already runs on
    /// stock.
    /// </summary>
    public static OwnedItemData? Grant(WheelDefinition? wheel, ItemAcquisitionSource source, int paidPrice = 0) =>
        wheel == null || ContentRegistry.IsDefaultWheel(wheel) ? null : GrantWithFactoryAppearance(wheel, source, paidPrice);

    public static OwnedItemData? GrantWithFactoryAppearance(WheelDefinition wheel, ItemAcquisitionSource source, int paidPrice = 0)
    {
        if (wheel == null || ItemInventory.GrantInternal(StorySave.Data, ItemKind.Rim, wheel.Id, source, paidPrice) is not { } rim)
            return null;
        // Null ids select the wheel's defaults. The paint is written before the commit, so the set
        // is not committed unpainted.
        InitializeAppearance(rim, wheel, finishId: null, colorId: null);
        ItemInventory.Commit();
        return rim;
    }

    /// <summary>For Silver, from today's shelf, and only at the price that the player was shown.</summary>
    public static OwnedItemData? Buy(WheelDefinition? wheel, int price, int coupons = 0, int approvedGold = 0)
    {
        // The price is worked out again and must equal the one passed in: if the player saw 900
        // and it is now 950, nothing is sold.
        if (wheel == null || price != RimPricing.Silver(wheel) || !RimShopService.IsInStock(wheel.Id)) return null;
        return new ItemSale(CouponCategory.Rim, CurrencyFlow.Rims, wheel.Id, price)
            .Close(coupons, approvedGold, () => Grant(wheel, ItemAcquisitionSource.Store, price));
    }

    /// <summary>For Gold, out of the catalogue, whether or not it is on the shelf.</summary>
    public static OwnedItemData? Order(WheelDefinition wheel, int goldPrice)
    {
        if (wheel == null || goldPrice <= 0 || ContentRegistry.IsDefaultWheel(wheel) || goldPrice != RimPricing.Gold(wheel)) return null;
        // Spending and granting share one scope. A refused payment returns before Complete is
        // reached.
        using var scope = SaveCoordinator.BeginMutation(SaveReason.RimOrder);
        if (!ClubEconomy.TrySpendGold(goldPrice, CurrencyFlow.Rims, "order " + wheel.Id)) return null;
        // No paid price is passed, so the set records 0 although Gold was spent.
        var rim = Grant(wheel, ItemAcquisitionSource.Store);
        scope.Complete();
        return rim;
    }

    public static void Reconcile() => ItemMoves.Reconcile(Reconcile);

    /// <summary>Makes a set of the rims that a car came with, painted and shod as the car wears them.</summary>
    public static bool Reconcile(StorySaveData data)
    {
        bool changed = false;
        foreach (var car in Moves.CarsWithout(data))
        {
            string key = ItemMoves.KeyOf(car);
            var wheel = ContentRegistry.GetWheelById(GarageCustomizationStore.GetWheelIdForKey(key));
            // Stock wheels are left without an item, and so is an id that the registry no longer
            // knows.
            if (wheel == null || IsStockFor(car, wheel.Id)) continue;
            // Adopt makes the item first; AdoptLook then needs the same key to copy over paint,
            // lip and tyres.
            AdoptLook(Moves.Adopt(data, car, wheel.Id), wheel, key);
            changed = true;
        }
        return changed;
    }

    /// <summary>
    /// Three cases count as stock: no id, a default wheel, and the wheel that this car's model
    /// comes with. The last depends on the car, so one wheel can be stock on one model and a
    /// separate set on another.
    /// </summary>
    static bool IsStockFor(OwnedCarData car, string wheelId) =>
        string.IsNullOrEmpty(wheelId) || IsStockRimId(wheelId) || wheelId == CarInventory.DefinitionOf(car)?.StockWheel?.Id;
}
