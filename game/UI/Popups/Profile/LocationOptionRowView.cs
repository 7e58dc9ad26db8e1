/*
 * Shows one option in capitals, marks it if it is the current choice and reports a tap.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Popups;

/// <summary>One country or region to pick.</summary>
public sealed class LocationOptionRowView : Component
{
    [Authored] Button button;
    [Authored] Text label;
    [Authored] Node selectedMark;

    public void Bind(string value, bool selected, Action picked)
    {
        (label.Value, selectedMark.Active) = (value.ToUpperInvariant(), selected);
        // Rows are reused for other options, so without this a tap would also run earlier picks.
        button.RemoveAllListeners();
        ScreenBehaviour.BindButton(button, picked);
    }
}
