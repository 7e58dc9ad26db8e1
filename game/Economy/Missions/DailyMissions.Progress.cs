/*
 * Moves missions forward and pays for them. Driving figures arrive through AddContinuousProgress
 * and finished races through RecordRaceCompleted; both pass each gain to Advance, which calls
 * Complete when the target is reached. Complete marks, pays, announces and counts the mission
 * toward the week in one transaction. ReconcileRewards, run from EnsureToday, pays completed
 * missions that are not yet marked as paid.
 */
using Vantor.Story;

namespace Vantor.Economy;

public static partial class DailyMissions
{
    internal const float Tolerance = 0.0001f;

    /// <summary>Called in every frame of a race. It saves only when a mission is completed. False when none could move.</summary>
    public static bool AddContinuousProgress(float distanceMeters, float activeSeconds, float driftMeters, int validDrifts)
    {
        // This may deal a new day's missions, so it must come before Stored.missions is read.
        EnsureToday();
        bool changed = false;
        for (int index = 0; index < Stored.missions.Count; index++)
        {
            // The operator |= still calls Advance once changed is true; a short-circuiting ||
            // would stop the later missions from moving. Missions that count races, and ids the
            // catalog lacks, get 0 and stay put.
            changed |= Advance(Stored.missions[index], DefinitionOf(Stored.missions[index])?.Objective switch
            {
                DailyMissionObjective.DistanceDriven => distanceMeters,
                DailyMissionObjective.ActiveDrivingTime => activeSeconds,
                DailyMissionObjective.DriftDistance => driftMeters,
                DailyMissionObjective.ValidDrifts => validDrifts,
                _ => 0,
            });
        }
        if (changed) Changed.Raise();
        return changed;
    }

    /// <param name="isDriftBattle">It counts as a race in drift too, whatever mode it belongs to.</param>
    public static void RecordRaceCompleted(DailyMissionMode mode, bool isDriftBattle = false)
    {
        EnsureToday();
        for (int index = 0; index < Stored.missions.Count; index++)
        {
            var mission = DefinitionOf(Stored.missions[index]);
            // A drift battle run in Career advances both a Career mission and a Drift one, each by
            // a single race.
            bool inItsMode = mission?.Objective == DailyMissionObjective.ModeRacesCompleted
                && (mission.Mode == mode || (isDriftBattle && mission.Mode == DailyMissionMode.Drift));
            if (inItsMode || mission?.Objective == DailyMissionObjective.RacesCompleted) Advance(Stored.missions[index], 1);
        }
        Commit();
    }

    /// <summary>
    /// Writes out the progress that AddContinuousProgress leaves in memory while no mission is
    /// completed.
    /// </summary>
    public static void SaveProgress()
    {
        EnsureToday();
        StorySave.Save();
    }

    static bool Advance(DailyMissionProgressData entry, float amount)
    {
        // The pattern "is not > 0" also turns away NaN, which would otherwise stick in the saved
        // progress. It also returns before mission is used, which matters for an entry whose
        // definition is null.
        if (amount is not > 0 || entry.completed) return false;
        var mission = DefinitionOf(entry);
        entry.progress = Math.Min(mission.Target, entry.progress + amount);
        // The tolerance absorbs rounding from many small float additions: 119.99995 of 120 seconds
        // counts as done.
        if (entry.progress + Tolerance >= mission.Target) Complete(entry, mission);
        return true;
    }

    static void Complete(DailyMissionProgressData entry, DailyMissionDefinition mission) =>
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            int spins = WheelSpinRewardFor(mission.Tier);
            // Must be set before StampOpeningSetDone, which looks for a set with no unfinished
            // entry.
            entry.completed = true;
            StampOpeningSetDone(Stored);
            GrantMissionReward(entry);
            Announce(new(mission.Description, spins, WheelSpinType.Regular));
            CountTowardWeek();
            EconomyTelemetry.MissionCompleted(mission.Id, mission.Tier.ToString(), spins, StorySave.Data.weekMissionsDone);
        });

    static void StampOpeningSetDone(DailyMissionSaveData state)
    {
        // Stamps the day once, when the last opening mission is done. OpeningSetHeld uses it to
        // keep the set until that day is over.
        if (state is { openingSet: true, openingDoneDay: < 0 } && state.missions.TrueForAll(entry => entry is { completed: true }))
            state.openingDoneDay = StoryClock.DayIndex;
    }

    static void ReconcileRewards()
    {
        foreach (var entry in Stored.missions)
        {
            if (entry is { completed: true, rewardGranted: false }) PayLate(entry);
        }
    }

    static void PayLate(DailyMissionProgressData entry) =>
        SaveCoordinator.Transact(SaveReason.MissionReward, () => GrantMissionReward(entry));

    static void GrantMissionReward(DailyMissionProgressData entry)
    {
        entry.rewardGranted = true;
        // The key joins the day the set was dealt and the mission id, so the same mission on
        // another day has its own reward.
        WheelSpinWallet.AddOnce($"daily-mission:{Stored.dayIndex}:{entry.definitionId}", WheelSpinRewardFor(DefinitionOf(entry).Tier));
        StorySave.Save();
    }

    /// <summary>
    /// Waits for the commit, so a reward that is rolled back is not announced.
    /// </summary>
    static void Announce(CompletionNotice notice) => SaveCoordinator.AfterCommit(() => pendingNotices.Add(notice));
}
