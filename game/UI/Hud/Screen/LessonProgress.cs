/*
 * Drives the goal ring and the row of lesson dots. ShowGoal is meant to be called every frame
 * while a goal stands, since it eases the ring and its opacity by frame time; its first call after
 * a HideGoal sets the ring up afresh. HideGoal starts a short fade that switches the ring off at
 * its end.
 */
using Vantor.Audio;
using Vantor.UI.Animation;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>The driving lessons: a dot for each, and a ring that fills towards the present one's goal.</summary>
public sealed class LessonProgress : Component
{
    const float FadeRate = 18f, LeaveSeconds = 0.2f;

    static readonly Color GoalRingIdle = HudColors.DriftActive.WithAlpha(0.35f), LessonDotAhead = Color.White.WithAlpha(0.3f);

    [Authored] OpacityGroup goalGroup;
    [Authored] ArcBar goalRing;
    [Authored] ShownFade dotRow;
    [Authored] Graphic[] dots = [];

    float displayedPoints;
    bool goalWasMet;
    Routine leaving;

    public bool GoalShown { get; private set; }

    /// <param name="givesWay">The ring fades, to leave the eye to a banner.</param>
    public void ShowGoal(int points, int goal, bool scoring, bool givesWay)
    {
        if (!GoalShown)
        {
            // A fade still under way would otherwise switch the ring off after it has come back.
            StopRoutine(leaving);
            GoalShown = true;
            goalGroup.Node.Active = true;
            goalWasMet = false;
            // Starts at the real score, so the ring does not sweep up from empty when it appears.
            displayedPoints = points;
            goalGroup.Alpha = 0f;
        }
        displayedPoints = Smooth.Towards(displayedPoints, points, DriftScorePanel.EaseRate, Time.UnscaledFrame);
        bool met = goal >= 1 && points >= goal;
        // The cue sounds only on the step from unmet to met, and again if the points fall below
        // the goal and return.
        if (met && !goalWasMet) UIAudio.Play(UICue.RaceGood);
        goalWasMet = met;
        goalRing.Value = goal < 1 ? 0f : displayedPoints / goal;
        goalRing.Color = met ? HudColors.CountdownGo : scoring ? HudColors.DriftActive : GoalRingIdle;
        goalGroup.Alpha = Smooth.Towards(goalGroup.Alpha, givesWay ? 0f : 1f, FadeRate, Time.UnscaledFrame);
    }

    public void HideGoal()
    {
        // A first call starts the fade from the present opacity. A repeated call finds GoalShown
        // false and the routine unfinished, and lets it run on; with no fade under way the ring
        // goes off at once.
        if (GoalShown && IsRunning) leaving = StartRoutine(Leave(goalGroup.Alpha));
        else if (leaving is not { IsDone: false }) goalGroup.Node.Active = false;
        GoalShown = false;
    }

    /// <param name="total">0 hides the dots.</param>
    public void SetLessons(int cleared, int total)
    {
        dotRow.SetShown(total >= 1);
        if (total == 0) return;
        for (int i = 0; i < dots.Length; i++)
        {
            dots[i].Node.Active = i < total;
            // With 2 of 5 cleared, dots 0 and 1 are coloured, 2 is white, 3 and 4 are faint, and
            // the rest are off.
            dots[i].Tint = i < cleared ? HudColors.DriftActive : i == cleared ? Color.White : LessonDotAhead;
        }
    }

    // The race may end on the way, which ends the fade.
    protected override void OnDisable() => goalGroup.Node.Active = GoalShown;

    IEnumerator Leave(float from)
    {
        yield return MenuMotion.Over(LeaveSeconds, t => goalGroup.Alpha = from * (1f - t));
        goalGroup.Node.Active = false;
    }
}
