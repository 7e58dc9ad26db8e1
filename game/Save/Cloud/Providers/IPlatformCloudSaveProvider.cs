namespace Vantor.Save;

/// <summary>The one saved-game slot of a cloud. Expected failures are answered as statuses, never thrown.</summary>
public interface IPlatformCloudSaveProvider
{
    /// <summary>Never changes: accounts and baselines are named after it.</summary>
    string ProviderId { get; }

    bool IsSupported { get; }
    bool IsAuthenticated { get; }
    string? PlatformPlayerId { get; }

    Task<CloudReadResult> ReadHeadAsync(CancellationToken token);

    /// <summary>Writes only while the head is still the one that was last read.</summary>
    Task<CloudWriteResult> WriteAsync(byte[] saveBytes, CloudWriteMetadata metadata, CancellationToken token);

    /// <summary>After a read that found several versions, makes the chosen one the only one.</summary>
    Task<CloudWriteResult> ResolveProviderConflictAsync(CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token);
}

/// <summary>A provider that the player signs in to. Each callback comes exactly once.</summary>
public interface ICloudSignIn
{
    void SignIn(Action<bool> done);
}

/// <summary>A provider that tells when another device has saved, from any thread.</summary>
public interface ICloudRemoteChanges
{
    event Action RemoteChanged;
}

/// <summary>A provider that can prove to a game server who the player is.</summary>
public interface IPlatformIdentityProof
{
    string IdentityPlatform { get; }

    void RequestIdentityProof(Action<string?> done);
}

public enum CloudReadStatus { Ok, NoSave, NotAuthenticated, Unavailable, Timeout, ProviderConflict, Error }

public enum CloudWriteStatus { Ok, Conflict, NotAuthenticated, Unavailable, Timeout, Error }

public sealed class CloudReadResult
{
    public CloudReadStatus Status { get; init; }

    /// <summary>The head, when there is one.</summary>
    public byte[]? Bytes { get; init; }

    /// <summary>The versions that nobody has merged, when there are several.</summary>
    public IReadOnlyList<byte[]>? ConflictVersions { get; init; }

    public string? Error { get; init; }

    public static CloudReadResult Of(CloudReadStatus status, string? error = null) => new() { Status = status, Error = error };
}

public sealed class CloudWriteResult
{
    public CloudWriteStatus Status { get; init; }
    public string? Error { get; init; }

    public static CloudWriteResult Of(CloudWriteStatus status, string? error = null) => new() { Status = status, Error = error };
}

/// <summary>What a cloud may tell about a save without reading it.</summary>
public sealed record CloudWriteMetadata(string CommitId, long Revision, long PlaySeconds, string Description);
