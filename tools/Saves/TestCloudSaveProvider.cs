/*
 * Answers the save system's cloud calls from a FakeCloudStore in memory, under the player id it is
 * given. Reads and writes first go through the switches, in a fixed order, and touch the store
 * only if none of them stops the call. Several providers can share one store, and so act as
 * several devices of one player.
 */
namespace Vantor.Tools;

/// <summary>A cloud whose every trouble can be switched on.</summary>
public sealed class TestCloudSaveProvider(FakeCloudStore store, string player) : IPlatformCloudSaveProvider
{
    public string ProviderId => "test";
    public bool IsSupported { get; set; } = true;
    public bool IsAuthenticated { get; set; } = true;
    public string PlatformPlayerId { get; set; } = player;

    public bool Available { get; set; } = true;

    /// <summary>Nothing is ever answered.</summary>
    public bool Hang { get; set; }

    /// <summary>Reads are answered once it has ended.</summary>
    public Task Slowness { get; set; } = Task.CompletedTask;

    /// <summary>
    /// Holds for one write: the write that meets it clears it, so a retry goes through.
    /// </summary>
    public bool ConflictOnNextWrite { get; set; }
    public bool FailWrites { get; set; }
    /// <summary>
    /// Runs after the failure switches and before the conflict switch is looked at, so it can still
    /// turn this very write into a conflict, or put another version into the store first.
    /// </summary>
    public Action BeforeWrite { get; set; }
    public Action BeforeResolve { get; set; }
    public int Reads { get; set; }

    public async Task<CloudReadResult> ReadHeadAsync(CancellationToken token)
    {
        // Counted before the switches, so a read that hangs or fails counts too.
        Reads++;
        // The task has no one to complete it and the token is not watched, so a caller gets away
        // only by its own timeout.
        if (Hang) return await new TaskCompletionSource<CloudReadResult>().Task;
        // The store is read before the wait, so a slow answer shows the cloud as it was when
        // asked, even if something was written meanwhile.
        CloudReadResult found = Read();
        await Slowness;
        return found;
    }

    public Task<CloudWriteResult> WriteAsync(byte[] saveBytes, CloudWriteMetadata metadata, CancellationToken token)
    {
        if (Hang) return new TaskCompletionSource<CloudWriteResult>().Task;
        if (!IsAuthenticated) return Answer(CloudWriteStatus.NotAuthenticated);
        if (!Available) return Answer(CloudWriteStatus.Unavailable, "offline");
        if (FailWrites) return Answer(CloudWriteStatus.Error, "simulated write failure");
        BeforeWrite?.Invoke();
        if (ConflictOnNextWrite)
        {
            ConflictOnNextWrite = false;
            return Answer(CloudWriteStatus.Conflict);
        }
        store.Put(PlatformPlayerId, saveBytes);
        return Answer(CloudWriteStatus.Ok);
    }

    /// <summary>
    /// Only Available can stop this call; the other switches leave it alone.
    /// </summary>
    public Task<CloudWriteResult> ResolveProviderConflictAsync(CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token)
    {
        if (!Available) return Answer(CloudWriteStatus.Unavailable, "offline");
        BeforeResolve?.Invoke();
        store.Put(PlatformPlayerId, chosen.Bytes);
        return Answer(CloudWriteStatus.Ok);
    }

    CloudReadResult Read()
    {
        if (!IsAuthenticated) return CloudReadResult.Of(CloudReadStatus.NotAuthenticated);
        if (!Available) return CloudReadResult.Of(CloudReadStatus.Unavailable, "offline");
        // The number of stored versions decides: none is no save, one is the head, and two or more
        // are a conflict handed over whole.
        return store.Versions(PlatformPlayerId) switch
        {
            [] => CloudReadResult.Of(CloudReadStatus.NoSave),
            [byte[] head] => new CloudReadResult { Status = CloudReadStatus.Ok, Bytes = head },
            List<byte[]> several => new CloudReadResult { Status = CloudReadStatus.ProviderConflict, ConflictVersions = [.. several] },
        };
    }

    static Task<CloudWriteResult> Answer(CloudWriteStatus status, string error = null) => Task.FromResult(CloudWriteResult.Of(status, error));
}
