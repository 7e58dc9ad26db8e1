/*
 * Lets the player tap slots to set how many coupons a purchase offer uses, and keeps the row in
 * step with the wallet. Bind attaches an offer and a callback; taps and wallet changes then write
 * to or read from that offer, redraw through Refresh and raise the callback. The offer holds the
 * selected count, so nothing here caches it.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Widgets;

/// <summary>The row of a purchase prompt in which the player chooses how many coupons to use.</summary>
public sealed class CouponSelector : Component
{
    const float UnusableAlpha = 0.3f;

    [Authored] Text caption;
    [Authored] Button[] slots = [];
    [Authored] Text[] slotLabels = [];
    [Authored] Graphic[] slotBackgrounds = [];

    PurchaseOffer offer;
    Action changed;

    bool IsEligible => offer is { CouponEligibility.Eligible: true };
    /// <summary>
    /// Needs an offer, so callers test IsEligible first, which is false for a null one.
    /// </summary>
    int Owned => CouponWallet.GetCount(offer.CouponEligibility.Category);

    public void Bind(PurchaseOffer offer, Action refresh)
    {
        // Removing the handler before adding it keeps a second Bind from subscribing twice.
        CouponWallet.Changed -= OnWalletChanged;
        CouponWallet.Changed += OnWalletChanged;
        (this.offer, changed) = (offer, refresh);
        Node.Active = IsEligible && offer.Price > 0 && Owned > 0;
        foreach (var (index, slot) in slots.Index())
        {
            slot.RemoveAllListeners();
            slot.BindWithSound(() => Use(index + 1));
        }

        Refresh();
    }

    public void Refresh()
    {
        if (!IsEligible) return;
        int used = offer.SelectedCoupons;
        CouponTicketView.ApplyTypography(caption);
        (string key, string english) = used == 1
            ? ("ui.coupons.selection_one", "{category} · {owned} OWNED\nWILL USE 1 COUPON · {discount}% OFF")
            : (LocKey.UiCouponsSelection, "{category} · {owned} OWNED\nWILL USE {used} COUPONS · {discount}% OFF");
        caption.Value = LocalizationService.Format(key, english, new
        {
            category = CouponTicketView.CategoryName(offer.CouponEligibility.Category),
            owned = LocaleFormatting.Integer(Owned),
            used,
            discount = EconomyFormulas.CouponDiscountPercent(used),
        });
        for (int i = 0; i < slots.Length; i++)
        {
            // Slots in use stay tappable even when the wallet holds fewer, so they can be taken
            // back: with 1 owned and 2 used, slots 0 and 1 respond.
            slots[i].Interactable = i < Math.Min(Owned, EconomyFormulas.MaxCoupons) || i < used;
            slotLabels[i].Value = "25%";
            slotLabels[i].Color = i < used ? Color.White : CouponTicketView.Ink.WithAlpha(slots[i].Interactable ? 1f : UnusableAlpha);
            slotBackgrounds[i].Color = i < used ? CouponTicketView.Ink : Color.White;
        }
    }

    protected override void OnDestroy() => CouponWallet.Changed -= OnWalletChanged;

    // A tap on the last one in use takes it back.
    void Use(int count)
    {
        // With 3 in use, a tap on slot 3 leaves 2, and a tap on slot 1 leaves 1.
        offer.SelectCoupons(offer.SelectedCoupons == count ? count - 1 : count);
        Refresh();
        changed.Raise();
    }

    void OnWalletChanged(CouponCategory category)
    {
        // A call that reaches a destroyed component drops the subscription, then stops at the next
        // line.
        if (!this.IsAlive()) OnDestroy();
        if (!this.IsAlive() || !IsEligible || category != offer.CouponEligibility.Category) return;
        // Unlike in Bind, coupons already selected keep the row visible when none are owned.
        Node.Active = offer.Price > 0 && (Owned > 0 || offer.SelectedCoupons > 0);
        Refresh();
        offer.RefreshAction.Raise();
        changed.Raise();
    }
}
