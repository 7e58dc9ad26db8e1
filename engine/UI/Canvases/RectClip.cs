namespace Vantor.Engine.UI;

/// <summary>Cuts everything below its node, and the touches on it, to the upright box of its rect. The cheapest way to clip.</summary>
public sealed class RectClip : Component
{
    [Authored] Vector4 padding;

    /// <summary>Left, bottom, right, top; negative values let more through.</summary>
    public Vector4 Padding { get => padding; set => padding = value; }

    public Rect Local => Node.Rect().Local.Inset(padding);

    public Rect ScreenRect => Local.Transformed(Node.LocalToWorld.Flattened());
}
