/*
 * Words the status line for a store item from how many copies the player owns, the rim stock, the
 * level lock and the gold price. FocusStatus answers for wheels without a gold price and passes
 * the rest to OwnedStatus, which in turn leaves stickers to StickerStatus. OwnedCount supplies the
 * number to both, and Counted puts it into the text.
 */
namespace Vantor.UI.Stores;

// The line that says whether the player may have an item, and has it.
public sealed partial class RetailStoreScreenView
{
    /// <summary>
    /// The department decides which inventory is asked, since an id is looked up in that
    /// department's registry. A null item has no department, so it falls to the last arm and counts
    /// as 0.
    /// </summary>
    static int OwnedCount(RetailStoreItem item) => item?.Department switch
    {
        RetailDepartment.Wheels => RimInventory.CountOf(ContentRegistry.GetWheelById(item.Id)),
        RetailDepartment.Steering => SteeringWheelInventory.CountOf(ContentRegistry.GetSteeringWheelById(item.Id)),
        RetailDepartment.Hangers => HangerInventory.CountOf(ContentRegistry.GetHangerById(item.Id)),
        RetailDepartment.Stickers => StickerInventory.CountOf(ContentRegistry.GetStickerById(item.Id)),
        _ => 0,
    };

    static string FocusStatus(RetailStoreItem item)
    {
        // The pattern needs an item that is not null, so a null one goes to OwnedStatus along with
        // priced and non-wheel items.
        if (item is not { Department: RetailDepartment.Wheels, GoldPrice: 0 }) return OwnedStatus(item);
        int owned = OwnedCount(item);
        return (RimShopService.IsInStock(item.Id), owned > 0) switch
        {
            (true, false) => LocalizationService.Get(LocKey.UiStoreOwnedStockIn, "IN STOCK"),
            (false, false) => LocalizationService.Get(LocKey.UiStoreOwnedStockOut, "OUT OF STOCK"),
            (true, true) => Counted(LocKey.UiStoreOwnedStockInOwned, "IN STOCK · YOU OWN {owned}", owned),
            (false, true) => Counted(LocKey.UiStoreOwnedStockOutOwned, "OUT OF STOCK · YOU OWN {owned}", owned),
        };
    }

    static string OwnedStatus(RetailStoreItem item)
    {
        // The order of the checks decides what is read: a level-locked item shows its level even
        // if the player owns two, and a gold price comes before the sticker wording.
        int owned = OwnedCount(item);
        if (IsLevelLocked(item))
            return LocalizationService.Format(
                LocKey.UiStoreOwnedLevelLocked, "LEVEL {level} · OR GET IT NOW WITH GOLD", new { level = item.RequiredLevel });
        if (item?.GoldPrice > 0)
            return owned == 0
                ? LocalizationService.Get(LocKey.UiStoreOwnedClubFirst, "CLUB ITEM · EACH COPY IS ONE CAR'S WORTH")
                : Counted(LocKey.UiStoreOwnedClubOwned, "CLUB ITEM · YOU OWN {owned} · BUY ANOTHER FOR A SECOND CAR", owned);
        if (item?.Department == RetailDepartment.Stickers) return StickerStatus(item, owned);
        // With no copies, an item that can't be tried on gets an empty line, as there is no
        // preview to suggest.
        return owned switch
        {
            0 when !CanTryOn(item) => "",
            0 => LocalizationService.Get(LocKey.UiStoreOwnedPreviewBeforeBuying, "PREVIEW IT ON YOUR CAR BEFORE BUYING"),
            1 => Counted(LocKey.UiStoreOwnedOtherOne, "YOU OWN ONE · BUY ANOTHER FOR A SECOND CAR", owned),
            _ => Counted(LocKey.UiStoreOwnedOtherMany, "YOU OWN {owned} OF THEM · BUY ANOTHER FOR A SECOND CAR", owned),
        };
    }

    static string StickerStatus(RetailStoreItem item, int owned)
    {
        // Copies in hand come first, so discovery matters only at a count of 0: a known design
        // reads as out of stock, an unknown one as sealed.
        if (owned > 0) return Counted(LocKey.UiStoreOwnedStickerUnused, "{owned} UNUSED · DESIGN SAVED IN YOUR GARAGE", owned);
        return StickerInventory.HasDiscovered(item.Id)
            ? LocalizationService.Get(LocKey.UiStoreOwnedStickerOut, "OUT OF STOCK · DESIGN SAVED IN YOUR GARAGE")
            : LocalizationService.Get(LocKey.UiStoreOwnedStickerSealed, "SEALED STICKER · BUY ONE TO ADD THE DESIGN");
    }

    static string Counted(string key, string english, int owned) =>
        LocalizationService.Format(key, english, new { owned = LocaleFormatting.Integer(owned) });
}
