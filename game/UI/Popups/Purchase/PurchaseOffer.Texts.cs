/*
 * Words a PurchaseOffer for the popup: its amounts, the label of the pay button, the tip and the
 * notes on a short balance. Money picks the form for the offer's currency, and the other texts
 * build on it. The label and the tip are put together at each read, so they must be read again
 * after a choice changes.
 */
namespace Vantor.UI.Popups;

public sealed partial class PurchaseOffer
{
    public static string SilverShortNote =>
        LocalizationService.Get(LocKey.UiPopupShortSilver, "Race events and story missions pay Silver.");
    public static string GoldShortNote => LocalizationService.Get(LocKey.UiPopupShortGold, "Level-ups and the prize wheel pay Gold.");

    /// <summary>Tells of the copies that the player has already, if any.</summary>
    public static string? OwnedNote(int owned) => owned == 0 ? null : LocalizationService.Format(
        LocKey.UiStorePopupOwnMore, "You own {owned} · another can go on a second car", new { owned = LocaleFormatting.Integer(owned) });

    public string PriceText => Money(Price);

    public string CurrencyName => IsGold
        ? LocalizationService.Get(LocKey.UiPopupCurrencyGold, "GOLD")
        : LocalizationService.Get(LocKey.UiPopupCurrencySilver, "SILVER");

    /// <summary>The words on the button that pays.</summary>
    public string ActionLabel
    {
        get
        {
            // A final price of 0 is not enough, as workshop points can bring it there too; the
            // full count of coupons must be in.
            if (FinalPrice == 0 && SelectedCoupons == EconomyFormulas.MaxCoupons)
                return LocalizationService.Get(LocKey.UiCouponsGetFree, "GET FREE");
            if (SelectedWorkshopPoints == 0) return WithPrice(IsGold ? Money(FinalPrice) : SilverCover.Label(Cover));
            // With points in play, a rest in Silver leaves the bare label. Points that pay it all
            // are named as the price instead.
            return FinalPrice > 0 ? ConfirmLabel : WithPrice(CurrencyIcons.WorkshopPoints(SelectedWorkshopPoints));
        }
    }

    public string Money(long amount) => IsGold ? CurrencyIcons.Gold(amount) : CurrencyIcons.Silver(amount);

    /// <summary>
    /// Blank lines drop out, so an offer without notes that is affordable gives an empty string, by
    /// which the popup hides its tip button.
    /// </summary>
    public string TipText(bool affordable) =>
        string.Join('\n', new[] { Detail, Note, affordable ? "" : ShortNote }.Select(line => line.Trim()).Where(line => line != ""));

    string WithPrice(string price) =>
        LocalizationService.Format(LocKey.UiPopupConfirmWithPrice, "{label}  {price}", new { label = ConfirmLabel, price });
}
