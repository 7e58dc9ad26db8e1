/*
 * Turns the tree in Root into numbered generations on disk. MarkChanged commits at once or leaves
 * the change pending for the end of the frame; Commit and Flush lead to CommitAll, which runs
 * CommitOnce. There TryDraft mends and validates Root and makes the envelope, Write encodes and
 * stores it, and Conclude moves Head and committedBytes on and tells the listeners. Writing behind
 * takes the same three steps with Write on another thread, so FinishWriting has to come before a
 * new commit, or that one would build on an outdated Head.
 */
using System.Diagnostics;
using static Vantor.Save.SaveTelemetry;

namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    public const int FailingNoticeThreshold = 3;

    internal static readonly string BuildId = typeof(SaveCoordinator).Module.ModuleVersionId.ToString("N");
    static readonly string AppVersion = typeof(SaveCoordinator).Assembly.GetName().Version!.ToString(3);

    /// <summary>
    /// Both flags are static and not cleared here, so opening another save does not bring the
    /// message or the notice back.
    /// </summary>
    static bool repeatRejectLogged;
    static bool savingFailingRaised;

    /// <summary>
    /// The encoded generation that Head describes. RejectToCommitted rebuilds the tree from it, so
    /// the two have to change together.
    /// </summary>
    byte[]? committedBytes;
    bool committing;
    SaveReason pendingReason;

    public bool IsDirty { get; private set; }
    public bool CommitPending { get; private set; }

    /// <summary>Changes made outside transactions wait for <see cref="CommitCoalesced"/>, so a frame writes once.</summary>
    public bool CoalesceUntilEndOfFrame { get; set; }

    /// <summary>
    /// Runs from the start of TryDraft to the end of the write, so validation counts, and so does
    /// the wait for a background thread.
    /// </summary>
    public double LastCommitMilliseconds { get; private set; }
    public int LastCommitBytes { get; private set; }
    public int CommitCount { get; private set; }
    public int FailedCommitCount { get; private set; }
    public int ConsecutiveFailedCommits { get; private set; }
    public int ConsecutiveRejectedCommits { get; private set; }

    bool IsBusy => InMutation || committing;

    /// <summary>What became of a commit. A rejected state is gone, and the last saved one is back in memory.</summary>
    enum CommitResult { Written, WrittenThenFailed, Failed, Rejected }

    /// <summary>A generation that has yet to be written.</summary>
    readonly record struct Draft(SaveReason Reason, PlayerSaveEnvelope Envelope, long Started);

    /// <param name="Fault">Why it is not on the disk.</param>
    readonly record struct Written(byte[] Bytes, Exception? Fault, double Milliseconds);

    public static void RequestCommit(SaveReason reason) => Current.MarkChanged(reason);

    public void MarkChanged(SaveReason reason)
    {
        // Comes before the busy check: a change made in a transaction or by a listener during a
        // commit is only marked here, and whoever is running picks it up from IsDirty.
        SetDirty();
        if (IsBusy) return;
        if (!CoalesceUntilEndOfFrame)
        {
            Commit(reason);
            return;
        }
        MarkPending(reason);
    }

    /// <summary>Writes pending changes now. An open scope writes them itself when it ends.</summary>
    public bool Flush(SaveReason reason)
    {
        FinishWriting();
        CommitPending = false;
        // True also when there is nothing to write or a transaction is open, so true does not mean
        // that a generation was written.
        return !IsDirty || InMutation || Commit(reason);
    }

    /// <summary>A copy of the newest generation's file, pending changes included.</summary>
    public byte[]? ExportCommitted()
    {
        // An open transaction is not flushed, so its changes are not in the copy.
        if (!InMutation) Flush(SaveReason.Unspecified);
        return committedBytes?.ToArray();
    }

    public bool Commit(SaveReason reason) => CommitAll(reason) == CommitResult.Written;

    CommitResult CommitAll(SaveReason reason)
    {
        // Comes first because it can move Head and change IsDirty, both of which the rest relies
        // on.
        FinishWriting();
        if (WritesBlocked || committing)
        {
            // Keeps the changes marked, so that a later commit still writes them.
            IsDirty = true;
            return CommitResult.Failed;
        }
        committing = true;
        try
        {
            CommitResult result = CommitOnce(reason);
            // One more pass takes up what a listener changed. If that pass is rejected the answer
            // is still Written, since the first generation is on the disk and back in memory; if
            // its write fails, WrittenThenFailed tells ReplaceRoot that the replacement did reach
            // the disk.
            if (result != CommitResult.Written || !IsDirty || InMutation) return result;

            // A listener of Committed has changed the tree again.
            return CommitOnce(reason) == CommitResult.Failed ? CommitResult.WrittenThenFailed : CommitResult.Written;
        }
        finally
        {
            committing = false;
        }
    }

    void MarkPending(SaveReason reason)
    {
        // The first reason of a batch stays: Profile followed by Recovery is written as Profile.
        if (!CommitPending) pendingReason = reason;
        CommitPending = true;
    }

    void SetDirty()
    {
        IsDirty = true;
        ChangeSerial++;
    }

    CommitResult CommitOnce(SaveReason reason)
    {
        // Rejected means that the last saved tree is back. Failed means that there was none to go
        // back to, and the invalid tree stays in memory, still dirty.
        if (!TryDraft(reason, out Draft draft)) return RejectToCommitted() ? CommitResult.Rejected : CommitResult.Failed;
        // Encodes straight from Root, which works because the caller waits. StartWriting copies
        // the payload first, as frames go on changing the tree meanwhile.
        Written written = Write(draft, () => SaveSerializer.Encode(Root, draft.Envelope));
        return Conclude(draft, written, changedSince: false) ? CommitResult.Written : CommitResult.Failed;
    }

    bool TryDraft(SaveReason reason, out Draft draft)
    {
        long started = Stopwatch.GetTimestamp();
        // Normalising and repairing come before NextEnvelope, which copies the play time out of
        // the tree.
        Root.Normalize();
        BoosterClock.PrepareSave(Root.story.boosters);
        bool isValid = PassesValidation(reason);
        draft = isValid ? new Draft(reason, NextEnvelope(), started) : default;
        return isValid;
    }

    /// <summary>On any thread.</summary>
    Written Write(Draft draft, Func<byte[]> encode)
    {
        // A failure is returned as a value, so that Conclude counts and reports it on the thread
        // that waits for the result. SaveFaultInjectedException is let through.
        try
        {
            byte[] bytes = encode();
            WriteGeneration(bytes, draft.Envelope);
            return new Written(bytes, null, Stopwatch.GetElapsedTime(draft.Started).TotalMilliseconds);
        }
        catch (Exception exception) when (exception is not SaveFaultInjectedException)
        {
            return new Written([], exception, 0);
        }
    }

    /// <param name="changedSince">The tree has changes that this generation does not hold.</param>
    bool Conclude(Draft draft, Written written, bool changedSince)
    {
        if (written.Fault != null)
        {
            ReportWriteFailure(draft.Reason, written.Fault);
            return false;
        }
        // Has to come before RaiseCommitted: a listener that changes the tree sets IsDirty again,
        // and setting it here afterwards would lose that change.
        SetHead(draft.Envelope, written.Bytes, changedSince);
        mainVerified = true;
        ConsecutiveFailedCommits = ConsecutiveRejectedCommits = 0;
        LastCommitBytes = written.Bytes.Length;
        LastCommitMilliseconds = written.Milliseconds;
        ReportCommit(draft);
        RaiseCommitted(new SaveCommitInfo(draft.Reason, draft.Envelope, LastCommitMilliseconds));
        return true;
    }

    void SetHead(PlayerSaveEnvelope? envelope, byte[]? bytes, bool isDirty = false) =>
        (Head, committedBytes, IsDirty) = (envelope, bytes, isDirty);

    /// <summary>
    /// Without a Head this starts a new lineage at revision 1 with an empty parent. After revision
    /// 7 it gives revision 8 in the same lineage, with the commit id of 7 as its parent.
    /// </summary>
    PlayerSaveEnvelope NextEnvelope() => new()
    {
        lineageId = string.IsNullOrEmpty(Head?.lineageId) ? NewId() : Head.lineageId,
        commitId = NewId(),
        parentCommitId = Head?.commitId ?? "",
        revision = (Head?.revision ?? 0) + 1,
        ownerAccount = Owner,
        writerInstallationId = installationId,
        appVersion = AppVersion,
        buildId = BuildId,
        totalPlaySeconds = Root.profile.totalPlaySeconds,
        writtenUtcTicks = TimeProvider.System.GetUtcNow().Ticks,
    };

    bool PassesValidation(SaveReason reason)
    {
        // Repairs are made in Root itself, so the mended values are what gets written and what the
        // game goes on with.
        var result = SaveValidator.ValidateWithRepairs(Root, out int returned, out int repaired, out string? brokenRules);
        if (returned > 0)
            Log.Warning($"[Save] Returned {returned} part(s) fitted to a car that no longer exists to the crate ({reason}).");
        if (repaired > 0) Log.Warning($"[Save] Repaired {repaired} invalid value(s) before committing ({reason}): {brokenRules}");
        if (result.IsValid) return true;

        ConsecutiveRejectedCommits++;
        FailedCommitCount++;
        IsDirty = true;
        LogRejection(reason, result.Summary);
        Emit(CommitFailed, F("reason", reason), F("error", "invalid_state"));
        return false;
    }

    void LogRejection(SaveReason reason, string summary)
    {
        // Relies on the count being raised first. The first reject in a row is logged, the second
        // is logged with the notice that later ones are not, and the third is silent. A successful
        // commit sets the count back to 0, so the next first reject is logged again.
        if (ConsecutiveRejectedCommits == 1) Log.Error($"[Save] Refusing to commit an invalid state ({reason}): {summary}");
        if (ConsecutiveRejectedCommits == 1 || repeatRejectLogged) return;
        repeatRejectLogged = true;
        Log.Error($"[Save] Invalid state rejected {ConsecutiveRejectedCommits} times in a row ({reason}); "
            + $"later rejects this session are not logged: {summary}");
    }

    bool RejectToCommitted()
    {
        var committed = SaveSerializer.Decode(committedBytes, deserialize: false);
        if (!committed.Ok) return false;
        // Root becomes another object here, so whoever kept a reference into the old tree has to
        // let go of it on RaiseReplaced.
        Root = SaveSerializer.Deserialize(committed.Payload);
        IsDirty = false;
        if (ConsecutiveRejectedCommits == 1)
            Log.Warning("[Save] The invalid change was rejected; the last saved progress is back in memory.");
        RaiseReplaced();
        return true;
    }

    void ReportWriteFailure(SaveReason reason, Exception exception)
    {
        FailedCommitCount++;
        ConsecutiveFailedCommits++;
        IsDirty = true;
        SaveFiles.DeleteLeftover(CandidatePath);
        Log.Error($"[Save] Commit failed ({reason}); the last saved generation is untouched: {exception.Message}");
        Emit(CommitFailed, F("reason", reason), F("error", exception.GetType().Name));

        // With a threshold of 3, failures 1 and 2 return here and the third raises the notice. A
        // save that is not the current one does not use up the notice.
        if (ConsecutiveFailedCommits < FailingNoticeThreshold || this != current || savingFailingRaised) return;
        savingFailingRaised = true;
        SavingFailing.Raise();
    }

    void ReportCommit(Draft draft)
    {
        const int Budget = SaveSchema.WarnCompressedBytes;
        if (LastCommitBytes > Budget)
            Log.Warning($"[Save] Compressed save is {LastCommitBytes:N0} bytes: above the {Budget:N0} warning budget.");
        if (VerboseLogging)
        {
            Log.Info($"[Save] r{draft.Envelope.revision} {draft.Reason}: {LastCommitBytes:N0} B "
                + $"({draft.Envelope.uncompressedPayloadBytes:N0} raw) in {LastCommitMilliseconds:0.0} ms.");
        }
        Emit(LocalCommit, F("reason", draft.Reason), F("payload_bytes", LastCommitBytes), F("duration_ms", (long)LastCommitMilliseconds));
    }

    void RaiseCommitted(SaveCommitInfo commit)
    {
        CommitCount++;
        Committed.Raise(commit);
    }
}
