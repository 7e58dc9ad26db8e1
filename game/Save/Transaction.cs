namespace Vantor.Save;

/// <summary>Changes to the save that count together or not at all: what was there before them, and what follows once they have gone through.</summary>
/// <param name="durableScope">They count only once they are on the disk.</param>
/// <param name="beginSnapshotWasCommitted">What was there before them is on the disk.</param>
sealed class Transaction(SaveReason scopeReason, bool durableScope, PlayerSaveData tree, bool beginSnapshotWasCommitted)
{
    readonly byte[] beginSnapshotJson = SaveSerializer.BorrowPayload(tree).ToArray();
    readonly List<Action> afterCommit = [];
    int depth;

    public SaveReason Reason => scopeReason;
    public bool Durable => durableScope;
    public bool BeganCommitted => beginSnapshotWasCommitted;

    /// <summary>One of its scopes ended without being completed.</summary>
    public bool Failed { get; private set; }

    /// <summary>It has ended, and left nothing to write.</summary>
    public bool OnDisk { get; set; }

    public void Enter() => depth++;

    /// <summary>True for the outermost scope.</summary>
    public bool Leave(bool completed)
    {
        Failed |= !completed;
        return --depth == 0;
    }

    public void Add(Action effect) => afterCommit.Add(effect);

    public void RunEffects()
    {
        foreach (var effect in afterCommit) effect.Raise();
    }

    public bool Shows(PlayerSaveData tree) => SaveSerializer.BorrowPayload(tree).SequenceEqual(beginSnapshotJson);

    public PlayerSaveData TreeBefore() => SaveSerializer.Deserialize(beginSnapshotJson);
}
