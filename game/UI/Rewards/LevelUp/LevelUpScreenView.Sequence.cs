/*
 * Runs one celebration as a single routine. Present resets the badge and the pages and starts
 * Celebrate, which goes through the new levels one by one and then dismisses the screen. Over
 * advances by Step, so the pace that OnContinuePressed raises hurries what is playing, until
 * WaitForTap sets it back to 1. The levels are acknowledged only at the end, so one cut short
 * stays unseen.
 */
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

// The course of one celebration. A tap hurries it up to the next place where it waits for one.
public sealed partial class LevelUpScreenView
{
    const float DismissedScale = 0.96f, TitleStartScale = 1.5f, ShortestSeconds = 0.01f;

    [Authored] OpacityGroup canvasGroup;
    [Authored] Node presentation, panel, backdrop, titleRoot;
    [Authored] Text continueLabel;
    [Authored] float revealSeconds = 0.3f, revealStartScale = 0.86f, dismissSeconds = 0.18f, fastForwardPace = 4f;
    [Authored] float fillSeconds = 0.9f, betweenLevelsSeconds = 0.18f, settleSeconds = 0.55f, minimumReadSeconds = 0.4f;

    Routine? sequence;
    float pace = 1f, tapShownAt;
    bool awaitingTap;

    float Step => Time.UnscaledFrame * pace;

    public override void OnContinuePressed()
    {
        if (!awaitingTap) pace = fastForwardPace;
        // A tap just after the prompt appears does nothing, so one meant to hurry the animation
        // does not also skip what it led to.
        if (!awaitingTap || Time.UnscaledNow - tapShownAt < minimumReadSeconds) return;

        awaitingTap = false;
        UIAudio.Play(UICue.Confirm);
    }

    void ResetPresentation()
    {
        StopRoutine(sequence);
        // Clearing gateOpenSince makes the next queued rise wait out the full delay again.
        currencyFlyout.Cancel();
        (sequence, gateOpenSince, awaitingTap) = (null, null, false);
        screenCanvas.Enabled = presentation.Active = backdrop.Active = canvasGroup.BlocksRaycasts = continueLabel.Node.Active = false;
    }

    void Present(LevelUpRequest request, Action? dismissed)
    {
        screenCanvas.Enabled = presentation.Active = backdrop.Active = canvasGroup.BlocksRaycasts = true;
        pace = 1f;
        ResetBadge(request.FromLevel);
        ResetPages();
        sequence = StartRoutine(Celebrate(request, dismissed));
    }

    IEnumerator Celebrate(LevelUpRequest request, Action? dismissed)
    {
        yield return Over(revealSeconds, Reveal);
        // A rise from 3 to 5 plays levels 4 and 5; the badge already shows 3.
        for (int level = request.FromLevel + 1; level <= request.ToLevel; level++)
        {
            bool last = level == request.ToLevel;
            List<UnlockPage> pages = LevelUnlocks.Collect(level);
            PreparePhotos(pages);
            yield return Sweep(1f, fillSeconds);
            yield return Flip(level, request.GoldForLevel(level));
            yield return last ? Sweep(request.SettleFill, settleSeconds) : Sweep(0f, betweenLevelsSeconds);

            yield return WatchGoldLand();
            if (pages.Count > 0) yield return ShowPages(pages);
            if (pages.Count > 0 && !last) yield return FadeHeader(1f);
            // Pages have waited for their own taps, and a level without any runs straight on
            // unless it is the last.
            if (pages.Count == 0 && last) yield return WaitForTap();
        }
        yield return MenuMotion.Over(dismissSeconds, Dismiss);    // not hurried, or a double tap would cut to what lies behind

        // Cleared first, so that ResetPresentation, called from within this routine, does not stop
        // it before the remaining steps.
        sequence = null;
        LevelUpPopup.Acknowledge(request);
        ResetPresentation();
        // ResetPresentation has cancelled the coins, so a sum still in flight is released here.
        LandGold();
        dismissed.Raise();
    }

    void Reveal(float t)
    {
        (canvasGroup.Alpha, screenCanvas.CoversScreen) = (Easing.OutCubic(t), t >= 1f);
        panel.SetFlatScale(Maths.Lerp(revealStartScale, 1f, Easing.OutCubic(t)));
        titleRoot.SetFlatScale(Maths.LerpUnclamped(TitleStartScale, 1f, Easing.OutBack(t)));
    }

    void Dismiss(float t)
    {
        (canvasGroup.Alpha, screenCanvas.CoversScreen) = (1f - MenuMotion.Ease(t), false);
        panel.SetFlatScale(Maths.Lerp(1f, DismissedScale, MenuMotion.Ease(t)));
    }

    IEnumerator WaitForTap()
    {
        awaitingTap = true;
        ScreenBehaviour.SetShown(continueLabel, true);
        pace = 1f;
        tapShownAt = Time.UnscaledNow;
        while (awaitingTap) yield return null;
        ScreenBehaviour.SetShown(continueLabel, false);
    }

    /// <summary>Shows the share of the time that has passed at the present pace, once a frame; the last share is 1.</summary>
    IEnumerator Over(float seconds, Action<float> show)
    {
        // A time of 0 would skip the loop, and the final share of 1 would not be shown.
        seconds = MathF.Max(seconds, ShortestSeconds);
        for (float elapsed = 0f; elapsed < seconds;)
        {
            elapsed += Step;
            show(Maths.Clamp01(elapsed / seconds));
            yield return null;
        }
    }
}
