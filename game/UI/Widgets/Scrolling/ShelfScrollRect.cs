namespace Vantor.UI.Widgets;

/// <summary>A strip that scrolls sideways inside a page, and hands the drags and wheel turns that go up or down on to that page.</summary>
public sealed class ShelfScrollRect : ScrollView
{
    [Authored(Optional = true)] ScrollView? verticalParent;

    bool verticalDrag;

    public ShelfScrollRect() => (Horizontal, Vertical) = (true, false);

    /// <summary>The nearest scroll view above it, unless another has been set.</summary>
    public ScrollView? VerticalParent { get => verticalParent ?? Node.Parent?.FindInParents<ScrollView>(); set => verticalParent = value; }

    public override void OnPotentialDrag(PointerEvent pointer)
    {
        base.OnPotentialDrag(pointer);
        VerticalParent?.OnPotentialDrag(pointer);
    }

    public override void OnDragBegin(PointerEvent pointer)
    {
        verticalDrag = IsForParent(pointer.Position - pointer.PressPosition);
        if (verticalDrag) VerticalParent!.OnDragBegin(pointer);
        else base.OnDragBegin(pointer);
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (verticalDrag) VerticalParent!.OnDrag(pointer);
        else base.OnDrag(pointer);
    }

    // Each of the two ends only a drag of its own.
    public override void OnDragEnd(PointerEvent pointer)
    {
        VerticalParent?.OnDragEnd(pointer);
        base.OnDragEnd(pointer);
        verticalDrag = false;
    }

    public override void OnWheel(PointerEvent pointer)
    {
        if (IsForParent(pointer.Wheel)) VerticalParent!.OnWheel(pointer);
        else base.OnWheel(pointer);
    }

    bool IsForParent(Vector2 move) => VerticalParent != null && Math.Abs(move.Y) > Math.Abs(move.X);
}
