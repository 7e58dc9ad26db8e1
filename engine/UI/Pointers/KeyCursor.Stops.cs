namespace Vantor.Engine.UI;

// Finds the controls that can be reached now, and the next one in a direction.
public static partial class KeyCursor
{
    /// <summary>What covers more of the screen than this only catches touches beside a panel.</summary>
    const float LargestShare = 0.6f;
    const float ClearlyLarger = 1.15f;
    const float SmallestPixels = 6f, AcrossWeight = 2.5f, MiddleWeight = 0.25f;

    readonly record struct Stop(Node Control, Rect Seen);

    static Rect RectOf(Node control) => FramedOf(control).ScreenRect;

    static UiRect FramedOf(Node control) => control.Get<IArrowHandler>()?.CursorRect ?? control.Rect();

    static Node? ControlOf(Node? node)
    {
        Control? control = null, card = null;
        for (; node != null; node = node.Parent)
        {
            foreach (Component component in node.Components)
            {
                // In a row of cards the row is led and tapped, but for a button that stands on a card.
                if (component is IArrowHandler && component.IsRunning && OpacityGroup.AllowsUse(node))
                    return card != null && control is { IsUsable: true } ? control.Node : node;
                if (control != null) card ??= component as Control;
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

    static Node? WheelTakerAt(Vector2 pixel)
    {
        Canvases.Raycast(pixel, Now.hits);
        return Now.hits.Count > 0 ? Pointers.FindHandler<IWheelHandler>(Now.hits[0].Node) : null;
    }

    /// <summary>Where a wheel shows more of a list or a long text above which or below which it stands. A row of cards it leaves alone.</summary>
    static Vector2 PlaceToRead(Vector2 way)
    {
        foreach (var (graphic, seen) in Now.touchable)
        {
            if (graphic.Node.FindInParents<ScrollView>() is { Vertical: true } list && list.HidesMore(way) && WheelTakerAt(seen.Center) == list.Node)
                return seen.Center;
        }
        return Now.place;
    }

    /// <summary>Whether a tap on its middle would reach a control, and nothing that covers it.</summary>
    public static bool Reaches(Control control) => ControlAt(RectOf(control.Node).Center) == control.Node;

    /// <summary>Whether a tap would reach it now. Its place follows it as it moves.</summary>
    static bool IsReachable()
    {
        if (Now.target is not { IsActiveInTree: true } || !IsMeant(Now.target)) return false;
        Vector2 centre = RectOf(Now.target).Center;
        if (ControlAt(centre) == Now.target) Now.place = centre;
        return ControlAt(Now.place) == Now.target;
    }

    static bool IsMeant(Node control) => OpenMenu?.Invoke() is not { } menu || control.IsWithin(menu);

    /// <summary>Whether a control as large as the screen catches taps. Who shows one listens for Enter too.</summary>
    static bool AnythingWaitsForATap()
    {
        Canvases.FindTouchable(Now.touchable);
        return Now.touchable.Exists(static part =>
            Area(part.Seen) > LargestShare * Screen.Width * Screen.Height && ControlOf(part.Graphic.Node)?.Get<Control>() != null);
    }

    /// <summary>
    /// Follows the control as it moves. One that has gone from a list leaves its place to the nearest. A new screen or popup begins at its
    /// first, and once that closes it is back on what opened it. Until the player leads it elsewhere, it goes on to what leads on and opens
    /// later. Where that spends money, it frames nothing until an arrow is pressed.
    /// </summary>
    static void Settle()
    {
        Now.checkAt = Time.UnscaledNow + CheckSeconds;
        if (IsReachable())
        {
            Now.arrivesBy = 0f;
            if (!Now.led) GoOnToALarger();
            return;
        }
        if (Now.awake && (IsArriving() || IsIdleInSight())) return;
        FindStops();
        Node? wheel = WheelTakerAt(Now.place);
        // What has closed, or lies below a popup, has not scrolled it away.
        if (wheel?.IsWithin(Now.scrolled) != true) Now.scrolled = null;
        bool leavesPlace = Now.scrolled != null || (wheel != null && Now.list?.IsWithin(wheel) == true && OthersRemain());
        // Who has used the mouse meanwhile does not come back to where the arrows were.
        if (Now.awake && Now.target != null && !leavesPlace && !Now.leaves) Now.covered.Add((Now.target, Now.list, Now.place));
        (Now.target, Now.led, Now.leaves) = (null, leavesPlace, false);
        if (Now.stops.Count == 0 || Now.PageComes?.Invoke() == true || (!leavesPlace && ReturnsToCovered())) return;
        Stop next = leavesPlace ? Now.stops.MinBy(static stop => Vector2.Distance(stop.Seen.Center, Now.place)) : First();
        if (Now.scrolled != null || !IsGuarded(next)) StopAt(next);
    }

    /// <summary>Whether it has gone from among its like, and not with its whole page.</summary>
    static bool OthersRemain() => Now.target is { IsActiveInTree: false } gone
        && Now.stops.Exists(stop => stop.Control.Parent == Now.list || stop.Control.Name == gone.Name);

    static bool IsArriving() => Now.target is { IsActiveInTree: true } && Time.UnscaledNow < Now.arrivesBy;

    /// <summary>Whoever has pressed it and presses on does not mean the button beside it. On a popup that closes it fades along.</summary>
    static bool IsIdleInSight() => Now.target is { IsActiveInTree: true }
        && Now.target.Get<Control>() is { IsUsable: false } && Now.hits is [var hit, ..] && hit.Node.IsWithin(Now.target);

    /// <summary>To a price only by an arrow. Until then it frames nothing.</summary>
    static bool ReturnsToCovered(bool byArrow = false)
    {
        for (int i = Now.covered.Count - 1; i >= 0; i--)
        {
            var (control, list, place) = Now.covered[i];
            int stop = Now.stops.FindIndex(stop =>
                control.IsAlive() ? stop.Control == control : stop.Control.Parent == list && stop.Seen.Contains(place));
            if (stop < 0) continue;
            if (!byArrow && IsGuarded(Now.stops[stop])) return true;
            Now.covered.RemoveRange(i, Now.covered.Count - i);
            StopAt(Now.stops[stop]);
            return Now.led = true;
        }
        return false;
    }

    static bool IsGuarded(Stop stop) => stop.Control.Get<Control>() is { Guarded: true };

    /// <summary>Beside a price the way back does not, however small the price's button counts.</summary>
    static bool StandsOut()
    {
        FindStops();
        float weight = Weight(new Stop(Now.target!, RectOf(Now.target!)));
        return Now.stops.TrueForAll(stop => stop.Control == Now.target || ClearlyLarger * MathF.Max(Weight(stop), Area(stop.Seen)) < weight);
    }

    static void GoOnToALarger()
    {
        FindStops();
        if (Now.stops.Count == 0) return;
        Stop first = First();
        if (!IsGuarded(first) && Weight(first) > ClearlyLarger * Weight(new Stop(Now.target!, RectOf(Now.target!)))) StopAt(first);
    }

    /// <summary>Where a page begins: at what leads on, or else at the largest. Of several alike it is the chosen one if it is in sight, or the first.</summary>
    static Stop First()
    {
        Stop largest = Now.stops.MaxBy(Weight);
        int chosen = Now.stops.FindIndex(stop => IsBeside(stop, largest) && stop.Control.Get<Control>() is { Chosen: true } card && Reaches(card));
        return chosen >= 0 ? Now.stops[chosen]
            : Now.stops.Find(stop => IsBeside(stop, largest) && ClearlyLarger * Weight(stop) >= Weight(largest));
    }

    static bool IsBeside(Stop stop, Stop other) => stop.Control.Parent == other.Control.Parent;

    static float Weight(Stop stop) => stop.Control.Get<Control>() switch
    {
        { LeadsOn: true } => float.PositiveInfinity,
        null or Button { Guarded: false } => Area(stop.Seen),
        _ => 0f,
    };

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

    static Stop? Nearest(Rect from, Vector2 way)
    {
        int along = way.X != 0f ? 0 : 1, across = 1 - along;
        float best = float.PositiveInfinity;
        Stop? nearest = null;
        foreach (Stop stop in Now.stops)
        {
            // A chip on a card lies ahead of the card's middle, not beyond its edge.
            bool nested = stop.Control.IsWithin(Now.target) || Now.target!.IsWithin(stop.Control);
            Vector2 apart = stop.Seen.Center - from.Center, room = nested ? Vector2.Zero : (stop.Seen.Size + from.Size) / 2f;
            float ahead = apart[along] * way[along];
            if (stop.Control == Now.target || ahead <= SmallestPixels || ahead < room[along] / 2f || LeavesTooEarly(stop, way)) continue;
            float aside = Math.Abs(apart[across]);
            float cost = Math.Max(0f, ahead - room[along]) + AcrossWeight * Math.Max(0f, aside - room[across]) + MiddleWeight * aside;
            if (cost < best) (best, nearest) = (cost, stop);
        }
        return nearest;
    }

    static float Area(Rect rect) => rect.Width * rect.Height;
}
