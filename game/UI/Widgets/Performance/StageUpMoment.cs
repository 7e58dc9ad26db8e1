using Vantor.Data;
using Vantor.UI.Rewards;

namespace Vantor.UI.Widgets;

/// <summary>Celebrates the purchase that completes a stage.</summary>
public static class StageUpMoment
{
    public static bool ShowIfAdvanced(CarDefinition car, int stageBefore, int stageAfter, Action dismissed)
    {
        if (car == null || stageAfter <= Math.Max(0, stageBefore)) return false;
        Color color = StageColors.For(stageAfter);
        var request = RewardPopupRequest.FromSprite(car.PreviewImage, 1, color, CarUpgradePlan.StageBadge(stageAfter), color);
        return request.IsValid && RewardPopup.Show(request with { Name = car.DisplayName.ToUpperInvariant() }, dismissed);
    }
}
