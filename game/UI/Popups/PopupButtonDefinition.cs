/*
 * Holds the fixed description of one popup button, from which PopupButtonView takes caption,
 * colours and icon, while PopupBodyView chooses its plate by style.
 */
using Vantor.Rendering;

namespace Vantor.UI.Popups;

public enum PopupButtonStyle { Default, Pay, Cancel, Act, Danger }

/// <summary>One button of a popup. The plate of a style takes the place of its own colours.</summary>
public sealed class PopupButtonDefinition(
    string label,
    Action<PopupActionContext>? action = null,
    bool closesPopup = true,
    bool validatesInput = true,
    Color? backgroundColor = null,
    Color? textColor = null,
    Sprite? icon = null,
    Y2KHologramSource? iconHologram = null,
    PopupButtonStyle style = PopupButtonStyle.Default)
{
    public string Label { get; } = string.IsNullOrWhiteSpace(label) ? "OK" : label;
    /// <summary>
    /// Default keeps its own colours only where all buttons are Default; otherwise PopupBodyView
    /// treats it as Cancel, or as Act beside a Danger button.
    /// </summary>
    public PopupButtonStyle Style { get; } = style;
    public Action<PopupActionContext>? Action { get; } = action;
    public bool ClosesPopup { get; } = closesPopup;
    public bool ValidatesInput { get; } = validatesInput;
    public Color? BackgroundColor { get; } = backgroundColor;
    public Color? TextColor { get; } = textColor;
    public Sprite? Icon { get; } = icon;
    public Y2KHologramSource? IconHologram { get; } = iconHologram;
}
