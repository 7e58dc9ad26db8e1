/*
 * Decides whether an item can be sold, writes its price on the pay button and takes the player
 * through the purchase. BuyFocusedItem picks the route: gold items go to the club's popup, locked
 * ones to a level skip, and the rest to an ordinary offer. The popups get callbacks, and a
 * successful sale reaches AfterPurchase, which reloads the list, redraws and brings down the
 * stamp. A level skip gets there through Delivered, once the save is committed.
 */
using Vantor.Audio;
using Vantor.UI.Garage;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// What is for sale to this player, for how much, and the purchase. Payment and delivery are the economy's.
public sealed partial class RetailStoreScreenView
{
    [Authored] Button buyButton;
    [Authored] PayButton payButton;
    [Authored] BoughtStamp boughtStamp;
    [Authored] UiRect boughtPlace;

    static string CrateNote => LocalizationService.Get(LocKey.UiStorePopupCrateNote, "It's yours now. Fit it to a car in the garage.");

    /// <summary>
    /// A gold price is enough by itself, with no look at stock or registry. Otherwise the item must
    /// exist in its registry, a rim must also be in today's stock, and a sticker must be
    /// purchasable. Null is never for sale.
    /// </summary>
    static bool CanBuy([NotNullWhen(true)] RetailStoreItem? item) => item != null && (item.GoldPrice > 0 || item.Department switch
    {
        RetailDepartment.Wheels => RimShopService.IsInStock(item.Id) && ContentRegistry.GetWheelById(item.Id) != null,
        RetailDepartment.Steering => ContentRegistry.GetSteeringWheelById(item.Id) != null,
        RetailDepartment.Hangers => ContentRegistry.GetHangerById(item.Id) != null,
        RetailDepartment.Stickers => ContentRegistry.GetStickerById(item.Id) is { IsPurchasable: true },
        _ => false,
    });

    static bool IsLevelLocked(RetailStoreItem item) => item != null && !ContentLocks.IsUnlocked(item.RequiredLevel);

    /// <summary>
    /// Gold takes precedence: an item with a gold price above 0 shows that alone, whatever its
    /// silver price.
    /// </summary>
    static string PriceText(RetailStoreItem item) => item.GoldPrice > 0 ? CurrencyIcons.Gold(item.GoldPrice) : CurrencyIcons.Silver(item.Price);

    /// <summary>
    /// The coupons and the gold cover that go with a silver price. WriteBuy and OfferPart both read
    /// them here, so the button and the popup work on the same terms.
    /// </summary>
    static (CouponCategory Coupons, CurrencyFlow Cover) TermsOf(RetailDepartment department) => department switch
    {
        RetailDepartment.Wheels => (CouponCategory.Rim, CurrencyFlow.Rims),
        RetailDepartment.Steering => (CouponCategory.SteeringWheel, CurrencyFlow.SteeringWheel),
        RetailDepartment.Stickers => (CouponCategory.Sticker, CurrencyFlow.Stickers),
        _ => (CouponCategory.Hanger, CurrencyFlow.Hangers),
    };

    void WriteBuy(RetailStoreItem item)
    {
        var (coupons, cover) = TermsOf(item.Department);
        if (item.GoldPrice > 0) payButton.Set(PriceText(item), ClubEconomy.CanAfford(item.GoldPrice));
        else GarageBill.Silver(item.Price, cover, coupons).ShowOn(payButton);
    }

    void BuyFocusedItem()
    {
        if (FocusedItem is not { } item || PopupService.Instance == null) return;

        // New stock may have taken it off the shelf while the player looked at it.
        if (!CanBuy(item)) RefreshFocusedItem();
        else if (item.GoldPrice > 0) BuyFromClub(item);
        else if (IsLevelLocked(item)) OfferLevelSkip(item);
        else if (item.Department == RetailDepartment.Stickers) BuySticker(item);
        else OfferPart(item);
    }

    void BuyFromClub(RetailStoreItem item) => ClubItemPurchase.Show(
        item.Id, item.DisplayName, LocalizationService.Format(LocKey.UiStorePopupClubSubtitle, "{subtitle} · Club", new { subtitle = item.Subtitle }),
        item.Icon, AfterPurchase, item.Department == RetailDepartment.Stickers
            ? LocalizationService.Get(LocKey.UiStorePopupClubStickerNote, "A copy goes into your drawer. Pick its color on the car.")
            : null);

    void OfferPart(RetailStoreItem item)
    {
        // The popup has three ways to confirm, and all end in CompletePurchase: plain with 0 and
        // 0, with coupons, or with coupons and approved gold. Price and permission are passed as
        // functions, so they can be asked again while the popup is open, when the stock or the
        // level may have changed.
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiStorePopupBuyPart, "Buy Part"), item.DisplayName, item.Price, () => CompletePurchase(item, 0, 0),
            PurchaseCurrency.Silver, item.Subtitle, item.Description, PurchaseOffer.OwnedNote(OwnedCount(item)), icon: item.Icon,
            couponEligibility: CouponEligibility.For(TermsOf(item.Department).Coupons),
            confirmedWithCoupons: coupons => CompletePurchase(item, coupons, 0),
            currentPrice: () => RetailStoreCatalog.CurrentSilverPrice(item.Department, item.Id),
            revalidate: () => CanBuy(item) && !IsLevelLocked(item) && !ClubContentAccess.IsClubItem(item.Id),
            coverFlow: TermsOf(item.Department).Cover,
            confirmedWithCover: (coupons, approvedGold) => CompletePurchase(item, coupons, approvedGold)));
    }

    void CompletePurchase(RetailStoreItem item, int coupons, int approvedGold)
    {
        // Stickers have no branch here, since BuyFocusedItem sends them elsewhere. A null result
        // means nothing was bought, and the screen then stays as it is.
        OwnedItemData? bought = item.Department switch
        {
            RetailDepartment.Wheels => RimInventory.Buy(ContentRegistry.GetWheelById(item.Id), item.Price, coupons, approvedGold),
            RetailDepartment.Steering =>
                SteeringWheelInventory.Buy(ContentRegistry.GetSteeringWheelById(item.Id), item.Price, coupons, approvedGold),
            RetailDepartment.Hangers => HangerInventory.Buy(ContentRegistry.GetHangerById(item.Id), item.Price, coupons, approvedGold),
            _ => null,
        };
        if (bought != null) AfterPurchase();
    }

    // Owning a thing lifts its level's lock, which the list has yet to learn.
    void AfterPurchase()
    {
        UIAudio.Play(UICue.Purchase);
        // This runs as a callback, so the screen may be hidden by now. The sound has played, but
        // nothing is redrawn.
        if (!Visible) return;
        // Rims keep their list, which belongs to the stored stockEnds and is replaced by Tick when
        // the stock changes.
        if (department != RetailDepartment.Wheels) items = ItemsOf(department);
        RefreshFocusedItem();
        // Comes after the redraw, because Refresh hides the stamp.
        boughtStamp.ComeDownOn(boughtPlace, department == RetailDepartment.Stickers ? null : CrateNote);
    }

    void OfferLevelSkip(RetailStoreItem item)
    {
        StickerDefinition? sticker = item.Department == RetailDepartment.Stickers ? ContentRegistry.GetStickerById(item.Id) : null;
        // A sticker is priced in the default finish, the same one that Deliver grants. Other items
        // keep their list price.
        int price = sticker == null ? item.Price : StoryPricing.StickerPrice(sticker, StickerFinishCatalog.Default.Id);
        string? note = sticker == null
            ? null
            : LocalizationService.Get(LocKey.UiStorePopupVinylNote, "One unused vinyl copy goes into your drawer.");
        LockedContentNotice.OfferSkip(item.RequiredLevel, item.DisplayName, item.DisplayName, price, Deliver, note, item.Icon);

        // Uses Grant and not Buy, because the price has already gone to OfferSkip. A department
        // without a branch gives null, which Delivered reports as false.
        bool Deliver() => Delivered(item.Department switch
        {
            RetailDepartment.Stickers => StickerInventory.Grant(sticker, StickerFinishCatalog.Default.Id, ItemAcquisitionSource.Store),
            RetailDepartment.Hangers => HangerInventory.Grant(ContentRegistry.GetHangerById(item.Id), ItemAcquisitionSource.Store),
            RetailDepartment.Steering =>
                SteeringWheelInventory.Grant(ContentRegistry.GetSteeringWheelById(item.Id), ItemAcquisitionSource.Store),
            _ => null,
        });
    }

    /// <summary>The last step of a payment that may still be rolled back, so the screen waits for the save.</summary>
    bool Delivered(OwnedItemData? copy)
    {
        // False tells the caller that nothing was handed over, and no celebration is queued.
        if (copy == null) return false;
        SaveCoordinator.AfterCommit(AfterPurchase);
        return true;
    }
}
