namespace Vantor.Vehicle;

// A thumb that lands on the bar while a veil still covers it, as in a countdown, gets no events. The bar takes it once the veil lifts.
public sealed partial class UISteeringJoystick
{
    const int NoPointer = int.MinValue;

    /// <summary>A control wider than this share of the screen only catches taps; it is no button that the player meant.</summary>
    const float ButtonWidthShare = 0.6f;

    readonly List<Graphic> raycastResults = [];
    int strandedKey = NoPointer;
    Vector2 strandedPosition;
    bool polledClaim;

    void RescueStrandedPress()
    {
        foreach (var input in Input.Pointers)
        {
            if (input.Id == strandedKey) FollowStranded(input);
            else if (strandedKey == NoPointer && !pointerDown && input.Action == PointerAction.Down && IsStranded(input.Position))
                (strandedKey, strandedPosition) = (input.Id, input.Position);
        }

        if (strandedKey == NoPointer) return;
        if (polledClaim) ApplyPointer(strandedPosition);
        else if (IsPartOfPad(TopNodeAt(strandedPosition)))
        {
            polledClaim = true;
            BeginPress(strandedKey, strandedPosition);
        }
    }

    void FollowStranded(PointerInput input)
    {
        strandedPosition = input.Position;
        if (input.Action is not (PointerAction.Up or PointerAction.Cancel)) return;
        if (polledClaim) EndPress();
        DropRescue();
    }

    void DropRescue() => (strandedKey, polledClaim) = (NoPointer, false);

    bool IsStranded(Vector2 point)
    {
        if (barRect == null || !barRect.Contains(point)) return false;
        Node? top = TopNodeAt(point);
        bool isButton =
            top?.FindInParents<Control>() is { } control && control.Node.Rect().ScreenRect.Width < ButtonWidthShare * Screen.Width;
        return !isButton && !IsPartOfPad(top);
    }

    Node? TopNodeAt(Vector2 point)
    {
        Canvases.Raycast(point, raycastResults);
        return raycastResults.Count > 0 ? raycastResults[0].Node : null;
    }

    bool IsPartOfPad(Node? node) =>
        node != null && (node.IsWithin(Node) || node.IsWithin(barRect.Node) || node.IsWithin(dragAreaRect?.Node));
}
