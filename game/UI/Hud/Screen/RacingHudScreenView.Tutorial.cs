/*
 * Hands what the driving lessons report to the HUD's own pieces: the lesson progress, the route
 * ribbon and the race feedback. Goals and the ribbon appear only under tutorialMode, while the
 * chase and the hiding calls go through unchecked. The drift score gives way while a goal shows
 * and may come back with HideTutorialGoal.
 */
using Vantor.Race;
using Vantor.Story;

namespace Vantor.UI.Hud;

// What the driving lessons ask of the HUD. Outside them it shows none of it.
public sealed partial class RacingHudScreenView
{
    [Authored] LessonProgress lessons;

    /// <summary>Every frame of a scored lesson.</summary>
    public void ShowTutorialGoal(int points, int goal, bool scoring)
    {
        if (!tutorialMode) return;
        driftScore.Node.Active = false;
        lessons.ShowGoal(points, goal, scoring, givesWay: raceFeedback.BannerShowing);
    }

    public void HideTutorialGoal()
    {
        lessons.HideGoal();
        // The panel returns only where driftMode wants it.
        driftScore.Node.Active = driftMode;
    }

    public void SetTutorialLessons(int cleared, int total) => lessons.SetLessons(cleared, tutorialMode ? total : 0);

    public void RevealTutorialRouteRibbon()
    {
        // A ribbon that already shows is not rebuilt.
        if (!tutorialMode || routeRibbon.Node.Active) return;
        routeRibbon.Node.Active = true;
        routeRibbon.Rebuild();
    }

    public void AnnounceTutorial(string title, string? detail, FeedbackTone tone, float seconds)
    {
        // A nitro lesson may speak even where tutorialMode is unset.
        if (tutorialMode || MapCareerEvents.IsNitroLesson(StoryRaceContext.Active)) raceFeedback.Announce(title, detail, tone, seconds);
    }

    public void ShowTutorialChase(string rivalName, float gap, float closingRate, Node rival) =>
        raceFeedback.ShowTutorialChase(rivalName, gap, closingRate, rival);

    public void HideTutorialChase() => raceFeedback.HideTutorialChase();

    public void AnnounceTutorialPass() => raceFeedback.AnnounceTutorialPass();
}
