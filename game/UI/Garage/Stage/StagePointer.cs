namespace Vantor.UI.Garage;

/// <summary>The first finger, or the mouse, in this frame. Further fingers are passed over.</summary>
public readonly record struct StagePointer(Vector2 Position, bool Pressed, bool Held, bool Released)
{
    public static StagePointer Read()
    {
        bool held = Input.IsPointerHeld, pressed = false, released = false;
        Vector2 position = held ? Input.Fingers[0].Position : Input.MousePosition;
        foreach (PointerInput input in Input.Pointers)
        {
            if (held && input.Id != Input.Fingers[0].Id) continue;
            if (input.Action == PointerAction.Down) pressed = true;
            else if (!held && input.Action is PointerAction.Up or PointerAction.Cancel) (released, position) = (true, input.Position);
        }
        return new StagePointer(position, pressed, held, released);
    }
}
