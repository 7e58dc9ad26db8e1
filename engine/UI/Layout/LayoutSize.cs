namespace Vantor.Engine.UI;

/// <summary>States by hand what room a node asks of the group above it, or takes the node out of that group. Negative: no wish.</summary>
public sealed class LayoutSize : Component
{
    [Authored] Vector2 minimum = new(-1f), preferred = new(-1f), flexible = new(-1f);
    [Authored] bool ignored;

    public Vector2 Minimum { get => minimum; set => Change(ref minimum, value); }
    public Vector2 Preferred { get => preferred; set => Change(ref preferred, value); }

    /// <summary>The node's share of the room that is left once everyone has the preferred size.</summary>
    public Vector2 Flexible { get => flexible; set => Change(ref flexible, value); }

    public bool Ignored { get => ignored; set => Change(ref ignored, value); }

    protected override void OnEnable() => Layouts.MarkDirty(Node);

    protected override void OnDisable() => Layouts.MarkDirty(Node);

    internal LayoutWish Overrule(LayoutWish wish, int axis) => new(
        minimum[axis] >= 0f ? minimum[axis] : wish.Minimum,
        preferred[axis] >= 0f ? preferred[axis] : wish.Preferred,
        flexible[axis] >= 0f ? flexible[axis] : wish.Flexible);

    void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        if (IsRunning) Layouts.MarkDirty(Node);
    }
}
