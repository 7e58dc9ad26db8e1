/*
 * Prices the paint that is being tried on, takes the payment and writes the paint to the saved
 * look. Pay goes straight to CompletePay for a free or a locked pick and otherwise shows a popup
 * whose callbacks lead there. CompletePay pays and stores within one SaveCoordinator transaction,
 * then refreshes the panel. ApplyPick also calls Store directly when a pick needs no payment.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

public sealed partial class GaragePaintPanel
{
    internal const string PaintIcon = "UI/Signs/ball";

    /// <summary>
    /// Indexed by the element's value minus one, so the order must follow PaintElement.
    /// </summary>
    static readonly string[] Names = ["HOOD", "ROOF", "TRUNK", "SILL", "SPOILER", "FRONT BUMPER", "REAR BUMPER"];

    /// <summary>
    /// The picker knows only the lock of the zone it shows. This checks the other one: the base
    /// while the shift is edited, and the shift, if the finish shows one, while the base is.
    /// </summary>
    bool OtherZoneLocked => editingShift ? PaintPicking.ColorLocked(pickedBase) : ShiftOpen && PaintPicking.ColorLocked(pickedShift);
    bool PickLocked => !IsFree && (colorPicker.SelectionLocked || OtherZoneLocked);

    /// <summary>The panel is to follow the body.</summary>
    bool IsFree => selected is { } element && !shown.Has(element);

    GarageBill Bill => IsFree ? GarageBill.Word(GarageScreenView.Text(LocKey.UiGarageGaugeFree, "FREE"))
        : PickLocked ? GarageBill.Skip(Price)
        : GarageBill.Silver(Price, CurrencyFlow.Paint, CouponCategory.Paint);

    /// <summary>
    /// The body is charged by comparing the saved with the picked paint, a panel by its finish
    /// alone. A panel that follows the body costs 0.
    /// </summary>
    int Price => selected is not { } element ? PaintJobCost.Charge(SavedPreset, SavedColor, PickedPreset, PickedColor)
        : shown.Has(element) ? PaintJobCost.ElementPrice(PaintOf(shown, element).Finish)
        : 0;

    protected override void Pay()
    {
        if (!CanPaint || !IsDirty || !Billed) return;
        if (PickLocked || IsFree)
        {
            CompletePay(0, 0);
            return;
        }
        // Remembers car, panel and paint ids as the popup opens. The popup's revalidate calls Pick
        // again and compares, so an offer does not hold for a pick that has changed since.
        var seen = Pick();
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiGarageCategoryPaint, "PAINT"),
            selected is { } element ? Names[(int)element - 1] : PickedPreset.DisplayName, Price, () => CompletePay(0, 0),
            PurchaseCurrency.Silver, couponEligibility: CouponEligibility.For(CouponCategory.Paint),
            confirmedWithCoupons: coupons => CompletePay(coupons, 0), currentPrice: () => Price,
            revalidate: () => Active && CanPaint && Billed && !PickLocked && IsDirty && Pick() == seen,
            icon: Assets.Load<Sprite>(PaintIcon), coverFlow: CurrencyFlow.Paint, confirmedWithCover: CompletePay)
        {
            IconTint = PickedColor.Color,
        });

        (OwnedCarData?, PaintElement?, (string, string, string)) Pick() =>
            (Garage.InventoryOwnedCar, selected, IdsOf(PickedPreset, PickedColor));
    }

    void CompletePay(int coupons, int approvedGold)
    {
        // Checked again because the popup may confirm long after Pay made its own checks.
        if (!CanPaint || !IsDirty) return;
        // Read before the transaction, since TrySkipLevel lifts the very locks that PickLocked
        // looks at.
        bool skips = PickLocked;
        bool done = SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            bool paid = skips
                ? TrySkipLevel()
                : CouponPurchase.TryPay(CouponCategory.Paint, coupons, Price, CurrencyFlow.Paint, detail: null, approvedGold);
            // Stores only after a successful payment; the result also tells Transact whether the
            // change succeeded.
            if (paid) Store();
            return paid;
        });
        AnswerPayment(done);
        // Hands the picker its lock sources again after a skip and keeps the finish that was
        // selected.
        if (skips) colorPicker.OfferPaints(PaintColorCatalog.PaletteFor, colorPicker.SelectedFinishId);
        Sync();
    }

    bool TrySkipLevel()
    {
        // The gold is worked out from the silver price and replaces it: this path takes no silver.
        // Locks are lifted only once the gold is spent.
        if (!ClubEconomy.TrySpendGold(ContentLocks.SkipGold(Price), CurrencyFlow.LevelSkip, "paint " + PickedPreset.Id)) return false;
        PaintPicking.LiftLocks(PickedPreset, PickedColor);
        // PickedColor is the base colour even while the shift is edited, so the shift colour needs
        // a call of its own.
        if (ShiftOpen) PaintPicking.LiftLocks(PickedPreset, pickedShift);
        return true;
    }

    void Store()
    {
        if (Billed && !IsFree) CarCare.Repainted(SelectionState.SelectedCar);
        if (selected is { } element)
        {
            // PaintOf gives two nulls for a panel without its own paint, and the null colour is
            // then stored as FollowBody.
            var (finishId, colorId) = PaintOf(shown, element);
            GarageCustomizationStore.SetPaintElement(SelectionState.SelectedCar, element, finishId, colorId ?? GarageSlots.FollowBody);
        }
        else (SelectionState.SelectedPaintPresetForCurrentCar, SelectionState.SelectedPaintColorForCurrentCar) = (PickedPreset, PickedColor);
        (previewing, shown) = (false, SavedPanels);
        // Comes last, so that listeners find the new paint stored and the preview flag already
        // cleared.
        Garage.NotifyCustomizationChanged();
    }
}
