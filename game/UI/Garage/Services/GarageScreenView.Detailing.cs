/*
 * Offers a wash, a bodywork repair or both for the selected car, then does the work while a white
 * wipe covers the screen. RunDetailing shows the offer, StartDetailing checks again once the
 * player confirms, and DetailingRoutine runs the wipe, which calls DetailUnderCover. The
 * detailingRunning flag spans the wipe, so a second job cannot start, and the car care guide stays
 * hidden meanwhile.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// Washing and mending the car, which is paid and done under a white wipe.
public sealed partial class GarageScreenView
{
    const float DetailingWipeScale = 0.8f, DetailingHoldSeconds = 0.9f;

    bool detailingRunning;

    public void RunDetailing()
    {
        if (!CanDetail || detailingRunning || !IsStaying || SelectedCar is not { } car) return;
        if (!CarCare.Needs(car))
        {
            PopupService.Instance.ShowMessage(
                Text("ui.garage.detailing.clean_title", "FULLY CLEAN"),
                Text("ui.garage.detailing.clean_body", "Your car is already fully clean!"));
            return;
        }
        DismissMissionGuide();
        CarCare.Quote quote = CarCare.QuoteFor(car);
        // A share below 1 means that half needs no work: Wash 0 with Bodywork 300 is a repair,
        // while 200 with 300 is a full detail that lists both prices.
        var (name, detail, highlight) = quote switch
        {
            { Wash: < 1 } => ("Bodywork Repair", "Fixes scratches and rust.", null),
            { Bodywork: < 1 } => ("Wash", "Washes the grime off the whole car.", null),
            _ => ("Full Detail", "Washes off the grime and fixes scratches and rust.",
                $"Wash {CurrencyIcons.Silver(quote.Wash)}   ·   Bodywork {CurrencyIcons.Silver(quote.Bodywork)}"),
        };
        PurchasePopup.Show(new PurchaseOffer(
            "Detailing", name, quote.Total, () => StartDetailing(car), PurchaseCurrency.Silver, "Car care · " + car.DisplayName, detail,
            highlight, "Done on the spot. Driving wears the car in again.", icon: paintMenuPanel?.DetailingIcon, confirmLabel: "DETAIL"));
    }

    void StartDetailing(CarDefinition car)
    {
        // The popup was open in between, so the selected car and the page may have changed since
        // the offer.
        if (detailingRunning || !IsStaying || car != SelectedCar) return;
        if (!CarCare.Needs(car) || !CarCare.CanAfford(car))
        {
            UIAudio.Play(UICue.Denied);
            return;
        }
        detailingRunning = true;
        Manager.StartRoutine(DetailingRoutine());
    }

    IEnumerator DetailingRoutine()
    {
        UIAudio.Play(UICue.Detailing);
        try
        {
            yield return WhiteWipe(DetailUnderCover, DitheredTransitionDirection.Forward, DetailingWipeScale, DetailingHoldSeconds);
        }
        finally
        {
            // Cleared even if the wipe ends early, or detailing would stay blocked; it must also
            // come before RefreshMissionGuide, which shows no car care guide while it is set.
            detailingRunning = false;
        }
        if (!IsStaying) yield break;
        ShowWorkDone();
        RefreshMissionGuide(null);
    }

    void DetailUnderCover()
    {
        // The preview changes only if the work went through, but the panel is refreshed either
        // way.
        if (CarCare.TryDetail(SelectedCar)) Stage.ApplySelectedCustomizationToPreview();
        paintMenuPanel?.RefreshDetailing();
    }
}
