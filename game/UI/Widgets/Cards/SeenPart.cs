namespace Vantor.UI.Widgets;

/// <summary>Covers what the screen shows of its parent, for words on a card that only looks in from the side.</summary>
public sealed class SeenPart : Component
{
    /// <summary>While less is seen of it, words would stick out of the card.</summary>
    [Authored] float narrowest = 240f;

    protected override int Order => HookOrder.Presentation;

    protected override void OnLateFrame()
    {
        UiRect part = Node.Rect(), whole = part.Parent!;
        float room = whole.Width - narrowest;
        float left = whole.ScreenToLocal(Vector2.Zero).X - whole.Local.XMin, right = whole.Local.XMax - whole.ScreenToLocal(Screen.Size).X;
        part.SetOffsets(new Vector2(Maths.Clamp(left, 0f, room), 0f), new Vector2(-Maths.Clamp(right, 0f, room), 0f));
    }
}
