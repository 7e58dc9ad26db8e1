/*
 * Shows the current step of the running tutorial as a card or as a spotlight on a target, and
 * moves on when it is answered. ShowCurrentStep clears the last step, draws the new one and
 * connects what advances it: a tap, a click on the target, or a signal handled by Dispatch.
 * AdvanceStep raises stepIndex and comes back here, until there is no step left and the tutorial
 * completes.
 */
using Vantor.UI.Tutorial;
using Vantor.Vehicle;

namespace Vantor.Story;

// Puts the running tutorial's step on the overlay.
public static partial class ContextualTutorialService
{
    const float TapArmDelay = 0.35f;

    static TutorialHighlight? highlight;

    static void AdvanceStep()
    {
        if (active == null) return;
        // Whoever presses a key goes on from what was pointed out.
        if (Input.LastDevice != InputDevice.Pointer && highlight?.Target is { } lit) KeyCursor.Wake(lit.Node);
        // Going past the last step is how a tutorial ends: Step is then null and ShowCurrentStep
        // completes it.
        stepIndex++;
        ShowCurrentStep();
    }

    static void ShowCurrentStep()
    {
        // The last highlight must let go of AdvanceStep before the field takes another.
        ClearStepPresentation();
        waitingForTarget = false;
        if (active == null) return;
        if (Step is not { } step)
        {
            CompleteActive();
            return;
        }
        // False means that nothing of this step is on show, or that ShowCard has already moved on.
        // The nested call has then set up the later step, and going on here would add to it twice.
        if (!(step.IsCard ? ShowCard(step) : ShowSpotlight(step))) return;
        if (step.Gesture != TutorialGestureKind.None) TutorialHighlighter.ShowGesture(step.Gesture);
        if (step.AdvanceMode == TutorialStepAdvanceMode.TapAnywhere) TutorialHighlighter.SetTapAnywhere(AdvanceStep, TapArmDelay);
        TutorialStepShown?.Invoke(active, stepIndex);
    }

    static bool ShowCard(TutorialStepDefinition step)
    {
        // A card lights no target, so a click on one could never come and the tutorial would stand
        // still.
        if (step.AdvanceMode == TutorialStepAdvanceMode.HighlightedTargetClicked)
        {
            Log.Error($"[Tutorials] '{active.Id}' step {stepIndex} advances from a "
                + "highlight click but has no target id; skipping the invalid step.");
            AdvanceStep();
            return false;
        }
        string prompt = step.AdvanceMode == TutorialStepAdvanceMode.TapAnywhere ? TutorialWords.Prompt("TAP TO CONTINUE") : "";
        TutorialHighlighter.ShowMessage(step.Title, step.Message, prompt, dim: true, step.lower);
        return true;
    }

    static bool ShowSpotlight(TutorialStepDefinition step)
    {
        // A target that is not there yet leaves the step waiting. NotifyTargetAvailabilityChanged
        // tries it again, and until then TryStartNext may put another tutorial in its place.
        waitingForTarget = !TutorialTarget.TryResolve(step.TargetId, out TutorialTarget? target);
        if (waitingForTarget) return false;
        highlight = target!.UiRect is { } rect
            ? TutorialHighlighter.Show(rect, step.Message, padding: step.SpotlightPadding)
            : TutorialHighlighter.Show(target.WorldTarget, step.Message, padding: step.SpotlightPadding);
        if (step.AdvanceMode == TutorialStepAdvanceMode.HighlightedTargetClicked) highlight?.Clicked += AdvanceStep;
        return highlight != null;
    }

    static void ClearStepPresentation()
    {
        highlight?.Clicked -= AdvanceStep;
        highlight?.Dismiss();
        highlight = null;
        TutorialHighlighter.SetTapAnywhere(null);
        TutorialHighlighter.HideMessage();
        TutorialHighlighter.HideGesture();
    }
}
