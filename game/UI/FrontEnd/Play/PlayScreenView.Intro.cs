/*
 * Plays the introduction of online play: it waits for covers to clear, asks for a driver name if
 * one is needed, then highlights and unlocks the online card. The introStep field tells the rest
 * of the screen that this is running, which blocks card confirmation and keeps account refreshes
 * off the online card. A tap, or a missing highlight, leads through AdvanceIntro to CompleteIntro,
 * which records the receipt and then frees taps. StopIntro instead breaks off without recording
 * anything.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Tutorial;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

// The first visit after the paint tour: the player picks a driver name, and the online card opens.
public sealed partial class PlayScreenView
{
    const float HighlightPadding = 14f, HighlightFadeSeconds = 0.25f;

    [Authored] float introUnlockDelay = 0.5f, introPopSeconds = 0.45f, introPopScale = 0.12f, introTapArmSeconds = 0.35f;

    IntroStep introStep;
    Routine? introRoutine;
    TutorialHighlight? introHighlight;

    enum IntroStep { None, Name, Online }

    static bool NeedsName => !LocalPlayerProfile.HasDisplayName || OnboardingStateMachine.RequiresExplicitDriverName;

    void BeginIntro()
    {
        // With no online card to show, the introduction is recorded as seen, or it would stay
        // pending.
        if (Card(OnlineCardIndex) is not { } card)
        {
            CompleteIntro();
            return;
        }
        // Must come before the state is set, because StopIntro resets the step and releases taps.
        StopIntro();
        (introStep, lastIndex, DailyRacePanel.TapsHeld) = (IntroStep.Name, OnlineCardIndex, true);
        menuRow.Select(OnlineCardIndex, immediate: true);
        storyPreview.Apply(storyFocused: false);
        // OnShow has just drawn the card by its real access, so it is locked again here for the
        // reveal to open.
        card.SetLocked(true, immediate: true);
        introRoutine = StartRoutine(PlayIntro(card));
    }

    IEnumerator PlayIntro(SelectionCard card)
    {
        while (Manager.AnyCoverShown) yield return null;
        yield return AskForName();
        introStep = IntroStep.Online;
        yield return RevealStep(card.VisualRect, card, LocalizationService.Get(LocKey.UiPlayIntroOnline, "ONLINE IS OPEN"));
    }

    static IEnumerator AskForName()
    {
        // If the prompt cannot be shown the introduction goes on without a name, rather than
        // waiting for one that cannot be entered.
        if (!NeedsName || !AccountCreationPrompt.TryShowNow()) yield break;
        while (NeedsName || PopupService.Instance is { IsOpen: true }) yield return null;
    }

    IEnumerator RevealStep(UiRect target, SelectionCard card, string caption)
    {
        introHighlight = TutorialHighlighter.Show(target, caption, padding: HighlightPadding, fadeInSeconds: HighlightFadeSeconds);
        TutorialHighlighter.SetTapAnywhere(AdvanceIntro, introTapArmSeconds);
        yield return Wait.RealSeconds(introUnlockDelay);
        UIAudio.Play(UICue.RewardReveal);
        card.SetLocked(false);
        card.BeginExternalAnimation();
        Vector3 rest = target.Node.LocalScale;
        // The sine starts and ends at zero, so the card swells to 1.12 times its resting scale
        // halfway and comes back to rest.
        yield return MenuMotion.Over(introPopSeconds,
            share => target.Node.LocalScale = rest * (1f + introPopScale * MathF.Sin(share * Maths.Pi)));
        card.EndExternalAnimation();
        // Cleared before AdvanceIntro, which would otherwise stop the routine it is being called
        // from.
        introRoutine = null;
        if (introHighlight == null) AdvanceIntro();
    }

    void AdvanceIntro()
    {
        DismissIntroHighlight();
        StopRoutine(introRoutine);
        // Taps are armed at 0.35 seconds by default but the unlock waits for 0.5, so an early tap
        // has to finish the unlock here.
        Card(OnlineCardIndex)?.SetLocked(false);
        Card(OnlineCardIndex)?.EndExternalAnimation(immediate: false);
        CompleteIntro();
    }

    void CompleteIntro()
    {
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.OnlineIntroSeen);
        // The step is still set when a reveal ends here, so this updates the status band and
        // custom card but leaves the online card as revealed.
        RefreshAccountAvailability(immediate: false);
        introRoutine = StartRoutine(ReleaseTapsAfterPress());
    }

    // The tap that ended the introduction must not open the card under it.
    IEnumerator ReleaseTapsAfterPress()
    {
        do yield return null;
        while (Input.IsPointerHeld);
        // One more frame passes after the pointer is up, so the release itself is still held back.
        yield return null;
        (introRoutine, introStep, DailyRacePanel.TapsHeld) = (null, IntroStep.None, false);
    }

    void DismissIntroHighlight()
    {
        if (introHighlight == null) return;
        TutorialHighlighter.SetTapAnywhere(null);
        introHighlight.Dismiss();
        introHighlight = null;
    }

    /// <summary>
    /// Also run on hide, where it must drop TapsHeld: that flag is static and would outlast the
    /// screen.
    /// </summary>
    void StopIntro()
    {
        DismissIntroHighlight();
        StopRoutine(introRoutine);
        if (introStep != IntroStep.None) Card(OnlineCardIndex)?.EndExternalAnimation();
        (introRoutine, introStep, DailyRacePanel.TapsHeld) = (null, IntroStep.None, false);
    }
}
