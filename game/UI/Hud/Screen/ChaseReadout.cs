/*
 * Fills the chase labels and the bar from the chase director, and hides itself when the active
 * race is no chase. Refresh can bring it back, as it sets the node's state before anything else.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>Which rival is being hunted, how much road is left for it, and how far ahead it is until the duel begins.</summary>
public sealed class ChaseReadout : Component
{
    const float GapStep = 5f;

    [Authored] Text chaseRivalLabel, approachLabel;
    [Authored] Graphic chaseProgressFill;

    /// <summary>
    /// Kept between refreshes because HudText.Steady works on it by reference, in steps of GapStep.
    /// </summary>
    float shownGap;

    public void Refresh()
    {
        ChaseSessionDirector? chase = StoryRaceContext.Active is { IsChase: true } ? ChaseSessionDirector.Instance : null;
        Node.Active = chase != null;
        if (chase == null) return;
        int target = chase.TargetRivalCount;
        HudText.Begin();
        // Rival 4 of 3 reads 3/3; with no target there is no upper bound and no slash, so it reads
        // 4.
        HudText.AppendInt(Math.Clamp(chase.RivalNumber, 1, target < 1 ? int.MaxValue : target));
        if (target >= 1)
        {
            HudText.Append('/');
            HudText.AppendInt(target);
        }
        HudText.Apply(chaseRivalLabel);
        // The director gives the share used, so 0.25 leaves the bar at 0.75.
        BarFill.SetShare(chaseProgressFill, 1f - chase.ChaseDistance01, hideWhenEmpty: true);
        ScreenBehaviour.SetShown(approachLabel, chase.ApproachGap > 0f);
        if (chase.ApproachGap > 0f)
            HudText.ShowFixed(approachLabel, "GAP ", HudText.Steady(ref shownGap, chase.ApproachGap, GapStep), decimals: 0, " m");
    }
}
