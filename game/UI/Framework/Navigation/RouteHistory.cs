using static Vantor.UI.Framework.MenuNavigator;

namespace Vantor.UI.Framework;

/// <summary>A screen that the player has come from or, with <paramref name="InScreen"/>, a page within one.</summary>
public readonly record struct RouteEntry(Type? Screen, SlideDirection ReturnDir, int SubView = 0, int Param = 0, bool InScreen = false);

/// <summary>Where the player is, and the way back: a stack that forgets its oldest entry when it is full.</summary>
public sealed class RouteHistory
{
    public const int Capacity = 16;

    readonly List<RouteEntry> entries = new(Capacity);

    /// <summary>The screen of the last move, which alone turns its pages, and the page that it shows.</summary>
    public RouteEntry Current { get; set; }

    public int Count => entries.Count;

    /// <summary>The newest entry; an empty one if there is none.</summary>
    public RouteEntry Top => Count > 0 ? entries[^1] : default;

    public void BeginAt(Type screen)
    {
        entries.Clear();
        Current = new RouteEntry(screen, SlideDirection.Right);
    }

    public void Push(RouteEntry entry)
    {
        if (Count == Capacity) entries.RemoveAt(0);
        entries.Add(entry);
    }

    public RouteEntry Pop()
    {
        RouteEntry top = entries[^1];
        entries.RemoveAt(Count - 1);
        return top;
    }

    public void PopWhile(Predicate<RouteEntry> holds)
    {
        while (Count > 0 && holds(Top)) Pop();
    }

    public bool Contains(Type? screen) => entries.Exists(entry => entry.Screen == screen);

    /// <summary>The newest screen in the history that is not the given one.</summary>
    public Type? NewestBut(Type? screen)
    {
        for (int index = Count - 1; index >= 0; index--)
        {
            if (entries[index].Screen != screen) return entries[index].Screen;
        }
        return null;
    }

    /// <summary>How many of its own pages lie behind the one that a screen shows.</summary>
    public int SubViewDepth(Type? screen)
    {
        int depth = 0;
        while (screen == Current.Screen && depth < Count && IsPageOf(FromTop(depth), screen)) depth++;
        return depth;
    }

    /// <param name="level">0 is the page that the screen began on.</param>
    public int SubViewAt(Type screen, int level)
    {
        int depth = SubViewDepth(screen);
        return level >= depth ? Current.SubView : FromTop(depth - level - 1).SubView;
    }

    /// <returns>The entry that a back has taken off; else an empty one.</returns>
    internal RouteEntry ApplyHistoryOp(Move move)
    {
        switch (move.Op)
        {
            case HistoryOp.Back or HistoryOp.PopTop when Count > 0:
                return Pop();
            case HistoryOp.RunOrigin:
                DropRunScreensFromHistory();
                UnwindHistoryTo(move.OpScreen);
                break;
            case HistoryOp.ResetRoot:
                entries.Clear();
                if (move.OpScreen != null) Push(new RouteEntry(move.OpScreen, SlideDirection.Right));
                break;
            case HistoryOp.DropShopAndGarage:
                // A store may lie between the two, and would lead back to the garage.
                UnwindHistoryTo(MenuNavigator.Garage);
                PopWhile(entry => entry.Screen == CarShop || entry.Screen == MenuNavigator.Garage);
                break;
        }
        return default;
    }

    /// <summary>Going on to a screen that lies behind cuts the history back to it, so that there are no circles.</summary>
    /// <returns>Whether the screen that is left was put on the history.</returns>
    internal bool Follow(Move move, RouteEntry left)
    {
        RouteEntry popped = ApplyHistoryOp(move);
        Current = popped.Screen == move.Target ? popped : new RouteEntry(move.Target, move.Dir);
        if (move.History == NavHistory.Clear) entries.Clear();
        if (move.History != NavHistory.Push || left.Screen == null) return false;
        bool leavesRun = IsLeavingRun(left.Screen, move.Target);
        if (leavesRun) DropRunScreensFromHistory();
        if (UnwindHistoryTo(move.Target) || leavesRun) return false;
        Push(left);
        return true;
    }

    public static bool IsPageOf(RouteEntry entry, Type? screen) => entry.InScreen && entry.Screen == screen;

    RouteEntry FromTop(int depth) => entries[Count - 1 - depth];

    bool UnwindHistoryTo(Type? screen)
    {
        if (!Contains(screen)) return false;
        PopWhile(entry => entry.Screen != screen);
        Pop();
        PopWhile(entry => IsPageOf(entry, screen));
        return true;
    }

    void DropRunScreensFromHistory() => entries.RemoveAll(entry => IsRunScreen(entry.Screen));
}
