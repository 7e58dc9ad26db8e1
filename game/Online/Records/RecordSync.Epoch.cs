using Vantor.Race;
using Vantor.Replay;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// When a road changes, the server empties its boards; local bests from the old road go too. The game's own list says which those are: a
// server can neither name another board nor take a run from the new road.
public sealed partial class RecordSync
{
    const string EpochSeenKey = "records_epoch_seen";
    const float EpochWaitSeconds = 12;

    bool epochKnown;

    /// <summary>Returns how many local bests were dropped.</summary>
    public int ApplyRecordsConfig(int epoch, RecordReset[]? resets)
    {
        if (epoch <= 0 || resets == null) return 0;
        epochKnown = true;
        // The save's mark alone cannot tell one server's epoch from another's.
        bool seen = epoch == LocalRecords.EpochSeen && epoch == Preferences.GetInt(ServerScope.Key(EpochSeenKey));
        int dropped = 0;
        foreach (Catalogue.BoardReset reset in resets.SelectMany(named => KnownResets.All.Where(known => known.key == named?.k)))
        {
            // An older game that shares this save may have driven the old road since.
            int stale = LocalRecords.RemoveStale(reset.key, reset.timesAt > 0, reset.driftsAt > 0, reset.build);
            if (stale > 0 || !seen) ClearStageTraces(reset.key, reset.timesAt > 0, reset.driftsAt > 0);
            dropped += stale;
        }
        if (seen && dropped == 0) return 0;
        LocalRecords.MarkEpochSeen(epoch);
        Preferences.SetInt(ServerScope.Key(EpochSeenKey), epoch);
        Preferences.Save();
        client.InvalidateLeaderboardCache("records epoch");
        if (dropped > 0) Ok(Board, $"Records epoch {epoch}: {dropped} local best(s) older than a stage reset were dropped.");
        return dropped;
    }

    IEnumerator WaitForRecordsEpochRoutine()
    {
        double giveUp = Time.UnscaledNowExact + EpochWaitSeconds;
        while (!epochKnown && OnlineStatus.IsOnline && Time.UnscaledNowExact < giveUp) yield return null;
        epochKnown |= OnlineStatus.IsOnline;
    }

    void ClearStageTraces(string stageKey, bool time, bool drift)
    {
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
