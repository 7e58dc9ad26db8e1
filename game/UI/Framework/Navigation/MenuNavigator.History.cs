namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    readonly RouteHistory history = new();
    Type subViewOwner;
    int currentParam;

    /// <summary>What a move does to the history before it adds to it.</summary>
    public enum HistoryOp : byte { None, Back, PopTop, RunOrigin, ResetRoot, DropShopAndGarage }

    public int HistoryDepth => history.Count;
    public int CurrentSubView { get; private set; }

    public bool HistoryContains(Type screen) => history.Contains(screen);

    /// <summary>The newest screen in the history that is not the current one, or null.</summary>
    public Type PendingBackDestination()
    {
        for (int depth = 0; depth < history.Count; depth++)
        {
            if (history.FromTop(depth).Screen != CurrentScreen) return history.FromTop(depth).Screen;
        }
        return null;
    }

    public bool OwnsSubViews(Type screen) => screen != null && screen == subViewOwner;

    /// <summary>How many of its own pages lie behind the one that a screen shows.</summary>
    public int SubViewDepth(Type screen)
    {
        int depth = 0;
        while (OwnsSubViews(screen) && depth < history.Count && IsPageOf(history.FromTop(depth), screen)) depth++;
        return depth;
    }

    /// <param name="level">0 is the page that the screen began on.</param>
    public int SubViewAt(Type screen, int level)
    {
        int depth = SubViewDepth(screen);
        return level >= depth ? CurrentSubView : history.FromTop(depth - level - 1).SubView;
    }

    public bool PushSubView(IRouteHost host, Type screen, int subView, int param = 0, bool apply = true)
    {
        if (OwnsSubViews(screen)) history.Push(new RouteEntry(screen, SlideDirection.Left, CurrentSubView, currentParam, InScreen: true));
        return ReplaceSubView(host, screen, subView, param, apply);
    }

    public bool ReplaceSubView(IRouteHost host, Type screen, int subView, int param = 0, bool apply = true)
    {
        if (!OwnsSubViews(screen)) return false;
        (CurrentSubView, currentParam) = (subView, param);
        if (apply) host?.ApplySubView(subView, param, back: false);
        RefreshBackState();
        return true;
    }

    /// <summary>Forgets a screen's pages. The screen shows its root itself.</summary>
    public bool ResetSubViews(Type screen, int root)
    {
        if (OwnsSubViews(screen)) history.PopWhile(entry => IsPageOf(entry, screen));
        return ReplaceSubView(null, screen, root);
    }

    public bool PopSubView()
    {
        if (SubViewDepth(CurrentScreen) == 0) return false;
        OwnSubViews(history.Pop());
        (CurrentView as IRouteHost)?.ApplySubView(CurrentSubView, currentParam, back: true);
        RefreshBackState();
        return true;
    }

    static bool IsPageOf(RouteEntry entry, Type screen) => entry.InScreen && entry.Screen == screen;

    void OwnSubViews(RouteEntry entry) => (subViewOwner, CurrentSubView, currentParam) = (entry.Screen, entry.SubView, entry.Param);

    void BeginHistoryAt(Type screen)
    {
        history.Clear();
        OwnSubViews(new RouteEntry(screen, SlideDirection.Right));
    }

    /// <returns>The entry that a back has taken off; else an empty one.</returns>
    RouteEntry ApplyHistoryOp(HistoryOp op, Type opScreen)
    {
        switch (op)
        {
            case HistoryOp.Back or HistoryOp.PopTop when history.Count > 0:
                return history.Pop();
            case HistoryOp.RunOrigin:
                DropRunScreensFromHistory();
                UnwindHistoryTo(opScreen);
                break;
            case HistoryOp.ResetRoot:
                history.Clear();
                if (opScreen != null) history.Push(new RouteEntry(opScreen, SlideDirection.Right));
                break;
            case HistoryOp.DropShopAndGarage:
                // A store may lie between the two, and would lead back to the garage.
                UnwindHistoryTo(Garage);
                history.PopWhile(entry => entry.Screen == CarShop || entry.Screen == Garage);
                break;
        }
        return default;
    }

    /// <summary>Going on to a screen that lies behind cuts the history back to it, so that there are no circles.</summary>
    /// <returns>Whether the screen that is left was put on the history.</returns>
    bool Remember(RouteEntry left, Move move)
    {
        if (move.History == NavHistory.Clear) history.Clear();
        if (move.History != NavHistory.Push || left.Screen == null) return false;
        bool leavesRun = IsLeavingRun(left.Screen, move.Target);
        if (leavesRun) DropRunScreensFromHistory();
        if (UnwindHistoryTo(move.Target) || leavesRun) return false;
        history.Push(left);
        return true;
    }

    bool UnwindHistoryTo(Type screen)
    {
        if (!history.Contains(screen)) return false;
        history.PopWhile(entry => entry.Screen != screen);
        history.Pop();
        history.PopWhile(entry => IsPageOf(entry, screen));
        return true;
    }

    void DropRunScreensFromHistory() => history.RemoveAll(entry => IsRunScreen(entry.Screen));
}
