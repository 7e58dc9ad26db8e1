/*
 * Routes a tapped rim to one of three popups: club items first, then Silver for rims on today's
 * shelf, then Gold for a special order. Every confirmation ends in Complete, which redraws the
 * page and stamps the rim's picture. The page list and the pooled entries it searches are filled
 * by BuildPage and FillLineup.
 */
using Vantor.Audio;
using Vantor.UI.Popups;

namespace Vantor.UI.Stores;

// The three ways to a set of rims: the club, today's shelf, and a special order.
public sealed partial class RimCatalogScreenView
{
    const string YoursNote = "It's yours now. Fit it to a car in the garage.";

    [Authored] BoughtStamp boughtStamp;

    static string? OwnedNote(WheelDefinition rim) => PurchaseOffer.OwnedNote(RimInventory.CountOf(rim));

    void OnTileTapped(int index)
    {
        // An index past the end of the page, as after OnHide has cleared it, yields no rim and the
        // tap is dropped.
        if (page.ElementAtOrDefault(index) is not { } rim || PopupService.Instance == null) return;
        string name = NameOf(rim).ToUpperInvariant();
        if (ClubContentAccess.IsClubItem(rim.Id)) ClubItemPurchase.Show(rim.Id, name, "Rims · Club", rim.PreviewImage, () => Complete(rim));
        else if (RimShopService.IsInStock(rim.Id)) OfferPurchase(rim, name);
        else OfferOrder(rim, name);
    }

    void OfferPurchase(WheelDefinition rim, string name)
    {
        int price = RimPricing.Silver(rim);
        PurchasePopup.Show(new PurchaseOffer(
            "Buy Rims", name, price, () => Complete(rim, RimInventory.Buy(rim, price)), PurchaseCurrency.Silver, "Rims · in stock today",
            highlight: OwnedNote(rim), icon: rim.PreviewImage, couponEligibility: CouponEligibility.For(CouponCategory.Rim),
            confirmedWithCoupons: coupons => Buy(coupons, 0), currentPrice: () => RimPricing.Silver(rim),
            revalidate: () => RimShopService.IsInStock(rim.Id), coverFlow: CurrencyFlow.Rims, confirmedWithCover: Buy));

        // Reads the Silver price afresh when it runs. The path with coupons alone passes 0 as
        // approvedGold.
        void Buy(int coupons, int approvedGold) => Complete(rim, RimInventory.Buy(rim, RimPricing.Silver(rim), coupons, approvedGold));
    }

    void OfferOrder(WheelDefinition rim, string name)
    {
        int gold = RimPricing.Gold(rim);
        PurchasePopup.Show(new PurchaseOffer(
            "Order Rims", name, gold, () => Complete(rim, RimInventory.Order(rim, gold)), PurchaseCurrency.Gold, "Rims · special order",
            detail: "Not on the shelf today, so this is a special order.", highlight: OwnedNote(rim),
            shortNote: $"{PurchaseOffer.GoldShortNote} Or wait for it to come back into stock and pay Silver.", icon: rim.PreviewImage, confirmLabel: "ORDER"));
    }

    void Complete(WheelDefinition rim, OwnedItemData? bought)
    {
        // A null result means nothing was bought, so there is no sound, redraw or stamp.
        if (bought != null) Complete(rim);
    }

    void Complete(WheelDefinition rim)
    {
        UIAudio.Play(UICue.Purchase);
        if (!Visible) return;
        // BuildPage hides the old stamp, so it must run before the new one comes down. It can also
        // reorder the page, so the index is looked up afterwards.
        BuildPage();
        int index = page.IndexOf(rim);
        // Pooled entries that are switched off can hold an old index, so they are skipped. An
        // index of -1, for a rim no longer listed, matches nothing.
        if ((index == 0 ? feature.Picture : entries.Find(entry => entry.Node.Active && entry.Index == index)?.Picture) is { } picture)
            boughtStamp.ComeDownOn(picture, YoursNote);
    }
}
