namespace Vantor.Engine.UI;

public enum CanvasScaling
{
    /// <summary>The canvas is at least as large as its reference size and grows on one axis.</summary>
    Expand,

    /// <summary>The scale lies halfway, geometrically, between matching the width and matching the height.</summary>
    Balanced,
}

/// <summary>
/// The top of a tree of graphics that is drawn over the screen. A canvas inside another hides its part of the tree while it is
/// disabled, and may draw at a sorting order of its own.
/// </summary>
public sealed class Canvas : Component
{
    [Authored] int sortingOrder;
    [Authored] bool ownSorting;
    [Authored] Vector2 referenceSize = new(1080f, 2160f);
    [Authored] CanvasScaling scaling;

    /// <summary>Higher orders draw later and get touches first. A nested canvas uses it only with <see cref="OwnSorting"/>.</summary>
    public int SortingOrder { get => sortingOrder; set => sortingOrder = value; }

    /// <summary>Its owner's promise that nothing shows through it, so that neither the scene nor lower canvases are drawn.</summary>
    public bool CoversScreen { get; set; }

    public bool OwnSorting { get => ownSorting; set => ownSorting = value; }
    public Vector2 ReferenceSize { get => referenceSize; set => referenceSize = value; }
    public CanvasScaling Scaling { get => scaling; set => scaling = value; }

    public Canvas? Parent => Node.Parent?.FindInParents<Canvas>();
    public Canvas Root => Parent?.Root ?? this;

    /// <summary>Screen pixels for each canvas unit.</summary>
    public float Scale => Root.ScaleFor(Screen.Size);

    internal CanvasContent Content => field ??= new CanvasContent();

    /// <summary>A new canvas at the top of the scene.</summary>
    public static Canvas Create(string name, int sortingOrder = 0) => new Node(name).Add(new Canvas { sortingOrder = sortingOrder });

    protected override void OnCreate() => FitToScreen();

    protected override void OnEnable() => Canvases.Add(this);

    protected override void OnDisable() => Canvases.Remove(this);

    protected override void OnDestroy() => Content.Release();

    internal void FitToScreen()
    {
        Vector2 screen = Screen.Size;
        if (Parent != null || screen.X <= 0f || screen.Y <= 0f) return;
        float scale = ScaleFor(screen);
        Node.LocalScale = new Vector3(scale);
        Node.LocalPosition = new Vector3(screen * Node.Rect().Pivot, 0f);
        Node.Rect().Set(Vector2.Zero, Vector2.Zero, Vector2.Zero, screen / scale);
    }

    float ScaleFor(Vector2 screen)
    {
        var ratio = Vector2.Max(screen, Vector2.One) / referenceSize;
        return scaling == CanvasScaling.Expand ? Math.Min(ratio.X, ratio.Y) : MathF.Sqrt(ratio.X * ratio.Y);
    }
}
