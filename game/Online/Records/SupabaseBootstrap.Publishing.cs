/*
 * Uploads the published local bests, times before drift scores, and finishes with the catch-up
 * queue. UploadBestRoutine compares a best with its marker, stores the ghost and submits the
 * record; TakeRecordReply then updates the markers or sets recordsDirty for another try.
 * Publications and lost connections set that flag too.
 */
using Vantor.Race;
using Vantor.Replay;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// Sends the bests that the player has published: the ghost first, then the record that names it.
public sealed partial class SupabaseBootstrap
{
    /// <summary>
    /// recordsDirty starts true, so bests stored before this session count as due.
    /// </summary>
    bool recordsDirty = true, bestRecordsDirty, boardsOutdated;

    void OnRecordPublished(string key, string carId, byte kind)
    {
        recordsDirty = bestRecordsDirty = true;
        RequestSync($"published {(kind == StageRecordPublish.KindDrift ? "drift" : "time")} best on {key} / {carId}");
    }

    IEnumerator SyncAllLocalBestsRoutine()
    {
        // Without this wait, a best driven before a stage reset could be sent ahead of the news of
        // that reset.
        yield return WaitForRecordsEpochRoutine();
        foreach (RecordRow row in RecordRow.All(drift: false).Where(row => LocalRecords.HasBestTime(row.Key, row.CarId)))
        {
            if (WentOffline()) yield break;
            yield return UploadBestRoutine(row, StageRecordPublish.TimeMs(LocalRecords.BestTime(row.Key, row.CarId)));
        }
    }

    IEnumerator SyncAllLocalDriftBestsRoutine()
    {
        foreach (RecordRow row in RecordRow.All(drift: true).Where(row => DriftRecords.HasScore(row.Key, row.CarId)))
        {
            if (WentOffline()) yield break;
            yield return UploadBestRoutine(row, DriftRecords.BestScore(row.Key, row.CarId));
        }
        // Reached only if the loop was not cut short by going offline.
        yield return DrainCatchUpsRoutine();
    }

    /// <summary>
    /// Sets recordsDirty as a side effect, so the callers can simply stop.
    /// </summary>
    bool WentOffline()
    {
        recordsDirty |= !OnlineStatus.IsOnline;
        return !OnlineStatus.IsOnline;
    }

    IEnumerator UploadBestRoutine(RecordRow row, int value)
    {
        if (!StageRecordPublish.MayUpload(row.Key, row.CarId, row.Kind, value)) yield break;
        if (!row.BeatsSynced(value))
        {
            // The server has taken an equal or better value, so the publication is settled without
            // a call.
            row.MarkSent();
            yield break;
        }
        while (LateFlush.IsBusy) yield return null;
        byte[] ghost = row.ReadGhost();
        if (ghost == null && !row.Drift)
        {
            // A timed run needs its ghost, and recordsDirty is not set here because another pass
            // would find the same gap.
            Warn(Board, $"NOT uploaded: {row} = {value}ms has no ghost file. Re-run the track to rebuild it.");
            yield break;
        }

        string path = row.GhostPath(UserId, value);
        // This start value covers a drift score with no ghost file: no upload runs, and the score
        // goes out alone. An upload that failed for now sets recordsDirty instead.
        UploadOutcome upload = UploadOutcome.Refused;
        if (ghost != null) yield return UploadGhostRoutine(path, ghost, outcome => upload = outcome);
        // A drift score stands without its ghost, but gives it up only when the server will never take it.
        if (upload != UploadOutcome.Stored && !(row.Drift && upload == UploadOutcome.Refused))
        {
            recordsDirty = true;
            yield break;
        }
        // Decides the path in the record: a ghost that was not stored must not be named, so the
        // path is then empty.
        bool withGhost = upload == UploadOutcome.Stored;
        yield return SubmitRecordRoutine(
            row, value, withGhost ? path : "", ghost, response => TakeRecordReply(row, value, withGhost, response));
    }

    IEnumerator SubmitRecordRoutine(RecordRow row, int value, string ghostPath, byte[] ghost, Action<NetResponse> onComplete) =>
        SubmitRoutine(
            row.Rpc, WireJson.Write(row.Submission(value, ghostPath, GhostCar.ExtractVisualSnapshotJson(ghost))), onComplete, Board);

    void TakeRecordReply(RecordRow row, int value, bool withGhost, NetResponse response)
    {
        if (response.Ok)
        {
            if (row.Drift) Ok(Board, $"UPLOADED: drift score {row} = {value} ({(withGhost ? "with its ghost" : "without a ghost")}).");
            else if (ReplyAccepted(response.Text)) Ok(Board, $"UPLOADED: {row} = {value}ms.");
            else Ok(Board, $"Sent {row} = {value}ms; the account already holds a faster time.");
            row.RememberVerifiedBest(response.Text);
            // Later passes compare with this value in BeatsSynced and do not send the same best
            // again.
            Preferences.SetInt(row.SyncedMarker, value);
            Preferences.Save();
            row.MarkSent();
            bestRecordsDirty = true;
            boardsOutdated = true;
        }
        else if (RecordRefusal(response) is { } why)
        {
            Skip(Board, row.Rpc, $"{row} kept local: {why}");
            // A refusal for an old build leaves the best unsent, so that an updated game can still
            // deliver it.
            if (!IsClientTooOld(response)) row.MarkSent();
        }
        else
        {
            // Neither accepted nor refused for good, so the pass is told of the reply and the row
            // is tried again.
            syncPass.NoteResponse(response);
            recordsDirty = true;
        }
    }

    static byte[] ReadFileOrNull(string path) => OnlineFiles.Read(path, error => Warn(Board, $"Could not read '{path}': {error}"));
}
