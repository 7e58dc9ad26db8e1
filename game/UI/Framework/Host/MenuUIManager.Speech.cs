namespace Vantor.UI.Framework;

// Whoever speaks has the scene to himself: the screen's own sheets and cards would stand between the figures,
// and rails without a heading or a button frame nothing.
public sealed partial class MenuUIManager
{
    const float SpeechFadeSeconds = 0.2f;

    OpacityGroup screensGroup;

    void FadeForSpeech()
    {
        // A cutscene that lands in the garage goes on with talk there.
        bool speaks = StoryStates.DialoguePlaying || (StoryStates.CutsceneActive && CurrentScreen == MenuNavigator.Garage);
        bool clears = speaks && CurrentScreen != MenuNavigator.RacingHud && GetViewByType(CurrentScreen) is { HidesScene: false };
        if (IsCovered) screensGroup.Alpha = clears ? 0f : 1f;

        // A screen that is being wiped away need not come back for that.
        else if (clears || !AnyCoverShown)
            screensGroup.Alpha = Maths.MoveTowards(screensGroup.Alpha, clears ? 0f : 1f, Time.UnscaledFrame / SpeechFadeSeconds);
        foreach (ChromePart part in chromeParts) part.Fade(screensGroup.Alpha);
    }
}
