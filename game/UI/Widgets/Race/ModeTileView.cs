/*
 * Shows one selectable mode and reports taps on it. Bind connects the button, and Show stores the
 * mode and restyles the whole tile for its chosen or unchosen state. A tap does not change the
 * look; the owner has to call Show again.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>One mode in the picker of the custom race.</summary>
public sealed class ModeTileView : Component
{
    [Authored] Button button;
    [Authored] Graphic rim, fill, art;
    [Authored] Text nameLabel;
    [Authored] Rect artWindow = new(0f, 0.15f, 1f, 0.6f);    // where the cars stand
    [Authored] Color onRim = MenuStyle.Accent, offRim = new(0.29f, 0.38f, 0.47f);
    [Authored] Color onFill = new(0.13f, 0.32f, 0.44f), offFill = new(0.05f, 0.13f, 0.22f), offArt = new(0.62f, 0.68f, 0.76f);
    [Authored] Color onText = MenuStyle.Text, offText = MenuStyle.Muted;

    public int Mode { get; private set; }

    /// <summary>
    /// Passes the tile itself, so the receiver reads Mode as it is at the tap. Each call adds a
    /// handler, so bind a tile once.
    /// </summary>
    public void Bind(Action<ModeTileView> tapped) => button.Clicked += () => tapped?.Invoke(this);

    public void Show(int mode, string name, Sprite? artwork, bool current)
    {
        (Mode, nameLabel.Value, button.Chosen) = (mode, name, current);
        art.ShowSprite(artwork, artWindow);
        (rim.Color, fill.Color, art.Color, nameLabel.Color) =
            current ? (onRim, onFill, Color.White, onText) : (offRim, offFill, offArt, offText);
    }
}
