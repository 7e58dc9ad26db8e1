/*
 * Answers from the save how far the opening has come, and records the victory that ends it.
 * MissionDone is the base of it: PendingMission walks MissionOrder with it, and VurovReady adds
 * the star and map event conditions. StoryMissionFlow asks VurovReady before it launches the last
 * race, and RecordVurovVictory asks again before it stores a first win.
 */
using Vantor.App;

namespace Vantor.Story;

/// <summary>The four missions of the opening, from the first day to the race against Vurov.</summary>
public static class PrologueProgress
{
    public const string FirstDayMissionId = "intro_01_first_day";
    public const string FirstRunMissionId = "intro_02_first_run";
    public const string FirstUpgradeMissionId = "intro_03_first_upgrade";
    public const string VurovMissionId = "redline_01_kenjis_challenge";
    public const string VurovRaceStageId = "race-1";
    public const string FirstRunCareStageId = "car-care-1";
    public const int VurovStarsRequired = 3;

    /// <summary>
    /// The order is a rule: PendingMission returns the first match, so a later mission waits for
    /// the earlier ones.
    /// </summary>
    public static readonly string[] MissionOrder = [FirstDayMissionId, FirstRunMissionId, FirstUpgradeMissionId, VurovMissionId];

    public static bool Complete => MissionDone(VurovMissionId);
    public static bool K2Open => StorySave.Data.vuzezadK2Unlocked;
    public static bool TotalMissingFirstRun => CareerStars.Total == 0 && !Complete;
    public static bool VurovReady => VurovUnlocked && PendingMission?.Id == VurovMissionId;

    public static bool VurovUnlocked => CareerStars.Total >= VurovStarsRequired
        && MapCareerEvents.IsDone(MapCareerEvents.CollectId)
        && MapCareerEvents.IsDone(MapCareerEvents.RaceYourselfId);

    /// <summary>The first run stays pending until it has brought its star.</summary>
    public static StoryMissionDefinition? PendingMission
    {
        get
        {
            foreach (string id in MissionOrder)
            {
                // An id that the registry does not know is passed over, and the next pending
                // mission is returned instead.
                bool pending = !MissionDone(id) || (id == FirstRunMissionId && TotalMissingFirstRun);
                if (pending && ContentRegistry.GetStoryMissionById(id) is { } mission) return mission;
            }
            return null;
        }
    }

    public static bool MissionDone(string missionId) => StorySave.Data.completedMissionIds.Contains(missionId);

    /// <summary>
    /// The mission id alone does not decide; the race must also be a time trial.
    /// </summary>
    public static bool IsFirstRunRace(RaceConfig? config) => config is { MissionId: FirstRunMissionId, Mode: StoryRaceMode.TimeTrial };

    /// <summary>A mission's race that is started from a pin of the city map.</summary>
    public static bool IsMapRace(RaceConfig? config) => config?.MissionId == VurovMissionId || IsFirstRunRace(config);

    /// <summary>True only for the first victory.</summary>
    public static bool RecordVurovVictory()
    {
        // Read before the transaction, since both the steps reserved for a first win and the
        // returned answer depend on the state before it.
        bool firstVictory = !Complete;
        // A repeated win must skip the readiness test, because a completed mission is no longer
        // pending and VurovReady is then false. It still runs the transaction, but without the
        // closing scenes and XP. False is thus returned both for a refused win and for a repeated
        // one.
        if (firstVictory && !VurovReady) return false;
        var mission = ContentRegistry.GetStoryMissionById(VurovMissionId);
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            StoryMissions.Complete(mission);
            // Stages without a dialogue yield null here, and OfType drops them.
            if (firstVictory) ClosingScenes.Await(mission!.Stages.Select(stage => stage.Dialogue?.Id).OfType<string>());
            StorySave.Data.vuzezadK2Unlocked = true;
            StorySave.Save();
            if (firstVictory) EarlyCareerReceipts.GrantXpToLevel(EarlyCareerReceipts.Level2XpGrant, 2);
        });
        return firstVictory;
    }
}
