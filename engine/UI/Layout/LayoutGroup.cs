namespace Vantor.Engine.UI;

/// <summary>Places the active children of its node, from the left and from the top.</summary>
public abstract class LayoutGroup : LayoutRule, ILayoutItem
{
    [Authored] Vector4 padding;
    [Authored] Vector2 alignment = new(0f, 1f);

    /// <summary>Left, bottom, right, top.</summary>
    public Vector4 Padding { get => padding; set => Change(ref padding, value); }

    /// <summary>Where the children gather when there is room to spare: (0, 1) is top left, (0.5, 0.5) the middle.</summary>
    public Vector2 Alignment { get => alignment; set => Change(ref alignment, value); }

    protected List<UiRect> Members { get; } = [];

    public abstract LayoutWish Measure(int axis);

    protected override void OnChildrenChanged() => Layouts.MarkDirty(Node);

    protected void FindMembers()
    {
        Members.Clear();
        foreach (var child in Node.Children)
        {
            bool ignored = child.Get<LayoutSize>() is { Enabled: true, Ignored: true };
            if (child.Active && !ignored && child.Get<UiRect>() is { } rect) Members.Add(rect);
        }
    }

    protected float PaddingOn(int axis) => padding[axis] + padding[axis + 2];

    protected float RoomOn(int axis) => Rect.Size[axis] - PaddingOn(axis);

    /// <summary>How much of some spare room goes before the children.</summary>
    protected float Lead(int axis, float spare) => spare * (axis == 0 ? alignment.X : 1f - alignment.Y);

    /// <summary>Sets a child's size on an axis and its distance from the padded left or top edge.</summary>
    protected void Place(UiRect child, int axis, float start, float size)
    {
        float position = axis == 0 ? padding.X + start + size * child.Pivot.X : -(padding.W + start + size * (1f - child.Pivot.Y));
        child.Set(
            child.AnchorMin.WithElement(axis, axis),
            child.AnchorMax.WithElement(axis, axis),
            child.Position.WithElement(axis, position),
            child.SizeOffset.WithElement(axis, size));
    }
}
