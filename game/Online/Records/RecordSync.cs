/*
 * Brings published local bests to the server's boards. A SyncPass runs Steps: times first, then
 * drift scores, then the queued catch-ups. UploadBestRoutine checks the markers, stores the ghost,
 * submits the record and hands the reply to TakeRecordReply. The dirty flag asks for another pass
 * and is set by publications, lost connections and failures, while boardsOutdated gathers accepted
 * records into one refresh at the end.
 */
using Vantor.Race;
using Vantor.Replay;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>Sends the bests that the player has published: the ghost first, then the record that names it.</summary>
public sealed partial class RecordSync : IDisposable
{
    readonly SupabaseBootstrap client;
    readonly SyncPass pass;
    /// <summary>
    /// Starts dirty, so the first pass looks through the stored bests without waiting for a
    /// publication.
    /// </summary>
    bool dirty = true, boardsOutdated;

    public RecordSync(SupabaseBootstrap client, SyncPass pass)
    {
        this.client = client;
        this.pass = pass;
        // The event belongs to a type, not an object, so it holds on to this instance until
        // Dispose unsubscribes.
        StageRecordPublish.Published += OnRecordPublished;
    }

    public void Dispose() => StageRecordPublish.Published -= OnRecordPublished;

    /// <summary>The next pass goes through all bests again.</summary>
    public void MarkDirty() => dirty = true;

    public IEnumerable<IEnumerator> Steps()
    {
        if (!dirty || OnlineStatus.IsClosed(OnlineFeature.Records)) yield break;
        // Cleared before the work, so that a best published during the pass sets it again and gets
        // a pass of its own.
        dirty = false;
        bool whole = false;
        try
        {
            yield return SyncAllLocalBestsRoutine();
            yield return SyncAllLocalDriftBestsRoutine();
            whole = !pass.StepFailed;
        }
        finally
        {
            // The finally block also runs if the pass is disposed halfway; whole is still false
            // then, and the work stays due.
            dirty |= !whole;
            // Once for all of them: whoever reads a board meanwhile would be sent back to its top by each.
            if (Interlocked.Exchange(ref boardsOutdated, false))
            {
                client.InvalidateLeaderboardCache("personal bests submitted");
                client.RenewNews();
            }
        }
    }

    void OnRecordPublished(string key, string carId, byte kind)
    {
        dirty = true;
        client.RequestSync($"published {(kind == StageRecordPublish.KindDrift ? "drift" : "time")} best on {key} / {carId}");
    }

    IEnumerator SyncAllLocalBestsRoutine()
    {
        // Comes before the first upload so that bests from a changed road can be dropped instead
        // of sent.
        yield return WaitForRecordsEpochRoutine();
        // The filter is evaluated row by row as the loop advances, so a best removed during an
        // upload is skipped.
        foreach (RecordRow row in RecordRow.All(drift: false).Where(row => LocalRecords.HasBestTime(row.Key, row.CarId)))
        {
            if (MustStop()) yield break;
            yield return UploadBestRoutine(row, StageRecordPublish.TimeMs(LocalRecords.BestTime(row.Key, row.CarId)));
        }
    }

    IEnumerator SyncAllLocalDriftBestsRoutine()
    {
        foreach (RecordRow row in RecordRow.All(drift: true).Where(row => DriftRecords.HasScore(row.Key, row.CarId)))
        {
            if (MustStop()) yield break;
            yield return UploadBestRoutine(row, DriftRecords.BestScore(row.Key, row.CarId));
        }
        // Runs after the bests, whose replies may have raised the verified values that the queued
        // runs must beat.
        yield return DrainCatchUpsRoutine();
    }

    /// <summary>
    /// More than a question: when offline it also marks the sync dirty, so the rows not reached are
    /// tried later.
    /// </summary>
    bool MustStop()
    {
        dirty |= !OnlineStatus.IsOnline;
        return !OnlineStatus.IsOnline;
    }

    IEnumerator UploadBestRoutine(RecordRow row, int value)
    {
        if (!StageRecordPublish.MayUpload(row.Key, row.CarId, row.Kind, value)) yield break;
        // Example: with a marker of 60000 ms, a best of 60500 needs no upload and is only marked
        // as sent.
        if (!row.BeatsSynced(value))
        {
            row.MarkSent();
            yield break;
        }
        while (LateFlush.IsBusy) yield return null;
        byte[]? ghost = row.ReadGhost();
        if (ghost == null && !row.Drift)
        {
            Warn(Board, $"NOT uploaded: {row} = {value}ms has no ghost file. Re-run the track to rebuild it.");
            yield break;
        }

        string path = row.GhostPath(client.UserId, value);
        // Starts as Refused, so a drift score without a ghost file passes the check below and is
        // sent with an empty path. A timed run without a ghost has already left.
        UploadOutcome upload = UploadOutcome.Refused;
        if (ghost != null) yield return client.UploadGhostRoutine(path, ghost, outcome => upload = outcome);
        // A drift score stands without its ghost, but gives it up only when the server will never take it.
        if (upload != UploadOutcome.Stored && !(row.Drift && upload == UploadOutcome.Refused))
        {
            dirty = true;
            yield break;
        }
        bool withGhost = upload == UploadOutcome.Stored;
        // The ghost bytes go along even if their upload was refused, because the car snapshot is
        // read from them.
        yield return SubmitRecordRoutine(
            row, value, withGhost ? path : "", ghost, response => TakeRecordReply(row, value, withGhost, response));
    }

    IEnumerator SubmitRecordRoutine(RecordRow row, int value, string ghostPath, byte[]? ghost, Action<NetResponse> onComplete) =>
        client.SubmitRoutine(
            row.Rpc, WireJson.Write(row.Submission(value, ghostPath, GhostCar.ExtractVisualSnapshotJson(ghost))), onComplete, Board);

    /// <summary>
    /// Acceptance moves the markers, a lasting refusal ends the attempts, and anything else leaves
    /// the best due for the next pass.
    /// </summary>
    void TakeRecordReply(RecordRow row, int value, bool withGhost, NetResponse response)
    {
        if (response.Ok)
        {
            if (row.Drift) Ok(Board, $"UPLOADED: drift score {row} = {value} ({(withGhost ? "with its ghost" : "without a ghost")}).");
            else if (SupabaseBootstrap.ReplyAccepted(response.Text)) Ok(Board, $"UPLOADED: {row} = {value}ms.");
            else Ok(Board, $"Sent {row} = {value}ms; the account already holds a faster time.");
            row.RememberVerifiedBest(response.Text);
            // Stores what was sent, even if the account holds better. Example: 61000 sent and
            // 60000 in the reply give a synced marker of 61000 and a verified one of 60000.
            Preferences.SetInt(row.SyncedMarker, value);
            Preferences.Save();
            row.MarkSent();
            boardsOutdated = true;
        }
        else if (RecordRefusal(response) is { } why)
        {
            Skip(Board, row.Rpc, $"{row} kept local: {why}");
            // Leaves before MarkSent, so the best remains published and unsent for a newer build.
            if (SupabaseBootstrap.IsClientTooOld(response)) return;
            // Gives the row a verified marker if it has none, which makes BestIsStuck true and
            // opens the way for catch-up runs.
            row.NoteRefusal();
            row.MarkSent();
        }
        else
        {
            pass.NoteResponse(response);
            dirty = true;
        }
    }

    /// <summary>Why a record will never be taken.</summary>
    static string? RecordRefusal(NetResponse response)
    {
        // Null means that the failure may pass and the record should be tried again. A stale epoch
        // also refreshes ClientUpdateGate before the reason is returned.
        if (SupabaseBootstrap.IsClientTooOld(response)) return "this build is too old to compete.";
        if (response.Mentions("unknown_stage", "implausible_time", "implausible_score")) return "the stage board refused it.";
        if (!response.Mentions("stale_epoch")) return null;
        ClientUpdateGate.Refresh();
        return "the board was reset after this run.";
    }
}
