namespace Vantor.Engine.UI;

/// <summary>A component that wants to know when the rect of its node has got another size.</summary>
public interface IResizeHandler
{
    void OnResized();
}

/// <summary>
/// The rectangle of a node on a canvas, tied to its parent's by anchors. It writes the node's position, so the node's
/// place in the world is its pivot in screen pixels (origin lower left); scale and rotation are the node's own.
/// </summary>
public sealed partial class UiRect : Component
{
    [Authored] Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f);
    [Authored] Vector2 position, sizeOffset = new(100f);

    Vector2 announcedSize = new(float.NaN);

    public Vector2 AnchorMin { get => anchorMin; set => Change(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => Change(ref anchorMax, value); }

    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            // The local rectangle moves with the pivot, which concerns everyone who cares about its size.
            if (pivot != value) announcedSize = new Vector2(float.NaN);
            Change(ref pivot, value);
        }
    }

    /// <summary>The pivot, measured from the anchors.</summary>
    public Vector2 Position { get => position; set => Change(ref position, value); }

    /// <summary>What the rect is larger than the span between its anchors; with the anchors in one point, its size.</summary>
    public Vector2 SizeOffset { get => sizeOffset; set => Change(ref sizeOffset, value); }

    public Vector2 Size
    {
        get => anchorMin == anchorMax ? sizeOffset : AnchorSpan + sizeOffset;
        set => SizeOffset = value - AnchorSpan;
    }

    public float Width { get => Size.X; set => Size = Size.WithX(value); }
    public float Height { get => Size.Y; set => Size = Size.WithY(value); }

    /// <summary>The lower left corner, measured from the lower left anchor.</summary>
    public Vector2 OffsetMin { get => position - sizeOffset * pivot; set => SetOffsets(value, OffsetMax); }

    /// <summary>The upper right corner, measured from the upper right anchor.</summary>
    public Vector2 OffsetMax { get => OffsetMin + sizeOffset; set => SetOffsets(OffsetMin, value); }

    /// <summary>The rectangle in the node's own space, whose origin is the pivot.</summary>
    public Rect Local
    {
        get
        {
            var size = Size;
            return new Rect(-size * pivot, size);
        }
    }

    /// <summary>The pivot in the parent's space.</summary>
    public Vector2 LocalPosition { get => AnchorPoint + position; set => Position = value - AnchorPoint; }

    public UiRect? Parent => Node.Parent?.FindInParents<UiRect>();

    Vector2 AnchorSpan => (Parent?.Size ?? Vector2.Zero) * (anchorMax - anchorMin);
    Vector2 AnchorPoint => Parent?.Local.PointAt(anchorMin + (anchorMax - anchorMin) * pivot) ?? Vector2.Zero;

    public void SetAnchors(Vector2 point) => SetAnchors(point, point);

    public void SetAnchors(Vector2 min, Vector2 max) => Set(min, max, position, sizeOffset);

    public void SetOffsets(Vector2 min, Vector2 max) => Set(anchorMin, anchorMax, min + (max - min) * pivot, max - min);

    /// <summary>Anchors and covers a share of the parent exactly.</summary>
    public void Cover(Vector2 min, Vector2 max) => Set(min, max, Vector2.Zero, Vector2.Zero);

    /// <summary>Covers the parent but for an inset on every side.</summary>
    public void Fill(float inset = 0f)
    {
        SetAnchors(Vector2.Zero, Vector2.One);
        SetOffsets(new Vector2(inset), new Vector2(-inset));
    }

    /// <summary>Changes everything in one step, so that nobody hears of a size in between.</summary>
    public void Set(Vector2 anchorMin, Vector2 anchorMax, Vector2 position, Vector2 sizeOffset)
    {
        if ((anchorMin, anchorMax, position, sizeOffset) == (this.anchorMin, this.anchorMax, this.position, this.sizeOffset)) return;
        this.anchorMin = anchorMin;
        this.anchorMax = anchorMax;
        this.position = position;
        this.sizeOffset = sizeOffset;
        Refresh();
    }

    protected override void OnEnable()
    {
        Place();
        Announce();
        Layouts.MarkParentDirty(Node);
    }

    protected override void OnDisable() => Layouts.MarkParentDirty(Node);

    protected override void OnParentChanged() => Refresh();

    void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        Refresh();
    }

    void Refresh()
    {
        if (!IsRunning) return;
        Place();
        if (Announce()) RefreshBelow(Node);
    }

    static void RefreshBelow(Node node)
    {
        for (int i = 0; i < node.ChildCount; i++)
        {
            if (node.Child(i).Get<UiRect>() is { } rect) rect.Refresh();
            else RefreshBelow(node.Child(i));
        }
    }

    // A rect without one above it stands in the 3D world or is a canvas; its position is not ours to write.
    void Place()
    {
        if (Parent != null) Node.LocalPosition = new Vector3(LocalPosition, Node.LocalPosition.Z);
    }

    bool Announce()
    {
        var size = Size;
        if (size == announcedSize) return false;
        announcedSize = size;
        for (int i = 0; i < Node.Components.Length; i++)
        {
            if (Node.Components[i] is IResizeHandler handler and Component { IsRunning: true }) handler.OnResized();
        }
        Layouts.MarkDirty(Node);
        return true;
    }
}

public static class UiRectExtensions
{
    /// <summary>The node's rect; one is added if it has none.</summary>
    public static UiRect Rect(this Node node) => node.GetOrAdd<UiRect>();
}
