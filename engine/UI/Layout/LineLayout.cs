namespace Vantor.Engine.UI;

/// <summary>Children side by side, from the left.</summary>
public sealed class RowLayout() : LineLayout(0);

/// <summary>Children one below the other.</summary>
public sealed class ColumnLayout() : LineLayout(1);

/// <summary>
/// Children in one line. Each gets its minimum, then its preferred size, then its flexible share of what is left;
/// a child without wishes keeps the size it has.
/// </summary>
public abstract class LineLayout(int along) : LayoutGroup
{
    [Authored] float spacing;
    [Authored] bool controlWidth = true, controlHeight = true;
    [Authored] bool expandWidth;

    public float Spacing { get => spacing; set => Change(ref spacing, value); }

    /// <summary>While false, children keep their own width whatever they wish.</summary>
    public bool ControlWidth { get => controlWidth; set => Change(ref controlWidth, value); }

    public bool ControlHeight { get => controlHeight; set => Change(ref controlHeight, value); }

    /// <summary>Makes every child flexible in width.</summary>
    public bool ExpandWidth { get => expandWidth; set => Change(ref expandWidth, value); }

    public override LayoutWish Measure(int axis)
    {
        FindMembers();
        var total = Vector3.Zero;
        foreach (var member in Members)
        {
            var (minimum, preferred, flexible) = WishOf(member, axis);
            var wish = new Vector3(minimum, preferred, flexible);
            total = axis == along ? total + wish : Vector3.Max(total, wish);
        }
        float fixedRoom = PaddingOn(axis) + (axis == along ? spacing * Math.Max(0, Members.Count - 1) : 0f);
        return new LayoutWish(total.X + fixedRoom, total.Y + fixedRoom, total.Z);
    }

    protected internal override void Arrange(int axis)
    {
        if (axis == along) ArrangeAlong(axis);
        else ArrangeAcross(axis);
    }

    void ArrangeAlong(int axis)
    {
        var total = Measure(axis);
        float size = Rect.Size[axis], spare = size - total.Preferred;
        float growth = spare >= 0f ? 1f : Maths.InverseLerp(total.Minimum, total.Preferred, size);
        float perFlexible = spare > 0f && total.Flexible > 0f ? spare / total.Flexible : 0f;
        float start = perFlexible > 0f ? 0f : Lead(axis, size - Maths.Lerp(total.Minimum, total.Preferred, growth));
        foreach (var member in Members)
        {
            var wish = WishOf(member, axis);
            float cell = Maths.Lerp(wish.Minimum, wish.Preferred, growth) + wish.Flexible * perFlexible;
            PlaceInCell(member, axis, start, cell, cell);
            start += cell + spacing;
        }
    }

    void ArrangeAcross(int axis)
    {
        FindMembers();
        float room = RoomOn(axis);
        foreach (var member in Members)
        {
            var wish = WishOf(member, axis);
            PlaceInCell(member, axis, 0f, room, Math.Max(wish.Minimum, wish.Flexible > 0f ? room : Math.Min(room, wish.Preferred)));
        }
    }

    void PlaceInCell(UiRect member, int axis, float start, float cell, float size)
    {
        if (!Controls(axis)) size = member.Size[axis];
        Place(member, axis, start + Lead(axis, cell - size), size);
    }

    bool Controls(int axis) => axis == 0 ? controlWidth : controlHeight;

    LayoutWish WishOf(UiRect member, int axis)
    {
        var wish = Controls(axis) ? Layouts.Measure(member.Node, axis) : LayoutWish.None;
        float flexible = Math.Max(wish.Flexible, axis == 0 && expandWidth ? 1f : 0f);
        if (wish.Preferred >= 0f) return new LayoutWish(Math.Max(0f, wish.Minimum), wish.Preferred, flexible);

        // The size of a child that we stretch is our own doing, and must not come back as its wish.
        float size = flexible > 0f && Controls(axis) ? 0f : member.Size[axis];
        return new LayoutWish(size, size, flexible);
    }
}
