using Vantor.App;

namespace Vantor.Story;

/// <summary>The stages that the player does in the menus: when each is done, and what they are given to do it with.</summary>
public static class MissionTasks
{
    static readonly SaveMemo<bool> maintained = new(() =>
        CarInventory.AskActiveCar(car => car != null && CarPerformanceStore.IsPurchased(car, CarUpgradePlan.RevisionUpgradeId)));

    public static bool IsActiveCarMaintained => maintained.Value;

    public static bool IsDone(MissionStageType task) => task switch
    {
        MissionStageType.SelectStarterCar => StorySave.HasProfile,
        MissionStageType.InstallUpgrade => IsActiveCarMaintained,
        MissionStageType.CarCare => CarInventory.AskActiveCar(CarCare.IsSpotless),
        MissionStageType.FitRims => CarInventory.ActiveCar is not { } car
            || RimInventory.FittedItem(car) != null
            || EarlyCareerReceipts.NewestLooseRim == null,
        _ => true,
    };

    /// <summary>Hands over the money or points for a stage. Running it again gives nothing twice.</summary>
    public static void Fund(StoryMissionDefinition mission, int stageIndex)
    {
        var stage = mission.Stages[stageIndex];
        StoryMissions.GrantStageCashOnce(mission, stageIndex, stage.GrantCash);
        if (stage.Type == MissionStageType.SelectStarterCar) StoryStarterCars.CreditSavings();
        if (stage.Type != MissionStageType.InstallUpgrade) return;
        int needed = EconomyFormulas.WorkshopPointsToCover(EconomyFormulas.Spec.build.MaintenanceSilver);
        WorkshopPoints.Add(needed - WorkshopPoints.Balance, CurrencyFlow.StoryMission, "maintenance stage");
    }
}
