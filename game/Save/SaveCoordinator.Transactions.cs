namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    readonly List<Action> afterCommit = [];
    byte[] beginSnapshotJson;
    bool beginSnapshotWasCommitted;
    int depth;
    bool scopeFailed;
    bool durableScope;
    bool lastScopeDurable;
    SaveReason scopeReason;

    public bool InMutation => depth > 0;

    /// <summary>Opens a scope. Only the outermost one commits, and any that is not completed rolls them all back.</summary>
    public static SaveMutationScope BeginMutation(SaveReason reason) => Current.Begin(reason);

    public static void Transact(SaveReason reason, Action body)
    {
        using var scope = BeginMutation(reason);
        body();
        scope.Complete();
    }

    /// <summary>True when the body went through, whether or not the write that follows succeeds.</summary>
    public static bool Transact(SaveReason reason, Func<bool> body)
    {
        var owner = Current;
        using var scope = owner.Begin(reason);
        if (!body() || owner.scopeFailed) return false;
        scope.Complete();
        return true;
    }

    /// <summary>True only when the body's changes are on disk; otherwise they are undone.</summary>
    public static bool TransactDurable(SaveReason reason, Func<bool> body)
    {
        var owner = Current;
        if (owner.IsBusy || owner.WritesBlocked) return false;
        owner.durableScope = true;
        owner.lastScopeDurable = false;
        try
        {
            Transact(reason, body);
            return owner.lastScopeDurable;
        }
        finally
        {
            owner.durableScope = false;
        }
    }

    /// <summary>Runs an effect once the open transaction has gone through, or at once when none is open.</summary>
    public static void AfterCommit(Action effect)
    {
        if (effect == null) return;
        if (Current.InMutation) Current.afterCommit.Add(effect);
        else effect();
    }

    SaveMutationScope Begin(SaveReason reason)
    {
        if (depth == 0)
        {
            if (!LeavesWriting)
            {
                FinishWriting();
                // Earlier changes go to disk first, so that this scope cannot take them down with it.
                if (IsDirty && !WritesBlocked && !committing) Flush(reason);
            }
            scopeFailed = false;
            scopeReason = reason;
            beginSnapshotWasCommitted = !IsDirty && committedBytes != null;
            beginSnapshotJson = SaveSerializer.BorrowPayload(Root).ToArray();
        }
        depth++;
        return new SaveMutationScope(this, reason);
    }

    internal void End(bool completed)
    {
        if (depth == 0) return;
        scopeFailed |= !completed;
        if (--depth > 0) return;

        // Listeners and effects may open transactions of their own, so this one's state is taken out first.
        var snapshot = new Snapshot(beginSnapshotJson, beginSnapshotWasCommitted, scopeReason);
        Action[] effects = [.. afterCommit];
        (bool durable, bool leavesWriting) = (durableScope, LeavesWriting);
        afterCommit.Clear();
        beginSnapshotJson = null;
        durableScope = false;

        bool onDisk = false;
        if (scopeFailed) RollBack(snapshot);
        else if (leavesWriting) FinishInMemory(snapshot, effects);
        else onDisk = Finish(snapshot, effects, durable);
        lastScopeDurable = onDisk;
    }

    bool Finish(Snapshot snapshot, Action[] effects, bool durable)
    {
        // A body that forgot to mark its change must not be told that it was saved.
        if (!IsDirty && !snapshot.Shows(Root)) SetDirty();

        int commitsBefore = CommitCount;
        bool onDisk = !IsDirty || Commit(snapshot.Reason) || CommitCount > commitsBefore;
        if (!onDisk && lastCommitRejected) return false;
        if (!onDisk && durable)
        {
            RollBack(snapshot);
            return false;
        }
        foreach (var effect in effects) effect.Raise();
        return onDisk;
    }

    void FinishInMemory(Snapshot snapshot, Action[] effects)
    {
        if (!IsDirty && !snapshot.Shows(Root)) SetDirty();
        if (IsDirty && !committing)
        {
            Root.Normalize();
            if (!PassesValidation(snapshot.Reason))
            {
                RollBack(snapshot);
                return;
            }
            MarkPending(snapshot.Reason);
        }
        foreach (var effect in effects) effect.Raise();
    }

    void RollBack(Snapshot snapshot)
    {
        IsDirty = !snapshot.WasCommitted;
        if (snapshot.Shows(Root)) return;
        Root = SaveSerializer.Deserialize(snapshot.Json);
        Log.Warning($"[Save] Transaction ({snapshot.Reason}) did not complete; rolled back.");
        RaiseReplaced();
    }

    readonly record struct Snapshot(byte[] Json, bool WasCommitted, SaveReason Reason)
    {
        public bool Shows(PlayerSaveData tree) => SaveSerializer.BorrowPayload(tree).SequenceEqual(Json);
    }
}
