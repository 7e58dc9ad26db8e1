/*
 * Sells or uses up a stance kit for the selected car. Pay and the kit button both lead to
 * OfferKit, which opens a plain confirmation if a loose kit is owned and a purchase popup if not.
 * Both popups end in FitKit, and its success turns the tried stance into the saved one through
 * KeepTryOn.
 */
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// The stance kit: bought, or taken from the storage, and fitted for good. Fitting it keeps what was being tried on.
public sealed partial class GarageStancePanel
{
    const TuningKit Kit = TuningKit.Stance;
    const string KitDetail = "Lets you change ride height, offset, camber and rim size at both ends.";
    const string KitNote = "It stays on this car. Another car needs its own kit.";

    [Authored] Button buyKitButton;
    [Authored] Text buyKitLabel;

    static string KitName => TuningKits.DisplayName(Kit);
    /// <summary>
    /// Without an owned car there is nothing to buy for, so the kit counts as present and no change
    /// is held back.
    /// </summary>
    bool HasKit => Garage.InventoryOwnedCar == null || TuningKits.IsInstalled(SelectionState.SelectedCar, Kit);

    protected override void Pay() => OfferKit();

    void ShowKit()
    {
        int loose = TuningKits.LooseCount(Kit), price = TuningKits.Price(Kit);
        // The kit button belongs to the Stance tab, but the checkout below follows tryOn and so
        // also appears for a large rim tried on under another tab.
        SetShown(buyKitButton, group == Group.Stance && !HasKit);
        buyKitLabel.Value = loose > 0 ? $"USE STANCE KIT  ·  {loose} OWNED" : "BUY STANCE KIT  " + CurrencyIcons.Silver(price);
        payButton.SetIcon(TuningKits.Icon);
        GarageBill bill = loose > 0 ? GarageBill.Word("USE") : GarageBill.Silver(price, CurrencyFlow.TuningKit);
        ShowCheckout(tryOn != null, tryOn != null ? bill : null);
    }

    void OfferKit()
    {
        if (HasKit || PopupService.Instance is not { IsOpen: false } popups) return;
        CarDefinition car = SelectionState.SelectedCar;
        if (TuningKits.LooseCount(Kit) > 0)
        {
            popups.Show(new PopupRequest(
                KitName, $"Use one of the {KitName.ToLowerInvariant()}s you own on this car?\n\n{KitDetail} {KitNote}",
                [new("USE", _ => FitKit(car, 0), icon: TuningKits.Icon, style: PopupButtonStyle.Act), new("CANCEL", style: PopupButtonStyle.Cancel)]));
            return;
        }
        // The price is read again through currentPrice, and revalidate turns the offer down if the
        // panel closed, the car changed or a kit arrived meanwhile. Gold approved to cover missing
        // Silver reaches FitKit as its second argument.
        PurchasePopup.Show(new PurchaseOffer(
            "Buy Tuning Kit", KitName, TuningKits.Price(Kit), () => FitKit(car, 0), PurchaseCurrency.Silver,
            category: "Tuning kit · fitted to this car", detail: KitDetail, note: KitNote,
            shortNote: PurchaseOffer.SilverShortNote + " You can also win one on the wheel.", icon: TuningKits.Icon,
            confirmLabel: "BUY & FIT", currentPrice: () => TuningKits.Price(Kit),
            revalidate: () => Active && SelectionState.SelectedCar == car && !HasKit, coverFlow: CurrencyFlow.TuningKit,
            confirmedWithCover: (_, gold) => FitKit(car, gold)));
    }

    void FitKit(CarDefinition car, int approvedGold)
    {
        // The car is compared first, so a changed selection ends here before anything is bought.
        if (SelectionState.SelectedCar == car && TuningKits.TryBuyAndInstall(car, Kit, approvedGold))
        {
            KeepTryOn();
            Garage.ShowWorkPaid();
            return;
        }
        Sync();
        PopupService.Instance.ShowMessage(KitName, HasKit
            ? "This car already has a kit."
            : "The kit could not be fitted, so nothing was charged. Check your Silver and try again.");
    }

    void KeepTryOn()
    {
        // Current must be read before tryOn is cleared, or it would fall back to the kept stance.
        // With tryOn null and needsKit false, Commit puts the whole stance into unsavedStance, and
        // Store writes it at once.
        StanceSettings tried = Current;
        tryOn = null;
        Commit(tried, needsKit: false);
        Store();
    }
}
