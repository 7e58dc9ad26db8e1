namespace Vantor.UI.Framework;

/// <summary>Where a screen comes from. The history remembers it; the crossfade looks the same from every side.</summary>
public enum SlideDirection { Left, Right, Up, Down }

public sealed partial class MenuUIManager
{
    const int MostSettleFrames = 4;

    [Authored] float transitionDuration = 0.22f, backExitFadeDuration = 0.18f;
    [Authored] Curve transitionFadeCurve = Curve.EaseInOut(0f, 0f, 1f, 1f);

    Routine? transition, backExitFade;
    ScreenController? transitionPrevious, transitionNext, backExitView;
    Action? transitionSettled;

    // Set once back has begun to fade the screen: the next switch finishes that fade instead of crossfading.
    bool backExitLeadIn;
    float backExitElapsed;

    public bool IsTransitioning => transition is { IsDone: false };

    /// <param name="onSettled">Called when the switch is over, unless another one cuts it short.</param>
    /// <returns>False when the screen cannot be built.</returns>
    public bool Show(Type id, SlideDirection from, bool immediate, Action? onSettled = null)
    {
        if (!CanShow(id)) return false;
        ScreenController next = views[id];
        if (id == CurrentScreen && next.Visible) ShowAgain(immediate, onSettled);
        else SwitchTo(next, immediate || transitionDuration <= 0f, onSettled);
        return true;
    }

    /// <summary>Ends a running switch at once, without its settled action.</summary>
    public void FinalizeTransition()
    {
        if (IsTransitioning) backExitLeadIn = false;
        StopRoutine(transition);
        (ScreenController? previous, ScreenController? next) = (transitionPrevious, transitionNext);
        (transitionPrevious, transitionNext, transitionSettled) = (null, null, null);
        previous?.SetAlpha(0f);
        if (previous != next) HideView(previous);
        next?.SetAlpha(1f);
        next?.Rise(1f);

        // While back's fade runs out, the next screen has not been shown yet.
        if (next is { Visible: false }) ShowView(next, alpha: 1f);
        else if (next != null) TellTutorials(next);
    }

    public void BeginBackExitFade()
    {
        if (GetViewByType(CurrentScreen) is not { } view || (backExitView == view && backExitFade is { IsDone: false })) return;
        RestoreBackExitFade();
        (backExitView, backExitLeadIn) = (view, true);
        float from = view.RootGroup.Alpha;
        backExitFade = StartRoutine(MenuMotion.Over(backExitFadeDuration, t =>
        {
            backExitElapsed = t * backExitFadeDuration;
            view.SetAlpha(from * (1f - MenuMotion.Ease(transitionFadeCurve, t)));
        }));
    }

    /// <summary>The back was refused.</summary>
    public void RestoreBackExitFade()
    {
        StopRoutine(backExitFade);
        backExitView?.SetAlpha(1f);
        (backExitView, backExitElapsed, backExitLeadIn) = (null, 0f, false);
    }

    void ShowAgain(bool immediate, Action? onSettled)
    {
        if (IsTransitioning && !immediate)
        {
            transitionSettled = onSettled;
            return;
        }
        FinalizeTransition();
        onSettled?.Invoke();
    }

    void SwitchTo(ScreenController next, bool immediate, Action? onSettled)
    {
        StopRoutine(backExitFade);
        backExitView = null;
        FinalizeTransition();
        ScreenController? previous = GetViewByType(CurrentScreen);
        if (previous != null) Events.Raise(previous.BeginHide);
        CurrentScreen = next.GetType();
        ShowChromeOf(next, immediate);
        if (immediate)
        {
            HideView(previous);
            backExitLeadIn = false;
            ShowView(next, alpha: 1f);
            onSettled?.Invoke();
            return;
        }
        (transitionPrevious, transitionNext, transitionSettled) = (previous, next, onSettled);
        Routine started = StartRoutine(Crossfade(previous, next));

        // The screen may have moved on from its own show hook.
        if (transitionNext == next) transition = started;
        else started.Stop();
    }

    IEnumerator Crossfade(ScreenController? previous, ScreenController next)
    {
        if (backExitLeadIn)
        {
            yield return FinishBackExit(previous);
            HideView(previous);
            (previous, transitionPrevious, backExitLeadIn) = (null, null, false);
        }
        ShowView(next, alpha: 0f);

        // What speakers had hidden does not come back only to leave.
        float from = screensGroup.Alpha * (previous?.RootGroup.Alpha ?? 0f);
        previous?.SetAlpha(from);
        yield return MenuMotion.Settle(MostSettleFrames);
        yield return MenuMotion.Over(transitionDuration, t =>
        {
            float eased = MenuMotion.Ease(transitionFadeCurve, t);
            previous?.SetAlpha(from * (1f - eased));
            next.SetAlpha(eased);
            next.Rise(t);
        });
        if (previous != next) HideView(previous);
        while (sharedChromeTransition is { IsDone: false }) yield return null;

        Action? settled = transitionSettled;
        transition = null;
        transitionPrevious = null;
        transitionNext = null;
        transitionSettled = null;
        TellTutorials(next);
        settled?.Invoke();
    }

    IEnumerator FinishBackExit(ScreenController? outgoing)
    {
        float remaining = backExitFadeDuration - backExitElapsed, from = outgoing?.RootGroup.Alpha ?? 0f;
        if (remaining > 0f) yield return MenuMotion.Over(remaining, t => outgoing?.SetAlpha(from * (1f - t)));
    }
}
