/*
 * Works through the ranked outbox and sends each run in a fixed order: ghost upload, measuring,
 * match result, and registration if it is a rival's run. Each item keeps its own progress and
 * refusal counts, so a later pass resumes where this one stopped. Items leave the outbox when all
 * their parts are delivered, or when KeepOrGiveUpRoutine finds that the server will not take them.
 * The rankedSyncing flag allows one delivery at a time.
 */
namespace Vantor.Online;

// Delivers queued ranked runs: the ghost, its measuring, the result, and for a rival's run its registration.
public sealed partial class SupabaseBootstrap
{
    /// <summary>
    /// Limits two separate counts per item: refused ghosts, and refused results or registrations.
    /// </summary>
    const int MaxRefusals = 5;

    /// <summary>
    /// Errors that another attempt cannot cure. One of them removes the item at once, without
    /// waiting for MaxRefusals.
    /// </summary>
    static readonly string[] PermanentRankedErrors =
    [
        "ranked_match_expired", "ranked_match_forfeited", "ranked_match_not_found", "ranked_finish_time_out_of_range",
        "ranked_bot_run_outlier", "ranked_route_or_version_invalid", "ranked_ghost_owner_mismatch", "ranked_bot_recorder_required",
        "ranked_ghost_required", "ranked_ghost_rejected", "ranked_closed", ClientTooOldError,
    ];

    bool rankedSyncing;

    /// <summary>
    /// An outcome of UpdateRequired keeps the run even if its text names a permanent error, so it
    /// can be delivered after the game is updated.
    /// </summary>
    static bool IsPermanentRankedError(NetResponse response) =>
        response.Outcome != NetOutcome.UpdateRequired && response.Mentions(PermanentRankedErrors);

    /// <summary>
    /// Counts as it tests, so call it once per response. A successful but unusable reply counts
    /// like a rejection, while rate limits and connection trouble do not. Four counted refusals
    /// return false and the fifth returns true.
    /// </summary>
    static bool RefusedTooOften(RankedPending item, NetResponse response) =>
        (response.Ok || response.Outcome == NetOutcome.Rejected && !response.Mentions("rate_limited")) && ++item.refusals >= MaxRefusals;

    /// <summary>
    /// Without a stored ghost the run id is left out together with the path, and the finish time is
    /// sent alone with the car.
    /// </summary>
    static string BuildRankedResultJson(RankedPending item, string? storagePath) => WireJson.Write(new
    {
        p_match_id = item.match_id,
        p_finish_time_ms = item.finish_time_ms,
        p_player_run_id = storagePath == null ? null : item.player_run_id,
        p_ghost_path = storagePath,
        p_car_snapshot = RawJson(item.car_snapshot),
    });

    static string BuildBotRegistrationJson(RankedPending item, string? storagePath) => WireJson.Write(new
    {
        p_bot_key = item.bot_key,
        p_bot_name = item.bot_name,
        p_route_id = item.route_id,
        p_finish_time_ms = item.finish_time_ms,
        p_ghost_path = storagePath,
        p_car_snapshot = RawJson(item.car_snapshot),
        p_compatibility_version = item.compatibility_version,
    });

    IEnumerator SyncRankedPendingRoutine()
    {
        if (rankedSyncing || !OnlineStatus.IsOnline) yield break;
        rankedSyncing = true;
        try
        {
            foreach (RankedPending item in RankedOutbox.NewestFirst)
            {
                // Recordings of another compatibility version are dropped before any upload is
                // spent on them.
                if (item.IsBotCapture && item.compatibility_version != RankedCompatibilityVersion)
                {
                    RemoveRankedPending(item);
                    Log.Info("[Ranked] Removed an obsolete pre-Sprint bot capture from the local outbox.");
                }
                else if (OnlineStatus.IsOnline && !CloudFolder.IsAnothers(item.account)) yield return DeliverRankedRoutine(item);
            }
        }
        finally
        {
            // Must be reset even if a delivery throws. CreateRankedMatchRoutine waits for this
            // flag and would otherwise never go on.
            rankedSyncing = false;
        }
    }

    IEnumerator DeliverRankedRoutine(RankedPending item)
    {
        string? path = $"{UserId}/ranked/{item.player_run_id}.bin";
        byte[]? ghost = OnlineFiles.Read(RankedOutbox.GhostPath(item.local_ghost_path),
            error => Log.Warning($"[Ranked] Pending ghost read failed: {error}"));
        // A missing ghost counts as refused, not failed, so a player's result is not held back for
        // a file that cannot be read.
        UploadOutcome upload = UploadOutcome.Refused;
        if (ghost != null) yield return UploadRankedGhostRoutine(path, ghost, outcome => upload = outcome);
        if (upload != UploadOutcome.Stored)
        {
            bool wanted = ghost != null || item.IsBotCapture;
            // A failed upload is retried without limit and without counting. A refused one counts,
            // and so does a rival's run whose file is missing: the first four times the item
            // waits, the fifth time it goes on without a ghost.
            if (upload == UploadOutcome.Failed || wanted && ++item.ghost_refusals < MaxRefusals)
            {
                MarkSyncStepFailed();
                // Writes the raised ghost_refusals to disk, so the count survives a restart.
                RankedOutbox.Save();
                yield break;
            }
            path = null;
        }

        if (item.AwaitsResult) yield return SubmitRankedResultRoutine(item, path);
        // Still true if the result was not accepted, whether the item was kept or given up.
        // Registering or removing it here would then be wrong.
        if (item.AwaitsResult) yield break;
        if (item.IsBotCapture)
        {
            NetResponse response = NetResponse.None;
            yield return RpcRoutine("ranked_register_bot_run", BuildBotRegistrationJson(item, path), r => response = r);
            if (!response.Ok)
            {
                yield return KeepOrGiveUpRoutine(item, path, response, "[Ranked] Removed a bot capture the server rejected: ");
                yield break;
            }
        }
        // Reached when nothing is left to send: the result is in, or there was none, and a rival's
        // run is registered.
        RemoveRankedPending(item);
    }

    IEnumerator UploadRankedGhostRoutine(string path, byte[] ghost, Action<UploadOutcome> onComplete)
    {
        // Starts as Failed, so an upload that never reports back is tried again.
        UploadOutcome upload = UploadOutcome.Failed;
        yield return UploadGhostRoutine(path, ghost, outcome => upload = outcome);
        if (upload == UploadOutcome.Stored)
        {
            // A stored ghost is useful only once the server has measured it. A definite no makes
            // it Refused, and any other trouble Failed, which repeats both the upload and the
            // measuring.
            yield return MeasureRankedGhostRoutine(path, response =>
                upload = response.Ok ? UploadOutcome.Stored : response.IsDefinitive ? UploadOutcome.Refused : UploadOutcome.Failed);
        }
        onComplete(upload);
    }

    IEnumerator MeasureRankedGhostRoutine(string path, Action<NetResponse> onComplete) => Send(new NetRequest
    {
        Label = "measure ranked ghost",
        Path = "/functions/v1/measure-ranked-ghost",
        Json = WireJson.Write(new { path }),
    }, onComplete);

    IEnumerator SubmitRankedResultRoutine(RankedPending item, string? path)
    {
        NetResponse response = NetResponse.None;
        yield return SubmitRoutine("ranked_submit_result", BuildRankedResultJson(item, path), r => response = r);
        if (ReplyOf<RankedResult>(response) is not { accepted: true } result)
        {
            yield return KeepOrGiveUpRoutine(item, path, response, "[Ranked] Removed a result the server will never accept: ");
            yield break;
        }
        // Saved before anything else happens. If a rival's registration then fails, the next pass
        // skips the result and sends just the registration.
        item.result_submitted = true;
        RankedOutbox.Save();
        ApplyConfirmedRankedResult(result);
        RankedContext.ConfirmResult(result.confirmed_elo, result.elo_delta, result.won, result.is_qualifier);
        // A rival's run still needs its ghost.
        if (!item.IsBotCapture) yield return DeleteReleasedRankedGhostsRoutine(result.released_ghost_paths);
    }

    IEnumerator KeepOrGiveUpRoutine(RankedPending item, string? path, NetResponse response, string farewell)
    {
        // The order matters: a permanent error gives up without touching the count, and any other
        // response is counted by RefusedTooOften.
        if (!IsPermanentRankedError(response) && !RefusedTooOften(item, response))
        {
            // A rejection that is merely counted, or a lost connection, does not mark the whole
            // sync step as failed.
            if (response.Ok || response.IsServerSide) MarkSyncStepFailed();
            RankedOutbox.Save();
            yield break;
        }
        // The uploaded ghost has no result or registration to belong to, so it is deleted before
        // the item that knows its path is removed.
        if (path != null) yield return DeleteGhostObjectsRoutine([path], null);
        RemoveRankedPending(item);
        RankedContext.DropResult(item.match_id);
        Log.Warning(farewell + response.Text);
    }

    IEnumerator DeleteReleasedRankedGhostsRoutine(string[]? released)
    {
        // Keeps to paths in the player's own folder. The slash is part of the test, so user "12"
        // does not match "123/ranked/a.bin".
        string[] own = Array.FindAll(released ?? [], path => path != null && path.StartsWith(UserId + "/", StringComparison.Ordinal));
        bool deleted = true;
        if (own.Length > 0) yield return DeleteGhostObjectsRoutine(own, ok => deleted = ok);
        if (!deleted) Log.Warning($"[Ranked] {own.Length} trimmed ghost(s) could not be deleted from Storage.");
    }

    void RemoveRankedPending(RankedPending item) => RankedOutbox.Remove(item, item.local_ghost_path, WarnOfGhostCleanup);
}
