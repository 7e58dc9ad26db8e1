/*
 * Turns pointer events into orbit, pinch and double-tap events. Up to two pointers are tracked by
 * id: a drag with one of them orbits, and a drag while two are down pinches. The wheel goes
 * through the same Pinch step as the fingers.
 */
namespace Vantor.UI.Widgets;

/// <summary>Reports orbit drags, pinches and double taps over a 3D preview, in screen pixels. The wheel pinches for the mouse.</summary>
public sealed class OrbitGestureSurface : Component, IPressHandler, IDragHandler, IClickHandler, IWheelHandler
{
    const float ScreenHeightsPerNotch = 0.03f;

    int? firstId, secondId;
    Vector2 firstPosition, secondPosition;

    public event Action<Vector2> Orbited;

    /// <summary>The change of the distance between two fingers: positive when they spread.</summary>
    public event Action<float> Pinched;

    public event Action DoubleTapped, Used;

    public bool TakesSeveral => true;

    public bool Touching => firstId != null;

    float Spread => Vector2.Distance(firstPosition, secondPosition);

    public void OnPointerDown(PointerEvent pointer)
    {
        // Further fingers are ignored while two are held.
        if (firstId == null) (firstId, firstPosition) = (pointer.Id, pointer.Position);
        else if (secondId == null && pointer.Id != firstId) (secondId, secondPosition) = (pointer.Id, pointer.Position);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        // When the first finger lifts, the second takes its place with its own position, so it can
        // go on orbiting without a jump.
        if (pointer.Id == firstId) (firstId, firstPosition, secondId) = (secondId, secondPosition, null);
        else if (pointer.Id == secondId) secondId = null;
    }

    public void OnDrag(PointerEvent pointer)
    {
        // Taken before the position changes. Each finger reports only its own move, and the parts
        // add up: from 200 to 210 pixels apart gives 10.
        float before = Spread;
        if (pointer.Id == firstId) firstPosition = pointer.Position;
        else if (pointer.Id == secondId) secondPosition = pointer.Position;
        else return;

        if (secondId != null)
        {
            Pinch(Spread - before);
            return;
        }

        Orbited.Raise(pointer.Delta);
        Used.Raise();
    }

    public void OnClick(PointerEvent pointer)
    {
        if (pointer is { ClickCount: >= 2, IsDragging: false }) DoubleTapped.Raise();
    }

    /// <summary>
    /// A wheel value of 1 on a screen 1080 pixels high gives a change of 32.4.
    /// </summary>
    public void OnWheel(PointerEvent pointer) => Pinch(pointer.Wheel.Y * ScreenHeightsPerNotch * Screen.Height);

    protected override void OnDisable() => firstId = secondId = null;

    void Pinch(float change)
    {
        if (change == 0f) return;
        Pinched.Raise(change);
        Used.Raise();
    }
}
