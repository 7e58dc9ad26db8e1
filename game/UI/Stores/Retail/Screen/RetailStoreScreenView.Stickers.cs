/*
 * Takes a sticker purchase from the buy button to the drawer. BuySticker checks that the player
 * can pay at all, then PromptStickerFinish lists the finishes with a button for each. An unlocked
 * finish leads to OfferSticker and on to CompleteStickerPurchase, while a locked one leads to
 * OfferFinishSkip, which sells the unlocking for gold. The sticker, the finish and the price
 * travel along in the buttons' closures, so the view keeps no state between the popups.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Stores;

// A sticker is bought in a finish, and each finish has a price and a level of its own.
public sealed partial class RetailStoreScreenView
{
    static string BuyStickerHeading => LocalizationService.Get(LocKey.UiStorePopupBuySticker, "Buy Sticker");

    void BuySticker(RetailStoreItem item)
    {
        // One sticker coupon is enough to go on, even when the silver quote can't be met. This
        // check uses the item's own price; the price of each finish is worked out later. Without
        // either means, the offer is shown with no confirm action.
        bool canPay = SilverCover.Quote(item.Price, CurrencyFlow.Stickers).Affordable || CouponWallet.GetCount(CouponCategory.Sticker) > 0;
        if (canPay) PromptStickerFinish(item);
        else PurchasePopup.Show(new PurchaseOffer(
            BuyStickerHeading, item.DisplayName, item.Price, confirmed: null, PurchaseCurrency.Silver, item.Subtitle, icon: item.Icon));
    }

    void PromptStickerFinish(RetailStoreItem item)
    {
        // Without a definition there are no finish prices to work out, so nothing opens.
        if (ContentRegistry.GetStickerById(item.Id) is not { } sticker) return;
        var (buttons, locks) = (new List<PopupButtonDefinition>(), new List<string>());
        foreach (StickerFinish finish in StickerFinishCatalog.All)
        {
            // Both values are declared inside the loop, so each button's closure keeps those of
            // its own finish.
            int level = ContentLocks.RequiredLevelForStickerFinish(finish.Id), price = StoryPricing.StickerPrice(sticker, finish.Id);
            if (ContentLocks.IsUnlocked(level))
            {
                buttons.Add(new(LocalizationService.Format(LocKey.UiStorePopupFinishButton, "{finish}\n{price}",
                    new { finish = finish.DisplayName.ToUpperInvariant(), price = CurrencyIcons.Silver(price) }),
                    _ => OfferSticker(item, sticker, finish, price)));
                continue;
            }
            // The button has room for the level only in short form, so the full sentence is
            // gathered here and joined to the message below.
            locks.Add(LocalizationService.Format(
                LocKey.UiStorePopupFinishLocked, "{finish} unlocks at level {level}.", new { finish = finish.DisplayName, level }));
            // The label shows the gold that skipping costs, but the silver price is what goes on
            // to OfferFinishSkip. Passing the gold figure there would mix up the two currencies.
            buttons.Add(new(LocalizationService.Format(LocKey.UiStorePopupFinishButtonLocked, "{finish} · LVL {level}\n{price}",
                new { finish = finish.DisplayName.ToUpperInvariant(), level, price = CurrencyIcons.Gold(ContentLocks.SkipGold(price)) }),
                _ => OfferFinishSkip(item, sticker, finish, level, price)));
        }
        buttons.Add(new(LocalizationService.Get(LocKey.UiStorePopupCancel, "CANCEL"), style: PopupButtonStyle.Cancel));
        string message = LocalizationService.Format(LocKey.UiStorePopupFinishPick,
            "{name}: pick the finish you want it in.\n\nThe finish stays. You can still recolor it on the car.",
            new { name = item.DisplayName.ToUpperInvariant() });
        // The sentences are parted by spaces in one paragraph of their own. With no locked finish
        // the message ends without a blank paragraph.
        if (locks.Count > 0) message += "\n\n" + string.Join(' ', locks);
        PopupService.Instance.Show(new PopupRequest(BuyStickerHeading, message, buttons));
    }

    /// <summary>
    /// The given price is the one worked out when the finishes were listed. The offer also carries
    /// a function that works it out afresh, and a check that neither the item nor the finish is
    /// locked, so both can be asked again while the popup is open.
    /// </summary>
    void OfferSticker(RetailStoreItem item, StickerDefinition sticker, StickerFinish finish, int price)
    {
        PurchasePopup.Show(new PurchaseOffer(
            BuyStickerHeading, sticker.DisplayName, price, () => Complete(0, 0), PurchaseCurrency.Silver,
            LocalizationService.Format(LocKey.UiStorePopupStickerCategory, "Sticker · {finish} finish", new { finish = finish.DisplayName }),
            note: LocalizationService.Get(LocKey.UiStorePopupFinishKeptNote, "The finish stays. You can still recolor it on the car."),
            icon: item.Icon ?? sticker.Sprite, couponEligibility: CouponEligibility.For(CouponCategory.Sticker),
            confirmedWithCoupons: coupons => Complete(coupons, 0),
            currentPrice: () => StoryPricing.StickerPrice(sticker, finish.Id),
            revalidate: () => !IsLevelLocked(item) && ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForStickerFinish(finish.Id)),
            coverFlow: CurrencyFlow.Stickers, confirmedWithCover: Complete));

        // The three ways of confirming end here: plain silver passes (0, 0), coupons pass
        // (coupons, 0), and the cover passes both numbers. The parameter order must stay, because
        // the method itself is handed over as confirmedWithCover.
        void Complete(int coupons, int approvedGold) => CompleteStickerPurchase(sticker, finish, coupons, approvedGold);
    }

    void CompleteStickerPurchase(StickerDefinition sticker, StickerFinish finish, int coupons, int approvedGold)
    {
        // A null result means that no sticker was bought. AfterPurchase is then skipped, and the
        // player is told the finish's full silver price, worked out again for the message.
        if (StickerInventory.Buy(sticker, finish.Id, coupons, approvedGold) != null)
        {
            AfterPurchase();
            return;
        }
        PopupService.Instance.ShowMessage(
            LocalizationService.Get(LocKey.UiStorePopupNotEnoughSilver, "Not Enough Silver"),
            LocalizationService.Format(LocKey.UiStorePopupShortSilver, "{sticker} in {finish} costs {price} Silver.", new
            {
                sticker = sticker.DisplayName, finish = finish.DisplayName,
                price = LocaleFormatting.Integer(StoryPricing.StickerPrice(sticker, finish.Id)),
            }));
    }

    // Paying lifts the finish's lock for good, and a copy comes with it.
    void OfferFinishSkip(RetailStoreItem item, StickerDefinition sticker, StickerFinish finish, int level, int price) =>
        LockedContentNotice.OfferSkip(
            level, LocalizationService.Format(LocKey.UiStorePopupFinishStickers, "{finish} stickers", new { finish = finish.DisplayName }),
            sticker.DisplayName, price, () =>
            {
                // The lock is lifted under the finish's id and not the sticker's, so it opens that
                // finish for other stickers too. The copy is then granted directly, without going
                // through StickerInventory.Buy, and the outcome of the grant goes back through
                // Delivered.
                ContentLocks.Lift(ContentLocks.StickerFinishKey, finish.Id);
                return Delivered(StickerInventory.Grant(sticker, finish.Id, ItemAcquisitionSource.Store));
            },
            LocalizationService.Get(LocKey.UiStorePopupFinishCopyNote, "A copy goes into your drawer."), item.Icon);
}
