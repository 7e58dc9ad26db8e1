/*
 * Takes a daily run from the race to its reward through an outbox on disk. The race's start and
 * finish write the item and request a sync; SyncDailyPendingRoutine then sends start, result and
 * claim in that order. The flags start_synced and submitted are saved after each success, so a
 * later pass resumes at the first step not yet taken. A refusal for good drops the item, while
 * other failures leave it for another pass.
 */
using System.Text;
using System.Text.Json.Nodes;
using Vantor.Story;

namespace Vantor.Online;

// A daily run is written down when it starts and when it ends, and leaves the outbox only when paid or refused for good.
public sealed partial class SupabaseBootstrap
{
    /// <summary>
    /// Made on first use and then kept, so its folder is that of the server chosen at that moment.
    /// </summary>
    public Outbox<DailyPending> DailyOutbox => field ??= new(Path.Combine(ServerScope.Folder, "daily_race_pending_v2.json"),
        Path.Combine(ServerScope.Folder, "DailyRacePending"), trouble => Log.Warning($"[Daily Race] Outbox {trouble}"));

    static DailyRaceContext.Attempt? RacedDailyAttempt => StoryRaceContext.Active is { IsDailyRace: true } ? DailyRaceContext.Active : null;
    static string NowText => OnlineClock.Now.UtcDateTime.ToString("o");

    public void OnDailyRaceStarted()
    {
        if (RacedDailyAttempt is not { } attempt) return;
        // Goes before the item is made, because NewDailyPending copies the run id and start time
        // from the attempt.
        DailyRaceContext.BeginRun(NowText);
        DailyOutbox.Add(NewDailyPending(attempt));
        OnlineCache.Delete(DailyStatusKey);
        RequestSync("daily run started");
    }

    public void OnDailyRaceFinished(FinishedRun run)
    {
        if (RacedDailyAttempt is not { RunId.Length: > 0 } attempt) return;
        if (run.Ghost.Length == 0)
        {
            Log.Warning("[Daily Race] The run finished without replay data; it remains queued until a valid payload exists.");
            return;
        }
        string file = attempt.RunId + ".bin";
        // The replay is staged before the item is marked as finished, so no finished item points
        // to a replay that was never written.
        if (!DailyOutbox.TryStage(file, run.Ghost, error => Log.Warning($"[Daily Race] Replay could not be staged: {error}"))) return;

        DailyPending? item = DailyOutbox.Items.Find(item => Ids.SameIgnoringCase(item.run_id, attempt.RunId));
        // The item is often gone by now: a sync during the race sends the start and removes it
        // while its finish time is 0. The new one has start_synced false, so the start is sent
        // again under the same run id.
        if (item == null) DailyOutbox.Items.Add(item = NewDailyPending(attempt));
        item.finish_time_ms = run.TimeMs;
        item.local_ghost_path = DailyOutbox.GhostPath(file);
        item.ghost_sha256 = Digest.Sha256Hex(run.Ghost);
        item.car_id = SelectionState.SelectedCar?.Id ?? "";
        item.player_level = StoryEconomy.Level;
        item.car_snapshot = run.Snapshot;
        item.performance_json = WireJson.Write(new DailyPerformanceEnvelope
        {
            track_id = attempt.TrackId,
            reverse_direction = attempt.ReverseDirection,
            app_version = Application.Version,
            ghost_bytes = run.Ghost.Length,
        });
        DailyOutbox.Save();
        OnlineCache.Delete(DailyStatusKey);
        RequestSyncNextFrame("daily run finished");
    }

    static DailyPending NewDailyPending(DailyRaceContext.Attempt attempt) => new()
    {
        account = CloudFolder.Account,
        attempt_id = attempt.AttemptId,
        run_id = attempt.RunId,
        event_id = attempt.EventId,
        client_started_at = string.IsNullOrEmpty(attempt.ClientStartedAt) ? NowText : attempt.ClientStartedAt,
    };

    /// <summary>
    /// Only these answers are final. Anything else, such as a server error, keeps the run.
    /// </summary>
    static bool DailyRunRefused(NetResponse response) =>
        !response.Ok && (response.Mentions("daily_closed", "daily_attempt_not_found", "invalid_run") || IsClientTooOld(response));

    /// <summary>Stored JSON as a member of a request; "{}" when there is none.</summary>
    static JsonNode RawJson(string? json) => WireJson.ReadOrDefault<JsonNode>(json) ?? new JsonObject();

    IEnumerator SyncDailyPendingRoutine()
    {
        foreach (DailyPending item in DailyOutbox.NewestFirst)
        {
            if (!OnlineStatus.IsOnline) yield break;
            if (CloudFolder.IsAnothers(item.account)) continue;
            if (!item.start_synced) yield return StartDailyRunRoutine(item);
            // Still false after a failed start and after a refused one, whose item has already
            // been dropped.
            if (!item.start_synced) continue;
            if (item.finish_time_ms < 1)
            {
                RemoveDailyPending(item);    // its finish writes it anew
                continue;
            }
            if (!item.submitted) yield return SubmitDailyRunRoutine(item);
            // Stays false unless the claim says otherwise. An unpaid run keeps its item, and with
            // submitted saved the next pass goes straight to the claim.
            bool settled = false;
            if (item.submitted) yield return ClaimDailyRewardsRoutine(item.attempt_id, answer => settled = answer);
            if (!settled) continue;
            RemoveDailyPending(item);
            OnlineCache.Delete(DailyStatusKey);
        }
    }

    /// <summary>
    /// NoteResponse marks the step as failed only for server-side errors, which makes SyncPass try
    /// again after a delay, 15 seconds the first time.
    /// </summary>
    IEnumerator StartDailyRunRoutine(DailyPending item) => Ask("daily_start_run",
        new { p_attempt_id = item.attempt_id, p_run_id = item.run_id, p_client_started_at = item.client_started_at }, response =>
        {
            item.start_synced = response.Ok;
            if (response.Ok) DailyOutbox.Save();
            else if (DailyRunRefused(response)) DropDailyPending(item);
            else syncPass.NoteResponse(response);
        });

    IEnumerator SubmitDailyRunRoutine(DailyPending item)
    {
        // Built only from ids, so another try for the same run and user goes to the same path.
        string path = $"{UserId}/{item.event_id}/{item.attempt_id}/{item.run_id}.bin";
        byte[]? ghost = OnlineFiles.Read(DailyOutbox.GhostPath(item.local_ghost_path),
            error => Log.Warning($"[Daily Race] Pending replay read failed: {error}"));
        // Starts as Refused so that a replay file that cannot be read counts as a refusal too.
        UploadOutcome upload = UploadOutcome.Refused;
        if (ghost != null)
        {
            string metadata =
                Convert.ToBase64String(Encoding.UTF8.GetBytes(WireJson.Write(new { daily_sha256 = Digest.Sha256Hex(ghost) })));
            yield return UploadStorageObjectRoutine(DailyGhostBucket, path, ghost, outcome => upload = outcome, ["x-metadata", metadata]);
        }
        if (upload == UploadOutcome.Failed) yield break;
        // A failed upload above costs nothing, but refusals are counted and saved across passes.
        // The one that reaches MaxRefusals falls through, and the result is submitted although the
        // replay was not taken.
        if (upload == UploadOutcome.Refused && ++item.ghost_refusals < MaxRefusals)
        {
            DailyOutbox.Save();
            yield break;
        }

        yield return SubmitRoutine("daily_submit_result", WireJson.Write(new
        {
            p_attempt_id = item.attempt_id,
            p_run_id = item.run_id,
            p_player_level = Math.Max(item.player_level, 0),
            p_client_started_at = item.client_started_at,
            p_finish_time_ms = item.finish_time_ms,
            p_ghost_path = path,
            p_ghost_sha256 = item.ghost_sha256,
            p_car_id = item.car_id,
            p_car_snapshot = string.IsNullOrWhiteSpace(item.car_snapshot) ? null : item.car_snapshot,
            p_performance_data = RawJson(item.performance_json),
        }), response => TakeDailyResult(item, response));
    }

    /// <summary>
    /// An answer that is Ok but not accepted is marked as failed by hand, since NoteResponse reacts
    /// only to server-side errors and no retry would be set.
    /// </summary>
    void TakeDailyResult(DailyPending item, NetResponse response)
    {
        if (ReplyOf<DailyResult>(response) is { accepted: true } result)
        {
            item.submitted = true;
            DailyOutbox.Save();
            OnlineCache.Delete(DailyBoardKey);
            OnlineCache.Delete(DailyStatusKey);
            DailyRaceContext.ApplyResult(result);
            BoardsChanged.Raise();
        }
        else if (DailyRunRefused(response)) DropDailyPending(item);
        else if (response.Ok) MarkSyncStepFailed();
        else syncPass.NoteResponse(response);
    }

    /// <summary>
    /// For refusals only: besides removing the item it tells DailyRaceContext, which a paid or
    /// unfinished run does not need.
    /// </summary>
    void DropDailyPending(DailyPending item)
    {
        Log.Warning($"[Daily Race] Run {item.run_id} was refused by the server and is dropped.");
        RemoveDailyPending(item);
        DailyRaceContext.RefuseRun(item.run_id);
    }

    /// <summary>
    /// The staged replay's path goes along so that the file is cleaned up with its item; trouble
    /// with that is only logged.
    /// </summary>
    void RemoveDailyPending(DailyPending item) => DailyOutbox.Remove(item, item.local_ghost_path, WarnOfGhostCleanup);

    static void WarnOfGhostCleanup(string error) => Log.Warning($"[Ranked] Pending ghost cleanup failed: {error}");
}
