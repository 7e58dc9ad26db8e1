/*
 * Compares the missions before and after a run, for a results display. Begin copies each mission's
 * progress into Snapshot, and End turns the difference into Deltas, which the properties read. A
 * new Begin on the same day keeps the old snapshot while the run is still open or its progress has
 * not been cleared, so gains add up over several tries. Clear ends that chain.
 */
namespace Vantor.Economy;

/// <summary>
/// What the last run did for the daily missions, with the tries before it that the player has not been shown. A run across midnight shows nothing.
/// </summary>
public static class DailyMissionSession
{
    public const float Epsilon = DailyMissions.Tolerance;

    /// <summary>
    /// Values are copied by mission id because the saved entries are changed in place during the
    /// run.
    /// </summary>
    static readonly Dictionary<string, (float Progress, bool Completed)> Snapshot = [];
    static readonly List<Entry> Deltas = [];
    static long snapshotDayIndex = -1;
    static bool open;

    /// <summary>One mission before and after the run.</summary>
    public readonly record struct Entry(DailyMissionDefinition Definition, float From, float To, bool WasCompleted, bool Completed)
    {
        public bool Gained => To > From + Epsilon;
        public bool CompletedThisRun => Completed && !WasCompleted;
    }

    static DailyMissionSession() => GameLoop.Resetting += Clear;

    public static IReadOnlyList<Entry> Entries => Deltas;
    public static bool HasProgress => Deltas.Exists(entry => entry.Gained || entry.CompletedThisRun);

    /// <summary>
    /// Counts the spins of missions completed since the snapshot; a weekly Superspin is not
    /// included.
    /// </summary>
    public static int WheelSpinsEarned =>
        Deltas.Sum(entry => entry.CompletedThisRun ? DailyMissions.WheelSpinRewardFor(entry.Definition.Tier) : 0);

    public static void Begin()
    {
        var state = DailyMissions.State;
        // Suppose a run took a mission from 500 to 800 and Clear was not called. The next Begin
        // keeps 500, so ending at 1000 shows a gain of 500, not 200. A change of day starts
        // afresh.
        if (!(open || HasProgress) || snapshotDayIndex != state.dayIndex)
        {
            Clear();
            foreach (var entry in KnownEntries(state)) Snapshot[entry.definitionId] = (entry.progress, entry.completed);
        }
        (snapshotDayIndex, open) = (state.dayIndex, true);
    }

    public static void End()
    {
        // A second End without a Begin leaves the entries as they are.
        if (!open) return;
        open = false;
        Deltas.Clear();
        var state = DailyMissions.State;
        if (state.dayIndex == snapshotDayIndex) Deltas.AddRange(KnownEntries(state).Select(Compare));
    }

    public static void Clear()
    {
        Snapshot.Clear();
        Deltas.Clear();
        (snapshotDayIndex, open) = (-1, false);
    }

    static IEnumerable<DailyMissionProgressData> KnownEntries(DailyMissionSaveData state) =>
        state.missions.Where(entry => DailyMissions.DefinitionOf(entry) != null);

    static Entry Compare(DailyMissionProgressData now)
    {
        // A mission that was not in the snapshot, such as one rerolled since, starts from 0 and
        // not completed. Math.Min keeps From from exceeding To.
        var before = Snapshot.GetValueOrDefault(now.definitionId);
        return new(DailyMissions.DefinitionOf(now), Math.Min(before.Progress, now.progress), now.progress, before.Completed, now.completed);
    }
}
