namespace Vantor.UI.Widgets;

/// <summary>Tells of a press on its node, at once and not on release.</summary>
public sealed class PointerTapRelay : Component, IPressHandler
{
    public event Action Tapped;

    public void OnPointerDown(PointerEvent pointer)
    {
        pointer.Used = true;
        Tapped.Raise();
    }
}
