namespace Vantor.Save;

// The names appear in reports and in the coordinator's texts; the numbers are stored nowhere.

public enum CloudSyncStatus
{
    Unavailable, Syncing, Synced, DownloadPending, ConflictPending, UpdateRequired, Paused, Error, AccountSwitchPending,
}

public enum CloudSyncTrigger
{
    ColdLaunch, Authenticated, Resume, LocalCommit, ReturnToMenu, ConnectivityRestored, Manual, Background, RemoteChanged,
}

public enum CloudConflictKind
{
    /// <summary>Both sides changed since they last agreed.</summary>
    Branch = 0,

    /// <summary>Both sides hold progress, and nobody knows what they last agreed on.</summary>
    MissingBaseline = 1,

    CloudUnreadable = 4,
    LocalUnreadable = 5,
}

public enum CloudChoice { KeepThisDevice, UseCloud, NotNow }

public enum CloudResolveOutcome
{
    Resolved,

    /// <summary>The cloud moved on meanwhile; the player is asked again if need be.</summary>
    Stale,

    NoConflict,
    Failed,
}

/// <summary>A choice between saves that only the player can make.</summary>
public sealed class CloudConflict
{
    public CloudConflictKind Kind { get; init; }

    /// <summary>This device's save, if it can be read.</summary>
    public CloudCandidate? Local { get; init; }

    public List<CloudCandidate> CloudOptions { get; init; } = [];

    /// <summary>The cloud itself holds several versions, and must be told which one stays.</summary>
    public bool ProviderConflict { get; init; }
}
