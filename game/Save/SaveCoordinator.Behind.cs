namespace Vantor.Save;

// A busy disk can take as long as several frames. So whatever need not be on it at once waits for the end of the frame and is written by
// another thread, one generation at a time. Every other use of the files waits for that first.
public sealed partial class SaveCoordinator
{
    Task<Written>? writing;
    Draft beingWritten;
    byte[] treeBeingWritten = [];

    /// <summary>Whether frames go on while a generation is being written. In the game's window they do.</summary>
    public static bool WritesBehind { get => field || Window.IsOpen; set; }

    /// <summary>Whether a transaction is over with its changes in memory, and the frame's end sees to the disk.</summary>
    bool LeavesWriting(bool durable) => CoalesceUntilEndOfFrame && WritesBehind && !durable && !WritesBlocked;

    public void CommitCoalesced()
    {
        if (InMutation || writing is { IsCompleted: false }) return;
        FinishWriting();
        if (!CommitPending) return;
        if (WritesBehind && IsDirty && !WritesBlocked && !committing) StartWriting(pendingReason);
        else Flush(pendingReason);
    }

    void StartWriting(SaveReason reason)
    {
        CommitPending = false;
        committing = true;
        try
        {
            if (!TryDraft(reason, out Draft draft))
            {
                RejectToCommitted();
                return;
            }
            ReadOnlySpan<byte> tree = SaveSerializer.BorrowPayload(Root);
            if (treeBeingWritten.Length < tree.Length) treeBeingWritten = new byte[tree.Length * 3 / 2];
            tree.CopyTo(treeBeingWritten);
            int length = tree.Length;
            (beingWritten, IsDirty) = (draft, false);
            writing = Background.Run(() =>
                Write(draft, () => SaveSerializer.EncodePayload(treeBeingWritten.AsSpan(0, length), draft.Envelope)));
        }
        finally
        {
            committing = false;
        }
    }

    /// <summary>Waits for what is being written, if anything is, and takes up what became of it.</summary>
    void FinishWriting()
    {
        if (writing is not { } task) return;
        writing = null;
        Written written = task.GetAwaiter().GetResult();
        committing = true;
        try
        {
            bool saved = Conclude(beingWritten, written, changedSince: IsDirty);
            // What a listener has changed follows with the next frame.
            if (saved && IsDirty && !CommitPending) (CommitPending, pendingReason) = (true, beingWritten.Reason);
        }
        finally
        {
            committing = false;
        }
    }
}
