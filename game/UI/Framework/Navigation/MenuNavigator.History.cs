/*
 * Keeps the route: history.Current describes what is shown, and the stacked entries describe what
 * lies behind it. Pages within a screen share that stack with whole screens, marked InScreen, so a
 * back leaves the pages before the screen. Changes to pages are accepted only from the screen that
 * Current names.
 */
namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    readonly RouteHistory history = new();

    /// <summary>What a move does to the history before it adds to it.</summary>
    public enum HistoryOp : byte { None, Back, PopTop, RunOrigin, ResetRoot, DropShopAndGarage }

    public int HistoryDepth => history.Count;
    public int CurrentSubView => history.Current.SubView;

    public bool HistoryContains(Type screen) => history.Contains(screen);

    public Type? PendingBackDestination() => history.NewestBut(CurrentScreen);

    public bool OwnsSubViews(Type screen) => screen != null && screen == history.Current.Screen;

    public int SubViewDepth(Type? screen) => history.SubViewDepth(screen);

    public int SubViewAt(Type screen, int level) => history.SubViewAt(screen, level);

    public bool PushSubView(IRouteHost host, Type screen, int subView, int param = 0, bool apply = true)
    {
        // Saves the page being left as an in-screen entry; ReplaceSubView then overwrites Current
        // with the new one. Going from page 0 to 2 to 3 stacks 0 and 2.
        if (OwnsSubViews(screen)) history.Push(history.Current with { ReturnDir = SlideDirection.Left, InScreen = true });
        return ReplaceSubView(host, screen, subView, param, apply);
    }

    public bool ReplaceSubView(IRouteHost? host, Type screen, int subView, int param = 0, bool apply = true)
    {
        if (!OwnsSubViews(screen)) return false;
        history.Current = history.Current with { SubView = subView, Param = param };
        // With apply false the page is only recorded, and the host is not asked to show it.
        if (apply) host?.ApplySubView(subView, param, back: false);
        RefreshBackState();
        return true;
    }

    /// <summary>Forgets a screen's pages. The screen shows its root itself.</summary>
    public bool ResetSubViews(Type screen, int root)
    {
        if (OwnsSubViews(screen)) history.PopWhile(entry => RouteHistory.IsPageOf(entry, screen));
        return ReplaceSubView(null, screen, root);
    }

    public bool PopSubView()
    {
        // False tells BackNow that no page is left, so that it looks further. From page 3 above,
        // two calls lead to 2 and 0, and a third returns false.
        if (SubViewDepth(CurrentScreen) == 0) return false;
        history.Current = history.Pop();
        (CurrentView as IRouteHost)?.ApplySubView(CurrentSubView, history.Current.Param, back: true);
        RefreshBackState();
        return true;
    }
}
