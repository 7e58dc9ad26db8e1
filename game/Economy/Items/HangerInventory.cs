/*
 * Keeps hangers as owned items and mirrors them in the look that GarageCustomizationStore holds
 * for a car. A change goes to the item first; ItemMoves then calls SyncCar, which copies both
 * mounts to the look, and commits. Reconcile works the other way and makes items for hangers that
 * a car wears without one. It has to run before a move, because SyncCar would otherwise wipe such
 * a hanger from the look and it would be lost. The mount's number serves as the item's slot.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's hangers: one to each end of a car, each with the colours of its ring and strap.</summary>
public static class HangerInventory
{
    public const string RingColorSetting = "ring_color";
    public const string StrapColorSetting = "strap_color";

    const ItemKind Kind = ItemKind.Hanger;

    public static readonly IReadOnlyList<HangerMountPosition> Mounts = [HangerMountPosition.Front, HangerMountPosition.Rear];

    static readonly ItemMoves Moves = new(Kind, SyncCar);

    public static List<OwnedItemData> Owned
    {
        get
        {
            // Reading the list can therefore save and raise Changed. A listener that reads it
            // again finds the hangers already adopted, so this does not go round in circles.
            Reconcile();
            return ItemInventory.OfKind(Kind);
        }
    }

    public static OwnedItemData? FittedItem(OwnedCarData? car, HangerMountPosition mount) => FittedItem(car?.instanceId, mount);

    public static OwnedItemData? FittedItem(string? carInstanceId, HangerMountPosition mount) =>
        ItemInventory.FittedTo(carInstanceId, Kind, (int)mount);

    public static HangerDefinition? DefinitionOf(OwnedItemData item) =>
        item?.kind == Kind ? ContentRegistry.GetHangerById(item.definitionId) : null;

    public static int CountOf(HangerDefinition? hanger) => ItemInventory.CountOf(Kind, hanger?.Id);

    public static OwnedCarData? HolderOf(OwnedItemData item) => ItemMoves.HolderOf(item);

    /// <summary>
    /// Null and any slot but Rear read as Front, so the answer means something only for a fitted
    /// item.
    /// </summary>
    public static HangerMountPosition MountOf(OwnedItemData item) =>
        item?.fittedSlot == (int)HangerMountPosition.Rear ? HangerMountPosition.Rear : HangerMountPosition.Front;

    /// <summary>
    /// A hanger in the look still counts when it has no item. A null car gives false, so false
    /// alone does not prove that something hangs there.
    /// </summary>
    public static bool IsEmpty(OwnedCarData car, HangerMountPosition mount) =>
        car != null && FittedItem(car, mount) == null && string.IsNullOrEmpty(WornId(car, mount));

    public static string SettingFor(HangerColorChannel channel) =>
        channel == HangerColorChannel.Ring ? RingColorSetting : StrapColorSetting;

    public static PaintColor ColorOf(OwnedItemData? item, HangerColorChannel channel) =>
        HangerColorCatalog.GetById(item?.GetSetting(SettingFor(channel)), channel);

    public static bool Fit(OwnedItemData item, OwnedCarData car, HangerMountPosition mount)
    {
        Reconcile();
        return Moves.Fit(item, car, (int)mount);
    }

    public static bool Swap(OwnedItemData item, OwnedCarData car, HangerMountPosition mount)
    {
        Reconcile();
        return Moves.Swap(item, car, (int)mount);
    }

    public static bool RemoveFrom(OwnedCarData car, HangerMountPosition mount)
    {
        Reconcile();
        if (car == null || IsEmpty(car, mount)) return false;
        // A worn id that the registry does not know is never adopted, so Moves.Remove finds no
        // item and returns false. It still syncs the car, which clears the look, so the result
        // here is true.
        Moves.Remove(car, (int)mount);
        return true;
    }

    public static bool SetColor(OwnedCarData? car, HangerMountPosition mount, HangerColorChannel channel, string colorId)
    {
        Reconcile();
        if (FittedItem(car, mount) is not { } item) return false;
        // Stores the id of the colour that the catalogue returns, not the id passed in.
        item.SetSetting(SettingFor(channel), HangerColorCatalog.GetById(colorId, channel).Id);
        Moves.Commit(car!.instanceId);
        return true;
    }

    public static bool Discard(OwnedItemData item) => Moves.Discard(item);

    public static OwnedItemData? Grant(HangerDefinition? hanger, ItemAcquisitionSource source, int paidPrice = 0) =>
        ItemInventory.Grant(Kind, hanger?.Id, source, paidPrice);

    public static OwnedItemData? Buy(HangerDefinition? hanger, int price, int coupons = 0, int approvedGold = 0)
    {
        if (hanger == null || !ContentLocks.IsUnlocked(hanger)) return null;
        // The price that the caller was shown must still hold: an offer at 500 is refused once the
        // shop asks 450.
        if (price != RetailStoreCatalog.CurrentSilverPrice(RetailDepartment.Hangers, hanger.Id)) return null;
        return new ItemSale(CouponCategory.Hanger, CurrencyFlow.Hangers, hanger.Id, price)
            .Close(coupons, approvedGold, () => Grant(hanger, ItemAcquisitionSource.Store, price));
    }

    public static void SyncCar(string carInstanceId)
    {
        if (string.IsNullOrEmpty(carInstanceId)) return;
        string key = CarLoadoutKey.ForInstance(carInstanceId);
        foreach (var mount in Mounts)
        {
            var item = FittedItem(carInstanceId, mount);
            // An empty mount is written as blank. If the old id stayed in the look, the next
            // Reconcile would take it for a hanger without an item and make another.
            string ring = item == null ? "" : ColorOf(item, HangerColorChannel.Ring).Id;
            string strap = item == null ? "" : ColorOf(item, HangerColorChannel.Strap).Id;
            GarageCustomizationStore.SetHangerForKey(key, mount, item?.definitionId ?? "", ring, strap);
        }
    }

    public static void Reconcile() => ItemMoves.Reconcile(Reconcile);

    /// <summary>
    /// Adoption only adds items, so a higher count means a change that the caller has to commit.
    /// </summary>
    public static bool Reconcile(StorySaveData data)
    {
        int before = data.ownedItems.Count;
        foreach (var mount in Mounts)
        {
            foreach (var car in Moves.CarsWithout(data, (int)mount)) Adopt(data, car, mount);
        }
        return data.ownedItems.Count > before;
    }

    static void Adopt(StorySaveData data, OwnedCarData car, HangerMountPosition mount)
    {
        if (ContentRegistry.GetHangerById(WornId(car, mount)) is not { } hanger) return;
        var item = Moves.Adopt(data, car, hanger.Id, (int)mount);
        // The colours come over from the look, so that the next SyncCar writes the same ones back.
        foreach (var channel in Enum.GetValues<HangerColorChannel>())
            item.SetSetting(SettingFor(channel), GarageCustomizationStore.GetHangerColorIdForKey(ItemMoves.KeyOf(car), mount, channel));
    }

    static string WornId(OwnedCarData car, HangerMountPosition mount) =>
        GarageCustomizationStore.GetHangerIdForKey(ItemMoves.KeyOf(car), mount);
}
