namespace Vantor.Engine.UI;

// Where the player points, and what that leads to.
public static partial class KeyCursor
{
    const float FirstRepeatSeconds = 0.42f, RepeatSeconds = 0.14f, StickPush = 0.6f, StickHold = 0.2f;
    const float AcrossWeight = 2.5f, MiddleWeight = 0.25f;

    /// <summary>Sideways leads along a row first, however far apart that stands.</summary>
    const float OutOfRow = 10000f;

    /// <summary>What lies further above or below than this part of the screen is not beside.</summary>
    const float FarthestAside = 0.15f;

    static Vector2? ReadArrows()
    {
        Vector2 way = HeldWay();
        Now.stillSteers &= way != default;
        if (Now.stillSteers) return null;
        bool isNew = way != Now.heldWay;
        Now.heldWay = way;
        // A held arrow gives way to Enter.
        if (way == default || (!isNew && (Time.UnscaledNow < Now.repeatAt || Input.WasTapKeyPressed))) return null;
        Now.repeatAt = Time.UnscaledNow + (isNew ? FirstRepeatSeconds : RepeatSeconds);
        return way;
    }

    static Vector2 HeldWay()
    {
        var way = new Vector2(
            Held(Key.Right, PadButton.Right) - Held(Key.Left, PadButton.Left), Held(Key.Up, PadButton.Up) - Held(Key.Down, PadButton.Down));
        if (way == default) way = PushedWay();
        return way.X != 0f ? way.WithY(0f) : way;

        static float Held(Key key, PadButton button) =>
            Input.IsDown(key) || Input.WasPressed(key) || Input.IsDown(button) || Input.WasPressed(button) ? 1f : 0f;
    }

    /// <summary>Where the stick points most. A thumb that trembles, or pushes not quite straight, leads one step all the same.</summary>
    static Vector2 PushedWay()
    {
        Vector2 push = Input.LeftStick + StickHold * Now.heldWay;
        (float x, float y) = (Math.Abs(push.X), Math.Abs(push.Y));
        return Math.Max(x, y) <= StickPush ? default : x > y ? new Vector2(Math.Sign(push.X), 0f) : new Vector2(0f, Math.Sign(push.Y));
    }

    static void Go(Vector2 way)
    {
        Node? before = Target;
        Lead(way);
        if (Target is { } control && control != before) Moved?.Invoke();
    }

    static void Lead(Vector2 way)
    {
        Pointers.LastTap = default;    // what an arrow leads to is meant
        Now.leaves = false;
        SkipGlides();
        Settle();
        bool wasAwake = Now.awake;
        (Now.awake, Now.mouseRest) = (true, Input.MousePosition);
        if (Now.target == null)
        {
            if (Now.stops.Count > 0 && PageComes?.Invoke() != true && !ReturnsToCovered(byPlayer: true)) StopAtFirst(way);
            return;
        }
        Now.early = wasAwake && Now.target == Now.opened && IsArriving() ? way : null;
        if (!wasAwake || Now.early != null) return;
        Now.led = true;
        if (Now.target.Get<IArrowHandler>() is { } handler && handler.OnArrow(way)) return;
        FindStops();
        if (Nearest(RectOf(Now.target), way) is { } stop)
        {
            StopAt(stop);
            BringIntoSight();
        }
        else
        {
            Now.scrolled = WheelTakerAt(Now.place);
            Input.SendPointer(new PointerInput(Finger, PointerAction.Wheel, Now.scrolled == null ? PlaceToRead(way) : Now.place, way));
        }
    }

    /// <summary>A price shines without a frame. Whoever turns aside from it means what stands there, such as the way out.</summary>
    static void StopAtFirst(Vector2 way)
    {
        Stop first = First();
        StopAt(first);
        if (way.X != 0f && IsGuarded(first) && Nearest(first.Seen, way) is { } aside) StopAt(aside);
    }

    static void GoOnceArrived()
    {
        if (Now.early is not { } way || (!IsReachable() && IsArriving())) return;
        Now.early = null;
        if (Now.awake && IsReachable()) Go(way);
    }

    static Stop? Nearest(Rect from, Vector2 way)
    {
        int along = way.X != 0f ? 0 : 1, across = 1 - along;
        float best = float.PositiveInfinity;
        Stop? nearest = null;
        // Sideways is also the short way out of a long list.
        bool mayLeap = way.X == 0f || ListsAround().Any(static list => list.HidesMore(Vector2.UnitY) || list.HidesMore(-Vector2.UnitY));
        foreach (Stop stop in Now.stops)
        {
            // A chip on a card lies ahead of the card's middle, not beyond its edge.
            bool nested = stop.Control.IsWithin(Now.target) || Now.target!.IsWithin(stop.Control);
            Rect seen = across == 0 ? WithItsName(stop) : stop.Seen;
            Vector2 apart = seen.Center - from.Center, room = nested ? Vector2.Zero : (seen.Size + from.Size) / 2f;
            float ahead = apart[along] * way[along];
            if (stop.Control == Now.target || ahead <= SmallestPixels || ahead < room[along] / 2f || LeavesTooEarly(stop, way)) continue;
            float aside = Math.Abs(apart[across]), gap = Math.Max(0f, aside - room[across]);
            if (!mayLeap && gap > FarthestAside * Screen.Height) continue;
            // What is wider than half the screen is ahead of all that stands above it, though the way back beside it may be nearer.
            bool isWide = across == 0 && gap == 0f && seen.Width > Screen.Width / 2f;
            float cost = Math.Max(0f, ahead - room[along]) + AcrossWeight * gap + (isWide ? 0f : MiddleWeight * aside);
            if (way.X != 0f && aside > Math.Max(stop.Seen.Height, from.Height) / 2f)
            {
                // What only peeks out at the end of another row belongs to that row.
                if (stop.Seen.Width < RectOf(stop.Control).Width / 2f) continue;
                cost += OutOfRow;
            }
            if (cost < best) (best, nearest) = (cost, stop);
        }
        return nearest;
    }

    /// <summary>A slider has its row to itself, though its name and figure take up a part of that.</summary>
    static Rect WithItsName(Stop stop)
    {
        if (stop.Control.Get<Slider>() == null) return stop.Seen;
        Rect row = stop.Control.Parent!.Rect().ScreenRect;
        return Rect.FromMinMax(stop.Seen.Min.WithX(row.XMin), stop.Seen.Max.WithX(row.XMax));
    }

    /// <summary>A list is seen to its end before what lies beyond it.</summary>
    static bool LeavesTooEarly(Stop next, Vector2 way) =>
        Now.target!.Parent?.FindInParents<ScrollView>() is { } list && !next.Control.IsWithin(list.Node) && list.HidesMore(way);

    /// <summary>Nobody presses what a list hides but for its edge. The next in the list shows beside it.</summary>
    static void BringIntoSight()
    {
        UiRect framed = FramedOf(Now.target!);
        foreach (ScrollView list in ListsAround()) list.Reveal(framed, framed.Size / 4f, glides: true);
        WaitForArrival();
    }

    /// <summary>Whoever presses on before a list has come to rest means what it is about to show.</summary>
    static void SkipGlides()
    {
        foreach (ScrollView list in ListsAround()) list.SkipGlide();
    }

    static IEnumerable<ScrollView> ListsAround()
    {
        for (Node? inner = Now.target.OrNull()?.Parent; inner?.FindInParents<ScrollView>() is { } list; inner = list.Node.Parent) yield return list;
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

    static Node? WheelTakerAt(Vector2 pixel)
    {
        Canvases.Raycast(pixel, Now.hits);
        return Now.hits.Count > 0 ? Pointers.FindHandler<IWheelHandler>(Now.hits[0].Node) : null;
    }
}
