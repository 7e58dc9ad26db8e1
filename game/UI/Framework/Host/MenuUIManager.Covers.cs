/*
 * Hides the menus while slow or unsightly work is done, behind a black fade, a dithered wipe, or
 * that wipe with the title film on it. Each sequence covers the screen, runs the caller's work,
 * and then uncovers it. If the host cannot be built, the work still runs in plain sight, except in
 * FadeTo, which then does nothing. The black layer can be missing even in a built host, so calls
 * to it are null-conditional.
 */
using Vantor.Car.Preview;
using Vantor.UI.Race;

namespace Vantor.UI.Framework;

public sealed partial class MenuUIManager
{
    const string OverlayFolder = "UI/Menu/Overlays/";
    const float EyecatchHoldSeconds = 0.2f;
    const int FirstRaceFrames = 2;

    [Authored] float splashFadeToBlackDuration = 0.35f, splashFadeFromBlackDuration = 0.45f;
    [Authored] float raceLoadFadeInDuration = 0.3f, raceLoadFadeOutDuration = 0.45f, raceLoadMinimumBlackSeconds = 0.55f;
    [Authored] bool loadingRimSpinnerEnabled = true;

    FadeCover? fade;
    PreRaceVersusOverlay? preRaceVersusOverlay;
    DitheredMenuTransition? ditheredMenuTransition;
    TitleEyecatchTransition? titleEyecatch;
    bool briefBlackoutActive;

    public static bool UseTitleEyecatch { get; set; } = true;

    /// <summary>True while the wipe hides everything.</summary>
    public bool IsCovered => ditheredMenuTransition is { Covered: true };

    /// <summary>True while the wipe or the black hides everything, so that nobody sees a frame take long.</summary>
    public bool HidesAll => IsCovered || fade is { IsRunning: true, IsOpaque: true };

    /// <summary>True while a wipe, its film or the black fade is in sight.</summary>
    public bool AnyCoverShown =>
        ditheredMenuTransition is { Playing: true } || titleEyecatch is { Playing: true } || fade is { IsRunning: true };

    /// <summary>
    /// Reading this may build the whole host, unlike the state properties above, which only look at
    /// what exists.
    /// </summary>
    public DitheredMenuTransition? DitheredTransition => TryBuild() ? ditheredMenuTransition : null;

    public void SetFadeOverlay(float alpha, bool blocking) => fade?.Set(alpha, blocking);

    public void ApplyFadeAlpha(float alpha) => fade?.ApplyAlpha(alpha);

    public void SetLoadingIndicatorVisible(bool visible) => fade?.ShowIndicator(visible, loadingRimSpinnerEnabled);

    /// <summary>
    /// Changes the alpha only. SetFadeOverlay has to switch the layer on first, and at alpha 0 just
    /// its blocking flag keeps the layer active.
    /// </summary>
    public IEnumerator FadeOverlay(float from, float to, float duration) =>
        MenuMotion.Over(duration, t => ApplyFadeAlpha(Maths.Lerp(from, to, MenuMotion.Ease(t))));

    /// <summary>From the title, through black, to the first screen.</summary>
    public IEnumerator FadeTo(Type id, Action onBlack, Action afterShow)
    {
        if (!TryBuild()) yield break;
        yield return ThroughBlack(splashFadeToBlackDuration, splashFadeFromBlackDuration, () =>
        {
            onBlack?.Invoke();
            // Immediate, since a crossfade would go unseen; the screen stands there whole before
            // afterShow runs and the black lifts.
            Show(id, SlideDirection.Right, immediate: true);
            afterShow?.Invoke();
        });
    }

    public IEnumerator RunBriefBlackout(Action onBlack, float totalDuration)
    {
        if (!TryBuild())
        {
            onBlack?.Invoke();
            yield break;
        }
        // The flag marks the black as this method's own for CancelBriefBlackout, and makes
        // ThroughBlack skip the wait for car previews.
        briefBlackoutActive = true;
        // The duration covers the two fades alone: 0.4 gives 0.2 in and 0.2 out, and the frames
        // spent in the dark come on top.
        yield return ThroughBlack(totalDuration / 2f, totalDuration / 2f, onBlack);
        briefBlackoutActive = false;
    }

    /// <summary>Lifts the black at once. The caller stops its own routine.</summary>
    public void CancelBriefBlackout()
    {
        // Without a brief blackout there is nothing to cancel, and a black that belongs to another
        // sequence must stay.
        if (!briefBlackoutActive) return;
        briefBlackoutActive = false;
        SetFadeOverlay(0f, blocking: false);
    }

    /// <summary>Black, with the versus card on it, while a race is prepared and while <paramref name="waitWhile"/> holds.</summary>
    public IEnumerator RunLoadingFade(Func<IEnumerator> onBlackWork, Func<bool> waitWhile)
    {
        if (!TryBuild())
        {
            if (onBlackWork != null) yield return onBlackWork();
            yield break;
        }
        try
        {
            SetFadeOverlay(0f, blocking: true);
            // The loading sign is only for when there is no versus card to look at.
            SetLoadingIndicatorVisible(preRaceVersusOverlay == null);
            yield return FadeOverlay(0f, 1f, raceLoadFadeInDuration);
            float blackSince = Time.UnscaledNow;
            if (preRaceVersusOverlay != null)
            {
                Events.Raise(preRaceVersusOverlay.Prepare);
                // Holds for the entrance only, and ends before the race is prepared beneath the
                // black.
                fade?.SparesWhatItHides = true;
                yield return preRaceVersusOverlay.PlayEntrance();
                fade?.SparesWhatItHides = false;
            }
            if (onBlackWork != null) yield return onBlackWork();
            // At least one frame passes before the condition is first asked, and a null condition
            // ends the wait there.
            do yield return null;
            while (waitWhile?.Invoke() == true);

            // The race takes its places, and what comes into view for the first time takes longer: all that in the dark.
            for (int frame = 0; frame < FirstRaceFrames; frame++) yield return null;
            yield return MenuMotion.Settle(MostSettleFrames);
            // Counted from full black, so the card's entrance and the work use up the minimum:
            // after 0.4 of 0.55 seconds, 0.15 are left to wait.
            yield return MenuMotion.HoldUntil(blackSince, raceLoadMinimumBlackSeconds);
            Graphics.DrawUnseen();
            yield return null;
            // The card's exit is handed the means to fade the black itself; without a card the
            // plain fade lifts it.
            yield return preRaceVersusOverlay?.PlayExit(ApplyFadeAlpha) ?? FadeOverlay(1f, 0f, raceLoadFadeOutDuration);
        }
        finally
        {
            // Also runs when a step here throws or the enumerator is disposed early, so that a
            // blocking black does not stay behind.
            SetLoadingIndicatorVisible(false);
            SetFadeOverlay(0f, blocking: false);
        }
    }

    /// <summary>Does the work under the wipe. A black, blocking wipe at full length carries the game's title across it.</summary>
    /// <param name="minimumHoldSeconds">Negative for the wipe's own.</param>
    public IEnumerator RunDitheredTransition(
        Action onCoveredWork, DitheredTransitionDirection direction = DitheredTransitionDirection.Forward,
        DitheredTransitionTone tone = DitheredTransitionTone.Black, float durationScale = 1f, float minimumHoldSeconds = -1f,
        bool blockInput = true)
    {
        if (DitheredTransition is not { } wipe)
        {
            onCoveredWork?.Invoke();
            yield break;
        }
        // A shortened wipe, say at scale 0.5, gets no film, nor does one in another tone, one that
        // leaves input open, or one asked for while a wipe is playing.
        bool isGrand = UseTitleEyecatch && tone == DitheredTransitionTone.Black && blockInput && durationScale >= 1f && !wipe.Playing;
        // TryBegin starts the film as it answers, so it is asked last, and only for a grand wipe.
        // It refuses while the film is not ready or still playing.
        if (!isGrand || titleEyecatch?.TryBegin() != true)
        {
            yield return wipe.Play(onCoveredWork, direction, tone, durationScale, minimumHoldSeconds, blockInput);
            yield break;
        }
        // Zero is a valid hold and means none; -1 gives the film's 0.2 seconds.
        float hold = minimumHoldSeconds >= 0f ? minimumHoldSeconds : EyecatchHoldSeconds;
        try
        {
            // The wipe's own hold is 0 because CoveredSequence does the holding, and it also runs
            // the work once the film has reached its hold frame.
            yield return wipe.Play(
                onCoveredWork, direction, tone, durationScale, 0f, blockInput, work => titleEyecatch.CoveredSequence(work, hold));
        }
        finally
        {
            // Runs as a routine of its own, so the caller need not wait for the film's last
            // frames. Without it the film would stay marked as playing, and TryBegin would refuse
            // from then on.
            StartRoutine(titleEyecatch.Finish());
        }
    }

    void BuildFadeOverlay()
    {
        fade = AddLayer<FadeCover>(OverlayFolder + "SplashFadeCanvas", Node);
        if (fade == null) return;
        // The card hangs under the black's node, so it cannot exist without that layer and goes
        // inactive with it.
        preRaceVersusOverlay = AddLayer<PreRaceVersusOverlay>(OverlayFolder + "PreRaceVersusOverlay", fade.Node);
        SetFadeOverlay(0f, blocking: false);
    }

    void BuildEyecatch()
    {
        const string path = OverlayFolder + "TitleEyecatchTransition";
        // The film is optional: asking first avoids the error that AddLayer logs for a missing
        // template.
        if (Assets.Exists(path)) titleEyecatch = AddLayer<TitleEyecatchTransition>(path, Node);
        titleEyecatch?.Warm();
    }

    // Whatever goes wrong in the dark, the black lifts again.
    IEnumerator ThroughBlack(float secondsIn, float secondsOut, Action onBlack)
    {
        // Input is blocked from the first frame of the fade, before anything is dark.
        SetFadeOverlay(0f, blocking: true);
        yield return FadeOverlay(0f, 1f, secondsIn);
        onBlack.Raise();
        yield return MenuMotion.Settle(MostSettleFrames);
        if (!briefBlackoutActive) yield return RuntimeCarPreviewService.FinishUnseen();
        // Done while the screen is black, where a long frame is not noticed.
        Assets.SweepUp(makesRoom: true);
        Graphics.DrawUnseen();
        yield return null;
        yield return FadeOverlay(1f, 0f, secondsOut);
        // Only this ends the blocking and switches the layer off; the fade before it merely brings
        // the alpha to 0.
        SetFadeOverlay(0f, blocking: false);
    }
}
