namespace Vantor.Engine.UI;

/// <summary>Follows one finger or the mouse: down, potential drag; past the threshold begin and drags; then up, click, end.</summary>
sealed class PointerTrack(int id)
{
    /// <summary>A touchpad tells of ten notches and more for one swipe, in fractions.</summary>
    const float SwipeSeconds = 1f, SwipeStepSeconds = 0.2f;

    readonly PointerEvent pointer = new() { Id = id };
    readonly List<Graphic> hits = [];
    readonly List<Node> hovered = [];

    Node? pressed, clicked, dragged;
    float pressTime, turned, swipedUntil, nextSwipeStep;
    bool isDown;

    public int Id => pointer.Id;

    public Node? Dragged => pointer.IsDragging ? dragged : null;

    public void Press(Vector2 position)
    {
        if (isDown) Cancel();
        Locate(position);
        isDown = true;
        pointer.Delta = Vector2.Zero;
        pointer.PressPosition = position;
        pointer.PressHit = pointer.Hit;
        pointer.DragThreshold = Pointers.DragThreshold;

        var hit = pointer.Hit?.Node;
        clicked = Pointers.FindHandler<IClickHandler>(hit);
        pressed = Pointers.FindHandler<IPressHandler>(hit) ?? clicked;
        dragged = Pointers.FindHandler<IDragHandler>(hit);
        CountClick();

        if (hit == null || !hit.IsWithin(Pointers.Selected)) Pointers.Selected = null;
        Pointers.Send<IPressHandler>(pressed, pointer, static (handler, e) => handler.OnPointerDown(e));
        Pointers.Send<IDragHandler>(dragged, pointer, static (handler, e) => handler.OnPotentialDrag(e));
    }

    public void Move(Vector2 position)
    {
        if (position == pointer.Position) return;
        Locate(position);
        if (dragged == null) return;
        if (!pointer.IsDragging)
        {
            if (Vector2.Distance(position, pointer.PressPosition) < pointer.DragThreshold) return;
            BeginDrag();
        }
        Pointers.Send<IDragHandler>(dragged, pointer, static (handler, e) => handler.OnDrag(e));
    }

    public void Release(Vector2 position)
    {
        Move(position);
        Locate(position);
        if (clicked != Pointers.FindHandler<IClickHandler>(pointer.Hit?.Node)) clicked = null;
        Finish();
    }

    /// <summary>Ends a press without a click, as when the window loses the focus.</summary>
    public void Cancel()
    {
        pointer.IsCancelled = true;
        Finish();
    }

    public void TurnWheel(Vector2 position, Vector2 notches)
    {
        Locate(position);
        float forwards = Math.Abs(notches.X) > Math.Abs(notches.Y) ? notches.X : -notches.Y;
        turned = forwards * turned < 0f ? forwards : turned + forwards;
        (pointer.Wheel, pointer.WheelSteps) = (notches, CountSteps(forwards));
        Pointers.Send<IWheelHandler>(Pointers.FindHandler<IWheelHandler>(pointer.Hit?.Node), pointer, static (h, e) => h.OnWheel(e));
        pointer.Wheel = Vector2.Zero;
        if (Id == KeyCursor.Finger) Hover(null);
    }

    /// <summary>Whole notches. While a touchpad is swiped they come no faster than a row of cards can be followed.</summary>
    int CountSteps(float forwards)
    {
        int steps = (int)turned;
        turned -= steps;
        if (forwards % 1f != 0f) swipedUntil = Time.UnscaledNow + SwipeSeconds;
        if (steps == 0 || Time.UnscaledNow > swipedUntil) return steps;
        if (Time.UnscaledNow < nextSwipeStep) return 0;
        nextSwipeStep = Time.UnscaledNow + SwipeStepSeconds;
        return steps;
    }

    /// <summary>Lists scroll and pages come and go under a mouse that rests.</summary>
    public void LookAgain()
    {
        if (!isDown) Locate(pointer.Position);
    }

    /// <summary>It has gone, and is entered anew if it comes back under the pointer.</summary>
    public void Forget(Node node) => hovered.Remove(node);

    void Locate(Vector2 position)
    {
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        Rect picture = Screen.SafeArea;
        bool isBeside = !picture.Contains(position);
        Canvases.Raycast(isBeside ? Vector2.Clamp(position, picture.Min, picture.Max - Vector2.One) : position, hits);
        pointer.Hit = hits.Count > 0 && (!isBeside || Fills(picture, hits[0].Node)) ? hits[0] : null;

        // Beside the frame that keys lead, nothing else is lit.
        Hover(isBeside || (Id == Input.MouseId && KeyCursor.Target != null) ? null : pointer.Hit?.Node);
    }

    // A button as large as the picture waits for a press anywhere, also in the dark beside it, which most of a wide window is.
    static bool Fills(in Rect picture, Node hit) =>
        Pointers.FindHandler<IClickHandler>(hit)?.Get<Button>() is { } button
        && button.Node.Rect().ScreenRect.Grown(1f) is var area && area.Contains(picture.Min) && area.Contains(picture.Max);

    void CountClick()
    {
        var (last, place, time, count) = Pointers.LastTap;
        pressTime = Time.UnscaledNow;
        bool again = time > 0f && pressTime - time < Pointers.DoubleClickSeconds, same = pressed == last && count > 0;
        pointer.ClickCount = again && same && pressed != null ? count + 1 : 1;

        // What the first half of a double click has opened, uncovered or changed must not take the second. Keys follow it anywhere.
        bool reaches = Id == KeyCursor.Finger || Vector2.Distance(pointer.Position, place) <= Pointers.DragThreshold;
        Pointers.TapsNothing = pointer.IsCancelled = again && !same && reaches;
    }

    void BeginDrag()
    {
        if (dragged!.Get<IDragHandler>() is { TakesSeveral: false } && Pointers.IsDragged(dragged!)) dragged = null;
        pointer.IsDragging = true;

        // It begins where the threshold lies: a quick finger is far past it by now, and takes along what it drags all that way.
        var now = pointer.Position;
        pointer.Position = pointer.PressPosition.MoveTowards(now, pointer.DragThreshold);
        Pointers.Send<IDragHandler>(dragged, pointer, static (handler, e) => handler.OnDragBegin(e));
        pointer.Position = now;
        if (pressed == dragged) return;
        LetGo();
        clicked = null;
    }

    void LetGo()
    {
        Pointers.Send<IPressHandler>(pressed, pointer, static (handler, e) => handler.OnPointerUp(e));
        pressed = null;
    }

    void Finish()
    {
        // For some controls the least tremble is a drag, and yet it was a tap.
        if (!pointer.IsCancelled && Vector2.Distance(pointer.Position, pointer.PressPosition) <= Pointers.DragThreshold)
            Pointers.LastTap = (pressed, pointer.PressPosition, pressTime, pointer.ClickCount);
        LetGo();
        if (!pointer.IsCancelled) Pointers.Send<IClickHandler>(clicked, pointer, static (handler, e) => handler.OnClick(e));
        if (pointer.IsDragging) Pointers.Send<IDragHandler>(dragged, pointer, static (handler, e) => handler.OnDragEnd(e));
        clicked = null;
        dragged = null;
        isDown = false;
        pointer.IsDragging = false;
        pointer.IsCancelled = false;
        if (Id != Input.MouseId) Hover(null);
    }

    void Hover(Node? node)
    {
        for (int i = hovered.Count - 1; i >= 0; i--)
        {
            var left = hovered[i];
            if (node != null && node.IsWithin(left)) continue;
            hovered.RemoveAt(i);
            Pointers.Send<IHoverHandler>(left, pointer, static (handler, e) => handler.OnPointerExit(e));
        }
        for (; (node = Pointers.FindHandler<IHoverHandler>(node)) != null; node = node.Parent)
        {
            if (hovered.Contains(node)) continue;
            hovered.Add(node);
            Pointers.Send<IHoverHandler>(node, pointer, static (handler, e) => handler.OnPointerEnter(e));
        }
    }
}
