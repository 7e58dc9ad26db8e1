namespace Vantor.UI.Widgets;

/// <summary>Draws its node smaller once it has grown wider than its place, as the wallet's chip with a rich player's millions.</summary>
public sealed class WidthLimit : Component, IResizeHandler
{
    [Authored] float width;

    void IResizeHandler.OnResized() => Node.LocalScale = new Vector3(Math.Min(1f, width / Math.Max(Node.Rect().Size.X, 1f)));
}
