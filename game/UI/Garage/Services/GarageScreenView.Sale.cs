/*
 * Sells the focused car and buys sold cars back, with a popup before each change. OfferSale asks
 * whether the car goes whole or stripped, ConfirmSale repeats the terms, and CompleteSale makes
 * the sale through CarSale and returns to the car list. OfferBuyback leads to Buyback in the same
 * way. The stripped flag chosen in the first popup is carried through to the sale, so the price
 * shown and the sale made must use the same value.
 */
using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// Selling the focused car, whole or stripped of its looks, and buying it back.
public sealed partial class GarageScreenView
{
    public void OfferSale()
    {
        // Leaves without a word if optional services are off, no owned car is focused or there is
        // no popup service.
        if (!CanUseOptionalServices || FocusedOwned is not { } car || PopupService.Instance is not { } popups) return;
        if (!CarSale.CanSell(car, out string? reason))
        {
            popups.Show(new PopupRequest("Can't Sell This Car", reason, [new("OK", style: PopupButtonStyle.Act)]));
            return;
        }
        // CanSell has just passed, which is what the null-forgiving mark relies on; keep the quote
        // after that check.
        CarSale.Quote quote = CarSale.QuoteFor(car)!;
        string message = "Car + performance: " + SalePrice(quote.CarShare);
        // A car with no looks gets a single SELL button and is sold as stripped, as there is
        // nothing to keep.
        PopupButtonDefinition[] ways = [new("SELL", _ => ConfirmSale(car, quote, stripped: true), style: PopupButtonStyle.Pay)];
        if (quote.Looks.Count > 0)
        {
            // Looks get their own line and list, and the single button is replaced by two, each
            // carrying its own price.
            message += "\nLooks on the car: +" + SalePrice(quote.LooksShare)
                + string.Concat(quote.Looks.Select(look => "\n  · " + Capitals(look.Name)))
                + "\n\nSELL: everything goes with the car\nKEEP PARTS: rims and looks stay yours";
            // Yellow figures could not be read on bright slabs.
            ways =
            [
                new("SELL " + CurrencyIcons.Silver(quote.Whole), _ => ConfirmSale(car, quote, stripped: false),
                    style: PopupButtonStyle.Pay),
                new("KEEP PARTS " + CurrencyIcons.Silver(quote.CarShare), _ => ConfirmSale(car, quote, stripped: true), style: PopupButtonStyle.Act),
            ];
        }
        // CANCEL has no action and is added last, after one or two ways to sell.
        popups.Show(new PopupRequest("Sell " + quote.CarName, message + StickerNote(quote), [.. ways, new("CANCEL", style: PopupButtonStyle.Cancel)])
        {
            Photo = CarPreviewRequest.ForOwnedCar(car),
        });
    }

    /// <summary>Takes the focused car out of the garage without paying for it.</summary>
    public OwnedCarData? RemoveFocusedCar()
    {
        // The list is rebuilt only if the inventory really let the car go; otherwise the caller
        // gets null and the view stays as it is.
        if (FocusedOwned is not { } car || !CarInventory.RemoveCar(car.instanceId)) return null;
        ReturnToCarList();
        return car;
    }

    static string SalePrice(int amount) => $"<color=#FFD64C>{CurrencyIcons.Silver(amount)}</color>";

    // They cannot be peeled off, so even a car that is stripped takes them along.
    static string StickerNote(CarSale.Quote quote) => quote.CommonStickers switch
    {
        0 => "",
        1 => "\nThe sticker on it goes with the car.",
        var count => $"\nThe {count} stickers on it go with the car.",
    };

    void ConfirmSale(OwnedCarData car, CarSale.Quote quote, bool stripped)
    {
        // Empty without looks, so the message makes no promise about parts the car does not have.
        string looks = quote.Looks.Count == 0 ? ""
            : stripped ? "\nIts rims and looks come off first and stay yours."
            : "\nIts looks leave with it.";
        // Payment and buyback price both follow the stripped flag; the no-break spaces keep the
        // hours and their unit on one line.
        string message = $"{quote.CarName} leaves your garage with its paint, build and parts.{looks}"
            + StickerNote(quote) + $"\n\nYou get {CurrencyIcons.Silver(quote.Total(stripped))}.\n\n"
            + $"You can buy it back for {CurrencyIcons.Silver(quote.BuybackPrice(stripped))} within\u00A0{CarSale.BuybackHours}\u00A0h.";
        // BACK opens the first popup again with a new quote. It stands at index 1, which
        // BackButtonIndex must match if the buttons are reordered.
        PopupService.Instance.Show(new PopupRequest(
            $"Sell {quote.CarName}?", message,
            [new("SELL IT", _ => CompleteSale(car, stripped), style: PopupButtonStyle.Act), new("BACK", _ => OfferSale(), style: PopupButtonStyle.Cancel)])
        {
            Photo = CarPreviewRequest.ForOwnedCar(car),
            BackButtonIndex = 1,
        });
    }

    void CompleteSale(OwnedCarData car, bool stripped)
    {
        // The car must still be the one being edited when the player confirms. A negative result
        // means no sale and ends here, while 0 still counts as sold.
        if (!IsEditing(car) || CarSale.Sell(car, stripped) is not (>= 0 and var amount)) return;
        UIAudio.Play(UICue.Equip);
        ReturnToCarList();
        PopupService.Instance.ShowMessage(
            "Sold", $"You got {CurrencyIcons.Silver(amount)}. You can buy the car back for {CarSale.BuybackHours}\u00A0h.");
    }

    void OfferBuyback(SoldCarData sold)
    {
        if (sold?.car == null) return;
        CarDefinition? car = CarInventory.DefinitionOf(sold.car);
        // A plain confirmation approves 0 gold; the cover flow passes on the amount of gold the
        // player agreed to.
        PurchasePopup.Show(new PurchaseOffer(
            "Buy Back", Capitals(car?.DisplayName), CarSale.BuybackPrice(sold), () => Buyback(sold, 0), PurchaseCurrency.Silver,
            category: $"Sold {(sold.stripped ? "stripped" : "whole")} for {CurrencyIcons.Silver(sold.salePrice)}",
            detail: sold.stripped ? "Comes back just as it left." : "Comes back just as it left, looks included.",
            note: $"{CarSale.BuybackHours}\u00A0h window · {StoryClock.FormatDuration(CarSale.TimeLeft(sold))} left.",
            confirmLabel: "BUY BACK", coverFlow: CurrencyFlow.CarBuyback, confirmedWithCover: (_, gold) => Buyback(sold, gold))
        {
            Photo = CarPreviewRequest.ForOwnedCar(sold.car),
        });
    }

    /// <summary>
    /// On success the list opens on the returned car. A failure is explained here only if the
    /// window has run out; with time left, nothing changes in this view.
    /// </summary>
    void Buyback(SoldCarData sold, int approvedGold)
    {
        if (CarSale.Buyback(sold, approvedGold))
        {
            UIAudio.Play(UICue.Equip);
            ReturnToCarList(sold.car);
        }
        else if (CarSale.TimeLeft(sold) == TimeSpan.Zero)
        {
            // The list is refreshed before the message, so the expired offer is not left standing
            // behind it.
            ReturnToCarList();
            PopupService.Instance.ShowMessage(
                "Too late", $"The {CarSale.BuybackHours}\u00A0h are over, and the car has gone to somebody else.");
        }
    }
}
