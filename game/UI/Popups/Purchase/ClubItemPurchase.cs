/*
 * Finds the single-item club offer for a content id, gives its Gold price as text and opens the
 * purchase popup for it. The buying itself happens later, in the popup's Buy callback.
 */
namespace Vantor.UI.Popups;

/// <summary>Sells, wherever the player meets it, a single item that only the club store has.</summary>
public static class ClubItemPurchase
{
    /// <returns>None for an item that is not sold alone.</returns>
    public static string? PriceText(string contentId) => OfferOf(contentId) is { } offer ? CurrencyIcons.Gold(offer.goldPrice) : null;

    /// <summary>
    /// False means that there is no such offer or that the popup didn't open.
    /// </summary>
    public static bool Show(string contentId, string itemName, string category, Sprite? icon, Action bought, string? note = null) =>
        OfferOf(contentId) is { } offer && Show(offer, itemName, category, icon, bought, note);

    public static bool Show(ClubOffer offer, string itemName, string category, Sprite? icon, Action bought, string? note = null)
    {
        // Adds up the owned copies of each wheel in the offer for the popup's note.
        int owned = offer.ContentIds.Sum(id => RimInventory.CountOf(ContentRegistry.GetWheelById(id)));
        // True means that the popup opened, not that anything was bought; only the bought callback
        // tells that.
        return PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiPopupClubHeading, "Buy Club Item"), itemName, offer.goldPrice, Buy, PurchaseCurrency.Gold,
            category, highlight: PurchaseOffer.OwnedNote(owned), note: note, icon: icon)) != null;

        void Buy()
        {
            if (ClubEconomy.TryBuyOffer(offer)) bought?.Invoke();
        }
    }

    /// <summary>
    /// An offer priced below 1 Gold counts as none.
    /// </summary>
    static ClubOffer? OfferOf(string contentId) => ClubContentAccess.SingleOffer(contentId) is { goldPrice: >= 1 } offer ? offer : null;
}
