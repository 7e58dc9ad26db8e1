/*
 * Sells, stores and installs the stance kit, which is an inventory item until a car uses it up.
 * Installing marks a slot in the car's customization data and discards the item, so an installed
 * kit is known by the car's slot and no longer by an item. Two older camber kits and their slots
 * are still honoured: any of the three items can be installed, and any of the three slots counts
 * as installed. TryBuyAndInstall joins buying and installing in one transaction.
 */
namespace Vantor.Economy;

public enum TuningKit { Stance = 2 }

/// <summary>The stance kit: owned as an item, and used up by the car that it is installed on. Older camber kits count as one.</summary>
public static class TuningKits
{
    public const string StanceId = "suspension";
    public const string LegacyFrontCamberId = "camber_front";
    public const string LegacyRearCamberId = "camber_rear";
    public const string StanceSlot = "kit_suspension";
    public const string LegacyFrontCamberSlot = "kit_camber_front";
    public const string LegacyRearCamberSlot = "kit_camber_rear";

    const int KitPrice = 7500;    // Silver

    static readonly KeptAsset<Sprite> Picture = new("UI/Garage/stance_kit");

    public static Sprite? Icon => Picture.LoadOnce();

    public static int Price(TuningKit kit) => KitPrice;

    public static string DisplayName(TuningKit kit) => "Stance Kit";

    public static ItemKind KindOf(TuningKit kit) => ItemKind.SuspensionKit;

    public static string DefinitionIdOf(TuningKit kit) => StanceId;

    public static TuningKit CamberFor(bool front) => TuningKit.Stance;

    public static int LooseCount(TuningKit kit) => ItemInventory.CountOf(ItemKind.SuspensionKit, StanceId)
        + ItemInventory.CountOf(ItemKind.CamberKit, LegacyFrontCamberId)
        + ItemInventory.CountOf(ItemKind.CamberKit, LegacyRearCamberId);

    /// <summary>
    /// Camber kits go first, so older items are used up before a stance kit is touched.
    /// </summary>
    public static OwnedItemData? FirstLoose() => ItemInventory.FirstFree(ItemKind.CamberKit, LegacyFrontCamberId)
        ?? ItemInventory.FirstFree(ItemKind.CamberKit, LegacyRearCamberId)
        ?? ItemInventory.FirstFree(ItemKind.SuspensionKit, StanceId);

    /// <summary>
    /// One marked slot of the three is enough, so a car with just a front camber kit cannot take
    /// another kit.
    /// </summary>
    public static bool IsInstalled(CarDefinition? car, TuningKit kit) => car != null
        && (GarageCustomizationStore.GetKitInstalled(car, StanceSlot)
            || GarageCustomizationStore.GetKitInstalled(car, LegacyFrontCamberSlot)
            || GarageCustomizationStore.GetKitInstalled(car, LegacyRearCamberSlot));

    public static OwnedItemData? Grant(TuningKit kit, ItemAcquisitionSource source) => ItemInventory.Grant(KindOf(kit), StanceId, source);

    public static bool TryInstall(CarDefinition car, TuningKit kit)
    {
        // The item is picked before the transaction starts, and nothing is written when the car
        // has a kit or storage holds none.
        if (car == null || IsInstalled(car, kit) || FirstLoose() is not { } item) return false;
        return SaveCoordinator.Transact(SaveReason.Inventory, () =>
        {
            // The stance slot is marked whichever item was found, so a camber kit installed now
            // leaves the two older slots as they are.
            GarageCustomizationStore.SetKitInstalled(car, StanceSlot, installed: true);
            // The transaction's result is that of the discard, which ties the marked slot to the
            // item being used up.
            return ItemInventory.Discard(item.instanceId);
        });
    }

    /// <summary>
    /// The grant is tried only after the Silver is spent, and the purchase succeeds only when it
    /// yields an item.
    /// </summary>
    public static bool TryBuy(TuningKit kit, int approvedGold = 0) => SaveCoordinator.Transact(SaveReason.PartPurchase, () =>
        SilverCover.TrySpend(KitPrice, CurrencyFlow.TuningKit, detail: null, approvedGold)
        && ItemInventory.Grant(KindOf(kit), StanceId, ItemAcquisitionSource.Store, KitPrice) != null);

    /// <summary>Buys a kit only when none is in storage.</summary>
    public static bool TryBuyAndInstall(CarDefinition? car, TuningKit kit, int approvedGold = 0) => car != null && !IsInstalled(car, kit)
        && SaveCoordinator.Transact(
            SaveReason.PartPurchase, () => (FirstLoose() != null || TryBuy(kit, approvedGold)) && TryInstall(car, kit));
}
