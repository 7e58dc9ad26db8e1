/*
 * Takes the player back by one page or one screen. SystemBack filters the input, may wait for the
 * plaque's animation and lets the current view answer first; Back then does the navigation itself.
 * BackNow tries a page of the current screen, then the online introduction, then the newest
 * history entry. The other members tell plaques whether a back is possible, and BackStateChanged
 * tells them to ask again.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Garage;
using Vantor.UI.Popups;
using Vantor.UI.Tutorial;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    /// <summary>
    /// Request reads this to mark its move as a back even when the history operation is another
    /// one, as with the online introduction's ResetRoot.
    /// </summary>
    bool inBack;

    // A back that waits for the plaque's animation is void once the game has made a move of its own.
    int systemEpoch, backEpoch;

    /// <summary>Raised whenever back plaques may have to show something else.</summary>
    public static event Action BackStateChanged;

    public bool BackAllowed => !MenuBackButton.HiddenForIntro;
    public bool MapBackActs => ScreenStates.MapHasSelection || PendingBackDestination() != null || StoryStates.MainMenuOpen;

    bool OnlineIntroIsNext => CurrentScreen == Garage && EarlyCareerReceipts.OnlineIntroPending && StoryStates.MainMenuOpen;

    public static void RefreshBackState() => BackStateChanged.Raise();

    /// <summary>One page or one screen back.</summary>
    public void Back()
    {
        if (IsBusy)
        {
            Queue(PendingKind.Back, null, Back);
            return;
        }
        inBack = true;
        try
        {
            BackNow();
        }
        finally
        {
            inBack = false;
        }
    }

    /// <summary>Escape, the pad's east button and the back plaque. The screen is asked first.</summary>
    public void SystemBack()
    {
        if (!CanSystemBack()) return;
        if (IsBusy)
        {
            Queue(PendingKind.SystemBack, null, TakeBack);
            return;
        }
        if (BackButton.AnyTransitionPlaying) return;
        // PerformSystemBack compares this with systemEpoch once the animation is over.
        backEpoch = systemEpoch;
        KeyCursor.LeaveBehind();
        UIAudio.Play(UICue.Back);
        // The plaque gets the back as its callback. If it plays nothing, or a covered wipe will do
        // the showing, the back is performed at once.
        if (WillUseCoveredReturnWipe() || !BackButton.TryPlayTransition(PerformSystemBack)) PerformSystemBack();
    }

    /// <summary>
    /// While the intro hides the plaque, a back still works with a map sheet open or on the results
    /// screen, provided the earlier conditions hold.
    /// </summary>
    public bool CanSystemBack() => Phase != NavPhase.Booting && CurrentScreen != Splash && !IsGameplayScreen(CurrentScreen)
        && !StoryStates.DialoguePlaying && !TutorialHighlighter.WaitsForTap && (BackAllowed || ScreenStates.MapSheetOpen || CurrentScreen == PostRace);

    /// <summary>
    /// A history destination or a back inside the view is enough on any screen. Without either, the
    /// map and the wheel have rules of their own, and elsewhere just the pending online
    /// introduction counts.
    /// </summary>
    public bool HasBackTarget(ScreenController view)
    {
        if (PendingBackDestination() != null || view is { HasInternalBack: true }) return true;
        if (CurrentScreen == VuviriCityMap) return MapBackActs;
        return CurrentScreen == WheelSpin ? ScreenStates.IsMissionRewardClaim || ScreenStates.IsDailyClaim : OnlineIntroIsNext;
    }

    /// <summary>
    /// BackPolicy.Always skips the search for a target, but the owner can still decline through
    /// OffersBack. A plaque without an owner depends on BackAllowed alone.
    /// </summary>
    public bool ShowsBackPlaque(ScreenController? owner, BackButton plaque) =>
        BackAllowed && (owner == null || ((owner.BackPolicy == BackPolicy.Always || HasBackTarget(owner)) && owner.OffersBack(plaque)));

    static void HandleScreenShown(Type screen)
    {
        PopupService.Instance?.CloseMenu();
        RefreshBackState();
    }

    void PerformSystemBack()
    {
        Type? outgoing = CurrentScreen;
        // The state is checked again because it may have changed during the animation. A view that
        // returns true has dealt with the back itself, so no navigation follows.
        if (!CanSystemBack() || backEpoch != systemEpoch || IsBusy) Reject("superseded BACK", null);
        else if (CurrentView?.OnBackRequested() != true) Back();
        // Still on the same screen, for example after a page was popped, so the exit fade is
        // undone.
        if (CurrentScreen == outgoing) uiManager?.RestoreBackExitFade();
    }

    void BackNow()
    {
        // Entries for the screen already shown are dropped, since a player's Request to the
        // current screen returns false. Entries for its pages stay for PopSubView.
        history.PopWhile(entry => entry.Screen == CurrentScreen && !entry.InScreen);
        if (PopSubView() || TryOnlineIntroBack()) return;
        EnsureMapRoot();
        if (history.Count == 0)
        {
            Reject("empty history", null);
            return;
        }
        RouteEntry to = history.Top;
        // The exit fade is begun only where no wipe will cover the change.
        if (TransitionRunning || !TryWipeStyle(CurrentScreen, to.Screen, returning: true, out _)) uiManager?.BeginBackExitFade();
        else uiManager?.RestoreBackExitFade();
        if (!Request(to.Screen!, to.ReturnDir, NavHistory.None, NavSource.User, BackPayload(to.Screen), HistoryOp.Back))
            uiManager?.RestoreBackExitFade();
    }

    /// <summary>
    /// Switch runs this before it changes the history or shows the target, so CurrentScreen and
    /// IsMapGarageVisit still describe the screen being left.
    /// </summary>
    Action BackPayload(Type? previous) => () =>
    {
        if (IsMapGarageVisit && previous == VuviriCityMap) StoryMissionFlow.Cancel();
        if (IsAny(CurrentScreen, RetailStore, ClubStore, CarShop, Storage) && previous == Garage) GarageScreenView.PendingRetailReturn = true;
    };

    /// <summary>
    /// Gives a map with nothing behind it the main menu as its way back, once the story has opened
    /// that menu.
    /// </summary>
    void EnsureMapRoot()
    {
        if (history.Count == 0 && CurrentScreen == VuviriCityMap && StoryStates.MainMenuOpen)
            history.Push(new RouteEntry(MainMenu, SlideDirection.Right));
    }

    // The way out of the garage leads past the online entry once, so that the player meets it.
    bool TryOnlineIntroBack()
    {
        if (!OnlineIntroIsNext) return false;
        // The player arrives at Play with the main menu as the root behind it, in place of the
        // former history.
        Request(Play, SlideDirection.Left, NavHistory.None, NavSource.User, null, HistoryOp.ResetRoot, MainMenu);
        return true;
    }
}
