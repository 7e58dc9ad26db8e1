namespace Vantor.Save;

public enum SnapshotStatus { Ok, Conflict, NotAuthenticated, Timeout, Error }

public sealed class SnapshotOpenResult
{
    public SnapshotStatus Status { get; init; }

    /// <summary>What a commit needs to know of the opened save.</summary>
    public object? Handle { get; init; }

    public byte[]? Bytes { get; init; }
    public SnapshotConflict? Conflict { get; init; }
    public string? Error { get; init; }
}

/// <summary>Two versions that nobody has merged.</summary>
public sealed class SnapshotConflict
{
    public required object Original { get; init; }
    public required object Unmerged { get; init; }
    public required byte[] OriginalBytes { get; init; }
    public required byte[] UnmergedBytes { get; init; }

    /// <summary>Settles this conflict, once.</summary>
    public required object Resolver { get; init; }
}

/// <summary>A service that keeps saved games as snapshots, two at most when they were made apart.</summary>
public interface IPlayGamesSnapshots
{
    bool IsConfigured { get; }
    bool IsAuthenticated { get; }
    string PlayerId { get; }
    bool HasNetwork { get; }

    void SignIn(Action<bool> done);

    /// <summary>Answers with a code that proves the player to the game's server.</summary>
    void RequestServerAuthCode(Action<string?> done);

    Task<SnapshotOpenResult> OpenAsync(string fileName);

    Task<SnapshotStatus> CommitAsync(object? handle, byte[] bytes, CloudWriteMetadata metadata);

    /// <summary>Answers with the save as it stands afterwards, which may be another conflict.</summary>
    Task<SnapshotOpenResult> ResolveAsync(SnapshotConflict conflict, bool originalSide, byte[] bytes, CloudWriteMetadata metadata);
}
