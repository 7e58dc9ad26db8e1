/*
 * Charges for a new rim look and stores it on the owned wheel set or, when authoring, in the car's
 * selection. Pay sends a locked look straight to CompletePay, where gold lifts the locks, and
 * opens a silver popup for any other. CompletePay pays and stores in one SaveCoordinator
 * transaction that succeeds only if both steps do. TakePickerSelection also calls Store, without
 * payment, while authoring.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

public sealed partial class GarageRimFinishPanel
{
    bool Locked => NewPaints().Any(paint => PaintPicking.FinishLocked(paint.Finish) || PaintPicking.ColorLocked(paint.Color));
    int OutstandingPrice => RimRefinishCost.Charge(Current.Finish, Current.Color, Current.Lip, picked.Finish, picked.Color, picked.Lip);
    GarageBill Bill => Locked ? GarageBill.Skip(OutstandingPrice) : GarageBill.Silver(OutstandingPrice, CurrencyFlow.RimRefinish);

    protected override void Pay()
    {
        // The set is captured so that the popup can later check that the same one is still on the
        // car.
        if (!IsDirty || BilledSet is not { } set) return;
        if (Locked)
        {
            CompletePay(0);
            return;
        }
        // Look is a struct, so this copy keeps the offered paint even if picked is replaced while
        // the popup is open.
        Look seen = picked;
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiGarageCategoryRimFinish, "RIM FINISH"), picked.Finish.DisplayName, OutstandingPrice,
            () => CompletePay(0), PurchaseCurrency.Silver, currentPrice: () => OutstandingPrice,
            revalidate: () => Active && BilledSet == set && IsDirty && !Locked && picked.SameAs(seen),
            icon: Assets.Load<Sprite>(GaragePaintPanel.PaintIcon), coverFlow: CurrencyFlow.RimRefinish,
            confirmedWithCover: (_, gold) => CompletePay(gold))
        {
            IconTint = picked.Color.Color,
        });
    }

    /// <summary>Only what changes needs its level.</summary>
    IEnumerable<(PaintPreset Finish, PaintColor Color)> NewPaints()
    {
        // If only the lip gets custom paint, the face yields nothing and just the lip's paint is
        // checked. A locked finish already on the rim therefore does not block the change, and a
        // lip that matches the face adds nothing of its own.
        if (!Current.HasFace(picked.Finish, picked.Color)) yield return (picked.Finish, picked.Color);
        if (picked.Lip.Mode == RimLipMode.Custom && !picked.Lip.SameAs(Current.Lip)) yield return picked.LipPaint;
    }

    void CompletePay(int approvedGold)
    {
        if (!IsDirty || !Billed) return;
        // Read before the transaction, because lifting the locks or storing the look would change
        // the answer.
        bool skips = Locked;
        bool done = SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            bool paid = skips
                ? TrySkipLevel()
                : SilverCover.TrySpend(OutstandingPrice, CurrencyFlow.RimRefinish, picked.Finish.Id, approvedGold);
            // Store runs only after payment, and its failure makes the whole transaction report
            // false.
            return paid && Store();
        });
        AnswerPayment(done);
        if (skips) colorPicker.OfferPaints(RimColorCatalog.PaletteFor, colorPicker.SelectedFinishId);
        Sync();
    }

    bool TrySkipLevel()
    {
        int gold = ContentLocks.SkipGold(OutstandingPrice);
        if (!ClubEconomy.TrySpendGold(gold, CurrencyFlow.LevelSkip, "rim " + picked.Finish.Id)) return false;
        // NewPaints compares picked with Current, so this has to run before Store, after which
        // there would be no new paints left to unlock.
        foreach (var (finish, color) in NewPaints()) PaintPicking.LiftLocks(finish, color);
        return true;
    }

    bool Store()
    {
        var (finish, color, lip) = picked;
        // An authored look has no owned set, so face and lip go to the selection and the
        // customization store. A lip without a colour is stored as an empty id.
        if (Authoring)
        {
            (SelectionState.SelectedRimFinishForCurrentCar, SelectionState.SelectedRimColorForCurrentCar) = (finish, color);
            GarageCustomizationStore.SetRimLipForKey(CarLoadoutKey.For(SelectionState.SelectedCar), lip.ColorId ?? "", lip.FinishId);
        }
        else if (!RimInventory.Repaint(BilledSet, finish.Id, color.Id, lip)) return false;
        // Reached only when the look was stored; a failed Repaint leaves the preview as it is.
        previewing = false;
        Garage.NotifyCustomizationChanged();
        return true;
    }
}
