namespace Vantor.UI.Garage;

/// <summary>The first finger, or the mouse, in this frame. Further fingers are passed over, also when they stay longer.</summary>
/// <param name="Position">In the frame of a press that is where it went down, so that the way since then counts in the next one.</param>
/// <param name="Cancelled">It tapped nothing: the system released it, or it ends a double click on what lay over the stage.</param>
public readonly record struct StagePointer(Vector2 Position, bool Pressed, bool Held, bool Released, bool Cancelled)
{
    public static StagePointer Read()
    {
        PointerInput? first = Input.FirstFinger;
        bool held = first != null, pressed = false, released = false, cancelled = false;
        Vector2 position = first?.Position ?? Input.MousePosition;
        foreach (PointerInput input in Input.Pointers)
        {
            if (input.Id != Input.FirstFingerId) continue;
            if (input.Action == PointerAction.Down) (pressed, position) = (true, input.Position);
            else if (!held && input.Action is PointerAction.Up or PointerAction.Cancel)
                (released, cancelled, position) = (true, input.Action == PointerAction.Cancel || Pointers.TapsNothing, input.Position);
        }
        return new StagePointer(position, pressed, held, released, cancelled);
    }
}
