namespace Vantor.Engine.UI;

// Where it stands as pages and popups open and close, and lists change.
public static partial class KeyCursor
{
    const float CheckSeconds = 0.15f, ArrivalSeconds = 0.6f, ClearlyLarger = 1.15f;

    /// <summary>
    /// Follows the control as it moves. One that has gone from a list leaves its place to the nearest. A new screen or popup begins at its
    /// first, and once that closes it is back on what opened it. Until the player leads it elsewhere, it goes on to what leads on and opens
    /// later. Where that spends money, it frames nothing until an arrow or a calm Enter asks for it.
    /// </summary>
    static void Settle()
    {
        Now.checkAt = Time.UnscaledNow + CheckSeconds;
        if (IsReachable())
        {
            if (!Now.led) GoOnToALarger();
            return;
        }
        if (Now.awake && (IsArriving() || IsIdleInSight())) return;
        FindStops();
        bool leavesPlace = LeavesPlace();
        // Who has used the mouse meanwhile does not come back to where the arrows were.
        if (Now.awake && Now.target != null && !leavesPlace && !Now.leaves) Now.covered.Add((Now.target, Now.list, Now.place));
        (Now.target, Now.led, Now.leaves) = (null, leavesPlace, false);
        if (Now.stops.Count == 0 || PageComes?.Invoke() == true || (!leavesPlace && ReturnsToCovered())) return;
        Stop next = leavesPlace ? Now.stops.MinBy(static stop => Vector2.Distance(stop.Seen.Center, Now.place)) : First();
        if (Now.scrolled != null || !IsGuarded(next)) StopAt(next);
    }

    /// <summary>Whether it was scrolled away, or has gone from a list that stays.</summary>
    static bool LeavesPlace()
    {
        Node? wheel = WheelTakerAt(Now.place);
        // What has closed, or lies below a popup, has not scrolled it away.
        if (wheel?.IsWithin(Now.scrolled) != true) Now.scrolled = null;
        return Now.scrolled != null || (wheel != null && Now.list?.IsWithin(wheel) == true && OthersRemain());
    }

    /// <summary>Whether it has gone from among its like, and not with its whole page.</summary>
    static bool OthersRemain() => Now.target is { IsActiveInTree: false } gone
        && Now.stops.Exists(stop => stop.Control.Parent == Now.list || stop.Control.Name == gone.Name);

    /// <summary>What it was led to may slide or fade in, though nobody can press that yet.</summary>
    static void WaitForArrival() => Now.arrivesBy = Time.UnscaledNow + ArrivalSeconds;

    static bool IsArriving() => Now.target is { IsActiveInTree: true } && Time.UnscaledNow < Now.arrivesBy;

    /// <summary>Whoever has pressed it and presses on does not mean the button beside it. On a popup that closes it fades along.</summary>
    static bool IsIdleInSight() => Now.target is { IsActiveInTree: true }
        && Now.target.Get<Control>() is { IsUsable: false } && Now.hits is [var hit, ..] && hit.Node.IsWithin(Now.target);

    /// <summary>To a price only where the player asks for it. Until then it frames nothing.</summary>
    static bool ReturnsToCovered(bool byPlayer = false)
    {
        for (int i = Now.covered.Count - 1; i >= 0; i--)
        {
            var (control, list, place) = Now.covered[i];
            int known = Now.stops.FindIndex(stop =>
                control.IsAlive() ? stop.Control == control : stop.Control.Parent == list && stop.Seen.Contains(place));
            if (known < 0 && !IsScrolledAway(control)) continue;
            Stop stop = known >= 0 ? Now.stops[known] : new Stop(control, RectOf(control));
            if (!byPlayer && IsGuarded(stop)) return true;
            Now.covered.RemoveRange(i, Now.covered.Count - i);
            StopAt(stop);
            BringIntoSight();
            return Now.led = true;
        }
        return false;
    }

    static bool IsScrolledAway(Node control) => control.IsAlive() && control.IsActiveInTree && IsMeant(control)
        && control.Parent?.FindInParents<ScrollView>() is { } list && WheelTakerAt(list.Viewport.ScreenRect.Center) == list.Node;

    static void StopAt(Stop stop) =>
        (Now.target, Now.list, Now.place, Now.scrolled, Now.arrivesBy) = (stop.Control, stop.Control.Parent, stop.Seen.Center, null, 0f);

    static void GoOnToALarger()
    {
        FindStops();
        if (Now.stops.Count == 0) return;
        Stop first = First();
        if (!IsGuarded(first) && Weight(first) > ClearlyLarger * Weight(new Stop(Now.target!, RectOf(Now.target!)))) StopAt(first);
    }

    /// <summary>Beside a price the way back does not, however small the price's button counts.</summary>
    static bool StandsOut()
    {
        FindStops();
        float weight = Weight(new Stop(Now.target!, RectOf(Now.target!)));
        return Now.stops.TrueForAll(stop => stop.Control == Now.target || ClearlyLarger * MathF.Max(Weight(stop), Area(stop.Seen)) < weight);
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

    static bool IsGuarded(Stop stop) => stop.Control.Get<Control>() is { Guarded: true };
}
