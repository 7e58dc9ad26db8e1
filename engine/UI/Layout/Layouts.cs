namespace Vantor.Engine.UI;

/// <summary>The room that something asks for on one axis. A negative value states no wish.</summary>
public readonly record struct LayoutWish(float Minimum, float Preferred, float Flexible)
{
    public static readonly LayoutWish None = new(-1f, -1f, -1f);
}

/// <summary>Something with a natural size, as a text or a row has. Axis 0 is the width; heights are asked once widths are final.</summary>
public interface ILayoutItem
{
    LayoutWish Measure(int axis);
}

/// <summary>A component that sets rects by a rule. It runs before the frame is drawn when something it depends on has changed.</summary>
public abstract class LayoutRule : Component
{
    public UiRect Rect => field ??= Node.Rect();

    protected internal abstract void Arrange(int axis);

    protected override void OnEnable() => Layouts.MarkDirty(Node);

    protected override void OnDisable() => Layouts.MarkDirty(Node);

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsRunning) Layouts.MarkDirty(Node);
    }
}

/// <summary>Keeps the layouts that wait for a rebuild and runs them: all widths of a tree first, then all heights.</summary>
public static class Layouts
{
    // One rule may dirty another, but rules that keep dirtying each other must not hang the frame.
    const int MostRounds = 8;

    static readonly List<Node> dirty = [];
    static Node? rebuilding;

    static Layouts() => GameLoop.Resetting += dirty.Clear;

    /// <summary>Asks for a rebuild of whatever depends on this node's wishes or size.</summary>
    public static void MarkDirty(Node node)
    {
        while (node.Parent?.Get<LayoutGroup>() is { IsRunning: true })
            node = node.Parent;
        if (node.Get<LayoutRule>() == null || node.IsWithin(rebuilding) || dirty.Contains(node)) return;
        dirty.Add(node);
    }

    /// <summary>Gives this node and all below it their final sizes before the call returns.</summary>
    public static void RebuildNow(Node node)
    {
        var outer = rebuilding;
        rebuilding = node;
        try
        {
            Arrange(node, 0);
            Arrange(node, 1);
        }
        finally
        {
            rebuilding = outer;
        }
    }

    /// <summary>Runs every rebuild that is waiting.</summary>
    public static void Flush()
    {
        for (int round = 0; round < MostRounds && dirty.Count > 0 && rebuilding == null; round++)
        {
            var due = ListPool<Node>.Take();
            due.AddRange(dirty);
            dirty.Clear();
            foreach (var node in due)
            {
                if (node.IsActiveInTree && !HasAncestorIn(due, node)) RebuildNow(node);
            }
            ListPool<Node>.Return(due);
        }
    }

    /// <summary>The wishes of all components on a node; a <see cref="LayoutSize"/> overrules the others.</summary>
    public static LayoutWish Measure(Node node, int axis)
    {
        var wish = LayoutWish.None;
        foreach (var component in node.Components)
        {
            if (!component.Enabled || component is not ILayoutItem item) continue;
            var (minimum, preferred, flexible) = item.Measure(axis);
            wish = new LayoutWish(Math.Max(wish.Minimum, minimum), Math.Max(wish.Preferred, preferred), Math.Max(wish.Flexible, flexible));
        }
        if (node.Get<LayoutSize>() is { Enabled: true } size) wish = size.Overrule(wish, axis);
        return wish with { Preferred = Math.Max(wish.Minimum, wish.Preferred) };
    }

    internal static void MarkParentDirty(Node node)
    {
        if (node.Parent?.Get<LayoutGroup>() is { IsRunning: true }) MarkDirty(node.Parent);
    }

    static bool HasAncestorIn(List<Node> nodes, Node node) =>
        node.Parent is { } parent && (nodes.Contains(parent) || HasAncestorIn(nodes, parent));

    static void Arrange(Node node, int axis)
    {
        // A node must have its own size before it shares that out among its children.
        foreach (var component in node.Components)
        {
            if (component is LayoutRule { Enabled: true } rule and not LayoutGroup) rule.Arrange(axis);
        }
        if (node.Get<LayoutGroup>() is { Enabled: true } group) group.Arrange(axis);
        for (int i = 0; i < node.ChildCount; i++)
        {
            if (node.Child(i).Active) Arrange(node.Child(i), axis);
        }
    }
}
