/*
 * Lets the player choose an underglow mode and colour, saving owned picks at once and previewing
 * the others until they are paid for. The colour picker itself holds the pick: the properties
 * below read it afresh, so their answers change as soon as its selection does. ApplyPick stores or
 * previews, then SyncCheckout redraws the bill. Pay goes through the popup unless the mode is
 * locked, and CompletePay charges, grants and stores.
 */
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The light under the car. A car buys a mode once, and may then have it in any colour.</summary>
public sealed class GarageUnderglowPanel : TryOnPanel
{
    static readonly ColorPicker.FinishOption[] PresetOptions = [.. UnderglowPresetCatalog.All.Select(OptionFor)];

    [Authored] ColorPicker colorPicker;
    [Authored] Text billCaption;
    [Authored] Color captionColor = Color.White, lockedColor = new(0.78f, 0.83f, 0.92f);

    OwnedCarData? BilledCar => Garage.InventoryOwnedCar;
    string PickedPresetId => colorPicker.SelectedFinishId;
    bool Locked => colorPicker.SelectionLocked;
    /// <summary>
    /// With no car to bill, an unlocked mode counts as owned and is stored on the tap.
    /// </summary>
    bool PickOwned => BilledCar is { } car ? UnderglowStyles.Owns(car, PickedPresetId) : !Locked;
    int SilverPrice => UnderglowStyles.Price(PickedPresetId);

    protected override void OnBind()
    {
        base.OnBind();
        colorPicker.SetLockSource(colorLevel: null, ContentLocks.RequiredLevelForUnderglowPreset);
        // Listen returns the action to run on unbinding, so the handler does not outlast the
        // panel.
        WhenUnbound(colorPicker.Listen("UNDERGLOW MODE", ApplyPick));
    }

    protected override void OnEnter()
    {
        // The picker gets its options before Cancel asks it to show one of them.
        colorPicker.SetFinishSource(PresetOptions, UnderglowColorCatalog.PaletteFor, SelectionState.SelectedUnderglowForCurrentCar.Preset.Id);
        Cancel();
    }

    protected override void Cancel()
    {
        EndPreview();
        var (preset, color) = SelectionState.SelectedUnderglowForCurrentCar;
        // Moves the picker back to the saved look before SyncCheckout, which reads the pick from
        // it.
        colorPicker.ShowOnPicker(preset.Id, color);
        SyncCheckout();
    }

    static ColorPicker.FinishOption OptionFor(UnderglowPreset preset) =>
        new(preset.Id, preset.DisplayName, Look: preset.Enabled ? PaintSampleLook.Glow : PaintSampleLook.Unlit);

    void ApplyPick()
    {
        // Ownership goes by mode alone, so a new colour on an owned mode is saved without a bill.
        previewing = !PickOwned;
        if (previewing) Stage.PreviewUnderglow(UnderglowCustomization.FromIds(PickedPresetId, colorPicker.SelectedColorId));
        else Store();
        SyncCheckout();
    }

    void Store()
    {
        previewing = false;
        SelectionState.SetUnderglowPreset(SelectionState.SelectedCar, PickedPresetId);
        SelectionState.SetUnderglowColor(SelectionState.SelectedCar, colorPicker.SelectedColorId);
        Garage.NotifyCustomizationChanged();
    }

    void SyncCheckout()
    {
        var (preset, color) = SelectionState.SelectedUnderglowForCurrentCar;
        colorPicker.SetDetails(PriceLine, preset.Id, color.Id);
        SetShown(billCaption, !PickOwned);
        if (PickOwned)
        {
            ShowCheckout(tagged: false, bill: null);
            return;
        }
        // Three cases follow. An unlocked mode is billed in silver; a locked one with a car to
        // bill offers the level skip; a locked one without a car names only the level, with a
        // disabled bill. No car always means locked here, since PickOwned would otherwise have
        // returned above.
        string level = ContentLocks.Label(colorPicker.SelectionRequiredLevel);
        (string caption, GarageBill bill) =
            !Locked ? ("FIT TO THIS CAR", GarageBill.Silver(SilverPrice, CurrencyFlow.Underglow, CouponCategory.Underglow))
            : BilledCar != null ? (level + " · GET IT NOW", GarageBill.Skip(SilverPrice))
            : ("UNLOCKS AT " + level, new GarageBill("", Enabled: false));
        (billCaption.Value, billCaption.Color) = (caption, Locked ? lockedColor : captionColor);
        ShowCheckout(tagged: true, bill);
        // Set after ShowCheckout, so that the bill has the last word on whether the button can be
        // pressed.
        payButton.Button.Interactable = bill.Enabled;
    }

    /// <summary>
    /// Null, and so no price, for an owned mode or when there is no car to bill.
    /// </summary>
    string? PriceLine(string presetId) =>
        BilledCar is { } car && !UnderglowStyles.Owns(car, presetId) ? CurrencyIcons.Silver(UnderglowStyles.Price(presetId)) : null;

    protected override void Pay()
    {
        if (BilledCar is not { } car || PickOwned) return;
        // The level skip is paid in gold, without coupons or cover for missing silver, hence the
        // two zeros and no popup.
        if (Locked)
        {
            CompletePay(0, 0);
            return;
        }
        // Kept for the popup's later callbacks: revalidate fails if the car, mode or colour
        // differs from these, or if the mode has meanwhile become owned or locked.
        var (id, colorId) = (PickedPresetId, colorPicker.SelectedColorId);
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiGarageCategoryUnderglow, "UNDERGLOW"), colorPicker.SelectedFinishName, SilverPrice,
            () => CompletePay(0, 0), PurchaseCurrency.Silver, couponEligibility: CouponEligibility.For(CouponCategory.Underglow),
            confirmedWithCoupons: coupons => CompletePay(coupons, 0), currentPrice: () => UnderglowStyles.Price(id),
            revalidate: () => Active && (BilledCar, PickedPresetId, colorPicker.SelectedColorId) == (car, id, colorId)
                && !PickOwned && !Locked,
            coverFlow: CurrencyFlow.Underglow, confirmedWithCover: CompletePay));
    }

    void CompletePay(int coupons, int approvedGold)
    {
        // Repeats the test in Pay, as the popup may have stood open in between, and keeps an owned
        // mode from being charged twice.
        if (BilledCar is not { } car || PickOwned) return;
        string id = PickedPresetId;
        bool bought = SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            bool paid = Locked
                ? ClubEconomy.TrySpendGold(ContentLocks.SkipGold(SilverPrice), CurrencyFlow.LevelSkip, "underglow " + id)
                : CouponPurchase.TryPay(CouponCategory.Underglow, coupons, SilverPrice, CurrencyFlow.Underglow, id, approvedGold);
            if (!paid) return false;
            // The grant and the save come only after payment; returning false before them leaves
            // the mode unowned and the preview running.
            UnderglowStyles.Grant(car, id);
            Store();
            return true;
        });
        AnswerPayment(bought);
        // Runs whether or not the payment succeeded, handing the picker its options again with
        // this mode's id before the checkout is redrawn.
        colorPicker.SetFinishSource(PresetOptions, UnderglowColorCatalog.PaletteFor, id);
        SyncCheckout();
    }
}
