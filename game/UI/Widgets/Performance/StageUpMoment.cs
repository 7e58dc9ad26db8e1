/*
 * Compares the stage before and after a purchase and, if it rose, opens a reward popup with the
 * car's photo and the new stage's badge and colour.
 */
using Vantor.Car.Preview;
using Vantor.UI.Rewards;

namespace Vantor.UI.Widgets;

/// <summary>Celebrates the purchase that completes a stage.</summary>
public static class StageUpMoment
{
    public static bool ShowIfAdvanced(CarDefinition car, int stageBefore, int stageAfter, Action? dismissed)
    {
        // A negative stageBefore counts as 0, so -1 to 0 shows nothing. On this path dismissed is
        // not invoked.
        if (car == null || stageAfter <= Math.Max(0, stageBefore)) return false;
        Color color = StageColors.For(stageAfter);
        var request = new RewardPopupRequest(null, default, 1, color, caption: CarUpgradePlan.StageBadge(stageAfter), captionColor: color)
        {
            Name = car.DisplayName.ToUpperInvariant(),
            Photo = CarPreviewRequest.ForLocalSetup(car),
            IsOwnCar = true,
        };
        return RewardPopup.Show(request, dismissed);
    }
}
