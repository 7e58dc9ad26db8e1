using Vantor.Car.Preview;
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>The last question before a car is bought. One showing gives at most one answer.</summary>
public sealed class CarPurchaseConfirm : ScreenBehaviour
{
    [Authored] Text confirmCarName, confirmPrice, balanceLabel, balanceValue, afterLabel, afterValue;
    [Authored] ShopPhoto carPhoto;
    [Authored] Button confirmBuyButton, cancelBuyButton;

    Action<int>? confirmed;
    int confirmGold;

    public bool IsShown => Node.Get<ShownFade>()!.IsShown;

    /// <param name="look">How this very car looks, dents and all.</param>
    /// <param name="onConfirmed">Gets the Gold that the player saw beside the Silver.</param>
    public void Show(CarDefinition? car, CarPreviewRequest look, CarPrice price, Action<int> onConfirmed)
    {
        (confirmed, confirmGold) = (onConfirmed, price.CoverGold);
        SetText(confirmCarName, CarSale.NameOf(car));
        SetText(confirmPrice, price.PayText);
        ShowBalance(price);
        carPhoto.Show(look);
        SetShown(this, true);
    }

    public void Hide()
    {
        confirmed = null;
        SetShown(this, false);
    }

    protected override void OnDisable() => carPhoto.Release();

    protected override void OnCreate()
    {
        BindButton(confirmBuyButton, Confirm);
        BindButton(cancelBuyButton, Hide);
    }

    void ShowBalance(CarPrice price)
    {
        string currency = price.Gold ? LocalizationService.Get(LocKey.UiPopupCurrencyGold, "GOLD")
            : price.CoverGold > 0 ? LocalizationService.Get("ui.popup.currency_both", "BALANCE")
            : LocalizationService.Get(LocKey.UiPopupCurrencySilver, "SILVER");
        SetText(balanceLabel, LocalizationService.Format(LocKey.UiPopupYourCurrency, "YOUR {currency}", new { currency }));
        SetText(afterLabel, LocalizationService.Get(LocKey.UiPopupAfterPurchase, "AFTER PURCHASE"));
        SetText(balanceValue, Purse(0, 0));
        SetText(afterValue, price.Gold ? Purse(0, price.Amount) : Purse(price.Cover.Silver, price.CoverGold));

        // Gold that makes up for missing Silver is counted too.
        string Purse(int silverLess, int goldLess)
        {
            string gold = CurrencyIcons.Gold(ClubEconomy.Gold - goldLess), silver = CurrencyIcons.Silver(StoryEconomy.Cash - silverLess);
            return price.Gold ? gold : price.CoverGold > 0 ? $"{silver} + {gold}" : silver;
        }
    }

    void Confirm()
    {
        Action<int>? once = confirmed;
        confirmed = null;
        once?.Invoke(confirmGold);
        // It stays under the wipe that follows: the white page behind it would flash.
        if (MenuNavigator.Instance is not { TransitionRunning: true }) Hide();
    }
}
