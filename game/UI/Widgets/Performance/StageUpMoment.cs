using Vantor.Data;

namespace Vantor.UI.Widgets;

/// <summary>Celebrates the purchase that completes a stage.</summary>
public static class StageUpMoment
{
    public static bool ShowIfAdvanced(CarDefinition car, int stageBefore, int stageAfter, Action dismissed)
    {
        if (car == null || stageAfter <= Math.Max(0, stageBefore)) return false;
        // Awaits RewardPopup: return Show(the car's picture, amount 1, the new StageBadge, both in its StageColors, dismissed)
        return false;
    }
}
