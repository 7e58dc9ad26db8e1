namespace Vantor.Server;

/// <summary>
/// Works on one call of each caller at a time. Whoever asks for a lot at once waits for themselves, and nobody else waits for them.
/// </summary>
public sealed class Turns
{
    /// <summary>Callers who share a turn by chance only wait a little longer.</summary>
    const int Count = 1024;

    readonly SemaphoreSlim[] turns = [.. Enumerable.Range(0, Count).Select(_ => new SemaphoreSlim(1))];

    public async Task<T> Take<T>(string caller, Func<T> work)
    {
        SemaphoreSlim turn = turns[(uint)caller.GetHashCode() % Count];
        await turn.WaitAsync();
        try
        {
            return work();
        }
        finally
        {
            turn.Release();
        }
    }
}
