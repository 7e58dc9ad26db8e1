/*
 * Runs the mission stages that pay money or wait for the player to do something to the car.
 * RunStage enters through BeginPayoutStage or BeginTaskStage; the latter records the task in
 * awaited before it opens a screen. Car and inventory events then lead to CheckTask, while the
 * choice of a first car reports through NotifyStarterCarChosen, and both end in FinishTask.
 */
using Vantor.App;

namespace Vantor.Story;

// Stages that send the player to the shop or the garage, and wait until the thing is done.
public static partial class StoryMissionFlow
{
    public static bool IsActiveCarMaintained => MissionTasks.IsActiveCarMaintained;

    /// <summary>The rims that the garage is to point at.</summary>
    public static OwnedItemData? FitRimsGift { get; set; }

    public static void NotifyStarterCarChosen()
    {
        if (IsAwaiting(MissionStageType.SelectStarterCar)) FinishTask();
    }

    static void BeginPayoutStage()
    {
        MissionTasks.Fund(ActiveMission, StageIndex);
        OnStageComplete();
    }

    static void BeginTaskStage()
    {
        var task = Stage.Type;
        if (task == MissionStageType.FitRims) FitRimsGift = EarlyCareerReceipts.GrantOpeningRims();
        if (MissionTasks.IsDone(task))
        {
            FinishTask();
            return;
        }
        MissionTasks.Fund(ActiveMission, StageIndex);
        awaited = task;
        if (task == MissionStageType.SelectStarterCar)
        {
            Navigator?.MoveUnderWipe(Navigator.OpenStarterMarketplace);
            return;
        }
        Listen();
        Navigator?.OpenGarage();
    }

    static void Listen()
    {
        // Removing the handlers first keeps a second call from subscribing them twice.
        StopListening();
        CarPerformanceStore.UpgradePurchased += OnCarChanged;
        CarCare.Serviced += OnCarChanged;
        ItemInventory.Changed += CheckTask;
    }

    static void StopListening()
    {
        CarPerformanceStore.UpgradePurchased -= OnCarChanged;
        CarCare.Serviced -= OnCarChanged;
        ItemInventory.Changed -= CheckTask;
    }

    static void OnCarChanged(CarDefinition car) => CheckTask();

    static void CheckTask()
    {
        if (awaited is { } task and not MissionStageType.Race && MissionTasks.IsDone(task)) FinishTask();
    }

    static void FinishTask()
    {
        // Clear first: OnStageComplete may start the next stage at once, and its awaited task and
        // handlers would be wiped otherwise.
        ClearWaits();
        OnStageComplete();
    }
}
