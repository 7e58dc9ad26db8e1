using Vantor.Engine.UI;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

/// <summary>A panel of the garage. It knows its screen, and lets go of the buttons that it has wired when it is unbound.</summary>
public abstract class GaragePanel : ScreenSection
{
    readonly List<(Button Button, Action Click)> wired = [];

    protected GarageScreenView Garage => Owner as GarageScreenView;

    protected void Wire(Button button, Action onClick)
    {
        BindButton(button, onClick);
        wired.Add((button, onClick));
    }

    protected override void OnUnbind()
    {
        foreach (var (button, click) in wired) UnbindButton(button, click);
        wired.Clear();
    }
}
