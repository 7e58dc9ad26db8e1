/*
 * Leads from a card to the car's page, and on to a visit or a purchase. OpenDetail wraps the item
 * in a Listing for the detail page, whose events bring control back to OpenVisit and ShowConfirm.
 * The confirmation calls DoPurchase, which checks that the car is still for sale before it buys.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

// From a card to its page, and from there to the visit or the purchase.
public sealed partial class CarShopScreenView
{
    public void HideConfirm() => confirmOverlay.Hide();

    public void OpenDetail(ShopItem? item, ShopTab? source = null)
    {
        if (item?.car == null) return;
        UIAudio.Play(UICue.Inspect);
        // Left alone when one car's page opens another, so that back still leads to the list.
        if (tab != ShopTab.Detail) detailReturnTab = tab;
        // The page reads its listing on entering. It is left first, so that SetTab enters it anew
        // even if it was already open.
        detailPage.SetActive(false, immediate: true);
        detailPage.SetListing(new Listing(item, source ?? detailReturnTab));
        SetTab(ShopTab.Detail);
    }

    void OpenVisit()
    {
        if (detailPage.CurrentListing is not { canVisit: true, baseRequest.IsValid: true } listing) return;
        HideConfirm();
        // SetTab does not record a car's page as the requested one, so this has to, for the shop
        // to reopen there.
        RequestedTab = ShopTab.Detail;
        MenuNavigator.Instance.OpenCarVisit(new CarVisitContext
        {
            Source = listing.sourceTab == ShopTab.Marketplace ? CarVisitSource.Marketplace : CarVisitSource.Dealer,
            Car = listing.car,
            Appearance = listing.baseRequest.WithAngle(CarPreviewAngle.Default),
            Stage = listing.stage,
            Price = listing.price,
            Gold = listing.gold,
            StateLine = listing.visitStateLine,
            ConsequenceLine = listing.visitConsequence,
            StillForSale = listing.stillForSale,
            Starter = StarterListing,
            Flow = listing.flow,
            Purchase = listing.purchase,
        });
    }

    void ShowConfirm() =>
        confirmOverlay.Show(detailPage.Car, detailPage.CurrentListing.baseRequest, detailPage.Price, DoPurchase);

    void DoPurchase(int confirmGold)
    {
        if (detailPage.CurrentListing.stillForSale?.Invoke() == false)
        {
            StoreNotices.ListingGone();
            SelectMarketplace();
            return;
        }
        if (detailPage.Purchase(confirmGold)) CarSale.HandOver(StarterListing);
    }
}
