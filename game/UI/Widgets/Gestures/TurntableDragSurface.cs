/*
 * Passes drags on as a begin, a run of deltas and an end. A wheel event plays that whole sequence
 * within one call, so listeners need no case for it. Release, wheel and disabling all finish
 * through End, which does nothing unless a drag is open.
 */
namespace Vantor.UI.Widgets;

/// <summary>Reports drags over a 3D preview, in screen pixels. A notch of the wheel counts as a short drag sideways.</summary>
public sealed class TurntableDragSurface : Component, IDragHandler, IWheelHandler
{
    const float ScreenWidthsPerNotch = 0.04f;

    public event Action DragBegan, DragEnded;
    public event Action<Vector2> DragBeganAt, Dragged;

    public bool Dragging { get; private set; }

    public void OnDragBegin(PointerEvent pointer)
    {
        Dragging = true;
        DragBegan.Raise();
        DragBeganAt.Raise(pointer.Position);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (Dragging) Dragged.Raise(pointer.Delta);
    }

    public void OnDragEnd(PointerEvent pointer) => End();

    public void OnWheel(PointerEvent pointer)
    {
        // A wheel turn during a drag would otherwise end that drag through End.
        if (Dragging) return;
        OnDragBegin(pointer);
        // A wheel value of (0, 1) on a screen 1920 pixels wide gives 76.8 pixels to the right.
        Dragged.Raise(Vector2.Right * (pointer.Wheel.Y - pointer.Wheel.X) * ScreenWidthsPerNotch * Screen.Width);
        End();
    }

    protected override void OnDisable() => End();

    void End()
    {
        if (!Dragging) return;
        Dragging = false;
        DragEnded.Raise();
    }
}
