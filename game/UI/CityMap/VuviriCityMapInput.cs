namespace Vantor.UI.CityMap;

/// <summary>Turns fingers and the mouse on the map into taps, pans and zooms.</summary>
public sealed class VuviriCityMapInput : Component, IPressHandler, IDragHandler, IWheelHandler
{
    const float DeadZone = 12f, DeadZoneScreenHeight = 1920f, WheelZoomStep = 0.1f;

    readonly List<Touch> touches = new(2);
    bool panning;

    public event Action GestureBegan, GestureEnded;
    public event Action<Vector2> Tapped;

    /// <summary>From one pixel to another.</summary>
    public event Action<Vector2, Vector2> Panned;

    /// <summary>A factor on the view's size, so below 1 is closer, and the pixel that stays still.</summary>
    public event Action<float, Vector2> Zoomed;

    public static float DeadZonePixels => DeadZone * MathF.Max(1f, Screen.Height / DeadZoneScreenHeight);

    public bool TakesSeveral => true;

    (float Distance, Vector2 Midpoint) Pinch =>
        (Vector2.Distance(touches[0].Last, touches[1].Last), (touches[0].Last + touches[1].Last) / 2f);

    public void OnPointerDown(PointerEvent pointer)
    {
        if (touches.Count == 2 || IndexOf(pointer) >= 0) return;
        touches.Add(new Touch(pointer.Id, pointer.Position, pointer.Position));
        if (touches.Count > 1) return;
        panning = false;
        GestureBegan?.Invoke();
    }

    // The least move counts, but whoever has pressed a pin may still mean the pin.
    public void OnPotentialDrag(PointerEvent pointer) => pointer.DragThreshold *= IndexOf(pointer) < 0 ? 2f : 0f;

    /// <summary>One that was put down on a pin takes the map along from here.</summary>
    public void OnDragBegin(PointerEvent pointer)
    {
        if (IndexOf(pointer) >= 0) return;
        OnPointerDown(pointer);
        panning = true;
    }

    public void OnDrag(PointerEvent pointer)
    {
        int index = IndexOf(pointer);
        if (index < 0) return;
        Touch touch = touches[index];
        var before = touches.Count == 2 ? Pinch : default;
        touches[index] = touch with { Last = pointer.Position };
        if (touches.Count == 2)
        {
            var (distance, midpoint) = Pinch;
            if (before.Distance <= 1f || distance <= 1f) return;
            Panned?.Invoke(before.Midpoint, midpoint);
            Zoomed?.Invoke(before.Distance / distance, midpoint);
            return;
        }
        if (!panning && touch.IsStill(pointer.Position)) return;
        Panned?.Invoke(panning ? touch.Last : touch.Pressed, pointer.Position);
        panning = true;
    }

    /// <summary>Lifting one finger of a pinch ends the whole gesture.</summary>
    public void OnPointerUp(PointerEvent pointer)
    {
        if (IndexOf(pointer) < 0) return;
        bool tapped = touches.Count == 1 && !panning && !pointer.IsCancelled && touches[0].IsStill(pointer.Position);
        touches.Clear();
        if (tapped) Tapped?.Invoke(pointer.Position);
        GestureEnded?.Invoke();
    }

    public void OnDragEnd(PointerEvent pointer) => OnPointerUp(pointer);

    public void OnWheel(PointerEvent pointer)
    {
        // An arrow that leads to no other pin is no mouse.
        if (pointer is { Id: Input.MouseId, Wheel.Y: not 0f and var notches })
            Zoomed?.Invoke(1f - WheelZoomStep * Maths.ClampSigned(notches), pointer.Position);
    }

    protected override void OnDisable()
    {
        if (touches.Count > 0) GestureEnded?.Invoke();
        touches.Clear();
    }

    int IndexOf(PointerEvent pointer)
    {
        for (int i = 0; i < touches.Count; i++)
            if (touches[i].Id == pointer.Id) return i;
        return -1;
    }

    readonly record struct Touch(int Id, Vector2 Pressed, Vector2 Last)
    {
        public bool IsStill(Vector2 position) => Vector2.Distance(Pressed, position) < DeadZonePixels;
    }
}
