using Vantor.App;
using Vantor.Audio;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    const float StuckTransitionGrace = 2f;

    // Counts switches, so that the late end of an older one changes nothing.
    int transitionToken;
    float transitionDeadline;
    bool transitionImmediate;

    // Set around work that runs under a cover.
    bool forceImmediateShows;

    /// <summary>The one way to another screen. Screens call the named entries instead.</summary>
    /// <param name="apply">Runs just before the switch, once it is admitted.</param>
    /// <param name="opScreen">The screen that <paramref name="historyOp"/> is about.</param>
    /// <returns>False when the move is refused; true when it is made, begun under a wipe, or waiting its turn.</returns>
    public bool Request(
        Type target, SlideDirection inDir, NavHistory historyMode, NavSource source, Action? apply = null,
        HistoryOp historyOp = HistoryOp.None, Type? opScreen = null, bool immediate = false, bool guidedGarageEntry = false,
        Action? afterShown = null)
    {
        var move = new Move(target, inDir, historyMode, apply, historyOp, opScreen, guidedGarageEntry, afterShown);
        return target != null && Request(move, source, immediate);
    }

    /// <summary>The game's move to <paramref name="top"/>, with nothing behind it but <paramref name="root"/>.</summary>
    public bool ResetTo(Type? root, Type top, SlideDirection dir, Action? apply = null, bool immediate = false) =>
        Request(top, dir, NavHistory.None, NavSource.System, apply, HistoryOp.ResetRoot, root == top ? null : root, immediate);

    bool Request(Move move, NavSource source, bool immediate)
    {
        // A scene that ends because the game is closing would open the results, and they would pay their bonus.
        if (Application.IsQuitRequested) return false;
        if (AdmissionBlockReason(move.Target, source, move.GuidedGarageEntry) is { } reason) return Reject(reason, move.Target);
        bool byPlayer = source == NavSource.User;
        if (byPlayer && (Settling || (!immediate && pending != null)))
        {
            Queue(PendingKind.Route, move.Target, () => Request(move, NavSource.User, immediate: false), coalesceInFlight: !immediate);
            return true;
        }
        if (move.Target == CurrentScreen) return !byPlayer && Stay(move);
        immediate |= forceImmediateShows;

        // Behind a wipe the screen is built once that has closed.
        bool isWiped = byPlayer && !immediate && !TransitionRunning && uiManager?.HasTemplate(move.Target) == true
            && TryWipeStyle(CurrentScreen, move.Target, returning: history.Top.Screen == move.Target, out _);
        if (!isWiped && uiManager?.CanShow(move.Target) != true)
        {
            Log.Error($"[MenuNavigator] {move.Target.Name} cannot be shown; navigation refused before any change.");
            return false;
        }
        if (!byPlayer) AcceptSystem();
        (currentIntentTarget, currentIntentIsBack) = (move.Target, move.Op == HistoryOp.Back || inBack);
        return (byPlayer && !immediate && TryWipeTo(move)) || Switch(move, source, immediate);
    }

    bool Stay(Move move)
    {
        if (move.Op != HistoryOp.ResetRoot) return true;
        AcceptSystem();
        move.Apply?.Invoke();
        history.ApplyHistoryOp(move);
        RefreshBackState();
        return true;
    }

    bool Switch(Move move, NavSource source, bool immediate)
    {
        (Type? outgoing, Type target, int token) = (CurrentScreen, move.Target, ++transitionToken);
        (Phase, transitionImmediate, transitionDeadline) = (NavPhase.Transitioning, immediate, Time.UnscaledNow + StuckTransitionGrace);
        bool returning = history.Top.Screen == target;
        var left = new RouteEntry(outgoing, move.Dir, CurrentSubView, history.Current.Param);
        move.Apply?.Invoke();
        bool pushed = history.Follow(move, left);
        if (!immediate && outgoing != null) PlayMoveCue(target, returning);
        // The stage that shows stays in the picture until a screen that hides all of its own has covered it.
        bool stageWaits = !immediate && uiManager.GetViewByType(target) is { HidesStage: true };
        if (!stageWaits) ActivateArea(target);

        if (!uiManager.Show(target, move.Dir, immediate, Settle))
        {
            if (pushed) history.Pop();
            history.Current = left;
            if (outgoing != null) ActivateArea(outgoing);
            Log.Error($"[MenuNavigator] Could not show {target.Name}; navigation aborted.");
            SettleTransition(token);
            return false;
        }
        VantorAnalytics.TrackScreenView(target, source.ToString(), outgoing);
        move.AfterShown?.Invoke();
        inputBlocker.SetBlocking(Phase == NavPhase.Transitioning && !IsGameplayScreen(target));
        return true;

        void Settle()
        {
            if (stageWaits && CurrentScreen == target) ActivateArea(target);
            SettleTransition(token);
        }
    }

    static void PlayMoveCue(Type target, bool returning)
    {
        UIAudio.Play(returning ? UICue.ScreenClose : target == Garage ? UICue.GarageEnter : UICue.ScreenOpen);
    }

    void SettleTransition(int token)
    {
        if (token != transitionToken || Phase != NavPhase.Transitioning) return;
        Phase = NavPhase.Idle;
        if (!transitionImmediate) userCooldownUntil = Time.UnscaledNow + postTransitionCooldown;
        inputBlocker.SetBlocking(false);
    }

    void OpenIfStuck()
    {
        if (Phase != NavPhase.Transitioning || Time.UnscaledNow <= transitionDeadline || uiManager is { IsTransitioning: true }) return;
        if (logRejectedNavigation)
            Log.Warning($"[MenuNavigator] Transition to {CurrentScreen?.Name} never settled; forcing the navigation lock open.");
        SettleTransition(transitionToken);
    }

    void WithImmediateShows(Action work)
    {
        forceImmediateShows = true;
        try
        {
            work?.Invoke();
        }
        finally
        {
            forceImmediateShows = false;
        }
    }

    /// <summary>A request as it is kept while it waits for its turn or for its wipe.</summary>
    internal sealed record Move(
        Type Target, SlideDirection Dir, NavHistory History, Action? Apply, HistoryOp Op, Type? OpScreen, bool GuidedGarageEntry,
        Action? AfterShown);
}
