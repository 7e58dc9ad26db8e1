namespace Vantor.Vehicle;

// A thumb can lie on the bar without its events: it landed on a veil, as in a countdown, or while the bar was hidden, as in a pause, or a
// second thumb has taken over from it, or it has slid there from beside it, as from the nitro button. The bar takes it as soon as nothing
// is in the way.
public sealed partial class UISteeringJoystick
{
    const int NoPointer = int.MinValue;

    /// <summary>A control wider than this share of the screen only catches taps; it is no button that the player meant.</summary>
    const float ButtonWidthShare = 0.6f;

    readonly List<Graphic> raycastResults = [];
    int strandedKey = NoPointer;

    /// <summary>It has steered before, and goes on wherever it is by now. Any other must be on the bar.</summary>
    bool strandedHasSteered;

    void RescueStrandedPress()
    {
        foreach (var input in Input.Pointers)
        {
            if (strandedKey == NoPointer && !pointerDown && input.Action == PointerAction.Down && IsStranded(input.Position))
                (strandedKey, strandedHasSteered) = (input.Id, false);
        }
        if (strandedKey == NoPointer) return;

        bool holds = heldKey == strandedKey;
        if (Input.FindFinger(strandedKey) is not { Position: var thumb })
        {
            if (holds) EndPress();
            strandedKey = NoPointer;
        }
        else if (holds) ApplyPointer(thumb);
        else if (!pointerDown && (strandedHasSteered || IsPartOfPad(TopNodeAt(thumb)))) BeginPress(strandedKey, thumb);
    }

    bool IsStranded(Vector2 point)
    {
        // In the field around the bar, a press on a veil answers it.
        if (dragAreaRect?.Contains(point) == true && !barRect.Contains(point)) return false;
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
