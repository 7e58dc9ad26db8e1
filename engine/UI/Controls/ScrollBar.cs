/*
 * A scroll view passes itself to Show, which places the handle by anchors; a drag only writes the
 * view's position, and the handle follows at the next Show.
 */
namespace Vantor.Engine.UI;

/// <summary>Shows which part of a scroll view is seen, and scrolls it when dragged. Its handle hides while everything fits.</summary>
public sealed class ScrollBar : Component, IDragHandler
{
    const float SmallestHandle = 0.08f;

    [Authored] UiRect handle = null!;

    ScrollView? view;

    int Axis => view is { Vertical: true } ? 1 : 0;
    float HandleShare => Maths.Clamp(view!.ShownShare[Axis], SmallestHandle, 1f);

    void IDragHandler.OnDrag(PointerEvent pointer)
    {
        // At a full share the travel to divide by would be zero.
        if (view == null || HandleShare >= 1f) return;
        // On a 200 pixel track with a share of 0.25, 150 pixels lead from end to end.
        float travel = Node.Rect().ScreenRect.Size[Axis] * (1f - HandleShare);
        var position = view.NormalizedPosition;
        view.NormalizedPosition = position.WithElement(Axis, Maths.Clamp01(position[Axis] + pointer.Delta[Axis] / travel));
    }

    internal void Show(ScrollView view)
    {
        this.view = view;
        // Content pulled past an end gives a position outside 0 to 1; clamping keeps the handle on
        // its track.
        float share = HandleShare, start = Maths.Clamp01(view.NormalizedPosition[Axis]) * (1f - share);
        handle.Node.Active = share < 0.999f;
        handle.SetAnchors(Vector2.Zero.WithElement(Axis, start), Vector2.One.WithElement(Axis, start + share));
    }
}
