using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>Which rival is being hunted, and how much road is left for it.</summary>
public sealed class ChaseReadout : Component
{
    [Authored] Text chaseRivalLabel;
    [Authored] Graphic chaseProgressFill;

    public void Refresh()
    {
        ChaseSessionDirector? chase = StoryRaceContext.Active is { IsChase: true } ? ChaseSessionDirector.Instance : null;
        Node.Active = chase != null;
        if (chase == null) return;
        int target = chase.TargetRivalCount;
        HudText.Begin();
        HudText.AppendInt(Math.Clamp(chase.RivalNumber, 1, target < 1 ? int.MaxValue : target));
        if (target >= 1)
        {
            HudText.Append('/');
            HudText.AppendInt(target);
        }
        HudText.Apply(chaseRivalLabel);
        BarFill.SetShare(chaseProgressFill, 1f - chase.ChaseDistance01, hideWhenEmpty: true);
    }
}
