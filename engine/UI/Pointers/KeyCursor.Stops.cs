namespace Vantor.Engine.UI;

// Finds the controls that can be reached now.
public static partial class KeyCursor
{
    /// <summary>What covers more of the screen than this only catches touches beside a panel.</summary>
    const float LargestShare = 0.6f;
    const float SmallestPixels = 6f;

    readonly record struct Stop(Node Control, Rect Seen);

    static void FindStops()
    {
        Now.stops.Clear();
        Canvases.FindTouchable(Now.touchable);
        foreach (var (graphic, seen) in Now.touchable)
        {
            if (Area(seen) > LargestShare * Screen.Width * Screen.Height || seen.Width < SmallestPixels || seen.Height < SmallestPixels) continue;
            if (ControlOf(graphic.Node) is not { } control || !IsMeant(control)) continue;
            Rect whole = RectOf(control);
            Rect part = whole.Overlaps(seen) ? whole.Intersection(seen) : seen;
            int known = Now.stops.FindIndex(stop => stop.Control == control);
            if (known >= 0 && Area(part) <= Area(Now.stops[known].Seen)) continue;
            if (ControlAt(part.Center) != control) continue;
            if (known >= 0) Now.stops.RemoveAt(known);
            Now.stops.Add(new Stop(control, part));
        }
    }

    static Node? ControlOf(Node? node)
    {
        Control? control = null;
        for (; node != null; node = node.Parent)
        {
            foreach (Component component in node.Components)
            {
                // In a row of cards the row is led and tapped.
                if (component is IArrowHandler && component.IsRunning && OpacityGroup.AllowsUse(node)) return node;
                control ??= component as Control;
            }
        }
        return control is { IsUsable: true } ? control.Node : null;
    }

    static Node? ControlAt(Vector2 pixel)
    {
        Canvases.Raycast(pixel, Now.hits);
        return Now.hits.Count > 0 ? ControlOf(Now.hits[0].Node) : null;
    }

    /// <summary>Whether a tap on its middle would reach a control, and nothing that covers it.</summary>
    public static bool Reaches(Control control) => ControlAt(RectOf(control.Node).Center) == control.Node;

    /// <summary>Whether a tap would reach it now. Its place follows it as it moves.</summary>
    static bool IsReachable()
    {
        if (Now.target is not { IsActiveInTree: true } || !IsMeant(Now.target)) return false;
        Vector2 centre = RectOf(Now.target).Center;
        if (ControlAt(centre) == Now.target) Now.place = centre;
        if (ControlAt(Now.place) != Now.target) return false;
        Now.arrivesBy = 0f;
        return true;
    }

    static bool IsMeant(Node control) => OpenMenu?.Invoke() is not { } menu || control.IsWithin(menu);

    /// <summary>Whether a control as large as the screen catches taps. Who shows one listens for Enter too.</summary>
    static bool AnythingWaitsForATap()
    {
        Canvases.FindTouchable(Now.touchable);
        return Now.touchable.Exists(static part =>
            Area(part.Seen) > LargestShare * Screen.Width * Screen.Height && ControlOf(part.Graphic.Node)?.Get<Control>() != null);
    }

    static Rect RectOf(Node control) => FramedOf(control).ScreenRect;

    static UiRect FramedOf(Node control) => control.Get<IArrowHandler>()?.CursorRect ?? control.Rect();

    static float Area(Rect rect) => rect.Width * rect.Height;
}
