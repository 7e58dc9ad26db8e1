using Vantor.Audio;
using Vantor.Engine.UI;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>The driving lessons: a dot for each, and a ring that fills towards the present one's goal.</summary>
public sealed class LessonProgress : Component
{
    const float FadeRate = 18f;

    static readonly Color GoalRingIdle = HudColors.DriftActive.WithAlpha(0.35f), LessonDotAhead = Color.White.WithAlpha(0.3f);

    [Authored] OpacityGroup goalGroup;
    [Authored] ArcBar goalRing;
    [Authored] Node dotRow;
    [Authored] Graphic[] dots = [];

    float displayedPoints;
    bool goalWasMet;

    public bool GoalShown => goalGroup.Node.Active;

    /// <param name="givesWay">The ring fades, to leave the eye to a banner.</param>
    public void ShowGoal(int points, int goal, bool scoring, bool givesWay)
    {
        if (!GoalShown) (goalGroup.Node.Active, goalWasMet, displayedPoints, goalGroup.Alpha) = (true, false, points, 0f);
        displayedPoints = Smooth.Towards(displayedPoints, points, DriftScorePanel.EaseRate, Time.UnscaledFrame);
        bool met = goal >= 1 && points >= goal;
        if (met && !goalWasMet) UIAudio.Play(UICue.RaceGood);
        goalWasMet = met;
        goalRing.Value = goal < 1 ? 0f : displayedPoints / goal;
        goalRing.Color = met ? HudColors.CountdownGo : scoring ? HudColors.DriftActive : GoalRingIdle;
        goalGroup.Alpha = Smooth.Towards(goalGroup.Alpha, givesWay ? 0f : 1f, FadeRate, Time.UnscaledFrame);
    }

    public void HideGoal() => goalGroup.Node.Active = false;

    /// <param name="total">0 hides the dots.</param>
    public void SetLessons(int cleared, int total)
    {
        dotRow.Active = total >= 1;
        for (int i = 0; i < dots.Length; i++)
        {
            dots[i].Node.Active = i < total;
            dots[i].Tint = i < cleared ? HudColors.DriftActive : i == cleared ? Color.White : LessonDotAhead;
        }
    }
}
