using Vantor.App;
using Vantor.Audio;
using Vantor.Engine.UI;
using Vantor.Localization;
using Vantor.Save;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

// The first visit after the paint tour: the player picks a driver name, and the online card opens.
public sealed partial class PlayScreenView
{
    [Authored] float introUnlockDelay = 0.5f, introPopSeconds = 0.45f, introPopScale = 0.12f;

    IntroStep introStep;
    Routine introRoutine;

    enum IntroStep { None, Name, Online }

    static bool NeedsName => !LocalPlayerProfile.HasDisplayName || OnboardingStateMachine.RequiresExplicitDriverName;

    void BeginIntro()
    {
        if (Card(OnlineCardIndex) is not { } card)
        {
            CompleteIntro();
            return;
        }
        StopIntro();
        (introStep, lastIndex) = (IntroStep.Name, OnlineCardIndex);
        menuRow.Select(OnlineCardIndex, immediate: true);
        storyPreview.Apply(storyFocused: false);
        card.SetLocked(true, immediate: true);
        introRoutine = StartRoutine(PlayIntro(card));
    }

    IEnumerator PlayIntro(SelectionCard card)
    {
        yield return AskForName();
        introStep = IntroStep.Online;
        yield return RevealStep(card.VisualRect, card, LocalizationService.Get(LocKey.UiPlayIntroOnline, "ONLINE IS OPEN"));
    }

    static IEnumerator AskForName()
    {
        if (!NeedsName || !AccountCreationPrompt.TryShowNow()) yield break;
        while (NeedsName || PopupService.Instance is { IsOpen: true }) yield return null;
    }

    IEnumerator RevealStep(UiRect target, SelectionCard card, string caption)
    {
        // Awaits TutorialHighlighter: show the caption on the target (padding 14, fade 0.25 s); a tap anywhere from 0.35 s on is AdvanceIntro
        yield return Wait.RealSeconds(introUnlockDelay);
        UIAudio.Play(UICue.RewardReveal);
        card.SetLocked(false);
        card.BeginExternalAnimation();
        Vector3 rest = target.Node.LocalScale;
        yield return MenuMotion.Over(introPopSeconds, share => target.Node.LocalScale = rest * (1f + introPopScale * MathF.Sin(share * Maths.Pi)));
        card.EndExternalAnimation();
        introRoutine = null;
        AdvanceIntro();
    }

    void AdvanceIntro()
    {
        StopRoutine(introRoutine);
        Card(OnlineCardIndex)?.SetLocked(false, immediate: true);
        Card(OnlineCardIndex)?.EndExternalAnimation();
        CompleteIntro();
    }

    void CompleteIntro()
    {
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.OnlineIntroSeen);
        RefreshAccountAvailability(immediate: false);
        introRoutine = StartRoutine(ReleaseTapsAfterPress());
    }

    // The tap that ended the introduction must not open the card under it.
    IEnumerator ReleaseTapsAfterPress()
    {
        do yield return null;
        while (Input.IsPointerHeld);
        yield return null;
        (introRoutine, introStep) = (null, IntroStep.None);
    }

    void StopIntro()
    {
        StopRoutine(introRoutine);
        if (introStep != IntroStep.None) Card(OnlineCardIndex)?.EndExternalAnimation();
        (introRoutine, introStep) = (null, IntroStep.None);
    }
}
