/*
 * Passes a pin's states, shown, highlighted and locked, on to the node, glow, overlay and button
 * that display them, and keeps none itself.
 */
using Vantor.UI.Animation;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>The pin of a place on the city map.</summary>
public sealed class MapLocationPin : Component
{
    [Authored] Button button;
    [Authored] UiRect pointer;
    [Authored(Optional = true)] Graphic lockIcon, lockedOverlay;
    [Authored(Optional = true)] ShownFade nextGlow;

    public UiRect Rect => Node.Rect();
    public Button Button => button;
    public UiRect Pointer => pointer;

    public void SetShown(bool shown) => Node.Active = shown;

    public void SetHighlighted(bool on) => nextGlow?.SetShown(on);

    /// <summary>
    /// Switches the button together with the lock icon, so that a locked pin does not answer a
    /// press.
    /// </summary>
    public void SetLocked(bool locked)
    {
        ScreenBehaviour.SetShown(lockIcon, locked);
        ScreenBehaviour.SetShown(lockedOverlay, locked);
        button.Interactable = !locked;
    }
}
