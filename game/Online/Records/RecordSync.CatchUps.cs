/*
 * Lets a run that is slower than the local best reach the board when that best itself cannot.
 * OnRunFinished picks the board and value, and StageCatchUpRoutine stores the ghost and a queue
 * entry, then marks the sync dirty and requests a pass. DrainCatchUpsRoutine, which the drift step
 * starts last, sends the ghost and then the record. An entry leaves the queue once it is accepted,
 * refused, outdated, displaced or has failed too often.
 */
using Vantor.Race;
using Vantor.UI.Online;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

/// <summary>A run slower than the local best that still beats what the server holds. Field names are those in the file.</summary>
public sealed class PendingCatchUp
{
    /// <summary>
    /// Entries that CloudFolder.IsAnothers assigns to another account are passed over when sending,
    /// not dropped.
    /// </summary>
    public string? account;
    public string user_id = "", track_id = "", car_id = "";
    public bool drift;
    public int value;
    public string ghost_file = "";
    /// <summary>
    /// Counts failed sends while online; CountCatchUpFailure saves the queue after raising it.
    /// </summary>
    public int attempts;

    public RecordRow Row => new(track_id, car_id, drift);
}

// Publishing only ever sends the local best. When the server has refused that, or when only another computer has its ghost, such runs bring
// the board up to date.
public sealed partial class RecordSync
{
    /// <summary>
    /// At 16 entries the one at index 0 is dropped before a new one is added. Failures 1 to 4 keep
    /// an entry, the fifth drops it.
    /// </summary>
    const int MaxPendingCatchUps = 16, MaxCatchUpAttempts = 5;

    public static string CatchUpDirectory => Path.Combine(ServerScope.Folder, "RecordsCatchUp");

    /// <summary>
    /// Built on first use and then kept, so its paths are those that ServerScope gave at that
    /// moment.
    /// </summary>
    public Outbox<PendingCatchUp> CatchUpQueue =>
        field ??= new(Path.Combine(CatchUpDirectory, "queue.json"), CatchUpDirectory, trouble => Warn(Board, $"Catch-up queue {trouble}"));

    /// <summary>
    /// A drift run without a scorer gets the value 0, which StageCatchUpRoutine turns away. The
    /// check for a positive, finite time applies to timed runs alone.
    /// </summary>
    public void OnRunFinished(FinishedRun run)
    {
        if (RaceEndReport.Skipped || client.UserId.Length == 0 || !RecordsRaceContext.Active) return;
        if (SelectionState.SelectedCar is not { } car) return;
        var row = new RecordRow(RecordKey.Current(), car.Id, DriftCompetitionDirector.IsDriftCompetition);
        int value = row.Drift ? DriftCompetitionDirector.Instance?.Scorer?.RunScore ?? 0 : run.TimeMs;
        if (row.Drift || (run.Seconds > 0 && float.IsFinite(run.Seconds))) client.StartRoutine(StageCatchUpRoutine(row, value, run));
    }

    public IEnumerator StageCatchUpRoutine(RecordRow row, int value, FinishedRun run)
    {
        // By the next frame the run has been stored, if it is a new best.
        yield return null;
        // Example: the best of 58000 ms was refused and the verified value is 62000. A run of
        // 61000 is no local best, beats 62000, and the verified marker makes BestIsStuck true, so
        // it goes on.
        if (value < 1 || IsLocalBest(row, value) || !row.BeatsVerifiedBest(value) || !row.BestIsStuck) yield break;
        if (!StageRecordPublish.HasPublished(row.Key, row.CarId, row.Kind) || run.Ghost.Length == 0) yield break;
        // One board and car needs one waiting run, so a queued one stays unless this run is
        // better.
        PendingCatchUp? queued = CatchUpQueue.Items.Find(item => item.Row == row && !CloudFolder.IsAnothers(item.account));
        if (queued != null && !row.IsBetter(value, queued.value)) yield break;

        string file = $"{SupabaseBootstrap.Sanitize(row.SyncKey)}__{value}.bin";
        // The ghost is stored before the entry that names it, and before the older entry goes. If
        // storing fails, the older run is still queued.
        if (!CatchUpQueue.TryStage(file, run.Ghost, error => Warn(Board, $"Catch-up run {row} = {value} not staged: {error}"))) yield break;
        if (queued != null) DropCatchUp(queued);
        while (CatchUpQueue.Items.Count >= MaxPendingCatchUps) DropCatchUp(CatchUpQueue.Items[0]);
        CatchUpQueue.Add(new()
        {
            account = CloudFolder.Account,
            user_id = client.UserId,
            track_id = row.Key,
            car_id = row.CarId,
            drift = row.Drift,
            value = value,
            ghost_file = file,
        });
        MarkDirty();
        client.RequestSync($"verified best catch-up staged for {row}");
    }

    /// <summary>
    /// A tie counts as the local best: with a best of 58000 ms, a run of 58000 is not staged.
    /// Without a stored time the answer is false.
    /// </summary>
    static bool IsLocalBest(RecordRow row, int value) => row.Drift
        ? value >= DriftRecords.BestScore(row.Key, row.CarId)
        : LocalRecords.HasBestTime(row.Key, row.CarId) && value <= StageRecordPublish.TimeMs(LocalRecords.BestTime(row.Key, row.CarId));

    IEnumerator DrainCatchUpsRoutine()
    {
        // Works on a copy, because sending and dropping change the list during the loop.
        foreach (PendingCatchUp item in CatchUpQueue.Items.ToArray())
        {
            if (MustStop()) yield break;
            // An entry may have left the queue while an earlier one was being sent.
            if (!CatchUpQueue.Items.Contains(item) || CloudFolder.IsAnothers(item.account)) continue;
            // Asked again here because markers may have moved since staging, for instance through
            // the bests sent just before. An entry of another user, or one whose ghost cannot be
            // read, is dropped as well.
            bool wanted = item.user_id == client.UserId && item.Row.BeatsVerifiedBest(item.value);
            if (wanted && ReadFileOrNull(CatchUpQueue.GhostPath(item.ghost_file)) is { } ghost)
                yield return SendCatchUpRoutine(item, ghost);
            else DropCatchUp(item);
        }
    }

    IEnumerator SendCatchUpRoutine(PendingCatchUp item, byte[] ghost)
    {
        RecordRow row = item.Row;
        string path = row.GhostPath(client.UserId, item.value);
        // Starts as Failed, so the record is sent only after the upload has reported Stored.
        UploadOutcome upload = UploadOutcome.Failed;
        yield return client.UploadGhostRoutine(path, ghost, outcome => upload = outcome);
        NetResponse response = NetResponse.None;
        if (upload == UploadOutcome.Stored) yield return SubmitRecordRoutine(row, item.value, path, ghost, r => response = r);

        if (response.Ok)
        {
            // Moves the verified marker alone; the synced marker still describes the local best.
            row.RememberVerifiedBest(response.Text);
            Preferences.Save();
            DropCatchUp(item);
            Ok(Board, $"Sent {row} = {item.value} to catch up the verified best.");
            client.InvalidateLeaderboardCache("verified best catch-up submitted");
        }
        else if (RecordRefusal(response) is { } why)
        {
            Skip(Board, row.Rpc, $"{row} catch-up dropped: {why}");
            DropCatchUp(item);
        }
        else if (!MustStop())
        {
            // Without a stored ghost no record was sent, so there is no reply for the pass to
            // note. Going offline does not reach this branch and costs no attempt.
            if (upload == UploadOutcome.Stored) pass.NoteResponse(response);
            CountCatchUpFailure(item);
        }
    }

    static byte[]? ReadFileOrNull(string? path) => OnlineFiles.Read(path, error => Warn(Board, $"Could not read '{path}': {error}"));

    void CountCatchUpFailure(PendingCatchUp item)
    {
        if (!CatchUpQueue.Items.Contains(item)) return;
        if (++item.attempts < MaxCatchUpAttempts)
        {
            CatchUpQueue.Save();
            MarkDirty();
            return;
        }
        Warn(Board, $"Catch-up {item.Row} = {item.value} dropped after {item.attempts} failed tries.");
        DropCatchUp(item);
    }

    void DropCatchUp(PendingCatchUp item) =>
        CatchUpQueue.Remove(item, item.ghost_file, error => Warn(Board, $"Catch-up ghost cleanup failed: {error}"));

    /// <summary>
    /// The flags choose by kind: with time true and drift false, the stage's queued drift runs
    /// stay.
    /// </summary>
    void DropCatchUpsForStage(string stageKey, bool time, bool drift) =>
        CatchUpQueue.Items.FindAll(item => item.track_id == stageKey && (item.drift ? drift : time)).ForEach(DropCatchUp);
}
