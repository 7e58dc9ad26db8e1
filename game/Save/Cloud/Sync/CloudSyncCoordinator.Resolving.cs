/*
 * Turns the player's answer to PendingConflict into writes on this device and in the cloud.
 * ResolveAsync admits one run at a time, and ResolveCoreAsync reads the cloud again and compares
 * it with what the conflict offered. If the two differ, a new sync takes the place of the choice;
 * otherwise KeepLocalAsync, UseCloudAsync or RestoreAsync does the work. When one of these returns
 * Failed, PendingConflict stays, so the choice can be made again.
 */
using static Vantor.Save.SaveTelemetry;

namespace Vantor.Save;

// Carries out the player's choice. Whatever is about to be written over is kept on this device first.
public sealed partial class CloudSyncCoordinator
{
    /// <param name="cloudOption">Which of the conflict's cloud saves was picked.</param>
    public async Task<CloudResolveOutcome> ResolveAsync(CloudChoice choice, int cloudOption = 0, CancellationToken token = default)
    {
        if (PendingConflict == null) return CloudResolveOutcome.NoConflict;
        if (IsRunning) return CloudResolveOutcome.Failed;
        IsRunning = true;
        try
        {
            // Awaited inside the try, so that IsRunning stays set until the work has ended and its
            // exceptions reach the filter above. A SaveFaultInjectedException passes through to
            // the caller, but the flag is still cleared.
            return await ResolveCoreAsync(PendingConflict, choice, cloudOption, token);
        }
        catch (Exception exception) when (exception is not SaveFaultInjectedException)
        {
            SetStatus(CloudSyncStatus.Error, exception.Message);
            return CloudResolveOutcome.Failed;
        }
        finally
        {
            IsRunning = false;
        }
    }

    /// <summary>
    /// The player has begun anew although the cloud may hold progress. As both sides now count as changed, the next sync asks.
    /// </summary>
    public void AskAboutNewGame()
    {
        PendingConflict = null;
        CloudSyncState baseline = LoadBaseline(SignedInAccount);
        (baseline.lineageId, baseline.lastCloudCommitId) = (save.Head?.lineageId, "a new game");
        // A failure is only logged; the pending conflict has been dropped by then either way.
        if (!store.TrySave(baseline, out string? error)) Log.Warning("[CloudSync] The new game could not be noted: " + error);
    }

    async Task<CloudResolveOutcome> ResolveCoreAsync(CloudConflict conflict, CloudChoice choice, int cloudOption, CancellationToken token)
    {
        string account = SignedInAccount;
        if (choice == CloudChoice.NotNow) return LeaveAlone(conflict, account);

        // The player may have taken long to answer, so the choice is checked against the cloud as
        // it is now.
        CloudReadResult read = await ReadHeadAsync(token);
        if (!IsUsable(read)) return CloudResolveOutcome.Failed;
        // With an unreadable local save there is no local candidate, and null stands for that from
        // here on. In the other kinds of conflict a missing local save ends the attempt.
        bool restoring = conflict.Kind == CloudConflictKind.LocalUnreadable;
        CloudCandidate? local = restoring ? null : LocalCandidate();
        if (local == null && !restoring) return CloudResolveOutcome.Failed;

        List<CloudCandidate> options = FreshOptions(read, account, local, out bool newer);
        // One version from a newer format is enough to stop, even if others beside it can be read.
        if (newer)
        {
            SetStatus(CloudSyncStatus.UpdateRequired, NewerInCloud);
            return CloudResolveOutcome.Failed;
        }
        bool unreadable = conflict.Kind == CloudConflictKind.CloudUnreadable;
        // An unreadable cloud offered no options, so a single readable one now means that it
        // changed. Otherwise the commits must be the same set: shown A and B, B and A still match,
        // while A and C lead to a new sync.
        if (unreadable ? options.Count > 0 : !SameCommits(options, conflict.CloudOptions)) return await StartAfreshAsync(token);

        bool several = read.Status == CloudReadStatus.ProviderConflict;
        if (choice == CloudChoice.KeepThisDevice)
            return local == null ? CloudResolveOutcome.Failed : await KeepLocalAsync(conflict, local, options, read, account, token);
        // Nothing readable is left to take, as when the cloud save is unreadable or gone.
        if (options.Count == 0) return CloudResolveOutcome.Failed;
        // Out-of-range picks go to the nearest end: of two options, 5 gives the second and -1 the
        // first.
        CloudCandidate chosen = options[Math.Clamp(cloudOption, 0, options.Count - 1)];
        return local == null
            ? await RestoreAsync(chosen, options, several, account, token)
            : await UseCloudAsync(conflict, local, chosen, several, account, token);
    }

    CloudResolveOutcome LeaveAlone(CloudConflict conflict, string account)
    {
        // Only an unreadable cloud save can be put off this way. For the other kinds the answer is
        // Failed and the conflict stays pending.
        if (conflict.Kind != CloudConflictKind.CloudUnreadable) return CloudResolveOutcome.Failed;
        declinedFingerprint = account;
        PendingConflict = null;
        SetStatus(CloudSyncStatus.Paused, "unreadable cloud save left untouched");
        Emit(CloudConflictResolved, $"{conflict.Kind}:not_now");
        return CloudResolveOutcome.Resolved;
    }

    /// <summary>
    /// The order matters: repeated commits go first, then direct ancestors, then twins, and only a
    /// provider conflict with several left is narrowed against the local save. The result must hold
    /// the same commits as the conflict's CloudOptions did, or an unchanged cloud is taken for a
    /// changed one.
    /// </summary>
    static List<CloudCandidate> FreshOptions(CloudReadResult read, string account, CloudCandidate? local, out bool newer)
    {
        newer = false;
        if (read.Status == CloudReadStatus.NoSave) return [];
        List<CloudCandidate> options = DropTwins(DropSuperseded(DistinctByCommit(DecodeCloud(read, account, out newer, out _))), local);
        return read.Status == CloudReadStatus.ProviderConflict && options.Count > 1 ? ConflictChoices(options, local) : options;
    }

    /// <summary>What the player was shown is no longer so.</summary>
    async Task<CloudResolveOutcome> StartAfreshAsync(CancellationToken token)
    {
        // Cleared before the sync, so that a conflict found after it is the new one.
        PendingConflict = null;
        rerun = false;
        await SyncOnceAsync(CloudSyncTrigger.Manual, token);
        return CloudResolveOutcome.Stale;
    }

    async Task<CloudResolveOutcome> RestoreAsync(
        CloudCandidate chosen, List<CloudCandidate> options, bool several, string account, CancellationToken token)
    {
        // The other versions are backed up before anything is written, since settling leaves only
        // the chosen one in the cloud. The first backup that fails ends the attempt.
        if (!options.TrueForAll(option => option == chosen || Backup(option))) return CloudResolveOutcome.Failed;
        if (!save.TryRestoreUnreadableFrom(chosen.Bytes, out string? error))
        {
            SetStatus(CloudSyncStatus.Error, error);
            return CloudResolveOutcome.Failed;
        }
        // The local file comes first and the cloud second. If settling fails, the restored save
        // stays on this device and no baseline is recorded.
        if (several && !await SettleAsync(chosen, token)) return CloudResolveOutcome.Failed;
        PendingConflict = null;
        await RecordBaselineAsync(chosen, account);
        Emit(CloudRestoreSucceeded, "local_unreadable");
        return CloudResolveOutcome.Resolved;
    }

    async Task<CloudResolveOutcome> UseCloudAsync(
        CloudConflict conflict, CloudCandidate local, CloudCandidate chosen, bool several, string account, CancellationToken token)
    {
        // Nothing is awaited between this check and the adoption below. An await added there would
        // give play time to change the answer.
        if (!MayReplaceLocal())
        {
            SetStatus(CloudSyncStatus.ConflictPending, NotNow);
            return CloudResolveOutcome.Failed;
        }
        // With equal commit ids the device already holds the chosen save, and nothing would be
        // lost.
        if (local.CommitId != chosen.CommitId && !Backup(local)) return CloudResolveOutcome.Failed;
        if (!save.TryAdoptGeneration(chosen.Bytes, SaveReason.CloudChoice, out string? error))
        {
            SetStatus(CloudSyncStatus.Error, error);
            return CloudResolveOutcome.Failed;
        }
        if (several && !await SettleAsync(chosen, token)) return CloudResolveOutcome.Failed;
        await RecordBaselineAsync(chosen, account);
        return Resolved(conflict, CloudChoice.UseCloud);
    }

    async Task<CloudResolveOutcome> KeepLocalAsync(
        CloudConflict conflict, CloudCandidate local, List<CloudCandidate> losers, CloudReadResult read, string account,
        CancellationToken token)
    {
        // Unreadable bytes yield no candidates, so the loop over losers would miss them; they are
        // archived as raw versions instead.
        if (conflict.Kind == CloudConflictKind.CloudUnreadable && !BackupUnreadable(read)) return CloudResolveOutcome.Failed;
        if (!losers.TrueForAll(loser => loser.CommitId == local.CommitId || Backup(loser))) return CloudResolveOutcome.Failed;

        // Reset so that, after a failed upload, true can only mean that this upload met a changed
        // cloud. That case starts a new sync and ends as Stale, while other failures leave the
        // conflict pending.
        rerun = false;
        bool several = read.Status == CloudReadStatus.ProviderConflict;
        if (await UploadAsync(local, account, several, token)) return Resolved(conflict, CloudChoice.KeepThisDevice);
        return rerun ? await StartAfreshAsync(token) : CloudResolveOutcome.Failed;
    }

    /// <summary>
    /// Called last, after the upload or the adoption has recorded its baseline.
    /// </summary>
    CloudResolveOutcome Resolved(CloudConflict conflict, CloudChoice choice)
    {
        PendingConflict = null;
        Emit(CloudConflictResolved, $"{conflict.Kind}:{choice}");
        return CloudResolveOutcome.Resolved;
    }

    /// <summary>
    /// Failure sets the error status here, so callers need only stop.
    /// </summary>
    bool Backup(CloudCandidate loser)
    {
        if (save.TryWriteConflictBackup(loser.Bytes, out string? error)) return true;
        SetStatus(CloudSyncStatus.Error, "losing branch could not be backed up: " + error);
        return false;
    }

    bool BackupUnreadable(CloudReadResult read)
    {
        if (save.TryArchiveUnreadableCloud(Versions(read), out string? error)) return true;
        SetStatus(CloudSyncStatus.Error, "unreadable cloud save could not be backed up: " + error);
        return false;
    }
}
