using Vantor.UI.Popups;

namespace Vantor.UI.Tutorial;

/// <summary>One spotlight, which follows its target until it is dismissed. Lengths are screen pixels.</summary>
public sealed class TutorialHighlight
{
    public enum Kind { Rect, Renderers, WorldBounds, ScreenRect }

    const float SmallestSide = 0.5f, EdgeShare = 0.015f;

    // The padding is meant for a screen of the design's width. In a small window it would reach into the neighbours.
    static float PixelScale => Screen.Width / CanvasReference.Size.X;

    public event Action Clicked;

    public Kind TargetKind { get; init; }
    public UiRect Target { get; init; }
    public List<Renderer> Renderers { get; init; } = [];
    public Bounds WorldBounds { get; init; }

    /// <summary>Answers from the top left of the screen.</summary>
    public Func<Rect> ScreenRectProvider { get; init; }

    /// <summary>Null for the main camera.</summary>
    public Camera? Cam { get; init; }

    public float Padding { get; init; } = 10f;
    public float CornerCut { get; init; } = 16f;
    public string? Caption { get; internal set; }

    /// <summary>What the caption leaves free below the frame, in the overlay's units.</summary>
    public float RoomBelow { get; set; }
    public bool DismissOnClick { get; init; }
    public float FadeInSeconds { get; init => field = Math.Max(value, 0f); }

    /// <summary>Touches beside it are swallowed without the flash and the sound.</summary>
    public bool SilentBlock { get; init; }

    public bool Active { get; internal set; }
    public float ShownAt { get; internal set; }
    public bool VisibleThisFrame { get; private set; }
    public Rect LastScreenRect { get; private set; }

    /// <summary>It rests meanwhile, or it would dim and block the popup that its own target has opened.</summary>
    public bool IsUnderPopup => Target != null && PopupService.Instance is { IsOpen: true } popups && !Target.Node.IsWithin(popups.Top?.Node);

    public void Dismiss() => TutorialHighlighter.Dismiss(this);

    public void SetCaption(string caption)
    {
        if (caption == Caption) return;
        Caption = caption;
        TutorialHighlighter.NoteCaptionChanged();
    }

    public void FireClicked() => Clicked.Raise();

    internal void FollowTarget()
    {
        Rect? found = TargetKind switch
        {
            Kind.Rect => Target is { Node.IsActiveInTree: true } && !IsUnderPopup ? Target.ScreenRect : null,
            Kind.Renderers => BoundsOfRenderers() is { } bounds ? Project(bounds) : null,
            Kind.WorldBounds => Project(WorldBounds),
            _ => Flipped(ScreenRectProvider()),
        };
        VisibleThisFrame = found is { Width: > SmallestSide, Height: > SmallestSide };
        if (VisibleThisFrame) LastScreenRect = WithinScreen(found!.Value.Grown(Padding * PixelScale));
    }

    // Its frame would lose a side at the very edge.
    static Rect WithinScreen(Rect hole)
    {
        Rect room = new Rect(Vector2.Zero, Screen.Size).Grown(-EdgeShare * Screen.Width);
        return hole.Overlaps(room) ? hole.Intersection(room) : hole;
    }

    static Rect Flipped(Rect fromTop) => fromTop with { Y = Screen.Height - fromTop.YMax };

    Bounds? BoundsOfRenderers()
    {
        Bounds? all = null;
        foreach (Renderer renderer in Renderers)
        {
            if (!renderer.IsAlive() || !renderer.IsRunning) continue;
            Bounds bounds = renderer.WorldBounds;
            if (all is { } others) bounds.Encapsulate(others);
            all = bounds;
        }
        return all;
    }

    Rect? Project(Bounds bounds)
    {
        if ((Cam.OrNull() ?? Camera.Main) is not { } camera) return null;
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        for (int corner = 0; corner < 8; corner++)
        {
            Vector3 pixel = camera.WorldToScreen(bounds.Corner(corner));
            if (pixel.Z <= 0f) return null;
            (min, max) = (Vector2.Min(min, pixel.XY), Vector2.Max(max, pixel.XY));
        }
        return Rect.FromMinMax(min, max).Intersection(new Rect(Vector2.Zero, Screen.Size));
    }
}
