/*
 * Moves between garage views by way of the navigator. Push checks the gates and pending rim
 * choices, then either crosses between bay and booth with a transition or hands the view to the
 * navigator. ApplySubView answers the navigator: it copies the history into the stack and
 * refreshes the screen. The quiet methods copy the history but leave the refresh to their caller.
 * Back requests go to TryCancelEdit first, which ends an open edit before a view is left.
 */
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Garage;

// The navigator owns the history of views; the stack here is only ever a copy of it.
public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] UiRect backPlaque;
    [Authored(Optional = true)] Vector2? carListBackPosition;

    /// <summary>
    /// Must hold at least one view, because Current reads the last entry without a check.
    /// </summary>
    readonly List<GarageView> stack = [GarageView.CarList];
    Vector2? backPlaqueHome;
    /// <summary>
    /// Two separate reasons to hide the plaque. Either is enough, so lifting one doesn't bring it
    /// back while the other stands.
    /// </summary>
    bool backStoodDown, backCoveredByCancel;

    public GarageView Current => stack[^1];
    public override bool HasInternalBack => stack.Count > 1;

    /// <summary>True when going back leaves the booth, whose own wipe then stands in for the plaque's animation.</summary>
    public bool BackUsesWipe => Stage.InBooth && stack.Count > 1 && !IsBoothView(stack[^2]) && stickerPanel is not { Active: true };

    static MenuNavigator Navigator => MenuNavigator.Instance;
    /// <summary>
    /// Moves are refused while the stage changes or the screen is leaving, which keeps a second tap
    /// from starting another move.
    /// </summary>
    bool TakesMoves => !stageTransitionActive && !Leaving;

    public override bool OffersBack(BackButton plaque) => !backStoodDown && !backCoveredByCancel;

    public override bool OnBackRequested() => TryCancelEdit();

    public void ApplySubView(int subView, int param, bool back)
    {
        // A step back over the edge of the booth gets its transition. During a running transition
        // the view is shown directly, so the transition doesn't start another.
        if (back && !stageTransitionActive && CrossesTo((GarageView)subView)) CrossTo((GarageView)subView, TransitionOutOfPaintBooth());
        else ShowNavigatorsView();
    }

    public void Push(GarageView view)
    {
        // The order matters: the rim checks can open a notice, so they come after the tests that
        // refuse silently. CommitPendingRimSelection is given this same push as its follow-up, and
        // when it returns true this call goes no further.
        if (!TakesMoves || !CanOpenView(view) || CommitPendingRimSelection(() => Push(view)) || RefusesForRims(view)) return;
        if (CrossesTo(view)) CrossTo(view, TransitionIntoPaintBooth(view));
        else PushImmediate(view);
    }

    public void PushUnlessHeld(GarageView view)
    {
        if (IsHeldView(view)) ComingSoonNotice.Show();
        else Push(view);
    }

    /// <summary>
    /// No gate is asked here, so the caller answers for the view being open.
    /// </summary>
    public void ReplaceCurrentView(GarageView view)
    {
        if (!TakesMoves) return;
        ReplaceViewQuiet(view);
        RefreshView(immediateCamera: false);
    }

    public void GoBack()
    {
        if (!TakesMoves) return;
        // With a rim opened on WheelsMenu, back closes its detail and reverts the try-on.
        // Elsewhere a pending rim choice is settled first, with GoBack as its follow-up.
        if (Current == GarageView.WheelsMenu && openedRimKey != null) CloseRimDetail(revert: true);
        else if (Current == GarageView.WheelsMenu || !CommitPendingRimSelection(GoBack)) Navigator?.Back();
    }

    /// <summary>A panel hides the plaque while its CANCEL stands there.</summary>
    public void SetBackShown(bool shown)
    {
        if (!shown) KeyCursor.ComeBack();    // to what is tried on
        // The field holds the opposite of the argument, so being unequal means nothing changes:
        // shown true with covered false is the state already.
        if (backCoveredByCancel != shown) return;
        backCoveredByCancel = !shown;
        MenuNavigator.RefreshBackState();
    }

    public void SetBackStoodDown(bool down)
    {
        if (backStoodDown == down) return;
        backStoodDown = down;
        MenuNavigator.RefreshBackState();
    }

    /// <summary>Moves the plaque to its place beside the cars, if the template gives it one, or home again.</summary>
    public void DockBack(bool carList)
    {
        if (backPlaque == null || carListBackPosition is not { } docked) return;
        // Remembered on the first call, before the plaque is moved, so a docked position can't
        // later be taken for home.
        Vector2 home = backPlaqueHome ??= backPlaque.Position;
        // WheelsMenu keeps the home X but takes the height of the docked place.
        backPlaque.Position = carList ? docked : Current == GarageView.WheelsMenu ? home.WithY(docked.Y) : home;
    }

    void ShowNavigatorsView()
    {
        SyncStackFromNavigator();
        RefreshView(immediateCamera: stageTransitionActive);
    }

    /// <summary>
    /// Pushing the current view again is ignored, or back would lead to the same page.
    /// </summary>
    void PushImmediate(GarageView view)
    {
        if (CanOpenView(view) && view != Current) Navigator?.PushSubView(this, RouteScreen, (int)view);
    }

    void PushViewQuiet(GarageView view)
    {
        Navigator?.PushSubView(this, RouteScreen, (int)view, apply: false);
        SyncStackFromNavigator();
    }

    void ReplaceViewQuiet(GarageView view)
    {
        Navigator?.ReplaceSubView(this, RouteScreen, (int)view, apply: false);
        SyncStackFromNavigator();
    }

    /// <summary>
    /// The root is passed along for the case that the navigator doesn't own this screen's views,
    /// when there is no history to copy.
    /// </summary>
    void ResetViews(GarageView root)
    {
        Navigator?.ResetSubViews(RouteScreen, (int)root);
        SyncStackFromNavigator(root);
    }

    /// <summary>
    /// The car list goes underneath, so back from the side menu leads to the cars.
    /// </summary>
    void ResetToSideMenu()
    {
        ResetViews(GarageView.CarList);
        PushViewQuiet(GarageView.SideMenu);
    }

    void SyncStackFromNavigator(GarageView? resetRoot = null)
    {
        // Comparing with true also covers a missing navigator. If it owns no views and no root was
        // given, the stack stays as it is.
        if (Navigator?.OwnsSubViews(RouteScreen) == true)
        {
            stack.Clear();
            // The depth itself is included: a depth of 2 means levels 0, 1 and 2, so three views.
            for (int level = 0; level <= Navigator.SubViewDepth(RouteScreen); level++)
                stack.Add((GarageView)Navigator.SubViewAt(RouteScreen, level));
        }
        else if (resetRoot is { } root)
        {
            stack.Clear();
            stack.Add(root);
        }
        MenuNavigator.RefreshBackState();
    }

    /// <summary>
    /// True means the request was used up here; false leaves the step back to the caller. The
    /// active panel comes first, then an opened exhaust, then a part being tried on. After those,
    /// the root view returns false, and other views outside WheelsMenu let a pending rim choice
    /// decide.
    /// </summary>
    bool TryCancelEdit()
    {
        if (ActivePanelTakesBack()) return true;
        if (Current == GarageView.ExhaustMenu && openedExhaust != null) CloseExhaustDetail();
        else if ((previewedBoltOn != null && IsPartGridView(Current)) || gaugePage.GaugeBill != null) CancelPartTryOn();
        else if (stack.Count == 1) return false;
        else if (Current != GarageView.WheelsMenu) return CommitPendingRimSelection(GoBack);
        else if (openedRimKey != null) CloseRimDetail(revert: true);
        else return false;
        return true;
    }

    /// <summary>
    /// Returns true once it has told the player why, so Push can stop without a message of its own.
    /// A stock lock bars both RimFinish and Tires, a finish lock just RimFinish. Without an owned
    /// car nothing is refused here.
    /// </summary>
    bool RefusesForRims(GarageView view)
    {
        if (view is not (GarageView.RimFinish or GarageView.Tires) || InventoryOwnedCar is not { } car) return false;
        if (RimInventory.IsStockLocked(car))
        {
            ShowStockRimNotice();
            return true;
        }
        if (view != GarageView.RimFinish || !RimInventory.IsFinishLocked(car)) return false;
        PopupService.Instance.ShowMessage(
            Text(LocKey.UiGaragePopupFixedRimTitle, "DAY ONE RIM"),
            Text(LocKey.UiGaragePopupFixedRimBody, "This rim keeps its own colours. It can't be repainted."));
        return true;
    }
}
