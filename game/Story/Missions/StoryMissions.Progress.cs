/*
 * Stores how far the current mission has come and pays out its rewards. Just one mission's
 * position is kept, as the id of its next stage, so SavedStageIndex looks the id up again and
 * returns 0 for a mission that isn't current. Stage cash and completion rewards are recorded and
 * paid inside one SaveCoordinator transaction, with the record checked beforehand to prevent a
 * second payment.
 */
namespace Vantor.Story;

// How far a mission has come, and its rewards, each of which is paid once.
public static partial class StoryMissions
{
    public const string AllStagesDoneId = "$end";

    public static event Action Changed;

    /// <summary>The stage at which the mission goes on.</summary>
    public static int SavedStageIndex(StoryMissionDefinition mission)
    {
        string stageId = StorySave.Data.currentMissionStageId;
        if (mission == null || StorySave.Data.currentMissionId != mission.Id || string.IsNullOrEmpty(stageId)) return 0;
        // The count is one past the last index, which StoryMissionFlow reads as all stages done.
        if (stageId == AllStagesDoneId) return mission.Stages.Count;
        if (mission.IndexOfStage(stageId) is >= 0 and var index) return index;
        Log.Warning($"[Mission] Saved stage '{stageId}' no longer exists in '{mission.Id}'; restarting it.");
        return 0;
    }

    public static void SaveStageProgress(StoryMissionDefinition mission, int nextStage)
    {
        if (mission == null) return;
        string stageId = nextStage < 1 ? "" : StageIdAt(mission, nextStage);
        StorySave.Data.currentMissionId = mission.Id;
        // With three stages, a nextStage of 3 is stored as AllStagesDoneId and read back as 3.
        StorySave.Data.currentMissionStageId = nextStage >= mission.Stages.Count ? AllStagesDoneId : stageId;
        StorySave.Save();
        Changed.Raise();
    }

    public static void GrantStageCashOnce(StoryMissionDefinition mission, int stageIndex, int amount)
    {
        if (mission == null || amount < 1) return;
        if (StageIdAt(mission, stageIndex) is not { Length: > 0 } stageId)
        {
            Log.Error($"[Mission] Stage {stageIndex} of '{mission.Id}' has no stageId; its cash cannot be paid once.");
            return;
        }
        // The mission id is part of the key, so two missions may use the same stage id.
        string key = $"{mission.Id}:{stageId}";
        if (StorySave.Data.grantedMissionCashKeys.Contains(key)) return;
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            StorySave.Data.grantedMissionCashKeys.Add(key);
            StorySave.Save();
            StoryEconomy.AddCash(amount, CurrencyFlow.StoryMission, key);
        });
    }

    /// <summary>Returns what was granted: nothing for a mission that was completed before.</summary>
    public static (int Cash, int Xp) Complete(StoryMissionDefinition? mission)
    {
        if (mission == null) return (0, 0);
        // Taken before the transaction adds the id, after which IsCompleted would be true.
        bool firstTime = !IsCompleted(mission);
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            var data = StorySave.Data;
            // The position is cleared just if it belongs to this mission, so completing another
            // one keeps the progress of the current.
            if (data.currentMissionId == mission.Id) data.currentMissionId = data.currentMissionStageId = "";
            if (firstTime) data.completedMissionIds.Add(mission.Id);
            if (firstTime && mission.Id == PrologueProgress.FirstUpgradeMissionId) data.vuzezadK2Unlocked = true;
            StorySave.Save();
            if (firstTime) GrantRewards(mission);
        });
        Changed.Raise();
        return firstTime ? (mission.CashReward, mission.XpReward) : (0, 0);
    }

    static void GrantRewards(StoryMissionDefinition mission)
    {
        if (mission.CashReward != 0) StoryEconomy.AddCash(mission.CashReward, CurrencyFlow.StoryMission, mission.Id);
        if (mission.XpReward != 0) StoryEconomy.AddXp(mission.XpReward);
        foreach (var track in mission.UnlockTracks) TrackUnlocks.Unlock(track);
    }

    /// <summary>
    /// Empty for an index outside the list, a null stage or a stage without an id.
    /// </summary>
    static string StageIdAt(StoryMissionDefinition mission, int index) => mission.Stages.ElementAtOrDefault(index)?.StageId ?? "";
}
