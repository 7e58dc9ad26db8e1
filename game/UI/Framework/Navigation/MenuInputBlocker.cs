/*
 * Lays a full-size touch area over the menus on a canvas of its own, and switches it by activating
 * its node, which starts inactive.
 */
namespace Vantor.UI.Framework;

/// <summary>Swallows every tap while screens change.</summary>
public sealed class MenuInputBlocker : Component
{
    public bool Blocking => this.IsAlive() && Node.Active;

    public static MenuInputBlocker Create(Node parent)
    {
        var node = new Node("MenuInputBlocker", parent) { Active = false };
        node.Add(new Canvas { SortingOrder = CanvasOrder.InputBlocker });
        new Node("Cover", node).Add(new TouchArea { Touchable = true }).Rect.Fill();
        return node.Add<MenuInputBlocker>();
    }

    public void SetBlocking(bool blocking)
    {
        // A blocker that is already destroyed ignores the call.
        if (this.IsAlive()) Node.Active = blocking;
    }
}
