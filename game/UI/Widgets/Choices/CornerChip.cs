namespace Vantor.UI.Widgets;

/// <summary>A corner's number over the model of a run, in its grade's colour. The focused one grows and the others fade.</summary>
public sealed class CornerChip : Component
{
    const float EaseRate = 14f;

    [Authored] OpacityGroup group;
    [Authored] Button button;
    [Authored] Graphic plate;
    [Authored] Text label;
    [Authored] float selectedScale = 1.3f, unfocusedAlpha = 0.45f;

    Action<int> clicked;
    float targetScale = 1f, targetAlpha = 1f;

    public int Record { get; private set; }
    public Vector2 Position { get => Node.Rect().Position; set => Node.Rect().Position = value; }

    public void Bind(int record, string text, Color gradeColor, Action<int> onClick)
    {
        (Record, clicked) = (record, onClick);
        label?.Value = text;
        plate.Color = gradeColor;
        button.BindWithSound(OnTapped);
    }

    public void SetFocus(bool focused, bool anyFocused) =>
        (targetScale, targetAlpha) = focused ? (selectedScale, 1f) : (1f, anyFocused ? unfocusedAlpha : 1f);

    /// <summary>Eases the chip by one frame.</summary>
    public void Place(bool shown, float dt)
    {
        group.Alpha = Smooth.Towards(group.Alpha, shown ? targetAlpha : 0f, EaseRate, dt);
        group.BlocksRaycasts = shown;
        float scale = Smooth.Towards(Node.LocalScale.X, targetScale, EaseRate, dt);
        Node.LocalScale = new Vector3(scale, scale, 1f);
    }

    void OnTapped() => clicked?.Invoke(Record);
}
