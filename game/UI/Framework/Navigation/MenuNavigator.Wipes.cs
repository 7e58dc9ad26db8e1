using Vantor.UI.Garage;

namespace Vantor.UI.Framework;

public sealed partial class MenuNavigator
{
    Routine? transition;
    TransitionStyle transitionStyle;

    /// <summary>True from the start of a wipe or fade to its end. One runs at a time.</summary>
    public bool TransitionRunning => transitionStyle.Kind != TransitionKind.None;

    /// <summary>Screens that <paramref name="leave"/> opens appear at once, behind the cover.</summary>
    public void LeaveRunUnderWipe(Action leave) => RunWipeAction(RunLeaveStyle, leave, guard: null);

    /// <summary>A short wipe for a move of the game's own between two stages, which would halt the picture while the second is set up.</summary>
    public void MoveUnderWipe(Action move) => RunWipeAction(StoryMoveStyle, move, guard: null);

    public void LeaveMissionRewardWheel(Action? onContinue = null) =>
        RunWipeAction(RewardWheelExitStyle, onContinue ?? BackToMainMenu, guard: WheelSpin);

    /// <summary>Whether back will run under a wipe, so that the plaque need not play its own animation.</summary>
    public bool WillUseCoveredReturnWipe()
    {
        if (uiManager == null || IsBusy) return false;
        if (CurrentView is GarageScreenView { HasInternalBack: true } garage) return garage.BackUsesWipe;
        if (TransitionRunning) return false;
        if (CurrentScreen == WheelSpin && ScreenStates.IsMissionRewardClaim) return true;
        return TryWipeStyle(CurrentScreen, PendingBackDestination(), returning: true, out _);
    }

    /// <summary>Runs the steps under a navigation lock, which is given back however they end.</summary>
    void RunTransition(TransitionStyle style, IEnumerator steps, Action? afterwards = null)
    {
        transitionStyle = style;
        PushNavigationLock();
        Routine started = StartRoutine(Locked());
        if (!started.IsDone) transition = started;

        IEnumerator Locked()
        {
            try
            {
                yield return steps;
            }
            finally
            {
                EndTransition();
                PopNavigationLock();
            }
            afterwards?.Invoke();
        }
    }

    void EndTransition() => (transition, transitionStyle) = (null, default);

    bool TryWipeTo(Move move)
    {
        (Type? outgoing, bool returning) = (CurrentScreen, history.Top.Screen == move.Target);
        if (TransitionRunning || !TryWipeStyle(outgoing, move.Target, returning, out TransitionStyle style)) return false;
        if (style.Cue != WipeCue.None) PlayMoveCue(move.Target, returning && style.Cue == WipeCue.ByDirection);
        RunTransition(style, PlayWipe(style, returning, () => CommitWipeRoute(outgoing, move)));
        return true;
    }

    // The game may have moved on while the wipe closed.
    void CommitWipeRoute(Type? outgoing, Move move)
    {
        if (CurrentScreen != outgoing || (move.Op == HistoryOp.Back && history.Top.Screen != move.Target)) return;
        Request(move, NavSource.User, immediate: true);
    }

    /// <param name="guard">With a screen here, the action is dropped if that one is no longer current when the wipe has closed.</param>
    void RunWipeAction(TransitionStyle style, Action action, Type? guard)
    {
        if (uiManager == null || TransitionRunning)
        {
            action?.Invoke();
            return;
        }
        RunTransition(style, PlayWipe(style, returning: false, () =>
        {
            if (guard == null || CurrentScreen == guard) WithImmediateShows(action);
        }));
    }

    IEnumerator PlayWipe(TransitionStyle style, bool returning, Action work)
    {
        bool reverse = style.Direction == WipeDirection.Reverse || (style.Direction == WipeDirection.ByReturn && returning);
        inputBlocker.SetBlocking(true);
        yield return uiManager.RunDitheredTransition(
            () => OnWipeCovered(work), reverse ? DitheredTransitionDirection.Reverse : DitheredTransitionDirection.Forward,
            DitheredTransitionTone.Black, style.DurationScale, style.MinimumHoldSeconds);
        inputBlocker.SetBlocking(false);

        // A wipe with the title's film outlasts a waiting move's lifetime, and a back pressed during it must not be lost.
        if (style.Kind == TransitionKind.RouteWipe && pending != null) pending = pending with { QueuedAt = Time.UnscaledNow };
    }

    // The wipe lets go of its lock meanwhile, or the move would be queued behind it.
    void OnWipeCovered(Action work)
    {
        PopNavigationLock();
        work.Raise();
        PushNavigationLock();
        inputBlocker.SetBlocking(true);
    }
}
