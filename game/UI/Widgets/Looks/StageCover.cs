namespace Vantor.UI.Widgets;

/// <summary>Marks a panel that hides what lies behind it. Its screen tells the place's camera, which then draws nothing there.</summary>
public sealed class StageCover : Component
{
    /// <summary>Keeps clear of the panel's cut corners.</summary>
    const float Inset = 36f;

    static readonly List<StageCover> Shown = [];

    /// <summary>As a share of the screen; null while every panel is away, or still fading in.</summary>
    public static Rect? Largest
    {
        get
        {
            Rect? largest = null;
            foreach (StageCover cover in Shown)
            {
                Rect part = cover.Part;
                if (part is { Width: > 0f, Height: > 0f } && part.Width * part.Height > (largest?.Width * largest?.Height ?? 0f) && cover.IsOpaque)
                    largest = part;
            }
            return largest;
        }
    }

    Rect Part
    {
        get
        {
            UiRect panel = Node.Rect();
            Rect pixels = panel.ScreenRect.Grown(-Inset * Node.Scale.X);
            return new Rect(pixels.Min / (Vector2)Screen.Size, pixels.Size / (Vector2)Screen.Size);
        }
    }

    bool IsOpaque
    {
        get
        {
            for (Node? node = Node; node != null; node = node.Parent)
                if (node.Get<OpacityGroup>() is { Alpha: < 1f }) return false;
            return true;
        }
    }

    protected override void OnEnable() => Shown.Add(this);

    protected override void OnDisable() => Shown.Remove(this);
}
