/*
 * Notes when a tutorial begins, each step it shows and its completion. The last tutorial and step
 * are remembered so that a step shown twice in a row counts once.
 */
using Vantor.Story;
using static Vantor.App.AnalyticsNames;

namespace Vantor.App;

// Which of the menus' tutorials are begun, and how far they are followed.
public sealed partial class VantorAnalytics
{
    int tutorialStepsViewed, lastTutorialStep = -1;
    string? lastTutorialId;

    void OnTutorialStarted(TutorialDefinition tutorial)
    {
        // Forgetting the step lets a tutorial that is begun again report its first step, although
        // its id is unchanged.
        lastTutorialStep = -1;
        Track("tutorial_begin", ("tutorial_id", Safe(tutorial.Id)), ("step_count", tutorial.Steps.Count), OnScreen);
    }

    void OnTutorialStepShown(TutorialDefinition tutorial, int index)
    {
        // Only an immediate repeat is dropped: going from step 2 back to 1 counts as another view.
        if (tutorial.Id == lastTutorialId && index == lastTutorialStep) return;
        (lastTutorialId, lastTutorialStep) = (tutorial.Id, index);
        tutorialStepsViewed++;
        TutorialStepDefinition step = tutorial.Steps[index];
        // The index starts at 0 and the reported number at 1, so the last of five steps reads 5 of
        // 5.
        Track("tutorial_step_viewed", ("tutorial_id", Safe(tutorial.Id)), ("step_number", index + 1), ("step_count", tutorial.Steps.Count),
            ("advance_mode", step.AdvanceMode.ToString()), ("target_id", Safe(step.TargetId)));
    }

    void OnTutorialCompleted(TutorialDefinition tutorial)
    {
        Track("tutorial_complete", ("tutorial_id", Safe(tutorial.Id)), ("step_count", tutorial.Steps.Count));
        RefreshUserProperties();
    }
}
