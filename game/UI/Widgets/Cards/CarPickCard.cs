/*
 * Shows one car as a selectable tile and hands the tile itself to a callback when it is tapped.
 * Bind stores the callback and connects the button; Show, ShowTag, ShowStock and SetOn then fill
 * the tile and can run again for another car without a new Bind. The callback reads Index, which
 * Show sets, to learn which car was tapped.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>One car of a grid to pick from. The grid binds it once and reuses it for other cars.</summary>
public sealed class CarPickCard : Component
{
    [Authored] Button button;
    [Authored] Graphic rim, fill;
    [Authored] Image render;
    [Authored] RawImage stock;
    [Authored] Rect stockCrop = new(0.08f, 0.3043f, 0.84f, 0.3915f);
    [Authored] Text nameLabel, tagLabel;
    [Authored] Node tagBadge;
    [Authored] Color onRim = MenuStyle.Accent, offRim = new(0.29f, 0.38f, 0.47f);
    [Authored] Color onFill = new(0.13f, 0.32f, 0.44f), offFill = new(0.05f, 0.13f, 0.21f);
    [Authored] Color onText = MenuStyle.Text, offText = MenuStyle.Muted;

    Action<CarPickCard> tapped;

    public int Index { get; private set; }
    public Image Render => render;

    public void Bind(Action<CarPickCard> onTap)
    {
        tapped = onTap;
        button.BindWithSound(OnTapped);
    }

    public void Show(int index, string name)
    {
        (Index, Node.Active) = (index, true);
        nameLabel?.Value = name;
    }

    public void ShowTag(string? text)
    {
        // Null or empty text hides the badge and leaves the old words in the label, unseen until
        // other text replaces them.
        tagBadge.Active = !string.IsNullOrEmpty(text);
        if (!string.IsNullOrEmpty(text)) tagLabel.Value = text;
    }

    public void ShowStock(Sprite? sprite) => stock.ShowSprite(sprite, stockCrop);

    public void SetOn(bool on)
    {
        button.Chosen = on;
        rim.Color = on ? onRim : offRim;
        fill.Color = on ? onFill : offFill;
        nameLabel?.Color = on ? onText : offText;
    }

    void OnTapped() => tapped?.Invoke(this);
}
