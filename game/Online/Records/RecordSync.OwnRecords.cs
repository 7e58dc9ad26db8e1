/*
 * Keeps the player's own records in step with the server. FetchMyBestRecords serves a short
 * summary through OnlineCache, ApplyRecordTruth rewrites the synced markers from the server's
 * rows, and ResetMyRecords deletes rows and ghosts there. The synced markers link this to
 * uploading: UploadBestRoutine compares a best with its marker, so a deleted marker lets a
 * published best be sent again.
 */
using Vantor.Replay;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The player's own records as the server holds them: the hub's summary, the upload markers' truth, and taking them down.
public sealed partial class RecordSync
{
    const string BestRecordsKey = "records.best";
    const int BestRecordsShown = 3;
    /// <summary>
    /// A cached summary younger than five minutes is served without a call unless it has been
    /// marked dirty.
    /// </summary>
    const long BestRecordsFreshSeconds = 300;
    const string ReconciledKey = "records.reconciled";
    const long ReconcileSeconds = 86400;

    bool bestRecordsDirty;

    sealed record BestRecordList(BestRecord[] items);

    /// <summary>
    /// Due once a day has passed since ApplyRecordTruth last stamped the key.
    /// </summary>
    public static bool IsReconcileDue => OnlineCache.AgeOf(ReconciledKey) >= ReconcileSeconds;

    public void MarkBestRecordsDirty() => bestRecordsDirty = true;

    /// <summary>
    /// The callback may get null, when there is neither a usable reply nor a cached list.
    /// </summary>
    public void FetchMyBestRecords(Action<BestRecord[]?> onComplete)
    {
        BestRecord[]? cached = OnlineCache.Read<BestRecordList>(BestRecordsKey, out long age)?.items;
        bool fresh = cached != null && age < BestRecordsFreshSeconds && !bestRecordsDirty;
        if (fresh || !OnlineStatus.MayRead(OnlineFeature.Records) || !client.SessionEstablished)
        {
            // The dirty flag is left as it was, so a change noted while reading was not possible
            // still forces a call later.
            onComplete?.Invoke(cached);
            return;
        }
        // Cleared before the call, so that a mark set while the reply is on its way survives. A
        // failed reply sets it again.
        bestRecordsDirty = false;
        client.Call("get_my_best_records", new { p_limit = BestRecordsShown }, response =>
        {
            var items = SupabaseBootstrap.ReplyOf<BestRecord[]>(response, Board, "get_my_best_records");
            bestRecordsDirty |= items == null;
            if (items != null) OnlineCache.Write(BestRecordsKey, new BestRecordList(items));
            onComplete?.Invoke(items ?? cached);
        }, Board);
    }

    public IEnumerator VerifyRecordsRoutine()
    {
        // The pass is requested after the refresh has ended, so it compares with the markers as
        // the refresh left them.
        yield return client.RefreshAccountSnapshotRoutine(force: true, forceRecords: true);
        MarkDirty();
        client.RequestSync("lb_verify");
    }

    /// <summary>Takes the player's records of one key, or without one of all, off the server.</summary>
    public void ResetMyRecords(string? trackKey, bool wipeLocalBests, Action<bool>? onComplete)
    {
        if (OnlineStatus.IsOnline)
        {
            // A blank key becomes null, and null stands for all tracks in the steps that follow.
            string? key = string.IsNullOrWhiteSpace(trackKey) ? null : trackKey.Trim();
            client.StartRoutine(ResetMyRecordsRoutine(key, wipeLocalBests, onComplete));
            return;
        }
        Warn(Board, $"Records reset needs the server (state {OnlineStatus.State}); nothing was deleted.");
        onComplete?.Invoke(false);
    }

    /// <summary>Returns how many there were. Without markers every published best is sent again.</summary>
    public static int ClearSyncMarkers(string? trackKey)
    {
        // Deletes the synced markers and leaves the verified ones, so BeatsVerifiedBest keeps its
        // value where one is stored.
        List<string> markers = [.. StoredMarkers().Where(row => trackKey == null || row.Key == trackKey).Select(row => row.SyncedMarker)];
        markers.ForEach(Preferences.Delete);
        return markers.Count;
    }

    /// <summary>
    /// Found by trying the registry's keys and cars for both kinds. A marker for a car that is no
    /// longer registered is therefore not seen.
    /// </summary>
    static IEnumerable<RecordRow> StoredMarkers() =>
        RecordRow.All(drift: false).Concat(RecordRow.All(drift: true)).Where(row => Preferences.Has(row.SyncedMarker));

    /// <summary>
    /// Overwrites the synced markers with the server's values. Times must be above zero to count,
    /// while a drift score is taken as it is; if a board and car occur twice, the later row wins.
    /// </summary>
    public void ApplyRecordTruth(MyTimeRow[] times, MyDriftScoreRow[] scores)
    {
        var truth = new Dictionary<RecordRow, int>();
        foreach (MyTimeRow row in times)
        {
            if (row is { time_ms: > 0, track_id: { Length: > 0 } key, car_id: { Length: > 0 } car })
                truth[new(key, car, Drift: false)] = row.time_ms;
        }
        foreach (MyDriftScoreRow row in scores)
        {
            if (row is { track_id: { Length: > 0 } key, car_id: { Length: > 0 } car }) truth[new(key, car, Drift: true)] = row.score;
        }

        // A marker that the server has no row for would hold back a best it lacks. Without the
        // marker, BeatsSynced compares with 0 for drift or int.MaxValue for time.
        List<RecordRow> phantoms = [.. StoredMarkers().Where(row => !truth.ContainsKey(row))];
        phantoms.ForEach(row => Preferences.Delete(row.SyncedMarker));
        int corrected = 0, seeded = 0;
        foreach ((RecordRow row, int value) in truth)
        {
            // Example: a marker of 61000 against a row of 60500 counts as corrected, and a row
            // without a marker as seeded.
            if (!Preferences.Has(row.SyncedMarker)) seeded++;
            else if (Preferences.GetInt(row.SyncedMarker) != value) corrected++;
            Preferences.SetInt(row.SyncedMarker, value);
        }
        Preferences.Save();
        OnlineCache.Stamp(ReconciledKey);
        // Only a dropped marker calls for another look at the bests; corrected and seeded ones do
        // not set the flag.
        if (phantoms.Count > 0) MarkDirty();
        Ok(Sync, $"Upload markers reconciled: {phantoms.Count} phantom dropped, {corrected} corrected, {seeded} seeded.");
    }

    IEnumerator ResetMyRecordsRoutine(string? trackKey, bool wipeLocalBests, Action<bool>? onComplete)
    {
        // Null means that the step failed, 0 that it worked and found nothing. The three steps run
        // regardless of each other, and onComplete gets true only if none is null.
        int? times = null, scores = null, ghosts = null;
        yield return DeleteMyEntriesRoutine("delete_my_times", trackKey, count => times = count);
        yield return DeleteMyEntriesRoutine("delete_my_drift_scores", trackKey, count => scores = count);
        yield return DeleteMyGhostObjectsRoutine(trackKey, count => ghosts = count);

        int markers = ClearSyncMarkers(trackKey);
        if (wipeLocalBests) ClearLocalBests(trackKey);
        Preferences.Save();
        client.InvalidateLeaderboardCache("records reset");
        Ok(Board, $"Records reset ({trackKey ?? "ALL TRACKS"}): {times ?? 0} time row(s), {scores ?? 0} drift row(s), "
            + $"{ghosts ?? 0} ghost object(s), {markers} sync marker(s){(wipeLocalBests ? ", local bests wiped" : "")}.");
        bool whole = times != null && scores != null && ghosts != null;
        if (!whole) Warn(Board, "Part of the reset failed; re-running it is safe and retries the rest.");
        onComplete?.Invoke(whole);
    }

    /// <summary>
    /// The count is reported only for a successful reply; if its text cannot be read as a number,
    /// it is 0.
    /// </summary>
    IEnumerator DeleteMyEntriesRoutine(string rpc, string? trackKey, Action<int> onDeleted) =>
        client.Ask(rpc, new { p_track_id = trackKey }, response =>
        {
            if (response.Ok) onDeleted(WireJson.ReadOrDefault<int>(response.Text));
        }, Board);

    IEnumerator DeleteMyGhostObjectsRoutine(string? trackKey, Action<int> onDeleted)
    {
        List<string> names = [];
        bool ok = false;
        yield return client.ListMyGhostObjectsRoutine(listed => ok = listed, names);
        // Uses the sanitized key and the "__" that GhostPath puts after it, since the object names
        // hold no raw key.
        if (trackKey != null) names.RemoveAll(name => !SupabaseBootstrap.BelongsToTrack(name, SupabaseBootstrap.Sanitize(trackKey) + "__"));
        string[] paths = [.. names.Select(name => $"{client.UserId}/{name}")];
        if (ok && paths.Length > 0) yield return client.DeleteGhostObjectsRoutine(paths, done => ok = done);
        // An empty list that was fetched successfully reports 0 without a delete call. A failed
        // listing or deletion reports nothing, which the caller sees as null.
        if (ok) onDeleted(names.Count);
    }

    static void ClearLocalBests(string? trackKey)
    {
        foreach (string key in RecordRow.RecordKeyVariants.Where(key => trackKey == null || key == trackKey))
            GhostRecorder.ResetBestRun(key);
    }
}
