namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    Transaction? open;

    public bool InMutation => open != null;

    /// <summary>Opens a scope. Only the outermost one commits, and any that is not completed rolls them all back.</summary>
    public static SaveMutationScope BeginMutation(SaveReason reason) => Current.Begin(reason);

    public static void Transact(SaveReason reason, Action body)
    {
        using var scope = BeginMutation(reason);
        body();
        scope.Complete();
    }

    /// <summary>True when the body went through, whether or not the write that follows succeeds.</summary>
    public static bool Transact(SaveReason reason, Func<bool> body) => Current.Run(reason, durable: false, body, out _);

    /// <summary>True only when the body's changes are on disk; otherwise they are undone.</summary>
    public static bool TransactDurable(SaveReason reason, Func<bool> body)
    {
        var owner = Current;
        if (owner.IsBusy || owner.WritesBlocked) return false;
        owner.Run(reason, durable: true, body, out Transaction transaction);
        return transaction.OnDisk;
    }

    /// <summary>Runs an effect once the open transaction has gone through, or at once when none is open.</summary>
    public static void AfterCommit(Action effect)
    {
        if (effect == null) return;
        if (Current.open is { } transaction) transaction.Add(effect);
        else effect();
    }

    bool Run(SaveReason reason, bool durable, Func<bool> body, out Transaction transaction)
    {
        using var scope = Begin(reason, durable);
        transaction = open;
        if (!body() || transaction.Failed) return false;
        scope.Complete();
        return true;
    }

    [MemberNotNull(nameof(open))]
    SaveMutationScope Begin(SaveReason reason, bool durable = false)
    {
        if (open == null)
        {
            if (!LeavesWriting(durable))
            {
                FinishWriting();
                // Earlier changes go to disk first, so that this scope cannot take them down with it.
                if (IsDirty && !WritesBlocked && !committing) Flush(reason);
            }
            open = new Transaction(reason, durable, Root, !IsDirty && committedBytes != null);
        }
        open.Enter();
        return new SaveMutationScope(this, reason);
    }

    internal void End(bool completed)
    {
        if (open is not { } transaction || !transaction.Leave(completed)) return;

        open = null;    // listeners and effects may open transactions of their own
        if (transaction.Failed)
        {
            RollBack(transaction);
            return;
        }
        // A body that forgot to mark its change must not be told that it was saved.
        if (!IsDirty && !transaction.Shows(Root)) SetDirty();
        if (LeavesWriting(transaction.Durable)) FinishInMemory(transaction);
        else Finish(transaction);
    }

    void Finish(Transaction transaction)
    {
        CommitResult result = IsDirty ? CommitAll(transaction.Reason) : CommitResult.Written;
        if (result == CommitResult.Rejected) return;
        transaction.OnDisk = result != CommitResult.Failed;
        if (transaction.OnDisk || !transaction.Durable) transaction.RunEffects();
        else RollBack(transaction);
    }

    void FinishInMemory(Transaction transaction)
    {
        if (IsDirty && !committing)
        {
            Root.Normalize();
            if (!PassesValidation(transaction.Reason))
            {
                RollBack(transaction);
                return;
            }
            MarkPending(transaction.Reason);
        }
        transaction.RunEffects();
    }

    void RollBack(Transaction transaction)
    {
        IsDirty = !transaction.BeganCommitted;
        if (transaction.Shows(Root)) return;
        Root = transaction.TreeBefore();
        Log.Warning($"[Save] Transaction ({transaction.Reason}) did not complete; rolled back.");
        RaiseReplaced();
    }
}
