/*
 * Runs the life of a panel within a screen: bound once to its owner, then entered and left through
 * SetActive, and at last unbound. Active changes at once, while the node may stay on until a
 * routine has faded it or its side buttons have slid out. Those routines share the opacity group
 * with the entry fade, so each change of direction first stops what is running. Immediate changes
 * skip the motion and settle opacity, slides and node directly.
 */
using Vantor.UI.Animation;

namespace Vantor.UI.Framework;

/// <summary>One panel of a screen. It fades in and out, or lets its side buttons slide. On its way out it cannot be touched.</summary>
public abstract class ScreenSection : ScreenBehaviour
{
    [Authored] float routeFadeSeconds = 0.12f;

    SideButtonSlide[] sideButtonSlides = [];
    Routine delayedDeactivate, routeFade;
    OpacityGroup fadeGroup;

    public ScreenController? Owner { get; private set; }

    /// <summary>Entered and not yet left; the node stays active a little longer.</summary>
    public bool Active { get; private set; }

    public OpacityGroup FadeGroup => fadeGroup ??= Node.GetOrAdd<OpacityGroup>();
    public bool HasSideButtons => sideButtonSlides.Length > 0;
    /// <summary>
    /// An entry fade uses routeFade too, so a running routine counts as an exit only once Active is
    /// false.
    /// </summary>
    public bool IsExiting => !Active && (delayedDeactivate is { IsDone: false } || routeFade is { IsDone: false });

    public virtual void Tick(float deltaTime) { }

    public virtual bool OnBackRequested() => false;

    public void Bind(ScreenController owner)
    {
        Owner = owner;
        // Gathered once, before OnBind, so slides added under the node later take no part.
        sideButtonSlides = [.. Node.FindAllInChildren<SideButtonSlide>()];
        Active = Node.Active = false;
        OnBind();
    }

    public void Unbind()
    {
        if (Active)
        {
            // Cleared before OnExit, as in SetActive, so the hook finds the section already left.
            Active = false;
            OnExit();
        }
        // Needed even when the section was not active, since an exit may still be running.
        DeactivateImmediately();
        OnUnbind();
        (sideButtonSlides, Owner) = ([], null);
    }

    /// <summary>Under a wipe every change is immediate.</summary>
    public void SetActive(bool active, bool immediate)
    {
        immediate |= Owner is { IsTransitionCovered: true };
        if (active != Active)
        {
            // On leaving, the opacity stays where a half-done entry brought it, and the exit fades
            // on from there without a jump.
            StopRouteFade(restoreOpacity: active);
            Active = active;
            (FadeGroup.Interactable, FadeGroup.BlocksRaycasts) = (active, active);
            if (active) Enter();
            else Exit(immediate);
        }
        // Also when the state did not change: a second, immediate call cuts short a motion still
        // under way.
        if (immediate) SettleRoute(Active);
    }

    public void DeactivateImmediately()
    {
        StopRoutine(delayedDeactivate);
        StopRouteFade(restoreOpacity: true);
        Node.Active = false;
    }

    public void SettleRoute(bool active)
    {
        if (!active)
        {
            DeactivateImmediately();
            return;
        }
        StopRouteFade(restoreOpacity: true);
        foreach (SideButtonSlide slide in sideButtonSlides) slide.OrNull()?.CompleteImmediately();
    }

    public void StopRouteFade(bool restoreOpacity)
    {
        StopRoutine(routeFade);
        // Uses the field and not the property, so that no group is created only to be reset.
        if (restoreOpacity) fadeGroup?.Alpha = 1f;
    }

    public void PlaySideButtonsIn()
    {
        foreach (SideButtonSlide slide in sideButtonSlides) slide.OrNull()?.PlayIn();
    }

    public void PlaySideButtonsOut()
    {
        foreach (SideButtonSlide slide in sideButtonSlides) slide.OrNull()?.PlayOut(false);
    }

    public bool CanRouteFade() => Node.IsActiveInTree && !HasSideButtons && routeFadeSeconds > 0f;

    public bool CanAnimateSideButtons() => Node.IsActiveInTree && HasSideButtons;

    protected virtual void OnBind() { }

    protected virtual void OnUnbind() { }

    protected virtual void OnEnter() { }

    protected virtual void OnExit() { }

    // The screen may go while a fade runs, which ends the fade half way.
    protected override void OnDisable()
    {
        fadeGroup?.Alpha = 1f;
        // The routine that would have switched the node off may not finish, so it is done here. An
        // entered section keeps its node on and returns with the screen.
        if (!Active) Node.Active = false;
    }

    void Enter()
    {
        StopRoutine(delayedDeactivate);
        // A node still active here was caught on its way out, so its buttons are sent back in.
        if (Node.Active) PlaySideButtonsIn();
        else Node.Active = true;
        // Asked only after the node is switched on, because a node inactive in the tree cannot
        // fade.
        if (CanRouteFade()) routeFade = StartRoutine(FadeRouteIn());
        OnEnter();
    }

    void Exit(bool immediate)
    {
        OnExit();
        if (!immediate && CanAnimateSideButtons())
        {
            PlaySideButtonsOut();
            delayedDeactivate = StartRoutine(DeactivateAfterSideButtons());
        }
        else if (!immediate && CanRouteFade()) routeFade = StartRoutine(FadeRouteOutThenDeactivate());
        else DeactivateImmediately();
    }

    IEnumerator FadeRouteIn() => MenuMotion.Over(routeFadeSeconds, t => FadeGroup.Alpha = t);

    IEnumerator FadeRouteOutThenDeactivate()
    {
        float from = FadeGroup.Alpha;
        yield return MenuMotion.Over(routeFadeSeconds, t => FadeGroup.Alpha = from * (1f - t));
        DeactivateImmediately();
    }

    IEnumerator DeactivateAfterSideButtons()
    {
        float from = FadeGroup.Alpha, elapsed = 0f;
        // Waits a frame before first asking the slides, then holds the node until the last has
        // stopped.
        do
        {
            yield return null;
            elapsed += MenuMotion.Step;
            // From opacity 1 with 0.12 seconds, 0.03 seconds gone leaves 0.75.
            if (routeFadeSeconds > 0f) FadeGroup.Alpha = from * (1f - elapsed / routeFadeSeconds);
        }
        while (Array.Exists(sideButtonSlides, static slide => slide.IsAlive() && slide.IsAnimating));
        if (!Active) DeactivateImmediately();
    }
}
