/*
 * Moves whole saves between this device and the cloud provider, and records what both sides last
 * agreed on. UploadAsync notes the commit as pending, writes it and then records the baseline;
 * AdoptAsync goes the other way and settles a provider conflict first if there is one. Provider
 * reads and writes pass through WithTimeout, so a slow provider gives a Timeout result. The field
 * rerun tells the caller that cloud or device changed meanwhile and another pass is needed.
 */
using static Vantor.Save.SaveTelemetry;

namespace Vantor.Save;

// What goes to the cloud and what comes from it, each within the time limit.
public sealed partial class CloudSyncCoordinator
{
    static CloudWriteMetadata Metadata(CloudCandidate candidate) => new(
        candidate.CommitId, candidate.Envelope.revision, candidate.Envelope.totalPlaySeconds,
        $"Level {candidate.Summary.Level} · {candidate.Summary.CarsOwned} cars");

    Task<CloudReadResult> ReadHeadAsync(CancellationToken token) =>
        WithTimeout(Provider.ReadHeadAsync, CloudReadResult.Of(CloudReadStatus.Timeout), token);

    /// <summary>
    /// Both routes send the candidate's stored bytes; a provider conflict needs the call that also
    /// says which version stays.
    /// </summary>
    Task<CloudWriteResult> WriteAsync(CloudCandidate chosen, bool providerConflict, CancellationToken token) => WithTimeout(
        limited => providerConflict
            ? Provider.ResolveProviderConflictAsync(chosen, Metadata(chosen), limited)
            : Provider.WriteAsync(chosen.Bytes, Metadata(chosen), limited),
        CloudWriteResult.Of(CloudWriteStatus.Timeout), token);

    /// <summary>
    /// Gives tooLate when the delay ends first, which a cancelled token can cause as well as the
    /// time limit. The operation is asked to stop but not waited for, so a write reported as timed
    /// out may still reach the cloud.
    /// </summary>
    async Task<T> WithTimeout<T>(Func<CancellationToken, Task<T>> operation, T tooLate, CancellationToken token)
    {
        var limit = CancellationTokenSource.CreateLinkedTokenSource(token);
        Task<T> running = operation(limit.Token);
        if (!running.IsCompleted && await Task.WhenAny(running, Task.Delay(Timeout, token)) != running)
        {
            // Not disposed of: the abandoned operation may still look at it.
            limit.Cancel();
            return tooLate;
        }
        limit.Dispose();
        // It has finished by now; awaiting it unwraps the result or rethrows its exception.
        return await running;
    }

    /// <summary>
    /// An empty slot and a provider conflict are answers to work with, not failures. For the rest
    /// the reason is reported here, and the caller only has to stop.
    /// </summary>
    bool IsUsable(CloudReadResult read)
    {
        if (read.Status is CloudReadStatus.Ok or CloudReadStatus.NoSave or CloudReadStatus.ProviderConflict) return true;
        if (read.Status == CloudReadStatus.Error) Fail("read_error", read.Error ?? "cloud read failed");
        else Fail($"read_{read.Status}", read.Error ?? $"{read.Status}", CloudSyncStatus.Unavailable);
        return false;
    }

    async Task<bool> UploadAsync(CloudCandidate local, string account, bool providerConflict, CancellationToken token)
    {
        // A save is sent only under the account that owns it, so signing in as someone else cannot
        // carry progress across.
        if (local.OwnerAccount != account)
        {
            Fail("upload_other_account", OtherAccount);
            return false;
        }
        // Should the answer be lost, the next pass knows this commit for our own. A failed note only means that it will ask.
        CloudSyncState baseline = LoadBaseline(account);
        baseline.pendingUploadCommitId = local.CommitId;
        await StoreAsync(baseline);

        CloudWriteResult written = await WriteAsync(local, providerConflict, token);
        switch (written.Status)
        {
            case CloudWriteStatus.Ok:
                // The baseline follows the confirmed write, and its fresh state also clears the
                // pending commit noted above.
                await RecordBaselineAsync(local, account);
                return true;
            case CloudWriteStatus.Conflict:
                rerun = true;
                SetStatus(CloudSyncStatus.Syncing, "cloud changed during upload");
                return false;
            default:
                Fail($"write_{written.Status}", written.Error ?? $"{written.Status}",
                    written.Status == CloudWriteStatus.Error ? CloudSyncStatus.Error : CloudSyncStatus.Unavailable);
                return false;
        }
    }

    async Task AdoptAsync(CloudCandidate head, string account, bool providerConflict, CancellationToken token)
    {
        if (!MayReplaceLocal())
        {
            SetStatus(CloudSyncStatus.DownloadPending, NotNow);
            return;
        }
        if (providerConflict)
        {
            // Settling is awaited, and play may go on during it. The commit from before is kept so
            // that progress made meanwhile is noticed and not replaced.
            string? before = save.Head?.commitId;
            if (!await SettleAsync(head, token)) return;
            // What was done meanwhile may not have been written yet.
            save.Flush(SaveReason.Unspecified);
            // If the head went from commit A to B while waiting, the download is put off and
            // another pass is asked for. The cloud is settled by then, but no baseline is
            // recorded.
            if (save.Head?.commitId != before || !MayReplaceLocal())
            {
                rerun = true;
                SetStatus(CloudSyncStatus.DownloadPending, "local save changed while waiting");
                return;
            }
        }
        if (!save.TryAdoptGeneration(head.Bytes, SaveReason.CloudDownload, out string? error))
        {
            Fail("adopt", error);
            return;
        }
        await RecordBaselineAsync(head, account);
        Emit(CloudRestoreSucceeded, "cloud_newer");
    }

    /// <summary>
    /// When IsSafeToApply is set, its answer alone counts; InMutation is asked only without it.
    /// </summary>
    bool MayReplaceLocal() => IsSafeToApply?.Invoke() ?? !save.InMutation;

    async Task<bool> SettleAsync(CloudCandidate chosen, CancellationToken token)
    {
        CloudWriteResult settled = await WriteAsync(chosen, providerConflict: true, token);
        if (settled.Status == CloudWriteStatus.Ok) return true;
        // A changed cloud asks for another pass, and the compound assignment keeps a request that
        // was made earlier.
        rerun |= settled.Status == CloudWriteStatus.Conflict;
        SetStatus(CloudSyncStatus.Error, settled.Error ?? "provider conflict could not be resolved");
        return false;
    }

    /// <summary>
    /// Built anew from the agreed save, so nothing of the previous baseline carries over.
    /// </summary>
    Task RecordBaselineAsync(CloudCandidate agreed, string account) => RecordBaselineAsync(new CloudSyncState
    {
        provider = Provider.ProviderId,
        platformPlayerFingerprint = account,
        lineageId = agreed.LineageId,
        lastCloudCommitId = agreed.CommitId,
        lastCloudPayloadHash = agreed.Envelope.payloadSha256,
        lastProgress = agreed.Progress,
    });

    async Task RecordBaselineAsync(CloudSyncState baseline)
    {
        (baseline.lastSuccessfulSyncUtcTicks, baseline.pendingUploadCommitId) = (TimeProvider.System.GetUtcNow().Ticks, "");
        // The transfer itself has succeeded, so a baseline that cannot be stored is logged and the
        // status still becomes Synced.
        if (await StoreAsync(baseline) is { } error)
            Log.Warning($"[CloudSync] Baseline not recorded ({error}); it is re-established on the next sync.");
        SetStatus(CloudSyncStatus.Synced);
        Emit(CloudSyncSucceeded);
    }

    /// <summary>No frame waits for the disk. Answers with what went wrong.</summary>
    Task<string?> StoreAsync(CloudSyncState baseline) => Background.Run(() => store.TrySave(baseline, out string? error) ? null : error);
}
