using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The moves that all kinds of item share. After each, the look of every car that it touched is written again.</summary>
internal sealed class ItemMoves(ItemKind kind, Action<string> syncCar)
{
    public static OwnedCarData? HolderOf(OwnedItemData item) => CarInventory.GetByInstanceId(item?.fittedCarInstanceId);

    public static string KeyOf(OwnedCarData car) => CarLoadoutKey.ForInstance(car.instanceId);

    public static void Reconcile(Func<StorySaveData, bool> pass)
    {
        if (pass(StorySave.Data)) ItemInventory.Commit();
    }

    /// <summary>A part that a car wears without its being an item would be neither listed, paid for nor returned.</summary>
    public static void ReconcileLooks()
    {
        RimInventory.Reconcile();
        SteeringWheelInventory.Reconcile();
        HangerInventory.Reconcile();
        BoltOnInventory.Reconcile();
    }

    /// <summary>The owned cars that carry no item of this kind in a slot.</summary>
    public IEnumerable<OwnedCarData> CarsWithout(StorySaveData data, int slot = 0) => data.ownedCars
        .Where(car => !string.IsNullOrEmpty(car?.instanceId))
        .Where(car => !data.ownedItems.Exists(item => item?.kind == kind && item.SitsOn(car.instanceId, slot)));

    /// <summary>Makes an item of a part that a car wears without one.</summary>
    public OwnedItemData Adopt(StorySaveData data, OwnedCarData car, string definitionId, int slot = 0)
    {
        var item = ItemInventory.GrantInternal(data, kind, definitionId, ItemAcquisitionSource.WithCar)!;
        (item.fittedCarInstanceId, item.fittedSlot) = (car.instanceId, slot);
        return item;
    }

    /// <summary>What the car wore goes to storage.</summary>
    public bool Fit(OwnedItemData item, OwnedCarData? car, int slot = 0) => Move(item, car, slot, exchange: false);

    /// <summary>What the car wore goes where the item came from.</summary>
    public bool Swap(OwnedItemData item, OwnedCarData car, int slot = 0) => Move(item, car, slot, exchange: true);

    /// <summary>True when an item was fitted.</summary>
    public bool Remove(OwnedCarData car, int slot = 0)
    {
        var item = ItemInventory.FittedTo(car.instanceId, kind, slot);
        item?.Loosen();
        Commit(car.instanceId);
        return item != null;
    }

    public bool Discard(OwnedItemData item)
    {
        if (ItemInventory.Live(item, kind) is not { } owned) return false;
        string carInstanceId = owned.fittedCarInstanceId;
        owned.Loosen();
        StorySave.Data.ownedItems.Remove(owned);
        Commit(carInstanceId);
        return true;
    }

    public void Commit(params ReadOnlySpan<string> touchedCars)
    {
        foreach (string carInstanceId in touchedCars)
        {
            if (!string.IsNullOrEmpty(carInstanceId)) syncCar(carInstanceId);
        }
        ItemInventory.Commit();
    }

    bool Move(OwnedItemData item, OwnedCarData? car, int slot, bool exchange)
    {
        if (ItemInventory.Live(item, kind) is not { } owned || car == null || owned.SitsOn(car.instanceId, slot)) return false;
        var (formerCar, formerSlot) = (owned.fittedCarInstanceId, owned.fittedSlot);
        var displaced = ItemInventory.FitInternal(owned, car.instanceId, slot);
        if (exchange) ItemInventory.FitInternal(displaced, formerCar, formerSlot);
        Commit(car.instanceId, formerCar);
        return true;
    }
}
