using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>One kind of spin in the picker, with how many the player has or, for want of regular ones, the time until the next.</summary>
public sealed class WheelSpinTypeTile : Component
{
    [Authored] Button button;
    [Authored] OpacityGroup group;
    [Authored] Graphic rim, fill;
    [Authored] WheelSpinIcon icon;
    [Authored] Text nameLabel, countLabel, timerLabel;
    [Authored] Color onRim = MenuStyle.Accent, onFill = new(0.13f, 0.32f, 0.44f), onText = MenuStyle.Text;
    [Authored] Color offRim = new(0.29f, 0.38f, 0.47f), offFill = new(0.05f, 0.13f, 0.22f), offText = MenuStyle.Muted;
    [Authored] float emptyAlpha = 0.55f;

    WheelSpinType type;

    public bool ShowsTimer { get; private set; }

    public void Bind(WheelSpinType value, Action<WheelSpinType> onTap)
    {
        type = value;
        button.RemoveAllListeners();
        ScreenBehaviour.BindButton(button, () => onTap(type));
    }

    public void Show(int count, bool current)
    {
        bool available = count > 0 || type == WheelSpinType.Regular;
        button.Chosen = current;
        icon.Show(type);
        nameLabel.Value = WheelSpinWallet.NameOf(type);
        (nameLabel.Color, rim.Color, fill.Color) = current ? (onText, onRim, onFill) : (offText, offRim, offFill);
        (group.Alpha, button.Interactable) = (available ? 1f : emptyAlpha, available);

        // The daily clock only starts with the first spin.
        ShowsTimer = count == 0 && type == WheelSpinType.Regular && WheelSpinWallet.FirstSpinTaken;
        (countLabel.Value, countLabel.Node.Active, timerLabel.Node.Active) = ($"×{count}", !ShowsTimer, ShowsTimer);
    }

    public void ShowTimer(string text) => timerLabel.Value = text;
}
