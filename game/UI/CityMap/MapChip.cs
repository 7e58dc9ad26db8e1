/*
 * Sizes a small plate around an icon, a word or both, and centres them on it. Both two-argument
 * entries end in the one-argument Show, which lays everything out from the icon's current sprite,
 * so a picture has to be set before the text.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

/// <summary>An icon, a word or both on a plate that is as wide as they are.</summary>
public sealed class MapChip : Component
{
    [Authored] MapMarkerGraphic plate;
    [Authored] Image icon;
    [Authored] Text label;
    [Authored] float padding = 18f, gap = 8f;

    public Color Rim { set => plate.RimColor = value; }
    public Color Fill { set => plate.Color = value; }

    public void Hide() => Node.Active = false;

    public void Show(Sprite? picture, string? text)
    {
        icon.ShowSprite(picture);
        Show(text);
        // The layout has just hidden the chip if there was no text; an icon alone brings it back,
        // on a plate as wide as it is high.
        Node.Active |= picture != null;
    }

    /// <summary>Keeps its icon. Without a text it is hidden.</summary>
    public void Show(string? text)
    {
        Node.Active = label.Node.Active = !string.IsNullOrEmpty(text);
        label.Value = text ?? "";
        float iconWidth = icon.Sprite == null ? 0f : icon.Rect.Width,
            textWidth = label.Node.Active ? MathF.Ceiling(label.PreferredWidth) + 2f : 0f;
        float content = iconWidth + textWidth + (iconWidth > 0f && textWidth > 0f ? gap : 0f);
        UiRect rect = Node.Rect();
        // With the default padding and gap, an icon 30 wide and a text of 50 make a content of 88
        // and a plate of 124; the icon's middle lands at -29, the label's at 19.
        rect.Width = textWidth > 0f ? MathF.Max(rect.Height, content + 2f * padding) : rect.Height;
        icon.Enabled = iconWidth > 0f;
        icon.Rect.Position = icon.Rect.Position.WithX((iconWidth - content) / 2f);
        (label.Rect.Width, label.Rect.Position) = (textWidth, label.Rect.Position.WithX((content - textWidth) / 2f));
    }

    public void ShowIf(bool shown, string? text) => Show(shown ? text : null);
}
