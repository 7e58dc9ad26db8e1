/*
 * Clears local records of reset stages when the server reports an epoch not yet seen, and makes
 * uploads wait for that news. ApplyRecordsConfig removes stale bests and their traces, then stores
 * the epoch both in the save and per server. It also sets recordsEpochKnown, which
 * WaitForRecordsEpochRoutine polls.
 */
using Vantor.Race;
using Vantor.Replay;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// When a road changes, the server empties its boards; local bests from before that go too.
public sealed partial class SupabaseBootstrap
{
    const string EpochSeenKey = "records_epoch_seen";
    const float EpochWaitSeconds = 12;

    bool recordsEpochKnown;

    /// <summary>Returns how many local bests were dropped.</summary>
    public int ApplyRecordsConfig(int epoch, RecordReset[] resets)
    {
        if (epoch <= 0 || resets == null) return 0;
        recordsEpochKnown = true;
        // The save's mark alone cannot tell one server's epoch from another's.
        if (epoch == LocalRecords.EpochSeen && epoch == Preferences.GetInt(ServerScope.Key(EpochSeenKey))) return 0;

        int dropped = 0;
        foreach (RecordReset reset in resets.Where(reset => !string.IsNullOrEmpty(reset?.k)))
        {
            // Must precede ClearStageTraces, which spares the ghost and markers of a car that
            // still has a best.
            dropped += LocalRecords.RemoveStale(reset.k, reset.t, reset.d);
            ClearStageTraces(reset.k, reset.t > 0, reset.d > 0);
        }
        // Marked only after the clearing, so an interrupted run is repeated.
        LocalRecords.MarkEpochSeen(epoch);
        Preferences.SetInt(ServerScope.Key(EpochSeenKey), epoch);
        Preferences.Save();
        InvalidateLeaderboardCache("records epoch");
        if (dropped > 0) Ok(Board, $"Records epoch {epoch}: {dropped} local best(s) older than a stage reset were dropped.");
        return dropped;
    }

    IEnumerator WaitForRecordsEpochRoutine()
    {
        double giveUp = Time.UnscaledNowExact + EpochWaitSeconds;
        while (!recordsEpochKnown && OnlineStatus.IsOnline && Time.UnscaledNowExact < giveUp) yield return null;
        // After 12 seconds online the wait counts as done, and later passes start at once. Offline
        // it stays open.
        recordsEpochKnown |= OnlineStatus.IsOnline;
    }

    void ClearStageTraces(string stageKey, bool time, bool drift)
    {
        // The empty car id asks for the stage's best without a car, whose ghost is deleted under
        // null.
        if (time && !LocalRecords.HasBestTime(stageKey, "")) GhostRecorder.DeleteTimeGhost(stageKey, null);
        foreach (RecordRow row in RecordRow.AllOf(stageKey, drift: false))
        {
            if (!time || LocalRecords.HasBestTime(row.Key, row.CarId)) continue;
            GhostRecorder.DeleteTimeGhost(row.Key, row.CarId);
            row.ClearRowMarkers();
        }
        foreach (RecordRow row in RecordRow.AllOf(stageKey, drift: true))
        {
            if (!drift || DriftRecords.HasScore(row.Key, row.CarId)) continue;
            GhostRecorder.DeleteDriftGhost(row.Key, row.CarId);
            row.ClearRowMarkers();
        }
        StageRecordPublish.PruneAfterReset(stageKey, time, drift);
        DropCatchUpsForStage(stageKey, time, drift);
    }
}
