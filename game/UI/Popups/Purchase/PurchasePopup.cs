/*
 * Opens the purchase popup for an offer and carries the payment through. Show resets the choices,
 * passes the offer to the popup as payload and installs RefreshAction, which the offer raises
 * after each choice to update the pay button. Pay checks the offer again, marks it as paid, hands
 * over to one of its callbacks and closes the popup.
 */
namespace Vantor.UI.Popups;

/// <summary>The one prompt for everything bought with Silver or Gold. It checks all again as the player pays.</summary>
public static class PurchasePopup
{
    const int PayButtonIndex = 1;

    /// <returns>None when no popup could be shown.</returns>
    public static PopupHandle? Show(PurchaseOffer offer)
    {
        if (PopupService.Instance is not { } popups || offer == null) return null;
        if (popups.PurchaseContentPrefab == null)
        {
            Log.Error("[PurchasePopup] PopupHost has no purchase content prefab assigned.");
            return null;
        }
        // Clears coupons left from an earlier showing and puts in the workshop points that fit,
        // before ActionLabel is read for the button.
        offer.SelectCoupons(0);
        if (offer.CouponEligibility is (true, var category))
            EconomyTelemetry.CouponCheckoutOpened(category, CouponWallet.GetCount(category), offer.Price);

        // The order must match PayButtonIndex. The pay button does not close the popup by itself,
        // since Pay may have to leave it open with an error.
        PopupButtonDefinition[] buttons =
        [
            new(LocalizationService.Get(LocKey.UiPopupCancel, "CANCEL")),
            new(offer.ActionLabel, context => Pay(offer, context), closesPopup: false, style: PopupButtonStyle.Pay),
        ];
        PopupHandle handle = popups.Show(new PopupRequest(
            offer.Heading, "", buttons, contentPrefab: popups.PurchaseContentPrefab, defaultButtonIndex: PayButtonIndex, payload: offer,
            closed: _ =>
            {
                offer.RefreshAction = null;
                offer.Closed?.Invoke();
            }));
        offer.RefreshAction = () =>
        {
            if (offer.Paid) return;
            // Records the Gold named by the label set next, so StillHolds can tell if more is
            // needed at payment.
            offer.ApprovedGold = offer.Cover.Affordable ? offer.Cover.Gold : 0;
            handle?.SetButton(PayButtonIndex, offer.ActionLabel, offer.Affordable && HasCoupons(offer));
        };
        offer.RefreshAction();
        return handle;
    }

    static bool HasCoupons(PurchaseOffer offer) =>
        !offer.CouponEligibility.Eligible || CouponWallet.CanSpend(offer.CouponEligibility.Category, offer.SelectedCoupons);

    /// <summary>
    /// Missing callbacks count as agreement: without Revalidate or CurrentPrice that check passes.
    /// A quote that rose from 5 to 7 Gold since the last refresh fails, while one that fell passes.
    /// </summary>
    static bool StillHolds(PurchaseOffer offer) =>
        offer.Affordable && offer.ApprovedGold >= offer.Cover.Gold && WorkshopPoints.CanSpend(offer.SelectedWorkshopPoints)
        && offer.Revalidate?.Invoke() != false && (offer.CurrentPrice?.Invoke() ?? offer.Price) == offer.Price && HasCoupons(offer);

    static void Pay(PurchaseOffer offer, PopupActionContext context)
    {
        if (!StillHolds(offer))
        {
            context.SetError(LocalizationService.Get(LocKey.UiCouponsChanged, "Purchase changed. Close and choose the item again."));
            return;
        }
        // Set before the callbacks, which may change balances: RefreshAction then leaves the
        // button and the approved Gold alone.
        offer.Paid = true;
        // The first callback that fits is the one that runs. The offer keeps its coupon
        // eligibility only with a coupon or a cover callback, and the cover is dealt with here, so
        // ConfirmedWithCoupons is not null where it is called below.
        if (offer.ConfirmedWithCover != null) offer.ConfirmedWithCover(offer.SelectedCoupons, offer.ApprovedGold);
        else if (offer.AcceptsWorkshopPoints) offer.ConfirmedWithWorkshopPoints(offer.SelectedCoupons, offer.SelectedWorkshopPoints);
        else if (offer.CouponEligibility.Eligible) offer.ConfirmedWithCoupons!(offer.SelectedCoupons);
        else offer.Confirmed?.Invoke();
        context.Close();
    }
}
