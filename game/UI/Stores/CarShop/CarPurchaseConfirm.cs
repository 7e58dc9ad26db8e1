using Vantor.Data;
using Vantor.Engine.UI;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Stores;

/// <summary>The last question before a car is bought. One showing gives at most one answer.</summary>
public sealed class CarPurchaseConfirm : ScreenBehaviour
{
    [Authored] Text confirmCarName, confirmPrice;
    [Authored] Button confirmBuyButton, cancelBuyButton;

    Action<int> confirmed;
    int confirmGold;
    bool covered;

    public bool IsShown => Node.Active;

    /// <param name="onConfirmed">Gets the Gold that the player saw beside the Silver.</param>
    public void Show(CarDefinition car, CarPrice price, Action<int> onConfirmed)
    {
        (confirmed, confirmGold) = (onConfirmed, price.CoverGold);
        SetText(confirmCarName, CarSale.NameOf(car));
        SetText(confirmPrice, price.PayText);
        Node.Active = true;
    }

    public void Hide() => (confirmed, Node.Active) = (null, false);

    protected override void OnCreate()
    {
        BindButton(confirmBuyButton, Confirm);
        BindButton(cancelBuyButton, Hide);
    }

    // The key that closes a popup above is not meant for this question.
    protected override void OnFrame()
    {
        if (!covered && (Input.WasPressed(Key.Enter) || Input.WasPressed(PadButton.South))) Confirm();
    }

    protected override void OnLateFrame() => covered = PopupService.Instance is { IsOpen: true };

    void Confirm()
    {
        Action<int> once = confirmed;
        Hide();
        once?.Invoke(confirmGold);
    }
}
