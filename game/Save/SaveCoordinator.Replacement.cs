/*
 * Swaps the whole save for another one: a generation taken as it is, a tree committed as the next
 * revision, or a fresh start. CanReplace or ReplaceRoot's own check refuses while a transaction or
 * commit is running, and a blocked folder is opened up only by the two methods for the
 * unrecoverable state, which archive its files first. After a successful swap RaiseReplaced tells
 * holders of the old tree.
 */
namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    const string TransactionOpen = "a transaction is open";

    /// <summary>Installs a generation made elsewhere as it is, envelope and all.</summary>
    public bool TryAdoptGeneration(byte[] generation, SaveReason reason, out string? error)
    {
        if (!CanReplace(out error)) return false;
        // Local changes become a generation of their own first, so adopting does not drop them
        // unsaved.
        if (!Flush(reason)) return Refusal.Of("local changes could not be committed first", out error);
        var decoded = SaveSerializer.Decode(generation);
        if (!decoded.Ok) return Refusal.Of(decoded.Failure, out error);

        try
        {
            // Written before memory changes, so on failure Root and Head still show the save from
            // before.
            WriteGeneration(generation, decoded.Envelope);
        }
        catch (Exception exception) when (exception is not SaveFaultInjectedException)
        {
            SaveFiles.DeleteLeftover(CandidatePath);
            return Refusal.Of(exception.Message, out error);
        }
        Adopt(decoded, generation);
        mainVerified = true;
        Log.Info($"[Save] Adopted generation r{decoded.Envelope.revision} ({reason}).");
        RaiseCommitted(new SaveCommitInfo(reason, decoded.Envelope, 0));
        RaiseReplaced();
        return true;
    }

    /// <summary>Installs another generation's tree as the next revision of this save.</summary>
    public bool TryImport(byte[] generation, out string? error)
    {
        if (!CanReplace(out error)) return false;
        var decoded = SaveSerializer.Decode(generation);
        if (!decoded.Ok) return Refusal.Of(decoded.Failure, out error);
        // Only the tree is taken: at local r7 an imported r40 becomes r8 of the local lineage.
        return ReplaceRoot(decoded.Data, SaveReason.DeveloperImport, newLineage: false, out error);
    }

    public bool ResetToFresh(out string? error) => ReplaceRoot(new PlayerSaveData(), SaveReason.Reset, newLineage: true, out error);

    public bool ReplaceRoot(PlayerSaveData replacement, SaveReason reason, bool newLineage, out string? error)
    {
        // A scope that rolled back afterwards would leave the old tree in memory and the new one on disk.
        if (IsBusy) return Refusal.Of(TransactionOpen, out error);
        FinishWriting();
        replacement.Normalize();
        // Checked before Root is touched, so an invalid replacement needs no rollback.
        var validation = SaveValidator.Validate(replacement);
        if (!validation.IsValid) return Refusal.Of(validation.Summary, out error);

        var (oldRoot, oldHead) = (Root, Head);
        Root = replacement;
        if (newLineage && Head != null)
        {
            // A clone, because oldHead has to keep its lineage and revision for the rollback
            // below. Revision 0 makes the commit write revision 1.
            Head = Head.Clone();
            Head.lineageId = NewId();
            Head.revision = 0;
        }
        // WrittenThenFailed is not a failure here: the replacement is on the disk, and going back
        // to the old tree would part memory from it.
        if (CommitAll(reason) is CommitResult.Failed or CommitResult.Rejected)
        {
            (Root, Head) = (oldRoot, oldHead);
            return Refusal.Of("commit failed", out error);
        }
        RaiseReplaced();
        error = null;
        return true;
    }

    public bool TryRestoreUnreadableFrom(byte[] generation, out string? error)
    {
        if (LoadStatus != SaveLoadStatus.Unrecoverable) return Refusal.Of("the local save is not in the unrecoverable state", out error);
        var decoded = SaveSerializer.Decode(generation);
        if (!decoded.Ok) return Refusal.Of(decoded.Failure, out error);
        if (!TryArchiveGenerations("", out error)) return false;

        mainVerified = false;
        // Has to change before the adoption, since CanReplace refuses while writes are blocked. If
        // the adoption fails, the status goes back and blocks writing again.
        LoadStatus = SaveLoadStatus.LoadedMain;
        // Also clears IsDirty, so the Flush in TryAdoptGeneration does not commit the empty tree
        // first.
        SetHead(null, null);
        if (TryAdoptGeneration(generation, SaveReason.Recovery, out error)) return true;
        LoadStatus = SaveLoadStatus.Unrecoverable;
        return false;
    }

    public bool StartOverFromUnreadable(out string? error)
    {
        if (LoadStatus != SaveLoadStatus.Unrecoverable) return Refusal.Of("the save is not in the unrecoverable state", out error);
        if (!TryArchiveGenerations("", out error)) return false;

        // Lifts the block on writing, without which the commit below would be refused; a failed
        // commit puts it back.
        LoadStatus = SaveLoadStatus.FreshInstall;
        Forget();
        RaiseReplaced();
        if (Commit(SaveReason.FreshLineage)) return true;
        LoadStatus = SaveLoadStatus.Unrecoverable;
        return Refusal.Of("fresh commit failed", out error);
    }

    bool CanReplace(out string? error)
    {
        // Comes before the checks because finishing a write can run listeners and change what they
        // look at.
        FinishWriting();
        error = WritesBlocked ? $"saving is disabled ({LoadStatus})" : IsBusy ? TransactionOpen : null;
        return error == null;
    }
}
