/*
 * Manages steering wheels as owned items, with the fitted one mirrored into the car's saved look.
 * Moves carries out fitting, swapping, discarding and removing, and is given SyncCar to write the
 * wheel id for a car. Buy checks lock and price, then lets ItemSale join the payment to Grant.
 * Reconcile covers cars whose saved look names a wheel that has no item yet, and Owned runs it
 * before listing.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's steering wheels, one to a car.</summary>
public static class SteeringWheelInventory
{
    const ItemKind Kind = ItemKind.SteeringWheel;

    static readonly ItemMoves Moves = new(Kind, SyncCar);

    public static List<OwnedItemData> Owned
    {
        get
        {
            Reconcile();
            return ItemInventory.OfKind(Kind);
        }
    }

    public static OwnedItemData? FittedItem(OwnedCarData car) => FittedItem(car?.instanceId);

    public static OwnedItemData? FittedItem(string? carInstanceId) => ItemInventory.FittedTo(carInstanceId, Kind);

    public static SteeringWheelDefinition? DefinitionOf(OwnedItemData item) =>
        item?.kind == Kind ? ContentRegistry.GetSteeringWheelById(item.definitionId) : null;

    public static int CountOf(SteeringWheelDefinition? wheel) => ItemInventory.CountOf(Kind, wheel?.Id);

    public static OwnedCarData? HolderOf(OwnedItemData item) => ItemMoves.HolderOf(item);

    /// <summary>
    /// Needs both no item and no saved id. A car with a saved wheel that is not yet an item is not
    /// bare, so RemoveFrom still acts on it. A null car gives false.
    /// </summary>
    public static bool IsBare(OwnedCarData car) => car != null && FittedItem(car) == null && string.IsNullOrEmpty(WornId(car));

    public static bool Fit(OwnedItemData item, OwnedCarData car) => Moves.Fit(item, car);

    public static bool Swap(OwnedItemData item, OwnedCarData car) => Moves.Swap(item, car);

    public static bool Discard(OwnedItemData item) => Moves.Discard(item);

    public static bool RemoveFrom(OwnedCarData? car)
    {
        if (car == null || IsBare(car)) return false;
        Moves.Remove(car);
        return true;
    }

    public static OwnedItemData? Grant(SteeringWheelDefinition? wheel, ItemAcquisitionSource source, int paidPrice = 0) =>
        ItemInventory.Grant(Kind, wheel?.Id, source, paidPrice);

    public static OwnedItemData? Buy(SteeringWheelDefinition? wheel, int price, int coupons = 0, int approvedGold = 0)
    {
        if (wheel == null || !ContentLocks.IsUnlocked(wheel)) return null;
        // The shelf price is read again, and a sale at any other price is refused.
        if (price != RetailStoreCatalog.CurrentSilverPrice(RetailDepartment.Steering, wheel.Id)) return null;
        return new ItemSale(CouponCategory.SteeringWheel, CurrencyFlow.SteeringWheel, wheel.Id, price)
            .Close(coupons, approvedGold, () => Grant(wheel, ItemAcquisitionSource.Store, price));
    }

    public static void SyncCar(string carInstanceId)
    {
        if (string.IsNullOrEmpty(carInstanceId)) return;
        // An empty id is written when nothing is fitted, which is what IsBare looks for.
        string wheelId = FittedItem(carInstanceId)?.definitionId ?? "";
        GarageCustomizationStore.SetSteeringWheelIdForKey(CarLoadoutKey.ForInstance(carInstanceId), wheelId);
    }

    public static void Reconcile() => ItemMoves.Reconcile(Reconcile);

    public static bool Reconcile(StorySaveData data)
    {
        // Built in full before the first Adopt, so that the loop and the final count use the same
        // cars whatever Adopt changes. Ids without a known definition are left out.
        List<OwnedCarData> cars = [.. Moves.CarsWithout(data).Where(car => ContentRegistry.GetSteeringWheelById(WornId(car)) != null)];
        foreach (var car in cars) Moves.Adopt(data, car, WornId(car));
        return cars.Count > 0;
    }

    static string WornId(OwnedCarData car) => GarageCustomizationStore.GetSteeringWheelIdForKey(ItemMoves.KeyOf(car));
}
