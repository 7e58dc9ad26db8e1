namespace Vantor.Save;

/// <summary>A change to the save that counts only when it is completed before it is disposed.</summary>
public sealed class SaveMutationScope : IDisposable
{
    readonly SaveCoordinator owner;
    bool completed;
    bool disposed;

    internal SaveMutationScope(SaveCoordinator owner, SaveReason reason)
    {
        this.owner = owner;
        Reason = reason;
    }

    public SaveReason Reason { get; }

    public void Complete() => completed = true;

    public void Dispose()
    {
        if (disposed) return;
        disposed = true;
        owner.End(completed);
    }
}
